// XUIPurchaseButton.h: the one button by which players buy. It shows what something costs, and calls back once the player can pay.
//
//     purchaseButtonPack->onClick = Bind<&XUIPackRow::Buy>(this);
//     purchaseButtonPack->Show({.cost = "commodityCash:100"});
//
// Whatever sells has it in its template: sample/templates/widgets/PurchaseButton.json. The shop completes it.
#pragma once

#include "engine/Callback.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

class XUIButtonHelper;

/// Stands beside an XUIButtonHelper, whose touches are its own.
class XUIPurchaseButton final : public Widget
{
    REFLECTED_OBJECT(XUIPurchaseButton)

public:
    struct Offer {
        std::string cost;              ///< "commodityCash:100"
        std::string heading = {};      ///< above it, if its template has room for that
        std::string originalCost = {}; ///< the number before it became cheaper
        std::string rosette = {};      ///< how good the offer is
        std::string item = {};         ///< the friendly id of what is bought
    };
    /// False if that is no cost. Then nothing changes.
    bool Show(const Offer& offer);
    /// It costs nothing, or somebody else asks for the money.
    void ShowText(const std::string& text);
    void Enable(bool enable);
    /// As the player does.
    void Press();

    TRANSIENT Callback<void()> onClick;
    TRANSIENT Callback<void()> onCancel; ///< he can't pay, or doesn't want to
    /// Whether the player is being told, or asked, something before either is called.
    bool IsAsking() const { return isAsking; }

    bool CanPay() const { return cost.empty() || CanAfford(cost); }
    /// Whether the player has as much of that commodity. False for what is no cost.
    static bool CanAfford(std::string_view cost);

    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockHeading;

protected:
    void WhenBound() override;

private:
    Task<> TellWhatIsMissing(std::string missing);

    Ref<XUIButtonHelper> button;
    std::string cost; ///< empty for none
    bool isAsking = false;
};
