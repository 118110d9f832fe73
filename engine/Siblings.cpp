/*
 * Keeps pointers in order in one vector with a free stretch at its front, which Remove lengthens
 * and Add reclaims.
 */
#include "engine/Siblings.h"

#include <algorithm>

void Siblings::Add(Transform& transform)
{
    // With all 8 places taken and first at 5, the 3 pointers left move down and the vector need
    // not grow.
    if (first > places.size() / 2 && places.size() == places.capacity()) {
        places.erase(places.begin(), places.begin() + static_cast<std::ptrdiff_t>(first));
        first = 0;
    }
    places.push_back(&transform);
}

void Siblings::Insert(std::size_t index, Transform& transform)
{
    places.insert(places.begin() + static_cast<std::ptrdiff_t>(first + index), &transform);
}

void Siblings::Remove(const Transform& transform)
{
    const auto begin = places.begin() + static_cast<std::ptrdiff_t>(first);
    auto front = begin, back = places.end();
    while (*front != &transform && *--back != &transform)
        ++front;
    if (*front != &transform) {
        places.erase(back);
    } else {
        // Those before it move up one place, over it, so the order stays.
        std::move_backward(begin, front, front + 1);
        ++first;
    }
    if (first == places.size())
        Clear();
}

void Siblings::Clear()
{
    places.clear();
    first = 0;
}
