/*
 * Keeps two kinds of facts for menu badges: which families of cards are new to the player, and how
 * many cards are ready to be unlocked or upgraded. The new families are read from the device when
 * a kind is first asked for, and written back when its set changes. The counts are kept for each
 * kind with the version of the player's cards, and made again only when that version differs.
 * EachFrame compares the same version for each tracked badge, and passes fresh counts to those
 * that can be shown.
 */
#include "cards/CardUIStateManager.h"

#include "cards/CardDefinitionManager.h"
#include "cards/CardProgress.h"
#include "cards/MissionWords.h"
#include "cards/kinds/PerkCardDefinition.h"
#include "cards/kinds/SquadCardDefinition.h"
#include "core/MenuModes.h"
#include "data/Base64.h"
#include "data/PlayerPrefsHelper.h"
#include "player/ProfileManager.h"

namespace
{

// Has the bits of all types below, also the 4 of unlisted ones. A new type needs a bit within
// these 16, or cards for all missions won't count in it.
constexpr std::uint32_t allMissionTypes = 0xFFFF;

std::uint32_t GetMissionTypeBit(std::string_view missionType)
{
    using Words = MissionWords;
    constexpr std::array<std::pair<std::string_view, std::uint32_t>, 8> bits{{{CardUIStateManager::specialMissionType_All, allMissionTypes},
                                                                              {Words::arenaMissionType, 1},
                                                                              {Words::pvpMissionType, 2},
                                                                              {Words::zombieMissionType, 8},
                                                                              {Words::alienMissionType, 16},
                                                                              {Words::robotMissionType, 32},
                                                                              {Words::polarMissionType, 128},
                                                                              {Words::doboMissionType, 256}}};
    const auto found = std::ranges::find(bits, missionType, &std::pair<std::string_view, std::uint32_t>::first);
    // Types that aren't listed share the bit 4, so a perk for one of them counts in the others
    // too.
    return found == bits.end() ? 4 : found->second;
}

/// "perkCalm_" of "perkCalm_2_0"
std::string GetFamily(std::string_view friendlyID)
{
    // An id without "_" is taken whole, since substr then reaches to the end.
    return fmt::format("{}_", friendlyID.substr(0, friendlyID.find('_')));
}

/// That of a card or a family.
bool HasFamily(const SharedCards& cards, std::string_view friendlyID)
{
    const auto getName = [](std::string_view id) { return id.substr(0, id.find('_')); };
    return std::ranges::any_of(cards, [&](const SharedCard& card) { return getName(card->fID) == getName(friendlyID); });
}

std::string GetCountKey(std::string_view cardType)
{
    return fmt::format("UI_CUSM_{}_NewCardCount", cardType);
}

std::string GetFamilyKey(std::string_view cardType, std::int32_t index)
{
    return fmt::format("UI_CUSM_{}_NewCardFID_{}", cardType, index);
}

/// Without those that the player has lost.
Set<std::string> ReadNewCards(const std::string& cardType, const SharedCards& cards)
{
    Set<std::string> families;
    const std::int32_t count = PlayerPrefsHelper::ReadInt(GetCountKey(cardType), 0); // It may be damaged.
    // Ends at the first key that is absent, so a count that is far too high costs no more than the
    // entries that exist. One below 0 reads nothing.
    for (std::int32_t i = 0; i < count && PlayerPrefsHelper::ContainsKey(GetFamilyKey(cardType, i)); ++i) {
        const std::optional<std::string> family = FromBase64(PlayerPrefsHelper::ReadString(GetFamilyKey(cardType, i), ""));
        // Text that can't be decoded is passed over, and the entries after it are still read.
        if (family && !family->empty() && HasFamily(cards, *family))
            families.insert(*family);
    }
    return families;
}

/// In which types of missions the card is of use. 0 for one that has no ranks. What the card calls itself in its file may be wrong.
std::uint32_t GetMissionTypes(const MetaCard& card)
{
    const auto* definition = CardDefinitionManager::CardDefinition<EquippableBaseCardDefinition>(card.fID);
    if (!definition || !definition->GetNext())
        return 0;
    if (dynamic_cast<const SquadCardDefinition*>(definition))
        return allMissionTypes;
    // The base definition lists the missions for the whole chain. If there is none, the cast gives
    // null and the card counts nowhere.
    const auto* perk = dynamic_cast<const PerkCardDefinition*>(definition->GetBaseDef());
    if (!perk)
        return 0;
    std::uint32_t types = 0;
    // A perk for arena and zombie missions gets 1 | 8 = 9.
    for (const std::string& type : perk->missionTypes)
        types |= GetMissionTypeBit(type);
    return types;
}

} // namespace

// The pointer leads into newCards. Don't keep it across another call, which clears the map if the
// player has changed.
Set<std::string>* CardUIStateManager::FindNewCards(const std::string& cardType)
{
    const ProfileManager& profile = *ProfileManager::Instance();
    // Without a valid id the sets of the last known player stay.
    if (profile.GetUID().Valid() && profile.GetUID() != player) {
        player = profile.GetUID();
        newCards.clear();
    }
    if (Set<std::string>* known = newCards.TryGet(cardType))
        return known;
    const SharedCards& cards = profile.Cards(cardType);
    // Nothing is remembered while the cards are empty. Otherwise an empty set would be kept from
    // before they came, and the stored families would never be read.
    return cards.empty() ? nullptr : &(newCards[cardType] = ReadNewCards(cardType, cards));
}

// FindNewCards must have made the entry for this kind before, since at() doesn't create one.
void CardUIStateManager::StoreNewCards(const std::string& cardType) const
{
    std::int32_t count = 0;
    for (const std::string& family : newCards.at(cardType))
        PlayerPrefsHelper::WriteString(GetFamilyKey(cardType, count++), ToBase64(family));
    // Keys beyond the count may stay behind. If three families become two, the one with index 2 is
    // still there, but reading stops before it.
    PlayerPrefsHelper::WriteInt(GetCountKey(cardType), count);
}

void CardUIStateManager::AddNewCard(const MetaCard& card)
{
    const std::string cardType(CardDefinitionManager::CardTypeFromFriendlyID(card.fID));
    Set<std::string>* families = FindNewCards(cardType);
    // The card must be among the player's cards by now. The device is written to only if the
    // family wasn't in the set yet.
    if (families && HasFamily(ProfileManager::Instance()->Cards(cardType), card.fID) && families->insert(GetFamily(card.fID)).second)
        StoreNewCards(cardType);
}

void CardUIStateManager::RemoveNewCard(const MetaCard& card)
{
    const std::string cardType(CardDefinitionManager::CardTypeFromFriendlyID(card.fID));
    if (Set<std::string>* families = FindNewCards(cardType); families && families->erase(GetFamily(card.fID)) > 0)
        StoreNewCards(cardType);
}

bool CardUIStateManager::GetIsNewCard(const MetaCard& card)
{
    const Set<std::string>* families = FindNewCards(std::string(CardDefinitionManager::CardTypeFromFriendlyID(card.fID)));
    return families && families->contains(GetFamily(card.fID));
}

void CardUIStateManager::PrepareForCardRewards()
{
    ProfileManager::Instance()->SnapshotCards();
}

bool CardUIStateManager::GetIsNewlyRewardedCard(const MetaCard& card)
{
    // Compares with the cards as they were at the last PrepareForCardRewards. If that snapshot is
    // empty, no card passes for new.
    const SharedCards& before = ProfileManager::Instance()->OldCards();
    if (card.fID.empty() || card.fID.starts_with("commodity") || card.fID.starts_with("misc") || before.empty())
        return false;
    // Weapons are compared by their full id, so another rank of a weapon counts as new. For the
    // other cards a higher rank of a known family doesn't.
    if (card.fID.starts_with("weapon"))
        return std::ranges::none_of(before, [&](const SharedCard& each) { return each->fID == card.fID; });
    return !HasFamily(before, card.fID);
}

// Works out what one card adds to the counts. A result of 0 for missionTypes means that it adds
// nothing, be it not ready, still upgrading or of no use in missions.
CardUIStateManager::CountedCard CardUIStateManager::CountCard(const SharedCard& card)
{
    const CardProgress progress = CardProgress::Create(card.get());
    const bool isUpgrading = card->TimeTillUpgrade() > ServerTime::Span::zero();
    // How far a locked one has come, the first of its friendly id tells.
    const bool asksAnother = progress.GetIsLocked() && ProfileManager::Instance()->FindCard(card->fID) != card;
    return {.card = card,
            .missionTypes = progress.GetIsReady() && !isUpgrading ? GetMissionTypes(*card) : 0, // Most cards aren't ready.
            .mayChange = card->levelUpTime || asksAnother};
}

void CardUIStateManager::CountUpgrades(const std::string& cardType, Upgrades& counted)
{
    counted.cardsVersion = ProfileManager::CardsVersion();
    // The old catalogue is held until here, so a new one can't have its address and the comparison
    // can be relied on. Other definitions may change the outcome for each card, hence all are
    // counted again.
    if (counted.catalogue != CardDefinitionManager::KeepCatalogue())
        counted.cards.clear();
    counted.catalogue = CardDefinitionManager::KeepCatalogue();
    counted.counts.clear();

    const SharedCards& cards = ProfileManager::Instance()->Cards(cardType);
    // Added entries have no card yet, so they differ from the player's and are counted below.
    counted.cards.resize(cards.size());
    bool hasMoved = false; // Then those that follow may have become the first of their friendly id, or no longer be it.
    for (std::size_t i = 0; i < cards.size(); ++i) {
        CountedCard& each = counted.cards[i];
        if (hasMoved || each.mayChange || each.card != cards[i]) {
            // If B is removed from A, B, C, the second place now has C instead of B, and all from
            // there on are counted anew. A card replaced by one with the same id doesn't cause
            // this, nor does one added at the end.
            hasMoved = hasMoved || (each.card && each.card->fID != cards[i]->fID);
            each = CountCard(cards[i]);
        }
        if (each.missionTypes == 0)
            continue;
        // Cards are grouped by their exact set of bits. Two perks with 9 and a squad card with all
        // bits give the pairs (9, 2) and (65535, 1).
        const auto same = std::ranges::find(counted.counts, each.missionTypes, &std::pair<std::uint32_t, std::int32_t>::first);
        if (same == counted.counts.end())
            counted.counts.emplace_back(each.missionTypes, 1);
        else
            ++same->second;
    }
}

std::int32_t CardUIStateManager::GetUpgradeCount(std::string_view missionType, std::string_view cardType)
{
    if (cardType.empty())
        return 0;
    Upgrades& counted = upgrades[std::string(cardType)];
    // A new entry has version -1, which leads to its first count.
    if (counted.cardsVersion != ProfileManager::CardsVersion())
        CountUpgrades(std::string(cardType), counted);
    std::int32_t sum = 0;
    // With the pairs (9, 2) and (65535, 1), zombie missions with bit 8 get 2 + 1 = 3, and pvp
    // missions with bit 2 get 1. A pair is added once, however many bits match.
    for (const auto& [types, count] : counted.counts)
        sum += types & GetMissionTypeBit(missionType) ? count : 0;
    return sum;
}

UINotifyCounts CardUIStateManager::GetNotifyCount(std::string_view missionType, std::string_view cardTypeA, std::string_view cardTypeB)
{
    // An empty second kind adds 0. The same kind given twice would be counted twice.
    return {.info = GetUpgradeCount(missionType, cardTypeA) + GetUpgradeCount(missionType, cardTypeB)};
}

void CardUIStateManager::AddTrackedNotify(ICardBadge& badge, std::string missionType, std::string cardTypeA, std::string cardTypeB)
{
    // Leaves one entry for each badge. The new one starts with version -1, so the badge is due at
    // the next frame in which it can be shown.
    RemoveTrackedNotify(badge);
    badges.push_back({&badge, std::move(missionType), std::move(cardTypeA), std::move(cardTypeB)});
}

void CardUIStateManager::RemoveTrackedNotify(const ICardBadge& badge)
{
    // Entries whose badge is gone are cleared away here as well.
    std::erase_if(badges, [&](const Tracked& each) { return !each.badge || each.badge == &badge; });
}

void CardUIStateManager::EachFrame()
{
    if (badges.empty() || !IsInMenus())
        return;
    const std::int32_t version = ProfileManager::CardsVersion();
    for (std::size_t i = 0; i < badges.size(); ++i) { // One that is shown may begin to track something.
        // A badge that can't be shown keeps its old version, and so catches up once it can.
        if (badges[i].cardsVersion == version || !badges[i].badge || !badges[i].badge->CanShow())
            continue;
        badges[i].cardsVersion = version;
        // A copy, since Show may add or remove entries and so move the one at i. For the same
        // reason the version is stored before the call.
        const Ref<ICardBadge> badge = badges[i].badge;
        badge->Show(GetNotifyCount(badges[i].missionType, badges[i].cardTypeA, badges[i].cardTypeB));
    }
}

#include "cards/CardUIStateManager.described.h"
