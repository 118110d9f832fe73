// MenuMode_EventMission.h: an event with missions. The player sees its stages or bosses, stakes energy on one, and plays.
//
// He comes with an EventRequest, in which the screen keeps the stage, so that he comes back to where he was.
#pragma once

#include <optional>

#include "flow/menus/MenuMode.h"
#include "frontend/events/EventStages.h"
#include "frontend/events/screen/UIElementCollection_EventMission.h"
#include "ui/widgets/pictures/XUIImageLoader.h"

class EventBosses;
class EventLoadout;
class EventOverview;

/// Its state is the event, the chosen stage and which boss of it is looked at. Whatever changes marks the screen, which fills itself anew
/// in the next frame. Each of its pages has a class of its own, and so have the bosses.
class MenuMode_EventMission final : public MenuModeWith<UIElementCollection_EventMission>
{
public:
    enum class InterfaceMode { Overview, Loadout, Loading };
    InterfaceMode GetInterfaceMode() const
    {
        return isLoading ? InterfaceMode::Loading : stage ? InterfaceMode::Loadout : InterfaceMode::Overview;
    }
    const EventSituation& GetSituation() const { return situation; }
    std::optional<int> GetStage() const { return stage; }

    // ---- For its pages

    /// Nothing for the overview.
    void Choose(std::optional<int> newStage);
    void MarkChanged() { isStale = true; }
    /// One thing at a time: nothing if something else goes on.
    void Do(Task<> task);
    /// For which he takes something along.
    std::string GetMissionType() const;
    /// He may take along others than before.
    void ForgetLoadout();

    /// A member of his cartel has found a boss in that slot.
    void ShowFoundBoss(int slot);
    /// What he plays next, and the button that begins it, for lessons. Both are null while there is nothing.
    UIElement* GetNextMissionType() const;
    UIElement* GetContinueButton() const;

    void Awake() override;
    void Begin(int prevMode) override;
    void Update() override;
    void End(int nextMode) override;
    bool CanBeginTransitionIn() override;
    void OnEndTransitionIn() override;
    bool IsChangeAllowed(MenuModes nextMode) override;
    Task<bool> TryCancelDownload() override;
    bool GetIsValidForPurchaseConsuming() const override { return !isLoading && !action.IsRunning(); }
    std::string_view GetTutorialState() const override { return isLoading ? "missionLoading" : "zombie"; }

protected:
    std::vector<std::string> DoEnumerateAssets() const override;

private:
    /// On all that the screen shows.
    struct Versions {
        std::int32_t cards = -1;
        std::int64_t tweaks = -1;
        std::shared_ptr<const void> cartel;
        bool isTooLateToBuy = false;

        bool operator==(const Versions&) const = default;
    };
    Versions GetVersions() const;

    // ---- Coming in

    Task<> Enter();
    Task<> Prepare();

    // ---- What it shows

    /// Once a second.
    void LookAround();
    /// The event may have gone on to its next phase or match, or the boss may be gone. Whether the player stays.
    bool FollowEvent(const EventSituation& newSituation);
    void Refresh();
    void ShowPage();
    void ShowStrip();
    void ShowTime();

    // ---- What he does

    void OnTapStage(int tapped, StageTap tap);
    void OnClickAction();
    Task<> BuyBoss(int slot);
    Task<> CollectBoss(std::string rbPack);
    Task<> FetchFoundBoss(int slot);
    Task<> Play();
    Task<> Load();
    void GoBack();
    bool IsDisturbed() const;

    LiveEvent event;
    XUIImageLoader background;
    std::optional<int> stage;
    EventSituation situation;
    std::shared_ptr<EventBosses> bosses; ///< of this visit
    std::shared_ptr<EventOverview> overview;
    std::shared_ptr<EventLoadout> loadout;

    Versions versions;
    int bossVersion = 0;
    bool isStale = false;
    bool isReady = false; ///< it can be uncovered
    bool isLoading = false;
    bool doneTransitionIn = false;
    std::int64_t shownSecond = -1;
    std::int64_t limitedPlays = 0; ///< left, for the strip

    TaskHandle entry;
    TaskHandle action;
    TaskHandle poll;
};
