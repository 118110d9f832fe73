/*
 * Shows how much of an energy the player has, with its cap, and draws attention when it has grown.
 * Show picks the commodity, and UpdateValues then reads the amount about once a second, driven by
 * EachFrame. Amounts seen last are kept outside the widget, so a rise is noticed even if it
 * happened while no strip was showing. A click leads to the shop or to a tooltip.
 */
#include "ui/widgets/players/XUITopStripEnergy.h"

#include "cards/CardDefinitionManager.h"
#include "engine/NumberText.h"
#include "engine/Time.h"
#include "flow/MissionServices.h"
#include "flow/menus/MenuController.h"
#include "player/ProfileManager.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/ShopServices.h"
#include "ui/shell/dialogs/ModalDialog_ToolTip.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

/// The amounts that the player has seen last.
struct ShownAmounts {
    MetaID player;
    Map<std::string, std::int32_t> amounts;
};
// Shared by all strips, and it outlives each of them.
Global<ShownAmounts> shownAmounts;

std::int32_t GetAmount(const std::string& commodity)
{
    // Production gives fractions, and only whole units count: 4.9 shows as 4.
    return ToInteger(std::floor(ProfileManager::Instance()->CommodityProduction(commodity)));
}

/// Returns what it was before. Nothing for what he hasn't seen yet.
std::optional<std::int32_t> StoreAmount(const std::string& commodity, std::int32_t amount)
{
    const MetaID& player = ProfileManager::Instance()->GetUID();
    // What another player has seen says nothing about this one, so after a change of player all
    // amounts count as unseen.
    if (shownAmounts->player != player)
        *shownAmounts = {.player = player, .amounts = {}};
    std::optional<std::int32_t> before;
    // Copied before the assignment below overwrites it.
    if (const std::int32_t* shown = shownAmounts->amounts.TryGet(commodity))
        before = *shown;
    shownAmounts->amounts[commodity] = amount;
    return before;
}

} // namespace

void XUITopStripEnergy::WhenBound()
{
    if (button)
        button->WhenClicked(Bind<&XUITopStripEnergy::OnClickEnergy>(this));
}

void XUITopStripEnergy::Show(const std::string& commodity)
{
    // Clears what belongs to the commodity before. This must come before UpdateValues, which may
    // set both flags anew.
    showFilling = showHighlightAnimation = false;
    pulse.Cancel();
    if (commodity.empty())
        return Hide();
    const CardDefinition* definition = CardDefinitionManager::CardDefinition(commodity);
    if (!definition)
        return;
    energyCommodity = commodity;
    energyCap = definition->produceCap;

    const std::string sprite = "MET_" + commodity;
    uiImageEnergy->SetAtlasSprite(sprite);
    if (uiImageEmptyEnergy) {
        uiImageEmptyEnergy->SetAtlasSprite(sprite);
        uiImageEmptyEnergy->SetVertexColour({1, 1, 1, 0.4f}); // Faint: a tint would be multiplied into the sprite's own colours.
    }
    SafeUI::SetText(uiTextBlockCap, TextManager::Msg("TX_ENERGY_CapAndDivider", {{"<VALUE>", FormatNumber(energyCap)}}));
    // The cancelled pulse may have left the number enlarged.
    Pulse(1);
    if (button)
        button->SetVisibility(UIElement::VisibilityType::Visible);
    UpdateValues();
}

void XUITopStripEnergy::Hide()
{
    energyCommodity.clear();
    if (button)
        button->SetVisibility(UIElement::VisibilityType::Hidden);
}

void XUITopStripEnergy::UpdateValues()
{
    if (energyCommodity.empty() || !ProfileManager::ValidInstance())
        return;
    // In seconds. EachFrame counts it down, and calls here again when it falls below 0.
    energyMonitorTimer = 1;
    const std::int32_t amount = GetAmount(energyCommodity);
    const std::optional<std::int32_t> before = StoreAmount(energyCommodity, amount);
    // Once set, it stays until EachFrame can play the pulse, even if later updates find no rise.
    // From 3 to 4 sets it, but from 4 to 3 doesn't, nor does an amount seen for the first time.
    showHighlightAnimation |= before && *before < amount;
    showFilling = amount < energyCap;
    uiTextBlockValue->SetText(FormatNumber(amount));
}

void XUITopStripEnergy::RefreshValueStore()
{
    // Marks the present amounts as seen without showing them, so that a strip shown later pulses
    // only for what is gained after this.
    for (const char* commodity : {"commodityEnergy", "commodityPvPEnergy", "commodityEventEnergy"})
        StoreAmount(commodity, GetAmount(commodity));
}

void XUITopStripEnergy::EachFrame()
{
    // A hidden strip doesn't count down, so it neither reads amounts nor marks them as seen.
    if (energyCommodity.empty() || (button && button->GetVisibility() != UIElement::VisibilityType::Visible))
        return;
    energyMonitorTimer -= Time::unscaledDelta;
    if (energyMonitorTimer < 0)
        UpdateValues();
    // It rises for 2.5 seconds, and stays full for half a second.
    uiImageEnergy->SetFillAmount(showFilling ? std::min(static_cast<float>(std::fmod(Time::unscaledTime * 0.4, 1.2)), 1.f) : 1);
    // Waits until the camera transition and any modal dialog are over, so that the player can see
    // the pulse.
    if (showHighlightAnimation && !MenuController::GetIsTransitionCameraEnabled() && !UIRoot::IsModalActive()) {
        showHighlightAnimation = false;
        pulse.Cancel();
        pulse = Tween::Start<float>(GetSceneObject(), {.to = 1, .duration = 1, .step = Bind<&XUITopStripEnergy::Pulse>(this)});
    }
}

/// The number grows, and goes back.
void XUITopStripEnergy::Pulse(float progress)
{
    // Rises to 1 at half time and falls back to 0. At progress 0.25 it is 0.5, which gives scale
    // 2. At 0.5 the scale is 3, and at 1 it is 1 again.
    const float part = 2 * (progress < 0.5f ? progress : 1 - progress);
    uiTextBlockValue->SetScale(Vector2::one * std::lerp(1.f, 3.f, part));
}

void XUITopStripEnergy::OnClickEnergy()
{
    if (energyCommodity.empty())
        return;
    // Read afresh, as the number on the screen can be about a second old.
    const std::int32_t amount = GetAmount(energyCommodity);
    // The shop opens only outside a match, while there is room below the cap and the screen is
    // idle. Otherwise the click explains the energy, if there is a text for it.
    if (currentMenuMode != MenuModes::inGame && amount < energyCap && (*MissionServices::isScreenIdle)())
        return (*ShopServices::lookAtEnergy)(energyCommodity);
    const std::string key = "TX_ENERGY_ToolTip_" + energyCommodity;
    if (TextManager::GetHasMessage(key))
        ModalDialog_ToolTip::Show(
            {.uiFocus = button->GetUI(),
             .texts = {TextManager::Msg(key, {{"<VALUE>", FormatNumber(amount)}, {"<CAP>", FormatNumber(energyCap)}})}});
}

#include "ui/widgets/players/XUITopStripEnergy.described.h"
