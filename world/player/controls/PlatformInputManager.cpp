/*
 * Turns fingers, mouse and keys into one set of answers about what the player wants. Each frame it
 * first notices which kind of input was used last and, on a change, rebuilds the table of
 * controls; then it locks or frees the pointer, and then updates the keys, which depend on both.
 * The getters read that table and add the touches of a region the caller passes in. Aim is
 * separate: its owner calls UpdateAimInputs, and the getters for aim, pinch and pressure return
 * what that left in aimInput. Labels for keys are refreshed when they are switched on or off, or
 * when the table or their providers change.
 */
#include "world/player/controls/PlatformInputManager.h"

#include "core/StringHelper.h"
#include "data/BootFiles.h"
#include "data/DataFileProvider.h"
#include "data/ZubJson.h"
#include "engine/input/Input.h"
#include "engine/platform/MessageBox.h"
#include "flow/LessonServices.h"
#include "flow/MissionServices.h"
#include "flow/menus/MenuController.h"
#include "flow/sessions/PauseManager.h"
#include "levelscript/cutscenes/CutsceneManager.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionInstance.h"
#include "platform/SettingsManager.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/input/InputManager.h"
#include "ui/framework/input/UIHelperTouchDetectRegion.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/hud/GameHUDManager.h"
#include "ui/hud/XUIControlTip.h"
#include "ui/text/TextTokens.h"
#include "world/player/PlayerController.h"
#include "world/player/PowerUpType.h"
#include "world/player/cameras/CameraManager.h"
#include "world/player/controls/HUD_ZoomSlider.h"

using Zub::InputManager;

namespace
{

const ServiceRegistration<PlatformInputManager> service;
const BootFiles files(ProfileManager::idBoot4, &PlatformInputManager::LoadData);

// Both directions of the wheel are one axis, so its sign tells the two names apart.
constexpr KeyCodeAxisDef wheelKeys[] = {{"MouseWheelUp", "Mouse ScrollWheel", KeyCodeAxisDef::AxisStatus::Pos},
                                        {"MouseWheelDown", "Mouse ScrollWheel", KeyCodeAxisDef::AxisStatus::Neg}};

/// None, with a line in the log, if there is no such control.
Controls FindControl(std::string_view name, std::string_view where)
{
    for (const reflect::Enumerator& control : reflect::TypeOf<Controls>()->enumerators)
        if (StringHelper::EqualsIgnoreCase(control.name, name))
            return static_cast<Controls>(control.value);
    Log::Error(fmt::format("PlatformInputManager: Error in controlDef {}", where));
    return Controls::None;
}

/// Takes the part up to the separator out of the text.
std::string_view TakePart(std::string_view& text, char separator)
{
    // Without a separator the whole text is the part, and nothing is left. From
    // "Fire=Mouse0,Reload=R" a comma takes "Fire=Mouse0" and leaves "Reload=R". Both are views
    // into the caller's text, which has to outlive them.
    const std::size_t end = std::min(text.find(separator), text.size());
    const std::string_view part = text.substr(0, end);
    text.remove_prefix(std::min(end + 1, text.size()));
    return part;
}

// A type without a key gives None, which the table doesn't hold, so a finger is then the one way
// to activate it.
Controls GetControlOf(PowerUpType type)
{
    switch (type) {
    case PowerUpType::Scanner:
        return Controls::PowerupSC;
    case PowerUpType::Supercharge:
        return Controls::PowerupSU;
    case PowerUpType::SlowMo:
        return Controls::PowerupSM;
    case PowerUpType::ArmourPiercing:
        return Controls::PowerupAP;
    default:
        return Controls::None;
    }
}

Vector2 GetMousePosDelta()
{
    constexpr float pixels = 10; // in a unit of the axes
    return Vector2{Input::GetAxis("Mouse X"), Input::GetAxis("Mouse Y")} * pixels;
}

/// After the kill camera the level may go on with its next objective, and the player aims again.
bool IsFollowingLastShot(const PlayerController& player)
{
    const MissionInstance* mission = MissionManager::Current();
    // Without a mission there is no next objective, so a kill shot counts as the last.
    return PlayerController::finalKillShotActive ||
           (player.killShotTaken && (!mission || mission->missionEnding || mission->MissionEndRequested()));
}

void FindPressure(const UIHelperMultiTouchDetectRegion& region, AimInputs& aim)
{
    aim.pressureFireValid = Input::touchPressureSupported;
    // The old value is kept to tell a new press from one that goes on. Both flags are cleared
    // before the return below, so nothing stays held on a device without pressure.
    const bool wasHeld = std::exchange(aim.pressureFireHeld, false);
    aim.pressureFirePressed = false;
    if (!aim.pressureFireValid)
        return;
    const float sensitivity = SettingsManager::Instance()->GetTouchPressureFireSensitivity();
    // One firm finger is enough. With a maximum of 6 and a sensitivity of 0.5, it has to reach 3.
    for (int index = 0; index < region.NumTouches(); ++index)
        aim.pressureFireHeld |= region.TouchPressure(index) >= region.TouchPressureMax(index) * sensitivity;
    aim.pressureFirePressed = aim.pressureFireHeld && !wasHeld;
}

const HookFiller<PlatformInputManager> controlNames(describeControl, &PlatformInputManager::DescribeControl);

} // namespace

// ---- Which keys there are

void PlatformInputManager::LoadData(IDataFileProvider& provider)
{
    provider.RequestDataFile("ControlDefinitions.JSON", Bind<&PlatformInputManager::SetControlDefinitions>(this));
}

void PlatformInputManager::SetControlDefinitions(const std::string& json)
{
    controlDefinitions.clear();
    for (ControlDefinition& definition : ZubJson::ToRecords<ControlDefinition>(json, "ControlDefinitions.JSON")) {
        // Looks among those accepted so far, so the first one in the file stays.
        if (GetControlDefinition(definition.controlID)) {
            Log::Error(fmt::format("ControlDefinitions.JSON: {} is there twice, and the first one counts.", definition.controlID));
            continue;
        }
        // One with an unknown name stays in the list with None, and gets no place in the table.
        definition.controlEnum = FindControl(definition.controlID, definition.controlID);
        controlDefinitions.push_back(std::move(definition));
    }
    // Links are made after the list is complete, because growing the vector could move the
    // definitions and leave the pointers dangling.
    for (const ControlDefinition& last : controlDefinitions) {
        const auto first = std::ranges::find(controlDefinitions, last.baseControlID, &ControlDefinition::controlID);
        // Comparing addresses compares places in the file, so a range ends after its start and a
        // definition can't end its own. If B and C both name A as their base, in that order, A
        // ends at C, since the later one overwrites.
        if (first != controlDefinitions.end() && &*first < &last)
            first->rangeEndDefinition = &last;
    }
    // Builds the table anew from these definitions, although the scheme is the same.
    SetControlScheme(controlScheme);
}

const ControlDefinition* PlatformInputManager::GetControlDefinition(std::string_view controlID) const
{
    const auto found = std::ranges::find(controlDefinitions, controlID, &ControlDefinition::controlID);
    return found == controlDefinitions.end() ? nullptr : &*found;
}

const KeyCodeAxisDef* PlatformInputManager::GetKeycodeAxisDefinition(std::string_view codeName)
{
    const auto* found = std::ranges::find(wheelKeys, codeName, &KeyCodeAxisDef::codeName);
    return found == std::end(wheelKeys) ? nullptr : found;
}

void PlatformInputManager::AddControlsFromDefinitions(ControlTable& table, std::span<const ControlDefinition> definitions)
{
    for (const ControlDefinition& definition : definitions)
        if (definition.controlEnum != Controls::None)
            table[static_cast<std::size_t>(definition.controlEnum)] = ControlAssignment(definition.keyCodes);
}

void PlatformInputManager::AddControlsFromString(ControlTable& table, std::string_view text)
{
    // "Fire=Mouse0|Space" is split into the name "Fire" and the keys "Mouse0|Space". An entry
    // without exactly one equals sign is skipped silently, an unknown name with a line in the log.
    // The other entries still count.
    while (!text.empty()) {
        const std::string_view entry = TakePart(text, ',');
        std::string_view keys = entry;
        const std::string_view name = TakePart(keys, '=');
        if (std::ranges::count(entry, '=') != 1)
            continue;
        if (const Controls control = FindControl(name, entry); control != Controls::None)
            table[static_cast<std::size_t>(control)] = ControlAssignment(keys);
    }
}

void PlatformInputManager::SetControlScheme(ControlScheme scheme)
{
    controlScheme = scheme;
    // Assignments are replaced along with their state, so pointers from GetControl don't outlast a
    // change of scheme.
    controls = {};
    if (scheme == ControlScheme::MouseKeyboard)
        AddControlsFromDefinitions(controls, controlDefinitions);
    else
        AddControlsFromString(controls, "Pause=Escape"); // The back button of the device.
    // The labels name keys from the table, so they have to be filled in again even if they stay
    // visible.
    controlTipsDirty = true;
}

// ---- Each frame

void PlatformInputManager::EachFrame()
{
    // Comes first, so that the pointer and the keys below already follow the new scheme in the
    // frame of the change. It also runs before the constants are loaded.
    NoticeLastPress();
    if (!*MetaConstsManager::isLoaded)
        return;
    // Has to precede the controls, which are told whether mouse buttons count.
    UpdatePointer();
    for (std::optional<ControlAssignment>& control : controls)
        if (control)
            control->Update(mouseButtonsValid);
    UpdateControlTips();
    if (inputAnalytics && UsingTouchControls())
        CountTouches();
}

void PlatformInputManager::NoticeLastPress()
{
    const auto isFinger = [](const Touch& touch) { return touch.fingerId != Touch::mouse; };
    if (std::ranges::any_of(Input::GetTouches(), isFinger)) // The first finger also presses the mouse.
        lastPressed = ControlScheme::Touch;
    else if (Input::AnyWentDown() && !Input::WentDown(KeyCode::Escape)) // Which is also the back button of a device without other keys.
        lastPressed = ControlScheme::MouseKeyboard;
    else
        return;
    // Compared with the scheme in use, not with the last press, so a scheme that was set from
    // elsewhere gives way at the next press of the other kind.
    if (lastPressed == controlScheme)
        return;
    SetControlScheme(lastPressed);
    // The click that brought the mouse back isn't a shot either; the buttons have to be released
    // first.
    mouseButtonsValid = false;
}

void PlatformInputManager::UpdatePointer()
{
    // Until menus and pause exist the pointer stays free, but isn't reported as visible.
    const bool hasMenus = MenuController::NullableInstance() && PauseManager::ValidInstance();
    const bool isLocked = hasMenus && !UsingTouchControls() && !IsPointerNeeded();
    // The system's pointer is touched when the wish changes, not in each frame.
    if (pointerLocked != isLocked) {
        pointerLocked = isLocked;
        Input::SetPointer(!isLocked, isLocked);
    }
    mousePointerVisible = hasMenus && !UsingTouchControls() && !isLocked;
    // The click that sent the player back into the game isn't a shot.
    const auto isHeld = [](int button) { return Input::IsHeld(static_cast<KeyCode>(static_cast<int>(KeyCode::Mouse0) + button)); };
    // If a click on a menu hides the pointer while the button is still down, the buttons stay
    // invalid until a frame in which all seven are up. After that they remain valid until the
    // pointer shows again or the scheme changes.
    if (UsingTouchControls())
        mouseButtonsValid = true;
    else if (mousePointerVisible)
        mouseButtonsValid = false;
    else if (!mouseButtonsValid)
        mouseButtonsValid = std::ranges::none_of(std::views::iota(0, 7), isHeld);
}

bool PlatformInputManager::IsPointerNeeded()
{
    // The menus are asked first, so the player, the cutscenes and the HUD matter only in the game
    // itself.
    if (MenuController::GetMode() != MenuModes::inGame || MessageBox::GetTop() || UIRoot::IsModalActive() ||
        MissionServices::isResultShown())
        return true;
    const PlayerController* player = PlayerController::GetActivePlayer();
    if (!player || IsFollowingLastShot(*player)) // There is nobody to aim.
        return true;
    const CutsceneManager* cutscenes = CutsceneManager::Instance();
    // A cutscene that leaves the player control keeps the pointer locked while he aims.
    if (cutscenes && cutscenes->cutscenePlaying &&
        !(cutscenes->allowPlayerControl && CameraManager::Instance()->aimWeight > 0)) // It can be skipped by a click.
        return true;
    GameHUDManager& hud = *GameHUDManager::Instance();
    // A pause made by a lesson doesn't free the pointer by itself, but a message that waits for a
    // touch does.
    return (PauseManager::GamePaused() && !LessonServices::isLessonPausing()) || LessonServices::lessonMessage().waitsForTouch ||
           hud.IsScorecardShowing(false);
}

void PlatformInputManager::CountTouches()
{
    const auto mission = MissionManager::Current();
    if (!mission)
        return;
    for (const Touch& touch : Input::GetTouches()) {
        float& seconds = touchTime[touch.fingerId];
        // Fingers' ids are used again, so a new touch starts from zero.
        if (touch.phase == TouchPhase::Began)
            seconds = 0;
        else if (touch.phase != TouchPhase::Ended && touch.phase != TouchPhase::Canceled)
            seconds += touch.deltaTime;
        else {
            // Touches count when they end, also if canceled; one still down at the end of the
            // mission is left out. One that begins, lasts three frames of 0.02 s and then ends
            // adds 1 to the count and 0.06 s to the duration.
            ++mission->screenTouchCount;
            mission->screenTouchDuration += std::exchange(seconds, 0.f);
        }
    }
}

// ---- What the player does

const ControlAssignment* PlatformInputManager::GetControl(Controls control) const
{
    // A negative number becomes a huge index here, so the test of the size turns it away too.
    const auto index = static_cast<std::size_t>(control);
    return index < controls.size() && controls[index] ? &*controls[index] : nullptr;
}

ControlState PlatformInputManager::GetControlState(Controls control) const
{
    const ControlAssignment* assignment = GetControl(control);
    return assignment ? assignment->state : ControlState();
}

ControlState PlatformInputManager::GetState(Controls control, bool isHidden, const UIHelperTouchDetectRegion* region) const
{
    // Hiding comes before keys and fingers alike, so a hidden button can't be used by its key
    // either.
    if (isHidden)
        return {};
    ControlState state = GetControlState(control);
    // The region adds to the key's state. With fingers the table holds just Pause, so for weapons
    // the region is what counts.
    if (region && UsingTouchControls()) {
        state.pressed |= region->TouchPressed();
        state.held |= region->TouchHeld();
    }
    return state;
}

ControlState PlatformInputManager::GetWeaponFire(const UIHelperTouchDetectRegion* region) const
{
    GameHUDManager& hud = *GameHUDManager::Instance();
    // Without a HUD screen nothing counts as hidden, and the control works. Reload, thermal and
    // power-ups follow the same rule.
    return GetState(Controls::Fire, hud.HasScreen() && !hud.GetHUDFireVisible(), region);
}

ControlState PlatformInputManager::GetWeaponReload(const UIHelperTouchDetectRegion* region) const
{
    GameHUDManager& hud = *GameHUDManager::Instance();
    return GetState(Controls::Reload, hud.HasScreen() && !hud.GetReloadVisible(), region);
}

ControlState PlatformInputManager::GetWeaponThermal(const UIHelperTouchDetectRegion* region) const
{
    GameHUDManager& hud = *GameHUDManager::Instance();
    return GetState(Controls::Thermal, hud.HasScreen() && !hud.GetHUDThermalVisible(), region);
}

ControlState PlatformInputManager::GetWeaponZoomSlider(const UIHelperTouchDetectRegion* region) const
{
    // None has no keys, so this answers to fingers alone.
    return GetState(Controls::None, false, region);
}

PlatformInputManager::ZoomKeys PlatformInputManager::GetWeaponZoomInOut(bool testSlider) const
{
    const HUD_ZoomSlider* slider = testSlider ? GameHUDManager::Instance()->HUDZoomSlider() : nullptr;
    // Without a slider the keys work as if it hadn't been asked for.
    if (slider && slider->IsDisabled())
        return {};
    return {GetControlState(Controls::ZoomIn).pressed, GetControlState(Controls::ZoomOut).pressed};
}

bool PlatformInputManager::GetPowerupActivated(const UIHelperTouchDetectRegion* region, PowerUpType type) const
{
    GameHUDManager& hud = *GameHUDManager::Instance();
    if (hud.HasScreen() && !hud.GetPowerUpVisible(type))
        return false;
    // A key acts when it goes down, a finger when it's lifted inside the region, so the player can
    // slide off the button to change his mind.
    return GetControlState(GetControlOf(type)).pressed || (region && UsingTouchControls() && region->TouchReleased() &&
                                                           !region->TouchCanceled() && region->ContainsPosition(region->TouchPosition()));
}

// ---- His aim

float PlatformInputManager::GetAimScalar() const
{
    return PlayerController::playerSettings->aimTouchDamping;
}

void PlatformInputManager::UpdateAimInputs(const UIHelperMultiTouchDetectRegion* region)
{
    if (!UsingTouchControls()) {
        // The mouse aims only while the pointer is hidden; otherwise its movement belongs to the
        // menus.
        aimInput.UpdateFromMouse(!mousePointerVisible, Input::IsHeld(KeyCode::Mouse0), GetMousePosDelta(), GetAimScalar());
        return;
    }
    // Without a region the aim stays as its owner's call of InvalidateAimInputs left it.
    if (!region)
        return;
    // The list is shared with GetKillshotOrbitControls, so it's filled afresh in both and holds
    // nothing between calls.
    fingers.clear();
    for (int index = 0; index < region->NumTouches(); ++index) {
        const auto* touch = region->GetTouchInfo(index);
        fingers.push_back({touch->fingerID.value_or(0), touch->touchPos});
    }
    aimInput.UpdateFromTouches(fingers, GetAimScalar());
    FindPressure(*region, aimInput);
}

std::optional<Vector2> PlatformInputManager::GetAim() const
{
    return aimInput.aimValid ? std::optional(aimInput.aimDelta) : std::nullopt;
}

std::optional<float> PlatformInputManager::GetPinchZoom() const
{
    return aimInput.pinchZoomValid ? std::optional(aimInput.pinchZoomScalar) : std::nullopt;
}

std::optional<ControlState> PlatformInputManager::GetPressureFire() const
{
    // Nothing means that the device can't measure pressure, which differs from a state in which
    // nobody presses.
    if (!aimInput.pressureFireValid)
        return {};
    return ControlState{aimInput.pressureFirePressed, aimInput.pressureFireHeld};
}

PlatformInputManager::Orbit PlatformInputManager::GetKillshotOrbitControls()
{
    if (UsingTouchControls()) {
        fingers.clear();
        // The orbit takes fingers anywhere on the screen, not those of one region. It has an
        // AimInputs of its own, so that it doesn't disturb the aim's.
        for (int index = 0; index < InputManager::TouchCount(); ++index)
            if (InputManager::TouchActive(index))
                fingers.push_back({InputManager::FingerID(index), InputManager::TouchPosition(index)});
        aimInputOrbit.UpdateFromTouches(fingers, GetAimScalar());
    } else {
        // Valid even with the pointer visible, because IsPointerNeeded frees the pointer during
        // the last kill shot, when this camera is turned.
        aimInputOrbit.UpdateFromMouse(true, Input::IsHeld(KeyCode::Mouse0), GetMousePosDelta(), GetAimScalar());
    }
    return {aimInputOrbit.aimDeltaRaw, aimInputOrbit.aimHeld};
}

// ---- Labels that name the keys

std::string PlatformInputManager::DescribeControl(std::string_view control) const
{
    const reflect::Enumerator* known = reflect::TypeOf<Controls>()->FindEnumerator(control);
    const ControlAssignment* assignment = known ? GetControl(static_cast<Controls>(known->value)) : nullptr;
    const std::string name = assignment ? assignment->GetDisplayName(0) : "";
    // A name such as "Space" becomes "[Space]". Unknown controls and those without keys give an
    // empty text instead of empty brackets.
    return name.empty() ? "" : fmt::format("[{}]", name);
}

void PlatformInputManager::UpdateControlTips()
{
    // Holding the key for ShowTips shows the labels for that time, even if the setting is off.
    const bool show = !UsingTouchControls() && (SettingsManager::Instance()->GetControlTips() || GetControlState(Controls::ShowTips).held);
    if (show == controlTipsShown && !controlTipsDirty)
        return;
    controlTipsShown = show;
    // Cleared before the providers are asked, so that a change they cause is taken up in the next
    // frame.
    controlTipsDirty = false;
    // Goes through a copy, because a provider that adds or removes one while it's asked would
    // otherwise invalidate the loop.
    for (const ControlTipProvider& provider : std::vector(controlTipsProviders))
        ShowControlTips(provider, show);
}

void PlatformInputManager::AddControlTipProvider(const ControlTipProvider& provider)
{
    if (std::ranges::find(controlTipsProviders, provider) == controlTipsProviders.end())
        controlTipsProviders.push_back(provider);
    // The new tips aren't shown here but in the next UpdateControlTips, which then goes through
    // the providers even if the visibility is the same.
    controlTipsDirty = true;
}

void PlatformInputManager::RemoveControlTipProvider(const ControlTipProvider& provider)
{
    // The tips are hidden while the provider can still name them. The others are then refreshed,
    // which brings back a tip that two of them share.
    ShowControlTips(provider, false);
    std::erase(controlTipsProviders, provider);
    controlTipsDirty = true;
}

void PlatformInputManager::ShowControlTips(const ControlTipProvider& provider, bool show)
{
    if (!provider)
        return;
    for (XUIControlTip* tip : provider())
        if (tip)
            tip->Show(show);
}

bool PlatformInputManager::AddControlTipFromGO(std::vector<XUIControlTip*>& tips, const SceneObject* object, Controls control)
{
    return object && AddControlTip(tips, object->GetComponentInChildren<XUIControlTip>(true), control, nullptr, 0);
}

bool PlatformInputManager::AddControlTip(std::vector<XUIControlTip*>& tips, XUIControlTip* tip, Controls control, XUIButtonHelper* button,
                                         int userID)
{
    if (!tip)
        return false;
    tip->SetControlID(control);
    tip->SetLinkToButton(button);
    tip->SetUserID(userID);
    // Filled in after control, button and user are set, so that it can use them. The tip isn't
    // shown here; that is left to ShowControlTips.
    tip->Populate();
    tips.push_back(tip);
    return true;
}

// ---- Sessions and missions

void PlatformInputManager::OnMissionStart(SessionMission& /*mission*/)
{
    // Both aims start fresh, so that no movement from the previous mission carries over, and touch
    // times left by unfinished touches are dropped.
    aimInput.Init();
    aimInputOrbit.Init();
    touchTime.clear();
    inputAnalytics = true;
}

void PlatformInputManager::OnMissionEnd(SessionMission& /*mission*/)
{
    // Stops the counting; the times that remain are cleared at the next start.
    inputAnalytics = false;
}

#include "world/player/controls/PlatformInputManager.described.h"
