/*
 * Checks entries of the form variant|pack+pack: the lookup of a variant's packs, and how adding
 * and removing rewrites one entry.
 */
#include "flow/boot/ZubBuildSettings.h"

TEST(ZubBuildSettingsTest, EachVariantHasItsPacks)
{
    // "mainline" must not answer for "main", and of two entries for "main" the later one counts.
    ZubBuildSettings settings{.deployVariantToContentPackages = {"mainline|a+b", "broken", "broken|a|b", "main|old", "main|a+b"}};
    using Packs = std::vector<std::string>;
    EXPECT_EQ(settings.ContentPackGroups("main"), (Packs{"a", "b"}));
    EXPECT_EQ(settings.ContentPackGroups("broken"), Packs());

    settings.deployVariantToContentPackages = {"mainline|a+b", "main|a"};
    for (int i = 0; i < 2; ++i)
        settings.AddOrRemoveContentPack("main", "c", {"a", "b", "c"}, true);
    settings.AddOrRemoveContentPack("new", "b", {"b"}, true);
    EXPECT_EQ(settings.deployVariantToContentPackages, (Packs{"mainline|a+b", "main|a+c", "new|b"}));
    // c goes too, as the list passed here lacks it.
    settings.AddOrRemoveContentPack("main", "a", {"a", "b"}, false);
    EXPECT_EQ(settings.deployVariantToContentPackages, (Packs{"mainline|a+b", "main", "new|b"}));
}
