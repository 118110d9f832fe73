/*
 * Gives all glow images one colour, chosen by the commodity at the front of a cost.
 */
#include "ui/shell/XUIPurchaseButtonGlow.h"

#include "player/ProfileManager.h"
#include "ui/render/UIImage.h"

void XUIPurchaseButtonGlow::SetGlowType(std::string_view commodity)
{
    // "commodityCash:100" gives "commodityCash". Without a colon find returns npos, and substr
    // keeps the whole text.
    const std::string_view type = commodity.substr(0, commodity.find(':'));
    SetColour(type == ProfileManager::commodityHardS ? glowHard : type == ProfileManager::commodityCashS ? glowCash : glowOther);
}

void XUIPurchaseButtonGlow::SetColour(Color colour)
{
    for (UIImage* element : glowElements)
        if (element)
            element->SetVertexColour(colour);
}

#include "ui/shell/XUIPurchaseButtonGlow.described.h"
