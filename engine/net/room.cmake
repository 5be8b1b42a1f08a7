find_package(CURL REQUIRED)
find_package(OpenSSL REQUIRED)
target_link_libraries(${ROOM} PRIVATE CURL::libcurl OpenSSL::SSL Threads::Threads)
if(CHECKED)
  # With the checks for undefined behaviour, g++ needs ten minutes for the coroutines of these two.
  set_source_files_properties(${ROOM_DIR}/WebSocket.cpp ${ROOM_DIR}/WebServer.cpp PROPERTIES SKIP_PRECOMPILE_HEADERS ON
    COMPILE_OPTIONS "-include;${CMAKE_SOURCE_DIR}/engine/pch.h;-O0;-fno-sanitize=undefined,float-cast-overflow")
endif()
