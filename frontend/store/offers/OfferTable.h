// OfferTable.h: something of each type of offer, for scripts to look into as they do into a map.
#pragma once

#include "core/StringHelper.h"
#include "engine/Map.h"
#include "engine/Reflect.h"

/// Types are the same in capitals and small letters.
class OfferTable
{
    REFLECTED(OfferTable)

public:
    void Add(std::string_view type, reflect::Value value) { entries[StringHelper::ToLower(type)] = std::move(value); }

    CALLABLE std::size_t GetCount() const { return entries.size(); }
    CALLABLE bool ContainsKey(std::string_view type) const { return entries.contains(StringHelper::ToLower(type)); }
    /// Nothing if there is none.
    CALLABLE reflect::Value Item(std::string_view type) const
    {
        const reflect::Value* value = entries.TryGet(StringHelper::ToLower(type));
        return value ? *value : reflect::Value();
    }

private:
    TRANSIENT Map<std::string, reflect::Value> entries; ///< by type in small letters
};
