/*
 * Shows why a region is still closed, and offers to sell it if it is the next one. Show stores the
 * region's index and fills the texts, then ShowPurchase fills the offer. Both ShowPurchase and
 * Purchase ask FindPurchase, which decides from the tuning constants, the tutorial, the profile
 * and the purchase item whether there is an offer at all. Purchase is a coroutine: it waits for
 * the request, then for the display of the rewards, and only then tells the MissionManager of the
 * new region.
 */
#include "frontend/map/XUIPanelMissionSelectRegionLocked.h"

#include "cards/CardDefinitionManager.h"
#include "cards/FriendlyIDData.h"
#include "cards/PurchaseItem.h"
#include "cards/kinds/BulletSkinCardDefinition.h"
#include "cards/kinds/PerkCardDefinition.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/kinds/WeaponSkinCardDefinition.h"
#include "frontend/cards/CardDialogs.h"
#include "frontend/cards/Obtain.h"
#include "frontend/cards/XUIMiniCard.h"
#include "frontend/tutorial/TutorialManager.h"
#include "missions/data/MissionManager.h"
#include "player/CardRequests.h"
#include "player/ProfileManager.h"
#include "ui/shell/XUIPurchaseButton.h"

#include "frontend/map/ModalDialog_RegionCardUnlocks.h"
#include "tuning/MetaConsts.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/TextTokens.h"
#include "ui/widgets/XUIButtonHelper.h"

using enum UIElement::VisibilityType;

namespace
{

// It holds copies of the strings, so Purchase can keep it across its waits without pointing into
// the purchase item.
struct RegionPurchase {
    std::string id;
    std::string cost;
    std::string reward;      ///< a card that comes with it
    std::int32_t region = 0; ///< by the number of the campaign
};

/// Whether others than perks, weapons and skins come with it doesn't matter.
bool IsShownReward(const std::string& id)
{
    // Only the part before the colon names the card: "abc:5" looks up "abc". Without a colon, find
    // returns npos and the whole id is used.
    const CardDefinition* definition = CardDefinitionManager::CardDefinition(id.substr(0, id.find(':')));
    return definition &&
           (dynamic_cast<const BulletSkinCardDefinition*>(definition) || dynamic_cast<const PerkCardDefinition*>(definition) ||
            dynamic_cast<const WeaponCardDefinition*>(definition) || dynamic_cast<const WeaponSkinCardDefinition*>(definition));
}

/// Nothing if the region isn't the next one, or not for sale.
std::optional<RegionPurchase> FindPurchase(int regionIndex)
{
    // All three must hold: the constant says "buy", the "starBar" tutorial is complete, and the
    // region directly follows the highest unlocked one. If that is 2, only index 3 passes.
    if (MetaConstsManager::metaConsts->exp27Data.Value() != "buy" || !TutorialManager::Instance()->IsComplete("starBar") ||
        regionIndex != ProfileManager::Instance()->MaxUnlockedRegion() + 1)
        return std::nullopt;
    const auto campaign = MissionManager::Instance()->GetCampaignRegionHighestLE(regionIndex);
    const PurchaseItem* item = campaign ? MetaPurchaseManager::GetPurchaseItem(campaign->unlockPurchaseID) : nullptr;
    // Without an item this is an empty iterator that belongs to no list. The next condition
    // therefore has to test the item first, before it compares with the end of the item's list.
    const auto reward = item ? std::ranges::find_if(item->items, &IsShownReward) : std::vector<std::string>::const_iterator();
    // An item without a price, or without a card that can be shown as its reward, makes no offer.
    // Past this point the reward can be dereferenced.
    if (!item || item->Commodity().empty() || reward == item->items.end())
        return std::nullopt;
    return RegionPurchase{item->id, std::string(item->Commodity()), *reward, static_cast<std::int32_t>(campaign->region)};
}

} // namespace

void XUIPanelMissionSelectRegionLocked::WhenBound()
{
    // Bound once for all regions: Purchase reads regionIndex when it is clicked, so Show needn't
    // bind it again.
    buttonPurchase->onClick = Bind(this, [](XUIPanelMissionSelectRegionLocked& self) { self.StartRoutine(self.Purchase()); });
}

void XUIPanelMissionSelectRegionLocked::Show(const std::string& regionID, int newIndex)
{
    // This has to be set before the texts and ShowPurchase, which read the member.
    regionIndex = newIndex;
    const auto getRegion = [](int number) { return TextManager::Msg("TX_MISSION_Region", {{"<VALUE>", FormatNumber(number)}}); };
    const auto getText = [&](const std::string& key) {
        // The index counts from 0 and the shown numbers from 1, so the index itself is the number
        // of the region before. For index 3 the texts name regions 3 and 4.
        return TextManager::Msg(key, {{"<PREVREGION>", getRegion(regionIndex)},
                                      {"<REGION>", getRegion(regionIndex + 1)},
                                      {"<LOCATION>", TextManager::Msg(fmt::format("TX_MISSION_{}_Location", regionID))}});
    };
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    const std::string story = fmt::format("TX_MISSION_RegionLocked_Zone{}_Prompt", regionIndex);
    // The story's key takes the index as it is, not the shown number. A region without such a text
    // has the block collapsed, so it takes no room.
    const bool hasStory = TextManager::GetHasMessage(story);
    uiTextBlockStory->SetText(hasStory ? getText(story) : "");
    uiTextBlockStory->SetVisibility(hasStory ? Visible : Collapsed);
    // The order matters: a region beyond the last playable one is announced as coming soon, even
    // if the constant says "open".
    uiTextBlockPrompt->SetText(getText(consts.uiMissionMaxPlayableRegion < regionIndex ? "TX_MISSION_ComingSoon_Prompt"
                                       : consts.exp19Data.Value() == "open"            ? "TX_MISSION_RegionLocked_PromptOpen"
                                                                                       : "TX_MISSION_RegionLocked_Prompt"));
    buttonPerks->SetVisibility(ModalDialog_RegionCardUnlocks::GetRegionLockedCards(regionIndex).IsEmpty() ? Collapsed : Visible);
    // The callback keeps its own copy of the index and doesn't need the panel.
    buttonPerks->WhenClicked(Bind([newIndex] { ModalDialog_RegionCardUnlocks::Show(newIndex); }));
    ShowPurchase();
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(Visible);
}

void XUIPanelMissionSelectRegionLocked::ShowPurchase()
{
    const std::optional<RegionPurchase> purchase = FindPurchase(regionIndex);
    uiElementPurchase->SetVisibility(purchase ? Visible : Collapsed);
    if (!purchase)
        return;
    const std::string number = FormatNumber(regionIndex + 1);
    // An owned reward doesn't end the offer. The region can still be bought, but the card is
    // collapsed and the info text is the one without a reward.
    const bool isOwned = ProfileManager::Instance()->HasCard(CardStore::TrimFriendly(purchase->reward));
    uiTextBlockPurchaseTitle->SetText(TextManager::Msg("TX_MISSION_RegionLocked_Purchase_Title", {{"<VALUE>", number}}));
    uiTextBlockPurchaseInfo->SetText(TextManager::Msg(
        isOwned ? "TX_MISSION_RegionLocked_Purchase_InfoNoReward" : "TX_MISSION_RegionLocked_Purchase_Info", {{"<VALUE>", number}}));
    miniCardPurchaseReward->GetSceneObject().RequireComponent<UIElement>().SetVisibility(isOwned ? Collapsed : Visible);
    miniCardPurchaseReward->Populate(FriendlyIDData(purchase->reward));
    miniCardPurchaseReward->HideCount();
    miniCardPurchaseReward->HideFooter();
    miniCardPurchaseReward->HideOverlay();
    const std::string prompt = TextManager::Msg("TX_MISSION_RegionLocked_Purchase_Prompt");
    // Both parts are views into prompt, which therefore has to be a variable that outlives them.
    // If the text has no "<ZONE>", both are empty and only the region's name shows.
    const auto [before, after] = SplitTextsAroundToken(prompt, "<ZONE>").value_or(std::pair<std::string_view, std::string_view>());
    uiTextBlockPurchasePromptPre->SetText(std::string(before));
    uiTextBlockPurchaseZone->SetText(TextManager::Msg("TX_MISSION_Region_ShortSingle", {{"<MIN>", number}}));
    uiTextBlockPurchasePromptPost->SetText(std::string(after));
    buttonPurchase->Show({.cost = purchase->cost});
}

Task<> XUIPanelMissionSelectRegionLocked::Purchase()
{
    // Looked up again, since the offer may have changed after it was drawn. If it is gone, nothing
    // is requested.
    const std::optional<RegionPurchase> purchase = FindPurchase(regionIndex);
    if (!purchase)
        co_return;
    // The request has its own copy of the id. The region is reported by its shown number, so index
    // 3 is level 4.
    const auto rewards = co_await Obtain({.request = Bind([id = purchase->id] { return RequestPurchaseItem(id); }),
                                          .spent = {.purchase = "purchaseRegionUnlock",
                                                    .quantityPurchased = 1,
                                                    .context = DescribeTouch(*buttonPurchase),
                                                    .itemLevel = regionIndex + 1}});
    // Without rewards it ends here, and newRegion stays as it was.
    if (!rewards)
        co_return;
    co_await ShowRewards({.packs = *rewards, .pack = {.mergeDuplicates = true}, .bragText = "TX_CARTELMESSAGE_Brag_RegionPurchase"});
    // Set after the wait above, so the map gets its new region only when the rewards have been
    // shown.
    MissionManager::Instance()->newRegion = purchase->region; // The map goes there.
}

void XUIPanelMissionSelectRegionLocked::Hide()
{
    // Hidden, not Collapsed: the panel keeps its place in the layout.
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(Hidden);
}

#include "frontend/map/XUIPanelMissionSelectRegionLocked.described.h"
