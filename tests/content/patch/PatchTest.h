// PatchTest.h: a pack, a content server in a folder, and a game that patches the one from the other.
#pragma once

#include "content/patch/Apply.h"
#include "standin/packs/PackBuilder.h"
#include "tests/support/TemporaryFolder.h"

class PatchTest : public testing::Test
{
protected:
    PatchTest();

    /// The pack "ui", to be brought to that version from the folder of the server.
    std::shared_ptr<ApplyInfo> MakeInfo(int version, std::int32_t variant = 1) const;
    /// Both steps, in frames of so many seconds. In the last frame the process is killed.
    static bool Run(Apply& apply, const std::shared_ptr<ApplyInfo>& info, float secondsInFrame = 0, int lastFrame = -1);
    /// What is installed, without the version file.
    static PackFiles ReadPack(const std::filesystem::path& folder);
    PackFiles ReadPack() const { return ReadPack(game.path / "ui"); }
    std::string GetInstalledVersion() const { return Files::Read(game.path / "ui/_pver_.ver").value_or(""); }

    /// Publishes these commands as a patch from version 1 to 2, cut into files of so many bytes that aren't packed.
    void WritePatch(std::string_view commands, std::size_t fileSize) const;

    const TemporaryFolder server;
    const TemporaryFolder game;
};

std::string GetMessage(const std::exception_ptr& error);
