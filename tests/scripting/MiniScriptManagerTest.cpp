/*
 * Takes small scripts the whole way through MiniScriptManager: stored in a temporary package,
 * loaded by name in a task, executed over frames and judged by their variables, output and log.
 * WriteScript compiles a source and stores its serialized form, Load fetches it as an Interpreter,
 * and OutputOf joins both with a run that collects what is printed. An Interpreter keeps its
 * variables after a run, which is how tests read results. The managers are reached through shared
 * instances, so the fixture resets the world before and after a test.
 */
#include "scripting/miniscript/MiniScriptManager.h"

#include "data/DataFileManager.h"
#include "data/PackageFileProvider.h"
#include "data/Settings.h"
#include "engine/Files.h"
#include "engine/Time.h"
#include "frontend/store/offers/DynamicOfferManager.h"
#include "platform/SettingsManager.h"
#include "scripting/miniscript/Interpreter.h"
#include "scripting/miniscript/MiniScriptSerializer.h"
#include "scripting/miniscript/ScriptCompiler.h"
#include "tests/scripting/Warehouse.h"
#include "tests/support/TemporaryFolder.h"

namespace
{

class MiniScriptManagerTest : public testing::Test
{
protected:
    MiniScriptManagerTest()
    {
        World::Reset();
        Settings::Load("sample/settings.json");
        DataFileManager::Instance()->RegisterProviderFactory(Bind(&PackageFileProvider::Create));
    }
    // This body runs before the members are destroyed, so the world is reset while the package
    // folder object still exists.
    ~MiniScriptManagerTest() override { World::Reset(); }

    void WriteFile(const std::string& name, std::string_view content) const
    {
        // The script's own ending stays in the file name: count.mini is stored as count.mini.json.
        Files::Replace(package.path / "data/Common/Script/0" / (name + ".json"), content);
    }
    void WriteScript(const std::string& name, std::string_view source) const
    {
        WriteFile(name, MiniScriptSerializer::SerializeScript(*CompileScript(source)));
    }

    /// Runs frames until the task has ended.
    template<class T>
    static typename Task<T>::Handle Finish(Task<T> task)
    {
        const auto handle = World::StartTask(std::move(task));
        // The limit of a hundred frames makes a task that never ends fail the test instead of
        // blocking it.
        for (int i = 0; i < 100 && handle.IsRunning(); ++i)
            World::Frame(0.1f);
        EXPECT_FALSE(handle.IsRunning());
        return handle;
    }
    static std::shared_ptr<Interpreter> Load(const std::string& path, bool useCache = false)
    {
        const auto handle = Finish(MiniScriptManager::Instance()->LoadMiniScriptAsync(path, useCache));
        // Null stands for a task without a result as well as for a result that is null itself.
        return handle.GetResult() ? *handle.GetResult() : nullptr;
    }

    /// What a stored script prints, and its errors.
    std::string OutputOf(std::string_view source)
    {
        // Each call writes over the same script. Load leaves the cache aside by default, so it
        // reads the new one.
        WriteScript("output", source);
        const auto interpreter = Load("output");
        std::string output;
        interpreter->standardOutput = Bind([&](const std::string& text) { output += text + "\n"; });
        // Errors go into the same string, after whatever the script printed before them.
        interpreter->errorOutput = interpreter->standardOutput;
        Finish(MiniScriptManager::ExecuteAsync(interpreter));
        return output;
    }

    const TemporaryPackageFolder package;
};

} // namespace

TEST_F(MiniScriptManagerTest, LoadsAndRunsScripts)
{
    WriteScript("count.mini", "total = total + step");
    auto* manager = MiniScriptManager::Instance();
    int completed = 0;
    const auto complete = Bind([&] { ++completed; });
    Finish(manager->RunMiniScriptAsync("count.mini", {{"total", 1.0}, {"step", 2.0}}, complete));
    EXPECT_EQ(completed, 1);

    // The cache hands out the interpreter that has just run, so total is already 1 + 2 = 3.
    const auto cached = Load("count.mini", true);
    EXPECT_EQ(cached->FindVariable("total").AsNumber(), 3);
    Finish(MiniScriptManager::ExecuteAsync(cached, {{"step", 5.0}})); // From its first line, with its variables.
    EXPECT_EQ(cached->FindVariable("total").AsNumber(), 8);
    // No globals are passed, so step is still 5 and total becomes 8 + 5 = 13.
    MiniScriptManager::Execute(*cached);
    EXPECT_EQ(cached->FindVariable("total").AsNumber(), 13);

    // A load without the cache makes a new interpreter, which then takes the old one's place in
    // the cache.
    const auto fresh = Load("count.mini");
    EXPECT_NE(fresh, cached);
    EXPECT_EQ(Load("count.mini", true), fresh);

    const LogCapture log;
    Finish(manager->RunMiniScriptAsync("missing.mini", {}, complete));
    EXPECT_EQ(completed, 2);
    // This isn't valid JSON. The failure is logged, but the task ends without an error and the
    // completion is still called.
    WriteFile("damaged.mini", "[{]");
    EXPECT_FALSE(Finish(manager->RunMiniScriptAsync("damaged.mini", {}, complete)).GetError()) << "Nobody is kept out.";
    EXPECT_EQ(completed, 3);
    EXPECT_TRUE(log.Has("damaged.mini", LogLevel::Error));
}

TEST_F(MiniScriptManagerTest, AScriptEndsWithTheTasksThatRunIt)
{
    // In mode 1 the script halts between its two assignments, which leaves time to stop it or to
    // join it. The 5 seconds are 50 frames, within the limit of finish.
    WriteScript("change.mini", "begun = mode\nif mode == 1 then wait 5\ndone = mode");
    const auto script = Load("change.mini");
    const auto begin = [&](double mode) {
        const auto run = World::StartTask(MiniScriptManager::ExecuteAsync(script, {{"mode", mode}}));
        World::Frame(0.1f);
        return run;
    };
    const auto finish = [&](const TaskHandle& run) {
        for (int i = 0; i < 100 && run.IsRunning(); ++i)
            World::Frame(0.1f);
        return std::pair(script->FindVariable("begun").AsNumber(), script->FindVariable("done").AsNumber());
    };
    // Stopping the sole run ends the script, so the next run starts over and both variables are 2.
    begin(1).Stop();
    EXPECT_EQ(finish(begin(2)), std::pair(2., 2.)) << "from its first line";

    // The second run joins the script at its wait and just sets mode to 3. As one run is left
    // after the stop, the script goes on: begun is still 1 from the first run, and done becomes 3.
    const TaskHandle first = begin(1), second = begin(3);
    first.Stop();
    EXPECT_EQ(finish(second), std::pair(1., 3.)) << "It went on.";
}

TEST_F(MiniScriptManagerTest, AScriptRunsInSlicesAndItsErrorsAreLogged)
{
    WriteScript("long.mini", "while not isOver\ni = i + 1\nend while\nprint nobody");
    const auto interpreter = Load("long.mini");
    const auto run = World::StartTask(MiniScriptManager::ExecuteAsync(interpreter, {{"isOver", 0.0}, {"i", 0.0}}));
    double last = 0;
    for (int i = 0; i < 3; ++i) {
        // The first reading comes before any frame and must already be above 0, so starting the
        // task runs a slice at once.
        const double now = interpreter->FindVariable("i").AsNumber();
        EXPECT_GT(now, last);
        last = now;
        World::Frame(0.1f);
    }
    const LogCapture log;
    interpreter->SetGlobal("isOver", 1.0);
    World::Frame(0.1f);
    World::Frame(0.1f);
    EXPECT_FALSE(run.IsRunning());
    EXPECT_TRUE(log.Has("[MINI] long.mini: There is no variable called nobody (line 4)", LogLevel::Error));
}

TEST_F(MiniScriptManagerTest, DevelopersUseTheScriptsOfThePackage)
{
    // Without a provider the scripts have to come from the package folder, as stored or source
    // files depending on the flags.
    DataFileManager::Instance()->RegisterProviderFactory(nullptr);
    WriteScript("a.mini", "x = 1");
    Files::Replace(package.path / "scripts/a.mini", "x = 2");
    MiniScriptManager::useLocalCompiledMiniScripts = true;
    const auto stored = Load("a.mini");
    // Both flags are set now and the source wins: x is 2 instead of the stored 1.
    MiniScriptManager::useLocalMiniScripts = true;
    const auto source = Load("a.mini");
    for (const auto& interpreter : {stored, source})
        MiniScriptManager::Execute(*interpreter);
    EXPECT_EQ(stored->FindVariable("x").AsNumber(), 1);
    EXPECT_EQ(source->FindVariable("x").AsNumber(), 2);
    EXPECT_EQ(Load("b.mini"), nullptr);

    Files::Replace(package.path / "scripts/wrong.mini", "x = 2\nif x then");
    const LogCapture log;
    EXPECT_EQ(Load("wrong.mini"), nullptr);
    EXPECT_TRUE(log.Has("[MINI] wrong.mini: 'end if' is missing before the end of the script (line 2)"));
}

TEST_F(MiniScriptManagerTest, ScriptsReadValuesOfTheGame)
{
    // As its own neighbour it lets a path go through the reference and end at the same values.
    Warehouse::Instance()->neighbour = Warehouse::Instance();
    // Called for its effect alone: the path to SettingsManager below needs the instance to be
    // there.
    SettingsManager::Instance();
    const LogCapture log;
    // The arguments begin with a comma because they are pasted behind the quoted path: the row
    // with Scale(a, b) becomes print hostValue("<E>Warehouse.Scale(a, b)", 3, 50), which prints
    // 1.5.
    const struct {
        std::string_view path, arguments, output;
    } cases[] = {
        {"<E>Warehouse.first.label", "", "first"},
        {"<E>Warehouse.Neighbour.first.label", "", "first"},
        {"<E>Warehouse.isGuarded", "", "1"},
        {"<E>Warehouse.Level", "", "200"},
        {"<E>Warehouse.GetLevel()", "", "200"},
        {"<E>Warehouse.Scale(a, b)", ", 3, 50", "1.5"},
        {"<E>Warehouse.Scale", ", null, 3, 50", "1.5"},
        {"<E>Warehouse.MakeCrate().label", "", "made"},
        {"<E>Warehouse.MakeCrate.Describe", ", \"a \", 1", "a made!"},
        {"<E>Warehouse.MakeCrate.Describe", ", 7, 0", "7made"},
        {"<E>Warehouse.first", "", "1"},
        {"<E>Warehouse.prices", "", "1"},
        {"<E>Warehouse.Shorten", ", \"crate\"", "cr"},
        {"<E>Warehouse.Find", ", \"first\"", "first"},
        // Containers and texts.
        {"<E>Warehouse.prices.Count", "", "2"},
        {"<E>Warehouse.prices.Contains", ", 50", "1"},
        {"<E>Warehouse.prices.Contains", ", 1", "0"},
        {"<E>Warehouse.prices.Item", ", 1", "50"},
        {"<E>Warehouse.shelves.ContainsKey", ", \"top\"", "1"},
        {"<E>Warehouse.shelves.ContainsKey", ", 0", "0"},
        {"<E>Warehouse.shelves.Item.label.Length", ", \"top\"", "4"},
        {"<E>Warehouse.first.label.Contains", ", \"irs\"", "1"},
        // Nothing is there.
        {"<E>Warehouse.Find", ", \"last\"", "null"},
        {"<E>Warehouse.prices.Item", ", 2", "null"},
        {"<E>Warehouse.prices.Item", "", "null"},
        {"<E>Warehouse.shelves.Item.label", ", \"low\"", "null"},
        {"<E>Warehouse.none", "", "null"},
        {"<E>Warehouse.none.label", "", "null"},
        {"<E>Warehouse.rent", "", "null"},
        {"<E>Warehouse.missing", "", "null"},
        {"<E>Warehouse.GetLevel.more", "", "null"},
        {"<E>Warehouse.Scale", ", 3", "null"},
        {"<E>Warehouse.GetName", "", "null"}, // All components have that.
        {"<E>SettingsManager.SetInvertYAxis", ", 1", "null"},
        // Scripts have no such values.
        {"<E>Warehouse.place", "", "null"},
        {"<E>Warehouse.state", "", "null"},
        // Errors.
        {"Warehouse.Level", "", "[MINI] Error : 1 (line 1)"},
        {"<E>Warehouse", "", "[MINI] Invalid host field name Warehouse (line 1)"},
        {"<E>Ware.house", "", "[MINI] Failed to find : Ware (line 1)"},
        {"<E>Warehouse.Scale", ", 3, 300", "300 is out of range for a function of the game (line 1)"},
    };
    for (const auto& [path, arguments, output] : cases)
        EXPECT_EQ(OutputOf(fmt::format("print hostValue(\"{}\"{})", path, arguments)), std::string(output) + "\n") << path;
    EXPECT_TRUE(log.Has("Warehouse.missing", LogLevel::Warning));
    EXPECT_TRUE(log.Has("SettingsManager.SetInvertYAxis", LogLevel::Warning)) << "Only the player changes his options.";
    EXPECT_FALSE(log.Has("Warehouse.none.label")) << "That may be as it should be.";

    // What the game throws ends the script.
    WriteScript("fire.mini", "hostValue \"<E>Warehouse.Burn\"\nburnt = 1");
    const auto interpreter = Load("fire.mini");
    // The exception is kept in the task's handle instead of leaving the frame loop, and the script
    // counts as ended.
    EXPECT_TRUE(Finish(MiniScriptManager::ExecuteAsync(interpreter)).GetError());
    EXPECT_FALSE(interpreter->IsRunning());
}

TEST_F(MiniScriptManagerTest, ScriptsKnowEnumerationsAndEvents)
{
    // Eight names give eight lines. -1 answers whatever names no value: wrong case, a nested type
    // without its outer one, a missing type or value, an empty text and a number.
    EXPECT_EQ(OutputOf("for name in [\"Warehouse+State.Open\", \"Warehouse+State.open\", \"MenuController+MenuModes.map\", \"State.Open\", "
                       "\"Open\", \"Open.\", \"\", 7]\n"
                       "print enumValue(name)\nend for"),
              "7\n-1\n10\n-1\n-1\n-1\n-1\n-1\n");
    EXPECT_EQ(OutputOf("greet = function(id)\nprint \"hello \" + id\nend function\neventID = 5\neventName = \"greet\"\nprocessEvent\n"
                       "eventName = \"none\"\nprocessEvent\nprint \"after\""),
              "hello 5\nA null can't be called (line 8)\n");
    EXPECT_EQ(OutputOf("callHostMethod \"Jump\""), "callHostMethod failed to call method: Jump (line 1)\n");
}

TEST_F(MiniScriptManagerTest, StoredScriptsCallFunctionsByNumber)
{
    const Intrinsic::List all = Intrinsic::All();
    // A function's number is its place in this list, so stored scripts depend on the order. Places
    // can be empty, hence the check before the name is read.
    const auto first = std::ranges::find_if(all, [](const auto& intrinsic) { return intrinsic && intrinsic->name == "processEvent"; });
    // Doubled braces are fmt's way to write one, and the single {} takes the number. The function
    // four places after processEvent is called and must give 7, as enumValue does for the same
    // name.
    WriteFile("numbers.mini", fmt::format(R"([
        {{"o": 1, "l": {{"t": 8, "s": "enum"}}, "ra": {{"t": 3, "s": "Warehouse+State.Open"}}}},
        {{"o": 26, "l": {{"t": 8, "s": "x"}}, "ra": {{"t": 2, "s": "{}"}}}}
    ])",
                                          first - all.begin() + 4));
    const auto interpreter = Load("numbers.mini");
    MiniScriptManager::Execute(*interpreter);
    EXPECT_EQ(interpreter->FindVariable("x").AsNumber(), 7);
}

TEST_F(MiniScriptManagerTest, TheSampleScriptsRun)
{
    Files::packageFolder = "sample";
    DynamicOfferManager::Create(); // They ask it by name.
    int count = 0;
    const LogCapture log;
    for (const auto& file : std::filesystem::directory_iterator("sample/scripts")) {
        ++count;
        // Filled anew for each script because the run takes it by move.
        ScriptGlobals mission; // What those before a mission know of it, and those between screens.
        mission["prevMode"] = "armory";
        mission["nextMode"] = "map";
        mission["region"] = "RegionMDE";
        mission["missionType"] = "boss";
        EXPECT_FALSE(Finish(MiniScriptManager::Instance()->RunMiniScriptAsync(file.path().filename(), std::move(mission))).GetError());
    }
    // A folder without scripts would otherwise pass unnoticed.
    EXPECT_GT(count, 0);
    // The message is built only if the check fails, so front() isn't called on an empty list.
    EXPECT_TRUE(log.lines.empty()) << log.lines.front().second;
}
