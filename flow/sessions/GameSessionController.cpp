#include "flow/sessions/GameSessionController.h"

#include "core/WaitingMark.h"
#include "engine/physics/Physics.h"
#include "flow/sessions/GameSession.h"

namespace
{

void Broadcast(auto function)
{
    SingletonGlobals::Broadcast<IGameSession>(function, "IGameSession");
}

} // namespace

std::shared_ptr<GameSession> GameSessionController::StartSession(std::shared_ptr<GameSession> session, std::shared_ptr<IProgress> progress,
                                                                 Callback<void(bool)> callback)
{
    Instance()->StartCoroutine(Instance()->StartSession_Async(session, std::move(progress), GameSession::includeAll, std::move(callback)));
    return session;
}

std::shared_ptr<GameSession> GameSessionController::StartSession(std::shared_ptr<GameSession> session, std::shared_ptr<IProgress> progress,
                                                                 std::uint32_t assetIncludes)
{
    Instance()->StartCoroutine(Instance()->StartSession_Async(session, std::move(progress), assetIncludes, {}));
    return session;
}

Task<> GameSessionController::StartSession_Async(std::shared_ptr<GameSession> session, std::shared_ptr<IProgress> progress,
                                                 std::uint32_t assetIncludes, Callback<void(bool)> callback)
{
    {
        const WaitingMark waiting(session);
        const std::shared_ptr<GameSession> previous = std::exchange(activeSession, nullptr);
        const bool goesOn = session == previous;
        completedSession = goesOn ? nullptr : previous;
        if (completedSession) {
            completedSession->Release(false);
            co_await completedSession;
        }
        loadingSession = session;
        co_await session->Start(std::move(progress), assetIncludes, goesOn);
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
    if (const auto next = std::exchange(Instance()->pendingSession, nullptr))
        return StartSession(next, std::move(progress), Instance()->pendingSessionStartFlags);
    return std::make_shared<ZubYieldInstruction>("GSEmpty");
}

bool GameSessionController::WaitForPendingSession()
{
    return PendingSession() && ActiveSession() && GameSession::WaitForNextSession(*PendingSession());
}

void GameSessionController::ReleaseSession(bool unload)
{
    if (const auto session = std::exchange(Instance()->activeSession, nullptr))
        session->Release(unload);
}

void GameSessionController::OnMissionStart(SessionMission& mission)
{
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
