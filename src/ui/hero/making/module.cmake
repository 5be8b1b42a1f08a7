find_package(pugixml REQUIRED)
target_link_libraries(${MODULE} PRIVATE pugixml::pugixml)
