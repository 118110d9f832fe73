/*
 * Checks that boot settings are read from JSON and that the links for a region are chosen from
 * them.
 */
#include "server/BootTweaks.h"

#include "engine/Json.h"
#include "engine/World.h"

TEST(BootTweaksTest, KeepsTheLastGoodRecord)
{
    World::Reset();
    EXPECT_EQ(BootTweaks::BootTweakData(), nullptr);
    EXPECT_EQ(BootTweaks::GetTermsURLFromRegion("GB"), "");
    BootTweaks::Deserialize(R"({"requestTimeout": 10, "RlogPorts": [4, 5], "svrUrlInd": 1})");
    // The wrong type makes the whole text fail, and the record read before stays in place, ports
    // included.
    EXPECT_THROW(BootTweaks::Deserialize(R"({"requestTimeout": "soon"})"), JsonError);
    EXPECT_EQ(BootTweaks::BootTweakData()->requestTimeout, 10);
    EXPECT_EQ(BootTweaks::BootTweakData()->rlogPorts, std::vector({4, 5}));
}

TEST(BootTweaksTest, FindsTheLinksOfARegion)
{
    World::Reset();
    BootTweaks::Deserialize(R"({"gdprCountries": ["FR", "DE"], "gdprPrivacyURLMap": ["|all", "GB|british", "FR|french", "US|never"],
                                "gdprTermsURLMap": ["FR|terms"]})");
    // Case doesn't matter for the region. DE is among the gdprCountries but has no link, so it
    // gets that of GB. US is not among them, so its own entry is passed over for the one without a
    // region.
    for (const auto& [region, link] :
         std::initializer_list<std::pair<const char*, const char*>>{{"fr", "french"}, {"DE", "british"}, {"US", "all"}, {"", "all"}})
        EXPECT_EQ(BootTweaks::GetPrivacyURLFromRegion(region), link) << region;
    EXPECT_EQ(BootTweaks::GetTermsURLFromRegion("FR"), "terms");
    EXPECT_EQ(BootTweaks::GetTermsURLFromRegion("US"), "");
}
