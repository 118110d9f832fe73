// HUDPictures.h: compares the HUD with stored pictures, without the level behind it, which never looks the same twice.
#pragma once

#include <string>

/// On a small screen and on a large one, half as large. The files are "ui/hud/Name640.png" and "...1080.png" for "ui/hud/Name".
void ExpectHUDPictures(const std::string& path);
