/*
 * Loads the arena's timetable, matches, made-up opponents and scoring profiles, and builds a match
 * from them and from the player's present state. Timetable and matches arrive separately and wait
 * in newItems and newDefinitions until Register can hand both to MatchScheduleManager, sorted by
 * context. GetArenaContext decides which context the player belongs to, and ScheduledMatch asks
 * for the match of that one. MakeMatch turns a definition into a match with pot, bonuses and
 * factors but no opponents, which AddOpponents fills in afterwards.
 */
#include "frontend/arena/ArenaManager.h"

#include <ranges>

#include "analytics/UserProperties.h"
#include "cards/ArenaRewardPot.h"
#include "cards/CardDefinitionManager.h"
#include "cards/MissionWords.h"
#include "cards/buffs/BuffManager.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/loadouts/EquippedWeapons.h"
#include "cards/loadouts/PointBoosters.h"
#include "core/Rand.h"
#include "data/BootFiles.h"
#include "data/DataFileProvider.h"
#include "data/ZubJson.h"
#include "flow/LessonServices.h"
#include "frontend/events/LeaderboardManager.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/MissionManager.h"
#include "missions/data/MissionWeaponSpec.h"
#include "missions/play/MissionInstance.h"
#include "missions/play/Rounding.h"
#include "missions/play/arena/ArenaRewardTable.h"
#include "missions/play/arena/MissionScoringProfile.h"
#include "missions/schedule/MatchScheduleManager.h"
#include "player/MetaMissions.h"
#include "player/ProfileManager.h"
#include "tuning/LiveTweaksManager.h"
#include "tuning/MetaConsts.h"
#include "ui/shell/SocialServices.h"

namespace
{

using Definition = ArenaManager::Definition;

const BootFiles files(ProfileManager::idBoot4, &ArenaManager::LoadData);

const UserPropertySource potSize([](UserProperties& user) {
    if (!ProfileManager::ValidInstance())
        return;
    const ArenaRewardPot pot = ArenaRewardPot::Get();
    user.arenaCashPot = pot.current;
    user.arenaCashPotMax = pot.total;
});

/// He has learnt to play before there were lessons for that.
bool HasWonFirstMissions()
{
    constexpr std::string_view firstMissions = "31EF0B1D", last = "3";
    const MetaUserStageData* results = MissionManager::MissionUserStageData(firstMissions, last);
    return results && results->wins > 0;
}

Definition AsArenaMatch(const MatchScheduleManager::Match& match)
{
    return std::dynamic_pointer_cast<const ArenaMatchDefinition>(match);
}

std::vector<std::string> GetContexts(const ArenaMatchScheduleItem& item)
{
    std::vector<std::string> contexts;
    // Names aren't trimmed, and Register compares them exactly, so a list must read
    // "Arena,ArenaShowcase" with no space after the comma.
    for (const auto part : std::views::split(item.contexts, ','))
        contexts.emplace_back(part.begin(), part.end());
    return contexts;
}

/// That a made-up opponent holds. Empty if there is none of that type.
std::string FindWeapon(std::string_view type)
{
    const auto& weapons = CardDefinitionManager::CardDefinitions<WeaponCardDefinition>();
    const auto found =
        std::ranges::find_if(weapons, [&](const WeaponCardDefinition& each) { return each.weaponType == type && !each.hideInMenu; });
    return found == weapons.end() ? "" : found->friendlyID;
}

/// With a generator of its own: whoever knows him mustn't know what chance does afterwards.
MetaArenaScores MakeUp(const ArenaMatchFakeOpponent& opponent, const ArenaMatchDefinition& match, const std::string& weapon)
{
    constexpr std::uint32_t stageStep = 123456; // Somebody else has that seed at another stage.

    const auto stage = static_cast<std::uint32_t>(FromText<std::int32_t>(match.missionStage).value_or(0));
    // Added unsigned, where an overflow wraps round instead of being undefined. Seed 7 at stage 2
    // gives 7 + 2 * 123456 = 246919; a stage that is no number counts as 0.
    const auto seed = static_cast<std::int32_t>(static_cast<std::uint32_t>(opponent.seed) + stage * stageStep);
    Rand::RandClass random(static_cast<std::uint64_t>(std::int64_t(seed)));
    const auto draw = [&](std::int32_t from, std::int32_t to) { return to > from ? random.RandomInt(from, to) : from; };
    // At least 1, as the score is divided by it.
    const std::int32_t step = std::max(MetaConstsManager::metaConsts->arenaModeOpponentScoreMinIncrement, 1);
    MetaArenaScores scores;
    scores.name = {opponent.name};
    scores.headPack = opponent.headpack;
    scores.weapon = weapon;
    // Rounded down to a whole number of steps: 1234 with a step of 50 becomes 1200. Score, kills
    // and deaths come from one generator, so another order of these draws would change what an
    // opponent gets.
    scores.score = draw(match.fakeScoreMin, match.fakeScoreMax) / step * step;
    scores.kills = draw(match.fakeKillsMin, match.fakeKillsMax);
    scores.deaths = draw(match.fakeDeathsMin, match.fakeDeathsMax);
    return scores;
}

/// By how many per cent a card of the event raises the player's score.
float GetPointBooster(std::string_view eventCode)
{
    const auto events = LeaderboardManager::Instance()->GetActiveEvents();
    const auto event = std::ranges::find(events, eventCode, [](const LiveEvent& each) { return std::string_view(each->code); });
    // The end must be ruled out before the event is looked into. No code, a code that isn't active
    // and an event without booster gear all give 0.
    return eventCode.empty() || event == events.end() || (*event)->pointBoosterGear.empty()
               ? 0
               : static_cast<float>(GetEventPointBoosterBonus((*event)->pointBoosterGear, MissionWords::arenaMissionType));
}

} // namespace

std::string GetArenaWeaponType(const ArenaMatchDefinition& match)
{
    if (const auto mission = MissionManager::Instance()->MissionData(match.missionRegion, match.missionUID, match.missionStage))
        for (const auto& spec : {mission->resolvedMinSpec, mission->resolvedRecommendedSpec})
            if (spec && !spec->type.empty())
                return spec->type;
    return match.weaponType.empty() ? "rifle" : match.weaponType;
}

ArenaStreak FetchArenaStreak(std::string_view weaponType)
{
    const ProfileManager& player = *ProfileManager::Instance();
    const int won = ToInteger(static_cast<double>(player.ArenaWinStreak()));
    const std::string id = GetEquippedLocalWeaponByType(MissionWords::arenaMissionType, weaponType);
    const auto* weapon = id.empty() ? nullptr : CardDefinitionManager::CardDefinition<WeaponCardDefinition>(id);
    if (!weapon)
        return {.victories = won, .count = won};
    const int limit = RoundToNearest(BuffManager::Instance()->ModifyStat(
        static_cast<float>(weapon->maxArenaWinStreak), BuffManager::ArenaWinStreakHash, {.randType = RandomType::forceFalse}));
    // Seven victories with a limit of 5 give victories 7 and count 5. With the card active the
    // count is the limit whatever he has won: two victories then give 5 for both, as victories are
    // raised to the count.
    const int count = player.IsMiscCardActive("miscCrown_MaxAStreak") ? limit : std::min(won, limit);
    return {.victories = std::max(won, count), .count = count, .limit = limit};
}

// ---- Schedules

std::string_view ArenaManager::GetArenaContext()
{
    const ProfileManager& player = *ProfileManager::Instance();
    // Enough wins are a must, but they don't suffice: he also needs a region after the first
    // unlocked, the lesson done or a first mission won, any one of the three.
    if (player.Commodity("commodityWinArena") < MetaConstsManager::metaConsts->arenaBaseContextNumWins)
        return onboarding;
    return player.MaxUnlockedRegion() >= 1 || LessonServices::isLessonDone("pvpInGame3") || HasWonFirstMissions() ? regular : onboarding;
}

Definition ArenaManager::ScheduledMatch() const
{
    return MatchScheduleManager::ScheduledMatch<ArenaMatchDefinition>(GetArenaContext());
}

Definition ArenaManager::GetArenaMatchDefinition(std::string_view context, std::string_view friendlyID)
{
    return AsArenaMatch(MatchScheduleManager::GetMatchDefinition(context, friendlyID));
}

std::vector<Definition> ArenaManager::ArenaMatchDefinitions()
{
    std::vector<Definition> all;
    for (const std::string_view context : {onboarding, regular, showcase})
        for (const MatchScheduleManager::Match& match : MatchScheduleManager::AllMatches(context))
            all.push_back(AsArenaMatch(match));
    return all;
}

void ArenaManager::SetScheduledMatchOverride(std::string friendlyID)
{
    // Filed under the context he has at this moment; it doesn't move along when he leaves the
    // onboarding.
    MatchScheduleManager::SetScheduledMatchOverride(std::string(GetArenaContext()), std::move(friendlyID));
}

// ---- A match

float ArenaManager::GetRegionFactor(std::int64_t regionIndex)
{
    // A tweak counts as it stands, even if it's 0, and goes before the campaign's own multiplier,
    // which must be above 0 to count.
    if (const auto tweaked = LiveTweaksManager::Instance()->GetActiveArenaCashMult(static_cast<int>(regionIndex)))
        return *tweaked;
    const auto region = MissionManager::Instance()->GetCampaignRegionHighestLE(regionIndex);
    return region && region->arenaCashRewardMultiplier2 > 0 ? region->arenaCashRewardMultiplier2 : 1; // Most regions name none.
}

ArenaMatch ArenaManager::MakeMatch(const ArenaMatchDefinition& match, int energy, std::string event) const
{
    const ProfileManager& player = *ProfileManager::Instance();
    const ArenaRewardTable table(*MetaConstsManager::metaConsts);
    const float energyFactor = table.GetEnergyFactor(energy);
    const PlayerCartel cartel = SocialServices::playerCartel();
    ArenaMatch made{
        .friendlyID = match.friendlyID, .includeRewards = match.includeRewards, .energy = energy, .showsTimer = match.showTimer};
    // Looked up before the event's code is moved away in the next line, which would leave nothing
    // to find.
    made.pointBooster = GetPointBooster(event);
    made.event = std::move(event);
    made.pot = ArenaRewardPot::Get().current;
    made.firstPlayBonus = table.GetFirstPlayBonus(player.Commodity("commodityWinArena") + player.Commodity("commodityLoseArena"));
    // Region and energy multiply, while clan points grow by energy alone: with 1.5 for the region
    // and 2 for the energy, the reward factor is 3 and that of clan points 2.
    made.rewardFactor = GetRegionFactor(player.MaxUnlockedRegion()) * energyFactor;
    made.clanPointsFactor = energyFactor;
    made.winStreak = FetchArenaStreak(GetArenaWeaponType(match)).count;
    made.scoringProfiles = scoringProfiles;
    made.cartelName = {cartel.name};
    made.cartelIcon = static_cast<std::int32_t>(cartel.iconCodex);
    return made;
}

void ArenaManager::AddOpponents(ArenaMatch& match, const ArenaMatchDefinition& definition) const
{
    // With no one to choose from, the remainder below would divide by zero.
    if (fakeOpponents.empty())
        return;
    std::vector<std::size_t> order;
    // A shuffle by insertion: number i goes to one of the i + 1 places among those already there,
    // the end included, so all orders are equally likely. This uses the common generator, unlike
    // MakeUp, which is why the faces change but not their scores.
    for (std::size_t i = 0; i < fakeOpponents.size(); ++i)
        order.insert(order.begin() + Rand::RandomInt(static_cast<int>(i) + 1), i);
    const std::string weapon = FindWeapon(GetArenaWeaponType(definition));
    // Opponents who are there already count. With 2 in the list and 3 places open it takes 0, 1, 0
    // of the shuffled order, so a short list repeats.
    for (std::size_t i = 0; match.opponents.size() < ArenaMatch::maxOpponents; ++i)
        match.opponents.push_back(MakeUp(fakeOpponents[order[i % order.size()]], definition, weapon));
}

// ---- Files

void ArenaManager::LoadData(IDataFileProvider& provider)
{
    // Both are dropped first, so that Register can't pair a file from an earlier load with one of
    // this load.
    newItems.reset();
    newDefinitions.reset();
    provider.RequestDataFile2("ArenaMatchSchedule.JSON", Bind(this, [](ArenaManager& self, const std::string& json) {
                                  std::vector<std::string> leftOut;
                                  self.newItems = ZubJson::ToRecords<ArenaMatchScheduleItem>(json, "ArenaMatchSchedule.JSON", &leftOut);
                                  // Emptied, but still there: Register goes on as soon as the
                                  // matches have come, and leaves the contexts with nothing in
                                  // them.
                                  if (!leftOut.empty())
                                      self.newItems->clear(); // Without one of them the others would come at other times.
                                  self.Register();
                              }));
    provider.RequestDataFile2("ArenaMatchDefs.JSON", Bind(this, [](ArenaManager& self, const std::string& json) {
                                  self.newDefinitions = ZubJson::ToRecords<ArenaMatchDefinition>(json, "ArenaMatchDefs.JSON");
                                  self.Register();
                              }));
    provider.RequestDataFile2("ArenaMatchFakeOpponents.JSON", Bind(this, [](ArenaManager& self, const std::string& json) {
                                  self.fakeOpponents = ZubJson::ToRecords<ArenaMatchFakeOpponent>(json, "ArenaMatchFakeOpponents.JSON");
                              }));
    provider.RequestDataFile("Common/ScoreProfiles/AllScoreProfiles.json", Bind(this, [](ArenaManager& self, const std::string& json) {
                                 self.scoringProfiles =
                                     json.empty()
                                         ? nullptr
                                         : std::make_shared<const MissionScoringProfileManager>(MissionScoringProfileManager::Read(json));
                             }));
}

void ArenaManager::Register()
{
    // Each of the two files calls this; the first to come stops here.
    if (!newItems || !newDefinitions)
        return;
    // Taken out, so that the next load has to bring both again.
    const auto items = *std::exchange(newItems, {});
    const auto definitions = *std::exchange(newDefinitions, {});
    for (const std::string_view name : contexts) {
        const std::string context(name);
        std::vector<MatchScheduleItem> ownItems;
        for (const ArenaMatchScheduleItem& item : items)
            if (std::ranges::count(GetContexts(item), context) > 0)
                ownItems.push_back(item);
        std::vector<std::shared_ptr<MatchDefinition>> ownMatches;
        // A match that this context's timetable doesn't name is left out. The rest are made as
        // ArenaMatchDefinition, which the cast in AsArenaMatch relies on.
        for (const ArenaMatchDefinition& match : definitions)
            if (std::ranges::count(ownItems, match.friendlyID, &MatchScheduleItem::matchFID) > 0)
                ownMatches.push_back(std::make_shared<ArenaMatchDefinition>(match));
        // The old entry goes first; afterwards it would take the new one along.
        MatchScheduleManager::RemoveMatchScheduleEntry(context);
        MatchScheduleManager::AddMatchScheduleItems(context, std::move(ownItems));
        MatchScheduleManager::AddMatchDefinitions(context, std::move(ownMatches));
    }
}

Task<> ArenaManager::OnBootStart(int /*bootCount*/)
{
    // A result from before this boot is no longer waiting to be seen.
    playedMission = nullptr;
    co_return;
}

#include "frontend/arena/ArenaManager.described.h"
