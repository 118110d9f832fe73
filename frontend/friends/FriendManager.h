// FriendManager.h: what becomes of the player's friends: he asks others, accepts them, and sends presents.
//
//     if (FriendManager::Instance()->GetFriendStatus(id) == FriendManager::Status::Unknown)
//         World::StartTask(FriendManager::Instance()->InvitePlayer(id));
//     FriendManager::friendsChanged->Add(Bind<&Page::ShowFriends>(this));
//
// The friends themselves are the cashFriendData (player/FriendRequests.h).
#pragma once

#include "core/IGameFlow.h"
#include "core/Singletons.h"
#include "player/FriendRequests.h"
#include "ui/framework/element/UINotifyCounts.h"

enum class MenuModes : std::int32_t;

class FriendManager final : public MonoSingletonAuto<FriendManager>, public IGameFlow
{
    REFLECTED_OBJECT(FriendManager)

public:
    enum class Status {
        Unknown,
        Invited,   ///< the player has asked him; after some time that's over
        Requested, ///< or he the player
        GameFriend,
        LinkFriend ///< one of them has come by the other's link
    };

    // ---- Whether there are friends at all, and whether they can be invited from outside

    static bool GetIsFriendSystemEnabled();
    static bool GetIsInviteSystemEnabled();

    // ---- Who is what

    Status GetFriendStatus(const MetaID& player) const;
    static Status GetFriendStatus(const MetaCashFriend& player);
    struct Counts {
        std::int32_t game = 0, link = 0, invited = 0, requested = 0;
    };
    static Counts GetTotalFriendCounts();

    // ---- What the player does. Each shows the wait sign, and tells him what has become of it, or why it can't be. One goes on at a time:
    // the others are declined. Done when he has read it

    /// Asks him to be a friend. If there are too many, the player can go and look after them, if there is a way to that.
    Task<Outcome> InvitePlayer(MetaID player, Callback<void()> manage = {});
    Task<Outcome> AcceptFriend(MetaID player);
    /// Also takes back what was asked, and declines what the other one has asked.
    Task<Outcome> RemoveFriend(MetaID player);
    /// Takes the presents that wait from him, and sends him one.
    Task<Outcome> AcceptAndSendGift(MetaID player);
    Task<Outcome> AcceptAndSendGiftsToAll();

    /// Something is another than before, whoever has done it. Called also before a dialog about it has closed.
    static inline Global<Event<void()>> friendsChanged;

    // ---- What the server knows. Both fetch it if it's old

    /// Returns whether there is something new.
    Task<bool> ValidateFriendCache();
    Task<> ValidateCandidateCache();
    /// Players whom he could ask. Empty until they have been fetched.
    const std::vector<MetaFriendCandidate>& GetCandidates() const { return candidates; }

    // ---- Links by which others come into the game

    /// Gives him his own.
    Task<> ShowInviteContactUI();
    /// The player is about to have another level. If he has come by a link, it may count from now on.
    static Task<> UseInvite(std::int32_t levelBefore, std::int32_t levelNow);

    // ---- What waits for him

    UINotifyCounts GetNotifyCount() const;
    static std::int64_t GetNotifyCount_FriendRequests() { return GetTotalFriendCounts().requested; }
    static std::int64_t GetNotifyCount_GiftsToSend();
    /// Whether he has never seen his friends' page.
    static bool GetNotifyState_VisitPage();
    static void SetNotifyState_VisitPage(bool isNew);

    void OnCreate() override;
    void EachFrame() override;
    Task<> OnProfileReady(int bootCount) override;

private:
    /// While it lives, no other action begins.
    class Action
    {
    public:
        explicit Action(FriendManager& manager) : manager(manager) { manager.isActing = true; }
        ~Action() { manager.isActing = false; }
        Action(const Action&) = delete;

    private:
        FriendManager& manager; ///< whose task holds this, and with it his memory
    };

    void OnFriendDataChangedSignal() { hasNewContent = true; }
    void OnScreenBegan(MenuModes mode);
    Task<bool> FetchFriends();
    /// Sends it, and tells the others if it was done.
    Task<Outcome> Act(Callback<std::shared_ptr<RequestHandle>()> send, bool tellsIfDeclined = true);
    Task<Outcome> ExchangeGifts(Callback<std::shared_ptr<RequestHandle>()> send, std::string reason);
    Task<> StorePendingInvite();

    // All times are real ones of this device, in seconds.
    std::optional<double> lastUpdate; ///< nothing until it has succeeded, which holds for the next, too
    std::optional<double> lastCandidateCacheUpdate;
    double nextCheck = 0; ///< whether there is something to ask the server
    bool hasNewContent = false;
    ResultHandle<bool> running;
    std::vector<MetaFriendCandidate> candidates;
    bool isActing = false;
    bool isInvitePending = false; ///< perhaps: one is sent once after each boot
};
