# The worksheets and texts that the game reads, from the short tables that people write.
file(GLOB DESIGN_TABLES CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/assets/design/*.tsv ${CMAKE_SOURCE_DIR}/assets/terms/*.tsv)
add_custom_command(OUTPUT ${CMAKE_BINARY_DIR}/design.stamp
    COMMAND Python3::Interpreter ${CMAKE_SOURCE_DIR}/tools/sheets.py ${CMAKE_SOURCE_DIR}/assets ${CMAKE_BINARY_DIR}/assets
    COMMAND ${CMAKE_COMMAND} -E touch ${CMAKE_BINARY_DIR}/design.stamp
    DEPENDS ${CMAKE_SOURCE_DIR}/tools/sheets.py ${CMAKE_SOURCE_DIR}/tools/tables.py ${DESIGN_TABLES}
    COMMENT "Writing the design sheets" VERBATIM)
add_custom_target(design ALL DEPENDS ${CMAKE_BINARY_DIR}/design.stamp)
set_property(TARGET korvath-game APPEND PROPERTY INTERFACE_LINK_DEPENDS ${CMAKE_BINARY_DIR}/design.stamp)
