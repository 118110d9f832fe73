pkg_check_modules(icuSearch REQUIRED IMPORTED_TARGET icu-i18n)
target_link_libraries(graph PUBLIC PkgConfig::icuSearch)
