// XUIArmoryPanel.h: a part of the armoury, such as the wall with all weapons or the options of a part.
//
// The screen finds all panels in its template, sample/menus/Armory.json, and needs no word of them:
//
//     class XUIArmoryWall final : public XUIArmoryPanel
//     {
//         REFLECTED_OBJECT(XUIArmoryWall)
//     public:
//         bool IsFor(const ArmoryView& view) const override { return !view.isAfterMission && view.panel == ArmoryPanel::None; }
//         void Fill(const ArmoryView& view) override { ... }
//     protected:
//         void OnClick(const std::string& weapon) { GetScreen().ShowWeapon(weapon); }
//     };
#pragma once

#include "missions/ArmoryRequest.h"
#include "ui/framework/lookup/Widget.h"

class MenuMode_Armory;
class WeaponInstance;
struct WeaponCardDefinition;

/// All that decides what the armoury shows. Only the screen changes it.
struct ArmoryView {
    const WeaponCardDefinition* weapon = nullptr; ///< never null when a panel gets it
    bool isOwned = false;
    std::string partType; ///< "barrel", if one of its parts is chosen; else empty. Then he has the weapon, and no panel lies over it.
    ArmoryPanel panel = ArmoryPanel::None;
    bool isAfterMission = false; ///< The player is asked where to go. None of the above is shown but the weapon.

    /// Whether its own buttons, its parts' markers and the wall are there.
    bool IsWholeWeapon() const { return partType.empty() && panel == ArmoryPanel::None && !isAfterMission; }
};

/// On an element. It's called in the order of the template.
class XUIArmoryPanel : public Widget
{
    REFLECTED_OBJECT(XUIArmoryPanel)

public:
    /// Whether it's there for that.
    virtual bool IsFor(const ArmoryView& view) const = 0;
    /// Called once when the screen opens, and then whenever it changes. By default the element is collapsed or not.
    virtual void Show(bool show);
    /// Something has changed, such as the view, the player's cards or VIP: at most once in a frame, late, and only if it's there.
    virtual void Fill(const ArmoryView& /*view*/) {}
    /// In each frame in which it's there, once the camera is placed.
    virtual void DoUpdate() {}
    /// The weapon's model is in the room, for the first time or anew. Also if the panel isn't there. Of a pair it's the first.
    virtual void WhenLoaded(WeaponInstance& /*weapon*/) {}
    /// Whether a finger that goes down on its buttons may turn the weapon, as those that float over it. See MenuMode_Armory::WasDragged.
    virtual bool LetsDragsThrough() const { return false; }
    /// The player leaves: it gives back what it has loaded, ends what it waits for, and is hidden without an animation.
    virtual void CleanUp() {}

protected:
    /// Only while the player is there: a request may outlast that, so whoever waits for one belongs to the screen, by StartModeCoroutine.
    static MenuMode_Armory& GetScreen();
};
