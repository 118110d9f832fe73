// ShopServices.h: what the game asks of the shop, energy and VIP, and what these hear of it. See Hook.h.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Callback.h"
#include "engine/GlobalState.h"
#include "engine/Hook.h"
#include "engine/Task.h"
#include "ui/framework/element/UINotifyCounts.h"

/// The parts of the shop. Their names are stored, and analytics know them.
enum class StoreType : std::int32_t {
    Unknown = 0, ///< none: the shop's menu alone
    Offers = 1,
    Gacha = 2, ///< packs of cards and supply drops
    Cash = 3,
    Hard = 4,
    Gift = 5,
    Consumables_All = 6,
    Consumables_Scanner = 7, ///< this and the next two are sold within missions
    Consumables_SlowMo = 8,
    Consumables_Supercharge = 9,
    VIP = 10,
};

/// How far the advert is that somebody waits for.
enum class AdvertState {
    Missing, ///< there is none, and none will come for now
    Loading,
    Ready,
};

struct ShopServices {
    /// How much energy the player spends on a mission of that type, which costs "commodityEnergy:5" or the like: 0 if it costs none, and
    /// less than it says if he has chosen so. If he lacks some, he is offered it, and there is nothing if he still does then.
    static inline Hook<Task<std::optional<std::int32_t>>(std::string missionType, std::vector<std::string> costs)> getEnergy{
        [](std::string, std::vector<std::string>) -> Task<std::optional<std::int32_t>> { co_return 0; }};
    /// Whether the shop has something of that commodity now.
    static inline Hook<bool(std::string_view commodity)> isOnSale{[](std::string_view) { return false; }};
    /// A page, and an item on it, which may be empty. Until the player leaves it.
    static inline Hook<Task<>(StoreType store, std::string item)> openShop{[](StoreType, std::string) -> Task<> { co_return; }};
    /// Whether there are offers of cash or diamonds for who lacks some in the middle of a purchase, and a small shop with only these. That
    /// ends when he leaves it, or by itself when he can pay the cost for which he came: "commodityHard:5", or none.
    static inline Hook<bool(StoreType store)> hasSmallShop{[](StoreType) { return false; }};
    static inline Hook<Task<>(StoreType store, std::string cost)> openSmallShop{[](StoreType, std::string) -> Task<> { co_return; }};
    /// Zones are called as the server knows them: "Energy".
    static inline Hook<AdvertState(std::string_view zone)> getAdvertState{[](std::string_view) { return AdvertState::Missing; }};
    /// Whether it can open above the present screen.
    static inline Hook<bool()> canOpenShop{[] { return false; }};
    /// It covers the screen now, so that whatever else does that closes.
    static inline Global<Event<void()>> shopOpened;
    /// How much is new there.
    static inline Hook<UINotifyCounts()> countShopNews{[] { return UINotifyCounts(); }};
    /// The shop's item that stands for the supply drop that waits for the player, or empty.
    static inline Hook<std::string()> waitingSupplyDrop{[] { return std::string(); }};
    static inline Hook<bool()> isVIPDialogShown{[] { return false; }};
    static inline Hook<void()> openVIPOffer{[] {}};
    /// Shows the player, who has room for more of that energy, how he gets some.
    static inline Hook<void(const std::string& commodity)> lookAtEnergy{[](const std::string&) {}};
};
