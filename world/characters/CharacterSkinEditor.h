// CharacterSkinEditor.h: one figure whose parts can be exchanged while somebody looks at it.
//
//     const auto editor = GameAssetManager::Instance()->GetAssetFactory<CharacterSkinEditor>("SE:squadMila_Head+squadMila_Body", context);
//     co_await editor->Load();
//     IGameAssetInstance* figure = editor->Instantiate(); // The same each time.
//     co_await editor->RefreshSkin(GetGearSkinPartsMap(missionType, {}).skinParts);
#pragma once

#include "world/characters/CharacterSkinFactory.h"
#include "world/characters/CharacterSkinInstance.h"

class CharacterSkinEditor;

class CharacterSkinEditorInstance final : public CharacterSkinInstance
{
    REFLECTED_OBJECT(CharacterSkinEditorInstance)

public:
    /// Null once that has ended.
    std::shared_ptr<CharacterSkinEditor> Editor() const { return skinEditor.lock(); }

private:
    friend class CharacterSkinEditor;

    std::weak_ptr<CharacterSkinEditor> skinEditor;
};

/// The prefixes "SE" and "SE0" to "SE3" give each viewer a figure of his own.
class CharacterSkinEditor final : public CharacterSkinFactory
{
public:
    using CharacterSkinFactory::CharacterSkinFactory;

    /// It waits below an inactive object until the caller hangs it elsewhere. Null while it isn't loaded.
    IGameAssetInstance* Instantiate() override;
    /// Nobody looks at it any more. Its brain and weapons go.
    void TakeBack();
    /// The values are the ids of skins. Later loads make the figure of these, too, until the last unload.
    std::shared_ptr<ZubYieldInstruction> RefreshSkin(const Map<std::string, std::string>& skins);

private:
    Task<> LoadAssets() override;
    Task<> UnloadAssets() override;
    Task<> Refresh(std::string skinID);
    Map<std::string, std::string> GetPartPaths() const override;
    CharacterSkinInstance& AddInstance(SceneObject& figure, const CharacterSkinDefinition& skin) override;
    void DestroySkin() override;

    Ref<SceneObject> myStorageRoot;
    std::optional<Map<std::string, std::string>> skinPartsMapOverride;
};
