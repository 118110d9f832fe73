/*
 * Turns mouse clicks into shots and shots into points. A shot first looks for a figure by physics;
 * only if none stands first in the line does it search the bounds of what the camera shows for
 * something Hittable. Such a target may refuse the hit, and only an accepted one adds to the
 * score, which is written out in each frame. Figures earn nothing here.
 */
#include "exhibits/range/Marksman.h"

#include "ai/brain/AIBrain.h"
#include "cards/buffs/BuffManager.h"
#include "cards/loadouts/MissionBuffs.h"
#include "core/Helper.h"
#include "core/Layers.h"
#include "engine/SceneObject.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Renderer.h"
#include "engine/input/Input.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "exhibits/effects/Splinters.h"
#include "exhibits/range/Hittable.h"
#include "player/ProfileManager.h"
#include "ui/render/text/UITextSpawner.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "world/weapons/HitInfo.h"
#include "world/weapons/WeaponController.h"

void Marksman::EachFrame()
{
    const auto* camera = GetSceneObject().GetComponent<Camera>();
    if (camera && Input::WentDown(KeyCode::Mouse0))
        Shoot(camera->ScreenToRay(Input::GetMousePosition()));
    if (scoreText)
        scoreText->SetText(TextManager::Msg("TX_RANGE_Score", {{"<SCORE>", FormatNumber(score)}}));
}

bool Marksman::ShootFigure(const Ray& line)
{
    constexpr float range = 500, deadly = 1000, skin = 0.01f;

    std::optional<CastHit> hit;
    AIBrain* figure = nullptr;
    Ray way = line;
    // Each of the player's own colliders is passed by starting again 0.01 beyond the point hit.
    // The number of tries is limited, and figure is cleared after each, so that running out of
    // them counts as no figure.
    for (int i = 0; i < 20; ++i) { // The player's own figure stands around his eye.
        hit = Physics::Cast(way, range);
        figure = hit ? hit->collider->GetSceneObject().GetComponentInParent<AIBrain>() : nullptr;
        if (!figure || !figure->OwnerPlayerController())
            break;
        way.origin = hit->point + way.direction * skin;
        figure = nullptr;
    }
    if (!figure)
        return false;
    // The hit needs a weapon that belongs to the player, so this object carries one. It is made at
    // the first figure hit and used again later.
    auto& rifle = Helper::GetOrAddComponent<WeaponController>(GetSceneObject());
    rifle.ownerType = WeaponOwner::Player;
    rifle.weaponType = "rifle";
    const auto shot = std::make_shared<HitInfo>();
    shot->attackingWeapon = &rifle;
    shot->damage = deadly;
    shot->hitFromDir = line.direction;
    // A figure was found, so hit holds a value here.
    shot->receivingCollider = hit->collider;
    figure->HitBrain(*shot, nullptr);
    return true;
}

void Marksman::Shoot(const Ray& line)
{
    if (ShootFigure(line))
        return;
    const auto* camera = GetSceneObject().GetComponent<Camera>();
    // Without a camera every layer counts, as -1 has all bits set. The weapon's layer is taken out
    // in either case, or what lies on it could stop the shot.
    const int shownLayers = (camera ? camera->cullingMask : -1) & ~(1 << static_cast<int>(Layers::Weapon));
    Renderer* first = nullptr;
    float distance = std::numeric_limits<float>::max();
    for (Renderer* renderer : Renderer::GetEnabled()) {
        const bool isShown = shownLayers & 1 << renderer->GetSceneObject().GetLayer();
        const std::optional<float> hit = isShown ? renderer->GetBounds().Intersect(line) : std::nullopt;
        if (hit && *hit > 0 && *hit < distance) { // The sky is all around him.
            distance = *hit;
            first = renderer;
        }
    }
    // Only the nearest renderer is asked: something that isn't Hittable shields whatever is behind
    // it. The search goes up through the parents, so the picture may be a child of the target.
    Hittable* target = first ? first->GetSceneObject().GetComponentInParent<Hittable>() : nullptr;
    if (!target)
        return;
    const Vector3 place = line.GetPoint(distance);
    // Before the hit, which may destroy the target, as a balloon does. They fly even if the hit
    // then doesn't count.
    if (splinters)
        ThrowSplinters(*splinters, *first, place, -line.direction);
    if (target->Hit(line)) {
        const int points = CountPoints();
        score += points;
        ShowPoints(points, place);
    }
}

int Marksman::CountPoints()
{
    constexpr float usual = 10;

    BuffManager& buffs = *BuffManager::Instance();
    // The exchange stores the current version and returns the one before, so the perks are set up
    // again only when the cards have changed, not at each hit.
    if (std::exchange(cardsVersion, ProfileManager::CardsVersion()) != ProfileManager::CardsVersion()) {
        buffs.RegisterMissionType("rifle", false);
        InitialiseMissionPerks("rifle");
    }
    return ServerRoundToInt(buffs.ModifyStat(usual, BuffManager::HeadShotRewardHash, {.weaponType = "rifle"}));
}

void Marksman::ShowPoints(int points, Vector3 place)
{
    // Without a spawner no number appears, but the points are already in the score.
    if (UITextSpawner* spawner = UITextSpawner::GetCurrent())
        spawner->SpawnText({.position = place,
                            .size = AnimationCurve::Linear(0, 2, 1, 1),
                            .direction = {0, 0.2f, 0},
                            .defaultColour = {1, 0.85f, 0.3f, 1},
                            .alpha = AnimationCurve::Linear(0, 1.5f, 1, 0),
                            .lifeTime = 1.2f,
                            .text = fmt::format("+{}", points)});
}

#include "exhibits/range/Marksman.described.h"
