// ManagedCharacters.h: figures that menus put together of skins, a weapon and an animation, and show in their viewers.
//
//     auto& figures = *ManagedCharacters::Instance();
//     co_await figures.LoadManagedCharacter("Hero", {.skinParts = {"squadMila_Head", "squadMila_Body"}});
//     figures.SpawnManagedCharacter("Hero", viewer, {});
//     ...
//     figures.ReleaseManagedCharacter("Hero");
#pragma once

#include <string_view>
#include <vector>

#include "core/IGameFlow.h"
#include "core/Singletons.h"
#include "engine/Map.h"

class SpawnViewer;
class ZubYieldInstruction;

struct ManagedCharacter {
    std::vector<std::string> skinParts;
    std::string weaponAsset; ///< its key, see WeaponFactory::EncodeAssetKey. This and the rest may be empty
    std::string weaponID;
    std::string weaponKey; ///< whose weapon it is
    std::string weaponSkinID;
    std::string animID; ///< the animator controller: see BrainOverrides
};

/// Callers choose the ids. Four figures can look different at once; a fifth one takes the look of the first with it.
class ManagedCharacters final : public MonoSingletonAuto<ManagedCharacters>, public IGameFlow
{
    REFLECTED_OBJECT(ManagedCharacters)

public:
    /// Throws std::logic_error if there is one of that id.
    std::shared_ptr<ZubYieldInstruction> LoadManagedCharacter(const std::string& ctxID, ManagedCharacter character);
    /// Throws std::logic_error if there is none, or if it has a viewer already.
    void SpawnManagedCharacter(std::string_view ctxID, SpawnViewer& viewer, Vector3 offset, std::string_view preset = "enemy_ui_viewer");

    // These do nothing for an unknown id.

    void ShowManagedCharacter(std::string_view ctxID, bool state);
    /// It stays loaded.
    void ReleaseManagedCharacterSpawn(std::string_view ctxID);
    /// Also while it loads. The id is free at once.
    std::shared_ptr<ZubYieldInstruction> ReleaseManagedCharacter(std::string_view ctxID);

    /// Releases all in later boots.
    Task<> OnBootStart(int bootCount) override;

private:
    struct Context;

    static Task<> Load(std::shared_ptr<Context> context);
    static Task<> Release(std::shared_ptr<Context> context);
    std::size_t AllocateEnemyProxy() const;

    Map<std::string, std::shared_ptr<Context>> managedCharacterContexts;
};
