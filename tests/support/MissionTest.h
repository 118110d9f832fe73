// MissionTest.h: the sample's missions, played in the whole program.
//
//     class SniperTest : public MissionTest { ... };
//     TEST_F(SniperTest, ShootsBack)
//     {
//         ASSERT_TRUE(Play()); // The player stands at Start, and the level lives.
#pragma once

#include "missions/play/MissionInstance.h"
#include "tests/support/ProgramTest.h"

class MissionTest : public ProgramTest
{
protected:
    /// Players who are still to come can begin hundreds of missions and matches.
    void GiveEnergy() const;
    /// Starts the program if need be, and leads the player from the menus into the mission. Whether he is there.
    static bool Play(const std::string& set = "mdeRifle", const std::string& mission = "1", const std::string& region = "RegionMDE");
    /// Leads the player into the first mission, which may begin with its film. Play skips that.
    static bool PlayWithFilm() { return Begin("mdeRifle", "1", "RegionMDE"); }
    /// A match in the arena, against three of the sample's players.
    bool PlayArena();
    /// The mission that is being played. Only after Play.
    static MissionInstance& GetMission();
    /// The player's rifle hits so many in the head, from beside them: whoever is there, and then whoever comes. Waits for the end of a
    /// film.
    static void ShootEnemies(int count);
    /// One shot at somebody who is there, if he can shoot now.
    static void ShootOnce();
    /// In the head.
    static void Shoot(const AIBrain& brain);
    /// Looks at the result until all is counted, and goes on, with the new level that it may bring. Returns what stands there: "Mission
    /// complete: 200 Mission, 30 Headshots, 230 Total". Empty if no result shows for a long time. Who is led to the armoury goes on to the
    /// map.
    static std::string LeaveResult();

private:
    static bool Begin(const std::string& set, const std::string& mission, const std::string& region);
};
