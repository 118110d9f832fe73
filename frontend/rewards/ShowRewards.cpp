#include "engine/World.h"
#include "frontend/cards/CardDialogs.h"
#include "frontend/rewards/ModalDialog_CardReward_V2.h"
#include "frontend/rewards/ModalDialog_NewItem.h"
#include "ui/framework/lookup/UIPrefabContainer.h"

Task<> ShowRewards(CardRewards rewards)
{
    CardItemGroups groups = BuildCardItems(rewards.packs, rewards.pack.mergeDuplicates);
    ModalDialog_NewItem::Payload newItems{.cardList = std::move(groups.newCards), .showEquipButton = true};
    if (groups.packs.empty()) {
        newItems.onVisible = rewards.onVisible;
        co_await ModalDialog_NewItem::Present(std::move(newItems));
        co_return;
    }
    // They come while the packs go, so that nobody sees what lies behind.
    const auto showing = std::make_shared<TaskHandle>();
    co_await ModalDialogPrefabBase::Await<ModalDialog_CardReward_V2>(
        &UIPrefabContainer::prefabDialogCardRewardV2,
        {.packSetup = rewards.pack,
         .packs = std::move(groups.packs),
         .additionalText = rewards.additionalText,
         .onVisible = rewards.onVisible,
         .onAllTurned = Bind([showing, newItems] { *showing = World::StartTask(ModalDialog_NewItem::Present(newItems)); })},
        {.fader = DialogBasePayload::FaderType::None, .ignoreBackgroundClick = true});
    co_await *showing;
}
