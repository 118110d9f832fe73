// LessonPrompts.h: which prompt the player sees now. What a script of the level says goes before what the step that goes on does.
#pragma once

#include <optional>
#include <string>

#include "core/MenuModes.h"
#include "core/Singletons.h"
#include "frontend/tutorial/TutorialPrompt.h"

class LessonPrompts final : public MonoSingletonAuto<LessonPrompts>
{
    REFLECTED_OBJECT(LessonPrompts)

public:
    /// Null for nothing. It stays where it is until GetVersion changes.
    const TutorialPrompt* GetPrompt() const;
    int GetVersion() const { return version; }
    /// Whether it is what a script of the level shows.
    bool IsFromMission() const { return missionPrompt.has_value(); }
    /// What a script of the level shows. Nothing to end that; a new screen ends it, too.
    void SetMissionPrompt(std::optional<TutorialPrompt> prompt);
    /// In each frame, once it's known which step goes on.
    void Update();

private:
    /// For what the step's prompt was made.
    struct Situation {
        std::string step, state, language;
        std::string arenaTarget; ///< see GetArenaTargetElement
        MenuModes screen = MenuModes::undefined;
        bool isSocialOpen = false;

        bool operator==(const Situation&) const = default;
    };

    static Situation GetSituation();

    Situation situation;
    std::optional<TutorialPrompt> stepPrompt;
    float promptTime = 0; ///< for how long it has been there, in seconds
    std::optional<TutorialPrompt> missionPrompt;
    int version = 0;
};
