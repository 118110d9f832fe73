#include "core/ObjectPoolManager.h"

#include "core/DestroyDelayed.h"
#include "engine/Tween.h"
#include "tests/core/PooledProbe.h"

namespace
{

class ObjectPoolTest : public testing::Test
{
protected:
    ObjectPoolTest()
    {
        World::Reset();
        prefab = &SceneObject::CreateTemplate("shell");
        prefab->GetTransform().SetLocalPosition({1, 0, 0});
        settings = &prefab->AddComponent<PoolObject>();
        SceneObject::Create("inner", &prefab->GetTransform()).AddComponent<PooledProbe>();
    }

    /// What the components were told since the last time.
    static std::string TakeLog() { return std::exchange(*PooledProbe::log, {}); }

    SceneObject* prefab;
    PoolObject* settings;
};

} // namespace

TEST_F(ObjectPoolTest, AWarmUpMakesIdleInstances)
{
    ObjectPoolManager::WarmUpPool(*settings);
    const auto pool = ObjectPoolManager::TryGetPool(*prefab);
    ASSERT_EQ(pool->PoolInstances().size(), 8u);
    EXPECT_FALSE(pool->IsBusy());
    for (int i = 0; i < 8; ++i) {
        const PoolObject& pooled = *pool->PoolInstances()[i];
        const SceneObject& instance = pooled.GetSceneObject();
        EXPECT_EQ(pooled.PoolID(), i);
        EXPECT_EQ(instance.GetName(), fmt::format("shell(Clone){}", instance.GetInstanceId()));
        EXPECT_FALSE(instance.IsActive());
        EXPECT_EQ(instance.GetTransform().GetParent()->GetName(), "[0] Partition : WarmUpPool");
    }
    EXPECT_TRUE(TakeLog().starts_with("warm warm "));

    // Those that are out stay so; and instances are no templates.
    ObjectPoolManager::Instantiate(prefab);
    settings->maxWarmUpInstances = 20;
    ObjectPoolManager::WarmUpObjectPools(World::FindAllLoaded<PoolObject>());
    EXPECT_EQ(pool->PoolInstances().size(), 16u);
    EXPECT_EQ(pool->BusyCount(), 1);
    EXPECT_EQ(World::FindAllLoaded<PoolObject>().size(), 17u);
}

TEST_F(ObjectPoolTest, InstancesGoOutAndComeBack)
{
    settings->maxInstances = 2;
    SceneObject& parent = SceneObject::Create("parent");
    parent.GetTransform().SetLocalPosition({0, 5, 0});
    SceneObject* const first = ObjectPoolManager::Instantiate(prefab, &parent.GetTransform());
    EXPECT_EQ(first->GetTransform().GetParent(), &parent.GetTransform());
    EXPECT_EQ(first->GetTransform().GetPosition(), Vector3(1, 0, 0));
    SceneObject* const second = ObjectPoolManager::InstantiateDisabled(prefab, {7, 8, 9}, {});
    EXPECT_EQ(second->GetTransform().GetPosition(), Vector3(7, 8, 9));
    EXPECT_FALSE(second->IsActive());
    EXPECT_EQ(ObjectPoolManager::Instantiate(prefab), nullptr);
    EXPECT_EQ(TakeLog(), "start start inactive ");

    EXPECT_TRUE(ObjectPoolManager::Destroy(first));
    EXPECT_NE(first->GetTransform().GetParent(), &parent.GetTransform()); // With which it could end.
    EXPECT_TRUE(ObjectPoolManager::Destroy(first));
    EXPECT_EQ(TakeLog(), "end ");
    EXPECT_EQ(ObjectPoolManager::GetPool(*prefab)->BusyCount(), 1);
    EXPECT_FALSE(first->IsActive());
    EXPECT_EQ(ObjectPoolManager::Instantiate(prefab), first);
    ObjectPoolManager::Destroy(first, &parent.GetTransform());
    EXPECT_EQ(first->GetTransform().GetParent(), &parent.GetTransform());
}

TEST_F(ObjectPoolTest, AnInstanceComesBackAsItBegan)
{
    prefab->GetTransform().SetLocalScale({3, 3, 3});
    Transform& dialog = SceneObject::Create("dialog").GetTransform();
    for (const float scaleAtEnd : {1.f, 0.f, 1.f}) {
        dialog.SetLocalScale({0.5f, 0.5f, 0.5f}); // It opens by growing.
        SceneObject* const row = ObjectPoolManager::Instantiate(prefab, &dialog);
        dialog.SetLocalScale({1, 1, 1});
        EXPECT_EQ(row->GetTransform().GetWorldScale(), Vector3(3, 3, 3));
        dialog.SetLocalScale({scaleAtEnd, scaleAtEnd, scaleAtEnd});
        ObjectPoolManager::Destroy(row);
    }

    SceneObject* const marker = ObjectPoolManager::Instantiate(prefab);
    const Tween tween = Tween::Start<float>(marker->GetTransform().GetChildren()[0]->GetSceneObject(), {.duration = 1});
    ObjectPoolManager::Destroy(marker);
    EXPECT_FALSE(tween.IsRunning());
}

TEST_F(ObjectPoolTest, WhatIsPooledBelowGoesBackFirst)
{
    SceneObject& enemyTemplate = SceneObject::CreateTemplate("enemy");
    enemyTemplate.AddComponent<PoolObject>();
    SceneObject* const enemy = ObjectPoolManager::Instantiate(&enemyTemplate);
    SceneObject* const arrow = ObjectPoolManager::Instantiate(prefab, &enemy->GetTransform());
    ObjectPoolManager::Instantiate(prefab, &arrow->GetTransform());
    ObjectPoolManager::Destroy(enemy);
    EXPECT_FALSE(ObjectPoolManager::GetPool(*prefab)->IsBusy());
    EXPECT_TRUE(enemy->GetTransform().GetChildren().empty());
    EXPECT_EQ(TakeLog(), "start start end end ");
}

TEST_F(ObjectPoolTest, AnExhaustedPoolWarnsOnce)
{
    settings->maxInstances = 1;
    const LogCapture log;
    for (int i = 0; i < 4; ++i)
        ObjectPoolManager::Instantiate(prefab);
    EXPECT_EQ(log.Count(LogLevel::Warning), 1u);
    EXPECT_TRUE(log.Has("All 1 of \"shell\""));
}

TEST_F(ObjectPoolTest, DestroyedInstancesMakeRoom)
{
    settings->maxInstances = 2;
    SceneObject& tank = SceneObject::Create("tank");
    ObjectPoolManager::Instantiate(prefab, &tank.GetTransform());
    SceneObject* const idle = ObjectPoolManager::Instantiate(prefab);
    ObjectPoolManager::Destroy(idle);
    World::DestroyImmediate(&tank);
    World::DestroyImmediate(idle);
    const auto pool = ObjectPoolManager::GetPool(*prefab);
    EXPECT_EQ(pool->BusyCount(), 0);
    EXPECT_EQ(ObjectPoolManager::Instantiate(prefab)->GetComponent<PoolObject>()->PoolID(), 2);
    EXPECT_NE(ObjectPoolManager::Instantiate(prefab), nullptr);

    ObjectPoolManager::EmptyPool(*prefab, false);
    World::Frame(0.1f);
    EXPECT_EQ(ObjectPoolManager::Instantiate(prefab)->GetComponent<PoolObject>()->PoolID(), 4);
    EXPECT_EQ(pool->PoolInstances().size(), 1u);
    ObjectPoolManager::EmptyPool(*prefab, true);
    EXPECT_EQ(ObjectPoolManager::TryGetPool(*prefab), nullptr);
}

TEST_F(ObjectPoolTest, TheOldestThatStaysIsHandedOut)
{
    SceneObject* instances[4];
    for (SceneObject*& instance : instances)
        instance = ObjectPoolManager::Instantiate(prefab);
    for (const int given : {2, 0, 3, 1})
        ObjectPoolManager::Destroy(instances[given]);
    World::Destroy(instances[0]);
    World::Destroy(instances[1]);
    EXPECT_EQ(ObjectPoolManager::Instantiate(prefab), instances[2]) << "The others end with this frame.";
    World::Frame(0);
    EXPECT_EQ(ObjectPoolManager::Instantiate(prefab), instances[3]);
    EXPECT_EQ(ObjectPoolManager::GetPool(*prefab)->PoolInstances().size(), 2u);
}

TEST_F(ObjectPoolTest, AComponentThatThrowsLosesNoInstance)
{
    settings->maxInstances = 1;
    PooledProbe::throwing = true;
    LogCapture log;
    SceneObject* const instance = ObjectPoolManager::Instantiate(prefab);
    EXPECT_TRUE(log.Has("shell", LogLevel::Error));
    ObjectPoolManager::Destroy(instance);
    EXPECT_EQ(ObjectPoolManager::Instantiate(prefab), instance);
}

TEST_F(ObjectPoolTest, InstancesMayEndThemselvesWhileTheyAreSwitched)
{
    const auto pool = ObjectPoolManager::GetPool(*prefab);
    const auto giveBack = Bind([&] { pool->Destroy(pool->PoolInstances()[0]->GetSceneObject()); });
    const auto destroy = Bind([&] { World::DestroyImmediate(&pool->PoolInstances()[0]->GetSceneObject()); });
    for (const Callback<void()>& end : {Callback<void()>(giveBack), Callback<void()>(destroy)}) {
        PooledProbe::whenEnabled = end;
        EXPECT_EQ(ObjectPoolManager::Instantiate(prefab), nullptr);
        EXPECT_EQ(TakeLog().find("start"), std::string::npos);
        PooledProbe::whenEnabled = nullptr;

        PooledProbe::whenDisabled = end;
        ObjectPoolManager::Destroy(ObjectPoolManager::Instantiate(prefab));
        EXPECT_EQ(TakeLog(), end == Callback<void()>(giveBack) ? "start end " : "start ");
        PooledProbe::whenDisabled = nullptr;
        EXPECT_FALSE(pool->IsBusy());
    }
}

TEST_F(ObjectPoolTest, AnOwnerMayGiveBackWhatEndsWithIt)
{
    settings->maxInstances = 2;
    SceneObject& owner = SceneObject::Create("owner");
    owner.AddComponent<PooledProbe>();
    SceneObject* const instance = ObjectPoolManager::Instantiate(prefab, &owner.GetTransform());
    SceneObject* next = nullptr;
    PooledProbe::whenDisabled = Bind([&] {
        PooledProbe::whenDisabled = nullptr;
        ObjectPoolManager::Destroy(instance);
        next = ObjectPoolManager::Instantiate(prefab);
    });
    const LogCapture log;
    World::DestroyImmediate(&owner);
    EXPECT_EQ(TakeLog(), "start end start ");
    EXPECT_TRUE(log.lines.empty()) << log.lines[0].second;
    ASSERT_TRUE(next);
    EXPECT_NE(next, instance);
    EXPECT_TRUE(next->IsActive());
}

TEST_F(ObjectPoolTest, ObjectsWithoutAPoolAreDestroyed)
{
    const Ref<SceneObject> pooled = ObjectPoolManager::Instantiate(prefab);
    const Ref<SceneObject> other = &SceneObject::Create("other");
    const Ref<SceneObject> copy = &World::Instantiate(*pooled);
    const auto pool = ObjectPoolManager::GetPool(*prefab);
    const auto size = pool->PoolInstances().size();
    pool->Destroy(*copy);
    World::Frame(0.1f);
    EXPECT_EQ(copy, nullptr);
    EXPECT_EQ(pool->PoolInstances().size(), size);
    ObjectPool(*prefab).Destroy(*pooled);
    EXPECT_EQ(pool->BusyCount(), 0) << "It went back to its own pool.";
    EXPECT_EQ(pool->Instantiate({}, Quaternion::identity), pooled);
    ObjectPoolManager::ReleaseAllPools();
    EXPECT_FALSE(ObjectPoolManager::Destroy(pooled));
    EXPECT_FALSE(ObjectPoolManager::Destroy(other));
    EXPECT_FALSE(ObjectPoolManager::Destroy(nullptr));
    World::Frame(0.1f);
    EXPECT_EQ(pooled, nullptr);
    EXPECT_EQ(other, nullptr);
    EXPECT_THROW(ObjectPoolManager::GetPool(SceneObject::CreateTemplate("plain")), std::invalid_argument);
    EXPECT_EQ(ObjectPoolManager::Instantiate(nullptr), nullptr);
}

TEST_F(ObjectPoolTest, APoolCanGrowAndMakeItsInstancesInAnotherWay)
{
    const auto pool = ObjectPoolManager::GetPool(*prefab);
    LogCapture log;
    pool->SetPoolSize(10);
    EXPECT_TRUE(log.Has("[POOL] Can't reduce pool size! shell", LogLevel::Error));
    pool->SetPoolSize(17);
    pool->warmUpPartition = PartitionID::Skins;
    pool->SetInstantiateDelegate(Bind([] { return &SceneObject::Create("skin"); }));
    pool->WarmUp(20);
    ASSERT_EQ(pool->PoolInstances().size(), 17u);
    const SceneObject& skin = pool->PoolInstances()[16]->GetSceneObject();
    EXPECT_TRUE(skin.GetName().starts_with("skin"));
    EXPECT_EQ(skin.GetTransform().GetParent()->GetName(), "[5] Partition : Skins");
    EXPECT_FALSE(skin.IsActive());
}

TEST_F(ObjectPoolTest, DestroyDelayedEndsEachUseInTime)
{
    prefab->AddComponent<DestroyDelayed>().delay = 0.25f;
    settings->raisePoolEvents = false;
    for (int use = 0; use < 3; ++use) {
        if (use == 1) { // One that came back early has all its time again.
            SceneObject* const early = ObjectPoolManager::Instantiate(prefab);
            World::Frame(0.125f);
            ObjectPoolManager::Destroy(early);
        }
        const SceneObject* const instance = ObjectPoolManager::Instantiate(prefab);
        World::Frame(0.125f);
        EXPECT_TRUE(instance->IsActive());
        World::Frame(0.125f);
        EXPECT_FALSE(instance->IsActive());
        EXPECT_EQ(ObjectPoolManager::GetPool(*prefab)->PoolInstances().size(), 1u);
    }
    const Ref<SceneObject> unpooled = &SceneObject::Create("unpooled");
    unpooled->AddComponent<DestroyDelayed>().InitialiseDestroyDelayed(0.125f);
    const Ref<SceneObject> later = &SceneObject::Create("later");
    later->AddComponent<DestroyDelayed>().delay = 0.25f;
    const Ref<SceneObject> hidden = &SceneObject::Create("hidden");
    hidden->AddComponent<DestroyDelayed>().destroyOnTimeout = false;
    World::Frame(0.125f);
    EXPECT_EQ(unpooled, nullptr);
    EXPECT_NE(later, nullptr);
    EXPECT_FALSE(hidden->IsActive());
    hidden->GetComponent<DestroyDelayed>()->delay = 0.25f;
    hidden->SetActive(true); // It is shown again, for the whole time.
    World::Frame(0.125f);
    EXPECT_TRUE(hidden->IsActive());
    World::Frame(0.125f);
    EXPECT_FALSE(hidden->IsActive());
}

#include "tests/core/PooledProbe.described.h"
