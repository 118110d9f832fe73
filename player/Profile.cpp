/*
 * Writes the profile as labelled lines, leaving out what doesn't apply at the moment. ProfID and
 * AnalID come from the ProfileManager and not from this object, so they are those of the current
 * player whichever Profile is written.
 */
#include "player/Profile.h"

#include "player/ProfileManager.h"

std::string Profile::ToString() const
{
    const ProfileManager& player = *ProfileManager::Instance();
    std::string text = name.text + "\n";
    const auto add = [&text](std::string_view label, const auto& value) { text += fmt::format("{} {}\n", label, value); };

    add("ProfID", player.GetUID().Text());
    add("AnalID", player.GetAnalID().Text());
    add("AdminID", adminID);
    add("InviteID", inviteID);
    add("InviteUsed", inviteUsed ? "True" : "False");
    if (cartelUID.Valid())
        add("Cartel", cartelUID.Text());
    if (reqCartelMsg.Valid())
        add("Cartel request", reqCartelMsg.Text());
    add("FirstLogin", firstLogin.SendString());
    add("Language", language);
    add("NGC4826", role);
    // A ban that is over isn't shown.
    if (chatBanUntil.IsInTheFuture())
        add("Chat Ban", chatBanUntil.SendString());
    add("InitialRewardIndex", initialRewardIndex);
    add("InitialRewardTime", initialRewardTime.SendString());
    add("ConstantRewardIndex", constantRewardIndex);
    add("ConstantRewardTime", constantRewardTime.SendString());
    // The number stands beside its bits: 5 gives "5 (101)". The cast makes a negative number show
    // its bits and not a minus sign.
    add("Push Notifications", fmt::format("{} ({:b})", pushNotifs, static_cast<std::uint32_t>(pushNotifs)));
    // A status that the enumeration lacks has no enumerator, and is written as its number with
    // "?".
    const reflect::Enumerator* status = reflect::TypeOf<PrivateChatStatus>()->FindEnumerator(static_cast<std::int64_t>(pmStatus));
    add("Private Messaging", fmt::format("{} ({})", static_cast<int>(pmStatus), status ? status->name : "?"));
    for (const std::string& offer : consumedOffers)
        add("ConsumedOffers", offer);
    return text;
}

#include "player/Profile.described.h"
