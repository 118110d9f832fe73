/*
 * Chooses a picture by the mission's type, fills the text overlay if there is one, and holds back
 * an action until the player presses the button. Populate comes first and leaves the button
 * disabled; a later ShowActionButton with a callback makes it usable. Both go through
 * onClickAction, which is empty while nothing can be pressed and is used up by the first press.
 * With a collapsed overlay there is no button to press, so the action runs right away.
 */
#include "frontend/map/XUIPanelMissionLoadingScreen.h"

#include "cards/MissionWords.h"
#include "core/EventManager.h"
#include "core/Rand.h"
#include "frontend/events/LeaderboardManager.h"
#include "missions/data/BossStrandHelper.h"
#include "missions/data/MetaMissionData.h"
#include "missions/play/MissionEvent.h"
#include "missions/play/MissionInstance.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"

using enum UIElement::VisibilityType;

void XUIPanelMissionLoadingScreen::WhenBound()
{
    imageLoader.Bind(uiImageLoadingScreen, true);
    buttonOverlayContinue->WhenClicked(Bind<&XUIPanelMissionLoadingScreen::OnClickAction>(this));
}

void XUIPanelMissionLoadingScreen::Populate(const MissionInstance& mission)
{
    using Words = MissionWords;
    const std::string type = mission.MissionType();
    const bool isCash = type == Words::cashMissionType;
    const bool isCampaign = std::ranges::count(std::array{Words::storyMissionType, Words::rifleMissionType, Words::shotgunMissionType,
                                                          Words::pistolMissionType, Words::automaticMissionType, Words::bossMissionType},
                                               type) > 0;
    const bool isEvent = mission.IsEvent();
    // Drops an action left from an earlier mission, so that it can't run for this one.
    onClickAction = {};
    const MetaMissionData& data = *mission.GetMissionData();
    // An event whose type is neither cash nor campaign gets a generic picture, even if its data
    // names one.
    if ((isCash || isCampaign) && !data.cardIcon.empty())
        imageLoader.LoadFromPath(data.cardIconPath + data.cardIcon); // It shows where the mission takes place.
    else
        SelectBackgroundImage(isCash ? loadingScreenNames_Cash : isCampaign ? loadingScreenNames_Campaign : loadingScreenNames_Generic);
    const bool hasTexts = isCash || isCampaign || isEvent;
    uiElementOverlay->SetVisibility(hasTexts ? Visible : Collapsed);
    if (hasTexts) {
        // ShowTexts goes first, because ShowEvent replaces the title and story that it sets.
        ShowTexts(mission, isCash);
        if (isEvent)
            ShowEvent(mission);
        ShowActionButton(TextManager::Msg("TX_LOADING"), {});
    }
}

// An empty list leaves the picture as it was. With three names the index is 0, 1 or 2.
void XUIPanelMissionLoadingScreen::SelectBackgroundImage(const std::vector<std::string>& choices)
{
    if (!choices.empty())
        imageLoader.LoadFromPath(choices[static_cast<std::size_t>(Rand::RandomInt(static_cast<std::int32_t>(choices.size())))]);
}

void XUIPanelMissionLoadingScreen::ShowTexts(const MissionInstance& mission, bool isCash)
{
    // An empty text collapses its block, so it takes up no room in the layout.
    const auto show = [](UITextBlock& block, const std::string& text) {
        block.SetText(text);
        block.SetVisibility(text.empty() ? Collapsed : Visible);
    };
    const MetaMissionData& data = *mission.GetMissionData();
    const std::string title = data.ResolvedMapTitle(mission.regionHash), story = data.ResolvedMapStory(mission.regionHash);
    // A cash mission has a fixed heading here; its own title goes to the name block below, and its
    // story is split into species and wanted instead of being shown whole.
    uiTextBlockOverlayTitle->SetText(isCash ? TextManager::Msg("TX_MAP_MISSION_CashGrind_Info2") : title);
    show(*uiTextBlockOverlayObjective, data.ResolvedMapObjective(mission.regionHash));
    show(*uiTextBlockOverlayStory, isCash ? "" : story);
    uiElementOverlayCashGrind->SetVisibility(isCash ? Visible : Collapsed);
    if (isCash) {
        const auto [species, wanted] = BossStrandHelper::ExtractGrindTexts(story);
        show(*uiTextBlockOverlayCashGrindName, title);
        show(*uiTextBlockOverlayCashGrindSpecies, species);
        show(*uiTextBlockOverlayCashGrindWanted, wanted);
    }
}

/// While its clock runs, the HUD doesn't tell the task, so this does.
void XUIPanelMissionLoadingScreen::ShowEvent(const MissionInstance& mission) const
{
    // If no active event has the mission's code, the texts from ShowTexts stay.
    for (const LiveEvent& event : LeaderboardManager::Instance()->GetActiveEvents())
        if (mission.event && event->code == mission.event->code) {
            uiTextBlockOverlayTitle->SetText(event->GetResolvedName());
            ShowInfo(event->GetLoadingInfo());
            return;
        }
}

void XUIPanelMissionLoadingScreen::ShowInfo(const std::string& text) const
{
    uiTextBlockOverlayStory->SetText(text);
    // ShowTexts may have collapsed this block for want of a story, so it has to be shown again.
    uiTextBlockOverlayStory->SetVisibility(Visible);
}

void XUIPanelMissionLoadingScreen::ShowActionButton(const std::string& text, Callback<void()> onClick)
{
    // Stored before the test, because OnClickAction takes the action from the member in both
    // cases.
    onClickAction = std::move(onClick);
    if (uiElementOverlay->GetVisibility() == Visible) {
        buttonOverlayContinue->SetText(text);
        buttonOverlayContinue->EnableButton(static_cast<bool>(onClickAction));
    } else {
        OnClickAction();
    }
}

void XUIPanelMissionLoadingScreen::OnClickAction()
{
    // Taken out of the member before it's called, so a second press finds nothing, and the action
    // can itself set a new one through ShowActionButton.
    const Callback<void()> action = std::exchange(onClickAction, {});
    if (!action)
        return;
    // Disabled before the action runs, or a button that the action enables again would be switched
    // off afterwards. The broadcast also comes before the action.
    buttonOverlayContinue->DisableButton();
    EventManager::BroadcastEvent("MissionLoad_AfterLoaded");
    action();
}

#include "frontend/map/XUIPanelMissionLoadingScreen.described.h"
