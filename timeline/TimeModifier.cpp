/*
 * Gives each object a time of its own, which follows a parent modifier or the manager's clock.
 * Setters mostly just mark the values as outdated; Calculate then brings the parent up to date
 * first, moves localTime at most once per frame and maps it into the window from clampStartTime to
 * clampEndTime. It is reached by the manager's updates, by SetLocalTime, or by whoever asks
 * through a TimeModifierRef.
 */
#include "timeline/TimeModifier.h"

#include "core/Rand.h"
#include "timeline/TimeManager.h"

TimeModifier::Decoded TimeModifier::DecodeWindow(float startTime, float endTime, ClampModes mode, double localTime)
{
    // localTime counts from the start of the window. An empty or reversed window, or NaN, yields
    // its start, which also keeps the bounds of std::clamp in order.
    const double length = static_cast<double>(endTime) - startTime;
    if (!(length > 0))
        return {startTime};
    if (mode == ClampModes::Clamp)
        return {std::clamp(static_cast<float>(startTime + localTime), startTime, endTime)};

    constexpr double mostIncrements = std::numeric_limits<std::int32_t>::max();
    // Rounding down keeps the rest positive for negative times too. In a window from 2 to 5, a
    // localTime of 7 is 2 passes and a rest of 1, so 3; with PingPong, -1 is pass -1 with a rest
    // of 2, so 5 - 2 = 3.
    const double passes = std::floor(localTime / length);
    const double rest = localTime - length * passes;
    // Converting a double that doesn't fit into the integer would be undefined.
    const auto increments = static_cast<std::int32_t>(std::clamp(passes, -mostIncrements, mostIncrements));
    if (mode == ClampModes::PingPong && increments % 2 != 0)
        return {static_cast<float>(endTime - rest), increments};
    return {std::min(static_cast<float>(startTime + rest), std::nextafter(endTime, startTime)), increments}; // Never rounded up to the end.
}

float TimeModifier::DecodeDeltaTime(DeltaTimeModes mode)
{
    return mode == DeltaTimeModes::Realtime ? TimeManager::GetRealtimeDeltaTime() : DecodeDeltaTime(TimeManager::GetDeltaTime(), mode);
}

float TimeModifier::DecodeDeltaTime(float deltaTime, DeltaTimeModes mode)
{
    // With a maximum of 1/15, a frame of 0.2 seconds counts as about 0.067. Negative lengths pass
    // unchanged.
    return mode == DeltaTimeModes::Clamp ? std::min<float>(deltaTime, TimeManager::maximumDeltaTime) : deltaTime;
}

void TimeModifier::SetTimeScale(float scale)
{
    // |= keeps a mark that an earlier change has left.
    isOutdated |= scale != std::exchange(timeScale, scale);
}

void TimeModifier::SetTimeScaleRandom(float range)
{
    // The same range keeps the offset already drawn, so repeated calls don't make the speed jump.
    if (range == std::exchange(timeScaleRandom, range))
        return;
    scaleOffset = Rand::RandomFastFloat(range);
    isOutdated = true;
}

void TimeModifier::SetClampMode(ClampModes mode)
{
    isOutdated |= mode != std::exchange(clampMode, mode);
}

void TimeModifier::SetInheritMethod(InheritMethods method)
{
    inheritMethod = method;
    isOutdated = true;
}

void TimeModifier::SetAutoUpdate(bool update)
{
    autoUpdate = update;
    // While disabled, only the wish is kept; WhenEnabled acts on it.
    TimeManager::SetTimeModifierUpdateState(*this, update && IsActiveAndEnabled());
}

void TimeModifier::EnableRealtimeUpdate(bool enable)
{
    deltaTimeMode = enable ? DeltaTimeModes::Realtime : DeltaTimeModes::Default;
    // Calculate reads the real clock only without a parent. Switching back leaves the method
    // Local.
    if (enable)
        SetInheritMethod(InheritMethods::Local);
}

void TimeModifier::SetLocalTime(float newLocalTime)
{
    localTime = newLocalTime;
    // With no delta left and holdsTime set, the calculation below keeps exactly this time, unless
    // the method is FromParent, which takes the parent's.
    deltaTime = 0;
    updateMethod = UpdateMethods::SetLocal;
    holdsTime = isOutdated = true;
    CalculateValues();
}

void TimeModifier::SetHeld(bool hold)
{
    // inheritMethod stays as it is, so letting go restores it.
    isHeld = hold;
    isOutdated = true;
}

void TimeModifier::Copy(const TimeModifier& other)
{
    timeScale = other.timeScale;
    timeScaleRandom = other.timeScaleRandom;
    scaleOffset = other.scaleOffset;
    startDelay = other.startDelay;
    delayLeft = other.delayLeft;
    clampMode = other.clampMode;
    clampStartTime = other.clampStartTime;
    clampEndTime = other.clampEndTime;
    parentTimeModifier = other.parentTimeModifier;
    foundParent = other.foundParent;
    inheritMethod = other.inheritMethod;
    // After the settings, because it calculates with them at once, and before updateMethod, which
    // it overwrites. Delta mode, auto update and the held state are not copied.
    SetLocalTime(other.GetLocalTime());
    updateMethod = other.updateMethod;
}

void TimeModifier::Reset()
{
    // Scale and window stay. The next calculation that needs a parent searches again.
    parentTimeModifier = foundParent = nullptr;
    localTime = time = deltaTime = 0;
    increments = 0;
}

void TimeModifier::CalculateValues()
{
    // The number of the manager's last reading, so until its next turn this still counts as the
    // same frame.
    const std::int32_t frame = TimeManager::GetFrameCount();
    if (!IsUpToDate(frame))
        Calculate(frame);
}

void TimeModifier::Calculate(std::int32_t frame)
{
    const bool isNewFrame = std::exchange(calculatedFrame, frame) != frame;
    isOutdated = false;

    // Managed puts deltaTime to 0 before it could be added below, so localTime rests.
    const InheritMethods method = isHeld ? InheritMethods::Managed : inheritMethod;
    if (method == InheritMethods::Managed) {
        holdsTime = true;
        deltaTime = 0;
    }
    TimeModifier* parent = nullptr;
    if (method != InheritMethods::Local) {
        // A parent that was set goes before one found earlier; the search comes last.
        parent = parentTimeModifier;
        if (!parent)
            parent = foundParent;
        if (!parent)
            foundParent = parent = FindParent();
    }
    // Changed settings count at once, but a frame moves the time only once.
    if (parent) {
        // Goes up the whole chain as needed, so that the parent's delta belongs to this frame.
        if (!parent->IsUpToDate(frame))
            parent->Calculate(frame);
        if (method == InheritMethods::FromParent) {
            localTime = parent->time;
            deltaTime = DecodeDeltaTime(parent->deltaTime, deltaTimeMode);
        } else {
            // This adds the delta of the calculation before; the new one below counts from the
            // next frame.
            if (isNewFrame)
                localTime += deltaTime;
            deltaTime = DecodeDeltaTime((timeScale + scaleOffset) * parent->deltaTime, deltaTimeMode);
        }
    } else {
        // The hold lasts for one calculation, then time runs again.
        if (!std::exchange(holdsTime, false)) {
            deltaTime = (timeScale + scaleOffset) * DecodeDeltaTime(deltaTimeMode);
            if (isNewFrame)
                localTime += deltaTime;
        }
        // Nothing was found above. This time the clock itself served; from the next calculation on
        // the root is the parent.
        if (method != InheritMethods::Local)
            foundParent = TimeManager::RootTimeModifier();
    }

    const Decoded decoded = DecodeTime(clampStartTime, clampEndTime, clampMode, localTime);
    time = decoded.time;
    increments = decoded.increments;
    // Otherwise localTime would run on beyond the window, and a negative scale would first have to
    // win that back. From 2 to 5 it stays within 0 and 3.
    if (clampMode == ClampModes::Clamp)
        localTime = std::clamp<double>(localTime, 0, std::max(clampEndTime - clampStartTime, 0.f));
}

TimeModifier* TimeModifier::FindParent()
{
    // Starting at the object itself would find this very modifier.
    const Transform* above = GetTransform().GetParent();
    return above ? above->GetSceneObject().GetComponentInParent<TimeModifier>(true) : nullptr;
}

void TimeModifier::DoUpdate()
{
    // The update that uses up the delay doesn't calculate yet: 0.05 seconds at 0.02 a frame take
    // three updates. After SetLocalTime one update is left out, as it has already calculated.
    if (delayLeft > 0)
        delayLeft = std::max(delayLeft - DecodeDeltaTime(deltaTimeMode), 0.f);
    else if (std::exchange(updateMethod, UpdateMethods::Update) != UpdateMethods::SetLocal)
        CalculateValues();
}

void TimeModifier::WhenCreated()
{
    scaleOffset = Rand::RandomFastFloat(timeScaleRandom);
    // A negative startDelay is the range for a random one.
    delayLeft = startDelay < 0 ? Rand::RandomFastFloat(-startDelay) : startDelay;
    holdsTime = isOutdated = true;
    // A stored mode hasn't gone through the setter, which also makes the method Local.
    if (deltaTimeMode == DeltaTimeModes::Realtime)
        EnableRealtimeUpdate(true);
}

void TimeModifier::WhenEnabled()
{
    if (autoUpdate)
        TimeManager::SetTimeModifierUpdateState(*this, true);
}

void TimeModifier::WhenDisabled()
{
    // Without asking for autoUpdate, so that the list never keeps a disabled one.
    TimeManager::SetTimeModifierUpdateState(*this, false);
}

void TimeModifier::PoolObject_Start()
{
    // A reused object draws its offset and delay anew. The qualified name calls this version even
    // if a derived class overrides it.
    TimeModifier::WhenCreated();
}

void TimeModifier::PoolObject_OnDestroy()
{
    Reset(); // Not when it is handed out: by then a timeline may have begun a range.
}

ITimeModifier& TimeModifierRef::GetTimeModifier(const SceneObject& object)
{
    /// The clock itself, for those who still ask while the program ends.
    class TimeModifierRoot final : public ITimeModifier
    {
        float GetLocalTime() const override { return TimeManager::GetTime(); }
        float GetTime() const override { return TimeManager::GetTime(); }
        float GetDeltaTime() const override { return TimeManager::GetDeltaTime(); }
    };
    // Static, because a reference to it is returned.
    static TimeModifierRoot clock;

    // What is found is kept, so the search isn't repeated for each question.
    if (!timeModifier)
        timeModifier = object.GetComponentInParent<TimeModifier>(true);
    if (!timeModifier)
        timeModifier = TimeManager::RootTimeModifier();
    if (!timeModifier)
        return clock;
    // Even a modifier that isn't updated automatically thus answers with current values.
    timeModifier->CalculateValues();
    return *timeModifier;
}

#include "timeline/TimeModifier.described.h"
