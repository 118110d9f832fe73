// PlatformInputManager.h: what the player wants, whether he says it by fingers or by mouse and keys.
//
//     const auto [pressed, held] = PlatformInputManager::Instance()->GetWeaponFire(&fireRegion);
#pragma once

#include <optional>

#include "core/Singletons.h"
#include "engine/Callback.h"
#include "engine/Map.h"
#include "flow/sessions/IGameSession.h"
#include "flow/sessions/MissionOrder.h"
#include "world/player/controls/AimInputs.h"
#include "world/player/controls/ControlAssignment.h"

class IDataFileProvider;
class UIHelperMultiTouchDetectRegion;
class UIHelperTouchDetectRegion;
class XUIButtonHelper;
class XUIControlTip;
enum class PowerUpType : std::int32_t;

/// Before the HUD and the player ask, it has read the keys of this frame.
class PlatformInputManager final : public MonoSingletonAuto<PlatformInputManager>, public IGameSession
{
    REFLECTED_OBJECT(PlatformInputManager)

public:
    static constexpr int frameOrder = MissionOrder::controls;

    // ---- Fingers, or mouse and keys

    enum class ControlScheme : std::int32_t { Touch = 0, MouseKeyboard = 1 };

    /// Lasts until the player uses the other one.
    void SetControlScheme(ControlScheme scheme);
    bool UsingTouchControls() const { return controlScheme == ControlScheme::Touch; }
    /// Whether the player's last press was that of a finger.
    bool PrefersTouchControls() const { return lastPressed == ControlScheme::Touch; }
    /// It's free to click on something, and doesn't aim.
    bool GetMousePointerVisible() const { return mousePointerVisible; }

    // ---- Which keys there are

    void LoadData(IDataFileProvider& provider);
    /// The content of "ControlDefinitions.JSON". Pointers to definitions and assignments hold until it comes again.
    void SetControlDefinitions(const std::string& json);
    /// In the order of the file.
    const std::vector<ControlDefinition>& GetControlDefinitions() const { return controlDefinitions; }
    /// Null if there is none.
    const ControlDefinition* GetControlDefinition(std::string_view controlID) const;
    /// "MouseWheelUp" or "MouseWheelDown"; null for anything else.
    static const KeyCodeAxisDef* GetKeycodeAxisDefinition(std::string_view codeName);

    /// By their numbers.
    using ControlTable = std::array<std::optional<ControlAssignment>, std::size_t(Controls::TauntText10) + 1>;
    static void AddControlsFromDefinitions(ControlTable& table, std::span<const ControlDefinition> definitions);
    /// As in "Fire=Mouse0|Space,Reload=R". What can't be read is left out.
    static void AddControlsFromString(ControlTable& table, std::string_view text);

    // ---- What he does in this frame. Fingers on a region count while fingers are used, and a null region has none. What the HUD hides
    // can't be used by any means.

    /// Null if it has no keys.
    const ControlAssignment* GetControl(Controls control) const;
    ControlState GetControlState(Controls control) const;
    ControlState GetWeaponFire(const UIHelperTouchDetectRegion* region) const;
    ControlState GetWeaponReload(const UIHelperTouchDetectRegion* region) const;
    ControlState GetWeaponThermal(const UIHelperTouchDetectRegion* region) const;
    ControlState GetWeaponZoomSlider(const UIHelperTouchDetectRegion* region) const;
    struct ZoomKeys {
        bool zoomInPressed = false;
        bool zoomOutPressed = false;
    };
    /// With testSlider, none while the HUD's slider takes no input.
    ZoomKeys GetWeaponZoomInOut(bool testSlider) const;
    bool GetPowerupActivated(const UIHelperTouchDetectRegion* region, PowerUpType type) const;
    bool GetBackPressed() const { return GetControlState(Controls::Pause).pressed; }
    bool GetPausePressed() const { return GetBackPressed(); }

    // ---- His aim, and the pinch and the firm touch that come with it. In each frame, its owner invalidates and then updates it.

    void InvalidateAimInputs() { aimInput.Invalidate(); }
    void UpdateAimInputs(const UIHelperMultiTouchDetectRegion* region);
    /// Smoothed, y as the region counts it, or upwards for the mouse. Nothing while he doesn't aim.
    std::optional<Vector2> GetAim() const;
    /// Above 1 if he spreads two fingers.
    std::optional<float> GetPinchZoom() const;
    std::optional<ControlState> GetPressureFire() const;

    struct Orbit {
        Vector2 delta; ///< in pixels
        bool held = false;
    };
    /// For the kill camera, once in each frame.
    Orbit GetKillshotOrbitControls();

    // ---- Labels that name the keys. They show while the player wants them, and uses keys.

    /// The tips that somebody has. He is asked when they show or hide.
    using ControlTipProvider = Callback<std::vector<XUIControlTip*>()>;
    void AddControlTipProvider(const ControlTipProvider& provider);
    void RemoveControlTipProvider(const ControlTipProvider& provider);
    static void ShowControlTips(const ControlTipProvider& provider, bool show);
    /// Adds the first one on the object or below it. False if there is none.
    static bool AddControlTipFromGO(std::vector<XUIControlTip*>& tips, const SceneObject* object, Controls control);
    /// Binds it and adds it. The button may be null, and the number is the caller's. False for null.
    static bool AddControlTip(std::vector<XUIControlTip*>& tips, XUIControlTip* tip, Controls control, XUIButtonHelper* button, int userID);

    /// See describeControl.
    std::string DescribeControl(std::string_view control) const;

    void EachFrame() override;
    void OnMissionStart(SessionMission& mission) override;
    void OnMissionEnd(SessionMission& mission) override;

private:
    void NoticeLastPress();
    void UpdatePointer();
    static bool IsPointerNeeded();
    void UpdateControlTips();
    void CountTouches();
    float GetAimScalar() const;
    ControlState GetState(Controls control, bool isHidden, const UIHelperTouchDetectRegion* region) const;

    ControlScheme controlScheme = ControlScheme::MouseKeyboard;
    ControlScheme lastPressed = ControlScheme::MouseKeyboard;
    ControlTable controls;
    std::vector<ControlDefinition> controlDefinitions;

    AimInputs aimInput;
    AimInputs aimInputOrbit;
    std::vector<AimInputs::Finger> fingers; ///< kept for its memory
    bool mousePointerVisible = true;
    bool pointerLocked = false;     ///< by this
    bool mouseButtonsValid = false; ///< they were released since the pointer was hidden

    std::vector<ControlTipProvider> controlTipsProviders;
    bool controlTipsShown = false;
    bool controlTipsDirty = false;

    bool inputAnalytics = false;        ///< in a mission, which counts touches
    Map<std::int32_t, float> touchTime; ///< by the finger's id, in seconds
};
