/*
 * Gets personal offers from the server, keeps them in the player's records and decides when one
 * may be shown. RequestOffer gathers the facts in Rule and, by the ruling, repeats the kept offer,
 * has AskServer fetch another, or declines. An offer handed out this way passes through NoteShown,
 * which starts the cool-down and saves. PresentOffer brings the dialog, with a layout that
 * PrepareOffer has loaded ahead if the type matches. EachFrame watches the player's money and
 * cards, which feeds the spending triggers and withdraws offers for weapons he owns. The records
 * load on first use, and Forget drops all of it when the profile is reset.
 */
#include "frontend/store/offers/DynamicOfferManager.h"

#include "analytics/AnalyticsDataManager.h"
#include "cards/CardDefinitionManager.h"
#include "cards/FriendlyIDData.h"
#include "cards/kinds/EquippableBaseCardDefinition.h"
#include "cards/kinds/PerkCardDefinition.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/kinds/WeaponSkinCardDefinition.h"
#include "content/AssetManager.h"
#include "content/ContentApplySession.h"
#include "core/StringHelper.h"
#include "flow/FlowServices.h"
#include "flow/MissionServices.h"
#include "flow/boot/BootSettings.h"
#include "flow/boot/BootSteps.h"
#include "frontend/store/offers/ModalDialog_DynamicOffer.h"
#include "frontend/store/offers/OfferLayouts.h"
#include "frontend/tutorial/TutorialManager.h"
#include "platform/SettingsManager.h"
#include "player/CardRequests.h"
#include "player/ProfileManager.h"
#include "player/ProfileRegistration.h"
#include "sceneio/layouts/SceneDeserializer.h"
#include "server/BundleVersion.h"
#include "server/ServerClock.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIHelper.h"

namespace
{

// A reset may come while there's no manager, and then there's nothing to forget.
const ProfileResetRegistration forget([] {
    if (auto* manager = DynamicOfferManager::NullableInstance())
        manager->Forget();
});

/// Where players are asked for it.
bool AllowsPersonalisedOffers()
{
    // Without boot settings, or where supportGdpr is off, offers are allowed and the player's own
    // setting isn't looked at.
    const BootSettings* settings = BootSettings::NullableInstance();
    return !settings || !settings->supportGdpr || SettingsManager::Instance()->GetAllowPersonalisedOffers();
}

void LogDeclined(const std::string& type, const std::string& reason)
{
    if (auto* analytics = AnalyticsDataManager::NullableInstance())
        analytics->LogOfferDeclined(type, reason);
}

/// Whether the content packs of an offer are there, and new enough.
bool IsContentThere(const std::string& packs)
{
    if (packs.empty())
        return true;
    std::vector<std::string> ids;
    // Empty parts are passed over: "a||b" asks for a and b.
    for (const auto pack : std::views::split(packs, '|'))
        if (!pack.empty())
            ids.emplace_back(pack.begin(), pack.end());
    try {
        // No session counts as "there", and so does an error below: an offer is held back only if
        // the packs are known to be missing or out of date.
        const auto session = ContentApplySession::OpenContentApplySession(std::string(bundleVersion), ids);
        return !session || session->ContentPacksValid(ids);
    } catch (const std::exception& error) {
        Log::Warning(fmt::format("It isn't known whether the content packs {} are there: {}", packs, error.what()));
        return true;
    }
}

// A weapon needs all its prefabs, a skin must have nothing left to download, and a perk needs its
// model if it names one. Other rewards count as there, even one without a card: the casts of a
// null pointer give null, and it falls through to the end.
bool IsRewardThere(const std::string& reward)
{
    const CardDefinition* card = CardDefinitionManager::CardDefinition(FriendlyIDData(reward).cardID);
    if (const auto* weapon = dynamic_cast<const WeaponCardDefinition*>(card))
        return std::ranges::all_of(weapon->prefabs, &AssetManager::AssetExists);
    if (const auto* skin = dynamic_cast<const WeaponSkinCardDefinition*>(card))
        return !skin->GetNeedsDownload();
    if (const auto* perk = dynamic_cast<const PerkCardDefinition*>(card))
        return perk->cardModel.empty() || AssetManager::AssetExists(perk->cardModel + ".json");
    return true;
}

// Fractions count, so 90 seconds ago is 1.5. A time still to come gives a negative number, which
// ActiveExpiryTimes makes use of.
double GetMinutesSince(DateTime time)
{
    return std::chrono::duration<double, std::ratio<60>>(ServerClock::GetServerTime() - time).count();
}

/// At most as long ago as if there had never been one.
DateTime GetTimeBefore(double minutes)
{
    const DateTime now = std::chrono::floor<std::chrono::seconds>(ServerClock::GetServerTime()); // The file has no fractions.
    // The cap keeps an endless or huge number of minutes from overflowing the whole seconds below;
    // it ends at the time that stands for "never".
    const double most = GetMinutesSince(DateTime());
    // A negative number and NaN both fail the comparison and mean "now". 2.5 minutes become 150
    // seconds.
    const std::chrono::duration<double, std::ratio<60>> span(minutes > 0 ? std::min(minutes, most) : 0); // It may be no number.
    return now - std::chrono::duration_cast<std::chrono::seconds>(span);
}

std::int64_t GetAmount(std::string_view commodity)
{
    return ProfileManager::Instance()->Commodity(commodity);
}

} // namespace

/// One request at a time for each type: others wait until it's over, and then the rules hold for them.
class DynamicOfferManager::Turn
{
public:
    // Holds the type in the manager's list for as long as it lives. The caller tests IsFree first,
    // with no co_await between the test and this, or two could get in. Types are compared letter
    // by letter, so they come in lower case.
    Turn(DynamicOfferManager& manager, std::string type) : manager(&manager), type(std::move(type))
    {
        // Without "this->" it would be the parameter, which has just been moved from and is no
        // longer the name.
        manager.asking.push_back(this->type);
    }
    ~Turn()
    {
        // The manager may have been destroyed while the request was waiting.
        if (manager)
            std::erase(manager->asking, type);
    }
    // A copy would free the type when it goes, while the first one still holds it.
    Turn(const Turn&) = delete;
    Turn& operator=(const Turn&) = delete;

    static bool IsFree(const DynamicOfferManager& manager, const std::string& type)
    {
        return std::ranges::count(manager.asking, type) == 0;
    }

private:
    const Ref<DynamicOfferManager> manager;
    const std::string type;
};

// ---- Asking

OfferRuling DynamicOfferManager::Rule(const std::string& type, const OfferSkip& skip, const KeptOffer* kept) const
{
    // Collects what RuleOffer needs to know and changes nothing itself; counting and removing are
    // left to RequestOffer.
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    // A negative region counts as region 0. Cast as it is, it would become a huge index and miss
    // the table.
    const auto region = static_cast<std::size_t>(std::max<std::int64_t>(ProfileManager::Instance()->MaxUnlockedRegion(), 0));
    const std::vector<std::int32_t>& coolDowns = consts.dynamicOfferCooldownRegionMinutes;
    // Regions beyond the table take the general cool-down: with three entries, region 2 has its
    // own and region 3 has not. Learning lasts through the first launch and until "playBoss1" is
    // complete, if lessons are on. With no offer kept there's no content that could be missing.
    return RuleOffer(
        {.now = ServerClock::GetServerTime(),
         .lastOfferTime = GetRecords().lastOfferTime,
         .coolDownMinutes = region < coolDowns.size() ? coolDowns[region] : consts.dynamicOfferCooldownMinutes,
         .repeatCount = GetRepeatCount(type),
         .allowsPersonalisedOffers = AllowsPersonalisedOffers(),
         .isLearning = TutorialManager::AreLessonsOn() && (isFirstLaunch || !TutorialManager::Instance()->IsComplete("playBoss1")),
         .isContentThere = !kept || !kept->offer || IsContentThere(OfferMeta::Read(kept->offer->meta).contentPacks),
         .skip = skip},
        kept);
}

Task<std::optional<OfferItemData>> DynamicOfferManager::RequestOffer(std::string type, OfferSkip skip)
{
    // In lower case, so that "Cash" and "cash" share one turn.
    const std::string key = StringHelper::ToLower(type);
    while (!Turn::IsFree(*this, key))
        co_await NextFrame{};
    if (type.empty())
        co_return std::nullopt;
    const Turn turn(*this, key);
    // Looked up after the waiting, as the request before may have changed the list. Repeat and
    // Count use it without a test, so RuleOffer may give those only for a kept offer.
    KeptOffer* kept = GetRecords().FindOffer(type);
    const OfferRuling ruling = Rule(type, skip, kept);
    switch (ruling.step) {
    case OfferRuling::Step::Repeat:
        co_return NoteShown(*kept);
    // Declined this time, but the request is counted and saved, and the next ruling sees the
    // higher number.
    case OfferRuling::Step::Count:
        ++kept->reshowCount;
        Save();
        break;
    // The old record goes first, or there would be two of one type once AskServer adds its own.
    // After that, kept points to nothing valid. The turn lasts until the server's answer has been
    // dealt with.
    case OfferRuling::Step::Ask:
        if (kept)
            Remove(type);
        co_return co_await AskServer(type);
    case OfferRuling::Step::Decline:
        break;
    }
    LogDeclined(type, ruling.reason);
    co_return std::nullopt;
}

Task<std::optional<OfferItemData>> DynamicOfferManager::AskServer(std::string type)
{
    const std::string key = StringHelper::ToLower(type);
    const std::string* last = GetRecords().shown.TryGet(key);
    // An optional, so that the wait can end with the reply and not with the function.
    std::optional<UIHelper::ServerWaitScope> wait(0);
    // The ID of the last offer shown goes along if there is one. It's copied into the message
    // before the wait, so the pointer isn't needed afterwards.
    const auto reply = co_await Replied(::RequestOffer(type, last ? CardMessage::Texts{*last} : CardMessage::Texts()));
    wait.reset();
    // No proper answer: the records stay as they are, and the next request sends the same ID
    // again.
    if (reply.outcome == Outcome::Failed)
        co_return std::nullopt;
    if (reply.outcome == Outcome::Declined || !reply.result || reply.result->iD.empty()) {
        // The server's own text is logged only for a real refusal. A GracefulFail, or a reply
        // without an offer, gets the general text instead.
        const bool hasReason = reply.outcome == Outcome::Declined && reply.error != ServerErrorType::GracefulFail;
        LogDeclined(type,
                    hasReason
                        ? "Declined: " + reply.errorText
                        : "Declined: Server failed to find a valid offer. This could be due to all permutations being used up, no offer "
                          "available in the current region, or you already own the items in the offer");
        // The next request then starts afresh, without an ID to go on from.
        GetRecords().shown.erase(key);
        Save();
        co_return std::nullopt;
    }
    const MetaOffer& offer = *reply.result;
    const OfferItemData data(type, offer);
    // Comes before anything is recorded, so an offer that can't be shown yet costs neither its
    // place nor a cool-down.
    if (!HasRequiredAssets(data)) {
        LogDeclined(type, "Declined due to reward assets not having been downloaded yet");
        co_return std::nullopt;
    }
    const DateTime now = std::chrono::floor<std::chrono::seconds>(ServerClock::GetServerTime()); // The file has no fractions.
    // Fetched only after the reply: Forget may have dropped the records during the wait, and an
    // earlier reference would be dangling.
    OfferRecords& mine = GetRecords();
    mine.shown[key] = offer.iD;
    // Two spans from the same moment: with 24 hours of availability and 48 of expiry, it sells
    // until tomorrow, and its type is held back until the day after.
    mine.offers.push_back({.type = type,
                           .offer = offer,
                           .received = now,
                           .onSaleUntil = now + std::chrono::hours(data.AvailabilityHours()),
                           .notAgainBefore = now + std::chrono::hours(data.ExpiryHours())});
    // Makes EachFrame check the offers at its next look even if the cards haven't changed, since
    // this one may hold a weapon he already has.
    cardsVersion = -1;
    co_return NoteShown(mine.offers.back());
}

OfferItemData DynamicOfferManager::NoteShown(KeptOffer& kept)
{
    // This showing is the first of a new count. The time below is shared by all types, so an offer
    // of one type starts the cool-down for the others as well. kept must still have its offer.
    kept.reshowCount = 1;
    GetRecords().lastOfferTime = ServerClock::GetServerTime();
    Save();
    // The spending that called for this offer is used up; the trigger needs new spending to fire
    // again.
    if (StringHelper::EqualsIgnoreCase(kept.type, ProfileManager::commodityCashS))
        cash.spendings.clear();
    if (StringHelper::EqualsIgnoreCase(kept.type, ProfileManager::commodityHardS))
        hard.spendings.clear();
    OfferItemData data(kept.type, *kept.offer);
    // The caller gets the end of sale from the record, so a repeated offer runs on to its first
    // end and doesn't start over.
    data.endTime = kept.onSaleUntil;
    return data;
}

Task<std::optional<OfferItemData>> DynamicOfferManager::RequestPersistentOffer(std::string type)
{
    // The prefix gives these a queue apart from RequestOffer's, so the two don't wait for each
    // other over the same type.
    const std::string key = "persistent:" + StringHelper::ToLower(type);
    while (!Turn::IsFree(*this, key))
        co_await NextFrame{};
    if (type.empty())
        co_return std::nullopt;
    const Turn turn(*this, key);
    const DateTime now = ServerClock::GetServerTime();
    // Within the hour the same offer is given again without asking. These live in memory only and
    // bypass Rule, the cool-down and the saved records.
    if (const KeptOffer* kept = OfferRecords::Find(persistent, type); kept && now < kept->notAgainBefore)
        co_return OfferItemData(type, *kept->offer);
    // Clears away this type's old entry too, if there was one, so the push_back below doesn't make
    // a second.
    std::erase_if(persistent, [&](const KeptOffer& kept) { return now >= kept.notAgainBefore; });
    std::optional<UIHelper::ServerWaitScope> wait(0);
    const auto reply = co_await Replied(::RequestOffer(type, {}));
    wait.reset();
    // A failure isn't kept, so the next call asks again at once.
    if (reply.outcome != Outcome::Done || !reply.result || reply.result->iD.empty())
        co_return std::nullopt;
    // The hour runs from the request and not from the reply: one asked for at 10:00 is good until
    // 11:00.
    persistent.push_back({.type = type, .offer = *reply.result, .received = now, .notAgainBefore = now + std::chrono::hours(1)});
    co_return OfferItemData(type, *reply.result);
}

std::optional<OfferItemData> DynamicOfferManager::RequestGacha(const std::string& id, bool skipChecks)
{
    // Holds even with skipChecks, which lifts just the expiry and the count below.
    if (!AllowsPersonalisedOffers()) {
        LogDeclined(id, "Declined due to GDPR (AllowPersonalisedOffers:false)");
        return std::nullopt;
    }
    // A copy of the list, which has to outlive the iterator into it that is used at the end.
    std::vector<CardEventManager::EventDetails> packs = CardEventManager::Instance()->ScheduledEventItems();
    const auto pack = std::ranges::find(packs, id, [](const auto& details) { return details.eventItem.friendlyID; });
    if (id.empty() || pack == packs.end()) {
        LogDeclined(id, "Declined: Failed to find requested gacha item");
        return std::nullopt;
    }
    OfferRecords& mine = GetRecords();
    const DateTime now = ServerClock::GetServerTime();
    KeptOffer* kept = OfferRecords::Find(mine.packs, id);
    const std::int32_t needed = skipChecks ? 0 : GetRepeatCount(id);
    constexpr std::int32_t countOfNewOnes = 99;
    // A pack without a record starts at 99, so that its first request isn't held up by the repeat
    // count.
    if (!kept)
        kept = &mine.packs.emplace_back(KeptOffer{.type = id, .received = now, .reshowCount = countOfNewOnes});
    // With 3 needed, a pack just shown stands at 1. The next two requests are declined and raise
    // it to 3, and the third shows it, if the expiry has passed by then. Requests declined because
    // of the expiry count as well.
    if (!skipChecks && (now < kept->notAgainBefore || kept->reshowCount < needed)) {
        LogDeclined(id, now < kept->notAgainBefore
                            ? "Declined: Waiting for expiry timeout"
                            : fmt::format("Declined: Reshow count not yet reached ({}/{})", kept->reshowCount, needed));
        ++kept->reshowCount;
        Save();
        return std::nullopt;
    }
    OfferItemData data(*pack);
    kept->reshowCount = 1;
    kept->notAgainBefore = now + std::chrono::hours(data.ExpiryHours());
    mine.lastGachaTime = now;
    Save();
    return data;
}

// ---- Showing

Task<> DynamicOfferManager::PresentOffer(OfferItemData offer)
{
    co_await ModalDialog_DynamicOffer::Sell({.offer = std::move(offer)});
}

Task<> DynamicOfferManager::PresentOffer(std::string type)
{
    if (!AllowsPersonalisedOffers()) {
        LogDeclined(type, "Declined: due to GDPR (AllowPersonalisedOffers:false)");
        co_return;
    }
    // Better to wait for the layout that is on its way than to ask for an offer anew while it
    // loads.
    if (preparing.IsRunning()) {
        const UIHelper::ServerWaitScope wait(0);
        while (preparing.IsRunning())
            co_await NextFrame{};
    }
    if (HasPreparedOffer(type)) {
        // Taken out before the dialog opens, so that another call during the wait can't present
        // the same one again.
        Prepared ready = *std::exchange(prepared, std::nullopt);
        co_await ModalDialog_DynamicOffer::Sell({.offer = std::move(ready.offer), .type = ready.place, .layout = ready.layout});
        DropOfferLayout(ready.layout && !ready.layout->IsActiveSelf() ? ready.layout.Get() : nullptr); // There was another dialog.
    } else if (auto offer = co_await RequestOffer(std::move(type))) {
        co_await PresentOffer(std::move(*offer));
    }
}

void DynamicOfferManager::PrepareOffer(OfferItemData offer)
{
    // One at a time: a second offer is dropped while the first still loads. Once that's done, a
    // new one replaces what was prepared.
    if (preparing.IsRunning())
        return;
    DropPrepared();
    preparing = StartRoutine(Prepare(std::move(offer)));
}

Task<> DynamicOfferManager::Prepare(OfferItemData offer)
{
    using enum OfferController::ControllerType;
    const OfferController::ControllerType place = offer.IsStoryBoardOffer() ? Offer : Fullscreen;
    // If the layout can't be loaded nothing is prepared, and PresentOffer goes the usual way
    // through RequestOffer.
    if (const Ref<SceneObject> layout = co_await OfferController::LoadLayout(place, offer))
        prepared = {std::move(offer), place, layout};
}

void DynamicOfferManager::DropPrepared()
{
    if (const auto dropped = std::exchange(prepared, std::nullopt))
        DropOfferLayout(dropped->layout);
}

bool DynamicOfferManager::HasPreparedOffer(const std::string& type) const
{
    // The layout may have been destroyed since it was loaded, and then the offer doesn't count as
    // prepared.
    return prepared && prepared->layout && StringHelper::EqualsIgnoreCase(prepared->offer.metaType, type);
}

// ---- What he has been offered

OfferRecords& DynamicOfferManager::GetRecords() const
{
    // Loaded when first needed, and again after Forget. References from here are good until then.
    if (!records)
        records = OfferRecords::Load();
    return *records;
}

void DynamicOfferManager::Save()
{
    // Forget raises it too, so a number that has changed tells that the records may have as well.
    ++version;
    GetRecords().Save();
}

std::vector<OfferItemData> DynamicOfferManager::GetActiveOffers() const
{
    std::vector<OfferItemData> offers;
    // IsAvailable also makes sure that the record still has its offer, which is taken without a
    // test here.
    for (const KeptOffer& kept : GetRecords().offers)
        if (IsAvailable(kept.type)) {
            offers.emplace_back(kept.type, *kept.offer);
            offers.back().endTime = kept.onSaleUntil;
        }
    return offers;
}

bool DynamicOfferManager::IsAvailable(const std::string& type) const
{
    const KeptOffer* kept = GetRecords().FindOffer(type);
    return kept && kept->offer && ServerClock::GetServerTime() < kept->onSaleUntil &&
           IsContentThere(OfferMeta::Read(kept->offer->meta).contentPacks);
}

std::optional<ServerTime> DynamicOfferManager::GetAvailabilityEnd(std::string_view type) const
{
    // May lie in the past, as the end of sale isn't checked here. There's none if the offer was
    // withdrawn.
    const KeptOffer* kept = GetRecords().FindOffer(type);
    return kept && kept->offer ? std::optional(ServerTime(kept->onSaleUntil)) : std::nullopt;
}

OfferTable DynamicOfferManager::ActiveOffers() const
{
    OfferTable table;
    for (const KeptOffer& kept : GetRecords().offers)
        if (kept.offer)
            table.Add(kept.type, *kept.offer);
    return table;
}

OfferTable DynamicOfferManager::ActiveExpiryTimes() const
{
    OfferTable table;
    // Minutes still to go: 30 minutes ahead is -30 since then, and so 30. What is past gives 0.
    // Withdrawn offers are listed too, because their records remain.
    for (const KeptOffer& kept : GetRecords().offers)
        table.Add(kept.type, std::max(-GetMinutesSince(kept.notAgainBefore), 0.0));
    return table;
}

OfferTable DynamicOfferManager::ActiveReshowCount() const
{
    OfferTable table;
    for (const KeptOffer& kept : GetRecords().offers)
        table.Add(kept.type, kept.reshowCount);
    return table;
}

double DynamicOfferManager::LastOfferTime() const
{
    // If there has never been one, this counts from the zero time and is very large, so it needs
    // no special value.
    return GetMinutesSince(GetRecords().lastOfferTime);
}

double DynamicOfferManager::LastGachaTime() const
{
    return GetMinutesSince(GetRecords().lastGachaTime);
}

void DynamicOfferManager::SetLastOfferTime(double minutesAgo)
{
    GetRecords().lastOfferTime = GetTimeBefore(minutesAgo);
    Save();
}

void DynamicOfferManager::SetLastGachaTime(double minutesAgo)
{
    GetRecords().lastGachaTime = GetTimeBefore(minutesAgo);
    Save();
}

bool DynamicOfferManager::HasRequiredAssets(const OfferItemData& offer)
{
    return std::ranges::all_of(offer.rewards, &IsRewardThere) && IsContentThere(offer.meta.contentPacks);
}

void DynamicOfferManager::Remove(const std::string& type)
{
    std::vector<KeptOffer>& offers = GetRecords().offers;
    const KeptOffer* kept = OfferRecords::Find(offers, type);
    if (!kept)
        return;
    // Copied, as the record is gone by the time it's announced. An offer withdrawn before has no
    // ID left and isn't announced twice.
    const std::string id = kept->offer ? kept->offer->iD : "";
    offers.erase(offers.begin() + (kept - offers.data()));
    Save();
    // Comes last, so that listeners already find the list without it.
    if (!id.empty())
        offerGone.Broadcast("offerGone", id);
}

void DynamicOfferManager::Withdraw(const std::string& type)
{
    KeptOffer* kept = GetRecords().FindOffer(type);
    GetRecords().shown.erase(StringHelper::ToLower(type));
    const std::string id = kept && kept->offer ? kept->offer->iD : "";
    // Unlike Remove, this keeps the record with its times and count and takes just the offer out,
    // so the type's waiting time isn't lost.
    if (kept)
        kept->offer.reset();
    Save();
    if (!id.empty())
        offerGone.Broadcast("offerGone", id);
}

void DynamicOfferManager::ExpireInvalidOffers()
{
    const SharedCards& weapons = ProfileManager::Instance()->WeaponCards();
    const auto isOwned = [&](const std::string& reward) {
        return std::ranges::any_of(weapons, [&](const SharedCard& card) { return card->fID == reward; });
    };
    // Collected first, because Withdraw broadcasts, and a listener may change the list while it's
    // being walked.
    std::vector<std::string> types;
    for (const KeptOffer& kept : GetRecords().offers)
        if (kept.offer && std::ranges::any_of(kept.offer->rewards, isOwned))
            types.push_back(kept.type);
    for (const std::string& type : types)
        Withdraw(type);
}

void DynamicOfferManager::RemoveActiveOfferType(const std::string& type)
{
    Remove(type);
}

void DynamicOfferManager::RemoveActiveOffer(const std::string& id)
{
    const std::vector<KeptOffer>& offers = GetRecords().offers;
    const auto kept = std::ranges::find_if(offers, [&](const KeptOffer& each) { return each.offer && each.offer->iD == id; });
    if (kept == offers.end()) {
        offerGone.Broadcast("offerGone", id); // Others sell some that aren't kept here.
        return;
    }
    // Leaves one entry for each ID. Those in this list have an offer, since only such records are
    // found above, so it's read without a test.
    std::erase_if(sold, [&](const KeptOffer& each) { return each.offer->iD == id; });
    // Has to come before Remove, which erases the record. RestoreOfferToActive can bring this copy
    // back until Forget clears the list.
    sold.push_back(*kept);
    Remove(std::string(kept->type));
}

void DynamicOfferManager::RestoreOfferToActive(const std::string& id)
{
    const auto found = std::ranges::find_if(sold, [&](const KeptOffer& each) { return each.offer->iD == id; });
    if (found == sold.end())
        return;
    // If the type has a new record by now, that one stays. The sold one is forgotten either way.
    if (!GetRecords().FindOffer(found->type)) {
        GetRecords().offers.push_back(*found);
        Save();
    }
    sold.erase(found);
}

// ---- When offers help

void DynamicOfferManager::IncrementReshowCount(const std::string& type)
{
    // With a limit of 3, two calls just count and the third goes on: it ends the general cool-down
    // and lifts the type's count above what it needs. Without a type the counter isn't set back,
    // so the next call goes on as well.
    if (++reshowCount < MetaConstsManager::metaConsts->dynamicOfferConsecutiveDeathsCooldownReset)
        return;
    GetRecords().lastOfferTime = {};
    if (type.empty())
        return;
    constexpr std::int32_t enoughForAll = 1000;
    if (KeptOffer* kept = GetRecords().FindOffer(type))
        kept->reshowCount = enoughForAll;
    reshowCount = 0;
    Save();
}

void DynamicOfferManager::IncrementGachaReshowCount(const std::string& type)
{
    // A pack without a record needs no counting, as RequestGacha starts it at 99.
    if (KeptOffer* kept = OfferRecords::Find(GetRecords().packs, type))
        ++kept->reshowCount;
}

std::int32_t DynamicOfferManager::GetRepeatCount(const std::string& type) const
{
    // The "::" picks the free function; without it the name would find this method.
    return ::GetRepeatCount(MetaConstsManager::metaConsts->dynamicOfferRepeatCounts, type);
}

bool DynamicOfferManager::GetLowCommodityHard() const
{
    return ProfileManager::Instance()->Hard() < MetaConstsManager::metaConsts->dynamicOfferLowHard;
}

bool DynamicOfferManager::GetLowCommoditySlowMo() const
{
    return GetAmount("commoditySlowMo") <= 0;
}

bool DynamicOfferManager::GetLowCommodityAP() const
{
    return GetAmount("commodityArmorPierce") <= 0;
}

bool DynamicOfferManager::GetLowCommodityScanner() const
{
    return GetAmount("commodityScanner") <= 0;
}

bool DynamicOfferManager::GetLowCommoditySuperCharge() const
{
    return GetAmount("commoditySupercharge") <= 0;
}

bool DynamicOfferManager::GetLowCommodityEnergy() const
{
    return ProfileManager::Instance()->Energy() < 1;
}

bool DynamicOfferManager::GetLowCommodityPvPEnergy() const
{
    return ProfileManager::Instance()->PvPEnergy() < 1;
}

bool DynamicOfferManager::GetLowCommodityEventEnergy() const
{
    return ProfileManager::Instance()->EventEnergy() < 1;
}

bool DynamicOfferManager::HasExceededCashSpendTrigger()
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    // The spendings come from Watch by way of EachFrame, and NoteShown empties them when a cash
    // offer is shown.
    return HasSpent(cash.spendings, consts.commodityCashSpendTrigger, consts.commodityCashSpendTime, ServerClock::GetServerTime());
}

bool DynamicOfferManager::HasExceededHardSpendTrigger()
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    return HasSpent(hard.spendings, consts.commodityHardSpendTrigger, consts.commodityHardSpendTime, ServerClock::GetServerTime());
}

void DynamicOfferManager::Currency::Watch(std::int64_t now)
{
    // The first look has nothing to compare with and records nothing. After that, 500 down to 420
    // records 80. Only the balance at each look counts, so what is spent and regained between two
    // looks goes unseen.
    if (amount && now < *amount)
        spendings.push_back({*amount - now, ServerClock::GetServerTime()});
    amount = now;
}

void DynamicOfferManager::EachFrame()
{
    constexpr int framesBetweenLooks = 60;
    if (++frameCount % framesBetweenLooks != 0 || !ProfileManager::ProfileValid())
        return;
    hard.Watch(ProfileManager::Instance()->Hard());
    cash.Watch(ProfileManager::Instance()->Cash());
    // Compares the version seen last with the present one and stores the latter. While no records
    // are loaded it isn't even stored, so the check is still due once they are.
    if (records && std::exchange(cardsVersion, ProfileManager::CardsVersion()) != ProfileManager::CardsVersion())
        ExpireInvalidOffers();
}

void DynamicOfferManager::OnSessionStart(GameSession& /*session*/)
{
    SceneDeserializer::DestroyCachedLayout();
}

void DynamicOfferManager::OnCreate()
{
    BootSteps::loggedIn->Add(Bind<&DynamicOfferManager::LogFirstLaunch>(this));
    FlowServices::offerBecameDue->Add(Bind<&DynamicOfferManager::IncrementReshowCount>(this));
    MissionServices::regionUnlocked->Add(Bind<&DynamicOfferManager::ExpireRegionOffer>(this));
}

void DynamicOfferManager::Forget()
{
    ++version;
    records.reset();
    sold.clear();
    persistent.clear();
    // Drops the last balance too, or the next profile's lower one would look like money spent.
    cash = {};
    hard = {};
    reshowCount = 0;
    cardsVersion = -1;
    // Stopped before the drop, or it could finish later and leave the old profile's offer
    // prepared.
    preparing.Stop();
    DropPrepared();
}

static const ServiceRegistration<DynamicOfferManager> service;

#include "frontend/store/offers/DynamicOfferManager.described.h"
