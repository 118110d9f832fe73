/*
 * Counts the bytes that a script's objects and their containers take, and frees what can't be
 * reached any more. New links each object into one list; after the roots are marked, Sweep follows
 * them through MarkContent, then walks the list and deletes what has no mark. An allocation never
 * collects: it only checks the limits and counts.
 */
#include "scripting/miniscript/ScriptHeap.h"

#include <algorithm>

#include "scripting/miniscript/ScriptObjects.h"

namespace
{

/// A collection costs time for everything alive, so it waits until there may be as much again to free, or this.
constexpr std::size_t LeastToFree = 1 << 20;

} // namespace

ScriptHeap::ScriptHeap(std::size_t limit) : limit(limit), nextCollection(std::min(LeastToFree, limit / 2)) {}

ScriptHeap::~ScriptHeap()
{
    // The head moves on before Delete, because next can't be read from a freed object.
    while (objects)
        Delete(std::exchange(objects, objects->next));
}

ScriptString* ScriptHeap::NewString(std::string_view text)
{
    return New<ScriptString>(std::pmr::string(text, this));
}

ScriptString* ScriptHeap::Constant(std::string_view text)
{
    if (const auto known = constants.find(text); known != constants.end())
        return known->second;
    ScriptString* const string = NewString(text);
    // The key views the text of the new string, not the caller's, which may be gone later.
    return constants[string->text] = string;
}

void ScriptHeap::Mark(ScriptValue value)
{
    if (!value.IsObject() || value.AsObject()->isMarked)
        return;
    // Set before the content is marked, so circles end and each object is queued once.
    value.AsObject()->isMarked = true;
    marked.push_back(value.AsObject());
}

void ScriptHeap::Sweep()
{
    for (const auto& [text, string] : constants)
        Mark(string);
    while (!marked.empty()) {
        ScriptObject* const object = marked.back();
        marked.pop_back();
        object->MarkContent(*this);
    }
    for (ScriptObject** link = &objects; ScriptObject* const object = *link;) {
        if (std::exchange(object->isMarked, false)) {
            link = &object->next;
        } else {
            *link = object->next;
            Delete(object);
        }
    }
    if (used > limit / 4 * 3)
        throw ScriptLimitError("The script uses too much memory");
    // With a limit of 16 MiB and 4 MiB used, the next collection is due at 8 MiB; with 10 MiB
    // used, at 13, as it waits for no more than half of the room left.
    nextCollection = used + std::min(std::max(used, LeastToFree), (limit - used) / 2);
}

void ScriptHeap::RequireRoom(double bytes) const
{
    // Written this way round so that NaN is refused too.
    if (!(bytes <= static_cast<double>(limit - used)))
        throw ScriptLimitError("The script needs too much memory");
}

void* ScriptHeap::do_allocate(std::size_t bytes, std::size_t alignment)
{
    RequireRoom(static_cast<double>(bytes));
    Spend(bytes / 64);
    void* const memory = std::pmr::new_delete_resource()->allocate(bytes, alignment);
    used += bytes;
    return memory;
}

void ScriptHeap::do_deallocate(void* memory, std::size_t bytes, std::size_t alignment)
{
    std::pmr::new_delete_resource()->deallocate(memory, bytes, alignment);
    used -= bytes;
}

void ScriptHeap::Delete(ScriptObject* object)
{
    // Read before the destructor ends the object; deallocate needs the size that New allocated.
    const std::size_t size = object->size;
    object->~ScriptObject();
    deallocate(object, size, alignof(ScriptObject));
}

void ScriptHeap::ThrowTooMuchWork()
{
    throw ScriptLimitError("The script does too much at once");
}
