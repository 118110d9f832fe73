// WeaponAnimResourceHolder.h: movements of weapons that are loaded apart from their models, by keys.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "core/Singletons.h"

class WeaponAnimRoot;

struct WeaponAnimKeyValuePair {
    REFLECTED(WeaponAnimKeyValuePair)

    std::string key; ///< in any case
    Ref<WeaponAnimRoot> value;
};

class WeaponAnimResourceHolder final : public MonoSingleton<WeaponAnimResourceHolder>
{
    REFLECTED_OBJECT(WeaponAnimResourceHolder)

public:
    std::vector<WeaponAnimKeyValuePair> weaponAnimRootData;

    /// The key is in upper case. Of equal keys the last counts. Null if there is none.
    WeaponAnimRoot* FindWeaponAnimRoot(std::string_view key) const;
    /// Whether a key begins so, as it is written in the data. False for an empty one.
    bool HasWeaponAnimRootPrefix(std::string_view prefix) const;
};
