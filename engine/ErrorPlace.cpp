#include "engine/ErrorPlace.h"

#include <mutex>

#include <backtrace.h>
#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>

#include "engine/TypeName.h"

namespace
{

struct Throw {
    const void* exception = nullptr;
    std::array<void*, 64> calls{}; ///< innermost first, up to a null
};

/// The last ones of all threads. One may be caught and thrown on much later, by whoever awaits a task.
struct {
    std::mutex mutex;
    std::array<Throw, 64> throws;
    std::size_t count = 0;
} constinit last;

void Remember(const void* exception)
{
    Throw made{exception};
    backtrace(made.calls.data(), static_cast<int>(made.calls.size()));
    const std::lock_guard lock(last.mutex);
    last.throws[last.count++ % last.throws.size()] = made;
}

/// Null if it's no longer known.
Throw Find(const void* exception)
{
    const std::lock_guard lock(last.mutex);
    for (std::size_t i = 1; i <= std::min(last.count, last.throws.size()); ++i) // The memory of an old exception may have a new one.
        if (const Throw& made = last.throws[(last.count - i) % last.throws.size()]; made.exception == exception)
            return made;
    return {};
}

struct Place {
    std::string function, file;
    int line = 0;
};

/// More than one if the compiler has put functions into their caller.
std::vector<Place> FindPlaces(void* call)
{
    constexpr auto ignore = [](void*, const char*, int) {}; // A program without debug information has no places.
    static backtrace_state* const program = backtrace_create_state(nullptr, true, ignore, nullptr);
    const std::uintptr_t address = reinterpret_cast<std::uintptr_t>(call) - 1; // It is where the call returns to.
    std::vector<Place> places;
    const auto add = [](void* to, std::uintptr_t, const char* file, int line, const char* function) {
        if (file)
            static_cast<std::vector<Place>*>(to)->push_back({function ? function : "", file, line});
        return 0;
    };
    backtrace_pcinfo(program, address, add, ignore, &places);
    const auto name = [](void* place, std::uintptr_t, const char* function, std::uintptr_t, std::uintptr_t) {
        if (function)
            static_cast<Place*>(place)->function = Demangle(function);
    };
    if (!places.empty()) { // Only this name has the class and the parameters.
        backtrace_syminfo(program, address, name, ignore, &places.back());
        std::string& function = places.back().function;
        function.resize(std::min(function.find(" [clone"), function.size())); // Part of a task.
    }
    return places;
}

/// The lines for one call: none for those in the engine and in libraries, whose files aren't below the checkout.
const std::vector<std::string>& Describe(void* call)
{
    static std::map<void*, std::vector<std::string>> known; // What fails in each frame must not make it slow.
    const auto [found, isNew] = known.try_emplace(call);
    if (isNew)
        for (const Place& place : FindPlaces(call))
            if (place.file.starts_with("./") && !place.file.starts_with("./engine/"))
                found->second.push_back(fmt::format("\n    at {} ({}:{})", place.function, place.file.substr(2), place.line));
    return found->second;
}

} // namespace

/// Stands before the one of the C++ library, which all that throw call, and calls it. It costs nothing until then.
extern "C" void __cxa_throw(void* exception, std::type_info* type, void (*destroy)(void*))
{
    static const auto original = reinterpret_cast<decltype(&abi::__cxa_throw)>(dlsym(RTLD_NEXT, "__cxa_throw"));
    Remember(exception);
    original(exception, type, destroy);
}

std::string DescribePlace(const std::exception& exception)
{
    constexpr int most = 3;
    const Throw made = Find(dynamic_cast<const void*>(&exception));
    static std::mutex mutex;
    const std::lock_guard lock(mutex);
    std::string text;
    int count = 0;
    for (void* call : made.calls) {
        if (!call)
            break;
        for (const std::string& line : Describe(call)) {
            if (++count > most)
                return text;
            text += line;
        }
    }
    return text;
}
