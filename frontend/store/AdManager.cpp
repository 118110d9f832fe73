/*
 * Plays adverts for the zones of the menus and collects the rewards from the server. Play turns
 * away a zone that cools down or isn't offered, holds a Playback while the advert runs, and ends
 * in Collect, which sends the request through Obtain; PlayDummy runs the same video and collects
 * nothing. What is offered depends on the tuning constants, the network's placement state and the
 * zone's token card in the profile. AreViewCriteriaMet keeps its answer per zone for a few
 * seconds, and Playback and the boot steps clear it.
 */
#include "frontend/store/AdManager.h"

#include "analytics/AnalyticsDataManager.h"
#include "analytics/ZubRemoteLog.h"
#include "cards/CardDefinitionManager.h"
#include "cards/kinds/CommodityCardDefinition.h"
#include "engine/Time.h"
#include "flow/menus/AdvertPlayback.h"
#include "flow/menus/MenuController.h"
#include "flow/menus/ScreenSteps.h"
#include "frontend/cards/Obtain.h"
#include "frontend/tutorial/TutorialManager.h"
#include "platform/DeviceSettings.h"
#include "platform/ZubAdManager.h"
#include "player/CardRequests.h"
#include "player/MetaCard.h"
#include "player/ProfileManager.h"
#include "server/BootTweaks.h"
#include "server/ServerClock.h"
#include "tuning/MetaConsts.h"
#include "ui/shell/AdConsentPopup.h"
#include "ui/shell/MenuRules.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/shell/dialogs/ModalDialog_ToolTip.h"
#include "ui/text/TextManager.h"
#include "ui/text/TimeFormats.h"

namespace
{

using Zone = AdManager::Zone;

// A zone with an empty commodity has no token card, so WhyNot and IsCoolingDown find nothing
// against it. The rows must stand in the order of the enum, since both GetData and FindZone take
// the position for the zone's number.
struct ZoneData {
    std::string name;      ///< at the server
    std::string commodity; ///< that keeps count
    std::string placement; ///< at the network
    bool waitsForLesson = false;
};

/// By the numbers of the zones.
const std::array<ZoneData, AdManager::zoneCount> zones{{
    {},
    {"ArenaPot", "commodityTArenaPot", "arenaPot"},
    {"DoubleMissionRewards", "commodityT2XMsnRwd", "doublemissionrewards2", true},
    {"DoublePlayerLevelUp", "commodityT2XLvlUpRwd", "doubleplayerlevelup2", true},
    {"Energy", "commodityTEnergy", "energy2", true},
    {"EnergyEvent", "commodityTEEnergy", "energyevent2", true},
    {"EnergyPVP", "commodityTPEnergy", "energypvp2", true},
    {"Gold", "commodityTHard", "gold2", true},
    {"MissionRetry", "commodityTMsnRetry", "missionretry2", true},
    {"PvPChestExtra", "commodityTPvPChest", "pvpchestextra2"},
    {"PvPChestTime", "commodityTChestTime", "pvpchesttime2"},
    {"SupplyChestExtra", "commodityTDropChest", "supplychestextra2", true},
    {"DailyEvent", "", "dailyevent2"},
    {"DailyLogin", "", "dailyLogin"},
    {"TPBoost", "commodityTPBoost", "tpboost2"},
    {"EventPlays", "commodityTEventPlays", "eventplays"},
    {"RBSpin", "commodityTRBSpin", "rbspin"},
    {"Cash", "commodityTCash", "cash", true},
    {"Interstitial", "", "Interstitial"},
}};

// Unknown yields the empty first row; a number beyond the table makes at() throw.
const ZoneData& GetData(Zone zone)
{
    return zones.at(static_cast<std::size_t>(zone));
}

const MetaConsts& Consts()
{
    return *MetaConstsManager::metaConsts;
}

// Callers take null as no limit: without a token there is neither a count of views nor a cooldown
// to check.
SharedCard FindToken(Zone zone)
{
    const std::string& commodity = GetData(zone).commodity;
    return commodity.empty() ? nullptr : ProfileManager::Instance()->FindCard(commodity);
}

/// Whether today's views are all used up.
bool IsUsedUpToday(const MetaCard& token)
{
    // The count in genericI matters only if the single time stamp is today's. With no stamp,
    // several, or one of another day, the zone isn't used up.
    return token.timeStamps.size() == 1 && token.timeStamps.front().Time() == QuantiseToDay(ServerClock::GetServerTime()) &&
           token.genericI <= 0;
}

std::chrono::milliseconds ToMilliseconds(ServerTime::Span span)
{
    // A span that is already over becomes zero, so that no countdown is given a negative time.
    return std::chrono::duration_cast<std::chrono::milliseconds>(std::max(span, ServerTime::Span::zero()));
}

/// At the element, or else in a dialog.
Task<> Explain(Ref<UIElement> focus, std::string text)
{
    // The tooltip isn't awaited, so with an element the caller goes on at once; without one it
    // waits for the dialog.
    if (focus)
        ModalDialog_ToolTip::Show({.uiFocus = focus, .texts = {std::move(text)}, .layout = ModalDialog_ToolTip::Layout::AboveItem});
    else
        co_await ModalDialog_GenericConfirmation::Tell("TX_ADPLAY_RewardFailure_Title", std::move(text));
}

/// While it lives the back key does nothing: it would close what lies behind.
class BackKeyRest
{
public:
    BackKeyRest()
    {
        if (MenuController* menus = MenuController::NullableInstance())
            menus->PushBackButtonDelegate(Bind(&Ignore));
    }
    ~BackKeyRest()
    {
        if (MenuController* menus = MenuController::NullableInstance())
            menus->PopBackButtonDelegate(Bind(&Ignore));
    }
    // A copy would pop the delegate a second time.
    BackKeyRest(const BackKeyRest&) = delete;

private:
    static void Ignore() {}
};

/// Asks who hasn't answered yet, and tells the network. It may be asked again at each start: the answer is kept.
Task<> AskForConsent()
{
    // This lives in the coroutine's frame, so the back key rests across the wait and until the
    // network has the answer.
    const BackKeyRest rest;
    const TaskSource<> answered;
    AdConsentPopup::Show(Bind([answered] { answered.Set(); }));
    co_await answered;
    ZubAdManager::Instance()->SetConsent(AdConsentPopup::HasGrantedConsent());
}

/// Between two screens. Whoever hasn't been asked about adverts yet is asked now, and sees the next one.
Task<> ShowInterstitial(MenuModes /*from*/, MenuModes /*to*/)
{
    if (AdConsentPopup::IsAnswered())
        co_await AdManager::Instance()->PlayDummy(Zone::Interstitial);
    else
        co_await AskForConsent();
}

const ServiceRegistration<AdManager> service;

const HookFiller<AdManager> answers[]{
    {ShopServices::getAdvertState, [](const AdManager& self, std::string_view zone) { return self.GetState(AdManager::FindZone(zone)); }},
    {ScreenSteps::advert.isDue,
     [](const AdManager& self, MenuModes, MenuModes) {
         // Whoever hasn't been asked counts as due, although GetState says Missing for the
         // interstitial until he has answered. Without this exception ShowInterstitial would never
         // get to ask him.
         return GetAreInterstitialsEnabled() && self.GetHasItem(Zone::Interstitial) &&
                (!AdConsentPopup::IsAnswered() || self.GetState(Zone::Interstitial) == AdvertState::Ready);
     }},
    {ScreenSteps::advert.show, &ShowInterstitial},
};

} // namespace

// ---- As the menus show it

/// The player can't see it any more when it ends: then things are looked at anew.
class AdManager::Playback
{
public:
    // Counting up here and down in the destructor keeps IsInPlayback right on each way out of the
    // coroutine, be it a co_return or an exception.
    Playback(AdManager& manager, Zone zone) : manager(&manager), zone(zone) { ++manager.playbacks; }
    Playback(const Playback&) = delete;
    ~Playback()
    {
        if (!manager)
            return;
        --manager->playbacks;
        // This sets nextCheck back to 0, so the next AreViewCriteriaMet looks at the zone afresh
        // instead of waiting out its period.
        manager->Forget(zone);
    }

private:
    const Ref<AdManager> manager;
    const Zone zone;
};

// What PlayVideo hands to AdvertPlayback: it names the reason against a view, shows the advert
// through the network and turns the outcome into an AdvertResult, logging each step.
class AdManager::Video final : public AdvertZone
{
public:
    explicit Video(Zone zone) : zone(zone) {}

    std::optional<AdvertResult> WhyNot() const override { return AdManager::Instance()->WhyNot(zone); }
    Task<AdvertResult> Show() override
    {
        const ZoneData& data = GetData(zone);
        const bool isRewarded = zone != Zone::Interstitial;
        AnalyticsDataManager& hub = *AnalyticsDataManager::Instance();
        ZubAdManager& network = *ZubAdManager::Instance();
        hub.LogAdEvent(data.placement);
        hub.LogAdStarted(network.GetNetwork());
        // A rewarded view carries the player's invite ID and the zone's name at the server: with
        // the ID ABC, Energy gives ABC:Energy:G. The interstitial has no reward and sends an empty
        // text.
        const Outcome outcome = co_await network.Show(
            data.placement, isRewarded ? fmt::format("{}:{}:G", ProfileManager::Instance()->InviteID(), data.name) : "");
        hub.LogAdWatchedEvent(outcome != Outcome::Failed, data.placement);
        if (outcome == Outcome::Done) {
            hub.LogAdReturnedEvent("Finished");
            hub.LogAdSeen(network.GetNetwork());
            hub.LogAdSeenWhy(data.name);
            co_return AdvertResult::Success;
        }
        hub.LogAdReturnedEvent(outcome == Outcome::Declined ? "Skipped" : "Failed");
        hub.LogAdUnfilled(network.GetNetwork());
        // Only a declined advert becomes Skipped; what is neither Done nor Declined is a Failure.
        // GetViewFailure chooses its text by this difference.
        co_return outcome == Outcome::Declined ? AdvertResult::Skipped : AdvertResult::Failure;
    }

private:
    const Zone zone;
};

// ---- Zones

const std::string& AdManager::GetName(Zone zone)
{
    return GetData(zone).name;
}

// The position in the table is the number of the zone: Gold stands at position 7, which is
// Zone::Hard.
Zone AdManager::FindZone(std::string_view name)
{
    const auto found = name.empty() ? zones.end() : std::ranges::find(zones, name, &ZoneData::name);
    return found == zones.end() ? Zone::Unknown : static_cast<Zone>(found - zones.begin());
}

const std::string& AdManager::GetZoneCommodity(Zone zone)
{
    return GetData(zone).commodity;
}

bool AdManager::GetHasItem(Zone zone) const
{
    const MetaConsts& consts = Consts();
    // On a device with the small memory model both switches must be on, elsewhere enableVideoAd is
    // enough.
    if (zone == Zone::Unknown || !consts.enableVideoAd || (DeviceSettings::Instance()->UseSmallMemoryModel() && !consts.enableVideoAd_512))
        return false;
    // A zone that waits for the lesson is held back only while adDelayWhenEnabled is set;
    // otherwise it is offered from the start.
    return !GetData(zone).waitsForLesson || !consts.adDelayWhenEnabled || TutorialManager::Instance()->IsComplete("advertMissionX");
}

std::optional<AdvertResult> AdManager::WhyNot(Zone zone) const
{
    const SharedCard token = FindToken(zone);
    if (!token)
        return std::nullopt;
    // Stock and production must add up to one whole token: a value of 0 with 0.9 produced fails,
    // with 1.0 it passes. As this comes before the look at the day, a player short of tokens gets
    // Failure even if his views are used up too.
    if (static_cast<float>(token->value) + token->ProductionValue() < 1)
        return AdvertResult::Failure;
    return IsUsedUpToday(*token) ? std::optional(AdvertResult::QuantityBlocked) : std::nullopt;
}

std::optional<ServerTime> AdManager::GetZoneCooldownUntil(Zone zone) const
{
    const SharedCard token = FindToken(zone);
    const auto* definition = token ? CardDefinitionManager::CardDefinition<CommodityCardDefinition>(token->fID) : nullptr;
    if (!definition || definition->coolDown <= 0)
        return std::nullopt;
    // The stored time counts in seconds and coolDown in minutes: a coolDown of 30 ends 1800
    // seconds after the time in genericI2.
    return ServerTime(ServerTime::FromSeconds(token->genericI2).Time() + std::chrono::minutes(definition->coolDown));
}

bool AdManager::IsCoolingDown(Zone zone) const
{
    const std::optional<ServerTime> end = GetZoneCooldownUntil(zone);
    return end && end->IsInTheFuture();
}

// For these zones Play goes on to Collect even if the advert was missing, skipped or failed, but
// not if the player pays with gold. The two daily zones depend on the tuning constant, EventPlays
// doesn't.
bool AdManager::IsPassthrough(Zone zone) const
{
    return zone == Zone::EventPlays || (Consts().dailyEventPassthrough && (zone == Zone::DailyEvent || zone == Zone::DailyLogin));
}

AdvertState AdManager::GetState(Zone zone) const
{
    if (!GetHasItem(zone))
        return AdvertState::Missing;
    ZubAdManager& network = *ZubAdManager::Instance();
    const ZubPlacementState state = network.GetPlacementState(GetData(zone).placement);
    // Before the consent question a placement that isn't disabled counts as ready, even with
    // nothing loaded, because PlayVideo asks first. The interstitial is left out, as
    // ShowInterstitial does the asking for it.
    if (state != ZubPlacementState::Disabled && !AdConsentPopup::IsAnswered())
        return zone == Zone::Interstitial ? AdvertState::Missing : AdvertState::Ready;
    return state == ZubPlacementState::Ready                                            ? AdvertState::Ready
           : state == ZubPlacementState::Disabled || state == ZubPlacementState::NoFill ? AdvertState::Missing
                                                                                        : AdvertState::Loading;
}

bool AdManager::AreViewCriteriaMet(Zone zone) const
{
    constexpr double period = 5; // In seconds.

    Availability& known = availabilities.at(static_cast<std::size_t>(zone));
    // Between two checks, and as long as an advert plays, the last answer stands. A cleared entry
    // has nextCheck at 0, so it is due at once, and says no until it has been checked.
    if (Time::unscaledTime >= known.nextCheck && !IsInPlayback()) {
        known.nextCheck = Time::unscaledTime + period;
        known.areCriteriaMet = GetState(zone) == AdvertState::Ready && !IsCoolingDown(zone) && !WhyNot(zone);
    }
    return known.areCriteriaMet;
}

void AdManager::Forget(Zone zone)
{
    availabilities.at(static_cast<std::size_t>(zone)) = {};
}

void AdManager::NoteRefusal()
{
    constexpr double respite = 300; // In seconds.
    // Each refusal starts the time over: after one at 1000 seconds HasJustRefused holds until
    // 1300.
    refusedUntil = Time::unscaledTime + respite;
}

bool AdManager::HasJustRefused() const
{
    return Time::unscaledTime < refusedUntil;
}

// ---- Watching

Task<AdvertResult> AdManager::PlayVideo(Zone zone)
{
    // The limits come before the consent question, so a player who can't watch gets the reason
    // without being asked.
    if (const auto reason = WhyNot(zone))
        co_return *reason;
    if (!AdConsentPopup::IsAnswered())
        co_await AskForConsent();
    // The answer given above isn't looked at here: the advert is played either way, and the
    // network has been told of the consent.
    co_return co_await AdvertPlayback::PlayUIAdMovie(std::make_shared<Video>(zone));
}

Task<std::optional<RewardTable>> AdManager::Play(Zone zone, Ref<UIElement> focus, bool forGold)
{
    // This holds for gold too. IsCoolingDown has just found an end, so the value below can be read
    // without another check.
    if (IsCoolingDown(zone)) {
        co_await Explain(focus,
                         TextManager::Msg("TX_ARENA_Pot_AdToolTip_Cooldown",
                                          {{"<TIME>", FormatTimeCountdown(ToMilliseconds(GetZoneCooldownUntil(zone)->SpanToServer()))}}));
        co_return std::nullopt;
    }
    // These cases end without a word to the player. Paying with gold lifts the need for an offered
    // zone, but not the ban on a second playback.
    if (zone == Zone::Unknown || IsInPlayback() || !(forGold || GetHasItem(zone)))
        co_return std::nullopt;
    // It must come after the check of IsInPlayback, which would otherwise see this very playback,
    // and before the first wait below, so that a second Play is turned away meanwhile.
    const Playback playback(*this, zone);
    const bool isReady = GetState(zone) == AdvertState::Ready;
    AdvertResult result = AdvertResult::Failure;
    if (forGold)
        result = WhyNot(zone) ? AdvertResult::Failure : AdvertResult::Success;
    else if (isReady)
        result = co_await PlayVideo(zone);
    if (result != AdvertResult::Success && (forGold || !IsPassthrough(zone))) {
        co_await Explain(focus, GetViewFailure(zone, result, forGold));
        co_return std::nullopt;
    }
    // The playback lives until Collect is done, so no other advert can start while the reward is
    // being fetched.
    co_return co_await Collect(zone, forGold);
}

Task<> AdManager::PlayDummy(Zone zone)
{
    // An advert that is still loading isn't waited for; the caller simply goes on.
    if (IsInPlayback() || GetState(zone) != AdvertState::Ready)
        co_return;
    const Playback playback(*this, zone);
    co_await PlayVideo(zone);
}

Task<std::optional<RewardTable>> AdManager::Collect(Zone zone, bool forGold)
{
    // Obtain runs the callback that makes the request, and this shared slot keeps the handle for
    // the look at the response below. It stays null if no request was made, hence the check there.
    const auto request = std::make_shared<std::shared_ptr<RequestHandle>>();
    Wish wish{.request = Bind([request, zone, forGold] { return *request = RequestAdvertReward(GetName(zone), forGold); }),
              .waitSignDelay = 0,
              .tellsIfDeclined = false};
    if (forGold)
        wish.spent = {.purchase = "adReplacement", .quantityPurchased = 1, .context = GetName(zone)};
    auto rewards = co_await Obtain(std::move(wish));
    if (!rewards && *request && (*request)->ResponseFail()) // Of errors he has been told.
        co_await ModalDialog_GenericConfirmation::Tell("TX_ADPLAY_RewardFailure_Title", "TX_ADPLAY_RewardFailure_Desc",
                                                       "TX_ADPLAY_RewardFailure_ButtonText");
    co_return rewards;
}

std::string AdManager::GetViewFailure(Zone zone, AdvertResult result, bool forGold)
{
    // A skipped view gives TX_ADPLAY_ViewSkipped_Desc, a failure with gold
    // TX_ADPLAY_ViewFailure_Desc_ForGold. Results without a text of their own share the one for
    // Failure.
    const std::string key = fmt::format("TX_ADPLAY_View{}_Desc{}",
                                        result == AdvertResult::Skipped           ? "Skipped"
                                        : result == AdvertResult::QuantityBlocked ? "QuantityBlocked"
                                                                                  : "Failure",
                                        forGold ? "_ForGold" : "");
    const SharedCard token = FindToken(zone);
    const DateTime now = ServerClock::GetServerTime();
    // The time left runs to the start of the server's next day: with days that begin at midnight,
    // 21:30 leaves 2 hours and 30 minutes. It is zero if the views aren't used up.
    const auto left = token && IsUsedUpToday(*token) ? QuantiseToDay(now) + std::chrono::days(1) - now : ServerTime::Span::zero();
    return TextManager::Msg(key, {{"<VALUE>", FormatTimeCountdown(ToMilliseconds(left))}});
}

// ---- Boots

Task<> AdManager::OnBootStart(int /*bootCount*/)
{
    availabilities = {};
    co_return;
}

Task<> AdManager::OnEarlyTweakLoaded()
{
    ZubAdManager& network = *ZubAdManager::Instance();
    const BootTweak* tweak = BootTweaks::BootTweakData();
    // Without a tweak the network is initialised with true, but StartLoad below isn't called.
    network.Initialize(!tweak || tweak->adsLoadApi);
    // An answer from an earlier start reaches the network before loading begins. Whoever hasn't
    // answered yet has his sent by AskForConsent.
    if (AdConsentPopup::IsAnswered())
        network.SetConsent(AdConsentPopup::HasGrantedConsent());
    if (tweak)
        network.StartLoad(tweak->adPlacementsRetailEarly, tweak->adPlacementsRetail);
    co_return;
}

Task<> AdManager::OnProfileReady(int /*bootCount*/)
{
    // The token cards come with the profile, so answers worked out before it was ready are
    // dropped.
    availabilities = {};
    constexpr std::int32_t ifAdministered = 1;
    constexpr std::int32_t ifLogged = 2;
    const std::int32_t flags = Consts().adDebugFlags;
    // The flag for the log goes first: with flags of 3 the remote log alone decides, with 1 the
    // profile's rL does, and with 0 debugging is off.
    ZubAdManager::Instance()->SetDebug((flags & ifLogged) != 0
                                           ? ZubRemoteLog::Instance()->IsEnabled()
                                           : (flags & ifAdministered) != 0 && ProfileManager::Instance()->GetProfile().rL);
    co_return;
}

#include "frontend/store/AdManager.described.h"
