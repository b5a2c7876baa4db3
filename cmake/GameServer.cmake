# The local game server. It speaks with the game's own classes, so that both always agree.
file(GLOB SERVER_SOURCES CONFIGURE_DEPENDS tools/gameserver/*.cpp)
add_executable(korvath-server ${SERVER_SOURCES})
target_include_directories(korvath-server PRIVATE tools)
target_link_libraries(korvath-server PRIVATE korvath-game)

# Whoever builds the game or its tests wants it too.
function(server_joins)
    target_sources(korvath-bench PRIVATE tests/network/LocalServer.cpp)
    target_link_libraries(korvath-bench PRIVATE GTest::gtest)    # by which it tells of a lost server
    foreach(program korvath korvath-tests korvath-bench)
        set_property(TARGET ${program} APPEND PROPERTY LINK_DEPENDS ${CMAKE_BINARY_DIR}/korvath-server)
    endforeach()
endfunction()
cmake_language(DEFER CALL server_joins)
