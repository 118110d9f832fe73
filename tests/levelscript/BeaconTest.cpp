/*
 * Checks how a shot alerts the brains of a level. The manager counts the level as alerted at once,
 * while the brains follow after the delay given to the beacon. Until then the script can still
 * call the alert off.
 */
#include "ai/brain/AIBrainStatus.h"
#include "levelscript/BeaconManager.h"
#include "tests/support/BrainTest.h"

namespace
{

class BeaconTest : public BrainTest
{
protected:
    static void Run(float seconds)
    {
        for (float time = 0; time < seconds; time += 0.1f)
            World::Frame(0.1f);
    }
};

TEST_F(BeaconTest, AShotAlertsTheWholeLevelASecondLater)
{
    SceneObject& far = SceneObject::Create("far");
    // So far away that hearing the shot by distance could not explain the alert.
    far.GetTransform().SetPosition({5000, 0, 0});
    const std::vector<AIBrain*> brains{&MakeBrain("sethealth"), &MakeBrain("sethealth", far)};
    const auto countAlerted = [&] { return std::ranges::count_if(brains, [](AIBrain* brain) { return brain->BrainStatus()->IsAlert(); }); };
    BeaconManager& beacons = *BeaconManager::Instance();
    beacons.CreateBeacon_ShotFired(1);
    EXPECT_TRUE(beacons.AllBrainsAlerted());
    // After 0.8 seconds the delay of 1 isn't over; after 1.2 it is.
    Run(0.8f);
    EXPECT_EQ(countAlerted(), 0);
    Run(0.4f);
    EXPECT_EQ(countAlerted(), 2);
}

TEST_F(BeaconTest, TheScriptCanCallAnAlertOff)
{
    AIBrain& brain = MakeBrain("sethealth");
    BeaconManager& beacons = *BeaconManager::Instance();
    beacons.CreateBeacon_ShotFired(1);
    beacons.SetGlobalAlertStatus(false);
    Run(2);
    EXPECT_FALSE(brain.BrainStatus()->IsAlert());
    // A delay of 0 shows that calling off one alert doesn't block the next.
    beacons.CreateBeacon_ShotFired(0);
    Run(0.2f);
    EXPECT_TRUE(brain.BrainStatus()->IsAlert());
}

} // namespace
