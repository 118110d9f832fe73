/*
 * Encodes tiny pictures as PNG and JPEG and decodes them again, to check the order of the rows,
 * the alpha and the refusal of broken files.
 */
#include "engine/graphics/Image.h"

#include <turbojpeg.h>

namespace
{

/// Red below, translucent blue above.
Image TwoRows()
{
    return {1, 2, {255, 0, 0, 255, 0, 0, 255, 128}};
}

// The flag tells the library that the first row in memory is the lowest. It allocates the buffer
// itself, so the bytes are copied before tjFree.
std::string EncodeJpeg(const Image& image)
{
    const std::unique_ptr<void, decltype(&tjDestroy)> jpeg(tjInitCompress(), tjDestroy);
    unsigned char* buffer = nullptr;
    unsigned long size = 0;
    tjCompress2(jpeg.get(), image.pixels.data(), image.width, 0, image.height, TJPF_RGBA, &buffer, &size, TJSAMP_444, 100, TJFLAG_BOTTOMUP);
    std::string file(reinterpret_cast<char*>(buffer), size);
    tjFree(buffer);
    return file;
}

} // namespace

TEST(ImageTest, ReadsPicturesWithTheLowestRowFirst)
{
    const Image png = Image::Decode(TwoRows().EncodePng());
    EXPECT_EQ(png.width, 1);
    EXPECT_EQ(png.height, 2);
    EXPECT_EQ(png.pixels, TwoRows().pixels);

    const Image jpeg = Image::Decode(EncodeJpeg({8, 16, std::vector<std::uint8_t>(8 * 16 * 4, 200)}));
    EXPECT_EQ(jpeg.width, 8);
    EXPECT_EQ(jpeg.height, 16);
    // JPEG loses a little, hence the tolerance, and has no alpha: the 200 put in comes back as
    // 255.
    EXPECT_NEAR(jpeg.pixels[0], 200, 2);
    EXPECT_EQ(jpeg.pixels[3], 255);
}

TEST(ImageTest, RefusesBadFiles)
{
    const std::string png = TwoRows().EncodePng();
    const std::string jpeg = EncodeJpeg(TwoRows());
    // Besides cut files there is a complete one, refused for its width of 4097 alone.
    const std::string files[] = {
        "",
        "GIF89a",
        png.substr(0, 30),
        png.substr(0, png.size() - 20),
        jpeg.substr(0, 10),
        jpeg.substr(0, jpeg.size() / 2),
        Image{4097, 1, std::vector<std::uint8_t>(4097 * 4)}.EncodePng(),
    };
    for (const std::string& file : files)
        EXPECT_THROW(Image::Decode(file), std::runtime_error) << testing::PrintToString(file.substr(0, 40));
}
