#include "frontend/cartels/CartelRowLook.h"

#include "ui/render/UIBorder.h"
#include "ui/render/UIColourContainers.h"
#include "ui/shell/Colours.h"

void ColourCartelRow(UIBorder& background, bool useAlternative)
{
    constexpr float alpha = 254.f / 255;
    if (const UIColourContainerChat* scheme = GetChatColourScheme())
        background.SetVertexColour(
            SetAlpha(useAlternative ? scheme->typeDefault.colourForegroundAlt : scheme->typeDefault.colourForeground, alpha));
}
