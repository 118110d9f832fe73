/*
 * Compares what was drawn with PNG files under tests/, pixel by pixel and with some tolerance.
 * ExpectFrame draws a frame and hands the screen's pixels to ExpectPicture, which can also be
 * given a picture from elsewhere. A missing file is written and the test fails; too large a
 * difference leaves two pictures under build/pictures.
 */
#include "tests/support/PictureTest.h"

#include "engine/Files.h"
#include "engine/World.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/Texture.h"
#include "engine/graphics/Window.h"

namespace
{

/// Drivers may round colours differently and move edges by a pixel here and there.
constexpr int allowedDifference = 8;
// For a picture of 160 x 96, which has 15360 pixels, 30 may differ and 31 are too many.
constexpr double allowedShare = 0.002;

/// How far apart the pictures are, made four times as bright.
Image Compare(const Image& a, const Image& b, std::size_t& differentPixels)
{
    // The copy brings the size and the fourth byte of each pixel, which isn't compared. Both
    // pictures must have the same size, as one index serves for both.
    Image difference = a;
    differentPixels = 0;
    for (std::size_t pixel = 0; pixel < a.pixels.size(); pixel += 4) {
        int largest = 0;
        for (std::size_t i = pixel; i < pixel + 3; ++i) {
            const int apart = std::abs(a.pixels[i] - b.pixels[i]);
            // 20 apart shows as 80, and from 64 on it stays at 255 instead of wrapping round.
            difference.pixels[i] = std::uint8_t(std::min(apart * 4, 255));
            largest = std::max(largest, apart);
        }
        // A pixel counts once, by its worst colour: 8 apart still passes, 9 doesn't.
        differentPixels += largest > allowedDifference;
    }
    return difference;
}

} // namespace

PictureTest::PictureTest()
{
    if (!Window::IsOpen())
        Window::Open("Test", width, height, Window::Place::Offscreen);
    Window::isWatched = true; // Other tests may have changed it since.
    Screen::width = width;
    Screen::height = height;
    World::Reset();
}

void PictureTest::ExpectFrame(std::string_view path)
{
    // No time passes, so nothing moves on before the picture is taken.
    World::Frame(0);
    ExpectPicture(RenderTexture::ReadScreen(), path);
}

void PictureTest::ExpectPicture(const Image& drawn, std::string_view path)
{
    const std::filesystem::path storedPath = std::filesystem::path("tests") / path;
    const std::optional<std::string> file = Files::Read(storedPath);
    if (!file) {
        Files::Replace(storedPath, drawn.EncodePng());
        FAIL() << storedPath << " was missing. It is written now: look at it, and commit it if it is right.";
    }
    const Image stored = Image::Decode(*file);
    // This has to end the test here, before Compare reads both pictures by the first one's size.
    ASSERT_TRUE(drawn.width == stored.width && drawn.height == stored.height) << storedPath << " has another size.";

    std::size_t differentPixels = 0;
    const Image difference = Compare(drawn, stored, differentPixels);
    if (differentPixels <= allowedShare * drawn.width * drawn.height)
        return;
    // "ui/hud/Name640.png" gets the folder "build/pictures/ui/hud/Name640".
    const std::filesystem::path folder = std::filesystem::path("build/pictures") / std::filesystem::path(path).replace_extension();
    Files::Replace(folder / "drawn.png", drawn.EncodePng());
    Files::Replace(folder / "difference.png", difference.EncodePng());
    FAIL() << differentPixels << " pixels differ from " << storedPath << ": see " << folder;
}
