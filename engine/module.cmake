pkg_check_modules(engineLibraries REQUIRED IMPORTED_TARGET
    bullet
    epoxy
    freetype2
    fribidi
    harfbuzz
    icu-uc
    libcurl
    libpng
    libturbojpeg
    openal
    openssl
    sdl2)
target_link_libraries(engine PUBLIC PkgConfig::engineLibraries Detour backtrace)
target_include_directories(engine SYSTEM PRIVATE /usr/include/recastnavigation)
# This library comes with the compiler's own. Its header lies among those of another compiler, which must stay out of the way.
execute_process(COMMAND ${CMAKE_CXX_COMPILER} --print-file-name=include/backtrace.h
    OUTPUT_VARIABLE backtrace OUTPUT_STRIP_TRAILING_WHITESPACE)
configure_file(${backtrace} ${CMAKE_BINARY_DIR}/described/backtrace.h COPYONLY)
# Tests that play the game take less than half the time. The preset debug is for stepping through the engine.
always_optimise(${sources})
