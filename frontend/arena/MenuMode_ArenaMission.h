// MenuMode_ArenaMission.h: the arena. The player sees what the match that is on brings, meets his opponents, and comes back to the result.
#pragma once

#include <optional>

#include "flow/menus/MenuMode.h"
#include "frontend/events/EventItem.h"
#include "missions/play/arena/ArenaMatchDefinition.h"
#include "ui/framework/lookup/SafeUI.h"

class AnimateToTargetAdv;
class GameSession;
class MissionInstance;
class RewardPotUI;
class TimelineController;
class UIGrid;
class UITextBlock;
class XUIArenaPayoutRow;
class XUIArenaResults;
class XUIButtonHelper;
class XUICharacterArena;
class XUICountdown;
class XUIDownloadButton;
class XUIEventMissionLeaderboard;
class XUIPanelArenaWinningStreak_v2;
class XUIPanelLeaderboardEntryItem;
class XUIPanelLoadout_Characters;
class XUIPanelLoadout_Perks;
class XUIPanelLoadout_SquadAndWeapon;
class XUIPanelLoadout_Stats;
struct ArenaMatch;
struct ArenaStreak;

class UIElementCollection_ArenaMission final : public UIElementCollection
{
    REFLECTED_OBJECT(UIElementCollection_ArenaMission)

public:
    Ref<XUIPanelLoadout_Characters> loadoutCharactersUI;

    // ---- Before a match

    Ref<UIElement> uiElementPreMatch;
    Ref<XUIPanelLoadout_Perks> loadoutPerksUI;
    Ref<XUIPanelLoadout_SquadAndWeapon> loadoutSquadAndWeaponUI;
    Ref<XUIPanelLoadout_Stats> loadoutStatsUI;
    Ref<XUIButtonHelper> buttonRanking; ///< gone while there is no such screen

    Ref<UIElement> uiElementRewards;
    Ref<UIGrid> uiGridPlaces;
    std::vector<Ref<XUIArenaPayoutRow>> places; ///< four, the first place first
    Ref<XUIArenaPayoutRow> rowStreak;           ///< what the streak adds to the first place
    Ref<XUIArenaPayoutRow> rowTotal;
    // What the streak adds to the first place's cash, cartel points and hero points, as "(+5)".
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiRankRewards_1stBonus_Value1;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiRankRewards_1stBonus_Value2;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiRankRewards_1stBonus_Value3;
    Ref<UIElement> uiElementStandings; ///< in their place for the showcase of an event
    Ref<XUIEventMissionLeaderboard> leaderboardUI;

    Ref<RewardPotUI> rewardPotUI;
    Ref<AnimateToTargetAdv> animateToTargetAdvPot; ///< what was paid flies from the pot to the strip's counter

    Ref<UIElement> uiElementStreak;
    Ref<XUIButtonHelper> buttonWinStreakToolTip;
    Ref<XUIPanelArenaWinningStreak_v2> winningStreakUI; ///< its shield
    Ref<UITextBlock> uiTextBlockStreak;
    Ref<UITextBlock> uiTextBlockStreakNext;
    std::vector<Ref<UIElement>> uiElementStreakSteps; ///< a block for each victory that counts
    std::vector<Ref<UIElement>> uiElementStreakDone;  ///< lies over it once it's won

    Ref<XUIDownloadButton> buttonActionRight;
    Ref<UIElement> uiElementGoVIP; ///< in its place while only VIPs may play
    Ref<UITextBlock> uiTextBlockGoVIPPrompt;
    Ref<XUICountdown> countdownGoVIP;
    Ref<XUIButtonHelper> buttonGoVIP;

    // ---- The opponents are there

    Ref<UIElement> uiElementOpponents;
    std::vector<Ref<XUICharacterArena>> characters; ///< the player first
    Ref<TimelineController> timelineOpponents;      ///< with the ranges "SlideIn" and "Default"
    Ref<TimelineController> timelineVS;             ///< between the player and them, with "Show" and "Default"
    Ref<XUIButtonHelper> buttonBegin;

    // ---- After it

    Ref<UIElement> uiElementResults;
    Ref<XUIArenaResults> resultsUI;
    Ref<XUIButtonHelper> buttonContinue;
};

/// In the screen's template.
class MenuMode_ElementCollection_ArenaMission final : public MenuMode_ElementCollectionBase
{
    REFLECTED_OBJECT(MenuMode_ElementCollection_ArenaMission)

public:
    UIElementCollection* GetElements() override { return &elements; }
    UIElementCollection_ArenaMission elements;
};

/// The step of the way that leads here names the live event whose showcase it is: see OpenArena.
class MenuMode_ArenaMission final : public MenuModeWith<UIElementCollection_ArenaMission>
{
public:
    enum class InterfaceMode { Intro, Matched, Results };
    InterfaceMode GetInterfaceMode() const { return interfaceMode; }

    /// For lessons: what leads on. Null while there is nothing.
    UIElement* GetActionButton() const;

    void Awake() override;
    void Begin(int prevMode) override;
    void Update() override;
    void End(int nextMode) override;
    bool CanBeginTransitionIn() override;
    void OnEndTransitionIn() override;
    bool IsChangeAllowed(MenuModes nextMode) override;
    Task<bool> TryCancelDownload() override;
    bool GetIsValidForPurchaseConsuming() const override { return interfaceMode != InterfaceMode::Matched && !way.IsRunning(); }
    std::string_view GetTutorialState() const override;

protected:
    std::vector<std::string> DoEnumerateAssets() const override;

private:
    using Definition = std::shared_ptr<const ArenaMatchDefinition>;

    // ---- What is played

    /// Takes the mission that is just over, and keeps the way back short.
    void FollowWay(int prevMode);
    std::string GetWeaponType() const;
    void InitialisePerks() const;
    /// The figures follow if another type of weapon is asked for now. Whether it is.
    bool FollowWeaponType();
    /// Null if its region isn't loaded, or has no such mission.
    std::shared_ptr<MissionInstance> MakeMission() const;
    /// The match that is on now takes the place of the one before.
    void ShowMatch();

    // ---- Its states

    void ShowMode(InterfaceMode mode);
    void ShowIntro();
    /// What the match has brought goes from the pot to his cash.
    Task<> ShowPayment(int paid);
    void ShowStrip(bool isIntro);
    void PopulateRewards();
    /// Opens the profile of whoever has that place in the event.
    void OnClickEntry(XUIPanelLeaderboardEntryItem& row);
    /// The next victory brings so much cash for it.
    void ShowStreak(const ArenaMatch& match, const ArenaStreak& streak, int nextCash);
    void ShowAvailability();
    void ShowOpponents(const ArenaMatch& match);

    // ---- The way to a match: whoever leaves it, or the screen, ends it

    void OnClickPlay();
    Task<> Play();
    /// Downloads what the match needs, which the player begins by the button.
    Task<> Download();
    /// Nothing if they can't be had, of which he has been told.
    Task<std::optional<ArenaMatch>> FindOpponents(int energy);
    /// Null if the level can't be loaded.
    static Task<std::shared_ptr<GameSession>> LoadLevel(std::shared_ptr<MissionInstance> mission);
    void GoBack();

    // ---- After a match

    void LeaveResults();
    Task<> ShowSteps();

    InterfaceMode interfaceMode = InterfaceMode::Intro;
    LiveEvent event; ///< null for the regular arena
    std::string eventCode;
    Definition scheduledMatch;
    std::string shownWeaponType;
    TaskHandle way;
    TaskHandle download;
    TaskHandle steps;
    TaskHandle payment;
    int paidFrom = 0; ///< what the pot had before the match; 0 if nothing was paid
    std::int64_t visibleLTCacheVersion = -1;
    std::int64_t shownSecond = -1;
    bool canPlay = false;
    bool doneTransitionIn = false;
};
