/*
 * Loads two constant tables from JSON files in a temporary package folder and looks records up by
 * key. The tables outlive a single boot: World::Reset empties them, and Load requests their group
 * again and runs the frames in which they are filled. Files must therefore be written before Load
 * is called.
 */
#include "data/DataTable.h"

#include "data/PackageFileProvider.h"
#include "engine/Log.h"
#include "engine/World.h"
#include "tests/support/TemporaryFolder.h"

struct Souvenir {
    REFLECTED(Souvenir)

    std::string name;
    std::int32_t shelf = 0;
};
DESCRIBE(Souvenir){.fields = {FIELD(name), FIELD(shelf)}};

namespace
{

constexpr std::string_view group = "DataTableTest";

const DataTable<Souvenir> souvenirs(group, "Souvenirs.JSON", &Souvenir::name);
// The same record type under another key, whose type is the second template argument.
const DataTable<Souvenir, std::int32_t> shelves(group, "Shelves.JSON", &Souvenir::shelf);

void Load()
{
    PackageFileProvider provider(group);
    BootFiles::Request(group, provider);
    // The request has to be finalized before the frames; after two of them the tests expect the
    // records to be there.
    provider.Finalize();
    World::Frame(0);
    World::Frame(0);
}

TEST(DataTableTest, HasTheRecordsOfItsFileAtEachBoot)
{
    World::Reset();
    const LogCapture log;
    const TemporaryPackageFolder package;
    const auto write = [&](const char* name, std::string_view json) { Files::ReplaceInCache(package.path / "data" / name, json); };
    // Four records, of which the second has a list for a number. That leaves vase, cup and the
    // other vase at 0, 1 and 2.
    write("Souvenirs.JSON",
          R"([{"name": "vase", "shelf": 1}, {"name": "damaged", "shelf": []}, {"name": "cup"}, {"name": "vase", "shelf": 3}])");
    write("Shelves.JSON", R"([{"name": "high", "shelf": 7}])");
    EXPECT_TRUE(souvenirs.GetAll().empty() && !souvenirs.Find("vase"));
    Load();
    ASSERT_EQ(souvenirs.GetAll().size(), 3) << "The damaged record costs only itself.";
    EXPECT_TRUE(log.Has("Souvenirs.JSON"));
    EXPECT_EQ(souvenirs.Find("vase"), &souvenirs.GetAll()[0]) << "The first counts.";
    EXPECT_EQ(souvenirs.Find("cup"), &souvenirs.GetAll()[1]);
    EXPECT_EQ(souvenirs.Find("damaged"), nullptr);
    EXPECT_EQ(shelves.Find(7)->name, "high");

    World::Reset();
    EXPECT_TRUE(souvenirs.GetAll().empty()) << "No test sees what another has read.";
    write("Souvenirs.JSON", R"([{"name": "bowl"}])");
    Load();
    EXPECT_TRUE(souvenirs.Find("bowl") && !souvenirs.Find("vase"));
    // The closing bracket is missing, which costs the whole file. The bowl of the previous load
    // must go too, although there was no reset in between.
    write("Souvenirs.JSON", R"([{"name": "bowl"})");
    Load();
    EXPECT_TRUE(souvenirs.GetAll().empty()) << "The game can go on without them.";
}

} // namespace
