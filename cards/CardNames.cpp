/*
 * Makes the text key of a card's name by looking up its exact class in a table of formats and
 * putting its friendly id, or the start of it, into the one found.
 */
#include "cards/CardNames.h"

#include "cards/kinds/BulletSkinCardDefinition.h"
#include "cards/kinds/CommodityCardDefinition.h"
#include "cards/kinds/GearCardDefinition.h"
#include "cards/kinds/MiscCardDefinition.h"
#include "cards/kinds/PerkCardDefinition.h"
#include "cards/kinds/SquadCardDefinition.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/kinds/WeaponSkinCardDefinition.h"

namespace
{

struct NameKey {
    const reflect::Type* type;
    const char* format;
    bool isOfChain = false; ///< all of its steps share the name
};

constexpr std::array nameKeys{
    NameKey{reflect::TypeOf<PerkCardDefinition>(), "TX_Perk_{}_Name", true},
    NameKey{reflect::TypeOf<SquadCardDefinition>(), "TX_Squad_{}_Name", true},
    NameKey{reflect::TypeOf<GearCardDefinition>(), "TX_Gear_{}_Name", true},
    NameKey{reflect::TypeOf<WeaponCardDefinition>(), "TX_WeaponName_{}"},
    NameKey{reflect::TypeOf<BulletSkinCardDefinition>(), "TX_BulletSkinName_{}"},
    NameKey{reflect::TypeOf<WeaponSkinCardDefinition>(), "TX_WeaponSkinName_{}"},
    NameKey{reflect::TypeOf<CommodityCardDefinition>(), "TX_{}"},
    NameKey{reflect::TypeOf<MiscCardDefinition>(), "TX_{}"},
};

} // namespace

std::string GetNameKey(const CardDefinition& definition)
{
    // A class derived from a listed one needs its own entry, as the types are compared by address.
    const auto key = std::ranges::find(nameKeys, &definition.GetType(), &NameKey::type);
    if (key == nameKeys.end())
        return "";
    const std::string_view id = definition.friendlyID;
    // For a chain the id ends before its first underscore: a perk "perkAim_3" gives
    // "TX_Perk_perkAim_Name". Without an underscore, find returns npos and substr keeps the whole
    // id. The format comes from the table at run time, hence fmt::runtime.
    return fmt::format(fmt::runtime(key->format), key->isOfChain ? id.substr(0, id.find('_')) : id);
}
