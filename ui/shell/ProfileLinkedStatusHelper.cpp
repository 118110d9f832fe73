/*
 * Words a dialog about how the player's profile is tied to his platform account, shows it, and
 * signs him in or out as he chooses. The status dialog and the reminder differ in their texts, and
 * then share ShowStatusDialogWithSignInOptions. The reminder also stores its time in the
 * preferences, which CanShowProfileNotLinkedDialog later compares with an interval from the tuning
 * constants. Without a platform account the helpers report it as unsupported and signed out.
 */
#include "ui/shell/ProfileLinkedStatusHelper.h"

#include "core/UnixTime.h"
#include "data/PlayerPrefsHelper.h"
#include "engine/NumberText.h"
#include "engine/Time.h"
#include "player/PlatformAccount.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/text/TextManager.h"

using Permutation = ProfileManager::ProfilePermutationEnum;

namespace
{

constexpr const char* lastShown = "NOT_LINKED_NAG"; ///< in units of 100 nanoseconds since the year 1, UTC
// 3,600 seconds of 10,000,000 units each.
constexpr std::int64_t unitsInHour = 36'000'000'000;
// Added to a time that counts from 1970, so that it counts from the year 1 like the stored one.
constexpr std::int64_t unitsUntil1970 = 621'355'968'000'000'000;

std::int64_t GetTime()
{
    // A millisecond has 10,000 units, so one second after 1970 adds 10,000,000.
    return unitsUntil1970 + Time::UnixMilliseconds() * 10'000;
}

std::string Text(std::string_view name)
{
    // "SignIn" asks for the text TX_PROFILESTATUS_SignIn, so names passed here have to match the
    // ends of existing keys.
    return TextManager::Msg(fmt::format("TX_PROFILESTATUS_{}", name));
}

bool IsSupported()
{
    const IPlatformAccount* account = IPlatformAccount::Find();
    return account && account->IsSupported();
}

bool IsSignedIn()
{
    const IPlatformAccount* account = IPlatformAccount::Find();
    return account && !account->GetUserID().empty();
}

std::string_view FindMessage(Permutation permutation)
{
    switch (permutation) {
    case Permutation::NoAuthAccountProfNotLinked:
        return "NotLinked";
    case Permutation::NoAuthAccountProfLinked:
        return "LinkedButNoAuthAcct";
    case Permutation::AuthAccountJustLinkedToThisProf:
    case Permutation::AuthAccountLinkedToThisProf:
        // The permutation tells how the profile is linked, not whether the account is signed in
        // now, so that is asked separately. A linked profile without a signed-in account gets
        // "LinkedButNoAuthAcct".
        return IsSignedIn() ? "LinkedToAuthAcct" : "LinkedButNoAuthAcct";
    case Permutation::AuthAccountNotLinkedProfLinked:
    case Permutation::AuthAccountLinkedProfLinkedToOther:
        return "LinkedToOtherAuthAcct";
    case Permutation::AuthAccountLinkedProfNotLinked:
        return IsSignedIn() ? "CannotLinkToAuthAcct" : "NotLinked";
    default:
        return "Unknown";
    }
}

} // namespace

ProfileLinkedStatusHelper::Texts ProfileLinkedStatusHelper::GenerateProfileStatusDialogText()
{
    const auto* player = ProfileManager::Instance();
    const std::string_view message = FindMessage(player->profilePermutation);
    // For a permutation that has no message, the status stays "Unknown" too, whatever
    // IsProfileSecured says.
    const char* status = message == "Unknown" ? "Unknown" : player->IsProfileSecured() ? "Secured" : "Unsecured";
    // The body has a line for the platform, one for the profile, and then the message. Where the
    // platform isn't supported, NoPlatform_GPG takes the message's place.
    return {Text("DialogTitle_GPG"),
            fmt::format("{} : {} \n\n {} : {}\n\n{}", Text("Platform_GPG"), Text(IsSignedIn() ? "Connected" : "Disconnected"),
                        Text("PlayerProfile"), Text(status), Text(fmt::format("{}_GPG", IsSupported() ? message : "NoPlatform")))};
}

ProfileLinkedStatusHelper::Texts ProfileLinkedStatusHelper::GenerateProfileNotLinkedDialogText()
{
    const bool isOther = ProfileManager::Instance()->profilePermutation == Permutation::AuthAccountLinkedProfNotLinked && IsSignedIn();
    // Missing support comes first, as advice to sign in would be of no use then. Another account
    // is advised when the one signed in already belongs to a different profile.
    const char* advice = !IsSupported() ? "InstallSocialApp" : isOther ? "SignInOtherAccount" : "SignIn";
    return {Text("NotLinked_Title"), fmt::format("{}\n\n{}", Text("NotLinked_Body_GPG"), Text(fmt::format("Advice_{}_GPG", advice)))};
}

Task<> ProfileLinkedStatusHelper::ShowLinkedStatusDialog()
{
    co_await ShowStatusDialogWithSignInOptions(GenerateProfileStatusDialogText());
}

Task<> ProfileLinkedStatusHelper::ShowProfileNotLinkedDialog()
{
    // Written before the dialog opens, so the interval counts from its showing, even if the game
    // ends while it is up.
    PlayerPrefsHelper::WriteString(lastShown, std::to_string(GetTime()));
    co_await ShowStatusDialogWithSignInOptions(GenerateProfileNotLinkedDialogText());
}

Task<> ProfileLinkedStatusHelper::ShowStatusDialogWithSignInOptions(Texts texts)
{
    using Layout = ModalDialog_GenericConfirmation::Layout;

    const bool canChange = IsSupported();
    // Kept from before the wait, so that the action matches the caption the player has read, even
    // if he is signed in or out meanwhile.
    const bool wasSignedIn = IsSignedIn();
    const char* positive = !canChange ? "OK" : wasSignedIn ? "SignOut" : "SignIn";
    const bool isChosen =
        co_await ModalDialog_GenericConfirmation::Ask({.title = std::move(texts.title),
                                                       .prompts = {std::move(texts.body)},
                                                       .positivePrompt = Text(positive),
                                                       .negativePrompt = Text("OK"),
                                                       .fader = DialogBasePayload::FaderType::Dark,
                                                       .layout = canChange ? Layout::TwoButton : Layout::OneButtonPositive});
    IPlatformAccount* account = IPlatformAccount::Find();
    // Without support the one button only closes the dialog, so even a positive answer does
    // nothing.
    if (!canChange || !isChosen || !account)
        co_return;
    if (wasSignedIn) {
        account->SignOut();
        co_return;
    }
    // Lives to the end of the coroutine and so spans the whole sign-in. It needs its name: a
    // temporary would be gone before the next line.
    const UIHelper::ServerWaitScope wait;
    co_await account->SignIn();
}

bool ProfileLinkedStatusHelper::CanShowProfileNotLinkedDialog()
{
    const IPlatformAccount* account = IPlatformAccount::Find();
    // While a sign-in is under way the reminder is held back, as its outcome may still change the
    // profile's state.
    return MetaConstsManager::metaConsts->savePopupsEnabled && !HasShownProfileNotLinkedDialogRecently() &&
           !(account && account->IsSigningIn()) && !ProfileManager::Instance()->IsProfileSecured();
}

bool ProfileLinkedStatusHelper::HasShownProfileNotLinkedDialogRecently()
{
    // A missing or unreadable time counts as 0, the year 1. That is so many hours ago that the
    // reminder isn't held back.
    const std::int64_t last = FromText<std::int64_t>(PlayerPrefsHelper::ReadString(lastShown, "0")).value_or(0);
    // Dividing as floating point keeps parts of an hour: 54,000,000,000 units are 1.5 hours, which
    // is still recent for an interval of 2.
    const double hours = (static_cast<double>(GetTime()) - static_cast<double>(last)) / unitsInHour;
    return hours < MetaConstsManager::metaConsts->savePopupIntervalHours;
}
