/*
 * Checks what DataFolder makes of the files in a folder when they are read: gaps in a translation
 * are filled from the English texts, and marks such as <date+2h> become times counted from a given
 * start.
 */
#include "standin/DataFolder.h"

#include "engine/Json.h"
#include "server/DataPack.h"
#include "server/ServerTime.h"
#include "tests/support/TemporaryFolder.h"

TEST(DataFolderTest, WhatNobodyHasTranslatedIsEnglish)
{
    using Texts = Map<std::string, std::string>;

    const TemporaryFolder folder;
    Files::ReplaceInCache(folder.path / "LocalisedText_en.JSON", R"({"TX_TAP": "Tap", "TX_WAIT": "Wait"})");
    Files::ReplaceInCache(folder.path / "LocalisedText_de.JSON", R"({"TX_TAP": "Tippen"})");
    Files::ReplaceInCache(folder.path / "LocalisedText_th.JSON", "{");
    const DataFolder data(folder.path, {}, {});
    EXPECT_EQ(FromJson<Texts>(data.Read("LocalisedText_de.JSON").value()), (Texts{{"TX_TAP", "Tippen"}, {"TX_WAIT", "Wait"}}));
    // This isn't valid JSON, so nothing can be merged into it. It comes back as it stands.
    EXPECT_EQ(data.Read("LocalisedText_th.JSON"), "{");
}

TEST(DataFolderTest, TimesAreSeenFromTheStart)
{
    const TemporaryFolder folder;
    Files::ReplaceInCache(folder.path / "News.JSON",
                          R"([{"day": "<date+2h>", "hour": "<hour+2h>", "down": "<second-30m>", "end": "<time+1d>", "text": "<date+2x>",
             "returns": "<time%2d-1d>"}])");
    Files::ReplaceInCache(folder.path / "Pack.wad", "News.JSON");
    // Two hours later it's 00:13:20 on the 15th, hence that date and hour 0. Half an hour earlier
    // it's 21:43:20, which is second 78200 of the day. Numbers lose their quotes, while dates and
    // nanoseconds stay strings.
    const ServerTime start = ServerTime::FromSeconds(1'700'000'000); // 22:13:20 on the 14th.
    // The mark with % repeats every two days. After five days and an hour two periods are over,
    // which makes four days, and less one day that is the start plus 259200 seconds.
    const DateTime now = start.Time() + std::chrono::hours(5 * 24 + 1);
    const std::string expected = R"([{"day": "2023-11-15", "hour": 0, "down": 78200, "end": "1700086400000000000", "text": "<date+2x>",
             "returns": "1700259200000000000"}])";
    const DataFolder packed(folder.path, start.Time(), now);
    EXPECT_EQ(ReadDataPack(packed.Read("Pack.wad").value()).at(0).content, expected);
    std::filesystem::remove(folder.path / "Pack.wad");
    EXPECT_EQ(DataFolder(folder.path, start.Time(), now).Read("News.JSON"), expected);
}
