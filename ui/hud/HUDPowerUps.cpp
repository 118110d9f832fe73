/*
 * Decides which power-up buttons the player sees and which of them react. A button's own hidden
 * flag is the lasting decision: Begin sets it from IsAllowed, a forced Show or a lesson may change
 * it, and End clears it. ApplyHUDVisibility combines that flag with the state of the whole HUD,
 * with the lesson and with showPowerUps. Update has to run in each frame, because it notices by
 * itself when a breach begins or ends and passes that on to the power-ups.
 */
#include "ui/hud/HUDPowerUps.h"

#include "flow/LessonServices.h"
#include "levelscript/BreachModeManager.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionEvent.h"
#include "missions/play/MissionInstance.h"
#include "ui/hud/UIElementCollection_InGame.h"
#include "ui/hud/XUIInGamePowerUpButton.h"
#include "ui/render/UIBorder.h"
#include "world/player/PlayerController.h"

using enum UIElement::VisibilityType;

HUDPowerUps::HUDPowerUps(UIElementCollection_InGame& elements) : elements(elements)
{
    // The place in the list is the number of the type, and GetButton relies on that: the button at
    // index 2 gets the power-up whose type has the value 2.
    for (std::size_t type = 0; type < elements.buttonPowerUpList.size(); ++type)
        elements.buttonPowerUpList[type]->SetPowerup(PowerUp::Create(static_cast<PowerUpType>(type)));
}

// ---- A mission

void HUDPowerUps::Begin()
{
    for (XUIInGamePowerUpButton* button : elements.buttonPowerUpList) {
        button->Init();
        button->ForceHasQuantity(false);
        button->hidden = !IsAllowed(*button);
    }
}

void HUDPowerUps::End()
{
    StopAll();
    for (XUIInGamePowerUpButton* button : elements.buttonPowerUpList)
        button->hidden = false;
    showPowerUps = true;
    EndLesson();
    breachActive = false;
    ShowBreach(0);
}

void HUDPowerUps::Update(bool isHUDVisible)
{
    ShowBreach(BreachModeManager::Instance()->GetBreachTransitionTimerNormalised());
    PlayerController* player = PlayerController::GetActivePlayer();
    const bool isInBreach = player && player->IsInBreachMode();
    // The exchange stores the new state and compares the old one, so the buttons hear of a breach
    // just in the frame in which it begins or ends: false then true goes on, true then true
    // returns.
    if (std::exchange(breachActive, isInBreach) == isInBreach)
        return;
    for (XUIInGamePowerUpButton* button : elements.buttonPowerUpList) {
        PowerUp* powerup = button->GetPowerup();
        // isHUDVisible stands last, so the power-ups are told even while the HUD is hidden.
        // Forcing with !hidden writes the same flag back and skips the question of IsAllowed.
        if (powerup && (isInBreach ? powerup->OnBreach(*button) : powerup->OnBreachEnd(*button)) && isHUDVisible)
            Show(!button->hidden, powerup->GetFacts().type, true);
    }
}

void HUDPowerUps::ShowBreach(float alpha) const
{
    SafeUI::SetVisibility(elements.uiBorderBreach, alpha > 0 ? Visible : Hidden);
    SafeUI::SetColour(elements.uiBorderBreach, {0, 0, 0, alpha});
    XUIInGamePowerUpTimer* timer = elements.breachPowerUpTimer;
    if (!timer)
        return;
    const BreachModeManager& breach = *BreachModeManager::Instance();
    if (alpha <= 0)
        timer->Hide();
    else if (breach.GetState() != BreachModeManager::BreachState::Exit) // From then on its time is forgotten.
        timer->Show(1 - breach.GetBreachTimerNormalised());
    timer->SetTextColour({1, 1, 1, alpha});
}

// ---- What shows

XUIInGamePowerUpButton* HUDPowerUps::GetButton(PowerUpType type) const
{
    // A negative type turns into a huge unsigned number, so the one comparison below also rejects
    // it.
    const auto index = static_cast<std::size_t>(type); // The types without a button are below 0.
    return index < elements.buttonPowerUpList.size() ? elements.buttonPowerUpList[index].Get() : nullptr;
}

bool HUDPowerUps::IsAllowed(const XUIInGamePowerUpButton& button)
{
    const PowerUp* powerup = button.GetPowerup();
    if (!powerup)
        return false;
    const MissionInstance* mission = MissionManager::Current();
    const bool isForbidden = powerup->GetFacts().type == PowerUpType::SlowMo && mission && mission->event && mission->event->noSlowMo;
    return !isForbidden && (*LessonServices::isLessonDone)(powerup->GetFacts().lesson);
}

void HUDPowerUps::Show(bool show, PowerUpType type, bool force) const
{
    XUIInGamePowerUpButton* button = GetButton(type);
    if (!button || (!force && button->hidden))
        return;
    // Just a forced call writes the flag; an unforced one leaves it and asks IsAllowed as well.
    if (force)
        button->hidden = !show;
    else
        show = show && IsAllowed(*button);
    button->SetVisibility(show ? Visible : Hidden);
    show ? button->EnableInput() : button->DisableInput();
}

void HUDPowerUps::ShowAll(bool show)
{
    for (const XUIInGamePowerUpButton* button : elements.buttonPowerUpList)
        if (const PowerUp* powerup = button->GetPowerup())
            Show(show, powerup->GetFacts().type, false);
    showPowerUps = show;
}

bool HUDPowerUps::BeginLesson(PowerUpType type)
{
    XUIInGamePowerUpButton* button = GetButton(type);
    if (!button || !button->GetPowerup() || !button->GetPowerup()->HasMeans())
        return false;
    button->StopPowerup();
    button->hidden = false;
    button->ForceHasQuantity(true);
    // The earlier lesson has to end before the button moves and the new type is stored. If both
    // use the same button, RestorePosition would otherwise undo the move.
    EndLesson();
    button->FudgePosition();
    lesson = type;
    return true;
}

void HUDPowerUps::EndLesson()
{
    if (const std::optional<PowerUpType> type = std::exchange(lesson, {}))
        GetButton(*type)->RestorePosition();
}

void HUDPowerUps::ApplyHUDVisibility(bool show) const
{
    for (XUIInGamePowerUpButton* button : elements.buttonPowerUpList) {
        const bool isShown = show && !button->hidden && (!lesson || button == GetButton(*lesson));
        button->SetVisibility(isShown ? Visible : Hidden);
        // A lesson overrides showPowerUps, so its button can be used even after ShowAll(false).
        if (!isShown || !(showPowerUps || lesson)) {
            button->DisableInput();
            continue;
        }
        button->EnableInput();
        button->Refresh();
    }
}

void HUDPowerUps::StopAll() const
{
    for (XUIInGamePowerUpButton* button : elements.buttonPowerUpList)
        button->StopPowerup();
}

void HUDPowerUps::Refresh(bool refreshQuantities) const
{
    for (XUIInGamePowerUpButton* button : elements.buttonPowerUpList) {
        button->Refresh();
        if (refreshQuantities)
            button->ResetQuantities();
    }
}
