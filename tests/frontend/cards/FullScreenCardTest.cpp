/*
 * Tests the card widgets on their own, without starting the game. The fixture fills the catalogue
 * from sample content, sets up two texts and offers a desk on which widgets are made from their
 * templates. The tests then populate a widget, often the same one several times with different
 * cards, and read back texts, visibility, sprites and sizes, so leftovers of an earlier fill show
 * up as failures. Two tests also build a timeline or a camera by hand to check when and where the
 * card appears.
 */
#include "cards/CardDefinitionManager.h"
#include "cards/FriendlyIDData.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/kinds/WeaponPartCardDefinition.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Screen.h"
#include "frontend/armory/XUIPanelWeaponInfo.h"
#include "frontend/cards/XUICardInfoTypeA.h"
#include "frontend/cards/XUIFullScreenCard.h"
#include "frontend/cards/XUILoadoutMode_Global.h"
#include "frontend/cards/XUIPanelCardStars.h"
#include "frontend/cards/XUIPanelVIPFreeGold.h"
#include "frontend/cards/XUISalesInfoSpecialty.h"
#include "frontend/cards/XUISalesInfoStat.h"
#include "player/MetaCard.h"
#include "standin/CardContent.h"
#include "tests/timeline/Timelines.h"
#include "tests/ui/widgets/WidgetScreen.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/viewport/UIViewport3D.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"

namespace
{

using Usage = XUIFullScreenCard::Usage;
using VisibilityType = UIElement::VisibilityType;

/// Texts without a translation show as their keys.
class FullScreenCardTest : public testing::Test
{
protected:
    FullScreenCardTest()
    {
        CardDefinitionManager::SetCatalogue(std::move(CardContent("sample/data").catalogue));
        TextManager::Init();
        // With these two, a count of 3 reads x3 and a range of 180 reads 180m.
        TextManager::Append(TextManager::Texts{{"TX_MINICARD_Count", "x<VALUE>"}, {"TX_UNITSVALUE_Metres", "<VALUE>m"}});
    }

    static const SceneObject& GetTemplate(const std::string& name)
    {
        // The name "FullScreenCard" leads to templates/cards/FullScreenCard.json. The result is
        // dereferenced at once, so the template has to exist.
        return *Assets::Load<SceneObject>("templates/cards/" + name + ".json");
    }
    template<class T>
    T& Make(const std::string& name)
    {
        return Widget::Make<T>(GetTemplate(name), screen.desk.GetTransform());
    }
    // An element can be hidden by its visibility or by an inactive scene object, so both are
    // checked. Callers ask separately about the element around a text, as in the count and its
    // text block. Null isn't allowed.
    static bool IsShown(const UIElement* element)
    {
        return element->GetVisibility() == VisibilityType::Visible && element->GetSceneObject().IsActive();
    }
    /// Empty if it doesn't show.
    static std::string GetText(const UITextBlock* textBlock) { return IsShown(textBlock) ? textBlock->GetText() : ""; }

    WidgetScreen screen;
};

TEST_F(FullScreenCardTest, AFillLeavesNothingOfTheCardBefore)
{
    struct Case {
        const char* promise;
        const char* name;
        const char* type; ///< empty while the line doesn't show
        const char* count;
        // A row of stars that shows with none lit gives 0, which differs from no row at all.
        int stars; ///< -1 for none
    };
    auto& card = Make<XUIFullScreenCard>("FullScreenCard");
    SharedCard opened;
    // Takes the place of the dialog and keeps the card that would have been shown. A card that
    // hasn't been filled yet must not open anything.
    CardPreview::show = Bind([&opened](const CardPreview& preview) { opened = preview.card; });
    card.ShowPreview(CardPreview::DisplayFlags::None);
    EXPECT_FALSE(opened);
    // The number after the colon is read by kind: for the perk, 2 shows as x3 in the count, while
    // for the commodity 3 shows as x3 in the line for the type. A range such as 3-5 is shown as it
    // stands. perkFocus_3_0 lights two stars and perkFocus_1_0 none.
    for (const Case& expected : std::initializer_list<Case>{
             {"perkFocus_3_0:2", "TX_Perk_perkFocus_Name", "", "x3", 2},
             {"perkFocus_1_0:3-5", "TX_Perk_perkFocus_Name", "", "3-5", 0},
             {"weaponRifle:2", "TX_WeaponName_weaponRifle", "TX_FULLSCREENCARD_Type_Weapon", "", -1},
             {"boostPerk0_1", "", "", "", -1},
             {"commodityScanner:3", "TX_commodityScanner", "x3", "", -1},
             {"perkUnheardOf_1_0", "", "", "", -1},
         }) {
        SCOPED_TRACE(expected.promise);
        card.Populate(FriendlyIDData(expected.promise), Usage::Offer);
        EXPECT_EQ(GetText(card.uiTextBlockName), expected.name);
        EXPECT_EQ(IsShown(card.uiElementCardType) ? GetText(card.uiTextBlockType) : "", expected.type);
        EXPECT_EQ(IsShown(card.uiElementCount) ? GetText(card.uiTextBlockCount) : "", expected.count);
        // A star counts as lit if its vertex colour is UIPalette::cW.
        const auto isLit = [](const Ref<UIImage>& star) { return star->GetVertexColour() == UIPalette::cW; };
        const bool hasStars = IsShown(&card.starsUI->GetSceneObject().RequireComponent<UIElement>());
        EXPECT_EQ(hasStars ? int(std::ranges::count_if(card.starsUI->uiImageStars, isLit)) : -1, expected.stars);
        // Both marks were set at the end of the round before, so this fails if Populate doesn't
        // clear them.
        EXPECT_FALSE(IsShown(card.uiElementEquipped) || IsShown(card.uiElementRank));
        // Forgets the card of the round before; otherwise a card that opens nothing would seem to
        // open that one.
        opened = nullptr;
        card.ShowPreview(CardPreview::DisplayFlags::None);
        EXPECT_EQ(opened ? TextManager::Msg(CardLook::Of(opened).name) : "", expected.name);

        // Dirties the card for the next round with a rank, a count and the equipped mark. The mark
        // also has to push the count aside.
        card.ShowRank(2, 5);
        card.ShowCount("7");
        card.ShowEquipped();
        EXPECT_TRUE(IsShown(card.uiElementEquipped) && !IsShown(card.uiElementCount));
    }
}

TEST_F(FullScreenCardTest, TellsWhenItIsOff)
{
    auto& card = Make<XUIFullScreenCard>("FullScreenCard");
    // The Equipped range starts at 2, so MinicardOff at 3 comes one second into it and CardOff at
    // 5 comes three seconds into it. Those are the times expected below for a mini card and a full
    // one.
    TimelineController& timeline = MakeTimeline(10);
    timeline.GetTransform().SetParent(&card.GetTransform());
    AddEvent(AddThread(timeline, 3, 4, "MinicardOff"), {TimelineEvent::EventTypes::OnEnable});
    AddEvent(AddThread(timeline, 5, 6, "CardOff"), {TimelineEvent::EventTypes::OnEnable});
    timeline.AddRange("Default", 0, 1, TimelineController::EndAction::Pause);
    timeline.AddRange("Equipped", 2, 8, TimelineController::EndAction::Pause);
    card.timelineEquipped = &timeline;
    // Switched on only after its threads and ranges are complete and the card refers to it.
    timeline.GetSceneObject().SetActive(true);

    for (const auto& [forMiniCard, seconds] : {std::pair(true, 1.f), std::pair(false, 3.f)}) {
        int ended = 0;
        card.PlayEquippedSequence(Bind([&ended] { ++ended; }), forMiniCard);
        // Stops one frame short of the event: 9 frames or 0.9 seconds for the mini card, 29 frames
        // or 2.9 seconds for the full one. The margin of one and a half frames keeps rounding of
        // the summed floats from adding a frame.
        for (float time = 0; time < seconds - 0.15f; time += 0.1f)
            World::Frame(0.1f);
        EXPECT_EQ(ended, 0);
        // Eight seconds outlast the whole Equipped range of six, so both events go by. The action
        // must still be called just once, and the timeline must return to Default.
        for (int frame = 0; frame < 80; ++frame)
            World::Frame(0.1f);
        EXPECT_EQ(ended, 1);
        EXPECT_EQ(timeline.GetActiveRange()->identifier, "Default");
    }
}

TEST_F(FullScreenCardTest, StaysInItsPlaceInAWindowOfAnySize)
{
    auto& camera = SceneObject::Create("Camera").AddComponent<Camera>();
    SceneObject& parent = SceneObject::Create("Card Parent");
    parent.GetTransform().SetParent(&camera.GetTransform());
    auto& loadout = screen.desk.GetSceneObject().AddComponent<XUILoadoutMode_Global>();
    loadout.uiViewport3DCard = &UIElement::Create<UIViewport3D>(&screen.desk);
    loadout.uiViewport3DCard->SetViewCamera(&camera);
    loadout.cardCameras = {&camera, nullptr};
    // Positioning has to work before there is a card.
    loadout.PositionFullScreenCard({0.5f, 0.5f}, 1);
    EXPECT_FALSE(loadout.GetFullScreenCard());
    // The card isn't handed to the loadout, which has to find it once it hangs below the camera.
    auto& card = Widget::Make<XUIFullScreenCard>(GetTemplate("FullScreenCard"), parent.GetTransform());
    EXPECT_EQ(loadout.GetFullScreenCard(), &card);

    // Kept so that the static size can be put back at the end.
    const int width = Screen::width, height = Screen::height;
    // A scale of 1 brings the card nearer than a scale of 0, and the distance also depends on the
    // window. With a height of 900 the aspects give widths of 1200, 900, 1600 and 2700.
    for (const auto& [aspect, scale, distance] :
         {std::tuple(4 / 3.f, 1.f, 4.88f), std::tuple(1.f, 0.f, 10.13f), std::tuple(16 / 9.f, 0.f, 7.67f), std::tuple(3.f, 1.f, 3.53f)}) {
        // The place is set while the window still has its previous size. Only the frame after the
        // change can bring the card to the expected distance, so this checks that the loadout
        // follows the window by itself.
        loadout.PositionFullScreenCard({0.25f, 0.5f}, scale);
        loadout.RotateFullScreenCard({0, 180, 0});
        Screen::height = 900;
        Screen::width = int(std::lround(900 * aspect));
        World::Frame(0.01f);
        const Vector3 place = camera.WorldToViewport(parent.GetTransform().GetPosition() - XUIFullScreenCard::offsetToVisibleCentre);
        EXPECT_NEAR(place.z, distance, 0.001f) << aspect;
        EXPECT_NEAR(place.x, 0.25f, 0.001f) << aspect;
        // Half a turn about y gives a quaternion whose y is the sine of 90 degrees, which is 1. A
        // quaternion and its negative are the same rotation, hence the absolute value.
        EXPECT_NEAR(std::abs(parent.GetTransform().GetLocalRotation().y), 1, 0.001f) << "The window doesn't turn it back.";
    }
    Screen::width = width;
    Screen::height = height;
    loadout.ShowFullScreenCard(false);
    EXPECT_FALSE(card.GetSceneObject().IsActive());
}

TEST_F(FullScreenCardTest, IsAsLargeInHD)
{
    const auto& card = Make<XUIFullScreenCard>("FullScreenCard");
    const UIElement& edge = *card.uiBorderRarity;
    // Size and scale may each change with the definition, so only their product can be compared.
    // The frame lets the layout catch up with the window first.
    const auto getWidth = [&] {
        World::Frame(0.01f);
        return edge.GetRenderSize().width * edge.GetTransform().GetWorldScale().x;
    };
    const float width = getWidth();
    Screen::height = 1080;
    Screen::width = 1920;
    EXPECT_NEAR(getWidth(), width, 0.001f);
    // Shows that the switch to HD really took place; without it, equal widths would prove nothing.
    EXPECT_EQ(UIManager::GetDefinition(), UIDefinition::HD);
    Screen::height = 720;
    Screen::width = 1280;
}

TEST_F(FullScreenCardTest, VIPsLearnWhatAYearBrings)
{
    TextManager::Append(TextManager::Texts{{"TX_DIALOG_PurchaseCommodity_VIP_Benefit_FreeGold_Total", "<VALUE> a year"}});
    auto& gold = Make<XUIPanelVIPFreeGold>("VIPFreeGold");
    // The yearly sum is 50 times 52, or 2,600, written with a separator. With 0 as the second
    // argument the line must disappear, although it was filled just before.
    gold.Show(50, 7);
    EXPECT_EQ(GetText(gold.uiTextBlockLine3), "2,600 a year");
    gold.Show(50, 0);
    EXPECT_EQ(GetText(gold.uiTextBlockLine3), "");
}

TEST_F(FullScreenCardTest, CaptionsTellWhatIsWon)
{
    struct Case {
        const char* promise;
        const char* alternativeCount;
        const char* card; ///< name and count
        const char* commodity;
        const char* weapon; ///< name
    };
    auto& caption = Make<XUICardInfoTypeA>("CardInfo");
    // The perk's 2 reads X3 here too, and boostPerk0_1 without a number reads X1 after an empty
    // name. An alternative count replaces the whole number, X included. A commodity shows its
    // amount with a separator and no name.
    for (const Case& expected : std::initializer_list<Case>{
             {"perkCalm_1_0:2", "", "TX_Perk_perkCalm_Name X3", "", ""},
             {"perkCalm_1_0:2", "1 of 4", "TX_Perk_perkCalm_Name 1 of 4", "", ""},
             {"boostPerk0_1", "", " X1", "", ""},
             {"commodityCash:1250", "", "", "1,250", ""},
             {"weaponRifleHeavy", "", "", "", "TX_WeaponName_weaponRifleHeavy"},
             {"perkUnheardOf_1_0", "", "", "", ""},
         }) {
        SCOPED_TRACE(expected.promise);
        // Hidden first, so that Populate has to bring the caption back, even for a card without
        // anything to show.
        caption.Hide();
        caption.Populate(FriendlyIDData(expected.promise), expected.alternativeCount);
        EXPECT_TRUE(IsShown(&caption.GetUI()));
        EXPECT_EQ(IsShown(caption.uiElementCard)
                      ? fmt::format("{} {}", caption.uiTextBlockCardName->GetText(), caption.uiTextBlockCardCount->GetText())
                      : "",
                  expected.card);
        EXPECT_EQ(IsShown(caption.uiElementCommodity) ? caption.uiTextBlockCommodity->GetText() : "", expected.commodity);
        EXPECT_EQ(caption.weaponInfo->GetVisibility() == VisibilityType::Visible ? caption.weaponInfo->uiTextBlockName->GetText() : "",
                  expected.weapon);
        // The picture beside the count and an alternative count exclude each other, so exactly one
        // of them is there. The first character tells whether the alternative is empty.
        EXPECT_NE(IsShown(caption.uiImageCardCount), *expected.alternativeCount != 0);
    }

    // A template may have a place of its own for weapons.
    caption.weaponInfo = nullptr;
    caption.uiElementWeapon = &SceneObject::Create("Weapon").AddComponent<UIGrid>();
    caption.uiBorderWeaponRegion = &SceneObject::Create("Frame").AddComponent<UIBorder>();
    for (auto* text : {&caption.uiTextBlockWeaponName, &caption.uiTextBlockWeaponType, &caption.uiTextBlockWeaponRegion})
        *text = &SceneObject::Create("Text").AddComponent<UITextBlock>();
    const auto read = [&] {
        return fmt::format(
            "{}{}", caption.uiElementWeapon->GetVisibility() == VisibilityType::Visible ? caption.uiTextBlockWeaponName->GetText() : "",
            caption.uiBorderWeaponRegion->GetVisibility() == VisibilityType::Visible ? ", framed" : "");
    };
    // Plain text borrows the weapon's name line but gets no frame. The commodity then has to hide
    // the line again, and the weapon brings back both line and frame.
    caption.PopulateAsText("Soon", "");
    EXPECT_EQ(read(), "Soon");
    caption.Populate("commodityCash:5");
    EXPECT_EQ(read(), "");
    caption.Populate("weaponRifleHeavy");
    EXPECT_EQ(read(), "TX_WeaponName_weaponRifleHeavy, framed");
}

TEST_F(FullScreenCardTest, RowsTellWhatWeaponsCanDo)
{
    auto& stat = Make<XUISalesInfoStat>("WeaponStat");
    const auto& rifle = *CardDefinitionManager::CardDefinition<WeaponCardDefinition>("weaponRifleHeavy");
    // Returns a copy of the current width, so it has to be called again after each fill.
    const auto getSecondColumn = [&] { return stat.GetSceneObject().RequireComponent<UIGrid>().GetColumnDefinitions()[1].width; };
    stat.PopulateStat("ClanPoints", "<C:Y>5");
    EXPECT_TRUE(IsShown(stat.uiImageStatIcon));
    EXPECT_EQ(stat.uiImageStatIcon->GetAtlasSprite(), "Icon_Points_CLan");
    EXPECT_EQ(stat.uiTextBlockStatValue->GetText(), UIPalette::Expand("<C:Y>5"));
    EXPECT_EQ(getSecondColumn().unit, UIGridUnitType::Auto);
    // The maximum state shows the span from 180 to 480, while the current state below shows 180
    // alone. The same row is refilled each time, so the icon of the first fill has to go.
    stat.PopulateStat(rifle, WeaponStatID::Range, CardPreview::UpgradeState::Maximum);
    EXPECT_EQ(stat.uiTextBlockStatValue->GetText(), "180-480m");
    EXPECT_FALSE(IsShown(stat.uiImageStatIcon));
    EXPECT_EQ(getSecondColumn().value, 28) << "The value takes the icon's place, too.";
    stat.PopulateStat(rifle, WeaponStatID::Range, CardPreview::UpgradeState::Current);
    EXPECT_EQ(stat.uiTextBlockStatValue->GetText(), "180m");

    struct Case {
        const char* text;
        const char* shown;
        const char* big;
        const char* sprite;
    };
    auto& specialty = Make<XUISalesInfoSpecialty>("Specialty");
    for (const Case& expected : std::initializer_list<Case>{{"Robots<I:R>", "Robots", "", "MET_Commodity_Mech_Medal"},
                                                            {"<M:x2> more<I:?>", " more", "x2", "MET_Commodity_Kill_Medal"},
                                                            {"Plain", "Plain", "", ""}}) {
        // Each round gives the same key a new text, and the widget finds it through the "Trial" at
        // the key's end.
        TextManager::Append(TextManager::Texts{{"TX_WEAPON_Statistic_Trial", expected.text}});
        specialty.PopulateSpecialty("Trial", nullptr, false);
        EXPECT_EQ(specialty.uiTextBlockSpecialty->GetText(), expected.shown);
        EXPECT_EQ(GetText(specialty.uiTextBlockSpecialtyBig), expected.big);
        EXPECT_EQ(IsShown(specialty.uiImageSpecialtyIcon) ? specialty.uiImageSpecialtyIcon->GetAtlasSprite() : "", expected.sprite);
    }
}

} // namespace
