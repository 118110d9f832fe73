// GameSessionController.h: which session is played and which comes next.
#pragma once

#include <any>

#include "core/MenuModes.h"
#include "core/ResourceController.h"
#include "flow/sessions/IGameSession.h"

class IProgress;
class ZubYieldInstruction;

/// All tasks of sessions run here. A session that is released without its help stays the active one until the next start, which releases it
/// again.
class GameSessionController final : public ResourceControllerAuto<GameSessionController>
{
    REFLECTED_OBJECT(GameSessionController)

public:
    // ---- Any of these may be null

    static std::shared_ptr<GameSession> ActiveSession() { return Instance()->activeSession; }
    static std::shared_ptr<GameSession> LoadingSession() { return Instance()->loadingSession; }
    /// The next one, which the next change of the menu's mode starts.
    static std::shared_ptr<GameSession> PendingSession() { return Instance()->pendingSession; }
    /// The one before, if it was another one.
    static std::shared_ptr<GameSession> CompletedSession() { return Instance()->completedSession; }

    // ---- Starts and releases

    /// Releases the active session, whose level stays loaded, or goes on with it if it's the same. The callback is told at the end, also
    /// after an error. Returns the session, to wait for.
    static std::shared_ptr<GameSession> StartSession(std::shared_ptr<GameSession> session, std::shared_ptr<IProgress> progress,
                                                     Callback<void(bool)> callback = {});
    /// The flags are those of GameSession.
    static std::shared_ptr<GameSession> StartSession(std::shared_ptr<GameSession> session, std::shared_ptr<IProgress> progress,
                                                     std::uint32_t assetIncludes);

    /// None for null.
    static void SetNextSession(std::shared_ptr<GameSession> session);
    static void SetNextSession(std::shared_ptr<GameSession> session, std::uint32_t assetIncludes);
    /// Returns the session, or something that nobody has to wait for.
    static std::shared_ptr<ZubYieldInstruction> ProcessPendingSession(std::shared_ptr<IProgress> progress);
    /// Whether the next session takes the place of another, and has a level to load.
    static bool WaitForPendingSession();

    /// The active one, or what is loaded of one whose start was stopped. Returns it, to wait for, or null.
    static std::shared_ptr<GameSession> ReleaseSession(bool unload);

    // ---- The mission of the active session

    /// It is won or lost, and the player goes on to that mode; for noMode, to where the result of such a mission is shown. Only the first
    /// call for a mission counts. The reason is "restart" if he wants to begin again. For the request see MenuController::RequestOf.
    static void OnMissionComplete(bool win, MenuModes nextMode, const std::string& failReason, std::any request = {});

    /// See GameSession. False without a session, too.
    static bool ShowNamedSceneSection(std::string_view id, bool state);
    /// In the level, inactive objects included. Null without a session, too.
    static SceneObject* FindSessionObjectByName(std::string_view name);

    // ---- Told to every IGameSession

    static void OnMissionStart(SessionMission& mission);
    static void OnMissionEnd(SessionMission& mission);
    static void OnSessionReleaseBegin(GameSession& session);
    static void OnSessionReleaseEnd(GameSession& session);
    static void OnRoundStart(int round);
    static void OnRoundEnd(int round);

    void EachFrame() override;
    void EachFrameLate() override;

private:
    std::shared_ptr<GameSession> StartSession(std::shared_ptr<GameSession> session, std::shared_ptr<IProgress> progress,
                                              std::uint32_t assetIncludes, Callback<void(bool)> callback);
    Task<> StartSession_Async(std::shared_ptr<GameSession> session, std::shared_ptr<IProgress> progress, std::uint32_t assetIncludes,
                              Callback<void(bool)> callback, TaskHandle previousChange);

    TRANSIENT std::shared_ptr<GameSession> activeSession;
    TRANSIENT std::shared_ptr<GameSession> loadingSession;
    TRANSIENT std::shared_ptr<GameSession> pendingSession;
    TRANSIENT std::shared_ptr<GameSession> completedSession;
    std::uint32_t pendingSessionStartFlags = 0;
    TRANSIENT TaskHandle lastChange; ///< the last start or release
};
