/*
 * Fills the closing screen of a region and hands out star bar rewards, with or without that
 * screen. Populate looks up the waiting rewards once and keeps them; the reward panel, the
 * button's text and Collect all work from that list. CollectLater and CollectMissed are static,
 * look the rewards up anew and need no widget. Both ways end in CollectAll, which asks for one
 * reward after the other. Pictures own their image loaders, so CleanUp has to go down to each of
 * them.
 */
#include "frontend/missionflow/XUIRegionEnd.h"

#include "cards/FriendlyIDData.h"
#include "frontend/cards/StarBarRewards.h"
#include "frontend/cards/XUIMiniCard.h"
#include "frontend/map/MissionRoad.h"
#include "frontend/missionflow/XUIBossResult.h"
#include "missions/data/BossStrandHelper.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/MissionManager.h"
#include "player/MetaMissions.h"
#include "player/ProfileManager.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/RewardLists.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/TextTokens.h"
#include "ui/widgets/XUIButtonHelper.h"

using enum UIElement::VisibilityType;

namespace
{

constexpr auto usage = StarBarManager::Usage::Missions;

// "Region2" and "Title" give "TX_REGIONEND_Region2_Title". HasStory tests for this same key, so a
// region has an end screen exactly when its title has a text.
std::string GetKey(std::string_view region, std::string_view part)
{
    return fmt::format("TX_REGIONEND_{}_{}", region, part);
}

// An unknown region gives an empty strand, so callers must tell "no bosses" from "all beaten".
BossStrandHelper::Strand GetBosses(const std::string& region)
{
    const auto campaign = MissionManager::Instance()->GetCampaign(region);
    return campaign ? BossStrandHelper::GetBossStrand2(region, campaign->bossMissions, false) : BossStrandHelper::Strand();
}

/// What his stars have earned him, as far as he hasn't got it.
StarBarManager::Rewards FindRewards(const std::string& region)
{
    const int stars = BossStrandHelper::CountCampaignStars(region).collected;
    const StarBarManager::Rewards* all = StarBarManager::GetForRegion(usage, MissionManager::Instance()->RegionIDToNum(region));
    // A copy, as the shared list must keep the rewards that are struck out here. A region without
    // a star bar gives an empty one.
    StarBarManager::Rewards rewards = all ? *all : StarBarManager::Rewards();
    std::erase_if(rewards, [stars](const StarBarManager::RegionRewardInfo& each) {
        return GetStarBarRewardState(usage, each, stars) != StarBarRewardState::Unlocked;
    });
    return rewards;
}

/// Whether he is there and lacks any, perhaps for want of stars.
bool AreRewardsLeft(const MetaCampaignData& region)
{
    // Asks only what has been collected, not how many stars there are, so CollectMissed can use it
    // before it loads the region's missions. An empty list counts as complete.
    const StarBarManager::Rewards* all = StarBarManager::GetForRegion(usage, region.region);
    return all && region.region <= ProfileManager::Instance()->MaxUnlockedRegion() &&
           !std::ranges::all_of(*all, [](const StarBarManager::RegionRewardInfo& each) {
               return StarBarManager::GetHasRewardBeenCollected(usage, each.region, each.index);
           });
}

/// Up to the first that can't be had now.
Task<> CollectAll(StarBarManager::Rewards rewards)
{
    // The list is taken by value, as it must outlive the waits between rewards. What remains after
    // a failure is still uncollected, and a later FindRewards finds it again.
    for (const StarBarManager::RegionRewardInfo& reward : rewards)
        if (!co_await CollectStarBarReward(usage, reward))
            co_return;
}

} // namespace

// ---- A picture

void XUIRegionEndPicture::WhenBound()
{
    story.Bind(uiImageStory, true);
    boss.Bind(uiImageBoss, true);
}

void XUIRegionEndPicture::ShowStory(const std::string& material, const std::string& text)
{
    story.LoadFromPath(material);
    boss.LoadFromPath("");
    uiElementTick->SetVisibility(Hidden);
    uiTextBlockStory->SetText(text);
}

void XUIRegionEndPicture::ShowBoss(const std::string& portrait, const std::string& text)
{
    story.LoadFromPath("");
    boss.LoadFromPath(portrait);
    // Only beaten bosses have the tick. ShowStory takes it away, so that a picture can change from
    // one kind to the other.
    uiElementTick->SetVisibility(Visible);
    uiTextBlockStory->SetText(text);
}

void XUIRegionEndPicture::CleanUp()
{
    story.CleanUp();
    boss.CleanUp();
}

// ---- All of them

bool XUIRegionEnd::HasStory(const std::string& region)
{
    return TextManager::GetHasMessage(GetKey(region, "Title"));
}

void XUIRegionEnd::WhenBound()
{
    ground.Bind(uiImageGround, true);
}

void XUIRegionEnd::Populate(const std::string& region)
{
    if (const auto campaign = MissionManager::Instance()->GetCampaign(region))
        ground.LoadFromPath(campaign->cardIcon);
    uiTextBlockRegion->SetText(TextManager::Msg(fmt::format("TX_MISSION_{}_Location", region)));
    uiTextBlockTitle->SetText(TextManager::Msg(GetKey(region, "Title")));
    ShowPictures(region);
    ShowStars(region);
    // Must come before the next two steps: both the reward panel and the button's text depend on
    // whether this list is empty.
    rewards = FindRewards(region);
    ShowReward();
    buttonContinue->SetManagedText(rewards.empty() ? "TX_MISSIONINTRO_Button_OK" : "TX_DIALOG_StarBarPopup_Collect");
}

void XUIRegionEnd::CleanUp()
{
    ground.CleanUp();
    for (XUIRegionEndPicture* picture : pictures)
        picture->CleanUp();
}

/// The last ones are the bosses. What comes before them is drawn.
void XUIRegionEnd::ShowPictures(const std::string& region)
{
    const BossStrandHelper::Strand bosses = GetBosses(region);
    std::string name = region;
    // The materials use the bare name: "Region2" becomes "2", and the first drawing is
    // "End_2_1_mat" in the folder "Region2".
    ReplaceAll(name, "Region", "");
    for (std::size_t i = 0; i < pictures.size(); ++i) {
        const std::string number = std::to_string(i + 1), text = TextManager::Msg(GetKey(region, number));
        // Counts from the end, so that the last picture gets the last boss. With three pictures
        // and two bosses, i = 0 gives after = 3, a drawing; i = 1 gives bosses[0], and i = 2 gives
        // bosses[1]. With four bosses the pictures begin at bosses[1], and the first boss is left
        // out.
        if (const std::size_t after = pictures.size() - i; after <= bosses.size()) {
            const CarouselItem& boss = bosses[bosses.size() - after];
            pictures[i]->ShowBoss(
                XUIBossResult::GetBeatenPortrait(*MissionManager::Instance()->MissionData(region, boss.setID, boss.missionID)), text);
        } else {
            pictures[i]->ShowStory(fmt::format("Assets/Content/Common/Region{}/Interface/End/Materials/End_{}_{}_mat", name, name, number),
                                   text);
        }
    }
}

void XUIRegionEnd::ShowStars(const std::string& region)
{
    constexpr float missing = 0.22f; // How much shows of a star that he lacks.

    const BossStrandHelper::Stars stars = BossStrandHelper::CountCampaignStars(region);
    // With six images, five stars in all and three collected, images 0 to 2 are opaque, 3 and 4
    // faint, and 5 collapses.
    for (int i = 0; i < std::ssize(uiImageStar); ++i) {
        UIImage& star = *uiImageStar[static_cast<std::size_t>(i)];
        star.SetVisibility(i < stars.total ? Visible : Collapsed);
        star.SetVertexColour({1, 1, 1, i < stars.collected ? 1 : missing});
    }
    uiTextBlockStars->SetText(
        TextManager::Msg("TX_REGIONEND_Stars", {{"<VALUE>", FormatNumber(stars.collected)}, {"<MAX>", FormatNumber(stars.total)}}));
    // The counts themselves are the widths: 3 of 5 stars give columns of 3 and 2. A negative rest
    // becomes 0.
    const auto getColumn = [](int count) { return UIGridColumn{.width = {.value = static_cast<float>(std::max(count, 0))}}; };
    uiGridProgress->SetColumnDefinitions({getColumn(stars.collected), getColumn(stars.total - stars.collected)});
}

void XUIRegionEnd::ShowReward()
{
    constexpr float width = 105; // In layout units, as the next one.
    constexpr int gap = 16;

    uiElementReward->SetVisibility(rewards.empty() ? Hidden : Visible);
    std::vector<std::string> shown = rewards.empty() ? std::vector<std::string>() : rewards.back().rewards;
    std::erase_if(shown, [](const std::string& each) { return !ShouldShowCard(each); });
    // Cards are only ever added, and used again by the next region. Those beyond the shown rewards
    // collapse in the loop below.
    while (cards.size() < shown.size())
        cards.emplace_back(&XUIMiniCard::Create(uiElementRewardCards->GetTransform()));
    for (std::size_t i = 0; i < cards.size(); ++i) {
        cards[i]->GetUIElement().SetVisibility(i < shown.size() ? Visible : Collapsed);
        if (i >= shown.size())
            continue;
        cards[i]->Populate(FriendlyIDData(shown[i]));
        if (shown[i].starts_with("commodity"))
            cards[i]->HideCount(); // The amount stands below its picture.
        cards[i]->SetSizeFromWidth(width);
        cards[i]->GetUIElement().SetMargin({.left = i == 0 ? 0 : gap});
        cards[i]->DisableClick();
    }
}

Task<> XUIRegionEnd::Collect()
{
    // The member is emptied before the first wait, so a second call while this one runs has
    // nothing to ask for again.
    co_await CollectAll(std::exchange(rewards, {}));
}

Task<> XUIRegionEnd::CollectLater(std::string region)
{
    const BossStrandHelper::Strand bosses = GetBosses(region);
    // Without the test for empty, a region with no bosses would pass as finished, since 0 equals
    // 0.
    if (!bosses.empty() && BossStrandHelper::GetCompletedMissionCount(bosses) == std::ssize(bosses))
        co_await CollectAll(FindRewards(region));
}

Task<> XUIRegionEnd::CollectMissed()
{
    // A list of its own, because the loop waits for loading and for rewards between its steps.
    const auto regions = MissionManager::Instance()->GetCampaignData();
    // One region after the other. Missions load only where something is left, because the stars
    // can't be counted without them; if they fail to load, that region is passed over and the next
    // one tried.
    for (const auto& region : regions)
        if (AreRewardsLeft(*region) && co_await LoadMissions(region->regionID))
            co_await CollectLater(region->regionID);
}

#include "frontend/missionflow/XUIRegionEnd.described.h"
