# A small orchestra plays sounds and songs from their tables.
find_package(PkgConfig REQUIRED)
pkg_check_modules(BAND REQUIRED IMPORTED_TARGET fluidsynth sndfile)
find_file(SOUNDFONT FluidR3Mono_GM.sf3 PATHS /usr/share/sounds/sf3 NO_DEFAULT_PATH REQUIRED)
file(GLOB BAND_SOURCES CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tools/band/*.cpp)
add_executable(band ${BAND_SOURCES})
set_target_properties(band PROPERTIES EXCLUDE_FROM_ALL ON)
target_compile_options(band PRIVATE -O2 -fno-sanitize=all)
target_link_libraries(band PRIVATE PkgConfig::BAND)
set(SOUND_TABLES ${CMAKE_SOURCE_DIR}/assets/design/instruments.tsv ${CMAKE_SOURCE_DIR}/assets/design/sounds.tsv
    ${CMAKE_SOURCE_DIR}/assets/design/songs.tsv)
add_custom_command(OUTPUT ${CMAKE_BINARY_DIR}/sounds.stamp
    COMMAND Python3::Interpreter ${CMAKE_SOURCE_DIR}/tools/sounds.py $<TARGET_FILE:band> ${CMAKE_SOURCE_DIR}/assets/design
        ${SOUNDFONT} ${CMAKE_BINARY_DIR}/assets/sounds
    COMMAND ${CMAKE_COMMAND} -E touch ${CMAKE_BINARY_DIR}/sounds.stamp
    DEPENDS band ${CMAKE_SOURCE_DIR}/tools/sounds.py ${CMAKE_SOURCE_DIR}/tools/kept.py ${SOUND_TABLES}
    COMMENT "Playing sounds and songs" VERBATIM)
add_custom_target(korvath-sounds ALL DEPENDS ${CMAKE_BINARY_DIR}/sounds.stamp)
set_property(TARGET korvath-game APPEND PROPERTY INTERFACE_LINK_DEPENDS ${CMAKE_BINARY_DIR}/sounds.stamp)
