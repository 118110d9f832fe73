#include "engine/graphics/Texture.h"

#include <epoxy/gl.h>

#include "engine/GlobalState.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/Window.h"

namespace
{

struct DriverFormat {
    unsigned storage;
    unsigned layout;
    int bytesPerPixel;
};

DriverFormat GetDriverFormat(Texture::Format format)
{
    switch (format) {
    case Texture::Format::Alpha:
        return {GL_R8, GL_RED, 1};
    case Texture::Format::RedGreen:
        return {GL_RG8, GL_RG, 2};
    default:
        return {GL_RGBA8, GL_RGBA, 4};
    }
}

Image ReadFramebuffer(unsigned framebuffer, int width, int height)
{
    Image image{width, height, std::vector<std::uint8_t>(std::size_t(width) * height * 4)};
    if (!Window::IsOpen())
        return image;
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, image.pixels.data());
    return image;
}

/// A texture that can be borrowed.
struct Spare {
    Ref<RenderTexture> texture;
    std::int32_t frame; ///< in which it was given back
};
Global<std::vector<Spare>> spares;
constexpr std::int32_t framesUntilUnused = 60;

} // namespace

Texture::Texture(int width, int height, Format format, bool mipmaps) : mipmaps(mipmaps)
{
    Resize(width, height, format);
}

void Texture::Resize(int newWidth, int newHeight, Format newFormat)
{
    if (newWidth <= 0 || newHeight <= 0)
        throw std::invalid_argument("A texture needs at least one pixel.");
    width = newWidth;
    height = newHeight;
    format = newFormat;
    if (!Window::IsOpen())
        return;
    driverTexture = DriverObject::Make<&glGenTextures, &glDeleteTextures>();
    Bind();
    const int levels = mipmaps ? 1 + int(std::log2(std::max(width, height))) : 1;
    glTexStorage2D(GL_TEXTURE_2D, levels, GetDriverFormat(format).storage, width, height);
    SetFilter(filter);
    SetWrap(wrap);
    if (format == Format::Alpha) {
        const int whiteWithAlpha[] = {GL_ONE, GL_ONE, GL_ONE, GL_RED};
        for (int channel = 0; channel < 4; ++channel)
            glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_R + channel, whiteWithAlpha[channel]);
    }
}

void Texture::Bind() const
{
    glBindTexture(GL_TEXTURE_2D, driverTexture.Get());
}

void Texture::SetFilter(Filter newFilter)
{
    filter = newFilter;
    if (!driverTexture)
        return;
    Bind();
    const int plain = filter == Filter::Linear ? GL_LINEAR : GL_NEAREST;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, plain);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, mipmaps && filter == Filter::Linear ? GL_LINEAR_MIPMAP_LINEAR : plain);
}

void Texture::SetWrap(Wrap newWrap)
{
    wrap = newWrap;
    if (!driverTexture)
        return;
    Bind();
    for (const unsigned axis : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
        glTexParameteri(GL_TEXTURE_2D, axis, wrap == Wrap::Clamp ? GL_CLAMP_TO_EDGE : GL_REPEAT);
}

Texture2D::Texture2D(int width, int height, Format format, bool mipmaps) : Texture(width, height, format, mipmaps)
{
    SetPixels(0, 0, width, height, std::vector<std::uint8_t>(std::size_t(width) * height * GetDriverFormat(format).bytesPerPixel));
}

Texture2D::Texture2D(const Image& image, bool mipmaps) : Texture(image.width, image.height, Format::Color, mipmaps)
{
    SetPixels(0, 0, width, height, image.pixels);
}

void Texture2D::SetImage(const Image& image)
{
    Resize(image.width, image.height, Format::Color);
    SetPixels(0, 0, width, height, image.pixels);
}

void Texture2D::SetPixels(int x, int y, int partWidth, int partHeight, std::span<const std::uint8_t> pixels)
{
    const DriverFormat driverFormat = GetDriverFormat(format);
    const bool inside = x >= 0 && y >= 0 && partWidth >= 0 && partHeight >= 0 && partWidth <= width - x && partHeight <= height - y;
    if (!inside || pixels.size() != std::size_t(partWidth) * partHeight * driverFormat.bytesPerPixel)
        throw std::invalid_argument("These pixels don't fit into the texture.");
    if (!driverTexture)
        return;
    Bind();
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, partWidth, partHeight, driverFormat.layout, GL_UNSIGNED_BYTE, pixels.data());
    if (mipmaps)
        glGenerateMipmap(GL_TEXTURE_2D);
}

RenderTexture::RenderTexture(int width, int height) : Texture(width, height, Format::Color, false)
{
    SetWrap(Wrap::Clamp);
    if (!driverTexture)
        return;
    depthBuffer = DriverObject::Make<&glGenRenderbuffers, &glDeleteRenderbuffers>();
    glBindRenderbuffer(GL_RENDERBUFFER, depthBuffer.Get());
    glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH_COMPONENT24, width, height);
    framebuffer = DriverObject::Make<&glGenFramebuffers, &glDeleteFramebuffers>();
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer.Get());
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, driverTexture.Get(), 0);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, depthBuffer.Get());
}

RenderTexture& RenderTexture::Borrow(int width, int height)
{
    const auto found = std::ranges::find_if(
        *spares, [=](const Spare& spare) { return spare.texture && spare.texture->width == width && spare.texture->height == height; });
    if (found == spares->end())
        return World::CreateAsset<RenderTexture>(width, height);
    RenderTexture& texture = *found->texture;
    spares->erase(found);
    texture.SetFilter(Filter::Linear);
    texture.SetWrap(Wrap::Clamp);
    return texture;
}

void RenderTexture::GiveBack()
{
    if (std::ranges::none_of(*spares, [this](const Spare& spare) { return spare.texture == this; }))
        spares->push_back({this, Time::frameCount});
}

void RenderTexture::EndUnused()
{
    std::erase_if(*spares, [](const Spare& spare) {
        const bool unused = Time::frameCount - spare.frame > framesUntilUnused;
        if (unused)
            World::Destroy(spare.texture);
        return unused;
    });
}

Image RenderTexture::ReadPixels() const
{
    return ReadFramebuffer(framebuffer.Get(), width, height);
}

Image RenderTexture::ReadScreen()
{
    Image image = ReadFramebuffer(0, Screen::width, Screen::height);
    for (std::size_t alpha = 3; alpha < image.pixels.size(); alpha += 4)
        image.pixels[alpha] = 255;
    return image;
}

#include "engine/graphics/Texture.described.h"
