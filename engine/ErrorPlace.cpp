#include "engine/ErrorPlace.h"

#include <charconv>
#include <csignal>
#include <cstring>
#include <mutex>

#include <backtrace.h>
#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>
#include <unistd.h>

#include "engine/TypeName.h"

extern "C" const char __executable_start, etext; // Between them the linker puts the code of the program itself.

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

constexpr int mostPlaces = 3;

constexpr auto ignore = [](void*, const char*, int) {}; // A program without debug information has no places.

/// What reads this program's debug information.
backtrace_state* GetProgram()
{
    static backtrace_state* const program = backtrace_create_state(nullptr, true, ignore, nullptr);
    return program;
}

/// Neither the engine nor libraries, some of which name their files as if they were below the checkout.
bool IsTold(std::uintptr_t address, std::string_view file)
{
    return address >= reinterpret_cast<std::uintptr_t>(&__executable_start) && address < reinterpret_cast<std::uintptr_t>(&etext) &&
           file.starts_with("./") && !file.starts_with("./engine/");
}

struct Place {
    std::string function, file;
    int line = 0;
};

/// More than one if the compiler has put functions into their caller.
std::vector<Place> FindPlaces(void* call)
{
    const std::uintptr_t address = reinterpret_cast<std::uintptr_t>(call) - 1; // It is where the call returns to.
    std::vector<Place> places;
    const auto add = [](void* to, std::uintptr_t, const char* file, int line, const char* function) {
        if (file)
            static_cast<std::vector<Place>*>(to)->push_back({function ? function : "", file, line});
        return 0;
    };
    backtrace_pcinfo(GetProgram(), address, add, ignore, &places);
    const auto name = [](void* place, std::uintptr_t, const char* function, std::uintptr_t, std::uintptr_t) {
        if (function)
            static_cast<Place*>(place)->function = Demangle(function);
    };
    if (!places.empty()) { // Only this name has the class and the parameters.
        backtrace_syminfo(GetProgram(), address, name, ignore, &places.back());
        std::string& function = places.back().function;
        function.resize(std::min(function.find(" [clone"), function.size())); // Part of a task.
    }
    return places;
}

/// The lines for one call.
const std::vector<std::string>& Describe(void* call)
{
    static std::map<void*, std::vector<std::string>> known; // What fails in each frame must not make it slow.
    const auto [found, isNew] = known.try_emplace(call);
    if (isNew)
        for (const Place& place : FindPlaces(call))
            if (IsTold(reinterpret_cast<std::uintptr_t>(call), place.file))
                found->second.push_back(fmt::format("\n    at {} ({}:{})", place.function, place.file.substr(2), place.line));
    return found->second;
}

// ---- Crashes. The memory may be damaged, or locked by whoever has crashed: until the end nothing is taken of it.

void Write(std::string_view text)
{
    while (!text.empty()) {
        const ssize_t written = write(STDERR_FILENO, text.data(), text.size());
        if (written <= 0)
            return;
        text.remove_prefix(static_cast<std::size_t>(written));
    }
}

/// "Probe::EachFrame" for "_ZN5Probe9EachFrameEv", whose names stand behind their lengths.
void WriteFunction(std::string_view symbol)
{
    if (!symbol.starts_with("_Z"))
        return Write(symbol);
    symbol.remove_prefix(std::min(symbol.find_first_of("123456789"), symbol.size()));
    std::size_t length = 0;
    for (bool isFirst = true;; isFirst = false) {
        const auto [end, error] = std::from_chars(symbol.data(), symbol.data() + symbol.size(), length);
        symbol.remove_prefix(static_cast<std::size_t>(end - symbol.data()));
        if (error != std::errc() || length > symbol.size())
            return;
        const std::string_view name = symbol.substr(0, length);
        Write(isFirst ? "" : "::");
        Write(name == "_GLOBAL__N_1" ? "(anonymous namespace)" : name);
        symbol.remove_prefix(length);
    }
}

/// Returns whether there are enough.
int WritePlace(void* count, std::uintptr_t address, const char* file, int line, const char* function)
{
    if (!file || !IsTold(address, file))
        return 0;
    Write("\n    at ");
    const auto writeSymbol = [](void*, std::uintptr_t, const char* symbol, std::uintptr_t, std::uintptr_t) {
        WriteFunction(symbol ? symbol : "");
    };
    if (function)
        WriteFunction(function);
    else
        backtrace_syminfo(GetProgram(), address, writeSymbol, ignore, nullptr);
    std::array<char, 16> digits{};
    const char* const end = std::to_chars(digits.data(), digits.data() + digits.size(), line).ptr;
    Write(" (");
    Write(file + std::strlen("./"));
    Write(":");
    Write({digits.data(), end});
    Write(")");
    return ++*static_cast<int*>(count) == mostPlaces;
}

void TellCrash(int signal)
{
    Write("The program has crashed: ");
    Write(sigdescr_np(signal));
    int count = 0;
    backtrace_full(GetProgram(), 0, &WritePlace, ignore, &count);
    Write("\n");
    std::signal(signal, SIG_DFL);
    std::raise(signal); // It ends the program as soon as this function returns.
}

/// Also if the stack was too small. A sanitizer, which has come first, tells more.
const bool areCrashesTold = [] {
    static std::array<std::byte, 1 << 20> memory;
    const stack_t stack{.ss_sp = memory.data(), .ss_flags = 0, .ss_size = memory.size()};
    sigaltstack(&stack, nullptr);
    GetProgram();
    for (const int signal : {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGABRT}) {
        struct sigaction action{};
        sigaction(signal, nullptr, &action);
        if (action.sa_handler != SIG_DFL)
            continue;
        action.sa_handler = &TellCrash;
        action.sa_flags = SA_ONSTACK;
        sigaction(signal, &action, nullptr);
    }
    return true;
}();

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
    const Throw made = Find(dynamic_cast<const void*>(&exception));
    static std::mutex mutex;
    const std::lock_guard lock(mutex);
    std::string text;
    int count = 0;
    for (void* call : made.calls) {
        if (!call)
            break;
        for (const std::string& line : Describe(call)) {
            if (++count > mostPlaces)
                return text;
            text += line;
        }
    }
    return text;
}
