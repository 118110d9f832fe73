/*
 * Derives the shape and the physical size of the screen from its pixels, anew only when the width
 * or height changes.
 */
#include "world/player/controls/ScreenInfo.h"

#include "engine/graphics/Screen.h"
#include "tuning/MetaConsts.h"

void ScreenInfo::Update()
{
    const Vector2 current{static_cast<float>(Screen::width), static_cast<float>(Screen::height)};
    if (current == size || current.x <= 0 || current.y <= 0)
        return;
    size = current;
    ooSize = {1 / size.x, 1 / size.y};
    aspectRatio = size.x / size.y;
    dpi = Screen::density;
    // 1920 by 1080 at 400 pixels per inch is 2203 / 400, about 5.5 inches.
    diagonalInches = dpi > 0 ? std::hypot(size.x, size.y) / dpi : 4;
    sizePad = diagonalInches >= MetaConstsManager::metaConsts->playerSettings_padMinDiagonalInches;
}
