pkg_check_modules(engineLibraries REQUIRED IMPORTED_TARGET
    epoxy
    libcurl
    openal
    openssl
    sdl2)
target_link_libraries(engine PUBLIC PkgConfig::engineLibraries)
