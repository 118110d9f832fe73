/*
 * Finds out whether the player must accept the privacy and terms pages, asks him if so, and stores
 * what he accepted. Check compares the current addresses for his system region with the stored
 * ones, Ask repeats the panel until he accepts, and Acceptance keeps the result in the
 * preferences. GDPRCheck broadcasts that it is over whether or not he was asked.
 */
#include "flow/boot/ConsentCheck.h"

#include "core/StringHelper.h"
#include "data/PlayerPrefsHelper.h"
#include "engine/Time.h"
#include "engine/platform/Application.h"
#include "engine/platform/Preferences.h"
#include "flow/boot/BootSettings.h"
#include "player/ServerDialog.h"
#include "server/BootTweaks.h"
#include "ui/text/LanguageManager.h"
#include "ui/text/TextManager.h"

namespace
{

/// The addresses of the two pages.
struct Links {
    std::string privacy;
    std::string terms;

    // Compares both addresses, so a change to either one makes an earlier acceptance outdated.
    bool operator==(const Links&) const = default;
};

/// What the player has accepted in a region.
class Acceptance
{
public:
    // The keys contain the region, as in gdprTermsURL_DE, so what was accepted in one region
    // doesn't count in another.
    explicit Acceptance(const std::string& region)
        : privacyKey("gdprPrivacyURL_" + region), termsKey("gdprTermsURL_" + region), oldKey("gdprURL_" + region)
    {
    }

    std::optional<Links> Read() const
    {
        // Both must be stored; one alone counts as nothing accepted.
        if (!PlayerPrefsHelper::ContainsKey(privacyKey) || !PlayerPrefsHelper::ContainsKey(termsKey))
            return std::nullopt;
        return Links{PlayerPrefsHelper::ReadString(privacyKey, ""), PlayerPrefsHelper::ReadString(termsKey, "")};
    }
    /// Older versions of the game had one page, and only stored that it was accepted.
    bool HasOldForm() const { return PlayerPrefsHelper::ContainsKey(oldKey); }
    void Write(const Links& links) const
    {
        PlayerPrefsHelper::WriteString(privacyKey, links.privacy);
        PlayerPrefsHelper::WriteString(termsKey, links.terms);
        Preferences::Save();
    }

private:
    std::string privacyKey, termsKey, oldKey;
};

bool IsConsentRegion(std::string_view region)
{
    // Without tweak data no region needs consent. An entry "*" covers every region.
    const BootTweak* tweak = BootTweaks::BootTweakData();
    return tweak && std::ranges::any_of(tweak->gdprCountries, [region](const std::string& country) {
               return country == "*" || StringHelper::EqualsIgnoreCase(country, region);
           });
}

Task<> Ask(Links links)
{
    // Unscaled, so a changed or stopped game time doesn't distort how long the player took.
    const double start = Time::unscaledTime;
    ConsentCheck::asked->Broadcast("ConsentCheck::asked");
    const std::vector<std::string> answers{TextManager::Msg("TX_BTN_GDPR_Accept_V2"), TextManager::Msg("TX_BTN_GDPR_Privacy"),
                                           TextManager::Msg("TX_BTN_GDPR_Terms")};
    int views = 0;
    // Answer 0 accepts and ends the loop. 1 opens the privacy page and any other the terms, then
    // the panel returns. Who looks at both pages and then accepts has 2 views.
    while (const int answer =
               co_await ConsentCheck::panel(TextManager::Msg("TX_HDR_GDPR_V2"), TextManager::Msg("TX_MSG_GDPR_BODY_V2"), answers)) {
        Application::OpenAddress(answer == 1 ? links.privacy : links.terms);
        ++views;
    }
    ConsentCheck::given->Broadcast("ConsentCheck::given", views, Time::unscaledTime - start);
}

/// Ends when the player has accepted, or needn't be asked.
Task<> Check()
{
    BootSettings* settings = BootSettings::Instance();
    if (!settings || !settings->gdprCheck)
        co_return;
    const std::string region = LanguageManager::GetSystemRegion();
    const Links links{BootTweaks::GetPrivacyURLFromRegion(region), BootTweaks::GetTermsURLFromRegion(region)};
    const bool hasLinks = !links.privacy.empty() && !links.terms.empty();
    const bool isForced = settings->gdprForceCheck;
    const bool isConsentRegion = IsConsentRegion(region);
    // Set even if the player accepted long ago and isn't asked now, since the options depend on
    // it.
    if (hasLinks && (isConsentRegion || isForced))
        settings->supportGdpr = true;

    const Acceptance acceptance(region);
    const std::optional<Links> accepted = acceptance.Read();
    const bool hasOldForm = !accepted && acceptance.HasOldForm();
    // An empty optional is unequal to any links, so a player with nothing stored counts as new.
    // One with only the old form doesn't.
    const bool isNew = hasLinks && !hasOldForm && accepted != links;
    // If terms B were accepted and the address is now C, a consent region asks again, while
    // elsewhere the function returns and B stays stored. With force he is asked in any case.
    if (isForced || (isNew && isConsentRegion))
        co_await Ask(links);
    else if (!hasOldForm)
        co_return;
    // Reached after an acceptance, or silently for the old form, which is thereby carried over to
    // the two new keys.
    acceptance.Write(links);
}

} // namespace

Task<> ConsentCheck::GDPRCheck()
{
    co_await Check();
    over->Broadcast("ConsentCheck::over");
}
