// MenuController.h: the menus: which screen is shown, how the player came there, and what all screens share.
//
//     MenuController::TransitionToMode(MenuModes::armory, ArmoryRequest{.focusOnType = "rifle"});
#pragma once

#include <any>
#include <array>
#include <optional>
#include <typeinfo>

#include "core/EventManager.h"
#include "core/MenuModes.h"
#include "core/ResourceController.h"
#include "flow/menus/FullScreenTransition.h"
#include "flow/menus/IMenuOverlay.h"
#include "flow/menus/IModalDialog.h"
#include "flow/sessions/IGameSession.h"
#include "server/MetaID.h"
#include "ui/framework/lookup/UIElementContainer.h"

class Camera;
class GameSession;
class IProgress;
class ManagedMenuModeController;
class MenuMode;
class UIHelper;
class UIRoot;
class ZubYieldInstruction;
struct UIColourContainer;
struct UIPrefabContainer;
struct UITextureContainer;

/// One step on the way by which the player came to a screen. What the numbers and the identifier mean is up to the screen.
struct MenuModeData {
    MenuModes mode = MenuModes::undefined;
    MetaID userMetaID = {};
    int userInt1 = 0;
    int userInt2 = 0;
    std::any request = {}; ///< see MenuController::RequestOf
};

class MenuModeChangedEventArgs final : public EventArguments
{
public:
    MenuModeChangedEventArgs(MenuModes oldMode, MenuModes newMode) : oldMode(oldMode), newMode(newMode) {}
    const MenuModes oldMode;
    const MenuModes newMode;
};

/// There is one in each boot, from its end to the next restart: it stands in its template beside the cameras of the interface. What is
/// static does nothing while there is none.
class MenuController final : public ResourceController<MenuController>, public IGameSession
{
    REFLECTED_OBJECT(MenuController)

public:
    // ---- Its life: the shell calls these

    static Task<> LoadAndCreateMenuController(std::shared_ptr<IProgress> progress);
    static Task<> ReleaseMenuController();
    /// Who is told how far the menus are loaded.
    static std::shared_ptr<IProgress> GetProgress() { return progressInterface; }
    /// Loads what MenuControllerAssets holds, once in each run.
    static std::shared_ptr<ZubYieldInstruction> LoadMenuControllerAssets();
    /// For the log: the template's name and the copy's number.
    static std::string UIAssetName(const SceneObject& object);
    static void Activate(bool active);
    static bool MenuRunning() { return NullableInstance() && NullableInstance()->menuRunning; }
    /// Chooses the first screen of this boot, and ends when it's there.
    Task<> SetFrontendInitialMode(int bootCount);
    void Shutdown() const;

    // ---- Screens

    static MenuModes GetMode();
    static void TransitionToHome() { TransitionToMode(MenuModes::map); }
    /// Nothing happens if the current screen holds the player, or while another change is under way. If he can't go to "inGame", the next
    /// session is forgotten.
    static void TransitionToMode(MenuModes mode) { TransitionToMode(mode, std::any()); }
    /// Tells the screen what the player comes for.
    template<class Request>
    static void TransitionToMode(MenuModes mode, Request request)
    {
        GoOrWish({.mode = mode, .request = std::move(request)});
    }
    /// These two don't wait for the result of a mission to be seen: see ScreenSteps::takeWish.
    static void TransitionToMode(MenuModes mode, MetaID userMetaID, int userInt1 = 0, int userInt2 = 0);
    static void TransitionToMode(MenuModeData step);
    static void TransitionToPreviousMode();
    /// A screen hasn't let the player go to that mode, and now does. He comes for what he wanted there.
    static void TransitionToRefusedMode(MenuModes mode);
    /// What the player has come to the current screen for, or a default one. What the screen changes in it counts when he comes back to it,
    /// so that it can keep there where he was.
    template<class Request>
    static Request& RequestOf()
    {
        std::any& request = GetRequest();
        auto* own = std::any_cast<Request>(&request);
        return own ? *own : request.emplace<Request>();
    }
    /// Asks no screen whether the player may leave, and leaves the way there as it is. While another change is under way only "exit" is
    /// remembered, and from there no screen follows.
    static void SetMode(MenuModes mode);
    /// The same without a transition.
    static void ForceSetMode(MenuModes mode);
    static bool IsChangeAllowed(MenuModes newMode);
    /// Whether there is a screen for the mode, loaded or not.
    static bool IsRegistered(MenuModes mode);
    /// Whether a change of screens is under way. From "exit" no other follows.
    static bool IsLeavingScreen();

    /// The way by which the player came, with the current screen at the end. The map is where every way begins, and never on it.
    static std::vector<MenuModeData>& GetModeStack();
    static void ResetModeStack() { GetModeStack().clear(); }
    static MenuModes GetPreviousMode();
    static bool GetHasPushedMode(MenuModes mode);
    /// So that the way back leads over that screen.
    static void PushMode(MenuModes mode, MetaID userMetaID = {}, int userInt1 = 0, int userInt2 = 0);
    static void RemovePreviousMode();
    /// Returns how many there were.
    static int RemovePreviousMode(MenuModes mode);

    /// The game boots again, as after a change of language.
    static void ForceRestart();
    /// Leaves the menus as soon as possible. From then on there is no way back.
    static void PanicExit();
    /// How long the way out waits for what still goes on in the menus, in seconds. Then that is stopped.
    static constexpr int exitPatience = 30;
    bool IsPanicExit() const { return panicExit; }

    /// The screen's object, also when it isn't shown. Null if it isn't loaded or known.
    static MenuMode* RawLogicMode(MenuModes mode);
    /// The screen that is exactly a T.
    template<class T>
    static T* RawLogicMode()
    {
        return static_cast<T*>(FindMode(typeid(T)));
    }
    static std::vector<MenuModes> EnumerateManagedModes();

    // ---- The loaded templates of screens. Null, or empty, without one.

    /// Whether the mode has one, loaded or not.
    static bool HasTemplate(MenuModes mode);
    static SceneObject* ModeRoot(MenuModes mode);
    static UIRoot* ModeUIRoot(MenuModes mode);
    static std::vector<UIRoot*> ModeUIRoots(MenuModes mode);
    static void EnableModeUIRoot(MenuModes mode, bool enable);
    static void ForceUIRootUpdate(MenuModes mode);

    // ---- For MenuMode

    void OnUIModeBegin(MenuModes mode);
    static void OnUIModeEnd(MenuModes mode, int seconds);
    static void OnUIModeBeginTransitionOut(MenuModes nextMode);
    static void ProcessTransitionOut(MenuModes thisMode, MenuModes nextMode);

    /// Whether a screen has the strip at the top, and the fold-out at the right.
    struct StripUsage {
        bool top = false;
        bool right = false;
    };
    static StripUsage GetOverlayStripUsage(MenuModes mode);

    // ---- The device's back key: the last one who wants it gets it

    using BackButtonDelegate = Callback<void()>;
    void PushBackButtonDelegate(BackButtonDelegate handler, IModalDialog* dialog = nullptr);
    void PopBackButtonDelegate(const BackButtonDelegate& handler);
    void InvokeBackButtonOnModalDialogIfTopMost(const IModalDialog& dialog) const;
    /// Whether a dialog is among them.
    static bool IsDialogOpen();
    /// Whether the key counts now. Without this it does while controls react to the player.
    static inline Global<Callback<bool()>> acceptsBackButton;

    // ---- The cameras of the interface. Null without one

    enum class UICameraID {
        Main,
        Overlay,
        OverlayShop,
        Confirmation,
        ConfirmationOverlay,
        Background,
        Transition,
        TutorialForeground,
        PuppetCollision
    };
    /// All but those of the background and the transition show what the main one does.
    static Camera* GetUICamera(UICameraID id);
    static Camera* MainUICamera() { return GetUICamera(UICameraID::Main); }
    static Camera* BackgroundUICamera() { return GetUICamera(UICameraID::Background); }
    /// That which shows the elements of a layer.
    static Camera* GetLayerCamera(int layer);
    static void SetUIRootCamera(MenuModes mode);

    /// Such a camera is on while anybody uses it. Who pushes twice pops twice. A dialog is shown by it from then on.
    static void PushCameraUsage(UICameraID id, Object& user, IModalDialog* dialog = nullptr);
    static void PopCameraUsage(UICameraID id, const Object& user);

    // ---- The cover under which screens change, and the flash

    TimelineController* GetGenericTransitionTimeline();
    void EnableGenericTransition(bool coverSocialFoldout, int zIndex);
    void DisableGenericTransition();
    static void EnableTransitionCamera();
    static bool GetIsTransitionCameraEnabled();
    static bool GenericTransitionActive() { return GetIsTransitionCameraEnabled(); }
    /// Calls back at the end: at once if there is no flash.
    void StartWhiteOutTransition(bool fadeToWhite, const Callback<void()>& onFinish);

    // ---- What all screens share

    /// Finds it in the template that the menus begin with.
    void BindCommonUIElements();
    void HideCommonUIElements() const;
    static void AwakeCommonUIElements();
    const UIElementContainer* UICommonElements() const { return uiCommonElements ? &*uiCommonElements : nullptr; }
    const std::shared_ptr<UIHelper>& GetUIHelper() const { return uiHelper; }

    enum class BackgroundImage { Frontend = 0, Character = 1, Gradient = 2, Campaign = 3, Generic = 0 };
    static void ShowBackgroundImage(BackgroundImage type);
    static void HideBackgroundImage();
    static void EnableUIReflectionProbe(bool enable);

    static inline Global<Ref<IMenuOverlay>> topStrip;
    static inline Global<Ref<IMenuOverlay>> shopFoldout;
    static inline Global<Ref<IMenuOverlay>> socialFoldout;

    /// Null while MenuControllerAssets isn't loaded.
    static UIPrefabContainer* uiPrefabs();
    static UITextureContainer* uiTextures();
    static UIColourContainer* uiColours();

    // ---- Sounds of the menus

    /// The player's choice.
    static void UpdateAudioState(bool musicOn, bool sfxOn);
    /// The title music, and the sounds of where the menus play.
    void PlayMainUIAudio(bool state);
    static const char* GetMainUIMusicName() { return "Music/Title"; }

    // ---- Missions

    /// A session without a mission, for what the menus show.
    static std::shared_ptr<GameSession> CreateUISession(const std::string& location);
    /// What the player is about to play: screens hand it to one another.
    TRANSIENT std::shared_ptr<GameSession> gamePlayGameSession;
    void OnMissionStart(SessionMission& mission) override;

    // ---- Told to whoever listens

    static inline Global<Event<void(MenuModes mode)>> screenBeginning; ///< before it shows anything
    static inline Global<Event<void(MenuModes mode)>> screenBegan;
    static inline Global<Event<void(MenuModes mode)>> screenEnded;
    static inline Global<Event<void(MenuModes oldMode, MenuModes newMode)>> changeRequested;

    // ---- Its template says

    int defaultTransitionZIndex = 200; ///< how high the cover lies
    /// Which screens stay loaded while another one is shown, for most devices and for those with little memory: see ModeCompatibility.
    std::array<std::vector<std::string>, 2> modeCompatibilityMaps;

    void WhenCreated() override;
    void WhenStarted() override;
    void EachFrame() override;
    void EachFrameLate() override;
    void WhenDestroyed() override;

private:
    struct UICamera {
        std::string_view name;
        int layer = -1;
        bool followsMain = true;
        Ref<Camera> camera = {};
        std::vector<Ref<Object>> users = {};
    };
    struct BackButtonStackEntry {
        BackButtonDelegate handler;
        Ref<IModalDialog> dialog;
    };

    void BroadcastModeChange(MenuModes newMode, MenuModes oldMode);
    /// Returns the screen that comes after them.
    Task<MenuModes> ShowFirstSteps(bool isFirstVipDue);
    void StartChange(MenuModes from, MenuModes to, bool isCovered);
    /// Null if none to that mode can begin now.
    static ManagedMenuModeController* PrepareChange(MenuModes mode);
    /// Logs an error if there is none.
    static bool HasScreen(MenuModes mode);
    /// The player can't go to the mission that was to come: or he would pay for it at the next change of screens.
    static void DropNextSession();
    static void GoOrWish(MenuModeData step);
    /// If not, it's remembered for TransitionToRefusedMode.
    static bool MayGo(const MenuModeData& step);
    static std::any& GetRequest();
    /// Null without menus.
    static ManagedMenuModeController* GetModes();
    static MenuMode* FindMode(const std::type_info& type);

    Camera* FindCamera(UICameraID id);

    std::shared_ptr<ManagedMenuModeController> menuModeController;
    TRANSIENT std::shared_ptr<UIHelper> uiHelper;
    TRANSIENT std::vector<MenuModeData> modeStack;
    TRANSIENT std::any mapRequest; ///< the map is never on that stack
    TRANSIENT MenuModeData refusedStep;
    TRANSIENT std::vector<BackButtonStackEntry> backButtonDelegateStack;
    TRANSIENT std::optional<UIElementContainer> uiCommonElements;
    TRANSIENT FullScreenTransition fullScreenTrans_Default{"Grid: Transition"};
    TRANSIENT FullScreenTransition fullScreenTrans_WhiteOut{"Grid: WhiteFlashTransition"};
    TRANSIENT std::array<UICamera, 9> cameras; ///< by UICameraID
    bool menuRunning = false;
    bool panicExit = false;
    bool mainUIAudioState = false;
    MenuModes frameStartMenuMode = MenuModes::undefined;
    MenuModes requestedMode = MenuModes::undefined; ///< of the last change that began

    static inline Global<std::shared_ptr<IProgress>> progressInterface;
};
