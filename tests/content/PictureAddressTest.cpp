/*
 * Checks how a picture's address is put together from the content server, the short server name
 * and the roots of the packs.
 */
#include "content/PictureAddress.h"

#include <gtest/gtest.h>

#include "data/Settings.h"
#include "engine/World.h"
#include "tuning/MetaConsts.h"

TEST(PictureAddressTest, PicturesLieOnTheContentServerOrElseBesideThePacks)
{
    World::Reset();
    Settings::Set("serverShortName", "sample");
    const std::vector<std::string> packs{"https://packs/@a/", "https://other/"};
    // "Res" is put before the path except for the one under News, and doubled slashes become one.
    // A root loses its "@", but the "@2x" of a file name stays. Without any server the address is
    // empty.
    const struct {
        const char* server;
        std::vector<std::string> packs;
        const char *path, *address;
    } cases[] = {
        {"https://content/", packs, "store/Fair@2x.png", "https://content/sample/Res/store/Fair@2x.png"},
        {"https://content/", {}, "//store//Fair.png", "https://content/sample/Res/store/Fair.png"},
        {"https://content/", packs, "/News/Boat.png", "https://content/sample/News/Boat.png"},
        {"", packs, "store/Fair@2x.png", "https://packs/a/store/Fair@2x.png"},
        {"", {}, "store/Fair.png", ""},
    };
    for (const auto& each : cases) {
        Settings::Set("contentAddress", each.server);
        MetaConstsManager::metaConsts->cdnRootURLArray = each.packs;
        EXPECT_EQ(GetPictureAddress(each.path), each.address);
    }
}
