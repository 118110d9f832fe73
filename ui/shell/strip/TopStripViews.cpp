// Which parts each screen has in the strip.
#include "flow/LessonServices.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/shell/strip/MenuOverlay_TopStrip.h"
#include "ui/widgets/players/XUITopStripEnergy.h"

using enum UIElement::VisibilityType;

// Distributes the strip's parts for a view and resets its middle. Any title or carousel of the
// screen has to be set up after this call, because outside the overview it is replaced by an empty
// title.
void MenuOverlay_TopStrip::SetupView(View view, ViewFlags viewFlags)
{
    // Has to be set before the middle is touched, since ShowTitle reads it to choose the section.
    viewSetup = view;
    viewSetupFlags = viewFlags;
    layoutVersion = -1; // A title leaves less room.

    using Columns = std::array<std::uint16_t, 9>; // By view; 0 is the bin.
    const auto place = [&](SceneObject* part, const Columns& columns) {
        if (!part)
            return;
        // The view's value is the index, so each row must follow the order of the views and have a
        // column for every one of them.
        const std::uint16_t column = columns[static_cast<std::size_t>(view)];
        UIGrid& grid = column > 0 ? *uiGridLayoutBase : *uiGridPartsBin;
        auto& element = part->RequireComponent<UIElement>();
        // A part is only moved if it is in the other grid; often just its column changes.
        if (part->GetTransform().GetParent() != &grid.GetTransform())
            grid.AddChild(&element);
        element.SetColumn(column);
    };
    const auto getObject = [](const auto& widget) { return widget ? &widget->GetSceneObject() : nullptr; };
    const bool showsConsumables =
        viewFlags == ViewFlags::ShowConsumablesButton &&
        ((*LessonServices::isLessonDone)("challengeUnlock") || !(*LessonServices::lessonValue)("challengeUnlock").empty());
    Columns consumables{};
    // It depends on the flag and the lesson, not on the view, so every entry is the same.
    consumables.fill(showsConsumables ? 2 : 0);

    //                                        Arena, Campaign, Chat, Event, Friends, Overview, PvP, Shop, Title
    place(getObject(energyUI_Campaign), /*  */ {0, 7, 0, 0, 0, 5, 0, 0, 0});
    place(getObject(energyUI_Event), /*     */ {0, 0, 0, 6, 0, 0, 0, 0, 0});
    place(getObject(energyUI_PvP), /*       */ {0, 0, 0, 0, 0, 0, 5, 0, 0});
    place(goVisibility_ArenaHero, /*        */ {6, 0, 0, 0, 0, 0, 0, 0, 0});
    place(goVisibility_CashAndHard, /*      */ {7, 0, 7, 7, 0, 7, 7, 7, 7});
    place(goVisibility_CrystalAndEpicChests, {0, 0, 0, 0, 7, 0, 0, 6, 0});
    place(goVisibility_Trophies, /*         */ {0, 0, 0, 0, 0, 0, 6, 0, 0});
    place(goVisibility_Leaderboards, /*     */ {0, 0, 0, 0, 0, 6, 0, 0, 0});
    place(goVisibility_Scanner, /*          */ {0, 6, 0, 0, 0, 0, 0, 0, 0});
    place(goVisibility_SlowMo, /*           */ {0, 4, 0, 0, 0, 0, 0, 0, 0});
    place(goVisibility_SuperCharge, /*      */ {0, 5, 0, 0, 0, 0, 0, 0, 0});
    // An empty row is all zeros, so these two are in the bin in every view.
    place(goVisibility_LimitedPlay, {});
    place(goVisibility_RaidBossPoints, {});
    place(goVisibility_Consumables, consumables);

    if (view == View::Overview) {
        HideCarousel(); // A state that is pushed from now on would bring it back.
        // Needed even after HideCarousel, which does nothing if a title was set up, and then the
        // section of the previous view would still be showing.
        ShowMiddle(*uiGridLayout_Overview);
        return;
    }
    const bool usesState = view == View::Arena || view == View::Event || view == View::PvP || view == View::Shop;
    SetupTitle("", {.usesState = usesState});
}

void MenuOverlay_TopStrip::ShowMiddle(const UIGrid& section)
{
    // The sections are told apart by address, so the argument must be one of these three; with any
    // other grid, all of them would be hidden.
    for (UIGrid* each : {uiGridLayout_Carousel.Get(), uiGridLayout_Overview.Get(), uiGridLayout_Title.Get()})
        SafeUI::SetVisibility(each, each == &section ? Visible : Hidden);
}
