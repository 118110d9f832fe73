// The middle of the strip: a title, or a carousel.
#include "flow/menus/MenuController.h"
#include "flow/menus/MenuControllerAssets.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/shell/strip/MenuOverlay_TopStrip.h"
#include "ui/shell/strip/XUIButtonTopStripCarouselItem.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/XUINotifyIcon.h"

using enum UIElement::VisibilityType;

namespace
{

/// It reacts to touches only if there is something to do.
void Install(XUIButtonHelper* button, bool hasAction)
{
    // A button that is already in the wanted state is left alone, so its handlers are neither
    // installed nor removed twice in a row.
    if (!button || button->GetHasSelfManagedHandlers() == hasAction)
        return;
    if (hasAction)
        button->InstallEventHandlers();
    else
        button->RemoveEventHandlers();
}

} // namespace

// Runs whichever action of the setup the member pointer names. One that was never given is
// skipped.
void MenuOverlay_TopStrip::OnClickMiddle(UIControl& control, const Action DynamicSetup::* action)
{
    // This keeps the setup alive during the call. The action may itself set up another title or
    // carousel, which replaces dynamicSetup and would otherwise destroy the function that is still
    // running.
    const std::shared_ptr<DynamicSetup> setup = dynamicSetup;
    if (CanClick() && (*setup).*action)
        ((*setup).*action)(control);
}

// ---- The title

void MenuOverlay_TopStrip::SetupTitle(std::string ownerID, TitleSetup setup)
{
    // The old setup is replaced as a whole, so no text or action of the previous owner lingers.
    // The title becomes the only item, which is why ShowTitle can rely on front(). The state isn't
    // given here: it starts at its default until PopulateTitleState sets it.
    dynamicSetup = std::make_shared<DynamicSetup>(DynamicSetup{.usage = DynamicSetup::Usage::Title,
                                                               .ownerID = std::move(ownerID),
                                                               .items = {{.text = std::move(setup.text)}},
                                                               .usesTitleState = setup.usesState,
                                                               .selectedIndex = 0,
                                                               .usesTitleRank = setup.usesRank,
                                                               .rank = std::move(setup.rank),
                                                               .rankValue = std::move(setup.rankValue),
                                                               .actionCurrent = std::move(setup.action),
                                                               .actionCurrentInfo = std::move(setup.actionInfo)});
    ShowTitle();
}

void MenuOverlay_TopStrip::ShowTitle()
{
    const DynamicSetup& setup = *dynamicSetup;
    // In the overview that view's own section stays up, whatever title is set.
    ShowMiddle(viewSetup == View::Overview ? *uiGridLayout_Overview : *uiGridLayout_Title);
    if (buttonTitle) {
        buttonTitle->SetText(setup.items.front().text);
        // Without a state below it, the title takes up both rows.
        if (UITextBlock* text = buttonTitle->GetUITextBlock())
            text->SetRowSpan(setup.usesTitleState ? 1 : 2);
        Install(buttonTitle, static_cast<bool>(setup.actionCurrent));
    }
    if (buttonTitleInfo) {
        Install(buttonTitleInfo, static_cast<bool>(setup.actionCurrentInfo));
        buttonTitleInfo->SetVisibility(setup.actionCurrentInfo ? Visible : Collapsed);
    }
    SafeUI::SetText(uiTextBlockTitleState, setup.state);
    SafeUI::SetVisibility(uiElementTitleRank, setup.usesTitleRank ? Visible : Collapsed);
    SafeUI::SetText(uiTextBlockTitleRank, setup.rank);
    SafeUI::SetText(uiTextBlockTitleRankValue, setup.rankValue);
}

void MenuOverlay_TopStrip::PopulateTitle(std::string_view ownerID, const std::string& text)
{
    DynamicSetup* setup = GetOwned(ownerID);
    // A carousel may have been set up without items, and front() must not be called on an empty
    // list.
    if (!setup || setup->items.empty())
        return;
    setup->items.front().text = text;
    if (buttonTitle)
        buttonTitle->SetText(text);
}

// OnClickMiddle looks the action up at the moment of the click, so exchanging one action for
// another needs no new handlers. Install only has work to do when the button goes from no action
// to having one, or back.
void MenuOverlay_TopStrip::PopulateTitleAction(std::string_view ownerID, Action action)
{
    if (DynamicSetup* setup = GetOwned(ownerID)) {
        setup->actionCurrent = std::move(action);
        Install(buttonTitle, static_cast<bool>(setup->actionCurrent));
    }
}

void MenuOverlay_TopStrip::PopulateTitleInfoAction(std::string_view ownerID, Action action)
{
    DynamicSetup* setup = GetOwned(ownerID);
    if (!setup)
        return;
    setup->actionCurrentInfo = std::move(action);
    Install(buttonTitleInfo, static_cast<bool>(setup->actionCurrentInfo));
    // Without an action the button isn't just deaf to touches, it disappears.
    if (buttonTitleInfo)
        buttonTitleInfo->SetVisibility(setup->actionCurrentInfo ? Visible : Collapsed);
}

void MenuOverlay_TopStrip::PopulateTitleState(std::string_view ownerID, const std::string& state)
{
    if (DynamicSetup* setup = GetOwned(ownerID)) {
        // The setup has to keep the state as well, because ShowTitle writes the stored one over
        // whatever the text block shows. Rank and rank value follow the same pattern.
        setup->state = state;
        SafeUI::SetText(uiTextBlockTitleState, state);
    }
}

void MenuOverlay_TopStrip::PopulateTitleRank(std::string_view ownerID, const std::string& rank)
{
    if (DynamicSetup* setup = GetOwned(ownerID)) {
        setup->rank = rank;
        SafeUI::SetText(uiTextBlockTitleRank, rank);
    }
}

void MenuOverlay_TopStrip::PopulateTitleRankValue(std::string_view ownerID, const std::string& value)
{
    if (DynamicSetup* setup = GetOwned(ownerID)) {
        setup->rankValue = value;
        SafeUI::SetText(uiTextBlockTitleRankValue, value);
    }
}

// ---- The carousel

void MenuOverlay_TopStrip::SetupCarousel(std::string ownerID, CarouselSetup setup)
{
    // The selected index is stored unchecked; ShowCarouselItem tests its range before it moves
    // anything.
    dynamicSetup = std::make_shared<DynamicSetup>(DynamicSetup{.usage = DynamicSetup::Usage::Carousel,
                                                               .ownerID = std::move(ownerID),
                                                               .items = std::move(setup.items),
                                                               .itemsCycle = setup.itemsCycle,
                                                               .selectedIndex = setup.selectedIndex,
                                                               .actionPrevious = std::move(setup.actionPrevious),
                                                               .actionCurrent = std::move(setup.actionCurrent),
                                                               .actionNext = std::move(setup.actionNext)});
    ShowCarousel();
}

void MenuOverlay_TopStrip::HideCarousel()
{
    // A title stays as it is. Only a carousel gives way, to a title without text or actions, and
    // its own actions go with it.
    if (dynamicSetup->usage == DynamicSetup::Usage::Carousel)
        SetupTitle("", {});
}

void MenuOverlay_TopStrip::ShowCarousel()
{
    // Not const, because each item receives a pointer to the button that is made for it.
    DynamicSetup& setup = *dynamicSetup;
    ShowMiddle(*uiGridLayout_Carousel);
    const UIPrefabContainer* prefabs = MenuController::uiPrefabs();
    if (uiStackPanelCarousel && prefabs && prefabs->prefabTopStripCarouselItem) {
        // The buttons of the previous carousel have to go first, or the new ones would line up
        // behind them and the offsets would no longer fit.
        uiStackPanelCarousel->DestroyChildElements();
        for (TopStripItem& item : setup.items) {
            // Through this pointer SkinCarousel and the Populate methods reach the button later.
            // It is only good until the panel's children are destroyed.
            item.ui =
                &Widget::Make<XUIButtonTopStripCarouselItem>(*prefabs->prefabTopStripCarouselItem, uiStackPanelCarousel->GetTransform());
            item.ui->Populate(item);
            // All items must have this width, since ShowCarouselItem computes the offset from it.
            item.ui->GetSceneObject().RequireComponent<UIElement>().SetWidth(carouselItemWidth);
        }
    }
    Install(buttonCarouselPrevious, static_cast<bool>(setup.actionPrevious));
    Install(buttonCarouselNext, static_cast<bool>(setup.actionNext));
    Install(buttonCarouselCurrent, static_cast<bool>(setup.actionCurrent));
    // The index already equals the stored one, so without force nothing would be placed or
    // skinned.
    ShowCarouselItem(setup.selectedIndex, false, true);
}

void MenuOverlay_TopStrip::SkinCarousel(float selected)
{
    for (std::size_t i = 0; i < dynamicSetup->items.size(); ++i)
        if (XUIButtonTopStripCarouselItem* item = dynamicSetup->items[i].ui)
            item->Skin(float(i) - selected);
}

// Selects an item and brings it to the middle, at once or with a slide. No action is run here;
// that is up to OnClickArrow. With force, even the item that is already selected is placed again.
void MenuOverlay_TopStrip::ShowCarouselItem(std::int32_t index, bool transition, bool force)
{
    DynamicSetup& setup = *dynamicSetup;
    const auto count = static_cast<std::int32_t>(setup.items.size());
    // The chevrons are set before the early return, so they are right even if nothing moves. With
    // no items and index 0, both are hidden, as 0 > 0 and 0 < -1 are false.
    SafeUI::SetVisibility(uiElementCarouselChevronPrevious, index > 0 ? Visible : Hidden);
    SafeUI::SetVisibility(uiElementCarouselChevronNext, index < count - 1 ? Visible : Hidden);
    if (index < 0 || index >= count || (index == setup.selectedIndex && !force) || !uiStackPanelCarousel)
        return;
    // Both have to be worked out before selectedIndex is overwritten, as they compare the new
    // index with the old one.
    const bool isForwards = index > setup.selectedIndex;
    const bool isMoving = transition && index != setup.selectedIndex;
    // Set before the slide begins, so GetCarouselSelectedUID gives the new item while the old one
    // is still moving away.
    setup.selectedIndex = index;
    // The slide starts from where the panel is now, not from where the old item belongs. A click
    // during a slide therefore causes no jump.
    const float start = uiStackPanelCarousel->GetOffset().x;
    // The offset is the distance to the item's middle, negated. With a width of 100, item 0 needs
    // -50 and item 2 needs -250.
    const float destination = -(float(index) + 0.5f) * carouselItemWidth;
    // A slide that is still running would go on writing its own offsets over the new ones, even
    // after a placement without transition.
    carouselSlide.Cancel();
    if (!isMoving) {
        uiStackPanelCarousel->SetOffset({destination, 0});
        SkinCarousel(float(index));
        return;
    }
    carouselSlide = Tween::Start<float>(uiStackPanelCarousel->GetSceneObject(),
                                        {.to = 1,
                                         .duration = carouselTransitionDuration,
                                         .time = TweenTime::Real,
                                         .step = Bind(this, [=](MenuOverlay_TopStrip& self, float part) {
                                             self.uiStackPanelCarousel->SetOffset({Lerp(start, destination, part), 0});
                                             // The look follows the slide and ends exactly at the
                                             // index. Going from 1 to 2 it runs from 2 + 0 - 1 = 1
                                             // up to 2; going back from 2 to 1 it runs from 1 + 1
                                             // - 0 = 2 down to 1.
                                             self.SkinCarousel(float(index) + (isForwards ? part - 1 : 1 - part));
                                         })});
}

std::int64_t MenuOverlay_TopStrip::GetCarouselSelectedUID() const
{
    // A negative index turns into a huge number here, so the one comparison below catches both
    // ends. The result is then 0.
    const auto index = static_cast<std::size_t>(dynamicSetup->selectedIndex);
    return index < dynamicSetup->items.size() ? dynamicSetup->items[index].uid : 0;
}

void MenuOverlay_TopStrip::SetCarouselSelectedIndex(std::int32_t index, bool transition)
{
    // Checked here as well, because ShowCarouselItem would already change the chevrons for an
    // index out of range.
    if (index >= 0 && index < std::ssize(dynamicSetup->items))
        ShowCarouselItem(index, transition, false);
}

void MenuOverlay_TopStrip::SetCarouselSelectedUID(std::int64_t uid, bool transition)
{
    // FindItem points into the vector, so the distance from its first element is the index. An
    // unknown UID changes nothing.
    if (const TopStripItem* item = dynamicSetup->FindItem(uid))
        SetCarouselSelectedIndex(static_cast<std::int32_t>(item - dynamicSetup->items.data()), transition);
}

std::int32_t MenuOverlay_TopStrip::GetNeighbour(int direction) const
{
    const std::int32_t next = dynamicSetup->selectedIndex + direction;
    const auto count = static_cast<std::int32_t>(dynamicSetup->items.size());
    // Adding the count keeps the remainder from being negative. With 5 items, going back from 0
    // gives (-1 + 5) % 5 = 4, and going on from 4 gives (5 + 5) % 5 = 0. Without cycling the
    // result may be -1 or the count, which the caller has to reject. The list must not be empty
    // when it cycles, as that would divide by zero.
    return dynamicSetup->itemsCycle ? (next + count) % count : next;
}

void MenuOverlay_TopStrip::OnClickArrow(UIControl& control, int direction)
{
    if (!CanClick() || dynamicSetup->items.empty())
        return;
    const std::int32_t next = GetNeighbour(direction);
    if (next < 0 || next >= std::ssize(dynamicSetup->items))
        return;
    // The selection changes first, so that the action finds the new item when it asks for the
    // selected UID.
    ShowCarouselItem(next, true, false);
    OnClickMiddle(control, direction < 0 ? &DynamicSetup::actionPrevious : &DynamicSetup::actionNext);
}

void MenuOverlay_TopStrip::PopulateCarouselText(std::string_view ownerID, std::int64_t uid, const std::string& text)
{
    DynamicSetup* setup = GetOwned(ownerID);
    if (TopStripItem* item = setup ? setup->FindItem(uid) : nullptr) {
        // Stored even if there is no button yet, because ShowCarousel fills new buttons from the
        // items.
        item->text = text;
        if (item->ui)
            item->ui->SetText(text);
    }
}

void MenuOverlay_TopStrip::PopulateCarouselNotify(std::string_view ownerID, std::int64_t uid, const UINotifyCounts& notify)
{
    DynamicSetup* setup = GetOwned(ownerID);
    if (TopStripItem* item = setup ? setup->FindItem(uid) : nullptr) {
        // As with the text, the item keeps the counts for the next time its button is made.
        item->notify = notify;
        if (item->ui)
            item->ui->ShowNotify(notify);
    }
}

UIElement* MenuOverlay_TopStrip::GetCarouselPrevElement() const
{
    return buttonCarouselPrevious ? buttonCarouselPrevious->GetUI() : nullptr;
}

UIElement* MenuOverlay_TopStrip::GetCarouselNextElement() const
{
    return buttonCarouselNext ? buttonCarouselNext->GetUI() : nullptr;
}
