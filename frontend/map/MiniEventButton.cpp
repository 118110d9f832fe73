/*
 * Shows on a button the first active boost among the kinds that its owner tracks, and explains it
 * in a tooltip when clicked. Track sets the kinds as a bit mask, and Update asks the tweaks again
 * just when their cache version differs from the one shown last, so it's cheap to call in each
 * frame. The tooltip's text is shared with the click handler that Init binds, so Update can change
 * it without binding again. Init must come before the first Update, which uses the button
 * unchecked.
 */
#include "frontend/map/MiniEventButton.h"

#include "frontend/map/XUIMapPin.h"
#include "player/ProfileManager.h"
#include "tuning/LiveTweakTexts.h"
#include "tuning/LiveTweaksManager.h"
#include "ui/render/UIAtlas.h"
#include "ui/shell/dialogs/ModalDialog_ToolTip.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

/// A boost of the server's.
struct MiniEvent {
    std::string text, sprite, tooltip;
};

// The order of the checks is the priority, as there is room for one boost. If clan points and free
// chests are both tracked and both boosted, the clan points win. Empty if nothing tracked is on.
std::optional<MiniEvent> FindMiniEvent(int tracked)
{
    using namespace LiveTweakTexts;
    using Pin = XUIMapPin;

    const LiveTweaksManager& tweaks = *LiveTweaksManager::Instance();
    const auto region = static_cast<int>(ProfileManager::Instance()->MaxUnlockedRegion());
    std::optional<float> value;
    // Tests the bit first, so an untracked kind leaves value alone. If it's true, value holds the
    // multiplier for the return below it.
    const auto isOn = [&](int kind, std::optional<float> active) { return (tracked & kind) != 0 && (value = active).has_value(); };
    if (isOn(Pin::ClanPointMult, tweaks.GetActiveClanPointMult()))
        return {{GetValueAsText_Multiplier(*value), "Icon_Points_Clan", GetToolTipClanPointMult(*value)}};
    if (isOn(Pin::FreeChestMult, tweaks.GetActiveFreeChestMult()))
        return {{GetValueAsText_TimerMultiplier(*value), "MET_Icon_Clock", GetToolTipFreeChestMult(*value)}};
    if (isOn(Pin::PvPChestMult, tweaks.GetActivePvPChestMult()))
        return {{GetValueAsText_TimerMultiplier(*value), "MET_Icon_Clock", GetToolTipPvPChestMult(*value)}};
    if (isOn(Pin::PvPTrophyMult, tweaks.GetActivePvPTrophyMult()))
        return {{GetValueAsText_Multiplier(*value), "MET_commodityTrophy", GetToolTipPvPTrophyMult(*value)}};
    if (isOn(Pin::ArenaCashMult, tweaks.GetActiveArenaCashMult(region)))
        return {{GetValueAsText_Multiplier(*value), "MET_commodityCash", GetToolTipArenaCashMult(region, *value)}};
    // These boosts have no multiplier to show, so the button says that it's free.
    const std::string free = TextManager::Msg("TX_GENERIC_FREE");
    if (tracked & Pin::NoEnergyCost_Arena && tweaks.GetActiveNoEnergyCost_Arena())
        return {{free, "MET_commodityEnergy", GetToolTipNoEnergyCost_Arena()}};
    if (tracked & Pin::NoEnergyCost_Campaign && tweaks.GetActiveNoEnergyCost_Campaign())
        return {{free, "MET_commodityEnergy", GetToolTipNoEnergyCost_Campaign()}};
    if (tracked & Pin::NoEnergyCost_Event && tweaks.GetActiveNoEnergyCost_Event())
        return {{free, "MET_commodityEventEnergy", GetToolTipNoEnergyCost_Event()}};
    if (tracked & Pin::NoEnergyCost_PvP && tweaks.GetActiveNoEnergyCost_PvP())
        return {{free, "MET_commodityPvPEnergy", GetToolTipNoEnergyCost_PvP()}};
    return {};
}

} // namespace

void MiniEventButton::Init(XUIButtonHelper& newButton)
{
    button = &newButton;
    // Captures the pointer, not the text, which is still empty here. The handler reads it at the
    // click.
    const auto explain = [tooltip = tooltip, uiFocus = Ref<UIElement>(newButton.GetUI())] {
        ModalDialog_ToolTip::Show({.uiFocus = uiFocus,
                                   .texts = {*tooltip},
                                   .layout = ModalDialog_ToolTip::Layout::RightItem,
                                   .fader = ModalDialog_ToolTip::FaderType::Dark});
    };
    newButton.WhenClicked(Bind(explain));
}

void MiniEventButton::Track(int mask)
{
    tracked = mask;
    // Makes the next Update look again although the tweaks are the same, since another mask can
    // pick another boost.
    shownTweaks = -1;
}

void MiniEventButton::Update()
{
    const std::int64_t version = LiveTweaksManager::Instance()->GetCacheVersion();
    // Notes the new version and compares the old one in one step. Without a new version the button
    // stays as it is.
    if (std::exchange(shownTweaks, version) == version)
        return;
    const std::optional<MiniEvent> event = FindMiniEvent(tracked);
    button->SetVisibility(event ? UIElement::VisibilityType::Visible : UIElement::VisibilityType::Collapsed);
    if (!event)
        return;
    button->SetText(event->text);
    button->SetImageAtlasSprite(event->sprite, UIAtlas::FindWithSprite(event->sprite));
    *tooltip = event->tooltip;
}
