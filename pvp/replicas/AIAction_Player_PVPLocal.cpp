// What the player does in a match: his body here and the other one's game hear of it.
#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainManager.h"
#include "ai/vehicles/AIAction_Passenger.h"
#include "ai/vehicles/AIAction_PathVehicle.h"
#include "engine/physics/Collider.h"
#include "missions/schedule/PVPMatchDefinition.h"
#include "pvp/PVPManager.h"
#include "pvp/bots/AIAction_PVPBot.h"
#include "pvp/level/MatchConditions.h"
#include "pvp/level/MatchLevel.h"
#include "pvp/match/PVPMatch.h"
#include "pvp/replicas/AIAction_PlayerLocal.h"
#include "pvp/replicas/ReplicaManager.h"
#include "ui/hud/GameHUDManager.h"
#include "ui/text/TextManager.h"
#include "world/characters/CharacterManager.h"
#include "world/characters/CharacterSkinInstance.h"
#include "world/characters/death/RagdollDeath2.h"
#include "world/player/PlayerController.h"
#include "world/player/actions/AIAction_AttackerWeaponFire.h"
#include "world/player/controls/HUD_ZoomSlider.h"
#include "world/weapons/AttackerWeaponEvents.h"
#include "world/weapons/HitTypes.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/WeaponStats.h"

namespace
{

using HitRegion = CharacterManager::HitRegion;

constexpr float nearMiss = 2; // in metres

// Takes the part that runs along the line away from the way to the point, and measures what is
// left. From (0, 0, 0) along z, the point (3, 4, 10) leaves (3, 4, 0), which is 5. The line has no
// end either way, so a point behind the origin can be near too.
float GetDistance(Vector3 point, const Ray& line)
{
    return Length(point - line.origin - Project(point - line.origin, line.direction));
}

struct RegionText {
    int tag;
    HitRegion region;
    std::string_view text;
};
/// The later ones count if a hit has several tags.
constexpr std::array regions{
    RegionText{HitTag::OtherBody, HitRegion::Body, "TX_HitInfo_BodyShot"}, RegionText{HitTag::Head, HitRegion::Head, "TX_HitInfo_HeadShot"},
    RegionText{HitTag::Arm, HitRegion::Arm, "TX_HitInfo_ArmShot"}, RegionText{HitTag::Leg, HitRegion::Leg, "TX_HitInfo_LegShot"},
    RegionText{HitTag::Body, HitRegion::Body, "TX_HitInfo_BodyShot"}};

// Goes through the whole table without stopping, so a hit tagged as both Arm and Body comes out as
// Body. A tag of 0 matches nothing and gives Unknown with an empty text, for which no message is
// shown.
RegionText FindRegion(int tag)
{
    RegionText found{0, HitRegion::Unknown, ""};
    for (const RegionText& each : regions)
        if (tag & each.tag)
            found = each;
    return found;
}

bool IsDecoy(const AIBrain* brain)
{
    return brain && brain->FindAction<AIAction_PVPDecoy>();
}

// What Classify makes of a fired event. The hit points into that event, so a Shot must not outlive
// it.
struct Shot {
    MetaPvPShotType type = MetaPvPShotType::Undefined;
    AIBrain* target = nullptr;
    const RCHit* hit = nullptr; ///< null for a miss
};

/// It tells nothing more once it has told of a shot that kills: the server has to decide about that.
class AIAction_Player_PVPLocal final : public AIAction_PlayerLocal
{
    REFLECTED_OBJECT(AIAction_Player_PVPLocal)

public:
    void InitialiseAction() override { waitsForRound = false; }
    int GetActionGroup() override { return 1; }
    void PostCharacterSetup() override
    {
        constexpr int ignoredByShots = 2; // The layer: his body is there for them.
        for (Collider* collider : OwnerBrain().GetSceneObject().GetComponentsInChildren<Collider>(true))
            if (!collider->GetSceneObject().GetComponentInParent<WeaponController>(true)) // Its camera goes by the layer.
                collider->GetSceneObject().SetLayer(ignoredByShots);
    }

    // Ends the wait first if the match takes shots again, and only then tells of look, aim point
    // and scope. While the wait lasts none of these goes out.
    void BrainUpdate() override
    {
        PlayerController* player = Player();
        const PVPMatch* match = PVPManager::Instance()->SessionMatch().get();
        if (!player || !match)
            return;
        if (match->CanReplicateShots()) { // The server hasn't counted the last one, which may still be on its way.
            waitsForRound = false;
            // Runs on each update while shots can be told, not just when a wait ends, so it has to
            // bear being called again and again.
            MatchLevel::Instance()->RestoreOpponents(*match);
        }
        if (waitsForRound)
            return;
        ReplicaManager& replicas = *ReplicaManager::Instance();
        const ReplicaKey key = OwnerBrain().replicaKey;
        replicas.Replicate(&IReplicator::ReplicateOwnerBindings, key, OwnerBrain());
        const auto [yaw, pitch] = player->GetAimAngles();
        // The aim angles come with the yaw first, but a look has up or down first, hence the swap.
        ReplicateTargetLook({pitch, yaw});
        if (const std::optional<Vector3> point = FindAimPoint(*player))
            replicas.Replicate(&IReplicator::ReplicateTargetPosition, key, *point);
        UpdateScope(*player, *match);
    }

    // The id alone decides what data is cast to, so a sender of either event must pass the struct
    // that belongs to it. The pre-fire event may be changed here, the other is only read.
    void UserEvent(std::string_view id, void* data) override
    {
        if (!Player() || !data)
            return;
        if (id == AIAction_AttackerWeaponFire::eventID_attackerWeaponFire) {
            OnAttackerWeaponFire(*static_cast<const AttackerWeaponFireEvent*>(data));
        } else if (id == AIAction_AttackerWeaponFire::eventID_attackerWeaponPreFire) {
            auto& shot = *static_cast<AttackerWeaponPreFireEvent*>(data);
            // The order matters: the conditions of the match may change the event, a decoy then
            // loses its kill flag, and only what is still a kill after that reaches the body.
            ConditionWeaponPreFireEvent(shot, OwnerBrain());
            if (IsDecoy(shot.killShotHit.aiBrain))
                shot.isKillShot = shot.isCompletionShot = false; // No camera follows that one.
            OnAttackerWeaponPreFire(shot);
        }
    }

private:
    void UpdateScope(PlayerController& player, const PVPMatch& match) const
    {
        const std::optional<Ray> ray = player.GetAimRay();
        if (!ray)
            return;
        ReplicaManager& replicas = *ReplicaManager::Instance();
        for (const MetaPvPProfile& profile : match.PVPSearch()->profiles) {
            // He himself and bots are passed over, and so is anybody whose replica or figure isn't
            // there.
            const IPVPReplica* replica = profile.IsMe() || profile.IsBot() ? nullptr : replicas.ReplicaInterface(profile.ReplicaKey());
            CharController* figure = replica && replica->Brain() ? replica->Brain()->OwnerChar() : nullptr;
            if (!figure)
                continue;
            const Vector3 head = figure->GetHeadPos() - ray->origin;
            // With the camera looking along z and a head at (1, 0, 50) from it, the projection is
            // (0, 0, 50) and the distance (-1, 0, 0): one metre, so it is told.
            if (const Vector3 distance = Project(head, ray->direction) - head; Length(distance) < nearMiss)
                replicas.Replicate(&IReplicator::ReplicateScopeOver, match.MyKey(), profile.ReplicaKey(), distance);
        }
        const HUD_ZoomSlider* slider = GameHUDManager::Instance()->HUDZoomSlider();
        // Told on each update that has a camera ray, even if no head is near. Without a slider he
        // counts as not zoomed.
        replicas.Replicate(&IReplicator::ReplicateScopeZoomed, match.MyKey(), slider && slider->IsZoomed());
    }

    /// Who stands so close to the line that he hears the shot. Null for nobody.
    AIBrain* FindMissed(const Ray& line) const
    {
        AIBrain* nearest = nullptr;
        // The bar sinks with each nearer figure: of two at 1.5 and 0.8 metres the second is taken,
        // and one at 2 or more never is.
        float least = nearMiss;
        for (AIBrain* brain : AIBrainManager::Instance()->BrainList()) {
            // His own key leaves out himself and whatever else goes by it.
            CharController* figure = brain && brain->replicaKey != OwnerBrain().replicaKey ? brain->OwnerChar() : nullptr;
            if (!figure)
                continue;
            // Measured from halfway between his position and his head. With these at heights 0 and
            // 1.8 that is 0.9, so a level shot right above him at 2.3 is 1.4 away and counts as
            // heard.
            const float distance = GetDistance((figure->GetTransform().GetPosition() + figure->GetHeadPos()) / 2, line);
            if (distance < least) {
                nearest = brain;
                least = distance;
            }
        }
        return nearest;
    }
    // A kill goes before a hit, and a miss comes last. The target can be null in a kill or a miss,
    // and the caller then drops the shot.
    Shot Classify(const AttackerWeaponFireEvent& shot) const
    {
        using enum MetaPvPShotType;
        if (shot.isKillShot)
            return {Kill, shot.killShotHit.aiBrain, &shot.killShotHit};
        if (shot.anyHit.aiBrain)
            return {Hit, shot.anyHit.aiBrain, &shot.anyHit};
        return {Miss, FindMissed(shot.aimRay), nullptr};
    }

    void OnAttackerWeaponFire(const AttackerWeaponFireEvent& fired)
    {
        constexpr int mostDamage = 255; // As many as a message can hold.
        const PVPMatch* match = PVPManager::Instance()->SessionMatch().get();
        const Shot shot = Classify(fired);
        // A miss that nobody is near enough to hear ends here, as does a shot at a figure without
        // a replica, since the others couldn't be told whom it was meant for.
        if (waitsForRound || !match || !shot.target || IsDecoy(shot.target) ||
            !ReplicaManager::Instance()->ReplicaInterface(shot.target->replicaKey))
            return;
        const Collider* collider = shot.hit ? shot.hit->collider.Get() : nullptr;
        const RegionText region = FindRegion(shot.hit ? shot.hit->collisionTag : 0);
        // Only hits are held back for those who ride or drive, so a kill of one of them is still
        // told. The hit can't be null in here, because Classify gives one to each shot of type
        // Hit.
        if (match->Definition()->IsVehicle() && shot.type == MetaPvPShotType::Hit) {
            if (shot.target->FindAction<AIAction_PathVehicle>() || shot.target->FindAction<AIAction_Passenger>() ||
                shot.target->FindAIAction("driver"))
                return;
            if (!region.text.empty())
                GameHUDManager::Instance()->ScoreMessages().AddMessage(shot.hit->point,
                                                                       {.text = TextManager::Msg(region.text), .colour = {1, 0, 0, 1}});
        }
        // A miss goes out with bone 0 and region Unknown. Damage of 300 becomes 255 and -5 becomes
        // 0; without the clamp the cast to eight bits would turn 300 into 44.
        const PvPShotData data{.boneID = static_cast<std::uint8_t>(collider ? CharacterSkinInstance::BoneID(collider->GetName()) : 0),
                               .hitRegion = static_cast<std::uint8_t>(region.region),
                               .damage = static_cast<std::uint8_t>(std::clamp(fired.damage, 0, mostDamage))};
        ReplicaManager::Instance()->Replicate(&IReplicator::ReplicateShot, OwnerBrain().replicaKey, shot.target->replicaKey, shot.type,
                                              data);
        // Comes after the shot has been told, since the wait that begins here holds back all later
        // ones.
        if (shot.type == MetaPvPShotType::Kill)
            FollowVictim(*shot.target);
    }

    /// He looks where his shot has gone until the next round.
    void FollowVictim(AIBrain& victim)
    {
        constexpr float lag = 0.75f;
        // BrainUpdate clears it as soon as the match can replicate shots again.
        waitsForRound = true;
        // UserEvent goes no further without a player, which is why he is used below without
        // another test.
        PlayerController* player = Player();
        const HUD_ZoomSlider* slider = GameHUDManager::Instance()->HUDZoomSlider();
        const Rigidbody* root = victim.GetRagdollDeath() ? victim.GetRagdollDeath()->GetRigidbodyByName("Root") : nullptr;
        const Transform* spine = victim.OwnerChar() ? victim.OwnerChar()->GetAnimBone(AnimBoneID::Spine) : nullptr;
        // The root of the ragdoll is preferred, then the spine of the figure. With neither the
        // anchor is null and is handed on like that.
        SceneObject* anchor = root ? &root->GetSceneObject() : spine ? &spine->GetSceneObject() : nullptr;
        MatchLevel::Instance()->SetAimCameraOverride({.targetLag = lag,
                                                      .catchBeforeFinish = true,
                                                      .forceAimTimer = PVPManager::killShotForceAimTime,
                                                      .opticalZoom = slider ? slider->GetValue() : 0},
                                                     anchor);
        HoldStill(*player);
    }

    TRANSIENT bool waitsForRound = false;
};
DESCRIBE(AIAction_Player_PVPLocal, AIAction_PlayerLocal){.fields = {TRANSIENT_FIELD(waitsForRound, .isPublic = false)}};

const AIActionRegistration<AIAction_Player_PVPLocal> local("player_pvplocal");

} // namespace
