// CrowdedYard.h: the first mission with thirty men in its yard, who bear whatever hits them.
#pragma once

#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainManager.h"
#include "engine/Files.h"
#include "levelscript/BeaconManager.h"
#include "tests/support/MissionTest.h"
#include "world/characters/CharController.h"
#include "world/player/PlayerController.h"

class CrowdedYard : public MissionTest
{
public:
    static constexpr int count = 30;

    CrowdedYard()
    {
        // The men have to be in the scenario before Begin starts the mission.
        const auto file = serverFolder.path / "content/data/Missions/RegionMDE/sc_yard1.json";
        std::string scenario = Files::Read(file).value();
        std::string men, covers;
        for (int i = 0; i < count; ++i) {
            // Six men stand in each of five rows, with x from -9 to 8.5 and z from 1 to 17. Man 8,
            // for instance, has 8 % 6 = 2 and 8 / 6 = 1, and so gets x = -2 and z = 5.
            const std::string place = fmt::format(R"("markUpPos": {{"x": {}, "y": 0, "z": {}}}, "markupRot": {{"y": 180}})",
                                                  i % 6 * 3.5 - 9, i / 6 * 4 + 1); // NOLINT(bugprone-integer-division)
            men += fmt::format(R"({{"markupID": "Man {}", {}, "classID": "enemy", "spawnDeckID": "deckSetYard", "spawnCardID": "patrol",)"
                               R"( "pathID": "Rounds", "coverID": "Cover", "aiOverride": "+sethealth:healthMultiplier=1000000"}},)",
                               i, place);
            covers += fmt::format(R"({{"markupID": "Cover 1{:02}", {}, "coverType": 1}},)", i, place);
        }
        // The new entries go right behind the opening bracket, ahead of the file's own, which is
        // why each ends with a comma. Both texts must occur in the file exactly as written here.
        for (const auto& [list, entries] : {std::pair{"\"spawnPoints\": [", men}, std::pair{"\"coverpoints\": [", covers}})
            scenario.insert(scenario.find(list) + std::string_view(list).size(), entries);
        Files::ReplaceInCache(file, scenario);
    }

    /// They walk their rounds until they are alarmed.
    bool Begin()
    {
        if (!Play())
            return false;
        PlayerController::GetActivePlayer()->GetAIBrain()->SetFullHealth(1e9f, 1e9f);
        return true;
    }
    static std::vector<AIBrain*> FindMen()
    {
        // The mission's own enemies are among them, too, if they are active and alive.
        std::vector<AIBrain*> men;
        for (AIBrain* brain : AIBrainManager::Instance()->BrainList())
            if (brain->GetSceneObject().IsActive() && !brain->IsDead() && brain->IsEnemy(true, false))
                men.push_back(brain);
        return men;
    }

private:
    // GoogleTest leaves this pure virtual. With an empty body, a yard can be made as a plain
    // object outside a test.
    void TestBody() override {}
};
