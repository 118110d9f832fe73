// TutorialManager.h: lessons for new players, step by step: when each begins, what it sets while it goes on, and when it's over.
//
//     TutorialManager::Instance()->Consume("equipPerk"); // The player has done it.
//
// LessonProgress keeps which steps are done, LessonPrompts shows what the one that goes on has to say.
//
// Lower folders reach it through LessonServices and CardServices (consumeTutorialStep). Scripts ask its CALLABLE functions by name.
//
// A step begins on a screen when the player meets its criteria. What it shows depends on the state in which the screen is, or the dialog in
// front of it: see MenuMode::GetTutorialState and ModalDialogPrefabBase::GetTutorialState. If there is a text for this state, it is shown,
// and tells by a tag what the finger points at; otherwise the finger points at what the step is about. What only tells something is done
// once the player has had the time to read it, even if he goes on without its button.
#pragma once

#include <optional>

#include "core/EventManager.h"
#include "core/IGameFlow.h"
#include "core/MenuModes.h"
#include "core/Singletons.h"
#include "engine/Map.h"
#include "frontend/tutorial/ArenaTarget.h"
#include "frontend/tutorial/TutorialData.h"

class IDataFileProvider;
class MissionInstance;

/// With the event "OnTutorialConsumed": a step is done.
class TutorialConsumedEventArgs final : public EventArguments
{
public:
    explicit TutorialConsumedEventArgs(std::string id) : Id(std::move(id)) {}
    const std::string Id;
};

class TutorialManager final : public MonoSingletonAuto<TutorialManager>, public IGameFlow
{
    REFLECTED_OBJECT(TutorialManager)

public:
    static void LoadData(IDataFileProvider& provider);
    /// In place of what the file has, as tests need it.
    void SetData(std::vector<TutorialData> steps);
    /// Null if there is none of that id.
    const TutorialData* GetData(std::string_view id) const;

    /// False for tests and tools that want to come to the menus at once. The scene "Boot" and the server can forbid lessons, too. Without
    /// them all steps count as done.
    static inline Global<bool> enableTutorial = true;
    static bool AreLessonsOn();

    // ---- What is done. The server keeps it with the player.

    void ReadStatus();
    /// False for steps that the file lacks.
    CALLABLE bool IsComplete(std::string_view id) const;
    /// Whether it could begin now, on whatever screen.
    CALLABLE bool IsAvailable(std::string_view id) const;
    CALLABLE bool IsAvailableOrComplete(std::string_view id) const { return IsAvailable(id) || IsComplete(id); }
    /// The player has done it. If it goes on, it still does, until somebody calls CheckStartTutorial.
    void Consume(std::string_view id);
    /// The player has done it, and it ends.
    void ConsumeAndClear(std::string_view id);
    /// It's open again.
    void Reset(std::string_view id);

    /// Whether that has happened in this boot. From now on it has.
    bool CheckAndSetDone(std::string_view event);

    // ---- The step that goes on

    /// Null for none. It's another object after the next boot.
    const TutorialData* GetActiveTutorial() const { return GetData(activeID); }
    /// Empty for none.
    CALLABLE std::string_view GetActiveTutorialID() const { return activeID; }
    /// Ends the step that goes on if it's over, and begins the most urgent that fits the screen and the player. That also happens by itself
    /// whenever a screen begins, a step is done or the player's cards change. Returns the step that has begun, or null.
    const TutorialData* CheckStartTutorial();
    /// In any case but if it's done.
    void StartTutorial(std::string_view id);
    void TryStartTutorial(std::string_view id);
    /// Ends it without its being done, if it goes on.
    void CancelTutorial(std::string_view id);
    /// The player can't do what the step wants now: he lacks money, energy or a weapon. It shows nothing until he gets or spends something,
    /// or another step begins.
    void BlockMissionFinger() { isStepBlocked = true; }
    CALLABLE bool MissionFingerBlocked() const { return isStepBlocked; }

    /// What the step sets, or null: see TutorialData::data2.
    CALLABLE const std::string* GetActiveTutorialKey(std::string_view key) const;
    bool IsKeySet(std::string_view key) const { return GetActiveTutorialKey(key); }
    /// What the step sets, or else the first step that isn't done yet. Empty for none.
    CALLABLE std::string GetPendingTutorialKey(std::string_view key) const;
    /// "mdeRifle:2", or empty.
    CALLABLE std::string GetActiveMissionKey() const;
    /// That one, in the step's region or else the chosen one. Null if there is none.
    std::shared_ptr<MissionInstance> MakeActiveMission() const;
    /// What a match against a bot sets that stands in for a mission of the campaign: "hideEmotes=1,pvpBot=2". It counts in that match,
    /// after what the step sets.
    void RegisterAliasedKeys(std::string_view text);
    /// Whether no mission of the campaign may be shown now, as only some players have it.
    CALLABLE bool GetHideAllMissionsKey() const;
    /// Whether all missions but the next one are locked, as some players have it in the first region.
    CALLABLE static bool LockAllButNogginMission();
    /// Whether a new player is still led from one mission to the next.
    CALLABLE bool IsSkipMapKeySet() const { return IsKeySet("skipMap") || !IsComplete("buyWeapon"); }
    /// How many missions of the first region the player has yet to win before that step is done. 0 if that isn't known.
    CALLABLE int GetMissionsTillComplete(std::string_view id) const;

    // ---- When the player hears of VIPs

    /// The step that he must have done before. Players are in groups that hear of them at different times.
    CALLABLE static std::string GetVIPTriggerKey();
    /// How often he is reminded.
    CALLABLE static constexpr std::string_view GetVIPRetrigger() { return "medium"; }
    CALLABLE bool HaveReachedVIPTrigger() const { return IsComplete(GetVIPTriggerKey()); }
    /// Whether he hears of them before anything else, as that step says by "firstBoot=1".
    CALLABLE bool VIPTriggerFirstBoot() const;

    // ---- In a mission

    /// The game stands still until the player does what the lesson shows him. Tell PauseManager, too.
    void SetInGamePause(bool active);
    /// Also for a moment afterwards, so that the touch that ended it doesn't fire.
    CALLABLE bool InGamePauseActive() const { return inGamePause > 0; }
    void SetAimingControls(bool active) { aimingControls = active; }
    CALLABLE bool GetAimingControls() const { return aimingControls; }

    /// Queues the mission of the step that goes on, or the match in its place, if the step sets this key and the player has the energy for
    /// it. Whether it has: then the mode "inGame" plays it.
    bool CheckTransitionToMission(std::string_view skipMode) const;

    /// Whether a new player would begin with a mission, as far as that is known while the game still loads.
    bool IsMissionExpected();

    // ---- Analytics

    /// Of the step that goes on: what the player does, or empty to tell that he is still there.
    void RecordAnalyticsEvent(std::string_view eventID);
    /// Once in each boot, and only while that step goes on, unless it's empty.
    void LogExtraTutorialEvent(std::string_view tutorialID, std::string_view id);

    void OnCreate() override;
    void EachFrame() override;
    void OnScreenBeginning(MenuModes mode);
    void OnMissionChosen(const std::string& setID, const std::string& missionID);
    Task<> OnBootStart(int bootCount) override;

private:
    // Only for scripts.
    KNOWN_AS("GetActiveTutorial")
    CALLABLE std::optional<TutorialData> CopyActiveTutorial() const;
    CALLABLE bool CheckDone(std::string_view event) const;
    CALLABLE bool ShowCashMissions() const { return IsComplete("cashUnlock"); }
    CALLABLE bool IsPVPComplete() const { return IsComplete("pvpInGame3"); }
    CALLABLE bool FinishedTutorial() const { return IsComplete("playRifle4"); }
    CALLABLE static bool HasArenaTargetCash() { return ::HasArenaTargetCash(); }
    CALLABLE static bool ReachedArenaTargetCash() { return ::ReachedArenaTargetCash(); }
    CALLABLE static std::int64_t ArenaTargetCash() { return GetArenaTarget().cash; }
    CALLABLE static bool IsArenaTargetCampaign() { return GetArenaTarget().isCampaign; }
    CALLABLE static bool IsArenaTargetGun() { return GetArenaTarget().isGun; }
    CALLABLE static std::string ArenaTargetMission() { return GetArenaTarget().mission; }

    void Begin(const TutorialData* step);
    void SetDone(const TutorialData& step, bool isDone);
    /// The player spends the cash for which he has been in the arena.
    void EndArenaTarget();

    std::vector<TutorialData> steps;
    std::vector<std::string> doneEvents; ///< in this boot
    bool hasNews = false;                ///< another step may be due
    std::int32_t cardsVersion = 0;       ///< when that was last found out

    std::string activeID;
    Map<std::string, std::string> activeKeys; ///< what the active step sets
    Map<std::string, std::string> aliasedKeys;
    bool isStepBlocked = false;

    float inGamePause = 0; ///< how long it goes on, in seconds of the game's time
    bool aimingControls = true;
    float timeSinceAnalytics = 0; ///< in seconds
};
