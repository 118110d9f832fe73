// GameTimeManager.h: how fast the game runs, and parts of it.
#pragma once

#include <map>

#include "core/Singletons.h"
#include "engine/Hook.h"

/// Whoever slows something down has a context of his own. The scales of the global contexts multiply into that of the whole game; the
/// others are for those who ask.
class GameTimeManager : public MonoSingletonAuto<GameTimeManager>
{
    REFLECTED_OBJECT(GameTimeManager)

public:
    // The global contexts: the pause and cutscenes, the player's power, and the storming of a room.
    static constexpr std::string_view globalTimeContextID = "VantorTime";
    static constexpr std::string_view slowMoPowerTimeContextID = "SlowMoTime";
    static constexpr std::string_view slowMoBreachTimeContextID = "SlowMoBreach";
    // Others
    static constexpr std::string_view projectileTimeContextID = "ProjectileTime";
    static constexpr std::string_view projectileVFXTimeContextID = "ProjectileVFXTime";
    static constexpr std::string_view impactCameraTimeContextID = "ImpactCameraTime";

    /// When all others have done their part of the frame: the next one has the new speed.
    static constexpr int frameOrder = 10'000;

    // A context begins with a scale of 1 when it is first named.

    /// A negative scale counts as 0.
    void SetTimeScale(std::string_view context, float scale);
    /// All run as at the beginning, whoever has slowed them down.
    void ResetTimeScales();
    float TimeScale(std::string_view context) { return Context(context).timeScale; }
    /// Of this frame, in seconds.
    float DeltaTime(std::string_view context) { return Context(context).deltaTime; }

    /// Turns seconds of the game into real ones: 1 while it stands still.
    float TimeScalarReal() const { return ooTimeScale; }
    /// How much faster than the game the player is.
    static float TimeScalarPlayer() { return playerTimeScalar(); }
    static inline Hook<float()> playerTimeScalar{[] { return 1.f; }};

    void WhenCreated() override;
    void EachFrameLate() override;

private:
    struct TimeContext {
        bool isGlobal;
        float timeScale;
        float deltaTime;
    };

    TimeContext& Context(std::string_view name);

    std::map<std::string, TimeContext, std::less<>> contexts;
    float ooTimeScale = 1;
};
