// Where players come into a level, and with which weapons.
#include "cards/loadouts/EquippedWeapons.h"
#include "engine/SceneObject.h"
#include "flow/sessions/GameSession.h"
#include "flow/sessions/GameSessionController.h"
#include "flow/sessions/SessionMission.h"
#include "levelscript/cutscenes/CutsceneManager.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "player/ProfileManager.h"
#include "world/weapons/models/WeaponFactory.h"

namespace
{

/// That of the level to come, if one loads. Null without any.
std::shared_ptr<SessionMission> FindMission()
{
    const auto loading = GameSessionController::LoadingSession();
    const auto session = loading ? loading : GameSessionController::ActiveSession();
    if (!session)
        return nullptr;
    // The session's own mission comes first; the reference mission stands in while there is none.
    return session->MissionInstance() ? session->MissionInstance() : session->ReferenceMissionInstance();
}

} // namespace

std::vector<SceneObject*> SMk_Player::CreateSpawnNode(int maxSpawns, bool isRegistered)
{
    MarkUp* marker = MarkUpVal();
    // -1 stands for one figure per ID. Asking for more than there are IDs gives none at all: with
    // 2 IDs, a maxSpawns of 3 returns an empty list.
    const int count = maxSpawns == -1 ? static_cast<int>(enemyIDs.size()) : maxSpawns;
    if (!marker || !enabled || count > static_cast<int>(enemyIDs.size()))
        return {};
    // The marker is put where the record says before anyone spawns. Only the turn about the
    // vertical axis is used, so that figures stand upright.
    marker->GetTransform().SetPosition(markUpPos);
    marker->GetTransform().SetRotation(Quaternion::Euler(0, markupRot.y, 0));

    std::vector<SceneObject*> figures;
    for (int i = 0; i < count; ++i) {
        const AIBrain* brain = DoSpawn(enemyIDs[i]);
        // One that fails is left out, so the list may be shorter than count.
        if (!brain)
            continue;
        // Must be read before the next DoSpawn, as the marker holds one figure at a time.
        SceneObject& figure = *marker->markupObject;
        if (!debugTag.empty())
            figure.SetName(fmt::format("{} {}", figure.GetName(), debugTag));
        figures.push_back(&figure);
    }
    if (!parentNodeName.empty())
        ParentTo(parentNodeName, true, true, false);
    // Of several figures, only the last is registered with the cutscenes.
    if (CutsceneManager* films = CutsceneManager::Instance(); films && isRegistered && !figures.empty())
        films->RegisterPlayer(figures.back());
    return figures;
}

// ---- Who comes

void SMk_Player::Bind(std::vector<std::string> figures, const ReplicaKey& player, std::string_view clientInfo,
                      std::optional<std::string> behaviour)
{
    enemyIDs = std::move(figures);
    replicaKey = player;
    // With a client info of "Host", team 1 and camera "CamA", the tag becomes "Host : T : 1 :
    // CamA". Without client info it stays empty, and CreateSpawnNode then leaves the figures'
    // names alone.
    debugTag = clientInfo;
    if (!clientInfo.empty() && !editorCameraID.empty())
        debugTag += fmt::format(" : T : {} : {}", teamID, editorCameraID);
    // Without a behaviour, the present one stays.
    if (behaviour)
        aiOverride = *std::move(behaviour);
}

void SMk_Player::PushBinding(std::vector<std::string> figures, const ReplicaKey& player, std::string_view clientInfo,
                             std::optional<std::string> behaviour)
{
    // Saved before Bind overwrites it. There is room for one binding only: a second push before a
    // pop replaces the saved one, and the pop then returns to the first push.
    previousBinding = Binding{enemyIDs, replicaKey, debugTag, aiOverride};
    Bind(std::move(figures), player, clientInfo, std::move(behaviour));
}

void SMk_Player::PopBinding()
{
    if (!previousBinding)
        return;
    enemyIDs = std::move(previousBinding->enemyIDs);
    replicaKey = previousBinding->player;
    debugTag = std::move(previousBinding->debugTag);
    aiOverride = std::move(previousBinding->aiOverride);
    // Makes a second pop do nothing, rather than bring back the strings that were moved out above.
    previousBinding.reset();
}

// ---- What he carries

SMk_Spawn::WeaponIDKey SMk_Player::GetStandardWeapon()
{
    std::string weapon;
    // An override beats what the player has equipped, and only its first entry counts. "UNARMED"
    // gives an empty key. Otherwise the mission's type and minimum weapon type decide, or "rifle"
    // for both without a mission.
    if (const std::vector<std::string> overrides = GetAIOverrideWeaponList(); !overrides.empty()) {
        weapon = overrides.front();
        if (weapon == "UNARMED")
            return {};
    } else {
        const auto mission = FindMission();
        weapon = mission ? GetEquippedLocalWeaponByType(mission->MissionType(), mission->MinimumWeaponType())
                         : GetEquippedLocalWeaponByType("rifle", "rifle");
    }
    const std::string owner = ProfileManager::Instance()->GetUID().Text();
    return {weapon, owner, WeaponFactory::EncodeAssetKey(weapon, owner)};
}

std::vector<SMk_Spawn::WeaponIDKey> SMk_Player::GetWeaponIDKeys()
{
    // The standard weapon is always the first key, even when it is the empty one of an unarmed
    // player, so the list is never empty.
    std::vector<WeaponIDKey> keys{GetStandardWeapon()};
    const std::string owner = ProfileManager::Instance()->GetUID().Text();
    // A gadget is added only if an asset key comes back for this owner.
    for (const char* gadget : {"weaponGadgetScanner", "weaponGadgetSlowMo", "weaponGadgetMemzapgear"})
        if (std::string asset = WeaponFactory::EncodeAssetKey(gadget, owner); !asset.empty())
            keys.push_back({gadget, owner, std::move(asset)});
    return keys;
}
