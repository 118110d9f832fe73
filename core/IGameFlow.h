// IGameFlow.h: how services take part in the game's boots. There is one when the program starts, and one after each restart.
//
//     class FriendManager : public MonoSingletonAuto<FriendManager>, public IGameFlow { ... };
//     Task<> FriendManager::OnProfileReady(int) { co_await LoadFriends(); }
#pragma once

#include "engine/Task.h"

struct RestartReason;

/// The shell calls these on every singleton that is an IGameFlow, in the order in which they were made, and waits for each one's task
/// before it calls the next. Boots count from 0.
class IGameFlow
{
public:
    virtual ~IGameFlow() = default;

    virtual Task<> OnBootStart(int bootCount);
    /// The boot begins again after a failure. The first attempt was 0, so this is at least 1.
    virtual Task<> OnBootRetry(int attempt);
    virtual void OnBootComplete(int /*bootCount*/) {}
    /// Before the login, when only the server's settings of an earlier run are known. Only in the first boot.
    virtual Task<> OnEarlyTweakLoaded();
    /// The server's settings have arrived.
    virtual void OnTweakLoaded() {}
    /// Those that may change in a running game have arrived again.
    virtual Task<> OnHotTweakReload();
    /// The player is logged in.
    virtual Task<> OnProfileReady(int bootCount);
    virtual void OnScheduleRestart(const RestartReason& /*reason*/) {}
};
