// Image.h: pictures in memory, and the files they come from.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

/// Four bytes a pixel: red, green, blue, alpha. The lowest row comes first, as in a texture.
struct Image {
    int width = 0;
    int height = 0;
    std::vector<std::uint8_t> pixels;

    /// Files with more pixels than that on a side are refused; no phone could draw them.
    static constexpr int maximumSide = 4096;

    /// Reads the content of a PNG or JPEG file. Throws std::runtime_error if it is something else, damaged or too large.
    static Image Decode(std::string_view file);
    std::string EncodePng() const;
};
