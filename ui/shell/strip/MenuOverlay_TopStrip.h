// MenuOverlay_TopStrip.h: the strip at the top of the menus: the way back, a title, what the player has, and buttons that lead to shop and
// options.
//
// A screen sets it up when it begins:
//
//     if (auto* strip = MenuOverlay_TopStrip::GetInstance()) {
//         strip->ShowBackButton("Back");
//         strip->SetupView(MenuOverlay_TopStrip::View::Shop);
//         strip->SetupTitle("shop", {.text = "Shop"});
//     }
//
// What opens above a screen takes it over, and gives it back when these objects go:
//
//     depth = strip->PromoteDepth(aboveThePanel, 0, Layers::ZubUI_Overlay);
//     state = strip->PushState("Close", Bind(this, [](ShopFoldout& self, UIControl&) { self.Close(); }));
#pragma once

#include "core/Layers.h"
#include "engine/Task.h"
#include "engine/Tween.h"
#include "flow/menus/IMenuOverlay.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"
#include "ui/shell/strip/DynamicSetup.h"

class MetaID;
class UIGrid;
class UIRoot;
class UIStackPanel;
class XUIButtonHelper;
class XUICommodityTotal;
class XUINotifyIcon;
class XUIPanelPlayerInfo;
class XUITopStripEnergy;

/// It stands beside its UIRoot. The menus have one, and switch it on for the screens that may have it. A template may lack most parts.
class MenuOverlay_TopStrip final : public Widget, public IMenuOverlay
{
    REFLECTED_OBJECT(MenuOverlay_TopStrip)

public:
    using Action = DynamicSetup::Action;

    /// Which counters it has, and whether there is a title.
    enum class View { Arena, Campaign, Chat, Event, Friends, Overview, PvP, Shop, Title };
    enum class ViewFlags { None, ShowConsumablesButton };
    enum class BackgroundCheck { None, PlayerPromotion };

    /// Null without menus, or if they have none.
    static MenuOverlay_TopStrip* GetInstance() { return instance->Get(); }

    /// What somebody has done to the strip, until this goes. It may go before what others have done since.
    class Hold
    {
    public:
        Hold() = default;
        Hold(Hold&& other) noexcept : strip(std::exchange(other.strip, nullptr)), id(other.id) {}
        Hold& operator=(Hold other) noexcept
        {
            std::swap(strip, other.strip);
            std::swap(id, other.id);
            return *this;
        }
        ~Hold() { End(); }
        void End();

    private:
        friend class MenuOverlay_TopStrip;
        Hold(MenuOverlay_TopStrip& strip, int id) : strip(&strip), id(id) {}

        Ref<MenuOverlay_TopStrip> strip;
        int id = 0;
    };

    // ---- Whether it's there. A screen may hide it, too, while it loads.

    void SetOverlayEnabled(bool enabled) override;
    bool IsOverlayEnabled() const override { return GetSceneObject().IsActive(); }
    void Show(bool show = true);
    void Hide() { Show(false); }
    bool GetIsVisible() const;
    /// Another one after something in it was shown, hidden or moved.
    std::int32_t GetLayoutVersion() const;

    // ---- How high it lies: the newest of those that hold it decides

    /// The strip itself, and what on it lies still higher: both add up, and 400 z-indices above the screens is behind the camera. On the
    /// layer Default it stays where it is.
    [[nodiscard]] Hold PromoteDepth(int newDepth, int promoteContentDepth, Layers layer = Layers::Default);
    /// For changes of screens.
    void PromoteDepth(int zIndex) override;
    void RevertDepth() override;

    // ---- The back button. Without an action it leads to the screen before this one.

    /// For screens: whoever has taken it over holds it no longer.
    void ShowBackButton(const std::string& label, Action onClickBack = {});
    void HideBackButton();
    /// When the state goes, all is as it was before: back button, view, title and settings. Only the label stays that which was pushed
    /// last. The title is the very one that was shown, so its owner may change it meanwhile, unless there is another by then.
    [[nodiscard]] Hold PushState(const std::string& label, Action onClickBack);
    Action GetBackButtonAction() const { return onClickBackButton; }
    /// Then the back key does nothing, either.
    void DisableBackButton(bool disable);
    UIElement* GetBackButton() const;
    void HandleAndroidBackButton() override;
    /// Asks the player whether he wants to leave the game.
    static void ShowExitDialog();
    /// Whether a lesson lets the player go back.
    static bool GetTutorialShowBackButton();

    // ---- What it has. All but the overview begin with an empty title.

    void SetupView(View view, ViewFlags viewFlags = ViewFlags::None);

    struct TitleSetup {
        std::string text = {};
        bool usesState = false; ///< leaves room for a second line
        bool usesRank = false;
        std::string rank = {};
        std::string rankValue = {};
        Action action = {};
        Action actionInfo = {}; ///< of a button that shows only then
    };
    void SetupTitle(std::string ownerID, TitleSetup setup);
    // These do nothing for who isn't the owner of what is shown.
    void PopulateTitle(std::string_view ownerID, const std::string& text);
    void PopulateTitleAction(std::string_view ownerID, Action action);
    void PopulateTitleInfoAction(std::string_view ownerID, Action action);
    void PopulateTitleState(std::string_view ownerID, const std::string& state);
    void PopulateTitleRank(std::string_view ownerID, const std::string& rank);
    void PopulateTitleRankValue(std::string_view ownerID, const std::string& value);

    /// An arrow without an action is dead. It's called when the next item is chosen already.
    struct CarouselSetup {
        std::vector<TopStripItem> items = {};
        bool itemsCycle = false; ///< the arrows lead from one end to the other
        std::int32_t selectedIndex = 0;
        Action actionPrevious = {};
        Action actionCurrent = {};
        Action actionNext = {};
    };
    /// In place of the title.
    void SetupCarousel(std::string ownerID, CarouselSetup setup);
    void HideCarousel();
    std::int32_t GetCarouselSelectedIndex() const { return dynamicSetup->selectedIndex; }
    /// 0 if there is none.
    std::int64_t GetCarouselSelectedUID() const;
    void SetCarouselSelectedIndex(std::int32_t index, bool transition);
    void SetCarouselSelectedUID(std::int64_t uid, bool transition);
    void PopulateCarouselText(std::string_view ownerID, std::int64_t uid, const std::string& text);
    void PopulateCarouselNotify(std::string_view ownerID, std::int64_t uid, const UINotifyCounts& notify);
    UIElement* GetCarouselPrevElement() const;
    UIElement* GetCarouselNextElement() const;

    // ---- For others

    /// Where rewards of that commodity fly to: cash, experience or points of events. Null for all else.
    UIElement* GetAttractorElement(std::string_view commodity) const;
    UIElement* GetShopButton() const;
    /// Counts at once what is new in the shop, which it does each minute.
    void ForceCommodityUIUpdate();
    /// Also looks again for rewards that wait in the player's cards.
    void ForceRefresh() { cardsVersion = -1; }
    BackgroundCheck GetActiveBackgroundCheck() const;
    /// In the armoury a weapon is being upgraded: meanwhile nothing comes up by itself.
    [[nodiscard]] Hold SetHint_InWeaponUpgradeSequence();
    bool GetHintInWeaponUpgradeSequence() const;

    // ---- Its template

    Ref<UIGrid> uiGridPartsBin;   ///< never shown: for what the view doesn't have
    Ref<UIGrid> uiGridLayoutBase; ///< 2 and 4 to 7 of its columns are for what the view has
    Ref<UIGrid> uiGridLayout_Carousel;
    Ref<UIGrid> uiGridLayout_Overview;
    Ref<UIGrid> uiGridLayout_Title;
    MARKED(SafeUIAttribute) std::vector<Ref<UIElement>> zDepthAdjustForwards; ///< what lies higher than the strip itself
    MARKED(SafeUIAttribute) std::vector<Ref<UIElement>> zDepthAdjustBackwards;

    Ref<XUIButtonHelper> buttonBack;
    MARKED(SafeUIAttribute) Ref<XUIButtonHelper> buttonSettings;
    MARKED(SafeUIAttribute) Ref<XUIPanelPlayerInfo> playerInfoUI;   ///< a touch leads to his profile
    MARKED(SafeUIAttribute) Ref<XUIButtonHelper> buttonCommodities; ///< the shop
    MARKED(SafeUIAttribute) Ref<XUIButtonHelper> buttonLeaderboards;
    MARKED(SafeUIAttribute) Ref<XUIButtonHelper> buttonConsumables;

    MARKED(SafeUIAttribute) Ref<XUICommodityTotal> commodityCashUI;
    MARKED(SafeUIAttribute) Ref<XUICommodityTotal> commodityHardUI;
    MARKED(SafeUIAttribute) Ref<XUICommodityTotal> commodityTrophiesUI;
    MARKED(SafeUIAttribute) Ref<XUICommodityTotal> commodityArenaHeroUI;
    MARKED(SafeUIAttribute) Ref<XUICommodityTotal> commodityCrystalsUI;
    MARKED(SafeUIAttribute) Ref<XUICommodityTotal> commodityEpicChestsUI;
    MARKED(SafeUIAttribute) Ref<XUICommodityTotal> commodityLimitedPlayUI;
    MARKED(SafeUIAttribute) Ref<XUICommodityTotal> commodityScannerUI;
    MARKED(SafeUIAttribute) Ref<XUICommodityTotal> commoditySlowMoUI;
    MARKED(SafeUIAttribute) Ref<XUICommodityTotal> commoditySuperChargeUI;
    MARKED(SafeUIAttribute) Ref<XUICommodityTotal> commodityEventContribution;
    MARKED(SafeUIAttribute) Ref<XUIButtonHelper> buttonCash; ///< these lie over their counters
    MARKED(SafeUIAttribute) Ref<XUIButtonHelper> buttonHard;
    MARKED(SafeUIAttribute) Ref<XUIButtonHelper> buttonTrophies;
    MARKED(SafeUIAttribute) Ref<XUIButtonHelper> buttonArenaHero;
    MARKED(SafeUIAttribute) Ref<XUIButtonHelper> buttonCrystals;
    MARKED(SafeUIAttribute) Ref<XUIButtonHelper> buttonEpicChests;
    MARKED(SafeUIAttribute) Ref<XUIButtonHelper> buttonLimitedPlay;
    MARKED(SafeUIAttribute) Ref<XUIButtonHelper> buttonScanner;
    MARKED(SafeUIAttribute) Ref<XUIButtonHelper> buttonSlowMo;
    MARKED(SafeUIAttribute) Ref<XUIButtonHelper> buttonSuperCharge;
    MARKED(SafeUIAttribute) Ref<XUIButtonHelper> buttonEventContribution;
    MARKED(SafeUIAttribute) Ref<XUITopStripEnergy> energyUI_Campaign;
    MARKED(SafeUIAttribute) Ref<XUITopStripEnergy> energyUI_Event;
    MARKED(SafeUIAttribute) Ref<XUITopStripEnergy> energyUI_PvP;

    MARKED(SafeUIAttribute) Ref<XUIButtonHelper> buttonTitle;
    MARKED(SafeUIAttribute) Ref<XUIButtonHelper> buttonTitleInfo;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockTitleState;
    MARKED(SafeUIAttribute) Ref<UIElement> uiElementTitleRank;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockTitleRank;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockTitleRankValue;
    MARKED(SafeUIAttribute) Ref<UIStackPanel> uiStackPanelCarousel; ///< its left edge moves along the middle of what is seen of it
    MARKED(SafeUIAttribute) Ref<UIElement> uiElementCarouselChevronPrevious;
    MARKED(SafeUIAttribute) Ref<UIElement> uiElementCarouselChevronNext;
    MARKED(SafeUIAttribute) Ref<XUIButtonHelper> buttonCarouselPrevious;
    MARKED(SafeUIAttribute) Ref<XUIButtonHelper> buttonCarouselCurrent;
    MARKED(SafeUIAttribute) Ref<XUIButtonHelper> buttonCarouselNext;

    // Groups of parts, which are shown and moved together.
    MARKED(SafeUIAttribute) Ref<SceneObject> goVisibility_Back;
    MARKED(SafeUIAttribute) Ref<SceneObject> goVisibility_Settings;
    MARKED(SafeUIAttribute) Ref<SceneObject> goVisibility_Chat; ///< room for the tab of the social fold-out, which shows and hides it
    MARKED(SafeUIAttribute) Ref<SceneObject> goVisibility_Shop;
    MARKED(SafeUIAttribute) Ref<SceneObject> goVisibility_ArenaHero;
    MARKED(SafeUIAttribute) Ref<SceneObject> goVisibility_CrystalAndEpicChests;
    MARKED(SafeUIAttribute) Ref<SceneObject> goVisibility_LimitedPlay;
    MARKED(SafeUIAttribute) Ref<SceneObject> goVisibility_Trophies;
    MARKED(SafeUIAttribute) Ref<SceneObject> goVisibility_RaidBossPoints;
    MARKED(SafeUIAttribute) Ref<SceneObject> goVisibility_CashAndHard;
    MARKED(SafeUIAttribute) Ref<SceneObject> goVisibility_Scanner;
    MARKED(SafeUIAttribute) Ref<SceneObject> goVisibility_SlowMo;
    MARKED(SafeUIAttribute) Ref<SceneObject> goVisibility_SuperCharge;
    MARKED(SafeUIAttribute) Ref<SceneObject> goVisibility_Leaderboards;
    MARKED(SafeUIAttribute) Ref<SceneObject> goVisibility_Consumables;

    float carouselItemWidth = 296;            ///< in layout units
    float carouselTransitionDuration = 0.15f; ///< in seconds

    void WhenStarted() override;
    void EachFrame() override;

protected:
    void WhenBound() override;

private:
    struct DepthItem {
        int id = 0;
        int depth = 0;
        int promoteContentDepth = 0;
        Layers layer = Layers::Default;
    };
    /// How the strip was when somebody took it over.
    struct StateStackItem {
        int id = 0;
        bool isVisible = true;
        View viewSetup = View::Overview;
        ViewFlags viewSetupFlags = ViewFlags::None;
        std::shared_ptr<DynamicSetup> dynamicSetup;
        bool isBackButtonActive = false;
        Action backButtonHandler;
        bool settingsButtonVisibility = false;
    };

    void LetGo() override;
    void End(int hold);
    void ApplyDepth();
    void Restore(const StateStackItem& item);
    void ForgetStates();
    void SetBackButton(bool isActive, Action onClickBack);

    /// Whether buttons react. They don't while a screen is asked whether the options may open.
    bool CanClick() const;
    void Connect(XUIButtonHelper* button, Callback<void()> action);
    void ConnectButtons();
    void Explain(XUIButtonHelper* button, const char* text);
    void OnClickBack(UIControl& control);
    void OnClickProfile();
    void OnClickCommodities();
    void OnClickSettings();
    Task<> OpenOptions();

    /// Of the title or the carousel, whichever is shown.
    void OnClickMiddle(UIControl& control, const Action DynamicSetup::* action);
    void OnClickArrow(UIControl& control, int direction);
    std::int32_t GetNeighbour(int direction) const;
    DynamicSetup* GetOwned(std::string_view ownerID) const { return dynamicSetup->ownerID == ownerID ? dynamicSetup.get() : nullptr; }
    void ShowTitle();
    void ShowCarousel();
    void ShowCarouselItem(std::int32_t index, bool transition, bool force);
    void SkinCarousel(float selected);
    void ShowMiddle(const UIGrid& section);

    void ShowGroups(bool hasShop);
    void EnableButtons(bool hasShop);
    void ShowPlayerInfo();
    bool HasRoomFor(const UIElement& part) const;
    void CollectRewards();
    static Task<> Collect(std::vector<MetaID> cards);
    void CheckPromotion();

    View viewSetup = View::Overview;
    ViewFlags viewSetupFlags = ViewFlags::None;
    std::shared_ptr<DynamicSetup> dynamicSetup = std::make_shared<DynamicSetup>();
    std::vector<StateStackItem> stateStack;
    std::vector<DepthItem> depths;     ///< the newest last
    Layers ownLayer = Layers::Default; ///< its template's
    std::vector<int> upgradeHints;     ///< their holds
    int lastHold = 0;
    Ref<UIRoot> root;
    bool backButtonIsActive = false;
    Action onClickBackButton;
    Tween carouselSlide;

    std::int32_t lessonsVersion = -1; ///< of what lessons said about the next two
    bool isFull = true;               ///< none hides most of the strip
    bool hasPlayerInfo = true;

    /// How the groups are shown. Nobody else shows or hides these.
    struct Groups {
        UIElement::VisibilityType back, settings, shop, leaderboards, consumables, others;

        bool operator==(const Groups&) const = default;
    };
    std::optional<Groups> groups;    ///< none before the first frame
    std::int32_t layoutVersion = -1; ///< as of which the player's part has room or not

    std::int32_t cardsVersion = -1; ///< of the player's cards that were searched for rewards
    bool isLevelDue = false;        ///< as of then, his experience pays for one
    TaskHandle settingsCheck;
    TaskHandle rewardCollection;
    TaskHandle promotion;

    static inline Global<Ref<MenuOverlay_TopStrip>> instance;
};
