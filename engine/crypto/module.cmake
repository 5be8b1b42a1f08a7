find_package(OpenSSL REQUIRED)
target_link_libraries(${MODULE} PRIVATE OpenSSL::Crypto)
