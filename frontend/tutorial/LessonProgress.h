// LessonProgress.h: which steps of the lessons the player has done. The server keeps that with him.
//
// Others ask TutorialManager or LessonServices, where all steps count as done while lessons are off.
#pragma once

#include <string>
#include <vector>

#include "core/Singletons.h"
#include "engine/Map.h"
#include "frontend/tutorial/TutorialData.h"
#include "server/MetaID.h"

class LessonProgress final : public MonoSingletonAuto<LessonProgress>
{
    REFLECTED_OBJECT(LessonProgress)

public:
    /// What the server has, and what it hasn't heard yet. Of these steps, those that it doesn't know are open. Whether it's another player
    /// than before.
    bool Read(const std::vector<TutorialData>& steps);
    /// Whether nothing has ever been kept of the player.
    bool IsEmpty() const;

    bool IsDone(const TutorialData& step) const;
    /// The server hears of it at the end of the frame, or as soon as it can.
    void SetDone(const TutorialData& step, bool isDone);

private:
    Task<> WriteStatus_Async();

    MetaID player;                  ///< whose steps these are
    Map<std::string, bool> status;  ///< by TutorialData::profileID: whether it's done
    Map<std::string, bool> unsaved; ///< the same, for what the server doesn't know yet
    TaskHandle writing;             ///< while there is any
};
