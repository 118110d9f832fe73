// TimelineTarget.h: the value that an animated property changes.
#pragma once

#include "engine/Math.h"
#include "engine/Ref.h"
#include "engine/graphics/ShaderValues.h"

class TimelineThread;
struct TimelineAnimationProperty;

/// A field or property of an object, or a value of a material, as up to four numbers.
class TimelineTarget
{
public:
    using Numbers = std::array<float, 4>;

    TimelineTarget() = default;
    /// Follows the path of the animation. It leads nowhere while an object on the way is missing.
    TimelineTarget(const TimelineAnimationProperty& animation, TimelineThread& thread);

    /// Until its object is gone.
    bool Exists() const { return owner.Get(); }
    /// How many of the numbers count.
    std::size_t GetSize() const { return size; }
    Numbers Read();
    void Write(const Numbers& numbers);

private:
    enum class Form : std::uint8_t {
        Numbers,
        Flag, ///< above 0 is true
        Rotation,
        EulerAngles, ///< of a rotation
        Corners,     ///< left, bottom, right and top of a rectangle
        MaterialValue,
        TextureScaleOffset
    };

    void FindMember(const reflect::Type& type, std::string_view name);
    void FindMaterialValue(const TimelineAnimationProperty& animation, std::string_view name);
    template<class T>
    T Load() const;
    template<class T>
    void Save(T value) const;

    Ref<Object> owner;      ///< null without a target
    void* holder = nullptr; ///< the owner, or a struct in it
    reflect::Member member;
    std::optional<PropertyId> materialValue;
    Form form = Form::Numbers;
    std::uint8_t size = 0;
    // A rotation can come from many numbers: those that no curve changes must stay as they were.
    Numbers lastNumbers{};
    Quaternion lastRotation{0, 0, 0, 0};
};
