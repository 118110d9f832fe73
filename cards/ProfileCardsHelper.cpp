/*
 * Answers lookups on one list of cards, replaced whole by either the player's own or somebody
 * else's, so that answers agree until the next replacement. Searches run from the front and give
 * null where nothing matches. For a loadout, the kind of panel and the theme first become the word
 * of a mission type, by which its three cards are then sought in that same list.
 */
#include "cards/ProfileCardsHelper.h"

#include "cards/CardDefinitionManager.h"
#include "cards/MissionWords.h"
#include "cards/loadouts/LoadoutCards.h"
#include "player/ProfileManager.h"

namespace
{

// Each card is dereferenced, so the list may hold no nulls. The first match wins.
template<class Value>
SharedCard FindBy(Value MetaCard::* field, const auto& value, const SharedCards& cards)
{
    const auto card = std::ranges::find_if(cards, [&](const SharedCard& each) { return (*each).*field == value; });
    return card == cards.end() ? nullptr : *card;
}

} // namespace

void ProfileCardsHelper::FetchProfileCards()
{
    TakeCards(ProfileManager::Instance()->GetCards());
}

SharedCard ProfileCardsHelper::GetCard(std::string_view name) const
{
    return FindBy(&MetaCard::fID, name, profileCards);
}

// A missing card and one with value 0 look the same here; GetCard tells them apart.
std::int64_t ProfileCardsHelper::GetCardValue(std::string_view name) const
{
    const SharedCard card = GetCard(name);
    return card ? card->value : 0;
}

SharedCards ProfileCardsHelper::GetCardsOfType(std::string_view type) const
{
    SharedCards found;
    std::ranges::copy_if(profileCards, std::back_inserter(found), [&](const SharedCard& card) { return card->Type() == type; });
    return found;
}

std::string_view ProfileCardsHelper::GetMissionType(LoadoutPanelType dataType, ThemeManager::Theme theme)
{
    switch (dataType) {
    case LoadoutPanelType::Arena:
        return MissionWords::arenaMissionType;
    case LoadoutPanelType::EventTheme:
        // Unknown has to be caught before the call, since ThemeManager::GetMissionType would turn
        // it into the zombie type.
        return theme == ThemeManager::Theme::Unknown ? MissionWords::pvpMissionType : ThemeManager::GetMissionType(theme);
    case LoadoutPanelType::PvP:
        return MissionWords::pvpMissionType;
    // Campaign ends up here too, so its loadout is found by the rifle type.
    default:
        return MissionWords::rifleMissionType;
    }
}

ProfileCardsHelper::LoadoutCards ProfileCardsHelper::GetLoadoutCards(LoadoutPanelType dataType, ThemeManager::Theme theme) const
{
    const std::string_view missionType = GetMissionType(dataType, theme);
    const auto find = [&](std::string_view cardType) { return GetLoadoutCard(profileCards, missionType, cardType); };
    return {missionType, find(CardStore::SquadCardType), find(CardStore::PerkCardType), find(CardStore::WeaponCardType)};
}

SharedCards ProfileCardsHelper::ExtractAssignedIIDs(const SharedCard& card, const SharedCards& cards, bool includeEmpty)
{
    SharedCards assigned;
    if (!card)
        return assigned;
    for (const MetaID& id : card->assignedIIDs) {
        SharedCard found = FindBy(&MetaCard::iID, id, cards);
        if (found && !CardDefinitionManager::CardDefinition(found->fID))
            found = nullptr;
        // If the second of three ids isn't found, the result is {first, null, third} with
        // includeEmpty, else {first, third}, where places no longer match those in assignedIIDs.
        if (found || includeEmpty)
            assigned.push_back(std::move(found));
    }
    return assigned;
}
