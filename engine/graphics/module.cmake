find_package(SDL2 REQUIRED)
find_package(SDL2_image REQUIRED)
target_link_libraries(${MODULE} PRIVATE SDL2::SDL2 SDL2_image::SDL2_image GLESv2)
