/*
 * Turns the player's cards and the purchases on offer into CardEntry rows: localized text and,
 * where a touch can do something, a closure that asks the server for it. ListOwnCards walks the
 * profile kind by kind and hands each card to the describer for its definition, while
 * ListPurchases walks the purchase items. The describers share AddUpgrade, which decides between
 * starting an upgrade and finishing one. Closures hold copies of ids and level counts instead of
 * cards or definitions, so a row can outlast the card objects it was made from.
 */
#include "exhibits/cards/CardEntries.h"

#include "cards/CardDefinitionManager.h"
#include "cards/CardNames.h"
#include "cards/CardProgress.h"
#include "cards/Consumables.h"
#include "cards/GachaManager.h"
#include "cards/HeroExperience.h"
#include "cards/PurchaseItem.h"
#include "cards/WeaponParts.h"
#include "cards/kinds/BoostCardDefinition.h"
#include "cards/kinds/EquippableBaseCardDefinition.h"
#include "cards/kinds/HeroCardDefinition.h"
#include "cards/kinds/MiscCardDefinition.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/kinds/WeaponPartCardDefinition.h"
#include "core/EnumHelper.h"
#include "engine/World.h"
#include "frontend/cards/LootDropManager.h"
#include "player/CardAmount.h"
#include "player/CardRequests.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/TimeFormats.h"

using namespace std::chrono_literals;

namespace
{

std::string GetName(std::string_view friendlyID)
{
    // Boosts are named after their slot, which counts from zero in the definition and from one on
    // screen: slotNumber 0 reads as 1.
    if (const auto* boost = CardDefinitionManager::CardDefinition<BoostCardDefinition>(friendlyID))
        return TextManager::Msg("TX_CARDS_Boost", {{"<SLOT>", std::to_string(boost->slotNumber + 1)}});
    // An id without a definition still gets a name, by a key made from the id itself:
    // "commodityCash" would look up "TX_Gacha_commodityCash".
    const CardDefinition* definition = CardDefinitionManager::CardDefinition(friendlyID);
    return TextManager::Msg(definition ? GetNameKey(*definition) : fmt::format("TX_Gacha_{}", friendlyID));
}

/// "100 Cash" for "commodityCash:100"
std::string DescribeAmount(std::string_view text)
{
    // Text that can't be read as an amount is taken as a bare friendly id and named without a
    // count.
    const std::optional<CardAmount> amount = CardAmount::Read(text);
    return amount ? fmt::format("{} {}", FormatNumber(amount->count), GetName(amount->friendlyID)) : GetName(text);
}

/// Empty for commodities and the like, which have none.
std::string DescribeRarity(std::string_view friendlyID)
{
    // An equippable card's own definition is asked first. For the rest the manager looks the
    // rarity up by id, and both ways fall back to Unknown, which becomes empty text.
    const auto* equippable = CardDefinitionManager::CardDefinition<EquippableBaseCardDefinition>(friendlyID);
    const CardRarity rarity = equippable ? ReadRarity(equippable->GetRarityName(), CardRarity::Unknown)
                                         : CardDefinitionManager::GetRarity(friendlyID, CardRarity::Unknown);
    return rarity == CardRarity::Unknown ? "" : TextManager::Msg(fmt::format("TX_RARITY_{}", EnumHelper::EnumName(rarity)));
}

std::string DescribeLevel(std::int64_t level, std::int64_t maximum)
{
    return TextManager::Msg("TX_CARDS_Level", {{"<LEVEL>", std::to_string(level)}, {"<MAX>", std::to_string(maximum)}});
}

// The text behind the key needs a <PRICE> placeholder. The cost comes in the raw form of
// "commodityCash:100" and is put into words here.
std::string WithPrice(std::string_view key, std::string_view cost)
{
    return TextManager::Msg(key, {{"<PRICE>", DescribeAmount(cost)}});
}

/// While an upgrade is under way, it can be finished.
void AddUpgrade(CardEntry& entry, const SharedCard& card, std::string_view cost, std::int32_t levels = 1)
{
    // An upgrade under way takes precedence, so a second one is never offered on top of it and the
    // cost and levels are ignored. With neither a running upgrade nor a cost, the entry stays as
    // it was, without an action.
    if (card->ValidTimeTillUpgrade()) {
        const auto left = std::chrono::duration_cast<std::chrono::milliseconds>(card->TimeTillUpgrade());
        // The price of finishing follows from the time left, with a separate conversion for
        // chests. It is only shown: the request carries just the card's id, so the number on the
        // row is as old as the row.
        const std::int32_t price =
            card->Type() == ProfileManager::MiscCardType ? MetaConstsManager::TimeChestToHard(left) : MetaConstsManager::TimeToHard(left);
        entry.action = TextManager::Msg("TX_CARDS_Finish", {{"<TIME>", FormatTimeCountdown(left)}, {"<PRICE>", FormatNumber(price)}});
        entry.request = [id = card->iID] { return RequestFinishLevelUp(id); };
    } else if (!cost.empty()) {
        entry.action = WithPrice("TX_CARDS_Upgrade", cost);
        entry.cost = cost;
        entry.request = [id = card->iID, levels] { return RequestLevelUp(id, levels, false); };
    }
}

// Two levels are compared here: the one the player's XP has reached, and the one his hero card
// stands at. With XP for level 6 and a card of level 4, levels is 2, so the row offers level 6 and
// the request asks for two steps at once. If they are equal, there is nothing to take and no
// action.
CardEntry DescribeHero(const SharedCard& card, const HeroCardDefinition& definition)
{
    const XPProgress progress = GetHeroXPProgress();
    const std::int32_t levels = progress.level - definition.level;
    // <MAX> is the XP between this level and the next, as a difference of two totals: with totals
    // of 300 and 500 it shows 200.
    CardEntry entry{.name = TextManager::Msg("TX_CARDS_Hero"),
                    .details = TextManager::Msg(
                        "TX_CARDS_XP", {{"<LEVEL>", std::to_string(definition.level)},
                                        {"<XP>", FormatNumber(ProfileManager::Instance()->XP())},
                                        {"<MAX>", FormatNumber(GetTotalXP(definition.level + 1, 0) - GetTotalXP(definition.level, 0))}})};
    if (levels > 0) {
        entry.action = TextManager::Msg("TX_CARDS_TakeLevel", {{"<LEVEL>", std::to_string(progress.level)}});
        entry.request = [id = card->iID, levels] { return RequestLevelUp(id, levels, true); };
    }
    return entry;
}

// Serves perks and squad members alike. Both texts get the same four values, so either may use
// whichever placeholders it needs.
CardEntry DescribeEquippable(const SharedCard& card, const EquippableBaseCardDefinition& definition)
{
    const CardProgress progress = CardProgress::Create(card.get());
    CardEntry entry{.name = GetName(card->fID),
                    .details = TextManager::Msg(progress.GetIsLocked() ? "TX_CARDS_Locked" : "TX_CARDS_Rank",
                                                {{"<RARITY>", DescribeRarity(card->fID)},
                                                 {"<RANK>", std::to_string(progress.rank)},
                                                 {"<LEVEL>", std::to_string(progress.level)},
                                                 {"<MAX>", std::to_string(progress.maxLevel)}})};
    // Unlocking may skip ranks: from rank 0 with an unlockRank of 3 it asks for three levels in
    // one request. An ordinary upgrade is one level.
    if (progress.GetCanUnlock() || progress.GetCanUpgrade())
        AddUpgrade(entry, card, progress.cost, progress.GetCanUnlock() ? progress.unlockRank - definition.rank : 1);
    return entry;
}

/// The player has no card of a part that he hasn't upgraded yet.
CardEntry DescribePart(const WeaponCardDefinition& weapon, const WeaponPartCardDefinition& firstRank)
{
    // firstRank only tells which part of the weapon is meant; level, cost and name come from the
    // definition found here. The lookup must succeed, since its result is dereferenced at once.
    const WeaponPartCardDefinition& part = *GetPartDefFromType(weapon.friendlyID, firstRank.wpart);
    const SharedCard card = ProfileManager::Instance()->FindCard(part.friendlyID);
    const std::int32_t level = GetPartLevel(part);
    CardEntry entry{.name = fmt::format("– {}", TextManager::Msg("TX_CARDS_Part_" + part.wpart)),
                    .details = DescribeLevel(level, GetPartMaxLevel(part))};
    const std::string cost = GetPartLevelUpCost(part, level);
    // With a card, its instance id serves to start or finish an upgrade. Without one there is no
    // such id, so the first upgrade is requested by the friendly id of the part.
    if (card) {
        AddUpgrade(entry, card, cost);
    } else if (!cost.empty()) {
        entry.action = WithPrice("TX_CARDS_Upgrade", cost);
        entry.request = [id = part.friendlyID] { return RequestStartLevelUp(id, false); };
    }
    return entry;
}

// The highest level is that of the last definition in the chain: if the definitions run from level
// 1 to level 5, the row shows 5 as the maximum, whichever of them the card is at. The cast relies
// on a boost being followed only by boosts, and the loop on the chain having an end.
CardEntry DescribeBoost(const SharedCard& card, const BoostCardDefinition& definition)
{
    const auto* last = &definition;
    while (last->GetNext())
        last = static_cast<const BoostCardDefinition*>(last->GetNext());
    CardEntry entry{.name = GetName(card->fID), .details = DescribeLevel(definition.GetPerkBoostLevel(*card), last->level)};
    AddUpgrade(entry, card, definition.GetPerkBoostLevelUpCost(*card));
    return entry;
}

/// Chests take time to open.
CardEntry DescribeChest(const SharedCard& card, const MiscCardDefinition& definition)
{
    CardEntry entry{.name = GetName(card->fID), .details = DescribeRarity(card->fID)};
    // A chest is in one of three states. Without a next definition it is ready, and selling it is
    // what opens it. With an upgrade running, it can be finished early. Otherwise a touch starts
    // the wait, as a level-up by one.
    if (!definition.GetNext()) {
        entry.action = TextManager::Msg("TX_CARDS_Open");
        entry.request = [id = card->iID] { return RequestSellCards({id}); };
    } else if (card->ValidTimeTillUpgrade()) {
        // No cost is needed, because the upgrade is known to be running and AddUpgrade works out
        // the price from the time left.
        AddUpgrade(entry, card, "");
    } else {
        const std::string time = FormatTimeLong(std::chrono::seconds(definition.levelUpTime));
        entry.action = TextManager::Msg("TX_CARDS_OpenIn", {{"<TIME>", time}});
        entry.request = [id = card->iID] { return RequestLevelUp(id, 1, false); };
    }
    return entry;
}

CardEntry DescribeCommodity(const SharedCard& card)
{
    CardEntry entry{.name = GetName(card->fID), .details = FormatNumber(card->value)};
    // Only commodities that have a consumable behind them can be used, one for each touch, and
    // only while some are left.
    if (ConsumableManager::GetDefFromCommodity(card->fID) && card->value > 0) {
        entry.action = TextManager::Msg("TX_CARDS_Use");
        entry.request = [id = card->iID] { return RequestConsume(id, 1); };
    }
    return entry;
}

/// They come by themselves.
CardEntry DescribeSupplyDrops()
{
    const LootDropManager& drops = *LootDropManager::Instance();
    // A drop that is already due would give a negative time, so the countdown stops at zero.
    const auto left = std::max(std::chrono::duration_cast<std::chrono::milliseconds>(drops.GetTimeUntilNextDrop()), 0ms);
    CardEntry entry{.name = TextManager::Msg("TX_CARDS_Drops", {{"<COUNT>", std::to_string(drops.GetChestCount())}}),
                    .details = drops.GetChestCount() == LootDropManager::maxChestCount
                                   ? TextManager::Msg("TX_CARDS_NoRoom")
                                   : TextManager::Msg("TX_CARDS_NextDrop", {{"<TIME>", FormatTimeCountdown(left)},
                                                                            {"<COUNT>", std::to_string(drops.GetDropsUntilEpic())}})};
    // Nothing is offered while the manager holds back refreshes of the interface, even if there
    // are chests.
    if (drops.GetChestCount() > 0 && !drops.GetStallUIRefresh()) {
        entry.action = TextManager::Msg("TX_CARDS_Open");
        // Collecting runs as a task of its own, so there is no handle to wait for and null is
        // returned. The manager is fetched again at the touch instead of being captured.
        entry.request = [] {
            World::StartTask(LootDropManager::Instance()->Collect());
            return nullptr;
        };
    }
    return entry;
}

} // namespace

// The order matters: an equippable definition wins over the commodity check, and what is neither
// gets a name and a rarity but no action.
CardEntry DescribeCard(const SharedCard& card)
{
    if (const auto* equippable = CardDefinitionManager::CardDefinition<EquippableBaseCardDefinition>(card->fID))
        return DescribeEquippable(card, *equippable);
    if (card->IsCommodityCard())
        return DescribeCommodity(card);
    return {.name = GetName(card->fID), .details = DescribeRarity(card->fID)};
}

std::vector<CardEntry> ListOwnCards()
{
    const ProfileManager& player = *ProfileManager::Instance();
    std::vector<CardEntry> entries{DescribeSupplyDrops()};
    // T is deduced from the describer's second parameter, so passing a function also selects the
    // type of definition. Cards whose definition is missing or of another type are left out.
    const auto add = [&]<class T>(std::string_view kind, CardEntry (*describe)(const SharedCard&, const T&)) {
        for (const SharedCard& card : player.Cards(kind))
            if (const T* definition = CardDefinitionManager::CardDefinition<T>(card->fID))
                entries.push_back(describe(card, *definition));
    };
    add(ProfileManager::HeroCardType, &DescribeHero);
    add(ProfileManager::PerkCardType, &DescribeEquippable);
    add(ProfileManager::SquadCardType, &DescribeEquippable);
    for (const SharedCard& card : player.WeaponCards()) {
        const auto* weapon = CardDefinitionManager::CardDefinition<WeaponCardDefinition>(card->fID);
        if (!weapon)
            continue;
        // The weapon's own row has no action, since upgrades belong to its parts, whose rows
        // follow directly.
        entries.push_back({.name = GetName(card->fID),
                           .details = TextManager::Msg("TX_CARDS_Weapon", {{"<RARITY>", DescribeRarity(card->fID)},
                                                                           {"<POINTS>", FormatNumber(weapon->GetCurrentWeaponPoints())}})});
        for (const WeaponPartCardDefinition* part : weapon->GetParts())
            entries.push_back(DescribePart(*weapon, *part));
    }
    add("boost", &DescribeBoost);
    for (const std::string_view kind : {ProfileManager::BulletSkinType, ProfileManager::WeaponSkinCardType})
        for (const SharedCard& card : player.Cards(kind))
            entries.push_back({.name = GetName(card->fID), .details = DescribeRarity(card->fID)});
    // Misc cards without an icon are passed over.
    for (const SharedCard& card : player.MiscCards())
        if (const auto* misc = CardDefinitionManager::CardDefinition<MiscCardDefinition>(card->fID); misc && !misc->cardIcon.empty())
            entries.push_back(DescribeChest(card, *misc));
    for (const SharedCard& card : player.CommodityCards())
        entries.push_back(DescribeCommodity(card));
    return entries;
}

std::vector<CardEntry> ListPurchases()
{
    std::vector<CardEntry> entries;
    for (const PurchaseItem& item : MetaPurchaseManager::GetPurchaseItems()) {
        // The first item stands for the whole purchase: name, rarity and region are taken from it.
        // An item without a definition is still listed; one with a definition but no name key is
        // not.
        const CardDefinition* card = item.items.empty() ? nullptr : CardDefinitionManager::CardDefinition(item.items.front());
        if (item.items.empty() || (card && GetNameKey(*card).empty()))
            continue; // Nothing for players: the game itself buys the cards of loadouts.
        const std::string& first = item.items.front();
        const std::string_view id = CardStore::TrimFriendly(first);
        CardEntry entry{.name = DescribeAmount(first), .details = DescribeRarity(id), .card = std::string(id)};
        std::int32_t minRegion = 0;
        // Fills minRegion, which counts from zero: 2 is shown as region 3. The action then only
        // states the requirement; with no request set, a touch does nothing.
        if (EquippableBaseCardDefinition::GetIsRegionLocked(id, &minRegion)) {
            entry.action = TextManager::Msg("TX_CARDS_Region", {{"<REGION>", std::to_string(minRegion + 1)}});
        } else {
            entry.action = WithPrice("TX_CARDS_Buy", item.Commodity());
            entry.cost = item.Commodity();
            entry.request = [purchase = item.id] { return RequestPurchaseItem(purchase); };
        }
        entries.push_back(std::move(entry));
    }
    return entries;
}
