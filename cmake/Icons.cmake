# Every picture that the game names is drawn from a table when the game is built.
include(${CMAKE_CURRENT_LIST_DIR}/Assets.cmake)
set(ICON_PROGRAM ${CMAKE_SOURCE_DIR}/tools/icons.cpp ${CMAKE_SOURCE_DIR}/src/runtime/drawing/Png.cpp)
add_executable(icons EXCLUDE_FROM_ALL ${ICON_PROGRAM})
target_include_directories(icons PRIVATE src)
target_compile_options(icons PRIVATE -O2 -fno-sanitize=all)
target_compile_definitions(icons PRIVATE ${FONTS})
target_link_libraries(icons PRIVATE Freetype::Freetype ZLIB::ZLIB Threads::Threads)
set(ICON_SOURCES ${CMAKE_SOURCE_DIR}/assets/design/icons.tsv ${CMAKE_SOURCE_DIR}/tools/icons.shapes)
make_assets(icons COMMENT "Drawing the icons"
    COMMAND Python3::Interpreter ${CMAKE_SOURCE_DIR}/tools/kept.py ${MADE_ASSETS}/icons ${ICON_SOURCES} ${ICON_PROGRAM}
        -- $<TARGET_FILE:icons> ${ICON_SOURCES} {}
    DEPENDS icons ${CMAKE_SOURCE_DIR}/tools/kept.py ${ICON_SOURCES})
