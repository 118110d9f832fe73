/*
 * Brings the device's topic subscriptions in line with the profile. Sync decides for each topic
 * whether it's wanted, and TopicCache lets a request through only if it's new. The cache is read
 * from the preferences at the start and saved at the end; when the settings switch it off, each
 * Sync sends every request again. Without a service nothing happens.
 */
#include "platform/PushTopics.h"

#include "data/PlayerPrefsHelper.h"
#include "engine/Map.h"
#include "engine/platform/Preferences.h"
#include "platform/NotificationConsent.h"
#include "platform/PushMessages.h"
#include "player/ProfileManager.h"
#include "server/GameServer.h"
#include "tuning/MetaConsts.h"

namespace
{

/// What this device has asked for already.
class TopicCache
{
public:
    TopicCache() : subscribed(Read("SubscribedTopics")), unsubscribed(Read("UnsubscribedTopics")) {}

    /// Whether that is new.
    bool Subscribe(const std::string& topic) { return Move(topic, unsubscribed, subscribed); }
    bool Unsubscribe(const std::string& topic) { return Move(topic, subscribed, unsubscribed); }
    void Save() const
    {
        if (!IsOn())
            return;
        PlayerPrefsHelper::WriteStringHashSet("SubscribedTopics", subscribed);
        PlayerPrefsHelper::WriteStringHashSet("UnsubscribedTopics", unsubscribed);
        Preferences::Save();
    }

private:
    static bool IsOn() { return MetaConstsManager::metaConsts->enableFBaseTopicCache; }
    static Set<std::string> Read(std::string_view key) { return IsOn() ? PlayerPrefsHelper::ReadStringHashSet(key) : Set<std::string>(); }
    static bool Move(const std::string& topic, Set<std::string>& from, Set<std::string>& to)
    {
        // Keeps a topic in one set at most. One that was never asked for is in neither, so even an
        // unwanted topic is unsubscribed from once.
        from.erase(topic);
        return to.insert(topic).second || !IsOn();
    }

    Set<std::string> subscribed;
    Set<std::string> unsubscribed;
};

/// "Prd-" for the servers of all players.
std::string GetPrefix()
{
    // An empty name gives no prefix, and then both AllUsers topics in Sync are the same one.
    std::string name = GameServer::ServerShortName();
    if (!name.empty())
        name[0] = static_cast<char>(std::toupper(static_cast<unsigned char>(name[0])));
    return name.empty() ? "" : name + "-";
}

bool IsInCartel()
{
    return ProfileManager::Instance()->GetProfile().cartelUID.Valid();
}

bool Wants(std::int32_t kind)
{
    return !NotificationConsent::HasGDPROptedOut() && !(ProfileManager::Instance()->GetProfile().pushNotifs & kind);
}

} // namespace

void PushTopics::Sync()
{
    IPushMessages* service = IPushMessages::Find();
    if (!service)
        return;
    const std::string prefix = GetPrefix();
    TopicCache cache;
    const auto choose = [&](const std::string& topic, bool isWanted) {
        if (isWanted && cache.Subscribe(topic))
            service->Subscribe(topic);
        else if (!isWanted && cache.Unsubscribe(topic))
            service->Unsubscribe(topic);
    };
    const bool wantsNews = Wants(PushNotifType::AdHocAlerts);
    choose("AllUsers", wantsNews);
    choose(prefix + "AllUsers", wantsNews);
    // Never wanted, since this client registers as Android; this ends a subscription that the
    // device may still have.
    choose(prefix + "IosUsers", false);
    choose(prefix + "AndroidUsers", wantsNews);
    // This topic and the next exclude each other: after he joins a clan, one Sync enters the first
    // and leaves the second.
    choose(prefix + "InAClan", wantsNews && IsInCartel());
    choose(prefix + "NotInAClan", wantsNews && !IsInCartel());
    choose(prefix + "VIPMember", wantsNews && isVIP());
    choose(prefix + "Offers", Wants(PushNotifType::OfferAlerts));
    // Comes after the requests: if the program ends before it, the next Sync repeats them instead
    // of taking them for done.
    cache.Save();
    service->SetUserProperty("notif_opt_in", wantsNews);
    service->SetUserProperty("is_clan_member", IsInCartel());
}
