pkg_check_modules(codecs REQUIRED IMPORTED_TARGET libcrypto liblz4 liblzma libzstd)
target_link_libraries(data PUBLIC PkgConfig::codecs)
always_optimise(data/Base85.cpp data/RezeZovo.cpp)
