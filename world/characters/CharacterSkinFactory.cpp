/*
 * Builds a template figure from a rig and parts, and hands out pooled copies of it. Loading
 * fetches the assets and CreateSkin assembles them; loads are counted, and the unload that brings
 * the count to zero releases both template and assets. Parts hang beside the copy of the rig, but
 * some of their pieces move to its bones, so parts and moved pieces are recorded separately for
 * later searches and for destruction. Until a load has made the template, Instantiate returns
 * null.
 */
#include "world/characters/CharacterSkinFactory.h"

#include "content/AssetManager.h"
#include "content/GameAssetManager.h"
#include "core/Helper.h"
#include "core/ObjectPoolManager.h"
#include "engine/NumberText.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/SkinnedMeshRenderer.h"
#include "world/characters/AvatarReparenter.h"
#include "world/characters/CharacterAvatarRoot.h"
#include "world/characters/CharacterCombiner.h"
#include "world/characters/CharacterManager.h"
#include "world/characters/CharacterPartCompatibility.h"
#include "world/characters/CharacterSkinDefinition.h"
#include "world/characters/CharacterSkinInstance.h"
#include "world/characters/FigureObjects.h"
#include "world/characters/SkinMaterialIndexer.h"
#include "world/characters/SkinPropRoot.h"

namespace
{

SceneObject& AddCopy(const SceneObject& original, const SceneObject& figure, const std::string& part)
{
    SceneObject& copy = World::CopyTemplate(original);
    copy.SetName(fmt::format("{} : {} {}", part, original.GetName(), copy.GetInstanceId()));
    copy.GetTransform().SetParent(&figure.GetTransform(), false);
    // The copy is put at the figure's origin, whatever position its template had.
    copy.GetTransform().SetLocalPosition({});
    return copy;
}

Color ToColor(const std::vector<std::int32_t>& parts)
{
    // Divides by 255 and takes missing components as 0: {255, 51} becomes red 1, green 0.2 and
    // blue 0. Alpha is 1 in any case.
    const auto get = [&](std::size_t i) { return i < parts.size() ? static_cast<float>(parts[i]) / 255 : 0; };
    return {get(0), get(1), get(2), 1};
}

} // namespace

CharacterSkinFactory::CharacterSkinFactory(const std::string& skinID)
    : AssetFactoryBase("CSkinFactory : " + skinID), skinDefinitionID(skinID)
{
}

// Looked up anew on each call, since the factory keeps only the id. Null if there is no such skin.
std::shared_ptr<const CharacterSkinDefinition> CharacterSkinFactory::SkinDefinition() const
{
    return CharacterManager::Instance()->SkinDefinition(skinDefinitionID);
}

std::shared_ptr<const CharacterArchetypeDefinition> CharacterSkinFactory::ArchetypeDefinition() const
{
    const auto skin = SkinDefinition();
    return skin ? CharacterManager::Instance()->ArchetypeDefinition(skin->archetypeID) : nullptr;
}

Map<std::string, std::string> CharacterSkinFactory::GetPartPaths() const
{
    const auto skin = SkinDefinition();
    return skin ? skin->BodyPartAssetMap() : Map<std::string, std::string>();
}

// ---- Loading

Task<> CharacterSkinFactory::LoadAssets()
{
    if (!targetRigAsset) {
        // The rig is requested before the parts but awaited after them, so that they can load at
        // the same time.
        if (const auto rig = ArchetypeDefinition(); rig && !rig->avatarPrefab.empty())
            targetRigAsset = AssetManager::LoadAsset(rig->avatarPrefab, true);
        PartAssets parts = co_await LoadParts(GetPartPaths());
        // The new map is in place before the references to the old parts, if there were any, are
        // given back.
        UnloadParts(std::exchange(partAssetsMap, std::move(parts)));
        if (targetRigAsset && !targetRigAsset->Loaded())
            co_await targetRigAsset;
        if (const auto animators = GameAssetManager::Instance()->LoadAnimators(); animators->KeepWaiting())
            co_await animators;
    }
    // The load counts even if CreateSkin then fails, so each finished load needs its own unload.
    // The template is made again here if somebody has destroyed it since the last load.
    ++loadedRefs;
    if (!rootGo)
        CreateSkin();
}

// Requests the assets first and waits afterwards, so that they don't load one by one. The paths
// are taken by value because this is a coroutine: the caller's map may change while it waits. A
// part with an empty path is left out.
Task<CharacterSkinFactory::PartAssets> CharacterSkinFactory::LoadParts(Map<std::string, std::string> paths)
{
    PartAssets parts;
    for (const auto& [part, path] : paths)
        if (!path.empty())
            parts[part] = AssetManager::LoadAsset(path, true);
    for (const auto& [part, asset] : parts)
        if (!asset->Loaded())
            co_await asset;
    co_return parts;
}

Task<> CharacterSkinFactory::UnloadAssets()
{
    // After two loads, the first unload takes the count from 2 to 1 and the second releases. One
    // too many does nothing, and the count can't fall below zero.
    if (loadedRefs > 0 && --loadedRefs == 0)
        Release();
    co_return;
}

void CharacterSkinFactory::Release()
{
    // The figure goes before the assets, because it still shows what belongs to them.
    DestroySkin();
    UnloadParts(std::exchange(partAssetsMap, {}));
    if (const auto rig = std::exchange(targetRigAsset, nullptr))
        rig->UnloadAsset();
}

void CharacterSkinFactory::UnloadParts(const PartAssets& parts)
{
    for (const auto& [part, asset] : parts)
        asset->UnloadAsset();
}

void CharacterSkinFactory::BlockingUnload()
{
    throw std::logic_error("A factory of skins can't unload within the call.");
}

bool CharacterSkinFactory::AssetExists() const
{
    // Only paths that are given are checked: a part with an empty path doesn't count as missing,
    // just as LoadParts leaves it out.
    const auto rig = ArchetypeDefinition();
    if (rig && !rig->avatarPrefab.empty() && !AssetManager::AssetExists(rig->avatarPrefab))
        return false;
    return std::ranges::all_of(GetPartPaths(),
                               [](const auto& part) { return part.second.empty() || AssetManager::AssetExists(part.second); });
}

// ---- Making the template

void CharacterSkinFactory::CreateSkin()
{
    const auto skin = SkinDefinition();
    const auto* rig = targetRigAsset ? targetRigAsset->GetAsset<SceneObject>() : nullptr;
    if (!skin || !rig) {
        Log::Error(fmt::format("[SKIN] There is no {} for {}.", skin ? "rig" : "skin", skinDefinitionID));
        return;
    }
    SceneObject& figure = SceneObject::CreateTemplate(skin->friendlyID);
    // Set this early, because AddParts hangs the parts on rootGo and searches it for a combiner.
    rootGo = &figure;
    partGameObjectMap.clear(); // Somebody may have destroyed the last figure.
    movedPieces.clear();
    avatar = &Helper::GetOrAddComponent<CharacterAvatarRoot>(AddCopy(*rig, figure, "AVTR"));
    // Collected before AddParts, while the rig has only its own renderers. Later, pieces of parts
    // may hang on its bones. The parts are then fitted to the bones of these renderers.
    rigRenderers = FigureObjects::FindShown<SkinnedMeshRenderer>(avatar->GetSceneObject());
    for (SkinnedMeshRenderer* renderer : rigRenderers)
        renderer->SetEnabled(false); // They only tell its bones.
    // The rig's materials are copied here, since the call at the end of AddParts covers only the
    // parts, their moved pieces and the combined mesh.
    MakeOwnMaterials(avatar->GetSceneObject().GetComponentsInChildren<Renderer>(true));
    AddParts();
    avatar->SetupColliders();
    AddInstance(figure, *skin).OnAdded(skin->friendlyID);
}

// The pool's limits stand on the template: with "Pool:8", maxInstances is 8. Subclasses can
// override this to add another kind of instance.
CharacterSkinInstance& CharacterSkinFactory::AddInstance(SceneObject& figure, const CharacterSkinDefinition& skin)
{
    auto& pooled = figure.AddComponent<PoolObject>();
    pooled.maxInstances = skin.PoolSize();
    pooled.maxWarmUpInstances = 1;
    return figure.AddComponent<CharacterSkinInstance>();
}

// Needs rootGo, avatar and rigRenderers, and expects the lists of parts and moved pieces to be
// empty. CreateSkin calls it for a new figure, and the editor calls it again after DestroyParts.
void CharacterSkinFactory::AddParts()
{
    int medals = 0;
    std::vector<CharacterPartCompatibility*> compatibilities;
    for (const auto& [key, asset] : partAssetsMap) {
        const auto* original = asset->GetAsset<SceneObject>();
        if (!original) {
            // A material is no SceneObject either, but it is there and waits for ReplaceMaterials.
            // Only an asset that has nothing at all is reported.
            if (!asset->Asset())
                Log::Error(fmt::format("[SKIN] {} goes without its {}.", skinDefinitionID, key));
            continue;
        }
        SceneObject& part = AddCopy(*original, *rootGo, key);
        partGameObjectMap[key] = &part;
        Helper::GetOrAddComponent<SkinMaterialIndexer>(part).bodyPartName = key;
        for (auto* compatibility : part.GetComponentsInChildren<CharacterPartCompatibility>(true))
            compatibilities.push_back(compatibility);
        if (auto* prop = part.GetComponent<SkinPropRoot>()) {
            prop->OnAdd(*avatar);
            // Medals are numbered from 0 in the order of the map, so that each gets a place of its
            // own.
            if (prop->parentBoneID == SkinPropRoot::medalBone)
                prop->PositionMedal(medals++);
        }
    }

    for (const auto& [key, part] : partGameObjectMap)
        for (auto* renderer : part->GetComponentsInChildren<SkinnedMeshRenderer>(true))
            CharacterManager::RemapSkinParts(*renderer, rigRenderers);
    // The order matters. ReplaceMaterials looks for renderers below the parts, so it must run
    // before MovePiecesToBones takes some away. It also puts in materials of the assets, so
    // MakeOwnMaterials comes last and copies these as well.
    CombineMeshes();
    ReplaceMaterials();
    CharacterPartCompatibility::Refresh(compatibilities);
    MovePiecesToBones();
    MakeOwnMaterials(FindPartRenderers());
}

void CharacterSkinFactory::CombineMeshes()
{
    // Null if neither the parts nor the rig have one. The other methods then do without a combined
    // mesh.
    combiner = rootGo->GetComponentInChildren<CharacterCombiner>(true);
    if (combiner)
        combiner->BuildBaseMesh(rigRenderers);
}

// Whatever leaves its part is noted in movedPieces. Otherwise DestroyParts would leave it on the
// bones, and FindPartRenderers would miss it.
void CharacterSkinFactory::MovePiecesToBones()
{
    for (const auto& [key, part] : partGameObjectMap) {
        // Noted before ReparentObjects runs, since a piece can be found from its part only as long
        // as it hangs below it.
        for (const auto* piece : part->GetComponentsInChildren<MoveObjectToRig>(true))
            movedPieces.emplace_back(&piece->GetSceneObject());
        for (auto* effects : FigureObjects::FindShown<AvatarReparenter>(*part)) {
            effects->Reparent(*avatar);
            movedPieces.insert(movedPieces.end(), effects->ChildObjects().begin(), effects->ChildObjects().end());
        }
        if (const auto* prop = part->GetComponent<SkinPropRoot>(); prop && prop->IsReparented())
            movedPieces.push_back(prop->reparentRoot);
    }
    avatar->ReparentObjects();
}

/// As long as the figure was never active, its components don't learn that they end.
void CharacterSkinFactory::DestroyParts()
{
    // Cleaned up first, as the combiner may stand on one of the parts that are destroyed below.
    if (combiner)
        combiner->Cleanup();
    for (const Ref<SceneObject>& piece : std::exchange(movedPieces, {}))
        World::DestroyImmediate(piece);
    for (const auto& [key, part] : std::exchange(partGameObjectMap, {}))
        World::DestroyImmediate(part);
}

/// By the materials among the assets: "Head|1" is the second of the head's first skin.
void CharacterSkinFactory::ReplaceMaterials()
{
    for (const auto& [key, asset] : partAssetsMap) {
        auto* material = asset->GetAsset<Material>();
        const std::size_t bar = key.find('|');
        // For "Head|1", the bar is at 4, the slot is 1 and the part is "Head". A key without a
        // bar, or without a number after it, gives no slot and is passed over.
        const auto slot = bar == key.npos ? std::nullopt : FromText<std::int32_t>(key.substr(bar + 1));
        const Ref<SceneObject>* part = partGameObjectMap.TryGet(key.substr(0, bar));
        auto* renderer = part ? (*part)->GetComponentInChildren<SkinnedMeshRenderer>(true) : nullptr;
        if (!material || !slot || !renderer)
            continue;
        constexpr std::size_t slotsOfNew = 4;
        std::vector<Ref<Material>>& shown = renderer->materials;
        // A renderer without materials gets four empty slots, so "Head|3" still fits and "Head|4"
        // is ignored.
        if (shown.empty())
            shown.resize(slotsOfNew);
        const auto isThere = [&](int place) { return place >= 0 && static_cast<std::size_t>(place) < shown.size(); };
        if (!isThere(*slot))
            continue;
        // The number in the key counts the slots as the part's author sees them. The indexer says
        // where that slot is now, and its answer is checked as well, because it may lie outside
        // the list.
        if (const int place = (*part)->RequireComponent<SkinMaterialIndexer>().RemappedMaterialSlot(*slot); isThere(place))
            shown[place] = material;
    }
}

std::vector<Renderer*> CharacterSkinFactory::FindPartRenderers() const
{
    std::vector<Renderer*> renderers;
    const auto add = [&](const SceneObject* piece) {
        if (piece)
            std::ranges::copy(piece->GetComponentsInChildren<Renderer>(true), std::back_inserter(renderers));
    };
    for (const auto& [key, part] : partGameObjectMap)
        add(part);
    // Moved pieces no longer hang below their parts, so they are searched separately. One that has
    // been destroyed is null and is skipped.
    for (const SceneObject* piece : movedPieces)
        add(piece);
    if (auto* combined = combiner ? combiner->GetSceneObject().GetComponent<Renderer>() : nullptr) // It may stand on the rig.
        renderers.push_back(combined);
    return renderers;
}

/// Those of the assets may be shown by others, and with their outline. The copies end with the template.
void CharacterSkinFactory::MakeOwnMaterials(const std::vector<Renderer*>& renderers)
{
    Map<std::int32_t, Ref<Material>> copies; // By the instance ids of the originals.
    // Copies from earlier calls are entered under their own ids. A renderer that already shows one
    // finds it here and keeps it, instead of getting a copy of the copy.
    for (const Ref<Material>& own : instantiatedMaterials)
        if (own)
            copies[own->GetInstanceId()] = own;
    for (Renderer* renderer : renderers)
        for (Ref<Material>& material : renderer->materials) {
            if (!material)
                continue;
            // Renderers that share an original also share its copy. The outline is switched off on
            // the copy, so the asset stays as it is.
            Ref<Material>& own = copies[material->GetInstanceId()];
            if (!own) {
                own = &World::CreateAsset<Material>(*material);
                own->SetPassEnabled(CharacterSkinInstance::outlinePass, false);
                instantiatedMaterials.push_back(own);
            }
            material = own;
        }
}

void CharacterSkinFactory::DestroySkin()
{
    if (rootGo) {
        if (combiner)
            combiner->Cleanup();
        // The pool is emptied while its template still exists, because the template is the key to
        // it.
        ObjectPoolManager::EmptyPool(*rootGo, true);
        World::Destroy(rootGo);
        rootGo = nullptr;
    }
    // These are cleared even if somebody else has destroyed the figure, so that nothing of it is
    // left for the next one.
    partGameObjectMap.clear();
    movedPieces.clear();
    rigRenderers.clear();
    // The materials go last, after the figures that show them.
    for (const Ref<Material>& material : std::exchange(instantiatedMaterials, {}))
        World::Destroy(material);
}

// ---- Figures

IGameAssetInstance* CharacterSkinFactory::Instantiate()
{
    return Instantiate(static_cast<int>(Layers::Default), "");
}

// Returns null if no template is loaded or if the pool gives no figure.
CharacterSkinInstance* CharacterSkinFactory::Instantiate(int layer, const std::string& colourSet)
{
    if (!rootGo)
        return nullptr;
    ObjectPoolManager::GetPool(*rootGo)->warmUpPartition = PartitionID::Skins; // The pool may be new: each session ends all.
    SceneObject* figure = ObjectPoolManager::Instantiate(rootGo);
    if (!figure)
        return nullptr;
    Helper::SetLayer(*figure, layer, static_cast<int>(Layers::PuppetCollision), true);
    // The member is the template's combiner, so it only tells whether a search is worthwhile. The
    // random looks go to the combiner of the copy.
    if (combiner)
        if (auto* looks = figure->GetComponentInChildren<CharacterCombiner>(true)) {
            looks->Randomize();
            looks->BuildMeshUVAndColors();
        }
    auto& instance = figure->RequireComponent<CharacterSkinInstance>();
    ApplyMaterialColours(instance, colourSet);
    return &instance;
}

void CharacterSkinFactory::ApplyMaterialColours(IGameAssetInstance& instance, const std::string& colourSet)
{
    static const PropertyId first = "_TintColor1", second = "_TintColor2";
    auto* figure = dynamic_cast<CharacterSkinInstance*>(&instance);
    // Instances of another kind and unknown colour sets change nothing, so the figure keeps the
    // colours it has.
    const auto colours = figure ? CharacterManager::Instance()->SkinColourDefinition(colourSet) : nullptr;
    if (!colours)
        return;
    for (const Ref<Material>& material : figure->Materials())
        if (material && material->HasProperty(first)) {
            material->SetColor(first, ToColor(colours->colour1));
            material->SetColor(second, ToColor(colours->colour2));
        }
}

// Makes no figures itself: it prepares the pool and returns the settings by which the caller can
// fill it. Null without a template.
PoolObject* CharacterSkinFactory::WarmUpPool()
{
    if (!rootGo)
        return nullptr;
    ObjectPoolManager::GetPool(*rootGo)->warmUpPartition = PartitionID::Skins;
    return rootGo->GetComponent<PoolObject>();
}

void CharacterSkinFactory::Destroy(const CharacterSkinInstance& instance)
{
    ObjectPoolManager::Destroy(&instance.GetSceneObject());
}

int CharacterSkinFactory::PoolBusyCount() const
{
    // TryGetPool may find none, which counts as no busy figures, the same as having no template.
    const auto pool = rootGo ? ObjectPoolManager::TryGetPool(*rootGo) : nullptr;
    return pool ? pool->BusyCount() : 0;
}
