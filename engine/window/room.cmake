find_package(SDL2 REQUIRED)
target_link_libraries(${ROOM} PRIVATE SDL2::SDL2)
