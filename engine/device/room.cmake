find_package(SDL2 REQUIRED)
target_link_libraries(${ROOM} PRIVATE SDL2::SDL2)
set_source_files_properties(${ROOM_DIR}/Device.cpp PROPERTIES COMPILE_DEFINITIONS APP_VERSION="${PROJECT_VERSION}")
