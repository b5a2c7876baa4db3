# The local game server. It speaks with the game's own classes, so that both always agree.
file(GLOB SERVER_SOURCES CONFIGURE_DEPENDS tools/gameserver/*.cpp)
add_executable(korvath-server ${SERVER_SOURCES})
target_include_directories(korvath-server PRIVATE tools)
target_link_libraries(korvath-server PRIVATE korvath-game)

# Whoever builds the game or its tests wants it too.
function(server_joins)
    add_dependencies(korvath korvath-server)
    add_dependencies(korvath-tests korvath-server)
    target_sources(korvath-bench PRIVATE tests/network/LocalServer.cpp)
    add_dependencies(korvath-bench korvath-server)
endfunction()
cmake_language(DEFER CALL server_joins)
