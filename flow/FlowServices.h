// FlowServices.h: what menus, sessions and the pause ask of those parts of the game that know them. Whoever has an answer says so:
//
//     FlowServices::isCameraShowing = Bind(&CameraManager::CameraShowing);
//     FlowServices::showPauseHUD->Add(Bind<&GameHUDManager::ShowPauseHUD>(this));
#pragma once

#include <any>
#include <memory>
#include <string>
#include <string_view>

#include "engine/Callback.h"
#include "engine/GlobalState.h"
#include "engine/Task.h"

class GameSession;
class RequestHandle;
class SceneObject;
class SessionScenario;

/// Until then a callback has the answer that holds without that part, and nobody listens to the events.
struct FlowServices {
    // ---- The level that is played

    /// Shows that camera alone, or beside others.
    static inline Global<Event<void(std::string_view camera, bool additive)>> showCamera;
    static inline Global<Callback<bool(std::string_view camera)>> isCameraShowing{Bind(+[](std::string_view) { return false; })};
    /// What a scenario needs only while it is played.
    static inline Global<Event<void(bool enable)>> enableScenarioEssentials;
    /// Nothing is left of what happened in the level.
    static inline Global<Event<void()>> clearScenario;
    /// Weapons that belong to no player and no enemy.
    static inline Global<Callback<Task<>()>> loadMiscWeapons{Bind(+[]() -> Task<> { co_return; })};
    /// Makes the scenario fit the match that is open. False if there is none.
    static inline Global<Callback<bool(SessionScenario&)>> adaptToMatch{Bind(+[](SessionScenario&) { return false; })};
    /// The mission that begins is a match against a bot, in place of one of the campaign. False if the server declines it.
    static inline Global<Callback<Task<bool>(std::shared_ptr<GameSession> session)>> startAliasedMatch{
        Bind(+[](std::shared_ptr<GameSession>) -> Task<bool> { co_return false; })};
    static inline Global<Callback<bool(const SceneObject& figure)>> isPlayer{Bind(+[](const SceneObject&) { return false; })};

    // ---- The end of a mission

    /// The player sees how it ended, until this ends.
    static inline Global<Callback<Task<>()>> showMissionEnd{Bind(+[]() -> Task<> { co_return; })};
    /// Asks the server what the player has got for it. Null if there is nothing to ask.
    static inline Global<Callback<std::shared_ptr<RequestHandle>()>> requestMissionEvents{
        Bind(+[] { return std::shared_ptr<RequestHandle>(); })};
    /// It counts for events and cartels, of which older replies are no longer true.
    static inline Global<Event<void()>> missionCompleting;
    static inline Global<Event<void()>> showFinalScorecard;
    /// Whether the player knows that story. From now on he does.
    static inline Global<Callback<bool(const std::string& story)>> checkAndSetStoryDone{Bind(+[](const std::string&) { return true; })};
    /// The request with which the mode "storyBoard" tells that story of a lost mission.
    static inline Global<Callback<std::any(const std::string& story)>> tellDefeat{Bind(+[](const std::string&) { return std::any(); })};
    /// The player has lost in a way in which that offer can help.
    static inline Global<Event<void(const std::string& offerType)>> offerBecameDue;

    // ---- The pause

    static inline Global<Event<void(bool show)>> showPauseHUD;
};
