/*
 * Offers up to three energy costs side by side, from the minimum upwards, and reports the one that
 * is clicked. Populate keeps the setup and walks over the buttons, and ShowCost paints each one on
 * offer with the look of its usage. Whether a cost is lowered is asked of LiveTweaksManager at
 * that moment, so an offer that starts or ends later shows after the next Populate. The cost goes
 * out with the button's handlers and comes back in OnClick.
 */
#include "ui/widgets/options/XUIPanelEnergyCost.h"

#include "tuning/LiveTweaksManager.h"
#include "ui/framework/controls/UIButton.h"
#include "ui/render/UIImage.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"

using VisibilityType = UIElement::VisibilityType;

namespace
{

using Usage = XUIPanelEnergyCost::Usage;

constexpr Color colourImageDefault = Color::white;
constexpr Color colourImageDisabled = detail::Rgb(0x606060);

struct Look {
    Color colour = Color::white;
    const char* sprite = "";
};

// Arena and Campaign share a look. Unknown leaves the switch and gets the defaults of Look, so its
// border is white.
Look GetLook(Usage usage)
{
    switch (usage) {
    case Usage::Arena:
    case Usage::Campaign:
        return {UIPalette::cStB, "MET_commodityEnergy"};
    case Usage::Event:
        return {UIPalette::cStO, "MET_commodityEventEnergy"};
    case Usage::PvP:
        return {UIPalette::cStG, "MET_commodityPvPEnergy"};
    case Usage::Unknown:
        break;
    }
    return {};
}

/// Whether an offer makes everything cheaper by one.
bool IsReduced(Usage usage)
{
    const LiveTweaksManager* tweaks = LiveTweaksManager::Instance();
    // Without a manager nothing is reduced, and Campaign and Unknown have no offer that could
    // apply to them.
    return tweaks && ((usage == Usage::Arena && tweaks->GetActiveNoEnergyCost_Arena()) ||
                      (usage == Usage::Event && tweaks->GetActiveNoEnergyCost_Event()) ||
                      (usage == Usage::PvP && tweaks->GetActiveNoEnergyCost_PvP()));
}

} // namespace

void XUIPanelEnergyCost::WhenBound()
{
    for (XUIButtonHelper* button : GetButtons())
        if (button)
            button->SetEventHandler(Bind<&XUIPanelEnergyCost::OnClick>(this));
}

void XUIPanelEnergyCost::InstallEventHandlers()
{
    for (XUIButtonHelper* button : GetButtons())
        if (button)
            button->InstallEventHandlers();
}

void XUIPanelEnergyCost::RemoveEventHandlers()
{
    for (XUIButtonHelper* button : GetButtons())
        if (button)
            button->RemoveEventHandlers();
}

void XUIPanelEnergyCost::Show()
{
    SafeUI::SetVisibility(GetSceneObject().GetComponent<UIElement>(), VisibilityType::Visible);
}

void XUIPanelEnergyCost::Hide()
{
    SafeUI::SetVisibility(GetSceneObject().GetComponent<UIElement>(), VisibilityType::Collapsed);
}

bool XUIPanelEnergyCost::GetIsVisible() const
{
    return GetSceneObject().RequireComponent<UIElement>().GetVisibility() == VisibilityType::Visible;
}

void XUIPanelEnergyCost::Populate(Setup newSetup)
{
    setup = std::move(newSetup);
    std::int32_t cost = setup.minimumCost;
    for (XUIButtonHelper* button : GetButtons()) {
        // The first button has the minimum cost and is shown in any case; the others need
        // allowChoice.
        if (button && (cost == setup.minimumCost || setup.allowChoice)) {
            ShowCost(*button, cost);
        } else if (button) {
            button->SetVisibility(VisibilityType::Hidden);
            button->RemoveEventHandlers();
        }
        // Counts on even where a button is missing, so that the third still stands for the minimum
        // plus 2.
        ++cost;
    }
}

void XUIPanelEnergyCost::ShowCost(XUIButtonHelper& button, std::int32_t cost)
{
    const std::int32_t reduction = IsReduced(setup.usage) ? 1 : 0;
    const std::int32_t shownCost = std::max(cost - reduction, 0);
    // Spend and cost are both lowered before they are compared. With an offer and a spend of 2,
    // the buttons for 1, 2 and 3 show 0, 1 and 2 against a spend of 1: the first two are lit, the
    // third is grey.
    const bool isSpent = std::max(setup.spend - reduction, 0) >= shownCost;
    const Look look = GetLook(setup.usage);

    button.SetBorderColour(look.colour * (isSpent ? 2.f : 1.f));
    button.SetImageAtlasSprite(look.sprite);
    button.SetImageColour(isSpent ? colourImageDefault : colourImageDisabled);
    button.SetManagedText("TX_GENERIC_FREE");
    // Text and image take turns: at 0 the text replaces the energy icon.
    SafeUI::SetVisibility(button.GetUITextBlock(), shownCost < 1 ? VisibilityType::Visible : VisibilityType::Collapsed);
    SafeUI::SetVisibility(button.GetImage(), shownCost < 1 ? VisibilityType::Collapsed : VisibilityType::Visible);
    if (setup.isEnabled)
        button.InstallEventHandlers(cost);
    else
        button.RemoveEventHandlers();
    button.SetVisibility(VisibilityType::Visible);
}

void XUIPanelEnergyCost::OnClick(UIControl& button)
{
    // Works on a copy, since the handler may call Populate, which replaces the setup that holds
    // it.
    if (const auto action = setup.onClickCost)
        action(static_cast<UIButton&>(button).UserData);
}

#include "ui/widgets/options/XUIPanelEnergyCost.described.h"
