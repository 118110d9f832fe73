// The player's body in a match, of which he only sees his arms: there the other one's shots arrive, and it fires the player's last one.
#include "ai/brain/AIBrain.h"
#include "core/Rand.h"
#include "engine/graphics/Camera.h"
#include "engine/sound/Sound.h"
#include "missions/MatchServices.h"
#include "pvp/PVPManager.h"
#include "pvp/hud/EnemyHUDMissTag.h"
#include "pvp/level/MatchEffects.h"
#include "pvp/match/PVPMatch.h"
#include "pvp/replicas/AIAction_PVPReplica.h"
#include "pvp/replicas/ReplicaManager.h"
#include "ui/hud/GameHUDManager.h"
#include "world/characters/CharController.h"
#include "world/player/PlayerController.h"
#include "world/player/cameras/CameraManager.h"
#include "world/weapons/Projectile.h"
#include "world/weapons/ProjectileInfo.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/WeaponEffects.h"
#include "world/weapons/killcamera/ProjectileCameraTimeline.h"

namespace
{

/// Hidden but for films: that before a round, and the kill camera's. Whatever happens to it also happens to the player's own figure.
class AIAction_PVPLocalReplica final : public AIAction_PVPReplica, public IReplicator
{
    REFLECTED_OBJECT(AIAction_PVPLocalReplica)

public:
    // It registers in two roles: as a replica, to be found by its key and receive shots, and as a
    // replicator, to be told what the player's own figure does. The base's version isn't called,
    // so the result of RegisterReplica doesn't keep this figure from spawning active.
    void InitialiseAction() override
    {
        OwnerBrain().weaponOwnerType = WeaponOwner::Player;
        ReplicaManager::Instance()->RegisterReplica(OwnerBrain().replicaKey, AsReplica());
        ReplicaManager::Instance()->RegisterReplicator(std::static_pointer_cast<AIAction_PVPLocalReplica>(shared_from_this()));
    }
    void BrainUpdate() override
    {
        AIAction_PVPReplica::BrainUpdate();
        UpdateCompletionShot();
    }
    void BrainAwakeLateUpdate() override { AnswerCompletionShot(); }
    // Death is read from the player's own figure, because OnShotHit keeps the health here above
    // zero. Until the counterpart is bound, it counts as alive.
    bool IsDead() const override { return counterpart && counterpart->IsDead(); }

    // Not forced: the target is stored, and UpdateLook turns the body towards it over the
    // following updates. This one and the next three take their values whatever the key is, unlike
    // the two after them, which compare it.
    void ReplicateTargetPosition(const ReplicaKey& /*key*/, Vector3 position) override { OnDeserializeTargetPosition(position, false); }
    void ReplicatePosition(const ReplicaKey& /*key*/, Vector3 position) override { OnDeserializePosition(position); }
    void ReplicateRotation(const ReplicaKey& /*key*/, Vector3 angles) override { OnDeserializeRotation(angles); }
    void ReplicateWeaponSwitch(const ReplicaKey& /*key*/, int weaponIndex) override { OnDeserializeWeaponSwitch(weaponIndex); }
    void ReplicateRenderState(const ReplicaKey& key, bool localState, bool /*remoteState*/) override
    {
        if (!HasBrain() || key != OwnerBrain().replicaKey)
            return;
        OnDeserializeRenderState(localState);
        // Body and arms are shown in turn: when the body appears, the player's own view of himself
        // goes, and the other way round. Without a counterpart the body alone is switched.
        if (PlayerController* player = counterpart ? counterpart->OwnerPlayerController() : nullptr)
            player->SetGlobalRenderState(!localState);
    }
    // From here on health and render state are passed on to the player's own figure; before it,
    // they stay with this body.
    void ReplicateOwnerBindings(const ReplicaKey& key, AIBrain& owner) override
    {
        if (HasBrain() && key == OwnerBrain().replicaKey)
            counterpart = &owner;
    }

    void OnDeserializeScopeOver(int sourceSeat, Vector3 distance, PVPMatch& match) override
    {
        constexpr float duration = 5; // in seconds
        const float reach = match.MyProfile() ? match.MyProfile()->Buffs().laserGlowDistance : 0;
        // A reach of 0 means that the player has no such buff. With a reach of 3, a distance of
        // (0, 2, 2) is 2.83 long and goes on, while (0, 3, 1) is 3.16 long and returns. A laser
        // already showing isn't hidden by this, but is left to run out its time.
        if (reach == 0 || reach < Length(distance) || !HasBrain())
            return;
        const MetaPvPProfile* source = match.PVPSearch()->Seat(sourceSeat);
        const IPVPReplica* shown = source ? ReplicaManager::Instance()->ReplicaInterface(source->ReplicaKey()) : nullptr;
        const CharController* shooter = shown && shown->Brain() ? shown->Brain()->OwnerChar() : nullptr;
        const WeaponController* weapon = shooter ? shooter->GetWeapon() : nullptr;
        Camera* camera = PlayerController::GetMainCamera();
        // Here the laser is hidden at once, since it has no muzzle to start from or the round is
        // no longer being played.
        if (!weapon || !weapon->weaponTipLocator || !camera || !match.MatchPlayModeActive() || PlayerController::finalKillShotActive) {
            HideLaser();
            return;
        }
        // The effect is made at the first need and used again afterwards. It has no parent, which
        // is why Leave has to destroy it itself.
        if (!laser)
            if (const SceneObject* made = WeaponEffects::CreateVFX("PF_PVP_PerkLaserSight", {}, nullptr))
                laser = made->GetComponent<PVPPerkLaser>();
        if (laser)
            laser->Show(*camera, weapon->weaponTipLocator->GetPosition(), Figure()->GetHeadPos(), distance, duration);
    }

protected:
    void Leave() override
    {
        AIAction_PVPReplica::Leave();
        if (laser)
            World::Destroy(&laser->GetSceneObject());
        laser = nullptr;
        // The manager may already be gone when the world is torn down, hence the instance that can
        // be null.
        if (ReplicaManager* manager = ReplicaManager::NullableInstance())
            manager->RemoveReplicator(*this);
    }

    void OnShotMiss(Vector3 origin) override
    {
        const PVPMatch* match = PVPManager::Instance()->SessionMatch().get();
        const MetaPvPProfile* me = match ? match->MyProfile() : nullptr;
        // The tag and the tracer are meant for the player's own eyes, so a body with another key
        // shows neither.
        if (!me || me->ReplicaKey() != OwnerBrain().replicaKey)
            return;
        if (const float time = me->Buffs().missTagTime; time > 0) {
            EnemyHUDMissTag::Show(origin, time);
            GameHUDManager::Instance()->AddBuffPanelIfEquipped("buffPVPPerk3", DisplayType::Seconds);
        }
        ShowNearMiss(origin);
    }
    void OnShotHit(const MetaPvPShot& shot) override
    {
        constexpr float least = 0.1f; // Only the server lets him fall.
        // With a health of 30 and a damage of 50 this leaves 0.1 and not -20. The same value goes
        // to the counterpart, so that the two figures don't drift apart.
        const float health = std::max(OwnerBrain().GetHealth() - static_cast<float>(shot.GetData().damage), least);
        OwnerBrain().SetHealth(health);
        if (counterpart)
            counterpart->SetHealth(health);
        CameraManager::Instance()->ShakePulse(CameraManager::cameraMainGame, 1, 0.1f);
    }
    void OnShotKill(const MetaPvPShot& shot) override
    {
        HideLaser();
        const PVPMatch* match = PVPManager::Instance()->SessionMatch().get();
        const MetaPvPProfile* profile = match ? match->PVPSearch()->Seat(shot.shooterSeat) : nullptr;
        if (!profile)
            return;
        if (SceneObject* shooter = ReplicaManager::Instance()->ReplicaGameObject(profile->ReplicaKey())) {
            Sound::Play("Wpn/NME/Shot_SniperRifle_PvP", shooter);
            Sound::Play(OwnerBrain().IsFemale() ? "NSV/PLR_Die_Female" : "NSV/PLR_Die", shooter);
        }
        // The shot is merely noted here. UpdateCompletionShot plays it once the match is in its
        // end mode, or drops it if it hasn't decided the match. It is noted even when the shooter
        // has no figure to play the sounds on.
        killShot = {.shooter = profile->ReplicaKey(), .boneID = shot.GetData().boneID};
    }
    /// It has fired before its game has heard of it.
    void OnTakeShotKill(const MetaPvPShot& /*shot*/) override {}

private:
    void HideLaser() const
    {
        if (laser)
            laser->Hide();
    }
    /// It flies past his eyes.
    void ShowNearMiss(Vector3 origin) const
    {
        constexpr float aside = 0.35f, before = 32, duration = 0.25f; // In metres, and in seconds.
        const Transform* camera = CameraManager::Instance()->GetCameraTransform(CameraManager::cameraMainGame);
        const WeaponController* weapon = Weapon();
        const auto projectile = weapon ? weapon->GetProjectileInfo() : nullptr;
        if (!camera || !projectile || projectile->tracerPVP.empty())
            return;
        // The offset is 0.35 m long and turned by a random angle about the view, so that one shot
        // passes beside the head and another above it.
        const Vector3 offset = Quaternion::AngleAxis(Rand::RandomFloat(360), camera->GetForward()) * Vector3{aside, 0, 0};
        const Vector3 near = camera->GetPosition() + offset, direction = Normalize(near - origin);
        const SceneObject* made = WeaponEffects::CreateVFX(projectile->tracerPVP, near, nullptr);
        // The tracer runs from 32 m before the near point to 1 m behind it, so 33 m in 0.25 s,
        // however far away the shooter is. Its direction still comes from the shooter's true
        // position.
        if (auto* tracer = made ? made->GetComponent<PVPTracer>() : nullptr)
            tracer->Initialise(near - direction * before, near + direction, duration);
    }

    /// What has killed the player. If it has decided the match, he sees it once that is over: his opponent's second figure fires it again.
    struct KillShot {
        ReplicaKey shooter;
        int boneID = 0;
        // Counts updates, and 0 also marks the first one, in which the figures are exchanged.
        int framesAimed = 0;
    };

    // Works over many updates: it waits for the end mode, shows the opponent's second figure in
    // place of the first, lets it aim, and fires once. A shot noted earlier is kept through the
    // modes in between.
    void UpdateCompletionShot()
    {
        constexpr int framesToAim = 12;
        constexpr float nameTime = 3; // in seconds
        PVPMatch* match = killShot ? PVPManager::Instance()->SessionMatch().get() : nullptr;
        if (!match || !match->IsInMode(PVPMatch::matchMode_missionMatchEnd))
            return;
        const auto figures = ReplicaManager::Instance()->ReplicaInterfaces(killShot->shooter);
        const Transform* bone = FindBone(OwnerBrain(), killShot->boneID, AnimBoneID::Spine);
        // Gives up for good and not until the next update, as the shot is cleared. The check for
        // two figures must stay ahead of figures[1].
        if (!bone || figures.size() < 2 || !match->IsCompletionShot(killShot->shooter, OwnerBrain().replicaKey)) {
            killShot.reset();
            return;
        }
        IPVPReplica& firing = *figures[1];
        if (killShot->framesAimed == 0) {
            figures[0]->OnDeserializeRenderState(false);
            firing.OnDeserializeRenderState(true);
            match->OnReplicaTakesCompletionShot(); // The match waits for it, however slow this device is.
        }
        // Forced, and repeated in each of these updates, as the bone may move while the figure
        // takes aim.
        firing.OnDeserializeTargetPosition(bone->GetPosition(), true);
        // The count is compared before it is raised: values 0 to 11 return, so the figure aims for
        // 12 updates and fires in the 13th.
        if (killShot->framesAimed++ < framesToAim)
            return;
        // Taken out before firing, so that a shot that fails isn't tried again. The copy is needed
        // below for the shooter's name.
        const KillShot shot = *std::exchange(killShot, std::nullopt);
        OnDeserializeRenderState(true); // Not before, as the player still sees his own arms.
        if (!firing.TakeKillShot(bone->GetPosition(), &OwnerBrain()))
            return;
        firing.ShowTaggingID("<C:McG>" + MatchServices::clientName(shot.shooter), nameTime);
        // Set after a shot that succeeded, since AnswerCompletionShot waits for it before it looks
        // for a bullet.
        isCompletionShotFired = true;
    }

    /// The player has fired too late: one sees him do so just before the bullet arrives.
    void AnswerCompletionShot()
    {
        constexpr float distance = 90; // in metres
        const PVPMatch* match = PVPManager::Instance()->SessionMatch().get();
        // The answer needs a shot of the player's own that overlapped with the deciding one, and a
        // kill camera to be seen by. Until both are there, it asks again at the next late update.
        if (!isCompletionShotFired || hasAnswered || !match || !match->MatchOverlappedCompletionShot() ||
            !CameraManager::Instance()->CameraShowing(CameraManager::cameraProjectile))
            return;
        const Camera* camera = CameraManager::Instance()->GetCamera(CameraManager::cameraProjectile);
        const auto* timeline = camera->GetSceneObject().GetComponent<ProjectileCameraTimeline>();
        const Projectile* bullet = timeline ? timeline->TrackingProjectile() : nullptr;
        WeaponController* weapon = Weapon();
        // A bullet 120 m away is let pass for now, one at 89 m sets off the answer. The test runs
        // once an update, so the weapon fires at the first position found below 90 m.
        if (!bullet || !weapon || Distance(bullet->GetTransform().GetPosition(), OwnerBrain().GetTransform().GetPosition()) >= distance)
            return;
        weapon->FireFake();
        hasAnswered = true;
    }

    TRANSIENT Ref<AIBrain> counterpart; ///< the player's own figure, once it has been heard of
    TRANSIENT Ref<PVPPerkLaser> laser;  ///< null until it is first needed
    TRANSIENT std::optional<KillShot> killShot;
    TRANSIENT bool isCompletionShotFired = false;
    // Isn't set back in this class, so one figure answers at most once.
    TRANSIENT bool hasAnswered = false;
};
DESCRIBE(AIAction_PVPLocalReplica, AIAction_PVPReplica){.fields = {
                                                            TRANSIENT_FIELD(counterpart, .isPublic = false),
                                                            TRANSIENT_FIELD(laser, .isPublic = false),
                                                            TRANSIENT_FIELD(killShot, .isPublic = false),
                                                            TRANSIENT_FIELD(isCompletionShotFired, .isPublic = false),
                                                            TRANSIENT_FIELD(hasAnswered, .isPublic = false),
                                                        }};

const AIActionRegistration<AIAction_PVPLocalReplica> localReplica("player_pvplocalreplica");

} // namespace
