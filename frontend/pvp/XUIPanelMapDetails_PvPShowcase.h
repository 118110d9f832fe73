// XUIPanelMapDetails_PvPShowcase.h: tells on the map of an event whose matches stand on their own.
#pragma once

#include "engine/Task.h"
#include "frontend/events/EventItem.h"
#include "frontend/map/MapPanels.h"
#include "ui/widgets/pictures/XUIImageLoader.h"

class UIImage;
class UITextBlock;
class XUIButtonHelper;
class XUIPanelPlayerLeague;

class XUIPanelMapDetails_PvPShowcase final : public XUIMapDetails
{
    REFLECTED_OBJECT(XUIPanelMapDetails_PvPShowcase)

public:
    /// That event, or what its place shows later.
    void Populate(LiveEvent newEvent);
    XUIButtonHelper* GetContinueButton() const override;
    void DoUpdate() override;
    void CleanUp() override;

    Ref<UITextBlock> uiTextBlockType;
    Ref<UITextBlock> uiTextBlockEventTitle;
    Ref<UITextBlock> uiTextBlockTimer;
    Ref<UIImage> uiImageSidePanelBkgnd;
    Ref<XUIPanelPlayerLeague> leagueUI;
    Ref<XUIButtonHelper> buttonEnter;

protected:
    void WhenBound() override;

private:
    void ShowPicture();

    LiveEvent event;
    std::int64_t shownSecond = -1;
    XUIImageLoader imageLoader;
    TaskHandle visit;
};
