#include "exhibits/missions/HitMarks.h"

#include <array>
#include <limits>
#include <optional>

#include "ai/brain/AIBrain.h"
#include "engine/Time.h"
#include "engine/graphics/Camera.h"
#include "flow/MissionServices.h"
#include "ui/hud/MenuMode_InGame.h"
#include "ui/render/UIImage.h"
#include "ui/render/UIMeshSpawner.h"
#include "world/characters/CharController.h"
#include "world/characters/CharacterSkinInstance.h"
#include "world/player/PlayerController.h"
#include "world/weapons/HitInfo.h"
#include "world/weapons/WeaponController.h"

using enum UIElement::VisibilityType;

namespace
{

/// Remembers who has hurt its figure lately. It comes before the action that takes the damage, which keeps such hits to itself.
class AIAction_NoteAttackers final : public AIAction
{
    REFLECTED_OBJECT(AIAction_NoteAttackers)

public:
    struct Hit {
        Ref<AIBrain> attacker;
        float time = 0; ///< for which it is still remembered, in seconds

        bool IsDeadly() const { return std::isinf(time); }
    };
    std::array<Hit, 4> hits; ///< the newest first

    bool ActionProcessHit(HitInfo& hit) override
    {
        if (!hit.IsHitTestTypeNormal())
            return false;
        NoteLastHit();
        lastAttacker = hit.attackingWeapon ? hit.attackingWeapon->GetOwnerBrain() : nullptr;
        healthBefore = GetHealth();
        return false;
    }
    /// Once in each frame, also while the brain rests.
    void Update()
    {
        NoteLastHit();
        for (Hit& hit : hits) {
            hit.time -= Time::delta;
            if (hit.time <= 0 || !hit.attacker || hit.attacker->IsDead() || (hit.IsDeadly() && !OwnerBrain().IsDead()))
                hit = {};
        }
    }

private:
    float GetHealth() const { return OwnerBrain().GetHealth() + OwnerBrain().Defence(); }
    /// If it has hurt: luck or a shield may have spared him.
    void NoteLastHit()
    {
        constexpr float duration = 2; // in seconds
        AIBrain* attacker = std::exchange(lastAttacker, nullptr);
        if (!attacker || attacker == &OwnerBrain() || GetHealth() >= healthBefore)
            return;
        auto known = std::ranges::find(hits, attacker, [](const Hit& each) { return each.attacker.Get(); });
        if (known == hits.end())
            known = std::ranges::min_element(hits, {}, &Hit::time);
        std::rotate(hits.begin(), known, known + 1);
        hits.front() = {.attacker = attacker, .time = OwnerBrain().IsDead() ? std::numeric_limits<float>::infinity() : duration};
    }

    Ref<AIBrain> lastAttacker; ///< until it is known what his hit has done
    float healthBefore = 0;
};
DESCRIBE(AIAction_NoteAttackers, AIAction){
    .fields = {TRANSIENT_FIELD(hits), TRANSIENT_FIELD(lastAttacker, .isPublic = false), TRANSIENT_FIELD(healthBefore, .isPublic = false)}};

const AIActionRegistration<AIAction_NoteAttackers> noteAttackers("noteattackers");

/// Null without a player who has them.
AIAction_NoteAttackers* FindNotes()
{
    PlayerController* player = PlayerController::GetActivePlayer();
    const AIBrain* brain = player ? player->GetAIBrain() : nullptr;
    return brain ? brain->FindAction<AIAction_NoteAttackers>() : nullptr;
}

/// Where to turn to see his chest: 0 is up, 90 to the right, in degrees. What is behind the player is below. Nothing if he already shows
/// near the aim, where a mark would lie on him, or point anywhere.
std::optional<float> GetAngle(const Camera& camera, AIBrain& attacker)
{
    constexpr float near = 0.55f; // From the middle of the picture, which is 1 from its upper edge.
    CharController* figure = attacker.OwnerChar();
    const Transform* chest = figure ? figure->GetAnimBone(AnimBoneID::Shoulders) : nullptr;
    const Transform& eye = camera.GetTransform();
    const Vector3 way = (chest ? *chest : attacker.GetTransform()).GetPosition() - eye.GetPosition();
    const Vector2 aside{Dot(way, eye.GetRight()), Dot(way, eye.GetUp())};
    const float ahead = Dot(way, eye.GetForward());
    if (Length(aside) < ahead * near * std::tan(camera.fieldOfView / 2 * DegreesToRadians))
        return std::nullopt;
    return std::atan2(aside.x, ahead > 0 ? aside.y : ahead) * RadiansToDegrees;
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

void HitMarks::WhenStarted()
{
    for (UIImage* mark : GetSceneObject().GetComponentsInChildren<UIImage>(true))
        marks.emplace_back(mark);
}

void HitMarks::EachFrame()
{
    constexpr float fadeTime = 0.5f; // in seconds
    constexpr float markWidth = 50;  // on their circle, in degrees
    MenuMode_InGame* screen = MenuMode_InGame::Get();
    const Camera* camera = *UIMeshSpawner::gameCamera;
    AIAction_NoteAttackers* notes = screen && camera ? FindNotes() : nullptr;
    if (notes)
        notes->Update();
    if (notes && (MissionServices::isResultShown() || screen->Elements().uiElementScorecard->GetVisibility() == Visible))
        notes->hits = {};
    for (std::size_t i = 0; i < marks.size(); ++i) {
        const auto* hit = notes && i < notes->hits.size() ? &notes->hits[i] : nullptr;
        UIImage& mark = *marks[i];
        const bool isKnown = hit && hit->attacker && (screen->IsHUDVisible() || hit->IsDeadly());
        if (isKnown && hit->IsDeadly())
            PointOut(*hit->attacker);
        const std::optional<float> angle = isKnown ? GetAngle(*camera, *hit->attacker) : std::nullopt;
        const bool isShown =
            angle && std::none_of(marks.begin(), marks.begin() + static_cast<std::ptrdiff_t>(i), [&](const Ref<UIImage>& newer) {
                return newer->GetVisibility() == Visible && std::abs(DeltaAngle(newer->GetAngle(), *angle)) < markWidth;
            });
        if (isShown) {
            mark.SetAngle(*angle);
            SafeUI::SetAlphaGeneric(&mark, std::min(hit->time / fadeTime, 1.f));
        }
        mark.SetVisibility(isShown ? Visible : Hidden);
    }
}

#include "exhibits/missions/HitMarks.described.h"
