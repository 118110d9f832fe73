#include "frontend/cards/CardDialogs.h"
#include "frontend/rewards/ModalDialog_CardReward_V2.h"
#include "ui/framework/lookup/UIPrefabContainer.h"

Task<> ShowRewards(CardRewards rewards)
{
    CardItemGroups groups = BuildCardItems(rewards.packs, rewards.pack.mergeDuplicates);
    if (!groups.packs.empty())
        co_await ModalDialogPrefabBase::Await<ModalDialog_CardReward_V2>(
            &UIPrefabContainer::prefabDialogCardRewardV2,
            {.packSetup = rewards.pack,
             .packs = std::move(groups.packs),
             .additionalText = rewards.additionalText,
             .onVisible = rewards.onVisible},
            {.fader = DialogBasePayload::FaderType::None, .ignoreBackgroundClick = true});
    else if (rewards.onVisible)
        rewards.onVisible();
}
