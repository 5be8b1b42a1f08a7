# tools/pack turns content/tables/*.tsv into the enciphered files that the game loads, beside its program. The key is
# made with them, and lies there too.
set(tables_out ${CMAKE_BINARY_DIR}/tables)
file(GLOB rows CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/content/tables/*.tsv ${CMAKE_SOURCE_DIR}/schema/*/*.schema)
file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/rows.txt CONTENT "${rows}")  # a file that goes away is newer than nothing
add_custom_command(
  OUTPUT ${tables_out}/packed
  COMMAND ${CMAKE_SOURCE_DIR}/tools/pack tables --key-file ${tables_out}/key ${tables_out}
  COMMAND ${CMAKE_COMMAND} -E touch ${tables_out}/packed
  DEPENDS ${rows} ${CMAKE_BINARY_DIR}/rows.txt ${CMAKE_SOURCE_DIR}/tools/pack ${CMAKE_SOURCE_DIR}/tools/schema.py
  COMMENT "Packing content/tables" VERBATIM)
add_custom_target(pack_tables DEPENDS ${tables_out}/packed)
add_dependencies(${MODULE} pack_tables)
if(TESTED)
  add_test(NAME content/tables COMMAND ${CMAKE_SOURCE_DIR}/tools/pack check)
  add_test(NAME content/world COMMAND ${CMAKE_SOURCE_DIR}/tests/tools/world_test)
  add_test(NAME tools/pack COMMAND ${CMAKE_SOURCE_DIR}/tests/tools/pack_test)
endif()
