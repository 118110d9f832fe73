/*
 * Leads the player through rewards, and explains a single reward on request. ShowRewards sorts
 * them into packs and new cards: packs are opened in one dialog, whose callback starts the second
 * dialog with the new cards, and without packs the second one comes directly. ExplainReward
 * chooses between a tooltip with the possible contents and a preview of the card.
 */
#include "cards/CardDefinitionManager.h"
#include "cards/FriendlyIDData.h"
#include "cards/GachaManager.h"
#include "engine/World.h"
#include "flow/menus/MenuController.h"
#include "frontend/cards/CardDialogs.h"
#include "frontend/cards/CardPreview.h"
#include "frontend/rewards/ModalDialog_CardReward_V2.h"
#include "frontend/rewards/ModalDialog_NewItem.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/shell/MetagameUIManager.h"
#include "ui/shell/dialogs/ModalDialog_ToolTip.h"

Task<> ShowRewards(CardRewards rewards)
{
    // It lives as long as the coroutine, so it holds until the last dialog has gone.
    const MetagameUIManager::CommodityUpdateBlock noCounting; // The player hasn't seen them yet.
    showingRewards->Broadcast("showingRewards");
    CardItemGroups groups = BuildCardItems(rewards.packs, rewards.pack.mergeDuplicates);
    ModalDialog_NewItem::Payload newItems{.cardList = std::move(groups.newCards),
                                          .showEquipButton = MenuController::GetMode() != MenuModes::inGame};
    if (groups.packs.empty()) {
        // Set here alone: with packs, the pack dialog gets the callback, and it would otherwise be
        // called a second time.
        newItems.onVisible = rewards.onVisible;
        co_await ModalDialog_NewItem::Present(std::move(newItems));
        co_return;
    }
    // They come while the packs go, so that nobody sees what lies behind.
    const auto showing = std::make_shared<TaskHandle>();
    // The handle is shared because the callback fills it while this coroutine is waiting here.
    co_await ModalDialogPrefabBase::Await<ModalDialog_CardReward_V2>(
        &UIPrefabContainer::prefabDialogCardRewardV2,
        {.packSetup = rewards.pack,
         .packs = std::move(groups.packs),
         .additionalText = rewards.additionalText,
         .bragText = rewards.bragText,
         .advertZone = rewards.advertZone,
         .onVisible = rewards.onVisible,
         .onAllTurned = Bind([showing, newItems](const SharedCards& moreNewCards) {
             // A copy, as the captured payload is constant. The cards that came without packs stay
             // in front of those from the packs.
             ModalDialog_NewItem::Payload all = newItems;
             std::ranges::copy(moreNewCards, std::back_inserter(all.cardList));
             *showing = World::StartTask(ModalDialog_NewItem::Present(std::move(all)));
         })},
        {.fader = DialogBasePayload::FaderType::None, .ignoreBackgroundClick = true});
    // The second dialog runs as a task of its own, so the end of the pack dialog isn't yet the end
    // of the showing.
    co_await *showing;
}

void ExplainReward(const std::string& reward, UIElement& element)
{
    const FriendlyIDData data(reward);
    if (GachaManager::Get(data.cardID)) {
        RewardLines lines = BuildForRewards({reward});
        if (!lines.texts.empty())
            ModalDialog_ToolTip::Show({.uiFocus = &element,
                                       .texts = std::move(lines.texts),
                                       .sprites = std::move(lines.sprites),
                                       .layout = ModalDialog_ToolTip::Layout::LeftItem});
        // Also when there are no lines: such a reward never falls through to the card preview.
        return;
    }
    if (const std::optional<MetaCard> card = CardDefinitionManager::DummyCardFromFriendlyID(data.cardID))
        CardPreview::Show(
            {.card = std::make_shared<const MetaCard>(*card), .cardCount = data.cardCount, .cardCountAsString = data.cardCountAsString});
}
