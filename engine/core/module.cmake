find_package(spdlog REQUIRED)
target_link_libraries(${MODULE} PRIVATE spdlog::spdlog)
