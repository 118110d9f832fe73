// What the game asks its cards many times in each frame, beside searches in a std::unordered_map.
#include <benchmark/benchmark.h>

#include "cards/CardDefinitionManager.h"
#include "cards/CardProgress.h"
#include "cards/CardUIStateManager.h"
#include "cards/buffs/BuffManager.h"
#include "cards/kinds/PerkCardDefinition.h"
#include "cards/kinds/WeaponPartCardDefinition.h"
#include "player/ProfileManager.h"

namespace
{

// GetSearched takes its perk numbers modulo this, so a catalogue with fewer perks would turn some
// searches into misses.
constexpr int usualPerkCount = 100;

// Definitions, searches and owned cards all get their names here, which keeps them matching.
std::string GetFriendlyID(int perk, int rank, int level)
{
    return fmt::format("perkNumber{}_{}_{}", perk, rank, level);
}

/// 500 first steps of ranks, all over the catalogue.
std::vector<std::string> GetSearched()
{
    // 37 and 100 have no common divisor, so 100 steps touch each perk once in a scattered order:
    // 0, 37, 74, 11. The rank repeats every five steps, so the 500 entries are 100 names, each
    // five times.
    std::vector<std::string> ids;
    for (int i = 0; i < 500; ++i)
        ids.push_back(GetFriendlyID(i * 37 % usualPerkCount, i % 5 + 1, 0));
    return ids;
}

/// 2,000 parts, and of each perk five ranks with two steps.
void DefineCards(int perkCount = usualPerkCount)
{
    // Starts from a fresh world, so that nothing is left of the benchmark before.
    World::Reset();
    CardCatalogue catalogue;
    // Parts fill up the catalogue beside the perks: with the usual 100 perks there are 2,000 +
    // 1,000 definitions to search.
    for (int i = 0; i < 2000; ++i) {
        WeaponPartCardDefinition part;
        part.friendlyID = fmt::format("wpartNumber{}_0", i);
        catalogue.Add(std::move(part));
    }
    for (int perk = 0; perk < perkCount; ++perk) {
        for (int rank = 1; rank <= 5; ++rank) {
            for (const int level : {0, 4}) {
                PerkCardDefinition step;
                step.friendlyID = GetFriendlyID(perk, rank, level);
                step.baseID = GetFriendlyID(perk, 1, 0);
                step.cardType = "perk";
                step.missionTypes = {"story", "pvp"};
                step.rank = rank;
                step.level = level;
                step.unlockRank = 2;
                step.levelUpCost = {"commodityCash:100"};
                // Level 0 leads to level 4 of the same rank, and that to the next rank:
                // perkNumber7_2_4 goes on to perkNumber7_3_0. Rank 5 ends with an empty ID.
                step.levelUpID = level == 0 ? GetFriendlyID(perk, rank, 4) : rank < 5 ? GetFriendlyID(perk, rank + 1, 0) : "";
                catalogue.Add(std::move(step));
            }
        }
    }
    CardDefinitionManager::SetCatalogue(std::move(catalogue));
}

void FindDefinitionInUnorderedMap(benchmark::State& state)
{
    DefineCards();
    std::unordered_map<std::string, const CardDefinition*> definitions;
    // The map copies the names but only points to the definitions, so the catalogue must not be
    // replaced while it is in use.
    for (const CardDefinition* definition : CardDefinitionManager::GetCatalogue().GetAll())
        definitions[definition->friendlyID] = definition;
    const std::vector<std::string> searched = GetSearched();
    // One iteration is 500 searches, so the reported time has to be divided by that for a single
    // one.
    for (auto _ : state)
        for (const std::string& id : searched)
            benchmark::DoNotOptimize(definitions.find(id));
}
BENCHMARK(FindDefinitionInUnorderedMap);

// Runs the same searches as the map above, so that the times can be compared directly.
template<class Find>
void FindDefinition(benchmark::State& state, Find find)
{
    DefineCards();
    const std::vector<std::string> searched = GetSearched();
    for (auto _ : state)
        for (const std::string& id : searched)
            benchmark::DoNotOptimize(find(id));
}
BENCHMARK_CAPTURE(FindDefinition, OfAnyKind, [](std::string_view id) { return CardDefinitionManager::CardDefinition(id); });
BENCHMARK_CAPTURE(FindDefinition, OfItsKind,
                  [](std::string_view id) { return CardDefinitionManager::CardDefinition<PerkCardDefinition>(id); });

void ShowProgress(benchmark::State& state)
{
    DefineCards();
    // The cards are made before the timed loop, so only Create is measured.
    std::vector<MetaCard> cards;
    for (const std::string& id : GetSearched())
        cards.push_back({.fID = id, .value = 2});
    for (auto _ : state)
        for (const MetaCard& card : cards)
            benchmark::DoNotOptimize(CardProgress::Create(&card));
}
BENCHMARK(ShowProgress);

/// After the server has changed one of the player's 1,000 or 10,000 cards. It takes in line with their number.
void CountUpgrades(benchmark::State& state)
{
    constexpr int ranks = 5;

    // Five ranks are owned of each perk, so 1,000 cards need 200 perks and 10,000 need 2,000.
    const int perkCount = static_cast<int>(state.range(0)) / ranks;
    DefineCards(perkCount);
    ProfileManager& player = *ProfileManager::Instance();
    std::vector<MetaCard> cards;
    // Card 7 is rank 3 of perk 1. The instance IDs differ, so no card replaces another.
    for (int i = 0; i < perkCount * ranks; ++i)
        cards.push_back({.fID = GetFriendlyID(i / ranks, i % ranks + 1, 0), .iID = MetaID(fmt::format("card {}", i)), .value = 2});
    player.AddCards(cards);
    std::size_t changed = 0;
    for (auto _ : state) {
        state.PauseTiming();
        // The same instance ID replaces the card and so counts as a change. Steps of 37 reach each
        // card before one is repeated, as 37 has no common divisor with 1,000 or 10,000. Timing is
        // paused, which leaves only the counting to be measured.
        player.AddCard(cards[changed++ * 37 % cards.size()]);
        benchmark::DoNotOptimize(player.PerkCards()); // Everybody needs the store's index after that.
        state.ResumeTiming();
        benchmark::DoNotOptimize(CardUIStateManager::Instance()->GetUpgradeCount("pvp", "perk"));
    }
}
BENCHMARK(CountUpgrades)->Arg(1000)->Arg(10'000)->Unit(benchmark::kMicrosecond);

/// 20 buffs are in force, of which two change the number.
void ModifyStat(benchmark::State& state)
{
    World::Reset();
    BuffManager& buffs = *BuffManager::Instance();
    buffs.SetBuffList({{.friendlyID = "damage", .modifyStats = {"PlyDamage"}, .conditions = {"GameMode=$story"}, .effects = {"10%"}},
                       {.friendlyID = "other", .modifyStats = {"ClipSize", "PVPZoom"}, .effects = {"1", "2"}}});
    // The condition of the damage buff needs a mission of the story mode to be registered.
    buffs.RegisterMissionType("rifle", false);
    // Only 5 and 15 satisfy the test, which gives two damage buffs among 20. The others change
    // other stats and have to be passed over.
    for (int i = 0; i < 20; ++i)
        buffs.EquipBuff(i % 10 == 5 ? "damage" : "other", {.sourceType = EquippedBuff::perk});
    for (auto _ : state)
        benchmark::DoNotOptimize(buffs.ModifyStat(100, BuffManager::PlyDamageHash));
}
BENCHMARK(ModifyStat);

} // namespace
