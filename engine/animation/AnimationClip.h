// AnimationClip.h: how the bones of a figure, and anything else about it, change over time.
#pragma once

#include "engine/AnimationCurve.h"
#include "engine/Map.h"
#include "engine/Math.h"
#include "engine/Object.h"

/// Calls a CALLABLE method of the components beside the animator. It is given what it takes: the text, the integer, the number, the
/// whole event or nothing.
struct AnimationEvent {
    REFLECTED(AnimationEvent)

    float time = 0; ///< in seconds
    std::string method;
    std::string text;
    std::int32_t integer = 0;
    float number = 0;
};

/// How a clip is stored, as JSON. Between its keys a value moves smoothly, and never beyond them.
struct AnimationClipData {
    REFLECTED(AnimationClipData)

    struct Key {
        REFLECTED(Key)

        float time = 0; ///< in seconds
        Vector3 value;
    };
    /// A list without keys leaves that part of the bone alone.
    struct Track {
        REFLECTED(Track)

        std::string bone;           ///< the name of a transform below the animator, or the end of its path: "Arm/Hand"
        std::vector<Key> rotations; ///< in degrees: see Quaternion::Euler. Less than half a turn between two keys
        std::vector<Key> positions;
        std::vector<Key> scales;
    };

    float length = 0; ///< in seconds; 0 means up to the last key or event
    bool isLooping = false;
    std::vector<Track> tracks;
    Track way;                                   ///< of the figure itself, from where it was when the clip began
    Map<std::string, AnimationCurve> parameters; ///< of the animator, by name
    /// "Muzzle/Light.intensity" is a property or field of the component Light on the object Muzzle; without a path, of one beside the
    /// animator. SceneObject.active shows and hides an object.
    Map<std::string, AnimationCurve> members;
    std::vector<AnimationEvent> events;
};

/// Made ready to be mixed with others: each bone has a value for every thirtieth of a second.
class AnimationClip final : public Object
{
    REFLECTED_OBJECT(AnimationClip)

public:
    /// One after the other, all values of the same moment stand together.
    template<class T>
    struct Frames {
        std::vector<std::string> bones;
        std::vector<T> values;
    };
    /// Quaternions of four bones, whose parts the processor computes at once.
    struct FourRotations {
        using Floats [[gnu::vector_size(16)]] = float;
        Floats x, y, z, w;
    };
    struct Curve {
        std::string target; ///< a parameter or, with a dot, a member
        AnimationCurve curve;
    };
    struct Pose {
        Vector3 position;
        Quaternion rotation;
    };

    /// Throws std::runtime_error for damaged data.
    void FromJson(const JsonValue& json);
    void Set(const AnimationClipData& data);

    float GetLength() const { return length; } ///< in seconds, never 0
    bool IsLooping() const { return isLooping; }

    /// Neighbours in time lie on the same side. Each moment has as many fours as its bones need; the last may have places left.
    const Frames<FourRotations>& GetRotations() const { return rotations; }
    const Frames<Vector3>& GetPositions() const { return positions; }
    const Frames<Vector3>& GetScales() const { return scales; }
    const std::vector<Curve>& GetCurves() const { return curves; }
    /// In the order of their times.
    const std::vector<AnimationEvent>& GetEvents() const { return events; }

    /// Between which frames a moment lies, given as a part of the length, and how far it is from the first to the second.
    struct Moment {
        std::size_t frame;
        float part;
    };
    Moment FindMoment(float time) const
    {
        const float place = std::clamp(time, 0.f, 1.f) * static_cast<float>(intervals);
        const int frame = std::min(static_cast<int>(place), intervals - 1);
        return {static_cast<std::size_t>(frame), place - static_cast<float>(frame)};
    }
    bool HasWay() const { return !way.empty(); }
    /// How the figure moves from one time to another, as seen from where it is at the first. Both count the runs of a looping clip: 2.5 is
    /// in the middle of the third.
    Pose GetMotion(double from, double to) const;

private:
    Pose GetWay(float time) const;

    float length = 1;
    bool isLooping = false;
    int intervals = 1; ///< between the frames
    Frames<FourRotations> rotations;
    Frames<Vector3> positions;
    Frames<Vector3> scales;
    std::vector<Pose> way;
    std::vector<Curve> curves;
    std::vector<AnimationEvent> events;
};
