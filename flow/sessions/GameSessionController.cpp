/*
 * Holds the active, loading, pending and completed sessions and lets their changes happen one
 * after another. Starts and releases both leave their task in lastChange, and a new start waits
 * for the task it finds there before it touches any session. While a start runs, the session is in
 * loadingSession and activeSession is null; it becomes active when its loading has ended. The end
 * of a mission is checked and decided here, then handed to the session. Events are broadcast to
 * the IGameSession listeners, and the frame calls go to the active session alone.
 */
#include "flow/sessions/GameSessionController.h"

#include "content/GameAssetManager.h"
#include "core/Helper.h"
#include "core/WaitingMark.h"
#include "engine/physics/Physics.h"
#include "flow/FlowServices.h"
#include "flow/sessions/GameSession.h"
#include "flow/sessions/MissionOutcome.h"
#include "flow/sessions/SessionMission.h"
#include "sceneio/layouts/SceneDeserializer.h"

namespace
{

void Broadcast(auto function)
{
    SingletonGlobals::Broadcast<IGameSession>(function, "IGameSession");
}

} // namespace

// ---- Starts and releases

std::shared_ptr<GameSession> GameSessionController::StartSession(std::shared_ptr<GameSession> session, std::shared_ptr<IProgress> progress,
                                                                 Callback<void(bool)> callback)
{
    return Instance()->StartSession(std::move(session), std::move(progress), GameSession::includeAll, std::move(callback));
}

std::shared_ptr<GameSession> GameSessionController::StartSession(std::shared_ptr<GameSession> session, std::shared_ptr<IProgress> progress,
                                                                 std::uint32_t assetIncludes)
{
    return Instance()->StartSession(std::move(session), std::move(progress), assetIncludes, {});
}

std::shared_ptr<GameSession> GameSessionController::StartSession(std::shared_ptr<GameSession> session, std::shared_ptr<IProgress> progress,
                                                                 std::uint32_t assetIncludes, Callback<void(bool)> callback)
{
    session->SetWaiting();
    // The old lastChange is passed along before the new task replaces it, which makes a chain: of
    // three quick starts A, B and C, B waits for A and C waits for B.
    lastChange = StartCoroutine(StartSession_Async(session, std::move(progress), assetIncludes, std::move(callback), lastChange));
    return session;
}

Task<> GameSessionController::StartSession_Async(std::shared_ptr<GameSession> session, std::shared_ptr<IProgress> progress,
                                                 std::uint32_t assetIncludes, Callback<void(bool)> callback, TaskHandle previousChange)
{
    while (previousChange.IsRunning()) // There is one level at a time.
        co_await NextFrame{};
    {
        const WaitingMark waiting(session);
        // Emptied for the whole change, so ActiveSession() gives null and EachFrame updates
        // nothing until the new session is in place.
        const auto previous = std::exchange(activeSession, nullptr);
        // The same session goes on only if it is loaded. If its last start broke off with an
        // error, it is loaded from the beginning.
        const bool goesOn = session == previous && session->IsLoaded();
        loadingSession = session;
        // Starting a session again leaves this null, so it isn't released below and its level and
        // scenario can be kept.
        completedSession = session == previous ? nullptr : previous;
        if (completedSession) {
            // The release has to be finished before the new session loads, hence the wait. False
            // leaves the level loaded.
            completedSession->Release(false);
            co_await completedSession;
        }
        SceneDeserializer::DestroyCachedLayout();
        co_await session->Start(std::move(progress), assetIncludes, goesOn);
        // Start catches the errors of loading itself, so this line is also reached after a failed
        // one. The session then becomes active all the same, but OnSessionStart isn't broadcast.
        activeSession = session;
        loadingSession = nullptr;
    }
    if (!session->Error())
        Broadcast([&](IGameSession& listener) { listener.OnSessionStart(*session); });
    if (callback)
        callback(true);
}

void GameSessionController::SetNextSession(std::shared_ptr<GameSession> session)
{
    SetNextSession(std::move(session), GameSession::includeAll);
}

void GameSessionController::SetNextSession(std::shared_ptr<GameSession> session, std::uint32_t assetIncludes)
{
    Instance()->pendingSession = std::move(session);
    Instance()->pendingSessionStartFlags = assetIncludes;
}

std::shared_ptr<ZubYieldInstruction> GameSessionController::ProcessPendingSession(std::shared_ptr<IProgress> progress)
{
    // Taken out before the start, so a second call finds nothing pending and doesn't start the
    // session twice. The flags stay behind, but they are read only along with a pending session.
    if (const auto next = std::exchange(Instance()->pendingSession, nullptr))
        return StartSession(next, std::move(progress), Instance()->pendingSessionStartFlags);
    return std::make_shared<ZubYieldInstruction>("GSEmpty");
}

bool GameSessionController::WaitForPendingSession()
{
    return PendingSession() && ActiveSession() && GameSession::WaitForNextSession(*PendingSession());
}

std::shared_ptr<GameSession> GameSessionController::ReleaseSession(bool unload)
{
    GameSessionController& sessions = *Instance();
    auto session = std::exchange(sessions.activeSession, nullptr);
    // A loading session is taken only when no change is running, that is, when its start was
    // stopped halfway. During a running start this method finds neither session and returns null,
    // and the start goes on undisturbed.
    if (!session && !sessions.lastChange.IsRunning())
        session = std::exchange(sessions.loadingSession, nullptr);
    if (session)
        sessions.lastChange = session->Release(unload);
    return session;
}

void GameSessionController::OnMissionComplete(bool win, MenuModes nextMode, const std::string& failReason, std::any request)
{
    const std::shared_ptr<GameSession> session = ActiveSession();
    const std::shared_ptr<SessionMission> mission = session ? session->MissionInstance() : nullptr;
    if (!mission) {
        Log::Error("END MISSION - NO MISSION SPECIFIED!");
        return;
    }
    // The exchange sets the flag and returns its old value: the first call sees false and passes,
    // while a second one sees true and leaves before anything is broadcast or ended.
    if (std::exchange(mission->missionEnding, true)) {
        Log::Warning("MULTIPLE CALLS TO EndMission()");
        return;
    }
    // Listeners hear this before failReason is stored and before the session ends the mission.
    FlowServices::missionCompleting->Broadcast("missionCompleting");
    mission->failReason = failReason;
    if (failReason == "restart")
        mission->showMissionComplete = false;
    MissionOutcome outcome{win, nextMode, std::move(request)};
    // Without a given mode the whole outcome is replaced, win and request included, so the
    // caller's request counts only together with an explicit mode.
    if (nextMode == MenuModes::noMode)
        outcome = MissionOutcome::Decide(*session, *mission, win);
    mission->OnMissionCompleteStarted(outcome.win, outcome.nextMode);
    session->EndMission(outcome.win, outcome.nextMode, std::move(outcome.request));
}

SceneObject* GameSessionController::FindSessionObjectByName(std::string_view name)
{
    // NullableInstance() is asked first, so the session getters, which go through Instance(), are
    // reached only if there is a controller.
    const bool isPlayed = NullableInstance() && (ActiveSession() || LoadingSession());
    const Scene* level = isPlayed ? GameAssetManager::Instance()->LevelScene() : nullptr;
    // Without a level the span is empty and the loop is skipped. The roots are searched in order,
    // so of several objects with the same name the one below the earliest root is found.
    for (const Transform* root : level ? level->GetRoots() : std::span<Transform* const>())
        if (SceneObject* found = Helper::FindInChildren(&root->GetSceneObject(), name))
            return found;
    return nullptr;
}

bool GameSessionController::ShowNamedSceneSection(std::string_view id, bool state)
{
    return (ActiveSession() || LoadingSession()) && GameSession::ShowNamedSceneSection(id, state);
}

// ---- Told to every IGameSession

void GameSessionController::OnMissionStart(SessionMission& mission)
{
    // Switched on before the broadcast, so listeners already find the physics running.
    Physics::isRunning = true;
    Broadcast([&](IGameSession& listener) { listener.OnMissionStart(mission); });
}

void GameSessionController::OnMissionEnd(SessionMission& mission)
{
    Broadcast([&](IGameSession& listener) { listener.OnMissionEnd(mission); });
}

void GameSessionController::OnSessionReleaseBegin(GameSession& session)
{
    Broadcast([&](IGameSession& listener) { listener.OnSessionReleaseBegin(session); });
}

void GameSessionController::OnSessionReleaseEnd(GameSession& session)
{
    Broadcast([&](IGameSession& listener) { listener.OnSessionReleaseEnd(session); });
}

void GameSessionController::OnRoundStart(int round)
{
    Broadcast([&](IGameSession& listener) { listener.OnRoundStart(round); });
}

void GameSessionController::OnRoundEnd(int round)
{
    Broadcast([&](IGameSession& listener) { listener.OnRoundEnd(round); });
}

void GameSessionController::EachFrame()
{
    if (activeSession)
        activeSession->UpdateSession();
}

void GameSessionController::EachFrameLate()
{
    if (activeSession)
        activeSession->LateUpdateSession();
}

#include "flow/sessions/GameSessionController.described.h"
