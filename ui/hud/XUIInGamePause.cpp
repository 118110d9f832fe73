#include "ui/hud/XUIInGamePause.h"

#include "engine/NumberText.h"
#include "engine/World.h"
#include "missions/LessonServices.h"
#include "missions/MissionServices.h"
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
    buttonOptions->WhenClicked(Bind([] { World::StartTask(MissionServices::openOptions(true)); }));
}

void XUIInGamePause::Show()
{
    isShowing = true;
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(Visible);
    timelinePause->PlayRange("Play");

    const auto isSet = [](std::string_view key) { return !LessonServices::lessonValue(key).empty(); };
    const bool canLeave = !isSet("skipMap") && !isSet("skipMainMenu") && !isSet("hideRestart");
    for (XUIButtonHelper* button : {&*buttonRestart, &*buttonQuit})
        button->SetVisibility(canLeave ? Visible : Collapsed);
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
    for (const std::string& cost : mission->GetMissionData()->costsb) {
        const std::size_t colon = cost.find(':');
        const std::string_view commodity = std::string_view(cost).substr(0, colon);
        if (colon == std::string::npos ||
            (commodity != "commodityEnergy" && commodity != "commodityPvPEnergy" && commodity != "commodityEventEnergy"))
            continue;
        if (const auto amount = FromText<int>(std::string_view(cost).substr(colon + 1))) {
            energy = *amount;
            uiImageEnergyStatic->SetAtlasSprite(GetCommodityAtlasSprite(commodity));
            uiElementEnergyStatic->SetVisibility(Visible);
            ShowEnergyNumber();
        }
        return; // Only the first one counts.
    }
}

void XUIInGamePause::ShowEnergyNumber()
{
    isFree = LiveTweaksManager::Instance()->GetActiveNoEnergyCost_Campaign();
    uiTextBlockEnergyStatic->SetText(isFree ? TextManager::Msg("TX_GENERIC_FREE") : FormatNumber(energy));
}

void XUIInGamePause::EachFrame()
{
    if (isShowing && isFree != LiveTweaksManager::Instance()->GetActiveNoEnergyCost_Campaign())
        ShowEnergyNumber();
}

#include "ui/hud/XUIInGamePause.described.h"
