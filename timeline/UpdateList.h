// UpdateList.h: the order in which the time manager updates its components.
#pragma once

#include <vector>

#include "engine/Log.h"

/// T has DoUpdate() and the field updatePlace, which is -1 at first, and leaves the list before it ends.
template<class T>
class UpdateList
{
public:
    /// Behind all others. During an update it still takes part.
    void Add(T& item)
    {
        Remove(item);
        item.updatePlace = static_cast<std::int32_t>(items.size());
        items.push_back(&item);
    }
    void Remove(T& item)
    {
        if (item.updatePlace < 0)
            return;
        items[item.updatePlace] = nullptr; // The others keep their places until the next update.
        item.updatePlace = -1;
        hasGaps = true;
    }

    void Update()
    {
        if (hasGaps)
            CloseGaps();
        for (std::size_t i = 0; i < items.size(); ++i) {
            T* item = items[i];
            if (!item)
                continue;
            try {
                item->DoUpdate();
            } catch (...) {
                Log::Exception(item->GetName());
            }
        }
    }

private:
    void CloseGaps()
    {
        std::erase(items, nullptr);
        for (std::size_t i = 0; i < items.size(); ++i)
            items[i]->updatePlace = static_cast<std::int32_t>(i);
        hasGaps = false;
    }

    std::vector<T*> items;
    bool hasGaps = false;
};
