// PictureTest.h: for tests that look at what was drawn.
#pragma once

#include <string_view>

#include <gtest/gtest.h>

struct Image;

/// Begins with an empty world and a small screen. All share one window, off the screen.
class PictureTest : public testing::Test
{
protected:
    static constexpr int width = 160;
    static constexpr int height = 96;

    PictureTest();

    /// Runs a frame and compares it with a stored picture, given by its path under tests/. A slightly different driver passes. Where
    /// it fails it says where to look; a picture that is missing is written, to be looked at and committed.
    static void ExpectFrame(std::string_view path);
    static void ExpectPicture(const Image& drawn, std::string_view path);
};
