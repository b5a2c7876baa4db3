# Records, commands and enumerations from the schema files. See docs/records.md.
set(RECORD_FOLDERS protocol data features)
set(RECORD_OUTPUT ${CMAKE_BINARY_DIR}/generated)
set(RECORD_SCHEMAS)
set(RECORD_SOURCES)
set(RECORD_HEADERS ${RECORD_OUTPUT}/protocol/AllClasses.h ${RECORD_OUTPUT}/protocol/SecretCommands.h)
set(RECORD_ARGUMENTS)
foreach(folder IN LISTS RECORD_FOLDERS)
    file(GLOB schemas CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/${folder}/schema/*.schema)
    list(APPEND RECORD_SCHEMAS ${schemas})
    list(APPEND RECORD_ARGUMENTS ${folder}=${CMAKE_SOURCE_DIR}/src/${folder}/schema)
    foreach(schema IN LISTS schemas)
        cmake_path(GET schema STEM name)
        list(APPEND RECORD_SOURCES ${RECORD_OUTPUT}/${folder}/${name}Codec.cpp)
        list(APPEND RECORD_HEADERS ${RECORD_OUTPUT}/${folder}/${name}.h ${RECORD_OUTPUT}/${folder}/${name}Names.h)
    endforeach()
endforeach()

# What is left of a schema that has gone leaves before the build looks at it, or sources would be taken as up to date.
file(GLOB LEFT_RECORDS ${RECORD_OUTPUT}/*/*)
list(REMOVE_ITEM LEFT_RECORDS ${RECORD_SOURCES} ${RECORD_HEADERS})
foreach(file IN LISTS LEFT_RECORDS)
    file(REMOVE ${file})
endforeach()

list_names(${RECORD_OUTPUT}/records.txt ${RECORD_SCHEMAS})

# The stamp tells that all is made; files that came out the same keep their time, and what includes them isn't built.
add_custom_command(
    OUTPUT ${RECORD_OUTPUT}/records.stamp
    BYPRODUCTS ${RECORD_SOURCES} ${RECORD_HEADERS}
    COMMAND ${Python3_EXECUTABLE} ${CMAKE_SOURCE_DIR}/tools/records.py ${RECORD_OUTPUT} ${RECORD_ARGUMENTS}
    COMMAND ${CMAKE_COMMAND} -E touch ${RECORD_OUTPUT}/records.stamp
    DEPENDS ${CMAKE_SOURCE_DIR}/tools/records.py ${RECORD_SCHEMAS} ${RECORD_OUTPUT}/records.txt
    COMMENT "Making records from their schema files" VERBATIM)
add_custom_target(korvath-records DEPENDS ${RECORD_OUTPUT}/records.stamp)
target_sources(korvath-game PRIVATE ${RECORD_SOURCES})
add_dependencies(korvath-game korvath-records)

# Reads made-up input as the protocol does. It takes only what that needs, since all of it is built with clang.
if(KORVATH_FUZZ)
    # g++ keeps this header to itself.
    execute_process(COMMAND g++ -print-file-name=include/backtrace.h OUTPUT_VARIABLE BACKTRACE_HEADER
        OUTPUT_STRIP_TRAILING_WHITESPACE)
    configure_file(${BACKTRACE_HEADER} ${RECORD_OUTPUT}/backtrace.h COPYONLY)
    file(GLOB FUZZ_SOURCES CONFIGURE_DEPENDS src/protocol/*.cpp
        tests/protocol/Fuzz.cpp tests/protocol/FuzzEntry.cpp tests/protocol/Samples.cpp)
    set(FUZZ_CODECS ${RECORD_SOURCES})
    list(FILTER FUZZ_CODECS INCLUDE REGEX "generated/protocol/")
    add_executable(korvath-fuzz EXCLUDE_FROM_ALL ${FUZZ_SOURCES} ${FUZZ_CODECS})
    target_link_options(korvath-fuzz PRIVATE -fsanitize=fuzzer)

    # Of these the linker takes what the protocol needs.
    file(GLOB FUZZ_HELPERS CONFIGURE_DEPENDS src/common/*.cpp src/runtime/base/*.cpp)
    add_library(korvath-fuzz-helpers STATIC EXCLUDE_FROM_ALL ${FUZZ_HELPERS})
    add_dependencies(korvath-fuzz-helpers korvath-records)
    target_include_directories(korvath-fuzz-helpers PUBLIC src ${RECORD_OUTPUT})
    target_compile_options(korvath-fuzz-helpers PUBLIC -Wno-error)
    target_compile_definitions(korvath-fuzz-helpers PUBLIC KORVATH_FUZZ KORVATH_BACKTRACE)
    target_link_libraries(korvath-fuzz-helpers PUBLIC OpenSSL::Crypto ZLIB::ZLIB nlohmann_json::nlohmann_json backtrace
        Threads::Threads ${CMAKE_DL_LIBS})
    target_link_libraries(korvath-fuzz PRIVATE korvath-fuzz-helpers)
endif()
