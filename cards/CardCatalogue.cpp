/*
 * Indexes card definitions by friendly id and turns the ids they hold into pointers. Definitions
 * of different classes may share an id: byFriendlyID leads to the first, and the namesake pointers
 * chain the others behind it. Link searches that index, so it comes after the adding, and it ends
 * by cutting circles out of the levelUpID chains. Rarities are looked up through the same index.
 */
#include "cards/CardCatalogue.h"

#include <unordered_map>

#include <fmt/core.h>

#include "cards/CardFiles.h"
#include "cards/kinds/BulletSkinCardDefinition.h"
#include "cards/kinds/GearCardDefinition.h"
#include "cards/kinds/MiscCardDefinition.h"
#include "cards/kinds/PerkCardDefinition.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/kinds/WeaponPartCardDefinition.h"
#include "cards/kinds/WeaponSkinCardDefinition.h"
#include "core/EnumHelper.h"
#include "core/StringHelper.h"

namespace
{

/// Where the definition stands: "PerkCards.JSON: perkCalm_2_0"
std::string Locate(const CardDefinition& definition)
{
    return fmt::format("{}: {}", GetFileOf(definition), definition.friendlyID);
}

// The first of these classes that has the id decides, even if its rarity is empty. An id that none
// of them has gives an empty name.
std::string_view FindRarityName(const CardCatalogue& catalogue, std::string_view friendlyID)
{
    if (const auto* perk = catalogue.Find<PerkCardDefinition>(friendlyID))
        return perk->GetRarityName();
    if (const auto* gear = catalogue.Find<GearCardDefinition>(friendlyID))
        return gear->GetRarityName();
    if (const auto* bulletSkin = catalogue.Find<BulletSkinCardDefinition>(friendlyID))
        return bulletSkin->rarity;
    if (const auto* weaponSkin = catalogue.Find<WeaponSkinCardDefinition>(friendlyID))
        return weaponSkin->rarity;
    const auto* misc = catalogue.Find<MiscCardDefinition>(friendlyID);
    return misc ? std::string_view(misc->rarity) : "";
}

} // namespace

bool CardCatalogue::Enter(CardDefinition& definition)
{
    if (definition.friendlyID.empty())
        return false;
    // The key is a view of the definition's own friendlyID, so that text must neither change nor
    // move while the catalogue is in use.
    const auto [entry, isNew] = byFriendlyID.try_emplace(definition.friendlyID, Entry{&definition, &definition.GetType()});
    // Walks the namesakes, of which there is one for each exact class. A refusal leaves chain and
    // index as they were, so Add can drop the definition again.
    for (CardDefinition* namesake = isNew ? nullptr : entry->second.definition; namesake; namesake = namesake->namesake) {
        if (&namesake->GetType() == &definition.GetType())
            return false;
        if (!namesake->namesake) {
            namesake->namesake = &definition;
            // Without this, the next step would be the new definition itself, which matches its
            // own class and would be refused.
            break;
        }
    }
    all.push_back(&definition);
    return true;
}

// Accepts derived classes as well, unlike the exact comparison in Enter.
CardDefinition* CardCatalogue::FindNamesake(CardDefinition* definition, const reflect::Type& type)
{
    while (definition && !definition->GetType().IsA(type))
        definition = definition->namesake;
    return definition;
}

std::vector<std::string> CardCatalogue::Link()
{
    std::vector<std::string> faults;
    for (CardDefinition* definition : all)
        Link(*definition, faults);
    // Follows the next pointers from one definition to another, so all of them must be set before.
    CutCircles(faults);
    return faults;
}

void CardCatalogue::Link(CardDefinition& definition, std::vector<std::string>& faults)
{
    // Sets link to the definition with that id and class, or to null. An empty id is no fault and
    // a wrong one is, but both return false.
    const auto find = [&]<class T>(const char* field, const std::string& id, T*& link, const reflect::Type& type, std::string_view kind) {
        const Entry* first = byFriendlyID.TryGet(id);
        link = id.empty() ? nullptr : static_cast<T*>(FindNamesake(first ? first->definition : nullptr, type));
        if (!link && !id.empty())
            faults.push_back(fmt::format("{}: {}: there is no {} {}", Locate(definition), field, kind, id));
        return link != nullptr;
    };
    const reflect::Type& type = definition.GetType();
    // The next level must be of this definition's class. An id that leads nowhere is cleared, so
    // that levelUpID and next agree.
    if (!find("levelUpID", definition.levelUpID, definition.next, type, definition.cardType))
        definition.levelUpID.clear();

    if (type.IsA(*reflect::TypeOf<EquippableBaseCardDefinition>())) {
        auto& equippable = static_cast<EquippableBaseCardDefinition&>(definition);
        find("baseID", equippable.baseID, equippable.base, type, equippable.cardType);
    } else if (type.IsA(*reflect::TypeOf<WeaponPartCardDefinition>())) {
        auto& part = static_cast<WeaponPartCardDefinition&>(definition);
        find("baseWeaponID", part.baseWeaponID, part.baseWeapon, *reflect::TypeOf<WeaponCardDefinition>(), "weapon");
    } else if (type.IsA(*reflect::TypeOf<WeaponCardDefinition>())) {
        auto& weapon = static_cast<WeaponCardDefinition&>(definition);
        // Emptied first, so that linking again doesn't double the parts. Ids that name no part are
        // left out, and the others keep their order.
        weapon.parts.clear();
        for (const std::string& id : weapon.initialParts)
            if (const WeaponPartCardDefinition* part = nullptr;
                find("initialParts", id, part, *reflect::TypeOf<WeaponPartCardDefinition>(), "wpart"))
                weapon.parts.push_back(part);
    }
}

void CardCatalogue::CutCircles(std::vector<std::string>& faults)
{
    std::unordered_map<const CardDefinition*, const CardDefinition*> walks; // By which definition each was first reached.
    for (CardDefinition* start : all) {
        // Chains that were walked before need no second look.
        for (CardDefinition* step = start; step && walks.try_emplace(step, start).second; step = step->next) {
            // It's a circle if this same walk has reached the next one before: where the third of
            // three leads back to the first, the third loses its link and the chain of three
            // remains. What an earlier walk reached is no circle, since that walk cut its own. At
            // the end of a chain next is null, which is never a key.
            if (const auto walk = walks.find(step->next); walk != walks.end() && walk->second == start) {
                faults.push_back(fmt::format("{}: levelUpID: {} came before", Locate(*step), step->levelUpID));
                step->levelUpID.clear();
                step->next = nullptr;
            }
        }
    }
}

CardRarity CardCatalogue::GetRarity(std::string_view friendlyID, CardRarity fallBack) const
{
    using enum CardRarity;

    if (friendlyID.starts_with("commodityTicket"))
        return Epic;
    if (friendlyID.starts_with("commodityGem"))
        return Legendary;
    // The range is checked before the cast, so a rating of 0 or 6 gives the fallback.
    if (const auto* weapon = Find<WeaponCardDefinition>(friendlyID))
        return weapon->starRating >= 1 && weapon->starRating <= 5 ? static_cast<CardRarity>(weapon->starRating) : fallBack;
    return ReadRarity(FindRarityName(*this, friendlyID), fallBack);
}

CardRarity ReadRarity(std::string_view name, CardRarity fallBack)
{
    using enum CardRarity;

    // Unknown is a name like the others: the text "unknown" gives Unknown, not the fallback.
    for (const CardRarity rarity : {Unknown, Common, Rare, Epic, Legendary, Mythical})
        if (StringHelper::EqualsIgnoreCase(name, EnumHelper::EnumName(rarity)))
            return rarity;
    return fallBack;
}
