// XUIInGamePowerUpButton.h: uses a power-up, shows how many the player has, and how long it still works.
#pragma once

#include "ui/framework/input/UIHelperTouchDetectRegion.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"
#include "world/player/PowerUp.h"

class TimelineController;
class XUIInGamePowerUpTimer;
class XUIProgressBar;

/// Its owner gives it a power-up. Without one it does nothing.
class XUIInGamePowerUpButton final : public Widget, public PowerUpButton
{
    REFLECTED_OBJECT(XUIInGamePowerUpButton)

public:
    Ref<UIImage> uiImageIcon;
    Ref<UIImage> uiImageValue; ///< the time that is left
    Ref<UITextBlock> uiTextBlockPrompt;
    Ref<UITextBlock> uiTextBlockValue; ///< how many there are
    MARKED(SafeUIAttribute) Ref<XUIInGamePowerUpTimer> timeBar;
    Ref<TimelineController> timelineCanPurchaseFx; ///< has the ranges "Idle" and "Loop": the player could buy one

    void SetPowerup(std::unique_ptr<PowerUp> newPowerup);
    PowerUp* GetPowerup() const { return powerup.get(); }
    /// As a mission begins: nothing runs, and none was used.
    void Init();

    /// Without a press, and without asking whether he has any.
    void Use();
    /// He may use one that he doesn't have.
    void ForceHasQuantity(bool force);
    /// As many as he has now may be used in this mission.
    void ResetQuantities();
    /// Ends what runs, and forgets that it was used.
    void StopPowerup();
    /// Its time goes on from now.
    void StartTimer() { timerStarted = true; }

    /// Visible, and listening to fingers.
    bool GetVisible() const;
    /// In matches there are none.
    void SetVisibility(UIElement::VisibilityType visibility);
    void EnableInput() { touchDetect->Enable(); }
    void DisableInput() { touchDetect->Disable(); }
    /// For a lesson it goes to the last place of its row, near the fire button.
    void FudgePosition();
    /// It's where it was before that.
    void RestorePosition();
    UIElement& GetUI() const { return GetSceneObject().RequireComponent<UIElement>(); }

    TRANSIENT Callback<void(XUIInGamePowerUpButton& button)> onPurchase; ///< he has pressed it, and has none

    // ---- For the power-up

    void SetTimer(bool startNow) override;
    bool HasTimer() const override { return timer > 0; }
    bool InUse() const override { return inUse; }
    void IncUsed() override { ++usedQuantity; }
    void OnStart() override;
    void Abort() override;
    void Refresh() override;

    void EachFrame() override;

protected:
    void WhenBound() override;

private:
    std::int64_t GetQuantity() const;
    bool OnUse();
    void Press();
    void Run();
    void OnStop();
    void OnTimeout();
    void ColourUI(Color colour) const;

    std::optional<UIHelperTouchDetectRegion> touchDetect;
    TRANSIENT std::shared_ptr<PowerUp> powerup;
    float duration = 5; ///< in real seconds
    float timer = -1;   ///< what is left of it
    bool timerStarted = false;
    bool inUse = false;
    std::int64_t initialQuantity = -1;
    std::int64_t usedQuantity = 0;

    struct Position {
        std::uint16_t column = 0;
        RectOffset rowMargin;
    };
    std::optional<Position> usualPosition; ///< while it's elsewhere
};

/// A bar with an icon, for what goes on for some time.
class XUIInGamePowerUpTimer final : public Widget
{
    REFLECTED_OBJECT(XUIInGamePowerUpTimer)

public:
    Ref<UIImage> uiImageIcon;
    Ref<XUIProgressBar> timeBar;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockName;

    void Setup(const std::string& iconSprite);
    /// From 0 to 1.
    void Show(float fill);
    void Hide();
    void SetTextColour(Color colour) { SafeUI::SetColour(uiTextBlockName, colour); }

protected:
    void WhenBound() override;
};
