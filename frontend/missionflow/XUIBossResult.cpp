/*
 * Fills the screen for a beaten boss from the mission's data, its rewards and the state of the
 * campaign. Populate does it in one go: portrait and texts, the cards of the loot, then the next
 * boss who is still to be beaten. EachFrame waits for the number of a newly opened region, which
 * then takes that boss's place in the same fields. WhenBound ties the two image loaders to the
 * images they load into.
 */
#include "frontend/missionflow/XUIBossResult.h"

#include "cards/FriendlyIDData.h"
#include "frontend/cards/XUIMiniCard.h"
#include "frontend/missionflow/StoryText.h"
#include "frontend/missionflow/XUIMissionTally.h"
#include "missions/data/BossStrandHelper.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionInstance.h"
#include "player/MetaMissions.h"
#include "player/ProfileManager.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/NamesAndIcons.h"
#include "ui/shell/RewardLists.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"

using enum UIElement::VisibilityType;

namespace
{

constexpr std::string_view cash = ProfileManager::commodityCashS;

std::string GetKey(std::string_view prefix, const MissionInstance& mission)
{
    return fmt::format("{}_{}_{}", prefix, mission.missionHash, mission.stageHash);
}

/// "Mission 600   Headshots 100", with an icon before each sum.
std::string DescribeTally(const std::vector<MissionReward>& rewards)
{
    std::string text;
    // Rewards without cash are left out, and the gap depends on whether there is text yet, so a
    // skipped first one leaves no gap at the start.
    for (const MissionReward& reward : rewards)
        if (reward.cash > 0)
            text += fmt::format("{}<C:Sky>{}</> <?{}> {}", text.empty() ? "" : "     ", TextManager::Msg(reward.prompt),
                                GetCommodityAtlasSprite(cash), FormatNumber(reward.cash));
    return UIPalette::Expand(text);
}

} // namespace

bool XUIBossResult::HasLastWord(const MissionInstance& mission)
{
    return TextManager::GetHasMessage(GetKey("TX_LASTWORD", mission));
}

std::string XUIBossResult::GetBeatenPortrait(const MetaMissionData& mission)
{
    return mission.storyBossImage + "Beaten";
}

void XUIBossResult::WhenBound()
{
    portrait.Bind(uiImagePortrait, true);
    next.Bind(uiImageNext, true);
}

void XUIBossResult::Populate(const MissionInstance& mission)
{
    const MetaMissionData& data = *mission.GetMissionData();
    portrait.LoadFromPath(GetBeatenPortrait(data), {}, data.storyBossImage);
    uiTextBlockBossName->SetText(TextManager::Msg(data.storyBossName));
    uiTextBlockLoss->SetText(TextManager::Msg(GetKey("TX_BEATEN", mission)));
    uiTextBlockLastWord->SetText(
        TextManager::Msg("TX_INGAME_Complete_Boss_LastWord", {{"<VALUE>", TextManager::Msg(GetKey("TX_LASTWORD", mission))}}));
    uiTextBlockTally->SetText(DescribeTally(GetMissionRewards(mission)));
    ShowLoot(mission);
    // Without this, a widget filled a second time would never show the region of the later
    // mission.
    isRegionShown = false;
    ShowNextBoss(mission);
}

void XUIBossResult::CleanUp()
{
    portrait.CleanUp();
    next.CleanUp();
}

/// The server opens regions a moment after the mission has ended.
void XUIBossResult::EachFrame()
{
    const std::optional<std::int32_t>& region = MissionManager::Instance()->newRegion;
    // The flag is only set once there is a number, as && stops before the exchange while region is
    // empty. Later frames then do nothing.
    if (region && !std::exchange(isRegionShown, true))
        ShowNewRegion(*region);
}

void XUIBossResult::ShowLoot(const MissionInstance& mission)
{
    constexpr float width = 664, widest = 200; // In layout units.

    // The first card is all cash in one sum, doubled already where that applies, so cash among the
    // first rewards is passed over below.
    std::vector<std::string> loot{fmt::format("{}:{}", cash, GetMissionCash(GetMissionRewards(mission)))};
    for (const std::string& reward : GetFirstRewards(mission))
        if (CardStore::TrimFriendly(reward) != cash && ShouldShowCard(reward))
            loot.push_back(reward);
    const std::size_t count = loot.size() + 1; // And the star.
    // Cards are kept from one mission to the next and only ever added; the loop below collapses
    // those beyond count.
    while (cards.size() < count)
        cards.emplace_back(&XUIMiniCard::Create(uiElementLoot->GetTransform()));
    // The cards and the gaps between them fill the width: 4 cards get (664 + 8) / 4 - 8 = 160, and
    // 4 * 160 + 3 * 8 is 664 again. With 3 the wider gap gives just 200, and with fewer, widest
    // holds them at that.
    const float gap = count > 3 ? 8 : 32, cardWidth = std::min(widest, (width + gap) / static_cast<float>(count) - gap);
    for (std::size_t i = 0; i < cards.size(); ++i) {
        XUIMiniCard& card = *cards[i];
        card.GetUIElement().SetVisibility(i < count ? Visible : Collapsed);
        if (i < loot.size()) {
            card.Populate(FriendlyIDData(loot[i]));
        } else if (i == loot.size()) {
            const BossStrandHelper::Stars stars = BossStrandHelper::CountCampaignStars(mission.regionHash);
            card.PopulateCustom({.icon = "materials/cards/Star",
                                 .value = TextManager::Msg("TX_REGIONEND_Stars", {{"<VALUE>", FormatNumber(stars.collected)},
                                                                                  {"<MAX>", FormatNumber(stars.total)}})});
        }
        // The first test must stay in front, as loot has no entry for the star or for surplus
        // cards.
        if (i >= loot.size() || loot[i].starts_with("commodity"))
            card.HideCount(); // It stands below the picture.
        card.SetSizeFromWidth(cardWidth);
        card.GetUIElement().SetMargin({.left = i == 0 ? 0 : static_cast<std::int32_t>(gap)});
        card.DisableClick();
    }
}

void XUIBossResult::ShowNextBoss(const MissionInstance& mission)
{
    const auto campaign = MissionManager::Instance()->GetCampaign(mission.regionHash);
    // Without a campaign the strand is empty, so nothing is found and the element is hidden.
    const auto strand =
        campaign ? BossStrandHelper::GetBossStrand2(mission.regionHash, campaign->bossMissions, false) : BossStrandHelper::Strand();
    const auto found = std::ranges::find(strand, false, &CarouselItem::isCompleted);
    uiElementNext->SetVisibility(found == strand.end() ? Hidden : Visible);
    if (found == strand.end())
        return;
    const auto boss = MissionManager::Instance()->MissionData(found->regionID, found->setID, found->missionID);
    // Not const, as TakeTag cuts the tag out of it. Only the tag's value is used here, as the key
    // of a text.
    std::string story = TextManager::Msg(boss->GetStoryIntro());
    next.LoadFromPath(boss->storyBossImage);
    uiTextBlockNextBadge->SetText(TextManager::Msg("TX_MISSIONINTRO_NextBoss"));
    uiTextBlockNextName->SetText(TextManager::Msg(boss->storyBossName));
    uiTextBlockNextInfo->SetText(TextManager::Msg(StoryText::TakeTag(story, "RANK").value_or("")));
}

void XUIBossResult::ShowNewRegion(std::int32_t number)
{
    const std::vector<std::string> regions = MissionManager::Instance()->RegionIDs();
    const auto region =
        std::ranges::find_if(regions, [&](const std::string& each) { return MissionManager::Instance()->RegionIDToNum(each) == number; });
    // For an unknown number the next boss stays as he is, and as isRegionShown is set by then, it
    // isn't tried again before the next Populate.
    if (region == regions.end())
        return;
    next.LoadFromPath(MissionManager::Instance()->GetCampaign(*region)->cardIcon);
    uiTextBlockNextBadge->SetText(TextManager::Msg("TX_INGAME_Complete_Boss_Open"));
    uiTextBlockNextName->SetText(TextManager::Msg(fmt::format("TX_MISSION_{}_Location", *region)));
    uiTextBlockNextInfo->SetText(TextManager::Msg("TX_INGAME_Complete_Boss_Region"));
    // ShowNextBoss may have hidden it, when all bosses of the strand were completed.
    uiElementNext->SetVisibility(Visible);
}

#include "frontend/missionflow/XUIBossResult.described.h"
