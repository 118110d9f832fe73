// AudioListenerManager.h: the player's ears, which go from camera to camera.
#pragma once

#include "core/Singletons.h"
#include "engine/sound/AudioComponents.h"
#include "flow/sessions/IGameSession.h"

/// Where the player may hear from, such as a camera. Of all that are enabled the one with the highest priority counts, and of equal ones
/// that which was enabled last.
class AudioListenerProxy final : public Component
{
    REFLECTED_OBJECT(AudioListenerProxy)

public:
    std::int32_t listenerPriority = 0;

    void WhenEnabled() override;
    void WhenDisabled() override;
};

class AudioListenerManager final : public MonoSingletonAuto<AudioListenerManager>, public IGameSession
{
    REFLECTED_OBJECT(AudioListenerManager)

public:
    /// Late: after the last camera has moved, and before what listens there.
    static constexpr int frameOrder = AudioListener::frameOrder - 1;

    void AddListenerProxy(AudioListenerProxy& proxy);
    void RemoveListenerProxy(AudioListenerProxy& proxy);
    /// They hear of the beginning of a session, and that it's about to be released.
    void AddSessionListener(IGameSession& listener) { sessionListeners.emplace_back(&listener); }
    void RemoveSessionListener(IGameSession& listener) { std::erase(sessionListeners, &listener); }

    void OnCreate() override;
    void EachFrameLate() override;
    void OnSessionStart(GameSession& session) override;
    void OnSessionReleaseBegin(GameSession& session) override;

private:
    std::vector<Ref<AudioListenerProxy>> listenerProxies; ///< the one that counts is the first
    std::vector<Ref<IGameSession>> sessionListeners;
};

/// Lets the SoundTriggers beside it sound from the beginning of each session to its end.
class AudioSessionListener final : public Component, public IGameSession
{
    REFLECTED_OBJECT(AudioSessionListener)

public:
    void WhenEnabled() override;
    void WhenDisabled() override;
    void OnSessionStart(GameSession& session) override;
    void OnSessionReleaseBegin(GameSession& session) override;

private:
    void EnableTriggers(bool enable) const;
};
