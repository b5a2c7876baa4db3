# The chapter files, from the levels that people draw. See docs/levels.md.
file(GLOB DRAWN_LEVELS CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/assets/levels/*.txt)
file(GLOB_RECURSE CREATURE_RECORDS CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/assets/Configs/Creatures/*.json)
add_custom_command(OUTPUT ${CMAKE_BINARY_DIR}/levels.stamp
    COMMAND Python3::Interpreter ${CMAKE_SOURCE_DIR}/tools/levels.py ${CMAKE_SOURCE_DIR}/assets ${CMAKE_BINARY_DIR}/assets
    COMMAND ${CMAKE_COMMAND} -E touch ${CMAKE_BINARY_DIR}/levels.stamp
    DEPENDS ${CMAKE_SOURCE_DIR}/tools/levels.py ${CMAKE_SOURCE_DIR}/tools/tables.py ${DRAWN_LEVELS} ${CREATURE_RECORDS}
    COMMENT "Writing the chapters" VERBATIM)
add_custom_target(levels ALL DEPENDS ${CMAKE_BINARY_DIR}/levels.stamp)
set_property(TARGET korvath-game APPEND PROPERTY INTERFACE_LINK_DEPENDS ${CMAKE_BINARY_DIR}/levels.stamp)
