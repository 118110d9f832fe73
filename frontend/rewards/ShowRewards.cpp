#include "cards/CardDefinitionManager.h"
#include "cards/FriendlyIDData.h"
#include "cards/GachaManager.h"
#include "engine/World.h"
#include "flow/menus/MenuController.h"
#include "frontend/cards/CardDialogs.h"
#include "frontend/cards/CardPreview.h"
#include "frontend/rewards/ModalDialog_CardReward_V2.h"
#include "frontend/rewards/ModalDialog_NewItem.h"
#include "frontend/store/AdManager.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/shell/MetagameUIManager.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/shell/dialogs/ModalDialog_ToolTip.h"
#include "ui/text/TextManager.h"

namespace
{

/// He may watch an advert for another pack of that kind.
Task<> OfferMore(std::string zoneName, CardLayoutPackSetup pack)
{
    AdManager& adverts = *AdManager::Instance();
    const AdManager::Zone zone = AdManager::FindZone(zoneName);
    const std::string key = "TX_DIALOG_CardReward_AdPrompt_" + zoneName;
    while (adverts.AreViewCriteriaMet(zone)) {
        if (!co_await ModalDialog_GenericConfirmation::Ask({.title = "TX_DIALOG_CardReward_AdTitle",
                                                            .prompts = {TextManager::GetHasMessage(key + "_Alt") ? key + "_Alt" : key},
                                                            .negativePrompt = "TX_DIALOG_CardReward_AdSkip",
                                                            .purchaseCommodity = std::string(XUIPurchaseButton::viewAd),
                                                            .fader = DialogBasePayload::FaderType::Dark,
                                                            .layout = ModalDialog_GenericConfirmation::Layout::Purchase}))
            co_return;
        if (const auto more = co_await adverts.Play(zone, nullptr)) {
            const bool isOnce = zone == AdManager::Zone::PvPChestExtra || zone == AdManager::Zone::SupplyChestExtra;
            co_await ShowRewards({.packs = {{"1", GetVeryRawRewardsList(*more)}}, .pack = pack, .advertZone = isOnce ? "" : zoneName});
            co_return;
        }
    }
}

} // namespace

Task<> ShowRewards(CardRewards rewards)
{
    const MetagameUIManager::CommodityUpdateBlock noCounting; // The player hasn't seen them yet.
    showingRewards->Broadcast("showingRewards");
    CardItemGroups groups = BuildCardItems(rewards.packs, rewards.pack.mergeDuplicates);
    ModalDialog_NewItem::Payload newItems{.cardList = std::move(groups.newCards),
                                          .showEquipButton = MenuController::GetMode() != MenuModes::inGame};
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
         .bragText = rewards.bragText,
         .onVisible = rewards.onVisible,
         .onAllTurned = Bind([showing, newItems] { *showing = World::StartTask(ModalDialog_NewItem::Present(newItems)); })},
        {.fader = DialogBasePayload::FaderType::None, .ignoreBackgroundClick = true});
    co_await *showing;
    if (!rewards.advertZone.empty())
        co_await OfferMore(rewards.advertZone, rewards.pack);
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
        return;
    }
    if (const std::optional<MetaCard> card = CardDefinitionManager::DummyCardFromFriendlyID(data.cardID))
        CardPreview::Show(
            {.card = std::make_shared<const MetaCard>(*card), .cardCount = data.cardCount, .cardCountAsString = data.cardCountAsString});
}
