// ComponentList.h: the components of one scene object. For the engine's own use.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

#include "engine/Object.h"

class Component;

/// Who searches many objects mostly waits for their memory. So the number of each component's class stands beside its pointer, and the
/// list of a usual object lies within the object.
class ComponentList
{
public:
    std::span<Component* const> Get() const { return {IsShort() ? few.data() : many.data(), count}; }
    void Add(Component& component);
    /// Fails if it isn't there.
    bool Remove(const Component& component);
    void Clear() { count = 0; }

    /// The first at that place or after it that is a T or implements it, null if there is none. The place then is the one behind it.
    template<class T>
    T* FindNext(std::size_t& place) const;

private:
    bool IsShort() const { return count <= few.size(); }

    std::uint32_t count = 0;
    std::array<std::uint16_t, 4> numbersOfFew{}; ///< see reflect::Type::GetNumber
    std::array<Component*, 4> few{};
    std::vector<Component*> many; ///< all, if they are more than a few
    std::vector<std::uint16_t> numbersOfMany;
};

template<class T>
T* ComponentList::FindNext(std::size_t& place) const
{
    const std::span<Component* const> all = Get();
    const std::uint16_t* numbers = IsShort() ? numbersOfFew.data() : numbersOfMany.data();
    while (place < all.size()) {
        const std::size_t at = place++;
        if constexpr (reflect::Access::ClassType<T>() != nullptr) {
            if (reflect::TypeOf<T>()->IsBaseOf(numbers[at]))
                return static_cast<T*>(all[at]);
        } else if (T* found = CastTo<T>(all[at])) {
            return found;
        }
    }
    return nullptr;
}
