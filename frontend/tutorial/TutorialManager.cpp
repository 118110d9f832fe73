/*
 * Chooses which lesson goes on, keeps the keys it sets, and records what is done. The steps come
 * from a data file and their progress from LessonProgress; CheckStartTutorial picks the best step
 * for the current screen and Begin makes it the active one. Screens, services and prompts then ask
 * for its keys by name. A change of progress, steps or cards leads EachFrame to look for a step
 * again, and the beginning of a screen does so too. The active step is held by its name, so it
 * outlasts a reload of the list.
 */
#include "frontend/tutorial/TutorialManager.h"

#include <algorithm>
#include <limits>

#include "analytics/AnalyticsDataManager.h"
#include "analytics/DataCollection.h"
#include "analytics/ZubAdjustManager.h"
#include "cards/CardServices.h"
#include "cards/buffs/BuffManager.h"
#include "core/EnumHelper.h"
#include "core/FlowAnalytics.h"
#include "data/BootFiles.h"
#include "data/DataFileProvider.h"
#include "data/ZubJson.h"
#include "engine/NumberText.h"
#include "engine/Time.h"
#include "flow/LessonServices.h"
#include "flow/boot/BootSettings.h"
#include "flow/boot/BootSteps.h"
#include "flow/menus/MenuController.h"
#include "flow/menus/ScreenSteps.h"
#include "flow/sessions/GameSession.h"
#include "flow/sessions/GameSessionController.h"
#include "flow/sessions/PauseManager.h"
#include "frontend/store/Energy.h"
#include "frontend/tutorial/ArenaTarget.h"
#include "frontend/tutorial/LessonPlace.h"
#include "frontend/tutorial/LessonProgress.h"
#include "frontend/tutorial/LessonPrompts.h"
#include "frontend/tutorial/MissionAliases.h"
#include "missions/data/BossStrandHelper.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/MissionManager.h"
#include "missions/data/MissionSelection.h"
#include "missions/play/MissionInstance.h"
#include "player/ProfileManager.h"
#include "pvp/PVPManager.h"
#include "tuning/MetaConsts.h"

namespace
{

const ServiceRegistration<TutorialManager> service;
const BootFiles files(ProfileManager::idBoot4, &TutorialManager::LoadData);

constexpr std::int32_t onBoardingSet = 1;

bool Contains(const std::vector<std::string>& names, std::string_view name)
{
    return std::ranges::find(names, name) != names.end();
}

/// Whether the player meets all criteria.
bool IsMet(const std::vector<std::string>& criteria)
{
    // No criteria means that nothing stands in the way, and the profile isn't asked.
    return criteria.empty() || ProfileManager::Instance()->EvaluateExpressionBool(criteria);
}

bool IsDone(const TutorialData& step)
{
    return LessonProgress::Instance()->IsDone(step);
}

/// Whether the player has done it without a lesson.
bool IsNeedless(const TutorialData& step)
{
    // The test for an empty list is needed because IsMet takes one as met: without it, each step
    // that has no skip criteria would count as done unseen.
    return !step.GetSkipCriteria().empty() && IsMet(step.GetSkipCriteria());
}

/// Some steps are for other variants of the lessons.
bool IsForPlayer(const TutorialData& step)
{
    return std::ranges::count(step.onBoardingSet, onBoardingSet) > 0;
}

// Views into the entry that was split, or into the server's settings. Whoever keeps them longer
// must copy them.
struct KeyAndValue {
    std::string_view key, value;
};

/// What the match sets that is played in place of a mission.
std::string GetAliasedKeys()
{
    const auto session = GameSessionController::ActiveSession();
    const std::any keys = session && session->AliasedMissionInstance() ? session->GetUserData("TutKey") : std::any();
    // Null if there is no session, no alias or no text under that name, so all these give no keys.
    const auto* text = std::any_cast<std::string>(&keys);
    return text ? *text : "";
}

/// Of an entry such as "mission=mdeRifle:1". Nothing if it's damaged.
std::optional<KeyAndValue> Split(std::string_view entry)
{
    const std::size_t equals = entry.find('=');
    // Exactly one equals sign is allowed: "a" and "a=b=c" are damaged, while "a=" is a key with an
    // empty value.
    if (equals == std::string_view::npos || entry.find('=', equals + 1) != std::string_view::npos)
        return {};
    KeyAndValue found{entry.substr(0, equals), entry.substr(equals + 1)};
    // The server may name another match for the lessons. It then replaces the value in whichever
    // entry has this key.
    const std::string& match = MetaConstsManager::metaConsts->pvpTutorialMap;
    if (found.key == "pvpMatch" && !match.empty())
        found.value = match;
    return found;
}

bool HasWonMissions()
{
    // One objective reached in one mission is enough.
    for (const auto& [set, missions] : ProfileManager::Instance()->MissionStats())
        for (const auto& [id, result] : missions.stageData)
            if (result.objectives != 0)
                return true;
    return false;
}

struct MissionKey {
    std::string set, mission;
};
/// "mdeRifle:2". Nothing if it's none.
std::optional<MissionKey> ReadMissionKey(std::string_view key)
{
    const std::size_t colon = key.find(':');
    // "mdeRifle:2" gives the set "mdeRifle" and the mission "2". Without a colon, or with nothing
    // before it, there is no set to look in.
    if (colon == std::string_view::npos || colon == 0)
        return {};
    return MissionKey{std::string(key.substr(0, colon)), std::string(key.substr(colon + 1))};
}

// Through these hooks the menus, cards and matches ask the lessons, without including this class.
const HookFiller<TutorialManager> answers[]{
    {ScreenSteps::isTutorialExpected, &TutorialManager::IsMissionExpected},
    {ScreenSteps::isTutorialDue,
     [](TutorialManager& self) {
         // First, since the key "skipMainMenu" counts only once its step is the active one.
         self.CheckStartTutorial();
         return self.CheckTransitionToMission("skipMainMenu");
     }},
    {CardServices::consumeTutorialStep, &TutorialManager::Consume},
    {LessonServices::isLessonDone, &TutorialManager::IsComplete},
    {LessonServices::isLessonAvailable, &TutorialManager::IsAvailable},
    {LessonServices::missionsUntilLesson, &TutorialManager::GetMissionsTillComplete},
    {LessonServices::lessonValue,
     [](const TutorialManager& self, std::string_view key) -> std::string {
         const std::string* value = self.GetActiveTutorialKey(key);
         // An empty answer means that the key isn't set, so one that is set without a value, such
         // as "hideRestart=", answers "1".
         return !value ? "" : value->empty() ? "1" : *value;
     }},
    {PVPManager::lessonMatch, [](const TutorialManager& self) { return self.GetPendingTutorialKey("pvpMatch"); }},
    {LessonServices::canAim, &TutorialManager::GetAimingControls},
    {LessonServices::isLessonPausing, &TutorialManager::InGamePauseActive},
    {LessonServices::showsCashMissions, [](TutorialManager& self) { return self.IsComplete("cashUnlock"); }},
    {LessonServices::prepareLessonMission, [](const TutorialManager& self) { return self.CheckTransitionToMission("skipMap"); }},
};

} // namespace

// ---- The steps

void TutorialManager::LoadData(IDataFileProvider& provider)
{
    constexpr const char* file = "TutorialData.JSON";
    provider.RequestDataFile2(file,
                              Bind([](const std::string& json) { Instance()->SetData(ZubJson::ToRecords<TutorialData>(json, file)); }));
}

void TutorialManager::SetData(std::vector<TutorialData> value)
{
    // Pointers from GetData into the old list end here.
    steps = std::move(value);
    hasNews = true;
    ++*LessonServices::version;
}

const TutorialData* TutorialManager::GetData(std::string_view id) const
{
    const auto lastFirst = std::views::reverse(steps); // A later step of that name replaces an earlier one.
    const auto found = std::ranges::find(lastFirst, id, &TutorialData::friendlyID);
    // An empty id finds nothing, even if a damaged step has no name. So there is no active step
    // while activeID is empty.
    return id.empty() || found == lastFirst.end() ? nullptr : &*found;
}

bool TutorialManager::AreLessonsOn()
{
    // Each of the switches can turn the lessons off. As long as there are no boot settings, theirs
    // counts as on.
    const BootSettings* settings = BootSettings::NullableInstance();
    return enableTutorial && (!settings || settings->enableTutorial) && !MetaConstsManager::metaConsts->onboardingForceOff;
}

// ---- What is done

void TutorialManager::ReadStatus()
{
    LessonProgress& progress = *LessonProgress::Instance();
    if (progress.Read(steps)) {
        // The step that went on was chosen by the progress as it was before, so it's dropped and
        // chosen anew.
        Begin(nullptr);
        ReadArenaTarget();
    }
    // Whoever won missions before there were any lessons needs none of these. Others may come.
    if (progress.IsEmpty() && AreLessonsOn() && HasWonMissions())
        for (const TutorialData& step : steps)
            progress.SetDone(step, true);
    // Makes EachFrame look for a step again, even if nothing new was read.
    hasNews = true;
}

bool TutorialManager::IsComplete(std::string_view id) const
{
    // With the lessons off, all counts as done, even an unknown id, so that nothing waits for a
    // lesson that can't come. With them on, an unknown id isn't done.
    if (!AreLessonsOn())
        return true;
    const TutorialData* step = GetData(id);
    return step && IsDone(*step);
}

bool TutorialManager::IsAvailable(std::string_view id) const
{
    const TutorialData* step = GetData(id);
    // Says nothing about the screen or the priority: an available step may still have to wait for
    // both.
    return step && AreLessonsOn() && !IsDone(*step) && IsForPlayer(*step) && !IsNeedless(*step) && IsMet(step->GetCriteria());
}

void TutorialManager::Consume(std::string_view id)
{
    const TutorialData* step = GetData(id);
    // A repeated call ends here, so the reports and the event below go out once for a step, unless
    // it's reset in between.
    if (!step || IsDone(*step))
        return;
    const std::string name = step->friendlyID; // Whoever hears of it may load other steps.
    const std::int32_t number = step->vorlID;
    // Recorded before anybody is told, so a listener that asks already finds the step done.
    SetDone(*step, true);
    AnalyticsDataManager::Instance()->LogTutorialComplete(name);
    AnalyticsDataManager::SetLastTutorial(name);
    if (name == "playBoss1")
        ZubAdjustManager::LogEvent(ZubAdjustManager::EventInds::TutorialComplete);
    if (number > 0)
        DataCollection::Instance()->TrackFtueProgress(number);
    // Just reported, so the next pulse is a full interval away.
    timeSinceAnalytics = 0;
    TutorialConsumedEventArgs arguments(name);
    EventManager::BroadcastEvent("OnTutorialConsumed", nullptr, &arguments);
}

void TutorialManager::ConsumeAndClear(std::string_view id)
{
    const std::string name(id); // It may be that of the active step, which goes.
    // The step ends before it's recorded, so those who hear "OnTutorialConsumed" no longer find
    // its keys. If another step is active, that one stays.
    CancelTutorial(name);
    Consume(name);
}

void TutorialManager::Reset(std::string_view id)
{
    if (const TutorialData* step = GetData(id); step && IsDone(*step))
        SetDone(*step, false);
}

void TutorialManager::SetDone(const TutorialData& step, bool isDone)
{
    LessonProgress::Instance()->SetDone(step, isDone);
    hasNews = true;
}

bool TutorialManager::CheckDone(std::string_view event) const
{
    return Contains(doneEvents, event);
}

// Answers whether it had happened before: false the first time, true from then on until the next
// boot clears the list.
bool TutorialManager::CheckAndSetDone(std::string_view event)
{
    if (CheckDone(event))
        return true;
    doneEvents.emplace_back(event);
    return false;
}

// ---- The step that goes on

std::optional<TutorialData> TutorialManager::CopyActiveTutorial() const
{
    // A copy stays good when other steps are loaded or this one ends.
    const TutorialData* step = GetActiveTutorial();
    return step ? std::optional(*step) : std::nullopt;
}

// Gives the step that has just begun, or null if none did, also when the current one simply goes
// on. Steps that the player no longer needs are ticked off before the choice, so none of those can
// begin.
const TutorialData* TutorialManager::CheckStartTutorial()
{
    if (!AreLessonsOn())
        return nullptr;
    // Cleared before the work and not after it: if Consume below sets it again, EachFrame takes
    // another look.
    hasNews = false;
    // The exchange stores the new version and compares the old one. New cards may be what the
    // player lacked, so a blocked step is free again.
    if (std::exchange(cardsVersion, ProfileManager::CardsVersion()) != ProfileManager::CardsVersion())
        isStepBlocked = false;
    for (const TutorialData& step : steps)
        if (!IsDone(step) && IsForPlayer(step) && IsNeedless(step))
            Consume(step.friendlyID);

    const std::string_view mode = EnumHelper::EnumName(GetLessonScreen());
    // A step in progress isn't pushed out by one with a better priority. It has to be done, or the
    // screen has to be among its cancelModes.
    if (const TutorialData* current = GetActiveTutorial(); current && !IsDone(*current) && !Contains(current->cancelModes, mode))
        return nullptr;
    // The lowest priority wins, and of equals the earlier one: with 3, 1 and 1 it's the second.
    // The criteria come last in the test, so they're evaluated only for steps that would beat the
    // best so far.
    const TutorialData* best = nullptr;
    for (const TutorialData& step : steps)
        if (!IsDone(step) && IsForPlayer(step) && (step.activateModes.empty() || Contains(step.activateModes, mode)) &&
            !Contains(step.cancelModes, mode) && (!best || step.priority < best->priority) && IsMet(step.GetCriteria()))
            best = &step;
    // Also with null, which ends a step that is done or cancelled when no other follows.
    Begin(best);
    return best;
}

// Replaces whatever step went on, without recording it as done. Null leaves none active.
void TutorialManager::Begin(const TutorialData* step)
{
    // Raised wherever the steps or their keys change, so others can tell that earlier answers may
    // be out of date.
    ++*LessonServices::version;
    activeKeys.clear();
    isStepBlocked = false;
    activeID = step ? step->friendlyID : "";
    if (!step)
        return;
    // The prefix keeps the beginning apart from the end in the reports, since Consume logs the
    // bare name.
    AnalyticsDataManager::Instance()->LogTutorialStarted("start_" + activeID);
    AnalyticsDataManager::SetLastTutorial("start_" + activeID);
    for (const std::string& entry : step->GetDataKeys())
        if (const auto found = Split(entry))
            activeKeys[std::string(found->key)] = found->value;
    // After the loop, since it needs the keys just filled in. Begin(nullptr) has returned by then
    // and leaves the target alone.
    SetArenaTargetCash(activeKeys);
}

// Begins the step whatever its screens, criteria and variant say, and in place of the active one.
// Only a finished step, or lessons that are off, stop it.
void TutorialManager::StartTutorial(std::string_view id)
{
    if (const TutorialData* step = GetData(id); step && AreLessonsOn() && !IsDone(*step))
        Begin(step);
}

void TutorialManager::TryStartTutorial(std::string_view id)
{
    // Unlike StartTutorial, this leaves a step that goes on in peace.
    if (activeID.empty())
        StartTutorial(id);
}

void TutorialManager::CancelTutorial(std::string_view id)
{
    // A caller may come late: if another step has begun since, that one isn't touched.
    if (activeID != id)
        return;
    Begin(nullptr);
    // The step isn't done, so it may be chosen again if its criteria still hold.
    hasNews = true;
}

const std::string* TutorialManager::GetActiveTutorialKey(std::string_view key) const
{
    if (activeKeys.empty() && aliasedKeys.empty()) // As it is most of the time, while screens ask in each frame.
        return nullptr;
    // The step's own value hides one that the match sets. The pointer holds until the keys change.
    const std::string* value = activeKeys.TryGet(key);
    return value ? value : aliasedKeys.TryGet(key);
}

void TutorialManager::RegisterAliasedKeys(std::string_view text)
{
    ++*LessonServices::version;
    // The new keys replace the old ones altogether. "hideRestart=1,junk" sets one key, since
    // "junk" has no equals sign, and an empty text leaves none.
    aliasedKeys.clear();
    for (const auto part : std::views::split(text, ','))
        if (const auto found = Split(std::string_view(part.begin(), part.end())))
            aliasedKeys[std::string(found->key)] = found->value;
}

bool TutorialManager::GetHideAllMissionsKey() const
{
    // The step asks for it, but it works only for players in this group of the experiment.
    return MetaConstsManager::metaConsts->exp14Data.Value() == "forced" && IsKeySet("hideAllMissions");
}

bool TutorialManager::LockAllButNogginMission()
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    const auto& regions = MissionManager::Instance()->GetCampaignData();
    // The list may be empty before the campaign is loaded, and front() needs an element. Beyond
    // that, the player must look at the first region, have unlocked none after it, and be in the
    // right groups of both experiments.
    return !regions.empty() && *MissionSelection::regionID == regions.front()->regionID &&
           ProfileManager::Instance()->MaxUnlockedRegion() <= 0 && consts.exp19Data.Value() != "open" &&
           consts.exp15Data.Value() == "forced";
}

std::string TutorialManager::GetPendingTutorialKey(std::string_view key) const
{
    // A key that is set without a value doesn't count here, and the search goes on.
    if (const std::string* value = GetActiveTutorialKey(key); value && !value->empty())
        return *value;
    // Goes by the order of the list, not by priority, criteria or screen: the first unfinished
    // step with that key answers, even if it couldn't begin yet.
    for (const TutorialData& step : steps) {
        if (IsDone(step) || !IsForPlayer(step))
            continue;
        for (const std::string& entry : step.GetDataKeys())
            if (const auto found = Split(entry); found && found->key == key)
                return std::string(found->value);
    }
    return "";
}

std::string TutorialManager::GetActiveMissionKey() const
{
    // If a step sets both, "mission2" wins.
    for (const char* key : {"mission2", "mission"})
        if (const std::string* value = GetActiveTutorialKey(key); value && !value->empty())
            return *value;
    return "";
}

int TutorialManager::GetMissionsTillComplete(std::string_view id) const
{
    const TutorialData* step = GetData(id);
    const auto& regions = MissionManager::Instance()->GetCampaignData();
    // Only a step with a single skip criterion about the total of the first region can be counted;
    // for others the answer is 0.
    if (!step || IsComplete(id) || step->GetSkipCriteria().size() != 1 || regions.empty())
        return 0;
    const std::string total = regions.front()->regionID + "_Total";
    const std::string_view criterion = step->GetSkipCriteria().front();
    const std::string begin = total + ">";
    if (!criterion.starts_with(begin))
        return 0;
    // If the criterion is "r1_Total>4" and the player has 2, that is 4 - 2 + 1 = 3 more, since 5
    // is the first total above 4. Once the criterion is met, the result is 0 or less.
    const auto count = FromText<int>(criterion.substr(begin.size()));
    return count ? *count - ToInteger(ProfileManager::Instance()->EvaluateExpression(total)) + 1 : 0;
}

// ---- The first mission

bool TutorialManager::IsMissionExpected()
{
    if (!AreLessonsOn())
        return false;
    // The answer rests on what is done, so the progress is read first.
    ReadStatus();
    for (const TutorialData& step : steps) {
        // Only the first step in the list with this key decides, since the loop returns at it,
        // whatever the answer.
        const bool isFirst = std::ranges::any_of(step.GetDataKeys(), [](const std::string& entry) {
            const auto found = Split(entry);
            return found && found->key == "skipMainMenu";
        });
        if (!isFirst)
            continue;
        const auto& keys = step.GetDataKeys();
        const auto entry = std::ranges::find_if(keys, [](const std::string& each) { return each.starts_with("mission="); });
        const auto mission = entry == keys.end() ? std::nullopt : ReadMissionKey(Split(*entry)->value);
        const MetaUserStageData* result = mission ? MissionManager::MissionUserStageData(mission->set, mission->mission) : nullptr;
        // The lowest bit of the objectives tells that the mission has been won that far already. A
        // mission without a result counts as still to be played.
        return mission && !IsDone(step) && !(result && result->objectives & 1);
    }
    return false;
}

std::shared_ptr<MissionInstance> TutorialManager::MakeActiveMission() const
{
    const auto found = ReadMissionKey(GetActiveMissionKey());
    if (!found)
        return nullptr;
    // The lesson may name a region of its own. Otherwise it's the one the player has chosen.
    const std::string* region = GetActiveTutorialKey("region");
    try {
        return std::make_shared<MissionInstance>(region && !region->empty() ? *region : *MissionSelection::regionID, found->set,
                                                 found->mission);
    } catch (const std::invalid_argument&) {
        // A key from the data may name a mission that doesn't exist. That is logged, and the
        // caller goes on as if the step had no mission.
        Log::Exception("The mission of a lesson");
        return nullptr;
    }
}

bool TutorialManager::CheckTransitionToMission(std::string_view skipMode) const
{
    // The key must be set by the active step or the match, and it names what is skipped:
    // "skipMainMenu" or "skipMap".
    const std::shared_ptr<MissionInstance> mission = IsKeySet(skipMode) ? MakeActiveMission() : nullptr;
    if (!mission || GetMissingEnergy(mission->MissionType(), mission->GetMissionData()->costsb) > 0)
        return false; // The player gets the map.
    const std::shared_ptr<GameSession> session = MakeMissionSession(*mission);
    session->EnableFlowAnalytics();
    // The type is that of the campaign's mission, even if a match is played in its place.
    BuffManager::Instance()->RegisterMissionType(mission->MissionType(), false);
    // Last, so that the session is handed over complete.
    GameSessionController::SetNextSession(session);
    return true;
}

// ---- In a mission

void TutorialManager::SetInGamePause(bool active)
{
    constexpr float afterwards = 0.1f; // In seconds.
    // Infinity less the time of a frame is still infinity, so EachFrame can't run the pause out;
    // it holds until somebody ends it. Then 0.1 seconds remain, about three frames at 30 per
    // second. The minimum keeps a pause that is already over at 0, so ending it twice doesn't
    // start a new one.
    if (active)
        inGamePause = std::numeric_limits<float>::infinity();
    else
        inGamePause = std::min(inGamePause, afterwards);
}

// ---- Analytics

void TutorialManager::RecordAnalyticsEvent(std::string_view eventID)
{
    if (activeID.empty())
        return;
    const std::string_view mode = EnumHelper::EnumName(GetLessonScreen());
    // An empty event is the regular pulse of EachFrame; others are something that happened.
    AnalyticsDataManager::Instance()->LogOnboarding(eventID.empty() ? "pulse" : "player_action", std::string(eventID), std::string(mode));
    timeSinceAnalytics = 0;
    // OnScreenBeginning passes the name of the screen as the event, and such a mere change of
    // screen isn't logged here a second time.
    if (!eventID.empty() && eventID != mode)
        FlowAnalytics::LogAnalyticsEvent("tutorialEvent", eventID);
}

void TutorialManager::LogExtraTutorialEvent(std::string_view tutorialID, std::string_view id)
{
    // Events of a lesson that isn't the active one are dropped. Those without a lesson pass.
    if (!tutorialID.empty() && tutorialID != activeID)
        return;
    const std::string name = fmt::format("{}_{}", tutorialID, id);
    // "upgradeWeapon_tapPurchase" is reported the first time only, until a boot clears the list.
    if (!CheckAndSetDone(name))
        AnalyticsDataManager::Instance()->LogTutorialComplete(name);
}

// ---- When the player hears of VIPs

std::string TutorialManager::GetVIPTriggerKey()
{
    const std::string group = MetaConstsManager::metaConsts->expm09Data.Value();
    // Players in no test group, or in an unknown one, get "vipTriggerE".
    return group == "test1" ? "vipTriggerF" : group == "test2" ? "vipTriggerG" : group == "test3" ? "vipTriggerH" : "vipTriggerE";
}

bool TutorialManager::VIPTriggerFirstBoot() const
{
    const std::string group = MetaConstsManager::metaConsts->expm08Data.Value();
    if (group == "testA" || group == "testB" || group == "testC")
        return false;
    const TutorialData* step = GetData(GetVIPTriggerKey());
    // The entry is compared as a whole, so "firstBoot=true" wouldn't count.
    return step && !IsComplete(step->friendlyID) && std::ranges::count(step->GetDataKeys(), "firstBoot=1") > 0;
}

// ---- Its life

void TutorialManager::OnCreate()
{
    BootSteps::dataLoaded->Add(Bind<&TutorialManager::ReadStatus>(this));
    MenuController::screenBeginning->Add(Bind<&TutorialManager::OnScreenBeginning>(this));
    PauseManager::pauseChanged->Add(Bind(this, [](TutorialManager& self, bool isPaused) {
        // However the game's pause ended, the lessons' own must end with it, or its infinity would
        // outlast it.
        if (!isPaused)
            self.SetInGamePause(false);
    }));
    LessonServices::missionChosen->Add(Bind<&TutorialManager::OnMissionChosen>(this));
    LessonServices::lessonEventHappened->Add(Bind(this, [](TutorialManager& self, std::string_view lesson, std::string_view event) {
        if (lesson == "upgradeWeapon" && event == "tapPurchase") // Also while another lesson goes on.
            self.EndArenaTarget();
        self.LogExtraTutorialEvent(lesson, event);
    }));
}

void TutorialManager::OnMissionChosen(const std::string& setID, const std::string& missionID)
{
    // With "autoComplete=2" and "mission=mdeRifle:1", choosing mdeRifle:1 leaves the step open,
    // while mdeRifle:2 completes it. With another value of "autoComplete", any mission does.
    const std::string* complete = GetActiveTutorialKey("autoComplete");
    const std::string* mission = GetActiveTutorialKey("mission");
    // Of some steps only another mission counts: their own is done by playing it.
    if (complete && !(*complete == "2" && mission && *mission == setID + ":" + missionID))
        Consume(activeID);
    // If the arrow on the map pointed at a mission for the arena's sake, the player has now
    // followed it.
    if (GetLessonScreen() == MenuModes::map && GetArenaTargetElement().starts_with("mission:"))
        EndArenaTarget();
}

void TutorialManager::EndArenaTarget()
{
    if (!HasArenaTargetCash())
        return;
    SetArenaTargetCash();
    // The target may belong to an arena lesson, which is done with it. Another step that happens
    // to be active goes on.
    if (activeID.starts_with("arena"))
        ConsumeAndClear(activeID);
}

Task<> TutorialManager::OnBootStart(int /*bootCount*/)
{
    // After a new boot, each extra event may be reported once more.
    doneEvents.clear();
    Begin(nullptr); // Or it would keep the first mission's from beginning.
    LessonPrompts::Instance()->SetMissionPrompt({});
    co_return;
}

void TutorialManager::OnScreenBeginning(MenuModes mode)
{
    LessonPrompts::Instance()->SetMissionPrompt({});
    SetInGamePause(false);
    aimingControls = true;
    // The match's keys hold only while it's played. This stands before the return below, so the
    // screens of the boot clear them too.
    RegisterAliasedKeys(mode == MenuModes::inGame ? GetAliasedKeys() : "");
    // On these screens no step may begin, since the player's data may not be there yet.
    if (mode == MenuModes::boot || mode == MenuModes::booted || mode == MenuModes::noMode)
        return;
    if (mode == MenuModes::armory) // Here he may find what he lacked.
        isStepBlocked = false;
    CheckStartTutorial();
    RecordAnalyticsEvent(EnumHelper::EnumName(mode));
}

void TutorialManager::EachFrame()
{
    // Stops at 0, so that a long frame leaves no debt for the next pause.
    inGamePause = std::max(inGamePause - Time::delta, 0.f);
    const bool hasChanged = hasNews || cardsVersion != ProfileManager::CardsVersion();
    // During a mission the news waits: hasNews stays set until the player is back in the menus or
    // sees the result.
    if (hasChanged && (IsInMenus() || GetLessonScreen() == MenuModes::missionComplete))
        CheckStartTutorial();
    const float interval = MetaConstsManager::metaConsts->analyticsPulseTime;
    // Time counts only while a step is active, since the sum stands behind that test. An interval
    // of 0 or less turns the pulse off.
    if (!activeID.empty() && (timeSinceAnalytics += Time::delta) > interval && interval > 0)
        RecordAnalyticsEvent("");
    EndWonArenaTarget();
    // Last, so the prompt is made from the step and the target as this frame leaves them.
    LessonPrompts::Instance()->Update();
}

#include "frontend/tutorial/TutorialManager.described.h"
