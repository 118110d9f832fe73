// Siblings.h: the children of one object, or the roots of a scene. For the engine's own use.
#pragma once

#include <cstddef>
#include <span>
#include <vector>

class Transform;

/// Mostly the newest of many goes, or the oldest: taking one out costs as much as it is far from the nearer end.
class Siblings
{
public:
    std::span<Transform* const> Get() const { return std::span(places).subspan(first); }
    void Reserve(std::size_t count) { places.reserve(count); }
    void Add(Transform& transform);
    void Insert(std::size_t index, Transform& transform);
    /// It must be there.
    void Remove(const Transform& transform);
    void Clear();

private:
    std::vector<Transform*> places;
    std::size_t first = 0; ///< The places before it are free.
};
