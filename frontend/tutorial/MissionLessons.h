// MissionLessons.h: what lessons tell the player in a mission. A level's script gives them: see MessagerAction_TutorialMessage.cpp.
#pragma once

#include <string>
#include <string_view>

#include "core/Singletons.h"
#include "flow/sessions/IGameSession.h"

class MissionLessons final : public MonoSingletonAuto<MissionLessons>, public IGameSession
{
    REFLECTED_OBJECT(MissionLessons)

public:
    /// A key of a text, or several between colons: each touch brings the next one. A text with the tag "<Btn>" waits for a touch, too.
    /// After the last one the game goes on, and the HUD's event "OnContinue" happens. Empty for none.
    void Show(std::string_view keys);
    /// The game stands still, and the player can't aim.
    static void Pause(bool pause);
    /// No bars of a film, whatever the HUD shows. Until the mission ends.
    void SetLetterboxBordersForceOff(bool isOff) { letterboxBordersForceOff = isOff; }

    struct LessonMessage GetMessage() const;

    void OnCreate() override;
    void EachFrame() override;
    void OnMissionStart(SessionMission& mission) override;
    void OnMissionEnd(SessionMission& mission) override;

private:
    void ShowFirst();
    void Continue();
    void End();

    std::string messages;             ///< the keys of the one that shows and of those after it, or empty
    bool isChain = false;             ///< there were several
    std::vector<std::string> targets; ///< what the finger points at. Texts that name nothing leave it there
    bool isHUDVisible = false;        ///< without it no message shows either
    std::string language;             ///< of what shows
    bool isFlipped = false;           ///< what shows is for players who fire with their left hand
    bool letterboxBordersForceOff = false;
};
