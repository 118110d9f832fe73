// XUIHeaderStrip.h: the head of a view that tells of one thing: its name and type, and perhaps a number, a picture, a level and a menu.
#pragma once

#include "engine/Callback.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

class UIAtlas;
class UIGrid;
class XUIButtonHelper;

/// At first only the name shows, and the level as the template has it.
class XUIHeaderStrip final : public Widget
{
    REFLECTED_OBJECT(XUIHeaderStrip)

public:
    void ShowName(const std::string& name);
    void ShowNumber(const std::string& number);
    void ShowType(const std::string& type);
    void ShowImage1(UIAtlas* atlas, const std::string& atlasSprite);
    /// Below 1 there is none.
    void ShowPrestigeImage(int level);
    void ShowMenu(Callback<void()> onClick);
    // What is hidden takes no space.
    void HideNumber();
    void HideType();
    void HideImage1();
    void HidePrestigeImage() { ShowPrestigeImage(0); }
    void HideMenu();
    XUIButtonHelper* GetMenuButton() const { return buttonMenu; }

    Color GetColourName() const;
    void SetColourName(Color colour);
    Color GetColourType() const;
    void SetColourType(Color colour);
    Color GetColourImage1() const;
    void SetColourImage1(Color colour);

    /// Makes name, type and picture invisible.
    void AlphaOutDetails() { SetDetailsAlpha(0); }
    /// Lets them appear, or stops that where it is.
    void FadeInDetails(bool active) { fadeInDetails = active; }

    Ref<UIGrid> uiGridImage1;
    Ref<UIImage> uiImageImage1;
    MARKED(SafeUIAttribute) Ref<UIGrid> uiGridImage3; ///< around the level
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockPrestige;
    Ref<UITextBlock> uiTextBlockNumber;
    Ref<UITextBlock> uiTextBlockName;
    Ref<UITextBlock> uiTextBlockType;
    Ref<XUIButtonHelper> buttonMenu;
    MARKED(SafeUIAttribute) Ref<UIGrid> uiGridXP; ///< never shows

    void EachFrame() override;

protected:
    void WhenBound() override;

private:
    void SetDetailsAlpha(float alpha);

    bool fadeInDetails = false;
};
