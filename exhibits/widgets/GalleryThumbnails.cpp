/*
 * Builds rows of thumbnails by creating cards at run time, instead of filling widgets that are
 * already there. PopulateAsync runs once and calls one method for each row. The helpers split the
 * work: MakeCard creates and sizes a card in a row, while MakeLook combines an id with made-up
 * progress.
 */
#include "exhibits/widgets/GalleryThumbnails.h"

#include "cards/FriendlyIDData.h"
#include "engine/Assets.h"
#include "frontend/cards/XUIMiniCard.h"
#include "frontend/cards/XUIMiniCardGoldSquare.h"
#include "frontend/cards/XUIMiniCardV.h"
#include "player/MetaCard.h"
#include "ui/framework/panels/UIStackPanel.h"

namespace
{

using State = CardProgress::State;

// Shared by MakeCard and the icon in ShowKinds, which takes a width of its own and should match
// its neighbours.
constexpr float width = 100;

// The card is created under the row and then given its size and a gap of 8 to the right, so it
// still has to be populated by the caller.
XUIMiniCard& MakeCard(UIStackPanel& row)
{
    XUIMiniCard& card = XUIMiniCard::Create(row.GetTransform());
    card.SetSizeFromWidth(width);
    card.GetUIElement().SetMargin({.right = 8});
    return card;
}

// Starts from what CardLook::Of gives for the id and replaces the progress as a whole, so the
// card's state doesn't depend on a player.
CardLook MakeLook(const std::string& friendlyID, State state, int rank, int level, int maxLevel)
{
    CardLook look = CardLook::Of(friendlyID);
    look.progress = {.state = state, .rank = rank, .level = level, .maxLevel = maxLevel};
    return look;
}

SharedCard MakeBoost(const char* friendlyID)
{
    return std::make_shared<const MetaCard>(MetaCard{.fID = friendlyID});
}

} // namespace

Task<> GalleryPageThumbnails::PopulateAsync()
{
    // The methods below create new cards on each call, so a second run would append the same cards
    // again.
    if (std::exchange(isFilled, true))
        co_return;
    ShowKinds();
    ShowStates();
    ShowSquares();
}

void GalleryPageThumbnails::ShowKinds() const
{
    // These cards need only an id. The ones after them each use another way to fill a card: a
    // look, a rarity without a particular card, a mystery, an empty place and an icon.
    for (const char* friendlyID : {"commodityCash:1250", "weaponRifle", "bltskinTracer", "wpnskinMeadow", "miscChest_2_0"})
        MakeCard(*uiStackPanelKinds).Populate(friendlyID);
    MakeCard(*uiStackPanelKinds).Populate(MakeLook("perkFocus_2_0", State::CollectToLevelUp, 2, 3, 10), true);
    MakeCard(*uiStackPanelKinds).Populate(FriendlyIDData(CardRarity::Epic, "2-4"));
    MakeCard(*uiStackPanelKinds).PopulateAsMystery();
    MakeCard(*uiStackPanelKinds).PopulateAsEmpty();
    MakeCard(*uiStackPanelKinds).SetupAsIcon("Close", width, {});
}

void GalleryPageThumbnails::ShowStates() const
{
    // Every card here has rank 2. Locked ones stand at level 1 of 4 and the others at 4 of 4. The
    // card is returned so that the one marking under demonstration can be added to it.
    const auto make = [this](const char* friendlyID, State state) -> XUIMiniCard& {
        XUIMiniCard& card = MakeCard(*uiStackPanelStates);
        card.Populate(MakeLook(friendlyID, state, 2, state == State::Locked ? 1 : 4, 4), true);
        return card;
    };
    make("perkCalm_1_0", State::Locked).ShowNew(true);
    make("perkHunter_1_0", State::CanUnlock).ShowExclusive();
    // Named because it takes two further calls, which can't be chained here.
    XUIMiniCard& ranked = make("perkNeedle_1_0", State::CanLevelUp);
    ranked.ShowRank();
    ranked.ShowCount(3, false);
    make("squadMila_1_0", State::Maxed).ShowEquipped(true);
    make("perkGlory_1_0", State::CanLevelUp).SetGreyedOut(true);
    make("perkBounty_1_0", State::Locked).ShowAsLocked();
    make("squadOtto_1_0", State::Locked).ShowAsRegionLocked(2);
    make("squadJun_1_0", State::Locked).ShowAsGetNow();
    make("perkFocus_1_0", State::Locked).ShowOwned();
    XUIMiniCard& chosen = make("perkSidestep_1_0", State::CollectToLevelUp);
    chosen.ShowGlow({1, 0.7f, 0, 1});
    chosen.HideXP();
    chosen.ShowFooter();
}

void GalleryPageThumbnails::ShowSquares() const
{
    // Does for these cards what MakeCard does for the small ones, with a width of 150 and the look
    // included. It takes the card by reference, so one made by XUIMiniCardV2 further down can use
    // it too.
    const auto show = [](XUIMiniCardV& card, const CardLook& look) -> XUIMiniCardV& {
        card.SetSizeFromWidth(150);
        card.GetUIElement().SetMargin({.right = 8});
        card.Populate(look, true);
        return card;
    };
    Transform& row = uiStackPanelSquares->GetTransform();
    show(XUIMiniCardV::Create(row), MakeLook("perkCalm_1_0", State::Locked, 1, 1, 4)).ShowNew(true);
    show(XUIMiniCardV::Create(row), MakeLook("perkHunter_1_0", State::CanUnlock, 1, 4, 4));
    show(XUIMiniCardV::Create(row), MakeLook("perkFocus_2_0", State::CollectToLevelUp, 2, 3, 10)).ShowEquip({});
    show(XUIMiniCardV::Create(row), MakeLook("perkNeedle_2_0", State::CanLevelUp, 3, 10, 10)).SetGreyedOut(true);
    show(XUIMiniCardV2::Create(row), MakeLook("squadRandall_1_0", State::Maxed, 5, 10, 10)).ShowEquipped();

    // This kind is made from a template and populated with a whole card rather than a look, so it
    // goes past show and gets neither its width nor its margin.
    for (const char* friendlyID : {"boostPerk0_10", "boostPerk0_0"})
        Widget::Make<XUIMiniCardGoldSquare>(*Assets::Load<SceneObject>("templates/cards/GoldSquare.json"), row)
            .Populate(MakeBoost(friendlyID), true, true);
}

#include "exhibits/widgets/GalleryThumbnails.described.h"
