# tools/schemac writes the enumerations, tables, records and events of schema/ into the build folder: "enums/Item.h",
# "tables/Item.h", "records/Player.h", "events/EType.h".
find_package(Python3 REQUIRED COMPONENTS Interpreter)
file(GLOB schemas CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/schema/enums/* ${CMAKE_SOURCE_DIR}/schema/tables/*
  ${CMAKE_SOURCE_DIR}/schema/records/* ${CMAKE_SOURCE_DIR}/schema/events/*)
execute_process(COMMAND ${Python3_EXECUTABLE} ${CMAKE_SOURCE_DIR}/tools/schemac --list
  OUTPUT_VARIABLE written OUTPUT_STRIP_TRAILING_WHITESPACE COMMAND_ERROR_IS_FATAL ANY)
string(REPLACE "\n" ";" written "${written}")
list(TRANSFORM written PREPEND ${CMAKE_BINARY_DIR}/generated/)
# The list of them is a dependency of its own: a file that goes away is newer than nothing.
file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/schemas.txt CONTENT "${schemas}")
add_custom_command(
  OUTPUT ${written}
  COMMAND ${Python3_EXECUTABLE} ${CMAKE_SOURCE_DIR}/tools/schemac ${CMAKE_BINARY_DIR}/generated
  DEPENDS ${schemas} ${CMAKE_BINARY_DIR}/schemas.txt ${CMAKE_SOURCE_DIR}/tools/schemac ${CMAKE_SOURCE_DIR}/tools/schema.py
  COMMENT "Compiling schema/" VERBATIM)
add_custom_target(write_schema DEPENDS ${written})
add_dependencies(generated write_schema)
# Tables and records are two more units of this module.
foreach(kind tables records)
  set(unit ${written})
  list(FILTER unit INCLUDE REGEX "/generated/${kind}/.*\\.cpp$")
  list(REMOVE_ITEM written ${unit})
  list(TRANSFORM unit REPLACE ".*/generated/(.*)" "#include \"\\1\"\n")
  string(JOIN "" lines ${unit})
  file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/units/generated_${kind}.cpp CONTENT "${lines}")
  target_sources(${MODULE} PRIVATE ${CMAKE_BINARY_DIR}/units/generated_${kind}.cpp)
endforeach()
target_sources(${MODULE} PRIVATE ${written})
