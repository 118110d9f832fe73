// WeakValueDictionary.h: shares equal values among those who use them, without keeping any alive itself.
#pragma once

#include <memory>
#include <unordered_map>

#include "core/EventManager.h"

/// Entries of values that are gone are dropped from time to time, and whenever a scene has loaded. Copies share the entries.
template<class Key, class Value>
class WeakValueDictionary
{
public:
    /// Does nothing while the value under the key is still in use.
    void Add(const Key& key, const std::shared_ptr<Value>& value)
    {
        Entries& all = Use(2); // More than the one entry it may add, or the limit would keep growing ahead of the count.
        if (std::weak_ptr<Value>& entry = all[key]; entry.expired())
            entry = value;
    }
    /// Null if there is none, or nobody uses it any more.
    std::shared_ptr<Value> TryGetValue(const Key& key)
    {
        const Entries& all = Use(1);
        const auto found = all.find(key);
        return found == all.end() ? nullptr : found->second.lock();
    }
    void Remove(const Key& key) { Use(1).erase(key); }
    void Clear() { Use(0).clear(); }

    /// With the entries of values that are gone.
    std::size_t GetCount() const { return entries ? entries->size() : 0; }

private:
    using Entries = std::unordered_map<Key, std::weak_ptr<Value>>;

    Entries& Use(int weight)
    {
        if (!entries)
            Begin();
        uses += weight;
        if (uses > entries->size() + 100) { // Seldom enough that the cost of a use does not depend on the size.
            Cleanup(*entries);
            uses = 0;
        }
        return *entries;
    }
    void Begin()
    {
        entries = std::make_shared<Entries>();
        EventManager::AddListener("OnSceneReady", Bind([weak = std::weak_ptr(entries)](Component*, EventArguments*) {
                                      if (const auto living = weak.lock())
                                          Cleanup(*living);
                                  }));
    }
    static void Cleanup(Entries& entries)
    {
        std::erase_if(entries, [](const auto& entry) { return entry.second.expired(); });
    }

    std::shared_ptr<Entries> entries; ///< made with the first use
    std::size_t uses = 0;             ///< weighted, since the last clean-up
};
