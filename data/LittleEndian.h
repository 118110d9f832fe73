// LittleEndian.h: numbers in packed data, lowest byte first.
#pragma once

#include <bit>
#include <cstdint>
#include <cstring>

static_assert(std::endian::native == std::endian::little);

inline std::uint32_t ReadUint32(const char* from)
{
    std::uint32_t number;
    std::memcpy(&number, from, sizeof number);
    return number;
}

inline void WriteUint32(char* to, std::uint32_t number)
{
    std::memcpy(to, &number, sizeof number);
}
