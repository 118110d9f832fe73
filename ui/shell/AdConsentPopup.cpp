/*
 * Asks for consent, remembers the answer in the preferences and fills the dialog with the newest
 * readable texts. WhenBound registers the popup, through which the static Show finds it; Show then
 * either opens the window and keeps the callback for Answer, or calls it at once. Meanwhile
 * WhenStarted lets FetchUpdates look for newer texts, which go into a file that LoadTexts prefers
 * from then on. The stored answer is the only state that decides whether to ask.
 */
#include "ui/shell/AdConsentPopup.h"

#include <unicode/locid.h>

#include "data/Settings.h"
#include "engine/Assets.h"
#include "engine/Files.h"
#include "engine/Json.h"
#include "engine/Log.h"
#include "engine/NumberText.h"
#include "engine/Time.h"
#include "engine/platform/Application.h"
#include "engine/platform/Device.h"
#include "engine/platform/Preferences.h"
#include "engine/web/WebRequest.h"
#include "platform/CoppaGdprCompliance.h"
#include "server/GameServer.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/LanguageManager.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

constexpr const char* grantedKey = "ADS_CONSENT_GRANTED"; ///< 1 or 0 once he has answered
constexpr const char* lastCheckKey = "ADS_CONSENT_LAST_UPDATE_CHECK";
constexpr int secondsBetweenChecks = 86'400;

void Store(const char* key, std::int32_t value)
{
    Preferences::SetInt(key, value);
    Preferences::Save();
}

std::filesystem::path GetUpdatedDataPath()
{
    return Files::persistentFolder / "AdConsentTranslations.json";
}

/// "GERMAN". That of the game if the device doesn't tell.
std::string GetDeviceLanguage()
{
    const auto& languages = *LanguageManager::Instance();
    const std::string device = Device::GetLanguage();
    const std::string language = device.empty() ? languages.GetLanguageCode(languages.GameLanguage()) : device;
    // ICU would name these "Norwegian Bokmål" and "Norwegian Nynorsk", which wouldn't match.
    if (language == "nb" || language == "nn")
        return "NORWEGIAN"; // The texts don't tell its two written forms apart.
    icu::UnicodeString name;
    std::string upper;
    // "de" becomes "German" and then "GERMAN", the form in which Choose compares. Capitals follow
    // English rules on every device, since Turkish ones would turn an i into a dotted capital.
    icu::Locale(language.c_str()).getDisplayLanguage(icu::Locale::getEnglish(), name).toUpper("en").toUTF8String(upper);
    return upper;
}

/// The newest ones that can be read.
AdConsentPopup::ConsentText LoadTexts(const std::string& baseTranslations)
{
    try {
        if (const auto updated = Files::Read(GetUpdatedDataPath()))
            return AdConsentPopup::ConsentText::Read(*updated);
    } catch (const std::exception&) {
        Log::Exception("Failed to parse updated localization file");
    }
    // Outside the try: if these texts can't be read either, the exception goes to the caller.
    return AdConsentPopup::ConsentText::Read(Assets::ReadFile(baseTranslations).value_or(""));
}

} // namespace

AdConsentPopup::ConsentText AdConsentPopup::ConsentText::Read(std::string_view json)
{
    auto texts = FromJson<ConsentText>(json);
    // Choose relies on there being at least one text, and FetchUpdates sends the number to the
    // service.
    if (texts.texts.empty() || !FromText<std::int32_t>(texts.lastUpdated))
        throw std::runtime_error("there are no texts, or their number is missing");
    return texts;
}

const AdConsentPopup::Localization& AdConsentPopup::ConsentText::Choose(std::string_view language) const
{
    const auto exact = std::ranges::find(texts, language, &Localization::language);
    if (exact != texts.end())
        return *exact;
    // Searched from the end, so of several defaults the last one counts. Without any, the first
    // text of all is taken. The result refers into texts and lives no longer than they do.
    const auto usual = std::ranges::find(texts.rbegin(), texts.rend(), "DEFAULT", &Localization::language);
    return usual == texts.rend() ? texts.front() : *usual;
}

void AdConsentPopup::WhenBound()
{
    instance = this;
    buttonOptIn->WhenClicked(Bind(this, [](AdConsentPopup& self) { self.Answer(true); }));
    buttonOptOut->WhenClicked(Bind(this, [](AdConsentPopup& self) { self.Answer(false); }));
    buttonLearnMore->WhenClicked(Bind(this, [](const AdConsentPopup& self) { Application::OpenAddress(self.learnMoreLink); }));
}

void AdConsentPopup::WhenStarted()
{
    if (IsAnswered())
        return;
    // Must come before the request, which sends the lastLocalUpdate that is set here.
    PopulateDialog();
    StartRoutine(FetchUpdates());
}

// ---- The question

void AdConsentPopup::Show(const Callback<void()>& onPopupClosed)
{
    const std::string country = Device::GetCountry();
    if (!IsAnswered() && !country.empty() && !CoppaGdprCompliance::IsGdprCountry(country))
        Store(grantedKey, 1);
    AdConsentPopup* popup = instance->Get();
    // Asked again, because the lines above may just have stored an answer. Without a popup the
    // callback comes at once, though the question stays open.
    if (!IsAnswered() && popup) {
        popup->PopulateDialog(); // The player may have chosen another language since.
        popup->closed.Add(onPopupClosed);
        popup->window->SetActive(true);
    } else if (onPopupClosed) {
        onPopupClosed();
    }
}

bool AdConsentPopup::IsAnswered()
{
    // -1 is neither answer, so a stored refusal, 0, counts as answered too.
    return Preferences::GetInt(grantedKey, -1) != -1;
}

bool AdConsentPopup::HasGrantedConsent()
{
    return Preferences::GetInt(grantedKey) == 1;
}

void AdConsentPopup::Answer(bool isGranted)
{
    // Stored before the broadcast, so that listeners who ask HasGrantedConsent get the new answer.
    Store(grantedKey, isGranted);
    // The lines below still use the popup's members, so they rely on Destroy not freeing it at
    // once.
    World::Destroy(&GetSceneObject());
    window->SetActive(false);
    closed.Broadcast("AdConsentPopup::closed");
}

// ---- Its texts

void AdConsentPopup::PopulateDialog()
{
    const ConsentText all = LoadTexts(baseTranslations);
    lastLocalUpdate = all.lastUpdated;
    // Refers into all, which has to outlive it.
    const Localization& texts = all.Choose(GetDeviceLanguage());
    uiTextBlockHeader->SetText(texts.header);
    uiTextBlockBody->SetText(texts.body);
    uiTextBlockConfirm->SetText(texts.confirmText);
    uiTextBlockOptOutDetails->SetText(texts.optOutDetails);
    buttonOptIn->SetText(texts.optInText);
    buttonOptOut->SetText(texts.optOutText);
    buttonLearnMore->SetText(texts.learnMoreText);
    learnMoreLink = texts.learnMoreLink;
}

Task<> AdConsentPopup::FetchUpdates()
{
    const std::string service = Settings::Has("consentTextsAddress") ? Settings::Get("consentTextsAddress") : "";
    const std::int64_t now = Time::UnixMilliseconds() / 1000;
    // Added in 64 bits, so that a late time can't overflow. After a check at second 1,000,000 the
    // next may come at 1,086,400.
    if (!GameServer::IsPrivate(service + "/") || now < std::int64_t{Preferences::GetInt(lastCheckKey)} + secondsBetweenChecks)
        co_return;
    const auto request = std::make_shared<WebRequest>(fmt::format("{}/prod/getconsenttranslations?lastUpdate={}&lang={}", service,
                                                                  lastLocalUpdate, WebRequest::Escape(GetDeviceLanguage())));
    request->Send();
    co_await request;
    // A failed request doesn't store the time, so the next start may try again.
    if (request->IsNetworkError() || request->IsHttpError()) {
        Log::Info(fmt::format("[Consent] Request error: {}", request->GetError()));
        co_return;
    }
    // From here on the wait begins, even if the reply turns out to be unusable.
    Store(lastCheckKey, static_cast<std::int32_t>(now));
    const JsonValue reply = JsonValue::Parse(request->GetBody());
    constexpr std::int64_t nothingNewer = 204;
    // This code stands inside the JSON reply; it isn't the HTTP status.
    if (reply["statusCode"] == JsonValue(nothingNewer))
        co_return;
    // The body is a string that holds JSON itself, so it is parsed a second time.
    const auto* texts = reply["body"].TryGet<std::string>();
    if (!texts)
        throw std::runtime_error("The service for consent texts has sent none");
    ConsentText::Read(*texts); // They only take the place of others if they can be read.
    Files::ReplaceInCache(GetUpdatedDataPath(), *texts);
    // Reads the file just written, and so also changes a dialog that is already open.
    PopulateDialog();
}

#include "ui/shell/AdConsentPopup.described.h"
