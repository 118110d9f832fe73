// A login's reply with all cards, and the search for one, which the game does many times in each frame.
#include <benchmark/benchmark.h>
#include <nlohmann/json.hpp>

#include "data/ZubJson.h"
#include "player/ProfileManager.h"
#include "server/CardMessage.h"

namespace
{

// The IDs share a prefix of 17 characters, so telling apart two of the same length takes a
// comparison of nearly the whole text.
std::string GetFriendlyID(int number)
{
    return fmt::format("weaponPartBarrel_{}", number);
}

/// 5,000 cards, 2.8 MB.
const std::string& GetReply()
{
    // Made once, at the first call. The benchmarks call this before their loops, so the making
    // isn't timed.
    static const std::string text = [] {
        JsonValue::List carriers;
        for (int i = 0; i < 5000; ++i) {
            // The multiplication wraps around at 64 bits. As the factor is odd, no two cards get
            // the same ID, yet neighbours lie far apart: card 0 has only zeros and card 1 ends in
            // 9e3779b97f4a7c15.
            const MetaCard card{.fID = GetFriendlyID(i),
                                .iID = MetaID(fmt::format("{:032x}", i * 0x9E3779B97F4A7C15)),
                                .value = i,
                                .lastCollectTime = ServerTime::FromSeconds(1'700'000'000 + i),
                                .rewards = {"commodityCash:100"},
                                .timeStamps = {ServerTime::FromSeconds(1'700'000'000)},
                                .genericStringA = {"first", "second"},
                                .assignedIIDs = {MetaID(fmt::format("{:032x}", i))}};
            // Each card is a text in a member of its carrier, and the list of carriers is itself
            // put in as a text. Quotes in a card are thus escaped twice, and a reader has to parse
            // three times.
            carriers.push_back(JsonValue::Members{{"IID", card.iID.Text()}, {"J", ZubJson::ToJson(card, ZubJson::JsonLib::MapperJson)}});
        }
        return JsonValue(JsonValue::List{JsonValue::Members{{"CID", 13}, {"D", JsonValue(std::move(carriers)).ToText()}}}).ToText();
    }();
    return text;
}

void Receive(const std::string& reply)
{
    const JsonValue lines = JsonValue::Parse(reply);
    ProfileManager::Instance()->HandleMessages(lines[std::size_t(0)]);
    // Without this check, a reply that was rejected or only partly read would look like a very
    // fast one. The number must match the loop in GetReply.
    if (ProfileManager::Instance()->GetCards().size() != 5000)
        throw std::logic_error("Cards are missing.");
}

void StoreCards(benchmark::State& state)
{
    World::Reset();
    const std::string& reply = GetReply();
    // The reset is part of the measured time.
    for (auto _ : state) {
        ProfileManager::Instance()->BootReset();
        Receive(reply);
    }
    state.SetBytesProcessed(static_cast<std::int64_t>(state.iterations() * reply.size()));
}
BENCHMARK(StoreCards)->Unit(benchmark::kMillisecond);

/// The same texts, one in the other.
void ParseCardsWithNlohmann(benchmark::State& state)
{
    const std::string& reply = GetReply();
    for (auto _ : state) {
        const auto lines = nlohmann::json::parse(reply);
        // Lists and cards are texts within the outer JSON, so each level needs its own parse. The
        // references avoid copying those texts, which would be timed too.
        const auto carriers = nlohmann::json::parse(lines[0]["D"].get_ref<const std::string&>());
        for (const auto& carrier : carriers)
            benchmark::DoNotOptimize(nlohmann::json::parse(carrier["J"].get_ref<const std::string&>()));
    }
    state.SetBytesProcessed(static_cast<std::int64_t>(state.iterations() * reply.size()));
}
BENCHMARK(ParseCardsWithNlohmann)->Unit(benchmark::kMillisecond);

/// Or many at once, after which the index is made anew. One change takes a twentieth of that.
void ChangeCards(benchmark::State& state)
{
    World::Reset();
    auto& player = *ProfileManager::Instance();
    Receive(GetReply());
    // The parentheses make this a number of equal cards. All have the instance "c1", so the store
    // grows by one card at most, and each later one replaces it.
    const std::vector<MetaCard> changed(static_cast<std::size_t>(state.range(0)), {.fID = "commodityCash", .iID = MetaID("c1")});
    for (auto _ : state) {
        player.AddCards(changed);
        // Asking for the cash in each round makes sure that work put off until the next search is
        // timed as well.
        benchmark::DoNotOptimize(player.Cash());
    }
}
BENCHMARK(ChangeCards)->Arg(1)->Arg(100)->Unit(benchmark::kMicrosecond);

void FindCard(benchmark::State& state)
{
    World::Reset();
    const auto& player = *ProfileManager::Instance();
    Receive(GetReply());
    int number = 0;
    std::vector<std::string> ids(1000);
    // The IDs end in 4, 8 and so on up to 4000, so each of them is found. They are made before the
    // loop, and one iteration stands for 1,000 searches.
    std::ranges::generate(ids, [&] { return GetFriendlyID(number += 4); });
    for (auto _ : state)
        for (const std::string& id : ids)
            benchmark::DoNotOptimize(player.FindCard(id));
}
BENCHMARK(FindCard);

// For comparison with FindCard: the same 5,000 keys and the same 1,000 searches in a plain hash
// map.
void FindInUnorderedMap(benchmark::State& state)
{
    std::unordered_map<std::string, int> cards;
    for (int i = 0; i < 5000; ++i)
        cards[GetFriendlyID(i)] = i;
    int number = 0;
    std::vector<std::string> ids(1000);
    std::ranges::generate(ids, [&] { return GetFriendlyID(number += 4); });
    for (auto _ : state)
        for (const std::string& id : ids)
            benchmark::DoNotOptimize(cards.find(id));
}
BENCHMARK(FindInUnorderedMap);

} // namespace
