/*
 * Turns the compiler's type names into readable ones, also for a stored exception, which it
 * rethrows to learn its type.
 */
#include "engine/TypeName.h"

#include <cstdlib>
#include <memory>

#include <cxxabi.h>

std::string TypeName(const std::type_info& type)
{
    return Demangle(type.name());
}

std::string TypeName(const std::exception_ptr& error)
{
    try {
        std::rethrow_exception(error);
    } catch (...) {
        return TypeName(*abi::__cxa_current_exception_type());
    }
}

std::string Demangle(const char* name)
{
    // The result comes from malloc, hence std::free; it is null for names that can't be demangled.
    const std::unique_ptr<char, decltype(&std::free)> readable(abi::__cxa_demangle(name, nullptr, nullptr, nullptr), std::free);
    return readable ? readable.get() : name;
}
