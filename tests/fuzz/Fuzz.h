// Fuzz.h: readers of outside bytes, run on any bytes at all.
//
//     FUZZ(Base85)
//     {
//         Base85V2::Decode(input);
//     }
//
// A file of such targets is all that a reader needs, with a few small inputs to begin from in seeds/Base85/. A crash, a hang, an
// exception that leaves the target and a huge allocation are failures; it may call std::abort() for others.
#pragma once

#include <string_view>

struct FuzzTarget {
    using Function = void (*)(std::string_view input);

    FuzzTarget(std::string_view name, Function run);

    std::string_view name;
    Function run;
    const FuzzTarget* next;
};

#define FUZZ(Name)                                                                                                                         \
    static void Fuzz##Name(std::string_view input);                                                                                        \
    static const FuzzTarget target##Name(#Name, &Fuzz##Name);                                                                              \
    static void Fuzz##Name(std::string_view input)
