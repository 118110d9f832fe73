// The speeds that the object model has to hold.
#include <random>

#include <benchmark/benchmark.h>

#include "engine/ObjectTable.h"
#include "engine/World.h"

namespace
{

class IdleComponent : public Component
{
    REFLECTED_OBJECT(IdleComponent)

public:
    void EachFrame() override {}
};

class LinkedComponent : public Component
{
    REFLECTED_OBJECT(LinkedComponent)

public:
    Ref<SceneObject> target;
    Ref<LinkedComponent> next;
    std::string label = "a label";
    float speed = 1;
    int count = 0;
    bool isFast = false;
};

DESCRIBE(IdleComponent, Component){};
DESCRIBE(LinkedComponent, Component){
    .fields = {FIELD(target), FIELD(next), FIELD(label), FIELD(speed), FIELD(count), FIELD(isFast)},
};

constexpr int componentCount = 10'000;

void MakeIdleComponents()
{
    World::Reset();
    for (int i = 0; i < componentCount; ++i)
        SceneObject::Create("idle").AddComponent<IdleComponent>();
}

/// At most twice the time of PlainVirtualCalls.
void FrameOfIdleComponents(benchmark::State& state)
{
    MakeIdleComponents();
    for (auto _ : state)
        World::Frame(0);
}
BENCHMARK(FrameOfIdleComponents);

void PlainVirtualCalls(benchmark::State& state)
{
    MakeIdleComponents();
    auto components = World::FindAllLoaded<IdleComponent>();
    std::ranges::shuffle(components, std::mt19937());
    for (auto _ : state)
        for (Component* component : components)
            component->EachFrame();
}
BENCHMARK(PlainVirtualCalls);

/// 100 objects in a tree, each with 3 components besides its transform.
SceneObject& MakeTemplate()
{
    World::Reset();
    SceneObject& root = SceneObject::CreateTemplate("root");
    std::vector<SceneObject*> objects{&root};
    while (objects.size() < 100)
        objects.push_back(&SceneObject::Create("below", &objects[objects.size() / 4]->GetTransform()));
    LinkedComponent* last = nullptr;
    for (SceneObject* object : objects)
        for (int i = 0; i < 3; ++i) {
            auto& component = object->AddComponent<LinkedComponent>();
            component.target = objects[objects.size() / 2];
            component.next = std::exchange(last, &component);
        }
    return root;
}

/// At most three times the time of AllocateTheSame.
void CopyTemplate(benchmark::State& state)
{
    SceneObject& original = MakeTemplate();
    for (auto _ : state) {
        SceneObject& copy = World::Instantiate(original);
        state.PauseTiming();
        World::DestroyImmediate(&copy);
        ObjectTable::FreeDestroyed();
        state.ResumeTiming();
    }
}
BENCHMARK(CopyTemplate);

void AllocateTheSame(benchmark::State& state)
{
    std::vector<std::size_t> sizes;
    MakeTemplate().VisitSubtree([&](const SceneObject& object) {
        sizes.push_back(sizeof(SceneObject));
        for (const Component* component : object.GetComponents())
            sizes.push_back(component->GetType().size);
    });
    std::vector<void*> memory(sizes.size());
    for (auto _ : state) {
        std::ranges::transform(sizes, memory.begin(), [](std::size_t size) { return ::operator new(size); });
        state.PauseTiming();
        for (void* each : memory)
            ::operator delete(each);
        state.ResumeTiming();
    }
}
BENCHMARK(AllocateTheSame);

} // namespace
