/*
 * Takes a dialog from its template to its end. Make copies the template inactive, ShowI enters the
 * copy in openDialogs and starts ShowWhenReady, and that fills it before PostPopulateI turns it on
 * and Hold takes camera, fader and back key. HideI goes out with an animation and ForceRemoveI
 * without one; both pass through OnPreHide and OnHideComplete to LetGo, which gives everything
 * back and sets gone, for which Await waits. isOpen, inStartup and inShutdown decide which of
 * these steps may run, so they have to change in this order.
 */
#include "ui/shell/dialogs/ModalDialogPrefabBase.h"

#include "core/FlowAnalytics.h"
#include "core/Helper.h"
#include "engine/Log.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "flow/menus/MenuController.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/framework/motion/UIFader.h"
#include "ui/framework/motion/UIScaler.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/text/UIFontManager.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

constexpr float usualDelay = -1; ///< of the sign that somebody waits, and of what is dimmed

using CameraID = MenuController::UICameraID;

/// Which has to be on for a dialog on that layer. The main one always is.
CameraID FindCameraFor(Layers layer)
{
    switch (layer) {
    case Layers::ZubUI_Overlay:
        return CameraID::Overlay;
    case Layers::ZubUI_OverlayShop:
        return CameraID::OverlayShop;
    case Layers::ZubUI_Confirmation:
        return CameraID::Confirmation;
    case Layers::ZubUI_ConfirmationOverlay:
        return CameraID::ConfirmationOverlay;
    case Layers::Tutorial_Foreground:
        return CameraID::TutorialForeground;
    default:
        return CameraID::Main;
    }
}

/// Texts come or go, so letters may need the place.
void ShowFontChangesSoon()
{
    if (UIFontManager* fonts = UIFontManager::NullableInstance())
        fonts->ResetFontAtlasRefreshing();
}

} // namespace

// ---- Opening

ModalDialogPrefabBase* ModalDialogPrefabBase::Make(Prefab prefab, const reflect::Type& type)
{
    const UIPrefabContainer* prefabs = MenuController::uiPrefabs();
    MenuController* menus = MenuController::NullableInstance();
    const SceneObject* original = prefabs ? prefabs->*prefab : nullptr;
    if (!menus) {
        Log::Warning("A dialog can't be shown: there are no menus"); // As in a scene of its own that a developer looks at.
        return nullptr;
    }
    if (!original) {
        Log::Error("A dialog can't be shown: its template is missing");
        return nullptr;
    }
    SceneObject& copy = World::InstantiateInactive(*original, &menus->GetTransform());
    auto* dialog = copy.GetComponent<ModalDialogPrefabBase>();
    // Show casts the result with static_cast, so the class has to be checked here. The comparison
    // is exact: a class derived from the wanted one is refused, too.
    if (!dialog || &dialog->GetType() != &type) {
        Log::Error(fmt::format("{} is no {}", original->GetName(), type.name));
        World::Destroy(&copy);
        return nullptr;
    }
    // Held while the data load, until the first EachFrame or LetGo. A dialog that comes by
    // ShowInstantiated doesn't get one.
    dialog->wait.emplace();
    return dialog;
}

ModalDialogPrefabBase* ModalDialogPrefabBase::FindOpen(const reflect::Type& type)
{
    // New dialogs are added at the end, so the first match is the oldest. A Ref may have become
    // null when its object was destroyed.
    const auto found =
        std::ranges::find_if(*openDialogs, [&](const Ref<ModalDialogPrefabBase>& each) { return each && &each->GetType() == &type; });
    return found == openDialogs->end() ? nullptr : found->Get();
}

void ModalDialogPrefabBase::OnExitUI()
{
    // Goes through a copy, because ForceRemoveI leads to LetGo, which erases from openDialogs.
    // Closing one dialog may also take another with it, hence the check for null.
    for (const Ref<ModalDialogPrefabBase>& dialog : std::vector(*openDialogs))
        if (dialog)
            dialog->ForceRemoveI();
}

void ModalDialogPrefabBase::ShowI(const DialogBasePayload& options)
{
    const SceneObject& object = GetSceneObject();
    FlowAnalytics::LogAnalyticsEvent("dialogShow", GetType().name);
    // From here until OnShowComplete the dialog is busy, so HideI and the back key do nothing
    // while it loads and fades in. ForceRemoveI works all the same.
    isOpen = inStartup = true;
    inShutdown = false;
    // Each showing needs a source of its own: an embedded dialog can be shown again, and the old
    // source is already set.
    gone = {};
    openDialogs->emplace_back(this);
    basePayload = options;
    // Counts from here, not from when the dialog appears. Shown at 20.0 with a delay of 0.4, it
    // takes touches beside the box after 20.4; if loading lasts longer than that, the delay is
    // over before anything can be seen.
    closableFrom = Time::unscaledTime + options.delayBeforePossibleClosing;
    ShowFontChangesSoon();
    screen = MenuController::GetMode();
    screenListener = Bind<&ModalDialogPrefabBase::OnScreenEnded>(this);
    MenuController::screenEnded->Add(screenListener);

    BindAll(object); // Parts of it may have come since.
    uiRoot = object.GetComponentInChildren<UIRoot>(true);
    if (options.autoDetectUIFader)
        uiFader = object.GetComponentInChildren<UIFader>(true);
    if (options.autoDetectUIScaler)
        uiScaler = object.GetComponentInChildren<UIScaler>(true);
    if (!uiTextBlockHeaderTitle)
        uiTextBlockHeaderTitle = Helper::FindInChildren<UITextBlock>(&object, "TextBlock: Header Title");
    if (!uiButtonHeaderClose)
        uiButtonHeaderClose = XUIButtonHelper::Attach(Helper::FindInChildren<UIButton>(&object, "Button: Header Close"),
                                                      XUIButtonHelper::StateType::AnimateImageBrightness);
    if (uiButtonHeaderClose)
        uiButtonHeaderClose->WhenClicked(Bind<&ModalDialogPrefabBase::OnBack>(this));
    World::StartTask(ShowWhenReady());
}

Task<> ModalDialogPrefabBase::Populate_Async()
{
    co_return;
}

Task<> ModalDialogPrefabBase::ShowWhenReady()
{
    // Keeps the source of this showing. If the dialog is removed while Populate_Async runs, and
    // perhaps shown again, the member gone is a new one, but this one still tells that the old
    // showing has ended.
    const TaskSource<> thisTime = gone;
    try {
        Populate();
        co_await Populate_Async();
        if (!thisTime.IsDone())
            PostPopulateI();
    } catch (...) {
        // After a removal nobody needs the error any more. Otherwise the dialog goes, so that
        // Await ends with the default answer instead of waiting forever. Errors from PostPopulateI
        // land here, too.
        if (thisTime.IsDone())
            co_return;
        Log::Exception(GetType().name);
        ForceRemoveI();
    }
}

void ModalDialogPrefabBase::PostPopulateI()
{
    SceneObject& object = GetSceneObject();
    if (uiRoot) {
        // Asked after Populate, and set before Hold, which reads the layer back from the root to
        // choose camera and fader.
        const Layers layer = GetLayer();
        object.VisitSubtree([&](SceneObject& each) { each.SetLayer(static_cast<int>(layer)); });
        uiRoot->SetLayer(static_cast<int>(layer));
    }
    object.SetActive(true);
    Hold();
    OnShowStart();
    // OnShowStart may have removed the dialog, hence isOpen. Where nothing is animated nobody
    // would call OnShowComplete, and the dialog would stay busy.
    if (isOpen && !Animate(true, Bind<&ModalDialogPrefabBase::OnShowComplete>(this)))
        OnShowComplete();
}

/// The root knows only now how high it lies.
void ModalDialogPrefabBase::Hold()
{
    MenuController* menus = MenuController::NullableInstance();
    if (!menus || !uiRoot)
        return;
    const auto layer = static_cast<Layers>(uiRoot->GetLayer());
    if (basePayload.setMainCamera) {
        const CameraID camera = FindCameraFor(layer);
        if (camera == CameraID::Main) {
            uiRoot->SetCameraUI(MenuController::MainUICamera());
        } else {
            // Remembered for LetGo, which has to pop the same camera. For the main camera nothing
            // is pushed, and this stays empty.
            cameraLayer = layer;
            MenuController::PushCameraUsage(camera, *this, this);
        }
    }
    if (basePayload.fader != DialogBasePayload::FaderType::None) {
        const Layers faderLayer = backgroundFaderLayer == Layers::Default ? layer : backgroundFaderLayer;
        background = menus->GetUIHelper();
        // One below the root, so that the dialog itself isn't dimmed: a root at 12 gets its fader
        // at 11.
        backgroundFaderSlot = background->ShowFader(static_cast<int>(faderLayer), uiRoot->GetZIndex() - 1,
                                                    basePayload.fader == DialogBasePayload::FaderType::Dark, false);
    }
    uiRoot->onModalCancelClickEvent.Add(Bind<&ModalDialogPrefabBase::OnBackgroundClick>(this));
    backButton = Bind<&ModalDialogPrefabBase::OnBack>(this);
    menus->PushBackButtonDelegate(backButton, this);
}

/// Also called when it's destroyed, whoever does that.
void ModalDialogPrefabBase::LetGo()
{
    // Runs once for each showing: OnHideComplete calls it, and destroying the object calls it
    // again, which then finds isOpen false.
    if (!std::exchange(isOpen, false) || World::IsResetting())
        return;
    inStartup = inShutdown = false;
    std::erase_if(*openDialogs, [&](const Ref<ModalDialogPrefabBase>& each) { return !each || each == this; });
    wait.reset();
    cameras.reset();
    ShowFontChangesSoon();
    MenuController::screenEnded->Remove(std::exchange(screenListener, {}));
    // Already null if HideI has let the fader go together with the content.
    if (background)
        std::exchange(background, nullptr)->HideFader(std::exchange(backgroundFaderSlot, -1), usualDelay);
    if (MenuController* menus = MenuController::NullableInstance()) {
        if (backButton)
            menus->PopBackButtonDelegate(std::exchange(backButton, {}));
        if (cameraLayer)
            MenuController::PopCameraUsage(FindCameraFor(*std::exchange(cameraLayer, {})), *this);
    }
    // Comes last, since whoever waits in Await may go on from here and should find camera, fader
    // and back key given back.
    gone.Set();
}

// ---- Coming and going

bool ModalDialogPrefabBase::Animate(bool in, const Callback<void()>& done)
{
    using enum EasingFunctions::EaseType;
    const bool fades = uiFader && uiFader->IsActiveAndEnabled() && (in ? uiFader->fadeIn : uiFader->fadeOut);
    const bool scales = uiScaler && uiScaler->IsActiveAndEnabled();
    if (fades) {
        uiFader->OnComplete(done);
        uiFader->BeginFade(in ? CubicEaseOut : CubicEaseIn, in ? 0 : 1, in ? 1 : 0, fadeDuration, 0);
    }
    if (scales) {
        // Just one of the two may call done, or OnShowComplete or OnHideComplete would run twice.
        // The fader does it if it runs, otherwise the scaler.
        uiScaler->OnComplete(fades ? Callback<void()>() : done);
        in ? uiScaler->BeginScaleIn(fadeDuration, 0) : uiScaler->BeginScaleOut(fadeDuration, 0);
    }
    return fades || scales;
}

// An override has to call this one: without it inStartup stays true, and HideI does nothing.
void ModalDialogPrefabBase::OnShowComplete()
{
    RegisterEventListeners();
    inStartup = false;
}

void ModalDialogPrefabBase::HideI()
{
    if (!isOpen || IsBusy())
        return;
    FlowAnalytics::LogAnalyticsEvent("dialogHide", GetType().name);
    OnPreHide();
    // Taken out before the call, so that it can't run a second time. It may remove the dialog,
    // which is why isOpen is asked again below.
    if (const Callback<void()> action = std::exchange(onHideDelegate, {}))
        action();
    if (basePayload.syncBkgndFadeOutWithContent && background)
        std::exchange(background, nullptr)->HideFader(std::exchange(backgroundFaderSlot, -1), fadeDuration);
    if (isOpen && !Animate(false, Bind<&ModalDialogPrefabBase::OnHideComplete>(this)))
        OnHideComplete();
}

void ModalDialogPrefabBase::ForceRemoveI()
{
    if (!isOpen)
        return;
    // If HideI has already begun, OnPreHide has run, and just the rest of the animation is cut
    // short.
    if (!inShutdown)
        OnPreHide();
    OnHideComplete();
}

void ModalDialogPrefabBase::OnPreHide()
{
    onUpdateDelegate = {};
    inShutdown = true;
    if (uiRoot)
        uiRoot->onModalCancelClickEvent.Remove(Bind<&ModalDialogPrefabBase::OnBackgroundClick>(this));
    if (MenuController* menus = MenuController::NullableInstance(); menus && backButton)
        menus->PopBackButtonDelegate(std::exchange(backButton, {}));
    // Also reached when the dialog is removed while it loads, before RegisterEventListeners was
    // called. An override must bear that there is nothing to remove.
    RemoveEventListeners();
}

void ModalDialogPrefabBase::OnHideComplete()
{
    GetSceneObject().SetActive(false);
    if (!EmbeddedInstance())
        World::Destroy(&GetSceneObject());
    // Taken out before LetGo sets gone, because code that wakes then may show an embedded dialog
    // again and give it a new action. It's called after LetGo, when the dialog no longer holds
    // anything.
    const Callback<void()> action = std::exchange(onClosedDelegate, {});
    LetGo();
    if (action)
        action(); // It may open the next one.
}

// ---- What the player does

void ModalDialogPrefabBase::EachFrame()
{
    if (!isOpen)
        return;
    wait.reset();
    // A copy, because the action may close the dialog, and OnPreHide then clears onUpdateDelegate
    // while it still runs.
    if (const Callback<void()> action = onUpdateDelegate)
        action();
}

void ModalDialogPrefabBase::OnBackgroundClick(UIRoot& /*root*/)
{
    // Stricter than OnBack: the back key and the button in the header heed neither the delay nor
    // the wait for the server.
    if (!basePayload.ignoreBackgroundClick && !IsBusy() && Time::unscaledTime > closableFrom && !UIHelper::IsWaitingForServer())
        OnAndroidBackButton();
}

void ModalDialogPrefabBase::OnBack()
{
    if (!IsBusy())
        OnAndroidBackButton();
}

void ModalDialogPrefabBase::DoAndroidBackButton(Callback<void()> onClosed)
{
    // If the player has pressed a button and the dialog is fading out, its action is already in
    // onClosedDelegate. Both are then called, the player's first.
    if (inShutdown && onClosedDelegate) // The player has already answered, which counts.
        onClosed = Bind([answered = onClosedDelegate, onClosed = std::move(onClosed)] {
            answered();
            if (onClosed)
                onClosed();
        });
    // Set before OnAndroidBackButton, so that the dialog can put its own action in its place, as
    // Close does in ModalDialog_GenericConfirmation.
    onClosedDelegate = std::move(onClosed);
    OnAndroidBackButton();
}

void ModalDialogPrefabBase::OnScreenEnded(MenuModes mode)
{
    if (mode == screen)
        ForceRemoveI();
}

void ModalDialogPrefabBase::SetRootCamera(Camera& camera)
{
    // Has to come after ShowI, which overwrites basePayload. If it also comes before Hold, no
    // other camera is chosen there.
    basePayload.setMainCamera = false;
    if (uiRoot)
        uiRoot->SetCameraUI(&camera);
}

#include "ui/shell/dialogs/ModalDialogPrefabBase.described.h"
