// TutorialData.h: a step of the lessons for new players, as "TutorialData.JSON" has it.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Reflect.h"

/// Of each pair of lists, the second is for players who play the first region's rifle missions in another order. If it's empty, the first
/// counts for them, too. Criteria are those of ProfileManager::EvaluateExpressionBool.
struct TutorialData {
    REFLECTED(TutorialData)

    std::vector<std::int32_t> onBoardingSet;               ///< the variants of the lessons that have this step. Players have variant 1
    std::string friendlyID;                                ///< by which everybody knows it, and texts as "TX_TUTORIAL_POPUP_" + friendlyID
    std::string profileID;                                 ///< under which the server knows whether it's done. Several steps may share one
    std::int32_t vorlID = 0;                               ///< its number in the publisher's reports; 0 for none
    std::vector<std::string> criteria4, criteria5;         ///< it may begin when the player meets all
    std::vector<std::string> skipCriteria4, skipCriteria5; ///< who meets all, and there are any, has done it without a lesson
    std::vector<std::string> activateModes;                ///< screens, such as "map", on which it may begin; empty for all
    std::vector<std::string> cancelModes;                  ///< screens on which it ends without being done
    float priority = 0;                                    ///< the lowest begins first
    std::vector<std::string> data2, data3; ///< what it sets while it goes on: "mission=mdeRifle:1" tells LessonServices::lessonValue

    // What counts for this player.
    const std::vector<std::string>& GetCriteria() const;
    const std::vector<std::string>& GetSkipCriteria() const;
    const std::vector<std::string>& GetDataKeys() const;
};
