// ScreenPictureTest.h: for tests that look at whole screens of the program.
#pragma once

#include "tests/support/ProgramTest.h"

/// The player is on the map.
class ScreenPictureTest : public ProgramTest
{
protected:
    /// Who changes the server's data first starts the program himself.
    explicit ScreenPictureTest(bool isStarted = true);
    ~ScreenPictureTest() override;

    static void SetScreen(int width, int height);
    /// On a small device and on a large one, half as large as there. The files are "frontend/map/Name640.png" and "...1080.png" for
    /// "frontend/map/Name".
    static void ExpectPictures(const std::string& path);
};
