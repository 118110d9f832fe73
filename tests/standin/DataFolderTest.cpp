#include "standin/DataFolder.h"

#include "engine/Json.h"
#include "tests/support/TemporaryFolder.h"

TEST(DataFolderTest, WhatNobodyHasTranslatedIsEnglish)
{
    using Texts = Map<std::string, std::string>;

    const TemporaryFolder folder;
    Files::ReplaceInCache(folder.path / "LocalisedText_en.JSON", R"({"TX_TAP": "Tap", "TX_WAIT": "Wait"})");
    Files::ReplaceInCache(folder.path / "LocalisedText_de.JSON", R"({"TX_TAP": "Tippen"})");
    Files::ReplaceInCache(folder.path / "LocalisedText_th.JSON", "{");
    const DataFolder data(folder.path);
    EXPECT_EQ(FromJson<Texts>(data.Read("LocalisedText_de.JSON").value()), (Texts{{"TX_TAP", "Tippen"}, {"TX_WAIT", "Wait"}}));
    EXPECT_EQ(data.Read("LocalisedText_th.JSON"), "{");
}
