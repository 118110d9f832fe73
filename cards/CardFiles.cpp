/*
 * Ties each class of card definitions to its data file and to the functions that read it. MakeFile
 * stores pointers to Add<T> and AddHandWritten<T> in a CardFile, so whoever walks cardFiles can
 * fill a catalogue without knowing the classes. The two treat a card that the catalogue refuses
 * differently: Add logs it and goes on with the next, while AddHandWritten throws.
 */
#include "cards/CardFiles.h"

#include "cards/CardCatalogue.h"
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
#include "data/ZubJson.h"
#include "engine/Log.h"

namespace
{

/// Why the catalogue didn't take it.
std::string DescribeRefusal(std::string_view file, std::string_view id)
{
    return id.empty() ? fmt::format("{}: a card has no friendlyID", file) : fmt::format("{}: {} stands there twice", file, id);
}

template<class T>
void Add(std::string_view json, std::string_view file, CardCatalogue& catalogue)
{
    constexpr bool isRequired = std::is_same_v<T, WeaponCardDefinition>; // Without a weapon there is no mission.
    for (T& definition : isRequired ? ZubJson::ToRequiredRecords<T>(json, file) : ZubJson::ToRecords<T>(json, file)) {
        // Copied because the definition is moved into the catalogue before the message may need
        // its id.
        const std::string id = definition.friendlyID;
        if (!catalogue.Add(std::move(definition)))
            Log::Error(DescribeRefusal(file, id));
    }
}

template<class T>
void AddHandWritten(const std::filesystem::path& path, CardCatalogue& catalogue)
{
    for (T& definition : FromJsonFile<std::vector<T>>(path, {.handWritten = true})) {
        const std::string id = definition.friendlyID;
        if (!catalogue.Add(std::move(definition)))
            throw JsonError(DescribeRefusal(path.string(), id));
    }
}

template<class T>
constexpr CardFile MakeFile(const char* name)
{
    return {name, reflect::TypeOf<T>(), &Add<T>, &AddHandWritten<T>};
}

} // namespace

// The count is also in the declaration, and both must change with a new file. If it were larger
// than the list, the code would still compile, but the remaining entries would hold null pointers
// that LoadData calls.
const std::array<CardFile, 12> cardFiles{
    MakeFile<WeaponCardDefinition>("SniperWeapon.JSON"),
    MakeFile<WeaponPartCardDefinition>("SniperWeaponPart.JSON"),
    MakeFile<MiscCardDefinition>("MiscCards.JSON"),
    MakeFile<MiscEquipCardDefinition>("EquipItems.JSON"),
    MakeFile<CommodityCardDefinition>("CommodityCards.JSON"),
    MakeFile<PerkCardDefinition>("PerkCards.JSON"),
    MakeFile<SquadCardDefinition>("SquadCards.JSON"),
    MakeFile<GearCardDefinition>("GearCards.JSON"),
    MakeFile<BoostCardDefinition>("BoostCards.JSON"),
    MakeFile<HeroCardDefinition>("HeroCards.JSON"),
    MakeFile<BulletSkinCardDefinition>("BulletSkinCards.JSON"),
    MakeFile<WeaponSkinCardDefinition>("WeaponSkinCards.JSON"),
};

std::string_view GetFileOf(const CardDefinition& definition)
{
    // Compares the addresses of types, so only the exact class matches: one derived from a listed
    // class isn't found through its base.
    const auto file = std::ranges::find(cardFiles, &definition.GetType(), &CardFile::type);
    return file == cardFiles.end() ? "" : file->name;
}
