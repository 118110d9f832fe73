// ArmoryRoom.h: the room in which the weapon hangs, and the camera that films it.
#pragma once

#include "frontend/rewards/ModelOrbit.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/lookup/Widget.h"
#include "world/weapons/models/UIWeaponLoader.h"

class Camera;
class WeaponInstance;

/// Open only while the player is there.
class ArmoryRoom final : public Widget
{
    REFLECTED_OBJECT(ArmoryRoom)

public:
    Ref<Camera> roomCamera;

    /// Fingers on the area turn the weapon.
    void Open(UIElement& area);
    void Close();

    /// The player waits for it. Of several calls, the last one counts. The callback comes when the weapon is there, or with null if it has
    /// no model.
    void Load(const std::string& weapon, Callback<void(WeaponInstance* weapon)> onLoaded);
    bool IsLoading() const { return isLoading; }
    /// Null while it isn't there. The second is the other one of a pair.
    WeaponInstance* GetWeapon(int index = 0) const { return isLoading ? nullptr : loader.GetWeaponInstance(index); }

    /// Goes to that part, or to the whole weapon if the text is empty, or the model has no such part.
    void LookAt(const std::string& partType, ModelOrbit::Pace pace);
    /// Null while it's closed.
    ModelOrbit* GetOrbit() { return orbit ? &*orbit : nullptr; }
    /// In each frame: how far the weapon is to be moved aside to make room, to the right and up, in parts of the screen.
    void Film(Vector2 shift);

    void WhenDestroyed() override { Close(); }

private:
    void OnLoaded(SceneObject* primary, SceneObject* secondary);
    ModelOrbit::View GetWholeView() const;
    static ModelOrbit::View GetPartView(Vector3 part);

    UIWeaponLoader loader;
    std::optional<ModelOrbit> orbit;
    Callback<void(WeaponInstance* weapon)> whenLoaded;
    bool isLoading = false;
    std::optional<UIHelper::ServerWaitScope> wait; ///< while it loads
    Vector2 shift;
};
