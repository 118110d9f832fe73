#include "timeline/GameTimeManager.h"

#include "engine/Time.h"

namespace
{

/// Of this frame, in seconds. One that took as long as a call doesn't count in full, as for the game's time.
float GetRealDelta()
{
    return std::min(Time::unscaledDelta, Time::maximumDelta);
}

} // namespace

void GameTimeManager::SetTimeScale(std::string_view context, float scale)
{
    TimeContext& changed = Context(context);
    changed.timeScale = std::max(scale, 0.f);
    changed.deltaTime = GetRealDelta() * changed.timeScale;
}

GameTimeManager::TimeContext& GameTimeManager::Context(std::string_view name)
{
    const auto found = contexts.find(name);
    if (found != contexts.end())
        return found->second;
    const bool isGlobal = name == globalTimeContextID || name == slowMoPowerTimeContextID || name == slowMoBreachTimeContextID;
    return contexts.emplace(name, TimeContext{.isGlobal = isGlobal, .timeScale = 1, .deltaTime = Time::delta}).first->second;
}

void GameTimeManager::ResetTimeScales()
{
    for (auto& [name, context] : contexts)
        context.timeScale = 1;
    SetTimeScale(projectileVFXTimeContextID, 0.1f);
}

void GameTimeManager::WhenCreated()
{
    ResetTimeScales();
}

void GameTimeManager::EachFrameLate()
{
    bool hasGlobal = false;
    float timeScale = 1;
    for (auto& [name, context] : contexts) {
        context.deltaTime = GetRealDelta() * context.timeScale;
        if (context.isGlobal) {
            hasGlobal = true;
            timeScale *= context.timeScale;
        }
    }
    if (!hasGlobal)
        return; // Nobody here has a say yet, but somebody else may have set the speed.
    ooTimeScale = timeScale == 0 ? 1 : 1 / timeScale;
    Time::scale = timeScale;
    Time::fixedStep = std::max(0.02f * std::min(timeScale, 1.f), 0.002f); // Slow motion has as many steps in a frame.
}

#include "timeline/GameTimeManager.described.h"
