/*
 * Tests a grouped card list by what can be seen of it: which small cards exist, where they lie, in
 * which order, and what clicks report. CardListTest puts a viewer, a panel and a list with two
 * groups on a desk; a test populates the list, lets frames pass, and then looks up cards by ID or
 * compares a group written as text. Small cards are made over several frames, so a lookup finds
 * nothing until enough have passed. The last test drives drag and drop without the list's cards.
 */
#include "tests/ui/widgets/CardListTest.h"

#include "engine/Log.h"
#include "tests/ui/widgets/WidgetScreen.h"
#include "ui/framework/controls/UIButton.h"
#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/widgets/cards/XUICardGroupPanel.h"
#include "ui/widgets/cards/XUIGroupedCardList.h"
#include "ui/widgets/cards/XUIObjectDragAndDrop.h"

namespace
{

using List = XUIGroupedCardListBase;
using enum List::SortCriteria;
using VisibilityType = UIElement::VisibilityType;

class TestGroup final : public UICardGroup
{
public:
    using UICardGroup::UICardGroup;

protected:
    // Items known only by a friendly ID have no metaCard and give no value, so the result can be
    // shorter than the items and its indices needn't match theirs.
    std::vector<ItemSortData> GetSortValues(const Items& items) const override
    {
        std::vector<ItemSortData> values;
        for (const SharedItem& item : items)
            if (item->metaCard)
                values.push_back({.level = std::int32_t(item->metaCard->value), .name = item->metaCard->fID});
        return values;
    }
};

XUIMiniCardBase& MakeTestCard(Transform& parent)
{
    SceneObject& object = SceneObject::Create("Card");
    object.GetTransform().SetParent(&parent, false);
    // The button shares the object with the card because the test of touches fetches a UIControl
    // from there to hand to onClick.
    object.AddComponent<UIButton>();
    return object.AddComponent<TestCard>();
}

// Both IDs come from the number: 5 gives the iID "id5" and the fID "card5_1". Cards are looked up
// by the first.
SharedCard MakeCard(int number, std::int64_t level = 0)
{
    MetaCard card;
    card.iID = MetaID(fmt::format("id{}", number));
    card.fID = fmt::format("card{}_1", number);
    card.value = level;
    return std::make_shared<const MetaCard>(std::move(card));
}

SharedCards MakeCards(int first, int count)
{
    SharedCards cards;
    // The level falls as the number rises: MakeCards(0, 4) gives 1000, 999, 998 and 997. Sorting
    // those by name and by level gives opposite orders, so a test can tell which was used.
    for (int i = first; i < first + count; ++i)
        cards.push_back(MakeCard(i, 1000 - i));
    return cards;
}

/// Two groups, four cards across, in a window of 400 x 300.
class CardListTest : public testing::Test, public WidgetScreen
{
protected:
    explicit CardListTest(bool isVertical = true)
    {
        // The flag is static, so a test that sets it to false would otherwise change the next one.
        TestCard::loadsAtOnce = true;
        viewer.SetHorizontalScrollBarVisibility(UIScrollViewer::ScrollBarVisibilityType::Hidden);
        viewer.SetVerticalScrollBarVisibility(UIScrollViewer::ScrollBarVisibilityType::Hidden);
        panel.SetOrientation(isVertical ? UIStackPanel::OrientationType::Vertical : UIStackPanel::OrientationType::Horizontal);
        list.Bind(viewer, panel);
        const auto* prefab =
            Assets::Load<SceneObject>(isVertical ? "templates/widgets/CardGroup.json" : "templates/widgets/CardGroupHorizontal.json");
        // The order matters: the test that arranges groups expects "first" to be at the top of the
        // panel until it is told otherwise.
        for (const char* name : {"first", "second"})
            list.AddGroup<TestGroup>({.groupName = name,
                                      .headerText = name,
                                      .staticAxisCount = isVertical ? 4 : 2,
                                      .createCard = ::Bind(&MakeTestCard),
                                      .prefab = const_cast<SceneObject*>(prefab),
                                      .cardWidth = 80,
                                      .cardHeight = 84,
                                      .sortCriteriaList = {Name, Level}});
    }

    // The result is dereferenced at once, so ask only for "first" or "second".
    UICardGroup& GetGroup(const char* name) const { return *list.FindGroup(name); }
    void Frames(int count)
    {
        // Each round is 0.02 seconds, so Frames(50) lets one second of animation pass. Where a
        // test calls World::Frame alone, it leaves out this Update of the list.
        for (int i = 0; i < count; ++i) {
            list.Update();
            World::Frame(0.02f);
        }
    }
    // Searches the objects below the desk and not the items of the groups, so a small card counts
    // even if no item refers to it any more.
    auto FindCards() const { return desk.GetSceneObject().GetComponentsInChildren<TestCard>(true); }
    std::size_t CountObjects() const { return FindCards().size(); }
    static std::string Describe(const UICardGroup& group)
    {
        // A shown card gives its ID and orderIndex, a hidden one just a dash, as in "id2:3 - id0:4
        // ". The space at the end is part of what the tests compare.
        std::string text;
        for (const List::SharedItem& item : group.GetCards())
            text += item->isHidden ? "- " : fmt::format("{}:{} ", item->metaCard->iID.Text(), item->orderIndex);
        return text;
    }
    // The card must have an element by now. FindCardElement gives nothing for one that hasn't come
    // into view or has been given up again, and the result is dereferenced.
    Rect GetPlaceOf(int card) const { return GetPlace(*list.FindCardElement(MetaID(fmt::format("id{}", card)))); }

    UIScrollViewer& viewer = Add<UIScrollViewer>(desk, {400, 300});
    UIStackPanel& panel = UIElement::Create<UIStackPanel>(&viewer);
    XUIGroupedCardList list;
    const LogCapture log;
};

struct HorizontalCardListTest : CardListTest {
    HorizontalCardListTest() : CardListTest(false) {}
};

TEST_F(CardListTest, OnlyWhatIsInViewHasSmallCards)
{
    // No group is called "nobody", so its five cards must be passed over without disturbing the
    // others.
    list.Populate({.cards = {{"first", MakeCards(0, 1000)}, {"nobody", MakeCards(0, 5)}}});
    Frames(2);
    EXPECT_LE(CountObjects(), 4u) << "Two in each frame";
    Frames(20);
    const std::size_t inView = CountObjects();
    // Three to four rows of four cards, which is what a window 300 high can show.
    EXPECT_GE(inView, 12u);
    EXPECT_LE(inView, 16u);
    EXPECT_EQ(GetGroup("second").GetUI().GetVisibility(), VisibilityType::Collapsed);

    // The last stop is at -600 * 39 = -23400, near row 940 / 4 = 235, where id940 lies. Twelve
    // frames at each stop let new cards be made, so that old ones have to give way.
    for (int i = 0; i < 40; ++i) {
        viewer.SetTargetPosition({0, -600.f * float(i)}, true);
        Frames(12);
    }
    // Cards out of view may be kept up to loadedLimit; the 16 allows for the four rows that can be
    // in view.
    EXPECT_LE(CountObjects(), GridImageQueue::loadedLimit + 16);
    EXPECT_FALSE(list.FindCardElement(MetaID("id0"))) << "Nobody has seen it for long";
    EXPECT_TRUE(list.FindCardElement(MetaID("id940")));
    // The small card of id0 was given up on the way down, so going back to the top has to make it
    // anew.
    viewer.SetTargetPosition({}, true);
    Frames(30);
    ASSERT_TRUE(list.FindCardElement(MetaID("id0")));
    EXPECT_EQ(list.FindCardElement(MetaID("id0"))->GetVisibility(), VisibilityType::Visible);
    list.Shutdown();
    World::Frame(0.01f);
    EXPECT_EQ(CountObjects(), 0u);
}

TEST_F(CardListTest, CardsAppearWhenTheirPictureIsThereOrThereIsNone)
{
    // All test cards answer GetIsImageLoading from this flag, so each one counts as loading and
    // stays collapsed. Thirty frames show that waiting alone doesn't reveal a card; once the flag
    // is turned, a single frame does.
    TestCard::loadsAtOnce = false;
    list.Populate({.cards = {{"first", MakeCards(0, 400)}}});
    Frames(30);
    EXPECT_EQ(list.FindCardElement(MetaID("id0"))->GetVisibility(), VisibilityType::Collapsed);
    TestCard::loadsAtOnce = true;
    Frames(1);
    EXPECT_EQ(list.FindCardElement(MetaID("id0"))->GetVisibility(), VisibilityType::Visible);

    // Those that are out of view again don't hold up the others.
    viewer.SetTargetPosition({0, -3000}, true);
    // Four frames are too few for all the cards here to be asked for their picture, so some still
    // wait when the view moves on.
    Frames(4);
    viewer.SetTargetPosition({0, -6000}, true);
    Frames(2);
    const auto countAsked = [&] { return std::ranges::count_if(FindCards(), [](const auto& card) { return card->hasAsked; }); };
    const auto before = countAsked();
    Frames(5);
    // One picture is asked for in each frame, hence five more after five frames. TestCard never
    // resets hasAsked, so the difference counts new requests.
    EXPECT_EQ(countAsked(), before + 5);
    EXPECT_TRUE(std::ranges::any_of(FindCards(), [](const auto& card) { return !card->hasAsked; }));
}

TEST_F(CardListTest, TouchesTellWhichCardIsMeant)
{
    std::string heard;
    list.Populate({.cards = {{"first", MakeCards(0, 6)}}, .friendlyIDs = {{"first", {"card9_1"}}}});
    Frames(10);
    list.SetClickCardHandler(::Bind([&](const List::UIActionPayload& payload) {
        heard += payload.groupName + " " + (payload.card->metaCard ? payload.card->metaCard->fID : payload.card->friendlyID) + " ";
    }));
    const auto click = [](const List::SharedItem& item) {
        // The action is called directly, without a simulated touch, so this tests what the list
        // makes of a click. The item needs its small card for it, hence the ten frames before.
        dynamic_cast<TestCard&>(*item->miniCard).actions.onClick(item->miniCard->GetSceneObject().RequireComponent<UIControl>());
    };
    // A copy of the shared item and not a reference into the group, because it is used again after
    // the card is hidden and after Release.
    const List::SharedItem fifth = GetGroup("first").GetCards()[5];
    click(fifth);
    click(GetGroup("first").GetCardFIDs()[0]);
    list.RefreshHiddenCards({MetaID("id5")});
    // The card is hidden now, so this third click must add nothing to what was heard.
    click(fifth);
    EXPECT_EQ(heard, "first card5_1 first card9_1 ");
    list.Release();
    World::Frame(0.01f);
    EXPECT_EQ(fifth->metaCard->fID, "card5_1") << "The screen may still use it";
    EXPECT_FALSE(fifth->miniCard);
}

TEST_F(CardListTest, HiddenCardsTakeNoCellAndComeBackFromTheirSlot)
{
    UICardGroup& group = GetGroup("first");
    list.Populate({.cards = {{"first", MakeCards(0, 5)}}, .specials = {{"first", {List::SpecialType::Remove}}}, .hiddenCards = {}});
    Frames(12);
    // The Remove special takes the cell with index 0, so the five cards are numbered from 1.
    EXPECT_EQ(Describe(group), "id0:1 id1:2 id2:3 id3:4 id4:5 ");
    UIButton& slot = Add<UIButton>(desk, {50, 50}, {400, 200});
    UIButton& otherSlot = Add<UIButton>(desk, {50, 50}, {400, -200});
    group.activeCardUIs = {&otherSlot, &slot};
    World::Frame(0.01f);

    // Hidden IDs belong to activeCardUIs by position: the default MetaID, which hides no card,
    // goes with otherSlot, and id1 goes with slot.
    list.RefreshHiddenCards({MetaID(), MetaID("id1")});
    Frames(50);
    // The hidden id1 keeps its place by level, between id2 with 998 and id0 with 1000, but uses up
    // no index, so id0 gets 4. With the special that makes five cells, thus two rows.
    EXPECT_EQ(Describe(group), "id4:1 id3:2 id2:3 - id0:4 ") << "By level";
    EXPECT_EQ(list.FindCardElement(MetaID("id1"))->GetVisibility(), VisibilityType::Collapsed);
    EXPECT_EQ(group.GetItemsGrid().GetRowDefinitions().size(), 2u);
    EXPECT_FALSE(group.GetCardLocation(MetaID("id1")));

    // The hint has to be there before the refresh whose animation it is meant for.
    list.SetSortAnimationHint(List::AnimationHint::CollectionToActive);
    list.RefreshHiddenCards({MetaID(), MetaID()});
    // No time passes in this frame, so the card is caught at the start of its way: at slot, and
    // not at otherSlot, which is 400 away. One second later it must have arrived, with no offset
    // or raised z-index left over.
    World::Frame(0);
    EXPECT_EQ(list.FindCardElement(MetaID("id1"))->GetVisibility(), VisibilityType::Visible);
    EXPECT_NEAR(GetPlaceOf(1).y, GetPlace(slot).y, 30);
    Frames(50);
    EXPECT_EQ(list.FindCardElement(MetaID("id1"))->GetOffset(), Vector2());
    EXPECT_EQ(list.FindCardElement(MetaID("id1"))->GetZIndex(), 0);
}

TEST_F(CardListTest, SortingGlidesAndGoesThroughTheCriteria)
{
    UICardGroup& group = GetGroup("first");
    list.Populate({.cards = {{"first", MakeCards(0, 4)}}});
    Frames(10);
    const Rect before = GetPlaceOf(0);
    group.SelectNextSortCriteria();
    EXPECT_EQ(group.GetActiveSortCriteria(), Name);
    EXPECT_EQ(Describe(group), "id0:0 id1:1 id2:2 id3:3 ");
    group.SelectNextSortCriteria();
    // The lowest level comes first: id3 has 997 and id0 has 1000.
    EXPECT_EQ(Describe(group), "id3:0 id2:1 id1:2 id0:3 ");
    World::Frame(0);
    EXPECT_NEAR(GetPlaceOf(0).x, before.x, 1) << "It begins where it was";
    Frames(50);
    // Four columns share a width of 400, so each is 100 wide, and id0 moves three of them, from
    // the first to the fourth.
    EXPECT_NEAR(GetPlaceOf(0).x, before.x + 300, 1);
    EXPECT_EQ(list.FetchSortedCardList(MetaID("id1")).front(), MetaID("id3"));

    using Data = List::ItemSortData;
    // Upper and lower case mean the same. The unknown x and the empty part are left out without
    // ending the list.
    EXPECT_EQ(UICardGroup::ExtractSortCriteria("l|R|x||n"), (std::vector{Level, Rarity, Name}));
    // Data holds level, rarity and name. With equal rarity the name decides, B before C, though
    // level 5 is above 1. With equal names, two lines below, the rarity decides, 1 before 2,
    // though level 9 is above 1.
    EXPECT_LT(UICardGroup::SortCards(Rarity, Data{5, 2, "B"}, Data{1, 2, "C"}), 0);
    EXPECT_GT(UICardGroup::SortCards(Rarity, Data{5, 2, "B"}, Data{9, 1, "Z"}), 0);
    EXPECT_LT(UICardGroup::SortCards(Name, Data{9, 1, "A"}, Data{1, 2, "A"}), 0);
    EXPECT_EQ(UICardGroup::SortCards(Level, Data{1, 2, "A"}, Data{1, 2, "A"}), 0);
}

TEST_F(CardListTest, ACardThatThePlayerGetsTakesThePlaceOfItsPicture)
{
    UICardGroup& group = GetGroup("first");
    list.Populate({.cards = {{"first", MakeCards(0, 2)}}, .friendlyIDs = {{"first", {"card7", "card8"}}}});
    Frames(10);
    // The fID "card8_1" finds the picture "card8", so the ending doesn't count in the match. The
    // new card is then sorted in: level 5 goes before 999 and 1000.
    list.RepopulateCard(MakeCard(8, 5));
    EXPECT_EQ(Describe(group), "id8:0 id1:1 id0:2 ");
    EXPECT_EQ(group.GetCardFIDs().size(), 1u);
    // The card is there by now, so only its data are replaced. It stays first in spite of level
    // 2000, and its small card gets the new data without a frame in between.
    list.RepopulateCard(MakeCard(8, 2000));
    EXPECT_EQ(group.GetCards()[0]->metaCard->value, 2000);
    EXPECT_EQ(group.GetCards()[0]->miniCard->GetMetaCard()->value, 2000);
    // There is neither a card nor a picture for this one, so nothing is added: id0, id1, id8 and
    // the picture card7 make four.
    list.RepopulateCard(MakeCard(5));
    EXPECT_EQ(list.GetCardCount(true, true, true), 4);
}

TEST_F(CardListTest, AListScrollsToACard)
{
    // The signed distance between the middle of the card and that of the window; 0 means exactly
    // centred.
    const auto getMiddle = [&](int card) { return GetPlaceOf(card).GetCenter().y - GetPlace(viewer).GetCenter().y; };
    list.Populate({.cards = {{"first", MakeCards(0, 1000)}, {"second", MakeCards(1000, 100)}}});
    // This is the 51st card of the second group, so the target depends on the height of the whole
    // first group, whose cards have no small cards yet.
    list.FocusOnCard(MetaID("id1050"), {.immediate = true, .forceCentre = true});
    Frames(20);
    EXPECT_NEAR(getMiddle(1050), 0, 10) << "Though the list wasn't laid out yet";
    list.FocusOnCard(MetaID("id1030"), {.immediate = true, .forceCentre = true});
    Frames(20);
    EXPECT_NEAR(getMiddle(1030), 0, 10) << "From where it was";
    // Without forceCentre the card need only be in view, so its exact place isn't checked.
    list.FocusOnCard(MetaID("id2"), {.immediate = true});
    Frames(20);
    EXPECT_TRUE(list.GetIsVisibleOnScreen(GetGroup("first").GetCards()[2]->miniCard, false));

    // A request made while the viewer is collapsed must not be lost: three frames pass without
    // effect on the screen, and id900 has to be in view once the viewer is back.
    viewer.SetVisibility(VisibilityType::Collapsed);
    World::Frame(0.01f);
    list.FocusOnCard(MetaID("id900"), {.immediate = true});
    Frames(3);
    viewer.SetVisibility(VisibilityType::Visible);
    Frames(20);
    ASSERT_TRUE(list.FindCardElement(MetaID("id900")));
    EXPECT_TRUE(list.GetIsVisibleOnScreen(GetGroup("first").GetCards()[900]->miniCard, false));
}

TEST_F(HorizontalCardListTest, AHorizontalListScrollsToACard)
{
    list.Populate({.cards = {{"first", MakeCards(0, 100)}, {"second", MakeCards(100, 100)}}});
    list.FocusOnCard(MetaID("id150"), {.immediate = true, .forceCentre = true});
    Frames(20);
    EXPECT_NEAR(GetPlaceOf(150).GetCenter().x, GetPlace(viewer).GetCenter().x, 10);
    // forceRight lines up right edges, so these are compared here and not the middles.
    list.FocusOnCard(MetaID("id0"), {.immediate = true, .forceRight = true});
    Frames(20);
    EXPECT_NEAR(GetPlaceOf(0).GetRight(), GetPlace(viewer).GetRight(), 10);
}

TEST_F(CardListTest, GroupsAreFoldedAndArranged)
{
    list.Populate({.cards = {{"first", MakeCards(0, 8)}, {"second", MakeCards(10, 4)}}});
    // Opening "second" this way leaves "first" folded, and a folded group makes no small cards:
    // id0 has none after ten frames, while id10 has one.
    list.ExpandGroup("second", true);
    Frames(10);
    EXPECT_FALSE(list.FindCardElement(MetaID("id0")));
    EXPECT_TRUE(list.FindCardElement(MetaID("id10")));
    // An order that leaves out a group changes nothing; the one below names both and is followed.
    list.ArrangeGroups({"second"});
    EXPECT_EQ(panel.GetChildren()[0], &GetGroup("first").GetUI());
    list.ArrangeGroups({"second", "first"});
    EXPECT_EQ(panel.GetChildren()[0], &GetGroup("second").GetUI());
    list.ExpandAllGroups(true);
    Frames(10);
    EXPECT_TRUE(list.FindCardElement(MetaID("id0")));
}

TEST_F(CardListTest, ACardIsDraggedIntoASlot)
{
    const UIButton& left = Add<UIButton>(desk, {100, 100}, {-300, 0});
    UIButton& right = Add<UIButton>(desk, {100, 100}, {300, 0});
    World::Frame(0.01f);
    auto& drag = SceneObject::Create("Ghost").AddComponent<XUIObjectDragAndDrop>();
    EXPECT_FALSE(drag.GetSceneObject().IsActive());
    std::string heard;
    const auto start = [&](bool isMoving = false) {
        drag.StartDrag(
            {{const_cast<UIButton&>(left), "", 1}, {right, "", 2}}, ::Bind([&](Vector2, const XUIObjectDragAndDrop::DropTarget* target) {
                // Staying over one target would repeat the same note, so a note is added only if
                // it differs from the last. The userData tells the targets apart, and a drop on
                // none is written as 0.
                const std::string note = target ? fmt::format("over{} ", target->userData) : "track ";
                if (!heard.ends_with(note))
                    heard += note;
            }),
            ::Bind([&](const XUIObjectDragAndDrop::DropTarget* target) { heard += fmt::format("drop{}", target ? target->userData : 0); }),
            isMoving);
    };
    // The drag belongs to the finger pressed here. Neither the press and lift of finger 2 nor the
    // start() in the middle may end it, so the one drop comes when the first finger lifts over the
    // right target.
    Press(middle);
    start();
    Press({10, 10}, 2);
    Drag({middle.x - 300, middle.y});
    Drag({middle.x + 300, middle.y});
    start();
    Lift({10, 10}, 2);
    EXPECT_TRUE(drag.GetIsActive()) << "That was another finger";
    Lift({middle.x + 300, middle.y});
    EXPECT_EQ(std::exchange(heard, ""), "track over1 over2 drop2");
    EXPECT_FALSE(drag.GetIsActive() || drag.GetSceneObject().IsActive());

    Press({middle.x - 300, middle.y});
    start();
    Lift({middle.x - 300, middle.y});
    EXPECT_EQ(std::exchange(heard, ""), "over1 drop1") << "It needn't move";
    Press({middle.x - 300, middle.y});
    start(true);
    // A cancelled touch drops on nothing even while it is over the left target, hence drop0 after
    // over1.
    Send(TouchPhase::Canceled, {middle.x - 300, middle.y});
    World::Frame(0.1f);
    EXPECT_EQ(heard, "over1 drop0");
}

} // namespace

#include "tests/ui/widgets/CardListTest.described.h"
