/*
 * Tells which part of which figure lies under a click. Shoot casts a ray through the pointer and
 * stores the answer and its place; Draw, which is registered with the overlay while the component
 * is enabled, writes that text until the next click.
 */
#include "exhibits/characters/HitProbe.h"

#include "engine/SceneObject.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Screen.h"
#include "engine/input/Input.h"
#include "ui/framework/view/GUIHelpers.h"
#include "world/characters/CharacterSkinInstance.h"
#include "world/characters/hitmesh/DRCS.h"

void HitProbe::WhenEnabled()
{
    Overlay::drawing->Add(Bind<&HitProbe::Draw>(this));
}

void HitProbe::WhenDisabled()
{
    // Binds the same method and object as WhenEnabled, so that exactly that entry is taken out.
    Overlay::drawing->Remove(Bind<&HitProbe::Draw>(this));
}

void HitProbe::EachFrame()
{
    if (Input::WentDown(KeyCode::Mouse0))
        Shoot(Input::GetMousePosition());
}

void HitProbe::Shoot(Vector2 pointer)
{
    // Cleared first, so a click that hits no figure leaves an empty text.
    answer.clear();
    // The text counts y from the other edge than the pointer: on a screen 1080 high, 1000 becomes
    // 80. The ray below takes the pointer unchanged.
    place = {pointer.x, static_cast<float>(Screen::height) - pointer.y};
    constexpr float range = 100;
    DRCHitInfo hit;
    const Camera* camera = Camera::GetMain();
    if (!camera || !DRCS::RayCast(camera->ScreenToRay(pointer), range, hit, true) || !hit.drcmObject)
        return;
    auto* figure = hit.hitObject->GetComponentInParent<CharacterSkinInstance>();
    if (!figure)
        return;
    answer = hit.drcTagName + " of " + figure->fid;
    figure->flashColor = Color::white;
    figure->ShowFlash(true);
    constexpr float length = 0.3f;
    DRCS::DrawRay({hit.hitPoint, hit.hitNormal}, length, 1);
}

void HitProbe::Draw()
{
    constexpr int letter = 24;
    GUIHelpers::OutlineGUIText(place, answer, Color::white, Color::black, {.size = letter});
}

#include "exhibits/characters/HitProbe.described.h"
