# Records, commands and enumerations from the schema files. See docs/records.md.
set(RECORD_FOLDERS protocol data)
set(RECORD_OUTPUT ${CMAKE_BINARY_DIR}/generated)
set(RECORD_SCHEMAS)
set(RECORD_SOURCES)
set(RECORD_HEADERS ${RECORD_OUTPUT}/protocol/AllClasses.h)
set(RECORD_ARGUMENTS)
foreach(folder IN LISTS RECORD_FOLDERS)
    file(GLOB schemas CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/${folder}/schema/*.schema)
    list(APPEND RECORD_SCHEMAS ${schemas})
    list(APPEND RECORD_ARGUMENTS ${folder}=${CMAKE_SOURCE_DIR}/src/${folder}/schema)
    foreach(schema IN LISTS schemas)
        cmake_path(GET schema STEM name)
        list(APPEND RECORD_SOURCES ${RECORD_OUTPUT}/${folder}/${name}Codec.cpp)
        list(APPEND RECORD_HEADERS ${RECORD_OUTPUT}/${folder}/${name}.h)
    endforeach()
endforeach()

# The stamp tells that all is made; files that came out the same keep their time, and what includes them isn't built.
add_custom_command(
    OUTPUT ${RECORD_OUTPUT}/records.stamp
    BYPRODUCTS ${RECORD_SOURCES} ${RECORD_HEADERS}
    COMMAND ${Python3_EXECUTABLE} ${CMAKE_SOURCE_DIR}/tools/records.py ${RECORD_OUTPUT} ${RECORD_ARGUMENTS}
    COMMAND ${CMAKE_COMMAND} -E touch ${RECORD_OUTPUT}/records.stamp
    DEPENDS ${CMAKE_SOURCE_DIR}/tools/records.py ${RECORD_SCHEMAS}
    COMMENT "Making records from their schema files")
add_custom_target(korvath-records DEPENDS ${RECORD_OUTPUT}/records.stamp)
target_sources(korvath-game PRIVATE ${RECORD_SOURCES})
add_dependencies(korvath-game korvath-records)
