/*
 * Checks which of several replicas registered under one key is put forward when one of them is a
 * vehicle.
 */
#include "pvp/replicas/ReplicaManager.h"

#include "engine/World.h"

namespace
{

struct Shown final : IPVPReplica {
    explicit Shown(bool isVehicle) : isVehicle(isVehicle) {}
    AIBrain* Brain() const override { return nullptr; }
    bool IsVehicle() const override { return isVehicle; }
    bool IsDead() const override { return false; }

    const bool isVehicle;
};

} // namespace

TEST(ReplicaManagerTest, OthersSeeTheRiderAndNotHisTruck)
{
    World::Reset();
    ReplicaManager& replicas = *ReplicaManager::Instance();
    const ReplicaKey key;
    const auto truck = std::make_shared<Shown>(true), rider = std::make_shared<Shown>(false), body = std::make_shared<Shown>(false);
    EXPECT_EQ(replicas.RegisterReplica(key, truck), 0);
    EXPECT_EQ(replicas.RegisterReplica(key, rider), 0);
    // The second replica that is no vehicle gets 1, although the truck came first and got 0 like
    // the rider: the truck takes no number from the others.
    EXPECT_EQ(replicas.RegisterReplica(key, body), 1);
    EXPECT_EQ(replicas.ReplicaInterface(key), rider.get());
    EXPECT_EQ(replicas.ReplicaInterfaces(key).back(), truck);
}
