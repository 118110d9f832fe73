pkg_check_modules(codecs REQUIRED IMPORTED_TARGET libcrypto liblz4 liblzma libzstd)
target_link_libraries(data PUBLIC PkgConfig::codecs)
always_optimise(data/Base85.cpp data/RezeZovo.cpp)

# Its other options don't go with the precompiled header.
pkg_check_modules(secret REQUIRED libsecret-1)
set_source_files_properties(data/DesktopKeyChain.cpp PROPERTIES INCLUDE_DIRECTORIES "${secret_INCLUDE_DIRS}")
target_link_libraries(data PRIVATE ${secret_LINK_LIBRARIES})
