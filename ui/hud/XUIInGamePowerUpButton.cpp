/*
 * Lets the player trigger a power-up, asks for a purchase when none may be used, and shows its
 * time running out. SetPowerup must come first and calls Init. In EachFrame a press goes to Press,
 * which calls OnUse or onPurchase; the power-up answers through the PowerUpButton interface, for
 * instance with SetTimer. While timer is above 0, Run counts it down, until OnTimeout and OnStop
 * put the button back. The stock comes from ProfileManager, and usedQuantity limits how much of it
 * a mission may take.
 */
#include "ui/hud/XUIInGamePowerUpButton.h"

#include "engine/Time.h"
#include "flow/sessions/PauseManager.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionInstance.h"
#include "platform/SettingsManager.h"
#include "player/ProfileManager.h"
#include "timeline/GameTimeManager.h"
#include "timeline/TimelineController.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/ShopServices.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/options/XUIProgressBar.h"
#include "world/player/controls/PlatformInputManager.h"

using enum UIElement::VisibilityType;

void XUIInGamePowerUpButton::WhenBound()
{
    touchDetect.emplace(&GetUI());
    touchDetect->SetTolerance(1); // Its neighbours are near.
}

void XUIInGamePowerUpButton::SetPowerup(std::unique_ptr<PowerUp> newPowerup)
{
    powerup = std::move(newPowerup);
    // With null the old icon and text stay, but SetVisibility then collapses the button and
    // EachFrame does nothing.
    if (!powerup)
        return;
    const std::string icon(powerup->GetFacts().timeBarIcon);
    uiImageIcon->SetAtlasSprite(icon);
    uiTextBlockPrompt->SetText(TextManager::Msg(powerup->GetFacts().displayName));
    if (timeBar) {
        timeBar->Setup(icon);
        timeBar->Hide();
    }
    Init();
}

void XUIInGamePowerUpButton::Init()
{
    if (!powerup)
        return;
    timer = 0;
    timerStarted = inUse = false;
    powerup->Reset();
    constexpr float shortest = 0.001f; // In seconds: what lasts no time must end, too.
    // The fill amounts divide by it, so it must stay above 0.
    duration = std::max(powerup->GetDuration(), shortest);
    ResetQuantities();
    ColourUI(UIPalette::cW);
    Refresh();
}

// ---- How many there are

std::int64_t XUIInGamePowerUpButton::GetQuantity() const
{
    if (forceQuantity)
        return 1;
    return powerup ? ProfileManager::Instance()->Commodity(powerup->GetFacts().commodity) : 0;
}

void XUIInGamePowerUpButton::ForceHasQuantity(bool force)
{
    forceQuantity = force;
    Refresh();
}

void XUIInGamePowerUpButton::ResetQuantities()
{
    usedQuantity = 0;
    initialQuantity = powerup ? ProfileManager::Instance()->Commodity(powerup->GetFacts().commodity) : 0;
}

void XUIInGamePowerUpButton::Refresh()
{
    uiTextBlockValue->SetVisibility(HasTimer() ? Collapsed : Visible);
    uiImageValue->SetVisibility(HasTimer() ? Visible : Collapsed);
    if (HasTimer())
        uiImageValue->SetFillAmount(timer / duration);
    const std::int64_t quantity = GetQuantity();
    const MissionInstance* mission = MissionManager::Current();
    const bool hasShop = mission && mission->CanPauseMissionType(); // It opens only while all stands still.
    const bool isOffered = hasShop && !HasTimer() && powerup && quantity <= 0 && ShopServices::isOnSale(powerup->GetFacts().commodity);
    timelineCanPurchaseFx->PlayRange(isOffered ? "Loop" : "Idle");
    if (!HasTimer())
        uiTextBlockValue->SetText(isOffered ? TextManager::Msg("TX_POWERUP_Count_Purchase")
                                            : TextManager::Msg("TX_POWERUP_Count_Value", {{"<VALUE>", FormatNumber(quantity)}}));
}

// ---- What shows

bool XUIInGamePowerUpButton::GetVisible() const
{
    return GetUI().GetVisibility() == Visible && touchDetect->IsActive();
}

void XUIInGamePowerUpButton::SetVisibility(UIElement::VisibilityType visibility)
{
    const MissionInstance* mission = MissionManager::Current();
    GetUI().SetVisibility(!powerup || (mission && mission->IsPVP()) ? Collapsed : visibility);
}

void XUIInGamePowerUpButton::FudgePosition()
{
    constexpr int widestSpacing = 2;

    UIElement& row = *GetUI().GetParent();
    RectOffset margin = row.GetMargin();
    // Only the first call saves the position; a second one before RestorePosition would otherwise
    // save the moved place as the usual one.
    if (!usualPosition)
        usualPosition = {GetUI().GetColumn(), margin};
    GetUI().SetColumn(2);
    margin.right = SettingsManager::Instance()->GetControlSpacing() == widestSpacing ? -80 : -150;
    row.SetMargin(margin);
}

void XUIInGamePowerUpButton::RestorePosition()
{
    if (const std::optional<Position> usual = std::exchange(usualPosition, {})) {
        GetUI().SetColumn(usual->column);
        GetUI().GetParent()->SetMargin(usual->rowMargin);
    }
}

void XUIInGamePowerUpButton::ColourUI(Color colour) const
{
    for (UIElement* element : std::initializer_list<UIElement*>{uiImageIcon, uiImageValue, uiTextBlockPrompt, uiTextBlockValue})
        SafeUI::SetRGBGeneric(element, colour);
}

// ---- Its use

void XUIInGamePowerUpButton::EachFrame()
{
    if (!powerup)
        return;
    touchDetect->Update();
    if (GetUI().GetVisibility() == Visible &&
        PlatformInputManager::Instance()->GetPowerupActivated(&*touchDetect, powerup->GetFacts().type))
        Press();
    if (HasTimer())
        Run();
}

void XUIInGamePowerUpButton::Press()
{
    // There must be one in stock and, unless forced, fewer than initialQuantity used. With 2 at
    // the last ResetQuantities and 2 counted by IncUsed, a third press goes to onPurchase once no
    // timer runs, even if the stock has grown since.
    if (GetQuantity() > 0 && (forceQuantity || usedQuantity < initialQuantity))
        OnUse();
    else if (!HasTimer() && onPurchase)
        onPurchase(*this);
}

void XUIInGamePowerUpButton::Use()
{
    // Set after OnUse, because a SetTimer(false) from the power-up during that call would hold the
    // countdown back again.
    if (OnUse())
        timerStarted = true;
}

bool XUIInGamePowerUpButton::OnUse()
{
    if (!powerup || !powerup->OnUse(*this))
        return false;
    ColourUI(UIPalette::cHudBlue);
    return inUse = true;
}

void XUIInGamePowerUpButton::SetTimer(bool startNow)
{
    // With false the timer is full but stands still until StartTimer, while Run already pulses the
    // colours.
    timerStarted = startNow;
    timer = duration;
    if (timeBar)
        timeBar->Show(1);
    Refresh();
}

void XUIInGamePowerUpButton::OnStart()
{
    if (powerup)
        powerup->OnStart();
}

void XUIInGamePowerUpButton::Run()
{
    constexpr float pulse = 6; // radians in a second
    if (!powerup->OnRunning())
        timer = 0;
    // Swings between 0 and 1 about once a second, as a full turn of 6.28 radians takes 1.05
    // seconds.
    const float brightness = 0.5f + 0.5f * float(std::sin(pulse * Time::unscaledTime));
    ColourUI(UIPalette::cHudBlue + (UIPalette::cW - UIPalette::cHudBlue) * brightness);
    uiImageValue->SetFillAmount(timer / duration);
    if (!timerStarted)
        return;
    const float slowed = GameTimeManager::Instance()->TimeScale(GameTimeManager::slowMoPowerTimeContextID);
    // Dividing by the power-up's own slow motion takes that out of the countdown: a delta of 0.005
    // at a scale of 0.25 takes off 0.02. At a scale of 0 there is nothing to divide by, so
    // unscaled time counts, except in a pause.
    timer -= slowed > 0 ? Time::delta / slowed : PauseManager::GamePaused() ? 0 : Time::unscaledDelta;
    if (timeBar)
        timeBar->Show(std::max(timer, 0.f) / duration);
    if (timer <= 0)
        OnTimeout();
}

void XUIInGamePowerUpButton::OnTimeout()
{
    // Zero before OnStop, whose Refresh asks HasTimer whether to show the time or the number.
    timer = 0;
    if (timeBar)
        timeBar->Hide();
    OnStop();
}

void XUIInGamePowerUpButton::OnStop()
{
    if (!powerup)
        return;
    if (powerup->GetFacts().type == PowerUpType::SlowMo)
        GameTimeManager::Instance()->SetTimeScale(GameTimeManager::slowMoPowerTimeContextID, 1);
    ColourUI(UIPalette::cW);
    Refresh();
    powerup->OnStop();
    // Cleared last, so InUse still gives true while the power-up handles its OnStop.
    inUse = false;
}

void XUIInGamePowerUpButton::Abort()
{
    if (!inUse)
        return;
    // A power-up can be in use without a timer. Both ways end in OnStop, but only the first has a
    // timer and a bar to clear.
    if (HasTimer())
        OnTimeout();
    else
        OnStop();
}

// Unlike Abort, this also works when nothing is in use, and it resets the power-up itself. OnStop
// is reached only if a timer runs.
void XUIInGamePowerUpButton::StopPowerup()
{
    if (HasTimer())
        OnTimeout();
    timerStarted = inUse = false;
    if (powerup)
        powerup->Reset();
}

// ---- The bar

void XUIInGamePowerUpTimer::WhenBound()
{
    timeBar->SetRange(0, 1);
}

void XUIInGamePowerUpTimer::Setup(const std::string& iconSprite)
{
    uiImageIcon->SetAtlasSprite(iconSprite);
}

void XUIInGamePowerUpTimer::Show(float fill)
{
    // The value goes in before the bar appears, so that it doesn't come up with its last fill.
    timeBar->SetValue(fill);
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(Visible);
}

void XUIInGamePowerUpTimer::Hide()
{
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(Collapsed);
}

#include "ui/hud/XUIInGamePowerUpButton.described.h"
