// TypeName.h: what a class is called in the source, for the log and for those who count by it.
#pragma once

#include <string>
#include <typeinfo>

/// With its namespaces.
std::string TypeName(const std::type_info& type);
