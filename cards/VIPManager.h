// VIPManager.h: what players get who have a subscription. The server gives them a card for it.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/Singletons.h"
#include "player/CardStore.h"

class IDataFileProvider;
struct CardDefinition;

class VIPManager : public MonoSingletonAuto<VIPManager>
{
    REFLECTED_OBJECT(VIPManager)

public:
    /// The benefits, as the server's file has them for a group of players. Increases are in per cent.
    struct SSVIPData {
        REFLECTED(SSVIPData)

        std::string vipID; ///< the group, by the experiment exp20Data
        float energyRechargeInc = 0;
        float campaignCashInc = 0;              ///< at the end of a mission
        float weaponUpgradeInc = 0;             ///< by how much sooner parts are delivered
        bool vipGuns = false;                   ///< weapons for VIPs can be used
        bool perkSlot = false;                  ///< the last slot for perks is open, however few points the squad has
        std::vector<std::string> signUpRewards; ///< "commodityCash:100"
    };

    struct VIPSetup : SSVIPData {
        REFLECTED(VIPSetup)

        bool includesGold = false; ///< the subscription brings hard currency, too
    };

    static constexpr std::string_view subscriptionCard = "miscSub2"; ///< of every VIP

    /// Requests the file.
    static void LoadData(IDataFileProvider& provider);
    static inline Global<std::vector<SSVIPData>> vipData;
    /// The last one of that group, or else the second. Null if there is none.
    static const SSVIPData* FindData(const std::vector<SSVIPData>& data, std::string_view group);

    /// Whether the player hears of subscriptions at all.
    bool GetIsEnabled() const;
    bool GetIsVIP() const { return isVIP; }
    /// Another number whenever the player becomes a VIP, or is none any more: screens compare it with the one that they have shown.
    std::int64_t GetCacheVersion() const { return cacheVersion; }
    void IncreaseCacheVersion() { ++cacheVersion; }

    static bool ValidateVIPCard();
    /// Of another player.
    static bool ValidateVIPCard(const SharedCards& cards);

    // ---- The benefits. Who is no VIP has none, but can see in a preview what he would have.

    std::optional<VIPSetup> GetVIPSetup(bool preview) const;
    float GetEnergyRecharge(bool preview) const;
    float GetCampaignCashInc(bool preview) const;
    float GetWeaponUpgradeInc(bool preview) const;
    bool GetVIPWeapons(bool preview) const;
    bool GetFourthPerkSlot(bool preview) const;
    std::vector<std::string> GetSignUpRewards(bool preview) const;

    /// The types of the server's offers that make players VIPs.
    static std::vector<std::string> GetOfferList();
    static constexpr std::int32_t GetVIPPerkSlotIndex() { return 3; }
    /// How much of what the card produces comes in a day.
    static float GetAdjustedProduceRate(const CardDefinition& cardDef);

    static std::string GetVersionedUITextKey(std::string_view textKey) { return fmt::format("{}_V2", textKey); }
    static std::string GetVersionedUIText(std::string_view textKey);
    /// Until he is no VIP any more: "6 days 3 hours". Empty for who is none, or if the server doesn't tell.
    static std::string GetTimeLeft();

    /// Looks for the subscription when the cards have changed.
    void EachFrame() override;

private:
    const SSVIPData* FindBenefits(bool preview) const;

    bool isVIP = false;
    std::int32_t cardsVersion = -1;
    std::int64_t cacheVersion = 0;
};
