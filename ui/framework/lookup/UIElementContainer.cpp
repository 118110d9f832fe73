/*
 * Collects the shared menu elements from the boot screen by the names of their objects. The
 * backdrops are searched under the background root and the faders under the overlays root, so each
 * of these roots is looked up before what it holds. The faders form numbered series of three
 * kinds, and each is stored with the flags of its kind.
 */
#include "ui/framework/lookup/UIElementContainer.h"

#include "core/Helper.h"
#include "ui/framework/motion/UIFader.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/UIBorder.h"

UIElementContainer::FaderImage::FaderImage(UIBorder& uiBorder, bool isDark, bool isBlack)
    : uiBorder(&uiBorder), isDark(isDark), isBlack(isBlack), fader(uiBorder.GetSceneObject().GetComponent<UIFader>())
{
}

UIElementContainer UIElementContainer::FindIn(const SceneObject& bootScreen)
{
    const auto findRoot = [&](std::string_view name) { return Helper::FindInChildren<UIRoot>(&bootScreen, name); };
    UIElementContainer found;
    found.uiElement_waitDialog = findRoot("UIRoot:Wait");
    found.uiElement_topStrip = findRoot("UIRoot:TopStrip");
    found.uiElement_shopFoldout = findRoot("UIRoot:ShopFoldout");
    found.uiElement_socialFoldout = findRoot("UIRoot:SocialFoldout");
    found.uiElement_tutorialDialog = findRoot("UIRoot:Tutorial");
    found.uiElement_toolTipDialog = findRoot("UIRoot:ToolTip");

    const UIRoot* background = findRoot("UIRoot:Background");
    const auto findBackdrop = [&](std::string_view name) { return Helper::FindInChildren<UIElement>(background, name); };
    found.uiElement_backdropCharacter = findBackdrop("Grid: Backdrop Character");
    found.uiElement_backdropFrontend = findBackdrop("Grid: Backdrop Frontend");
    found.uiElement_backdropGradient = findBackdrop("Grid: Backdrop Gradient");
    found.uiElement_backdropCampaign = findBackdrop("Grid: Backdrop Campaign");
    found.uiReflectionProbe = Helper::FindInChildren(&bootScreen, "Reflection Probe");

    const UIRoot* overlays = findRoot("UIRoot:Overlays");
    const auto addFaders = [&](std::string_view series, bool isDark, bool isBlack) {
        const auto find = [&](int number) { return Helper::FindInChildren<UIBorder>(overlays, fmt::format("{}_{}", series, number)); };
        // A series starts at 0 or 1 and ends at its first gap: with Border:Fader_1, _2 and _4, the
        // first two are added and _4 is left out.
        for (int number = find(0) ? 0 : 1; UIBorder* border = find(number); ++number)
            found.uiElement_faderImages.emplace_back(*border, isDark, isBlack);
    };
    // The order of these calls is that of the list: plain faders first, then the dark, then the
    // black ones.
    addFaders("Border:Fader", false, false);
    addFaders("Border:DarkFader", true, false);
    addFaders("Border:BlackFader", false, true);
    return found;
}

#include "ui/framework/lookup/UIElementContainer.described.h"
