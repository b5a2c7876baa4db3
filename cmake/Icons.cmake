# Every picture that the game names is drawn from a table when the game is built.
add_executable(icons EXCLUDE_FROM_ALL tools/icons.cpp src/runtime/drawing/Png.cpp)
target_include_directories(icons PRIVATE src)
target_compile_options(icons PRIVATE -O2 -fno-sanitize=all)
target_link_libraries(icons PRIVATE Freetype::Freetype ZLIB::ZLIB Threads::Threads)
set(ICON_SOURCES ${CMAKE_SOURCE_DIR}/assets/design/icons.tsv ${CMAKE_SOURCE_DIR}/tools/icons.shapes)
add_custom_command(OUTPUT ${CMAKE_BINARY_DIR}/icons.stamp
    COMMAND icons ${ICON_SOURCES} ${CMAKE_BINARY_DIR}/assets
    COMMAND ${CMAKE_COMMAND} -E touch ${CMAKE_BINARY_DIR}/icons.stamp
    DEPENDS icons ${ICON_SOURCES}
    COMMENT "Drawing the icons" VERBATIM)
add_custom_target(korvath-icons ALL DEPENDS ${CMAKE_BINARY_DIR}/icons.stamp)
add_dependencies(korvath-game korvath-icons)
