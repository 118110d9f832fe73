/*
 * Keeps a single figure, the template itself, and swaps its parts in place instead of handing out
 * pooled copies. The base class loads and builds it; after that it waits below an inactive storage
 * root. RefreshSkin chooses other parts, which replace the skin's own through GetPartPaths until
 * the last unload.
 */
#include "world/characters/CharacterSkinEditor.h"

#include "ai/brain/AIBrain.h"
#include "content/AssetRef.h"
#include "core/Helper.h"
#include "core/SceneManager.h"
#include "world/characters/CharacterManager.h"
#include "world/characters/CharacterSkinDefinition.h"

IGameAssetInstance* CharacterSkinEditor::Instantiate()
{
    return rootGo ? rootGo->GetComponent<CharacterSkinEditorInstance>() : nullptr;
}

void CharacterSkinEditor::TakeBack()
{
    if (!rootGo || !myStorageRoot)
        return;
    if (auto* brain = rootGo->GetComponent<AIBrain>())
        brain->PoolObject_OnDestroy();
    rootGo->GetTransform().SetParent(&myStorageRoot->GetTransform(), false);
}

Task<> CharacterSkinEditor::LoadAssets()
{
    co_await CharacterSkinFactory::LoadAssets();
    if (!rootGo || !rootGo->IsTemplate())
        co_return;
    myStorageRoot = &SceneObject::Create("Skin Editor");
    // The root is switched off before the figure is hung below it, so that the figure doesn't
    // become active by the move.
    myStorageRoot->SetActive(false);
    Zub::SceneManager::AddToPartition(*myStorageRoot, PartitionID::Persistent);
    rootGo->GetTransform().SetParent(&myStorageRoot->GetTransform());
}

Task<> CharacterSkinEditor::UnloadAssets()
{
    co_await CharacterSkinFactory::UnloadAssets();
    if (LoadedRefs() == 0)
        skinPartsMapOverride.reset();
}

CharacterSkinInstance& CharacterSkinEditor::AddInstance(SceneObject& figure, const CharacterSkinDefinition& /*skin*/)
{
    // Unlike the base class, this adds no PoolObject. The instance holds the factory weakly, so a
    // figure doesn't keep its editor alive.
    auto& instance = figure.AddComponent<CharacterSkinEditorInstance>();
    instance.skinEditor = std::static_pointer_cast<CharacterSkinEditor>(shared_from_this());
    return instance;
}

Map<std::string, std::string> CharacterSkinEditor::GetPartPaths() const
{
    return skinPartsMapOverride ? *skinPartsMapOverride : CharacterSkinFactory::GetPartPaths();
}

std::shared_ptr<ZubYieldInstruction> CharacterSkinEditor::RefreshSkin(const Map<std::string, std::string>& skins)
{
    std::string id;
    // The ids are joined in the order of the map's keys: "squadMila_Head" and "squadMila_Body"
    // become "squadMila_Head+squadMila_Body".
    for (const auto& [slot, skin] : skins)
        id += (id.empty() ? "" : "+") + skin;
    return Queue(Refresh(id));
}

Task<> CharacterSkinEditor::Refresh(std::string skinID)
{
    const auto skin = CharacterManager::Instance()->SkinDefinition(skinID);
    if (!skin) {
        Log::Error(fmt::format("[SKIN] There is no skin {} to change to.", skinID));
        co_return;
    }
    // This is set even while nothing is loaded, so that the next load starts with these parts.
    skinPartsMapOverride = skin->BodyPartAssetMap();
    if (LoadedRefs() == 0)
        co_return;
    // The old parts stay on the figure and in the map until the new ones have arrived.
    PartAssets parts = co_await LoadParts(*skinPartsMapOverride);
    UnloadParts(std::exchange(partAssetsMap, std::move(parts)));
    if (!rootGo)
        co_return; // Somebody has destroyed it meanwhile.
    // The old parts must go first, because AddParts fills the same lists and looks for a combiner
    // in the whole figure.
    DestroyParts();
    AddParts();
    Helper::SetLayer(*rootGo, rootGo->GetLayer(), static_cast<int>(Layers::PuppetCollision), true);
    rootGo->RequireComponent<CharacterSkinEditorInstance>().OnAdded(skinID);
}

void CharacterSkinEditor::DestroySkin()
{
    CharacterSkinFactory::DestroySkin();
    // The figure may hang elsewhere at this time, so the storage root is destroyed separately from
    // it.
    World::Destroy(std::exchange(myStorageRoot, nullptr));
}

#include "world/characters/CharacterSkinEditor.described.h"
