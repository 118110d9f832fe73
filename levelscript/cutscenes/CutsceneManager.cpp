#include "levelscript/cutscenes/CutsceneManager.h"

#include "ai/brain/AIBrain.h"
#include "core/Collections.h"
#include "core/Helper.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Light.h"
#include "engine/sound/Sound.h"
#include "flow/sessions/GameSessionController.h"
#include "levelscript/cutscenes/CutsceneSettings.h"
#include "missions/scenario/ScenarioManager.h"
#include "timeline/TimelineController.h"
#include "ui/hud/GameHUDManager.h"
#include "world/characters/animation/AnimationConstants.h"
#include "world/characters/ik/IKManager.h"
#include "world/player/cameras/CameraCollection.h"
#include "world/player/cameras/CameraManager.h"

bool CutsceneManager::IsPlaying()
{
    const CutsceneManager* manager = Instance();
    return manager && manager->cutscenePlaying;
}

void CutsceneManager::WhenStarted()
{
    cameraObjParent = cutsceneCameraObj ? cutsceneCameraObj->GetTransform().GetParent() : nullptr;
    cameraTargetParent = cutsceneCameraTarget ? cutsceneCameraTarget->GetTransform().GetParent() : nullptr;
}

// ---- A film begins

bool CutsceneManager::Begin(TimelineController& timeline, std::string_view range)
{
    if (!timeline.GetTimelineRangeEntry(range))
        return false;
    film.range = range;
    std::tie(film.start, film.end) = timeline.RangeTimes(range);
    cutsceneProgressNorm = 0;
    cutscenePlaying = true;
    return true;
}

bool CutsceneManager::PlayCutscene(TimelineController& timeline)
{
    const SceneObject& object = timeline.GetSceneObject();
    auto* values = object.GetComponentInChildren<CameraGameCutscene>(true);
    film = {.timeline = &timeline,
            .settings = object.GetComponent<CutsceneSettings>(),
            .values = values ? values : cutsceneValues.Get(),
            .camera = cutsceneCamera,
            .proxy = cutsceneCameraProxy};
    const bool hasPlayed = std::exchange(cutscenePlaying, false);
    if (film.settings)
        film.settings->InitialiseProps();
    if (Begin(timeline, "active"))
        return timeline.PlayRange(film.range);
    if (hasPlayed)
        DeactivateCutscene();
    return false;
}

void CutsceneManager::ActivateCutscene(TimelineController& timeline, std::string_view cameraName, const Activation& activation)
{
    const SceneObject& object = timeline.GetSceneObject();
    auto* place = Helper::FindInChildren<Transform>(&object, cameraName);
    if (!place)
        place = Helper::FindInChildren<Transform>(playerObj.Get(), cameraName);
    auto* camera = place ? place->GetSceneObject().GetComponent<Camera>() : nullptr;
    film = {.timeline = &timeline,
            .settings = object.GetComponent<CutsceneSettings>(),
            .values = object.GetComponentInChildren<CameraGameCutscene>(true),
            .camera = camera,
            .proxy = camera ? nullptr : place};
    allowPlayerControl = activation.allowPlayerControl;
    showPlayerInCutscene = activation.showPlayerInCutscene;
    skipCutsceneToThisFarFromEnd = activation.skipCutsceneToThisFarFromEnd;
    if (activation.triggerCutsceneAnims && activation.triggerPlayer) {
        film.framesUntilPlayerClips = 2;
        film.playerTrigger = activation.triggerOutro ? AnimationConstants::animTR_Cutscene_Outro : AnimationConstants::animTR_Cutscene;
    }
    cutscenePlaying = true;
    for (const char* range : {"Range", "Active", "Default"})
        if (Begin(timeline, range)) {
            timeline.PlayRange(range, true);
            break;
        }
}

void CutsceneManager::ActivateCutsceneByName(std::string_view cutsceneName, std::string_view cameraName, bool triggerCutsceneAnims)
{
    const SceneObject* object = GameSessionController::FindSessionObjectByName(cutsceneName);
    if (auto* timeline = object ? object->GetComponentInChildren<TimelineController>() : nullptr)
        ActivateCutscene(*timeline, cameraName, {.triggerCutsceneAnims = triggerCutsceneAnims});
}

// ---- Its frame

float CutsceneManager::GetActivePlayTime()
{
    return cutscenePlaying && film.timeline ? film.timeline->GetTime() - film.start : -1;
}

CutsceneBehaviourSetttings CutsceneManager::CutsceneBehaviour() const
{
    return film.settings ? film.settings->cutsceneBehaviourSettings : CutsceneBehaviourSetttings();
}

bool CutsceneManager::IsOver() const
{
    const TimelineController* timeline = film.timeline;
    const TimelineRangeEntry* range = timeline && timeline->IsActiveAndEnabled() ? timeline->GetActiveRange() : nullptr;
    return !range || range->identifier != film.range;
}

void CutsceneManager::EachFrame()
{
    if (!cutscenePlaying)
        return;
    if (std::exchange(forceSkip, false))
        Skip();
    if (!cutscenePlaying) // Its timeline may end it by itself.
        return;
    cutsceneProgressNorm = std::clamp(GetActivePlayTime() / std::max(film.end - film.start, 0.001f), 0.f, 1.f);
    ApplyValues();
    if (film.values) {
        IKManager& hands = *IKManager::Instance();
        hands.ikEnabled = film.values->playerIKWeight >= 0;
        if (hands.ikEnabled)
            hands.ikBlend = film.values->playerIKWeight;
    }
    if (!IsOver())
        return;
    const Ref<TimelineController> ended = film.timeline;
    if (ScenarioManager* scenario = ScenarioManager::Instance(); scenario && ended)
        scenario->FireOffMessageFromTimeline(*ended, "ENDOFCUTSCENE");
    if (cutscenePlaying && film.timeline == ended && IsOver()) // The script may have begun another one.
        DeactivateCutscene();
}

void CutsceneManager::ApplyValues() const
{
    const CameraGameCutscene* values = film.values;
    if (!values)
        return;
    if (values->fade >= 0)
        GameHUDManager::Instance()->ShowGlobalFader(values->fade);
    if (values->shake >= 0)
        CameraManager::Instance()->CurveShake(CameraManager::cameraMainGame, values->shake);
    if (values->fogColour.a != 0) {
        *RenderSettings::fogColor = values->fogColour;
        *RenderSettings::fogStart = values->fogStartDistance;
        *RenderSettings::fogEnd = values->fogEndDistance;
    }
    CameraManager::Instance()->aimWeight = values->aimWeight;
}

void CutsceneManager::EachFrameLate()
{
    if (!cutscenePlaying)
        return;
    if (film.values && film.values->aimWeight <= 0)
        PlaceCamera();
    if (film.framesUntilPlayerClips > 0 && --film.framesUntilPlayerClips == 0 && playerObj)
        for (Animator* animator : playerObj->GetComponentsInChildren<Animator>())
            animator->SetFlag(film.playerTrigger);
}

void CutsceneManager::PlaceCamera() const
{
    const Transform* source = film.camera ? &film.camera->GetTransform() : film.proxy.Get();
    if (!source)
        return;
    if (cutsceneCameraTarget)
        cutsceneCameraTarget->GetTransform().SetPosition(source->GetPosition() + source->GetForward() * 10);
    if (cutsceneCameraObj) {
        cutsceneCameraObj->GetTransform().SetPosition(source->GetPosition());
        cutsceneCameraObj->GetTransform().SetRotation(Quaternion::LookRotation(source->GetForward()));
    }
    CameraManager& cameras = *CameraManager::Instance();
    if (!film.camera && cameras.GetCamera(CameraManager::cameraMainGame))
        cameras.SetCameraParameters(CameraManager::cameraMainGame, source->GetPosition(), source->GetRotation(), film.values->aimWeight,
                                    film.values->fov);
}

// ---- Skipping it

void CutsceneManager::SkipClicked()
{
    if (cutscenePlaying)
        Skip();
}

void CutsceneManager::ForceCutsceneSkip()
{
    forceSkip = true;
}

void CutsceneManager::Skip()
{
    constexpr float shortest = 1; ///< in seconds: what is left then plays
    constexpr float instant = 0.0001f;
    GameHUDManager::Instance()->DropChatter();
    const std::vector<std::string> sounds = std::exchange(cutsceneAudio, {});
    const Ref<TimelineController> timeline = film.timeline;
    const float goal = film.end - std::max(skipCutsceneToThisFarFromEnd, 0.f);
    if (IsOver() || goal - timeline->GetTime() <= shortest)
        return;
    for (std::string sound : sounds) {
        std::ranges::replace(sound, '~', '/');
        Sound::SetTime(sound, goal);
    }
    // What the film has changed stays as it is in its last moment, so that one has to be shown, too.
    timeline->SetTime(std::min(goal, film.end - instant));
    timeline->DoUpdate();
    if (goal < film.end || film.timeline != timeline || IsOver())
        return;
    ApplyValues();
    cutsceneProgressNorm = 1;
    timeline->SetTime(film.end);
    if (timeline)
        timeline->DoUpdate();
}

// ---- Its end

void CutsceneManager::DeactivateCutscene()
{
    if (updateActors)
        for (const Ref<Animator>& animator : actorAnimations)
            if (animator)
                animator->usesRealTime = false;
    CameraManager& cameras = *CameraManager::Instance();
    if (cutsceneCameraTarget && film.proxy)
        cameras.SetCameraFocusTarget(nullptr);
    if (cutsceneCameraObj && cameraObjParent)
        cutsceneCameraObj->GetTransform().SetParent(cameraObjParent);
    if (cutsceneCameraTarget && cameraTargetParent)
        cutsceneCameraTarget->GetTransform().SetParent(cameraTargetParent);
    ApplyValues();
    if (film.values && film.values->shake >= 0)
        cameras.DisableShake(CameraManager::cameraMainGame);
    cameras.ResetCameraParameters(CameraManager::cameraMainGame);
    IKManager::Instance()->ikEnabled = true;
    IKManager::Instance()->ikBlend = 1;
    filmsEnded += cutscenePlaying;
    cutscenePlaying = forceSkip = false;
    film = {};
    actorAnimations.clear();
    cutsceneAudio.clear();
    playerObj = nullptr;
}

void CutsceneManager::OnMissionEnd(SessionMission& /*mission*/)
{
    if (cutscenePlaying)
        DeactivateCutscene();
    actorAnimations.clear();
    cutsceneAudio.clear();
    forceSkip = false;
}

void CutsceneManager::OnSessionReleaseBegin(GameSession& /*session*/)
{
    DeactivateCutscene();
}

// ---- Who and what takes part

void CutsceneManager::RegisterCutsceneActor(AIBrain& actor)
{
    if (Animator* animator = actor.OwnerChar() ? actor.OwnerAnim() : nullptr)
        RegisterCutsceneAnimator(*animator);
}

void CutsceneManager::RegisterCutsceneAnimator(Animator& actor)
{
    AddUnique(actorAnimations, Ref<Animator>(&actor));
}

void CutsceneManager::RegisterAudio(std::string_view sound)
{
    AddUnique(cutsceneAudio, std::string(sound));
}

Transform* CutsceneManager::GetStartPosition(std::string_view name)
{
    return film.settings ? film.settings->GetStartTransformByName(name) : nullptr;
}

bool CutsceneManager::MoveToStartPosition(SceneObject& item, std::string_view name)
{
    const Transform* place = GetStartPosition(name);
    if (!place)
        return false;
    item.GetTransform().SetPosition(place->GetPosition());
    item.GetTransform().SetRotation(place->GetRotation());
    return true;
}

void CutsceneManager::ReparentLookAts(Transform& parent)
{
    if (cutsceneCameraObj)
        cutsceneCameraObj->GetTransform().SetParent(&parent);
    if (cutsceneCameraTarget)
        cutsceneCameraTarget->GetTransform().SetParent(&parent, false);
}

#include "levelscript/cutscenes/CutsceneManager.described.h"
