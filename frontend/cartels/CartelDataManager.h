// CartelDataManager.h: the cartels that the game has heard of, and the player's place in his own.
//
//     const CartelPtr cartel = co_await CartelDataManager::Instance()->Fetch(id);
//     if (!cartel)
//         co_return; // The player has been told.
//
// What is older than half of MetaConsts::cartelMemberUpdateMinutes is fetched anew, and shown until that has come.
#pragma once

#include "core/IGameFlow.h"
#include "core/Singletons.h"
#include "frontend/cartels/CartelData.h"

/// It also tells the server of the player now and then, while he is in the menus, so that the others see that he is there.
class CartelDataManager final : public MonoSingletonAuto<CartelDataManager>, public IGameFlow
{
    REFLECTED_OBJECT(CartelDataManager)

public:
    using MemberPtr = std::shared_ptr<const MetaCartelMember>;

    // ---- What is known. These never ask the server, and are null if nothing is

    CartelPtr GetCached(const MetaID& cartel) const;
    CartelPtr GetCachedPlayerCartel() const;
    /// Whether it would be fetched anew.
    bool IsOld(const MetaID& cartel) const;
    /// The player's own membership.
    const MemberPtr& GetCachedPlayerCartelMember() const { return playerMember.value; }

    // ---- The same, or from the server if it's missing or old. The player waits for that. Null if it failed, and for no cartel

    Task<CartelPtr> Fetch(MetaID cartel, bool anew = false);
    Task<CartelPtr> FetchPlayerCartel(bool anew = false);
    Task<MemberPtr> FetchPlayerCartelMember(bool anew = false);

    // ---- Something has changed, so that it must be fetched anew

    /// It's forgotten at once. For the player's own cartel, so is his membership.
    void DropCache(const MetaID& cartel);
    void DropPlayerCache();
    void DropAllCaches();
    /// Somebody has come into the player's cartel, or has another rank there: it's shown as it was until it has been fetched anew, which
    /// whoever shows it sees to.
    void AgePlayerCache();
    /// Only its cards are fetched next time.
    void DropCardsCache(const MetaID& cartel);
    void DropPlayerCardsCache();

    // ---- When the server hears of the player

    /// Zero for never.
    static ServerTime::Span GetRefreshMemberPeriod();
    static ServerTime::Span GetCacheLifetime() { return GetRefreshMemberPeriod() / 2; }
    /// It has just heard of him.
    void Kick();
    /// It should as soon as possible.
    void ForceCartelMemberUpdate() { refreshMemberDataTimer = 0; }

    void OnBootComplete(int bootCount) override;
    void EachFrame() override;

private:
    /// Fetches are numbered, so that one that ends late doesn't take the place of what is newer.
    template<class T>
    struct Cached {
        std::shared_ptr<const T> value;
        DateTime fetched;
        std::int32_t number = 0; ///< of the fetch that brought it, or of the last before it was forgotten
        ResultHandle<std::shared_ptr<const T>> running;

        void Drop(std::int32_t lastNumber)
        {
            value = nullptr;
            number = lastNumber;
            running = {};
        }
        void Store(std::shared_ptr<const T> newValue, std::int32_t newNumber);
    };
    struct CachedCartel : Cached<CartelData> {
        DateTime cardsFetched;
    };

    Task<CartelPtr> FetchCartel(MetaID cartel);
    Task<CartelPtr> FetchCards(MetaID cartel);
    Task<MemberPtr> FetchMember(bool tellsOthers);
    static bool IsFresh(DateTime fetched);

    Map<MetaID, CachedCartel> cartels;
    Cached<MetaCartelMember> playerMember;
    std::int32_t lastFetch = 0;
    double refreshMemberDataTimer = 300; ///< in seconds
    std::string toldName;                ///< of the player, when the server last heard of him
};
