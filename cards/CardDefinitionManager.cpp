#include "cards/CardDefinitionManager.h"

#include "cards/WeaponPartCardDefinition.h"
#include "data/DataFileProvider.h"
#include "data/ZubJson.h"
#include "engine/Log.h"

namespace
{

template<class T>
void AddRecords(std::string_view json, std::string_view file, CardCatalogue& catalogue)
{
    for (const T& definition : ZubJson::ToRecords<T>(json, file))
        catalogue.Add(definition);
}

struct CardFile {
    const char* name;
    void (*add)(std::string_view json, std::string_view file, CardCatalogue& catalogue);
};

constexpr CardFile cardDataDefinitions[]{
    {"SniperWeapon.JSON", AddRecords<CardDefinition>},    {"SniperWeaponPart.JSON", AddRecords<WeaponPartCardDefinition>},
    {"MiscCards.JSON", AddRecords<CardDefinition>},       {"EquipItems.JSON", AddRecords<CardDefinition>},
    {"CommodityCards.JSON", AddRecords<CardDefinition>},  {"PerkCards.JSON", AddRecords<CardDefinition>},
    {"SquadCards.JSON", AddRecords<CardDefinition>},      {"GearCards.JSON", AddRecords<CardDefinition>},
    {"BoostCards.JSON", AddRecords<CardDefinition>},      {"HeroCards.JSON", AddRecords<CardDefinition>},
    {"BulletSkinCards.JSON", AddRecords<CardDefinition>}, {"WeaponSkinCards.JSON", AddRecords<CardDefinition>},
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
                                          SetCatalogue(std::make_shared<const CardCatalogue>(std::move(loading->catalogue)));
                                  }));
    }
}
