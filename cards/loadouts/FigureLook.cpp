/*
 * Works out which assets a figure wears. It picks a squad member by his place in the loadout,
 * takes the skin parts of his base definition and lays running crowns and medals over them, slot
 * by slot. The player's own look and that from a list of cards differ in their source and then
 * share GetLook. Asking for the player's own look can also send a request that fills an empty
 * squad, while the look from a list sends nothing. The remaining functions tell crowns and medals
 * from other parts by the prefixes of their names.
 */
#include "cards/loadouts/FigureLook.h"

#include "cards/CardDefinitionManager.h"
#include "cards/kinds/SquadCardDefinition.h"
#include "cards/loadouts/LoadoutCards.h"
#include "engine/NumberText.h"
#include "player/CardRequests.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"

namespace
{

// The first begins the friendly ids of cards, the second the names of skin parts;
// GetCrownSkinFromID leads from one to the other.
constexpr std::string_view crownPrefix = "miscCrown", medalPrefix = "skPropMedal";

/// The version of the cards when the server was last asked to fill a loadout without a squad.
Global<std::int32_t> filledAt = -1;

// The first time stamp is taken as the end. A card without any counts as not worn.
bool IsActive(const MetaCard& card)
{
    return !card.timeStamps.empty() && card.timeStamps.front().IsInTheFuture();
}

void AddCrowns(const SharedCards& miscCards, FigureLook& look)
{
    for (const SharedCard& card : miscCards) {
        if (!card->fID.starts_with(crownPrefix) || !IsActive(*card))
            continue;
        // If two active cards share a slot, the later one in the list wins. An id that matches the
        // prefix but has no known number gives an empty slot and is left out.
        if (const CrownSkin skin = GetCrownSkinFromID(card->fID); !skin.slot.empty())
            look.skinParts[skin.slot] = skin.skinPart;
    }
}

/// The members of the squad may be null.
FigureLook GetLook(const SharedCards& squad, const SharedCards& miscCards, const LookOptions& options)
{
    FigureLook look;
    // Place 0 is the player's figure and place 1 the partner. If that place is missing or null,
    // the look has no member, though crowns may still be added.
    const std::size_t place = options.partner ? 1 : 0;
    const SharedCard card = place < squad.size() ? squad[place] : nullptr;
    // Parts come from the base of the chain, so all steps of a member look alike.
    if (const auto* member = card ? CardDefinitionManager::CardDefinition<SquadCardDefinition>(card->fID) : nullptr)
        look.member = static_cast<const SquadCardDefinition*>(member->GetBaseDef());
    if (look.member)
        look.skinParts = look.member->ResolvedSkinPartsMap(options.includeFP);
    // Must follow the member's parts, since a crown replaces what he has in the same slot.
    if (options.showCrowns && MetaConstsManager::metaConsts->uiCrownsEnabled)
        AddCrowns(miscCards, look);
    return look;
}

/// Nobody, unless there are two.
SharedCards GetFirstMembers(const SharedCards& members)
{
    // Callers read both places without a further check, so a single member isn't enough.
    return members.size() < 2 ? SharedCards() : SharedCards{members[0], members[1]};
}

/// Most types of missions have no loadout until the player chooses one.
bool IsEmpty(const SharedCard& loadout)
{
    // Looks at the length alone: a list that holds nothing but empty ids isn't empty here, and its
    // figures are null.
    return !loadout || loadout->assignedIIDs.empty();
}

SharedCards GetCardsOfType(const SharedCards& cards, std::string_view type)
{
    SharedCards found;
    // Keeps the order of the cards, which decides who the first two members are.
    std::ranges::copy_if(cards, std::back_inserter(found), [&](const SharedCard& card) { return card->Type() == type; });
    return found;
}

std::vector<std::string> ListParts(const FigureLook& look)
{
    std::vector<std::string> parts;
    for (const auto& [slot, part] : look.skinParts)
        parts.push_back(part);
    return parts;
}

} // namespace

FigureLook GetGearSkinPartsMap(std::string_view missionType, const LookOptions& options)
{
    const ProfileManager& player = *ProfileManager::Instance();
    const SharedCard loadout = GetLoadoutCard(missionType, ProfileManager::SquadCardType);
    // Nulls must stay in, because GetLook goes by position. With an empty first slot and a partner
    // in the second, he would otherwise become the figure.
    SharedCards squad = GetMissionPerks(missionType, ProfileManager::SquadCardType, true);
    if (IsEmpty(loadout)) {
        // These two show at once, before the server has answered. The exchange stands last in the
        // condition, so the version is noted just when a request really goes out: after one at
        // version 7, further calls send nothing until the version changes. All types of missions
        // share that mark.
        squad = GetFirstMembers(player.SquadCards());
        // Screens ask in each frame: one request at a time, and no other if the server declines.
        if (loadout && !squad.empty() && std::exchange(*filledAt, player.Version()) != player.Version())
            RequestAttachIIDs(loadout->iID, {squad[0]->iID, squad[1]->iID}, Bind([](RequestHandle& request) { request.AckResponse(); }));
    }
    return GetLook(squad, player.MiscCards(), options);
}

FigureLook GetGearSkinPartsMap(const SharedCards& cards, std::string_view missionType, const LookOptions& options)
{
    const SharedCard loadout = GetLoadoutCard(cards, missionType, ProfileManager::SquadCardType);
    const SharedCards squad = IsEmpty(loadout) ? GetFirstMembers(GetCardsOfType(cards, ProfileManager::SquadCardType))
                                               : GetMissionPerks(cards, missionType, ProfileManager::SquadCardType, true);
    return GetLook(squad, GetCardsOfType(cards, ProfileManager::MiscCardType), options);
}

std::vector<std::string> GetGearSkinPartsList(std::string_view missionType, const LookOptions& options)
{
    return ListParts(GetGearSkinPartsMap(missionType, options));
}

std::vector<std::string> GetGearSkinPartsList(const SharedCards& cards, std::string_view missionType, const LookOptions& options)
{
    return ListParts(GetGearSkinPartsMap(cards, missionType, options));
}

std::vector<std::string> GetGearCrownAndMedalPartsList(const FigureLook& look)
{
    std::vector<std::string> parts = ListParts(look);
    std::erase_if(parts, [](const std::string& part) { return !part.starts_with(medalPrefix) && !part.starts_with("skPropCrown"); });
    return parts;
}

CrownSkin GetCrownSkinFromID(std::string_view cardID)
{
    // The position is the number in the card's id, so the order matters: "miscCrown_3" gives
    // "skPropMedal2" in slot "MedalP2". Numbers 0 and 1 are crowns, the others medals.
    constexpr std::array<std::pair<std::string_view, std::string_view>, 9> first{{{"skPropCrown", "CrownP"},
                                                                                  {"skPropCrown2", "CrownP2"},
                                                                                  {"skPropMedal", "MedalP"},
                                                                                  {"skPropMedal2", "MedalP2"},
                                                                                  {"skPropMedalZ", "MedalPZ"},
                                                                                  {"skPropMedalClanWP", "MedalClanWP"},
                                                                                  {"skPropMedalXP", "MedalXP"},
                                                                                  {"skPropMedalHunter", "MedalHunter"},
                                                                                  {"skPropMedalSoloEvent", "MedalSoloEvent"}}};
    constexpr std::size_t last = 32;

    // Skips the prefix and the underscore, ten characters. The minimum keeps substr from throwing
    // for shorter ids, which then yield an empty number.
    const std::string_view number = cardID.substr(std::min(cardID.size(), crownPrefix.size() + 1));
    const std::optional<std::size_t> index = FromText<std::size_t>(number);
    // Building the id again and comparing rejects other prefixes and other spellings:
    // "miscCrown_03" reads as 3, but isn't "miscCrown_3".
    if (!index || *index > last || cardID != fmt::format("{}_{}", crownPrefix, *index))
        return {};
    if (*index < first.size())
        return {std::string(first[*index].first), std::string(first[*index].second)};
    // Numbers 9 to 32 follow a pattern: 12 gives "skPropMedal12" in slot "Medal12".
    return {fmt::format("{}{}", medalPrefix, *index), fmt::format("Medal{}", *index)};
}

bool IsActiveMedal(const MetaCard& card)
{
    // Going by the skin part leaves out the two crowns, and cards of other kinds, whose part is
    // empty.
    return GetCrownSkinFromID(card.fID).skinPart.starts_with(medalPrefix) && IsActive(card);
}

std::string_view ResolveUIPlayerAnimController(const std::vector<std::string>& skinParts)
{
    // Crowns alone don't count, so a figure with just a crown gets "EnemyUI".
    const bool hasMedals = std::ranges::any_of(skinParts, [](const std::string& part) { return part.starts_with(medalPrefix); });
    return hasMedals ? uiPlayerAnimController : "EnemyUI";
}
