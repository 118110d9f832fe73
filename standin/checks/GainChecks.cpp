// Each thing that is sold or won can bring the player something.
#include "cards/Consumables.h"
#include "cards/FriendlyIDData.h"
#include "cards/LeagueManager.h"
#include "cards/StarBarManager.h"
#include "cards/TimedCard.h"
#include "cards/VIPManager.h"
#include "cards/buffs/BuffDefinition.h"
#include "cards/kinds/BulletSkinCardDefinition.h"
#include "cards/kinds/EquippableBaseCardDefinition.h"
#include "cards/kinds/MiscCardDefinition.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/kinds/WeaponSkinCardDefinition.h"
#include "engine/Files.h"
#include "frontend/challenges/ChallengeData.h"
#include "frontend/daily/DailyCalendar.h"
#include "frontend/events/EventRecords.h"
#include "player/CardAmount.h"
#include "player/CardStore.h"
#include "server/GlobalVersion.h"
#include "standin/CardRules.h"
#include "standin/ContentCheck.h"
#include "standin/DataTimes.h"
#include "standin/Post.h"
#include "standin/players/ServerPlayer.h"

namespace
{

// Judges whether an item would bring the player anything. The constructor reads the server's files
// once, and the functions below then pass their lists to Expect.
class Gains
{
public:
    explicit Gains(ContentMistakes& mistakes) : mistakes(mistakes)
    {
        // The server's files lie in a folder beside the content folder. Each may be absent, and
        // its member then keeps its default value.
        const std::filesystem::path server = mistakes.folder.parent_path() / "server";
        // One moment serves both files below, so times that depend on the present agree with each
        // other.
        const auto now = std::chrono::floor<std::chrono::milliseconds>(std::chrono::system_clock::now());
        if (std::filesystem::exists(server / "Shop.json"))
            shop = ReadWithTimes<ServerShop>(server / "Shop.json", now);
        if (std::filesystem::exists(server / "Post.json"))
            post = ReadWithTimes<std::vector<WrittenPost>>(server / "Post.json", now);
        if (std::filesystem::exists(server / "NewPlayer.json"))
            newPlayer = FromJsonFile<ServerPlayer>(server / "NewPlayer.json");
    }

    // Reports go under whatever file and id the caller has set in mistakes, so both must be set
    // before this is called. An empty list passes without a word.
    void Expect(const char* field, const std::vector<std::string>& items) const
    {
        for (const std::string& item : items)
            if (const std::string_view flaw = FindFlaw(item); !flaw.empty())
                mistakes.Report(field, fmt::format("{} brings nothing: {}", item, flaw));
    }

    // Public, with the post, because the checks below walk through the offers, adverts, drops and
    // letters themselves.
    ServerShop shop;
    std::vector<WrittenPost> post;

private:
    /// Empty if it brings something, or if there is no such thing at all.
    std::string_view FindFlaw(const std::string& item) const
    {
        // The order of the tests matters: packs come first because they aren't looked up in the
        // catalogue, and the later tests need a definition that was found there.
        constexpr std::string_view noTime = "it has no time in server/Shop.json";
        const auto& packs = mistakes.content.gachas;
        // A pack is empty only if it lists no commodities and its deck has no cards either.
        if (const auto pack = std::ranges::find(packs, item, &GachaManager::SSGachaInfo::name); pack != packs.end())
            return pack->commodities.empty() && !HasCards(*pack) ? "nothing is in it" : "";
        // The catalogue is asked for the trimmed name, while the readers of times and amounts
        // below get the whole item.
        const std::string_view id = CardStore::TrimFriendly(item);
        const CardDefinition* definition = mistakes.content.catalogue.Find(id);
        // An unknown name isn't reported here. An item that reads as a timed card passes too,
        // before the shop is asked for a time.
        if (!definition || TimedCard::Read(item))
            return "";
        const std::optional<CardAmount> amount = CardAmount::Read(item);
        // An amount of zero or less is a flaw only where HasDuplicates says no; otherwise the item
        // goes on to the tests below.
        if (amount && amount->count <= 0 && !FriendlyIDData::HasDuplicates(*definition))
            return "that is none";
        // Without an entry in tokenTimes nothing says how long such a card would last.
        if (IsForAWhile(*definition) && !shop.tokenTimes.TryGet(id))
            return noTime;
        return HasEnough(*definition) ? "each player has it from the beginning" : "";
    }

    bool HasCards(const GachaManager::SSGachaInfo& pack) const
    {
        // A pack whose deckOverride matches no deck counts as having no cards from one.
        const auto& decks = mistakes.content.decks;
        const auto deck = std::ranges::find(decks, pack.deckOverride, &GachaManager::GachaDeck::name);
        return deck != decks.end() && !deck->GetCards(0).empty();
    }

    /// Chests aren't, and the season says when its pass ends.
    bool IsForAWhile(const CardDefinition& definition) const
    {
        // Misc cards are decided here and never reach the consumables below.
        if (dynamic_cast<const MiscCardDefinition*>(&definition))
            return !definition.friendlyID.starts_with("miscChest") && definition.friendlyID != "miscCrown_GoldPass";
        // Any other card is for a while if a consumable with its ID names a misc card.
        const auto& tokens = mistakes.Read<ConsumableDefinition>("Consumables.JSON");
        return std::ranges::any_of(tokens, [&](const ConsumableDefinition& token) {
            return token.commodityID == definition.friendlyID && !token.miscCardID.empty();
        });
    }

    /// Whether new players have one, and another is of no use.
    bool HasEnough(const CardDefinition& definition) const
    {
        // A card that new players lack is of use, whatever its kind.
        const auto own = std::ranges::find(newPlayer.cards, definition.friendlyID, &MetaCard::fID);
        if (own == newPlayer.cards.end())
            return false;
        // Here the new player's own copy decides: as long as it needs more cards, another one
        // still brings something.
        if (const auto* step = dynamic_cast<const EquippableBaseCardDefinition*>(&definition))
            return !step->NeedsCards(*own);
        // One is enough of a bullet skin, a weapon skin, or a weapon without a levelBuffID. A
        // weapon that has one isn't reported, and neither is any kind not named here.
        const auto* weapon = dynamic_cast<const WeaponCardDefinition*>(&definition);
        return (weapon && weapon->levelBuffID.empty()) || dynamic_cast<const BulletSkinCardDefinition*>(&definition) ||
               dynamic_cast<const WeaponSkinCardDefinition*>(&definition);
    }

    // Not owned, so it must outlive this object. Expect is const and still reports through it.
    ContentMistakes& mistakes;
    // Only its cards are looked at, by HasEnough.
    ServerPlayer newPlayer;
};

// Pointers to members let one loop serve every kind of record whose name is a string and whose
// items are a list of strings. The file is both what is read and what the reports name.
template<class Record>
void Check(const Gains& gains, ContentMistakes& mistakes, const char* file, std::string Record::* id, const char* field,
           std::vector<std::string> Record::* items)
{
    mistakes.file = file;
    for (const Record& record : mistakes.Read<Record>(file)) {
        mistakes.id = record.*id;
        gains.Expect(field, record.*items);
    }
}

// Covers the three places in the shop that give something: offers, adverts and supply drops.
void CheckShop(const Gains& gains, ContentMistakes& mistakes)
{
    mistakes.file = "server/Shop.json";
    for (const auto& [type, offers] : gains.shop.offers)
        for (const ServerOffer& offer : offers) {
            mistakes.id = offer.iD;
            gains.Expect("Rewards", offer.rewards);
            // Expect finds nothing to report in an empty list, so an offer without rewards needs
            // its own test.
            if (offer.rewards.empty())
                mistakes.Report("Rewards", "it brings nothing");
        }
    for (const auto& [zone, rewards] : gains.shop.adverts) {
        mistakes.id = zone;
        gains.Expect("adverts", rewards);
    }
    // Drops have no name of their own, so they share this one.
    mistakes.id = "supplyDrops";
    for (const std::vector<std::string>& drop : gains.shop.supplyDrops)
        gains.Expect("supplyDrops", drop);
}

// The three bars have records of the same type and share a loop; the leagues have another type and
// follow by themselves.
void CheckBars(const Gains& gains, ContentMistakes& mistakes)
{
    for (const char* file : {"StarBar.JSON", "FriendBar.JSON", "ZombBar.JSON"}) {
        mistakes.file = file;
        for (const auto& point : mistakes.Read<StarBarManager::RegionRewardInfo>(file)) {
            // Region and index together tell the points apart: region 3 and index 2 give "3:2".
            mistakes.id = fmt::format("{}:{}", point.region, point.index);
            gains.Expect("rewards", point.rewards);
        }
    }
    mistakes.file = "Leagues.JSON";
    for (const LeagueItem& league : mistakes.Read<LeagueItem>(mistakes.file)) {
        // A league is known by its lowest value, as that is what sets it apart in the report.
        mistakes.id = std::to_string(league.min);
        gains.Expect("Rewards", league.rewards);
    }
}

// These rewards are fields of a single object and not a list of records, so Check can't be used
// for them.
void CheckLogin(const Gains& gains, ContentMistakes& mistakes)
{
    mistakes.file = GlobalVersion::TweakFileName();
    mistakes.id = "all";
    const std::optional<std::string> json = Files::Read(mistakes.folder / mistakes.file);
    // If the file can't be read, the defaults of MetaConsts are checked in its place.
    const MetaConsts consts = json ? FromJson<MetaConsts>(*json, {.file = mistakes.file}) : MetaConsts();
    gains.Expect("dailyLoginRewards", consts.dailyLoginRewards);
    // Pairs each name with a pointer to its list, so that no list is copied. The name is what the
    // report shows and must be kept in step with the member beside it.
    for (const auto& [field, choice] : {std::pair("day2Rewards", &consts.day2Rewards),
                                        {"day3Rewards", &consts.day3Rewards},
                                        {"day4Rewards", &consts.day4Rewards},
                                        {"day5Rewards", &consts.day5Rewards},
                                        {"day6Rewards", &consts.day6Rewards}})
        gains.Expect(field, *choice);
}

// The catalogue must have cards before any of this makes sense, as FindFlaw passes every name it
// can't find there.
const ContentCheck check([](ContentMistakes& mistakes) {
    if (mistakes.content.catalogue.GetAll().empty()) // Some tests have no cards.
        return;
    // Made once and shared by all the checks below, so the server's files are read a single time.
    const Gains gains(mistakes);
    CheckShop(gains, mistakes);
    CheckBars(gains, mistakes);
    CheckLogin(gains, mistakes);
    Check(gains, mistakes, "Purchase.JSON", &PurchaseItem::id, "items", &PurchaseItem::items);
    Check(gains, mistakes, "DailyEvents.JSON", &DailyEventRecord::id, "reward", &DailyEventRecord::reward);
    Check(gains, mistakes, "LBRewards.JSON", &RewardRecord::name, "Rewards", &RewardRecord::rewards);
    Check(gains, mistakes, "ChallengeRewards.JSON", &ChallengeRewards::id, "Rewards", &ChallengeRewards::rewards);
    // The same file is gone through again because Check looks at one list of a record at a time.
    Check(gains, mistakes, "ChallengeRewards.JSON", &ChallengeRewards::id, "VIPRewards", &ChallengeRewards::vipRewards);
    Check(gains, mistakes, "VIP.JSON", &VIPManager::SSVIPData::vipID, "signUpRewards", &VIPManager::SSVIPData::signUpRewards);
    mistakes.file = "server/Post.json";
    for (const WrittenPost& written : gains.post) {
        // A letter goes by its first text, or by nothing if it has none; front() on an empty list
        // would be undefined.
        mistakes.id = written.texts.empty() ? "" : written.texts.front();
        gains.Expect("rewards", written.rewards);
    }
});

} // namespace
