# Sounds and music are made from their tables by a small synthesiser.
add_executable(synth tools/synth.cpp)
set_target_properties(synth PROPERTIES EXCLUDE_FROM_ALL ON)
target_compile_options(synth PRIVATE -O2 -fno-sanitize=all)
set(SOUND_TABLES ${CMAKE_SOURCE_DIR}/assets/design/sounds.tsv ${CMAKE_SOURCE_DIR}/assets/design/music.tsv)
add_custom_command(OUTPUT ${CMAKE_BINARY_DIR}/sounds.stamp
    COMMAND synth ${SOUND_TABLES} ${CMAKE_BINARY_DIR}/assets/sounds
    COMMAND ${CMAKE_COMMAND} -E touch ${CMAKE_BINARY_DIR}/sounds.stamp
    DEPENDS synth ${SOUND_TABLES}
    COMMENT "Making sounds and music" VERBATIM)
add_custom_target(korvath-sounds ALL DEPENDS ${CMAKE_BINARY_DIR}/sounds.stamp)
add_dependencies(korvath-game korvath-sounds)
