#include "cards/CardDefinitionManager.h"

#include "cards/kinds/BoostCardDefinition.h"
#include "cards/kinds/BulletSkinCardDefinition.h"
#include "cards/kinds/CommodityCardDefinition.h"
#include "cards/kinds/GearCardDefinition.h"
#include "cards/kinds/HeroCardDefinition.h"
#include "cards/kinds/MiscCardDefinition.h"
#include "cards/kinds/PerkCardDefinition.h"
#include "cards/kinds/SquadCardDefinition.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/kinds/WeaponPartCardDefinition.h"
#include "cards/kinds/WeaponSkinCardDefinition.h"
#include "data/DataFileProvider.h"
#include "data/ZubJson.h"
#include "engine/Log.h"

namespace
{

template<class T>
void AddRecords(std::string_view json, std::string_view file, CardCatalogue& catalogue)
{
    for (T& definition : ZubJson::ToRecords<T>(json, file)) {
        const std::string id = definition.friendlyID;
        if (!catalogue.Add(std::move(definition)))
            Log::Error(fmt::format("{}: there are two {}", file, id));
    }
}

struct CardFile {
    const char* name;
    void (*add)(std::string_view json, std::string_view file, CardCatalogue& catalogue);
};

constexpr CardFile cardDataDefinitions[]{
    {"SniperWeapon.JSON", AddRecords<WeaponCardDefinition>},
    {"SniperWeaponPart.JSON", AddRecords<WeaponPartCardDefinition>},
    {"MiscCards.JSON", AddRecords<MiscCardDefinition>},
    {"EquipItems.JSON", AddRecords<MiscEquipCardDefinition>},
    {"CommodityCards.JSON", AddRecords<CommodityCardDefinition>},
    {"PerkCards.JSON", AddRecords<PerkCardDefinition>},
    {"SquadCards.JSON", AddRecords<SquadCardDefinition>},
    {"GearCards.JSON", AddRecords<GearCardDefinition>},
    {"BoostCards.JSON", AddRecords<BoostCardDefinition>},
    {"HeroCards.JSON", AddRecords<HeroCardDefinition>},
    {"BulletSkinCards.JSON", AddRecords<BulletSkinCardDefinition>},
    {"WeaponSkinCards.JSON", AddRecords<WeaponSkinCardDefinition>},
};

/// Files on their way.
struct Loading {
    CardCatalogue catalogue;
    std::size_t received = 0;
};

} // namespace

void CardDefinitionManager::LoadData(IDataFileProvider& provider)
{
    const auto loading = std::make_shared<Loading>();
    for (const CardFile& file : cardDataDefinitions) {
        provider.RequestDataFile2(file.name, Bind([loading, &file](const std::string& json) {
                                      try {
                                          file.add(json, file.name, loading->catalogue);
                                      } catch (const JsonError&) {
                                          Log::Exception(file.name); // The other kinds can do without it.
                                      }
                                      if (++loading->received == std::size(cardDataDefinitions))
                                          SetCatalogue(std::move(loading->catalogue));
                                  }));
    }
}

void CardDefinitionManager::SetCatalogue(CardCatalogue newCatalogue)
{
    for (const std::string& fault : newCatalogue.Link())
        Log::Error(fault);
    last = std::exchange(*catalogue, std::make_shared<const CardCatalogue>(std::move(newCatalogue)));
}
