// The functions that libFuzzer calls. The program's first argument names the target; without one it lists them.
#include "tests/fuzz/Fuzz.h"

#include <cstdint>
#include <cstdio>
#include <cstdlib>

namespace
{

// Targets in other files register while static objects are built, in no fixed order between files.
// Constant initialisation makes sure that the list's head is set before the first of them.
constinit const FuzzTarget* targets = nullptr;
constinit const FuzzTarget* chosen = nullptr;

} // namespace

// The exchange makes this target the new head and returns the old one as its next, so no memory is
// allocated.
FuzzTarget::FuzzTarget(std::string_view name, Function run) : name(name), run(run), next(std::exchange(targets, this)) {}

extern "C" int LLVMFuzzerInitialize(int* argumentCount, char*** arguments)
{
    const std::string_view name = *argumentCount > 1 ? (*arguments)[1] : "";
    for (const FuzzTarget* target = targets; target; target = target->next)
        if (target->name == name)
            chosen = target;
    // Ends the program unless a target was found, so chosen is never null once inputs arrive.
    if (!chosen) {
        for (const FuzzTarget* target = targets; target; target = target->next)
            std::printf("%.*s\n", static_cast<int>(target->name.size()), target->name.data());
        if (!name.empty())
            std::printf("There is no reader %s, only these.\n", name.data());
        std::exit(name.empty() ? 0 : 2);
    }

    // The rest is libFuzzer's.
    (*arguments)[1] = (*arguments)[0];
    // The program's name was moved to the second place, so skipping the first turns "fuzz Buff
    // corpus" into "fuzz corpus".
    ++*arguments;
    --*argumentCount;
    return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    chosen->run({reinterpret_cast<const char*>(data), size});
    return 0;
}
