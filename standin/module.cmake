pkg_check_modules(checksums REQUIRED IMPORTED_TARGET libisal)
target_link_libraries(standin PUBLIC PkgConfig::checksums)
