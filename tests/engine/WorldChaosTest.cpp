// Whatever components do to the world while they are called, each gets its calls in their order.
#include <random>

#include "engine/Log.h"
#include "engine/Scene.h"
#include "engine/World.h"

namespace
{

// Shared by everything in this file and seeded with the number of the round, which SCOPED_TRACE
// puts into a failure's message.
std::mt19937 dice;

// Gives a number from 0 to count - 1. The count must not be zero, which is why MakeTrouble leaves
// before it picks from an empty list.
std::size_t Pick(std::size_t count)
{
    return dice() % count;
}

/// Changes something at random in a part of its calls, and checks that these come as promised.
class Troublemaker : public Component
{
    REFLECTED_OBJECT(Troublemaker)

public:
    void WhenCreated() override
    {
        Expect(!created);
        created = true;
        MakeTrouble();
    }
    void WhenEnabled() override
    {
        Expect(created && !running);
        running = true;
        MakeTrouble();
    }
    void WhenDisabled() override
    {
        Expect(running);
        running = false;
        MakeTrouble();
    }
    void WhenStarted() override
    {
        Expect(running && !started);
        started = true;
        MakeTrouble();
    }
    void EachFrame() override { Step(); }
    void EachFrameLate() override { Step(); }
    void WhenDestroyed() override
    {
        // Whoever was enabled must have been disabled before this. Whether it was started isn't
        // asked, as it may go before its first frame.
        Expect(created && !running && !ended);
        ended = true;
        MakeTrouble();
    }

    /// Between the frames everybody's state must be that of its object.
    void Check() const
    {
        EXPECT_FALSE(ended);
        EXPECT_EQ(running, IsActiveAndEnabled()) << GetName();
        const Transform* parent = GetTransform().GetParent();
        // A root has no parent to hold it back, so its own switch decides, unless it is a
        // template, which counts as inactive.
        const bool outer = parent ? parent->GetSceneObject().IsActive() : !GetSceneObject().IsTemplate();
        EXPECT_EQ(GetSceneObject().IsActive(), GetSceneObject().IsActiveSelf() && outer) << GetName();
    }

    static void MakeTrouble();

private:
    void Expect(bool isRight) const { EXPECT_TRUE(isRight) << GetInstanceId() << created << running << started << ended; }
    void Step()
    {
        Expect(running && started);
        MakeTrouble();
    }
    // Has no end of its own. If it were resumed after its object became inactive, the check at the
    // top of the loop would fail.
    Task<> Wander()
    {
        for (;;) {
            Expect(!ended && GetSceneObject().IsActive());
            MakeTrouble();
            co_await NextFrame{};
        }
    }

    // A copy made by Instantiate must begin with these four false even if its model is running, or
    // the check in its WhenCreated fails.
    TRANSIENT bool created = false;
    TRANSIENT bool running = false;
    TRANSIENT bool started = false;
    TRANSIENT bool ended = false;
};

void Troublemaker::MakeTrouble()
{
    // One call in three goes on. The change it makes can cause further calls, which come back here
    // before this one has returned.
    if (Pick(3) != 0)
        return;
    const auto all = World::FindAllLoaded<Troublemaker>();
    if (all.empty())
        return;
    Troublemaker& one = *all[Pick(all.size())];
    SceneObject& object = one.GetSceneObject();
    // Picked independently, so it may be the same object as the first.
    SceneObject& other = all[Pick(all.size())]->GetSceneObject();
    switch (Pick(13)) {
    case 0:
        World::Destroy(&object);
        break;
    case 1:
        World::DestroyImmediate(&object);
        break;
    case 2:
        World::DestroyImmediate(&one);
        break;
    case 3:
    case 4:
        object.SetActive(!object.IsActiveSelf());
        break;
    case 5:
        one.SetEnabled(!one.IsEnabled());
        break;
    case 6:
        // Hanging an object below its own descendant would close the tree into a ring.
        if (!other.GetTransform().IsChildOf(&object.GetTransform()))
            object.GetTransform().SetParent(&other.GetTransform(), false);
        break;
    case 7:
        Scene::GetActive().Adopt(object);
        break;
    case 8:
        if (all.size() < 60)
            World::Instantiate(object, Pick(2) ? &other.GetTransform() : nullptr);
        break;
    case 9:
        if (all.size() < 60)
            object.AddComponent<Troublemaker>();
        break;
    case 10:
        // Starting a routine on an inactive object is refused with an error, so this keeps to
        // active ones.
        if (object.IsActive())
            one.StartRoutine(one.Wander());
        break;
    case 11:
        // With the dice before it, about one call in 195 (3 * 13 * 5) destroys the whole scene.
        if (Pick(5) == 0)
            World::DestroyImmediate(&Scene::GetActive());
        break;
    case 12:
        // Leaves through whichever call made the trouble. The flags were set before, so they stay
        // right for the next check.
        throw std::runtime_error("Thrown on purpose.");
    }
}

DESCRIBE(Troublemaker, Component){
    .fields = {TRANSIENT_FIELD(created), TRANSIENT_FIELD(running), TRANSIENT_FIELD(started), TRANSIENT_FIELD(ended)},
};

TEST(WorldChaosTest, CallsKeepTheirOrder)
{
    const LogCapture log;
    for (int seed = 0; seed < 300 && !testing::Test::HasFailure(); ++seed) {
        SCOPED_TRACE(seed);
        dice.seed(seed);
        World::Reset();
        for (int i = 0; i < 10; ++i)
            SceneObject::Create(std::to_string(i)).AddComponent<Troublemaker>();
        for (int frame = 0; frame < 20; ++frame) {
            World::Frame(0.02f);
            for (const Troublemaker* each : World::FindAllLoaded<Troublemaker>())
                each->Check();
        }
    }
    // The exceptions thrown on purpose may be logged. What must not appear is an access to
    // something already destroyed.
    EXPECT_FALSE(log.Has("missing or was destroyed"));
}

} // namespace
