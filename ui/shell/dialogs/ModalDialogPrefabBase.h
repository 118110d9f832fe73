// ModalDialogPrefabBase.h: the base of all dialogs. A dialog is a widget on a UIRoot that is "modal"; directly below that lies its box.
//
//     class ModalDialog_Rename final : public ModalDialogPrefabBase
//     {
//         REFLECTED_OBJECT(ModalDialog_Rename)
//     public:
//         struct Payload {
//             std::string oldName;
//         };
//         using Answer = std::string; // Empty if the player has closed it.
//         static Task<std::string> Ask(Payload payload) { return Await<ModalDialog_Rename>(prefabDialogRenamePlayer, std::move(payload)); }
//
//         Ref<XUIButtonHelper> buttonRename;
//         TRANSIENT Payload payload;
//         TRANSIENT Answer answer;
//
//     protected:
//         void Populate() override;
//         void OnAndroidBackButton() override { HideI(); }
//     };
//     ...
//     const std::string name = co_await ModalDialog_Rename::Ask({.oldName = "Mila"});
//
// uiPrefabs in sample/menus/MenuControllerAssets.json names the template. ModalDialog_GenericEnterText is an example.
#pragma once

#include "core/Layers.h"
#include "core/MenuModes.h"
#include "engine/Callback.h"
#include "flow/menus/IModalDialog.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/lookup/Widget.h"
#include "ui/shell/dialogs/DialogCameraHelper.h"

class UIFader;
class UIRoot;
class UIScaler;
class XUIButtonHelper;
struct UIPrefabContainer;

/// How a dialog is shown, whatever it is about.
struct DialogBasePayload {
    enum class FaderType { None, Standard, Dark };

    FaderType fader = FaderType::Standard;    ///< what lies behind it
    bool setMainCamera = true;                ///< otherwise its root keeps the camera that it has
    float delayBeforePossibleClosing = 0.1f;  ///< seconds in which touches beside the box don't close it
    bool ignoreBackgroundClick = false;       ///< they never do
    bool syncBkgndFadeOutWithContent = false; ///< what is dimmed comes back while the dialog goes, not after that
    bool autoDetectUIFader = true;            ///< otherwise it has those that its template names
    bool autoDetectUIScaler = true;
};

/// It stands below the menus, and goes with the screen that has opened it. What it holds (the wait for it, what is dimmed behind it, its
/// camera, the back key) ends with it, however it goes.
class ModalDialogPrefabBase : public Widget, public IModalDialog
{
    REFLECTED_OBJECT(ModalDialogPrefabBase)

public:
    // ---- Opening dialogs. Their data are there before Populate.

    using Prefab = Ref<SceneObject> UIPrefabContainer::*;
    /// Null if there are no menus, if the template is missing, or if there may be only one and there is.
    template<class Dialog>
    static Dialog* Show(Prefab prefab, typename Dialog::Payload payload, const DialogBasePayload& options = {})
    {
        if (Dialog::isSingle && FindOpen<Dialog>())
            return nullptr;
        auto* dialog = static_cast<Dialog*>(Make(prefab, *reflect::TypeOf<Dialog>()));
        if (dialog)
            ShowInstantiated(*dialog, std::move(payload), options);
        return dialog;
    }
    /// Shows it, and ends when it's gone. If it goes without an answer, or never comes, that is Answer(): "no", or nothing.
    template<class Dialog>
    static Task<typename Dialog::Answer> Await(Prefab prefab, typename Dialog::Payload payload, DialogBasePayload options = {})
    {
        Dialog* dialog = Show<Dialog>(prefab, std::move(payload), options);
        if (!dialog)
            co_return typename Dialog::Answer();
        const MemoryKeeper keeper(*dialog);
        co_await dialog->gone;
        co_return dialog->answer;
    }
    /// One that was there before, such as a part of a screen, for which EmbeddedInstance is true.
    template<class Dialog>
    static void ShowInstantiated(Dialog& dialog, typename Dialog::Payload payload, const DialogBasePayload& options = {})
    {
        if (dialog.isOpen)
            return;
        dialog.payload = std::move(payload);
        if constexpr (requires { dialog.answer; })
            dialog.answer = {};
        dialog.ShowI(options);
    }
    /// The oldest that is shown, or null.
    template<class Dialog>
    static Dialog* FindOpen()
    {
        return static_cast<Dialog*>(FindOpen(*reflect::TypeOf<Dialog>()));
    }
    /// What a class says whose dialogs never stand above each other.
    static constexpr bool isSingle = false;

    /// All are gone at once.
    static void OnExitUI();

    // ---- For its owner

    /// As if the player had pressed the back key. Then the action is called, unless the dialog has one of its own for that.
    void DoAndroidBackButton(Callback<void()> onClosed);
    void DoAndroidBackButton() override { DoAndroidBackButton({}); }
    void SetRootCamera(Camera& camera) override;
    void SetOnUpdateDelegate(Callback<void()> action) { onUpdateDelegate = std::move(action); } ///< in each frame
    void SetOnHideDelegate(Callback<void()> action) { onHideDelegate = std::move(action); }     ///< once, when it begins to go
    void SetOnClosedDelegate(Callback<void()> action) { onClosedDelegate = std::move(action); } ///< once, when it's gone
    const Callback<void()>& GetOnCloseDelegate() const { return onClosedDelegate; }

    /// As MenuMode::GetTutorialState, for the time in which it's in front of the screen.
    virtual std::string_view GetTutorialState() const { return {}; }

    // Those that come with a later layout are found when it's shown.
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockHeaderTitle;
    MARKED(SafeUIAttribute) Ref<XUIButtonHelper> uiButtonHeaderClose;
    MARKED(SafeUIAttribute) Ref<UIFader> uiFader;
    MARKED(SafeUIAttribute) Ref<UIScaler> uiScaler;
    float fadeDuration = 0.15f;                    ///< in seconds
    Layers backgroundFaderLayer = Layers::Default; ///< by default that of the dialog

    void EachFrame() override;

protected:
    // ---- What a dialog overrides. Of those that do something here it calls the base's, too.

    /// On which the whole dialog is shown, with the camera for it. Asked when its data are there.
    virtual Layers GetLayer() const { return Layers::ZubUI_Confirmation; }
    /// Shows its data.
    virtual void Populate() {}
    /// For what has to be loaded first: it appears when this ends. If this or Populate throws, the dialog is gone.
    virtual Task<> Populate_Async();
    virtual void OnShowStart() {}
    /// It's there, and the player can press its buttons.
    virtual void OnShowComplete();
    /// It begins to go.
    virtual void OnPreHide();
    /// It's gone.
    virtual void OnHideComplete();
    /// Events of the game to which it listens while it's shown.
    virtual void RegisterEventListeners() {}
    virtual void RemoveEventListeners() {}
    /// What the back key, the button in the header and touches beside the box do: usually HideI.
    virtual void OnAndroidBackButton() {}
    /// Whether it belongs to something else, which shows it again.
    virtual bool EmbeddedInstance() const { return false; }

    /// While it comes or goes. Whoever sets an answer asks before.
    bool IsBusy() const { return inStartup || inShutdown; }
    /// Lets it go, unless it's busy.
    void HideI();
    /// It's gone at once.
    void ForceRemoveI();
    UIRoot* GetRoot() const { return uiRoot; }
    /// For one that fills the screen: see DialogCameraHelper. From now on its own cameras show instead, but for those that it turns on and
    /// off itself.
    void HideWorld(int hiddenLayers, const std::vector<Camera*>& others = {}) { cameras.emplace(hiddenLayers, &GetSceneObject(), others); }

private:
    static ModalDialogPrefabBase* Make(Prefab prefab, const reflect::Type& type);
    static ModalDialogPrefabBase* FindOpen(const reflect::Type& type);

    void ShowI(const DialogBasePayload& options);
    Task<> ShowWhenReady();
    void PostPopulateI();
    void Hold();
    void LetGo() override;
    /// Begins to fade and to scale, and then calls. Returns whether it does.
    bool Animate(bool in, const Callback<void()>& done);
    void OnBackgroundClick(UIRoot& root);
    void OnBack();
    void OnScreenEnded(MenuModes mode);

    Ref<UIRoot> uiRoot;
    DialogBasePayload basePayload;
    bool isOpen = false;
    bool inStartup = false;
    bool inShutdown = false;
    double closableFrom = 0; ///< in unscaled time
    TaskSource<> gone;       ///< set when it is

    Callback<void()> onUpdateDelegate;
    Callback<void()> onHideDelegate;
    Callback<void()> onClosedDelegate;

    // What it holds.
    std::optional<UIHelper::ServerWaitScope> wait; ///< until it appears
    std::shared_ptr<UIHelper> background;          ///< that has a fader for it
    int backgroundFaderSlot = -1;
    Callback<void()> backButton;
    Callback<void(MenuModes mode)> screenListener;
    MenuModes screen = MenuModes::undefined;
    std::optional<Layers> cameraLayer;
    std::optional<DialogCameraHelper> cameras;

    static inline Global<std::vector<Ref<ModalDialogPrefabBase>>> openDialogs;
};
