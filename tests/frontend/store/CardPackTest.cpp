/*
 * Tests what surrounds the sale of card packs: which question follows a supply drop, whether a
 * timeline can move a part of a loaded model, and how the pack dialog sells, fails and shows that
 * a collection is complete. The first test only calls ChooseQuestion with numbers; the others
 * share a fixture that starts the program and waits for the map. Goods come through debug requests
 * and purchases go to the server, so the steps wait for answers before they check what the player
 * has.
 */
#include "cards/GachaManager.h"
#include "devtools/DebugRequests.h"
#include "frontend/rewards/CardModel.h"
#include "frontend/rewards/ModalDialog_CardReward_V2.h"
#include "frontend/store/packs/ModalDialog_CardPack.h"
#include "frontend/store/packs/SupplyDropQuestions.h"
#include "frontend/store/packs/XUIPanelPurchaseCardPack.h"
#include "player/CardRequests.h"
#include "player/ProfileManager.h"
#include "server/RequestHandle.h"
#include "tests/support/ProgramTest.h"
#include "timeline/TimelineTransformProxy.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/text/TextManager.h"

namespace
{

TEST(SupplyDropQuestionsTest, AskNowAndThen)
{
    // ChooseQuestion isn't given these numbers but reads the shared ones, so they have to be set
    // before it is called.
    MetaConsts& consts = *MetaConstsManager::metaConsts;
    consts.serverNotifsEnabled = 1;
    consts.notifAskFirstAfterSupplyDrops = 2;
    consts.notifAskThenEverySupplyDrops = 3;
    consts.notifAskUntilSupplyDrops = 9;
    consts.savePopupEverySupplyDrops = 4;
    std::string asked; // After each drop: for the permission, for a linked profile, or not at all.
    for (std::int64_t drops = 1; drops <= 13; ++drops)
        asked += "-NL"[static_cast<std::size_t>(ChooseQuestion({.opened = drops, .canRemindOfLink = true}))];
    // The permission is due at 2, 5 and 8: every third drop from the second, and none after 9. The
    // link is due at 1, 5, 9 and 13: every fourth from the first. At 5 both are due, and the link
    // wins.
    EXPECT_EQ(asked, "LN--L--NL---L");
    EXPECT_EQ(ChooseQuestion({.opened = 2, .hasPermission = true}), SupplyDropQuestion::None);
    consts.savePopupEverySupplyDrops = 1;
    // With an interval of one no reminder comes, although this player could be reminded.
    EXPECT_EQ(ChooseQuestion({.opened = 5, .hasPermission = true, .canRemindOfLink = true}), SupplyDropQuestion::None);
    World::Reset();
}

class CardPackTest : public ProgramTest
{
protected:
    CardPackTest()
    {
        Start();
        EXPECT_TRUE(AwaitMode(MenuModes::map));
    }
    // If no answer comes in time, the request isn't acknowledged and counts as failed.
    static bool Does(const std::shared_ptr<RequestHandle>& request)
    {
        return AwaitThat([&] { return request->ResponseComplete(); }) && request->Acknowledge() == Outcome::Done;
    }
    // The pack names two purchases, the usual one and the guaranteed one. The latter takes tokens,
    // so a player without them is refused.
    static CardEventManager::EventDetails MakePack()
    {
        return {.groupName = "packs",
                .eventItem = {.friendlyID = "gachaTest",
                              .purchaseUIDs = {"packSquad"},
                              .purchaseGuaranteedUIDs = {"packSquadSure"},
                              .metaData = "t:PackSquad,ft1:PackSquad,cp:Agent,ra:rare"}};
    }
    static std::int64_t CountTokens() { return ProfileManager::Instance()->Commodity("commodityTGachaSquad"); }
};

TEST_F(CardPackTest, ATimelineBesideItsModelMovesAPartOfThat)
{
    SceneObject& place = SceneObject::Create("Place");
    SceneObject& mover = SceneObject::Create("Mover", &place.GetTransform());
    CardModel pack;
    Ref<SceneObject> shown;
    // The model arrives later through this callback, so the test waits for shown before it moves
    // anything. The model becomes a neighbour of the mover under the same place, and the proxy is
    // told the name of the model's first child.
    pack.Show(CardModel::Kind::Pack, "Agent", Bind([&](SceneObject* model, SceneObject*) {
                  shown = model;
                  ASSERT_TRUE(model && !model->GetTransform().GetChildren().empty());
                  model->GetTransform().SetParent(&place.GetTransform(), false);
                  mover.AddComponent<TimelineTransformProxy>().targetName = model->GetTransform().GetChildren()[0]->GetName();
              }));
    ASSERT_TRUE(AwaitThat([&] { return shown.Get() != nullptr; }));
    // The mover's position has to reach that child, which lies one level deeper than the mover
    // itself.
    mover.GetTransform().SetPosition({1, 2, 3});
    Run(0.1f);
    EXPECT_EQ(shown->GetTransform().GetChildren()[0]->GetPosition(), Vector3(1, 2, 3));
}

TEST_F(CardPackTest, TheTenthIsSureToBeGood)
{
    EXPECT_FALSE(Does(RequestPurchaseItem("packSquadSure"))) << "He has no tokens.";
    ASSERT_TRUE(Does(DebugRequestAddReward({"commodityCash:90000", "commodityTGachaSquad:18"}))); // Others also bring some.
    // The sale is a task that goes on while the test works its dialog; its result is read at the
    // end.
    const auto visit = World::StartTask(ModalDialog_CardPack::Sell(MakePack()));
    AwaitThat([] { return ModalDialogPrefabBase::FindOpen<ModalDialog_CardPack>() && !UIHelper::IsWaitingForServer(); });
    Run(0.5f);
    AwaitThat([] { return !UIHelper::IsWaitingForServer(); }); // For its model.
    EXPECT_FALSE(World::StartTask(ModalDialog_CardPack::Sell(MakePack())).IsRunning()) << "One at a time.";
    const auto* panel = World::FindObject<XUIPanelPurchaseCardPack>();
    ASSERT_TRUE(panel);
    // Three purchases take the tokens from 18 to 19, 10 and 11. The label counts down to the
    // guaranteed pack: 2 at 18 tokens, 1 at 19. That pack leaves nine fewer on balance, so the
    // label begins again at 10.
    for (const auto& [left, tokensAfter] : {std::pair("2", 19), {"1", 10}, {"10", 11}}) {
        EXPECT_EQ(panel->uiTextBlockPackInfo->GetText(), TextManager::Msg("TX_OFFER_Dialog_PackSquad", {{"<VALUE>", left}}));
        Touch(panel->buttonPurchase->GetSceneObject());
        AwaitThat([] { return ModalDialog_CardReward_V2::IsActive(); });
        // ForceNextCard() is called at each check until the reward dialog has gone, so it doesn't
        // matter how many cards the pack held.
        AwaitThat([] {
            if (auto* rewards = World::FindObject<ModalDialog_CardReward_V2>())
                rewards->ForceNextCard();
            return !ModalDialog_CardReward_V2::IsActive();
        });
        Run(0.5f);
        EXPECT_EQ(CountTokens(), tokensAfter);
    }
    // It fails, and can be tried again.
    SetFaults(R"({"faults": [{"message": "PurchaseItem", "error": "GracefulFail:No", "times": 1}]})");
    // The fault holds for one PurchaseItem: this touch fails and leaves 11 tokens, and the next
    // one gets through and brings 12.
    Touch(panel->buttonPurchase->GetSceneObject());
    EXPECT_TRUE(AwaitThat([] { return !UIHelper::IsWaitingForServer(); }));
    Run(0.5f);
    EXPECT_EQ(CountTokens(), 11);
    EXPECT_TRUE(ModalDialog_GenericConfirmation::IsActive()) << "He is told.";
    // Closes the notice before the purchase button is touched again.
    Press(KeyCode::Escape);
    Run(0.5f);
    Touch(panel->buttonPurchase->GetSceneObject());
    EXPECT_TRUE(AwaitThat([] { return CountTokens() == 12; }));
    AwaitThat([] {
        if (auto* rewards = World::FindObject<ModalDialog_CardReward_V2>())
            rewards->ForceNextCard();
        return !ModalDialog_CardReward_V2::IsActive() && !UIHelper::IsWaitingForServer();
    });
    Run(0.5f);
    Press(KeyCode::Escape);
    Run(0.6f);
    // Escape has to end the task, and after these purchases its result is true.
    EXPECT_TRUE(visit.GetResult() && *visit.GetResult());
    EXPECT_FALSE(UIRoot::IsModalActive());
}

TEST_F(CardPackTest, WhoHasAllCardsSeesThatHeNeedsNoPack)
{
    const auto visit = World::StartTask(ModalDialog_CardPack::Sell(MakePack()));
    AwaitThat([] { return ModalDialogPrefabBase::FindOpen<ModalDialog_CardPack>() && !UIHelper::IsWaitingForServer(); });
    const auto* panel = World::FindObject<XUIPanelPurchaseCardPack>();
    ASSERT_TRUE(panel);
    std::vector<std::string> cards;
    for (const std::string& card : GachaManager::GetDeck("Squad")->GetCards(0))
        cards.push_back(card + ":99");
    // Holds one card back: some cash takes its entry in the list, and the card is given by itself
    // later. The deck must have at least one card, since back() needs an element.
    const std::string last = std::exchange(cards.back(), "commodityCash:9");
    // Runs a moment first, so that the panel can take up the new cards, and then compares the
    // label of its button.
    const auto shows = [&](const char* text) {
        Run(0.1f);
        return panel->buttonPurchase->GetSceneObject().GetComponentInChildren<UITextBlock>()->GetText() == TextManager::Msg(text);
    };
    ASSERT_TRUE(Does(DebugRequestAddReward(cards)));
    EXPECT_FALSE(shows("TX_OFFER_Panel_Complete")) << "One is missing.";
    EXPECT_TRUE(panel->uiTextBlockPackInfo->GetIsVisibleInHierarchy());
    // The deck is complete with this one, so the button changes its label and the countdown to the
    // guaranteed pack disappears.
    ASSERT_TRUE(Does(DebugRequestAddReward({last})));
    EXPECT_TRUE(shows("TX_OFFER_Panel_Complete"));
    EXPECT_FALSE(panel->uiTextBlockPackInfo->GetIsVisibleInHierarchy()) << "No double one will come.";
}

} // namespace
