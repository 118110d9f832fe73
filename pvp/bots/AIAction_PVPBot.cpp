/*
 * Turns the figure in an empty seat, or a decoy, by drawing points in the level and swinging a
 * look towards them. A sweep holds one such swing: TurnTo() begins it, Turn() moves it on with
 * each call and drops it at its end, and then the next point comes out of the pool. For a lesson's
 * bot there is another choice of points, and at level 2 a single deadly shot. The bot's angles are
 * replicated after the looking around; a decoy sends none, and ends when the match says that its
 * time is up.
 */
#include "pvp/bots/AIAction_PVPBot.h"

#include "ai/brain/AIBrain.h"
#include "core/Helper.h"
#include "core/Layers.h"
#include "core/Rand.h"
#include "engine/Time.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "missions/scenario/ScenarioManager.h"
#include "pvp/PVPManager.h"
#include "pvp/match/PVPMatch.h"
#include "pvp/replicas/ReplicaManager.h"
#include "world/characters/CharController.h"
#include "world/characters/CharacterAvatarRoot.h"
#include "world/characters/CharacterSkinInstance.h"
#include "world/player/PlayerController.h"
#include "world/weapons/HitInfo.h"

namespace
{

const AIActionRegistration<AIAction_PVPBot> bot("player_pvpbot");
const AIActionRegistration<AIAction_PVPDecoy> decoy("player_pvpdecoy");

// The pool must hold something, as there is nothing to take from an empty one; both callers see to
// that. What is drawn leaves the pool, so no entry comes twice before a refill.
Vector3 TakeRandom(std::vector<Vector3>& pool)
{
    const auto drawn = pool.begin() + Rand::RandomInt(static_cast<std::int32_t>(pool.size()));
    const Vector3 point = *drawn;
    pool.erase(drawn);
    return point;
}

} // namespace

void AIAction_PVPBot::InitialiseAction()
{
    // An action that starts anew draws another wait, and may shoot again.
    shotWait.reset();
    numShots = 0;
    if (CharController* figure = OwnerBrain().OwnerChar())
        figure->SetSkinAndWeaponRenderState(false, false, true);
}

void AIAction_PVPBot::PostCharacterSetup()
{
    constexpr int ignoredByShots = 2; // The layer.
    const CharacterSkinInstance* skin = OwnerBrain().GetSkin();
    if (CharacterAvatarRoot* avatar = skin ? skin->AvatarRoot() : nullptr) {
        avatar->GetSceneObject().SetActive(false);
        Helper::SetLayer(avatar->GetSceneObject(), ignoredByShots, -1, true);
    }
}

void AIAction_PVPBot::BrainAwakeUpdate()
{
    const PVPMatch* match = PVPManager::Instance()->SessionMatch().get();
    const int level = PVPManager::Instance()->TutorialBotLevel();
    if (match && level >= 0)
        UpdateTutorialBot(level, *match);
    else
        UpdateTargeting();
    UpdateTargeting();
    const Vector3 angles = look.GetEuler();
    ReplicateTargetLook({angles.x, angles.y});
}

// ---- Where he looks

void AIAction_PVPBot::TurnTo(Vector3 point, float seconds)
{
    // From the look that he has now, not from the last target, so that he never jumps.
    sweep = {.source = look, .target = Quaternion::LookRotation(point - OwnerBrain().GetTransform().GetPosition()), .duration = seconds};
}

void AIAction_PVPBot::Turn()
{
    constexpr float turning = 0.95f; // Of the time. Then he rests.
    if (!sweep)
        return;
    // A sweep of 4 seconds divides by 3.8: the ratio reaches 1 after 3.8 seconds, and is above it
    // for the last 0.2.
    look = Slerp(sweep->source, sweep->target, sweep->time / (sweep->duration * turning));
    sweep->time += Time::delta;
    if (sweep->time >= sweep->duration)
        sweep.reset();
}

void AIAction_PVPBot::UpdateTargeting()
{
    if (!sweep) {
        const ScenarioManager* scenario = ScenarioManager::Instance();
        // Gathered once and then kept: the places of team 0, except the one from which he himself
        // comes.
        if (points.empty() && scenario)
            for (const auto& place : scenario->playerSpawners)
                if (place->teamID == 0 && place != OwnerBrain().MarkUpSpawner())
                    points.push_back(place->markUpPos);
        // Three places give three sweeps in random order before the pool is filled again.
        if (pool.empty())
            pool = points;
        if (!pool.empty()) // Otherwise he looks where he has looked.
            TurnTo(TakeRandom(pool), 2 + Rand::RandomFloat(1, 2));
    }
    Turn();
}

// ---- In a lesson

void AIAction_PVPBot::UpdateTutorialBot(int level, const PVPMatch& match)
{
    constexpr int highest = 2, shootingRound = 2;
    UpdateTutorialTargeting(level == highest && match.MatchRound() == shootingRound);
    if (level == highest)
        UpdateTutorialBotL2(match);
}

void AIAction_PVPBot::UpdateTutorialTargeting(bool targetsPlayer)
{
    constexpr float farAway = 50; // in metres
    PlayerController* player = PlayerController::GetActivePlayer();
    if (!player)
        return;
    if (!sweep) {
        const ScenarioManager* scenario = ScenarioManager::Instance();
        // Two copies, since a single point would never fill the pool below: one becomes
        // firstPoint, the other is what he turns to.
        if (points.empty() && targetsPlayer)
            points.assign(2, player->GetHeadPos());
        else if (points.empty() && scenario)
            for (const auto& place : scenario->playerSpawners)
                if (place->teamID == 0 && Distance(place->markUpPos, player->GetGameRootPos()) > farAway)
                    points.push_back(place->markUpPos);
        // The first draw only sets firstPoint, so another must be left to turn to. With fewer than
        // two points he keeps his look.
        if (pool.empty() && points.size() > 1) {
            pool = points;
            firstPoint = TakeRandom(pool);
        }
        if (!pool.empty()) {
            // The nearest to firstPoint come first, and one of the first two is taken, so he
            // searches outwards from there. With one left, the remainder makes the index 0.
            std::ranges::stable_sort(pool, {}, [this](Vector3 point) { return Distance(point, firstPoint); });
            const auto next = pool.begin() + Rand::RandomInt(2) % std::ssize(pool);
            TurnTo(*next, 1);
            pool.erase(next);
        }
    }
    Turn();
}

void AIAction_PVPBot::UpdateTutorialBotL2(const PVPMatch& match)
{
    constexpr int shootingRound = 2;
    constexpr float closeAim = 2.5f; // in metres
    // Drawn once, from 15 to 18 seconds, and kept until the action starts anew.
    if (!shotWait)
        shotWait = static_cast<float>(15 + Rand::RandomInt(4));
    PlayerController* player = PlayerController::GetActivePlayer();
    const AIBrain* victim = player ? player->GetAIBrain() : nullptr;
    CharController* figure = OwnerBrain().OwnerChar();
    if (!victim || !figure || numShots > 0 || match.MatchRound() != shootingRound || !match.MatchPlayModeActive())
        return;
    const std::optional<Ray> aim = player->GetAimRay();
    // Taking away the part along the aim leaves the distance from his head to the line of fire. A
    // head at (1, 2, 100) from the origin, with the aim along z, leaves (1, 2, 0): about 2.2
    // metres, so he is aimed at.
    const Vector3 head = aim ? figure->GetHeadPos() - aim->origin : Vector3();
    const bool isAimedAt = aim && Length(head - Project(head, aim->direction)) < closeAim;
    // The seconds left are negative once the intro is over. With a wait of 16 he shoots at -16, or
    // sooner if the player aims at him.
    if (-match.Times().GetSecondsLeft(MatchTime::IntroEnd) < *shotWait && !isAimedAt)
        return;
    ReplicaManager::Instance()->Replicate(&IReplicator::ReplicateShot, OwnerBrain().replicaKey, victim->replicaKey, MetaPvPShotType::Kill,
                                          PvPShotData());
    ++numShots;
}

// ---- Decoys

void AIAction_PVPDecoy::InitialiseAction()
{
    // This must come first: it switches off what the next call switches on again for the decoy.
    AIAction_PVPBot::InitialiseAction();
    if (CharController* figure = OwnerBrain().OwnerChar())
        figure->SetSkinAndWeaponRenderState(true, true, true);
}

void AIAction_PVPDecoy::BrainAwakeUpdate()
{
    UpdateTargeting();
    const PVPMatch* match = PVPManager::Instance()->SessionMatch().get();
    // This holds in each frame after the time is up, so the test for death below keeps the action
    // from being hit again once he is dead.
    AIAction* end = match && match->Times().HasDecoyExpired(OwnerBrain().replicaKey) ? OwnerBrain().FindAIAction("hit_decoy") : nullptr;
    if (end && !OwnerBrain().IsDead())
        end->ActionProcessHit(*std::make_shared<HitInfo>());
}

#include "pvp/bots/AIAction_PVPBot.described.h"
