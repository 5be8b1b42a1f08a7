find_package(spdlog REQUIRED)
target_link_libraries(${ROOM} PRIVATE spdlog::spdlog)
