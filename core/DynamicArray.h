// DynamicArray.h: a growable array that keeps its buffer from one filling to the next and lets callers write straight into it.
#pragma once

#include <algorithm>
#include <span>
#include <stdexcept>
#include <vector>

/// The first GetCount() slots of the buffer are the elements; the others hold default values, or what Reset left there.
template<class T>
class DynamicArray
{
public:
    /// A full buffer grows by that many slots, or doubles if growBy is 0.
    explicit DynamicArray(int capacity = 4, int growBy = 0) : buffer(capacity), growBy(growBy) {}

    int GetCount() const { return count; }
    /// Neither clears nor grows anything, and ignores counts beyond the capacity.
    void SetCount(int newCount) { count = newCount >= 0 && newCount <= GetCapacity() ? newCount : count; }
    int GetCapacity() const { return static_cast<int>(buffer.size()); }
    /// Elements beyond the new capacity are lost.
    void SetCapacity(int capacity)
    {
        buffer.resize(capacity);
        count = std::min(count, capacity);
    }
    int GetGrowBy() const { return growBy; }
    void SetGrowBy(int slots) { growBy = slots; }

    /// Any slot of the buffer.
    T& operator[](int index) { return buffer[index]; }
    const T& operator[](int index) const { return buffer[index]; }
    T* begin() { return buffer.data(); }
    T* end() { return buffer.data() + count; }
    const T* begin() const { return buffer.data(); }
    const T* end() const { return buffer.data() + count; }

    void Add(T item) { *Extend(1) = std::move(item); }
    void AddRange(std::span<const T> items) { std::ranges::copy(items, Extend(static_cast<int>(items.size()))); }
    void AddRange(const DynamicArray& items)
    {
        const int added = items.count; // The array may be this one, and grow now.
        T* slots = Extend(added);
        std::copy_n(items.begin(), added, slots);
    }
    void Insert(T item, int index)
    {
        if (index < 0 || index > count)
            throw std::out_of_range("An element can't be inserted there.");
        Add(std::move(item));
        std::rotate(begin() + index, end() - 1, end());
    }

    // Removing what is not there does nothing.

    void RemoveAt(int index) { RemoveRange(index, 1); }
    /// The last element takes the place, so that the others need not move.
    void RemoveAtReplaceWithLast(int index)
    {
        if (index < 0 || index >= count)
            return;
        std::swap(buffer[index], buffer[count - 1]);
        RemoveAt(count - 1);
    }
    void RemoveRange(int index, int length)
    {
        if (index < 0 || length <= 0 || length > count - index)
            return;
        std::fill(std::move(begin() + index + length, end(), begin() + index), end(), T{});
        count -= length;
    }
    void Clear() { RemoveRange(0, count); }
    /// Clear in no time: the slots keep their values until they are written again.
    void Reset() { count = 0; }

    /// The buffer, until the capacity changes.
    T* InternalArray() { return buffer.data(); }
    /// Adds at least that many slots, even if some are free.
    void InternalGrowArray(int slots)
    {
        if (slots > 0)
            SetCapacity(GetCapacity() + std::max(slots, growBy > 0 ? growBy : GetCapacity()));
    }

private:
    /// Makes room for new elements and returns the first.
    T* Extend(int added)
    {
        if (added > GetCapacity() - count)
            InternalGrowArray(added);
        count += added;
        return end() - added;
    }

    std::vector<T> buffer;
    int count = 0;
    int growBy;
};
