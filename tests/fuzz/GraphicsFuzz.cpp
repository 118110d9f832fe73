#include "engine/graphics/Image.h"
#include "tests/fuzz/Fuzz.h"

FUZZ(Image)
{
    try {
        const Image image = Image::Decode(input);
        if (image.pixels.size() != std::size_t(image.width) * image.height * 4)
            std::abort();
    } catch (const std::runtime_error&) {
    }
}
