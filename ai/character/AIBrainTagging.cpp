// What the player learns of a brain as he looks at it, and what it tells the mission besides hits.
#include "ai/brain/AIBrain.h"
#include "cards/kinds/SquadCardDefinition.h"
#include "engine/Time.h"
#include "flow/sessions/MissionCriteria.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "missions/MatchServices.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionInstance.h"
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

bool AIBrain::CanTag() const
{
    // hasHitAction is cleared by ForgetLife, so each life has to earn it anew.
    return canTag && hasHitAction;
}

TagType AIBrain::GetTagType()
{
    // Resolved once and kept until ForceTaggingRefresh. That holds for undefined as well, if there
    // was no mission at the first call.
    if (!resolvedTagType) {
        MissionInstance* mission = MissionManager::Current();
        resolvedTagType = mission ? mission->objectives.ResolveTagType(markupSpawner.get(), GetPlayerSpawn().get()) : TagType::undefined;
    }
    return *resolvedTagType;
}

// The next getter resolves its value anew. References that GetScreenName and GetTaggingID returned
// before this are no longer valid, as they point into the values dropped here.
void AIBrain::ForceTaggingRefresh()
{
    resolvedScreenName.reset();
    resolvedTaggingID.reset();
    resolvedTagType.reset();
}

void AIBrain::AttachHUD(EnemyHUD& hud)
{
    constexpr double longAgo = 300; // So that the scope may rest on it at once.
    enemyHUD = &hud;
    lastScopeOverTime = Time::unscaledTime - longAgo;
}

void AIBrain::DetachHUD()
{
    enemyHUD = nullptr;
}

bool AIBrain::InScopeCoolDownPeriod() const
{
    constexpr double coolDown = 0.25;
    // 0.1 seconds after the last look this is true; after AttachHUD, which sets that look 300
    // seconds back, it is false. Unscaled time keeps the wait the same when the game's time is
    // slowed.
    return Time::unscaledTime - lastScopeOverTime < coolDown;
}

void AIBrain::OnTagBrain(bool tag)
{
    if (enemyHUD)
        enemyHUD->SetTagged(tag, GetTagType());
}

const std::string& AIBrain::GetScreenName()
{
    // An empty name is a result too and is kept, so a brain without one isn't looked up at each
    // call.
    if (!resolvedScreenName) {
        if (IsBuddy() && markupSpawner->buddyID)
            resolvedScreenName = markupSpawner->buddyID->GetName();
        else
            resolvedScreenName = markupSpawner && !markupSpawner->screenName.empty() ? TextManager::Msg(markupSpawner->screenName) : "";
    }
    return *resolvedScreenName;
}

const std::string& AIBrain::GetTaggingID()
{
    if (!resolvedTaggingID) {
        // A tag from the overrides goes before the name of a match's player, and that before the
        // text for the spawner's class: a classID of "sniper" asks for "TX_EnemyTag_sniper".
        if (!overrides.tagID.empty())
            resolvedTaggingID = TextManager::Msg(overrides.tagID);
        else if (const auto player = GetPlayerSpawn())
            resolvedTaggingID = MatchServices::isMatchOn() ? MatchServices::clientName(player->replicaKey) : "";
        else
            resolvedTaggingID = markupSpawner ? TextManager::Msg(fmt::format("TX_EnemyTag_{}", markupSpawner->classID)) : "TAGGING ERROR";
    }
    return *resolvedTaggingID;
}

void AIBrain::OnScopeOver(int /*frame*/, bool zoomed, bool showDontShoot)
{
    if (IsDead() || !enemyHUD)
        return;
    const bool isInMatch = IsInMatch();
    // Broadcast before the check below, so listeners hear of the look even when tagging isn't
    // allowed.
    if (isInMatch)
        MatchServices::scopePassed->Broadcast("scopePassed");
    if (isInMatch && !MatchServices::canTagInMatch())
        return;
    // A screen name takes the place of the tagging text. In a match that text is shown only for
    // those already tagged; elsewhere for anyone.
    if (const std::string& name = GetScreenName(); !name.empty())
        enemyHUD->ShowIDText(name);
    else if (!isInMatch || EnemyTagManager::Instance()->IsTagged(*this))
        GameHUDManager::Instance()->ShowTaggingID(GetTaggingID(), *this);
    // Both the caller and the figure's own overrides must ask for the warning.
    if (showDontShoot && overrides.friendlyWarning)
        GameHUDManager::Instance()->ShowDontShoot();
    // The outline is for matches only, and there only while zoomed in.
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
    // The entry is made of the spawner's ids, so a brain without a spawner can't count towards any
    // criterion.
    if (!mission || !markupSpawner)
        return;
    const MissionCriteria::Entry entry{.state = criterion, .instanceID = markupSpawner->instanceID, .classID = markupSpawner->classID};
    // Passed as a run of one entry, which lives only as long as this call.
    mission->objectives.AddToCriteria({&entry, 1});
}
