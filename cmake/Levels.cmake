# The chapter files, from the levels that people draw. See docs/levels.md.
include(${CMAKE_CURRENT_LIST_DIR}/Assets.cmake)
file(GLOB DRAWN_LEVELS CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/assets/levels/*.txt)
file(GLOB_RECURSE CREATURE_RECORDS CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/assets/Configs/Creatures/*.json)
make_assets(levels COMMENT "Writing the chapters"
    COMMAND Python3::Interpreter ${CMAKE_SOURCE_DIR}/tools/levels.py ${CMAKE_SOURCE_DIR}/assets ${MADE_ASSETS}/levels
    DEPENDS ${CMAKE_SOURCE_DIR}/tools/levels.py ${CMAKE_SOURCE_DIR}/tools/tables.py ${DRAWN_LEVELS} ${CREATURE_RECORDS})
