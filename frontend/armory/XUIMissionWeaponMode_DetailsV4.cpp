/*
 * Shows a weapon's parts with markers on the model, runs their upgrades and celebrates new levels.
 * Fill finds a new level by comparing the parts with those of the previous fill, so the requests
 * don't start a celebration themselves. While celebration is set the part options stay hidden;
 * EndCelebration then leads on to the next lacking part or back towards the mission. The markers
 * are made in WhenBound, before the other methods can use them. Upgrade and Finish share one task
 * handle, so that one request runs at a time.
 */
#include "frontend/armory/XUIMissionWeaponMode_DetailsV4.h"

#include "cards/CardServices.h"
#include "cards/WeaponCatalogue.h"
#include "cards/WeaponParts.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "flow/LessonServices.h"
#include "flow/menus/MenuController.h"
#include "frontend/armory/MenuMode_Armory.h"
#include "frontend/armory/WeaponPartMarker.h"
#include "frontend/armory/XUIPartOptions.h"
#include "frontend/armory/XUIWeaponHeader.h"
#include "frontend/cards/Obtain.h"
#include "player/CardRequests.h"
#include "player/ProfileManager.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/widgets/XUIAudioHelper.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "world/weapons/models/WeaponInstance.h"

using State = CriteriaPanelData::State;

namespace
{

/// Those with a marker, from above.
constexpr std::array<std::string_view, 5> markedParts{"sights", "grip", "magsize", "ammo", "barrel"};

/// "wpartRifleAmmo_3" for the third level of "wpartRifleAmmo_0".
std::string BuildLevelCorrectPartID(std::string_view partFID, std::int32_t level)
{
    // Cuts at the first underscore. An id without one is kept whole, as find then gives npos: "x"
    // at level 2 becomes "x_2".
    return fmt::format("{}_{}", partFID.substr(0, partFID.find('_')), level);
}

// The level in the part's id is the one at the time of the call, so this has to be called before
// the request goes out.
AnalyticsDataManager::CurrencySpent DescribeSpending(const char* purchase, const std::string& weaponID,
                                                     const WeaponPartCardDefinition& part, const XUIPurchaseButton& button)
{
    return {.purchase = purchase,
            .quantityPurchased = 1,
            .context = DescribeTouch(button),
            .weaponId = weaponID,
            .partId = BuildLevelCorrectPartID(part.friendlyID, GetPartLevel(part))};
}

} // namespace

// ---- What it shows

void XUIMissionWeaponMode_DetailsV4::WhenBound()
{
    // The order of markers must stay that of markedParts, since GetMarker and WhenLoaded go from
    // one to the other by index.
    for (std::size_t row = 0; row < markedParts.size(); ++row) {
        auto& marker = Widget::Make<WeaponPartMarker>(*prefabPartMarker, uiGridWeaponPartMarkers->GetTransform());
        marker.GetSceneObject().RequireComponent<UIElement>().SetRow(static_cast<std::uint16_t>(row));
        marker.SetEventHandler(
            Bind(this, [type = std::string(markedParts[row])](XUIMissionWeaponMode_DetailsV4& self) { self.OnClickMarker(type); }));
        markers.emplace_back(&marker);
    }
    partOptions->onUpgrade = Bind<&XUIMissionWeaponMode_DetailsV4::UpgradePart>(this);
    partOptions->onFinishNow = Bind<&XUIMissionWeaponMode_DetailsV4::FinishNow>(this);
    partOptions->onClose = Bind(this, [](XUIMissionWeaponMode_DetailsV4&) { GetScreen().ShowPart(""); });
    partOptions->onNextUpgrade = Bind(this, [](XUIMissionWeaponMode_DetailsV4&) {
        MenuMode_Armory& screen = GetScreen();
        // The name is empty if no other part is lacking, and showing an empty one would close the
        // options.
        if (const std::string next = screen.FindLackingPart(screen.GetView().partType); !next.empty())
            screen.ShowPart(next);
    });
    buttonUpgradeSequenceDismiss->WhenClicked(Bind<&XUIMissionWeaponMode_DetailsV4::EndCelebration>(this));
    // Both calls walk over the markers, so they follow the loop that makes them.
    HideMarkers();
    StopCelebration();
}

// Null for a part that has no marker, such as "thermal", so callers have to test the result.
WeaponPartMarker* XUIMissionWeaponMode_DetailsV4::GetMarker(std::string_view partType) const
{
    const auto found = std::ranges::find(markedParts, partType);
    return found == markedParts.end() ? nullptr : markers[static_cast<std::size_t>(found - markedParts.begin())].Get();
}

void XUIMissionWeaponMode_DetailsV4::HideMarkers() const
{
    for (const Ref<WeaponPartMarker>& marker : markers)
        marker->Show(false);
}

// Showing the panel doesn't bring the markers back; Fill does, as it knows which parts are there.
void XUIMissionWeaponMode_DetailsV4::Show(bool show)
{
    XUIArmoryPanel::Show(show);
    if (show)
        return;
    HideMarkers(); // Their marks stand in roots of their own.
    DropCelebration();
}

void XUIMissionWeaponMode_DetailsV4::Fill(const ArmoryView& view)
{
    header->Show(*view.weapon);
    // Must come before shownWeapon is replaced below, or a change of weapon would go unseen.
    if (celebration && (view.weapon != shownWeapon || view.partType != celebration->partType))
        DropCelebration(); // He has gone elsewhere.
    if (metPart != view.partType)
        metPart.clear();
    // False for another weapon and on the first fill after CleanUp. Levels of two weapons mustn't
    // be compared, or a mere change of view would be celebrated.
    const bool isSame = std::exchange(shownWeapon, view.weapon) == view.weapon;
    // The record starts afresh, so that a part that isn't there or isn't owned any more leaves no
    // old level behind.
    const auto before = std::exchange(shownParts, {});
    const MenuMode_Armory& screen = GetScreen();
    for (const std::string_view type : partIDList) {
        const WeaponPartStats stats = WeaponPartStats::Find(screen, type);
        WeaponPartMarker* marker = GetMarker(type);
        // Another open panel hides the markers, but the levels are recorded below all the same.
        const bool isThere = stats.part && view.isOwned && view.panel == ArmoryPanel::None;
        if (marker) {
            marker->Show(isThere);
            marker->ShowSelected(type == view.partType);
            marker->ShowDimmed(!view.partType.empty() && type != view.partType);
            if (isThere)
                marker->Populate(stats);
        }
        if (!stats.part || !view.isOwned)
            continue;
        const std::string key(type);
        shownParts[key] = {.level = stats.level, .state = stats.state};
        // A step from level 2 to 3 is celebrated; an equal or lower level, or a part not recorded
        // before, is not. The state from before the rise is passed on, because the new record has
        // already replaced it.
        if (const Shown* last = isSame ? before.TryGet(key) : nullptr; last && stats.level > last->level)
            Celebrate(key, last->state != State::Met);
    }
    // Comes after the loop, since a celebration begun there has to keep the options hidden.
    FillOptions(view);
}

void XUIMissionWeaponMode_DetailsV4::FillOptions(const ArmoryView& view) const
{
    if (view.partType.empty() || celebration) {
        partOptions->Hide();
        return;
    }
    const MenuMode_Armory& screen = GetScreen();
    partOptions->Show(WeaponPartStats::Find(screen, view.partType), metPart == view.partType,
                      !screen.FindLackingPart(view.partType).empty());
}

// The pivots belong to this instance of the weapon, so the markers have to be tied anew to each
// model that is loaded.
void XUIMissionWeaponMode_DetailsV4::WhenLoaded(WeaponInstance& weapon)
{
    for (std::size_t i = 0; i < markers.size(); ++i) {
        markers[i]->attachTransform = weapon.GetPivotTransform(markedParts[i]);
        markers[i]->SetGameCamera(&GetScreen().GetRoomCamera());
        markers[i]->SetUICamera(MenuController::MainUICamera());
    }
}

void XUIMissionWeaponMode_DetailsV4::DoUpdate()
{
    // For a part without a marker no sequence is played that could call EndCelebration at its end.
    if (celebration && !GetMarker(celebration->partType))
        EndCelebration(); // Nothing shows it.
    for (const Ref<WeaponPartMarker>& marker : markers)
        if (marker->IsShowing())
            marker->Follow();
}

// With the weapon forgotten, the next Fill has nothing to compare with, so levels gained while he
// was away aren't celebrated.
void XUIMissionWeaponMode_DetailsV4::CleanUp()
{
    Show(false);
    shownWeapon = nullptr;
    shownParts.clear();
    metPart.clear();
}

void XUIMissionWeaponMode_DetailsV4::OnClickMarker(const std::string& partType) const
{
    MenuMode_Armory& screen = GetScreen();
    // A drag that ends on a marker mustn't open its part, nor count as the lesson's tap.
    if (screen.WasDragged())
        return;
    LessonServices::lessonEventHappened->Broadcast("lessonEventHappened", "upgradeWeapon", "tapPart");
    screen.ShowPart(partType);
}

// ---- Upgrades

void XUIMissionWeaponMode_DetailsV4::UpgradePart(bool immediate)
{
    // Sent even if a request is still running and the click starts nothing.
    LessonServices::lessonEventHappened->Broadcast("lessonEventHappened", "upgradeWeapon", "tapPurchase");
    if (!request.IsRunning())
        request = GetScreen().StartModeCoroutine(Upgrade(GetScreen().GetView().partType, immediate));
}

void XUIMissionWeaponMode_DetailsV4::FinishNow()
{
    if (!request.IsRunning())
        request = GetScreen().StartModeCoroutine(Finish(GetScreen().GetView().partType));
}

// Takes partType by value, because the view may change during the waits.
Task<> XUIMissionWeaponMode_DetailsV4::Upgrade(std::string partType, bool immediate)
{
    const std::string weaponID = shownWeapon->friendlyID;
    const WeaponPartCardDefinition* part = GetPartDefFromType(weaponID, partType);
    if (!part || GetPartLevel(*part) >= GetPartMaxLevel(*part))
        co_return;
    // Stays 0 for an immediate upgrade, which therefore skips the sound and flash of a start
    // below; its new level is celebrated instead.
    const std::int32_t seconds = immediate ? 0 : GetPartLevelUpSeconds(*part, GetPartLevel(*part));
    auto spent =
        DescribeSpending("upgradePartStart", weaponID, *part, immediate ? *partOptions->buttonPurchaseB : *partOptions->buttonPurchaseA);
    // The full duration is reported even for an immediate upgrade, unlike in seconds.
    spent.timeUpgrade = GetPartLevelUpSeconds(*part, GetPartLevel(*part));
    // Held across the request until a new level has been shown. It is let go at the end of this
    // task or, if a celebration has begun by then, by DropCelebration.
    experienceHold = std::make_unique<ExperienceHold>();
    // If he has a card of the part, the request goes by that card's iID, otherwise by the id of
    // the part. The card is looked up when the request is made, not when the button is clicked.
    const auto came = co_await Obtain({.request = Bind([id = part->friendlyID, immediate] {
                                           const SharedCard card = ProfileManager::Instance()->FindCard(id);
                                           return card ? RequestLevelUp(card->iID, 1, immediate) : RequestStartLevelUp(id, immediate);
                                       }),
                                       .spent = spent});
    if (came && seconds > 0) {
        XUIAudioHelper::Play(XUIAudioHelper::SFX::Weapon_Upgrade_Begin);
        if (WeaponPartMarker* marker = GetMarker(partType))
            marker->StartFlash();
    }
    co_await NextFrame{}; // Then a new level has been seen.
    if (!celebration)
        experienceHold.reset();
}

Task<> XUIMissionWeaponMode_DetailsV4::Finish(std::string partType)
{
    const std::string weaponID = shownWeapon->friendlyID;
    const WeaponPartCardDefinition* part = GetPartDefFromType(weaponID, partType);
    // Without a part there is no card, so the one test below covers both and part can be
    // dereferenced after it.
    const SharedCard card = part ? ProfileManager::Instance()->FindCard(part->friendlyID) : nullptr;
    if (!card || !card->ValidTimeTillUpgrade())
        co_return;
    auto spent = DescribeSpending("upgradePartSkip", weaponID, *part, *partOptions->buttonPurchaseB);
    spent.timeSkipped = GetPartLevelUpSeconds(*part, GetPartLevel(*part)) -
                        static_cast<std::int32_t>(std::chrono::floor<std::chrono::seconds>(card->TimeTillUpgrade()).count());
    // The result isn't looked at, since Fill notices the new level by itself.
    co_await Obtain({.request = Bind([id = card->iID] { return RequestFinishLevelUp(id); }), .spent = spent});
}

// ---- A new level

void XUIMissionWeaponMode_DetailsV4::Celebrate(const std::string& partType, bool wasLacking)
{
    (*CardServices::consumeTutorialStep)("upgradeWeapon");
    // Sound and flash come for any part that has gained a level; the rest is for the part in view.
    XUIAudioHelper::Play(XUIAudioHelper::SFX::Weapon_Upgrade_Complete);
    WeaponPartMarker* marker = GetMarker(partType);
    if (marker)
        marker->StartFlash();
    if (partType != GetScreen().GetView().partType)
        return; // He is looking at something else.
    // Stopped rather than dropped: DropCelebration would also release the experienceHold that
    // Upgrade took for this level.
    StopCelebration();
    celebration.emplace(Celebration{.partType = partType, .wasLacking = wasLacking});
    if (MenuOverlay_TopStrip* strip = MenuOverlay_TopStrip::GetInstance())
        celebration->hint = strip->SetHint_InWeaponUpgradeSequence();
    buttonUpgradeSequenceDismiss->SetActive(true);
    // Comes last because the marker calls EndCelebration when its sequence is over, and that does
    // nothing unless celebration is set.
    if (marker)
        marker->PlayUpgradeSequence(Bind<&XUIMissionWeaponMode_DetailsV4::EndCelebration>(this));
}

// The field is cleared first, so an EndCelebration that came in while the markers stop would
// return at once.
void XUIMissionWeaponMode_DetailsV4::StopCelebration()
{
    celebration.reset();
    buttonUpgradeSequenceDismiss->SetActive(false);
    for (const Ref<WeaponPartMarker>& marker : markers)
        marker->StopUpgradeSequence();
}

// Ends a celebration for good, with no step to a next part, and releases the hold on experience.
void XUIMissionWeaponMode_DetailsV4::DropCelebration()
{
    StopCelebration();
    experienceHold.reset();
}

// Reached from the dismiss button, from the marker's sequence and from DoUpdate. The first call
// clears celebration, so a later one finds nothing to end.
void XUIMissionWeaponMode_DetailsV4::EndCelebration()
{
    if (!celebration)
        return;
    // Moved out first, as DropCelebration clears the field while its part and wasLacking are still
    // needed.
    const Celebration ended = std::move(*celebration);
    DropCelebration();
    MenuMode_Armory& screen = GetScreen();
    const bool isMet = screen.GetDemand(ended.partType) == State::Met;
    // Set before the view changes, because FillOptions reads it. Fill clears it again if another
    // part comes into view.
    metPart = isMet && ended.wasLacking ? ended.partType : "";
    const std::string next = screen.FindLackingPart(ended.partType);
    // With "grip" met and "ammo" lacking he goes on to "ammo". If none is lacking and there is a
    // mission, the options close. Otherwise he stays on this part, and MarkChanged is there to
    // bring back the options that the celebration hid.
    if (isMet && !next.empty())
        screen.ShowPart(next);
    else if (isMet && screen.GetRequest().mission)
        screen.ShowPart(""); // To the button that leads to the mission.
    else
        screen.MarkChanged();
}

#include "frontend/armory/XUIMissionWeaponMode_DetailsV4.described.h"
