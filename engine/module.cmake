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
always_optimise(engine/Json.cpp engine/JsonWriter.cpp engine/Map.cpp engine/Reflect.cpp)
