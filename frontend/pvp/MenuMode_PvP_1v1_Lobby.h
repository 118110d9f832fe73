// MenuMode_PvP_1v1_Lobby.h: here the player looks for an opponent, and comes back to after the match.
//
// It rests, or a single task leads from the search to the beginning of the match: LobbySearch.cpp. Whoever cancels or leaves lets that task
// end, which then leaves the lobby at the server, too.
#pragma once

#include "flow/menus/MenuMode.h"
#include "frontend/events/EventItem.h"

class PVPMatch;
class PVPMatchDefinition;
class TimelineController;
class UIImage;
class UITextBlock;
class XUIButtonHelper;
class XUICharacterPvP;
class XUIDownloadButton;
class XUIPanelEnergyCost;
class XUIPanelLoadout_Characters;
class XUIPanelLoadout_Perks;
class XUIPanelLoadout_SquadAndWeapon;
class XUIPanelLoadout_Stats;
class XUIPanelPlayerLeague;
class XUIPanelPvPWinningStreak;
class XUIPanelPvPWinningStreak_v2;
class XUIPanelVictory;
class XUIPvPChestGroup;

class UIElementCollection_PvP_1v1_Lobby final : public UIElementCollection
{
    REFLECTED_OBJECT(UIElementCollection_PvP_1v1_Lobby)

public:
    Ref<XUIPanelLoadout_Characters> loadoutCharactersUI;
    Ref<XUICharacterPvP> characterPlayer;
    Ref<XUICharacterPvP> characterOpponent;

    // While he rests.
    Ref<UIElement> uiElementPreMatch; ///< all of this
    Ref<XUIPanelLoadout_Perks> loadoutPerksUI;
    Ref<XUIPanelLoadout_SquadAndWeapon> loadoutSquadAndWeaponUI;
    Ref<XUIPanelLoadout_Stats> loadoutStatsUI;
    Ref<XUIPanelVictory> victoryUI;
    Ref<XUIPanelPlayerLeague> leagueInfoPanelPre;
    Ref<XUIPvPChestGroup> chestGroupUI;
    Ref<XUIPanelEnergyCost> energyCost;
    Ref<UITextBlock> uiTextBlockRule;

    Ref<XUIPanelPvPWinningStreak_v2> winningStreakUI;

    Ref<UIElement> uiElementSearch; ///< until somebody is there
    Ref<UIImage> uiImageSearch;

    Ref<UIElement> uiElementVS;
    Ref<TimelineController> timelineVS; ///< "StartRange" as the opponent appears, then "CountdownRange"
    Ref<UIElement> uiElementCountdown;  ///< the last seconds
    Ref<UITextBlock> uiTextBlockCountdown;

    Ref<UIElement> uiElementResult;
    Ref<UITextBlock> uiTextBlockResult;
    Ref<UITextBlock> uiTextBlockResultTrophies;
    Ref<XUIPanelPlayerLeague> leagueInfoPanelPost;
    Ref<XUIPanelPvPWinningStreak> winningStreakResultUI;
    Ref<XUIPvPChestGroup> chestResultUI; ///< that which he has won
    Ref<UITextBlock> uiTextBlockNoChest; ///< why he has won none

    Ref<UIElement> uiElementTaunts;        ///< what the players tell each other has its place there
    Ref<XUIButtonHelper> buttonActionLeft; ///< the next step for who has chosen to play with the other hand
    Ref<XUIDownloadButton> buttonActionRight;
};

/// In the screen's template.
class MenuMode_ElementCollection_PvP_1v1_Lobby final : public MenuMode_ElementCollectionBase
{
    REFLECTED_OBJECT(MenuMode_ElementCollection_PvP_1v1_Lobby)

public:
    UIElementCollection* GetElements() override { return &elements; }
    UIElementCollection_PvP_1v1_Lobby elements;
};

/// Who comes for an event names its code: TransitionToMode(MenuModes::pvp1v1Lobby, MetaID(event->code)).
class MenuMode_PvP_1v1_Lobby final : public MenuModeWith<UIElementCollection_PvP_1v1_Lobby>
{
public:
    enum class InterfaceMode {
        None,
        Intro,     ///< he may begin
        Searching, ///< also while he is asked something before
        Matched,
        Results
    };
    InterfaceMode GetInterfaceMode() const { return interfaceMode; }

    void Awake() override;
    void Begin(int prevMode) override;
    void Update() override;
    void End(int nextMode) override;
    bool CanBeginTransitionIn() override;
    Task<> ProcessExit_Async() override;
    bool IsChangeAllowed(MenuModes nextMode) override;
    Task<bool> TryCancelDownload() override;
    bool GetIsValidForPurchaseConsuming() const override { return interfaceMode == InterfaceMode::Intro && !way.IsRunning(); }
    std::string_view GetTutorialState() const override;

protected:
    std::vector<std::string> DoEnumerateAssets() const override;

private:
    // ---- What it shows

    void Show(InterfaceMode newMode);
    void ShowIntro();
    void ShowSearch();
    void ShowOpponent();
    void ShowResults();
    /// After the match it counts from what it had before.
    void ShowResultStreak(bool isAfterMatch);
    void ShowStake();
    /// What decides the match, and what he should know before it.
    void ShowRule();
    void ShowLoadout();
    /// In slots that were free before the match.
    static std::vector<std::int64_t> GetNewChestSlots();
    void ShowTitle();
    /// The next step, or one that leads back.
    void ShowButton(const char* text, bool isNext = true);
    void ShowStrip(bool show);
    std::string GetWeaponType() const;

    // ---- What the player does

    void OnAction();
    void OnBack();
    void ShowInfo();
    /// He has seen the results. With the back button the lobby comes first, and its questions afterwards.
    Task<> LeaveResults(bool lobbyFirst);
    static Task<> ShowOffers();
    /// The match that he has selected is over. There is another one, or he goes back to the map.
    Task<> GoToNextMatch();

    // ---- The way into a match: LobbySearch.cpp

    enum class Entrance { Open, Missed, None };
    Task<> FindMatch();
    /// Until the match begins, or there is none.
    Task<Entrance> MeetSomebody();
    /// What he may have to decide before. False if he doesn't go on.
    Task<bool> Prepare();
    /// Until somebody is there and the server has started the match. Null if he doesn't play.
    Task<std::shared_ptr<PVPMatch>> Search();
    enum class Meeting { Started, Missed, TimedOut };
    Task<Meeting> AwaitStart(std::shared_ptr<PVPMatch> match);
    /// Loads the level, and counts down. Missed if the other one has left meanwhile.
    Task<Entrance> EnterMatch(std::shared_ptr<PVPMatch> match);
    Task<> LeaveLobby();
    void LogSearch(const char* type, const char* info) const;

    static inline Global<std::string> showcaseCode; ///< that of the event for which he has come, also after its match. Empty for none
    LiveEvent showcase;

    InterfaceMode interfaceMode = InterfaceMode::None;
    bool hasPlayed = false; ///< he has just seen results
    bool showsTaunts = false;
    int stake = 1;
    std::int32_t cardsVersion = 0; ///< for which the trophies were worked out, as the next one
    std::int64_t tweaksVersion = 0;
    std::int64_t shownSecond = -1; ///< of the match's time

    TaskHandle way;
    bool isAsking = false; ///< it has told the server nothing yet
    bool isCancelled = false;
    struct Complaint { ///< keys of texts
        const char* title;
        const char* prompt;
        const char* button = "TX_GENERIC_OK";
    };
    std::optional<Complaint> complaint; ///< why he doesn't play: he is told once the lobby has forgotten him
    double searchStart = 0;             ///< in seconds of real time
};
