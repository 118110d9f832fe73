/*
 * Shows calendars one at a time and lets the player collect the day's reward, be it free, for an
 * advert or at a price. ShowCalendar draws the one at index, and ShowDays and ShowButtons redraw
 * it whenever its state may have changed, which EachFrame checks about once a second. Collecting
 * runs from Collect through Claim to ShowCollected, and ShowNextEvent moves on or closes the
 * dialog. Collecting and choosing share one task handle, and while it runs the buttons and the
 * renewal are held off. Background and figure load separately, and the calendar doesn't wait for
 * them.
 */
#include "frontend/daily/ModalDialog_DailyRewards.h"

#include "analytics/AnalyticsDataManager.h"
#include "content/AssetRef.h"
#include "content/GameAssetManager.h"
#include "core/Helper.h"
#include "engine/Time.h"
#include "engine/graphics/Camera.h"
#include "frontend/cards/CardDialogs.h"
#include "frontend/cards/Obtain.h"
#include "frontend/cards/XUIFullScreenCard.h"
#include "frontend/daily/ModalDialog_DailyRewardChoice.h"
#include "frontend/daily/XUIPanelDayReward.h"
#include "frontend/raids/AdvertOrPrice.h"
#include "frontend/rewards/RewardStage.h"
#include "frontend/rewards/XUIPanelReward3D.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/options/XUICountdown.h"
#include "world/characters/EnemyManager.h"
#include "world/characters/ManagedCharacters.h"
#include "world/characters/SpawnViewer.h"
#include "world/weapons/models/WeaponFactory.h"

using enum UIElement::VisibilityType;
using CostKind = DailyCalendar::Cost::Kind;

namespace
{

// Loading, spawning and both releases have to use this same key.
const std::string figureID = "DailyRewards";
constexpr Color usualTheme = detail::Rgb(0x66B4F0);

} // namespace

// ---- Coming and going

Task<> ModalDialog_DailyRewards::Present(Payload payload)
{
    co_await Await<ModalDialog_DailyRewards>(&UIPrefabContainer::prefabDialogDailyRewards, std::move(payload),
                                             {.fader = DialogBasePayload::FaderType::None, .ignoreBackgroundClick = true});
    // OnHideComplete can't wait, so it only gives back the spawn. The loaded character follows
    // here, before whoever awaits Present goes on.
    co_await ManagedCharacters::Instance()->ReleaseManagedCharacter(figureID);
}

void ModalDialog_DailyRewards::WhenBound()
{
    backgroundImageLoader.Bind(uiImageBackground, "DailyReward:BackgroundImage", true);
    // Back and close do the same. ShowButtons shows at most one of them, depending on where the
    // dialog was opened.
    buttonBack->WhenClicked(Bind<&ModalDialog_DailyRewards::ShowNextEvent>(this));
    buttonClose->WhenClicked(Bind<&ModalDialog_DailyRewards::ShowNextEvent>(this));
    buttonCollect->onClick = Bind<&ModalDialog_DailyRewards::OnClickCollect>(this);
    finalReward->camBodyOffset = {0.45f, 0, 0}; // Rifles are wider than the panel is high.
}

void ModalDialog_DailyRewards::Populate()
{
    // The calendar itself is drawn in OnShowStart, not here.
    index = 0;
    LoadBackground();
}

void ModalDialog_DailyRewards::OnShowStart()
{
    // Done any earlier, that step would undo it.
    RewardStage::Add(finalReward->fullScreenCardUI->GetSceneObject()); // The dialog has just taken all to its own layer.
    ShowCalendar();
    figureLoad = StartRoutine(LoadFigure());
}

void ModalDialog_DailyRewards::OnHideComplete()
{
    // Stopped first, or the loading could still spawn the figure after its spawn has been released
    // below.
    figureLoad.Stop();
    ManagedCharacters::Instance()->ReleaseManagedCharacterSpawn(figureID);
    for (const Ref<XUIPanelDayReward>& day : dayRewards)
        day->CleanUp();
    finalReward->CleanUp();
    backgroundImageLoader.CleanUp();
    bkgndLoader.CleanUp();
    ModalDialogPrefabBase::OnHideComplete();
}

void ModalDialog_DailyRewards::OnAndroidBackButton()
{
    // With neither button visible there is a free reward that hasn't failed yet, so going back
    // collects it.
    if (buttonBack->GetVisibility() == Visible || buttonClose->GetVisibility() == Visible)
        ShowNextEvent();
    else
        buttonCollect->Press();
}

void ModalDialog_DailyRewards::ShowNextEvent()
{
    // Moving on during a claim would change index, and GetCalendar would then give the claim
    // another calendar.
    if (IsBusy() || collecting.IsRunning() || buttonCollect->IsAsking())
        return;
    if (index + 1 >= payload.calendars.size()) {
        HideI();
        return;
    }
    ++index;
    ShowCalendar();
}

void ModalDialog_DailyRewards::EachFrame()
{
    ModalDialogPrefabBase::EachFrame();
    const auto second = static_cast<std::int64_t>(Time::unscaledTime);
    // Times 12.3 and 12.9 both give second 12, so the calendar is renewed once for them. The
    // second is noted only after the busy checks, so a renewal that was held off comes in the
    // first free frame. The initial -1 lets the very first one through.
    if (second == renewedSecond || IsBusy() || collecting.IsRunning())
        return;
    renewedSecond = second;
    if (!GetCalendar().Renew())
        return;
    // A card that becomes available while he watches is shown face up, as nothing here would turn
    // it.
    ShowDays(false);
    ShowButtons();
}

// ---- A calendar

void ModalDialog_DailyRewards::ShowCalendar()
{
    DailyCalendar& calendar = GetCalendar();
    // All that follows reads the calendar's state, so it's brought up to date first.
    calendar.Renew();
    // A failure counts only for the calendar it happened in. The next free reward has to be
    // collected again before he can leave.
    hasFailed = false;
    const std::string& image = calendar.GetPlan().backgroundImage;
    // The figure and a calendar's own picture exclude each other. The figure is only hidden, so a
    // later calendar without a picture has it back at once.
    uiElementFigure->SetVisibility(image.empty() ? Visible : Hidden);
    if (image.empty())
        backgroundImageLoader.CleanUp();
    else
        backgroundImageLoader.LoadRemoteImage(image);
    uiTextBlockTitle->SetText(calendar.GetResolvedTitle());
    uiTextBlockSubTitle->SetText(calendar.GetResolvedSubTitle());
    ShowTheme();
    ShowDays(false);
    ShowButtons();
    calendar.RecordView();
}

void ModalDialog_DailyRewards::ShowTheme()
{
    // A colour that can't be converted gives the usual one. This runs for each calendar and once
    // more when the background arrives, as that brings a new theme without the calendar's colour.
    theme.Apply(ConvertHexToColour(GetCalendar().GetPlan().backgroundColour).value_or(usualTheme));
}

void ModalDialog_DailyRewards::ShowDays(bool hidesNew)
{
    // The panels take the days from the week's first on, and the last day has its own display with
    // a model. If a week has 7 days and starts at day 7, the first panel shows day 7 and the model
    // belongs to day 13.
    const DailyCalendar& calendar = GetCalendar();
    const std::int64_t first = calendar.GetCurrentWeekBaseDay();
    // Each panel gets the callback and decides itself whether its day can be chosen.
    for (std::size_t i = 0; i < dayRewards.size(); ++i)
        dayRewards[i]->Populate(calendar, first + static_cast<std::int64_t>(i), hidesNew,
                                Bind(this, [](ModalDialog_DailyRewards& self, UIControl&) { self.OnChooseReward(); }));

    const std::int64_t last = first + DailyCalendar::daysOfWeek - 1;
    uiImageFinalRewardCollected->SetVisibility(calendar.GetState(last) == DailyCalendar::RewardState::Collected ? Visible : Collapsed);
    uiTextBlockFinalRewardLabel->SetText(calendar.GetResolvedDayLabel(last));
    // The exchange stores the new id and gives the old one, so the model is loaded only when the
    // reward differs, not at every redraw.
    if (const std::string reward = calendar.GetReward(last); std::exchange(finalRewardID, reward) != reward)
        finalReward->Populate(reward);
}

void ModalDialog_DailyRewards::ShowButtons()
{
    const DailyCalendar& calendar = GetCalendar();
    const std::optional<std::int64_t> day = calendar.GetDayToCollect();
    const DailyCalendar::Cost cost = day ? calendar.GetCost(*day) : DailyCalendar::Cost();
    // He can leave if there is nothing to collect, if it costs something, or if collecting has
    // failed.
    const bool canLeave = !day || cost.kind != CostKind::Free || hasFailed;
    // Back is only for a single calendar opened from within the game. With two calendars he gets
    // the close button, even if he isn't between screens.
    const bool canGoBack = !payload.isBetweenScreens && payload.calendars.size() == 1;
    buttonBack->SetVisibility(canLeave && canGoBack ? Visible : Collapsed);
    buttonClose->SetVisibility(canLeave && !canGoBack ? Visible : Collapsed);

    uiElementCollectButtonHighlight->SetVisibility(day ? Visible : Hidden);
    buttonCollect->Enable(true); // The calendar before may have waited for an advert.
    // An amount comes before the kind: a reward that can be had for an advert or a price shows its
    // price here, and the advert label is left for those without one.
    if (!cost.amount.empty()) {
        buttonCollect->Show({.cost = cost.amount});
    } else if (cost.kind == CostKind::Advert) {
        buttonCollect->Show({.cost = std::string(XUIPurchaseButton::viewAd)});
        buttonCollect->TrackAdvert(AdManager::GetName(calendar.GetAdZone()), MetaConstsManager::metaConsts->dailyEventPassthrough);
    } else {
        const std::string text = TextManager::Msg(day ? "TX_DAILYREWARDS_ButtonText" : "TX_GENERIC_OK");
        buttonCollect->ShowText(text);
        buttonCollect->SetStyle("Button_Orange", "", text);
    }

    // The countdown runs only when nothing can be collected now. If no further collect is to come
    // either, the prompt is hidden.
    const std::optional<ServerTime> next = day ? std::nullopt : calendar.GetTimeOfNextCollect();
    uiElementPrompt->SetVisibility(next ? Visible : Hidden);
    if (next)
        textBlockCollectPrompt->Show({.key = "TX_DAILYREWARDS_NextPrompt", .end = *next});
    else
        textBlockCollectPrompt->Stop();
}

// ---- Collecting

void ModalDialog_DailyRewards::OnClickCollect()
{
    if (IsBusy() || collecting.IsRunning())
        return;
    // Without a day to collect the button reads OK and serves to move on.
    if (const std::optional<std::int64_t> day = GetCalendar().GetDayToCollect())
        collecting = StartRoutine(Collect(*day));
    else
        ShowNextEvent();
}

Task<> ModalDialog_DailyRewards::Collect(std::int64_t day)
{
    // Read before the claim, because afterwards this reward is no longer the one that is waiting.
    const std::int64_t minutes = GetCalendar().GetMinutesSinceRewardWasAvailable();
    const bool isEvent = GetCalendar().GetPlan().usage == DailyCalendar::Usage::Event;
    std::optional<RewardTable> rewards = co_await Claim(GetCalendar().GetCost(day));
    if (!rewards) {
        // Set before ShowButtons, which then lets him leave even a free reward. The collect button
        // remains for another try.
        hasFailed = true;
        GetCalendar().Renew(); // The server may have told why.
        ShowDays(false);
        ShowButtons();
        co_return;
    }
    const std::vector<std::string> list = GetVeryRawRewardsList(*rewards);
    // Logged before the rewards are shown, so the entry doesn't depend on how long he looks at
    // them.
    if (AnalyticsDataManager* hub = AnalyticsDataManager::NullableInstance())
        hub->LogReceiveItemDailyReward({.reward = AnalyticsDataManager::BuildRewardTable(list),
                                        .reason = isEvent ? "dailyEventsReward" : "dailyReward",
                                        .context = AnalyticsDataManager::BuildContextInformation()},
                                       day, minutes);
    co_await ShowCollected({{"1", list}}, day);
}

Task<std::optional<RewardTable>> ModalDialog_DailyRewards::Claim(DailyCalendar::Cost cost)
{
    // A copy that the request below takes along, so it needs neither the dialog nor its index. The
    // calendar on screen catches up when it's renewed.
    const DailyCalendar calendar = GetCalendar();
    const bool isEvent = calendar.GetPlan().usage == DailyCalendar::Usage::Event;
    // In events the advert and its alternative price are handled together. For the login's
    // calendar the advert is awaited first and an ordinary request follows.
    if (isEvent && (cost.kind == CostKind::Advert || cost.kind == CostKind::AdvertPrice))
        co_return co_await ClaimForAdvertOrPrice(calendar.GetAdZone(), buttonCollect->GetSceneObject().GetComponent<UIElement>());
    if (cost.kind == CostKind::Advert)
        co_await AdManager::Instance()->PlayDummy(calendar.GetAdZone());
    Wish wish{.request = Bind([calendar] { return calendar.Collect(); })};
    if (cost.kind == CostKind::Commodity)
        wish.spent = {.purchase = isEvent ? "dailyEventsReward" : "dailyReward", .quantityPurchased = 1};
    co_return co_await Obtain(std::move(wish));
}

Task<> ModalDialog_DailyRewards::ShowCollected(RewardTable rewards, std::int64_t day)
{
    // The reference holds throughout, as the list isn't changed and index can't move while
    // collecting runs.
    DailyCalendar& calendar = GetCalendar();
    // The content is hidden only once the rewards are visible, so there is no empty moment in
    // between.
    co_await ShowRewards({.packs = std::move(rewards),
                          .pack = {.mergeDuplicates = true},
                          .bragText = calendar.GetResolvedBragMessageKey(),
                          .onVisible = Bind<&ModalDialog_DailyRewards::HideContent>(this)});
    uiElementContentRoot->SetVisibility(Visible);
    if (calendar.GetPlan().closeAfterCollect) {
        // This very task is the one in collecting, and ShowNextEvent refuses while it runs.
        // Without letting go of the handle, the dialog would stay open.
        collecting = {};
        ShowNextEvent();
        co_return;
    }
    calendar.Renew();
    // If the plan hides what is to come, a card that is available now lies face down until the end
    // of this method.
    ShowDays(true);
    ShowButtons();
    if (calendar.GetPlan().allowRewardChoice) {
        // The choice is for the day after the collected one: after day 0 it's day 1, with the
        // cards of day2Rewards. Where there is no choice, this ends at once.
        co_await ModalDialog_DailyRewardChoice::Choose(day + 1);
        calendar.Renew(); // Or EachFrame would soon, and show what is about to turn.
        ShowDays(true);
        ShowButtons(); // Midnight may have passed.
    }
    // Comes last, since each ShowDays populates the panels anew and would break off a turn. Panels
    // that aren't face down ignore it.
    for (const Ref<XUIPanelDayReward>& each : dayRewards)
        each->Turn();
}

void ModalDialog_DailyRewards::HideContent()
{
    uiElementContentRoot->SetVisibility(Hidden);
}

void ModalDialog_DailyRewards::OnChooseReward()
{
    if (IsBusy() || collecting.IsRunning())
        return;
    const DailyCalendar& calendar = GetCalendar();
    // While a reward waits to be collected, a touch shows its card in full size. The choice opens
    // only when there is none and the calendar names a day to edit.
    if (const std::optional<std::int64_t> day = calendar.GetDayToCollect()) {
        // Day 9 in a week that starts at day 7 is slot 2. The week's last day has no panel, hence
        // the check.
        const std::int64_t slot = *day - calendar.GetCurrentWeekBaseDay();
        if (slot < std::ssize(dayRewards))
            dayRewards[static_cast<std::size_t>(slot)]->ShowCard();
    } else if (const std::optional<std::int64_t> edited = calendar.GetDayToEdit()) {
        // Kept in collecting, so that neither a claim nor a renewal can come between.
        collecting = StartRoutine(Choose(*edited));
    }
}

Task<> ModalDialog_DailyRewards::Choose(std::int64_t day)
{
    co_await ModalDialog_DailyRewardChoice::Choose(day);
    // Choose doesn't tell whether he picked a card, so the days are redrawn in either case.
    GetCalendar().Renew();
    ShowDays(false);
    ShowButtons();
}

// ---- What is behind it. Without that it does as well

void ModalDialog_DailyRewards::LoadBackground()
{
    const FactionData* faction = EnemyManager::Instance()->GetFaction("0");
    if (!faction)
        return;
    bkgndLoader.LoadFromPath(faction->bgrdAnimPrefab, Bind(this, [](ModalDialog_DailyRewards& self, AssetRef& asset) {
                                 const auto* original = asset.GetAsset<SceneObject>();
                                 if (!original)
                                     return;
                                 SceneObject& parent = *self.bkgndParent;
                                 // The copy stays inactive until its widgets are bound and its
                                 // layer, camera and colour are set, so it's never seen half
                                 // prepared.
                                 self.background = &World::InstantiateInactive(*original, &parent.GetTransform());
                                 Widget::BindAll(*self.background);
                                 Helper::SetLayer(*self.background, parent.GetLayer(), true);
                                 if (auto* camera = self.background->GetComponentInChildren<Camera>(true))
                                     camera->depth = 12;
                                 // ShowCalendar may have coloured the old theme already, so the
                                 // new one has to be given the current calendar's colour again.
                                 self.theme = BackgroundTheme(*self.background, usualTheme);
                                 self.ShowTheme();
                                 self.background->SetActive(true);
                             }));
}

Task<> ModalDialog_DailyRewards::LoadFigure()
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    ManagedCharacters& figures = *ManagedCharacters::Instance();
    // Both are needed for a figure. Without them the stage isn't switched on here.
    if (consts.onboardingCharSkin.empty() || consts.onboardingCharAnim.empty())
        co_return;
    const std::string weapon = "UNARMED";
    co_await GameAssetManager::Instance()->LoadAnimators();
    co_await figures.ReleaseManagedCharacter(figureID); // A restart may have left him.
    co_await figures.LoadManagedCharacter(figureID, {.skinParts = {consts.onboardingCharSkin},
                                                     .weaponAsset = WeaponFactory::EncodeAssetKey(weapon, "all"),
                                                     .weaponID = weapon,
                                                     .animID = consts.onboardingCharAnim});
    // Only now, as each step before may take several frames.
    stage->SetActive(true);
    figures.SpawnManagedCharacter(figureID, *spawnViewer, {});
}

#include "frontend/daily/ModalDialog_DailyRewards.described.h"
