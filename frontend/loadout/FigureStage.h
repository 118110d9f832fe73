// FigureStage.h: a stage on which one figure stands: another player's, or a member of the squad. He can be turned and enlarged.
//
//     figure->Show({.skinParts = parts, .weaponAsset = WeaponFactory::EncodeAssetKey(weapon), .weaponID = weapon});
//
// Its template is sample/templates/loadout/FigureStage.json.
#pragma once

#include "engine/Task.h"
#include "frontend/loadout/FigureView.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

class Camera;
class SpawnViewer;
struct ManagedCharacter;

class FigureStage final : public Widget
{
    REFLECTED_OBJECT(FigureStage)

public:
    /// Takes the place of whoever is there, or still loads. The player waits for that; who can't be loaded never comes.
    void Show(ManagedCharacter figure);
    /// Nobody is there, or comes.
    void Hide();
    bool IsLoading() const { return load.IsRunning(); }
    bool IsShown() const;
    const FigureView& GetView() const { return view; }

    Ref<SceneObject> stage; ///< with the next two; only there while somebody is
    Ref<SpawnViewer> spawnViewer;
    Ref<Camera> cameraCharacter;

    // ---- How the player sees him at first, and how far he can look up: see FigureView.h

    float fieldOfView = 35;
    float tilt = -4;
    float minTilt = -12.5f;
    bool keepsView = false; ///< the next figure stands as the player has turned and enlarged the one before

    void EachFrame() override;
    void WhenDestroyed() override;

protected:
    void WhenBound() override;

private:
    static Task<> Load(Ref<FigureStage> self, ManagedCharacter figure);
    void Place();

    std::string id; ///< under which the figure is lent: each stage has its own
    FigureView view;
    TaskHandle load;
};
