# The bodies and armour sets of the heroes, from the solids in tools/figures.shapes.
set(FIGURE_SOURCES ${CMAKE_SOURCE_DIR}/tools/figures.py ${CMAKE_SOURCE_DIR}/tools/tables.py
    ${CMAKE_SOURCE_DIR}/tools/figures.shapes
    ${CMAKE_SOURCE_DIR}/assets/design/looks.tsv)
add_custom_command(OUTPUT ${CMAKE_BINARY_DIR}/figures.stamp
    COMMAND Python3::Interpreter ${CMAKE_SOURCE_DIR}/tools/figures.py ${CMAKE_SOURCE_DIR} ${CMAKE_BINARY_DIR}/assets
    COMMAND ${CMAKE_COMMAND} -E touch ${CMAKE_BINARY_DIR}/figures.stamp
    DEPENDS ${FIGURE_SOURCES}
    COMMENT "Sewing the heroes' clothes" VERBATIM)
add_custom_target(figures ALL DEPENDS ${CMAKE_BINARY_DIR}/figures.stamp)
set_property(TARGET korvath-game APPEND PROPERTY INTERFACE_LINK_DEPENDS ${CMAKE_BINARY_DIR}/figures.stamp)
