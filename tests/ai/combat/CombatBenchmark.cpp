// What fights cost: a frame in which 30 enemies aim, turn and let their weapons fire takes at most 0.6 times as long as AnimateFigures, and
// takes no memory; a test hit on a figure with 20 buffs in force at most 6 times as long as the two questions that it asks them.
#include "ai/brain/AIBrainStatus.h"
#include "cards/CardDefinitionManager.h"
#include "cards/buffs/BuffManager.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/kinds/WeaponPartCardDefinition.h"
#include "engine/Time.h"
#include "tests/ai/movement/Walkers.h"
#include "tests/engine/Allocations.h"
#include "world/weapons/HitInfo.h"
#include "world/weapons/ProjectileInfo.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/WeaponStats.h"

namespace
{

// They stand 0.3 m apart in a row, from x = 5 to x = 13.7.
constexpr int fighters = 30;

// Makes an alert figure with a gun in its hands, aiming at Well. The weapon gets its stats before
// it is handed over, and the brain's two setup calls come after that, when there is a weapon to
// find.
AIBrain& MakeFighter(Vector3 place)
{
    AIBrain& brain = MakeWalker(place, "");
    brain.SetAIActions("sethealth aimandfire:targetName=Well:instantReload=true");
    WeaponStats stats;
    stats.rateOfFire = 10;
    // At ten shots a second, 900 last for 90 s of steady fire.
    stats.clipCapacity = 900;
    auto info = std::make_shared<ProjectileInfo>();
    // Assigns only the ProjectileTraits part of the object. Traits that aren't listed go back to
    // their defaults, and what ProjectileInfo adds itself is left as it was.
    static_cast<ProjectileTraits&>(*info) = {.instantHit = true, .bulletSpeed = 100, .bulletLifetime = 1, .blastCount = 1};
    stats.projectileInfo = info;
    auto& weapon = SceneObject::Create("gun").AddComponent<WeaponController>();
    weapon.weaponTipLocator = &SceneObject::Create("tip", &weapon.GetTransform()).GetTransform();
    weapon.SetWeaponStats(std::make_shared<WeaponStats>(stats));
    brain.OwnerChar()->AddWeapon(&weapon.GetSceneObject(), false);
    brain.PostWeaponAdd();
    brain.PostCharacterSetup();
    brain.BrainStatus()->NotifyStatusChange(AIStatus::Alert, true);
    return brain;
}

void FighterFrame(benchmark::State& state)
{
    // The world is emptied before the level is made and again at the end, so that no benchmark
    // leaves figures to the next.
    World::Reset();
    Files::packageFolder = "sample";
    ScenarioManager& scenario = MakeScenarioLevel();
    LoadScenario(scenario, R"({"emptyMarkUps": [{"markupID": "Well", "markUpPos": {"x": 10, "z": 19}}]})", {"aaa", "aaa"});
    std::vector<AIBrain*> brains;
    for (int i = 0; i < fighters; ++i)
        brains.push_back(&MakeFighter({5 + 0.3f * float(i), 0, 5}));
    // Three seconds of whole frames, so that the fighters have turned to their target and begun to
    // fire before the measurement starts.
    for (int i = 0; i < 180; ++i)
        World::Frame(1 / 60.f);
    // Only the clock and the brains run here, not World::Frame, so the rest of the world's work
    // isn't measured. The clock has to be moved by hand, or the time would stand still for weapons
    // and actions.
    MeasureWithoutAllocating(state, [&] {
        ++Time::frameCount;
        Time::time += Time::delta;
        for (AIBrain* brain : brains)
            brain->EachFrame();
    });
    // Whoever has fewer than 900 shots left has fired. The counter shows whether the measured
    // frames were those of a fight or of idle figures.
    int firing = 0;
    for (const AIBrain* brain : brains)
        firing += brain->GetShotsLeft() < 900;
    state.counters["firing"] = firing;
    World::Reset();
}

/// A weapon with a bonus and six parts, and as many buffs that change what it does to aliens.
class BuffedHit
{
public:
    // Resets the world first, so whatever a benchmark creates must come after this object. The
    // cards are set before the buffs are equipped.
    BuffedHit()
    {
        World::Reset();
        CardCatalogue catalogue;
        WeaponCardDefinition rifle;
        rifle.friendlyID = "rifle";
        rifle.weaponType = "rifle";
        rifle.damageBonuses = {"AlienDamage=1.5"};
        catalogue.Add(std::move(rifle));
        for (const char* kind : {"ammo", "grip", "magsize", "barrel", "thermal", "sights"}) {
            WeaponPartCardDefinition part;
            // Gives IDs such as "ammo_0" and "grip_0", all parts of the one rifle.
            part.friendlyID = fmt::format("{}_0", kind);
            part.baseWeaponID = "rifle";
            part.wpart = kind;
            catalogue.Add(std::move(part));
        }
        CardDefinitionManager::SetCatalogue(std::move(catalogue));
        std::vector<BuffDefinition> definitions;
        // Odd numbers change AlienDamage and even ones EnemyDamage, ten each, so each of the two
        // questions finds buffs that concern it and buffs that don't.
        for (int i = 0; i < 20; ++i)
            definitions.push_back({.friendlyID = fmt::format("buff{}", i),
                                   .modifyStats = {i % 2 ? "AlienDamage" : "EnemyDamage"},
                                   .defaultValues = {1},
                                   .effects = {"[0]%"}});
        BuffManager::Instance()->SetBuffList(definitions);
        // Buffs are equipped by ID, so the list of definitions has to be set before.
        for (const BuffDefinition& definition : definitions)
            BuffManager::Instance()->EquipBuff(definition.friendlyID, {.sourceType = EquippedBuff::perk});
    }
};

void TestHit(benchmark::State& state)
{
    // Stands first because its constructor resets the world, which would take the weapon and the
    // victim along.
    const BuffedHit buffs;
    auto& weapon = SceneObject::Create("rifle").AddComponent<WeaponController>();
    WeaponStats stats;
    // The same ID as the card's, which ties this weapon to the bonus and the parts in the
    // catalogue.
    stats.baseID = "rifle";
    weapon.SetWeaponStats(std::make_shared<WeaponStats>(stats));
    AIBrain& victim = *AIBrainManager::Instance()->CreateBrain(
        nullptr, SceneObject::Create("figure"), "PRESET: addcomponent_charcontroller brain sethealth hit:buffTypes=AlienDamage");
    World::Frame(0.01f); // Nobody can be hit before.
    const auto hit = std::make_shared<HitInfo>();
    hit->attackingWeapon = &weapon;
    hit->hitTestType = HitTestType::KillShotTest;
    for (auto _ : state) {
        // The hit is passed by reference and its damage is read back after the loop. Setting it to
        // 10 each time gives every round the same work, instead of starting from the last result.
        hit->damage = 10;
        victim.HitBrain(*hit);
    }
    state.counters["damage"] = hit->damage;
    World::Reset();
}

// The yardstick for TestHit: the same buffs, but only the two questions, without a victim or a
// hit. The second question starts from the answer to the first, so the changes add up as in one
// hit.
void TestHitQuestions(benchmark::State& state)
{
    const BuffedHit buffs;
    float damage = 0;
    for (auto _ : state) {
        damage = BuffManager::Instance()->ModifyStat(10, BuffManager::AlienDamageHash, {.weaponType = "rifle"});
        damage = BuffManager::Instance()->ModifyStat(damage, BuffManager::EnemyDamageHash, {.weaponType = "rifle"});
    }
    state.counters["damage"] = damage;
    World::Reset();
}

// Shown in microseconds; the other two keep the library's default of nanoseconds.
BENCHMARK(FighterFrame)->Unit(benchmark::kMicrosecond);
BENCHMARK(TestHit);
BENCHMARK(TestHitQuestions);

} // namespace
