// SampleFigures.h: the rigs, skins and enemies of the sample, as a player has them.
#pragma once

#include "data/PackageFileProvider.h"
#include "tests/content/game/InstalledPack.h"
#include "world/characters/CharacterManager.h"
#include "world/characters/EnemyManager.h"

// Keep one alive for as long as the figures are used. Building it resets the world, so it must
// come before any object of the test.
class SampleFigures
{
public:
    SampleFigures()
    {
        World::Reset();
        Files::packageFolder = "sample";
        InstallPacks("sample", {"common"});
        PackageFileProvider provider("");
        CharacterManager::Instance()->LoadData(provider);
        EnemyManager::Instance()->LoadData(provider);
        provider.Finalize();
        World::Frame(0);
        World::Frame(0);
    }
    ~SampleFigures() { Files::packageFolder.clear(); }
    SampleFigures(const SampleFigures&) = delete;

    /// Also until what was destroyed has gone.
    static void Await(const ZubYieldInstruction& handle)
    {
        // At most 100 frames of 0.01 pass, one second of the world's time, before it gives up.
        for (int i = 0; i < 100 && handle.KeepWaiting(); ++i)
            World::Frame(0.01f);
        if (handle.KeepWaiting())
            throw std::logic_error("It takes too long.");
        World::Frame(0.01f);
        World::Frame(0.01f);
    }

private:
    // As a member it exists before the constructor's body installs the packs, and it goes only
    // after the destructor's body has run.
    const TemporaryPersistentFolder folder;
};
