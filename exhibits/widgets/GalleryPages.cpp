/*
 * Fills four pages with sample values and ties their widgets to small handlers that call back into
 * the same page. A click on a cost populates all cost panels anew, an ended countdown starts the
 * next one, and a changed option ends up in one shared line of text. The pages with bars and with
 * motion also rely on Update, which moves the first bar or drives the slides. Widget references
 * are used without null checks, so they must be set before a page is filled.
 */
#include "exhibits/widgets/GalleryPages.h"

#include "core/Helper.h"
#include "engine/Time.h"
#include "server/ServerClock.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/buttons/XUIButtonMetaGameThermal.h"
#include "ui/widgets/buttons/XUIButtonRibbon.h"
#include "ui/widgets/buttons/XUIButtonSecondaryA.h"
#include "ui/widgets/motion/XUIRosette.h"
#include "ui/widgets/options/XUICountdown.h"
#include "ui/widgets/options/XUIOptionPanelButton.h"
#include "ui/widgets/options/XUIOptionPanelButtonRibbon.h"
#include "ui/widgets/options/XUIOptionPanelCyclic.h"
#include "ui/widgets/options/XUIOptionPanelRadioButton.h"
#include "ui/widgets/options/XUIOptionPanelSlider.h"
#include "ui/widgets/options/XUIOptionPanelText.h"
#include "ui/widgets/options/XUIOptionPanelToggle.h"
#include "ui/widgets/options/XUIPanelEnergyCost.h"
#include "ui/widgets/options/XUIPanelStatistic.h"
#include "ui/widgets/options/XUIProgressBar.h"
#include "ui/widgets/options/XUISliderHelper.h"
#include "ui/widgets/options/XUITabBar.h"

// ---- Bars

Task<> GalleryPageBars::PopulateAsync()
{
    constexpr std::array texts{"<VALUE> / <MAX>", "<VALUE>", "<VALUE> of <MAX>", "<VALUE> / <MAX>"};
    // The modulo allows more bars than templates. Bar 1 stands at 12,500 of 25,000, half full, and
    // bar 2 at 10 of 10; the 0 given to bar 0 lasts only until Update writes to it.
    for (std::size_t i = 0; i < progressBars.size(); ++i) {
        progressBars[i]->SetTextTemplate(texts[i % texts.size()]);
        progressBars[i]->SetRange(0, i == 1 ? 25'000 : 10);
        progressBars[i]->SetValue(i == 1 ? 12'500 : float(i) * 5);
    }
    sliderLinked->Populate({.valueFormat = "<VALUE>"});
    sliderLinked->SetPuckAbsolute(40);
    // With linked off, the bar and the puck get separate values, here 35 and 20 within a range of
    // 50.
    sliderLimited->Populate({.rangeMax = 50, .valueFormat = "<VALUE>/<RANGE>", .linked = false, .limited = true});
    sliderLimited->SetBarAbsolute(35);
    sliderLimited->SetPuckAbsolute(20);

    using enum XUIPanelStatistic::State;
    constexpr std::array states{None, Suggested, Required, None};
    for (std::size_t i = 0; i < statistics.size(); ++i) {
        XUIPanelStatistic& row = *statistics[i];
        // The click handler below compares this id, so it must differ from row to row.
        row.id = std::to_string(i);
        row.ShowTitle(std::array{"Damage", "Range", "Stability", "Zoom"}[i % 4]);
        row.SetTexts(std::to_string(120 + 35 * i), i % 2 ? "+15" : "", true);
        row.ShowProgress(int(i) + 1);
        row.ShowState(states[i % states.size()]);
        row.ShowDimmed(i == 3);
        // The handler goes through all rows, not just the clicked one, because the row chosen
        // before must lose its selection. Only the clicked row flashes.
        row.SetClickHandler(Bind(this, [](GalleryPageBars& self, const std::string& id) {
            for (const Ref<XUIPanelStatistic>& each : self.statistics) {
                each->ShowSelected(each->id == id);
                if (each->id == id)
                    each->StartFlash();
            }
        }));
        row.InstallEventHandlers();
    }
    ShowCosts(2);
    Begin();
    co_return;
}

// Passes itself as the done handler, so each countdown that ends starts another. The end is a
// point in server time, so it has to be worked out afresh at every start.
void GalleryPageBars::Begin()
{
    using namespace std::chrono_literals;
    countdown->Show({.end = ServerTime(ServerClock::GetServerTime() + 15s),
                     .colourEndingSoon = UIPalette::cLoss,
                     .soon = 5s,
                     .done = Bind<&GalleryPageBars::Begin>(this)});
}

// Called by PopulateAsync with 2, and later by a panel's onClickCost with the cost it hands over.
// All panels are populated again with that one amount, so they share the same spend; the second
// allows no choice itself but still follows the others. Only the third has a minimum of 0.
void GalleryPageBars::ShowCosts(std::int32_t spend)
{
    using enum XUIPanelEnergyCost::Usage;
    constexpr std::array usages{Arena, Event, PvP};
    for (std::size_t i = 0; i < energyCosts.size(); ++i)
        energyCosts[i]->Populate({.usage = usages[i % usages.size()],
                                  .spend = spend,
                                  .minimumCost = std::int32_t(i == 2 ? 0 : 1),
                                  .onClickCost = Bind<&GalleryPageBars::ShowCosts>(this),
                                  .allowChoice = i != 1});
}

/// One bar fills again and again.
void GalleryPageBars::Update()
{
    // fmod carries the remainder over instead of starting at 0: 3.9 + 0.2 gives 0.1. Times 2.5,
    // the value runs from 0 to just under 10, the range that PopulateAsync gave bar 0, so the two
    // numbers here and that range must change together.
    time = std::fmod(time + Time::delta, 4.f);
    progressBars.at(0)->SetValue(time * 2.5f);
}

// ---- Buttons

Task<> GalleryPageButtons::PopulateAsync()
{
    // Only the first call fills the page; a repeat would add the ribbon's items again. The first
    // call runs off the end of the body, which finishes the coroutine just as co_return does.
    if (std::exchange(isFilled, true))
        co_return;
    for (const Ref<XUIButtonHelper>& button : buttonsOff)
        button->DisableButton();

    using enum XUITabButton::Style;
    tabBarPrimary->Setup({1, 2, 3}, Primary, {});
    tabBarPrimary->SelectTab(1, true);
    tabBarPrimary->ShowTabButtonNotification(3, 5, XUINotifyIcon::Badge::Red);
    tabBarSecondary->Setup({1, 2, 3}, Secondary, {});
    tabBarSecondary->SelectTab(2, true);

    // Ids count from 0 in the order the items are found, so SelectButton(1) below picks the
    // second. Clicks go straight to the ribbon's own SelectButton, not through the page.
    int id = 0;
    for (XUIButtonRibbonItem* item : ribbon->GetSceneObject().GetComponentsInChildren<XUIButtonRibbonItem>(true))
        ribbon->AddButton(id++, *item, Bind<&XUIButtonRibbon::SelectButton>(ribbon.Get()));
    ribbon->SelectButton(1);

    constexpr std::array titles{"Usual", "Highlighted", "Disabled"};
    // Progress rises by a quarter for each button: 0.25, 0.5, 0.75. A fourth button would make
    // titles.at() throw.
    for (std::size_t i = 0; i < secondaryButtons.size(); ++i) {
        XUIButtonSecondaryA& button = *secondaryButtons[i];
        button.SetTitle(titles.at(i));
        button.SetValue("Rank 12");
        button.SetIcon("Trophy");
        button.ShowProgress(0.25f * float(i + 1));
        button.ShowHighlighted(i == 1);
        button.ShowDisabled(i == 2);
    }
    thermal->GetButton().WhenClicked(Bind<&GalleryPageButtons::SwitchThermal>(this));
}

void GalleryPageButtons::SwitchThermal()
{
    // The flag is flipped first and its new value passed on, so the first click passes true.
    thermal->SetState(isThermalOn = !isThermalOn);
}

// ---- Options

Task<> GalleryPageOptions::PopulateAsync()
{
    cyclic->uiTextBlockName->SetText("Language");
    // The two lists belong together by position, "de" with "German". The handler ignores its int
    // and asks the row for the active entry.
    cyclic->Populate(0, {.list = {"en", "de", "ja"},
                         .displayList = {"English", "German", "Japanese"},
                         .onChange = Bind(this, [](GalleryPageOptions& self, int) { self.Tell(self.cyclic->GetActiveInList()); })});
    slider->Populate("Volume", 0.5f,
                     {.onChange = Bind(this, [](GalleryPageOptions& self, float value) { self.Tell(fmt::format("{:.2f}", value)); })});
    // The same names label the buttons and go to Populate, which keeps the two in step. at()
    // throws if the row has fewer than three buttons.
    const std::vector<std::string> qualities{"Low", "Middle", "High"};
    for (std::size_t i = 0; i < qualities.size(); ++i)
        Helper::FindInChildren<UITextBlock>(radioButton->buttonList.at(i), "TextBlock: 1")->SetText(qualities[i]);
    radioButton->Populate("Quality", qualities, "High", Bind<&GalleryPageOptions::Tell>(this));
    ribbon->Populate("Share", {{"Chat", "chat"}, {"Friends", "friends"}, {"Trophy", "ranking"}}, Bind<&GalleryPageOptions::Tell>(this));

    toggles.at(0)->Populate("Sound", true, Bind(this, [](GalleryPageOptions& self, bool isOn) { self.Tell(isOn ? "on" : "off"); }));
    toggles.at(1)->PopulateEx("Vibration", false, Bind(this, [](GalleryPageOptions& self, XUIOptionPanelToggle& row) {
                                  self.Tell(row.GetHasChanged() ? "changed" : "as before");
                              }));
    toggles.at(1)->SetInfoAction(Bind(this, [](GalleryPageOptions& self) { self.Tell("Shakes the device"); }));
    button->Populate("Profile", Bind(this, [](GalleryPageOptions& self) { self.Tell("renamed"); }));
    button->buttonAction->SetText("Rename");
    button->PopulateIcon("Friends");

    texts.at(0)->Populate("Version", "1.0");
    texts.at(0)->PopulateIcon("");
    texts.at(1)->Populate("Mila", "muted");
    texts.at(1)->EnableDeleteButton(Bind(this, [](GalleryPageOptions& self, XUIOptionPanelText&) { self.Tell("deleted"); }));
    texts.at(2)->Populate("Ben", "online");
    texts.at(2)->EnablePanelButton(Bind(this, [](GalleryPageOptions& self, XUIOptionPanelText&) { self.Tell("touched"); }));

    // One pass covers every option row below the page, so a row added there needs no call of its
    // own.
    for (XUIOptionPanelBase* row : GetSceneObject().GetComponentsInChildren<XUIOptionPanelBase>(true))
        row->InstallEventHandlers();
    co_return;
}

// Callbacks that deliver a string bind this directly; the other handlers make a string first. Each
// call replaces the previous text.
void GalleryPageOptions::Tell(const std::string& change)
{
    uiTextBlockChange->SetText(change);
}

// ---- What moves

Task<> GalleryPageMotion::PopulateAsync()
{
    constexpr std::array texts{"New", "Offer", "−30 %"};
    for (std::size_t i = 0; i < rosettes.size(); ++i) {
        rosettes[i]->SetText(texts.at(i));
        rosettes[i]->SetVisibility(true);
        rosettes[i]->AutoAnimate(i == 2);
    }
    using enum EasingFunctions::EaseType;
    // Without this, filling the page again would add every panel a second time.
    slides.Clear();
    // On the way in, each panel waits 0.1 s longer than the one before: 0, 0.1, 0.2. stateOff
    // names no delay, so the way out isn't staggered here.
    for (std::size_t i = 0; i < panels.size(); ++i)
        slides.Add({.uiRoot = panels[i],
                    .orientation = XUIElementTransitionHelper::Orientation::Vertical,
                    .duration = 0.3f,
                    .stateOff = {.offset = 260, .animation = CubicEaseIn},
                    .stateOn = {.delay = 0.1f * float(i), .animation = BackEaseOut}});
    // Panels and flag start out in agreement, so the first Slide after this brings the panels in.
    slides.SetOffScreen();
    isOnScreen = false;
    buttonSlide->WhenClicked(Bind<&GalleryPageMotion::Slide>(this));
    co_return;
}

void GalleryPageMotion::Slide()
{
    // The flag changes when a transition starts, not when it ends, so a call midway already asks
    // for the opposite direction.
    isOnScreen = !isOnScreen;
    if (isOnScreen)
        slides.TransitionOnScreen();
    else
        slides.TransitionOffScreen();
}

#include "exhibits/widgets/GalleryPages.described.h"
