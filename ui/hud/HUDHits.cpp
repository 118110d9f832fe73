/*
 * Keeps up to four recent attackers and turns a mark towards each one. Show enters or renews an
 * attacker; Update counts down the time, drops those that are over, and places, fades and shows
 * the marks. An infinite time stands for the killer, whose mark needs no visible HUD.
 */
#include "ui/hud/HUDHits.h"

#include <limits>

#include "ai/brain/AIBrain.h"
#include "engine/Time.h"
#include "engine/graphics/Camera.h"
#include "missions/MissionServices.h"
#include "ui/hud/UIElementCollection_InGame.h"
#include "ui/render/UIImage.h"
#include "ui/render/UIMeshSpawner.h"
#include "world/characters/CharacterSkinInstance.h"

using enum UIElement::VisibilityType;

namespace
{

/// Where to turn to see him: 0 is up, 90 to the right, in degrees. What is behind the player is below.
float GetAngle(const Transform& eye, Vector3 target)
{
    const Vector3 way = target - eye.GetPosition();
    const float ahead = Dot(way, eye.GetForward());
    // For a target ahead, right 1 and up 1 give 45 degrees. Behind, the negative distance takes
    // the place of up: right 1 and ahead -1 give 135, and straight behind gives 180.
    return std::atan2(Dot(way, eye.GetRight()), ahead > 0 ? Dot(way, eye.GetUp()) : ahead) * RadiansToDegrees;
}

/// For this frame.
void PointOut(AIBrain& killer)
{
    if (CharacterSkinInstance* skin = killer.GetSkin()) {
        skin->outlineColor = Color::white;
        skin->ShowOutline(true);
    }
}

} // namespace

void HUDHits::Begin()
{
    hits = {};
    // Hides the marks at once, as no entry has an attacker.
    Update(false);
}

void HUDHits::Show(AIBrain& attacker, bool isDeadly)
{
    constexpr float duration = 2; // in seconds
    // An attacker has one mark at most, so a new hit renews his time. Otherwise the entry with the
    // least time gives way; empty ones have 0 and go first.
    auto hit = std::ranges::find(hits, &attacker, [](const Hit& each) { return each.attacker.Get(); });
    if (hit == hits.end())
        hit = std::ranges::min_element(hits, {}, &Hit::time);
    *hit = {.attacker = &attacker, .time = isDeadly ? std::numeric_limits<float>::infinity() : duration};
}

void HUDHits::Update(bool isHUDVisible)
{
    constexpr float fadeTime = 0.5f; // in seconds
    const Camera* camera = *UIMeshSpawner::gameCamera;
    const bool isOver = (*MissionServices::isResultShown)() || elements.uiElementScorecard->GetVisibility() == Visible;
    for (std::size_t i = 0; i < std::min(hits.size(), elements.uiImagesHit.size()); ++i) {
        Hit& hit = hits[i];
        UIImage& mark = *elements.uiImagesHit[i];
        // Infinity stays infinite here, so the killer's mark never runs out by itself.
        hit.time -= Time::delta;
        if (hit.time <= 0 || !hit.attacker || hit.attacker->IsDead() || isOver)
            hit = {};
        const bool isDeadly = std::isinf(hit.time);
        const bool isShown = hit.attacker && camera && (isHUDVisible || isDeadly);
        mark.SetVisibility(isShown ? Visible : Hidden);
        if (!isShown)
            continue;
        mark.SetAngle(GetAngle(camera->GetTransform(), hit.attacker->GetTransform().GetPosition()));
        // With 0.25 seconds left alpha is 0.5; for the killer the minimum gives 1.
        SafeUI::SetAlphaGeneric(&mark, std::min(hit.time / fadeTime, 1.f));
        if (isDeadly)
            PointOut(*hit.attacker);
    }
}
