// EventLoadout.h: the page of the stage or boss that the player has chosen in an event: what he takes along, what he stakes, and what he
// can win with that.
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "cards/CardEventManager.h"
#include "engine/GlobalState.h"
#include "frontend/events/EventStages.h"
#include "frontend/events/screen/XUIEventBonuses.h"

class MenuMode_EventMission;
class MissionInstance;
class UIElementCollection_EventMission;

/// A part of the event's screen, whose situation and stage it shows.
class EventLoadout final : public std::enable_shared_from_this<EventLoadout>
{
public:
    /// Both outlive it.
    EventLoadout(MenuMode_EventMission& screen, UIElementCollection_EventMission& elements) : screen(screen), elements(elements) {}
    /// Once: from then on its buttons work.
    void Connect();

    /// The player comes to a page, this one or another.
    void BeginPage();
    /// Also while another page is shown.
    void ShowStages() const;
    void Show();
    /// In each frame.
    void Update();
    /// He may take along others than before.
    void Forget() { weaponType.clear(); }
    void CleanUp();

    /// That of the chosen stage, with his stake. Null if there is none, or if its region isn't loaded.
    std::shared_ptr<MissionInstance> MakeMission() const;
    /// Whether he can play it now: he has the energy that he stakes, or chooses a smaller stake.
    Task<bool> AskForStake(std::string missionType);

private:
    void FillPanels();
    void ShowBonuses() const;
    void OnClickBonus(XUIEventBonuses::Number number, XUIButtonHelper& button);
    Task<> SellPacks(CardEventManager::EventDetails packs);
    void ShowAction();
    void ShowStake(bool isPlayed);
    /// Those that his weapon lacks. Whether they take the turn of the stake.
    bool ShowUpgrades(bool isPlayed);
    Task<> ImproveWeapons();
    Task<> Download();
    int GetStake() const;

    MenuMode_EventMission& screen;
    UIElementCollection_EventMission& elements;
    std::string weaponType;                           ///< for which the panels are filled; empty before
    std::optional<float> suggestionTimeLeft;          ///< from when upgrades were first suggested on this page, in seconds
    std::optional<EventMissionPlace> downloadMission; ///< whose content was last looked after
    TaskHandle download;

    static inline Global<int> stakedEnergy = 1;
};
