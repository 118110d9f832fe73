/*
 * Checks how a group of requested files reaches its receivers. The tests put files into a
 * temporary package, queue requests on the provider and let Load() finish the group, while the
 * receivers write what arrives into one string that shows both content and order. Further tests
 * cover the choice of a provider by context and the wrapping of raw JSON arrays in an object.
 */
#include "data/DataFileManager.h"

#include "data/PackageFileProvider.h"
#include "tests/support/TemporaryFolder.h"

namespace
{

class DataFileManagerTest : public testing::Test
{
protected:
    DataFileManagerTest()
    {
        // The reset comes first because it would drop the manager, and the factory must be
        // registered before a provider can be created.
        World::Reset();
        DataFileManager::Instance()->RegisterProviderFactory(Bind(&PackageFileProvider::Create));
        provider = DataFileManager::Instance()->CreateDataFileProvider("Shop");
    }

    /// Writes down what arrives.
    IDataFileProvider::Receiver Receive()
    {
        // The brackets make a file without content visible as <>.
        return Bind([this](std::string content) { received += "<" + content + ">"; });
    }
    IDataFileProvider::MemberReceiver ReceiveMember()
    {
        return Bind([this](std::string content, bool cached) { received += (cached ? "<cached:" : "<") + content + ">"; });
    }

    /// Whether the group failed.
    bool Load()
    {
        const auto failed = World::StartTask(provider->FinalizeAsync());
        // The provider goes away while its task is running, so the group must not depend on it any
        // more.
        provider.reset();
        // Requests are only collected until now, and finishing delivers nothing before the next
        // frame.
        EXPECT_EQ(received, "");
        World::Frame(0.1f);
        World::Frame(0.1f);
        return *failed.GetResult();
    }

    // Members are destroyed in reverse order, so the folder outlives the provider.
    const TemporaryPackageFolder package;
    std::unique_ptr<IDataFileProvider> provider;
    std::string received;
};

// Answers each request for a file with its own name, so a test can tell which context and meta
// text its factory was given.
class NamedProvider : public IDataFileProvider2
{
public:
    explicit NamedProvider(std::string name) : name(std::move(name)) {}
    Task<std::optional<std::string>> RequestDataFileAsync(std::string) override { co_return name; }
    Task<std::optional<std::string>> RequestDataFileAsync2(std::string) override { co_return name; }
    Task<std::optional<std::string>> RequestWADDataFileAsync(std::string, std::string) override { co_return name; }
    Task<bool> RequestHashes(std::vector<std::string>) override { co_return false; }
    void RegisterFileConditioner(const std::string&, const IDataFileProvider::Conditioner&) override {}

    const std::string name;
};

std::string NameOf(const std::shared_ptr<IDataFileProvider2>& provider)
{
    // Casting to a reference throws if the provider is of another type, where a pointer would be
    // null.
    return dynamic_cast<NamedProvider&>(*provider).name;
}

} // namespace

TEST_F(DataFileManagerTest, DeliversAGroupOfFilesInItsOrder)
{
    Files::Replace(package.path / "data/Shop/Prices.JSON", "[1, 2]");
    Files::Replace(package.path / "data/Missions/sc_1.json", "{}");
    Files::Replace(package.path / "secret.json", "secret");
    // RequestDataFile2 wraps the array in an object with a "data" member, while RequestDataFile
    // passes the content on unchanged.
    provider->RequestDataFile2("Shop/Prices.JSON", Receive());
    provider->RequestDataFile("Missions/sc_1.json", "sc_1_5.wad", ReceiveMember());
    // The same file may be requested again because the member has another name.
    provider->RequestDataFile("Missions/sc_1.json", "sc_2_5.wad", true, ReceiveMember());
    const LogCapture log;
    provider->RequestDataFile("missing", Receive());
    provider->RequestDataFile2("also missing", Receive());
    // The path leads out of the data folder to a file that does exist. It is treated like the two
    // missing ones: empty content and a warning, but no failure of the group.
    provider->RequestDataFile("../secret.json", Receive());
    EXPECT_FALSE(Load());
    EXPECT_EQ(received, "<{\n\t\"data\":\n[1, 2]\n}><cached:{}><cached:><><><>");
    EXPECT_EQ(log.Count(LogLevel::Warning), 3);
}

TEST_F(DataFileManagerTest, DeliversACachedFileAtOnce)
{
    Files::Replace(package.path / "data/a", "A");
    provider->RequestCachedDataFile("a", Receive());
    // Already here without a frame. The string is emptied because Load() expects nothing in it,
    // and the check at the end shows that the file isn't delivered twice.
    EXPECT_EQ(std::exchange(received, ""), "<A>");
    EXPECT_FALSE(Load());
    EXPECT_EQ(received, "");
}

TEST_F(DataFileManagerTest, AReceiverThatThrowsFailsTheGroupButStopsNoOtherFile)
{
    const LogCapture log;
    Files::Replace(package.path / "data/Prices.JSON", "A");
    provider->RequestDataFile("Prices.JSON", Bind([](const std::string&) { throw std::runtime_error("this is no JSON"); }));
    Files::Replace(package.path / "data/Offers.JSON", "B");
    provider->RequestDataFile("Offers.JSON", Receive());
    // The first receiver's exception makes the group count as failed, yet the second file still
    // arrives.
    EXPECT_TRUE(Load());
    EXPECT_EQ(received, "<B>");
    EXPECT_TRUE(log.Has("DataFileRequest Shop: Prices.JSON: this is no JSON", LogLevel::Error));
}

TEST_F(DataFileManagerTest, RefusesWhatAGroupCannotHave)
{
    provider->RequestDataFile("a", Receive());
    // A file can be requested once in a group, whichever of the two methods is used.
    EXPECT_THROW(provider->RequestDataFile2("a", Receive()), std::logic_error);
    provider->RequestDataFile("b", "1.wad", ReceiveMember());
    // The file is new, but its member name is taken.
    EXPECT_THROW(provider->RequestDataFile("c", "1.wad", ReceiveMember()), std::logic_error);
    provider->Finalize();
    EXPECT_THROW(provider->RequestDataFile("d", Receive()), std::logic_error);
}

TEST_F(DataFileManagerTest, TheFirstContextNeedsNoName)
{
    DataFileManager& manager = *DataFileManager::Instance();
    // The factory registered by the fixture serves only the other kind of provider.
    EXPECT_THROW(manager.CreateDataFileProvider2(), std::logic_error);
    const auto makeProvider = [](std::string_view context, std::string_view meta) -> std::shared_ptr<IDataFileProvider2> {
        return std::make_shared<NamedProvider>(fmt::format("{}:{}", context, meta));
    };
    manager.RegisterProviderFactory("server", Bind(makeProvider));
    manager.RegisterProviderFactory("disk", Bind(makeProvider));
    manager.RegisterProviderFactory("server", Bind(makeProvider));
    // The context registered first is the default. Registering it again doesn't move it behind
    // "disk", and the alphabet plays no part.
    EXPECT_EQ(NameOf(manager.CreateDataFileProvider2()), "server:");
    EXPECT_EQ(NameOf(manager.CreateDataFileProvider2("disk", "fast")), "disk:fast");
    EXPECT_THROW(manager.CreateDataFileProvider2("tape"), std::logic_error);
    // Null takes the fixture's factory away, so nothing is left to create a provider.
    manager.RegisterProviderFactory(nullptr);
    EXPECT_THROW(manager.CreateDataFileProvider(), std::logic_error);
}

TEST(DataFileWrappingTest, WritesTheObjectIntoTheWhiteSpaceAroundTheArray)
{
    std::string raw = std::string(50, ' ') + "[1]" + std::string(47, ' ');
    DataFileManager::TopTailRawJsonData(raw);
    // Written in place, so the length stays 100. The 11 opening characters replace blanks 32 to 42
    // and leave 7 before the array, and the 2 closing ones leave 15 after it and 30 at the end.
    EXPECT_EQ(raw, std::string(32, ' ') + "{\n\t\"data\":\n" + std::string(7, ' ') + "[1]" + std::string(15, ' ') + "\n}" +
                       std::string(30, ' '));
    // A byte order mark at the start is dropped, as it would otherwise end up inside the object.
    EXPECT_EQ(DataFileManager::TopTailJsonData("\xEF\xBB\xBF[1]"), DataFileManager::TopTailJsonData("[1]"));
    std::string tooShort(74, ' ');
    EXPECT_THROW(DataFileManager::TopTailRawJsonData(tooShort), std::out_of_range);
}
