/*
 * Answers where a brain comes from, whose side it is on and what the player may read about it.
 * Most answers come from the spawner in its marker, which may be null, so the methods fall back to
 * an empty text, a null or a default. Screen name, tagging id and tag type are worked out on first
 * request and then kept until ForceTaggingRefresh drops them. OnScopeOver draws on these to fill
 * the HUD, under stricter rules in a match against other players. Messages to the level's script
 * and mission criteria also go out by way of the spawner.
 */
#include "ai/character/BrainMarker.h"

#include "ai/brain/AIBrain.h"
#include "ai/character/BrainHealth.h"
#include "ai/character/BrainOverrides.h"
#include "ai/hits/AIAction_CivilianToAlien.h"
#include "cards/kinds/SquadCardDefinition.h"
#include "engine/Time.h"
#include "flow/sessions/MissionCriteria.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "levelscript/messages/Messager.h"
#include "missions/MatchServices.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionInstance.h"
#include "missions/scenario/ScenarioManager.h"
#include "ui/hud/EnemyHUD.h"
#include "ui/hud/EnemyTagManager.h"
#include "ui/hud/GameHUDManager.h"
#include "ui/text/TextManager.h"
#include "world/characters/CharacterSkinInstance.h"
#include "world/weapons/HitInfo.h"
#include "world/weapons/ProjectileCore.h"
#include "world/weapons/WeaponController.h"

namespace
{

bool IsInMatch()
{
    const MissionInstance* mission = MissionManager::Current();
    return mission && mission->IsPVP();
}

} // namespace

// ---- Its spawn point

const std::shared_ptr<SMk_Spawn>& AIBrain::MarkUpSpawner() const
{
    return marker->spawner;
}

MarkUpOwner* AIBrain::GetMarkUpOwner() const
{
    return GetSceneObject().GetComponent<MarkUpOwner>();
}

void AIBrain::CleanUpMarkUps()
{
    if (MarkUpOwner* owner = GetMarkUpOwner())
        owner->ReleaseMarkups();
}

std::string AIBrain::GetMarkUpID() const
{
    return marker->spawner ? marker->spawner->markupID : std::string();
}

MarkUp* AIBrain::GetMarkUp() const
{
    return marker->spawner ? marker->spawner->MarkUpVal() : nullptr;
}

// The message is dropped silently if there is no spawner, no markup or no Messager beside it.
void AIBrain::SendToMarkUp(std::string_view message)
{
    MarkUp* markup = GetMarkUp();
    if (auto* messager = markup ? markup->GetSceneObject().GetComponent<Messager>() : nullptr)
        messager->MessageSend(message);
}

void AIBrain::TellDeath()
{
    // The flag is set even if nobody receives the message, so it isn't sent again later.
    // SetFullHealth doesn't clear it, unlike hasDied and isDeathReported.
    if (!std::exchange(health->isDeathTold, true))
        SendToMarkUp("DEATH");
}

std::shared_ptr<SMk_Player> AIBrain::GetPlayerSpawn() const
{
    ScenarioManager* scenario = ScenarioManager::Instance();
    return scenario ? scenario->FindPlayerSpawn(GetMarkUp()) : nullptr;
}

// ---- Whose side it is on

bool AIBrain::IsPlayer() const
{
    return weaponOwnerType == WeaponOwner::Player;
}

bool AIBrain::IsBuddy() const
{
    return marker->spawner && marker->spawner->IsBuddy();
}

bool AIBrain::IsDestructible() const
{
    return FindAIAction("destructible");
}

// Not const, since GetTagType may have to work out its answer and store it. The two parameters let
// the spawner veto: by its friendly flag, or by the class "friendly". Without a spawner there is
// no veto, and isEnemy and the tag type decide alone.
bool AIBrain::IsEnemy(bool spawnClassCheck, bool spawnFriendlyFlagCheck)
{
    if (!isEnemy || GetTagType() == TagType::unknown)
        return false;
    return !marker->spawner ||
           !((spawnFriendlyFlagCheck && marker->spawner->isFriendly) || (spawnClassCheck && marker->spawner->classID == "friendly"));
}

void AIBrain::RemoveDisguise()
{
    auto* alien = FindAction<AIAction_CivilianToAlien>();
    // Without that action isDisguised stays as it is, too.
    if (!alien)
        return;
    alien->DisguiseCompromised();
    isDisguised = false;
}

// ---- What the player learns as he looks at it

float AIBrain::TagTime() const
{
    return marker->tagTime;
}

bool AIBrain::CanTag() const
{
    return marker->canTag && hasHitAction;
}

TagType AIBrain::GetTagType()
{
    // The optional marks what hasn't been worked out yet. If there is no mission at the first
    // request, undefined is kept as well, and a mission that starts later changes nothing until
    // ForceTaggingRefresh.
    if (!marker->tagType) {
        MissionInstance* mission = MissionManager::Current();
        marker->tagType = mission ? mission->objectives.ResolveTagType(marker->spawner.get(), GetPlayerSpawn().get()) : TagType::undefined;
    }
    return *marker->tagType;
}

// Needed after a change to the spawner, to the overridden tag id or to the mission's objectives;
// otherwise the getters go on returning their old answers.
void AIBrain::ForceTaggingRefresh()
{
    marker->screenName.reset();
    marker->taggingID.reset();
    marker->tagType.reset();
}

void AIBrain::AttachHUD(EnemyHUD& hud)
{
    constexpr double longAgo = 300; // So that the scope may rest on it at once.
    marker->hud = &hud;
    marker->lastScopeOverTime = Time::unscaledTime - longAgo;
}

void AIBrain::DetachHUD()
{
    marker->hud = nullptr;
}

bool AIBrain::InScopeCoolDownPeriod() const
{
    constexpr double coolDown = 0.25;
    // Measured in unscaled time, so slow motion doesn't stretch it. If the scope last passed at
    // 10.0, this holds at 10.2 and no longer at 10.25.
    return Time::unscaledTime - marker->lastScopeOverTime < coolDown;
}

void AIBrain::OnTagBrain(bool tag)
{
    if (marker->hud)
        marker->hud->SetTagged(tag, GetTagType());
}

const std::string& AIBrain::GetScreenName()
{
    if (!marker->screenName) {
        // IsBuddy() is true only with a spawner, so buddyID can be read without another check for
        // null.
        if (IsBuddy() && marker->spawner->buddyID)
            marker->screenName = marker->spawner->buddyID->GetName();
        else
            marker->screenName =
                marker->spawner && !marker->spawner->screenName.empty() ? TextManager::Msg(marker->spawner->screenName) : "";
    }
    return *marker->screenName;
}

const std::string& AIBrain::GetTaggingID()
{
    if (!marker->taggingID) {
        // The first source that applies wins: the brain's own override, then a player's name, then
        // its class. A spawner of class "friendly" gives the key "TX_EnemyTag_friendly". For a
        // player outside a running match the id is empty, and it stays so until the next refresh.
        if (!overrides->tagID.empty())
            marker->taggingID = TextManager::Msg(overrides->tagID);
        else if (const auto player = GetPlayerSpawn())
            marker->taggingID = MatchServices::isMatchOn() ? MatchServices::clientName(player->replicaKey) : "";
        else
            marker->taggingID =
                marker->spawner ? TextManager::Msg(fmt::format("TX_EnemyTag_{}", marker->spawner->classID)) : "TAGGING ERROR";
    }
    return *marker->taggingID;
}

void AIBrain::OnScopeOver(int /*frame*/, bool zoomed, bool showDontShoot)
{
    if (IsDead() || !marker->hud)
        return;
    const bool isInMatch = IsInMatch();
    // Sent before the check on tagging, so listeners hear of it even in a match that forbids tags.
    if (isInMatch)
        MatchServices::scopePassed->Broadcast("scopePassed");
    if (isInMatch && !MatchServices::canTagInMatch())
        return;
    // A screen name goes on the brain's own HUD. Without one, the tagging id is shown, but in a
    // match only for a brain that is already tagged, so that merely looking at a player doesn't
    // reveal him.
    if (const std::string& name = GetScreenName(); !name.empty())
        marker->hud->ShowIDText(name);
    else if (!isInMatch || EnemyTagManager::Instance()->IsTagged(*this))
        GameHUDManager::Instance()->ShowTaggingID(GetTaggingID(), *this);
    if (showDontShoot && overrides->friendlyWarning)
        GameHUDManager::Instance()->ShowDontShoot();
    // The outline needs a zoomed scope and is left out in matches altogether.
    CharacterSkinInstance* skin = isInMatch || !zoomed ? nullptr : GetSkin();
    if (skin) {
        skin->outlineColor = EnemyHUD::TagColorFromTagType(GetTagType());
        skin->ShowOutline(true);
    }
}

// ---- Criteria

void AIBrain::UpdateCriteriaExit()
{
    UpdateCriteriaCustom(MissionCriteria::criteriaState_exit);
}

void AIBrain::UpdateCriteriaCustom(std::string_view criterion)
{
    MissionInstance* mission = MissionManager::Current();
    // The entry identifies the brain by its spawner's instance and class, so without a spawner
    // there is nothing to count.
    if (!mission || !marker->spawner)
        return;
    const MissionCriteria::Entry entry{.state = criterion, .instanceID = marker->spawner->instanceID, .classID = marker->spawner->classID};
    mission->objectives.AddToCriteria({&entry, 1});
}

#include "ai/character/BrainMarker.described.h"
