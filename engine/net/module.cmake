find_package(CURL REQUIRED)
find_package(OpenSSL REQUIRED)
target_link_libraries(${MODULE} PRIVATE CURL::libcurl OpenSSL::SSL Threads::Threads)
# These two take long, and so are compiled side by side.
set(slow ${MODULE_DIR}/WebSocket.cpp ${MODULE_DIR}/WebServer.cpp)
list(REMOVE_ITEM SOURCES ${slow})
target_sources(${MODULE} PRIVATE ${slow})
# Boost knows only g++ to have coroutines.
set_source_files_properties(${slow} PROPERTIES COMPILE_DEFINITIONS "BOOST_ASIO_HAS_CO_AWAIT;BOOST_ASIO_HAS_STD_COROUTINE")
if(TESTED)
  # With the checks for undefined behaviour, g++ needs ten minutes for their coroutines.
  set_source_files_properties(${slow} PROPERTIES SKIP_PRECOMPILE_HEADERS ON
    COMPILE_OPTIONS "-include;engine/pch.h;-O0;-fno-sanitize=undefined,float-cast-overflow")
endif()
