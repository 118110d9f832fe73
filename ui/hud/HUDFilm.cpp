/*
 * Runs the black bars, the skip buttons and the place name that go with cutscenes and the kill
 * camera. Each frame it chooses whether bars are wanted, moves them there, fades the name, and
 * offers or withdraws the button as a cutscene starts or stops being skippable. ShowSkip can also
 * be called from outside, so the offer acts only on a change and leaves the buttons alone in
 * between.
 */
#include "ui/hud/HUDFilm.h"

#include "engine/Time.h"
#include "flow/LessonServices.h"
#include "flow/MissionServices.h"
#include "flow/sessions/GameSession.h"
#include "flow/sessions/GameSessionController.h"
#include "flow/sessions/PauseManager.h"
#include "levelscript/cutscenes/CutsceneManager.h"
#include "missions/play/MissionInstance.h"
#include "platform/SettingsManager.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/hud/UIElementCollection_InGame.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/render/text/UITextTyper.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "world/player/cameras/CameraManager.h"

using enum UIElement::VisibilityType;

namespace
{

bool IsKillCameraShowing()
{
    return CameraManager::Instance()->CameraShowing(CameraManager::cameraProjectile);
}

} // namespace

void HUDFilm::Begin()
{
    isFirstUpdate = true;
    letterboxBlend = 0;
    elements.uiGridLetterbox->SetVisibility(Hidden); // The last visit may have ended with a kill camera.
    isCutsceneOffered = false;
    ShowSkip(false, false, false);
}

void HUDFilm::Update(bool isHUDWanted)
{
    UpdateLetterbox(ChooseBars(isHUDWanted));
    UpdateLocation();
    OfferToSkipCutscene();
    // Comes after the offer, since ShowSkip shows the button without asking about the server. The
    // wish stays in isSkipButtonVisible, so the button returns once the wait is over.
    elements.buttonSkipCutsceneAction->SetVisibility(isSkipButtonVisible && !UIHelper::IsWaitingForServer() ? Visible : Hidden);
    // Cleared last, because UpdateLetterbox reads it.
    isFirstUpdate = false;
}

// ---- The bars

bool HUDFilm::IsLetterboxVisible() const
{
    return elements.uiGridLetterbox->GetVisibility() == Visible;
}

// The first case that fits decides, so their order matters: a pause beats the kill camera, which
// beats the scorecard, which beats a cutscene. Without atOnce the bars slide.
HUDFilm::Bars HUDFilm::ChooseBars(bool isHUDWanted) const
{
    if (PauseManager::GamePaused())
        return {};
    const auto session = GameSessionController::ActiveSession();
    // Null without a session or with one of another kind. The kill camera then counts as outside
    // the campaign.
    const auto* mission = session ? dynamic_cast<const MissionInstance*>(session->MissionInstance().get()) : nullptr;
    if (IsKillCameraShowing()) {
        // In the campaign the bars slide away for the kill camera; in PVP, in the arena or without
        // a mission they are there at once.
        const bool isCampaign = mission && !mission->IsPVP() && !mission->IsArena();
        return {.areShown = !isCampaign, .atOnce = !isCampaign};
    }
    if ((mission && mission->quit) || elements.uiElementSniped->GetVisibility() == Visible ||
        elements.uiElementScorecard->GetVisibility() == Visible)
        return {.atOnce = true};
    if ((*LessonServices::lessonMessage)().hidesBars)
        return {};
    const CutsceneManager* cutscenes = CutsceneManager::Instance();
    const bool isPlaying = cutscenes && cutscenes->cutscenePlaying;
    // A player who may act and has begun to aim gets past this, and the bars then depend on
    // whether the HUD is wanted.
    if (isPlaying && !(cutscenes->allowPlayerControl && CameraManager::Instance()->aimWeight > 0))
        return {.areShown = true, .atOnce = true};
    return {.areShown = !isHUDWanted && !(*MissionServices::isResultShown)()};
}

void HUDFilm::UpdateLetterbox(Bars bars)
{
    constexpr float blendsPerSecond = 4, barHeight = 64;
    // At 4 per second a full slide takes a quarter of a second. Unscaled time keeps it so in slow
    // motion and in a pause.
    const float step = blendsPerSecond * Time::unscaledDelta;
    const float goal = bars.areShown ? 1 : 0;
    const float before = letterboxBlend;
    // Bars wanted from the very first frame are simply there, with no slide to see.
    if (bars.atOnce || (bars.areShown && isFirstUpdate))
        letterboxBlend = goal;
    else
        letterboxBlend = std::clamp(letterboxBlend + (bars.areShown ? step : -step), 0.f, 1.f);
    // The exact comparison works, because clamp ends on precisely 0 or 1.
    if (letterboxBlend == before)
        return;
    elements.uiGridLetterbox->SetVisibility(letterboxBlend > 0 ? Visible : Hidden);
    // At blend 0 each bar stands 64 away from its place, the two in opposite directions; at 1 both
    // are home.
    const float away = barHeight * (1 - EasingFunctions::QuadEaseIn(letterboxBlend, 0, 1, 1));
    elements.uiBorderLetterboxTop->SetOffset({0, -away});
    elements.uiBorderLetterboxBottom->SetOffset({0, away});
}

// ---- Skipping it

void HUDFilm::ShowSkip(bool fullscreen, bool skipPrompt, bool flipped)
{
    using enum UIElement::HorizontalAlignmentType;
    elements.uiButtonSkipCutsceneFullScreen->SetVisibility(fullscreen ? Visible : Hidden);
    elements.uiElementSkipCutscene->SetVisibility(fullscreen || skipPrompt ? Visible : Hidden);
    elements.buttonSkipCutsceneAction->SetVisibility(skipPrompt ? Visible : Hidden);
    isSkipButtonVisible = skipPrompt;
    if (skipPrompt)
        elements.buttonSkipCutsceneAction->GetUI()->SetHorizontalAlignment(flipped ? Left : Right);
}

void HUDFilm::OfferToSkipCutscene()
{
    const bool isWatching = CutsceneManager::IsPlaying() && !CutsceneManager::Instance()->allowPlayerControl;
    const bool canSkip = isWatching && !PauseManager::GamePaused(); // Or the back key would skip, in place of going on.
    // Only a change goes further. Otherwise the buttons of the kill camera would be overwritten in
    // each frame.
    if (canSkip == std::exchange(isCutsceneOffered, canSkip))
        return;
    ShowSkip(false, canSkip, SettingsManager::Instance()->GetFlipControls());
    // A pause also withdraws the button, but the cutscene is still being watched, so the place
    // name stays.
    if (!isWatching) // The player wants to see where he aims.
        HideLocation();
}

// The kill camera goes first, even if there is a cutscene manager.
void HUDFilm::Skip()
{
    if (IsKillCameraShowing())
        CameraManager::Instance()->SkipClicked();
    else if (CutsceneManager* cutscenes = CutsceneManager::Instance())
        cutscenes->SkipClicked();
}

void HUDFilm::OfferSkip()
{
    if (IsKillCameraShowing())
        CameraManager::Instance()->FullScreenClicked();
}

// ---- Where it plays

void HUDFilm::ShowLocation(const std::string& text, float duration)
{
    // An empty name takes away the one that shows.
    if (text.empty()) {
        HideLocation();
        return;
    }
    elements.uiElementLocation->SetVisibility(Visible);
    elements.uiTextBlockLocation->SetText(text);
    UITextTyper::UseTyper(*elements.uiTextBlockLocation, true, true);
    location = {EasingFunctions::EaseType::Linear, 0, 1, duration, 0};
}

void HUDFilm::HideLocation()
{
    location.reset();
    elements.uiElementLocation->SetVisibility(Hidden);
    elements.uiTextBlockLocation->SetText("");
}

void HUDFilm::UpdateLocation()
{
    constexpr float fade = 0.1f; ///< the part of its time in which it goes away
    if (!location)
        return;
    const bool isOver = location->Advance();
    Color colour = elements.uiTextBlockLocation->GetFontColour();
    // Opaque for the first nine tenths, then fading. With a duration of 5 seconds the fade starts
    // at 4.5, and at 4.75 the progress is 0.95 and alpha is 0.5.
    colour.a = std::clamp((1 - location->Get()) / fade, 0.f, 1.f);
    elements.uiTextBlockLocation->SetFontColour(colour);
    // Last, because it resets the location that the lines above read.
    if (isOver)
        HideLocation();
}
