/*
 * Brings figures onto a menu's stage by copying a spawn point, changing the copy so that it stands
 * still at the viewer's own marker, and letting the copy spawn. The SpawnUI methods look up a
 * point in a session's scenario and end in one of the two SpawnItem overloads. Those release
 * whoever is there and pass the newcomers to Place, which records them in the list that Show,
 * SetLayer and the queries use. ReleaseItem empties that list again.
 */
#include "world/characters/SpawnViewer.h"

#include "ai/brain/AIBrain.h"
#include "ai/character/AIAction_SetBrainProperties.h"
#include "core/CopyObj.h"
#include "core/Helper.h"
#include "core/ObjectPoolManager.h"
#include "flow/sessions/GameSession.h"
#include "flow/sessions/GameSessionController.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "missions/scenario/ScenarioData.h"
#include "missions/scenario/ScenarioInstance.h"
#include "missions/scenario/ScenarioUIData.h"
#include "ui/framework/root/UIManager.h"
#include "world/characters/CharacterSkinEditor.h"

namespace
{

/// A spawn point of the viewer's own, so that the level's one knows nothing of it.
template<class T>
std::shared_ptr<T> MakeOwn(const std::shared_ptr<T>& source, MarkUp& marker, std::string_view aiPreset, std::string_view aiOverride)
{
    std::shared_ptr<T> own = CopyObj(source);
    own->variantKey = source->variantKey;
    // An empty preset keeps the copied one. The override text is written in either case, so the
    // player overload passes the source's own text when it was given none.
    if (!aiPreset.empty())
        own->aiPreset = aiPreset;
    own->aiOverride = aiOverride;
    own->moveType = SMk_Spawn::SMk_MoveType::Static;
    own->pathID.clear();
    own->parentNodeName.clear();
    own->startActive = true;
    own->markUpPos = marker.GetTransform().GetPosition();
    own->markupRot = marker.GetTransform().GetRotation().GetEuler();
    own->SetMarkUpVal(&marker);
    own->PrepFromLoad();
    return own;
}

/// Null if the session has none, or none that has loaded.
std::shared_ptr<ScenarioData> FindScenario(const GameSession* session)
{
    const auto scenario = session ? std::dynamic_pointer_cast<ScenarioInstance>(session->ScenarioInstance()) : nullptr;
    return scenario ? scenario->GetScenarioData() : nullptr;
}

} // namespace

void SpawnViewer::WhenCreated()
{
    // The small addition lets exactly 4:3 count as narrow despite rounding: at 1024 x 768 the
    // limit is just above 1024, so the root moves back by 0.3. At 1920 x 1080 the limit is about
    // 1440 and it stays.
    constexpr float narrow = 4.f / 3 + 1e-6f;
    constexpr float further = 0.3f;
    if (auto* marker = GetSceneObject().GetComponent<MarkUp>())
        marker->persistent = true; // A story may begin before the mission's scenario has gone.
    if (!objectRoot)
        return;
    Transform& root = objectRoot->GetTransform();
    const Size screen = UIManager::GetAspectCorrectReferenceSize();
    // Kept with the shift for narrow screens in it, so ResetPosition returns to the adjusted
    // place.
    objectRootPosition = root.GetLocalPosition();
    if (aspectAdjust && screen.width <= screen.height * narrow)
        objectRootPosition.z += further;
    ResetPosition();
}

void SpawnViewer::ResetPosition()
{
    if (objectRoot)
        objectRoot->GetTransform().SetLocalPosition(objectRootPosition);
}

// ---- Figures come

void SpawnViewer::Place(SceneObject& figure, Vector3 offset)
{
    // The list holds references that can become null when a figure is destroyed elsewhere, which
    // is why the loops over it test them. The pose is set after the parent, so it counts from the
    // root and no longer from the marker where the figure spawned.
    figures.emplace_back(&figure);
    Transform& place = figure.GetTransform();
    place.SetParent(objectRoot ? &objectRoot->GetTransform() : &GetTransform(), false);
    place.SetLocalPosition(offset);
    place.SetLocalRotation(Quaternion::identity);
    place.SetLocalScale(Vector3::one);
    Helper::SetLayer(figure, Layers::ZubUI_Character, true);
}

void SpawnViewer::SpawnItem(const std::shared_ptr<SMk_Spawn>& source, Vector3 offset, std::string_view aiPreset,
                            std::string_view aiOverride, std::string_view overrideEnemyID)
{
    auto* marker = GetSceneObject().GetComponent<MarkUp>();
    // Tested before the release: a call without a source or marker leaves the present figure
    // standing.
    if (!source || !marker)
        return;
    ReleaseItem();
    // Must follow ReleaseItem, which clears it. It stays set even if nobody spawns.
    originalSpawn = source;
    std::string behaviour(aiOverride);
    // The spawn point's weapons matter only when there is a preset but no override text. The last
    // one is taken: {"pistol", "rifle"} gives "+brain:weaponID=rifle".
    const std::vector<std::string> weapons =
        aiPreset.empty() || !aiOverride.empty() ? std::vector<std::string>() : source->GetAIOverrideWeaponList();
    if (!weapons.empty())
        behaviour = "+brain:weaponID=" + weapons.back();
    const auto own = MakeOwn(source, *marker, aiPreset, behaviour);
    own->Spawn(nullptr, overrideEnemyID);
    // Without a brain nobody has come, so there is nothing to place.
    if (AIBrain* brain = own->GetBrain())
        Place(brain->GetSceneObject(), offset);
}

void SpawnViewer::SpawnItem(const std::shared_ptr<SMk_Player>& source, Vector3 offset, std::string_view aiPreset,
                            std::string_view aiOverride, int maxSpawns, const std::vector<std::string>& enemyIDs)
{
    auto* marker = GetSceneObject().GetComponent<MarkUp>();
    if (!source || !marker)
        return;
    ReleaseItem();
    originalSpawn = source;
    const auto own = MakeOwn(source, *marker, aiPreset, aiOverride.empty() ? source->aiOverride : aiOverride);
    own->enemyIDs = enemyIDs.empty() ? source->enemyIDs : enemyIDs;
    for (SceneObject* figure : own->CreateSpawnNode(maxSpawns, false)) {
        Place(*figure, offset);
        if (auto* skin = figure->GetComponentInChildren<CharacterSkinInstance>(true)) {
            skin->Show(true);
            skin->Show(false, {"BodyFP"}); // His arms as he sees them himself.
        }
    }
}

void SpawnViewer::SpawnUICharacter(std::string_view modeID)
{
    const auto scenario = FindScenario(GameSessionController::ActiveSession().get());
    if (!scenario)
        return;
    const ScenarioUIData& menus = *scenario->scenarioUIData;
    // What GetAIOverrideForMode returns goes in as the preset, and the override stays empty, so
    // SpawnItem may add a weapon from the spawn point. If the lookup gives null, SpawnItem returns
    // early and the earlier figure remains.
    SpawnItem(scenario->FindSpawnByMarkupID(menus.GetSpawnerForMode(modeID), true), menus.GetOffsetForMode(modeID),
              menus.GetAIOverrideForMode(modeID), "", "");
}

void SpawnViewer::SpawnUIPlayer(const std::vector<std::string>& overrideIDs, std::string_view aiPreset)
{
    const auto scenario = FindScenario(GameSessionController::ActiveSession().get());
    // The aiPreset argument is handed on as the override text. The preset proper stays empty, so
    // the copy keeps that of the first player markup.
    if (scenario && !scenario->playerMarkups.empty())
        SpawnItem(scenario->playerMarkups.front(), {}, "", aiPreset, 1, overrideIDs);
}

void SpawnViewer::SpawnUIPlayer(const GameSession& session, const std::vector<std::string>& overrideIDs)
{
    const auto scenario = FindScenario(&session);
    if (scenario && !scenario->playerMarkups.empty())
        SpawnItem(scenario->playerMarkups.front(), {}, "", "enemy_ui_viewer", 1, overrideIDs);
}

// ---- And go

void SpawnViewer::ReleaseItem()
{
    // The list is emptied before the first figure goes, so code that runs during the release and
    // asks this viewer finds nobody.
    for (SceneObject* figure : std::exchange(figures, {})) {
        if (!figure)
            continue;
        const auto* edited = figure->GetComponent<CharacterSkinEditorInstance>();
        // A figure goes back to its editor if it has one that still exists. Otherwise the pool
        // gets it.
        if (const auto editor = edited ? edited->Editor() : nullptr)
            editor->TakeBack();
        else
            ObjectPoolManager::Destroy(figure);
    }
    editorCurrentParts.clear();
    originalSpawn = nullptr;
}

void SpawnViewer::Show(bool state)
{
    // Applies to the figures present now. One that spawns later doesn't inherit the state.
    for (SceneObject* figure : figures)
        if (figure)
            figure->SetActive(state);
}

void SpawnViewer::SetLayer(Layers layer)
{
    for (SceneObject* figure : figures)
        if (figure)
            Helper::SetLayer(*figure, layer, true);
}

// ---- Who is there

AIBrain* SpawnViewer::Brain() const
{
    const SceneObject* first = figures.empty() ? nullptr : figures.front().Get();
    return first ? first->GetComponentInChildren<AIBrain>(true) : nullptr;
}

std::string SpawnViewer::AssetID() const
{
    const IGameAssetInstance* first = AssetInstance(0);
    return first ? first->PooledInstanceName() : "";
}

IGameAssetInstance* SpawnViewer::AssetInstance(int idx) const
{
    // A negative index turns into a huge unsigned number and fails the range test, so -1 gives
    // null just as an index past the end does.
    const auto index = static_cast<std::size_t>(idx);
    const SceneObject* figure = index < figures.size() ? figures[index].Get() : nullptr;
    return figure ? figure->GetComponentInChildren<IGameAssetInstance>(true) : nullptr;
}

std::shared_ptr<AIAction_SetBrainProperties> SpawnViewer::OriginalBrainProperties() const
{
    // Asks the level's spawn point and not the viewer's copy, so presets and overrides given to
    // SpawnItem don't show here.
    return originalSpawn ? originalSpawn->GetSpawnPointBrainProperties() : nullptr;
}

std::shared_ptr<ZubYieldInstruction> SpawnViewer::RefreshSkin(const Map<std::string, std::string>& partsMap)
{
    // Remembered even if the figure has no editor, until ReleaseItem clears it.
    editorCurrentParts = partsMap;
    const auto* edited = dynamic_cast<CharacterSkinEditorInstance*>(AssetInstance(0));
    const auto editor = edited ? edited->Editor() : nullptr;
    // Without an editor the caller still gets a handle, so it needs no case of its own.
    return editor ? editor->RefreshSkin(partsMap) : std::make_shared<ZubYieldInstruction>("SpawnViewer");
}

#include "world/characters/SpawnViewer.described.h"
