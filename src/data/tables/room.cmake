# tools/schemac writes the enumerations and tables of schema/ into the build folder: "enums/Item.h", "tables/Item.h".
find_package(Python3 REQUIRED COMPONENTS Interpreter)
file(GLOB schemas CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/schema/enums/* ${CMAKE_SOURCE_DIR}/schema/tables/*)
set(schemac ${CMAKE_SOURCE_DIR}/tools/schemac ${CMAKE_SOURCE_DIR}/tools/schema.py)
execute_process(COMMAND ${Python3_EXECUTABLE} ${CMAKE_SOURCE_DIR}/tools/schemac --list
  OUTPUT_VARIABLE written OUTPUT_STRIP_TRAILING_WHITESPACE COMMAND_ERROR_IS_FATAL ANY)
string(REPLACE "\n" ";" written "${written}")
list(TRANSFORM written PREPEND ${CMAKE_BINARY_DIR}/generated/)
add_custom_command(
  OUTPUT ${written}
  COMMAND ${Python3_EXECUTABLE} ${CMAKE_SOURCE_DIR}/tools/schemac ${CMAKE_BINARY_DIR}/generated
  DEPENDS ${schemas} ${schemac}
  COMMENT "Compiling schema/" VERBATIM)
add_custom_target(write_tables DEPENDS ${written})
add_dependencies(generated write_tables)
target_sources(${ROOM} PRIVATE ${written})

# tools/pack turns content/tables/*.tsv into the enciphered files that the game loads, beside its program. The key is
# made with them, and lies there too.
set(tables_out ${CMAKE_BINARY_DIR}/tables)
file(GLOB rows CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/content/tables/*.tsv)
add_custom_command(
  OUTPUT ${tables_out}/packed
  COMMAND ${CMAKE_SOURCE_DIR}/tools/pack tables --key-file ${tables_out}/key ${tables_out}
  COMMAND ${CMAKE_COMMAND} -E touch ${tables_out}/packed
  DEPENDS ${rows} ${schemas} ${CMAKE_SOURCE_DIR}/tools/pack ${CMAKE_SOURCE_DIR}/tools/schema.py
  COMMENT "Packing content/tables" VERBATIM)
add_custom_target(pack_tables DEPENDS ${tables_out}/packed)
add_dependencies(${ROOM} pack_tables)
if(CHECKED)
  add_test(NAME content/tables COMMAND ${CMAKE_SOURCE_DIR}/tools/pack check)
  add_test(NAME content/world COMMAND ${CMAKE_SOURCE_DIR}/tests/tools/world_test)
  add_test(NAME tools/pack COMMAND ${CMAKE_SOURCE_DIR}/tests/tools/pack_test)
endif()
