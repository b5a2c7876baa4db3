# Lays assets/ and what the tools make into the one folder that the game reads.
include_guard()
set(MADE_ASSETS ${CMAKE_BINARY_DIR}/made)

# make_assets(NAME COMMENT text COMMAND... DEPENDS...): the command fills ${MADE_ASSETS}/NAME, which is empty before.
function(make_assets name)
    cmake_parse_arguments(PARSE_ARGV 1 by "" COMMENT "COMMAND;DEPENDS")
    set(folder ${MADE_ASSETS}/${name})
    list_names(${folder}.txt ${by_DEPENDS})
    add_custom_command(OUTPUT ${folder}.stamp
        COMMAND ${CMAKE_COMMAND} -E rm -rf ${folder} ${folder}.stamp
        COMMAND ${by_COMMAND}
        COMMAND ${CMAKE_COMMAND} -E touch ${folder}.stamp
        DEPENDS ${by_DEPENDS} ${folder}.txt
        COMMENT ${by_COMMENT} VERBATIM)
    set_property(GLOBAL APPEND PROPERTY ASSET_FOLDERS ${folder})
endfunction()

# The programs need assets when they start, so these only have to be there when one is linked.
function(lay_assets)
    file(GLOB_RECURSE files CONFIGURE_DEPENDS assets/*)
    list_names(${MADE_ASSETS}/assets.txt ${files})
    get_property(made GLOBAL PROPERTY ASSET_FOLDERS)
    list(TRANSFORM made APPEND .stamp OUTPUT_VARIABLE stamps)
    set(laid ${CMAKE_BINARY_DIR}/assets.stamp)
    add_custom_command(OUTPUT ${laid}
        COMMAND Python3::Interpreter ${CMAKE_SOURCE_DIR}/tools/lay.py ${CMAKE_BINARY_DIR}/assets ${CMAKE_SOURCE_DIR}/assets ${made}
        COMMAND ${CMAKE_COMMAND} -E touch ${laid}
        DEPENDS ${CMAKE_SOURCE_DIR}/tools/lay.py ${files} ${MADE_ASSETS}/assets.txt ${stamps}
        COMMENT "Laying out assets" VERBATIM)
    add_custom_target(korvath-assets ALL DEPENDS ${laid})
    set_property(TARGET korvath-game APPEND PROPERTY INTERFACE_LINK_DEPENDS ${laid})
endfunction()
cmake_language(DEFER CALL lay_assets)
