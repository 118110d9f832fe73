// What walking and taking cover cost on top of the questions that they ask: at most 1.5 times these for a frame of walkers, and 6 times
// for one of brains that find no cover.
#include "ai/brain/AIBrainStatus.h"
#include "ai/movement/AIPathBrain.h"
#include "core/Layers.h"
#include "engine/Time.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "tests/ai/movement/Walkers.h"

namespace
{

// Times two pairs of loops: fifty walkers against the bare graph and physics questions, and thirty
// searchers against one nearest-point question each. A Crowd builds the level for each run, and
// has to exist before any walker is made, as it sets the package folder and loads the graph. The
// timed loops move the clock through BeginFrame and call the brains themselves, so that the rest
// of World::Frame doesn't count. Settling and building stay outside of them.
constexpr int walkers = 50, pathsPerFrame = 4;
constexpr int searchers = 30, covers = 200;
constexpr float size = 200; ///< of the ground, in metres

class Crowd
{
public:
    // Starts from an empty world on each call, because the library may call a benchmark several
    // times while it looks for a number of iterations.
    Crowd()
    {
        World::Reset();
        Files::packageFolder = "sample";
        scenario = &MakeScenarioLevel();
        SceneObject& ground = SceneObject::Create("ground");
        // The middle is half a metre down and the box one metre high, so its top lies at zero,
        // where the rays of WalkerQuestions look for it.
        ground.GetTransform().SetPosition({size / 2, -0.5f, size / 2});
        ground.GetTransform().SetLocalScale({size, 1, size});
        ground.AddComponent<BoxCollider>();
        std::string markers;
        // Twenty covers in a row, ten rows: number 0 stands at x 5, z 5, number 199 at x 19 * 9 +
        // 5 = 176, z 9 * 18 + 5 = 167, still on the ground. The comma goes before each but the
        // first, as JSON allows none at the end.
        for (int i = 0; i < covers; ++i)
            markers += fmt::format(R"({}{{"markupID": "{}", "markUpPos": {{"x": {}, "z": {}}}}})", i ? "," : "", i, i % 20 * 9 + 5,
                                   i / 20 * 18 + 5);
        // Twenty letters of ten metres make the 200 of size, and there are twenty rows below. The
        // gaps in a row are its seventh and sixteenth squares; full rows have none, so ways across
        // have to go round by those.
        const std::string row = "aaaaaa aaaaaaaa aaaa", full(20, 'a');
        LoadScenario(*scenario,
                     fmt::format(R"({{"coverpoints": [{}], "paths": [{{"pathID": "Way", "pathType": 2, "waypointList": [
                {{"markupID": "A", "markUpPos": {{"x": 5, "z": 5}}}}, {{"markupID": "B", "markUpPos": {{"x": 195, "z": 15}}}},
                {{"markupID": "C", "markUpPos": {{"x": 15, "z": 195}}}}, {{"markupID": "D", "markUpPos": {{"x": 185, "z": 185}}}}]}}]}})",
                                 markers),
                     {full, row, row, row, full, row, row, row, full, row, row, row, full, row, row, row, full, row, row, full});
    }
    // Places lie in a slanting line: number 0 at x 5, z 45, number 49 at x 186.3, z 49.9. More
    // than about fifty would leave the ground.
    static Vector3 GetPlace(int i) { return {5 + 3.7f * float(i), 0, 45 + 0.1f * float(i)}; }
    // Moves the clock by hand. Time::delta stays what it was, so a World::Frame has to come first.
    static void BeginFrame()
    {
        ++Time::frameCount;
        Time::time += Time::delta;
    }
    // One owner takes each cover of the level, which leaves none for the searchers.
    void ClaimAll() const
    {
        auto& owner = SceneObject::Create("owner").AddComponent<MarkUpOwner>();
        for (const auto& cover : scenario->coverList)
            owner.ClaimMarkup(*cover->MarkUpVal());
    }

    static void Run(float seconds)
    {
        for (float time = 0; time < seconds; time += 1 / 60.f)
            World::Frame(1 / 60.f);
    }

private:
    ScenarioManager* scenario;
};

void WalkerFrame(benchmark::State& state)
{
    const Crowd crowd;
    std::vector<AIBrain*> brains;
    for (int i = 0; i < walkers; ++i)
        brains.push_back(&MakeWalker(Crowd::GetPlace(i), "enemypatrol:pathName=Way enemypatrolpause"));
    // Four seconds let them set out, so that the loop measures walking and not the start.
    Crowd::Run(4);
    for (auto _ : state) {
        Crowd::BeginFrame();
        for (AIBrain* brain : brains) {
            // The animators don't run in this loop, so the step that a clip would give is handed
            // in: 1.4 metres a second, or about 0.023 for a sixtieth.
            brain->SetAnimatorMovement({0, 0, 1.4f * Time::delta}, Quaternion::identity);
            brain->PathBrain()->GetSeeker()->EachFrame();
            brain->EachFrame();
            brain->PathBrain()->EachFrame();
        }
    }
    // The mean speed is reported beside the time. Near zero it would tell that the crowd stood
    // still and the time means little.
    float speed = 0;
    for (const AIBrain* brain : brains)
        speed += brain->CurrentMoveSpeed();
    state.counters["speed"] = speed / walkers;
}

void WalkerQuestions(benchmark::State& state)
{
    const Crowd crowd;
    const std::shared_ptr<const NavigationGraph> graph = NavigationGraph::GetActive();
    float sum = 0;
    int frame = 0;
    for (auto _ : state) {
        ++frame;
        for (int i = 0; i < walkers; ++i) {
            // Places creep on by two centimetres a frame, as those of walkers do, and start again
            // after a thousand frames, at most 19.98 metres on.
            const Vector3 place = Crowd::GetPlace(i) + Vector3{0, 0, 0.02f * float(frame % 1000)};
            sum += graph->FindNearest(place)->position.y;
            // The ray starts a little above the feet and looks five metres down, in the default
            // layer alone. Where it finds nothing, zero is added.
            const auto hit = Physics::Cast({place + Vector3::up * 0.175f, -Vector3::up}, 5, 1u << int(Layers::Default));
            sum += hit ? hit->point.y : 0;
        }
        // Four walkers a frame ask for a way, each in turn: frame 1 takes numbers 1 to 4, frame 48
        // takes 48, 49, 0 and 1. The goal is waypoint B of the patrol.
        for (int i = 0; i < pathsPerFrame; ++i) {
            const auto from = graph->FindNearest(Crowd::GetPlace((frame + i) % walkers)), to = graph->FindNearest({195, 0, 15});
            sum += float(graph->FindPath(*from, *to).size());
        }
    }
    // Without a use of the sum the compiler might drop the questions.
    benchmark::DoNotOptimize(sum);
}

void SearcherFrame(benchmark::State& state)
{
    const Crowd crowd;
    // The covers are taken before the first searcher exists; otherwise some would find one while
    // they settle.
    crowd.ClaimAll();
    std::vector<AIBrain*> brains;
    for (int i = 0; i < searchers; ++i) {
        brains.push_back(&MakeWalker(Crowd::GetPlace(i), "enemyseekcover incover"));
        brains.back()->BrainStatus()->NotifyStatusChange(AIStatus::Alert, true);
    }
    Crowd::Run(0.5f);
    for (auto _ : state) {
        Crowd::BeginFrame();
        // Just the brains are asked here, without seekers or path brains, as nobody gets a cover
        // to walk to.
        for (AIBrain* brain : brains)
            brain->EachFrame();
    }
}

void SearcherQuestions(benchmark::State& state)
{
    const Crowd crowd;
    const std::shared_ptr<const NavigationGraph> graph = NavigationGraph::GetActive();
    float sum = 0;
    // The places are the same in each iteration, since searchers without cover stay about where
    // they are put.
    for (auto _ : state)
        for (int i = 0; i < searchers; ++i)
            sum += graph->FindNearest(Crowd::GetPlace(i))->position.y;
    benchmark::DoNotOptimize(sum);
}

BENCHMARK(WalkerFrame);
BENCHMARK(WalkerQuestions);
BENCHMARK(SearcherFrame);
BENCHMARK(SearcherQuestions);

} // namespace
