find_package(CURL REQUIRED)
find_package(OpenSSL REQUIRED)
target_link_libraries(${ROOM} PRIVATE CURL::libcurl OpenSSL::SSL Threads::Threads)
