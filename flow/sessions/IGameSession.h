// IGameSession.h: how services learn what becomes of a session and of its mission.
//
//     class DecalManager final : public MonoSingletonAuto<DecalManager>, public IGameSession { ... };
//     void DecalManager::OnMissionEnd(SessionMission&) { RemoveAll(); }
#pragma once

class GameSession;
class SessionMission;

/// GameSessionController calls these on every singleton that is an IGameSession. The order is that of SortWeight("IGameSession").
class IGameSession
{
public:
    virtual ~IGameSession() = default;

    virtual void OnMissionStart(SessionMission& /*mission*/) {}
    virtual void OnMissionEnd(SessionMission& /*mission*/) {}
    virtual void OnSessionStart(GameSession& /*session*/) {}
    /// The level is still there.
    virtual void OnSessionReleaseBegin(GameSession& /*session*/) {}
    virtual void OnSessionReleaseEnd(GameSession& /*session*/) {}
    /// Of a match.
    virtual void OnRoundStart(int /*round*/) {}
    virtual void OnRoundEnd(int /*round*/) {}
};
