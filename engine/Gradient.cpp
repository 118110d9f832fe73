/*
 * Looks up colour and alpha separately, each in its own list of keys, by the same search.
 */
#include "engine/Gradient.h"

namespace
{

template<class Key, class Value>
Value Evaluate(const std::vector<Key>& keys, Value Key::* value, float time, Gradient::Mode mode, Value fallback)
{
    if (keys.empty())
        return fallback;
    const auto next = std::ranges::lower_bound(keys, time, {}, &Key::time);
    if (next == keys.end())
        return keys.back().*value;
    if (next == keys.begin() || mode == Gradient::Mode::Fixed)
        return *next.*value;
    const Key& last = next[-1];
    // With keys at 0.2 and 0.6, a time of 0.3 gives 0.1 / 0.4 = 0.25. The divisor isn't zero, as
    // last lies before the time and next doesn't.
    return Lerp(last.*value, *next.*value, (time - last.time) / (next->time - last.time));
}

} // namespace

Color Gradient::Evaluate(float time) const
{
    Color color = ::Evaluate(colorKeys, &ColorKey::color, time, mode, Color::white);
    color.a = ::Evaluate(alphaKeys, &AlphaKey::alpha, time, mode, 1.f);
    return color;
}

#include "engine/Gradient.described.h"
