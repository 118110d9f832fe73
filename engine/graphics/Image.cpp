/*
 * Turns PNG and JPEG files into RGBA pixels and writes pixels back as PNG. Decode chooses the
 * decoder by the first bytes of the file, and both decoders get their memory from MakeImage, which
 * checks the size first. Files store the top row first but an Image the lowest, so each path flips
 * the rows. Failures are thrown as std::runtime_error.
 */
#include "engine/graphics/Image.h"

#include <png.h>
#include <turbojpeg.h>

namespace
{

Image MakeImage(std::uint32_t width, std::uint32_t height)
{
    // Checked before anything is allocated, which bounds the pixels at 4096 x 4096 x 4 bytes, or
    // 64 MiB. A negative side would arrive as a huge unsigned number and be refused too.
    if (width == 0 || height == 0 || width > Image::maximumSide || height > Image::maximumSide)
        throw std::runtime_error(fmt::format("A picture of {} x {} pixels can't be loaded.", width, height));
    return {int(width), int(height), std::vector<std::uint8_t>(std::size_t{width} * height * 4)};
}

/// A row that is stored this far behind the one above it lies below it.
int UpwardStride(const Image& image)
{
    return -image.width * 4;
}

/// The library takes as much memory as a chunk claims to need, so none may claim more than the file has.
bool HasWholeChunks(std::string_view file)
{
    constexpr std::size_t frame = 12; // Length, type and checksum.
    // Starts behind the signature of 8 bytes. A first chunk with 13 bytes of data leads to 8 + 13
    // + 12 = 33. The condition also keeps the subtraction below from wrapping around.
    for (std::size_t at = 8; file.size() >= at + frame;) {
        const std::size_t length = png_get_uint_32(reinterpret_cast<png_const_bytep>(file.data() + at));
        if (length > file.size() - at - frame)
            return false;
        if (file.substr(at + 4, 4) == "IEND")
            return true;
        at += length + frame;
    }
    return false;
}

Image DecodePng(std::string_view file)
{
    if (!HasWholeChunks(file))
        throw std::runtime_error("A PNG file is damaged.");
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    // Frees what the library holds even when an exception leaves the function.
    const std::unique_ptr<png_image, decltype(&png_image_free)> cleanUp(&png, png_image_free);
    if (!png_image_begin_read_from_memory(&png, file.data(), file.size()))
        throw std::runtime_error(fmt::format("A PNG file can't be read: {}", png.message));
    // Set after the header is read, which fills in the file's own format; the library then
    // converts to this one.
    png.format = PNG_FORMAT_RGBA;
    Image image = MakeImage(png.width, png.height);
    if (!png_image_finish_read(&png, nullptr, image.pixels.data(), UpwardStride(image), nullptr))
        throw std::runtime_error(fmt::format("A PNG file can't be read: {}", png.message));
    return image;
}

Image DecodeJpeg(std::string_view file)
{
    const std::unique_ptr<void, decltype(&tjDestroy)> jpeg(tjInitDecompress(), tjDestroy);
    const auto* bytes = reinterpret_cast<const unsigned char*>(file.data());
    const auto require = [&](int result) {
        if (result != 0)
            throw std::runtime_error(fmt::format("A JPEG file can't be read: {}", tjGetErrorStr2(jpeg.get())));
    };
    int width = 0, height = 0, subsampling = 0, colorSpace = 0;
    require(tjDecompressHeader3(jpeg.get(), bytes, file.size(), &width, &height, &subsampling, &colorSpace));
    Image image = MakeImage(width, height);
    // A pitch of 0 means rows without gaps. Warnings count as failures, so a truncated file is
    // refused instead of giving a partly grey picture.
    require(tjDecompress2(jpeg.get(), bytes, file.size(), image.pixels.data(), width, 0, height, TJPF_RGBA,
                          TJFLAG_BOTTOMUP | TJFLAG_STOPONWARNING | TJFLAG_LIMITSCANS));
    return image;
}

} // namespace

Image Image::Decode(std::string_view file)
{
    if (file.starts_with("\x89PNG"))
        return DecodePng(file);
    if (file.starts_with("\xff\xd8"))
        return DecodeJpeg(file);
    throw std::runtime_error("A picture is neither a PNG nor a JPEG file.");
}

std::string Image::EncodePng() const
{
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    png.width = width;
    png.height = height;
    png.format = PNG_FORMAT_RGBA;
    // An upper limit for the file; writing replaces it with the true size, to which the string is
    // then cut.
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(png);
    std::string file(size, '\0');
    if (!png_image_write_to_memory(&png, file.data(), &size, 0, pixels.data(), UpwardStride(*this), nullptr))
        throw std::runtime_error(fmt::format("A PNG file can't be written: {}", png.message));
    file.resize(size);
    return file;
}
