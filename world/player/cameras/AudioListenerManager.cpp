/*
 * Puts the one AudioListener where the best enabled proxy is, and tells others when a session
 * starts or is about to be released. Proxies and session listeners sign up as they are enabled and
 * leave as they are disabled. The proxies are kept sorted, so each late frame only copies the
 * place and rotation of the first.
 */
#include "world/player/cameras/AudioListenerManager.h"

#include "core/Helper.h"

namespace
{

const ServiceRegistration<AudioListenerManager> ears;

} // namespace

void AudioListenerProxy::WhenEnabled()
{
    AudioListenerManager::Instance()->AddListenerProxy(*this);
}

void AudioListenerProxy::WhenDisabled()
{
    // The manager may be gone before its proxies; then there is no list to leave.
    if (AudioListenerManager* manager = AudioListenerManager::NullableInstance())
        manager->RemoveListenerProxy(*this);
}

void AudioListenerManager::OnCreate()
{
    Helper::GetOrAddComponent<AudioListener>(GetSceneObject());
}

void AudioListenerManager::AddListenerProxy(AudioListenerProxy& proxy)
{
    // Goes in before the first of equal or lower priority: a new 3 among 5, 3 and 1 lands right
    // after the 5. The order is made only here, so a priority changed later counts once the proxy
    // is enabled again.
    const auto isBelow = [&](const AudioListenerProxy* other) { return !other || other->listenerPriority <= proxy.listenerPriority; };
    listenerProxies.insert(std::ranges::find_if(listenerProxies, isBelow), &proxy);
}

void AudioListenerManager::RemoveListenerProxy(AudioListenerProxy& proxy)
{
    std::erase(listenerProxies, &proxy);
}

void AudioListenerManager::EachFrameLate()
{
    const AudioListenerProxy* best = listenerProxies.empty() ? nullptr : listenerProxies.front().Get();
    // Without a proxy the ears rest at the origin, unrotated.
    GetTransform().SetPosition(best ? best->GetTransform().GetPosition() : Vector3::zero);
    GetTransform().SetRotation(best ? best->GetTransform().GetRotation() : Quaternion::identity);
}

void AudioListenerManager::OnSessionStart(GameSession& session)
{
    // Goes through a copy, as a listener may add or remove listeners while it's being told, which
    // would upset a loop over the list itself.
    for (const Ref<IGameSession>& listener : std::vector(sessionListeners))
        if (listener)
            listener->OnSessionStart(session);
}

void AudioListenerManager::OnSessionReleaseBegin(GameSession& session)
{
    for (const Ref<IGameSession>& listener : std::vector(sessionListeners))
        if (listener)
            listener->OnSessionReleaseBegin(session);
}

void AudioSessionListener::WhenEnabled()
{
    AudioListenerManager::Instance()->AddSessionListener(*this);
}

void AudioSessionListener::WhenDisabled()
{
    if (AudioListenerManager* manager = AudioListenerManager::NullableInstance())
        manager->RemoveSessionListener(*this);
}

void AudioSessionListener::OnSessionStart(GameSession& /*session*/)
{
    EnableTriggers(true);
}

void AudioSessionListener::OnSessionReleaseBegin(GameSession& /*session*/)
{
    EnableTriggers(false);
}

void AudioSessionListener::EnableTriggers(bool enable) const
{
    // Reaches only the triggers on this very object, and switches the components, not the object.
    for (Component* component : GetSceneObject().GetComponents())
        if (auto* trigger = CastTo<SoundTrigger>(component))
            trigger->SetEnabled(enable);
}

#include "world/player/cameras/AudioListenerManager.described.h"
