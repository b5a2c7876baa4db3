# The bodies and armour sets of the heroes, from the solids in tools/figures.shapes.
include(${CMAKE_CURRENT_LIST_DIR}/Assets.cmake)
make_assets(figures COMMENT "Sewing the heroes' clothes"
    COMMAND Python3::Interpreter ${CMAKE_SOURCE_DIR}/tools/figures.py ${CMAKE_SOURCE_DIR} ${MADE_ASSETS}/figures
    DEPENDS ${CMAKE_SOURCE_DIR}/tools/figures.py ${CMAKE_SOURCE_DIR}/tools/tables.py ${CMAKE_SOURCE_DIR}/tools/figures.shapes
        ${CMAKE_SOURCE_DIR}/assets/design/looks.tsv)
