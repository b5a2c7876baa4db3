# Every picture that the game names is drawn from a table when the game is built.
set(ICON_PROGRAM ${CMAKE_SOURCE_DIR}/tools/icons.cpp ${CMAKE_SOURCE_DIR}/src/runtime/drawing/Png.cpp)
add_executable(icons EXCLUDE_FROM_ALL ${ICON_PROGRAM})
target_include_directories(icons PRIVATE src)
target_compile_options(icons PRIVATE -O2 -fno-sanitize=all)
target_link_libraries(icons PRIVATE Freetype::Freetype ZLIB::ZLIB Threads::Threads)
set(ICON_SOURCES ${CMAKE_SOURCE_DIR}/assets/design/icons.tsv ${CMAKE_SOURCE_DIR}/tools/icons.shapes)
add_custom_command(OUTPUT ${CMAKE_BINARY_DIR}/icons.stamp
    COMMAND Python3::Interpreter ${CMAKE_SOURCE_DIR}/tools/kept.py ${CMAKE_BINARY_DIR}/assets ${ICON_SOURCES} ${ICON_PROGRAM}
        -- $<TARGET_FILE:icons> ${ICON_SOURCES} {}
    COMMAND ${CMAKE_COMMAND} -E touch ${CMAKE_BINARY_DIR}/icons.stamp
    DEPENDS icons ${CMAKE_SOURCE_DIR}/tools/kept.py ${ICON_SOURCES}
    COMMENT "Drawing the icons" VERBATIM)
add_custom_target(korvath-icons ALL DEPENDS ${CMAKE_BINARY_DIR}/icons.stamp)
set_property(TARGET korvath-game APPEND PROPERTY INTERFACE_LINK_DEPENDS ${CMAKE_BINARY_DIR}/icons.stamp)
