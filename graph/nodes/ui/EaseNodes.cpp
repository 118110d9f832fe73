// What a transition can ease: one type of node for each property.
#include <bit>

#include "graph/nodes/NodeSettings.h"
#include "graph/nodes/ui/GraphNodeUIEaseBase.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"

namespace Zub
{

namespace
{

// The timing and interpolation that all ease nodes share. T has to consist of floats alone, since
// it is eased number by number. Derived classes write the result of Calculate to their property in
// Apply, and may adjust each number in Finish.
template<class T>
class GraphNodeUIEase : public GraphNodeUIEaseBase
{
protected:
    GraphNodeUIEase(const T& usualStart, const T& usualEnd)
        : start("S", "Start Value", "Start value (at T=0)", usualStart), end("E", "End Value", "End value (at T=Duration)", usualEnd)
    {
        // A new event count has to reach MatchEaseEvents, which CountSet calls.
        eventCount.template WhenDefaultIsSet<&GraphNodeUIEase::CountSet>();
    }

    T Calculate() const
    {
        // Negative times count as 0. With a duration of 0 the value jumps from start to end right
        // after the lead-in, and the easing function is never called with that duration.
        const float begin = std::max(leadIn.Get(), 0.f);
        const float oneWay = std::max(duration.Get(), 0.f);
        const bool comesBack = mirror;
        const float length = comesBack ? 2 * oneWay : oneWay;
        if (currentTime <= begin)
            return start;
        // A mirrored ease finishes where it began. With a lead-in of 1 and a duration of 2 it ends
        // at 5 with the start value, a plain one at 3 with the end value.
        if (currentTime >= begin + length)
            return comesBack ? start : end;
        float time = std::clamp(currentTime - begin, 0.f, length);
        // Folds the way back onto the way out: with a duration of 2, time 3 becomes 1, so the
        // value is the same as it was at 1.
        if (comesBack && time >= oneWay)
            time = length - time;
        // The bit_cast compiles only if T is trivially copyable and exactly as large as the array,
        // for example three floats for a Vector3.
        auto parts = std::bit_cast<Parts>(start.Get());
        const auto last = std::bit_cast<Parts>(end.Get());
        // The easing function takes the start and the change, not the end: from 2 to 5 it gets 2
        // and 3. Finish applies only here; the start and end values above are returned as entered.
        for (std::size_t i = 0; i < parts.size(); ++i)
            parts[i] = Finish(easeValue.Calculate(time, parts[i], last[i] - parts[i], oneWay));
        return std::bit_cast<T>(parts);
    }

private:
    using Parts = std::array<float, sizeof(T) / 4>;

    /// What becomes of each number on the way.
    virtual float Finish(float part) const { return part; }
    // Takes the default and not a wired value, so the number of events is known without running
    // the graph.
    std::int32_t GetEaseEventCount() const override { return eventCount.GetDefaultValue().template As<std::int32_t>(); }
    void CountSet(const std::int32_t& /*old*/, const std::int32_t& /*now*/) { MatchEaseEvents(); }

    Input<T> start;
    Input<T> end;
    Input<std::int32_t> eventCount{"EVC", "Events"};
};

/// Found once for all elements of the class.
template<class Element>
const reflect::Property& Find(std::string_view name)
{
    // The name has to be that of an existing property, since the result is dereferenced. Callers
    // keep the reference in a static, so the search runs once.
    return *reflect::TypeOf<Element>()->FindProperty(name);
}

class EaseAngle final : public GraphNodeUIEase<float>
{
public:
    EaseAngle() : GraphNodeUIEase(0, 1) {}

private:
    void Apply(UIElement& element) override
    {
        static const reflect::Property& angle = Find<UIElement>("Angle");
        Modify(element, angle, Calculate());
    }
};

class EaseHeight final : public GraphNodeUIEase<float>
{
public:
    EaseHeight() : GraphNodeUIEase(0, 1) {}

private:
    void Apply(UIElement& element) override
    {
        static const reflect::Property& height = Find<UIElement>("Height");
        Modify(element, height, Calculate());
    }
};

class EaseFillAmount final : public GraphNodeUIEase<float>
{
public:
    EaseFillAmount() : GraphNodeUIEase(0, 1) {}

private:
    void Apply(UIElement& element) override
    {
        static const reflect::Property& fillAmount = Find<UIImage>("FillAmount");
        // The property belongs to UIImage, so elements of other classes are left unchanged.
        if (CastTo<UIImage>(&element))
            Modify(element, fillAmount, Calculate());
    }
};

class EaseScale final : public GraphNodeUIEase<Vector3>
{
public:
    EaseScale() : GraphNodeUIEase({}, Vector3::one) {}

private:
    void Apply(UIElement& element) override
    {
        static const reflect::Property& scale = Find<UIElement>("Scale");
        const Vector3 value = Calculate();
        // The input has three numbers, but the property takes two; z is dropped.
        Modify(element, scale, Vector2{value.x, value.y});
    }
};

class EaseRotation final : public GraphNodeUIEase<Vector3>
{
public:
    EaseRotation() : GraphNodeUIEase({}, Vector3::one) {}

private:
    /// In degrees, into [-180, 180).
    float Finish(float part) const override
    {
        // fmod keeps the sign, so rest lies between -360 and 360 and one correction is enough: 270
        // becomes -90, -190 becomes 170, and 540 leaves 180, which becomes -180.
        const float rest = std::fmod(part, 360.f);
        return rest >= 180 ? rest - 360 : rest < -180 ? rest + 360 : rest;
    }
    void Apply(UIElement& element) override
    {
        static const reflect::Property& rotation = Find<UIElement>("Rotation");
        Modify(element, rotation, Calculate());
    }
};

class EaseOffset final : public GraphNodeUIEase<Vector2>
{
public:
    EaseOffset() : GraphNodeUIEase({}, Vector2::one) {}

private:
    void Apply(UIElement& element) override
    {
        static const reflect::Property& offset = Find<UIElement>("Offset");
        const Vector2 value = Calculate();
        // The eased value is a multiple of this unit on each axis: 0.5 relative to a screen 1920
        // wide gives an offset of 960.
        const Vector2 unit = GetUnit(element);
        Modify(element, offset, Vector2{value.x * unit.x, value.y * unit.y});
    }
    /// In layout units.
    Vector2 GetUnit(const UIElement& element) const
    {
        // Render sizes are divided by the definition scalar to get layout units: 200 at a scalar
        // of 2 is 100.
        const auto getSize = [](const UIElement& of) {
            const Size size = of.GetRenderSize();
            return Vector2{size.width, size.height} / UIManager::GetDefinitionScalar();
        };
        // Without a root or parent to measure, the unit is 1 and the offset is taken as it is. For
        // pixels at a scalar of 2 the unit is 0.5, so 10 pixels become 5.
        switch (relativeTo) {
        case RelativeCoordinateType::Screen:
            return element.GetRoot() ? Vector2{element.GetRoot()->GetWidth(), element.GetRoot()->GetHeight()} : Vector2::one;
        case RelativeCoordinateType::SizeSelf:
            return getSize(element);
        case RelativeCoordinateType::SizeParent:
            return element.GetParent() ? getSize(*element.GetParent()) : Vector2::one;
        case RelativeCoordinateType::Pixels:
            return Vector2::one / UIManager::GetDefinitionScalar();
        }
        // Reached for a number that isn't one of the enumerators.
        return Vector2::one;
    }

    Input<RelativeCoordinateType> relativeTo{"RCT", "Relative To", "What offset is relative to"};
};

/// The property that tints the element; null if it has none.
const reflect::Property* FindColour(UIElement& element)
{
    static const reflect::Property& border = Find<UIBorder>("Colour");
    static const reflect::Property& image = Find<UIImage>("TintColour");
    static const reflect::Property& text = Find<UITextBlock>("FontColour");
    // The first class that matches decides, in the order border, image, text.
    return CastTo<UIBorder>(&element) ? &border : CastTo<UIImage>(&element) ? &image : CastTo<UITextBlock>(&element) ? &text : nullptr;
}

class EaseColour final : public GraphNodeUIEase<Color>
{
public:
    EaseColour() : GraphNodeUIEase(Color::white, Color::white) {}

private:
    void Apply(UIElement& element) override
    {
        // Elements without a colour property are skipped.
        if (const reflect::Property* colour = FindColour(element))
            Modify(element, *colour, Calculate());
    }
};

class EaseAlpha final : public GraphNodeUIEase<float>
{
public:
    EaseAlpha() : GraphNodeUIEase(0, 1) {}

private:
    void Apply(UIElement& element) override
    {
        const reflect::Property* const property = FindColour(element);
        if (!property)
            return;
        // Only alpha is eased. The present colour is read back each time, so red, green and blue
        // are written as they are.
        auto colour = property->get(&element, nullptr).As<Color>();
        colour.a = Calculate();
        Modify(element, *property, colour);
    }
};

// A new kind of ease needs a class with Apply above and an entry here.
const NodeType nodes[] = {
    Node<EaseAngle>("GraphNodeUIEaseAngle", "UI/Transition/Ease/Angle"),
    Node<EaseColour>("GraphNodeUIEaseColour", "UI/Transition/Ease/Colour"),
    Node<EaseAlpha>("GraphNodeUIEaseAlpha", "UI/Transition/Ease/Alpha"),
    Node<EaseOffset>("GraphNodeUIEaseOffset", "UI/Transition/Ease/Offset"),
    Node<EaseRotation>("GraphNodeUIEaseRotation", "UI/Transition/Ease/Rotation"),
    Node<EaseScale>("GraphNodeUIEaseScale", "UI/Transition/Ease/Scale"),
    Node<EaseFillAmount>("GraphNodeUIEaseFillAmount", "UI/Transition/Ease/Fill Amount"),
    Node<EaseHeight>("GraphNodeUIEaseHeight", "UI/Transition/Ease/Height"),
};

} // namespace

} // namespace Zub
