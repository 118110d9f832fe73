/*
 * Checks that a set of file changes is carried out as a whole, and that a set left behind by a
 * crash is completed once by the next start.
 */
#include "standin/FileChanges.h"
#include "engine/Files.h"
#include "engine/Json.h"
#include "tests/support/TemporaryFolder.h"

TEST(FileChangesTest, WhatACrashInterruptsEndsWithTheNextStart)
{
    const TemporaryFolder folder;
    const auto read = [&](const char* file) { return Files::Read(folder.path / file).value_or("-"); };
    FileChanges changes;
    changes.written = {{"players/giver.json", "poor"}, {"records/post.json", "a present"}};
    changes.removed = {"records/old.json"};
    Files::Replace(folder.path / "records/old.json", "old");

    changes.Keep(folder.path);
    // A dash stands for a file that isn't there, so the old record is gone.
    EXPECT_EQ(read("players/giver.json") + read("records/post.json") + read("records/old.json"), "poora present-");
    Files::Replace(folder.path / "players/giver.json", "rich again");
    FileChanges::Finish(folder.path);
    EXPECT_EQ(read("players/giver.json"), "rich again") << "Nothing was left to do.";

    Files::Replace(folder.path / "Unfinished.json", ToJson(changes)); // As a server leaves it that ends now.
    FileChanges::Finish(folder.path);
    EXPECT_EQ(read("players/giver.json"), "poor");
    // If the first Finish had left its note behind, the second would make him poor again.
    Files::Replace(folder.path / "players/giver.json", "rich again");
    FileChanges::Finish(folder.path);
    EXPECT_EQ(read("players/giver.json"), "rich again");
}
