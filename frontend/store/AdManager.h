// AdManager.h: what the player gets for adverts. Each place that offers something for one is a zone.
//
//     if (AdManager::Instance()->GetHasItem(AdManager::Zone::Energy)) ...
//     if (const auto rewards = co_await AdManager::Instance()->Play(AdManager::Zone::Energy, &button))
//         co_await ShowRewards({.packs = *rewards});
//
// The server alone gives rewards, and keeps count in a card of the zone.
#pragma once

#include "core/IGameFlow.h"
#include "core/Singletons.h"
#include "server/ServerTime.h"
#include "ui/framework/element/UIElement.h"
#include "ui/shell/RewardLists.h"
#include "ui/shell/ShopServices.h"

enum class AdvertResult : std::int32_t;

class AdManager final : public MonoSingletonAuto<AdManager>, public IGameFlow
{
    REFLECTED_OBJECT(AdManager)

public:
    enum class Zone : std::int32_t {
        Unknown = 0,
        ArenaPot = 1,
        DoubleMissionRewards = 2,
        DoublePlayerLevelUpRewards = 3,
        Energy = 4,
        EnergyEvent = 5,
        EnergyPvP = 6,
        Hard = 7,
        MissionRetry = 8,
        PvPChestExtra = 9,
        PvPChestTime = 10,
        SupplyChestExtra = 11,
        DailyEvent = 12,
        DailyLogin = 13,
        TPBoost = 14,
        EventPlays = 15,
        RBSpin = 16,
        Cash = 17,
        Interstitial = 18
    };
    static constexpr std::size_t zoneCount = 19;

    /// By which the server knows it: "Energy", and "Gold" for Hard. Empty for Unknown.
    static const std::string& GetName(Zone zone);
    /// Unknown if there is none of that name.
    static Zone FindZone(std::string_view name);
    /// The card that keeps count of its views; empty for none.
    static const std::string& GetZoneCommodity(Zone zone);

    // ---- Whether there is something. Cheap enough for each frame: zones are looked at every few seconds

    /// Whether adverts are on, and the player has got so far that he is offered this one.
    bool GetHasItem(Zone zone) const;
    /// He could watch it now and would get something: it's there, he has views left today, and it isn't cooling down.
    bool AreViewCriteriaMet(Zone zone) const;
    /// Whether it's there, whatever he may still watch today. Whoever hasn't been asked about adverts yet is asked first, and it's loaded
    /// then.
    AdvertState GetState(Zone zone) const;
    /// Nothing if it never has to cool down. That may be over.
    std::optional<ServerTime> GetZoneCooldownUntil(Zone zone) const;
    bool IsInPlayback() const { return playbacks > 0; }
    /// Who has just left a reward as it was isn't asked at once whether a film shall add to the next one.
    void NoteRefusal();
    bool HasJustRefused() const;

    // ---- Watching

    /// As Obtain: what he has got, which may be nothing, or no value if he gets nothing. Then he has been told why, at the element. For
    /// gold he needn't watch, and there needn't be any.
    Task<std::optional<RewardTable>> Play(Zone zone, Ref<UIElement> focus, bool forGold = false);
    /// Shows him one if there is one, for nothing.
    Task<> PlayDummy(Zone zone);
    /// What it costs not to watch.
    static constexpr std::string_view adCost = "commodityHard:1";

    Task<> OnBootStart(int bootCount) override;
    Task<> OnEarlyTweakLoaded() override;
    Task<> OnProfileReady(int bootCount) override;

private:
    struct Availability {
        bool areCriteriaMet = false;
        double nextCheck = 0; ///< in unscaled time
    };
    class Playback;
    class Video;

    /// Nothing if the player can watch one.
    std::optional<AdvertResult> WhyNot(Zone zone) const;
    bool IsCoolingDown(Zone zone) const;
    void Forget(Zone zone);
    /// Whether it's granted though there may be no advert.
    bool IsPassthrough(Zone zone) const;
    Task<AdvertResult> PlayVideo(Zone zone);
    Task<std::optional<RewardTable>> Collect(Zone zone, bool forGold);
    /// What he is told who gets nothing.
    static std::string GetViewFailure(Zone zone, AdvertResult result, bool forGold);

    mutable std::array<Availability, zoneCount> availabilities;
    int playbacks = 0;
    double refusedUntil = 0; ///< in unscaled time
};
