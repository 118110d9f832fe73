/*
 * Checks how equipped buffs change a number, when their conditions hold, and how they rest and run
 * out. The constructor gives the manager a small list of buffs; a test equips some by id and asks
 * ModifyStat, which applies those that fit the stat and the question. Asking has an effect of its
 * own: it starts the rest of a buff with a cooldown, unless a BuffRehearsal is alive. Conditions
 * read the mission through the functions bound in CardServices and through BuffManager::squad.
 */
#include "cards/buffs/BuffManager.h"

#include "cards/CardServices.h"
#include "core/Rand.h"
#include "engine/World.h"

namespace
{

constexpr std::int32_t damage = BuffManager::PlyDamageHash;

class BuffManagerTest : public testing::Test
{
protected:
    BuffManagerTest()
    {
        World::Reset();
        // The value that a test gives comes first.
        manager = BuffManager::Instance();
        // In an effect, [0] stands for the first value, taken from defaultValues if the one who
        // equips gives none. "#" sets the number, "%" changes it by a percentage, and a bare or
        // signed value is added. Effects go with modifyStats by position: for "add" the second
        // effect is the one for PlyDamage.
        manager->SetBuffList({
            {.friendlyID = "set", .modifyStats = {"PlyDamage"}, .defaultValues = {7}, .effects = {"#[0]"}},
            {.friendlyID = "scale", .modifyStats = {"PlyDamage"}, .defaultValues = {7}, .effects = {"[0]%"}},
            {.friendlyID = "add", .modifyStats = {"ClipSize", "PlyDamage"}, .defaultValues = {7}, .effects = {"[0]", "+[0]"}},
            {.friendlyID = "rests", .modifyStats = {"PlyDamage"}, .defaultValues = {5}, .effects = {"[0]"}, .cooldownTime = 2},
            {.friendlyID = "nonsense", .modifyStats = {"PlyDamage"}, .effects = {"much"}},
        });
    }

    // Equips as a perk, which is why a question that asks only for weapon buffs passes these by.
    void Equip(const char* buff, std::vector<float> values = {}, const char* condition = "")
    {
        manager->EquipBuff(buff, {.values = std::move(values), .extraCondition = condition, .sourceType = EquippedBuff::perk});
    }
    /// Whether a buff with that condition does something.
    bool Holds(const char* condition, const BuffManager::Question& question = {})
    {
        // Without the clearing, a buff from an earlier call could give the 1. "set" turns 0 into 1
        // only if its condition holds, so the result tells one from the other.
        manager->ClearEquippedBuffs();
        Equip("set", {1}, condition);
        return manager->ModifyStat(0, damage, question) == 1;
    }

    BuffManager* manager;
};

} // namespace

TEST_F(BuffManagerTest, ChangesNumbersByItsEffects)
{
    struct Case {
        const char* buff;
        std::vector<float> values;
        float result;
    };
    // Without buffs a negative number stays as it is, while below 100 - 500 ends at 0 and not at
    // -400.
    EXPECT_EQ(manager->ModifyStat(-3, damage), -3) << "No buff was asked.";
    // "scale" with 12.5 makes 100 * 1.125 = 112.5, and with -20 it makes 80. An effect that can't
    // be read and an id that isn't in the list leave the 100 alone.
    for (const Case& expected : std::initializer_list<Case>{{"set", {}, 7},
                                                            {"set", {2.5f}, 2.5f},
                                                            {"scale", {12.5f}, 112.5f},
                                                            {"scale", {-20}, 80},
                                                            {"add", {5}, 105},
                                                            {"add", {-5}, 95},
                                                            {"add", {-500}, 0},
                                                            {"nonsense", {}, 100},
                                                            {"unheardOf", {}, 100}}) {
        manager->ClearEquippedBuffs();
        Equip(expected.buff, expected.values);
        EXPECT_FLOAT_EQ(manager->ModifyStat(100, damage), expected.result) << expected.buff;
    }
    manager->ClearEquippedBuffs();
    Equip("add");
    Equip("scale", {100});
    // 100 + 7 = 107, doubled to 214. The other way round it would be 200 + 7 = 207.
    EXPECT_EQ(manager->ModifyStat(100, damage), 214) << "in the order in which they were equipped";
    EXPECT_EQ(manager->ModifyStat(100, damage, {.buffTypes = EquippedBuff::weapon}), 100);
    // "add" lists ClipSize as well, so it counts here though only PlyDamage was asked before.
    EXPECT_TRUE(manager->HasBuffWithStat(BuffManager::ClipSizeHash));
    EXPECT_FALSE(manager->HasBuffWithStat(BuffManager::PVPZoomHash));
}

TEST_F(BuffManagerTest, ConditionsAskTheMission)
{
    // Has to come before the health is bound below: a condition on a value that isn't there fails.
    EXPECT_FALSE(Holds("HP<%50")) << "There is no player.";
    CardServices::playerHealth = Bind([] { return std::optional(40.f); });
    CardServices::missionTimeLeft = Bind([] { return std::optional(30.f); });
    // A negative time counts as none: "MissionTime<#31" fails below although -1 is less than 31.
    CardServices::missionTime = Bind([] { return std::optional(-1.f); });
    CardServices::missionType = Bind([] { return std::string("arena"); });
    *BuffManager::squad = {"squadRandall", "squadHP"};
    // The sign before the value matters: health is compared with "%" or with no sign, and "HP<#50"
    // fails at 40. Names follow "$", and "squadHP" is taken as a name despite the HP in it; as the
    // second of the squad it is the partner and not the player. A part that is empty or unknown
    // doesn't hold, so "TRUE&&" fails.
    for (const auto& [condition, holds] : std::initializer_list<std::pair<const char*, bool>>{
             {"TRUE", true},
             {"true", true},
             {"nonsense", false},
             {"HP<%50", true},
             {"HP>%50", false},
             {"HP==40", true},
             {"HP<#50", false},
             {"HP<%much", false},
             {"TimeLeft<#31", true},
             {"MissionTime<#31", false},
             {"WeaponType=$rifle", true},
             {"WeaponType=$pistol", false},
             {"GameMode=$arena", true},
             {"GameMode!=$arena", false},
             {"InSquad=$squadRandall", true},
             {"Partner=$squadHP", true},
             {"Player=$squadHP", false},
             {"HP>%50||TRUE&&GameMode=$arena", true},
             {"TRUE&&HP>%50||nonsense", false},
             {"TRUE&&", false},
         })
        EXPECT_EQ(Holds(condition, {.weaponType = "rifle"}), holds) << condition;
    // The question names no weapon here, so a condition on its type can't hold.
    EXPECT_FALSE(Holds("WeaponType=$rifle"));
}

TEST_F(BuffManagerTest, KnowsTheMissionThatThePlayerLooksAt)
{
    struct Case {
        const char* type;
        bool isRaidBoss;
        const char* simplified;
        std::vector<const char*> modes;
    };
    // The simplified type and the modes differ: "cash" simplifies to "story" and "vehicle" to
    // "pvp", yet neither is in that mode. A zombie mission is also an "event", and the raid boss
    // decides between "zombieRB" and "zombieKC".
    for (const Case& expected : std::initializer_list<Case>{{"rifle", false, "story", {"rifle", "story"}},
                                                            {"cash", true, "story", {"cash"}},
                                                            {"vehicle", false, "pvp", {"vehicle"}},
                                                            {"zombie", true, "zombie", {"zombie", "event", "zombieRB"}},
                                                            {"zombie", false, "zombie", {"zombie", "event", "zombieKC"}}}) {
        manager->RegisterMissionType(expected.type, expected.isRaidBoss);
        EXPECT_EQ(manager->GetSimplifiedRegisteredMissionType(), expected.simplified);
        // Goes through the modes that must not hold too, not just the expected ones.
        for (const char* mode : {"rifle", "story", "cash", "vehicle", "pvp", "zombie", "event", "zombieRB", "zombieKC"})
            EXPECT_EQ(manager->IsInMode(mode), std::ranges::count(expected.modes, std::string_view(mode)) > 0) << expected.type << mode;
    }
}

TEST_F(BuffManagerTest, RestsAndEndsWithTheTimeOfTheGame)
{
    // Steps of a quarter second are exact in a float, so play(2.25f) makes nine frames without
    // rounding.
    const auto play = [](float seconds) {
        for (float time = 0; time < seconds; time += 0.25f)
            World::Frame(0.25f);
    };
    Equip("rests");
    // This first question starts the rest of 2 seconds, so the second gets nothing. After 2.25
    // seconds the buff acts again.
    EXPECT_EQ(manager->ModifyStat(0, damage), 5);
    EXPECT_EQ(manager->ModifyStat(0, damage), 0);
    play(2.25f);
    EXPECT_EQ(manager->ModifyStat(0, damage), 5);

    manager->ClearEquippedBuffs();
    // The limit of 3 seconds is passed after 1 + 2.5 seconds. A limit of 0 means that there is
    // none, so that buff stays.
    manager->EquipBuff("add", {.timeLimit = 3});
    manager->EquipBuff("add", {.timeLimit = 0});
    play(1);
    EXPECT_EQ(manager->GetEquippedBuffs().size(), 2);
    play(2.5f);
    EXPECT_EQ(manager->GetEquippedBuffs().size(), 1);
}

TEST_F(BuffManagerTest, ARehearsalFindsWhatTheRealShotWill)
{
    // The condition draws random numbers, so whether it holds depends on the seed.
    Equip("rests", {}, "Rand<%50||Rand<%10");
    for (int seed = 0; seed < 20; ++seed) {
        float rehearsed = 0;
        {
            // While this lives, a question doesn't start the rest. Otherwise the rehearsal itself
            // would use up the buff, and the question after it would get 0.
            const BuffRehearsal rehearsal;
            Rand::SetRandomSeed(seed);
            rehearsed = manager->ModifyStat(0, damage);
        }
        // The second question is held back from starting a rest as well, because the next seed
        // needs the buff ready.
        const BuffRehearsal untilTheNext;
        Rand::SetRandomSeed(seed);
        EXPECT_EQ(manager->ModifyStat(0, damage), rehearsed) << seed;
    }
    // This must come before forceTrue, which makes the buff act outside a rehearsal and so starts
    // its rest. After that, a 0 would prove nothing about forceFalse.
    EXPECT_EQ(manager->ModifyStat(0, damage, {.randType = RandomType::forceFalse}), 0);
    EXPECT_EQ(manager->ModifyStat(0, damage, {.randType = RandomType::forceTrue}), 5);
}

TEST_F(BuffManagerTest, LevelsOfWeaponsHaveValues)
{
    const WeaponLevelBuff buff{.weaponLevels = {1, 5, 10}, .buffValues = {10, 20}};
    // The highest level reached counts: 4 still has the value of 1, and 9 that of 5. Below the
    // first level there is no value. Level 10 has no entry in buffValues and takes the last one,
    // 20.
    for (const auto& [level, value] : std::initializer_list<std::pair<int, std::optional<float>>>{
             {0, std::nullopt}, {1, 10}, {4, 10}, {5, 20}, {9, 20}, {10, 20}}) // The file lacks the last one.
        EXPECT_EQ(buff.GetValue(level), value) << level;
}
