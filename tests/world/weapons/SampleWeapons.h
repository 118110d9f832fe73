// SampleWeapons.h: the weapons of the sample, with their cards and models.
#pragma once

#include "cards/CardDefinitionManager.h"
#include "content/GameAssetManager.h"
#include "data/PackageFileProvider.h"
#include "tests/content/game/InstalledPack.h"
#include "world/weapons/WeaponManager.h"
#include "world/weapons/models/WeaponFactory.h"

// Sets up the static state that weapon tests need: a fresh world, the sample as package folder,
// its packs, and cards loaded before weapons from one provider. The destructor clears the package
// folder again, so one that ended early, such as a copy, would take it from the others; hence no
// copies.
class SampleWeapons
{
public:
    SampleWeapons()
    {
        World::Reset();
        Files::packageFolder = "sample";
        InstallPacks("sample", {"common"});
        PackageFileProvider provider("");
        CardDefinitionManager::LoadData(provider);
        WeaponManager::LoadData(provider);
        provider.Finalize();
        World::Frame(0);
        World::Frame(0);
        GameAssetManager::Instance()->RegisterAssetFactory<WeaponFactory>("WP");
    }
    ~SampleWeapons() { Files::packageFolder.clear(); }
    SampleWeapons(const SampleWeapons&) = delete;

    /// Also until what was destroyed has gone.
    static void Await(const ZubYieldInstruction& handle)
    {
        // A thousand frames of 0.01 s give the handle ten seconds of world time; after that it
        // throws instead of hanging.
        for (int i = 0; i < 1000 && handle.KeepWaiting(); ++i)
            World::Frame(0.01f);
        if (handle.KeepWaiting())
            throw std::logic_error("It takes too long.");
        World::Frame(0.01f);
        World::Frame(0.01f);
    }
    static std::shared_ptr<WeaponFactory> Get(std::string_view weapon)
    {
        return GameAssetManager::Instance()->GetAssetFactory<WeaponFactory>(WeaponFactory::EncodeAssetKey(weapon), "test");
    }

private:
    // Members are built before the constructor's body runs, so this folder is already there when
    // the packs are installed.
    const TemporaryPersistentFolder folder;
};
