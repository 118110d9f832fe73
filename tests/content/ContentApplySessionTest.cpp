#include "content/ContentApplySession.h"

#include "content/AssetManager.h"
#include "content/GameAssetManager.h"
#include "content/PlayerPatchSettings.h"
#include "content/ProgressData.h"
#include "engine/Log.h"
#include "server/RequestHandle.h"
#include "tests/engine/Machine.h"
#include "tests/support/StandInTest.h"
#include "tuning/MetaConsts.h"

namespace
{

/// The server has two packs: "base" with bells, and "yard" with gates.
class ContentApplySessionTest : public StandInTest
{
protected:
    ContentApplySessionTest()
    {
        // A pack is a list of folders. The gate's Machine refers to the bell in the other pack, so
        // loading the gate needs both packs.
        WriteContent("packs.json", R"({"base": ["bells"], "yard": ["gates"]})");
        WriteContent("bells/Bell.json", R"({"root": true, "g": [{"n": "Bell"}]})");
        WriteContent("gates/Gate.json",
                     R"({"root": true, "g": [{"n": "Gate", "c": [{"t": "Machine", "p": {"self": "bells/Bell.json"}}]}]})");
        Publish(1);
        ContentApplySession::patchContent = true;
        // A report becomes text such as "begin2 base whole, ". Without " whole" the patch was only
        // the difference from an older version.
        ContentApplySession::patchReported->Add(Bind([this](const PatchReport& report) {
            reports += fmt::format("{} {}{}, ", report.state, report.message, report.isWhole ? " whole" : "");
        }));
    }

    void WriteContent(const char* path, std::string_view text) const { Files::ReplaceInCache(serverFolder.path / "content" / path, text); }

    /// The server finds what has changed when it starts. That becomes the given version.
    void Publish(int version)
    {
        // The restart comes first, as the address is read from the new server afterwards.
        RestartServer();
        MetaConstsManager::metaConsts->cdnRootURLArray = {server->GetAddress() + "@content"};
        std::vector<std::string>& versions = MetaConstsManager::metaConsts->appIDOverridePatchVersionMap;
        versions = {fmt::format("****|00000:{:06}", version)};
        // Besides the step from zero, the last two versions get one to the new version. Version 3
        // gives 00000:000003, 000001:000003 and 000002:000003; version 1 gives only the step from
        // zero.
        for (int old = std::max(1, version - 2); old < version; ++old)
            versions.push_back(fmt::format("****|{:06}:{:06}", old, version));
    }

    static std::shared_ptr<ContentApplySession> Open(const std::vector<std::string>& packs)
    {
        return ContentApplySession::OpenContentApplySession("1.40.2", packs);
    }

    static void Run(Task<> task) { Await(World::StartTask(std::move(task))); }

    /// As the whole game does it.
    static void Update(const std::vector<std::string>& packs)
    {
        // The sizes must be known before the patches are fetched, and the packs are bound last,
        // once their files are there.
        const auto session = Open(packs);
        Run(session->EnumeratePackSizes());
        Run(session->UpdatePatches(nullptr));
        EXPECT_FALSE(session->Error());
        session->BindContent(packs, false);
    }

    std::string reports;
    const LogCapture log;
};

TEST_F(ContentApplySessionTest, DownloadsWhatHasChanged)
{
    const auto session = Open({"base", "yard"});
    // Nothing is on the device yet, so each pack of the session needs an update.
    EXPECT_EQ(session->PacksToUpdate(), session->PackIDs());
    Run(session->EnumeratePackSizes());
    EXPECT_GT(session->Sizes().at("base"), 0);
    const auto progress = std::make_shared<ProgressData>();
    Run(session->UpdatePatches(progress));
    progress->Update();
    EXPECT_TRUE(progress->ProgressTargetComplete());
    session->BindContent({"base", "yard"}, false);
    EXPECT_TRUE(AssetManager::LoadAsset("gates/Gate.json", false)->Asset());
    EXPECT_EQ(reports, "begin2 base+yard whole, end2 base+yard whole, ");

    reports.clear();
    // A second round finds both packs current and reports nothing, not even a beginning.
    Update({"base", "yard"});
    EXPECT_EQ(reports, "");
    WriteContent("bells/Gong.json", "{}");
    Publish(2);
    // The session was opened for "base" alone. "horns", which it doesn't know, counts as out of
    // date too and comes first.
    EXPECT_EQ(Open({"base"})->ContentPacksToUpdate({"base", "horns"}), (std::vector<std::string>{"horns", "base"}));
    Open({"base", "yard"})->BindContent({"base", "yard"}, false);
    EXPECT_FALSE(AssetManager::AssetExists("bells/Bell.json")) << "It is out of date.";
    Update({"base"});
    // The device has version 1, so the step from 1 to 2 is enough and the report lacks " whole".
    EXPECT_EQ(reports, "begin2 base, end2 base, ");
    EXPECT_TRUE(AssetManager::AssetExists("bells/Gong.json"));
    EXPECT_TRUE(Open({})->ContentPacksValid({"base"}));
    // No file of "yard" has changed, but it was not brought to version 2, and that is enough to
    // make it invalid.
    EXPECT_FALSE(Open({"yard"})->ContentPacksValid({"yard"}));

    // Without a version to compare with, what is on the device counts as good and stays usable.
    MetaConstsManager::metaConsts->appIDOverridePatchVersionMap.clear();
    reports.clear();
    Update({"base"});
    EXPECT_EQ(reports, "") << "The server has nothing for this program";
    EXPECT_TRUE(AssetManager::AssetExists("bells/Gong.json"));
}

TEST_F(ContentApplySessionTest, TellsWhatGoesWrong)
{
    SetFaults(R"({"faults": [{"message": "content", "status": "404 Not Found"}]})");
    const auto failing = Open({"base"});
    Run(failing->EnumeratePackSizes());
    // The failure is kept in the session instead of being thrown out of the task. It adds nothing
    // to the reports, as the comparison further down shows.
    EXPECT_TRUE(failing->Error());

    SetFaults(R"({"faults": []})");
    const auto aborted = Open({"base"});
    Run(aborted->EnumeratePackSizes());
    SetFaults(R"({"faults": [{"message": "content", "delay": 60}]})");
    const TaskHandle update = World::StartTask(aborted->UpdatePatches(nullptr));
    // One frame lets the update begin and get stuck in the delayed answer, so that Abort meets a
    // download under way.
    World::Frame(0);
    EXPECT_TRUE(update.IsRunning());
    aborted->Abort();
    // Abort doesn't end the task at once; it needs further frames to wind up. This loop has no
    // limit of its own.
    while (update.IsRunning())
        World::Frame(0);
    EXPECT_TRUE(aborted->Error() && aborted->Exception());
    EXPECT_EQ(reports, "begin2 base whole, error2 base PatchCancelled whole, ");
    EXPECT_TRUE(log.Has("[pta] : Cancelled", LogLevel::Warning));

    SetFaults(R"({"faults": []})");
    // A new session for the same pack works, so the cancelled one leaves nothing behind that
    // blocks it.
    Update({"base"});
    EXPECT_TRUE(AssetManager::AssetExists("bells/Bell.json"));
}

TEST_F(ContentApplySessionTest, DoesNotGoOnOnceItIsAborted)
{
    const auto session = Open({"base"});
    Run(session->EnumeratePackSizes());
    session->Abort(); // The player leaves while he is asked about the download.
    EXPECT_TRUE(session->Error());
    // The update still reports its beginning and then the cancellation, so listeners get a
    // matching pair. No version data is written.
    Run(session->UpdatePatches(nullptr));
    EXPECT_EQ(reports, "begin2 base whole, error2 base PatchCancelled whole, ");
    EXPECT_FALSE(session->VersionDataExists("base"));
}

TEST_F(ContentApplySessionTest, PatchesAPackOnlyOnceAtATime)
{
    for (const int version : {1, 2}) { // The whole pack, and then what has changed.
        WriteContent("bells/Gong.json", fmt::format(R"({{"root": true, "g": [{{"n": "Gong {}"}}]}})", version));
        Publish(version + 1);
        // The three sessions measure "base" before any of them updates it, so each believes there
        // is work to do.
        const std::shared_ptr<ContentApplySession> sessions[] = {Open({"base", "yard"}), Open({"base"}), Open({"base"})};
        for (const auto& session : sessions)
            Run(session->EnumeratePackSizes());
        const TaskHandle first = World::StartTask(sessions[0]->UpdatePatches(nullptr));
        const TaskHandle second = World::StartTask(sessions[1]->UpdatePatches(nullptr));
        Await(first);
        // The first session has brought "base" and "yard" up to date by now, while the second may
        // still be finishing.
        EXPECT_TRUE(sessions[0]->PacksToUpdate().empty());
        Await(second);
        Run(sessions[2]->UpdatePatches(nullptr)); // There is nothing left to do.
        for (const auto& session : sessions)
            EXPECT_FALSE(session->Error());
        // The second session finds the work done: its progress is full and nothing is left to
        // download for "base", although it measured a size earlier.
        EXPECT_EQ(sessions[1]->Progress(), 1);
        EXPECT_EQ(sessions[1]->Sizes().at("base"), 0);
        sessions[0]->BindContent({"base"}, false);
        const auto gong = AssetManager::LoadAsset("bells/Gong.json", false);
        ASSERT_TRUE(gong->Asset());
        EXPECT_EQ(gong->Asset()->GetName(), fmt::format("Gong {}", version));
        // Unloading lets the second round load the new "Gong 2" instead of being handed the one in
        // memory.
        gong->UnloadAsset();
    }
}

TEST_F(ContentApplySessionTest, BringsNewAssetsWhileOldOnesAreInUse)
{
    Update({"base", "yard"});
    const auto bell = AssetManager::LoadAsset("bells/Bell.json", false);
    const auto gate = AssetManager::LoadAsset("gates/Gate.json", false);
    const Ref<Object> oldBell = bell->Asset();
    // Goes through the handle of the gate, so it gives the bell of whichever gate is loaded at the
    // time of the call.
    const auto getBell = [&] { return gate->GetAsset<SceneObject>()->RequireComponent<Machine>().self->GetName(); };
    EXPECT_EQ(getBell(), "Bell");
    const auto gates = AssetManager::LoadBundle("gates.bundle"); // Somebody keeps it open.
    // The gate goes, but its bundle stays open and the bell stays loaded, so the update meets both
    // an open bundle and an asset in use.
    gate->UnloadAsset();

    WriteContent("bells/Bell.json", R"({"root": true, "g": [{"n": "New bell"}]})");
    WriteContent("bells/Gong.json", R"({"root": true, "g": [{"n": "Gong"}]})");
    Publish(2);
    Update({"base", "yard"});
    // The update doesn't destroy an object that is still loaded; the old and the new bell exist
    // side by side.
    EXPECT_TRUE(oldBell);
    EXPECT_TRUE(AssetManager::LoadAsset("bells/Gong.json", false)->Asset());
    AssetManager::LoadAsset("gates/Gate.json", false);
    EXPECT_EQ(getBell(), "New bell") << "Its own bundle has not changed";

    for (const char* path : {"bells/Bell.json", "bells/Gong.json", "gates/Gate.json"})
        AssetManager::UnloadAsset(path);
    // Once its path is unloaded the old bell goes as well, although a newer one was loaded from
    // the same path.
    EXPECT_FALSE(oldBell);
}

TEST_F(ContentApplySessionTest, CanBeTriedAgain)
{
    Update({"base", "yard"});
    WriteContent("bells/Gong.json", "{}");
    WriteContent("gates/Door.json", "{}");
    Publish(2);
    const auto session = Open({"base", "yard"});
    Run(session->EnumeratePackSizes());
    SetFaults(R"({"faults": [{"path": "/yard/", "status": "404 Not Found"}]})");
    Run(session->UpdatePatches(nullptr));
    EXPECT_TRUE(session->Error());
    // "base" was finished before or in spite of the failure, so only "yard" remains.
    EXPECT_EQ(session->PacksToUpdate(), std::vector<std::string>{"yard"});

    SetFaults(R"({"faults": []})");
    reports.clear();
    // The same session goes on without measuring again. The failed pack is now fetched whole,
    // although a difference from version 1 was published.
    Run(session->UpdatePatches(nullptr));
    EXPECT_EQ(reports, "begin2 yard whole, end2 yard whole, ");
    EXPECT_TRUE(session->PacksToUpdate().empty()) << "The other is as it was";
}

TEST_F(ContentApplySessionTest, SchedulesOneSessionAfterTheOther)
{
    ContentApplyScheduler& scheduler = *GameAssetManager::Instance()->contentApplyScheduler;
    Update({"yard"});
    // The server has no pack called "missing". Its failure must not keep the session behind it
    // from running.
    const auto first = scheduler.ScheduleApplySession(Open({"missing"}));
    const auto second = scheduler.ScheduleApplySession(Open({"base"}));
    Await(*second);
    EXPECT_FALSE(first->KeepWaiting());
    EXPECT_TRUE(AssetManager::AssetExists("bells/Bell.json"));
    EXPECT_TRUE(AssetManager::AssetExists("gates/Gate.json")) << "It stays bound";

    WriteContent("bells/Gong.json", "{}");
    Publish(2);
    SetFaults(R"({"faults": [{"message": "content", "status": "404 Not Found"}]})");
    // The scheduler binds the version on the device if the update fails. Binding without an
    // update, as in DownloadsWhatHasChanged, leaves an outdated pack without assets.
    Await(*scheduler.ScheduleApplySession(Open({"base"})));
    EXPECT_TRUE(AssetManager::AssetExists("bells/Bell.json")) << "The old version is whole";
}

TEST_F(ContentApplySessionTest, FetchesTheAddressesOfAllAssets)
{
    const auto fetch = [] { Await(*Open({"cadr"})->BindContentAddresses()); };
    fetch();
    // The spelling differs from the published path on purpose: upper and lower case don't matter
    // here.
    EXPECT_EQ(AssetManager::AssetContentPackID("Gates/gate.json"), "yard");

    // Empties the table in memory, so that the next answer can only come from the fetch or from
    // the copy on disk.
    AssetManager::Instance()->BindAssetAddresses({});
    SetFaults(R"({"faults": [{"message": "content", "status": "503 Busy"}]})");
    fetch();
    EXPECT_EQ(AssetManager::AssetContentPackID("gates/Gate.json"), "yard") << "The copy from before will do";

    AssetManager::Instance()->BindAssetAddresses({});
    // With the copy gone and the server busy there is no source left, and the pack of an asset is
    // the empty string.
    std::filesystem::remove_all(folder.path / "Cache");
    fetch();
    EXPECT_EQ(AssetManager::AssetContentPackID("gates/Gate.json"), "");

    SetFaults(R"({"faults": []})");
    std::vector<std::string>& servers = MetaConstsManager::metaConsts->cdnRootURLArray;
    // A server that doesn't answer is put in front. The fetch has to go on to the next one in the
    // list.
    servers.insert(servers.begin(), "http://127.0.0.1:9/nobody");
    fetch();
    EXPECT_EQ(AssetManager::AssetContentPackID("gates/Gate.json"), "yard") << "The second server has them, too";
}

TEST_F(ContentApplySessionTest, KnowsWhereThePatchesAre)
{
    // Cuts off what follows the root, which begins with "/Tav_".
    const auto getRoot = [](const std::string& pack) {
        const std::string url = Open({pack})->ContentURL(pack);
        return url.substr(0, url.find("/Tav_"));
    };
    MetaConstsManager::metaConsts->cdnRootURLArray = {"http://pa@cks.com", "http://other.com"};
    // The "@" in a configured root is dropped, and the first root is taken.
    EXPECT_EQ(getRoot("base"), "http://packs.com");
    Await(*Open({"cadr"})->BindContentAddresses());
    EXPECT_TRUE(log.Has("only fetched by https", LogLevel::Error));

    const TemporaryPackageFolder package;
    Files::ReplaceInCache(package.path / "pps.json", R"({"autoBuildVersion": "1.2.3", "localPackages": ["base"]})");
    PlayerPatchSettingsManager::LoadPatchSettings();
    // A pack listed under localPackages is read from the package folder instead of the server.
    EXPECT_EQ(getRoot("base"), "file://" + (package.path / "PATCH_CDN_ROOT_").string());
    EXPECT_TRUE(Open({"yard"})->ContentURL("yard").ends_with("/000000_000123_00/yard/"));
    EXPECT_TRUE(Open({"yard"})->ContainsZeroPatch());
    // With patching switched off there is no session at all, so callers must expect null. The
    // fixture's constructor switches it on again for the next test.
    ContentApplySession::patchContent = false;
    EXPECT_FALSE(Open({"base"}));
}

} // namespace
