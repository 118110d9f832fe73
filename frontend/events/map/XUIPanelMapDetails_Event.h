// XUIPanelMapDetails_Event.h: tells on the map of an event with missions or an arena of its own: who leads, how long it goes on,
// and whether everything counts more now.
#pragma once

#include "frontend/events/EventItem.h"
#include "frontend/map/MapPanels.h"
#include "ui/widgets/pictures/XUIImageLoader.h"

class UIBorder;
class UIImage;
class UITextBlock;
class XUIButtonHelper;
class XUIEventMissionLeaderboard;

class XUIPanelMapDetails_Event final : public XUIMapDetails
{
    REFLECTED_OBJECT(XUIPanelMapDetails_Event)

public:
    void Populate(LiveEvent newEvent);

    Ref<UIBorder> uiBorderColour; ///< that of the event
    Ref<UIImage> uiImageSidePanelBkgnd;
    Ref<UITextBlock> uiTextBlockType;
    Ref<UITextBlock> uiTextBlockTitle;
    Ref<UITextBlock> uiTextBlockTimer;
    Ref<UITextBlock> uiTextBlockFrenzy;
    Ref<XUIEventMissionLeaderboard> leaderboardUI;
    Ref<XUIButtonHelper> buttonOpen;

    XUIButtonHelper* GetContinueButton() const override;
    void DoUpdate() override;
    void CleanUp() override;

protected:
    void WhenBound() override;

private:
    void ShowState();
    void OnContinue();

    LiveEvent event;
    std::int64_t shownSecond = -1; ///< of unscaled time
    XUIImageLoader imageLoader;
};
