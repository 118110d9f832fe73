// ScratchList.h: lists for the length of a call, without allocating anew each time.
//
//     for (Renderer* renderer : GetComponentsInChildren<Renderer>(object)) ...
#pragma once

#include <ranges>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

#include <fmt/core.h>

#include "engine/SceneObject.h"

namespace detail
{

/// The memory that is passed on, and its history.
template<class T>
struct ScratchPad : std::vector<T> {
    int acquisitions = 0;
    int resizes = 0;
    std::size_t acquiredCapacity = 0; ///< at the last return
};

} // namespace detail

/// A vector that takes its memory from those that lived before it, and leaves it to those after it.
template<class T>
class ScratchList : public detail::ScratchPad<T>
{
    using Pad = detail::ScratchPad<T>;

public:
    ScratchList()
    {
        if (!Idle().empty()) {
            static_cast<Pad&>(*this) = std::move(Idle().back());
            Idle().pop_back();
        }
        if (this->acquisitions++ == 0) {
            this->reserve(std::is_same_v<T, Transform*> ? 128 : 16);
            this->acquiredCapacity = this->capacity();
        }
    }
    /// With the elements of another list.
    template<std::ranges::input_range Source>
    explicit ScratchList(const Source& source) : ScratchList()
    {
        this->insert(this->end(), std::ranges::begin(source), std::ranges::end(source));
    }
    ScratchList(ScratchList&&) noexcept = default;
    /// The other list leaves the memory that this one had.
    ScratchList& operator=(ScratchList&& other) noexcept
    {
        std::swap(static_cast<Pad&>(*this), static_cast<Pad&>(other));
        return *this;
    }
    ~ScratchList()
    {
        if (this->capacity() == 0)
            return; // It was moved from.
        this->clear();
        if (std::exchange(this->acquiredCapacity, this->capacity()) != this->capacity())
            ++this->resizes;
        Idle().push_back(std::move(*this));
    }

    /// How often this memory was lent, and how often it was found to have grown: to see whether lists still allocate.
    int Acquisitions() const { return this->acquisitions; }
    int ResizeCount() const { return this->resizes; }
    std::string DebugString() const
    {
        return fmt::format("CAP : {} RSZ : {} ACQ : {}", this->capacity(), this->resizes, this->acquisitions);
    }

private:
    static std::vector<Pad>& Idle()
    {
        static auto& idle = *new std::vector<Pad>; // Never destructed, as objects may end after main().
        return idle;
    }
};

/// The components that are a T or implement it.
template<class T>
ScratchList<T*> GetComponents(const SceneObject& object)
{
    ScratchList<T*> found;
    for (Component* component : object.GetComponents())
        if (T* match = CastTo<T>(component))
            found.push_back(match);
    return found;
}
/// Those of the object and of all below it, depth first. Inactive objects only count when asked for.
template<class T>
ScratchList<T*> GetComponentsInChildren(const SceneObject& object, bool includeInactive = false)
{
    ScratchList<T*> found;
    object.GetComponentsInChildren(found, includeInactive);
    return found;
}
