/*
 * Checks how data files reach their receivers: from the server, from copies in the player's folder
 * or out of a pack. A provider collects requests, and Finalize turns them into a group with one
 * handle to wait for. Receivers append to one text, so a single comparison covers content, order
 * and source. A typical test writes files on the server, fetches the list of their hashes and then
 * stops the server, to see what the copies can still supply.
 */
#include "server/ServerDataFileProvider.h"

#include "engine/Log.h"
#include "server/DataFileCache.h"
#include "server/DataPack.h"
#include "server/RequestHandle.h"
#include "server/ServerDataManager.h"
#include "server/ServerFileList.h"
#include "standin/DataFolder.h"
#include "tests/support/StandInTest.h"

namespace
{

class ServerDataFileProviderTest : public StandInTest
{
protected:
    IDataFileProvider::Receiver Receive(const std::string& label)
    {
        return Bind([this, label](const std::string& content) { delivered += fmt::format("{}={};", label, content); });
    }
    // Like Receive, but a member's receiver also learns whether the content came from a copy,
    // which adds " cached" to the text.
    IDataFileProvider::MemberReceiver ReceiveMember(const std::string& label)
    {
        return Bind([this, label](const std::string& content, bool cached) {
            delivered += fmt::format("{}={}{};", label, content, cached ? " cached" : "");
        });
    }

    /// What was delivered, or more exactly how it went.
    std::string Finish(IDataFileProvider& provider)
    {
        // Whatever was delivered before Finalize is dropped here, so a test that cares has to look
        // at it first.
        delivered.clear();
        const auto request = provider.Finalize();
        Await(*request);
        // AckResponse returns true for a failure. The word follows what still arrived, as in
        // "good=[1];failed".
        return delivered + (request->AckResponse() ? "failed" : "");
    }
    std::string Load(const std::vector<std::string>& names)
    {
        ServerDataFileProvider provider("Test");
        for (const std::string& name : names)
            provider.RequestDataFile(name, Receive(name));
        return Finish(provider);
    }
    std::string LoadMember(const std::string& name, bool proxy = false)
    {
        ServerDataFileProvider provider("Test");
        provider.RequestDataFile(name, "Packs/1.wad", proxy, ReceiveMember(name));
        return Finish(provider);
    }

    // Copies are judged by the hashes in this list, so a test fetches it again after changing a
    // file on the server.
    static void LoadList() { Await(*ServerFileList::RequestRawDataFileHashes()); }
    /// From now on only copies can be had.
    void StopServer() const { SetFaults(R"({"faults": [{"error": "Server refused"}]})"); }
    void StartServer() const
    {
        // Lifting the faults isn't enough: the error of a refused request stays in the manager and
        // would flush the following ones.
        SetFaults("{}");
        ServerDataManager::Instance()->ClearServerError();
    }

    std::string delivered;
    const LogCapture log;
};

TEST_F(ServerDataFileProviderTest, AsksOnlyForWhatHasChanged)
{
    WriteDataFile("A.JSON", "[1]");
    WriteDataFile("Shop/B.JSON", "[2]");
    WriteDataFile("Empty", "");
    // A file that the server doesn't have is delivered as empty, just like one that is empty.
    EXPECT_EQ(Load({"A.JSON", "Shop/B.JSON", "Empty", "Missing"}), "A.JSON=[1];Shop/B.JSON=[2];Empty=;Missing=;") << "without a list";
    // Copies lie side by side in one folder, with the slash of the name turned into an underscore.
    EXPECT_TRUE(std::filesystem::exists(folder.path / "Shop_B.JSON"));

    WriteDataFile("Shop/B.JSON", "[3]");
    LoadList();
    // The changed file is fetched and delivered ahead of the copy, hence the order unlike that of
    // the requests.
    EXPECT_EQ(Load({"A.JSON", "Shop/B.JSON"}), "Shop/B.JSON=[3];A.JSON=[1];");

    StopServer();
    delivered.clear();
    ServerDataFileProvider provider("Test");
    // This variant wraps the content in an object with the member "data", as the text expected
    // below shows.
    provider.RequestDataFile2("A.JSON", Receive("object"));
    // Cached requests call their receivers at once, without waiting for Finalize, and give empty
    // content if there is no copy.
    provider.RequestCachedDataFile("Shop/B.JSON", Receive("at once"));
    provider.RequestCachedDataFile("Missing", Receive("nothing"));
    EXPECT_EQ(std::exchange(delivered, {}), "at once=[3];nothing=;");
    // One provider takes a name once. After Finalize, below, it takes no more names at all.
    EXPECT_THROW(provider.RequestDataFile("A.JSON", Receive("")), std::logic_error);
    EXPECT_EQ(Finish(provider), "object={\n\t\"data\":\n[1]\n};");
    EXPECT_THROW(provider.RequestDataFile("B.JSON", Receive("")), std::logic_error);

    Files::Replace(folder.path / "A.JSON", "damaged");
    // The damaged copy no longer matches its hash, so it has to be fetched. As that request is
    // refused, the intact Shop/B.JSON isn't delivered either.
    EXPECT_EQ(Load({"A.JSON", "Shop/B.JSON"}), "failed") << "The server was asked.";
}

TEST_F(ServerDataFileProviderTest, OneFileCostsNoOther)
{
    WriteDataFile("A.JSON", "[1]");
    WriteDataFile("preferences.json", "{}");
    WriteDataFile("Packs/1.wad", "");
    // The player's own file has the name of a data file on the server and has to survive the
    // download.
    Files::Replace(folder.path / "preferences.json", "mine");
    ServerDataFileProvider provider("Test");
    provider.RequestDataFile("preferences.json", Receive("bad name"));
    provider.RequestDataFile("Missions/One.json", "Packs/1.wad", false, ReceiveMember("not in the pack"));
    // The missing file arrives as empty content, so this receiver is called and throws.
    provider.RequestDataFile("Missing", Bind([](const std::string&) { throw std::runtime_error("a receiver's fault"); }));
    provider.RequestDataFile("A.JSON", Receive("good"));
    EXPECT_EQ(Finish(provider), "good=[1];failed");
    EXPECT_TRUE(log.Has("a receiver's fault"));
    EXPECT_EQ(Files::Read(folder.path / "preferences.json"), "mine");
    // A new provider succeeds without ClearServerError, so the failed group left no error behind
    // that stops the queue.
    EXPECT_EQ(Load({"A.JSON"}), "A.JSON=[1];") << "The line goes on.";
}

TEST_F(ServerDataFileProviderTest, AFaultyFileIsNoFaultOfTheNetwork)
{
    ServerDataFileProvider provider("Test");
    for (const char* name : {"A.JSON", "B.JSON"}) {
        WriteDataFile(name, name);
        provider.RequestDataFile(name, Bind([](const std::string& content) { throw std::runtime_error("A mistake in " + content); }));
    }
    // Finalize returns a more general type, without the state and the error that are checked here.
    const auto request = std::dynamic_pointer_cast<RequestHandle>(provider.Finalize());
    Await(*request);
    EXPECT_EQ(request->ResponseState(), ResponseStatus::error);
    EXPECT_EQ(request->ErrorType(), ServerErrorType::MalformedData);
    // Both receivers throw, and the group reports the first mistake.
    EXPECT_EQ(request->ResponseErrorString(), "A mistake in A.JSON");
}

TEST_F(ServerDataFileProviderTest, AGroupFailsAsItsRequestDoes)
{
    const auto load = [&] {
        ServerDataFileProvider provider("Test");
        provider.RequestDataFile("A.JSON", Receive("file"));
        auto group = std::dynamic_pointer_cast<RequestHandle>(provider.Finalize());
        // The group has to be in the queue before load returns, or the Initialise below would find
        // nothing to flush. The provider is gone by then; the handle lives on without it.
        AwaitThat([] { return ServerDataManager::Instance()->RequestsInQueue() > 0; });
        return group;
    };
    // The text up to the first colon gives the type of the error, and the rest becomes its
    // message.
    SetFaults(R"({"faults": [{"message": "DataFilesCheck", "error": "Profile blocked:me:5:spam"}]})");
    const auto refused = load();
    Await(*refused);
    EXPECT_EQ(refused->ResponseState(), ResponseStatus::error);
    EXPECT_EQ(refused->ErrorType(), ServerErrorType::ProfileBlocked);
    EXPECT_EQ(refused->ResponseErrorString(), "me:5:spam");

    StartServer();
    const auto flushed = load();
    ServerDataManager::Instance()->Initialise(); // A new boot, of which the server knows no error.
    Await(*flushed);
    EXPECT_EQ(flushed->ResponseState(), ResponseStatus::flush) << "The player isn't told.";
}

TEST_F(ServerDataFileProviderTest, UnpacksDataPacks)
{
    WriteDataFile("Missions/One.json", "first");
    WriteDataFile("Missions/Two.json", "second");
    WriteDataFile("Packs/1.wad", "Missions/One.json Missions/Two.json");
    LoadList();
    // With proxy set, the receiver is told that the file is there but gets no content.
    EXPECT_EQ(LoadMember("Missions/One.json", true), "Missions/One.json=;");
    StopServer();
    EXPECT_EQ(LoadMember("Missions/One.json", true), "Missions/One.json= cached;");
    // Nobody asked for this member before: fetching the pack for the other one made a copy of it,
    // too.
    EXPECT_EQ(LoadMember("Missions/Two.json"), "Missions/Two.json=second cached;");
    std::filesystem::remove(folder.path / "Missions_Two.json");
    EXPECT_EQ(LoadMember("Missions/Two.json"), "Missions/Two.json=second cached;") << "It is in the pack.";

    // The copies are damaged while the pack counts as known.
    std::filesystem::remove(folder.path / "Missions_Two.json");
    std::filesystem::remove(folder.path / "Packs_1.wad");
    // With neither the member's copy nor the pack's, the server is needed, and it refuses.
    EXPECT_EQ(LoadMember("Missions/Two.json"), "failed");
    StartServer();
    EXPECT_EQ(LoadMember("Missions/Two.json"), "Missions/Two.json=second;");

    // The file on the server merely names the pack's members. A changed member changes the pack
    // and so its hash in the new list.
    WriteDataFile("Missions/Two.json", "third");
    LoadList();
    EXPECT_EQ(LoadMember("Missions/Two.json"), "Missions/Two.json=third;");

    const std::string pack = DataFolder(serverFolder.path / "content/data", {}, {}).Read("Packs/1.wad").value();
    // Every proper beginning of the pack, from no bytes to all but the last, must be refused
    // instead of being read as a smaller pack.
    for (std::size_t size = 0; size < pack.size(); ++size)
        EXPECT_THROW(ReadDataPack(pack.substr(0, size)), std::runtime_error) << size;
}

TEST_F(ServerDataFileProviderTest, NoDataFileReplacesWhatElseThePlayerHas)
{
    using namespace std::string_literals;
    // The suffix s keeps the name with a null character whole; as a C string it would end there
    // and repeat the first name. Upper and lower case make no difference to what is refused.
    for (const std::string& name :
         {"SuInd.JSON"s, "suind.json"s, "SuInd.JSON\0.x"s, "Tav/ExternalProduction1/UID.json"s, "Tav_ExternalProduction1_UID.json.bak"s,
          "preferences.json"s, "KeyChain"s, ".."s, ".unfinished-1"s, ""s})
        EXPECT_THROW(DataFileCache().SaveDataFile(name, "x"), std::invalid_argument) << name;
    // In a folder the same name is allowed, because the copy's name then begins with Missions_ and
    // can't meet the player's file.
    DataFileCache().SaveDataFile("Missions/SuInd.JSON", "x");
    EXPECT_TRUE(std::filesystem::exists(folder.path / "Missions_SuInd.JSON"));
}

} // namespace
