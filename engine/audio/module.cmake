find_package(PkgConfig REQUIRED)
pkg_check_modules(SOUND REQUIRED IMPORTED_TARGET openal sndfile)
target_link_libraries(${MODULE} PRIVATE PkgConfig::SOUND)
