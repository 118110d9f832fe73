/*
 * Fills the loadout page of the event screen: the panels for squad, weapon and perks, the raid
 * boss, the bonuses and the button that begins the mission. Show draws all of this from the
 * screen's present situation and stage, and needs a stage to be chosen. What changes something on
 * the page calls MarkChanged on the screen instead of drawing by itself. Three things are
 * remembered between calls: the weapon for which the panels were filled, the mission whose
 * download was begun, and the energy that is staked.
 */
#include "frontend/events/screen/EventLoadout.h"

#include "cards/loadouts/MissionBuffs.h"
#include "engine/Log.h"
#include "engine/Time.h"
#include "flow/sessions/GameSession.h"
#include "frontend/events/EventMissionManager.h"
#include "frontend/events/EventPhase.h"
#include "frontend/events/EventStandings.h"
#include "frontend/events/raid/RaidBossPanel.h"
#include "frontend/events/raid/RaidDamage.h"
#include "frontend/events/screen/EventBosses.h"
#include "frontend/events/screen/EventWeaponInfo.h"
#include "frontend/events/screen/LimitedPlaysPanel.h"
#include "frontend/events/screen/MenuMode_EventMission.h"
#include "frontend/events/screen/XUIButtonEventItem.h"
#include "frontend/events/screen/XUIOverkillBar.h"
#include "frontend/loadout/LoadoutPanels.h"
#include "frontend/loadout/XUIPanelLoadout_Characters.h"
#include "frontend/loadout/XUIPanelLoadout_Perks.h"
#include "frontend/loadout/XUIPanelLoadout_Stats.h"
#include "frontend/map/MissionRoad.h"
#include "frontend/raids/RaidSlots.h"
#include "frontend/store/packs/ModalDialog_CardPack.h"
#include "frontend/tutorial/TutorialManager.h"
#include "missions/play/MissionEvent.h"
#include "missions/play/MissionInstance.h"
#include "missions/play/WeaponCriteria.h"
#include "tuning/MetaConsts.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/NamesAndIcons.h"
#include "ui/shell/ShopServices.h"
#include "ui/shell/XUIDownloadButton.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/shell/dialogs/ModalDialog_ToolTip.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/options/XUIPanelEnergyCost.h"

using enum UIElement::VisibilityType;

namespace
{

/// That the player's weapon lacks for it. Each is asked by itself, as the rows don't tell what is required from what is suggested.
std::int64_t CountUpgrades(const MissionWeaponSpec* spec, std::string_view missionType)
{
    // Required is asked for even if the spec is the recommended one. Which spec the caller hands
    // in decides what the count means.
    CriteriaRows rows;
    BuildCriteriaPanelData(spec, CriteriaPanelData::State::Required, rows, missionType);
    std::int64_t count = 0;
    for (const CriteriaPanelData& row : rows)
        count += row.numUpgrades;
    return count;
}

} // namespace

void EventLoadout::Connect()
{
    // The mission is made whenever it is asked for, so that it has the stage and stake of that
    // moment and not those of Connect. It is null while no stage is chosen.
    elements.loadoutSquadAndWeaponUI->getDemands =
        Bind(this, [](EventLoadout& self) { return ArmoryRequest{.mission = self.MakeMission()}; });
    elements.overkillBarLoadout->onChanged = elements.limitedPlaysPanel->onChanged = Bind<&MenuMode_EventMission::MarkChanged>(&screen);
    elements.bonuses->onClick = Bind<&EventLoadout::OnClickBonus>(this);
    elements.buttonUpgrades->WhenClicked(Bind(this, [](EventLoadout& self) { self.screen.Do(self.ImproveWeapons()); }));
}

void EventLoadout::CleanUp()
{
    std::exchange(download, {}).Stop();
    // Must go together with the download: if the mission were still known, ShowAction would take
    // it for begun and not start it again.
    downloadMission.reset();
    // Empty means that nothing is filled, so that the next FillPanels fills the characters from
    // scratch, too.
    weaponType.clear();
    elements.buttonActionRight->Stop();
    for (XUIButtonEventItemMini* button : elements.eventItemUIsLoadout)
        button->CleanUp();
    elements.loadoutCharactersUI->CleanUp();
    elements.loadoutPerksUI->CleanUp();
    elements.raidBossPanel->CleanUp();
    elements.overkillBarLoadout->Show(nullptr);
    elements.limitedPlaysPanel->Show(nullptr);
}

// ---- What it shows

void EventLoadout::BeginPage()
{
    // No value means that no suggestion has been made on this page yet, and ShowUpgrades may start
    // its time. That isn't the same as 0 or less, which means that the time is over.
    suggestionTimeLeft.reset();
    elements.raidBossPanel->ShowPresent();
}

void EventLoadout::Update()
{
    // An empty optional compares as less than 0, so nothing is counted before a suggestion is
    // made. With 0.01 left and a frame of 0.02, the time falls to -0.01 and the screen is marked;
    // in the next frame the first test fails, so this happens once.
    if (suggestionTimeLeft > 0 && (*suggestionTimeLeft -= Time::unscaledDelta) <= 0)
        screen.MarkChanged();
}

void EventLoadout::ShowStages() const
{
    for (int i = 0; i < std::ssize(elements.eventItemUIsLoadout); ++i) {
        XUIButtonEventItemMini& button = *elements.eventItemUIsLoadout[static_cast<std::size_t>(i)];
        button.Show(DescribeStage(screen.GetSituation(), i));
        // While no stage is chosen none is highlighted, as an empty optional equals no index.
        button.ShowHighlighted(screen.GetStage() == i);
    }
}

void EventLoadout::Show()
{
    const EventSituation& situation = screen.GetSituation();
    FillPanels();
    elements.overkillBarLoadout->Show(situation.event);
    // Null in events other than raids, and also for a slot of a raid that has no boss. The
    // characters are then shown as usual.
    const RaidBoss* boss = situation.IsRaid() ? situation.GetBoss(*screen.GetStage()) : nullptr;
    elements.raidBossPanel->GetSceneObject().RequireComponent<UIElement>().SetVisibility(boss ? Visible : Collapsed);
    // The boss needs their room.
    elements.loadoutCharactersUI->GetSceneObject().RequireComponent<UIElement>().SetVisibility(boss ? Hidden : Visible);
    if (boss)
        elements.raidBossPanel->Show(situation, *screen.GetStage());
    elements.limitedPlaysPanel->Show(situation.event);
    ShowBonuses();
    ShowAction();
}

/// Only if he looks at them, and for another weapon than before.
void EventLoadout::FillPanels()
{
    // A stage that names no weapon is for a rifle. This is settled before the comparison, so that
    // going from such a stage to one that asks for "rifle" doesn't fill the panels again.
    const std::string asked = screen.GetSituation().GetWeaponType(*screen.GetStage()), newType = asked.empty() ? "rifle" : asked;
    if (newType == weaponType)
        return;
    const std::string missionType = screen.GetMissionType();
    InitialiseMissionPerks(missionType, newType);
    elements.loadoutPerksUI->Populate(missionType);
    elements.loadoutSquadAndWeaponUI->Populate(missionType, newType);
    elements.loadoutStatsUI->Populate(missionType, newType);
    // weaponType still holds the weapon from before, and empty means the first time: then the
    // characters are filled completely, and later only changed for the weapon. It may therefore be
    // set only after this.
    if (weaponType.empty())
        elements.loadoutCharactersUI->Populate(missionType, newType);
    else
        elements.loadoutCharactersUI->PopulateForWeapon(newType);
    weaponType = newType;
}

// ---- What he can win

void EventLoadout::ShowBonuses() const
{
    const EventSituation& situation = screen.GetSituation();
    const EventItem& event = *situation.event;
    const int stage = *screen.GetStage();
    const bool isOverkill = GetIsOverkillActive(event);
    // Nothing is passed for a bonus that the event doesn't have, so that it can be told from one
    // that merely adds 0 at present.
    const auto only = [](bool isThere, std::int64_t value) { return isThere ? std::optional(value) : std::nullopt; };
    if (situation.IsRaid()) {
        const std::string type = situation.GetWeaponType(stage);
        // A share that is left out below is 0 anyway: without overkill, or with limited plays, its
        // factor is 1 and its step equals the one before. The numbers shown therefore still add up
        // to the total.
        const RaidDamage damage = GetRaidDamage(event, type, GetStake());
        elements.bonuses->Show({.title = TextManager::Msg("TX_EVENTMISSION_RAIDBOSS_Info_YourDamage"),
                                .total = damage.GetTotal(),
                                .base = TextManager::Msg("TX_EVENTMISSION_Bonus_Weapon"),
                                .baseSprite = std::string(GetWeaponTypeSprite(type.empty() ? "rifle" : type)),
                                .baseValue = damage.weapon,
                                .weapon = std::nullopt,
                                .squad = damage.squad,
                                .perks = damage.perks,
                                .energy = only(!event.limitedPlay, damage.energy),
                                .overkill = only(isOverkill, damage.overkill)});
        return;
    }
    const KillMedalLimit limit = GetKillMedalsMax(event, stage, GetStake());
    elements.bonuses->Show({.title = TextManager::Msg("TX_EVENTMISSION_KILLCOUNT_Info_Most"),
                            .total = limit.GetTotal(),
                            .base = TextManager::Msg(fmt::format("TX_EVENTMISSION_BonusDifficulty_{}", stage)),
                            .baseSprite = event.GetTrackedCommodityAtlasSprite(false),
                            .baseValue = limit.base,
                            .weapon = limit.weapon + limit.weaponBonus,
                            .squad = limit.squad,
                            .perks = limit.perks,
                            .energy = only(!event.limitedPlay, limit.energy),
                            .overkill = only(isOverkill, limit.overkill)});
}

void EventLoadout::OnClickBonus(XUIEventBonuses::Number number, XUIButtonHelper& button)
{
    using enum XUIEventBonuses::Number;

    const EventSituation& situation = screen.GetSituation();
    // Both are dereferenced below, and a click may come while nothing is chosen.
    if (!situation.event || !screen.GetStage())
        return;
    const EventItem& event = *situation.event;
    const int stage = *screen.GetStage();
    const bool isRaid = situation.IsRaid();
    if (number == Damage) {
        ModalDialog_ToolTip::Show({.uiFocus = button.GetUI(),
                                   .texts = {TextManager::Msg("TX_EVENTMISSION_RAIDBOSS_ToolTip_YourDamage")},
                                   .layout = ModalDialog_ToolTip::Layout::AboveItem});
    } else if (number == Weapon) {
        screen.Do(ModalDialog_GenericConfirmation::Tell(
            isRaid ? "TX_EVENTMISSION_RAIDBOSS_WeaponInfoTitle" : "TX_EVENTMISSION_KILLCOUNT_WeaponIntoTitle",
            isRaid ? GetWeaponRaidBossInfo(event, situation.GetWeaponType(stage)) : GetWeaponKillCoinsInfo(event, stage)));
    } else {
        // Limit leads to packs with weapons, Squad to those with gear, and what is left to those
        // with perks. If the theme has no such packs, or they can't be found, the click does
        // nothing.
        const std::string id = number == Limit   ? ThemeManager::GetGachaID_Weapon(event.theme)
                               : number == Squad ? ThemeManager::GetGachaID_Gear(event.theme)
                                                 : ThemeManager::GetGachaID_Perk(event.theme);
        if (const auto packs = id.empty() ? std::nullopt : CardEventManager::Instance()->Find(id))
            screen.Do(SellPacks(*packs));
    }
}

Task<> EventLoadout::SellPacks(CardEventManager::EventDetails packs)
{
    co_await ModalDialog_CardPack::Sell(std::move(packs));
    Forget();
    screen.MarkChanged();
}

// ---- What he can do

void EventLoadout::ShowAction()
{
    const EventSituation& situation = screen.GetSituation();
    const EventItem& event = *situation.event;
    const int stage = *screen.GetStage();
    const RaidBoss* boss = situation.IsRaid() ? situation.GetBoss(stage) : nullptr;
    // At most one of isPlayed, isCollected and isForSale is true: a boss to be collected isn't
    // active, and a stage for sale is closed and not in a raid. None is true for a boss in
    // WaitingForResults, for example; the button then stays in sight but can't be pressed.
    const bool isOpen = situation.IsOpen(stage), isPlayed = situation.IsLive() && isOpen && (!boss || boss->state == RaidBossState::Active);
    const bool isCollected = boss && IsCollectable(*boss);
    const bool isForSale = situation.IsLive() && !situation.IsRaid() && !isOpen;

    std::string prompt = isForSale ? TextManager::Msg("TX_EVENTMISSION_MissionType_UnlockNow") : "";
    if (isCollected)
        prompt = boss->state == RaidBossState::Defeated_TokensToCollect
                     ? TextManager::Msg("TX_EVENTMISSION_RAIDBOSS_Info_RewardsPrompt", {{"<VALUE>", FormatNumber(boss->rewardTokens)}})
                     : TextManager::Msg("TX_EVENTMISSION_RAIDBOSS_Info_NextBoss");
    elements.uiTextBlockActionRightPrompt->SetText(prompt);
    elements.uiTextBlockActionRightPrompt->SetVisibility(prompt.empty() ? Collapsed : Visible);
    ShowStake(isPlayed);

    XUIButtonHelper& button = *elements.buttonActionRight->GetButton();
    button.SetVisibility(isForSale ? Hidden : Visible);
    // Collecting is possible even when the event is no longer live. Playing also needs a play that
    // is left, if their number is limited.
    button.EnableButton(isCollected || (isPlayed && (!event.limitedPlay || GetLimitedPlayState(event).current > 0)));
    if (isCollected)
        button.SetManagedText(boss->state == RaidBossState::Defeated_TokensToCollect ? "TX_GENERIC_COLLECT" : "TX_GENERIC_CONTINUE");
    else if (const EventMissionPlace mission = situation.GetMission(stage); downloadMission != mission) {
        // Noted before the download begins, so that the next Show of the same mission doesn't
        // begin another. While it runs, the branch below leaves the button's text alone;
        // afterwards it sets the text each time, as a collectable boss may have changed it.
        downloadMission = mission;
        // The old one is stopped first, since both would write to the same button.
        std::exchange(download, {}).Stop();
        download = screen.StartCoroutine(Download());
    } else if (!download.IsRunning()) {
        button.SetManagedText("TX_MISSIONINTRO_Button_Next");
    }
    if (isCollected && boss->state == RaidBossState::Defeated_TokensToCollect)
        TutorialManager::Instance()->TryStartTutorial("raidBossCollect");
    else
        TutorialManager::Instance()->CancelTutorial("raidBossCollect");

    // Show is only called for a stage that is for sale, and its answer decides, too, whether the
    // button appears.
    elements.buttonPurchaseRight->SetVisibility(
        isForSale && elements.buttonPurchaseRight->Show({.cost = GetStageCost(situation, stage)}) ? Visible : Hidden);
    // Stages are bought in order: stage 2 can be seen with its price, but not bought before stage
    // 1 is open.
    elements.buttonPurchaseRight->Enable(isForSale && situation.IsOpen(stage - 1) && !IsTooLateToBuy(event));
}

void EventLoadout::ShowStake(bool isPlayed)
{
    const EventSituation& situation = screen.GetSituation();
    elements.energyCost->Populate({.usage = XUIPanelEnergyCost::Usage::Event,
                                   .spend = *stakedEnergy,
                                   .minimumCost = EventMissionManager::costStaminaMin,
                                   .onClickCost = Bind(this, [](EventLoadout& self, std::int32_t cost) {
                                       // The stake doesn't belong to a single EventLoadout, which
                                       // is why it is set without self. CleanUp leaves it as it
                                       // is.
                                       stakedEnergy = cost;
                                       // The bonuses, the prompt with the multiplier and the
                                       // mission itself all depend on the stake, so the page has
                                       // to be drawn again.
                                       self.screen.MarkChanged();
                                   })});
    // ShowUpgrades must come first, as it also hides its own button. Behind isPlayed it would be
    // skipped for a stage that can't be played, and the button of the stage before would remain.
    // While upgrades are shown, the choice of energy gives way to them.
    const bool isShown = !ShowUpgrades(isPlayed) && isPlayed && !situation.event->limitedPlay;
    if (isShown)
        elements.energyCost->Show();
    else
        elements.energyCost->Hide();
    elements.uiTextBlockCostPrompt->SetVisibility(isShown ? Visible : Hidden);
    elements.uiTextBlockCostPrompt->SetText(
        situation.IsRaid() ? TextManager::Msg("TX_EVENTMISSION_RAIDBOSS_Info_PlayDamagePrompt",
                                              {{"<VALUE>", FormatFPNumber(GetStakeMultiplier(*situation.event, *stakedEnergy))}})
                           : TextManager::Msg("TX_EVENTMISSION_BoostYourScore"));
}

bool EventLoadout::ShowUpgrades(bool isPlayed)
{
    constexpr int mostUpgrades = 998; // Beyond that, they don't help.

    const std::string missionType = screen.GetMissionType();
    // Without a mission both counts stay 0, and the button is collapsed.
    const std::shared_ptr<MissionInstance> mission = isPlayed ? MakeMission() : nullptr;
    const std::int64_t required = mission ? CountUpgrades(mission->MinimumWeaponSpec().get(), missionType) : 0;
    // What is recommended is only counted if nothing is required, so the number on the button is
    // never a mix of the two.
    const std::int64_t count = required > 0 || !mission ? required : CountUpgrades(mission->RecommendedWeaponSpec().get(), missionType);
    const bool isLacking = count > 0 && count <= mostUpgrades && !TutorialManager::Instance()->IsKeySet("hideCriteria");
    // Tests whether there is a value, not whether it is 0. A suggestion whose time has run out
    // thus doesn't start again until BeginPage has reset it.
    if (isLacking && required == 0 && !suggestionTimeLeft)
        suggestionTimeLeft = static_cast<float>(MetaConstsManager::metaConsts->uiEventMissionDuration_SuggestedCriteria);
    // What is required stays until the weapon has it, while a suggestion goes when Update has
    // counted its time down.
    const bool isShown = isLacking && (required > 0 || suggestionTimeLeft > 0);
    elements.buttonUpgrades->SetVisibility(isShown ? Visible : Collapsed);
    // The key is put together from number and kind: 3 required give "TX_MISSION_Upgrades", 1
    // recommended gives "TX_MISSION_UpgradeRecommended".
    if (isShown)
        elements.buttonUpgrades->SetText(
            TextManager::Msg(fmt::format("TX_MISSION_Upgrade{}{}", count > 1 ? "s" : "", required > 0 ? "" : "Recommended"),
                             {{"<VALUE>", std::to_string(count)}}));
    return isShown;
}

Task<> EventLoadout::ImproveWeapons()
{
    const std::shared_ptr<MissionInstance> mission = MakeMission();
    if (mission && co_await ImproveWeapon({.missionType = screen.GetMissionType(),
                                           .required = mission->MinimumWeaponSpec(),
                                           .recommended = mission->RecommendedWeaponSpec(),
                                           .mission = mission}))
        screen.MarkChanged();
    Forget();
}

/// What this stage needs, which he begins by the button.
Task<> EventLoadout::Download()
{
    const std::shared_ptr<MissionInstance> mission = MakeMission();
    // Without a mission there is no session either; the loop is then passed over and the button
    // gets its text at once.
    const auto session = mission ? std::make_shared<GameSession>(*mission) : nullptr;
    // Ends when nothing is left to update or a download succeeds. After one that was given up it
    // begins anew, but only in the next frame, so that the loop can't hold up the current one.
    // CleanUp, or the choice of another mission, stops it from outside.
    while (session && session->ContentUpdateRequired() && !co_await elements.buttonActionRight->Download(session))
        co_await NextFrame{}; // He has given it up, but is still here.
    elements.buttonActionRight->GetButton()->SetManagedText("TX_MISSIONINTRO_Button_Next");
}

// ---- The mission

int EventLoadout::GetStake() const
{
    // Limited plays count as the smallest stake, whatever was staked in another event. Bonuses and
    // mission both ask here, so that they agree.
    return screen.GetSituation().event->limitedPlay ? EventMissionManager::costStaminaMin : *stakedEnergy;
}

std::shared_ptr<MissionInstance> EventLoadout::MakeMission() const
{
    const EventSituation& situation = screen.GetSituation();
    const std::optional<int> stage = screen.GetStage();
    // Connect's callback and the button for upgrades may ask before anything is chosen, so this
    // answers with null instead of requiring a stage.
    if (!situation.event || !stage || !situation.GetMissionData(*stage))
        return nullptr;
    const auto [region, set, mission] = situation.GetMission(*stage);
    try {
        return std::make_shared<MissionInstance>(region, set, mission, MakeMissionEvent(situation, *stage, GetStake()));
    } catch (const std::invalid_argument&) {
        // Data that MissionInstance rejects ends like a missing stage, with null, so callers have
        // only one case to test for.
        Log::Exception("A mission of an event");
        return nullptr;
    }
}

Task<bool> EventLoadout::AskForStake(std::string missionType)
{
    // Here the stake is a play and not energy, so it is enough that one is left, and the shop
    // isn't asked.
    if (const EventItem& event = *screen.GetSituation().event; event.limitedPlay)
        co_return GetLimitedPlayState(event).current > 0;
    const auto energy = co_await ShopServices::getEnergy(missionType, {fmt::format("commodityEventEnergy:{}", *stakedEnergy)});
    // The answer may differ from what was staked, and replaces it, but never by less than the
    // smallest stake. Without an answer the old stake is kept, and the result is false.
    if (energy)
        stakedEnergy = std::max(*energy, EventMissionManager::costStaminaMin);
    co_return energy.has_value();
}
