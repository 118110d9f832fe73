/*
 * Carries out the rules for one player's cards: buying, giving, opening packs, upgrading and
 * equipping. The constructor first settles what time alone has brought, such as finished upgrades
 * and the subscription's gold, so that the other methods find cards that are up to date. Nearly
 * everything a player receives goes through Give, which opens packs and turns cards that he can't
 * use into their worth, and what he spends goes through Pay. Both change the player's cards in
 * place and may add some, so references to cards don't last beyond such calls. What the rules
 * forbid is thrown as Declined.
 */
#include "standin/CardRules.h"

#include <cmath>
#include <numeric>
#include <random>

#include "cards/CardUpgrade.h"
#include "cards/Consumables.h"
#include "cards/FriendlyIDData.h"
#include "cards/TimedCard.h"
#include "cards/WeaponParts.h"
#include "cards/kinds/BoostCardDefinition.h"
#include "cards/kinds/BulletSkinCardDefinition.h"
#include "cards/kinds/GearCardDefinition.h"
#include "cards/kinds/HeroCardDefinition.h"
#include "cards/kinds/MiscCardDefinition.h"
#include "cards/kinds/PerkCardDefinition.h"
#include "cards/kinds/SquadCardDefinition.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/kinds/WeaponPartCardDefinition.h"
#include "cards/kinds/WeaponSkinCardDefinition.h"
#include "cards/loadouts/MissionLoadouts.h"
#include "cards/loadouts/PerkSlots.h"
#include "core/Hashes.h"
#include "engine/Files.h"
#include "engine/Json.h"
#include "engine/NumberText.h"
#include "player/CardAmount.h"
#include "player/ProfileManager.h"
#include "server/GlobalVersion.h"
#include "standin/DataTimes.h"
#include "standin/Season.h"
#include "standin/StandIn.h"

namespace
{

// The prefix fits both subscriptions that follow it.
constexpr std::string_view subscriptionPrefix = "miscSub", subscription = "miscSub2", goldSubscription = "miscSubHard";
constexpr std::string_view seasonPass = "miscCrown_GoldPass";
constexpr std::string_view usualWorth = "commodityCash:250"; ///< of a card that the shop doesn't sell
constexpr std::string_view packToken = "commodityTGacha";    ///< for each pack bought; some packs take them

/// As without a file if there is none.
template<class T>
T ReadFile(const std::filesystem::path& path)
{
    // The file is read anew at each call.
    const std::optional<std::string> text = Files::Read(path);
    return text ? FromJson<T>(*text, {.file = path}) : T();
}

ServerShop ReadShop(const StandIn& server)
{
    const std::filesystem::path file = server.GetContent() / "server/Shop.json";
    return std::filesystem::exists(file) ? ReadWithTimes<ServerShop>(file, server.GetStart()) : ServerShop();
}

/// Null for a definition of another class.
template<class T>
const T* As(const CardDefinition* definition)
{
    // A null definition stays null, so the result of a search in the catalogue can be passed in
    // unchecked.
    return definition && definition->GetType().IsA(*reflect::TypeOf<T>()) ? static_cast<const T*>(definition) : nullptr;
}

template<class T>
T At(const std::vector<T>& list, std::size_t index)
{
    // Lists in a pack may be shorter than the number of rarities; what is missing counts as zero.
    return index < list.size() ? list[index] : T();
}

/// How likely each rarity is for a card that chance chooses. One of which the player can't have a card yet leaves its share to the others.
std::array<float, 5> GetOdds(const GachaManager::SSGachaInfo& pack, const std::array<std::vector<std::string>, 5>& cards)
{
    std::array<float, 5> odds{};
    for (std::size_t i = 0; i < odds.size(); ++i)
        odds[i] = cards[i].empty() ? 0 : At(pack.random, i);
    // With shares of 70, 25 and 5 and no card of the second rarity, the sum is 75 and the odds
    // become 0.93, 0 and 0.07. If all are 0 they stay so, as the division is then by 1.
    const float sum = std::accumulate(odds.begin(), odds.end(), 0.f);
    for (float& each : odds)
        each /= sum > 0 ? sum : 1;
    return odds;
}

/// The cards of that rarity, or else of the next higher one that has any, or of the next lower one. Null if none has.
const std::vector<std::string>* FindNearest(const std::array<std::vector<std::string>, 5>& cards, std::size_t rarity)
{
    for (std::size_t i = rarity; i < cards.size(); ++i)
        if (!cards[i].empty())
            return &cards[i];
    // Decreasing within the condition makes this begin one below the rarity and end at 0 without
    // wrapping around.
    for (std::size_t i = rarity; i-- > 0;)
        if (!cards[i].empty())
            return &cards[i];
    return nullptr;
}

/// Throws if the sum would be no number any more.
void Add(std::int64_t& value, std::int64_t count)
{
    // A negative count is refused too, so a value can't shrink on this way.
    if (count < 0 || __builtin_add_overflow(value, count, &value))
        throw Declined("Nobody can have so many");
}

/// Of others another one always brings something.
bool CanHaveEnough(const CardDefinition& definition)
{
    return As<EquippableBaseCardDefinition>(&definition) || As<WeaponCardDefinition>(&definition) ||
           As<BulletSkinCardDefinition>(&definition) || As<WeaponSkinCardDefinition>(&definition);
}

/// Whether another definition leads to it.
template<class T>
bool IsLaterStep(const CardCatalogue& catalogue, const CardDefinition& definition)
{
    // Compares addresses, so the definition must come from this very catalogue.
    return std::ranges::any_of(catalogue.GetAll<T>(), [&](const T& each) { return each.GetNext() == &definition; });
}

} // namespace

CardRules::CardRules(const ServerMessage& message, ServerPlayer& player)
    : server(message.server), player(player), now(message.server.GetTime()), folder(message.server.GetContent() / "data"), content(folder),
      consts(ReadFile<MetaConsts>(folder / GlobalVersion::TweakFileName())), shop(ReadShop(message.server)),
      levelBuffs(ReadFile<std::vector<WeaponLevelBuff>>(folder / "WeaponLevelBuffs.JSON")), random(std::random_device()())
{
    // The loop walks over the player's cards, so nothing called in it may add or remove one.
    for (MetaCard& card : player.cards)
        if (card.ValidTimeTillUpgrade() && card.levelUpTime->Time() <= now)
            EndUpgrade(card, content.catalogue.Find(card.fID));
    RenewSubscription();
}

/// Its gold has come whenever it was due, whether he has played or not.
void CardRules::RenewSubscription()
{
    const std::chrono::days pause(consts.subsHardRenewalDays);
    const auto gold = std::ranges::find(player.cards, goldSubscription, &MetaCard::fID);
    // A pause of 0 days would mean a division by zero below.
    if (gold != player.cards.end() && gold->lastCollectTime && !gold->timeStamps.empty() && pause.count() > 0 &&
        !consts.subsHardRenewalReward.empty()) {
        // After the subscription has ended no more gold falls due.
        const DateTime last = std::min(now, gold->timeStamps.front().Time());
        // With a pause of 7 days and 17 days gone by, this is 2. The time of collecting then moves
        // on by 14 days, not to now, so the other 3 count next time.
        const auto times = std::chrono::floor<std::chrono::days>(last - gold->lastCollectTime->Time()) / pause;
        if (times > 0) {
            // Set before Give, which may add a card and so make the iterator invalid.
            gold->lastCollectTime = ServerTime(gold->lastCollectTime->Time() + pause * times);
            Give(consts.subsHardRenewalReward.front(), times);
        }
    }
    // Only after the gold has been paid out, or what was due before the end would be lost with the
    // card.
    std::erase_if(player.cards, [&](const MetaCard& card) {
        return card.fID.starts_with(subscriptionPrefix) && !card.timeStamps.empty() && card.timeStamps.front().Time() <= now;
    });
}

// The reference points into the list of cards. Look the card up again after anything that may add
// or remove one.
MetaCard& CardRules::Find(const MetaID& id)
{
    const auto card = std::ranges::find(player.cards, id, &MetaCard::iID);
    if (card == player.cards.end())
        throw Declined("The player has no such card");
    return *card;
}

void CardRules::Remove(const MetaID& id)
{
    std::erase_if(player.cards, [&](const MetaCard& card) { return card.iID == id; });
}

// A part that the player has never upgraded has no card yet. It is made here, if it is the first
// step of a part of a weapon that he owns and he has no other step of that part.
MetaCard& CardRules::GetPart(const std::string& friendlyID)
{
    const auto card = std::ranges::find(player.cards, friendlyID, &MetaCard::fID);
    if (card != player.cards.end())
        return *card;
    const auto* part = As<WeaponPartCardDefinition>(content.catalogue.Find(friendlyID));
    const auto isSamePart = [&](const MetaCard& each) {
        const auto* owned = As<WeaponPartCardDefinition>(content.catalogue.Find(each.fID));
        return owned && owned->baseWeaponID == part->baseWeaponID && owned->wpart == part->wpart;
    };
    // The null check must stay in front: the conditions after it, and isSamePart, read through the
    // pointer.
    if (!part || IsLaterStep<WeaponPartCardDefinition>(content.catalogue, *part) ||
        std::ranges::count(player.cards, part->baseWeaponID, &MetaCard::fID) == 0 || std::ranges::any_of(player.cards, isSamePart))
        throw Declined("The player has no such part");
    return player.GetCard(friendlyID);
}

void CardRules::OpenChest(const MetaID& id)
{
    // A copy, because the rewards are still needed when the card has been removed.
    const MetaCard chest = Find(id);
    const auto* definition = As<MiscCardDefinition>(content.catalogue.Find(chest.fID));
    // An open chest is the end of a chain: it has no next step, but another one leads to it. So
    // locked chests are refused, and so are misc cards that belong to no chain.
    if (!definition || definition->GetNext() || !IsLaterStep<MiscCardDefinition>(content.catalogue, *definition))
        throw Declined("This is no chest that is open");
    Remove(id);
    for (const std::string& reward : chest.rewards)
        Give(reward);
}

void CardRules::CollectRewards(const MetaID& id)
{
    const std::string& friendlyID = Find(id).fID;
    if (friendlyID != "miscLeagueLevel" && !As<WeaponPartCardDefinition>(content.catalogue.Find(friendlyID)))
        throw Declined("Nothing waits in this card");
    // The list is emptied before the first reward is given, and the loop runs over what was taken
    // out. Giving may move the card itself.
    for (const std::string& reward : std::exchange(Find(id).rewards, {}))
        Give(reward);
}

// Which cards fit depends on the holder: weapons take their own parts anywhere and a skin at place
// 0, heroes and squad members take gear. Other holders must be named in a loadout, where the place
// matters as well.
bool CardRules::HasPlaceFor(const MetaCard& holder, std::size_t place, const MetaCard& card) const
{
    const CardDefinition* definition = content.catalogue.Find(card.fID);
    const CardDefinition* owner = content.catalogue.Find(holder.fID);
    if (As<WeaponCardDefinition>(owner)) {
        const auto* part = As<WeaponPartCardDefinition>(definition);
        return part ? part->baseWeaponID == holder.fID : place == 0 && As<WeaponSkinCardDefinition>(definition);
    }
    if (As<HeroCardDefinition>(owner) || As<SquadCardDefinition>(owner))
        return As<GearCardDefinition>(definition);
    const std::vector<std::string>& weaponTypes = consts.uiMissionGridVisibleTypes;
    const auto loadouts = ReadFile<std::vector<MissionLoadoutData>>(folder / "Loadouts.JSON");
    return std::ranges::any_of(loadouts, [&](const MissionLoadoutData& loadout) {
        // The place decides the type here: place 1 takes only weapons of the second type in the
        // list.
        if (holder.fID == loadout.equipWepName) {
            const auto* weapon = As<WeaponCardDefinition>(definition);
            return weapon && place < weaponTypes.size() && weapon->weaponType == weaponTypes[place];
        }
        return (holder.fID == loadout.equipCrewName && place < 2 && As<SquadCardDefinition>(definition)) ||
               (holder.fID == loadout.equipPerkName && place < perksPerMission && As<PerkCardDefinition>(definition)) ||
               (holder.fID == loadout.equipBSkinName && place < weaponTypes.size() && As<BulletSkinCardDefinition>(definition));
    });
}

void CardRules::Attach(const MetaID& id, std::span<const MetaID> attached)
{
    constexpr std::size_t maxPlaces = 32;

    MetaCard& holder = Find(id);
    if (attached.size() > maxPlaces)
        throw Declined(fmt::format("A card has at most {} places", maxPlaces));
    // All cards are checked before anything is assigned, so a refusal leaves the holder as it was.
    // An invalid id stands for an empty place and may occur more than once; a card may not.
    for (std::size_t place = 0; place < attached.size(); ++place)
        if (const MetaID& card = attached[place];
            card.Valid() && (std::ranges::count(attached, card) > 1 || !HasPlaceFor(holder, place, Find(card))))
            throw Declined("This card has no place there");
    holder.assignedIIDs.assign(attached.begin(), attached.end());
}

void CardRules::UseToken(const MetaID& id)
{
    MetaCard& card = Find(id);
    const auto tokens = ReadFile<std::vector<ConsumableDefinition>>(folder / "Consumables.JSON");
    const auto token = std::ranges::find(tokens, card.fID, &ConsumableDefinition::commodityID);
    if (token == tokens.end() || card.value < 1)
        throw Declined("The player has no such token");
    --card.value;
    if (card.fID == "commodityChestUnlock") {
        // Takes the first chest that still has a next step, and opens it without any payment for
        // the time.
        const auto chest = std::ranges::find_if(player.cards, [this](const MetaCard& each) {
            return each.fID.starts_with("miscChest") && content.catalogue.Find(each.fID) && content.catalogue.Find(each.fID)->GetNext();
        });
        if (chest == player.cards.end())
            throw Declined("The player has no chest that is locked");
        EndUpgrade(*chest, content.catalogue.Find(chest->fID));
        return;
    }
    const std::int32_t* seconds = shop.tokenTimes.TryGet(card.fID);
    // The new end replaces the old one: a token for 3600 seconds used with 600 left ends in 3600,
    // not in 4200. Prolong is what adds time.
    if (seconds && !token->miscCardID.empty())
        player.GetCard(token->miscCardID).timeStamps = {ServerTime(now + std::chrono::seconds(*seconds))};
}

bool CardRules::IsActive(std::string_view friendlyID) const
{
    return std::ranges::any_of(player.cards, [&](const MetaCard& card) {
        // The first time stamp is when the card ends; a card without one isn't active.
        return card.fID == friendlyID && !card.timeStamps.empty() && card.timeStamps.front().Time() > now;
    });
}

bool CardRules::HasBuff(std::int32_t stat) const
{
    const auto buffs = ReadFile<std::vector<BuffDefinition>>(folder / "BuffDefinitions.JSON");
    const auto changesStat = [&](std::string_view name) { // Perhaps with values: "buffCalm:5".
        const auto buff = std::ranges::find(buffs, name.substr(0, name.find(':')), &BuffDefinition::friendlyID);
        // The stat is given as the hash of its name, so the names are hashed to compare them.
        return buff != buffs.end() && std::ranges::count(buff->modifyStats, stat, &StringHelper::GetHashCode) > 0;
    };
    // It is enough to own such a card: whether it is equipped isn't asked, and neither is the
    // level that a weapon has reached.
    return std::ranges::any_of(player.cards, [&](const MetaCard& card) {
        const CardDefinition* definition = content.catalogue.Find(card.fID);
        const auto* step = As<EquippableBaseCardDefinition>(definition);
        const auto* rank = step ? step->GetRankBaseDef() : nullptr;
        if (const auto* member = As<SquadCardDefinition>(rank))
            return std::ranges::any_of(member->skills, changesStat);
        if (const auto* perk = rank ? As<PerkCardDefinition>(rank->GetBaseDef()) : nullptr)
            return std::ranges::any_of(perk->buffs, changesStat);
        const auto* weapon = As<WeaponCardDefinition>(definition);
        return weapon &&
               (std::ranges::any_of(weapon->buffs, changesStat) || std::ranges::any_of(levelBuffs, [&](const WeaponLevelBuff& each) {
                    return each.weaponBuffID == weapon->levelBuffID && changesStat(each.buffType);
                }));
    });
}

std::int32_t CardRules::CountBuff(std::int32_t stat, std::int32_t told, std::int32_t most) const
{
    // If 8 are told and 5 are the most, 5 count; without a card that changes the stat, none do.
    return told > 0 && HasBuff(stat) ? std::min(told, most) : 0;
}

void CardRules::Pay(std::string_view cost, std::int64_t times)
{
    // A cost that can't be read ends in std::bad_optional_access from value() below.
    const std::optional<CardAmount> amount = CardAmount::Read(cost);
    MetaCard& money = player.GetCard(amount.value().friendlyID);
    // What has been produced since the last time counts towards the payment.
    Collect(money);
    std::int64_t sum = 0;
    // Zero or negative numbers are refused, since subtracting a negative sum would bring money.
    // The product is checked for overflow before it is compared: 250 three times needs 750.
    if (times <= 0 || amount->count < 0 || __builtin_mul_overflow(amount->count, times, &sum) || money.value < sum)
        throw Declined("Too dear");
    money.value -= sum;
}

void CardRules::Collect(MetaCard& card) const
{
    using Days = std::chrono::duration<float, std::chrono::days::period>;

    const CardDefinition* definition = content.catalogue.Find(card.fID);
    // Only commodities that produce themselves go on from here.
    if (!definition || definition->produceFID != card.fID)
        return;
    // The benefit is in percent: a rate of 10 a day with 20 becomes 12.
    const float rate = definition->produceRate * (1 + GetVIPBenefit(&VIPManager::SSVIPData::energyRechargeInc) / 100);
    // A card that is collected for the first time has produced nothing yet, and a time in the
    // future counts as now.
    const float passed = card.lastCollectTime ? std::max(Days(now - card.lastCollectTime->Time()).count(), 0.f) : 0;
    // Who owns more than the cap, for example by buying, keeps it but gets nothing on top.
    const float room = std::max(static_cast<float>(definition->produceCap) - static_cast<float>(card.value), 0.f);
    // At 12 a day, 0.3 days bring 3.6; with 0.5 left from before that is 4.1. With a cap of 100
    // and 95 owned there is room for 5, so 4 are added and 0.1 is kept.
    const float produced = std::min(rate * passed + card.valueStore, room);
    const float whole = std::floor(produced);
    card.value += static_cast<std::int64_t>(whole);
    card.valueStore = produced - whole;
    // The time moves on even if nothing whole was added. The fraction in valueStore keeps frequent
    // calls from losing anything.
    card.lastCollectTime = ServerTime(now);
}

void CardRules::Give(std::string_view reward, std::int64_t times)
{
    // The text is tried as the name of a pack first, then as a card for a limited time, and at
    // last as a card with or without a number.
    const auto pack = std::ranges::find(content.gachas, reward, &GachaManager::SSGachaInfo::name);
    if (pack != content.gachas.end()) {
        for (std::int64_t k = 0; k < times; ++k)
            Open(*pack);
        return;
    }
    if (const std::optional<TimedCard> timed = TimedCard::Read(reward)) {
        if (times != 1)
            throw Declined("One at a time");
        Prolong(timed->friendlyID, timed->duration);
        return;
    }
    const std::optional<CardAmount> amount = CardAmount::Read(reward);
    const std::string_view id = amount ? amount->friendlyID : reward;
    const CardDefinition* definition = content.catalogue.Find(id);
    // The first of these doesn't count: "weaponRifle:2" are three.
    const std::int64_t uncounted = definition && FriendlyIDData::HasDuplicates(*definition) ? 1 : 0;
    std::int64_t count = uncounted;
    // For cards with an uncounted first one, "weaponRifle:2" gives 1 + 2 and a bare "weaponRifle"
    // 1 + 0. For others a bare id gives 0 + 1.
    Add(count, amount ? amount->count : 1 - uncounted);
    if (times < 0 || __builtin_mul_overflow(count, times, &count))
        throw Declined("Nobody can have so many");
    const auto tell = [&](std::int64_t part) {
        if (!given)
            return;
        // The index is that of the pack being opened, or 0 outside of packs, so there may be no
        // list for it yet.
        given->resize(std::max(given->size(), openPack + 1));
        (*given)[openPack].push_back(times == 1 && part == count ? std::string(reward) : CardAmount{id, part - uncounted}.ToText());
    };
    // These are given in one go. An id without a definition just raises the value of the card with
    // that id.
    if (!definition || !CanHaveEnough(*definition)) {
        tell(count);
        if (definition)
            GiveCard(*definition, count);
        else
            Add(player.GetCard(id).value, count);
        return;
    }
    std::int64_t used = 0;
    // One by one, as each card given may be the last that he can use.
    for (; used < count && IsOfUse(definition->friendlyID); ++used)
        GiveCard(*definition, 1);
    if (used > 0)
        tell(used);
    // Of three cards with only one of use, the other two become their worth twice: 500 cash at the
    // usual 250.
    if (used < count)
        Give(GetWorth(definition->friendlyID), count - used);
}

std::string_view CardRules::GetWorth(const std::string& friendlyID) const
{
    // Only an offer of this single card tells its price; in a bundle it can't be told from the
    // rest.
    const auto sale = std::ranges::find_if(content.purchases, [&](const PurchaseItem& purchase) {
        return purchase.items == std::vector{friendlyID} && !purchase.costs.empty();
    });
    return sale == content.purchases.end() ? usualWorth : sale->costs.front();
}

void CardRules::Prolong(std::string_view friendlyID, std::chrono::seconds time)
{
    std::vector<ServerTime>& times = player.GetCard(friendlyID).timeStamps;
    // With 2 hours left, 3 more end in 5 hours; if the card has run out, they count from now.
    times = {ServerTime((times.empty() ? now : std::max(now, times.front().Time())) + time)};
}

/// Whenever he buys it, it ends with the season.
void CardRules::GiveSeasonPass()
{
    const std::optional<ChallengeSeason> season = FindSeason(server);
    if (!season || IsActive(seasonPass))
        throw Declined("The player has it already, or there is no season");
    player.GetCard(seasonPass).timeStamps = {ServerTime(season->GetEnd())};
}

void CardRules::GiveCard(const CardDefinition& definition, std::int64_t count)
{
    if (As<MiscCardDefinition>(&definition)) { // Such as chests, of which each has a time of its own.
        // Each is a card of its own in the list, so the number has to stay small.
        if (count > 1000)
            throw Declined("Nobody can have so many");
        const bool isSubscription = definition.friendlyID.starts_with(subscriptionPrefix);
        // Ended subscriptions were removed by the constructor, so one that is still there is
        // running.
        if (isSubscription && (count != 1 || player.Has(definition.friendlyID)))
            throw Declined("The player has it already");
        if (definition.friendlyID == subscription)
            for (const std::string& reward : GetVIPData().signUpRewards)
                Give(reward);
        if (definition.friendlyID == seasonPass) {
            GiveSeasonPass();
            return;
        }
        if (const std::int32_t* seconds = shop.tokenTimes.TryGet(definition.friendlyID)) { // Such as a pass: another one prolongs it.
            // RenewSubscription counts the gold that is due from this moment; without it there
            // would be none.
            if (isSubscription)
                player.GetCard(definition.friendlyID).lastCollectTime = ServerTime(now);
            Prolong(definition.friendlyID, std::chrono::seconds(*seconds) * count);
            return;
        }
        for (std::int64_t k = 0; k < count; ++k)
            player.cards.push_back({.fID = definition.friendlyID, .iID = MetaID(MakeServerId())});
        return;
    }
    const auto* step = As<EquippableBaseCardDefinition>(&definition);
    // Of a chain of ranks the player has one card, whatever rank it has reached. Copies of any
    // rank add to that one.
    MetaCard* card = step ? FindSameChain(*step) : nullptr;
    const bool isCommodity = definition.cardType == ProfileManager::CommodityCardType;
    const bool isNew = !card && !player.Has(definition.friendlyID);
    const bool isLocked = step && step->rank < step->GetUnlockRank(); // Then the first one counts towards unlocking, too.
    MetaCard& owned = card ? *card : player.GetCard(definition.friendlyID);
    // Before adding: what has been produced is limited by the room below the cap, and the gift
    // would take up that room.
    Collect(owned);
    // Three of a new weapon give a value of 2, and three more make it 5. Commodities and cards
    // still to be unlocked count in full.
    Add(owned.value, isNew && !isCommodity && !isLocked ? count - 1 : count); // Of other cards the value counts the spare ones.
}

MetaCard* CardRules::FindSameChain(const EquippableBaseCardDefinition& step) const
{
    const auto card = std::ranges::find_if(player.cards, [&](const MetaCard& each) {
        const auto* owned = As<EquippableBaseCardDefinition>(content.catalogue.Find(each.fID));
        // Without the check for null, two cards that both lack a base would seem to be of the same
        // chain.
        return owned && owned->GetBaseDef() && owned->GetBaseDef() == step.GetBaseDef();
    });
    return card == player.cards.end() ? nullptr : &*card;
}

// Called before anything is paid. An offer is refused if any card in it belongs to a later region,
// or if nothing in it would be of use.
void CardRules::CheckUse(const std::vector<std::string>& items) const
{
    for (const std::string& item : items)
        if (const auto* step = As<EquippableBaseCardDefinition>(content.catalogue.Find(CardStore::TrimFriendly(item)));
            step && step->GetBaseDef() && step->GetBaseDef()->minRegion > GetRegion())
            throw Declined("The player hasn't come so far");
    // A token that comes with a pack is no reason to buy that pack.
    const auto isReason = [&](const std::string& item) { return (items.size() == 1 || !item.starts_with(packToken)) && IsOfUse(item); };
    if (!items.empty() && std::ranges::none_of(items, isReason))
        throw Declined("The player has all that he can use");
}

void CardRules::Buy(std::string_view purchaseID, std::int64_t times)
{
    const auto purchase = std::ranges::find(content.purchases, purchaseID, &PurchaseItem::id);
    if (purchase == content.purchases.end() || purchase->costs.empty())
        throw Declined("This isn't for sale");
    const auto isPack = [this](const std::string& item) {
        return std::ranges::count(content.gachas, item, &GachaManager::SSGachaInfo::name) > 0;
    };
    // Each round goes through the check and the payment again, so the use of a pack is judged by
    // what the earlier ones have brought.
    if (times > 1 && std::ranges::any_of(purchase->items, isPack)) { // The one before may have brought all that he can use.
        for (std::int64_t k = 0; k < times; ++k)
            Buy(purchaseID, 1);
        return;
    }
    CheckUse(purchase->items);
    // Payment comes first: if it is refused, no item has been given.
    Pay(purchase->costs.front(), times);
    for (const std::string& cost : purchase->costs | std::views::drop(1)) // Others are alternatives.
        if (cost.starts_with(packToken))
            Pay(cost, times);
    for (const std::string& item : purchase->items)
        Give(item, times);
}

std::int64_t CardRules::GetRegion() const
{
    const auto region = std::ranges::find(player.cards, "commoditySniperRgn", &MetaCard::fID);
    return region == player.cards.end() ? 0 : region->value;
}

// A pack is of use if a card in its deck is, or if it has no deck. Cards of a chain are as long as
// ranks need them, weapons as long as their level buffs go on, and skins once.
bool CardRules::IsOfUse(std::string_view item) const
{
    const auto pack = std::ranges::find(content.gachas, item, &GachaManager::SSGachaInfo::name);
    if (pack != content.gachas.end()) {
        const std::vector<std::string> cards = GetDeck(*pack);
        return cards.empty() || std::ranges::any_of(cards, [this](const std::string& card) { return IsOfUse(card); });
    }
    const std::string_view friendlyID = CardStore::TrimFriendly(item);
    const CardDefinition* definition = content.catalogue.Find(friendlyID);
    if (const auto* step = As<EquippableBaseCardDefinition>(definition)) {
        const MetaCard* card = FindSameChain(*step);
        // The definition can't be null here, as FindSameChain only returns cards that have one of
        // this class.
        return !card || As<EquippableBaseCardDefinition>(content.catalogue.Find(card->fID))->NeedsCards(*card);
    }
    if (!player.Has(friendlyID))
        return true;
    if (const auto* weapon = As<WeaponCardDefinition>(definition)) {
        const auto buff = std::ranges::find(levelBuffs, weapon->levelBuffID, &WeaponLevelBuff::weaponBuffID);
        return buff != levelBuffs.end() && buff->HasMore(player.GetAmount(friendlyID));
    }
    return !As<BulletSkinCardDefinition>(definition) && !As<WeaponSkinCardDefinition>(definition);
}

std::vector<std::string> CardRules::GetDeck(const GachaManager::SSGachaInfo& pack) const
{
    const auto deck = std::ranges::find(content.decks, pack.deckOverride, &GachaManager::GachaDeck::name);
    // The region limits which cards of the deck come up; an unknown deck is an empty one.
    return deck == content.decks.end() ? std::vector<std::string>() : deck->GetCards(GetRegion());
}

std::array<std::vector<std::string>, 5> CardRules::GetCards(const GachaManager::SSGachaInfo& pack) const
{
    // As long as the deck has anything of use, only that is offered. Otherwise all cards stay in,
    // so that the pack still has something to give, which Give then turns into its worth.
    const bool hasNews = IsOfUse(pack.name);
    std::array<std::vector<std::string>, 5> cards;
    for (const std::string& id : GetDeck(pack)) {
        if (hasNews && !IsOfUse(id))
            continue;
        const CardRarity rarity = content.catalogue.GetRarity(id, CardRarity::Common);
        // The lowest list is for Common, and cards rated below it go there too.
        cards.at(static_cast<std::size_t>(std::max(rarity, CardRarity::Common)) - 1).push_back(id);
    }
    return cards;
}

void CardRules::Open(const GachaManager::SSGachaInfo& pack)
{
    // List 0 is for what comes outside of packs, so the first pack gets 1. With three lists
    // already there, this one gets 3.
    openPack = given ? std::max<std::size_t>(given->size(), 1) : 0;
    for (const std::string& commodity : pack.commodities)
        if (const auto item = GachaManager::CommodityItem::Build(commodity)) {
            // RandomInt stays below its argument: from 10 to 15 the spread is 5, and RandomInt(6)
            // adds 0 to 5.
            const auto spread = static_cast<std::int32_t>(std::max<std::int64_t>(item->max - item->min, 0));
            Give(CardAmount{item->type, item->min + random.RandomInt(spread + 1)}.ToText());
        }
    const auto cards = GetCards(pack);
    const std::array<float, 5> odds = GetOdds(pack, cards);
    std::array<std::int32_t, 5> counts{};
    for (std::size_t i = 0; i < counts.size(); ++i)
        counts[i] = At(pack.nFixed, i);
    for (std::int32_t k = 0; k < pack.nRandom; ++k) {
        std::size_t rarity = 0; // The last that is possible, if the number is as large as it can be.
        // With odds of 0.7, 0.25 and 0.05, a draw of 0.8 leaves 0.1 after the first and falls
        // below zero at the second, which is the one chosen.
        float left = random.RandomFloat(1);
        for (std::size_t i = 0; i < counts.size() && left >= 0; ++i) {
            rarity = odds[i] > 0 ? i : rarity;
            left -= odds[i];
        }
        ++counts[rarity];
    }
    // Extra cards come only with rarities that the pack has brought: 2 cards and 1 in dups make 3,
    // but 0 stay 0.
    for (std::size_t i = 0; i < counts.size(); ++i)
        for (std::int32_t k = 0; k < counts[i] + (counts[i] > 0 ? At(pack.dups, i) : 0); ++k) {
            const auto left = GetCards(pack); // The last one may have been all that he could use.
            const std::vector<std::string>* choice = FindNearest(left, i);
            if (choice)
                Give((*choice)[static_cast<std::size_t>(random.RandomInt(static_cast<std::int32_t>(choice->size())))]);
        }
    // What is given from here on no longer belongs to a pack.
    openPack = 0;
}

// Nothing is drawn here; the averages are calculated from the same numbers that Open uses, so a
// change to how Open draws has to be made here as well.
std::optional<MetaLootBoxProbs> CardRules::GetChances(std::string_view pack) const
{
    const auto found = std::ranges::find(content.gachas, pack, &GachaManager::SSGachaInfo::name);
    if (found == content.gachas.end())
        return std::nullopt;
    MetaLootBoxProbs chances;
    const auto cards = GetCards(*found);
    const std::array<float, 5> odds = GetOdds(*found, cards);
    // How many of each rarity are in a pack on average, and so how likely it is that a card of it is one.
    std::array<float, 5> counts{};
    for (std::size_t i = 0; i < cards.size(); ++i)
        if (!cards[i].empty()) {
            const auto drawn = static_cast<float>(found->nRandom);
            const auto fixed = static_cast<float>(At(found->nFixed, i));
            // The chance that at least one of the draws hits. With odds of 0.25 and 2 draws it is
            // 1 - 0.75 * 0.75 = 0.4375, so with 1 in dups the average is 0.5 + 0.4375 = 0.9375.
            const float hasAny = fixed > 0 ? 1 : 1 - std::pow(1 - odds[i], drawn);
            counts[i] = fixed + drawn * odds[i] + hasAny * static_cast<float>(At(found->dups, i));
        }
    const float sum = std::accumulate(counts.begin(), counts.end(), 0.f);
    // A count above 0 also means that the sum isn't 0.
    for (std::size_t i = 0; i < cards.size(); ++i)
        if (counts[i] > 0)
            chances.probs.push_back({.prob = counts[i] / sum, .rewards = cards[i]});
    return chances;
}

VIPManager::SSVIPData CardRules::GetVIPData() const
{
    const auto benefits = ReadFile<std::vector<VIPManager::SSVIPData>>(folder / "VIP.JSON");
    const VIPManager::SSVIPData* data = VIPManager::FindData(benefits, consts.exp20Data.Value());
    return data ? *data : VIPManager::SSVIPData();
}

float CardRules::GetVIPBenefit(float VIPManager::SSVIPData::* benefit) const
{
    // Without the subscription the file isn't even read.
    return player.Has(subscription) ? GetVIPData().*benefit : 0;
}

const CardDefinition& CardRules::Define(const MetaCard& card) const
{
    const CardDefinition* definition = content.catalogue.Find(card.fID);
    // A card whose upgrade is still running can't begin another.
    if (!definition || card.ValidTimeTillUpgrade())
        throw Declined("There is no upgrade now");
    return *definition;
}

void CardRules::Upgrade(const MetaID& id, std::int32_t steps, bool immediate)
{
    // Ranks are raised together, as unlocking may take several at once. Other cards go step by
    // step, and if a step takes time, Define refuses the one after it.
    if (As<EquippableBaseCardDefinition>(&Define(Find(id)))) {
        RaiseRanks(id, steps);
        return;
    }
    for (std::int32_t k = 0; k < steps; ++k)
        BeginUpgrade(id, immediate);
}

void CardRules::RaiseRanks(const MetaID& id, std::int32_t ranks)
{
    // Given only at the end. A reward may add to this very card, and writing back the copy below
    // would undo that.
    std::vector<std::string> rewards;
    for (std::int32_t k = 0; k < ranks;) {
        // A copy, since paying may move the cards; it is written back through a new search.
        MetaCard card = Find(id);
        const auto& step = *As<EquippableBaseCardDefinition>(&Define(card));
        const EquippableBaseCardDefinition* last = &step.GetLastLevelDef();
        const bool isUnlocked = step.IsUnlocked(&card);
        // Once unlocked, a card has to reach the last level of its rank. Before that, it is the
        // number of cards that counts.
        const auto progress =
            isUnlocked ? EquippableBaseCardDefinition::Progress{step.GetLevel(card), last->level} : step.GetUnlockProgress(&card);
        if (!last->CanBeUpgraded() || progress.gained < progress.needed)
            throw Declined("There is no upgrade now");
        if (isUnlocked) {
            for (const std::string& cost : last->levelUpCost)
                Pay(cost);
        } else {
            Pay(step.GetUnlockCost());
        }
        // Unlocking takes all ranks that it needs at once.
        do {
            rewards.insert(rewards.end(), last->levelUpReward.begin(), last->levelUpReward.end());
            const EquippableBaseCardDefinition* next = last->GetNext();
            card.fID = next->friendlyID;
            last = &next->GetLastLevelDef();
            // If unlocking needs rank 3, a card at rank 0 passes 1 and 2 in the same round, and k
            // grows by 3. A card already at that rank goes one further.
            ++k;
        } while (last->rank < step.GetUnlockRank() && last->GetNext());
        // What goes beyond the need is carried over: 7 gained where 5 are needed leave 2.
        card.value = progress.gained - progress.needed;
        card.valueStore = 0;
        Find(id) = card;
    }
    for (const std::string& reward : rewards)
        Give(reward);
}

void CardRules::BeginUpgrade(const MetaID& id, bool immediate)
{
    // A copy again, for the payments below may move the original.
    const MetaCard card = Find(id);
    const CardDefinition& definition = Define(card);
    const auto* part = As<WeaponPartCardDefinition>(&definition);
    const auto* misc = As<MiscCardDefinition>(&definition);
    const auto* boost = As<BoostCardDefinition>(&definition);
    // The level of a part is the one its definition starts with plus the value of the card.
    const auto level = static_cast<std::int32_t>(part ? part->level + card.value : 0);
    if (!definition.GetNext())
        throw Declined("There is no upgrade now");
    const auto isChest = [](const MetaCard& each) { return each.fID.starts_with("miscChest"); };
    // Who pays for the time doesn't have to wait for the other chest.
    if (!immediate && isChest(card) &&
        std::ranges::any_of(player.cards, [&](const MetaCard& each) { return isChest(each) && each.ValidTimeTillUpgrade(); }))
        throw Declined("Another chest is being opened");

    // Only parts and misc cards take time; the others are done at once.
    std::int32_t seconds = part   ? GetPartLevelUpSeconds(*part, level, GetVIPBenefit(&VIPManager::SSVIPData::weaponUpgradeInc))
                           : misc ? misc->levelUpTime
                                  : 0;
    const std::vector<std::string> costs = part    ? std::vector{GetPartLevelUpCost(*part, level)}
                                           : boost ? std::vector{boost->GetPerkBoostLevelUpCost(card)}
                                                   : definition.levelUpCost;
    for (const std::string& cost : costs)
        if (const std::optional<CardAmount> amount = CardAmount::Read(cost)) {
            // For parts without the wait, cash and gold are changed into the hard currency, each
            // by its own table. Other costs are paid as they stand.
            if (immediate && part && amount->friendlyID == "commodityCash")
                PayHard(amount->count, consts.cashToHard);
            else if (immediate && part && amount->friendlyID == "commodityGold")
                PayHard(amount->count, consts.goldToHard);
            else
                Pay(cost);
        }
    // Setting the seconds to 0 leads past the waiting below, straight to the end of the upgrade.
    if (immediate)
        PayForTime(std::exchange(seconds, 0), definition);
    if (seconds > 0) {
        // From now on the card waits; the constructor ends the upgrade with the first message
        // after that time.
        Find(id).levelUpTime = ServerTime(now + std::chrono::seconds(seconds));
        return;
    }
    EndUpgrade(Find(id), &definition);
    if (As<HeroCardDefinition>(&definition)) // His rewards need no collecting.
        for (const std::string& reward : std::exchange(Find(id).rewards, {}))
            Give(reward);
}

void CardRules::FinishUpgrade(MetaCard& card)
{
    if (!card.ValidTimeTillUpgrade())
        return; // Its time is over, and it was ended with the others.
    const MetaID id = card.iID;
    const CardDefinition* definition = content.catalogue.Find(card.fID);
    // Rounded up, so the last fraction of a second still counts as one.
    const std::int64_t seconds = std::chrono::ceil<std::chrono::seconds>(card.levelUpTime->Time() - now).count();
    if (definition)
        PayForTime(seconds, *definition);
    EndUpgrade(Find(id), definition); // Paying may have moved it.
}

void CardRules::PayForTime(std::int64_t seconds, const CardDefinition& definition)
{
    // The limit itself already costs: if it is 300, 299 seconds are free and 300 aren't.
    if (seconds >= consts.freeUpgradeTime)
        PayHard(seconds, As<MiscCardDefinition>(&definition) ? consts.timeChestToHard : consts.timeToHard);
}

void CardRules::PayHard(std::int64_t amount, const std::vector<std::int32_t>& prices)
{
    // Parts of a coin are rounded up: 12.1 becomes 13. A price below zero marks what can't be
    // bought.
    const float price = std::ceil(MetaConstsManager::PieceWiseLinear(amount, prices));
    if (price < 0)
        throw Declined("This can't be had at once");
    Pay(CardAmount{ProfileManager::commodityHardS, ToInteger<std::int64_t>(price)}.ToText());
}

void CardRules::AddUpRatings()
{
    // Gives the amount on a card, or nothing if the player doesn't have it, which is not the same
    // as 0.
    const auto find = [this](const std::string& friendlyID) {
        const auto card = std::ranges::find(player.cards, friendlyID, &MetaCard::fID);
        return card == player.cards.end() ? std::nullopt : std::optional(card->value);
    };
    std::int64_t weaponPoints = 0;
    std::int64_t perkPoints = 0;
    std::int64_t squadPoints = 0;
    // Perks and squad members count once they are unlocked, skins as soon as they are owned.
    for (const MetaCard& card : player.cards) {
        const CardDefinition* definition = content.catalogue.Find(card.fID);
        if (const auto* weapon = As<WeaponCardDefinition>(definition))
            weaponPoints += weapon->GetCurrentWeaponPoints(find);
        else if (const auto* perk = As<PerkCardDefinition>(definition))
            perkPoints += perk->IsUnlocked(&card) ? perk->perkPoints : 0;
        else if (const auto* member = As<SquadCardDefinition>(definition))
            squadPoints += member->IsUnlocked(&card) ? member->gearPoints : 0;
        else if (const auto* skin = As<WeaponSkinCardDefinition>(definition))
            weaponPoints += skin->weaponPoints;
        else if (const auto* bullets = As<BulletSkinCardDefinition>(definition))
            weaponPoints += bullets->weaponPoints;
    }
    // Written only after the loop, because GetCard may add to the list that it walks over. A
    // rating of 0 is stored if there is a card for it, so that it can fall, but it creates none.
    for (const auto& [rating, points] :
         {std::pair(ProfileManager::commodityWeaponPointsS, weaponPoints), std::pair(ProfileManager::commodityPerkPointsS, perkPoints),
          std::pair(ProfileManager::commoditySquadPointsS, squadPoints)})
        if (points != 0 || find(std::string(rating)))
            player.GetCard(rating).value = points;
}

#include "standin/CardRules.described.h"
