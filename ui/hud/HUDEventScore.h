// HUDEventScore.h: what the player reaches in a live event: medals for kills, or damage to the boss that all players fight.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/Object.h"

class MissionInstance;
class UIElementCollection_InGame;
class XUIInGameKillMedalAward;

/// A part of the HUD's screen.
class HUDEventScore
{
public:
    /// The elements outlive it.
    explicit HUDEventScore(UIElementCollection_InGame& elements) : elements(elements) {}

    /// As the screen begins and ends.
    void Begin(const MissionInstance& mission);
    void End();
    /// Once in each frame.
    void Update();

    /// All of one frame show as one award. They count once they have flown to the others.
    void AddMedals(int count) { newMedals += count; }
    void ShowBossDamage(std::int64_t damage);

private:
    void ShowAward(int count);
    void ShowMedals();

    UIElementCollection_InGame& elements;
    std::vector<Ref<XUIInGameKillMedalAward>> awards; ///< whoever is over shows the next one
    std::string medalSprite;
    std::int64_t bossHealth = 0; ///< when the player came
    bool hasMedals = false;
    int newMedals = 0;
    float medals = 0;
    int medalsMax = 0;
};
