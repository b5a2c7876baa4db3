# Lays assets/ into the folder that the game reads. Included, this adds the rule; run as a script, it does the laying.
if(CMAKE_SCRIPT_MODE_FILE)
    cmake_policy(VERSION 3.25)
    file(GLOB_RECURSE present RELATIVE ${FROM} ${FROM}/*)
    if(EXISTS ${LIST})
        file(STRINGS ${LIST} laid)
        foreach(name IN LISTS laid)
            if(NOT name IN_LIST present)
                file(REMOVE ${TO}/${name})
            endif()
        endforeach()
    endif()
    file(COPY ${FROM}/ DESTINATION ${TO})    # skips what hasn't changed
    list(JOIN present "\n" text)
    file(WRITE ${LIST} "${text}\n")
    return()
endif()

file(GLOB_RECURSE ASSET_FILES CONFIGURE_DEPENDS assets/*)
set(ASSET_LIST ${CMAKE_BINARY_DIR}/assets.txt)
add_custom_command(OUTPUT ${ASSET_LIST}
    COMMAND ${CMAKE_COMMAND} -DFROM=${CMAKE_SOURCE_DIR}/assets -DTO=${CMAKE_BINARY_DIR}/assets -DLIST=${ASSET_LIST}
        -P ${CMAKE_CURRENT_LIST_FILE}
    DEPENDS ${ASSET_FILES} ${CMAKE_CURRENT_LIST_FILE}
    COMMENT "Laying out assets" VERBATIM)
add_custom_target(korvath-assets ALL DEPENDS ${ASSET_LIST})
set_property(TARGET korvath-game APPEND PROPERTY INTERFACE_LINK_DEPENDS ${ASSET_LIST})
