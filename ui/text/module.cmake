pkg_check_modules(icuNumbers REQUIRED IMPORTED_TARGET icu-i18n)
target_link_libraries(ui_text PUBLIC PkgConfig::icuNumbers)
