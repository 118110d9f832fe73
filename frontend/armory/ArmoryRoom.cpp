/*
 * Loads a weapon's model, chooses how the camera looks at it and moves the camera. Open has to
 * come first: it makes the orbit, without which LookAt does nothing and Film can't run. Load ends
 * in OnLoaded, which hands the weapon to the caller. From then on LookAt gives the orbit a view,
 * of the whole weapon or of a part, and Film puts the camera where the orbit is. Close drops the
 * model, the callback and the orbit.
 */
#include "frontend/armory/ArmoryRoom.h"

#include "core/Helper.h"
#include "core/Layers.h"
#include "core/ScalarMath.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Screen.h"
#include "engine/physics/Collider.h"
#include "world/weapons/models/WeaponInstance.h"

void ArmoryRoom::Open(UIElement& area)
{
    orbit.emplace(area, ModelOrbit::TiltAxis::Forward);
}

void ArmoryRoom::Close()
{
    loader.ReleaseWeaponBlocking();
    isLoading = false;
    wait.reset();
    whenLoaded = {};
    orbit.reset();
}

void ArmoryRoom::Load(const std::string& weapon, Callback<void(WeaponInstance* weapon)> onLoaded)
{
    whenLoaded = std::move(onLoaded);
    isLoading = true;
    // Further calls during a load share one wait, which OnLoaded or Close ends.
    if (!wait)
        wait.emplace();
    World::StartTask(loader.LoadBaseOrProfileWeaponAsync(weapon, Bind<&ArmoryRoom::OnLoaded>(this)));
}

void ArmoryRoom::OnLoaded(SceneObject* /*primary*/, SceneObject* /*secondary*/)
{
    // Has to come before GetWeapon below, which gives null during a load.
    isLoading = false;
    wait.reset();
    for (int i = 0; SceneObject* model = loader.GetWeaponObject(i); ++i)
        Helper::SetLayer(*model, Layers::ZubUI_3D, true);
    whenLoaded(GetWeapon());
}

// ---- The camera

void ArmoryRoom::LookAt(const std::string& partType, ModelOrbit::Pace pace)
{
    const WeaponInstance* weapon = GetWeapon();
    if (!weapon || !orbit)
        return;
    const std::optional<Vector3> part = partType.empty() ? std::nullopt : weapon->HasPivotPos(partType);
    orbit->SetView(part ? GetPartView(*part) : GetWholeView(), pace);
    // Set anew with each view, or the whole weapon would keep the limits of a part.
    orbit->minFieldOfView = part ? 30 : 8;
    orbit->comeBack = part ? 1 : 0;
}

ModelOrbit::View ArmoryRoom::GetWholeView() const
{
    const SceneObject& weapon = GetWeapon()->GetSceneObject();
    const Vector3 body = GetWeapon()->GetPivotPos("body");
    Vector3 pivot{0, body.y, body.z};
    const SceneObject* place = Helper::FindInChildren(&weapon, "Camera_body");
    if (!place)
        return {.pivot = pivot, .distance = 1, .direction = Quaternion::LookRotation({-1, 0, 0})};
    float distance = Distance(pivot, place->GetTransform().GetPosition());
    const SceneObject* tip = Helper::FindInChildren(&weapon, "locator_WeaponTip");
    const auto* box = weapon.GetComponentInChildren<BoxCollider>(); // Like the place, it's made for the gun with its usual barrel.
    const Bounds usual = box ? box->GetBounds() : Bounds();
    constexpr float air = 0.02f; // In metres: the tip lies a little before the barrel.
    const float longer = tip && box ? tip->GetTransform().GetPosition().z - usual.GetMaximum().z - air : 0;
    // A longer barrel moves the pivot ahead by half of what it adds, and the distance grows in
    // proportion to the length. With a usual length of 0.8 and 0.2 more, the pivot goes 0.1 ahead
    // and the distance becomes 1.25 times as long. Without a tip or a box nothing is adjusted.
    if (longer > 0) {
        pivot.z += longer / 2;
        distance *= 1 + longer / (2 * usual.extents.z);
    }
    return {.pivot = pivot, .distance = distance, .direction = place->GetTransform().GetRotation()};
}

ModelOrbit::View ArmoryRoom::GetPartView(Vector3 part)
{
    constexpr float distance = 0.95f, middle = 0.03f; // In metres. What lies above the weapon's middle is seen from above.
    // The 0.3 keeps the camera to the side of the part, so that forward.x isn't 0 in the division
    // below. A part at height 0.03 and z 0.4 is seen from the direction (0.6, 0, 0.8).
    const Vector3 camera = part + Normalize(Vector3{0.3f, 5 * (part.y - middle), part.z}) * distance;
    const Vector3 forward = Normalize(part - camera);
    const float toMiddle = -camera.x / forward.x; // The weapon lies in the plane where x is 0, and is turned there.
    return {.pivot = camera + forward * toMiddle, .distance = toMiddle, .direction = Quaternion::LookRotation(forward)};
}

void ArmoryRoom::Film(Vector2 wantedShift)
{
    const auto width = static_cast<float>(Screen::width), height = static_cast<float>(Screen::height);
    // On a 4:3 screen, 30 degrees become 2 * 30 * 3 / 5 = 36.
    roomCamera->fieldOfView = 2 * orbit->GetFieldOfView() * height / std::hypot(width, height); // Wide screens don't cut it off.

    // In a frame of 0.02 seconds it goes 8% of the way that is left. The limit keeps a long frame
    // from going more than half of it.
    shift = Lerp(shift, wantedShift, std::min(4 * Time::unscaledDelta, 0.5f));
    const float viewHeight = 2 * std::tan(Zub::Math::DegToRad(roomCamera->fieldOfView) / 2); // At a distance of a metre.
    // The orbit takes it for its usual 30 degrees.
    orbit->aside = Vector2{-shift.x * width / height, -shift.y} * (viewHeight * 30 / orbit->GetFieldOfView());
    roomCamera->GetTransform().SetPosition(orbit->GetPosition());
    roomCamera->GetTransform().SetRotation(orbit->GetRotation());
}

#include "frontend/armory/ArmoryRoom.described.h"
