/*
 * Keeps the one match the player is in, sessionMatch, from the search for a lobby until it is let
 * go. CreateJoinLobby makes it, FinalizeLobby fills it with bots and starts it, EachFrame drives
 * it, and EndPVPSession drops it. A small file remembers a match that can be rejoined, so that
 * ResumeOpenSession can pick it up after a restart. Other parts of the program reach the match
 * through the hooks in the table below. The rest chooses matches, tests weapons, picks bots for
 * the tutorial and reads chest cards.
 */
#include "pvp/PVPManager.h"

#include <any>

#include "analytics/AnalyticsDataManager.h"
#include "cards/CardDefinitionManager.h"
#include "cards/MissionWords.h"
#include "cards/buffs/BuffManager.h"
#include "cards/kinds/MiscCardDefinition.h"
#include "cards/loadouts/EquippedSkins.h"
#include "cards/loadouts/EquippedWeapons.h"
#include "cards/loadouts/FigureLook.h"
#include "cards/loadouts/MissionBuffs.h"
#include "core/Rand.h"
#include "core/StringHelper.h"
#include "data/ZubJson.h"
#include "engine/Files.h"
#include "engine/NumberText.h"
#include "engine/Time.h"
#include "flow/FlowServices.h"
#include "flow/LessonServices.h"
#include "flow/menus/ScreenSteps.h"
#include "flow/sessions/GameSession.h"
#include "flow/sessions/GameSessionController.h"
#include "missions/data/MissionManager.h"
#include "missions/data/MissionWeaponSpec.h"
#include "missions/play/MatchReport.h"
#include "missions/play/MissionInstance.h"
#include "missions/schedule/MatchScheduleManager.h"
#include "missions/schedule/PVPMatchDefinition.h"
#include "player/ProfileManager.h"
#include "player/ServerDialog.h"
#include "pvp/lobby/PvPRequests.h"
#include "pvp/match/PVPMatch.h"
#include "pvp/match/VictoryTrophies.h"
#include "scripting/expressions/ExpressionContext.h"
#include "server/ServerClock.h"
#include "tuning/LiveTweaksManager.h"
#include "tuning/MetaConsts.h"
#include "ui/render/text/UITextBlock.h"
#include "world/weapons/WeaponSpecTests.h"

using Match = std::shared_ptr<const PVPMatchDefinition>;

namespace
{

constexpr std::string_view rifle = "rifle";
constexpr std::int64_t ticksPerMs = 10'000;

const ServiceRegistration<PVPManager> service;

std::filesystem::path SessionPath()
{
    return Files::persistentFolder / "pvpmip.json";
}

std::optional<PVPSessionInfo> ReadSessionFile()
{
    // A missing file and a broken one both give nullopt, so callers needn't tell them apart. Only
    // the broken one is logged.
    try {
        const std::optional<std::string> text = Files::Read(SessionPath());
        return text ? ZubJson::ToObject<std::optional<PVPSessionInfo>>(*text, ZubJson::JsonLib::MapperJson) : std::nullopt;
    } catch (const JsonError&) {
        Log::Exception("The match that was lost");
        return std::nullopt;
    }
}

DateTime GetTime(const PVPSessionInfo& info)
{
    // Undoes the sum in WriteSessionFile: the file holds ticks since the time of a default
    // ServerTime. 25,000,000 ticks / 10,000 are 2,500 ms, or 2.5 seconds after it.
    return ServerTime().Time() + std::chrono::milliseconds(info.ticks / ticksPerMs);
}

Match AsPVPMatch(const std::shared_ptr<const MatchDefinition>& match)
{
    // Null for a match of another kind, and for null itself.
    return std::dynamic_pointer_cast<const PVPMatchDefinition>(match);
}

std::string GetUserText(const GameSession& session, const char* key)
{
    const std::any value = session.GetUserData(key);
    // The pointer form of any_cast gives null for a missing value or another type, where the other
    // form would throw. Both cases end as an empty text.
    const auto* text = std::any_cast<std::string>(&value);
    return text ? *text : "";
}

std::vector<std::string> SplitSkin(std::string_view skin)
{
    const auto parts = StringHelper::SplitParts(skin, "+");
    return {parts.begin(), parts.end()};
}

PVPMatch* CurrentMatch()
{
    // The result is a bare pointer that owns nothing. Use it at once and don't keep it across a
    // co_await, since the manager may drop the match meanwhile.
    const PVPManager* manager = PVPManager::NullableInstance();
    return manager ? manager->SessionMatch().get() : nullptr;
}

std::shared_ptr<RequestHandle> EndMatch(bool /*win*/) // The server knows who has won.
{
    if (PVPMatch* match = CurrentMatch())
        return match->EndMatch();
    // Without a match the caller still gets a handle, completed already, so there is nothing left
    // to wait for.
    auto nothing = std::make_shared<RequestHandle>("No match");
    nothing->Complete();
    return nothing;
}

/// Names are read as markup where they show.
std::string GetShownName(const ReplicaKey& player)
{
    const PVPMatch* match = CurrentMatch();
    return match ? UITextBlock::EscapeTags(match->ClientName(player), true) : "";
}

Task<bool> BeginAliasedMatch(std::shared_ptr<GameSession> session)
{
    // Narrows the outcome to a yes or no: Declined and Failed both become false.
    co_return co_await PVPManager::Instance()->StartAliasedPVPMatch(std::move(session)) == Outcome::Done;
}

// Each entry ties a hook to its answer. The lambdas look up the match anew at every call, so they
// give a plain no or nothing when there is none.
const HookFiller<PVPManager> answers[]{
    {MatchServices::isMatchOn,
     [] {
         const PVPMatch* match = CurrentMatch();
         return match && match->MatchPlayModeActive();
     }},
    {MatchServices::canTagInMatch,
     [] {
         const PVPMatch* match = CurrentMatch();
         return match && match->MatchPlayModeActive() && match->Definition()->WeaponType() == rifle;
     }},
    {MatchServices::isOnPlayersTeam,
     [](const ReplicaKey& player) {
         // The profile is asked for first, so a key that the match doesn't know is on nobody's
         // team.
         const PVPMatch* match = CurrentMatch();
         return match && match->Profile(player) && match->GetTeam(player) == match->GetTeam(match->MyKey());
     }},
    {MatchServices::clientName, &GetShownName},
    {MatchServices::endMatch, &EndMatch},
    {MatchServices::describeMatch,
     [] {
         const PVPMatch* match = CurrentMatch();
         return match ? std::optional(match->Describe()) : std::nullopt;
     }},
    {MatchServices::testMatchEntry, &PVPManager::TestEntrySpecs},
    {FlowServices::startAliasedMatch, &BeginAliasedMatch},
    {ScreenSteps::isMatchOpen, &PVPManager::SessionOpen},
    {ScreenSteps::resumeMatch, &PVPManager::ResumeOpenSession},
};

} // namespace

// ---- The player

PVPLobbyWish PVPLobbyWish::OfPlayer(Match match, int cost)
{
    constexpr std::string_view type = MissionWords::pvpMissionType;
    const ProfileManager& player = *ProfileManager::Instance();
    const MetaID& cartel = player.GetProfile().cartelUID;
    const std::string weaponType = match->WeaponType();
    // Gathers what the other players must know of this one: looks, name, weapon, clan and health.
    // The skin of the weapon follows in a step of its own, because it needs the weaponID chosen
    // here.
    PVPClientData data{.assetIDs = GetGearSkinPartsList(type, {.showCrowns = true}),
                       .name = {player.GetPlayerName()},
                       .weaponID = GetEquippedLocalWeaponByType(type, weaponType),
                       .publicID = player.InviteID(),
                       .clanID = cartel.Valid() ? cartel.Text() : "",
                       .bulletSkinID = GetEquippedBulletSkinCardFID(type),
                       .health = PVPManager::CalculatePVPHealth()};
    data.weaponSkinID = GetEquippedWeaponSkinForWeapon(data.weaponID);
    {
        // Lives just for this block, around the setting up of the perks and the reading of the
        // buffs that come from them. Keep all three together and in this order.
        const BuffFitting fitting;
        InitialiseMissionPerks(type, weaponType);
        data.buffs = BuffManager::Instance()->GetPVPSessionBuffs(match->IsVehicle());
    }
    // The match is moved last, after its weapon type and vehicle flag have been read.
    return {.match = std::move(match), .player = std::move(data), .cost = cost};
}

// Builds a new spec from the tuning constants at each call, so changing the result doesn't touch
// them. The region is overwritten with -1, and an empty type becomes rifle.
std::shared_ptr<const MissionWeaponSpec> PVPManager::MinimumWeaponSpec() const
{
    auto spec = std::make_shared<MissionWeaponSpec>(MetaConstsManager::metaConsts->pvpEntryWeaponSpecs, nullptr,
                                                    MissionWords::pvpMissionType, CardDefinitionManager::GetCatalogue());
    spec->region = -1;
    if (spec->type.empty())
        spec->type = rifle;
    return spec;
}

// Tries the equipped rifle first, and then the player's weapon cards in their order. The first
// card that passes is named in swapToID as the one to change to; passed is set to false only if
// none does.
MatchEntryTest PVPManager::TestEntrySpecs() const
{
    MatchEntryTest test{.requiredStats = MinimumWeaponSpec()};
    const auto passes = [&](std::string_view weapon) {
        return TestWeaponSpec(weapon, *test.requiredStats, MissionWords::pvpMissionType).passed;
    };
    if (passes(GetEquippedLocalWeaponByType(MissionWords::pvpMissionType, rifle)))
        return test;
    for (const SharedCard& card : ProfileManager::Instance()->WeaponCards())
        if (passes(card->fID)) { // It's of the type that the stats ask for.
            test.swapToID = card->fID;
            return test;
        }
    test.passed = false;
    return test;
}

int PVPManager::CalculatePVPHealth()
{
    return MetaConstsManager::metaConsts->pvpBaseHealth +
           MetaConstsManager::GearPointsToPVPHealth(ProfileManager::Instance()->SquadPoints());
}

int PVPManager::GetRegionBonusTrophies()
{
    // Without an active tweak the factor is 1, which leaves the rates as they are.
    return TrophyRates{*MetaConstsManager::metaConsts, LiveTweaksManager::Instance()->GetActivePvPTrophyMult().value_or(1)}.GetOfRegion(
        ProfileManager::Instance()->MaxUnlockedRegion());
}

bool PVPManager::LoggingEnabled()
{
    return MetaConstsManager::metaConsts->pvpLoggingEnabled;
}

bool PVPManager::TauntsEnabled()
{
    return MetaConstsManager::metaConsts->pvpTauntsEnabled;
}

bool PVPManager::CanSkipProjectileCamera(bool isBeginning)
{
    return !isBeginning && MetaConstsManager::metaConsts->canSkipFinalKillshotPvP;
}

// ---- What matches there are

std::vector<Match> PVPManager::AllMatches1v1() const
{
    std::vector<Match> matches;
    // Definitions of another kind are left out here, so callers never meet a null in the list.
    for (const auto& match : MatchScheduleManager::AllMatches(PVPMatchDefinition::context1v1))
        if (Match pvp = AsPVPMatch(match))
            matches.push_back(std::move(pvp));
    return matches;
}

Match PVPManager::GetPVPMatchDefinition(std::string_view friendlyID) const
{
    return AsPVPMatch(MatchScheduleManager::GetMatchDefinition(PVPMatchDefinition::context1v1, friendlyID));
}

Match PVPManager::GetPVPMatchDefinition(std::string_view region, std::string_view mission, std::string_view stage) const
{
    // The temporary list lives until the loop ends, and the returned pointer shares ownership, so
    // the match outlives it. The first fit wins.
    for (const Match& match : AllMatches1v1())
        if (match->missionRegion == region && match->missionUID == mission && match->missionStage == stage)
            return match;
    return nullptr;
}

Match PVPManager::ScheduledMatch1v1() const
{
    // A lesson goes before the schedule. Its match is returned even if that is null, with no fall
    // back on the schedule.
    if (const std::string lesson = lessonMatch(); !lesson.empty())
        return GetPVPMatchDefinition(lesson);
    return MatchScheduleManager::ScheduledMatch<PVPMatchDefinition>(PVPMatchDefinition::context1v1);
}

void PVPManager::SetScheduledMatchOverride1v1(std::string friendlyID)
{
    constexpr double duration = 90 * 60; // In seconds.
    // An empty id lifts the override, and infinity then keeps EachFrame from ever finding it due.
    // Otherwise it ends after 5,400 seconds: set at second 100, it lasts until 5,500. This must be
    // worked out before the id is moved away.
    overrideEnd = friendlyID.empty() ? std::numeric_limits<double>::infinity() : Time::RealtimeSinceStart() + duration;
    MatchScheduleManager::SetScheduledMatchOverride(PVPMatchDefinition::context1v1, std::move(friendlyID));
}

std::shared_ptr<GameSession> PVPManager::MakeSession(Match match) const
{
    // Made in a statement of its own, so that the match is read before it is moved into the
    // session.
    const MissionInstance mission(match->missionRegion, match->missionUID, match->missionStage);
    return std::make_shared<GameSession>(mission, std::move(match));
}

// ---- The match in which the player is

Task<Outcome> PVPManager::CreateJoinLobby(PVPLobbyWish wish)
{
    // The reference stays valid across the wait, because wish was taken by value and lives in the
    // coroutine.
    const PVPMatchDefinition& match = *wish.match;
    const auto find = RequestPvPFind({.type = wish.type,
                                      .modes = match.MatchModes(),
                                      .map = match.MatchMap(),
                                      .numTeams = PVPMatchDefinition::NumTeams(),
                                      .numMembers = PVPMatchDefinition::NumTeamMembers(),
                                      .create = wish.create,
                                      .energy = wish.cost},
                                     {wish.player.ToJson()});
    const Outcome outcome = (co_await Replied(find)).outcome;
    if (outcome == Outcome::Done && !*pvpSearch) // An answer without a lobby.
        co_return Outcome::Declined;
    // The match of the manager is replaced only on success; any other outcome leaves sessionMatch
    // untouched.
    if (outcome == Outcome::Done)
        sessionMatch = PVPMatch::Make({.definition = wish.match, .lobby = *pvpSearch, .cost = wish.cost});
    co_return outcome;
}

Task<Outcome> PVPManager::FinalizeLobby(PVPBots bots)
{
    // Needs a match, so CreateJoinLobby must have succeeded. The copy keeps it alive through the
    // waits, even if the manager lets go of it.
    const std::shared_ptr<PVPMatch> match = sessionMatch;
    // The lobby is closed and its messages awaited before the empty slots are counted, so that the
    // bots fill what is really left. The first bot that can't join ends the attempt, and the
    // caller must clean up.
    match->CloseMatch();
    co_await match->WaitForMessages();
    while (match->EmptySlots() > 0)
        if (const Outcome joined = co_await match->BotJoinLobby(bots.assets, bots.name, bots.clan); joined != Outcome::Done)
            co_return joined;
    const Outcome started = co_await match->StartMatch();
    if (started == Outcome::Done)
        AnalyticsDataManager::Instance()->ResetPvpTaunts();
    co_return started;
}

// Goes through the whole way to a campaign match against a bot: a lobby of its own, the bot from
// the session's user data, the start. A failure before the lobby exists returns at once; a later
// one must undo the lobby too.
Task<Outcome> PVPManager::StartAliasedPVPMatch(std::shared_ptr<GameSession> session)
{
    PVPLobbyWish wish = PVPLobbyWish::OfPlayer(session->GetPVPMatchDefinition());
    wish.create = true;
    wish.type = MetaPvPType::CampaignBot;
    const Outcome made = co_await CreateJoinLobby(std::move(wish));
    if (made != Outcome::Done)
        co_return made;
    // Noted once the match exists, so that OnSessionReleaseEnd can end the match together with
    // this session.
    if (session->AliasedMissionInstance())
        aliasedSession = session;
    const Outcome begun = co_await FinalizeLobby({.assets = SplitSkin(GetUserText(*session, "BotSkin")),
                                                  .name = GetUserText(*session, "BotName"),
                                                  .clan = GetUserText(*session, "BotClan")});
    // The manager may have dropped the match during the wait, so it is looked up again. The local
    // copy then holds it until it has been left.
    if (const std::shared_ptr<PVPMatch> match = sessionMatch; match && begun != Outcome::Done) {
        co_await match->LeaveMatch();
        EndPVPSession();
    }
    co_return begun;
}

void PVPManager::EndPVPSession()
{
    // Can be called twice: the second call finds no match and logs nothing.
    if (!sessionMatch)
        return;
    AnalyticsDataManager::Instance()->LogPVPTaunts();
    sessionMatch = nullptr;
    aliasedSession.reset();
}

void PVPManager::NoteStanding()
{
    // Assigning a whole new value also empties the old chest slots, so repeated calls don't pile
    // them up.
    standing = {.trophies = ProfileManager::Instance()->Trophies()};
    for (const SharedCard& card : ProfileManager::Instance()->MiscCards())
        if (GetIsChestCard(*card))
            standing.chestSlots.push_back(card->value);
}

// ---- A match that was lost on the way

void PVPManager::WriteSessionFile(const PVPMatch& match) const
{
    // Without this, a match that can't be rejoined would be offered after a restart.
    if (!match.Definition()->canRejoin)
        return;
    const PVPSessionInfo info{.uid = match.MatchKey(),
                              .friendlyID = match.Definition()->friendlyID,
                              .ticks = (match.MatchCreateTime() - ServerTime().Time()).count() * ticksPerMs,
                              .bots = match.GetBotUIDs()};
    Files::Replace(SessionPath(), ZubJson::ToJson(info, ZubJson::JsonLib::MapperJson));
}

void PVPManager::DeleteSessionFile()
{
    // Takes the error instead of an exception, since it's usual that there is no file to delete.
    std::error_code missing;
    std::filesystem::remove(SessionPath(), missing);
}

// Has a side effect: when the answer is no, the file is deleted. That covers a cold boot, an
// unreadable file and a match older than matchLifeTime.
bool PVPManager::SessionOpen(bool isColdBoot)
{
    const std::optional<PVPSessionInfo> info = isColdBoot ? std::nullopt : ReadSessionFile();
    if (info && ServerClock::GetServerTime() - GetTime(*info) <= matchLifeTime)
        return true;
    DeleteSessionFile();
    return false;
}

// Brings the lost match back in steps, each of which may give up: the file, the definition, the
// data of its region, and the lobby at the server. The manager's state changes only after all have
// succeeded.
Task<bool> PVPManager::ResumeOpenSession(bool isColdBoot)
{
    if (!SessionOpen(isColdBoot))
        co_return false;
    // Can be read without a test, since SessionOpen has just read the same file and found it good.
    const std::optional<PVPSessionInfo> info = ReadSessionFile();
    const Match match = GetPVPMatchDefinition(info->friendlyID);
    // A match that is no longer defined can't come back later either, so the file goes. If loading
    // the region fails, it stays for another try.
    if (!match) {
        DeleteSessionFile();
        co_return false;
    }
    if (!match->MissionData()) {
        const Reply region = co_await Replied(MissionManager::Instance()->LoadRegionData(match->missionRegion));
        if (region.outcome != Outcome::Done || !match->MissionData())
            co_return false;
    }
    const Reply watch = co_await Replied(RequestPvPWatch(info->uid));
    if (watch.outcome != Outcome::Failed) // Otherwise the next boot asks again.
        DeleteSessionFile();
    if (watch.outcome != Outcome::Done || !*pvpSearch)
        co_return false;
    // The time of creation and the ids of the bots come from the file, the lobby from the server's
    // answer.
    sessionMatch = PVPMatch::Make({.definition = match, .lobby = *pvpSearch, .resumed = GetTime(*info), .botUIDs = info->bots});
    SelectMatch1v1(match->friendlyID);
    NoteStanding(); // The match brings nothing before he has ended it.
    GameSessionController::SetNextSession(MakeSession(match));
    co_return true;
}

// ---- The first match

int PVPManager::TutorialBotLevel() const
{
    const std::string lesson = LessonServices::lessonValue("pvpBot");
    // No lesson gives -1, "1" gives 0, "2" gives 1, and any other value gives 2.
    return lesson.empty() ? -1 : lesson == "1" ? 0 : lesson == "2" ? 1 : 2;
}

std::string PVPManager::TutorialBotName() const
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    const int level = TutorialBotLevel();
    const std::vector<std::string>& names = level <= 0   ? consts.pvpTutorialBotNames1
                                            : level == 1 ? consts.pvpTutorialBotNames2
                                                         : consts.pvpTutorialBotNames3;
    // Level -1 shares the first list above, so it must be turned away here, before a name is
    // drawn.
    if (level < 0 || names.empty())
        return "";
    // The last one is never drawn, unless it's alone.
    return names[static_cast<std::size_t>(Rand::RandomInt(std::max(static_cast<std::int32_t>(names.size()) - 1, 1)))];
}

std::vector<std::string> PVPManager::TutorialBotAssets() const
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    const int level = TutorialBotLevel();
    // An empty list means that no lesson sets the bot's looks.
    if (level < 0)
        return {};
    return SplitSkin(level == 0 ? consts.pvpTutorialBotSkin1 : level == 1 ? consts.pvpTutorialBotSkin2 : consts.pvpTutorialBotSkin3);
}

// ---- Chests

bool PVPManager::GetIsChestCard(const MetaCard& card)
{
    return card.fID.starts_with("miscChest_") || card.fID.starts_with("miscChestPre_");
}

std::optional<PVPManager::Chest> PVPManager::GetChestRankAndLevel(const MetaCard& card)
{
    if (!GetIsChestCard(card))
        return std::nullopt;
    std::vector<std::optional<std::int32_t>> numbers;
    // Splits at the underscores and drops the prefix: "miscChest_3_1" leaves 3 and 1,
    // "miscChest_2" just 2. As the prefix ends in an underscore, at least one part remains, so
    // numbers[0] exists below.
    for (const auto part : std::views::split(std::string_view(card.fID), '_') | std::views::drop(1))
        numbers.push_back(FromText<std::int32_t>(std::string_view(part.begin(), part.end())));
    // More than two parts, or one that isn't a number, make the card no chest that can be ranked.
    if (numbers.size() > 2 || std::ranges::any_of(numbers, [](const auto& each) { return !each; }))
        return std::nullopt;
    return numbers.size() == 2 ? Chest{*numbers[0], *numbers[1]} : Chest{.level = *numbers[0]};
}

bool PVPManager::HasLockedChest()
{
    return std::ranges::any_of(ProfileManager::Instance()->MiscCards(), [](const SharedCard& card) {
        const std::optional<Chest> chest = GetChestRankAndLevel(*card);
        // Level 0 counts as locked. Cards that aren't chests give nullopt and are passed over.
        return chest && chest->level == 0;
    });
}

std::int64_t PVPManager::GetChestUnlockTime(std::string_view friendlyID)
{
    const auto* chest = CardDefinitionManager::CardDefinition<MiscCardDefinition>(friendlyID);
    const std::optional<float> factor = LiveTweaksManager::Instance()->GetActivePvPChestMult();
    // No chest gives 0, and a chest without an active tweak keeps its full time. With a factor of
    // 0.5, a time of 7,201 becomes 3,600, as the fraction is cut off.
    if (!chest || !factor)
        return chest ? chest->levelUpTime : 0;
    return static_cast<std::int64_t>(std::floor(*factor * static_cast<float>(chest->levelUpTime)));
}

// ---- What others ask, and what it hears

void PVPManager::OnCreate()
{
    MatchServices::matchLogged->Add(Bind(+[](std::string_view text) {
        if (const PVPMatch* match = CurrentMatch())
            match->PVPLog(text);
    }));
    ProfileManager::addingParameters->Add(Bind(this, [](PVPManager& self, ExpressionContext& context) {
        // The weapons are tested only if matches are enabled at all, and anew each time the
        // parameters are asked for.
        context.SetParameterValue("pvpWeaponReq", MetaConstsManager::metaConsts->pvpEnabled && self.TestEntrySpecs().passed);
    }));
}

void PVPManager::EachFrame()
{
    // Fires once for each override, because lifting it sets the end to infinity.
    if (Time::RealtimeSinceStart() >= overrideEnd)
        SetScheduledMatchOverride1v1("");
    if (const std::shared_ptr<PVPMatch> match = sessionMatch) // It may end itself.
        match->UpdateMatch();
}

Task<> PVPManager::OnBootStart(int /*bootCount*/)
{
    // Clears what an earlier run left in memory. The file stays, since ResumeOpenSession may need
    // it.
    sessionMatch = nullptr;
    aliasedSession.reset();
    SetScheduledMatchOverride1v1("");
    co_return;
}

void PVPManager::OnScheduleRestart(const RestartReason& reason)
{
    if (sessionMatch)
        sessionMatch->OnNetworkErrorRestart();
    // Compares in lower case, so the spelling of the error doesn't matter. After such an error the
    // match is not to be resumed.
    if (StringHelper::ToLower(reason.errorData).find("timecheat") != std::string::npos)
        DeleteSessionFile();
}

void PVPManager::OnMissionStart(SessionMission& mission)
{
    // A match may exist while a mission of another kind starts; that one doesn't concern it.
    if (sessionMatch && mission.IsPVP())
        sessionMatch->OnMissionStart();
}

void PVPManager::OnMissionEnd(SessionMission& /*mission*/)
{
    if (!sessionMatch)
        return;
    // The match hears of the end first; then the file goes, as there is nothing left to rejoin.
    sessionMatch->OnMissionEnd();
    DeleteSessionFile();
}

void PVPManager::OnSessionStart(GameSession& /*session*/)
{
    if (sessionMatch)
        sessionMatch->OnSessionStart();
}

void PVPManager::OnSessionReleaseEnd(GameSession& session)
{
    // The lock gives null once the session is gone, and null never equals the address of a living
    // one.
    if (aliasedSession.lock().get() == &session) // Other matches go on until the lobby has shown their results.
        EndPVPSession();
}

#include "pvp/PVPManager.described.h"
