// MenuMode_EventMission.h: an event with missions. The player sees its stages or bosses, stakes energy on one, and plays.
//
// He comes with an EventRequest, in which the screen keeps the stage, so that he comes back to where he was.
#pragma once

#include <optional>

#include "cards/CardEventManager.h"
#include "flow/menus/MenuMode.h"
#include "frontend/events/EventStages.h"
#include "frontend/events/screen/XUIEventBonuses.h"
#include "ui/widgets/pictures/XUIImageLoader.h"

enum class RaidBossState : std::int32_t;
class MissionInstance;
class RaidBossPanel;
class LimitedPlaysPanel;
class UIImage;
class UITextBlock;
class XUIBossNews;
class XUIButtonEventItem;
class XUIButtonEventItemMini;
class XUIButtonHelper;
class XUIDownloadButton;
class XUIEventMissionLeaderboard;
class XUIOverkillBar;
class XUIPanelEnergyCost;
class XUIPanelLeaderboardEntryItem;
class XUIPanelLoadout_Characters;
class XUIPanelLoadout_Perks;
class XUIPanelLoadout_SquadAndWeapon;
class XUIPanelLoadout_Stats;
class XUIPanelMissionLoadingScreen;
class XUIPanelPurchaseCardPack;
class XUIPanelReward3D;
class XUIPurchaseButton;
class XUIStarBar;

class UIElementCollection_EventMission final : public UIElementCollection
{
    REFLECTED_OBJECT(UIElementCollection_EventMission)

public:
    Ref<UIImage> uiImageBackground; ///< behind all, if the event has one

    // ---- All stages

    Ref<UIElement> uiElementOverview;
    std::vector<Ref<XUIButtonEventItem>> eventItemUIsOverview; ///< one for each stage, as of the next list
    Ref<XUIOverkillBar> overkillBarOverview;                   ///< takes turns with the next one, in the same place
    Ref<XUIStarBar> starBarUI;
    Ref<UIElement> uiElementOverviewDetails;
    Ref<XUIPanelReward3D> topReward; ///< of the first place
    Ref<XUIEventMissionLeaderboard> leaderboardUI;
    Ref<XUIButtonHelper> buttonRanking;
    Ref<XUIButtonHelper> buttonViewGacha; ///< packs of what helps in such events, and back. Gone if there are none
    Ref<UIElement> uiElementOverviewGacha;

    // ---- The chosen one

    Ref<UIElement> uiElementLoadout;
    std::vector<Ref<XUIButtonEventItemMini>> eventItemUIsLoadout;
    Ref<XUIPanelLoadout_Characters> loadoutCharactersUI;
    Ref<XUIPanelLoadout_Perks> loadoutPerksUI;
    Ref<XUIPanelLoadout_SquadAndWeapon> loadoutSquadAndWeaponUI;
    Ref<XUIPanelLoadout_Stats> loadoutStatsUI;
    Ref<RaidBossPanel> raidBossPanel;
    Ref<XUIOverkillBar> overkillBarLoadout;
    Ref<XUIEventBonuses> bonuses;
    Ref<XUIButtonHelper> buttonUpgrades; ///< how many his weapon lacks
    Ref<UITextBlock> uiTextBlockCostPrompt;
    Ref<XUIPanelEnergyCost> energyCost;
    Ref<LimitedPlaysPanel> limitedPlaysPanel; ///< in its place where plays are limited
    Ref<UITextBlock> uiTextBlockActionRightPrompt;
    Ref<XUIDownloadButton> buttonActionRight;
    Ref<XUIPurchaseButton> buttonPurchaseRight; ///< in its place for a closed stage

    Ref<XUIBossNews> bossNews;
    Ref<XUIPanelMissionLoadingScreen> loadingScreenUI;
};

/// In the screen's template.
class MenuMode_ElementCollection_EventMission final : public MenuMode_ElementCollectionBase
{
    REFLECTED_OBJECT(MenuMode_ElementCollection_EventMission)

public:
    UIElementCollection* GetElements() override { return &elements; }
    UIElementCollection_EventMission elements;
};

/// Its state is the event, the chosen stage and which boss of it is looked at. Whatever changes marks the screen, which fills itself anew
/// in the next frame.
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
        int bosses = 0; ///< how often they were fetched

        bool operator==(const Versions&) const = default;
    };
    Versions GetVersions() const;

    // ---- Coming in

    Task<> Enter();
    Task<> Prepare();

    // ---- What it shows

    void Choose(std::optional<int> newStage);
    /// The event may have gone on to its next phase or match, or the boss may be gone. Whether the player stays.
    bool FollowEvent(const EventSituation& newSituation);
    void Refresh();
    void ShowPage();
    void ShowStrip();
    void ShowTime();
    void ShowOverview();
    void ShowStarBar();
    void ShowPlaces();
    void TurnBottomBars();
    void ShowPacks(bool newShowsPacks);
    void ShowLoadout();
    void ShowBonuses();
    void OnClickBonus(XUIEventBonuses::Number number, XUIButtonHelper& button);
    void ShowActions();
    /// Those that his weapon lacks. Whether they take the turn of the stake.
    bool ShowUpgrades(bool isPlayed);
    void FillLoadout();
    Task<> Download();

    // ---- What he does. One thing at a time

    void Do(Task<> task);
    void OnTapStage(int tapped, StageTap tap);
    void OnClickAction();
    Task<> OfferStage(int closed);
    Task<> BuyStage(int closed);
    Task<> SellPacks(CardEventManager::EventDetails packs);
    Task<> BuyBoss(int slot);
    Task<> CollectBoss(std::string rbPack);
    Task<> Play();
    Task<> ImproveWeapons();
    Task<> Load();
    void GoBack();
    void OnClickEntry(XUIPanelLeaderboardEntryItem& row);

    /// All, or some by their packs, with "&" between them. One request goes at a time. Whether the server has told of them.
    Task<bool> FetchBosses(std::string packs = {});
    void PollBosses();
    Task<> Poll(std::string packs);
    Task<> FetchFoundBoss(int slot);

    std::shared_ptr<MissionInstance> MakeMission() const;
    std::string GetMissionType() const;
    bool IsDisturbed() const;

    LiveEvent event;
    XUIImageLoader background;
    std::optional<int> stage;
    EventSituation situation;
    Versions versions;
    bool isStale = false;
    bool isReady = false; ///< it can be uncovered
    bool isLoading = false;
    bool beginsMission = false;
    bool doneTransitionIn = false;
    bool showsPacks = false;
    Ref<XUIPanelPurchaseCardPack> packPanel; ///< from when he first looks at it
    std::int64_t shownSecond = -1;
    std::string loadoutWeaponType;                    ///< for which the panels are filled; empty before
    std::optional<EventMissionPlace> downloadMission; ///< whose content was last looked after
    std::int64_t limitedPlays = 0;                    ///< left, for the strip
    int bossVersion = 0;
    int foundBosses = 0;                    ///< of which the cartel's chat had told when all bosses were fetched
    double nextPoll = 0;                    ///< in unscaled time
    std::vector<RaidBossState> knownStates; ///< of each slot, since bosses were fetched
    bool isFetchingBosses = false;
    bool arePlacesStale = false;

    /// What begins anew whenever he comes to a page. Times are in unscaled seconds.
    struct PageVisit {
        bool isOverviewFilled = false;
        std::optional<std::int64_t> starBarPoints; ///< that it was last told
        float starBarTime = 0;                     ///< that it has had its turn
        std::optional<float> suggestionTimeLeft;   ///< from when upgrades were first suggested
    };
    PageVisit visit;

    TaskHandle entry;
    TaskHandle action;
    TaskHandle download;
    TaskHandle poll;

    static inline Global<int> stakedEnergy = 1;
};
