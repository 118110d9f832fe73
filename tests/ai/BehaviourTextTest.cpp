/*
 * Checks how the text of a behaviour becomes the actions of a brain. First presets, choices and
 * removals are expanded as bare text, then fields are set on real actions, and finally whole
 * brains are made from what a spawn point asks for. The fixture fills a shared table of presets in
 * which two lead to each other and two have the same name. SetAction offers fields of many types
 * and counts how often it is initialised, while PatrolAction serves as its neighbour or
 * alternative.
 */
#include "ai/brain/BehaviourText.h"

#include "ai/brain/AIStatus.h"
#include "data/DataTable.h"
#include "engine/Log.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "tests/support/BrainTest.h"

namespace
{

class SetAction final : public AIAction
{
    REFLECTED_OBJECT(SetAction)

public:
    int number = 1;
    float real = 1;
    bool flag = false;
    std::string pathName;
    AIStatus status = AIStatus::Unset;
    std::vector<float> reals;
    std::vector<std::string> texts;
    Ref<Transform> place;
    // Described as not public, so a text that sets it makes a mistake and the 1 stays.
    int secret = 1;

    void InitialiseAction() override { ++initialised; }
    // Not among the described fields, so no text can reach it.
    int initialised = 0;
};
DESCRIBE(SetAction, AIAction){.fields = {FIELD(number), FIELD(real), FIELD(flag), FIELD(pathName), FIELD(status), FIELD(reals),
                                         FIELD(texts), FIELD(place), FIELD(secret, .isPublic = false)}};

class PatrolAction final : public AIAction
{
    REFLECTED_OBJECT(PatrolAction)
};
DESCRIBE(PatrolAction, AIAction){};

const AIActionRegistration<SetAction> set("testset");
const AIActionRegistration<PatrolAction> patrol("testpatrol");

class BehaviourTextTest : public BrainTest
{
protected:
    BehaviourTextTest()
    {
        // Filled anew for each test, as one of them puts another table in its place. Of the two
        // called "grunt" the first counts, the one with number=2.
        AIBehaviourData::presets.Set({{"grunt", "testset:number=2 testpatrol"},
                                      {"either", "testset|testpatrol"},
                                      {"loop", "testpatrol PRESET:pool"},
                                      {"pool", "testset PRESET:loop"},
                                      {"grunt", "testset:number=3"}});
    }

    /// Joined by "|", with the mistakes behind "#".
    static std::string Expand(std::string_view text)
    {
        // Expansion goes on after a mistake, so result and mistakes can both be there, as with
        // "PRESET:loop".
        std::vector<std::string> mistakes;
        std::string result;
        for (const std::string& each : Behaviour::Expand(text, mistakes))
            result += (result.empty() ? "" : "|") + each;
        for (const std::string& mistake : mistakes)
            result += "#" + mistake;
        return result;
    }
};

} // namespace

TEST_F(BehaviourTextTest, PresetsChoicesAndRemovals)
{
    // A preset is put in as text before the choices are parted: "a PRESET:either b | c" gives "a
    // testset", "testpatrol b" and "c". Names ignore case. Using a preset twice side by side isn't
    // a loop. A "+" item extends an action that is there and otherwise stays as written. The
    // commas within reals belong to the list, where -2 is a number and no removal, while the comma
    // before testpatrol parts two items.
    const std::pair<std::string_view, std::string_view> cases[] = {
        {" a\t b ", "a b"},
        {"a PRESET:Grunt", "a testset:number=2 testpatrol"},
        {"a PRESET:either b | c", "a testset|testpatrol b|c"},
        {"|a||", "a"},
        {"PRESET:brute", "#there is no preset brute"},
        {"PRESET:loop", "testpatrol testset#the preset loop leads back to itself"},
        {"PRESET:grunt PRESET:grunt", "testset:number=2 testpatrol testset:number=2 testpatrol"},
        {"PRESET:grunt -testpatrol +testset:real=5", "testset:number=2:real=5"},
        {"testset:reals=1,-2,3:number=4,testpatrol -a", "testset:reals=1,-2,3:number=4 testpatrol"},
        {"+testset:number=2", "+testset:number=2"},
        {"testset -testset", ""},
    };
    for (const auto& [text, expanded] : cases)
        EXPECT_EQ(Expand(text), expanded) << text;

    // Nothing here leads back to itself, but it grows tenfold at each step: written out as far as
    // d it is 1000 times 89 bytes, more than the limit, although e is empty. The result is then
    // given up altogether.
    AIBehaviourData::presets.Set({{"a", "PRESET:b PRESET:b PRESET:b PRESET:b PRESET:b PRESET:b PRESET:b PRESET:b PRESET:b PRESET:b"},
                                  {"b", "PRESET:c PRESET:c PRESET:c PRESET:c PRESET:c PRESET:c PRESET:c PRESET:c PRESET:c PRESET:c"},
                                  {"c", "PRESET:d PRESET:d PRESET:d PRESET:d PRESET:d PRESET:d PRESET:d PRESET:d PRESET:d PRESET:d"},
                                  {"d", "PRESET:e PRESET:e PRESET:e PRESET:e PRESET:e PRESET:e PRESET:e PRESET:e PRESET:e PRESET:e"},
                                  {"e", ""}});
    EXPECT_EQ(Expand("PRESET:a"), "#a behaviour with its presets is longer than 65536 bytes");
}

TEST_F(BehaviourTextTest, SetsFieldsAndTellsOfEachMistakeOnce)
{
    const std::string text =
        "testset:number=7:real=1.5:flag=True:status=Alert:reals=1,2.5:texts=a,*b testset:pathName=x=y "
        "testset:number=1.5:real=NaN:real=1e99:flag=perhaps:status=Drunk:reals=1,x:place=y:secret=2:other=3:number dance:x=1";
    const LogCapture log;
    // The second brain makes the same mistakes from the same text, which must not be told again.
    for (int i = 0; i < 2; ++i) {
        AIBrain& brain = MakeBrain(text);
        const auto& action = *brain.FindAction<SetAction>();
        // The third testset item also sets number and real, but to values that they can't take, so
        // the earlier ones stay.
        EXPECT_EQ(action.number, 7);
        EXPECT_EQ(action.real, 1.5f);
        EXPECT_TRUE(action.flag);
        EXPECT_EQ(action.status, AIStatus::Alert);
        EXPECT_EQ(action.reals, (std::vector{1.f, 2.5f}));
        EXPECT_EQ(action.texts, (std::vector<std::string>{"a", "*b"}));
        EXPECT_EQ(action.pathName, "x");
        EXPECT_EQ(action.secret, 1);
        // The text names testset three times, and all three items work on the same action.
        EXPECT_EQ(action.initialised, 3) << "Each item begins it anew.";
    }
    // Ten settings of the third testset item and the unknown dance; if the second brain told of
    // its own there would be 22.
    EXPECT_EQ(log.Count(LogLevel::Error), 11);
    EXPECT_TRUE(log.Has("testset can't be set to reals=1,x"));
    EXPECT_TRUE(log.Has("there is no action dance"));
}

TEST_F(BehaviourTextTest, ATokenIsReplacedWhereverItStands)
{
    const std::vector<std::string> texts{"a:x=# b:y=#", "c"};
    // What is put in contains the token itself and must not be searched again, or the replacing
    // would find no end.
    EXPECT_EQ(AIBrain::TokenizeAIStrings(texts, "#", "#1"), (std::vector<std::string>{"a:x=#1 b:y=#1", "c"}));
    // An empty token would match everywhere, so it replaces nothing.
    EXPECT_EQ(AIBrain::TokenizeAIStrings(texts, "", "1"), texts);
}

TEST_F(BehaviourTextTest, ASpawnPointHasTheLastWord)
{
    struct Case {
        std::string_view preset, change, path, behaviour;
    };
    // The "grunt" handed to CreateBrain counts if the marker has no preset. A change beginning
    // with "+" is added at the end, a bare name is another preset, and "PRESET:" begins a whole
    // new text. The path, without its spaces, goes to enemypatrol if there is one and else to
    // dronemove; enemypatrolpause doesn't get it although its name begins alike.
    const Case cases[] = {
        {"", "", "", "testset:number=2 testpatrol"},
        {"pool", "", "", "testset testpatrol"},
        {"", "+testset:real=2", "", "testset:number=2 testpatrol testset:real=2"},
        {"pool", "grunt", "", "testset:number=2 testpatrol"},
        {"", "PRESET:grunt -testset", "", "testpatrol"},
        {"", "PRESET: enemypatrol:speed=2 enemypatrolpause dronemove", " P1 ",
         "enemypatrol:pathName=P1:speed=2 enemypatrolpause dronemove"},
        {"", "PRESET: enemypatrolpause dronemove", "P1", "enemypatrolpause dronemove:pathName=P1"},
    };
    const LogCapture log; // Of tokens that no action has yet.
    for (const Case& each : cases) {
        const auto spawn = std::make_shared<SMk_Spawn>();
        spawn->aiPreset = each.preset;
        spawn->aiOverride = each.change;
        spawn->pathID = each.path;
        const AIBrain* brain = AIBrainManager::Instance()->CreateBrain(spawn, SceneObject::Create("figure"), "grunt");
        EXPECT_EQ(brain->ActionString(), each.behaviour) << each.change;
        // The brain remembers the very marker it came from.
        EXPECT_EQ(brain->MarkUpSpawner(), spawn);
    }
}

TEST_F(BehaviourTextTest, ChanceChoosesAndScriptsRetune)
{
    std::set<std::string> chosen;
    // If both are equally likely, 50 brains miss one of them about once in 10^15 runs.
    for (int i = 0; i < 50; ++i)
        chosen.insert(AIBrainManager::Instance()->CreateBrain(nullptr, SceneObject::Create("figure"), "either")->ActionString());
    EXPECT_EQ(chosen, (std::set<std::string>{"testset", "testpatrol"}));

    AIBrain& brain = MakeBrain("testset:number=5");
    EXPECT_TRUE(AIBrainManager::Instance()->SetActionParameters(brain, "testset:real=3"));
    // False because the brain has no testpatrol, yet the rest of the text is still carried out:
    // number becomes 6, and the 3 from the call before remains.
    EXPECT_FALSE(AIBrainManager::Instance()->SetActionParameters(brain, "testpatrol testset:number=6"));
    EXPECT_EQ(brain.FindAction<SetAction>()->number, 6);
    EXPECT_EQ(brain.FindAction<SetAction>()->real, 3);
}
