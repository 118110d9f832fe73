/*
 * Loads templates and puts copies of them into the world: animator packs, singletons, and models
 * of chests and card packs. Packs and singletons are loaded once and stay, so their requests share
 * a handle, and a failed one can be asked for again. Models get a new handle and a new copy for
 * each request, and the caller gives back their reference by the same type name. The controllers
 * of all loaded packs are merged into one map, in which AnimController looks them up.
 */
#include "content/AssetManager.h"
#include "content/GameAssetManager.h"
#include "content/game/AnimResourceHolder.h"
#include "core/Helper.h"
#include "core/SceneManager.h"
#include "core/StringHelper.h"
#include "engine/animation/AnimatorController.h"
#include "timeline/TimelineTransformProxy.h"
#include "tuning/MetaConsts.h"
#include "ui/render/text/UIFont.h"
#include "ui/render/text/UITextBlock.h"

namespace
{

// "Premium4" leads to "PF_CON_PremiumChest04.prefab", and a type that isn't in the table to
// "PF_CON_ChestCommon.prefab". The case of the letters matters.
std::string FindChestPath(std::string_view chestType)
{
    // The first row is also the fallback, so it must stay first. Several types may share a file,
    // as "NeonChest" and "GemChest" do.
    static constexpr std::pair<std::string_view, std::string_view> files[] = {
        {"Standard", "ChestCommon"},
        {"Premium4", "PremiumChest04"},
        {"Premium4a", "PremiumChest04a"},
        {"PvP_1", "PVP_1"},
        {"SupplyDrop1", "SupplyDrop01"},
        {"LevelUpChest1", "LevelUp01"},
        {"BronzeChest", "BronzeChest"},
        {"SilverChest", "SilverChest"},
        {"PVPLarge", "PVPLarge"},
        {"GoldChest", "GoldChest"},
        {"NeonChest", "NeonChest"},
        {"GemChest", "NeonChest"},
        {"GiftWrappedChest", "GemChestWrapped"},
        {"CrystalChest01", "CrystalChest01"},
        {"AgentChest01", "AgentChest01"},
        {"PerkChest01", "PerkChest01"},
        {"SamurianChest01", "SamurianChest01"},
        {"Empty", "Empty"},
    };
    const auto* found = std::ranges::find(files, chestType, &std::pair<std::string_view, std::string_view>::first);
    return fmt::format("Assets/Content/Base/Interface/Chests/PrefabsNew/PF_CON_{}.prefab",
                       found == std::end(files) ? files[0].second : found->second);
}

std::string FindCardPackPath(std::string_view packType)
{
    // There is no table and no fallback here: "Gold" simply gives "PF_Gold.prefab", and a wrong
    // type shows when the load finds nothing.
    return fmt::format("Assets/Content/Base/Interface/CardPack/Prefabs/PF_{}.prefab", packType);
}

/// Waits for a template. Null, with an error in the log and no reference taken, if it can't be loaded.
Task<SceneObject*> LoadTemplate(std::string path)
{
    // On success the reference is kept for good, as neither this nor its callers unload it. The
    // pointer that is returned relies on that.
    const std::shared_ptr<AssetRef> asset = AssetManager::LoadAsset(path, true);
    if (!asset->Loaded())
        co_await asset;
    auto* original = asset->GetAsset<SceneObject>();
    if (!original) {
        Log::Error(fmt::format("[ASSET] There is no template {}.", path));
        asset->UnloadAsset();
    }
    co_return original;
}

} // namespace

const std::vector<std::string>& GameAssetManager::AnimatorPackSuffixes()
{
    return MetaConstsManager::metaConsts->animContentPacks;
}

std::string GameAssetManager::AnimatorAssetPath(const std::string& suffix)
{
    return fmt::format("Assets/GameData/GameResource/Prefabs/AnimResources_{}.prefab", suffix);
}

std::shared_ptr<ZubYieldInstruction> GameAssetManager::LoadAnimators()
{
    // While packs are being loaded, everyone gets the same instruction, and no second routine
    // starts that could load a pack twice.
    if (animatorLoadYield->KeepWaiting())
        return animatorLoadYield;
    // A pack that isn't bound yet is left out without an error. Calling this again after more
    // content has been bound picks it up.
    std::vector<std::string> missing;
    for (const std::string& suffix : AnimatorPackSuffixes())
        if (std::ranges::find(animatorPacks, suffix, &AnimatorPack::suffix) == animatorPacks.end() &&
            AssetManager::AssetExists(AnimatorAssetPath(suffix)))
            missing.push_back(suffix);
    if (!missing.empty())
        StartRoutine(LoadAnimatorPacks(missing));
    return animatorLoadYield;
}

Task<> GameAssetManager::LoadAnimatorPacks(std::vector<std::string> suffixes)
{
    animatorLoadYield->SetWaiting();
    for (const std::string& suffix : suffixes) {
        const SceneObject* original = co_await LoadTemplate(AnimatorAssetPath(suffix));
        // The pack isn't entered in animatorPacks, so the next LoadAnimators tries it again, and
        // the others are still loaded.
        if (!original)
            continue;
        SceneObject& copy = World::Instantiate(*original);
        Zub::SceneManager::AddToPartition(copy, PartitionID::Persistent);
        animatorPacks.push_back({suffix, copy.GetComponent<AnimResourceHolder>()});
        // Rebuilt after each pack, so that its controllers can be found while the others are still
        // loading.
        AnimatorControllers(true);
    }
    animatorLoadYield->ClearWaiting();
}

const GameAssetManager::AnimatorControllerMap& GameAssetManager::AnimatorControllers(bool forceRebuild)
{
    if (animatorControllers && !forceRebuild)
        return *animatorControllers;
    // This destroys the former map, so iterators and pointers to its entries must not be kept
    // across a rebuild.
    animatorControllers.emplace();
    for (const AnimatorPack& pack : animatorPacks) {
        // The holder may have been destroyed since its pack was loaded.
        if (!pack.holder)
            continue;
        // The order in which packs were loaded decides between equal keys: if the first and the
        // second both have "RUN", that of the first stays and the other is logged.
        for (const auto& [key, controller] : pack.holder->AnimControllerMap())
            if (!animatorControllers->try_emplace(key, controller).second)
                Log::Error(fmt::format("[ANIM] Duplicate key {} in animcontroller map (adding from) {}", key, pack.holder->GetName()));
    }
    return *animatorControllers;
}

AnimatorController* GameAssetManager::AnimController(std::string_view key)
{
    // The keys of the map are in upper case, so "run" must become "RUN" first. The result is null
    // both for an unknown key and for a controller that no longer exists.
    const auto* found = AnimatorControllers(false).TryGet(StringHelper::ToUpper(key));
    return found ? found->Get() : nullptr;
}

std::shared_ptr<ZubYieldInstruction> GameAssetManager::LoadSingletonAsset(const reflect::Type& type, const std::string& path, bool enabled)
{
    // The type alone decides: a later request with another path or another value of enabled still
    // gets the first handle.
    if (const auto found = singletonAssets.find(&type); found != singletonAssets.end())
        return found->second;
    const auto handle = std::make_shared<ZubYieldInstruction>(fmt::format("LoadSingletonAsset : {}", type.name));
    // Entered before the routine starts, because a routine that fails removes the entry. If it
    // were entered afterwards, a load that failed at once would leave its dead handle here for
    // good.
    singletonAssets.emplace(&type, handle);
    StartRoutine(LoadSingleton(handle, path, enabled));
    return handle;
}

Task<> GameAssetManager::LoadSingleton(std::shared_ptr<ZubYieldInstruction> handle, std::string path, bool enabled)
{
    handle->SetWaiting();
    // The routine isn't told the type, so after a failure it finds its entry by the handle.
    if (const SceneObject* original = co_await LoadTemplate(path))
        SingletonGlobals::ManualAddSingleton(enabled ? World::Instantiate(*original) : World::InstantiateInactive(*original));
    else
        std::erase_if(singletonAssets, [&](const auto& entry) { return entry.second == handle; }); // The next one who asks tries again.
    // Those who wait are released after a failure too. The handle itself doesn't tell them how it
    // went.
    handle->ClearWaiting();
}

GameAssetManager::ModelHandle GameAssetManager::LoadAndInstantiateChest(const std::string& chestType, const SceneObject& rootNode,
                                                                        Layers layer)
{
    return LoadModel("LoadChest : " + chestType, FindChestPath(chestType), rootNode, layer);
}

void GameAssetManager::ReleaseChest(const std::string& chestType)
{
    // The path is worked out anew, so this needs the same type as the load. An unknown type gives
    // back a reference to the standard chest, which is what was loaded for it.
    AssetManager::UnloadAsset(FindChestPath(chestType));
}

GameAssetManager::ModelHandle GameAssetManager::LoadAndInstantiateCardPack(const std::string& packType, const SceneObject& rootNode,
                                                                           Layers layer)
{
    return LoadModel("LoadCardPack : " + packType, FindCardPackPath(packType), rootNode, layer);
}

void GameAssetManager::ReleaseCardPack(const std::string& packType)
{
    AssetManager::UnloadAsset(FindCardPackPath(packType));
}

GameAssetManager::ModelHandle GameAssetManager::LoadModel(const std::string& id, const std::string& path, const SceneObject& rootNode,
                                                          Layers layer)
{
    const auto handle = std::make_shared<ZubYieldInstructionOf<Ref<SceneObject>>>(id, true);
    // The node is passed on as a Ref, not as a plain reference, since it may be destroyed during
    // the load.
    StartRoutine(LoadModel(handle, path, &rootNode, layer));
    return handle;
}

Task<> GameAssetManager::LoadModel(ModelHandle handle, std::string path, Ref<const SceneObject> rootNode, Layers layer)
{
    // Unlike LoadTemplate, this keeps the reference even if there is no model or the node is gone.
    // The caller releases once for each load, whatever came of it, so giving it back here would
    // count twice.
    const std::shared_ptr<AssetRef> asset = AssetManager::LoadAsset(path, true);
    if (!asset->Loaded())
        co_await asset;
    const auto* original = asset->GetAsset<SceneObject>();
    if (!original)
        Log::Error(fmt::format("[ASSET] There is no model {}.", path));
    if (original && rootNode) {
        // This must be collected before the copy is attached: afterwards the search would also
        // find the proxies within the copy, and bind them to it.
        const auto proxies = rootNode->GetComponentsInChildren<TimelineTransformProxy>(true); // Without those of the copy itself.
        SceneObject& copy = World::Instantiate(*original);
        copy.GetTransform().SetParent(&rootNode->GetTransform());
        Helper::SetLayer(copy, layer, true);
        for (TimelineTransformProxy* proxy : proxies)
            proxy->BindTarget(copy);
        // Set before the handle is cleared, as the caller reads it then. If it isn't set, the
        // caller finds a null Ref.
        handle->returnParam = &copy;
    }
    handle->ClearWaiting();
}

void GameAssetManager::WarmUpFonts(const std::vector<SceneObject*>& warmUpList)
{
    // The objects in the list must not be null. Texts without a style are passed over, and fonts
    // that have both their material and their info are left as they are, so a repeated call does
    // little.
    for (const SceneObject* object : warmUpList)
        for (const UITextBlock* text : object->GetComponentsInChildren<UITextBlock>(true))
            if (UIFontStyle* style = text->GetFontStyle(); style && (!style->font.fontMaterial || !style->font.GetFontInfo()))
                style->font.Init(UIManager::GetDefinition());
}
