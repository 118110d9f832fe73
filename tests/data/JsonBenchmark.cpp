// Reading a file of records into objects, against what libraries take to parse the same text into their own trees.
#include <benchmark/benchmark.h>
#include <nlohmann/json.hpp>
#include <simdjson.h>

#include "data/RezeZovo.h"
#include "engine/Json.h"

namespace
{

struct Reward {
    REFLECTED(Reward)

    std::string kind;
    int amount = 0;
    std::map<std::string, int> bonuses;
};

struct Offer {
    REFLECTED(Offer)

    std::string id, title, description, icon, category;
    int price = 0, discount = 0, level = 0, order = 0, minimum = 0, maximum = 0, stock = 0;
    float weight = 0, factor = 0, chance = 0;
    double endsAt = 0;
    bool visible = false, featured = false;
    std::vector<Reward> rewards;
    std::vector<int> regions;
};

struct OfferFile {
    REFLECTED(OfferFile)

    std::vector<Offer> data;
};

/// About 10 MB.
const std::string& GetText()
{
    // Built at the first call and kept, so the benchmarks share one text.
    static const std::string text = [] {
        OfferFile file;
        for (int i = 0; i < 17'000; ++i) {
            Offer offer{.id = "offer_" + std::to_string(i), .title = "A box of things", .description = "Open it and see what is inside"};
            offer.icon = "icons/box.png";
            offer.category = "boxes";
            offer.price = offer.discount = offer.level = offer.order = i;
            // For i = 1 this is 0.142857..., so that numbers with many digits are part of the
            // work.
            offer.weight = offer.factor = static_cast<float>(i) / 7;
            offer.endsAt = i / 3.0;
            // 51,000 rewards in total, each with a map of its own, make small allocations a part
            // of what is measured.
            for (int j = 0; j < 3; ++j)
                offer.rewards.push_back({"coins", j * i, {{"first", 1}, {"second", 2}}});
            offer.regions = {1, 2, 3, i};
            file.data.push_back(std::move(offer));
        }
        return ToJson(file);
    }();
    return text;
}

// Repeats one operation on the shared text. What parse returns is ignored, so the callers pass
// their results to DoNotOptimize to keep the work from being removed.
template<class Parse>
void Run(benchmark::State& state, Parse parse)
{
    // Fetched before the loop, so that building the text is not timed.
    const std::string& text = GetText();
    for ([[maybe_unused]] auto _ : state)
        parse(text);
    // Counts the size of the shared text for writing too, whatever the length of the output, which
    // keeps the speeds comparable.
    state.SetBytesProcessed(static_cast<std::int64_t>(state.iterations() * text.size()));
}

} // namespace

DESCRIBE(Reward){.fields = {FIELD(kind), FIELD(amount), FIELD(bonuses)}};
DESCRIBE(Offer){.fields = {
                    FIELD(id),     FIELD(title),  FIELD(description), FIELD(icon),     FIELD(category), FIELD(price),   FIELD(discount),
                    FIELD(level),  FIELD(order),  FIELD(minimum),     FIELD(maximum),  FIELD(stock),    FIELD(weight),  FIELD(factor),
                    FIELD(chance), FIELD(endsAt), FIELD(visible),     FIELD(featured), FIELD(rewards),  FIELD(regions),
                }};
DESCRIBE(OfferFile){.fields = {FIELD(data)}};

static void ReadRecords(benchmark::State& state)
{
    // The result is a temporary, so destroying the objects is timed along with making them.
    Run(state, [](const std::string& text) { benchmark::DoNotOptimize(FromJson<OfferFile>(text)); });
}
BENCHMARK(ReadRecords)->Unit(benchmark::kMillisecond);

static void ReadRecordsWithRezeZovo(benchmark::State& state)
{
    Run(state, [](const std::string& text) { benchmark::DoNotOptimize(RezeZovo::Deserialize<OfferFile>(text)); });
}
BENCHMARK(ReadRecordsWithRezeZovo)->Unit(benchmark::kMillisecond);

// The writer is a template argument, so each one gets its own benchmark and is known at compile
// time.
template<auto write>
static void WriteRecords(benchmark::State& state)
{
    // Read once outside the loop, so that just the writing is timed.
    const auto file = FromJson<OfferFile>(GetText());
    // The text is ignored here; Run needs it for the byte count alone.
    Run(state, [&](const std::string&) { benchmark::DoNotOptimize(write(file)); });
}
// Without a name the benchmark would be listed under the whole lambda expression.
BENCHMARK(WriteRecords<[](const OfferFile& file) { return ToJson(file); }>)->Name("WriteRecords")->Unit(benchmark::kMillisecond);
BENCHMARK(WriteRecords<RezeZovo::Serialize<OfferFile>>)->Name("WriteRecordsWithRezeZovo")->Unit(benchmark::kMillisecond);

static void ReadRecordsIntoTree(benchmark::State& state)
{
    // The engine's own tree, to tell the cost of parsing from that of filling typed objects.
    Run(state, [](const std::string& text) { benchmark::DoNotOptimize(JsonValue::Parse(text)); });
}
BENCHMARK(ReadRecordsIntoTree)->Unit(benchmark::kMillisecond);

static void ParseWithNlohmann(benchmark::State& state)
{
    Run(state, [](const std::string& text) { benchmark::DoNotOptimize(nlohmann::json::parse(text)); });
}
BENCHMARK(ParseWithNlohmann)->Unit(benchmark::kMillisecond);

static void ParseWithSimdjson(benchmark::State& state)
{
    Run(state, [](const std::string& text) {
        // A new parser for each run, since it owns the memory of the tree. One that was kept would
        // reuse its buffers and save the allocations that the others pay for.
        simdjson::dom::parser parser;
        benchmark::DoNotOptimize(parser.parse(text));
    });
}
BENCHMARK(ParseWithSimdjson)->Unit(benchmark::kMillisecond);
