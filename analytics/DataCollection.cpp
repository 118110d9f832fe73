/*
 * Turns events into encrypted JSON envelopes and keeps them in a queue, in memory and on disk,
 * until they are posted. The reporting methods collect their own fields and hand them to Track,
 * which adds the standard ones, encrypts, queues and saves. The player's id is the switch:
 * OnProfileReady sets it, and while it is empty no report is made or posted. EachFrame starts a
 * round of posting when the consent gate is open and the pause is over.
 */
#include "analytics/DataCollection.h"

#include <ctime>

#include <openssl/rand.h>

#include "analytics/ConsentGate.h"
#include "core/StringHelper.h"
#include "data/Base64.h"
#include "data/Cipher.h"
#include "data/SealedText.h"
#include "data/Settings.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/NumberText.h"
#include "engine/Time.h"
#include "engine/platform/Device.h"
#include "engine/platform/Preferences.h"
#include "engine/web/WebRequest.h"
#include "platform/ConsentManager.h"
#include "platform/CoppaGdprCompliance.h"
#include "player/ProfileManager.h"
#include "server/BundleVersion.h"
#include "server/GameServer.h"

namespace
{

const ServiceRegistration<DataCollection> registration;

constexpr std::string_view sdkVersion = "4.7";
constexpr std::string_view appName = "vexmorland"; ///< by which the service knows the game
const std::string appVersion = ToText(GetBundleVersionCode());
constexpr double secondsBetween = 30;
constexpr const char* prefsKeyInstall = "VORLDATA_ATTRIBUTION";
constexpr const char* prefsKeyFbConnected = "VORLDATA_FBCONNECTED";
constexpr const char* prefsKeyIsMinor = "VORLDATA_ISMINOR";
constexpr const char* prefsKeyFTUE = "VORLDATA_FTUE";
const std::string sealEntry = "DataCollection";

std::filesystem::path StorePath()
{
    return Files::persistentFolder / "DataCollection.bin";
}

std::string MakeRandomBytes(int size)
{
    std::string bytes(static_cast<std::size_t>(size), '\0');
    if (RAND_bytes(reinterpret_cast<unsigned char*>(bytes.data()), size) != 1)
        throw std::runtime_error("There are no random numbers for a report.");
    return bytes;
}

// Sixteen random bytes as 32 hex digits without dashes; the width of two keeps a leading zero, so
// that byte 10 becomes "0a".
std::string MakeUuid()
{
    std::string digits;
    for (const unsigned char byte : MakeRandomBytes(16))
        digits += fmt::format("{:02x}", byte);
    return digits;
}

// Gives the vector and the encrypted text, both in Base64. The vector is new for each text and
// needed to decrypt it, so it travels along; a colon never occurs in Base64, so the two can be
// split there.
std::string Encrypt(const std::string& text)
{
    const CipherKey key{Settings::Get("dataCollectionKey"), MakeRandomBytes(16)};
    return ToBase64(key.vector) + ":" + ToBase64(EncryptAes(text, key, CipherPadding::Number));
}

/// Whole hours from UTC.
int GetTimezoneOffset()
{
    const std::time_t now = std::time(nullptr);
    std::tm local{};
    localtime_r(&now, &local);
    // The offset is in seconds and the division cuts toward zero: 19800 (5:30 ahead) gives 5, and
    // -12600 gives -3.
    return static_cast<int>(local.tm_gmtoff / 3600);
}

bool IsMinor()
{
    return Preferences::GetInt(prefsKeyIsMinor) == 1;
}

JsonMembers ToFields(const DataCollection::Person& person)
{
    return {{"email", person.email}, {"firstName", person.firstName}, {"lastName", person.lastName}};
}

/// True if there may be one.
bool HasSettings()
{
    return Settings::Has("dataCollectionAddress") && Settings::Has("dataCollectionKey") &&
           GameServer::IsPrivate(Settings::Get("dataCollectionAddress"));
}

std::string After(const std::string& text, std::string_view marker)
{
    const std::size_t found = text.find(marker);
    return found == std::string::npos ? "" : text.substr(found + marker.size());
}

} // namespace

// The order of the names decides, not their place in the text: the first in the list that occurs
// anywhere is taken. "iPhone OS 16.1" matches IPHONE and gives "IOS" and "16.1"; "Windows 11"
// gives "WINDOWS" without a version.
DataCollection::OperatingSystem DataCollection::ReadOperatingSystem(const std::string& description)
{
    std::string capitals = description;
    std::ranges::transform(capitals, capitals.begin(), [](char c) { return c >= 'a' && c <= 'z' ? static_cast<char>(c - 'a' + 'A') : c; });
    for (const char* name : {"ANDROID", "IOS", "IPHONE", "MAC", "OSX", "WINDOWS", "PC", "FIREOS", "LINUX"}) {
        if (capitals.find(name) == std::string::npos)
            continue;
        if (std::string_view(name) == "ANDROID") { // "Android OS 10 / API-29 (...)"
            // Without " /" the search gives npos, and the smaller value, the size, leaves the text
            // whole. The example becomes "ANDROID OS 10" and gives "10"; "Android 12" has no "S "
            // and gets its "12" from behind "D ".
            capitals.resize(std::min(capitals.find(" /"), capitals.size()));
            const std::string version = After(capitals, "S ");
            return {name, version.empty() ? After(capitals, "D ") : version};
        }
        const bool isPhone = std::string_view(name) == "IOS" || std::string_view(name) == "IPHONE";
        return {isPhone ? "IOS" : name, isPhone ? After(capitals, "S ") : ""};
    }
    return {description, ""};
}

Task<> DataCollection::OnProfileReady(int /*bootCount*/)
{
    playerId = HasSettings() ? ProfileManager::Instance()->InviteID() : "";
    if (playerId.empty())
        co_return;
    // Before the first report, since Track saves the queue over the file and would wipe out what
    // an earlier run left there.
    Load();
    TrackSessionStart();
    if (!earlyAttribution.empty())
        TrackAppInstall(std::exchange(earlyAttribution, {}));
}

// ---- Reports

void DataCollection::TrackSessionStart()
{
    Track("sessionStart", {});
}

// Before the login the attribution is only remembered, a later one replacing an earlier, and
// OnProfileReady hands it in again. Afterwards it is compared with the one last told, so a changed
// attribution is reported anew.
void DataCollection::TrackAppInstall(const std::string& attribution)
{
    if (playerId.empty())
        earlyAttribution = attribution;
    if (playerId.empty() || Preferences::GetText(prefsKeyInstall) == attribution)
        return;
    Track("attribution", {{"installAttribution", attribution}});
    Preferences::SetText(prefsKeyInstall, attribution);
}

void DataCollection::TrackUserAge(int age)
{
    TrackIsMinor(CoppaGdprCompliance::IsMinor(age, Device::GetCountry()));
}

void DataCollection::TrackIsMinor(bool isMinor)
{
    Preferences::SetInt(prefsKeyIsMinor, isMinor ? 1 : 0); // First, since it counts for all others.
    Track("userInfo", {{"isMinor", ToText(isMinor)}});
}

void DataCollection::TrackFacebookConnected(const Person& person)
{
    if (playerId.empty() || IsMinor())
        return;
    Track("facebookConnected", ToFields(person));
    Preferences::SetInt(prefsKeyFbConnected, 1);
    ConsentManager::CreateDataSubject(person.email, person.firstName, person.lastName);
}

void DataCollection::TrackSweepstakesEntry(const Person& person, const std::string& sweepsId, std::int32_t quantity)
{
    if (IsMinor())
        return;
    JsonMembers fields{{"sweepsEventID", sweepsId}, {"quantity", ToText(quantity)}};
    for (const auto& [name, value] : ToFields(person))
        fields[name] = value;
    Track("sweepstakes", fields, "sweepstakes");
    // Lifts the pause, so that an entry needn't wait out the 30 seconds: a round can start in the
    // next frame, or right after one that is running.
    nextPost = 0;
}

void DataCollection::TrackFtueProgress(std::int32_t step)
{
    const std::string key = prefsKeyFTUE + std::to_string(step);
    // Before the login the step isn't marked as told, so it can still be reported later.
    if (playerId.empty() || Preferences::Has(key))
        return;
    Track("ftue", {{"ftueStep", ToText(step)}});
    Preferences::SetInt(key, 1);
}

void DataCollection::TrackMarketingOptIn(bool optIn, const Person& person)
{
    if (IsMinor())
        return;
    JsonMembers fields{{"optInMarketing", ToText(optIn)}};
    for (const auto& [name, value] : ToFields(person))
        fields[name] = value;
    Track("userInfo", fields);
}

void DataCollection::TrackCustomPayload(const JsonMembers& fields)
{
    const bool isPersonal =
        std::ranges::any_of(std::array{"email", "firstName", "lastName"}, [&](auto name) { return fields.contains(name); });
    if (!isPersonal || !IsMinor())
        Track("userInfo", fields);
}

JsonMembers DataCollection::MakeStandardFields(std::string_view eventName) const
{
    const OperatingSystem system = ReadOperatingSystem(Device::GetOperatingSystem());
    return {{"eventUUID", MakeUuid()},
            {"timestamp", std::to_string(Time::UnixMilliseconds() / 1000)},
            {"userID", playerId},
            {"appName", appName},
            {"appVersion", appVersion},
            {"eventName", eventName},
            {"country", Device::GetCountry()},
            {"timezoneOffset", std::to_string(GetTimezoneOffset())},
            {"deviceModel", Device::GetModel()},
            {"deviceOS", system.name},
            {"deviceOSVersion", system.version}};
}

void DataCollection::Track(std::string_view eventName, const JsonMembers& fields, std::string_view service)
{
    if (playerId.empty() || reports.size() >= mostWaiting)
        return;
    JsonMembers record = MakeStandardFields(eventName);
    // A clash with a standard field throws before anything is queued, rather than replacing, say,
    // the userID.
    for (const auto& [name, value] : fields) {
        if (record.contains(name))
            throw std::invalid_argument(fmt::format("each report has the field {}", name));
        record[name] = value;
    }
    JsonMembers told;
    for (const auto& [name, value] : record) {
        if (value != JsonValue(""))
            told[name] = value;
    }
    try {
        const JsonValue envelope =
            JsonMembers{{"sdk", sdkVersion}, {"app", appName}, {"version", appVersion}, {"data", Encrypt(JsonValue(told).ToText())}};
        reports.push_back({std::string(service), envelope.ToText()});
    } catch (const std::exception&) {
        Log::Exception("DataCollection"); // The key may be a wrong one, which is no reason to end a boot.
        return;
    }
    Save();
}

// ---- The queue

void DataCollection::EachFrame()
{
    // One round at a time, since PostAll keeps an index into the queue while it waits, and a
    // second round could erase reports under it.
    if (posting.IsRunning() || reports.empty() || playerId.empty() || Time::RealtimeSinceStart() < nextPost || !ConsentGate::IsOpen())
        return;
    posting = StartRoutine(PostAll());
}

// Sends one report after another and removes each as soon as it went through. A failed one is
// stepped over and stays for a later round: of A, B and C, if A fails and B succeeds, B is erased
// at index 1, C moves up to 1 and is sent next, and A remains.
Task<> DataCollection::PostAll()
{
    nextPost = Time::RealtimeSinceStart() + secondsBetween;
    for (std::size_t index = 0; index < reports.size();) { // New ones come at the end.
        const auto request = std::make_shared<WebRequest>(Settings::Get("dataCollectionAddress") + reports[index].service);
        request->SetBody(reports[index].envelope, "application/json");
        request->SetTimeout(secondsBetween);
        request->Send();
        co_await request;
        if (!request->GetError().empty()) {
            Log::Warning(fmt::format("DataCollection: {}", request->GetError()));
            ++index;
            continue;
        }
        reports.erase(reports.begin() + static_cast<std::ptrdiff_t>(index));
        // Saved after each success, so that a later run doesn't load the report and send it again.
        Save();
    }
}

void DataCollection::Load()
{
    // Once per run: a second login would otherwise put the file's contents in place of the queue.
    if (std::exchange(isLoaded, true))
        return;
    try {
        const std::optional<std::string> sealed = Files::Read(StorePath());
        const std::optional<std::string> text = sealed ? OpenSealedText(*sealed, sealEntry) : std::nullopt;
        if (text)
            reports = FromJson<std::vector<Report>>(*text);
    } catch (const std::exception&) {
        Log::Exception("DataCollection");
    }
}

void DataCollection::Save() const
{
    try {
        Files::Replace(StorePath(), SealText(ToJson(reports), sealEntry));
    } catch (const std::exception&) {
        Log::Exception("DataCollection"); // They still go out in this run.
    }
}

#include "analytics/DataCollection.described.h"
