/*
 * Keeps textures in the driver along with the sizes and settings that the program sees. Resize
 * makes the storage, and the kinds of texture build on it: flat ones and cubes fill it with
 * pixels, render textures attach it to a framebuffer. Without an open window no driver object is
 * made, but sizes, settings and checks work the same. Render textures with several samples are
 * drawn into a second framebuffer, and Finish has to copy that over before the texture is read.
 * Those needed for a short time go round through Borrow and GiveBack, until EndUnused destroys the
 * idle ones.
 */
#include "engine/graphics/Texture.h"

#include <epoxy/gl.h>

#include "engine/Assets.h"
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
    case Texture::Format::Distance:
        return {GL_DEPTH_COMPONENT24, GL_DEPTH_COMPONENT, 4};
    default:
        return {GL_RGBA8, GL_RGBA, 4};
    }
}

unsigned GetDriverTarget(const Texture& texture)
{
    return texture.IsCube() ? GL_TEXTURE_CUBE_MAP : GL_TEXTURE_2D;
}

Image ReadFramebuffer(unsigned framebuffer, int width, int height)
{
    // Without a window, the caller still gets an image of the right size, with all bytes 0.
    Image image{width, height, std::vector<std::uint8_t>(std::size_t(width) * height * 4)};
    if (!Window::IsOpen())
        return image;
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    // Rows come from the bottom up. With four bytes per pixel, each row fits the driver's default
    // alignment of four, whatever the width.
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, image.pixels.data());
    return image;
}

/// For the framebuffer that is bound.
DriverObject MakeBuffer(unsigned format, unsigned attachment, int width, int height)
{
    DriverObject buffer = DriverObject::Make<&glGenRenderbuffers, &glDeleteRenderbuffers>();
    glBindRenderbuffer(GL_RENDERBUFFER, buffer.Get());
    // A sample count of 0 asks for plain storage. Colours and depth of one framebuffer must agree
    // in this, or the driver calls it incomplete.
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, Screen::samples > 1 ? Screen::samples : 0, format, width, height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, attachment, GL_RENDERBUFFER, buffer.Get());
    return buffer;
}

void CopyPixels(const DriverObject& from, unsigned to, int width, int height)
{
    glBindFramebuffer(GL_READ_FRAMEBUFFER, from.Get());
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to);
    // Copying between framebuffers is cut off by the scissor rectangle, so one left over from
    // drawing would let only part of the picture through.
    glDisable(GL_SCISSOR_TEST); // Whoever draws next sets his own.
    // Both rectangles are equal because samples can't be merged and scaled in one copy.
    glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

/// A texture that can be borrowed.
struct Spare {
    Ref<RenderTexture> texture;
    std::int32_t frame; ///< in which it was given back
};
Global<std::vector<Spare>> spares;
constexpr std::int32_t framesUntilUnused = 60;

} // namespace

Texture::Texture(int width, int height, Format format, bool mipmaps, bool isCube) : mipmaps(mipmaps), isCube(isCube)
{
    Resize(width, height, format);
}

void Texture::Resize(int newWidth, int newHeight, Format newFormat)
{
    // Checked before anything is changed, so a failed call leaves the texture as it was.
    if (newWidth <= 0 || newHeight <= 0)
        throw std::invalid_argument("A texture needs at least one pixel.");
    width = newWidth;
    height = newHeight;
    format = newFormat;
    if (!Window::IsOpen())
        return;
    // Storage made by glTexStorage2D can't change its size, so a new texture is needed each time.
    // The old pixels are not carried over, and filter and wrap have to be set again because they
    // belong to the driver's texture.
    driverTexture = DriverObject::Make<&glGenTextures, &glDeleteTextures>();
    Bind();
    // Enough levels to halve the longer side down to one pixel: 256 by 64 gives 1 + 8 = 9, and 100
    // by 100 gives 1 + 6 = 7.
    const int levels = mipmaps ? 1 + int(std::log2(std::max(width, height))) : 1;
    glTexStorage2D(GetDriverTarget(*this), levels, GetDriverFormat(format).storage, width, height);
    SetFilter(filter);
    SetWrap(wrap);
    if (format == Format::Alpha) {
        // The one stored channel is red. Shaders read it as alpha, with white for the other three,
        // so such a texture can be used like a coloured one.
        const int whiteWithAlpha[] = {GL_ONE, GL_ONE, GL_ONE, GL_RED};
        for (int channel = 0; channel < 4; ++channel)
            glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_R + channel, whiteWithAlpha[channel]);
    } else if (format == Format::Distance) {
        // Reading then gives the result of comparing with a distance instead of the distance
        // itself, which is what a sampler2DShadow expects.
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
    }
}

void Texture::Bind() const
{
    glBindTexture(GetDriverTarget(*this), driverTexture.Get());
}

void Texture::SetFilter(Filter newFilter)
{
    filter = newFilter;
    // Before there is a driver texture, the choice is only remembered; Resize applies it later.
    if (!driverTexture)
        return;
    Bind();
    const int plain = filter == Filter::Linear ? GL_LINEAR : GL_NEAREST;
    glTexParameteri(GetDriverTarget(*this), GL_TEXTURE_MAG_FILTER, plain);
    // Smaller levels matter only where a texture shrinks, so the filter for enlarging has no use
    // for them. With the nearest filter they stay unused even if they exist.
    glTexParameteri(GetDriverTarget(*this), GL_TEXTURE_MIN_FILTER, mipmaps && filter == Filter::Linear ? GL_LINEAR_MIPMAP_LINEAR : plain);
}

void Texture::SetWrap(Wrap newWrap)
{
    wrap = newWrap;
    if (!driverTexture)
        return;
    Bind();
    for (const unsigned axis : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
        glTexParameteri(GetDriverTarget(*this), axis, wrap == Wrap::Clamp ? GL_CLAMP_TO_EDGE : GL_REPEAT);
}

Texture2D::Texture2D(int width, int height, Format format, bool mipmaps) : Texture(width, height, format, mipmaps)
{
    // New storage has undefined contents, so it is filled with zeros at once.
    SetPixels(0, 0, width, height, std::vector<std::uint8_t>(std::size_t(width) * height * GetDriverFormat(format).bytesPerPixel));
}

Texture2D::Texture2D(const Image& image, bool mipmaps) : Texture(image.width, image.height, Format::Color, mipmaps)
{
    SetPixels(0, 0, width, height, image.pixels);
}

void Texture2D::SetImage(const Image& image)
{
    // The format becomes Color even if the texture had another one, because images have four bytes
    // per pixel.
    Resize(image.width, image.height, Format::Color);
    SetPixels(0, 0, width, height, image.pixels);
}

void Texture2D::SetPixels(int x, int y, int partWidth, int partHeight, std::span<const std::uint8_t> pixels)
{
    const DriverFormat driverFormat = GetDriverFormat(format);
    // Subtracting from the size instead of adding to x keeps huge parts from overflowing. The
    // tests for negative values have to come first for that.
    const bool inside = x >= 0 && y >= 0 && partWidth >= 0 && partHeight >= 0 && partWidth <= width - x && partHeight <= height - y;
    // The length must match exactly: 3 by 2 pixels of RedGreen take 3 * 2 * 2 = 12 bytes.
    if (!inside || pixels.size() != std::size_t(partWidth) * partHeight * driverFormat.bytesPerPixel)
        throw std::invalid_argument("These pixels don't fit into the texture.");
    if (!driverTexture)
        return;
    Bind();
    // By default, the driver expects rows to start at multiples of four bytes. An Alpha part three
    // pixels wide has rows of three, and would come out slanted.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, partWidth, partHeight, driverFormat.layout, GL_UNSIGNED_BYTE, pixels.data());
    // The smaller levels are made from the whole picture, even after a change to a small part, so
    // many small changes cost more than a single large one.
    if (mipmaps)
        glGenerateMipmap(GL_TEXTURE_2D);
}

// Starts with one white pixel on each side, so that a cube can be used before it is given colours
// or pictures.
CubeTexture::CubeTexture() : Texture(1, 1, Format::Color, false, true)
{
    SetWrap(Wrap::Clamp);
    SetColors(std::vector<Color>(6, Color::white));
}

void CubeTexture::SetColors(std::span<const Color> six)
{
    std::vector<Image> images;
    for (const Color& color : six) {
        Image& image = images.emplace_back(1, 1);
        // Clamped before the conversion, since a byte would wrap around for brighter colours. 0.5
        // becomes 127.5 and is rounded to 128.
        for (const float part : {color.r, color.g, color.b, color.a})
            image.pixels.push_back(std::uint8_t(std::lround(std::clamp(part, 0.f, 1.f) * 255)));
    }
    SetImages(images);
}

void CubeTexture::SetImages(std::span<const Image> six)
{
    // An empty list gets past this line and is then refused for its count.
    const int side = six.empty() ? 0 : six.front().width;
    if (six.size() != 6 || std::ranges::any_of(six, [=](const Image& image) { return image.width != side || image.height != side; }))
        throw std::invalid_argument("A cube has six sides, squares of one size.");
    Resize(side, side, Format::Color);
    if (!driverTexture)
        return;
    Bind();
    const std::size_t rowSize = std::size_t(side) * 4;
    for (std::size_t i = 0; i < six.size(); ++i) {
        std::vector<std::uint8_t> rows; // Those of a cube go down.
        // The test comes before the step down because an unsigned number can't go below 0: a side
        // of 3 gives rows 2, 1 and 0.
        for (std::size_t row = side; row-- > 0;)
            rows.insert(rows.end(), six[i].pixels.begin() + row * rowSize, six[i].pixels.begin() + (row + 1) * rowSize);
        // The driver numbers the six sides in a row, as +X, -X, +Y, -Y, +Z, -Z, so the image at
        // index 2 lands on +Y.
        glTexSubImage2D(unsigned(GL_TEXTURE_CUBE_MAP_POSITIVE_X + i), 0, 0, 0, side, side, GL_RGBA, GL_UNSIGNED_BYTE, rows.data());
    }
}

void CubeTexture::OnAfterDeserialize()
{
    // Pictures win over colours if both are given. Either way, there must be exactly six or
    // SetImages throws.
    if (pictures.empty())
        return SetColors(colors);
    std::vector<Image> images;
    for (const std::string& path : pictures)
        images.push_back(Image::Decode(Assets::ReadFile(path).value_or("")));
    SetImages(images);
}

RenderTexture::RenderTexture(int width, int height, Content content)
    : Texture(width, height, content == Content::Distances ? Format::Distance : Format::Color, false), content(content)
{
    SetWrap(Wrap::Clamp);
    if (!driverTexture)
        return;
    framebuffer = DriverObject::Make<&glGenFramebuffers, &glDeleteFramebuffers>();
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer.Get());
    if (content == Content::Distances) {
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, driverTexture.Get(), 0);
        const unsigned nothing = GL_NONE;
        // There are no colours to write or read here, and the driver has to be told, as it may
        // otherwise take the framebuffer for incomplete.
        glDrawBuffers(1, &nothing);
        glReadBuffer(GL_NONE);
        return;
    }
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, driverTexture.Get(), 0);
    if (content == Content::Colors)
        return;
    if (Screen::samples > 1) {
        // Drawing with several samples needs a framebuffer of its own, since the texture holds one
        // sample per pixel.
        sampledFramebuffer = DriverObject::Make<&glGenFramebuffers, &glDeleteFramebuffers>();
        glBindFramebuffer(GL_FRAMEBUFFER, sampledFramebuffer.Get());
        sampledColors = MakeBuffer(GL_RGBA8, GL_COLOR_ATTACHMENT0, width, height);
    }
    // Goes to the framebuffer bound last: the sampled one if it was made, otherwise that of the
    // texture. Moving this line up would give the depth to the wrong one.
    depthBuffer = MakeBuffer(GL_DEPTH_COMPONENT24, GL_DEPTH_ATTACHMENT, width, height);
}

void RenderTexture::Finish() const
{
    if (sampledFramebuffer)
        CopyPixels(sampledFramebuffer, framebuffer.Get(), width, height);
}

const RenderTexture* RenderTexture::GetScreen()
{
    static Ref<RenderTexture> screen;
    // Null stands for the window's own framebuffer, which is enough when no samples have to be
    // merged.
    if (Screen::samples <= 1 || !Window::IsOpen())
        return nullptr;
    // Made again when the screen changes its size, or when the texture has no framebuffer.
    if (!screen || !screen->framebuffer || screen->width != Screen::width || screen->height != Screen::height) {
        if (screen)
            World::Destroy(screen);
        screen = &World::CreateAsset<RenderTexture>(Screen::width, Screen::height);
    }
    return screen.Get();
}

void RenderTexture::ShowScreen()
{
    const RenderTexture* screen = Window::isWatched ? GetScreen() : nullptr;
    if (!screen)
        return;
    screen->Finish();
    // Framebuffer 0 is the window.
    CopyPixels(screen->framebuffer, 0, screen->width, screen->height);
}

RenderTexture& RenderTexture::Borrow(int width, int height, Content content)
{
    const auto found = std::ranges::find_if(*spares, [=](const Spare& spare) {
        const RenderTexture* texture = spare.texture;
        // A spare may have been destroyed elsewhere in the meantime, so the reference is tested
        // before its size is read. A match must be exact in size and content.
        return texture && texture->width == width && texture->height == height && texture->content == content;
    });
    if (found == spares->end())
        return World::CreateAsset<RenderTexture>(width, height, content);
    // Taken before the entry is erased, since the iterator is of no use afterwards. The texture
    // still shows what its last user drew, so a borrower should clear it or draw over all of it.
    RenderTexture& texture = *found->texture;
    spares->erase(found);
    // The last user may have changed these, and a borrowed texture should behave like a new one.
    texture.SetFilter(Filter::Linear);
    texture.SetWrap(Wrap::Clamp);
    return texture;
}

void RenderTexture::GiveBack()
{
    // Giving back twice has no effect. With two entries, the same texture could be lent to two
    // users at once.
    if (std::ranges::none_of(*spares, [this](const Spare& spare) { return spare.texture == this; }))
        spares->push_back({this, Time::frameCount});
}

void RenderTexture::EndUnused()
{
    std::erase_if(*spares, [](const Spare& spare) {
        // A texture given back in frame 100 is still there in frame 160 and goes in frame 161, if
        // this is called then.
        const bool unused = Time::frameCount - spare.frame > framesUntilUnused;
        if (unused)
            World::Destroy(spare.texture);
        return unused;
    });
}

Image RenderTexture::ReadPixels() const
{
    Finish();
    return ReadFramebuffer(framebuffer.Get(), width, height);
}

Image RenderTexture::ReadScreen()
{
    const RenderTexture* screen = GetScreen();
    Image image = screen ? screen->ReadPixels() : ReadFramebuffer(0, Screen::width, Screen::height);
    // Drawing may leave any alpha on the screen, which would make parts of the image transparent.
    // Every fourth byte from index 3 on is alpha.
    for (std::size_t alpha = 3; alpha < image.pixels.size(); alpha += 4)
        image.pixels[alpha] = 255;
    return image;
}

#include "engine/graphics/Texture.described.h"
