// XUIPanelStreakShield.h: lets the player protect his winning streak for a while. What both generations of the panel have in common:
// XUIPanelWinningStreakBase also shows the streak, XUIPanelWinningStreakBase_v2 only the offer.
//
// Who derives from one of them says which streak it is. Its screen calls Populate when it shows it.
#pragma once

#include <algorithm>
#include <chrono>
#include <optional>

#include "engine/Task.h"
#include "server/ServerTime.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

class XUIButtonHelper;
class XUIPurchaseButton;
struct MetaConsts;

/// The latest end of the player's cards whose friendly ids begin like that. Nothing if none goes on.
std::optional<ServerTime> FindShieldEnd(std::string_view cardName);

/// A winning streak of the player's, and what protects it.
struct StreakKind {
    std::string_view commodity;         ///< which counts his victories
    std::string_view fullCard;          ///< while he has this one, the streak is as long as counts
    std::string_view shieldCard;        ///< with which the friendly ids of its shields begin
    std::string_view token;             ///< a commodity: who has some uses one up for a shield
    std::string MetaConsts::* purchase; ///< by which all others buy it. Its first item is "card:number:seconds"
    const char* analyticName;           ///< of the purchase
    const char* info;                   ///< the key of the text that explains the shield
};

class XUIPanelStreakShield : public Widget
{
    REFLECTED_OBJECT(XUIPanelStreakShield)

public:
    virtual const StreakKind& GetKind() const = 0;
    virtual std::int64_t GetValue() const;
    /// So many victories count with the weapon that the player takes along.
    std::int64_t GetValueLimit() const { return valueLimit; }
    void SetValueLimit(std::int64_t limit) { valueLimit = limit; }
    /// Until when it's protected. Nothing if it isn't.
    std::optional<ServerTime> FetchBestShieldEndTime() const { return FindShieldEnd(GetKind().shieldCard); }
    std::string GetPurchaseID() const;
    /// Whether the player may buy now, or ask what this is.
    bool AllowsInteraction() const { return allowsInteraction; }
    void SetAllowsInteraction(bool allows);

    void PopulateShieldState();
    bool IsProtected() const { return GetTimeRemaining() > ServerTime::Span::zero(); }

    MARKED(SafeUIAttribute) Ref<XUIButtonHelper> buttonInfo;
    Ref<XUIPurchaseButton> buttonProtect;

    void EachFrame() override;

protected:
    void WhenBound() override;
    /// Finds out what is for sale, and how long the player is protected.
    void FetchShield();
    /// Whether a shield is for sale, and there is a streak to protect that counts.
    bool IsOfUse() const { return offer && (std::min(GetValue(), valueLimit) > 0 || IsProtected()); }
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

    std::int64_t valueLimit = 0;
    bool allowsInteraction = true;
    std::optional<ServerTime> shieldEndTime;
    bool isTimerShown = false;
    float monitorTimer = 0; ///< until the time is shown again, in seconds
    TaskHandle purchase;
};
