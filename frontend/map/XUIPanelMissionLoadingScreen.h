// XUIPanelMissionLoadingScreen.h: tells of a mission while it's loaded.
#pragma once

#include "engine/Callback.h"
#include "ui/framework/lookup/Widget.h"
#include "ui/widgets/pictures/XUIImageLoader.h"

class MissionInstance;
class UIElement;
class UIImage;
class UITextBlock;
class XUIButtonHelper;

/// Missions of the campaign and of events have a text and a button over the picture, all others only the picture.
class XUIPanelMissionLoadingScreen final : public Widget
{
    REFLECTED_OBJECT(XUIPanelMissionLoadingScreen)

public:
    /// It's being loaded, so the button can't be pressed yet.
    void Populate(const MissionInstance& mission);
    /// In place of the mission's story.
    void ShowInfo(const std::string& text) const;
    /// Calls when the player presses the button, once. At once if there is none.
    void ShowActionButton(const std::string& text, Callback<void()> onClick);
    /// Gives back the picture.
    void CleanUp() { imageLoader.CleanUp(); }

    Ref<UIImage> uiImageLoadingScreen;
    Ref<UIElement> uiElementOverlay;
    Ref<UITextBlock> uiTextBlockOverlayTitle;
    Ref<UITextBlock> uiTextBlockOverlayObjective;
    Ref<UITextBlock> uiTextBlockOverlayStory;
    Ref<UIElement> uiElementOverlayCashGrind;
    Ref<UITextBlock> uiTextBlockOverlayCashGrindName;
    Ref<UITextBlock> uiTextBlockOverlayCashGrindSpecies;
    Ref<UITextBlock> uiTextBlockOverlayCashGrindWanted;
    Ref<XUIButtonHelper> buttonOverlayContinue;

    // ---- Materials, without their ending. One of them is shown for missions without a picture of their own.

    std::vector<std::string> loadingScreenNames_Campaign;
    std::vector<std::string> loadingScreenNames_Cash;
    std::vector<std::string> loadingScreenNames_Generic;

protected:
    void WhenBound() override;

private:
    void SelectBackgroundImage(const std::vector<std::string>& choices);
    void ShowTexts(const MissionInstance& mission, bool isCash);
    void ShowEvent(const MissionInstance& mission) const;
    void OnClickAction();

    XUIImageLoader imageLoader;
    Callback<void()> onClickAction; ///< empty while there is nothing to press
};
