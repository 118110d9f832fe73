// XUIPurchaseButton.h: the one button by which players buy. It shows what something costs, and calls back once the player can pay and has
// agreed to.
//
//     purchaseButtonPack->onClick = Bind<&XUIPackRow::Buy>(this);
//     purchaseButtonPack->Show({.cost = "commodityCash:100"});
//
// Whatever sells has it in its template: sample/templates/widgets/PurchaseButton.json. It never talks to the server itself.
#pragma once

#include <chrono>

#include "engine/Callback.h"
#include "engine/Task.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"
#include "ui/render/text/UITextBlock.h"

class XUIButtonHelper;
class XUINotifyIcon;

/// Stands beside an XUIButtonHelper, whose touches are its own.
class XUIPurchaseButton final : public Widget
{
    REFLECTED_OBJECT(XUIPurchaseButton)

public:
    /// The cost of what the player gets for watching an advert.
    static constexpr std::string_view viewAd = "commodityViewAd";

    struct Offer {
        std::string cost;              ///< "commodityCash:100", or viewAd
        std::string heading = {};      ///< above it, if its template has room for that
        std::string originalCost = {}; ///< the number before it became cheaper
        /// How good the offer is. "<D>" stands for how much cheaper it has become, and "<E>" for how much more one gets for the same.
        /// Without a text it tells how much cheaper.
        std::string rosette = {};
        std::string item = {}; ///< the friendly id of what is bought: the server may praise some
    };
    /// False if that is no cost, or one in something with which players don't pay. Then nothing changes.
    bool Show(const Offer& offer);
    /// A text in place of the price. Without a cost it costs nothing, or somebody else asks for the money.
    void ShowText(const std::string& text, std::string_view newCost = {});
    /// How long something still takes. It costs nothing.
    void ShowTime(std::chrono::milliseconds time);
    /// Before the price.
    void SetCustomText(const std::string& text);
    /// Until it shows something else. The sprite may be empty.
    void SetStyle(const std::string& border, const std::string& sprite, const std::string& text);
    void SetFontSpacing(UIFont::FontSpacing spacing);
    /// At its corner. 0 hides it.
    void ShowCount(std::int64_t count);
    /// What its rosette says, on one line: for who has a better place for that.
    const std::string& GetRosette() const { return rosetteText; }

    void Enable(bool enable);
    /// It isn't enabled before that zone's advert is there, or is known not to come. Who can do something about that leaves it on then.
    void TrackAdvert(std::string zone, bool enableIfMissing);
    /// From now on that element is its heading. It is seen when the button is, or its parent is if that belongs to it, too.
    void SetHeading(UITextBlock& heading, bool withParent);
    void SetVisibility(UIElement::VisibilityType visibility);
    /// As the player does.
    void Press();
    /// As Press, for a panel around it that does what it does: nothing while it's hidden or dead.
    void SimulateButtonClick();

    TRANSIENT Callback<void()> onClick;
    TRANSIENT Callback<void()> onCancel; ///< he can't pay, or doesn't want to
    TRANSIENT Callback<bool()> isValid;  ///< if it says no, touches do nothing
    /// Whether the player is being told, or asked, something, or buys what he lacks. That may go on after onCancel.
    bool IsAsking() const { return isAsking; }

    const std::string& GetCost() const { return cost; } ///< empty for none
    bool IsForAdvert() const { return cost == viewAd; }
    bool CanPay() const { return cost.empty() || IsForAdvert() || CanAfford(cost); }

    // ---- Costs, also without a button

    /// Whether the player has as much of that commodity. False for what is no cost.
    static bool CanAfford(std::string_view cost) { return GetAffordableCount(cost).has_value(); }
    /// How often he can pay it: 0 if it's free, and nothing if he can't.
    static std::optional<std::int64_t> GetAffordableCount(std::string_view cost);
    /// Whether it's so much that he wants to be asked before.
    static bool IsConfirmationRequired(std::string_view cost);
    /// Whether he pays. If he can't, he is led to where he gets more. The callback comes as soon as it's clear that he doesn't, and the
    /// task ends when nothing of this is left on the screen. Analytics hear of the button that he has touched, if there is one.
    static Task<bool> CheckPurchase(std::string cost, Callback<void()> whenDeclined = {}, Ref<XUIPurchaseButton> touched = {});
    /// Tells him that he lacks diamonds for that price, and leads him to the shop if he wants that.
    static Task<> ShowNotEnoughGemsPrompt(std::int64_t price);
    static void PlayPurchaseSFX(std::string_view cost);

    bool displayOnly = false;       ///< touches call back at once: somebody else has checked, or will
    bool displayOnlyPlaySFX = true; ///< with a sound, as do touches on what is free
    bool showZeroValue = false;     ///< a price of 0 is a number, and not "Free"

    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockHeading;
    MARKED(SafeUIAttribute) Ref<UIElement> uiElementDiscount;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockRosette;
    MARKED(SafeUIAttribute) Ref<UIElement> uiElementOriginalPrice;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockOriginalPrice;
    MARKED(SafeUIAttribute) Ref<XUINotifyIcon> notifyIcon;

    void EachFrame() override;

protected:
    void WhenBound() override;

private:
    /// What is on its face, in this order.
    struct Content {
        std::string custom;
        std::string sprite;
        std::string value;
    };

    void SetContent(Content newContent);
    void ShowContent();
    void ShowBorder(const std::string& border);
    void ShowHeading(const std::string& text);
    void ShowRosette(const Offer& offer, std::int64_t amount);
    void HideRosette();
    /// Tokens are worth a number of purchases.
    void CountPurchases();
    void FollowAdvert();
    Task<> AskFirst();

    Ref<XUIButtonHelper> button;
    Ref<UIElement> headingPlace; ///< hidden with the button
    Color headingColour;
    Content content;
    std::string border;
    std::string cost; ///< empty for none
    std::string rosetteText;
    bool isAsking = false;

    bool countsPurchases = false;
    std::int32_t cardsVersion = -1; ///< for which they were counted

    std::string advertZone;       ///< empty if it waits for none
    bool enableIfMissing = false; ///< without that advert
    float advertTime = 0;         ///< for so many seconds it still waits
    std::int32_t advertStep = -1; ///< in which it has asked last
};
