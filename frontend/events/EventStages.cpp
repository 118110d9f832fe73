/*
 * Turns what is known of an event with missions into what a screen shows, what a purchase offers
 * and what a mission is given. EventSituation::Look takes one snapshot, and the other functions
 * work from it and from the tuning lists in MetaConsts. Two kinds of stage share this path:
 * difficulties, opened by medals earned in the stage before, and raid slots, open or closed by the
 * state of their boss. DescribeStage checks the range, then hands over to the describers of the
 * one kind or the other.
 */
#include "frontend/events/EventStages.h"

#include "frontend/cartels/CartelDataManager.h"
#include "frontend/events/EventMissionManager.h"
#include "frontend/events/EventPhase.h"
#include "frontend/raids/RaidSlots.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/MissionManager.h"
#include "missions/data/MissionWeaponSpec.h"
#include "missions/play/MissionEvent.h"
#include "missions/schedule/MatchScheduleManager.h"
#include "player/MissionRequests.h"
#include "player/ProfileManager.h"
#include "server/ServerClock.h"
#include "tuning/MetaConsts.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/TextTokens.h"
#include "ui/text/TimeFormats.h"
#include "ui/text/UIPalette.h"

using State = EventItem::ActiveState;

namespace
{

// Lets a tuning list be shorter than the number of stages: with three entries, index 5 gives the
// third and index -1 the first. An empty list gives none.
template<class T>
T GetAtOrLast(const std::vector<T>& list, int index, const T& none = {})
{
    return list.empty() ? none : list[static_cast<std::size_t>(std::clamp<int>(index, 0, static_cast<int>(list.size()) - 1))];
}

/// Nothing if they were won in another event, or before the present match began.
std::vector<std::int64_t> FindEarned(const EventItem& event, const EventMissionMatchDefinition& match)
{
    // The card names its event in the first time stamp and its match in the second. Both must be
    // equal to the second, which is why GetMatchStart rounds down. Otherwise the medals count as
    // none, and the difficulties after the first are closed again.
    const SharedCard card = ProfileManager::Instance()->FindCard("miscZombSkill");
    const bool isOfMatch =
        card && card->timeStamps.size() > 1 && card->timeStamps[0] == event.date && card->timeStamps[1] == GetMatchStart(event, match);
    return isOfMatch ? card->genericIntA : std::vector<std::int64_t>();
}

// The stage must not be negative. A stage beyond the list gives an empty path, for which
// DescribeBoss has a substitute.
std::string GetPicture(const EventItem& event, int stage)
{
    return stage < std::ssize(event.difficultyImages) ? event.difficultyImages[static_cast<std::size_t>(stage)] : "";
}

// ---- Difficulties

void DescribeLockedDifficulty(const EventSituation& situation, StageView& view)
{
    // Never below 0 here, since IsOpen holds for difficulty 0 and this is reached for closed ones
    // alone.
    const int before = view.stage - 1;
    // If the stage before is open, this one can be opened by playing. If not, it shows neither
    // progress nor an enabled button.
    const bool isNext = situation.IsOpen(before);
    view.panelTap = StageTap::Explain;
    view.buttonTap = StageTap::Enter;
    view.actionPrompt = TextManager::Msg("TX_EVENTMISSION_MissionType_UnlockNow");
    view.actionCost = GetStageCost(situation, view.stage);
    // Buying needs all three: the stage is next in line, the event is live, and enough time is
    // left to make use of it.
    view.isActionEnabled = isNext && situation.IsLive() && !IsTooLateToBuy(*situation.event);
    // The text is chosen by the stage before: for closed stage 3 the key ends in
    // PlayToUnlockDifficulty_2 if stage 2 is open, else in UnlockDifficulty_2.
    view.prompt = TextManager::Msg(fmt::format("TX_EVENTMISSION_{}Difficulty_{}", isNext ? "PlayToUnlock" : "Unlock", std::max(before, 0)));
    if (!isNext)
        return;
    // The bar counts medals of the stage before, the same number that IsOpen compares with this
    // threshold.
    view.progress = situation.GetEarned(before);
    view.progressMax = GetStageThreshold(MetaConstsManager::metaConsts->zombKillCountLevelUnlock, view.stage);
    view.progressText = fmt::format("<?{}> {}/{}", situation.event->GetTrackedCommodityAtlasSprite(false), FormatNumber(view.progress),
                                    FormatNumber(view.progressMax));
}

void DescribeDifficulty(const EventSituation& situation, StageView& view)
{
    const std::int64_t award = GetAtOrLast(MetaConstsManager::metaConsts->zombKillCountLevelAward, view.stage);
    view.title = GetDifficultyText(view.stage);
    view.smallSprite = situation.event->GetTrackedCommodityAtlasSprite(false);
    view.smallText = FormatNumber(award);
    view.value =
        TextManager::Msg("TX_EVENTMISSION_Panel_Value", {{"<ICON>", fmt::format("<?{}>", view.smallSprite)}, {"<VALUE>", view.smallText}});
    view.picture = GetPicture(*situation.event, view.stage);
    if (view.isLocked) {
        DescribeLockedDifficulty(situation, view);
        return;
    }
    // The last stage counts as next when it is open, because nothing follows it. Otherwise the
    // stage after it has to be closed.
    view.isNext = view.stage + 1 >= situation.GetStageCount() || !situation.IsOpen(view.stage + 1);
    view.panelTap = view.buttonTap = StageTap::Enter;
    view.actionText = TextManager::Msg("TX_MISSIONINTRO_Button_Next");
    view.isActionEnabled = situation.IsLive();
}

// ---- Bosses

std::string GetBossState(const RaidBoss& boss, const EventSituation& situation)
{
    using enum RaidBossState;
    // After the end the health that is left decides between escaped and defeated, whatever the
    // state says. A locked boss falls through to the empty text below.
    if (situation.state == State::Finished && boss.state != Locked)
        return TextManager::Msg(boss.hpCurrent > 0 ? "TX_EVENTMISSION_RAIDBOSS_Info_EscapedLite"
                                                   : "TX_EVENTMISSION_RAIDBOSS_Info_DefeatedLite");
    if (!situation.IsLive())
        return "";
    switch (boss.state) {
    case Active:
        // An active boss must have its time of escape. The rest is held at zero, so a boss whose
        // time has just run out shows no negative countdown.
        return TextManager::Msg(
            "TX_EVENTMISSION_RAIDBOSS_Info_EscapesInV2",
            {{"<VALUE>", FormatTimeDigitalCountdown(std::max(boss.timeEscapes->Time() - situation.now, DateTime::duration()))}});
    case Escaped_XPToCollect:
        return TextManager::Msg("TX_EVENTMISSION_RAIDBOSS_Info_EscapedLite");
    case Defeated_TokensToCollect:
        return TextManager::Msg("TX_EVENTMISSION_RAIDBOSS_Info_GetRewards");
    case Defeated_XPToCollect:
        return TextManager::Msg("TX_EVENTMISSION_RAIDBOSS_Info_DefeatedLite");
    case WaitingForResults:
        return TextManager::Msg("TX_EVENTMISSION_RAIDBOSS_Info_WaitingForResultsLite");
    default:
        return "";
    }
}

// Fills in the button and what touches do. DescribeBoss calls it before it writes the boss's
// state, which may replace a prompt set here.
void DescribeBossAction(const EventSituation& situation, const RaidBoss& boss, StageView& view)
{
    using enum RaidBossState;
    view.actionText = TextManager::Msg("TX_MISSIONINTRO_Button_Next");
    // Before or after the event the taps stay None and the button stays disabled.
    if (!situation.IsLive())
        return;
    // Explain and an enabled button are the starting point; the cases below change just what
    // differs.
    view.panelTap = view.buttonTap = StageTap::Explain;
    view.isActionEnabled = true;
    switch (boss.state) {
    case Locked:
        view.prompt = TextManager::Msg("TX_EVENTMISSION_RAIDBOSS_Info_BossDiscover");
        view.actionPrompt = TextManager::Msg("TX_EVENTMISSION_RAIDBOSS_Info_Unlock_Prompt");
        view.actionCost = GetStageCost(situation, view.stage);
        // Without a price the boss can't be bought, so the button explains how to discover it.
        // With one, the button buys and the panel still explains.
        if (view.actionCost.empty())
            view.actionText = TextManager::Msg("TX_DIALOG_RaidBossDiscover_Title");
        else
            view.buttonTap = StageTap::Enter;
        break;
    case Active:
        view.isNext = true;
        view.panelTap = view.buttonTap = StageTap::Enter;
        // The slot can be indexed unchecked, because the boss was found through GetBoss with the
        // same stage.
        if (situation.event->cat == LeaderboardCategory::Cartel)
            view.cartelInfo =
                TextManager::Msg("TX_EVENTMISSION_RAIDBOSS_Info_CartelInfo",
                                 {{"<VALUE>", FormatNumber(std::ssize(boss.attacks))},
                                  {"<MAX>", FormatNumber((*situation.slots)[static_cast<std::size_t>(view.stage)].memberCount)}});
        break;
    case Defeated_TokensToCollect:
        view.actionPrompt = TextManager::Msg("TX_EVENTMISSION_RAIDBOSS_Info_RewardsPrompt", {{"<VALUE>", FormatNumber(boss.rewardTokens)}});
        view.actionText = TextManager::Msg("TX_GENERIC_COLLECT");
        break;
    case Escaped_XPToCollect:
    case Defeated_XPToCollect:
        view.actionPrompt = TextManager::Msg("TX_EVENTMISSION_RAIDBOSS_Info_NextBoss");
        view.actionText = TextManager::Msg("TX_GENERIC_CONTINUE");
        break;
    // These are over and collected, so the button loses its text as well and disappears.
    case Historic_Defeated:
    case Historic_Escaped:
        view.panelTap = view.buttonTap = StageTap::None;
        view.actionText.clear();
        view.isActionEnabled = false;
        break;
    // The panel still explains, but the button can't be used until the results are there.
    case WaitingForResults:
        view.isActionEnabled = false;
        break;
    }
}

// The order matters: the action is described first, then the state text overwrites one of the
// prompts. A boss without a definition is still shown, with its level as the title.
void DescribeBoss(const EventSituation& situation, const RaidBoss& boss, StageView& view)
{
    using enum RaidBossState;
    const EventItem& event = *situation.event;
    const RaidBossDefinition* definition = FindRaidBoss(boss.code);
    // Levels count from 0 but are shown from 1: level 4 reads as 5.
    const std::string level = fmt::format("{} {}", TextManager::Msg("TX_EVENTMISSION_RAIDBOSS_Info_Level"), FormatNumber(boss.level + 1));
    view.title = definition ? TextManager::Msg(definition->displayName) : level;
    view.value = fmt::format("<?{}> {}", event.GetTrackedCommodityAtlasSprite(false), FormatNumber(boss.rewardTokens));
    view.picture = GetPicture(event, view.stage);
    // A picture set for the event goes before the boss's own card icon.
    if (view.picture.empty() && definition)
        view.picture = definition->cardIcon;
    view.weaponInfo = level;
    if (const std::string type = situation.GetWeaponType(view.stage); !type.empty())
        view.weaponInfo += " · " + TextManager::Msg("TX_WeaponType_" + type);
    DescribeBossAction(situation, boss, view);
    view.smallText = view.isLocked ? TextManager::Msg("TX_EVENTMISSION_RAIDBOSS_Info_NotFound") : level;
    // Empty for a locked boss, and for others as long as the event isn't live or finished.
    // Returning then keeps the prompt from DescribeBossAction and leaves out the health bar.
    const std::string state = UIPalette::Expand(GetBossState(boss, situation));
    if (state.empty())
        return;
    // An active boss has its countdown above the button; for other states the text goes to the
    // prompt of the panel.
    view.smallText = state;
    (boss.state == Active ? view.actionPrompt : view.prompt) = state;
    // A defeated boss with something to collect gets no health bar.
    if (boss.state == Defeated_TokensToCollect || boss.state == Defeated_XPToCollect)
        return;
    // Health outside the range is cut, so the bar and its number never show less than 0 or more
    // than the total.
    view.progress = std::clamp<std::int64_t>(boss.hpCurrent, 0, boss.hpTotal);
    view.progressMax = boss.hpTotal;
    view.isHealth = true;
    view.progressText = FormatNumber(view.progress);
}

} // namespace

// ---- How it is

EventSituation EventSituation::Look(LiveEvent event)
{
    // The time is read once, so that slots and countdowns of this snapshot refer to the same
    // moment.
    EventSituation situation{.event = std::move(event), .now = ServerClock::GetServerTime()};
    // Without an event the state stays Unknown, the count of stages is 0 and nothing is live.
    if (!situation.event)
        return situation;
    const EventItem& shown = *situation.event;
    situation.state = GetPhase(shown).state;
    situation.match = std::dynamic_pointer_cast<const EventMissionMatchDefinition>(shown.GetMatchDefinition());
    // A raid fills the slots and leaves the medals empty; other events do the reverse. IsOpen and
    // GetStageCount rely on this split.
    if (situation.IsRaid())
        situation.slots = std::make_shared<const std::vector<RaidSlot>>(
            GetRaidSlots(shown, raidBossData, CartelDataManager::Instance()->GetCachedPlayerCartel().get(),
                         ProfileManager::Instance()->GetAnalID(), situation.now));
    else if (situation.match)
        situation.earned = FindEarned(shown, *situation.match);
    return situation;
}

int EventSituation::GetStageCount() const
{
    if (IsRaid())
        return slots ? static_cast<int>(slots->size()) : 0;
    // The shortest list decides: 5 missions, 4 awards and 6 unlocks make 4 stages. Below that
    // count GetStageThreshold can't run past its list.
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    return match ? static_cast<int>(std::min(
                       {match->missionStages.size(), consts.zombKillCountLevelAward.size(), consts.zombKillCountLevelUnlock.size()}))
                 : 0;
}

// Stages outside the list have earned 0, so callers may ask for one before the first or when no
// card was found.
std::int64_t EventSituation::GetEarned(int stage) const
{
    return stage >= 0 && stage < std::ssize(earned) ? earned[static_cast<std::size_t>(stage)] : 0;
}

// Null for a raid that has no slots, for a slot out of range, or if GetCurrent finds no boss.
const RaidBoss* EventSituation::GetBoss(int slot, int historicDelta) const
{
    return slots && slot >= 0 && slot < std::ssize(*slots) ? (*slots)[static_cast<std::size_t>(slot)].GetCurrent(historicDelta) : nullptr;
}

bool EventSituation::IsOpen(int stage) const
{
    // A slot without a boss counts as closed.
    if (IsRaid()) {
        const RaidBoss* boss = GetBoss(stage);
        return boss && boss->state != RaidBossState::Locked;
    }
    // The first difficulty is open to all. With unlocks 0, 100, 300 and earned 120, 150, 0, stage
    // 1 is open, as 120 reaches 100, and stage 2 is closed, as 150 is less than 300 - 100 - 0 =
    // 200. Without medals of the present match, all but the first are closed.
    const std::vector<std::int32_t>& unlocks = MetaConstsManager::metaConsts->zombKillCountLevelUnlock;
    return stage < 1 || (stage < std::ssize(earned) && stage < std::ssize(unlocks) &&
                         earned[static_cast<std::size_t>(stage) - 1] >= GetStageThreshold(unlocks, stage));
}

EventMissionPlace EventSituation::GetMission(int stage) const
{
    if (!match)
        return {};
    const RaidBoss* boss = IsRaid() ? GetBoss(stage) : nullptr;
    const RaidBossDefinition* definition = boss ? FindRaidBoss(boss->code) : nullptr;
    // A boss with missions of its own goes through them by level and starts over: with 3 missions,
    // level 7 plays the one at index 1.
    if (definition && !definition->missions.empty()) {
        const auto count = static_cast<std::size_t>(definition->missions.size());
        const std::string& mission = definition->missions[static_cast<std::size_t>(std::max(boss->level, 0)) % count];
        // Written as set and mission with a colon between; the split is at the first one. An entry
        // without a colon gives an empty place, and GetMissionData then returns null.
        const std::size_t colon = mission.find(':');
        return colon == mission.npos ? EventMissionPlace()
                                     : EventMissionPlace{match->missionRegion, mission.substr(0, colon), mission.substr(colon + 1)};
    }
    // Difficulties, and bosses without missions of their own, take the match's mission. A stage
    // past the end repeats the last.
    return {match->missionRegion, match->missionUID, GetAtOrLast(match->missionStages, stage)};
}

std::shared_ptr<const MetaMissionData> EventSituation::GetMissionData(int stage) const
{
    const EventMissionPlace place = GetMission(stage);
    return place.mission.empty() ? nullptr : MissionManager::Instance()->MissionData(place.region, place.set, place.mission);
}

std::string EventSituation::GetWeaponType(int stage) const
{
    // Empty also if the mission's data can't be had, so an empty answer doesn't prove that the
    // mission has no demand.
    const auto mission = GetMissionData(stage);
    return mission && mission->resolvedMinSpec ? mission->resolvedMinSpec->type : "";
}

std::int64_t GetStageThreshold(const std::vector<std::int32_t>& unlocks, int stage)
{
    // Throws if the stage is outside the list, so callers check the range first. For unlocks 0,
    // 100, 300 the threshold of stage 2 is 300 - 0 - 100 = 200.
    std::int64_t threshold = unlocks.at(static_cast<std::size_t>(stage));
    for (int before = 0; before < stage; ++before)
        threshold -= unlocks[static_cast<std::size_t>(before)];
    return threshold;
}

ServerTime GetMatchStart(const EventItem& event, const EventMissionMatchDefinition& match)
{
    // With a match of its own the event's date is the start, and the schedule isn't asked.
    if (!event.matchOverride.empty())
        return event.date;
    // Fractions of a second are dropped, since FindEarned compares this for equality with a time
    // stamp of the card.
    return ServerTime(std::chrono::floor<std::chrono::seconds>(MatchScheduleManager::ScheduledMatchTimes(match).start.Time()));
}

// ---- What a stage shows

StageView DescribeStage(const EventSituation& situation, int stage)
{
    StageView view{.stage = stage};
    // Returns with isShown still false, which tells the screen to leave the stage out. The same
    // happens below for a slot without a boss.
    if (!situation.event || stage < 0 || stage >= situation.GetStageCount())
        return view;
    // Has to be set before the describers run, as both read it.
    view.isLocked = !situation.IsOpen(stage);
    if (!situation.IsRaid())
        DescribeDifficulty(situation, view);
    else if (const RaidBoss* boss = situation.GetBoss(stage))
        DescribeBoss(situation, *boss, view);
    else
        return view;
    view.isShown = true;
    // Comes last because the describers fill these in for a finished event as well. Title, picture
    // and progress remain.
    if (situation.state == State::Finished) { // Nothing can be done there any more.
        view.actionPrompt.clear();
        view.actionText.clear();
        view.actionCost.clear();
        view.isActionEnabled = view.isNext = false;
    }
    return view;
}

// A price in the form commodity and amount. All raid slots share the first entry of their list,
// and the event must allow buying. With difficulty costs 10 and 20, stage 5 costs
// commodityHard:20.
std::string GetStageCost(const EventSituation& situation, int stage)
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    if (situation.IsRaid())
        return situation.event->payUnlockRB && !consts.raidBossUnlockCost.empty() ? consts.raidBossUnlockCost.front() : "";
    return consts.zombLevelUnlockCost.empty() ? "" : fmt::format("commodityHard:{}", GetAtOrLast(consts.zombLevelUnlockCost, stage));
}

bool IsTooLateToBuy(const EventItem& event)
{
    // With a limit of 3600 seconds, an event that ends in 59 minutes is too late and one that ends
    // in 61 is not.
    return event.GetEnd().SpanToServer() < std::chrono::seconds(MetaConstsManager::metaConsts->zombLevelUnlockDisableTimeout);
}

std::optional<StageOffer> FindStageOffer(const EventSituation& situation, int stage)
{
    constexpr int farthest = 2; // From the first closed one.

    // Raids have no such offer. A negative stage is refused as well, since IsOpen holds below 1.
    if (!situation.event || situation.IsRaid() || stage >= situation.GetStageCount() || situation.IsOpen(stage))
        return std::nullopt;
    // Starts at 1 because 0 is always open, and stops at the touched stage at the latest, because
    // that one is closed.
    int next = 1;
    while (situation.IsOpen(next))
        ++next;
    // With stage 1 the first closed, touching stage 3 still gives an offer and touching stage 4
    // none.
    if (stage - next > farthest || GetStageCost(situation, next).empty())
        return std::nullopt;

    // The award is that of the touched stage, though the price and the purchase below are for the
    // first closed one.
    const std::int64_t award = GetAtOrLast(MetaConstsManager::metaConsts->zombKillCountLevelAward, stage);
    std::string body = TextManager::Msg("TX_EVENTMISSION_Purchase_Prompt1", {{"<VALUE>", FormatNumber(award)}}) + "\n\n";
    if (stage == next) {
        // What is still to be earned in the stage before: a threshold of 200 with 150 earned
        // leaves 50.
        const std::int64_t missing =
            GetStageThreshold(MetaConstsManager::metaConsts->zombKillCountLevelUnlock, stage) - situation.GetEarned(stage - 1);
        body += TextManager::Msg("TX_EVENTMISSION_Purchase_Prompt2A", {{"<VALUE>", FormatNumber(missing)}});
    } else {
        body += TextManager::Msg(stage - next == 1 ? "TX_EVENTMISSION_Purchase_Prompt2B" : "TX_EVENTMISSION_Purchase_Prompt2C");
    }
    std::string hint = TextManager::Msg(stage == next ? "TX_EVENTMISSION_Purchase_Hint2A" : "TX_EVENTMISSION_Purchase_Hint2BC");
    // Expand runs after the replacements, so it also sees what they have put in.
    const auto fill = [&](std::string& text) {
        ReplaceAll(text, "<DIFFICULTY>", GetDifficultyText(stage));
        ReplaceAll(text, "<DIFFICULTY_M1>", GetDifficultyText(stage - 1));
        // For stage 1 there is no stage two before it, so the first is named.
        ReplaceAll(text, "<DIFFICULTY_M2>", GetDifficultyText(std::max(stage - 2, 0)));
        ReplaceAll(text, "<DIFFICULTY_U>", GetDifficultyText(next));
        text = UIPalette::Expand(text);
    };
    ReplaceAll(body, "<ICON>", fmt::format("<?{}>", situation.event->GetTrackedCommodityAtlasSprite(false)));
    fill(body);
    fill(hint);
    StageOffer offer{.stage = next, .title = GetDifficultyText(stage), .prompt = std::move(body)};
    // When it's too late the prompt still explains the stage, but purchase prompt and cost stay
    // empty.
    if (!IsTooLateToBuy(*situation.event)) {
        offer.purchasePrompt = std::move(hint);
        offer.cost = GetStageCost(situation, next);
    }
    return offer;
}

// ---- What the mission is told

std::shared_ptr<MissionEvent> MakeMissionEvent(const EventSituation& situation, int stage, int energy)
{
    // The event must not be null here; unlike DescribeStage, this doesn't check.
    const EventItem& shown = *situation.event;
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    auto event = std::make_shared<MissionEvent>(MissionEvent{.code = shown.code,
                                                             .date = shown.date,
                                                             .category = shown.GetCategoryName(),
                                                             .energy = energy,
                                                             .smallestEnergy = EventMissionManager::costStaminaMin,
                                                             .difficulty = stage,
                                                             .isOverkillActive = GetIsOverkillActive(shown),
                                                             .noSlowMo = shown.noSlowMo});
    // A raid mission gets the boss and returns before the medal values, which belong to
    // difficulties.
    if (const RaidBoss* boss = situation.IsRaid() ? situation.GetBoss(stage) : nullptr) {
        event->raidBossPack = boss->BuildRBPack();
        event->raidBossHealth = boss->hpCurrent;
        event->raidBossMaxHealth = boss->hpTotal;
        // The mission learns the level of the boss in every filled slot, by weapon type. If two
        // slots share a type, the later one counts.
        for (int slot = 0; slot < situation.GetStageCount(); ++slot)
            if (const RaidBoss* other = situation.GetBoss(slot))
                event->raidLevels[situation.GetWeaponType(slot)] = other->level;
        return event;
    }
    event->killMedalsMax = GetKillMedalsMax(shown, stage, energy).GetTotal();
    // An empty list gives a factor of 1, so medals are left as they are.
    event->killMedalMultiplier = GetAtOrLast(consts.zombKillCountLevelAwardMultiplier, stage, 1.f);
    // Overkill multiplies on top: 1.5 with an overkill factor of 2 gives 3. A factor of 0 or less
    // is ignored, since it would wipe out the medals.
    if (event->isOverkillActive && consts.zombOverKillKillMultiplier > 0)
        event->killMedalMultiplier *= static_cast<float>(consts.zombOverKillKillMultiplier);
    return event;
}
