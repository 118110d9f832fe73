#include "ui/hud/GameHUDManager.h"

void GameHUDManager::OnCreatePlayer(AIAction_Player& /*player*/) {}

void GameHUDManager::OnReleasePlayer() {}

bool GameHUDManager::OnTouchDetectWeapon(std::string_view /*weapon*/)
{
    return false;
}

void GameHUDManager::ShowHealth(float /*fraction*/) {}

void GameHUDManager::SetClipInfoText(int /*bulletsInClip*/, int /*clipSize*/, bool /*isEndless*/) {}

void GameHUDManager::ShowReload(bool /*show*/) {}

void GameHUDManager::ShowReloadProgress(float /*progress*/) {}

HUD_ZoomSlider* GameHUDManager::HUDZoomSlider()
{
    return nullptr;
}

XUIInGamePowerUpButton* GameHUDManager::GetPowerupButton(PowerUpType /*type*/)
{
    return nullptr;
}

bool GameHUDManager::IsPowerupActive(PowerUpType /*type*/, bool /*start*/)
{
    return false;
}

bool GameHUDManager::HasScreen()
{
    return false;
}

bool GameHUDManager::IsHUDVisible()
{
    return false;
}

bool GameHUDManager::GetHUDFireVisible()
{
    return false;
}

bool GameHUDManager::GetReloadVisible()
{
    return false;
}

bool GameHUDManager::GetHUDZoomVisible()
{
    return false;
}

bool GameHUDManager::GetHUDThermalVisible()
{
    return false;
}

bool GameHUDManager::GetPowerUpVisible(PowerUpType /*type*/)
{
    return false;
}

bool GameHUDManager::IsChatterShowing()
{
    return false;
}

bool GameHUDManager::IsScorecardShowing(bool /*finalScores*/)
{
    return false;
}

void GameHUDManager::ShowThermalTimer(bool /*show*/) {}

void GameHUDManager::ShowWeapons(bool /*show*/) {}

void GameHUDManager::ShowPowerUps(bool /*show*/) {}

void GameHUDManager::ShowChatter(bool /*show*/) {}

void GameHUDManager::ShowAllButChatter(bool /*show*/) {}

void GameHUDManager::SetInitialHUDState(bool /*show*/) {}

void GameHUDManager::ShowGlobalFader(float /*alpha*/) {}

void GameHUDManager::SetCutsceneElementVisibility(bool /*fullscreen*/, bool /*skipPrompt*/, bool /*flipped*/) {}

void GameHUDManager::OnShowProjectileCamera(Projectile* /*projectile*/, AIBrain* /*target*/) {}

void GameHUDManager::OnHideProjectileCamera() {}

void GameHUDManager::AttachEnemyHUD(AIBrain& /*brain*/, Transform& /*at*/, Vector3 /*offset*/) {}

void GameHUDManager::DetachEnemyHUD(AIBrain& /*brain*/) {}

void GameHUDManager::ShowTaggingID(std::string_view /*text*/, AIBrain& /*brain*/) {}

void GameHUDManager::ShowDontShoot() {}

void GameHUDManager::AddScoringMessage(std::string_view /*message*/) {}

void GameHUDManager::DoMissionChatter(std::string_view /*message*/, float /*holdTime*/, float /*postHoldTime*/) {}

void GameHUDManager::TriggerEnemySurvived(std::string_view /*message*/) {}

void GameHUDManager::ShowKillingSpree(std::string_view /*text*/) {}

void GameHUDManager::AddBuffPanelIfEquipped(std::string_view /*buffID*/, DisplayType /*type*/) {}

void GameHUDManager::ShowRewardBuffs() {}

void GameHUDManager::OnObjectiveCriteriaChanged(MissionInstance& /*mission*/, bool /*setup*/) {}

void GameHUDManager::UpdateAlerts(float /*alertTimer*/) {}

void GameHUDManager::AddKillMedalsToQueue(int /*killMedals*/) {}

void GameHUDManager::UpdateRaidBossDamage() {}

void GameHUDManager::ShowSnipedHUD(std::string_view /*text*/, bool /*delay*/, bool /*canEndMission*/) {}

void GameHUDManager::ShowScorecardHUD(bool /*finalScores*/) {}

void GameHUDManager::HideScorecardHUD(bool /*finalScores*/) {}

void GameHUDManager::ShowRespawnTimerProgress(std::string_view /*text*/, float /*progress*/, Color /*background*/, Color /*foreground*/) {}

// NOLINTBEGIN(performance-unnecessary-value-param)
XUIPurchaseButton* GameHUDManager::SetupRespawnNowButton(std::string_view /*text*/, std::string_view /*purchaseID*/,
                                                         Callback<void()> /*clicked*/)
{
    return nullptr;
}
// NOLINTEND(performance-unnecessary-value-param)

void GameHUDManager::SetupRespawnKillStreak(int /*killStreak*/, float /*multiplier*/) {}

void GameHUDManager::ShowPauseHUD(bool /*show*/) {}

void GameHUDManager::HideServerWaitDialog() {}

Task<> GameHUDManager::WaitForMissionEndHUD(float /*overrideTime*/)
{
    co_return;
}

bool GameHUDManager::ProcessEvent(std::string_view /*event*/)
{
    return false;
}

bool GameHUDManager::IsWaitingOnEvent(std::string_view /*event*/)
{
    return false;
}

bool GameHUDManager::IsWaitingForContinue()
{
    return false;
}

#include "ui/hud/GameHUDManager.described.h"
