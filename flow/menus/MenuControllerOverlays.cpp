// What all screens share: the cover under which they change, backdrops, faders, and the sounds of the menus.
#include "core/Helper.h"
#include "engine/graphics/Camera.h"
#include "engine/sound/Sound.h"
#include "flow/menus/ManagedMenuModeController.h"
#include "flow/menus/MenuController.h"
#include "flow/menus/MenuControllerAssets.h"
#include "flow/sessions/MissionSounds.h"
#include "timeline/TimelineController.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/UIBorder.h"

namespace
{

// Templates needn't have every element, so an empty reference is passed over.
void SetActive(const Ref<UIElement>& element, bool active)
{
    if (element)
        element->GetSceneObject().SetActive(active);
}

} // namespace

// ---- The cover

TimelineController* MenuController::GetGenericTransitionTimeline()
{
    return fullScreenTrans_Default.GetTimeline();
}

// This switches the camera on without entering a user, so PushCameraUsage and PopCameraUsage know
// nothing of it. DisableGenericTransition is the counterpart.
void MenuController::EnableTransitionCamera()
{
    if (Camera* camera = GetUICamera(UICameraID::Transition))
        camera->GetSceneObject().SetActive(true);
}

// Asks the camera's object itself, so it's also true if the camera was switched on by
// PushCameraUsage.
bool MenuController::GetIsTransitionCameraEnabled()
{
    const Camera* camera = GetUICamera(UICameraID::Transition);
    return camera && camera->GetSceneObject().IsActive();
}

void MenuController::EnableGenericTransition(bool coverSocialFoldout, int zIndex)
{
    // The camera comes first, since it has to be on for the cover to be seen.
    EnableTransitionCamera();
    fullScreenTrans_Default.Enable(coverSocialFoldout, zIndex);
}

void MenuController::DisableGenericTransition()
{
    // Both covers go, whichever was shown, because they share the camera that is switched off
    // next.
    fullScreenTrans_Default.Disable();
    fullScreenTrans_WhiteOut.Disable();
    if (Camera* camera = GetUICamera(UICameraID::Transition))
        camera->GetSceneObject().SetActive(false);
}

// Calls onFinish when the range tells its end, or at once, before this returns, if there is no
// timeline or it lacks the range. A caller must be ready for both.
void MenuController::StartWhiteOutTransition(bool fadeToWhite, const Callback<void()>& onFinish)
{
    TimelineController* timeline = fullScreenTrans_WhiteOut.GetTimeline();
    const char* range = fadeToWhite ? "TransitionOut" : "TransitionIn";
    if (!timeline || !timeline->GetTimelineRangeEntry(range)) {
        onFinish();
        return;
    }
    // An earlier white-out that is still under way loses its listener here, so its onFinish isn't
    // called any more.
    timeline->eventCallback.Clear();
    timeline->eventCallback.Add(Bind(this, [onFinish](MenuController& menus, const TimelineEventCallbackData& data) {
        const TimelineEvent* event = data.GetTimelineEvent();
        const auto* eventData = event ? event->GetSceneObject().GetComponent<TimelineEventData>() : nullptr;
        // Either end counts, whichever range was started. The cover goes before onFinish runs, so
        // that what this starts, perhaps another white-out, isn't hidden again afterwards.
        if (eventData && (eventData->eventID == "OnTransitionInEnd" || eventData->eventID == "OnTransitionOutEnd")) {
            menus.fullScreenTrans_WhiteOut.Disable();
            onFinish();
        }
        return TimelineEventCallbackData::ReturnType::Continue;
    }));
    // The timeline is set to the start of the range and updated once before the cover is enabled,
    // so that the cover doesn't appear in the state in which the last use left it.
    timeline->SetTime(0);
    timeline->PlayRange(range);
    timeline->DoUpdate();
    fullScreenTrans_WhiteOut.Enable(true, defaultTransitionZIndex);
}

// ---- What stands around the screens

void MenuController::BindCommonUIElements()
{
    const SceneObject* root = ModeRoot(MenuModes::boot);
    // Without the root an empty container takes the place of the old one, so the next line can
    // still read its list of faders. HideCommonUIElements recognises such a container by its
    // missing wait dialog.
    uiCommonElements = root ? UIElementContainer::FindIn(*root) : UIElementContainer();
    uiHelper->SetFaderImages(uiCommonElements->uiElement_faderImages);
}

void MenuController::HideCommonUIElements() const
{
    if (!uiCommonElements || !uiCommonElements->uiElement_waitDialog)
        return;
    // The roots go off first, then the shared elements one by one, and only then do four roots
    // come back. Since each element is off by itself by that time, it stays hidden below its
    // active root until somebody asks for it.
    UIHelper::flushWaitStates();
    for (UIRoot* root : ModeUIRoots(MenuModes::boot)) // They stay when that mode ends, and are switched on one by one.
        root->Activate(false);
    SetActive(uiCommonElements->uiElement_waitDialog, false);
    SetActive(uiCommonElements->uiElement_topStrip, false);
    SetActive(uiCommonElements->uiElement_shopFoldout, false);
    SetActive(uiCommonElements->uiElement_socialFoldout, false);
    HideBackgroundImage();
    for (const UIElementContainer::FaderImage& fader : uiCommonElements->uiElement_faderImages)
        if (fader.uiBorder)
            fader.uiBorder->GetSceneObject().SetActive(false);
    // A root that the template doesn't have is skipped.
    for (const char* name : {"UIRoot:Overlays", "UIRoot:Background", "UIRoot:Transition", "UIRoot:Tutorial"})
        if (UIRoot* root = Helper::FindInChildren<UIRoot>(ModeRoot(MenuModes::boot), name))
            root->GetSceneObject().SetActive(true);
}

void MenuController::AwakeCommonUIElements()
{
    // Either fold-out may be missing. They are woken in this order, the shop first.
    for (IMenuOverlay* overlay : {shopFoldout->Get(), socialFoldout->Get()})
        if (overlay)
            overlay->UserAwake();
}

void MenuController::ShowBackgroundImage(BackgroundImage type)
{
    const MenuController* menus = Instance();
    if (!menus || !menus->uiCommonElements)
        return;
    // Each of the four is set at each call, so showing one backdrop also hides the one before, and
    // at most one is on.
    const UIElementContainer& all = *menus->uiCommonElements;
    SetActive(all.uiElement_backdropFrontend, type == BackgroundImage::Frontend);
    SetActive(all.uiElement_backdropCharacter, type == BackgroundImage::Character);
    SetActive(all.uiElement_backdropGradient, type == BackgroundImage::Gradient);
    SetActive(all.uiElement_backdropCampaign, type == BackgroundImage::Campaign);
}

void MenuController::HideBackgroundImage()
{
    // This relies on no BackgroundImage having the value -1: then none of the four comparisons
    // holds and all backdrops go off.
    constexpr int none = -1;
    ShowBackgroundImage(static_cast<BackgroundImage>(none));
}

void MenuController::EnableUIReflectionProbe(bool enable)
{
    const MenuController* menus = Instance();
    if (menus && menus->uiCommonElements && menus->uiCommonElements->uiReflectionProbe)
        menus->uiCommonElements->uiReflectionProbe->SetActive(enable);
}

// Null as long as MenuControllerAssets has no instance; the same goes for the textures and colours
// below. The pointers lead into that instance, so they mustn't be kept beyond its life.
UIPrefabContainer* MenuController::uiPrefabs()
{
    auto* assets = MenuControllerAssets::Instance();
    return assets ? &assets->uiPrefabs : nullptr;
}

UITextureContainer* MenuController::uiTextures()
{
    auto* assets = MenuControllerAssets::Instance();
    return assets ? &assets->uiTextures : nullptr;
}

UIColourContainer* MenuController::uiColours()
{
    auto* assets = MenuControllerAssets::Instance();
    return assets ? &assets->uiColours : nullptr;
}

// ---- Sounds

void MenuController::UpdateAudioState(bool musicOn, bool sfxOn)
{
    const auto setVolume = [](const char* group, bool isOn) { Sound::SetVolume(group, isOn ? 1 : 0); };
    setVolume("Group/SfxMaster", sfxOn);
    setVolume("Group/MusicMaster", musicOn);
    // This group is silent only if both are off. With music on and effects off, the three volumes
    // are 0 for effects, 1 for music and 1 here.
    setVolume("Group/MusicSfxMaster", musicOn || sfxOn);
}

void MenuController::PlayMainUIAudio(bool state)
{
    static constexpr const char* ambience = "Amb/Frontend";
    const char* music = GetMainUIMusicName();
    // What was remembered holds only while both sounds really go on. If the music has ended since,
    // the state becomes false, and a call with true starts both again instead of returning below.
    mainUIAudioState = mainUIAudioState && Sound::IsActive(ambience) && Sound::IsActive(music);
    // The new state is stored in any case, and compared with the one before: asking twice for the
    // same doesn't restart the music.
    if (state == std::exchange(mainUIAudioState, state))
        return;
    if (!state) {
        Sound::Stop(ambience);
        Sound::Stop(music);
        return;
    }
    ResetMissionSounds();
    Sound::Stop(ambience); // It may go on without the music.
    Sound::Play(ambience);
    Sound::Play(music);
}
