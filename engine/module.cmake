pkg_check_modules(sdl REQUIRED IMPORTED_TARGET sdl2)
pkg_check_modules(opengl REQUIRED IMPORTED_TARGET epoxy)
target_link_libraries(engine PUBLIC PkgConfig::sdl PkgConfig::opengl)
