// The speeds that the object model has to hold.
#include <random>

#include <benchmark/benchmark.h>

#include "engine/ObjectTable.h"
#include "engine/World.h"

namespace
{

// Its update is empty, so the benchmarks measure the call and the frame around it and no work.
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
    // The library may call a benchmark function several times to find the number of iterations, so
    // the setup starts from a reset world.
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
    // In the order of creation the calls could walk through memory in line, which would make them
    // faster than scattered ones. The generator has its default seed and gives the same numbers in
    // each run.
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
    // Object n hangs below object n / 4: 1 to 3 below the root, 4 to 7 below object 1. Object 99
    // is four levels down, by way of 24, 6 and 1.
    while (objects.size() < 100)
        objects.push_back(&SceneObject::Create("below", &objects[objects.size() / 4]->GetTransform()));
    // The components form a chain, each leading to the one made before it; the first leads to
    // none. All of them also point to object 50, so the tree is full of references to its own
    // parts.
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
        // Clearing away isn't timed, but it happens in each pass, so that the copies don't pile
        // up.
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
    // One block for each object and one for each of its components, in the size of its type.
    // Construction is left out, and so is memory that the members allocate for themselves.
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

/// The root of many moves, and all places in the world are read.
void MoveNestedTransforms(benchmark::State& state)
{
    World::Reset();
    std::vector<Transform*> transforms{&SceneObject::Create("root").GetTransform()};
    while (transforms.size() < 2000) {
        transforms.push_back(&SceneObject::Create("below", transforms[transforms.size() / 4]).GetTransform());
        transforms.back()->SetLocalPosition({1, 2, 3});
        transforms.back()->SetLocalRotation(Quaternion::Euler(10, 20, 30));
    }
    for (auto _ : state) {
        // Moving the root changes the world position of all 2000 transforms, and reading them all
        // afterwards makes sure that each is worked out.
        transforms[0]->SetLocalPosition(transforms[0]->GetLocalPosition() + Vector3::up);
        for (const Transform* transform : transforms)
            benchmark::DoNotOptimize(transform->GetPosition());
    }
}
BENCHMARK(MoveNestedTransforms);

/// The same tree and the same sums, with nothing of scenes, references or lists of moves.
struct PlainNode {
    Vector3 position{1, 2, 3};
    Quaternion rotation = Quaternion::Euler(10, 20, 30);
    Vector3 scale = Vector3::one;
    PlainNode* parent = nullptr;
    std::vector<PlainNode*> children;
    Matrix4x4 matrix;
    // Says that matrix no longer fits the pose. It starts as false although matrix hasn't been
    // worked out, so MarkStale has to run before the first read.
    bool isStale = false;

    // Below a stale node all others are stale, too, because GetMatrix refreshes the parents along
    // with a node. So the walk can stop at a node that is already marked, and a second move
    // without a read in between costs next to nothing.
    void MarkStale()
    {
        if (std::exchange(isStale, true))
            return;
        for (PlainNode* child : children)
            child->MarkStale();
    }
    const Matrix4x4& GetMatrix()
    {
        // Clears the mark, so the matrix is worked out once per move however often it is read.
        // Stale parents are refreshed first, up to the nearest one that isn't stale.
        if (std::exchange(isStale, false))
            matrix = parent ? parent->GetMatrix().TransformPose(position, rotation, scale) : Matrix4x4::FromPose(position, rotation, scale);
        return matrix;
    }
};

/// MoveNestedTransforms takes 5 to 10 % longer, as scene objects lie farther apart in memory and look whether their moves are listed.
void MovePlainNodes(benchmark::State& state)
{
    std::vector<std::unique_ptr<PlainNode>> nodes;
    while (nodes.size() < 2000) {
        nodes.push_back(std::make_unique<PlainNode>());
        if (nodes.size() == 1)
            continue;
        // The new node is already in the list, so its index is size - 1, and its parent is again n
        // / 4, as in MoveNestedTransforms.
        nodes.back()->parent = nodes[(nodes.size() - 1) / 4].get();
        nodes.back()->parent->children.push_back(nodes.back().get());
    }
    for (auto _ : state) {
        nodes[0]->position += Vector3::up;
        nodes[0]->MarkStale();
        // Parents stand before their children in the list, so a read finds the parent's matrix
        // ready and works out just one.
        for (const auto& node : nodes)
            benchmark::DoNotOptimize(node->GetMatrix().GetPosition());
    }
}
BENCHMARK(MovePlainNodes);

/// MoveNestedTransforms takes at most four times as long.
void MultiplyMatrices(benchmark::State& state)
{
    std::vector<Matrix4x4> matrices(2000, Matrix4x4::FromPose({1, 2, 3}, Quaternion::Euler(10, 20, 30)));
    // One product for each node but the root, 1999 in a pass, with the same parents at i / 4.
    for (auto _ : state)
        for (std::size_t i = 1; i < matrices.size(); ++i)
            benchmark::DoNotOptimize(matrices[i / 4] * matrices[i]);
}
BENCHMARK(MultiplyMatrices);

class Dimmable
{
public:
    virtual ~Dimmable() = default;
};
// As the second base, Dimmable lies at another address within a Lamp than Component does, so a
// search for it has to convert the pointer and can't just reinterpret it.
class Lamp : public Component, public Dimmable
{
    REFLECTED_OBJECT(Lamp)
};
DESCRIBE(Lamp, Component, Dimmable){};

SceneObject& MakeLamps()
{
    World::Reset();
    SceneObject& root = SceneObject::Create("root");
    for (int i = 0; i < 1000; ++i) {
        SceneObject& object = SceneObject::Create("object", &root.GetTransform());
        object.AddComponent<IdleComponent>();
        object.AddComponent<Lamp>();
    }
    return root;
}

/// At most twice as long for the interface as for the class.
template<class T>
void FindComponents(benchmark::State& state)
{
    const SceneObject& root = MakeLamps();
    std::vector<T*> found;
    for (auto _ : state)
        root.GetComponentsInChildren(found);
}
BENCHMARK(FindComponents<Lamp>);
BENCHMARK(FindComponents<Dimmable>);

/// FindComponents<Lamp> takes half of this.
void FindComponentsByTheirBases(benchmark::State& state)
{
    const SceneObject& root = MakeLamps();
    std::vector<Lamp*> found;
    for (auto _ : state) {
        // Clearing keeps the memory, so the list has to grow in the first pass only.
        found.clear();
        root.VisitSubtree([&](const SceneObject& object) {
            for (Component* component : object.GetComponents()) {
                // An inactive object gives no type, so the climb through the bases doesn't begin
                // and nothing is found. A Lamp matches at the first comparison, while an
                // IdleComponent climbs to the end.
                const reflect::Type* type = object.IsActive() ? &component->GetType() : nullptr;
                while (type && type != reflect::TypeOf<Lamp>())
                    type = type->base;
                if (type)
                    found.push_back(static_cast<Lamp*>(component));
            }
        });
    }
}
BENCHMARK(FindComponentsByTheirBases);

/// The same with plain objects, whose components are told apart by a number alone. FindComponents<Lamp> takes as long.
void FindPlainComponents(benchmark::State& state)
{
    struct PlainComponent {
        virtual ~PlainComponent() = default;
        int kind = 0;
        std::array<std::byte, 100> content{};
    };
    struct PlainObject {
        std::string name = "object";
        Matrix4x4 place;
        bool isActive = true;
        std::vector<std::unique_ptr<PlainComponent>> components;
        std::vector<std::unique_ptr<PlainObject>> children;

        // Passes over the components of an inactive object, but still looks into its children.
        void Find(int kind, std::vector<PlainComponent*>& found) const
        {
            if (isActive)
                for (const auto& component : components)
                    if (component->kind == kind)
                        found.push_back(component.get());
            for (const auto& child : children)
                child->Find(kind, found);
        }
    };
    PlainObject root;
    for (int i = 0; i < 1000; ++i) {
        root.children.push_back(std::make_unique<PlainObject>());
        // Each object gets the kinds 0, 1 and 2, so the search for 2 looks at 3000 components and
        // finds 1000.
        for (int kind = 0; kind < 3; ++kind)
            root.children.back()->components.emplace_back(std::make_unique<PlainComponent>())->kind = kind;
    }
    std::vector<PlainComponent*> found;
    for (auto _ : state) {
        found.clear();
        root.Find(2, found);
    }
}
BENCHMARK(FindPlainComponents);

/// The oldest first, the newest first: of 16,000, each takes at most twice as long as of 1000.
void DestroySiblings(benchmark::State& state)
{
    World::Reset();
    std::vector<SceneObject*> objects(state.range(0));
    for (auto _ : state) {
        state.PauseTiming();
        for (SceneObject*& object : objects)
            object = &SceneObject::Create("object");
        if (state.range(1))
            std::ranges::reverse(objects);
        // From here on the destroying and the freeing are timed; creating and reversing aren't.
        state.ResumeTiming();
        for (SceneObject* object : objects)
            World::DestroyImmediate(object);
        ObjectTable::FreeDestroyed();
    }
    // Gives a rate per object, by which 1000 and 16,000 can be compared.
    state.SetItemsProcessed(state.iterations() * state.range(0));
}
BENCHMARK(DestroySiblings)->ArgsProduct({{1000, 16000}, {false, true}});

} // namespace
