/*
 * Tests the card widgets that are made from the templates in templates/cards: the mini card, its
 * square variant, the progress panel and the gold square for boosts. The fixture loads the sample
 * catalogue and the texts, and Make puts a widget on the desk of a screen, where it can be laid
 * out and touched. The tests then fill a widget, run frames by hand with World::Frame so that time
 * passes in known steps, and look at its parts. Many fill the same widget several times, since
 * what an earlier card left behind is what they look for.
 */
#include "cards/CardDefinitionManager.h"
#include "cards/FriendlyIDData.h"
#include "core/Helper.h"
#include "frontend/cards/XUIMiniCard.h"
#include "frontend/cards/XUIMiniCardGoldSquare.h"
#include "frontend/cards/XUIMiniCardV.h"
#include "frontend/cards/XUIPanelCardProgress.h"
#include "frontend/cards/XUIPanelCardStars.h"
#include "player/MetaCard.h"
#include "standin/CardContent.h"
#include "tests/ui/widgets/WidgetScreen.h"
#include "timeline/TimelineController.h"
#include "ui/framework/controls/UIButton.h"
#include "ui/framework/motion/UIFader.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

using State = CardProgress::State;
using VisibilityType = UIElement::VisibilityType;

class ThumbnailsTest : public testing::Test
{
protected:
    ThumbnailsTest()
    {
        CardDefinitionManager::SetCatalogue(std::move(CardContent("sample/data").catalogue));
        TextManager::Init();
    }

    template<class T>
    T& Make(const std::string& name)
    {
        // The name is that of the template's file without its ending, and T has to be the widget
        // which that template holds.
        T& made = Widget::Make<T>(*Assets::Load<SceneObject>("templates/cards/" + name + ".json"), screen.desk.GetTransform());
        // Decided while compiling, as widgets that aren't thumbnails, such as the progress panel,
        // need not have this field. Pictures are then loaded only where a test asks for it.
        if constexpr (std::is_base_of_v<XUICardThumbnail, T>)
            made.autoLoadImage = false;
        return made;
    }
    static CardLook MakeLook(const std::string& friendlyID, CardProgress progress)
    {
        // The look is that of the card itself; only its progress is replaced, so a test can choose
        // a state without a player who has got that far.
        CardLook look = CardLook::Of(friendlyID);
        look.progress = std::move(progress);
        return look;
    }
    static bool IsShown(const UIElement* element)
    {
        // Both are needed: an element can be Visible while its scene object is switched off. The
        // element must not be null.
        return element->GetVisibility() == VisibilityType::Visible && element->GetSceneObject().IsActive();
    }

    WidgetScreen screen;
};

TEST_F(ThumbnailsTest, AFillLeavesNothingOfTheCardBefore)
{
    auto& card = Make<XUIMiniCard>("MiniCard");
    // The XP badge isn't among these, because it belongs to some cards: the perk below shows it
    // and the rifle doesn't. It's checked on its own.
    const auto isClean = [&] {
        for (const UIElement* badge :
             {card.uiGridNew.Get(), card.uiGridOverlay.Get(), card.uiGridCount.Get(), card.uiGridRank.Get(), card.uiGridEquipped.Get()})
            if (IsShown(badge))
                return false;
        return !IsShown(card.uiImageCardGlow) && card.uiImageCard->GetVertexColour() == Color::white;
    };
    EXPECT_TRUE(isClean());

    card.Populate(FriendlyIDData("perkNeedle_1_0:2"));
    EXPECT_TRUE(IsShown(card.uiGridCount));
    EXPECT_TRUE(IsShown(card.uiGridXP));
    // Kept from the ungreyed card. The check after the calls below shows that greying really
    // changes this colour; without it the later comparison would prove nothing.
    const Color ground = card.uiBorderCardBackground->GetVertexColour();
    card.ShowOwned();
    card.ShowEquipped(true);
    card.ShowRank();
    card.ShowGlow(UIPalette::cY);
    card.SetGreyedOut(true);
    card.SetImageOverBright(true); // A finger is on it.
    EXPECT_NE(card.uiBorderCardBackground->GetVertexColour(), ground);

    card.Populate("weaponRifle");
    // Whatever still changes with time gets 0.2 s to show itself before the card is looked at.
    World::Frame(0.2f);
    EXPECT_TRUE(isClean());
    EXPECT_FALSE(IsShown(card.uiGridXP));
    EXPECT_EQ(card.uiBorderCardBackground->GetVertexColour(), ground);
    // The rifle's picture lies aslant, which the perk before it must not prevent.
    EXPECT_EQ(card.uiImageCard->GetAngle(), -45);
    // The badge for new cards shares its text with the one for owned cards, so ShowNew has to
    // write the text and not merely show the badge.
    card.ShowNew(true);
    EXPECT_EQ(card.uiTextBlockNew->GetTextManagerMessage(), "TX_MINICARD_New") << "It said who owns it.";

    card.PopulateAsMystery();
    EXPECT_FALSE(card.GetMetaCard());
    // Asked for by hand, as loading by itself is off here. With no card there must be nothing to
    // load, even though a weapon was shown just before.
    card.LoadImage();
    EXPECT_FALSE(card.GetIsImageLoading()) << "It has no picture, and not that of the weapon.";
    EXPECT_TRUE(IsShown(card.uiTextBlockMystery));
}

TEST_F(ThumbnailsTest, ACountNeedsNoBadge)
{
    auto& card = Make<XUIMiniCard>("MiniCard");
    // A template may lack this badge. The count of 2 would be written to it, so filling has to
    // allow for null.
    card.uiGridCount = nullptr;
    EXPECT_NO_THROW(card.Populate(FriendlyIDData("perkNeedle_1_0:2")));
}

TEST_F(ThumbnailsTest, TheRevealIsThatOfTheRarityAndLeavesNothing)
{
    auto& card = Make<XUIMiniCard>("MiniCard");
    // Gives 99 if there is no such timeline, so that a wrong name fails the checks for 0 as well
    // as those for 1.
    const auto countLights = [&card](const char* timeline) {
        const auto* found = Helper::FindInChildren<TimelineController>(&card.GetSceneObject(), timeline);
        return found ? found->GetSceneObject().GetComponentsInChildren<UIBorder>().size() : 99;
    };
    // Steps of 0.1 s rather than one long frame, so that a timeline passes through its stages as
    // it would on a screen.
    const auto run = [](int frames) {
        for (int i = 0; i < frames; ++i)
            World::Frame(0.1f);
    };
    // The type is taken from the first pair, and the second one in plain braces is converted to
    // it.
    for (const auto& [id, timeline] : {std::pair("perkCalm_1_0", "Timeline: Reveal Common"), {"perkHunter_1_0", "Timeline: Reveal Rare"}}) {
        SCOPED_TRACE(id);
        card.Populate(id);
        // The reveal is lit after 0.2 s. The glint starts then: it's dark 0.1 s later, lit at 0.4
        // s and dark again at 1.4 s. A light at 0.1 s would be one left over from the reveal.
        card.PlayTimeline_Reveal();
        run(2);
        EXPECT_EQ(countLights(timeline), 1);
        card.PlayTimeline_Glint(); // Which cuts it short.
        run(1);
        EXPECT_EQ(countLights(timeline), 0);
        run(3);
        EXPECT_EQ(countLights(timeline), 1);
        run(10);
        EXPECT_EQ(countLights(timeline), 0) << "It's over.";
        card.PlayTimeline_Reveal();
        run(2);
        // No frame runs before the check, so stopping has to clear the light at once.
        card.StopTimeline();
        EXPECT_EQ(countLights(timeline), 0);
    }
}

TEST_F(ThumbnailsTest, TouchesDoWhatTheOwnerWants)
{
    auto& card = Make<XUIMiniCard>("MiniCard");
    // Without a size there would be no area to touch; the frame further down lays the card out
    // before its place is read.
    card.SetSizeFromWidth(100);
    card.Populate("perkCalm_1_0");
    std::string heard;
    // The lambda copies what but refers to heard, so all handlers write into the one string in the
    // order in which they are called.
    const auto note = [&heard](const char* what) { return Bind([&heard, what](UIControl&) { heard += what; }); };
    card.EnableClick(note("click "));
    card.EnableLongClick(note("long "), 0.5f);
    World::Frame(0.01f);
    const Vector2 place = WidgetScreen::GetPlace(card).GetCenter();

    WidgetScreen::Tap(place);
    // The exchange empties the string too, so each check sees just what came since the last one.
    EXPECT_EQ(std::exchange(heard, ""), "click ");
    WidgetScreen::Send(TouchPhase::Began, place);
    // Ten frames make 1 s, well over the 0.5 s that a long click takes. The finger is lifted only
    // after that, which must not count as a click too.
    for (int i = 0; i < 10; ++i)
        World::Frame(0.1f);
    WidgetScreen::Send(TouchPhase::Ended, place);
    EXPECT_EQ(std::exchange(heard, ""), "long ") << "No click follows.";
    // The click that was held back belongs to the long touch alone; the next tap counts again.
    WidgetScreen::Tap(place);
    EXPECT_EQ(std::exchange(heard, ""), "click ");

    SharedCard opened;
    // This hook is static and refers to a local variable here, so it stands in for the real
    // preview for whichever card asks.
    CardPreview::show = Bind([&opened](const CardPreview& preview) { opened = preview.card; });
    card.EnablePreviewOnClick(XUIMiniCard::DisplayFlags::None);
    WidgetScreen::Tap(place);
    EXPECT_EQ(opened, card.GetMetaCard());
    EXPECT_EQ(heard, "") << "The former owner hears nothing more.";

    int previews = 0;
    CardPreview::show = Bind([&previews](const CardPreview&) { ++previews; });
    // Enabling it twice must replace the handler and not add one, or the single long touch would
    // open two previews.
    for (int i = 0; i < 2; ++i) // As when a list is filled again.
        card.EnablePreviewOnLongClick(XUIMiniCard::DisplayFlags::None, 0.5f);
    WidgetScreen::Send(TouchPhase::Began, place);
    for (int i = 0; i < 10; ++i)
        World::Frame(0.1f);
    WidgetScreen::Send(TouchPhase::Ended, place);
    EXPECT_EQ(previews, 1);
    card.PopulateAsMystery();
    bool isClosed = false;
    // The callback has to come even though no preview opens, otherwise whoever waits for the
    // closing would wait for ever.
    card.PreviewCardFullScreen(Bind([&isClosed] { isClosed = true; }));
    EXPECT_TRUE(isClosed) << "There is nothing to see.";
    EXPECT_EQ(previews, 1);
}

TEST_F(ThumbnailsTest, SquareOnesTellWhatComesNext)
{
    struct Case {
        State state;
        const char* text;
        bool isLocked;
        bool isReady;
        int stars;
    };
    auto& card = Make<XUIMiniCardV>("MiniCardV");
    // Level 3 of 8 reads "3/8" while cards are still being collected, locked or not; the other
    // states put a text in its place. The arrow for an upgrade shows when something can be done
    // now, and the usual picture of the state shows exactly when the arrow doesn't. Rank 3 lights
    // two stars, but none on a locked card.
    for (const Case& expected : std::initializer_list<Case>{{State::Locked, "3/8", true, false, 0},
                                                            {State::CanUnlock, "TX_GENERIC_UNLOCK", true, true, 0},
                                                            {State::CollectToLevelUp, "3/8", false, false, 2},
                                                            {State::CanLevelUp, "TX_GENERIC_UPGRADE", false, true, 2},
                                                            {State::Maxed, "TX_MINICARD_MaxLevel", false, false, 2}}) {
        card.Populate(MakeLook("perkCalm_1_0", {.state = expected.state, .rank = 3, .level = 3, .maxLevel = 8}), true);
        EXPECT_EQ(card.cardProgressBarUI->uiTextBlockProgress->GetText(), expected.text);
        EXPECT_EQ(IsShown(card.uiImageLocked), expected.isLocked) << expected.text;
        EXPECT_EQ(IsShown(card.uiImageStateUpgrade), expected.isReady) << expected.text;
        EXPECT_NE(IsShown(card.uiImageState), expected.isReady) << expected.text;
        EXPECT_EQ(std::ranges::count_if(card.starsUI->uiImageStars,
                                        [](const Ref<UIImage>& star) { return star->GetVertexColour() == UIPalette::cW; }),
                  expected.stars);
    }
    // A fill that is refused leaves the former card as it was, so the perk of the last row above
    // is still there.
    card.Populate("weaponRifle");
    EXPECT_EQ(card.GetMetaCard()->fID, "perkCalm_1_0") << "Weapons have no such thumbnail.";
    card.Populate("perkGladiator_1_0");
    EXPECT_EQ(card.uiImageState->GetAtlasSprite(), "Alpha_Mode_Arena") << "It works in several modes, of which this one counts.";

    SharedCard taken;
    card.ShowEquip(Bind([&taken](const SharedCard& chosen) { taken = chosen; }));
    // The button needs a place before it can be touched, hence the height and a frame for the
    // layout.
    card.GetUIElement().SetHeight(300);
    World::Frame(0.01f);
    WidgetScreen::Touch(*card.buttonEquip);
    // Taken is emptied here, so that the check after the second touch tells whether the handler
    // was called again.
    EXPECT_EQ(std::exchange(taken, nullptr), card.GetMetaCard());
    card.ShowEquipped();
    WidgetScreen::Touch(*card.buttonEquip);
    EXPECT_FALSE(taken);

    // Takes the fader away at once, so that BeginFadeIn finds none. Its callback is then due
    // within the call, as no frame runs before the check.
    World::DestroyImmediate(card.uiFader.Get());
    bool isOver = false;
    card.BeginFadeIn(1, Bind([&isOver] { isOver = true; }));
    EXPECT_TRUE(isOver) << "Nobody could wait for the end of a fade that there isn't.";
}

TEST_F(ThumbnailsTest, ProgressGrowsAndThenLooksReady)
{
    auto& panel = Make<XUIPanelCardProgress>("Progress");
    // The bar is a grid whose first column is the filled part, so its width is the share from 0 to
    // 1.
    const auto getShare = [&] { return panel.barUI->uiGridProgressBarLayout->GetColumnDefinitions().front().width.value; };
    // One of 100 would be 0.01, which is raised to 0.05. That least width is for a level above
    // zero only, as the next case shows.
    panel.Show({.state = State::CollectToLevelUp, .level = 1, .maxLevel = 100});
    EXPECT_FLOAT_EQ(getShare(), 0.05f) << "One sees that there is something.";
    // Zero of zero must give an empty bar and not a division by zero.
    panel.Show({.state = State::Locked, .level = 0, .maxLevel = 0});
    EXPECT_EQ(getShare(), 0);
    EXPECT_FALSE(IsShown(panel.barUI->uiBorderProgressBar)) << "Nor its edges.";

    panel.Show({.state = State::CollectToLevelUp, .level = 3, .maxLevel = 5});
    panel.AnimateTo({.state = State::CanLevelUp, .level = 5, .maxLevel = 5});
    // From 3/5 to 5/5 the share goes from 0.6 to 1. Half way, after 0.15 s, it is 0.6 + 0.4 / 2 =
    // 0.8. Until the bar arrives, the icon stays that of the old state.
    World::Frame(0.15f);
    EXPECT_NEAR(getShare(), 0.8f, 0.01f);
    EXPECT_EQ(panel.uiImageIcon->GetAtlasSprite(), "MET_MiniCard_Arrow");
    EXPECT_TRUE(panel.barUI->timelineCardIncrease->GetSceneObject().IsActive());
    // Now 0.35 s have gone by, and the bar is full. The new icon comes with its arrival.
    World::Frame(0.2f);
    EXPECT_EQ(getShare(), 1);
    EXPECT_EQ(panel.uiImageIcon->GetAtlasSprite(), "MET_MiniCard_Arrow_Upgrade");
    EXPECT_EQ(panel.barUI->uiTextBlockProgress->GetText(), "5/5");
    for (int i = 0; i < 8; ++i)
        World::Frame(0.1f);
    EXPECT_FALSE(panel.barUI->timelineCardIncrease->GetSceneObject().IsActive()) << "The light has gone out.";

    // The level falls from 5 to 1 here, and the state goes back to collecting, so the icon has to
    // change back too.
    panel.AnimateTo({.state = State::CollectToLevelUp, .level = 1, .maxLevel = 10});
    World::Frame(0.4f);
    EXPECT_EQ(panel.uiImageIcon->GetAtlasSprite(), "MET_MiniCard_Arrow") << "It has a new rank, and can't have the next one yet.";
    EXPECT_EQ(panel.barUI->uiTextBlockProgress->GetText(), "1/10");
}

TEST_F(ThumbnailsTest, BoostsTellWhatTheyDo)
{
    struct Case {
        const char* card; ///< or null
        std::int64_t value;
        bool isEnabled;
        bool isInDialog;
        const char* level;
        bool tellsBoost;
        bool tellsOffer;
        bool isLit;
    };
    auto& square = Make<XUIMiniCardGoldSquare>("GoldSquare");
    // The stored value counts from zero, so 2 reads as level 3. The boost is explained in the
    // dialog only, and a boost that isn't owned yet is offered only there. A disabled square shows
    // nothing, even with a card.
    for (const Case& expected : std::initializer_list<Case>{{nullptr, 0, true, true, "", false, false, false},
                                                            {"boostPerk0_1", 2, true, false, "3", false, false, true},
                                                            {"boostPerk0_1", 2, true, true, "3", true, false, true},
                                                            {"boostPerk0_1", 2, false, true, "", false, false, false},
                                                            {"boostPerk0_0", 0, true, true, "", false, true, true},
                                                            {"boostPerk0_0", 0, true, false, "", false, false, false}}) {
        // The rows repeat the same cards, so a failure has to name the flags as well. The null
        // card gets a word, since a null string can't be formatted.
        SCOPED_TRACE(fmt::format("{} {} {}", expected.card ? expected.card : "none", expected.isEnabled, expected.isInDialog));
        const auto card =
            expected.card ? std::make_shared<const MetaCard>(MetaCard{.fID = expected.card, .value = expected.value}) : nullptr;
        square.Populate(card, expected.isEnabled, expected.isInDialog);
        EXPECT_EQ(square.uiTextBlock->GetText(), expected.level);
        EXPECT_EQ(!square.uiTextBlockBoost->GetText().empty(), expected.tellsBoost);
        EXPECT_EQ(!square.uiTextBlockNextBoost->GetText().empty(), expected.tellsBoost);
        EXPECT_EQ(!square.uiTextBlockMultiLine->GetText().empty(), expected.tellsOffer);
        EXPECT_EQ(square.GetSceneObject().RequireComponent<UIBorder>().GetVertexColour() == Color::white, expected.isLit);
    }
}

} // namespace
