// Texture.h: pictures in the graphics driver.
#pragma once

#include <span>
#include <string>
#include <vector>

#include "engine/Math.h"
#include "engine/Object.h"
#include "engine/graphics/DriverObject.h"

struct Image;

/// Coordinates go from 0 to 1, from the lower left corner. Without a window a texture has a size but no pixels.
class Texture : public Object
{
    REFLECTED_OBJECT(Texture)

public:
    enum class Filter { Nearest, Linear };
    enum class Wrap { Repeat, Clamp };
    /// Colour with alpha; white with an alpha of its own; two numbers whose sense a shader knows; how far away things are, which shaders
    /// only compare.
    enum class Format { Color, Alpha, RedGreen, Distance };

    int GetWidth() const { return width; }
    int GetHeight() const { return height; }
    Format GetFormat() const { return format; }
    void SetFilter(Filter newFilter);
    void SetWrap(Wrap newWrap);

    const DriverObject& GetDriverObject() const { return driverTexture; }
    /// Whether shaders look it up by a direction. Others can't show it.
    bool IsCube() const { return isCube; }

protected:
    Texture(int width, int height, Format format, bool mipmaps, bool isCube = false);

    /// The pixels it had are lost.
    void Resize(int newWidth, int newHeight, Format newFormat);
    /// Makes it the texture that the driver's next calls are about.
    void Bind() const;

    int width = 0;
    int height = 0;
    Format format = Format::Color;
    const bool mipmaps;
    const bool isCube;
    Filter filter = Filter::Linear;
    Wrap wrap = Wrap::Repeat;
    TRANSIENT DriverObject driverTexture;
};

/// A texture whose pixels come from the program.
class Texture2D final : public Texture
{
    REFLECTED_OBJECT(Texture2D)

public:
    /// Its pixels are 0 at first. With mipmaps it keeps smaller versions of itself, for surfaces seen from afar.
    Texture2D(int width, int height, Format format, bool mipmaps = false);
    explicit Texture2D(const Image& image, bool mipmaps = false);

    /// Shows another picture, of any size, wherever it is shown.
    void SetImage(const Image& image);
    /// Replaces a part, given row by row from its lower left corner.
    void SetPixels(int x, int y, int partWidth, int partHeight, std::span<const std::uint8_t> pixels);
};

/// What one sees in the six directions from a place, in the order right, left, up, down, ahead, back. Surfaces mirror it.
///
///     {"class": "CubeTexture", "colors": [[0.5, 0.6, 0.8], [0.5, 0.6, 0.8], [0.7, 0.8, 1], [0.3, 0.3, 0.2], [0.5, 0.6, 0.8], [1, 1, 0.9]]}
class CubeTexture final : public Texture
{
    REFLECTED_OBJECT(CubeTexture)

public:
    /// White, until it is told more.
    CubeTexture();

    void SetColors(std::span<const Color> six);
    /// All are squares of one size.
    void SetImages(std::span<const Image> six);
    void OnAfterDeserialize();

private:
    STORED std::vector<Color> colors;
    STORED std::vector<std::string> pictures; ///< paths, where colours don't suffice
};

/// A texture that cameras draw into.
class RenderTexture final : public Texture
{
    REFLECTED_OBJECT(RenderTexture)

public:
    /// A picture knows how far away its things are while it is drawn. Steps of an effect need only colours, and shadows only distances.
    enum class Content { Picture, Colors, Distances };

    RenderTexture(int width, int height, Content content = Content::Picture);

    /// For the steps of an effect: one that was given back, or a new one. What it shows is left over from its last use.
    static RenderTexture& Borrow(int width, int height, Content content = Content::Picture);
    void GiveBack();
    /// Once a frame: ends those that nobody borrows any more.
    static void EndUnused();

    /// Without a window all pixels are 0.
    Image ReadPixels() const;
    /// What has been drawn on the screen since the last frame was shown.
    static Image ReadScreen();
    /// Into which the screen is drawn if its edges are smooth: not all drivers offer windows that can do so. Otherwise null.
    static const RenderTexture* GetScreen();
    /// Copies it into the window.
    static void ShowScreen();

    /// To draw into. What was drawn is in the texture after Finish, which Drawing calls once it draws elsewhere.
    const DriverObject& GetFramebuffer() const { return sampledFramebuffer ? sampledFramebuffer : framebuffer; }
    void Finish() const;

private:
    const Content content;
    DriverObject depthBuffer;
    DriverObject framebuffer;
    DriverObject sampledColors; ///< of a picture with smooth edges, as is the next
    DriverObject sampledFramebuffer;
};
