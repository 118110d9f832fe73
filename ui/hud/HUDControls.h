// HUDControls.h: the buttons for fire, reload and the like: who presses them, what shows that they work, and where they are.
#pragma once

#include "ui/framework/input/UIHelperTouchDetectRegion.h"
#include "ui/framework/motion/UIEasedValue.h"

class PlatformInputManager;
class UIElementCollection_InGame;
class XUIControlTip;

/// A part of the HUD's screen, which its facade reaches.
class HUDControls
{
public:
    /// The elements outlive it.
    explicit HUDControls(UIElementCollection_InGame& elements);

    /// Once in each frame: hands what the player wants to his figure, and shows what became of it.
    void Update(bool isHUDVisible);
    /// By his settings.
    void Layout() const;
    const std::vector<XUIControlTip*>& GetTips() const { return controlTips; }

    /// All at once. Those that are hidden stay off.
    void EnableInputs(bool active);
    /// Nothing is hidden by itself any more.
    void Reset();

    void ShowFire(bool show);
    bool IsFireVisible() const;
    void ShowReload(bool show);
    bool IsReloadVisible() const;
    /// From 0 to 1.
    void ShowReloadProgress(float progress) const;
    void ShowZoom(bool show) const;
    bool IsZoomVisible() const;
    /// As a mission begins: for how many seconds it has heat. Only matches for thermal sights have any, and that button.
    void SetupThermal(std::optional<float> seconds);
    /// What was hidden by force only comes back by force.
    void ShowThermal(bool show, bool force);

private:
    /// The look of a button, in colours that its pictures take with their own alpha.
    class Look
    {
    public:
        enum class State { Disabled, Enabled, Pressed };
        /// Returns whether the colour has changed. A press flashes; a second one only if it's to do so again.
        bool Update(State newState, bool flashesAgain);
        Color GetColour() const;

    private:
        State state = State::Enabled;
        Color from = Color::white, to = Color::white;
        UIEasedValue progress;
    };

    /// Or pressed the key that fires.
    static bool HasTouchedScreen(const PlatformInputManager& input);
    static void MakeMovable(UIElement& element, const std::string& layoutID);

    UIElementCollection_InGame& elements;
    UIHelperTouchDetectRegion touchDetectFire;
    UIHelperTouchDetectRegion touchDetectReload;
    Look fireLook, reloadLook;
    bool showReload = true;
    bool hasThermal = false;
    bool showThermal = false;
    std::vector<XUIControlTip*> controlTips;
};
