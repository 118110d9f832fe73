// WeakValueDictionary.h: shares equal values among those who use them, without keeping any alive itself.
#pragma once

#include <memory>
#include <unordered_map>

template<class Key, class Value>
class WeakValueDictionary
{
public:
    /// Does nothing while the value under the key is still in use.
    void Add(const Key& key, const std::shared_ptr<Value>& value)
    {
        CleanupInTime(2); // More than the one entry it may add, or the limit would keep growing ahead of the count.
        if (std::weak_ptr<Value>& entry = entries[key]; entry.expired())
            entry = value;
    }
    /// Null if there is none, or nobody uses it any more.
    std::shared_ptr<Value> TryGetValue(const Key& key)
    {
        CleanupInTime(1);
        const auto found = entries.find(key);
        return found == entries.end() ? nullptr : found->second.lock();
    }
    void Remove(const Key& key) { entries.erase(key); }
    void Clear() { entries.clear(); }

    /// With the entries of values that are gone.
    std::size_t GetCount() const { return entries.size(); }
    /// Drops the entries of values that are gone. It also happens by itself from time to time.
    void Cleanup()
    {
        std::erase_if(entries, [](const auto& entry) { return entry.second.expired(); });
        uses = 0;
    }

private:
    void CleanupInTime(int weight)
    {
        uses += weight;
        if (uses > entries.size() + 100) // Seldom enough that the cost of a use does not depend on the size.
            Cleanup();
    }

    std::unordered_map<Key, std::weak_ptr<Value>> entries;
    std::size_t uses = 0; ///< weighted, since the last clean-up
};
