/*
 * Checks how a table of deaths, read from JSON, turns the type of an enemy, the source of the
 * damage and a modifier into the number of a death. Load puts rows below a heading that names the
 * sources and has the manager read the file, and Find then asks for one number. The manager is
 * reached through Instance(), so what one Load leaves behind is still there for the next one in
 * the same test. Two further tests cover the override that a player match lays over the table, and
 * the static lookups that read a DeathResources component in the scene.
 */
#include "world/characters/death/DeathMatrixManager.h"

#include "data/PackageFileProvider.h"
#include "engine/Log.h"
#include "engine/animation/AnimatorController.h"
#include "engine/graphics/Material.h"
#include "flow/sessions/GameSession.h"
#include "flow/sessions/GameSessionController.h"
#include "tests/flow/sessions/MadeUpMission.h"
#include "tests/support/TemporaryFolder.h"

namespace
{

using Modifier = DeathMatrixManager::HitModifierTypes;

class DeathMatrixManagerTest : public testing::Test
{
protected:
    DeathMatrixManagerTest() { World::Reset(); }

    /// As at a boot. The heading has no name for freezing.
    void Load(const std::string& rows, std::string_view second = "splash") const
    {
        // The doubled braces are for fmt::format, which writes each pair as one. With "oil" as the
        // second name, two columns claim the same source, and the loader must refuse that.
        const std::string heading =
            fmt::format(R"({{"deathIndexNormal": "normal", "deathIndexSplash": "{}", "deathIndexOil": "oil"}})", second);
        // The rows follow the heading inside one array, so they must start with a comma. An empty
        // string leaves a table with nothing but its heading.
        Files::ReplaceInCache(package.path / "data/DeathMatrix.JSON", fmt::format("[{}{}]", heading, rows));
        PackageFileProvider provider("");
        DeathMatrixManager::Instance()->LoadData(provider);
        provider.Finalize();
        World::Frame(0);
        World::Frame(0);
    }
    static int Find(std::string_view type, std::string_view source, Modifier modifier = Modifier::NoModifier)
    {
        return DeathMatrixManager::Instance()->GetDeathMatrixIndex(type, source, modifier);
    }

    const TemporaryPackageFolder package;
    const LogCapture log;
};

TEST_F(DeathMatrixManagerTest, ChoosesByTypeModifierAndSource)
{
    EXPECT_EQ(Find("guard", "splash"), 0) << "Nothing is loaded yet.";
    // "typo" is not the name of a death. The default row fills in only the normal column, so
    // splash and oil have to fall back on something else.
    Load(R"(, {"enemyType": "guard", "deathIndexNormal": "splat_pink", "deathIndexSplash": "boom", "deathIndexOil": "typo"},
        {"enemyType": "guard", "hitModifierSuffix": "headshot", "deathIndexNormal": "ragdoll", "deathIndexSplash": "appear"},
        {"enemyType": "default", "deathIndexNormal": "transform"})");
    struct Case {
        const char* type;
        const char* source;
        Modifier modifier;
        int death;
    };
    // A guard has no row for explodeDRC, so his plain row answers with boom, 8. An empty type
    // means the default row and an empty source the normal column, which gives 10. The default row
    // has no oil, yet a sniper gets 4 for it. A source that is no column, such as "transform", is
    // taken as the name of a death, and an unknown name gives 0.
    const Case cases[] = {
        {"guard", "normal", Modifier::NoModifier, 102}, {"guard", "", Modifier::NoModifier, 102},
        {"guard", "splash", Modifier::explodeDRC, 8},   {"guard", "splash", Modifier::headshot, 300},
        {"guard", "oil", Modifier::NoModifier, 0},      {"", "", Modifier::headshot, 10},
        {"sniper", "oil", Modifier::headshot, 4},       {"sniper", "transform", Modifier::NoModifier, 10},
        {"sniper", "unknown", Modifier::NoModifier, 0},
    };
    for (const auto& [type, source, modifier, death] : cases)
        EXPECT_EQ(Find(type, source, modifier), death) << type << source << int(modifier);
    // A null type counts as the default one. Its row has no splash, and 1 is the answer for that.
    EXPECT_EQ(DeathMatrixManager::Instance()->GetDeathMatrixIndex(nullptr, "splash", Modifier::headshot), 1);

    // A heading with a name used twice is logged and changes nothing.
    Load("", "oil");
    EXPECT_TRUE(log.Has("Two deaths are named oil"));
    EXPECT_EQ(Find("sniper", "splash"), 1) << "The table is as it was.";
    // A good file is laid over the table and doesn't replace it: the sniper gets a row, and the
    // guard keeps his from the first Load.
    Load(R"(, {"enemyType": "sniper", "deathIndexNormal": "boom"})");
    EXPECT_EQ(Find("sniper", "normal"), 8);
    EXPECT_EQ(Find("guard", "normal"), 102) << "The new file doesn't have it.";
}

TEST_F(DeathMatrixManagerTest, AllDissolveInAMatch)
{
    Load("");
    const auto script = std::make_shared<MissionScript>();
    const auto session = std::make_shared<GameSession>(MadeUpMission(script));
    GameSessionController::SetNextSession(session);
    const auto start = GameSessionController::ProcessPendingSession(nullptr);
    // The limit of 100 frames keeps a session that never starts from hanging the test. The
    // assertions below fail instead.
    for (int frame = 0; frame < 100 && start->KeepWaiting(); ++frame)
        World::Frame(0.1f);
    ASSERT_EQ(GameSessionController::ActiveSession(), session);
    ASSERT_TRUE(session->MissionInstance());
    DeathMatrixManager& deaths = *DeathMatrixManager::Instance();
    deaths.OnRoundStart(0);
    EXPECT_EQ(Find("guard", "splash"), 1);
    // The flag takes effect only with the next OnRoundStart. From then on each question gives 9,
    // whatever the table says, even with a null type.
    script->isPVP = true;
    deaths.OnRoundStart(0);
    EXPECT_EQ(Find("guard", "splash"), 9);
    EXPECT_EQ(deaths.GetDeathMatrixIndex(nullptr, "", Modifier::NoModifier), 9);
    // The end of the mission lifts the override by itself, as the script still says isPVP here.
    deaths.OnMissionEnd(*session->MissionInstance());
    EXPECT_EQ(Find("guard", "splash"), 1);

    // No OnMissionEnd comes between these rounds, so OnRoundStart must also clear an override that
    // an earlier round has left.
    deaths.OnRoundStart(0);
    script->isPVP = false;
    deaths.OnRoundStart(0);
    EXPECT_EQ(Find("guard", "splash"), 1) << "The match was broken off.";
}

TEST_F(DeathMatrixManagerTest, TellsHowADeathLooks)
{
    using Death = DeathMatrixManager::DeathOverrideTypes;
    // Without a DeathResources in the scene the answer is null.
    EXPECT_EQ(DeathMatrixManager::GetAnimatorOverrideController("guard"), nullptr);
    auto& resources = SceneObject::Create("Resources").AddComponent<DeathResources>();
    const auto addController = [&](const char* name) {
        auto& controller = World::CreateAsset<AnimatorController>();
        controller.SetName(name);
        resources.animators.emplace_back(&controller);
        return &controller;
    };
    const auto* guard = addController("DeathVFXAnimator_Guard");
    // Only "guard" in small letters finds the controller with that ending. "Guard" gets the
    // default one, and null as long as there is none.
    EXPECT_EQ(DeathMatrixManager::GetAnimatorOverrideController("Guard"), nullptr);
    const auto* usual = addController("DeathVFXAnimator_Default");
    EXPECT_EQ(DeathMatrixManager::GetAnimatorOverrideController("guard"), guard);
    EXPECT_EQ(DeathMatrixManager::GetAnimatorOverrideController("Guard"), usual);

    auto& frozen = World::CreateAsset<Material>();
    frozen.SetFloat("_SrcBlend", 5);
    frozen.SetColor("_DissolveColor", Color::white);
    // Two deaths share SPLAT, which the list of keywords must name only once. Only Freeze brings a
    // material to copy from.
    resources.deathShaderInfo = {{Death::Freeze, &frozen, "ICE"}, {Death::Splat_Pink, nullptr, "SPLAT"}, {Death::Splat, nullptr, "SPLAT"}};
    EXPECT_EQ(DeathMatrixManager::GetDeathShaderKeyword("splat_PINK"), "SPLAT");
    EXPECT_EQ(DeathMatrixManager::GetDeathShaderKeyword("Boom"), "");
    EXPECT_EQ(DeathMatrixManager::GetDeathShaderKeywords(), (std::vector<std::string>{"ICE", "SPLAT"}));

    auto& own = World::CreateAsset<Material>();
    own.SetFloat("_DstBlend", 10);
    // None of the three may touch the material: the first is no death, the second has an entry
    // without a material, and the third has no entry. Only the third is logged as an error.
    for (const char* without : {"nonsense", "Splat", "Boom"})
        DeathMatrixManager::SetPlayerMaterial(own, without, 0.5f);
    EXPECT_EQ(own.Find("_DissolveValue"), nullptr);
    EXPECT_EQ(log.Count(LogLevel::Error), 1);
    EXPECT_TRUE(log.Has("Could not find deathType 'Boom' in SetPlayerMaterial"));
    // What the material of the death sets is copied over, while _DissolveValue comes from the last
    // argument.
    DeathMatrixManager::SetPlayerMaterial(own, "FREEZE", 0.5f);
    EXPECT_EQ(own.GetFloat("_SrcBlend"), 5);
    EXPECT_EQ(own.GetColor("_DissolveColor"), Color::white);
    EXPECT_EQ(own.GetFloat("_DissolveValue"), 0.5f);
    EXPECT_EQ(own.GetFloat("_DstBlend"), 10) << "The death says nothing of it.";
}

} // namespace
