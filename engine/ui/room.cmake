find_package(pugixml REQUIRED)
target_link_libraries(${ROOM} PRIVATE pugixml::pugixml)
