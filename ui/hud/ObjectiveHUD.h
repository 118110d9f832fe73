// ObjectiveHUD.h: the line that tells what the player has to do. News, a missed kill and the time that is left take turns on it.
#pragma once

#include <array>
#include <string>

class MissionInstance;
class UIElementCollection_InGame;

/// Wherever it takes elements, they may be null: then nothing shows.
class ObjectiveHUD
{
public:
    /// What the mission wants now. With setup, as it begins: only its first objective is news then.
    void Refresh(UIElementCollection_InGame* elements, MissionInstance& mission, bool setup);
    /// In each frame in which no time shows. With setup, it shows what is to be done at once.
    void Update(UIElementCollection_InGame* elements, bool setup);
    /// For some seconds, why an enemy has survived a hit: the key of a text, or "" for the usual one.
    void ShowEnemySurvived(std::string_view message);
    /// In seconds. Nothing while there is news of the other objectives. With the task, that one stands beside it.
    void ShowTime(UIElementCollection_InGame* elements, float seconds, bool withTask);

private:
    static constexpr int count = 3; ///< the first one decides

    struct Objective {
        std::string text;
        bool isNews = false;
        bool hasFailed = false;
    };

    void RefreshTexts(MissionInstance& mission, bool setup);

    std::array<Objective, count> objectives;
    int countsVersion = -1; ///< of which the texts tell, in that language
    std::string language;
    float primaryTimeout = 0; ///< how long the last news still hold, in seconds
    float secondaryTimeout = 0;
    float survivedTimeout = 0;
    std::string survivedMessage;
    bool isSurvivedShown = false;
    int shownTime = -1; ///< in hundredths of a second
};
