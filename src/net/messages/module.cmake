# protoc writes the message classes into the build folder, as "net/messages/player_event.proto.txt.pb.h".
find_package(Protobuf REQUIRED)
set(messages_out ${CMAKE_BINARY_DIR}/generated/net/messages)
set(messages_in ${CMAKE_SOURCE_DIR}/schema/messages)
file(MAKE_DIRECTORY ${messages_out})
set(messages_written "")
foreach(schema player_event.proto.txt login_proof.proto socketCluster.proto)
  string(REGEX REPLACE "\\.proto$" "" name ${schema})
  add_custom_command(
    OUTPUT ${messages_out}/${name}.pb.cc ${messages_out}/${name}.pb.h
    COMMAND protobuf::protoc --proto_path=${messages_in} --cpp_out=${messages_out} ${messages_in}/${schema}
    DEPENDS ${messages_in}/${schema}
    VERBATIM)
  list(APPEND messages_written ${messages_out}/${name}.pb.cc ${messages_out}/${name}.pb.h)
  set_source_files_properties(${messages_out}/${name}.pb.cc PROPERTIES COMPILE_OPTIONS -w)
endforeach()
add_custom_target(write_messages DEPENDS ${messages_written})
add_dependencies(generated write_messages)
target_sources(${MODULE} PRIVATE ${messages_written})
target_link_libraries(${MODULE} PUBLIC protobuf::libprotobuf)
