/*
 * Decides what the player can do with the weapon in view: equip it, start the mission, buy it, or
 * go to its skins, its copies or a better weapon. Fill first tests the mission's demand, and the
 * equip button and the prices follow from that. What each button will do is stored with its label,
 * in startsMission, betterWeapon, purchaseIDs, way and hint, and the click handlers act on these.
 * A purchase runs as a coroutine that looks for the screen again after each wait, then hands over
 * to the dialog for the new card.
 */
#include "frontend/armory/XUIArmoryWeaponOptions.h"

#include "cards/PurchaseItem.h"
#include "cards/ThemeManager.h"
#include "cards/VIPManager.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/loadouts/EquippedWeapons.h"
#include "core/EnumHelper.h"
#include "engine/World.h"
#include "flow/LessonServices.h"
#include "flow/menus/MenuController.h"
#include "frontend/armory/BestWeapon.h"
#include "frontend/armory/MenuMode_Armory.h"
#include "frontend/armory/Shortfall.h"
#include "frontend/armory/XUIArmoryNewWeapon.h"
#include "frontend/armory/XUIMissionWeaponDuplicateMode.h"
#include "frontend/armory/XUIMissionWeaponSkinMode.h"
#include "frontend/armory/XUIPanelArmory.h"
#include "frontend/cards/Obtain.h"
#include "frontend/rewards/ModalDialog_NewItem.h"
#include "frontend/store/offers/InterstitialOfferManager.h"
#include "frontend/tutorial/TutorialManager.h"
#include "missions/data/MissionWeaponSpec.h"
#include "player/CardRequests.h"
#include "player/ProfileManager.h"
#include "ui/render/UIAtlas.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/Colours.h"
#include "ui/shell/ShopServices.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/shell/dialogs/ModalDialog_ToolTip.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "world/weapons/WeaponSpecTests.h"

using enum UIElement::VisibilityType;

namespace
{

UIElement& GetElement(const Component& widget)
{
    return widget.GetSceneObject().RequireComponent<UIElement>();
}

} // namespace

void XUIArmoryWeaponOptions::WhenBound()
{
    buttonSwapRegionWeapon->WhenClicked(Bind<&XUIArmoryWeaponOptions::OnClickSwapRegionWeapon>(this));
    buttonEquip->WhenClicked(Bind<&XUIArmoryWeaponOptions::OnClickEquip>(this));
    buttonWeaponSkinMode->WhenClicked(Bind([] { GetScreen().ShowPanel(ArmoryPanel::Skins); }));
    buttonWeaponDuplicateMode->WhenClicked(Bind([] { GetScreen().ShowPanel(ArmoryPanel::Copies); }));
    for (std::size_t i = 0; i < buttonPurchase.size(); ++i) {
        // The index is captured by value, so one handler serves all purchase buttons and finds its
        // item in purchaseIDs at the time of the click.
        buttonPurchase[i]->onClick = Bind(this, [i](XUIArmoryWeaponOptions& self) { self.OnClickPurchase(i); });
        buttonPurchase[i]->onCancel = Bind(this, [i](XUIArmoryWeaponOptions& self) {
            const PurchaseItem* item = MetaPurchaseManager::GetPurchaseItem(self.purchaseIDs.at(i));
            // The shortfall is only reported if the item is still known and the screen is still
            // there.
            if (const MenuMode_Armory* screen = item ? MenuMode_Armory::GetInstance() : nullptr)
                ReportShortfall(screen->GetView().weapon->friendlyID, item->Commodity());
        });
    }
}

// ---- What it shows

void XUIArmoryWeaponOptions::Fill(const ArmoryView& view)
{
    const WeaponCardDefinition& weapon = *view.weapon;
    // This must come first, as it sets the element whose visibility the next line reads.
    const bool isGoodEnough = ShowDemand(view);
    const bool canBeGoodEnough = uiElementWrongRegion->GetVisibility() != Visible;
    ShowRarity(weapon);
    ShowEquip(view, isGoodEnough);
    // There is nothing to sell if he has the weapon, or if no upgrade would make it fit for this
    // mission.
    if (view.isOwned || !canBeGoodEnough)
        HidePrices();
    else
        ShowPrices(weapon);

    // An owned weapon counts as one without a theme, so the medal is only seen on those he could
    // still get.
    const auto theme = view.isOwned ? ThemeManager::Theme::Unknown : ThemeManager::GetWeaponTheme(weapon);
    uiImageTheme->SetVisibility(theme == ThemeManager::Theme::Unknown ? Collapsed : Visible);
    if (const std::string sprite(ThemeManager::GetAtlasSprite_Medal(theme)); !sprite.empty()) {
        uiImageTheme->SetAtlas(UIAtlas::FindWithSprite(sprite));
        uiImageTheme->SetAtlasSprite(sprite);
    }
    XUIMissionWeaponSkinMode::PopulateModeButton(&weapon, *uiElementWeaponSkinMode, *buttonWeaponSkinMode, *uiTextBlockWeaponSkinModeTag);
    if (view.isOwned)
        XUIMissionWeaponDuplicateMode::PopulateModeButton(weapon, *uiElementWeaponDuplicateMode, *buttonWeaponDuplicateMode,
                                                          *uiTextBlockWeaponDuplicateModeTag);
    else
        uiElementWeaponDuplicateMode->SetVisibility(Collapsed);
    // This comes after both mode buttons were populated, which could otherwise show them again.
    if (!LessonServices::lessonValue("hideOtherWeapons").empty()) { // Nothing is to lead him away from the lesson's weapon.
        uiElementWeaponSkinMode->SetVisibility(Collapsed);
        uiElementWeaponDuplicateMode->SetVisibility(Collapsed);
    }
}

void XUIArmoryWeaponOptions::ShowRarity(const WeaponCardDefinition& weapon) const
{
    const CardRarity rarity = XUIPanelArmory::GetRarity(weapon);
    // An unknown rarity has no text of its own, so the label is emptied rather than left with that
    // of the last weapon.
    uiTextBlockRarity->SetText(rarity == CardRarity::Unknown ? ""
                                                             : TextManager::Msg(fmt::format("TX_RARITY_{}", EnumHelper::EnumName(rarity))));
    uiTextBlockRarity->SetFontColour(GetRarityColourText(rarity));
    uiBorderRarity->SetVertexColour(GetRarityColour(rarity));
}

// Returns whether the weapon will do as it is, which is also true where nothing is demanded. If it
// fails, either no upgrade can help and the wrong-region notice comes up, or it can be upgraded,
// which is only pointed out to an owner. Fill tells these two failures apart by the notice.
bool XUIArmoryWeaponOptions::ShowDemand(const ArmoryView& view)
{
    // Both notices go first, so that the early returns leave none behind from the last weapon.
    uiElementNeedsUpgrading->SetVisibility(Collapsed);
    uiElementWrongRegion->SetVisibility(Collapsed);
    const auto required = GetScreen().GetRequiredStats();
    if (!required || !GetScreen().IsCampaign())
        return true;
    const std::string& type = GetScreen().GetMissionType();
    const WeaponSpecResult result = TestWeaponSpec(view.weapon->friendlyID, *required, type);
    if (result.passed)
        return true;
    // CountUpgrades answers with cannotUpgrade or more if upgrades can't meet the demand, so this
    // is a limit and not a number of steps to show.
    if (CountUpgrades(view.weapon->friendlyID, *required, result.fails, type) >= cannotUpgrade)
        ShowWrongRegion(*required, std::ranges::count(result.fails, WeaponStatID::Zone) > 0);
    else if (view.isOwned)
        uiElementNeedsUpgrading->SetVisibility(Visible);
    return false;
}

void XUIArmoryWeaponOptions::ShowWrongRegion(const MissionWeaponSpec& required, bool isOtherRegion)
{
    uiElementWrongRegion->SetVisibility(Visible);
    // If the zone is among the failed stats, the required region is named. Otherwise the text only
    // says that upgrading can't help.
    uiTextBlockWrongRegionNumber->SetText(
        isOtherRegion ? TextManager::Msg("TX_MISSION_Region_ShortSingle", {{"<MIN>", FormatNumber(required.region)}})
                      : TextManager::Msg("TX_MISSION_CantUpgrade"));
    uiTextBlockWrongRegionText->SetText(isOtherRegion ? TextManager::Msg("TX_MISSION_GunRequired") : "");
    const std::string& shown = GetScreen().GetView().weapon->friendlyID;
    // The search may come back with the weapon in view, which means there is none better to swap
    // to, and the button goes. The result is kept for the click.
    betterWeapon = FindBestWeapon(shown, required, GetScreen().GetMissionType());
    buttonSwapRegionWeapon->SetVisibility(betterWeapon == shown ? Collapsed : Visible);
}

/// Phones may end a program that the player has left.
void XUIArmoryWeaponOptions::WhenPaused(bool paused)
{
    // The choice of weapons is held locally until it's committed, so it's saved while there is
    // still time.
    if (paused && MenuMode_Armory::GetInstance())
        CommitLocalEquippedWeaponsToProfile();
}

void XUIArmoryWeaponOptions::OnClickSwapRegionWeapon()
{
    GetScreen().ShowWeapon(betterWeapon);
}

// ---- Taking it along

void XUIArmoryWeaponOptions::ShowEquip(const ArmoryView& view, bool isGoodEnough)
{
    const MenuMode_Armory& screen = GetScreen();
    // A campaign mission that was opened with an ending is behind him, so there is nothing left to
    // equip the weapon for.
    const bool isMissionOver =
        screen.IsCampaign() && screen.GetRequiredStats() && screen.GetRequest().ending != ArmoryRequest::Ending::None;
    const bool isOffered = view.isOwned && isGoodEnough && !isMissionOver && !screen.GetMissionType().empty();
    buttonEquip->SetVisibility(isOffered ? Visible : Collapsed);
    if (!isOffered)
        return;
    const bool isEquipped = screen.GetEquippedWeapon() == view.weapon->friendlyID;
    // Kept for OnClickEquip, so that the click does what the label says. An equipped weapon starts
    // the mission if that's possible, or else gives a disabled button that says so; one that isn't
    // equipped can be equipped.
    startsMission = isEquipped && screen.CanStartMission();
    buttonEquip->SetText(TextManager::Msg(startsMission ? "TX_WEAPONCRITERIA_ButtonText_StartMission"
                                          : isEquipped  ? "TX_WeaponPurchase_Equipped"
                                                        : "TX_WeaponPurchase_Equip"));
    buttonEquip->EnableButton(startsMission || !isEquipped);
}

void XUIArmoryWeaponOptions::OnClickEquip()
{
    if (startsMission)
        GetScreen().StartMission();
    else
        GetScreen().Equip();
}

// ---- Buying it

void XUIArmoryWeaponOptions::HidePrices()
{
    // Besides hiding the buttons it forgets their items and the way, so nothing of an earlier
    // weapon can be bought. ShowPrice and ShowWay rely on this clean start.
    uiTextBlockPurchaseTag->SetVisibility(Collapsed);
    for (XUIPurchaseButton* button : buttonPurchase)
        GetElement(*button).SetVisibility(Collapsed);
    purchaseIDs = {};
    way = {};
}

void XUIArmoryWeaponOptions::ShowPrices(const WeaponCardDefinition& weapon)
{
    HidePrices();
    hint.clear();
    uiTextBlockPurchaseTag->SetVisibility(Visible);
    uiTextBlockPurchaseTag->SetText(weapon.vip ? VIPManager::GetVersionedUIText("TX_WeaponPurchase_vip")
                                               : TextManager::Msg("TX_WeaponPurchase"));
    const VIPManager& vip = *VIPManager::Instance();
    // A VIP weapon while VIP is enabled, but the player doesn't get its weapons. The first price
    // is then left out, and its button leads to the VIP offer. The second price may still stand
    // beside it.
    const bool isForOthers = weapon.vip && !vip.GetVIPWeapons(false) && vip.GetIsEnabled();
    const bool hasFirst = !isForOthers && ShowPrice(0, weapon.purchaseID);
    const bool hasSecond = ShowPrice(1, weapon.purchaseID2);
    if (isForOthers) {
        ShowWay("TX_GENERIC_GOELITE", Bind([] { ShopServices::openVIPOffer(); }));
        return;
    }
    // Without a first price, a pack that is on now takes the first button. The ID is copied into
    // the callback, which runs long after this method has returned.
    if (!hasFirst && CardEventManager::Instance()->Find(weapon.gachaID)) {
        ShowWay("TX_WeaponPurchase_Pack", Bind([id = weapon.gachaID] { World::StartTask(SellPack(id)); }));
        return;
    }
    // A first price is enough. A second one is enough only for a weapon that also belongs to a
    // pack; otherwise the first button goes on to say why it has no price.
    if (hasFirst || (hasSecond && !weapon.gachaID.empty()))
        return;
    // Sold out needs both: no pack and the definition's own word for it. A weapon with a pack that
    // isn't on now is therefore announced as coming soon.
    const bool isSoldOut = weapon.gachaID.empty() && weapon.GetShowNoPurchaseAsSoldOut();
    hint = isSoldOut ? "TX_WeaponPurchase_UnavailableHint" : "TX_WeaponPurchase_ComingSoonHint";
    buttonPurchase.front()->ShowText(TextManager::Msg(isSoldOut ? "TX_WeaponPurchase_Unavailable" : "TX_WeaponPurchase_ComingSoon"));
    GetElement(*buttonPurchase.front()).SetVisibility(Visible);
}

// Turns the first button from a price into a link. As OnClickPurchase looks at the way before the
// items, the action wins.
void XUIArmoryWeaponOptions::ShowWay(const char* text, Callback<void()> action)
{
    XUIPurchaseButton& button = *buttonPurchase.front();
    button.ShowText("");
    button.SetStyle("Button_Yellow", "", TextManager::Msg(text));
    GetElement(button).SetVisibility(Visible);
    way = std::move(action);
}

Task<> XUIArmoryWeaponOptions::SellPack(std::string id)
{
    co_await InterstitialOfferManager::ShowGacha(id);
    // He may have left while the offer was open, so the instance is asked for and may be null.
    if (MenuMode_Armory* screen = MenuMode_Armory::GetInstance())
        screen->MarkChanged(); // It may have been in it.
}

bool XUIArmoryWeaponOptions::ShowPrice(std::size_t index, const std::string& purchaseID)
{
    const PurchaseItem* item = MetaPurchaseManager::GetPurchaseItem(purchaseID);
    XUIPurchaseButton& button = *buttonPurchase.at(index);
    // If there is no such item, or the button can't show it, the ID stays empty as HidePrices left
    // it, and the caller can offer something else.
    if (!item || !button.Show({.cost = std::string(item->Commodity()), .item = GetScreen().GetView().weapon->friendlyID}))
        return false;
    purchaseIDs.at(index) = item->id;
    GetElement(button).SetVisibility(Visible);
    return true;
}

void XUIArmoryWeaponOptions::DoUpdate()
{
    const MenuMode_Armory& screen = GetScreen();
    auto& request = MenuController::RequestOf<ArmoryRequest>();
    // The request waits until the screen has come in, and is then used up whether or not the
    // button gets pressed.
    if (!request.purchaseAtOnce || screen.TransitionInActive())
        return;
    request.purchaseAtOnce = false; // Or he would buy whatever he looks at next.
    // Only for a first button with a price, and only while the weapon he came for is still in
    // view.
    if (!purchaseIDs.front().empty() && screen.GetView().weapon->friendlyID == screen.GetRequest().focusOnWeapon)
        buttonPurchase.front()->Press();
}

void XUIArmoryWeaponOptions::OnClickPurchase(std::size_t index)
{
    // The way comes first, then the item, then the hint. The action is copied, so it stays whole
    // even if a new Fill replaces the way while it runs.
    if (const Callback<void()> action = index == 0 ? way : Callback<void()>()) {
        action();
    } else if (const std::string& item = purchaseIDs.at(index); !item.empty()) {
        // A second click during a purchase does nothing, so the item isn't requested twice.
        if (!purchase.IsRunning())
            purchase = GetScreen().StartModeCoroutine(
                Purchase(GetScreen().GetView().weapon->friendlyID, item, DescribeTouch(*buttonPurchase.at(index))));
    } else if (!hint.empty()) {
        ModalDialog_ToolTip::Show({.uiFocus = &GetElement(*buttonPurchase.at(index)),
                                   .texts = {TextManager::Msg(hint)},
                                   .layout = ModalDialog_ToolTip::Layout::AboveItem});
    }
}

// The strings are taken by value, as the coroutine outlasts the click and purchaseIDs may be
// refilled while it waits.
Task<> XUIArmoryWeaponOptions::Purchase(std::string weaponID, std::string itemID, std::string context)
{
    const bool isLesson = !LessonServices::lessonValue("buyWeapon").empty(); // It may end with the purchase.
    const auto came =
        co_await Obtain({.request = Bind([itemID] { return RequestPurchaseItem(itemID); }),
                         .spent = {.purchase = "purchaseWeapon", .quantityPurchased = 1, .context = context, .weaponId = weaponID}});
    MenuMode_Armory* screen = MenuMode_Armory::GetInstance();
    // The rest is only for a purchase that came through, with the same weapon still in view.
    // Otherwise Equip would take along whatever he looks at now.
    if (!came || !screen || screen->GetView().weapon->friendlyID != weaponID)
        co_return;
    if (screen->GetRequest().equipAfterPurchase) {
        screen->Equip();
        CommitLocalEquippedWeaponsToProfile(); // He may end the game here.
    }
    // Started on its own, so this purchase ends here and doesn't count as running while the dialog
    // is open.
    World::StartTask(ShowNewWeapon(weaponID, isLesson));
}

Task<> XUIArmoryWeaponOptions::ShowNewWeapon(std::string weaponID, bool isLesson)
{
    // The dialog offers to equip the card only if the request hasn't had that done already.
    co_await ModalDialog_NewItem::Present({.cardList = {ProfileManager::Instance()->FindCard(weaponID)},
                                           .showEquipButton = !GetScreen().GetRequest().equipAfterPurchase,
                                           .missionType = GetScreen().GetMissionType()});
    MenuMode_Armory* screen = MenuMode_Armory::GetInstance();
    if (!screen || screen->GetView().weapon->friendlyID != weaponID)
        co_return;
    screen->MarkChanged(); // He may have taken it along.
    CommitLocalEquippedWeaponsToProfile();
    // Announced after the dialog has closed, or its three seconds would pass unseen behind it.
    screen->GetPanel<XUIArmoryNewWeapon>().Announce(weaponID);
    const TutorialManager* lessons = TutorialManager::NullableInstance();
    // The lesson comes first: it leads to the choice of where to go, even if the request wanted to
    // play at once. Starting right away also needs the tutorial manager, which may be null, and
    // its key for skipping the map.
    if (isLesson)
        screen->ShowAfterMission();
    else if (screen->GetRequest().playAfterPurchase && lessons && lessons->IsSkipMapKeySet())
        screen->StartMission(); // Others may want to upgrade it first, or to go back.
}

#include "frontend/armory/XUIArmoryWeaponOptions.described.h"
