/*
 * Leads the player to a mode where a raid boss can be found. Show gathers the chance for each
 * mode, follows the link at once if just one has any, does nothing if none has, and otherwise
 * awaits the dialog, whose buttons answer with a link. WhenBound and Populate go through the table
 * of modes by index, so their arrays must keep its order.
 */
#include "frontend/raids/ModalDialog_RaidBossDiscover.h"

#include <cmath>

#include "analytics/AnalyticsDataManager.h"
#include "frontend/raids/RaidChance.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/links/CustomLinkHandler.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

using Payload = ModalDialog_RaidBossDiscover::Payload;

// Ties a chance in Payload to the link of its mode: payload.*modes[1].first is the chance in the
// campaign, and modes[1].second leads there.
constexpr std::array<std::pair<float Payload::*, const char*>, 3> modes{
    {{&Payload::arena, "GOTO:ARENA:MAIN"}, {&Payload::campaign, "GOTO:CAMPAIGN:SELECT"}, {&Payload::pvp, "GOTO:PVP:MAIN"}}};

Payload FindChances(const EventItem& event, const std::string& bossCode)
{
    using enum RaidBossDiscoveryLocation;
    return {.arena = GetDiscoveryChance(event, bossCode, arena),
            .campaign = GetDiscoveryChance(event, bossCode, campaign),
            .pvp = GetDiscoveryChance(event, bossCode, pvp)};
}

void Follow(const std::string& link)
{
    CustomLinkHandler handler;
    handler.Init(link, nullptr, {});
    handler.OnLeaveUI();
}

} // namespace

Task<> ModalDialog_RaidBossDiscover::Show(LiveEvent event, std::string bossCode)
{
    // Without an event all chances are 0, so the count below is 0 and no dialog appears.
    const Payload chances = event ? FindChances(*event, bossCode) : Payload();
    const auto hasChance = [&](const auto& place) { return chances.*place.first > 0; };
    const auto count = std::ranges::count_if(modes, hasChance);
    // Chances of 0, 2.5 and 0 leave the campaign alone, and there is nothing to ask.
    if (count == 1) {
        Follow(std::ranges::find_if(modes, hasChance)->second);
        co_return;
    }
    if (count == 0)
        co_return;
    const std::string link = co_await Await<ModalDialog_RaidBossDiscover>(&UIPrefabContainer::prefabDialogRaidBossDiscover, chances,
                                                                          {.fader = DialogBasePayload::FaderType::Dark});
    // The answer stays empty if the dialog is left by the back button, which hides it without
    // choosing.
    if (!link.empty())
        Follow(link);
}

void ModalDialog_RaidBossDiscover::WhenBound()
{
    const std::array buttons{buttonPlayArena, buttonPlayCampaign, buttonPlayPVP};
    // The index is captured by value, because the handler runs long after the loop is over.
    for (std::size_t i = 0; i < buttons.size(); ++i)
        buttons[i]->WhenClicked(Bind(this, [i](ModalDialog_RaidBossDiscover& self) { self.Choose(modes[i].second); }));
}

void ModalDialog_RaidBossDiscover::Populate()
{
    uiTextBlockPrompt->SetText(UIPalette::Expand(TextManager::Msg("TX_DIALOG_RaidBossDiscover_Prompt")));
    const std::array sections{std::pair(uiElementArena, uiTextBlockArenaChance), std::pair(uiElementCampaign, uiTextBlockCampaignChance),
                              std::pair(uiElementPVP, uiTextBlockPVPChance)};
    for (std::size_t i = 0; i < sections.size(); ++i) {
        const float chance = payload.*modes[i].first;
        sections[i].first->SetVisibility(chance > 0 ? UIElement::VisibilityType::Visible : UIElement::VisibilityType::Collapsed);
        // Rounded up, so that a chance of 0.3 reads as 1 per cent and not as 0.
        const std::string percent = FormatNumberAsPercentage(static_cast<std::int64_t>(std::ceil(chance)));
        sections[i].second->SetText(TextManager::Msg("TX_DIALOG_RaidBossDiscover_Chance", {{"<VALUE>", percent}}));
    }
}

void ModalDialog_RaidBossDiscover::Choose(const char* link)
{
    if (IsBusy())
        return;
    // Set before the dialog is hidden, so that the link is in place when Show goes on.
    answer = link;
    HideI();
}

#include "frontend/raids/ModalDialog_RaidBossDiscover.described.h"
