/*
 * Takes the player through a level-up: shows the level and its rewards, waits until he wants them,
 * asks the server and then shows what came. TakeLevels drives it all as one coroutine, while the
 * dialog's buttons and its back button merely set the wish that TakeLevels awaits. A failed
 * request leaves the dialog open, so he can try again or leave. The dialog may be destroyed during
 * a wait, so each part that goes on using it afterwards tests its reference first.
 */
#include "frontend/rewards/ModalDialog_LevelUp.h"

#include "analytics/AnalyticsDataManager.h"
#include "cards/CardDefinitionManager.h"
#include "cards/HeroExperience.h"
#include "cards/MissionWords.h"
#include "cards/kinds/HeroCardDefinition.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/loadouts/EquippedWeapons.h"
#include "core/EnumHelper.h"
#include "engine/World.h"
#include "frontend/cards/CardDialogs.h"
#include "frontend/cards/Obtain.h"
#include "frontend/friends/FriendManager.h"
#include "frontend/store/AdManager.h"
#include "player/CardRequests.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/NamesAndIcons.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

ExtractedRewards GetLevelRewards()
{
    const HeroCardDefinition* level = GetHeroCardDefinition();
    return level ? ExtractRewards(level->levelUpReward) : ExtractedRewards();
}

CardLayout::PackType GetPackType(const ExtractedRewards& rewards)
{
    // A pack name that isn't among the enum's values counts as the gold level-up pack, so both the
    // summary and the reward screen have a pack to show.
    return EnumHelper::EnumValue<CardLayout::PackType>(rewards.cardPack).value_or(CardLayout::PackType::Cardpack_Level_Up_Gold);
}

/// The pack, or else all commodities.
std::string Summarise(const ExtractedRewards& rewards)
{
    constexpr std::array<std::string_view, 4> counted{"commodityScanner", "commoditySlowMo", "commoditySupercharge",
                                                      "commodityArmorPierce"};

    // Cards take precedence: with even one card the commodities aren't listed. With neither cards
    // nor commodities the text is empty.
    if (rewards.cardCount > 0)
        return fmt::format("<?{}>", CardLayoutPackSetup::GetSpriteForPackType(GetPackType(rewards)));
    std::string summary;
    for (const auto& [commodity, range] : rewards.commodities) {
        const std::string amount = FormatNumber(range.min);
        const bool isCounted = std::ranges::find(counted, commodity) != counted.end();
        // The gap goes before each entry but the first. The four counted kinds put their amount
        // through a translated count text, the others show the plain number.
        summary += fmt::format("{}<?{}> {}", summary.empty() ? "" : "    ", GetCommodityAtlasSprite(commodity),
                               isCounted ? TextManager::Msg("TX_MINICARD_Count", {{"<VALUE>", amount}}) : amount);
    }
    return summary;
}

/// Advertisers are told of the highest of these levels that he has reached by this.
Task<> ReportLevels(std::int32_t before, std::int32_t now)
{
    // Goes from the highest down and stops at the first match, so one event is sent at most. From
    // level 8 to 21, 30 fails, 20 matches and is reported, and 10 is never looked at.
    for (const std::int32_t level : {30, 20, 10})
        if (before < level && level <= now) {
            if (const auto request = AnalyticsDataManager::UpdateUACEvents({fmt::format("PlayerLevel{}", level)}))
                co_await Replied(request); // Nothing depends on it. Otherwise they know already.
            co_return;
        }
}

/// Where he has none of that type, or one that only the game gives him.
void EquipNewWeapons(const RewardTable& rewards)
{
    constexpr std::string_view loadout = MissionWords::storyMissionType;

    bool hasChanged = false;
    // Rewards that aren't weapons have no weapon definition and are passed over. Slots that hold a
    // weapon shown in the menu stay as the player chose them.
    for (const std::string& reward : GetVeryRawRewardsList(rewards)) {
        const auto* weapon = CardDefinitionManager::CardDefinition<WeaponCardDefinition>(CardStore::TrimFriendly(reward));
        if (!weapon)
            continue;
        const auto* equipped =
            CardDefinitionManager::CardDefinition<WeaponCardDefinition>(GetEquippedLocalWeaponByType(loadout, weapon->weaponType));
        if (equipped && !equipped->hideInMenu)
            continue;
        EquipWeaponLocal(loadout, weapon->weaponType, weapon->friendlyID);
        hasChanged = true;
    }
    // Committed once after the loop, however many slots have changed, and not at all if none has.
    if (hasChanged)
        CommitLocalEquippedWeaponsToProfile();
}

} // namespace

void ModalDialog_LevelUp::WhenBound()
{
    buttonCollect->WhenClicked(Bind(this, [](ModalDialog_LevelUp& self) {
        if (self.IsBusy()) // It couldn't close yet.
            return;
        // Collecting while the advert is on offer counts as declining it. After a watched advert
        // the button is collapsed, so a second try at collecting isn't noted as a refusal.
        if (self.buttonAdvert->GetSceneObject().RequireComponent<UIElement>().GetVisibility() == UIElement::VisibilityType::Visible)
            AdManager::Instance()->NoteRefusal();
        self.wish.Set(true);
    }));
    buttonAdvert->onClick = Bind(this, [](ModalDialog_LevelUp& self) { self.StartRoutine(self.Watch()); });
}

void ModalDialog_LevelUp::Populate()
{
    uiTextBlockLevel->SetText(FormatNumber(GetHeroLevel()));
    uiTextBlockRewards->SetText(Summarise(GetLevelRewards()));
    buttonAdvert->ShowText(TextManager::Msg("TX_DIALOG_LevelUp_Film"), XUIPurchaseButton::viewAd);
    const AdManager& adverts = *AdManager::Instance();
    ShowAdvert(adverts.AreViewCriteriaMet(AdManager::Zone::DoublePlayerLevelUpRewards) && !adverts.HasJustRefused());
}

void ModalDialog_LevelUp::ShowAdvert(bool isOffered)
{
    buttonAdvert->SetVisibility(isOffered ? UIElement::VisibilityType::Visible : UIElement::VisibilityType::Collapsed);
}

Task<> ModalDialog_LevelUp::Watch()
{
    // The advert can outlast the dialog, so this reference is tested after the wait, before any
    // member is touched.
    const Ref<ModalDialog_LevelUp> self = this;
    // The collect button is disabled while an advert plays or a level is being requested, so its
    // state also keeps a second advert from starting in that time.
    if (IsBusy() || !buttonCollect->IsEnabled())
        co_return;
    buttonCollect->EnableButton(false);
    const auto got = co_await AdManager::Instance()->Play(AdManager::Zone::DoublePlayerLevelUpRewards,
                                                          &buttonAdvert->GetSceneObject().RequireComponent<UIElement>());
    if (!self)
        co_return;
    buttonCollect->EnableButton(true);
    if (!got)
        co_return;
    // Must be set before the wish, since TakeLevels reads it for the request once the wish wakes
    // it. An advert that brought nothing leaves both buttons usable.
    isDoubled = true;
    ShowAdvert(false);
    wish.Set(true);
}

void ModalDialog_LevelUp::OnAndroidBackButton()
{
    if (IsBusy()) // It couldn't close yet.
        return;
    // Before any failure, going back means collecting: the wish becomes true and the dialog stays.
    // After a failure it becomes false, which ends TakeLevels, and the dialog closes without the
    // level.
    wish.Set(!canLeave);
    if (canLeave)
        HideI();
}

TaskSource<bool> ModalDialog_LevelUp::AwaitWish()
{
    buttonCollect->EnableButton(true);
    // Each round waits on a new source, so the wish that led to a failed request doesn't answer
    // for the next try.
    return wish = {};
}

Task<> ModalDialog_LevelUp::TakeLevels()
{
    const Ref<ModalDialog_LevelUp> dialog = Show<ModalDialog_LevelUp>(&UIPrefabContainer::prefabDialogLevelUp, {});
    if (!dialog)
        co_return;
    // Fixed before the level is requested, so the reward screen opens the pack that belongs to the
    // rewards announced here, whatever the hero's definition is afterwards.
    const CardLayoutPackSetup pack{.packType = GetPackType(GetLevelRewards()), .mergeDuplicates = true, .fastTrackEnabled = true};
    std::optional<RewardTable> rewards;
    while (!rewards) {
        if (!dialog || !co_await dialog->AwaitWish())
            co_return;
        // Read anew on each try, as the levels due may have changed since the last one. With none
        // left there is nothing to request.
        const std::optional<LevelUpInfo> info = GetLevelUpInfo();
        if (!info || info->levelsToUpgrade <= 0) {
            dialog->HideI();
            co_return;
        }
        dialog->buttonCollect->EnableButton(false);
        co_await FriendManager::UseInvite(info->currentLevel, info->currentLevel + info->levelsToUpgrade);
        if (!dialog)
            co_return;
        rewards = co_await Obtain({.request = Bind([info] { return RequestLevelUp(info->heroCard->iID, info->levelsToUpgrade, true); }),
                                   .received = {.adBoosted = dialog->isDoubled, .reason = "playerLevelUp"}});
        if (rewards) {
            // Runs as a task of its own, so the rewards don't wait for the report.
            World::StartTask(ReportLevels(info->currentLevel, info->currentLevel + info->levelsToUpgrade));
        } else if (dialog) {
            // From now on he may leave without the level. The loop goes back to AwaitWish, which
            // enables the collect button for another try.
            dialog->canLeave = true;
            dialog->uiButtonHeaderClose->SetVisibility(UIElement::VisibilityType::Visible);
        }
    }
    // Comes before the test of the dialog, because the rewards are his even if the dialog has gone
    // in the meantime.
    EquipNewWeapons(*rewards);
    if (!dialog)
        co_return;
    co_await ShowRewards({.packs = InOneChest(*rewards),
                          .pack = pack,
                          .bragText = "TX_CARTELMESSAGE_Brag_PlayerLevelUp",
                          .onVisible = Bind(dialog.Get(), [](ModalDialog_LevelUp& self) { self.HideI(); })});
    if (dialog)
        dialog->HideI(); // The rewards couldn't be shown.
}

#include "frontend/rewards/ModalDialog_LevelUp.described.h"
