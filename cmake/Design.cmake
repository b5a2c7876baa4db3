# The worksheets and texts that the game reads, from the short tables that people write.
include(${CMAKE_CURRENT_LIST_DIR}/Assets.cmake)
file(GLOB DESIGN_TABLES CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/assets/design/*.tsv ${CMAKE_SOURCE_DIR}/assets/terms/*.tsv)
make_assets(design COMMENT "Writing the design sheets"
    COMMAND Python3::Interpreter ${CMAKE_SOURCE_DIR}/tools/sheets.py ${CMAKE_SOURCE_DIR}/assets ${MADE_ASSETS}/design
    DEPENDS ${CMAKE_SOURCE_DIR}/tools/sheets.py ${CMAKE_SOURCE_DIR}/tools/tables.py ${DESIGN_TABLES})
