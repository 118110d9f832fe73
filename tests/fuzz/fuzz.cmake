# The program `fuzz`, which tools/fuzz.sh runs. Only the preset sanitize shows it the inner workings of what it tests.
file(GLOB fuzzers CONFIGURE_DEPENDS tests/fuzz/*.cpp)
add_executable(fuzz EXCLUDE_FROM_ALL ${fuzzers})
target_link_libraries(fuzz ${modules})
target_precompile_headers(fuzz PRIVATE <engine/Pch.h>)
target_compile_options(fuzz PRIVATE -fsanitize=fuzzer-no-link)
target_link_options(fuzz PRIVATE -fsanitize=fuzzer)
