/*
 * Checks which variant of a constant a player gets before, during and after an experiment, and how
 * constants are taken over from downloaded files. SetPlayer() gives the profile its random
 * numbers, first login and country. Load() writes the three files into a temporary package, lets
 * the managers read them and then has the variants chosen. GoTo() moves the server's clock, on
 * which the phase of the experiment depends.
 */
#include "tuning/MetaExperiments.h"

#include "core/IGameFlow.h"
#include "data/PackageFileProvider.h"
#include "engine/Json.h"
#include "player/ProfileManager.h"
#include "server/BootTweaks.h"
#include "server/CardMessage.h"
#include "server/GlobalVersion.h"
#include "server/ServerClock.h"
#include "tests/support/TemporaryFolder.h"
#include "tuning/MetaConsts.h"
#include "tuning/MetaHotConsts.h"

namespace
{

/// Notes what the constants were when it heard of them.
class TweakListener : public MonoSingletonAuto<TweakListener>, public IGameFlow
{
    REFLECTED_OBJECT(TweakListener)

public:
    // Appends, so that "7" means the listener was told once and "77" would mean twice.
    void OnTweakLoaded() override { heard += std::to_string(MetaConstsManager::metaConsts->tweakVersion); }

    std::string heard;
};

/// The experiment runs on the second day of March 2024, from 10:00 to 20:00.
class MetaExperimentsTest : public testing::Test
{
protected:
    MetaExperimentsTest()
    {
        World::Reset();
        // Three in the afternoon lies within the experiment, so tests that don't move the clock
        // see it running.
        GoTo(15);
    }

    static void GoTo(int hour) { ServerClock::SetServerTime(Second(hour)); }
    static DateTime Second(int hour) { return std::chrono::sys_days(std::chrono::year(2024) / 3 / 2) + std::chrono::hours(hour); }

    /// Whether all is well with the files, and the player has his variants.
    bool Load(std::string_view experiment, std::string_view hotConsts)
    {
        // The experiment's own members are spliced in behind the common ones. A name given twice
        // takes its later value, so a test can override a date this way.
        Files::Replace(package.path / "data/Experiments.JSON",
                       fmt::format(R"([{{"experimentName": "E", "startDate": "2024-03-02", "startHour": 10, "endDate": "2024-03-02",
                                        "endHour": 20, "testVariables": ["testVar1", "testVar2", "abMsgKeys"], {}}}])",
                                   experiment));
        Files::Replace(package.path / "data" / GlobalVersion::HotTweakFileName(), hotConsts);
        Files::Replace(package.path / "data" / GlobalVersion::TweakFileName(), consts);
        const auto provider = PackageFileProvider::Create("Boot1");
        MetaConstsManager::LoadData(*provider);
        MetaHotConstsManager::LoadData(*provider);
        MetaExperimentsManager::LoadData(*provider);
        const auto request = provider->Finalize();
        World::Frame(0);
        // The choice of variants needs the experiments as well as the constants, so it comes after
        // the frame that follows Finalize().
        MetaConstsManager::ConcreteABTests();
        MetaHotConstsManager::ConcreteABTests();
        return !request->AckResponse();
    }

    // The random number stands at index 1, which the tests name as randomIndex. Without a first
    // login the player dates from 1970 and is no new one.
    static void SetPlayer(float random, DateTime firstLogin = {}, std::string_view country = "GB")
    {
        ProfileManager::Instance()->HandleMessages(
            JsonValue::Members{{"CID", static_cast<int>(MetaMessageResponseID::ResponseProfile)},
                               {"D", fmt::format(R"({{"ABRnds": [0, {}], "FirstLogin": {}, "Country": "{}"}})", random,
                                                 UnixTimeSeconds(firstLogin), country)}});
    }

    std::string consts = R"({"tweakVersion": 7, "abMsgKeys": ["TX_A", "TX_B?TX_C"], "requestTimeout": 3})";
    const TemporaryPackageFolder package;
};

} // namespace

DESCRIBE(TweakListener, MonoSingletonAuto<TweakListener>, IGameFlow){};

TEST_F(MetaExperimentsTest, PlayersHaveTheVariantsOfTheirGroups)
{
    // Of the variants "5?7?9", 50 gets the middle one, 100 still the last, and -1 takes no part.
    // Afterwards the variant at winningIndex holds, or the first if there's no such index. With
    // persist, players keep the variant they had. With newOnly, a login at 10 sharp is early
    // enough to take part but too early to keep the variant. A player from another country doesn't
    // even get the winner.
    const struct {
        const char* experiment;
        float random;
        DateTime firstLogin;
        const char* before;
        const char* during;
        const char* after;
    } cases[] = {
        {R"("winningIndex": 2)", 50, {}, "5", "7", "9"},
        {R"("winningIndex": -1)", 50, {}, "5", "7", "5"},
        {R"("winningIndex": 3)", 50, {}, "5", "7", "5"},
        {R"("persist": true, "winningIndex": 2)", 50, {}, "5", "7", "7"},
        {R"("winningIndex": 0)", 100, {}, "5", "9", "5"},
        {R"("persist": true)", -1, {}, "5", "5", "5"},
        {R"("newOnly": true, "persist": true, "winningIndex": 2)", 50, Second(9), "5", "5", "9"},
        {R"("newOnly": true, "persist": true, "winningIndex": 2)", 50, Second(10), "5", "7", "9"},
        {R"("newOnly": true, "persist": true, "winningIndex": 2)", 50, Second(11), "5", "7", "7"},
        {R"("testCountries": ["FR"], "winningIndex": 2)", 50, {}, "5", "5", "5"},
    };
    for (const auto& [experiment, random, firstLogin, before, during, after] : cases) {
        SetPlayer(random, firstLogin);
        ASSERT_TRUE(Load(std::string(R"("randomIndex": 1, )") + experiment, R"({"testVar1": "5?7?9"})"));
        // The value is read anew at each hour without another Load(), so the clock must count at
        // the time of reading.
        const auto valueAt = [](int hour) {
            GoTo(hour);
            return MetaHotConstsManager::metaConsts->testVar1.ToString();
        };
        EXPECT_EQ(valueAt(9), before) << experiment << random;
        // The experiment includes its first hour, 10, but at 20 it's already over.
        EXPECT_EQ(valueAt(10), during) << experiment << random;
        EXPECT_EQ(valueAt(20), after) << experiment << random;
    }
}

TEST_F(MetaExperimentsTest, ConstantsComeFromTheServer)
{
    // A reference, so that the later checks see whatever has been added since.
    const std::string& heard = TweakListener::Instance()->heard;
    SetPlayer(99);
    EXPECT_TRUE(Load(R"("randomIndex": 1)", R"({"testVar1": 4, "testVar2": "a?b"})"));
    EXPECT_EQ(heard, "7");
    EXPECT_EQ(MetaConstsManager::metaConsts->abMsgKeys[1].Value(), "TX_C") << "Lists of constants take part, too.";
    // A value without variants is the same for every group.
    EXPECT_EQ(MetaHotConstsManager::metaConsts->testVar1, 4);
    EXPECT_EQ(MetaHotConstsManager::metaConsts->testVar2.Value(), "b");

    ProfileManager::Instance()->newHotTweak = true;
    // UpdateData() has to choose the variants itself, as nobody calls ConcreteABTests() after it.
    // It also clears the flag.
    MetaHotConstsManager::UpdateData(R"({"testVar2": "c?d"})");
    EXPECT_EQ(MetaHotConstsManager::metaConsts->testVar2.Value(), "d");
    EXPECT_FALSE(ProfileManager::Instance()->newHotTweak);

    // Neither a variant that is no boolean nor an empty file may replace the constants in use, and
    // the listener must hear nothing of them.
    for (const char* damaged : {R"({"gachaShowChance": "true?maybe"})", ""}) {
        consts = damaged;
        EXPECT_FALSE(Load(R"("randomIndex": 1)", "")) << damaged;
        EXPECT_EQ(MetaConstsManager::metaConsts->tweakVersion, 7);
    }
    EXPECT_EQ(heard, "7");
    EXPECT_EQ(BootTweaks::BootTweakData(), nullptr);
}

TEST_F(MetaExperimentsTest, ADamagedDateCostsOnlyItsExperiment)
{
    SetPlayer(50);
    // This startDate comes after the valid one and overrides it. The experiment is dropped, but
    // loading still counts as a success.
    EXPECT_TRUE(Load(R"("startDate": "soon")", "{}"));
    EXPECT_TRUE(MetaExperimentsManager::experiments->empty());
}
