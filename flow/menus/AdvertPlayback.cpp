/*
 * Plays an advert while the menus are hidden and silent. The screen fades out and is held, the
 * menus make room, the advert runs, and then everything comes back before the screen fades in.
 * What has to be undone belongs to objects in the coroutine's frame, so their destructors restore
 * it even if the task is stopped halfway.
 */
#include "flow/menus/AdvertPlayback.h"

#include "engine/Log.h"
#include "engine/SceneObject.h"
#include "engine/World.h"
#include "engine/sound/Sound.h"
#include "flow/boot/GameFlowController.h"
#include "flow/menus/AtlasRelease.h"
#include "flow/menus/ControlEventBlock.h"
#include "flow/menus/MenuController.h"
#include "flow/transitions/TransitionManager.h"
#include "platform/DeviceSettings.h"
#include "platform/SettingsManager.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIHelper.h"

namespace
{

constexpr auto fade = TransitionManager::Type::fade;

Task<> WaitForTransition()
{
    while (!TransitionManager::TransitionComplete())
        co_await EndOfFrame{};
}

/// Until everything has settled.
Task<> WaitSomeFrames()
{
    for (int frame = 0; frame < 6; ++frame)
        co_await EndOfFrame{};
}

/// The music may stand still already, as in a pause, and does so afterwards.
class SilentGame
{
public:
    SilentGame()
    {
        Sound::SetVolume("Group/SfxMaster", 0);
        for (std::size_t i = 0; i < groups.size(); ++i)
            if (!(wasPaused[i] = Sound::IsPaused(groups[i])))
                Sound::SetPaused(groups[i], true);
    }
    SilentGame(const SilentGame&) = delete;
    ~SilentGame()
    {
        Sound::SetVolume("Group/SfxMaster", 1);
        for (std::size_t i = 0; i < groups.size(); ++i)
            Sound::SetPaused(groups[i], wasPaused[i]);
    }

private:
    static constexpr std::array groups{"Group/MusicMaster", "Group/SfxMaster", "Group/MusicSfxMaster"};
    std::array<bool, groups.size()> wasPaused{};
};

/// What the advert takes away comes back in any case: a restart may stop an advert that never ends.
class HiddenMenus
{
public:
    // Hides the roots at once. Sound and atlases wait for MakeRoom, so that some frames can pass
    // in between.
    explicit HiddenMenus(std::vector<Ref<SceneObject>> roots) : roots(std::move(roots)) { SetActive(false); }
    HiddenMenus(const HiddenMenus&) = delete;
    ~HiddenMenus()
    {
        // In the usual course Show has run already. Restoring atlases again then finds empty
        // lists.
        Show();
        // Must come before UpdateAudioState: ending the silence sets the effects volume to 1,
        // whatever the player has chosen, and his settings have to be applied after that.
        silence.reset();
        if (auto* settings = SettingsManager::Instance()) // Null while the program quits.
            MenuController::UpdateAudioState(settings->GetEnableMusic(), settings->GetEnableSFX());
    }

    void MakeRoom(bool dumpAtlases)
    {
        silence.emplace();
        if (dumpAtlases)
            AtlasRelease::ReleaseAtlases(true);
    }
    void Show()
    {
        // Materials are loaded before the elements that use them become active.
        AtlasRelease::RestoreAtlases();
        SetActive(true);
    }

private:
    void SetActive(bool active) const
    {
        // A root may have been destroyed during the advert, and is skipped then.
        for (SceneObject* root : roots)
            if (root)
                root->SetActive(active);
    }

    std::vector<Ref<SceneObject>> roots;
    std::optional<SilentGame> silence;
};

/// Whether the interface makes room for the video.
bool DumpsAtlases()
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    return DeviceSettings::Instance()->UseSmallMemoryModel() ? consts.dumpResourcesVideoAd_512 : consts.dumpResourcesVideoAd_1Gb;
}

/// Who watches an advert is still there.
Task<AdvertResult> Show(std::shared_ptr<AdvertZone> zone)
{
    try {
        // Runs as a task of its own, so that the loop beside it can reset the inactivity timeout
        // in each frame.
        const auto advert = World::StartTask(zone->Show());
        while (advert.IsRunning()) {
            GameFlowController::ResetInactivityTimeOut();
            co_await EndOfFrame{};
        }
        // The task has ended, so this fetches its result. An exception from the advert comes out
        // here and turns into Failure.
        co_return co_await advert;
    } catch (const std::exception&) {
        Log::Exception("An advert");
    }
    co_return AdvertResult::Failure;
}

} // namespace

Task<AdvertResult> AdvertPlayback::PlayUIAdMovie(std::shared_ptr<AdvertZone> zone, std::vector<Ref<SceneObject>> currentRoots)
{
    // Both early exits come before controls are blocked or the screen fades, so there is nothing
    // to undo.
    if (!zone)
        co_return AdvertResult::Failure;
    if (const auto reason = zone->WhyNot())
        co_return *reason;
    const ControlEventBlock noControlEvents;
    std::optional<HiddenMenus> hidden;
    {
        const UIHelper::ServerWaitScope wait;
        TransitionManager::StartTransitionOutAndHold(fade);
        co_await WaitForTransition();
        // The roots vanish after the screen is covered, not in plain view.
        hidden.emplace(std::move(currentRoots));
        co_await WaitSomeFrames();
        hidden->MakeRoom(DumpsAtlases());
    }
    const AdvertResult result = co_await Show(zone);
    {
        const UIHelper::ServerWaitScope wait;
        co_await WaitSomeFrames();
        // The transition still covers the screen while the elements are drawn anew.
        hidden->Show();
        co_await WaitSomeFrames();
    }
    TransitionManager::ForceStopTransition();
    // Brings the sound back before the fade in begins, instead of at the end of the coroutine.
    hidden.reset();
    TransitionManager::StartTransitionIn(fade);
    co_await WaitForTransition();
    co_return result;
}
