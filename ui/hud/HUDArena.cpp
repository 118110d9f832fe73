/*
 * Keeps the arena parts of the HUD in step with the running mission's scorecard. Begin fills the
 * ranking, Update refreshes the scores about once a second and hands them to the rows in each
 * call, and End clears both lists. The scorecard is filled when it's shown and emptied when it's
 * hidden; whether it shows is read back from its element, so there is no flag for it. Scores are
 * brought up to date before they fill a list, as the rows are made from what the mission holds at
 * that moment.
 */
#include "ui/hud/HUDArena.h"

#include "cards/PurchaseItem.h"
#include "engine/NumberText.h"
#include "engine/Time.h"
#include "flow/menus/MenuController.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionInstance.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/hud/UIElementCollection_InGame.h"
#include "ui/hud/XUIInGameControl.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"

using enum UIElement::VisibilityType;

HUDArena::HUDArena(UIElementCollection_InGame& elements)
    : elements(elements), scorecard(*elements.uiStackPanelScorecard), ranking(*elements.uiStackPanelArenaRanking)
{
}

// Also runs for missions that aren't arenas: the kill streak is then collapsed and the respawn
// button loses its earlier callback before the early return.
void HUDArena::Begin(MissionInstance& mission)
{
    constexpr float patience = 1; // in seconds
    isArena = mission.IsArena();
    // The scores are refreshed further down, so the first refresh in Update can wait a full
    // period.
    refreshTime = patience;
    // Stays hidden until the first Update decides between the ranking and the news of buffs.
    elements.uiGridArenaRanking->SetVisibility(Hidden);
    elements.uiElementKillStreak->SetVisibility(isArena ? Visible : Collapsed);
    SetupRespawnNow(TextManager::Msg("TX_INGAME_Button_RespawnNow"), "", {});
    if (!isArena)
        return;
    mission.UpdateMissionScorecard();
    ranking.Fill(*MenuController::uiPrefabs()->prefabPanelArenaRankingEntryItem, mission.scorecard.GetMissionScorecard());
    if (auto* control = elements.uiGridArenaRanking->GetSceneObject().GetComponent<XUIInGameControl>())
        control->RebakeAlpha();
}

void HUDArena::End()
{
    isArena = false;
    scorecard.Clear();
    ranking.Clear();
}

void HUDArena::Update(bool hasBuffNews)
{
    constexpr float refreshPeriod = 1; // in seconds
    MissionInstance* mission = MissionManager::Current();
    if (!mission)
        return;
    // Stands before the arena check, so a visible scorecard is kept up to date in other missions
    // too.
    if (IsScorecardVisible())
        scorecard.Update(mission->scorecard.GetMissionScorecard());
    if (!isArena)
        return;
    elements.uiGridArenaRanking->SetVisibility(hasBuffNews ? Hidden : Visible);
    refreshTime -= Time::delta;
    // The time overrun is dropped: with 0.03 left and a frame of 0.05, the timer goes from -0.02
    // back to 1, not to 0.98. A long frame thus brings one refresh, not several.
    if (refreshTime < 0) {
        refreshTime = refreshPeriod;
        mission->UpdateMissionScorecard();
    }
    ranking.Update(mission->scorecard.GetMissionScorecard());
    ShowSpree(*mission);
}

void HUDArena::ShowSpree(const MissionInstance& mission)
{
    const MissionInstance::KillingSpreeInfo spree = mission.GetKillingSpreeInfo();
    // The text is formatted only when the level changes. The field starts at -1, so a first level
    // of 0 is written as well.
    if (std::exchange(spreeLevel, spree.level) != spree.level)
        elements.uiTextBlockKillStreakValue->SetText(FormatNumber(spree.level));
    elements.uiTextBlockKillStreakMax->SetVisibility(spree.maxedOut && spree.level > 0 ? Visible : Collapsed);
}

// ---- The scorecard

void HUDArena::ShowScorecard(bool finalScores)
{
    elements.uiElementScorecard->SetVisibility(Visible);
    elements.uiElementScorecardRespawn->SetVisibility(finalScores ? Collapsed : Visible);
    elements.uiTextBlockScorecardTitle->SetText(
        TextManager::Msg(finalScores ? "TX_INGAME_Complete_Title_Arena" : "TX_INGAME_Scorecard_WaitingToRespawn"));
    // Without a mission the title and the frame still show, but no rows are filled in.
    if (MissionInstance* mission = MissionManager::Current()) {
        mission->UpdateMissionScorecard();
        scorecard.Fill(*MenuController::uiPrefabs()->prefabPanelScorecardEntryItem, mission->scorecard.GetMissionScorecard());
    }
}

void HUDArena::HideScorecard()
{
    elements.uiElementScorecard->SetVisibility(Hidden);
    scorecard.Clear();
}

bool HUDArena::IsScorecardVisible() const
{
    return elements.uiElementScorecard->GetVisibility() == Visible;
}

void HUDArena::ShowRespawnTimer(std::string_view text, float progress, Color background, Color foreground)
{
    // Leaves the text block alone while the text stays the same, for instance when only the
    // progress moves.
    if (elements.uiTextBlockScorecardRespawnTimer->GetText() != text)
        elements.uiTextBlockScorecardRespawnTimer->SetText(std::string(text));
    elements.uiImageScorecardRespawnTimerProgress->SetFillAmount(progress);
    elements.uiImageScorecardRespawnTimerProgress->SetVertexColour(foreground);
    elements.uiImageScorecardRespawnTimerIcon->SetVertexColour(background);
}

XUIPurchaseButton& HUDArena::SetupRespawnNow(std::string_view text, std::string_view purchaseID, Callback<void()> clicked)
{
    XUIPurchaseButton& button = *elements.buttonScorecardRespawnNow;
    const PurchaseItem* item = MetaPurchaseManager::GetPurchaseItem(purchaseID);
    // Show is called only for an item that was found, and its answer decides too: if either fails,
    // the button is hidden and its label blank. The callback is replaced in both cases, and the
    // caller gets the button even if it's hidden.
    const bool isForSale = item && button.Show({.cost = std::string(item->Commodity())});
    button.onClick = std::move(clicked);
    button.GetSceneObject().RequireComponent<UIElement>().SetVisibility(isForSale ? Visible : Hidden);
    elements.uiTextBlockScorecardRespawnNow->SetText(isForSale ? std::string(text) : "");
    return button;
}

void HUDArena::ShowKillStreak(int killStreak, float multiplier)
{
    elements.uiTextBlockScorecardKillStreakValue->SetText(FormatNumber(killStreak));
    // A multiplier of 1 or less gives no tip; 1.5 puts the formatted number in place of <VALUE>.
    elements.uiTextBlockScorecardKillStreakTip->SetText(
        multiplier > 1 ? TextManager::Msg("TX_INGAME_KillStreak_Tip", {{"<VALUE>", FormatFPNumber(multiplier)}}) : "");
}
