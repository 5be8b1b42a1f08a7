find_package(SQLite3 REQUIRED)
target_link_libraries(${MODULE} PRIVATE SQLite::SQLite3)
