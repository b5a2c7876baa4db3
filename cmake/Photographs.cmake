# The game takes some of its pictures itself, as soon as it can. When their table changes, all begin anew.
include(${CMAKE_CURRENT_LIST_DIR}/Assets.cmake)
make_assets(photographs COMMENT "Making room for photographs" DEPENDS ${CMAKE_SOURCE_DIR}/assets/design/photographs.tsv)
function(take_photographs)
    add_custom_command(TARGET korvath POST_BUILD
        COMMAND Python3::Interpreter ${CMAKE_SOURCE_DIR}/tools/photographs.py $<TARGET_FILE:korvath> ${CMAKE_BINARY_DIR}/assets
            ${MADE_ASSETS}/photographs
        COMMENT "Taking photographs" VERBATIM)
    set_property(TARGET korvath APPEND PROPERTY LINK_DEPENDS ${CMAKE_SOURCE_DIR}/tools/photographs.py)
    set_property(TARGET korvath-tests APPEND PROPERTY LINK_DEPENDS ${CMAKE_BINARY_DIR}/korvath)
endfunction()
cmake_language(DEFER CALL take_photographs)
