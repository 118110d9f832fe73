// ObjectTable.h: where all living objects are listed, and where destroyed ones wait until their memory may be freed.
#pragma once

#include <vector>

#include "engine/Object.h"

/// For the engine's own use: the game calls World.
class ObjectTable
{
public:
    /// All living objects in no particular order, with nulls between them.
    static const std::vector<Object*>& GetAll();

    static bool IsLiving(const Object& object) { return detail::livingIds[object.key.slot] == object.key.id; }

    /// A new object of a class that is known only by its description. Throws std::invalid_argument if it has no default constructor.
    static Object& Make(const reflect::Type& type);

    /// From now on references read the object as null. Its memory stays until FreeDestroyed.
    static void End(Object& object);

    /// Frees destroyed objects, except those that a MemoryKeeper holds: these lose their callbacks, so that two objects which hold
    /// callbacks to each other don't keep each other for ever, and are freed after their last keeper has gone.
    static void FreeDestroyed();
    /// Logs the classes of destroyed objects that callbacks keep since the last time. After a reset these mostly are objects that hold
    /// callbacks to themselves in a place that can't be cleared for them, and so are never freed.
    static void LogKept();

private:
    friend class Object;
    friend class MemoryKeeper;

    static void Add(Object& object);
    static void Remove(Object& object);
};
