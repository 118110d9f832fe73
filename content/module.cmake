pkg_check_modules(isal REQUIRED IMPORTED_TARGET libisal)
target_link_libraries(content PUBLIC PkgConfig::isal)
