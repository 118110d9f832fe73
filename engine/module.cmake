pkg_check_modules(engineLibraries REQUIRED IMPORTED_TARGET
    bullet
    epoxy
    freetype2
    fribidi
    harfbuzz
    libcurl
    libpng
    libturbojpeg
    openal
    openssl
    sdl2)
target_link_libraries(engine PUBLIC PkgConfig::engineLibraries Detour)
target_include_directories(engine SYSTEM PRIVATE /usr/include/recastnavigation)
# Tests that play the game take less than half the time. Who wants to step through the engine takes this line out meanwhile.
always_optimise(${sources})
