// XUIPanelEventMini.h: an event on the map, with the time that is left. A tap tells more of it, or leads into it.
#pragma once

#include "frontend/events/EventItem.h"
#include "frontend/events/map/EventToast.h"
#include "frontend/map/MapPanels.h"
#include "ui/framework/lookup/SafeUI.h"

class UIBorder;
class UIGradient;
class UIImage;
class UITextBlock;
class XUIImageSourceHelper;
class XUINotifyIcon;
struct CartelData;

/// It shows what its place has now, and looks for that once a second.
class XUIPanelEventMini final : public XUIMapMiniPanel
{
    REFLECTED_OBJECT(XUIPanelEventMini)

public:
    MapTile GetTile() const override;
    bool IsAvailable() const override { return event != nullptr; }
    void Populate() override { Refresh(); }
    std::string GetPinName() const override;
    bool ReopenDetails() override;
    void ShowHighlighted(bool highlighted) override;
    void CleanUp() override;

    /// Null if there is none, or if the player doesn't know of events yet.
    const LiveEvent& GetEvent() const { return event; }
    /// As the player does.
    void Open();

    int pinIndex = 0; ///< the place: -1, -2 and so on

    Ref<UIGradient> uiGradientBackground; ///< from the event's colour to black. All else has the colour that stands on that
    Ref<UIBorder> uiBorderOutline;
    Ref<XUIImageSourceHelper> imageIcon;
    Ref<UITextBlock> uiTextBlockTitle;
    Ref<UITextBlock> uiTextBlockPrompt; ///< its phase
    Ref<UITextBlock> uiTextBlockAction; ///< the time that is left of it, or what he can do

    MARKED(SafeUIAttribute) Ref<SceneObject> goGlow; ///< while it's chosen, with any of the next five. They keep their alpha
    MARKED(SafeUIAttribute) Ref<UIBorder> uiBorderGlowHighlight;
    MARKED(SafeUIAttribute) Ref<UIBorder> uiBorderGlow;
    MARKED(SafeUIAttribute) Ref<UIBorder> uiBorderGlowHi;
    MARKED(SafeUIAttribute) Ref<UIImage> uiImageGlowTop;
    MARKED(SafeUIAttribute) Ref<UIImage> uiImageGlowBottom;

    void EachFrame() override;

protected:
    void WhenBound() override;

private:
    void Refresh();
    void RenewStanding(const LiveEvent& found);
    void ShowLook();
    void ColourGlow() const;
    void ShowPhase();

    LiveEvent event;
    Ref<XUINotifyIcon> notifyIcon; ///< counts the rewards that wait
    /// What the event has brought the player so far, and on what that depends.
    struct Standing {
        LiveEvent event;
        std::int32_t cardsVersion = -1;
        std::shared_ptr<const CartelData> cartel;
        std::int32_t waitingRewards = 0;
    };
    Standing standing;
    EventToast toast;
    std::int64_t shownSecond = -1; ///< of unscaled time
    /// On what its texts depend.
    struct Phase {
        EventItem::ActiveState state = {};
        std::int64_t left = -1; ///< seconds, in whole minutes as long as the text has no seconds
        bool needsCartel = false;

        bool operator==(const Phase&) const = default;
    };
    Phase shownPhase;
};
