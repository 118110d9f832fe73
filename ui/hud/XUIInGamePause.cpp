/*
 * Runs the pause panel: Setup wires the buttons, Show and Hide switch visibility and timeline
 * range, and Show decides anew each time which buttons and which restart cost appear. The price is
 * read in Show and kept in energy, while EachFrame follows only the tweak that makes it free.
 */
#include "ui/hud/XUIInGamePause.h"

#include "cards/EnergyCost.h"
#include "engine/World.h"
#include "flow/LessonServices.h"
#include "flow/MissionServices.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionInstance.h"
#include "timeline/TimelineController.h"
#include "tuning/LiveTweaksManager.h"
#include "ui/framework/element/UIElement.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/NamesAndIcons.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"

using enum UIElement::VisibilityType;

void XUIInGamePause::Setup(Callback<void()> onRestart, Callback<void()> onQuit, Callback<void()> onResume)
{
    buttonRestart->WhenClicked(std::move(onRestart));
    buttonQuit->WhenClicked(std::move(onQuit));
    buttonResume->WhenClicked(std::move(onResume));
    buttonOptions->WhenClicked(Bind([] { World::StartTask((*MissionServices::openOptions)(true)); }));
}

void XUIInGamePause::Show()
{
    isShowing = true;
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(Visible);
    timelinePause->PlayRange("Play");

    // A lesson value counts as set when it isn't empty, whatever its text; one of the three is
    // enough to hide both buttons.
    const auto isSet = [](std::string_view key) { return !(*LessonServices::lessonValue)(key).empty(); };
    const bool canLeave = !isSet("skipMap") && !isSet("skipMainMenu") && !isSet("hideRestart");
    for (XUIButtonHelper* button : {&*buttonRestart, &*buttonQuit})
        button->SetVisibility(canLeave ? Visible : Collapsed);
    // The click handler calls openOptions without asking, so the button shows only while there is
    // something to call.
    buttonOptions->SetVisibility(*MissionServices::openOptions ? Visible : Collapsed);
    // Collapsed first, because ShowEnergyCost returns early without a mission, in an event or
    // without a cost, and the price of the last pause would stay.
    uiElementEnergyStatic->SetVisibility(Collapsed);
    if (canLeave)
        ShowEnergyCost();
}

void XUIInGamePause::Hide()
{
    isShowing = false;
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(Hidden);
    timelinePause->PlayRange("Default");
}

void XUIInGamePause::ShowEnergyCost()
{
    const MissionInstance* mission = MissionManager::Current();
    if (!mission || mission->IsEvent()) // Events let the player choose it.
        return;
    const std::optional<CardAmount> cost = FindEnergyCost(mission->GetMissionData()->costsb);
    if (!cost)
        return;
    energy = cost->count;
    uiImageEnergyStatic->SetAtlasSprite(GetCommodityAtlasSprite(cost->friendlyID));
    uiElementEnergyStatic->SetVisibility(Visible);
    ShowEnergyNumber();
}

void XUIInGamePause::ShowEnergyNumber()
{
    // Kept so that EachFrame can compare it and set the text again only when the tweak changes.
    isFree = LiveTweaksManager::Instance()->GetActiveNoEnergyCost_Campaign();
    uiTextBlockEnergyStatic->SetText(isFree ? TextManager::Msg("TX_GENERIC_FREE") : FormatNumber(energy));
}

void XUIInGamePause::EachFrame()
{
    if (isShowing && isFree != LiveTweaksManager::Instance()->GetActiveNoEnergyCost_Campaign())
        ShowEnergyNumber();
}

#include "ui/hud/XUIInGamePause.described.h"
