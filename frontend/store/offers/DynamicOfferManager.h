// DynamicOfferManager.h: offers that the server makes to this player at an occasion, such as "DieAmmo" when he has lost for want of
// ammunition. It decides whether one may come now, and keeps it as long as it's for sale.
//
//     if (const auto offer = co_await DynamicOfferManager::Instance()->RequestOffer("BlackMarket", {.coolDown = true}))
//         co_await DynamicOfferManager::Instance()->PresentOffer(*offer);
//
// Scripts ask its CALLABLE functions by name.
#pragma once

#include "flow/sessions/IGameSession.h"
#include "frontend/store/offers/OfferController.h"
#include "frontend/store/offers/OfferRecords.h"
#include "frontend/store/offers/OfferTable.h"
#include "server/ServerTime.h"

class DynamicOfferManager final : public MonoSingletonAuto<DynamicOfferManager>, public IGameSession
{
    REFLECTED_OBJECT(DynamicOfferManager)

public:
    // ---- Asking. Types are the same in capitals and small letters. Nothing if there is no offer for him now.

    Task<std::optional<OfferItemData>> RequestOffer(std::string type, OfferSkip skip = {});
    /// For something that is only sold by an offer, whose type is the id of its purchase. It comes whenever it's asked for, and its price
    /// holds for an hour.
    Task<std::optional<OfferItemData>> RequestPersistentOffer(std::string type);
    /// A pack that has its turn, by the id of the pack. It comes as rarely as offers do.
    std::optional<OfferItemData> RequestGacha(const std::string& id, bool skipChecks = false);

    // ---- Showing, until he is done with it

    Task<> PresentOffer(OfferItemData offer);
    /// The one that was prepared for the type, or else one that is asked for.
    Task<> PresentOffer(std::string type);
    /// From now on it's made, so that it appears at once. One at a time: while that goes on, no other is.
    void PrepareOffer(OfferItemData offer);
    /// Whether it's complete.
    CALLABLE bool HasPreparedOffer(const std::string& type) const;

    // ---- What he has been offered

    /// Those on sale, the oldest first.
    std::vector<OfferItemData> GetActiveOffers() const;
    /// Whether it can be bought now.
    CALLABLE bool IsAvailable(const std::string& type) const;
    /// Also if that is over. Nothing if there is no such offer.
    std::optional<ServerTime> GetAvailabilityEnd(std::string_view type) const;
    /// Whether what it brings, and what it needs to be shown, is on the device.
    static bool HasRequiredAssets(const OfferItemData& offer);
    /// It was bought, or is over. Who shows it hears of it.
    TRANSIENT Event<void(const std::string& id)> offerGone;
    /// Another number after each change to them.
    int GetVersion() const { return version; }

    // The same for scripts.

    /// Of MetaOffer, also those whose sale is over.
    CALLABLE OfferTable ActiveOffers() const;
    /// Minutes until another one may come in its place.
    CALLABLE OfferTable ActiveExpiryTimes() const;
    /// How often it was asked for since it was shown.
    CALLABLE OfferTable ActiveReshowCount() const;
    /// Minutes since any offer was shown, or a pack was offered.
    CALLABLE double LastOfferTime() const;
    CALLABLE double LastGachaTime() const;
    /// Offers wait for a while after the last one: 0 minutes begin that anew, many end it.
    CALLABLE void SetLastOfferTime(double minutesAgo);
    CALLABLE void SetLastGachaTime(double minutesAgo);

    /// Until somebody restores it.
    CALLABLE void RemoveActiveOffer(const std::string& id);
    CALLABLE void RestoreOfferToActive(const std::string& id);
    /// What brings a weapon that the player has by now. It happens by itself soon after he gets one.
    CALLABLE void ExpireInvalidOffers();
    /// The next one may come at once.
    CALLABLE void RemoveActiveOfferType(const std::string& type);
    /// The region is open now, so what was to help the player there is over.
    CALLABLE void ExpireRegionOffer() { Withdraw("Region"); }

    // ---- When offers help

    /// The player has lost in a way in which that type can help. After some defeats the next offer may come at once. Empty for none.
    CALLABLE void IncrementReshowCount(const std::string& type);
    /// The defeats since that last happened.
    CALLABLE std::int32_t GetReshowCount() const { return reshowCount; }
    CALLABLE void ResetReshowCount() { reshowCount = 0; }
    CALLABLE void IncrementGachaReshowCount(const std::string& type);
    CALLABLE std::int32_t GetRepeatCount(const std::string& type) const;
    CALLABLE bool GetSkipChecks() const { return false; }
    /// He is new: no offers while the program runs, but those that skip this rule.
    CALLABLE void LogFirstLaunch(bool first) { isFirstLaunch = first; }

    CALLABLE bool GetLowCommodityHard() const;
    CALLABLE bool GetLowCommoditySlowMo() const;
    CALLABLE bool GetLowCommodityAP() const;
    CALLABLE bool GetLowCommodityScanner() const;
    CALLABLE bool GetLowCommoditySuperCharge() const;
    CALLABLE bool GetLowCommodityEnergy() const;
    CALLABLE bool GetLowCommodityPvPEnergy() const;
    CALLABLE bool GetLowCommodityEventEnergy() const;
    // Whether he has spent much lately.
    CALLABLE bool HasExceededCashSpendTrigger();
    CALLABLE bool HasExceededHardSpendTrigger();

    void OnSessionStart(GameSession& session) override;
    void OnCreate() override;
    void EachFrame() override;
    /// As at the start of the program: the next use reads the file again.
    void Forget();

private:
    struct Currency {
        std::optional<std::int64_t> amount; ///< when it was last looked at
        std::vector<Spending> spendings;

        void Watch(std::int64_t now);
    };
    class Turn;
    struct Prepared {
        OfferItemData offer;
        OfferController::ControllerType place;
        Ref<SceneObject> layout; ///< inactive
    };

    OfferRecords& GetRecords() const;
    void Save();
    OfferRuling Rule(const std::string& type, const OfferSkip& skip, const KeptOffer* kept) const;
    Task<std::optional<OfferItemData>> AskServer(std::string type);
    OfferItemData NoteShown(KeptOffer& kept);
    /// Forgets the type, or lets the next one wait as long as if it was still there.
    void Remove(const std::string& type);
    void Withdraw(const std::string& type);
    Task<> Prepare(OfferItemData offer);
    void DropPrepared();

    // Of the player who is logged in.
    mutable std::optional<OfferRecords> records; ///< nothing until somebody asks
    std::vector<KeptOffer> sold;                 ///< can come back
    std::vector<KeptOffer> persistent;
    Currency cash, hard;
    int version = 0;
    std::int32_t cardsVersion = -1; ///< when his weapons were last compared with the offers

    std::vector<std::string> asking; ///< the types for which a request is under way
    std::optional<Prepared> prepared;
    TaskHandle preparing;
    std::int32_t reshowCount = 0;
    bool isFirstLaunch = false;
    int frameCount = 0;
};
