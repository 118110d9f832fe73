// CutsceneManager.h: the film that plays in a level. It is a timeline, and the level's script plays it:
//
//     CutsceneManager::Instance()->PlayCutscene(timeline);
#pragma once

#include "core/Singletons.h"
#include "flow/sessions/IGameSession.h"
#include "flow/sessions/MissionOrder.h"

class AIBrain;
class Animator;
class Camera;
class CameraGameCutscene;
class CutsceneSettings;
class TimelineController;
class Transform;
struct CutsceneBehaviourSetttings;

/// Stands in a level. A film ends when its timeline has left the range that it began with, or is gone or inactive; then the marker of the
/// timeline gets the message "ENDOFCUTSCENE".
class CutsceneManager final : public MonoSingleton<CutsceneManager>, public IGameSession
{
    REFLECTED_OBJECT(CutsceneManager)

public:
    static constexpr int frameOrder = MissionOrder::cutscenes;

    /// False where there is no level.
    static bool IsPlaying();

    // ---- Playing. A film that runs already gives way

    /// The range "active" of the timeline, which switches its cameras on by itself. False if it has none.
    bool PlayCutscene(TimelineController& timeline);

    struct Activation {
        bool triggerCutsceneAnims = false; ///< the player has clips of his own for it,
        bool triggerOutro = false;         ///< or for its end,
        bool triggerPlayer = true;         ///< if this is set, too
        bool allowPlayerControl = true;
        bool showPlayerInCutscene = true;
        float skipCutsceneToThisFarFromEnd = -1;
    };
    /// The range "Range", "Active" or "Default". The main camera goes where the timeline's object of that name is, or the player's, unless
    /// that is a camera itself.
    void ActivateCutscene(TimelineController& timeline, std::string_view cameraName, const Activation& activation);
    /// Finds the timeline at that object of the level, or below it. Nothing if there is none.
    void ActivateCutsceneByName(std::string_view cutsceneName, std::string_view cameraName, bool triggerCutsceneAnims);
    /// It ends here, without a message.
    void DeactivateCutscene();
    /// Whether that timeline is the film that plays.
    bool IsFilm(const TimelineController& shown) const { return cutscenePlaying && film.timeline == &shown; }

    /// At once to its last moment, or to where skipCutsceneToThisFarFromEnd says. Nothing if a second or less is left until there.
    void SkipClicked();
    /// In the next frame of a film, even if none plays yet.
    void ForceCutsceneSkip();
    /// In seconds. -1 if none plays.
    float GetActivePlayTime();
    /// Of the film that plays. All false without one, or if it has no CutsceneSettings.
    CutsceneBehaviourSetttings CutsceneBehaviour() const;

    // ---- Who and what takes part, until it ends

    /// Null for none.
    void RegisterPlayer(SceneObject* player) { playerObj = player; }
    void RegisterCutsceneActor(AIBrain& actor);
    void RegisterCutsceneAnimator(Animator& actor);
    /// A skip moves the sound along. "~" stands for "/".
    void RegisterAudio(std::string_view sound);

    /// A place that the film's CutsceneSettings have. Null if there is none.
    Transform* GetStartPosition(std::string_view name);
    /// False if there is no such place.
    bool MoveToStartPosition(SceneObject& item, std::string_view name);
    /// What follows the film's camera goes below the object, until it ends.
    void ReparentLookAts(Transform& parent);

    Ref<SceneObject> cutsceneCameraObj;    ///< follows the camera of the film, or null
    Ref<SceneObject> cutsceneCameraTarget; ///< the same 10 m before it
    // What a film has that brings none of its own. Null for none
    Ref<CameraGameCutscene> cutsceneValues;
    Ref<Camera> cutsceneCamera;
    Ref<Transform> cutsceneCameraProxy;
    bool updateActors = true; ///< the animators of actors keep to the game's time again when it ends
    bool allowPlayerControl = false;
    bool showPlayerInCutscene = false;
    float skipCutsceneToThisFarFromEnd = -1; ///< in seconds; 0 for less

    TRANSIENT bool cutscenePlaying = false;
    TRANSIENT float cutsceneProgressNorm = 0; ///< from 0 to 1. It stays when the film ends,
    TRANSIENT int filmsEnded = 0;             ///< which it may within the frame in which it has begun

    void WhenStarted() override;
    void EachFrame() override;
    void EachFrameLate() override;
    void OnMissionEnd(SessionMission& mission) override;
    void OnSessionReleaseBegin(GameSession& session) override;

private:
    /// What only the one that plays knows.
    struct Film {
        Ref<TimelineController> timeline;
        std::string range;
        float start = 0, end = 1;        ///< of the range, in seconds
        Ref<CutsceneSettings> settings;  ///< null for most
        Ref<CameraGameCutscene> values;  ///< what it does to the picture, or null
        Ref<Camera> camera;              ///< at most one of these two
        Ref<Transform> proxy;            ///< the main camera goes there
        int framesUntilPlayerClips = -1; ///< -1 for none
        std::int32_t playerTrigger = 0;  ///< that begins them
    };

    bool Begin(TimelineController& timeline, std::string_view range);
    bool IsOver() const;
    void Skip();
    void ApplyValues() const;
    void PlaceCamera() const;

    Film film;
    bool forceSkip = false;
    std::vector<Ref<Animator>> actorAnimations;
    std::vector<std::string> cutsceneAudio;
    Ref<SceneObject> playerObj;
    Ref<Transform> cameraObjParent, cameraTargetParent; ///< where the level has them
};
