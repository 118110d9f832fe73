#include "core/LinkedListPool.h"
#include "core/PoolCollection.h"
#include "core/ScratchList.h"

namespace
{

struct Wave : PoolItemCollection<Wave> {
    void OnAllocate() override { ++allocated; }
    void OnRelease() override { ++released; }
    int allocated = 0;
    int released = 0;
};

struct Counted {
    Counted(int value = 0) : value(value) { ++living; }
    Counted(const Counted& other) : Counted(other.value) {}
    Counted& operator=(const Counted&) = default;
    ~Counted() { --living; }
    int value;
    static inline int living = 0;
};

} // namespace

TEST(ScratchListTest, TheNextListGetsTheGrownMemory)
{
    struct Entry {
        int value;
    };
    const Entry* memory = nullptr;
    int acquisitions = 0;
    int resizes = 0;
    {
        ScratchList<Entry> first;
        EXPECT_GE(first.capacity(), 16u);
        first.resize(first.capacity() + 1);
        memory = first.data();
        acquisitions = first.Acquisitions();
        resizes = first.ResizeCount();
        const ScratchList<Entry> second;
        EXPECT_NE(second.data(), memory);
        const ScratchList<Entry> moved = std::move(first); // Lent once, returned once.
    }
    const ScratchList<Entry> other;
    const ScratchList<Entry> grown(std::array{Entry{4}});
    EXPECT_EQ(grown.data(), memory);
    EXPECT_EQ(grown.size(), 1u);
    EXPECT_EQ(grown.DebugString(), fmt::format("CAP : {} RSZ : {} ACQ : {}", grown.capacity(), resizes + 1, acquisitions + 1));
}

TEST(ScratchListTest, AssigningLosesNoMemory)
{
    ScratchList<int> list;
    const int* const before = list.data();
    list = ScratchList<int>(std::array{1, 2});
    EXPECT_EQ(list.size(), 2u);
    EXPECT_EQ(ScratchList<int>().data(), before);
}

TEST(PoolCollectionTest, ItemsAreLentAgainAndMoreAreMadeInTime)
{
    PoolCollection<Wave> pool(2);
    auto first = pool.Get();
    auto second = pool.Get();
    Wave* const returned = second.get();
    second.reset();
    EXPECT_EQ(returned->released, 1);
    second = pool.Get();
    EXPECT_EQ(second.get(), returned);
    EXPECT_EQ(returned->allocated, 2);
    EXPECT_EQ(pool.GetCreated(), 2);
    const auto third = pool.Get();
    EXPECT_EQ(pool.GetCreated(), 3);
    first.reset();
    std::vector<const Wave*> busy;
    for (const Wave& wave : pool.GetBusy())
        busy.push_back(&wave);
    EXPECT_EQ(busy, (std::vector<const Wave*>{second.get(), third.get()}));
}

TEST(PoolCollectionTest, AClassCanHaveItsOwn)
{
    const auto wave = Wave::Create();
    EXPECT_EQ(Wave::GetPool().GetCreated(), 32);
    EXPECT_EQ(&*Wave::GetPool().GetBusy().begin(), wave.get());
}

TEST(LinkedListPoolTest, NodesAreUsedAgainUntilTheNextScene)
{
    World::Reset();
    using Pool = LinkedListPool<Counted>;
    std::list<Counted> list;
    Pool::Pop(list, {1});
    const Pool::Node node = Pool::Pop(list, {2});
    const Counted* const place = &*node;
    Pool::Push(list, node);
    EXPECT_EQ(&*Pool::Pop(list, {3}), place);
    EXPECT_EQ(list.front().value, 1);
    EXPECT_EQ(list.back().value, 3);

    Pool::Push(list, list.begin());
    EXPECT_EQ(Counted::living, 2);
    EventManager::BroadcastEvent("OnSceneReady");
    EXPECT_EQ(Counted::living, 1);
}
