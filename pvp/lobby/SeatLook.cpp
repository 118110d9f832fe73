/*
 * Works out what to show for a seat from its MetaPvPProfile. The ids of weapon, skin and figure
 * were named by that player's game, so they are looked up in this device's content first, and an
 * unknown one is replaced by a standard one or left out. Nothing is kept between calls.
 */
#include "pvp/lobby/SeatLook.h"

#include "cards/CardDefinitionManager.h"
#include "cards/LeagueManager.h"
#include "cards/kinds/SquadCardDefinition.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/kinds/WeaponSkinCardDefinition.h"
#include "core/StringHelper.h"
#include "pvp/lobby/MetaPvP.h"
#include "ui/widgets/players/XUIPanelPlayerInfo.h"
#include "world/characters/CharacterManager.h"
#include "world/characters/CharacterSkinDefinition.h"

namespace
{

// Takes the first squad member in the catalogue who has any parts, and gives an empty list if none
// has.
std::vector<std::string> GetStandardParts()
{
    for (const SquadCardDefinition& member : CardDefinitionManager::GetCatalogue().GetAll<SquadCardDefinition>())
        if (!member.skinParts.empty())
            return member.ResolvedSkinPartsList(false);
    return {};
}

/// Such as "Body" and "Legs". None if it's unknown.
std::vector<std::string> GetBodyParts(const std::string& skinPart)
{
    const auto* skin = CharacterManager::Instance()->SkinDefinitions().TryGet(skinPart);
    return skin ? (*skin)->BodyPartIDs() : std::vector<std::string>();
}

} // namespace

PlayerInfo GetPlayerInfo(const MetaPvPProfile& profile)
{
    // Null shows as league 0 below.
    const LeagueItem* league = LeagueManager::GetFromTrophyCount(profile.trophy);
    const std::string cartel = profile.CartelName();
    return {.name = profile.ClientName(),
            .cartel = PlayerCartel{.state = cartel.empty() ? PlayerCartel::State::None : PlayerCartel::State::Known,
                                   .name = cartel,
                                   .iconCodex = profile.cartelIcon},
            .crowns = profile.IsBot() ? std::vector<CrownItem>() : GetCrowns(static_cast<std::uint64_t>(profile.crownBits)),
            .league = league ? league->index : 0,
            .xp = profile.xp};
}

std::string GetWeaponID(const MetaPvPProfile& profile)
{
    const CardCatalogue& cards = CardDefinitionManager::GetCatalogue();
    if (cards.Find<WeaponCardDefinition>(profile.ClientWeaponID()))
        return profile.ClientWeaponID();
    // The type is compared in lower case, so "Rifle" matches too. Without a rifle that the menu
    // shows, the id stays empty.
    for (const WeaponCardDefinition& weapon : cards.GetAll<WeaponCardDefinition>())
        if (StringHelper::ToLower(weapon.weaponType) == "rifle" && !weapon.hideInMenu)
            return weapon.friendlyID;
    return "";
}

std::string GetWeaponSkinID(const MetaPvPProfile& profile)
{
    const std::string skin = profile.ClientWeaponSkinID();
    return CardDefinitionManager::GetCatalogue().Find<WeaponSkinCardDefinition>(skin) ? skin : "";
}

std::vector<std::string> GetSkinParts(const MetaPvPProfile& profile)
{
    std::vector<std::string> named = profile.ClientAssets();
    std::erase_if(named, [](const std::string& part) {
        return part.find('+') != part.npos || !CharacterManager::Instance()->SkinDefinitions().contains(part);
    });
    std::vector<std::string> covered;
    for (const std::string& part : named)
        std::ranges::copy(GetBodyParts(part), std::back_inserter(covered));

    // Say a named part covers "Body" and "Legs", and the standard parts are for "Body", "Legs" and
    // "Head": only the head stays of these. A standard part is judged by its first body part
    // alone, and dropped if it has none. If no named part is left, nothing is covered and the
    // standard figure stands.
    std::vector<std::string> parts = GetStandardParts();
    std::erase_if(parts, [&](const std::string& part) {
        const std::vector<std::string> own = GetBodyParts(part);
        return own.empty() || std::ranges::count(covered, own.front()) > 0;
    });
    parts.insert(parts.end(), named.begin(), named.end()); // The last one counts where several have the same.
    return parts;
}
