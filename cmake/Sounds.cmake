# A small orchestra plays sounds and songs from their tables.
include(${CMAKE_CURRENT_LIST_DIR}/Assets.cmake)
find_package(PkgConfig REQUIRED)
pkg_check_modules(BAND REQUIRED IMPORTED_TARGET fluidsynth sndfile)
# Most distributions have only the second, which is much larger and has another piano.
find_file(SOUNDFONT NAMES FluidR3Mono_GM.sf3 FluidR3_GM.sf2
    PATHS /usr/share/sounds/sf3 /usr/share/soundfonts /usr/share/sounds/sf2 NO_DEFAULT_PATH REQUIRED)
file(GLOB BAND_SOURCES CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tools/band/*.cpp)
add_executable(band ${BAND_SOURCES})
set_target_properties(band PROPERTIES EXCLUDE_FROM_ALL ON)
target_compile_options(band PRIVATE -O2 -fno-sanitize=all)
target_link_libraries(band PRIVATE PkgConfig::BAND)
set(SOUND_TABLES ${CMAKE_SOURCE_DIR}/assets/design/instruments.tsv ${CMAKE_SOURCE_DIR}/assets/design/sounds.tsv
    ${CMAKE_SOURCE_DIR}/assets/design/songs.tsv)
make_assets(sounds COMMENT "Playing sounds and songs"
    COMMAND Python3::Interpreter ${CMAKE_SOURCE_DIR}/tools/sounds.py $<TARGET_FILE:band> ${CMAKE_SOURCE_DIR}/assets/design
        ${SOUNDFONT} ${MADE_ASSETS}/sounds/sounds
    DEPENDS band ${CMAKE_SOURCE_DIR}/tools/sounds.py ${CMAKE_SOURCE_DIR}/tools/kept.py ${SOUND_TABLES})
