// XUIPanelStreakShield.h: lets the player protect his winning streak for a while. What both generations of the panel have in common:
// XUIPanelWinningStreakBase also shows the streak, XUIPanelWinningStreakBase_v2 only the offer.
//
// Who derives from one of them says whose streak it is, calls Populate when its screen shows it, and PopulateShieldState whenever the
// answer of AllowsInteraction changes.
#pragma once

#include <chrono>
#include <optional>

#include "engine/Task.h"
#include "player/CardAmount.h"
#include "server/ServerTime.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

class XUIButtonHelper;
class XUIPurchaseButton;

/// The latest end of the player's cards whose friendly ids begin like that. Nothing if none goes on.
std::optional<ServerTime> FindShieldEnd(std::string_view cardName);
/// What is bought by using such a token. Empty if the player has none.
std::string FindTokenPurchase(std::string_view commodity);

class XUIPanelStreakShield : public Widget
{
    REFLECTED_OBJECT(XUIPanelStreakShield)

public:
    // ---- Whose streak it is

    virtual std::int64_t GetValue() const { return 0; }
    /// Beyond that it doesn't count. 0 if it always does.
    virtual std::int64_t GetValueLimit() const { return 0; }
    /// What the streak brings: of that commodity so many. Its name must last as long as the panel.
    virtual std::optional<CardAmount> GetBonus() const { return {}; }
    /// Until when it's protected. Nothing if it isn't.
    virtual std::optional<ServerTime> FetchBestShieldEndTime() const { return {}; }
    /// By which the shield is bought. Its first item is "card:number:seconds".
    virtual std::string GetPurchaseID() const { return {}; }
    virtual std::string GetPurchaseAnalyticName() const { return {}; }
    /// Whether the player may buy now, or ask what this is.
    virtual bool AllowsInteraction() const { return false; }
    /// The key of the text that explains it. Empty for none.
    virtual std::string GetInfo() const { return {}; }

    void PopulateShieldState();
    bool IsProtected() const { return GetTimeRemaining() > ServerTime::Span::zero(); }

    MARKED(SafeUIAttribute) Ref<XUIButtonHelper> buttonInfo;
    Ref<XUIPurchaseButton> buttonProtect;

    void EachFrame() override;

protected:
    void WhenBound() override;
    /// Finds out what is for sale, and how long the player is protected.
    void FetchShield();
    /// Whether a shield is for sale, and there is a streak to protect.
    bool IsOfUse() const { return offer && (GetValue() > 0 || IsProtected()); }
    /// How long a new shield lasts, in a few letters.
    std::string GetOfferedTime() const;
    ServerTime::Span GetTimeRemaining() const { return shieldEndTime ? shieldEndTime->SpanToServer() : ServerTime::Span::zero(); }

    virtual void ShowProtected(std::chrono::milliseconds remaining) = 0;
    /// If there is an offer.
    virtual void ShowOffer() = 0;

    struct Offer {
        std::string purchaseID;
        std::string cost;
        std::chrono::seconds duration;
    };
    std::optional<Offer> offer;

private:
    void OnClickInfo();
    Task<> Buy();

    std::optional<ServerTime> shieldEndTime;
    bool isTimerShown = false;
    float monitorTimer = 0; ///< until the time is shown again, in seconds
    TaskHandle purchase;
};
