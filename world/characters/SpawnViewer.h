// SpawnViewer.h: a small stage on which menus show figures, as spawn points of a level would bring them.
//
//     viewer.SpawnUIPlayer({"playerUI"});
//     viewer.Brain()->OwnerAnim()->...
//     viewer.ReleaseItem();
#pragma once

#include "engine/Component.h"
#include "engine/Map.h"
#include "engine/Math.h"
#include "flow/menus/CharacterViewers.h"

class AIAction_SetBrainProperties;
class AIBrain;
class CharacterSkinEditorInstance;
class GameSession;
class IGameAssetInstance;
class SMk_Player;
class SMk_Spawn;
class ZubYieldInstruction;
enum class Layers;

/// Beside a MarkUp. Who comes takes the place of whoever was there. Release them before it is destroyed.
class SpawnViewer final : public Component, public ICharacterViewer
{
    REFLECTED_OBJECT(SpawnViewer)

public:
    Ref<SceneObject> objectRoot; ///< above the figures
    bool aspectAdjust = true;    ///< on narrow screens that is a little further away

    // Offsets count from the root, in metres. A preset or a text of behaviours replaces that of the spawn point; empty ones don't. Nobody
    // comes if the enemy isn't loaded.

    /// The enemy's id is empty for that of the spawn point.
    void SpawnItem(const std::shared_ptr<SMk_Spawn>& source, Vector3 offset, std::string_view aiPreset, std::string_view aiOverride,
                   std::string_view overrideEnemyID);
    /// The first so many of these, or of those of the spawn point if there are none. Nobody comes if there aren't so many.
    void SpawnItem(const std::shared_ptr<SMk_Player>& source, Vector3 offset, std::string_view aiPreset, std::string_view aiOverride,
                   int maxSpawns, const std::vector<std::string>& enemyIDs);

    // Those of the scenario that a session has. Without one nobody comes.

    /// Who stands there for a mode of the menus.
    void SpawnUICharacter(std::string_view modeID);
    void SpawnUIPlayer(const std::vector<std::string>& overrideIDs, std::string_view aiPreset = "player_ui_viewer");
    void SpawnUIPlayer(const GameSession& session, const std::vector<std::string>& overrideIDs);
    /// His parts can be exchanged: see RefreshSkin.
    void SpawnUIPlayerEditor() { SpawnUIPlayer({"playerEditor"}); }

    void ReleaseItem() override;
    void Show(bool state);
    void SetLayer(Layers layer);
    /// Where the root was at first.
    void ResetPosition();

    // ---- Who is there

    /// Of the first one. Null if there is none.
    AIBrain* Brain() const;
    /// The first one's, or empty.
    std::string AssetID() const;
    /// Null if there aren't so many.
    IGameAssetInstance* AssetInstance(int idx) const;
    /// What the spawn point's own text says of him. Null without any.
    std::shared_ptr<AIAction_SetBrainProperties> OriginalBrainProperties() const;

    /// Gives the first one other parts, see CharacterSkinEditor, if they can be exchanged. The handle waits until he has them.
    std::shared_ptr<ZubYieldInstruction> RefreshSkin(const Map<std::string, std::string>& partsMap);
    const Map<std::string, std::string>& EditorCurrentParts() const { return editorCurrentParts; }

    void WhenCreated() override;

private:
    void Place(SceneObject& figure, Vector3 offset);

    std::vector<Ref<SceneObject>> figures;
    Map<std::string, std::string> editorCurrentParts;
    std::shared_ptr<SMk_Spawn> originalSpawn;
    Vector3 objectRootPosition;
};
