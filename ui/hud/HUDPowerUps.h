// HUDPowerUps.h: the buttons of all power-ups, and which of them the player sees.
#pragma once

#include <cstdint>
#include <optional>

class UIElementCollection_InGame;
class XUIInGamePowerUpButton;
enum class PowerUpType : std::int32_t;

/// A part of the HUD's screen. Types without a button are ignored.
class HUDPowerUps
{
public:
    /// The elements outlive it.
    explicit HUDPowerUps(UIElementCollection_InGame& elements);

    /// As a mission begins, and once it's over.
    void Begin();
    void End();
    /// Once in each frame: some can't be used while the player storms a room.
    void Update(bool isHUDVisible);

    /// Null if there is none.
    XUIInGamePowerUpButton* GetButton(PowerUpType type) const;
    /// Forced, it holds whatever the HUD shows later. Otherwise one that was hidden so stays away, and so does one that the player has yet
    /// to learn.
    void Show(bool show, PowerUpType type, bool force) const;
    void ShowAll(bool show);
    /// A lesson lets the player use that one, which is a present. The others are gone until EndLesson, also if the HUD shows anew. False if
    /// he can't use it.
    bool BeginLesson(PowerUpType type);
    void EndLesson();
    bool IsInLesson() const { return lesson.has_value(); }
    /// With the whole HUD.
    void ApplyHUDVisibility(bool show) const;
    void StopAll() const;
    /// Shows how many there are. After a purchase all of them may be used.
    void Refresh(bool refreshQuantities) const;

private:
    /// How long it still lasts, and a border around the view, as far as time has slowed down: from 0 to 1.
    void ShowBreach(float alpha) const;
    /// The player has learnt to use it, and the mission's event doesn't forbid it.
    static bool IsAllowed(const XUIInGamePowerUpButton& button);

    UIElementCollection_InGame& elements;
    bool showPowerUps = true; ///< whether they may be used
    std::optional<PowerUpType> lesson;
    bool breachActive = false;
};
