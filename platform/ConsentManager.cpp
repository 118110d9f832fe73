/*
 * Sends requests about a player's record to the consent service, each as a task that the caller
 * doesn't wait for. The public methods fill in a ServiceRequest; Send checks the settings, adds
 * the key and the id as headers, and waits for the answer. Only Create acts on the outcome: once
 * the record has been made, it goes on to the default preferences.
 */
#include "platform/ConsentManager.h"

#include "data/Settings.h"
#include "engine/Json.h"
#include "engine/Log.h"
#include "engine/World.h"
#include "engine/web/WebRequest.h"
#include "server/GameServer.h"

namespace
{

// The views are filled with literals, which outlast the request. The path, the id and the body are
// held by value, since the task may go on after the caller's strings are gone.
struct ServiceRequest {
    std::string_view name; ///< for the log
    std::string_view method;
    std::string path;
    std::string_view idHeader; ///< tells the service whose record it is
    std::string id;
    JsonValue body = {}; ///< null for none
};

bool HasSettings(std::initializer_list<std::string_view> names)
{
    // A setting that is there but empty counts as missing.
    return std::ranges::all_of(names, [](std::string_view name) { return Settings::Has(name) && !Settings::Get(name).empty(); });
}

/// Whether the service has done it.
Task<bool> Send(ServiceRequest call)
{
    if (!HasSettings({"consentServiceAddress", "consentServiceKey"}))
        co_return false;
    const std::string address = Settings::Get("consentServiceAddress") + call.path;
    // The headers carry the key and the player's id, so nothing goes out over an address that this
    // check refuses.
    if (!GameServer::IsPrivate(address)) {
        Log::Error("The setting consentServiceAddress has an address without https");
        co_return false;
    }
    const auto request = std::make_shared<WebRequest>(address);
    constexpr std::string_view contentType = "application/json";
    // SetBody takes the content type along with the text; without a body the header has to be
    // added by hand.
    if (call.body.IsNull())
        request->AddHeader("Content-Type", contentType);
    else
        request->SetBody(call.body.ToText(), contentType);
    request->SetMethod(std::string(call.method));
    request->AddHeader("APIKey", Settings::Get("consentServiceKey"));
    request->AddHeader(call.idHeader, call.id);
    request->Send();
    co_await request;
    if (ConsentManager::loggingEnabled)
        Log::Info(fmt::format("[Consent] {}: {}", call.name,
                              request->IsNetworkError() ? "no answer" : fmt::format("status {}", request->GetResponseCode())));
    // Both a missing answer and an error status count as failure.
    co_return !request->IsNetworkError() && !request->IsHttpError();
}

// Takes copies, because the coroutine is suspended while it waits, and references from
// CreateDataSubject might no longer be valid afterwards.
Task<> Create(std::string id, std::string firstname, std::string lastname)
{
    const auto element = [](std::string_view name, const std::string& value) {
        return JsonValue::Members{{"name", name}, {"value", value}};
    };
    const bool isDone = co_await Send({
        .name = "CreateDataSubject",
        .method = "POST",
        .path = "/api/consentmanager/v1/datasubjects/dataelements",
        .idHeader = "dataSubjectIdentifier",
        .id = id,
        .body = JsonValue::Members{{"dataElements", JsonValue::List{element("FirstName", firstname), element("LastName", lastname)}}},
    });
    // The preferences belong to the record, so they are sent only after the service has accepted
    // it.
    if (isDone)
        ConsentManager::SetPrefCenterDefaults(id);
}

} // namespace

void ConsentManager::CreateDataSubject(const std::string& id, const std::string& firstname, const std::string& lastname)
{
    World::StartTask(Create(id, firstname, lastname));
}

void ConsentManager::SetPrefCenterDefaults(const std::string& id)
{
    // Send checks only the address and the key. These three go into the path and the body, which
    // would have gaps without them.
    if (!HasSettings({"consentPreferenceCentre", "consentPurposePrivacyPolicy", "consentPurposeDataSale"}))
        return;
    const auto purpose = [](std::string_view setting) { return JsonValue::Members{{"Id", Settings::Get(setting)}}; };
    World::StartTask(Send({
        .name = "SetPrefCenterDefaults",
        .method = "PUT",
        .path =
            fmt::format("/api/consentmanager/v1/preferencecenters/{}/datasubjects/preferences", Settings::Get("consentPreferenceCentre")),
        .idHeader = "identifier",
        .id = id,
        .body =
            JsonValue::Members{{"Purposes", JsonValue::List{purpose("consentPurposePrivacyPolicy"), purpose("consentPurposeDataSale")}}},
    }));
}

void ConsentManager::GetDataSubject(const std::string& id)
{
    // Nothing reads the content of the answer; only its status reaches the log.
    World::StartTask(Send({
        .name = "GetDataSubject",
        .method = "GET",
        .path = "/api/consentmanager/v1/datasubjects/profiles?properties=linkTokens",
        .idHeader = "identifier",
        .id = id,
    }));
}
