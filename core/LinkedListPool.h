// LinkedListPool.h: lists that are filled and emptied all the time take their nodes from here and leave them here.
#pragma once

#include <list>

#include "core/EventManager.h"

/// All lists of T share the spare nodes, which are freed whenever a scene is ready.
template<class T>
class LinkedListPool
{
public:
    using Node = typename std::list<T>::iterator;

    /// Appends the value to the list, in a spare node if there is one.
    static Node Pop(std::list<T>& list, T value)
    {
        if (spare->empty())
            return list.insert(list.end(), std::move(value));
        spare->front() = std::move(value);
        list.splice(list.end(), *spare, spare->begin());
        return std::prev(list.end());
    }
    /// Takes the node out of its list and keeps it.
    static void Push(std::list<T>& list, Node node)
    {
        if (!std::exchange(*isListening, true))
            EventManager::AddListener("OnSceneReady", Bind([](Component*, EventArguments*) { Cleanup(); }));
        *node = T();
        spare->splice(spare->begin(), list, node);
    }
    static void Cleanup() { spare->clear(); }

private:
    static inline Global<std::list<T>> spare;
    static inline Global<bool> isListening = false;
};
