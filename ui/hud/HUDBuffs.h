// HUDBuffs.h: news of the player's buffs that come into effect.
#pragma once

#include <string_view>
#include <vector>

#include "engine/Object.h"

class EquippedBuff;
class UIElementCollection_InGame;
class XUIActiveBuffPanel;
enum class DisplayType : std::int32_t;

/// A part of the HUD's screen.
class HUDBuffs
{
public:
    /// The elements outlive it.
    explicit HUDBuffs(UIElementCollection_InGame& elements) : elements(elements) {}

    /// As the screen begins and ends.
    void Begin();
    void End();
    /// Once in each frame.
    void Update();
    /// Whether any news shows.
    bool IsShowing() const;

    /// Nothing if it isn't in force.
    void ShowIfEquipped(std::string_view buffID, DisplayType type);
    /// All that are to show then: at the "start" of a mission, or with its "reward".
    void ShowAll(std::string_view moment);

private:
    static bool CanShow(const EquippedBuff& buff, std::string_view weaponType);
    void Show(const EquippedBuff& buff, const std::vector<float>& values, DisplayType type);

    UIElementCollection_InGame& elements;
    std::vector<Ref<XUIActiveBuffPanel>> panels;
    float startTime = 0; ///< until those of the start show, in seconds with the HUD; 0 once they have
};
