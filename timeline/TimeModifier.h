// TimeModifier.h: a time of its own for an object and all below it.
#pragma once

#include "core/ObjectPool.h"

/// How time goes for an object. All in seconds.
class ITimeModifier
{
public:
    virtual ~ITimeModifier() = default;
    /// What has passed.
    virtual float GetLocalTime() const = 0;
    /// What has passed of the window, from its start.
    virtual float GetTime() const = 0;
    /// By how much the local time moves from one frame to the next.
    virtual float GetDeltaTime() const = 0;
};

/// Takes the time of the nearest modifier above it, in the end that of the whole game, and scales, delays, limits or repeats it. It moves
/// once per frame, when it is first asked for, or by itself with autoUpdate.
class TimeModifier : public Component, public ITimeModifier, public IPoolRecycleable
{
    REFLECTED_OBJECT(TimeModifier)

public:
    enum class DeltaTimeModes : std::uint8_t {
        Default,  ///< game time
        Realtime, ///< also while the game is paused
        Clamp     ///< game time, but a long frame counts as TimeManager::maximumDeltaTime
    };
    /// What happens beyond the window from clampStartTime to clampEndTime.
    enum class ClampModes : std::int8_t {
        NotSet = -1, ///< as Linear
        Linear,      ///< there is no end
        Clamp,
        Loop,
        PingPong ///< every second pass runs backwards
    };
    enum class InheritMethods : std::uint8_t {
        CombineParent, ///< it moves with the parent, by its own scale
        FromParent,    ///< its local time is the parent's time
        Local,         ///< it moves by the frame alone
        Managed        ///< it only moves by SetLocalTime
    };
    enum class UpdateMethods : std::uint8_t {
        Update,
        SetLocal ///< the time was set since the last frame
    };

    struct Decoded {
        float time;
        std::int32_t increments = 0; ///< how often the window was left behind: negative before its start
    };
    /// Maps a local time to the window.
    static Decoded DecodeTime(float startTime, float endTime, ClampModes mode, double localTime)
    {
        return mode <= ClampModes::Linear ? Decoded{static_cast<float>(startTime + localTime)}
                                          : DecodeWindow(startTime, endTime, mode, localTime);
    }
    /// How long the last frame was.
    static float DecodeDeltaTime(DeltaTimeModes mode);
    static float DecodeDeltaTime(float deltaTime, DeltaTimeModes mode);

    float timeScale = 1;
    float timeScaleRandom = 0; ///< up to this much is added to the scale
    float startDelay = 0;      ///< a negative one stands for a random delay of up to that length
    ClampModes clampMode = ClampModes::NotSet;
    bool autoUpdate = false; ///< it also moves in frames in which nobody asks
    DeltaTimeModes deltaTimeMode = DeltaTimeModes::Default;
    InheritMethods inheritMethod = InheritMethods::CombineParent;
    float clampStartTime = 0;
    float clampEndTime = 1;
    Ref<TimeModifier> parentTimeModifier; ///< if it isn't the nearest one above

    // What is read without CalculateValues is as of the last calculation.
    float GetLocalTime() const override { return static_cast<float>(localTime); }
    float GetTime() const override { return time; }
    float GetDeltaTime() const override { return deltaTime; }
    std::int32_t GetIncrements() const { return increments; }
    bool IsDelayed() const { return delayLeft > 0; }

    // While it runs, these are changed by the functions, which have it calculated anew.
    CALLABLE float GetTimeScale() const { return timeScale; }
    CALLABLE void SetTimeScale(float scale);
    void SetTimeScaleRandom(float range);
    ClampModes GetClampMode() const { return clampMode; }
    void SetClampMode(ClampModes mode);
    InheritMethods GetInheritMethod() const { return inheritMethod; }
    void SetInheritMethod(InheritMethods method);
    void SetAutoUpdate(bool update);
    /// It then runs by itself, also while the game is paused. Turned off again, it keeps running by itself.
    void EnableRealtimeUpdate(bool enable);

    /// From 0, where the window starts. The time stays there for the next frame.
    void SetLocalTime(float newLocalTime);
    /// While it is held, only SetLocalTime moves it.
    void SetHeld(bool hold);
    UpdateMethods GetUpdateMethod() const { return updateMethod; }
    void SetUpdateMethod(UpdateMethods method) { updateMethod = method; }

    /// Takes the other's settings and time.
    void Copy(const TimeModifier& other);
    /// Forgets the parent and all times.
    void Reset();
    /// Brings it up to date, and those above it.
    void CalculateValues();

    void WhenCreated() override;
    void WhenEnabled() override;
    void WhenDisabled() override;
    void PoolObject_Start() override;
    void PoolObject_OnDestroy() override;

private:
    template<class T>
    friend class UpdateList;

    static Decoded DecodeWindow(float startTime, float endTime, ClampModes mode, double localTime);
    /// The time manager calls this in each frame.
    void DoUpdate();
    bool IsUpToDate(std::int32_t frame) const { return delayLeft > 0 || (calculatedFrame == frame && !isOutdated); }
    void Calculate(std::int32_t frame);
    TimeModifier* FindParent();

    UpdateMethods updateMethod = UpdateMethods::Update;
    bool isHeld = false;
    bool holdsTime = true;  ///< the next calculation without a parent doesn't move it
    bool isOutdated = true; ///< it must be calculated again, even in the same frame
    std::int32_t calculatedFrame = -1;
    std::int32_t updatePlace = -1; ///< see UpdateList
    float scaleOffset = 0;         ///< the random part of the scale
    float delayLeft = 0;
    double localTime = 0; ///< a float would stutter after some hours
    float time = 0;
    float deltaTime = 0;
    std::int32_t increments = 0;
    Ref<TimeModifier> foundParent;
};

/// The time of one object, for whoever asks in each frame: it remembers where the modifier was found.
class TimeModifierRef
{
public:
    /// Up to date. That of the nearest modifier, at the object or above it, or else of the whole game.
    ITimeModifier& GetTimeModifier(const SceneObject& object);
    ITimeModifier& GetTimeModifier(const Component& component) { return GetTimeModifier(component.GetSceneObject()); }
    /// The object may have come below another modifier.
    void Reset() { timeModifier = nullptr; }

private:
    Ref<TimeModifier> timeModifier;
};
