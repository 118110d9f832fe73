// What the buttons of the strip do.
#include "analytics/AnalyticsDataManager.h"
#include "cards/HeroExperience.h"
#include "data/PlayerPrefsHelper.h"
#include "engine/World.h"
#include "flow/LessonServices.h"
#include "flow/MissionServices.h"
#include "flow/ZubApplication.h"
#include "flow/menus/MenuController.h"
#include "flow/menus/MenuMode.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/controls/UIButton.h"
#include "ui/shell/MenuRules.h"
#include "ui/shell/ShopServices.h"
#include "ui/shell/SocialServices.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/shell/dialogs/ModalDialog_ToolTip.h"
#include "ui/shell/strip/MenuOverlay_TopStrip.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/XUINotifyIcon.h"
#include "ui/widgets/players/XUICommodityTotal.h"
#include "ui/widgets/players/XUIPanelPlayerInfo.h"

namespace
{

// Does nothing as long as no shop service is set. World runs the task and its handle is dropped,
// so nothing here waits for the shop or stops it.
void OpenShop(StoreType store)
{
    if (*ShopServices::openShop)
        World::StartTask((*ShopServices::openShop)(store, ""));
}

} // namespace

bool MenuOverlay_TopStrip::CanClick() const
{
    // Asked anew at each click, so handlers stay connected while the menus change from one mode to
    // another and simply ignore the clicks.
    return !settingsCheck.IsRunning() && GetCurrentModeIsStable();
}

// A null button is skipped, so callers needn't check which parts the template has. Actions
// connected here need no CanClick of their own; handlers installed in another way must ask it
// themselves.
void MenuOverlay_TopStrip::Connect(XUIButtonHelper* button, Callback<void()> action)
{
    if (button)
        button->WhenClicked(Bind(this, [action = std::move(action)](MenuOverlay_TopStrip& self) {
            if (self.CanClick())
                action();
        }));
}

void MenuOverlay_TopStrip::Explain(XUIButtonHelper* button, const char* text)
{
    // Text is kept as a bare pointer until the click, so it has to be a literal or live as long as
    // the button. A null button does no harm: Connect drops the action before focus is ever used.
    Connect(button, Bind([focus = Ref(button), text] {
                ModalDialog_ToolTip::Show(
                    {.uiFocus = focus->GetUI(), .texts = {TextManager::Msg(text)}, .fader = ModalDialog_ToolTip::FaderType::Standard});
            }));
}

void MenuOverlay_TopStrip::ConnectButtons()
{
    // Unlike the other buttons this one is used without a check, so every template must have it.
    buttonBack->SetEventHandler(Bind<&MenuOverlay_TopStrip::OnClickBack>(this));
    buttonBack->InstallEventHandlers();
    // Doesn't go through Connect, which is why OnClickProfile asks CanClick itself.
    if (playerInfoUI)
        playerInfoUI->SetAction(Bind<&MenuOverlay_TopStrip::OnClickProfile>(this));
    Connect(buttonSettings, Bind<&MenuOverlay_TopStrip::OnClickSettings>(this));
    Connect(buttonCommodities, Bind<&MenuOverlay_TopStrip::OnClickCommodities>(this));
    Connect(buttonLeaderboards, Bind([] { MenuController::TransitionToMode(MenuModes::leaderboard); }));
    Connect(buttonConsumables, Bind([] { (*MissionServices::openConsumables)(); }));
    Connect(buttonCash, Bind([] { OpenShop(StoreType::Cash); }));
    Connect(buttonHard, Bind([] { OpenShop(StoreType::Hard); }));
    // These three counters have no store of their own and share the one for all consumables.
    for (XUIButtonHelper* button : {buttonScanner.Get(), buttonSlowMo.Get(), buttonSuperCharge.Get()})
        Connect(button, Bind([] { OpenShop(StoreType::Consumables_All); }));
    Explain(buttonTrophies, "TX_PVP_League_Trophies_Tooltip");
    Explain(buttonEventContribution, "TX_TOPSTRIP_RaidBossPoints_Tooltip");
    Explain(buttonArenaHero, "TX_TOPSTRIP_ArenaHero_Tooltip");
    Explain(buttonCrystals, "TX_TOPSTRIP_Crystals_Tooltip");
    Explain(buttonEpicChests, "TX_TOPSTRIP_EpicChests_Tooltip");
    Explain(buttonLimitedPlay, "TX_TOPSTRIP_LimitedPlay_Tooltip");

    // Those of the middle are installed when there is something to do.
    for (const auto& [button, action] :
         {std::pair(buttonTitle, &DynamicSetup::actionCurrent), std::pair(buttonTitleInfo, &DynamicSetup::actionCurrentInfo),
          std::pair(buttonCarouselCurrent, &DynamicSetup::actionCurrent)})
        if (button)
            button->SetEventHandler(
                Bind(this, [action](MenuOverlay_TopStrip& self, UIControl& control) { self.OnClickMiddle(control, action); }));
    // Each handler keeps its own copy of the direction: -1 for the previous item, 1 for the next.
    for (const auto& [button, direction] : {std::pair(buttonCarouselPrevious, -1), std::pair(buttonCarouselNext, 1)})
        if (button)
            button->SetEventHandler(
                Bind(this, [direction](MenuOverlay_TopStrip& self, UIControl& control) { self.OnClickArrow(control, direction); }));
}

// ---- The way back

void MenuOverlay_TopStrip::OnClickBack(UIControl& control)
{
    // Needed here because neither the button's handler nor the back key comes through Connect.
    if (!CanClick())
        return;
    // Sent before anything is left, and whether or not a screen has set its own action.
    LessonServices::lessonEventHappened->Broadcast("lessonEventHappened", "playRifle6", "tapBack");
    if (!onClickBackButton) {
        MenuController::TransitionToPreviousMode();
        return;
    }
    onClickBackButton(control);
    // The mode is read after the action has run, so this sees where the action has led. The
    // default way back has returned above and never gets here.
    if (MenuController::GetMode() == MenuModes::challenge_B)
        MenuController::TransitionToHome();
}

void MenuOverlay_TopStrip::HandleAndroidBackButton()
{
    // A disabled back button silences the key completely: not even the exit dialog comes up.
    if (settingsCheck.IsRunning() || !buttonBack->IsEnabled())
        return;
    UIButton* control = buttonBack->GetUIButton();
    // The button may be active itself while something above it is hidden, so both are checked.
    // Where the player sees no way back, the key offers to leave the game instead.
    if (control && control->GetSceneObject().IsActive() && control->GetIsVisibleInHierarchy())
        OnClickBack(*control);
    else
        ShowExitDialog();
}

void MenuOverlay_TopStrip::ShowExitDialog()
{
    // Only the positive button carries an action; cancelling changes nothing.
    ModalDialog_GenericConfirmation::ShowTwoButton({.title = "TX_DIALOG_Quit_Title",
                                                    .prompts = {"TX_DIALOG_Quit_Prompt"},
                                                    .positivePrompt = "TX_DIALOG_Quit_ButtonText_Quit",
                                                    .positiveAction = Bind(&ZubApplication::Quit),
                                                    .negativePrompt = "TX_DIALOG_Quit_ButtonText_Cancel",
                                                    .fader = DialogBasePayload::FaderType::Dark});
}

// ---- Other screens

void MenuOverlay_TopStrip::OnClickProfile()
{
    if (!CanClick())
        return;
    // The order decides where a tap leads: first to naming, then to a level that is due, and only
    // then to the profile. Until the lesson is done the tap ends here, even if naming can't begin.
    if (!(*LessonServices::isLessonDone)("enterName")) {
        if (*LessonServices::beginNaming)
            MenuController::TransitionToMode(MenuModes::storyBoard, (*LessonServices::beginNaming)());
        return;
    }
    const std::optional<LevelUpInfo> level = GetLevelUpInfo();
    // If any of these fails, the tap goes on to the profile. The level is empty when there is no
    // information, so it's tested before its count is read.
    if (MetaConstsManager::metaConsts->exp18Data.Value() == "user" && level && level->levelsToUpgrade > 0 &&
        *MissionServices::showLevelUp) {
        // A second tap while the promotion runs starts nothing, and still returns so that the
        // profile doesn't open as well.
        if (!promotion.IsRunning())
            promotion = World::StartTask((*MissionServices::showLevelUp)());
        return;
    }
    // Checked before logging, so that only taps which really open the profile are counted and
    // remembered as a view.
    if (!*SocialServices::openProfile)
        return;
    AnalyticsDataManager::Instance()->LogTopStripTap("profile");
    PlayerPrefsHelper::WriteBool(ExperienceFollower::prefKeyProfileViewed, true);
    (*SocialServices::openProfile)(ProfileManager::Instance()->GetAnalID());
}

void MenuOverlay_TopStrip::OnClickCommodities()
{
    // The button works as a switch: it closes an open fold-out, and otherwise opens the shop
    // without asking for a particular store.
    if (IMenuOverlay* shop = *MenuController::shopFoldout; shop && shop->IsOverlayEnabled())
        shop->SetOverlayEnabled(false);
    else
        OpenShop(StoreType::Unknown);
}

void MenuOverlay_TopStrip::OnClickSettings()
{
    // CanClick and the back key look at this handle. Connect has asked CanClick already, so a
    // second check can't start while one is running.
    settingsCheck = StartRoutine(OpenOptions());
}

/// Until it ends, no button reacts.
Task<> MenuOverlay_TopStrip::OpenOptions()
{
    MenuMode* screen = MenuController::RawLogicMode(MenuController::GetMode());
    // Without a screen there is nobody to ask and the options may open at once. Otherwise this
    // waits for the answer, and a refusal leaves everything as it is.
    const bool mayOpen = !screen || co_await screen->TryCancelDownload();
    // Started on its own rather than awaited: settingsCheck ends here, and the buttons don't stay
    // dead until the options are closed.
    if (mayOpen && *MissionServices::openOptions)
        World::StartTask((*MissionServices::openOptions)(false));
}

// ---- For others

UIElement* MenuOverlay_TopStrip::GetAttractorElement(std::string_view commodity) const
{
    // Experience has no counter; it flies to the player's panel.
    if (commodity == "commodityXP")
        return playerInfoUI ? playerInfoUI->GetAttractor() : nullptr;
    const XUICommodityTotal* counter = commodity == "commodityCash"       ? commodityCashUI
                                       : commodity == "commodityRBPoints" ? commodityEventContribution
                                                                          : nullptr;
    // Null covers two cases: a commodity that isn't known here, and a counter the template lacks.
    return counter ? counter->GetAttractor() : nullptr;
}

UIElement* MenuOverlay_TopStrip::GetShopButton() const
{
    return buttonCommodities ? buttonCommodities->GetUI() : nullptr;
}

void MenuOverlay_TopStrip::ForceCommodityUIUpdate()
{
    if (XUINotifyIcon* icon = buttonCommodities ? buttonCommodities->GetNotifyIcon() : nullptr)
        icon->Track(Bind([]() -> std::optional<UINotifyCounts> {
            // The service is looked up at each count, so one that is set later is still used.
            // Until then the counts are the default ones.
            return *ShopServices::countShopNews ? (*ShopServices::countShopNews)() : UINotifyCounts();
        }));
}
