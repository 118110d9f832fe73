/*
 * Takes the text of a reward apart into a card and a count. What the number behind the colon means
 * depends on the kind of card, so the constructor asks the card definitions; without a definition
 * the text stays whole in cardID and the count is 1. DecodeCustomCard cuts off its own prefix and
 * hands the rest to one of the two constructors.
 */
#include "cards/FriendlyIDData.h"

#include "cards/CardDefinitionManager.h"
#include "engine/NumberText.h"
#include "player/CardAmount.h"
#include "player/CardStore.h"

// Members are initialised in the order of their declaration, and this relies on it: isExclusive
// looks at friendlyID before it is moved away, and cardID needs both isExclusive and originalFID.
FriendlyIDData::FriendlyIDData(std::string friendlyID, bool isGuaranteed)
    : isGuaranteed(isGuaranteed), isExclusive(friendlyID.starts_with("E:")), originalFID(std::move(friendlyID)),
      cardID(originalFID.substr(isExclusive ? 2 : 0)), cardCount(1)
{
    const auto parts = SplitAmount(cardID);
    const CardDefinition* definition = parts ? CardDefinitionManager::CardDefinition(parts->first) : nullptr;
    if (!definition)
        return;
    const bool canHaveDuplicates = HasDuplicates(*definition);
    const std::optional<std::int32_t> duplicates = canHaveDuplicates ? FromText<std::int32_t>(parts->second) : std::nullopt;
    cardDuplicates = duplicates.value_or(0);
    // The first copy counts too: "perkCalm_1:3" has 3 duplicates and a count of 4. For
    // "commodityCash:100" the count is -1 and the text "100" is kept as it is.
    cardCount = duplicates ? cardDuplicates + 1 : -1;
    if (!duplicates)
        cardCountAsString = parts->second;
    // Other kinds keep their amount in cardID, because GetCommodityValue reads it from there.
    if (canHaveDuplicates)
        cardID = std::string(parts->first);
}

bool FriendlyIDData::HasDuplicates(const CardDefinition& definition)
{
    const std::string_view kind = definition.cardType;
    return kind == CardStore::GearCardType || kind == CardStore::PerkCardType || kind == CardStore::SquadCardType ||
           kind == CardStore::WeaponCardType;
}

std::optional<FriendlyIDData> FriendlyIDData::DecodeCustomCard(std::string_view text)
{
    constexpr std::string_view card = "CardFID:";
    constexpr std::string_view anyCard = "CardRarity:";

    if (text.starts_with(card))
        return FriendlyIDData(std::string(text.substr(card.size())));
    // "CardRarity:Epic:2" leaves "Epic:2" to be split. The name must match one of the four below
    // exactly.
    const auto parts = text.starts_with(anyCard) ? SplitAmount(text.substr(anyCard.size())) : std::nullopt;
    if (!parts)
        return std::nullopt;
    for (const auto& [name, rarity] : std::initializer_list<std::pair<std::string_view, CardRarity>>{
             {"Common", CardRarity::Common}, {"Rare", CardRarity::Rare}, {"Epic", CardRarity::Epic}, {"Legendary", CardRarity::Legendary}})
        if (parts->first == name)
            return FriendlyIDData(rarity, std::string(parts->second));
    return std::nullopt;
}

std::optional<FriendlyIDData::Amount> FriendlyIDData::GetCommodityValue() const
{
    const auto parts = cardID.starts_with("commodity") ? SplitAmount(cardID) : std::nullopt;
    const std::optional<std::int64_t> value = parts ? FromText<std::int64_t>(parts->second) : std::nullopt;
    return value ? std::optional(Amount{std::string(parts->first), *value}) : std::nullopt;
}

#include "cards/FriendlyIDData.described.h"
