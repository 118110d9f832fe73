// Reading a template of objects that each have a component with a dozen fields, against what simdjson takes to parse the same text.
#include <benchmark/benchmark.h>
#include <fmt/core.h>
#include <simdjson.h>

#include "engine/SceneObject.h"
#include "engine/World.h"
#include "sceneio/SceneSerialization.h"
#include "tests/sceneio/links/RecordedLink.h"

namespace
{

class Statue final : public Component
{
    REFLECTED_OBJECT(Statue)

public:
    int age = 0, visitors = 0, floor = 0;
    float height = 0, weight = 0, price = 0, shine = 0;
    bool isMarble = false, isLit = false;
    std::string sculptor, title;
    Vector3 gaze;
};

/// In rooms of ten.
const std::string& GetText(std::int64_t count)
{
    // The library may call a benchmark several times to settle on a number of iterations, so each
    // text is built once and kept. References to a map's values stay valid when others are added,
    // so callers may hold on to theirs.
    static std::map<std::int64_t, std::string> texts;
    std::string& text = texts[count];
    if (!text.empty())
        return text;
    SceneObject& museum = SceneObject::CreateTemplate("Museum");
    Transform* room = nullptr;
    // The museum counts as one of the objects, so 300 means 299 statues.
    for (std::int64_t i = 1; i < count; ++i) {
        SceneObject& object = SceneObject::CreateTemplate(fmt::format("Statue {}", i));
        // Every tenth statue, from the first on, serves as a room: 1 hangs below the museum, 2 to
        // 10 below 1, and 11 below the museum again. As i starts at 1, room is set before it is
        // used.
        object.GetTransform().SetParent(i % 10 == 1 ? &museum.GetTransform() : room, false);
        object.GetTransform().SetLocalPosition({float(i), 0.5f, -float(i) / 3});
        if (i % 10 == 1)
            room = &object.GetTransform();
        auto& statue = object.AddComponent<Statue>();
        // Each field gets a value other than its default, since the writer leaves out defaults and
        // the text would shrink.
        statue.age = statue.visitors = statue.floor = int(i);
        statue.height = statue.weight = statue.price = statue.shine = float(i) / 7;
        statue.isMarble = statue.isLit = true;
        statue.sculptor = "Somebody";
        statue.title = "A thinker who stands";
        statue.gaze = {1, 0, 0.25f};
    }
    return text = SceneSerialization::Serialize(museum);
}

} // namespace

DESCRIBE(Statue, Component){.fields = {FIELD(age), FIELD(visitors), FIELD(floor), FIELD(height), FIELD(weight), FIELD(price), FIELD(shine),
                                       FIELD(isMarble), FIELD(isLit), FIELD(sculptor), FIELD(title), FIELD(gaze)}};

static void ReadTemplate(benchmark::State& state)
{
    const std::string& text = GetText(state.range());
    for ([[maybe_unused]] auto _ : state) {
        const auto roots = SceneSerialization::Deserialize(text);
        // The clock stands still while the objects are cleared away; left in place, they would
        // pile up from round to round.
        state.PauseTiming();
        World::DestroyImmediate(roots.at(0));
        World::Frame(0); // Frees the memory.
        state.ResumeTiming();
    }
}
BENCHMARK(ReadTemplate)->Arg(300)->Arg(3000)->Unit(benchmark::kMicrosecond);

static void ParseTemplateWithSimdjson(benchmark::State& state)
{
    const std::string& text = GetText(state.range());
    for ([[maybe_unused]] auto _ : state) {
        // A new parser in each round has to allocate its buffers again, so reuse doesn't flatter
        // the result.
        simdjson::dom::parser parser;
        benchmark::DoNotOptimize(parser.parse(text));
    }
}
BENCHMARK(ParseTemplateWithSimdjson)->Arg(300)->Arg(3000)->Unit(benchmark::kMicrosecond);

/// With twenty changes, which should take at most twice as long as the copy alone.
static void ExpandLink(benchmark::State& state)
{
    SceneObject* museum = SceneSerialization::Deserialize(GetText(300)).at(0);
    Number(*museum, 1);
    const auto& root = museum->RequireComponent<PrefabRoot>();
    SceneObject& place = SceneObject::Create("Place");
    // Copies below an inactive object are inactive themselves, here as in InstantiateTemplate, so
    // the two times can be compared.
    place.SetActive(false);
    for ([[maybe_unused]] auto _ : state) {
        state.PauseTiming();
        RecordedLink link(*museum, &place.GetTransform());
        // The indices run from 3 to 383 in steps of 20, so root needs at least 384 ids. Even
        // rounds name localPosition, odd ones weight.
        for (int i = 0; i < 20; ++i)
            link.In(root.fileIDs[std::size_t(i) * 20 + 3]).Set(i % 2 ? "weight" : "localPosition", Vector3{1, 2, 3});
        link.Finish();
        state.ResumeTiming();
        link.link.Expand();
        state.PauseTiming();
        World::DestroyImmediate(&link.link.GetSceneObject());
        World::Frame(0);
        state.ResumeTiming();
    }
}
BENCHMARK(ExpandLink)->Unit(benchmark::kMicrosecond);

// The copy alone, of the same 300 objects, that ExpandLink is measured against.
static void InstantiateTemplate(benchmark::State& state)
{
    SceneObject* museum = SceneSerialization::Deserialize(GetText(300)).at(0);
    SceneObject& place = SceneObject::Create("Place");
    place.SetActive(false);
    for ([[maybe_unused]] auto _ : state) {
        SceneObject& copy = World::Instantiate(*museum, &place.GetTransform());
        state.PauseTiming();
        World::DestroyImmediate(&copy);
        World::Frame(0);
        state.ResumeTiming();
    }
}
BENCHMARK(InstantiateTemplate)->Unit(benchmark::kMicrosecond);
