// TypeName.h: what a class is called in the source, for the log and for those who count by it.
#pragma once

#include <string>
#include <typeinfo>

/// With its namespaces.
std::string TypeName(const std::type_info& type);
/// "Door::Open(int)" for the name by which the linker knows it. Other names stay as they are.
std::string Demangle(const char* name);
