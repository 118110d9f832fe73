// ForgottenFields.h: a test's help to see that a class is described completely.
#pragma once

#include <algorithm>
#include <array>
#include <vector>

#include "engine/Reflect.h"

/// The offsets of bytes that the constructor sets but no described field covers.
/// In a class with virtual functions the first eight hold its table of them and don't count.
template<class T>
std::vector<std::size_t> FindForgottenBytes()
{
    const reflect::Type& type = *reflect::TypeOf<T>();
    std::vector<bool> isSet(sizeof(T));
    for (const int pattern : {0x5A, 0xA5}) {
        alignas(T) std::array<unsigned char, sizeof(T)> memory;
        memory.fill(static_cast<unsigned char>(pattern));
        auto* object = new (memory.data()) T; // Without (), which would clear the bytes between the fields, too.
        for (std::size_t i = std::is_polymorphic_v<T> ? sizeof(void*) : 0; i < sizeof(T); ++i)
            isSet[i] = isSet[i] || memory[i] != pattern;
        object->~T();
    }
    for (const reflect::Field* field : type.AllFields())
        std::fill_n(isSet.begin() + field->offset, field->type->size, false);
    std::vector<std::size_t> forgotten;
    for (std::size_t i = 0; i < sizeof(T); ++i) {
        if (isSet[i])
            forgotten.push_back(i);
    }
    return forgotten;
}
