// MissionServices.h: what a mission, its figures and its HUD must know of the parts of the game above them, and what these hear of it.
// Whoever has an answer says so:
//
//     MissionServices::isMatchOn = Bind([] { return MatchManager::Instance()->IsRoundOn(); });
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Callback.h"
#include "engine/GlobalState.h"
#include "engine/Task.h"
#include "player/PlayerCartel.h"
#include "ui/framework/element/UINotifyCounts.h"

class AIBrain;
class MetaID;
class MissionInstance;
class RequestHandle;
struct MatchReport;
struct MissionWeaponSpec;
struct RCHit;
struct ReplicaKey;

/// Whether the player may take part in matches.
struct MatchEntryTest {
    bool passed = true;                                     ///< He has a rifle that is good enough.
    std::shared_ptr<const MissionWeaponSpec> requiredStats; ///< null for none
    std::string swapToID;                                   ///< that rifle, if it isn't the one that he has equipped
};

/// What a lesson tells the player in the mission.
struct LessonMessage {
    bool hidesBars = false; ///< those of a film would stand in front of it
    bool waitsForTouch = false;
};

/// Until then a callback has the answer that holds without that part, and nobody listens to the events.
struct MissionServices {
    // ---- Matches against other players

    static inline Global<Callback<bool()>> isMatchOn{Bind(+[] { return false; })};
    static inline Global<Callback<bool()>> canTagInMatch{Bind(+[] { return true; })};
    static inline Global<Callback<bool(const ReplicaKey& player)>> isOnPlayersTeam{Bind(+[](const ReplicaKey&) { return false; })};
    /// What others are told that he is called. Empty if he takes no part.
    static inline Global<Callback<std::string(const ReplicaKey& player)>> clientName{
        Bind(+[](const ReplicaKey&) { return std::string(); })};
    /// Of the figure that stands for him here, or null.
    static inline Global<Callback<AIBrain*(const ReplicaKey& player)>> replicaBrain{
        Bind(+[](const ReplicaKey&) -> AIBrain* { return nullptr; })};
    /// Whether that figure shows here, and on the other player's device.
    static inline Global<Event<void(AIBrain& owner, bool localState, bool remoteState)>> replicaRenderStateChanged;
    static inline Global<Event<void(const ReplicaKey& player, int weaponIndex)>> replicaWeaponSwitched;
    /// The kill camera begins.
    static inline Global<Event<void()>> killCameraShown;
    /// Something odd, for the log of the match.
    static inline Global<Event<void(std::string_view text)>> matchLogged;
    /// Who listens may change the hit before it counts.
    static inline Global<Event<void(RCHit& hit)>> conditionHit;

    /// Tells the server how the match has ended.
    static inline Global<Callback<std::shared_ptr<RequestHandle>(bool win)>> endMatch{
        Bind(+[](bool) { return std::shared_ptr<RequestHandle>(); })};

    /// For analytics. Without an answer there is nothing to tell.
    static inline Global<Callback<std::optional<MatchReport>()>> describeMatch;

    static inline Global<Callback<MatchEntryTest()>> testMatchEntry{Bind(+[] { return MatchEntryTest(); })};
    /// Tells him in a dialog how he gets such a weapon. Whether he has one already.
    static inline Global<Callback<bool(const std::shared_ptr<const MissionWeaponSpec>& requiredStats)>> checkMatchWeapon{
        Bind(+[](const std::shared_ptr<const MissionWeaponSpec>&) { return true; })};

    // ---- Live events

    static inline Global<Callback<bool()>> canPlayEvents{Bind(+[] { return false; })};
    /// The regions in which events are played now.
    static inline Global<Callback<std::vector<std::string>()>> eventRegions{Bind(+[] { return std::vector<std::string>(); })};
    /// Whether missions of the campaign hide targets now.
    static inline Global<Callback<bool()>> isHiddenTargetEventOn{Bind(+[] { return false; })};
    static inline Global<Callback<bool()>> isRaidBossEventOn{Bind(+[] { return false; })};
    static inline Global<Callback<bool(std::string_view hiddenID)>> canSpawnHiddenTarget{Bind(+[](std::string_view) { return false; })};

    // ---- Lessons

    static inline Global<Callback<bool()>> canAim{Bind(+[] { return true; })};
    /// The game stands still until the player does what the lesson shows him.
    static inline Global<Callback<bool()>> isLessonPausing{Bind(+[] { return false; })};
    static inline Global<Callback<LessonMessage()>> lessonMessage{Bind(+[] { return LessonMessage(); })};
    /// The player has touched the screen, but no button, while the message waits for that.
    static inline Global<Event<void()>> lessonMessageTouched;
    /// Asks the player with which hand he fires. Whether he has chosen. Without an answer he isn't asked.
    static inline Global<Callback<Task<bool>()>> chooseFiringHand;
    static inline Global<Callback<bool(std::string_view lesson)>> isLessonDone{Bind(+[](std::string_view) { return true; })};
    /// Whether he could do it now.
    static inline Global<Callback<bool(std::string_view lesson)>> isLessonAvailable{Bind(+[](std::string_view) { return false; })};
    /// How many missions he still has to win for it. 0 if it's done, or waits for something else.
    static inline Global<Callback<int(std::string_view lesson)>> missionsUntilLesson{Bind(+[](std::string_view) { return 0; })};
    /// Whether they let him see missions for cash.
    static inline Global<Callback<bool()>> showsCashMissions{Bind(+[] { return true; })};
    /// Whether he is one of those players whose first lessons are the other ones.
    static inline Global<Callback<bool()>> beginsOtherwise{Bind(+[] { return false; })};
    /// What the lesson has set under that key, or empty.
    static inline Global<Callback<std::string(std::string_view key)>> lessonValue{Bind(+[](std::string_view) { return std::string(); })};
    /// Something that counts only while that lesson goes on.
    static inline Global<Event<void(std::string_view lesson, std::string_view event)>> lessonEventHappened;
    /// He is about to play that mission of the campaign, which he has chosen on a screen.
    static inline Global<Event<void(const std::string& setID, const std::string& missionID)>> missionChosen;
    /// He comes to the map, but his lesson goes on in a mission. If there is one that he can play, it's the next session, and this returns
    /// true: the mode "inGame" plays it.
    static inline Global<Callback<bool()>> prepareLessonMission{Bind(+[] { return false; })};
    /// Prepares the story board for the story in which the player gives himself a name. Without an answer he is never asked.
    static inline Global<Callback<void()>> beginNaming;

    // ---- Results and new regions

    /// Shows the player how the mission has ended, and leads him on when he wants to.
    static inline Global<Callback<void(const std::shared_ptr<MissionInstance>& mission)>> showResult{
        Bind(+[](const std::shared_ptr<MissionInstance>&) {})};
    static inline Global<Callback<bool()>> isResultShown{Bind(+[] { return false; })};
    /// Offers that waited for it are over.
    static inline Global<Event<void()>> regionUnlocked;

    // ---- Shop and options

    /// Whether the player has the energy for a mission of that type, which costs "commodityEnergy:5" or the like. If not, he is offered
    /// some.
    static inline Global<Callback<Task<bool>(std::string missionType, std::vector<std::string> costs)>> getEnergy{
        Bind(+[](std::string, std::vector<std::string>) -> Task<bool> { co_return true; })};
    /// Until the player closes them. Without an answer there are none.
    static inline Global<Callback<Task<>(bool inMission)>> openOptions;
    /// Whether the shop has something of that commodity now.
    static inline Global<Callback<bool(std::string_view commodity)>> isOnSale{Bind(+[](std::string_view) { return false; })};
    /// A page such as "Hard" or "Gacha", and an item on it; both may be empty. Until the player leaves it. Without an answer there is no
    /// shop.
    static inline Global<Callback<Task<>(std::string store, std::string item)>> openShop;
    /// How much is new there. Without an answer nothing is.
    static inline Global<Callback<UINotifyCounts()>> countShopNews;
    /// The shop's item that stands for the supply drop that waits for the player, or empty.
    static inline Global<Callback<std::string()>> waitingSupplyDrop{Bind(+[] { return std::string(); })};
    static inline Global<Callback<bool()>> isVIPDialogShown{Bind(+[] { return false; })};

    // ---- What else the player opens from the menus. Without an answer it isn't there.

    static inline Global<Callback<void()>> openConsumables;
    static inline Global<Callback<void()>> openVIPOffer;
    /// By the id under which analytics know that player.
    static inline Global<Callback<void(const MetaID& player)>> openProfile;

    // ---- What the player gets

    /// Whether a dialog tells him so now.
    static inline Global<Callback<bool()>> areCardRewardsShown{Bind(+[] { return false; })};
    /// Offers him the levels that his experience pays for, if that is due. Whether it was.
    static inline Global<Callback<Task<bool>()>> checkLevelUp{Bind(+[]() -> Task<bool> { co_return false; })};
    /// The same in any case.
    static inline Global<Callback<Task<>()>> showLevelUp;

    // ---- What counters and panels show

    /// Shows the player, who has room for more of that energy, how he gets some.
    static inline Global<Callback<void(const std::string& commodity)>> lookAtEnergy{Bind(+[](const std::string&) {})};
    /// Whether the screen isn't in the midst of something, such as the search for an opponent.
    static inline Global<Callback<bool()>> isScreenIdle{Bind(+[] { return true; })};
    static inline Global<Callback<PlayerCartel()>> playerCartel{Bind(+[] { return PlayerCartel(); })};
    static inline Global<Event<void()>> playerCartelChanged;
};
