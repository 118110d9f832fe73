// ScriptHeap.h: the memory of one script, and the count of its work.
#pragma once

#include <cstddef>
#include <memory_resource>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

#include "scripting/miniscript/ScriptValue.h"

class ScriptString;

/// Owns the script's objects and gives the containers in them their memory. Objects that refer to each other in a circle are freed
/// like all others: whoever runs the script marks what it can still reach, between two instructions, and Sweep frees the rest. So a
/// function of the host may keep an object for the length of its call, and no longer.
class ScriptHeap final : public std::pmr::memory_resource
{
public:
    explicit ScriptHeap(std::size_t limit);
    ~ScriptHeap() override;

    template<class T, class... Arguments>
    T* New(Arguments&&... arguments)
    {
        static_assert(alignof(T) == alignof(ScriptObject));
        T* const object = std::pmr::polymorphic_allocator<>(this).new_object<T>(std::forward<Arguments>(arguments)...);
        object->size = sizeof(T);
        object->next = std::exchange(objects, object);
        return object;
    }
    ScriptString* NewString(std::string_view text);
    /// Never freed; the same text gives the same string.
    ScriptString* Constant(std::string_view text);

    std::size_t GetUsed() const { return used; }
    bool IsCollectionDue() const { return used >= nextCollection; }
    void Mark(ScriptValue value);
    /// Throws ScriptLimitError when hardly anything could be freed.
    void Sweep();

    /// Throws ScriptLimitError if so many bytes more would break the limit.
    void RequireRoom(double bytes) const;

    /// Counts work that grows with the script's data; a unit is a few nanoseconds. Throws ScriptLimitError when a single instruction
    /// does too much.
    void Spend(std::size_t units)
    {
        if ((work += units) > maximumWork)
            ThrowTooMuchWork();
    }
    /// What was spent since the last time.
    std::size_t TakeWork() { return std::exchange(work, 0); }

private:
    static constexpr std::size_t maximumWork = 10'000'000;

    void* do_allocate(std::size_t bytes, std::size_t alignment) override;
    void do_deallocate(void* memory, std::size_t bytes, std::size_t alignment) override;
    bool do_is_equal(const memory_resource& other) const noexcept override { return this == &other; }
    void Delete(ScriptObject* object);
    [[noreturn]] static void ThrowTooMuchWork();

    const std::size_t limit;
    std::size_t used = 0;
    std::size_t nextCollection;
    std::size_t work = 0;
    ScriptObject* objects = nullptr;
    std::vector<ScriptObject*> marked; ///< but not yet what they hold
    std::unordered_map<std::string_view, ScriptString*> constants;
};
