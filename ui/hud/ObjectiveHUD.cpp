/*
 * Decides which of several texts holds one shared text block. Refresh turns the mission's state
 * into stored texts with news flags, Update spends those flags one at a time, and ShowTime writes
 * the clock into the same block. In Update a survived message comes first, then the first
 * objective, then the others. The timeouts keep one text from replacing another too early, and
 * they count down only in Update.
 */
#include "ui/hud/ObjectiveHUD.h"

#include "engine/Time.h"
#include "missions/play/MissionInstance.h"
#include "ui/hud/UIElementCollection_InGame.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/render/text/UITextTyper.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"

namespace
{

constexpr float newsTime = 3, survivedTime = 5; ///< in seconds

/// Types the text.
void Announce(UIElementCollection_InGame& elements, const std::string& text)
{
    // ShowTime leaves another spacing on the same block, so each announcement has to set it back.
    elements.uiTextBlock_Objective->SetFontSpacing(UIFont::FontSpacing::Native);
    elements.uiTextBlock_Objective->SetText(text);
    UITextTyper::UseTyper(*elements.uiTextBlock_Objective, true, true);
}

} // namespace

void ObjectiveHUD::Refresh(UIElementCollection_InGame* elements, MissionInstance& mission, bool setup)
{
    // The reset also clears survivedTimeout; otherwise Update below could return before it shows
    // the first objective.
    if (setup)
        *this = {};
    // Time alone doesn't change the texts, but makes objectives fail.
    if (countsVersion != mission.objectives.GetCountsVersion() || language != TextManager::GetLanguage())
        RefreshTexts(mission, setup);
    // This comes after RefreshTexts so that the failure text replaces a fresh one; hasFailed then
    // keeps later refreshes from overwriting it.
    if (const int failed = mission.objectives.TestFailedSecondaries(setup); failed >= 0)
        objectives[failed] = {.text = UIPalette::Expand(TextManager::Msg("TX_INGAME_ObjectiveFailed",
                                                                         {{"<value>", mission.objectives.ResolvedObjectiveText(failed)}})),
                              .isNews = true,
                              .hasFailed = true};
    if (setup)
        Update(elements, true);
}

void ObjectiveHUD::RefreshTexts(MissionInstance& mission, bool setup)
{
    countsVersion = mission.objectives.GetCountsVersion();
    language = TextManager::GetLanguage();
    for (int i = 0; i < count; ++i) {
        Objective& objective = objectives[i];
        if (objective.hasFailed) // As it says already.
            continue;
        std::string text = mission.IsArena() ? "" : mission.objectives.ResolvedObjectiveText(i);
        if (!text.empty())
            text = UIPalette::Expand(i == 0 ? TextManager::Msg("TX_INGAME_PrimaryObjective", {{"<value>", text}}) : "<C:Sec>" + text);
        if (text == objective.text)
            continue;
        objective.text = std::move(text);
        objective.isNews = !setup || i == 0;
    }
}

void ObjectiveHUD::ShowEnemySurvived(std::string_view message)
{
    survivedMessage = message.empty() ? "TX_INGAME_EnemySurvived" : message;
    survivedTimeout = survivedTime;
}

void ObjectiveHUD::Update(UIElementCollection_InGame* elements, bool setup)
{
    if (!elements)
        return;
    // While this runs, the other timeouts stand still and news keeps its flag, so it is delayed
    // but not lost.
    if (survivedTimeout > 0) {
        survivedTimeout -= Time::delta;
        if (!std::exchange(isSurvivedShown, true))
            Announce(*elements, UIPalette::Expand(TextManager::Msg(survivedMessage)));
        return;
    }
    if (std::exchange(isSurvivedShown, false))
        objectives[0].isNews = true; // As below, it comes back.
    primaryTimeout -= Time::delta;
    if (secondaryTimeout > 0) {
        secondaryTimeout -= Time::delta;
        if (secondaryTimeout <= 0)
            objectives[0].isNews = true; // It comes back.
    }
    // The exchange stands first so that setup clears the flag too; otherwise the next frame would
    // type the same text again.
    if (std::exchange(objectives[0].isNews, false) || setup) {
        Announce(*elements, objectives[0].text);
        if (elements->uiElementHUD->GetVisibility() == UIElement::VisibilityType::Visible)
            primaryTimeout = newsTime;
        secondaryTimeout = 0;
        return;
    }
    if (primaryTimeout > 0 || secondaryTimeout > 0)
        return;
    // The first flag is already spent here, so this finds one of the others. With news in both and
    // the HUD visible, the second objective holds for 3 seconds, the first returns for 3, and then
    // the third gets its turn.
    for (Objective& objective : objectives)
        if (std::exchange(objective.isNews, false)) {
            Announce(*elements, objective.text);
            secondaryTimeout = newsTime;
            return;
        }
}

void ObjectiveHUD::ShowTime(UIElementCollection_InGame* elements, float seconds, bool withTask)
{
    // 75.5 seconds give 7550 hundredths: 7550 / 6000 is 1 minute, and the remaining 1550 are 15.50
    // seconds. Minutes wrap to 0 after 59.
    const int hundredths = static_cast<int>(seconds * 100);
    if (!elements || secondaryTimeout > 0 || std::exchange(shownTime, hundredths) == hundredths)
        return;
    elements->uiTextBlock_Objective->SetFontSpacing(UIFont::FontSpacing::ForcedProportionalNumericOnly);
    elements->uiTextBlock_Objective->SetText(fmt::format("{}:{}{}{}", hundredths / 6000 % 60,
                                                         FormatFPNumber(static_cast<float>(hundredths % 6000) / 100, "00.00"),
                                                         withTask ? "  " : "", withTask ? objectives[0].text : ""));
    UITextTyper::UseTyper(*elements->uiTextBlock_Objective, false, false);
}
