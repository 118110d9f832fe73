// PatchTest.h: a pack, a content server in a folder, and a game that patches the one from the other.
#pragma once

#include "content/patch/Apply.h"
#include "standin/PackBuilder.h"
#include "tests/support/TemporaryFolder.h"

class PatchTest : public testing::Test
{
protected:
    PatchTest();

    /// The pack "ui", to be brought to that version from the folder of the server.
    std::shared_ptr<ApplyInfo> MakeInfo(int version, std::int32_t variant = 1) const;
    /// Both steps, in frames of so many seconds.
    static bool Run(Apply& apply, const std::shared_ptr<ApplyInfo>& info, float secondsInFrame = 0);
    /// What is installed, without the version file.
    static PackFiles ReadPack(const std::filesystem::path& folder);
    PackFiles ReadPack() const { return ReadPack(game.path / "ui"); }
    std::string GetInstalledVersion() const { return Files::Read(game.path / "ui/_pver_.ver").value_or(""); }

    /// Publishes these commands as a patch of the pack, not packed.
    void WritePatch(std::string_view oldVersion, std::string_view newVersion, std::string_view commands) const;

    const TemporaryFolder server;
    const TemporaryFolder game;
};

std::string GetMessage(const std::exception_ptr& error);
