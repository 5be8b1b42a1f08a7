find_package(SDL2 REQUIRED)
target_link_libraries(${MODULE} PRIVATE SDL2::SDL2)
target_compile_definitions(${MODULE} PRIVATE APP_VERSION="${PROJECT_VERSION}")
