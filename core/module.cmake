pkg_check_modules(coreLibraries REQUIRED IMPORTED_TARGET icu-uc libxxhash)
target_link_libraries(core PUBLIC PkgConfig::coreLibraries)
