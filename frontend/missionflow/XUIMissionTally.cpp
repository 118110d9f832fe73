/*
 * Works out what a mission has brought and counts it up on screen. GetMissionRewards makes the
 * list that both the rows and the sum come from, with cash as it is before doubling;
 * GetMissionCash and UpdateGraphTotal each double it on their own. Populate sets out the rows and
 * puts the count at 0, and has to come before Play. Play starts the timeline, whose events add one
 * reward each through OnTimelineEvent, and graphRewardIndex holds the place between them.
 */
#include "frontend/missionflow/XUIMissionTally.h"

#include "cards/VIPManager.h"
#include "core/EventManager.h"
#include "engine/sound/Sound.h"
#include "flow/LessonServices.h"
#include "frontend/cards/FurtherRewards.h"
#include "frontend/cards/XUIBuffedIcon.h"
#include "missions/data/MetaMissionData.h"
#include "missions/play/MissionInstance.h"
#include "player/CardAmount.h"
#include "player/ProfileManager.h"
#include "timeline/TimelineController.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"

using enum UIElement::VisibilityType;

namespace
{

/// How a row looks.
struct RowStyle {
    Color prompt;
    float fontScale;
    std::int32_t topMargin; ///< in layout units
};
constexpr RowStyle defaultStyle{{0.353f, 0.753f, 0.875f, 1}, 0.7f, 0};
constexpr RowStyle vipStyle{{0, 0, 0, 1}, 0.8f, 20};

constexpr std::string_view cash = ProfileManager::commodityCashS;

bool IsCashDoubled()
{
    return ProfileManager::Instance()->IsMiscCardActive("miscCrown_CashBst");
}

/// What the mission has brought beside cash, for being won for the first time.
std::string DescribeOthers(const MissionInstance& mission)
{
    // Won now, with objective 0 not yet done in the cached state; a repeated win shows nothing
    // beside cash.
    const bool isNew = mission.missionSuccess && !mission.CachedObjectiveState(0);
    return isNew ? DescribeRewardsBeside(cash, GetFirstRewards(mission)) : "";
}

} // namespace

std::vector<std::string> GetFirstRewards(const MissionInstance& mission)
{
    std::vector<std::string> rewards = mission.GetMissionData()->GetObjectiveRewards(0);
    // Changes only this copy: with the card active, 50 commodityXP become 100. Entries that can't
    // be read or are of another kind stay as they are.
    if (ProfileManager::Instance()->IsMiscCardActive("miscXPBst"))
        for (std::string& reward : rewards)
            if (const auto amount = CardAmount::Read(reward); amount && amount->friendlyID == "commodityXP")
                reward = CardAmount{"commodityXP", amount->count * 2}.ToText();
    return rewards;
}

std::vector<MissionReward> GetMissionRewards(const MissionInstance& mission)
{
    // An empty list gives no rows and a sum of 0.
    if (mission.quit || mission.isDeclined)
        return {};
    std::vector<MissionReward> rewards;
    // Rewards with nothing in them are dropped, so the place in the list doesn't tell which one it
    // is.
    const auto add = [&](const MissionReward& reward) {
        if (reward.cash > 0 || !reward.others.empty())
            rewards.push_back(reward);
    };
    constexpr const char* objective = "TX_INGAME_Complete_PrimaryObjective";
    if (mission.rewards.rewardTotal.HasTotal() || !LessonServices::lessonValue("accumulateRewards").empty())
        add({objective, mission.rewards.rewardTotal.FetchTotalValue(cash), mission.extraCashBonus, false, DescribeOthers(mission)});
    else
        add({objective, mission.rewards.failCashBase + mission.rewards.failCashBonus, mission.rewards.failCashBonus});
    // The cash includes the bonus, which is passed once more for the icon and its tooltip: a base
    // of 80 and a bonus of 20 give 100 and 20.
    add({"TX_INGAME_Complete_HeadShot", mission.headShotBase + mission.headShotBonus, mission.headShotBonus});
    add({"TX_INGAME_Complete_MultiKill", mission.multiKillBase + mission.multiKillBonus, mission.multiKillBonus});
    // Has to stay last, as Populate looks for it at the end of the list.
    add({VIPManager::GetVersionedUITextKey("TX_INGAME_Complete_VIPBonus"), mission.vipCashBonus, 0, true});
    return rewards;
}

std::int64_t GetMissionCash(const std::vector<MissionReward>& rewards)
{
    std::int64_t sum = 0;
    for (const MissionReward& reward : rewards)
        sum += reward.cash;
    // Doubling the sum equals doubling each reward, as the count does: (600 + 100) * 2 is 1200 +
    // 200.
    return sum * (IsCashDoubled() ? 2 : 1);
}

// ---- A row

void XUIMissionReward::Show(const MissionReward& reward)
{
    const RowStyle& style = reward.isVIP ? vipStyle : defaultStyle;
    auto& row = GetSceneObject().RequireComponent<UIElement>();
    row.SetMargin({.top = style.topMargin});
    row.SetVisibility(Visible);
    uiNormalBG->SetVisibility(reward.isVIP ? Hidden : Visible);
    uiVipBG->SetVisibility(reward.isVIP ? Visible : Hidden);
    const auto write = [&](UITextBlock& block, const std::string& text) {
        block.SetText((reward.isVIP ? "<b>" : "") + text);
        block.SetFontScale(style.fontScale);
    };
    write(*uiTextBlockPrompt, TextManager::Msg(reward.prompt));
    uiTextBlockPrompt->SetFontColour(style.prompt);
    write(*uiTextBlockCommodity, FormatNumber(reward.cash));
    uiTextBlockOthers->SetText(reward.others);
    buffedIcon->SetVisibility(reward.bonus > 0 ? Visible : Collapsed);
    buffedIcon->EnableToolTip(TextManager::Msg("TX_MISSION_BuffedReward", {{"<VALUE>", FormatNumber(reward.bonus)}}),
                              DialogLayout::LeftItem);
}

void XUIMissionReward::Hide()
{
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(Collapsed);
}

// ---- All of them

void XUIMissionTally::WhenBound()
{
    timelineTally->eventCallback.Add(Bind<&XUIMissionTally::OnTimelineEvent>(this));
}

void XUIMissionTally::Populate(const MissionInstance& mission)
{
    const std::vector<MissionReward> rewards = GetMissionRewards(mission);
    graphRewardsList.clear();
    // No rows are made here: spare ones are hidden, and rewards beyond them get no row but are
    // still counted, as the list below takes them all.
    for (std::size_t i = 0; i < rewardBonuses.size(); ++i)
        if (i < rewards.size())
            rewardBonuses[i]->Show(rewards[i]);
        else
            rewardBonuses[i]->Hide();
    for (const MissionReward& reward : rewards)
        graphRewardsList.push_back(reward.cash);
    graphRewardIndex = 0;
    graphCashTotal = 0;
    uiTextBlockTotalCash->SetText("0");
    // A layout may do without it. Where it exists, it stays hidden until the first step of the
    // count.
    if (rosetteCash) {
        rosetteCash->SetVisibility(Collapsed);
        rosetteCash->EnableToolTip(TextManager::Msg("TX_Chlng_CashBoostInfo"), DialogLayout::LeftItem);
    }
    // back() needs the test for an empty list before it, as after a mission that was quit.
    uiElementTotalDivider->SetVisibility(!rewards.empty() && rewards.back().isVIP ? Hidden : Visible);
}

Task<> XUIMissionTally::Play()
{
    timelineTally->PlayRange("Play");
    while (!timelineTally->IsEndPaused())
        co_await NextFrame{};
    // With 4 rewards and 3 events, the last is added here, so the total reaches its full sum.
    while (graphRewardIndex < graphRewardsList.size()) // For which the timeline had no event.
        UpdateGraphTotal();
}

TimelineEventCallbackData::ReturnType XUIMissionTally::OnTimelineEvent(const TimelineEventCallbackData& event)
{
    const auto* data = event.thread->GetSceneObject().GetComponent<TimelineEventData>();
    // The index is tested here because UpdateGraphTotal doesn't do it; surplus events add nothing.
    if (data && data->eventID == "MissionCompleteTotalUpdate" && graphRewardIndex < graphRewardsList.size())
        UpdateGraphTotal();
    return TimelineEventCallbackData::ReturnType::Continue;
}

void XUIMissionTally::UpdateGraphTotal()
{
    const bool isDoubled = IsCashDoubled();
    if (rosetteCash)
        rosetteCash->SetVisibility(isDoubled ? Visible : Collapsed);
    // The rows keep the plain cash; only the total is doubled.
    graphCashTotal += graphRewardsList[graphRewardIndex++] * (isDoubled ? 2 : 1);
    uiTextBlockTotalCash->SetText(FormatNumber(graphCashTotal));
    Sound::Play("Hud/Tally");
    EventManager::BroadcastEvent("MissionCompleteTotalUpdateEffect", this);
}

#include "frontend/missionflow/XUIMissionTally.described.h"
