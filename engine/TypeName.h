// TypeName.h: what a class is called in the source, for the log and for those who count by it.
#pragma once

#include <exception>
#include <string>
#include <typeinfo>

/// With its namespaces.
std::string TypeName(const std::type_info& type);
/// Of an exception that is there.
std::string TypeName(const std::exception_ptr& error);
/// "Door::Open(int)" for the name by which the linker knows it. Other names stay as they are.
std::string Demangle(const char* name);
