/*
 * Makes the player info panel from the sample's template on a test screen and checks what it
 * shows. The first test hands the panel player data through Populate. The other two set
 * trackProfile, so that the panel reads the cards, cartel and server time set up beforehand and
 * follows their changes as frames run. These sources are shared state outside the panel, so a
 * change to them shows only after a broadcast or a frame.
 */
#include "cards/LeagueManager.h"
#include "cards/VIPManager.h"
#include "cards/kinds/HeroCardDefinition.h"
#include "cards/kinds/MiscCardDefinition.h"
#include "frontend/social/XUIPanelCrowns.h"
#include "server/ServerClock.h"
#include "tests/support/CardsTest.h"
#include "tests/ui/widgets/WidgetScreen.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/SocialServices.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/players/XUIPanelPlayerInfo.h"

namespace
{

class PlayerPanelsTest : public CardsTest
{
protected:
    PlayerPanelsTest()
    {
        // The reset has to come first: the template loaded below is kept as a plain pointer for
        // the whole test.
        ui.emplace(); // It resets the world.
        // Level 1 takes 10 XP and level 2 another 20, while level 3 has no next one. 20 XP in all
        // therefore mean level 2 with 10 of 20, a bar that is half full.
        Define<HeroCardDefinition>(R"([
            {"friendlyID": "heroHero_1_1", "cardType": "hero", "level": 1, "levelUpID": "heroHero_1_2", "levelUpCost": ["commodityXP:10"]},
            {"friendlyID": "heroHero_1_2", "cardType": "hero", "level": 2, "levelUpID": "heroHero_1_3", "levelUpCost": ["commodityXP:20"]},
            {"friendlyID": "heroHero_1_3", "cardType": "hero", "level": 3}
        ])");
        UseDefinitions();
        // Three leagues make 0 to 2 the valid indices, which the test with league 7 relies on.
        LeagueManager::SetLeagues(std::vector<LeagueItem>(3));
        original = Assets::Load<SceneObject>("templates/players/PlayerInfo.json");
    }
    XUIPanelPlayerInfo& Make() { return Widget::Make<XUIPanelPlayerInfo>(*original, ui->desk.GetTransform()); }
    static bool IsVisible(const UIElement* element) { return element->GetVisibility() == UIElement::VisibilityType::Visible; }

    std::optional<WidgetScreen> ui;
    SceneObject* original = nullptr;
};

} // namespace

TEST_F(PlayerPanelsTest, ShowWhoItIs)
{
    XUIPanelPlayerInfo& panel = Make();
    panel.Populate({.name = "Ben <C:R>", .cartelRank = MetaCartelRank::Elder, .league = 2, .xp = 20});
    // The name comes back as it was given, tags included; only the text blocks hold an escaped
    // form.
    EXPECT_EQ(panel.GetPlayerName(), "Ben <C:R>");
    EXPECT_EQ(panel.uiTextBlockLevel->GetText(), "2");
    EXPECT_FLOAT_EQ(panel.GetProgressFill(), 0.5f);
    // The picture's fill isn't the progress itself: a progress of 0.5 fills about 0.465 of the
    // image.
    EXPECT_NEAR(panel.uiImageXPFill->GetFillAmount(), 0.465f, 0.001f);
    EXPECT_EQ(panel.uiImageLeague->GetAtlasSprite(), "League_Shield_2");
    EXPECT_TRUE(IsVisible(panel.uiImageSimpleCartelIcon));

    // League 7 is beyond the three that were set, so the shield falls back to number 0.
    panel.Populate({.name = "Jun", .cartel = PlayerCartel{PlayerCartel::State::Known, "The <C:R> Millers"}, .league = 7});
    EXPECT_EQ(panel.uiTextBlockCartel->GetText(), UITextBlock::EscapeTags("The <C:R> Millers", false));
    EXPECT_FALSE(IsVisible(panel.uiImageSimpleCartelIcon));
    EXPECT_EQ(panel.uiImageLeague->GetAtlasSprite(), "League_Shield_0");

    // The same panel is filled again, so whatever the house doesn't have must be hidden and not
    // just left alone.
    panel.Populate({.name = "Tolvo", .isHouse = true});
    EXPECT_FALSE(IsVisible(panel.uiTextBlockCartel));
    EXPECT_FALSE(IsVisible(panel.uiElementLevel));
    EXPECT_FALSE(IsVisible(panel.uiElementLeague));
    EXPECT_TRUE(IsVisible(panel.uiElementLeagueAsZub));
}

TEST_F(PlayerPanelsTest, FollowThePlayerHimself)
{
    // The lambda below holds this by reference, so a later assignment changes the next answer, but
    // the panel learns of it only by asking.
    PlayerCartel cartel{.state = PlayerCartel::State::Loading, .name = "", .iconCodex = 0};
    int questions = 0;
    SocialServices::playerCartel = Bind([&] { return ++questions, cartel; });
    Own("heroHero_1_1");
    Own("commodityXP", 5);
    XUIPanelPlayerInfo& panel = Make();
    panel.trackProfile = true;
    // The flag was set after the panel was made, so the test calls this itself to let the panel
    // start with it.
    panel.WhenEnabled();
    for (int i = 0; i < 10; ++i)
        World::Frame(0.1f);
    EXPECT_EQ(panel.uiTextBlockLevel->GetText(), "1");
    EXPECT_EQ(panel.uiTextBlockCartel->GetText(), "");
    EXPECT_EQ(questions, 1) << "One that can't be loaded isn't asked for all the time.";

    cartel = {PlayerCartel::State::Known, "Millers"};
    // The new name alone would go unnoticed, since the panel doesn't keep asking; the broadcast
    // makes it ask again.
    SocialServices::playerCartelChanged->Broadcast("playerCartelChanged");
    // The half full bar at the end shows that this makes 20 XP in all and not 25: 10 for the first
    // level, then 10 of 20.
    Own("commodityXP", 20);
    World::Frame(0.1f);
    EXPECT_EQ(panel.uiTextBlockCartel->GetText(), UITextBlock::EscapeTags("Millers", false));
    EXPECT_EQ(panel.uiTextBlockLevel->GetText(), "1") << "The bar fills first.";
    // 1.5 seconds are enough for the bar to fill up, the level to change and the bar to reach its
    // new place.
    for (int i = 0; i < 15; ++i)
        World::Frame(0.1f);
    EXPECT_EQ(panel.uiTextBlockLevel->GetText(), "2");
    EXPECT_FLOAT_EQ(panel.GetProgressFill(), 0.5f);
}

TEST_F(PlayerPanelsTest, CrownsGoWhenTheirTimeIsOver)
{
    Define<MiscCardDefinition>(R"([{"friendlyID": "miscCrown_7", "cardType": "misc", "sortIndex": 1}])");
    // The constructor has already put the heroes to use, so the crown needs a second call to
    // become known.
    UseDefinitions();
    ProfileManager::Instance()->AddCard(
        {.fID = "miscCrown_7", .iID = MetaID("crown"), .timeStamps = {ServerTime(ServerClock::GetServerTime() + std::chrono::hours(1))}});
    XUIPanelPlayerInfo& panel = Make();
    panel.trackProfile = true;
    panel.WhenEnabled();
    const auto hasCrown = [&] {
        // The panel needs a frame to notice that the clock has moved.
        World::Frame(0.1f);
        return IsVisible(panel.GetSceneObject().GetComponentInChildren<XUIPanelCrowns>(true)->imageSlots.at(0));
    };
    EXPECT_TRUE(hasCrown());
    // The crown lasts one hour from now, so two hours put the clock an hour past its end.
    ServerClock::SetServerTime(ServerClock::GetServerTime() + std::chrono::hours(2));
    EXPECT_FALSE(hasCrown());
}
