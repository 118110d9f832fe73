/*
 * Keeps secrets as entries of the desktop's secret service, through libsecret, and finds them by
 * two attributes, the owner and the key. The calls block their thread until the service answers,
 * which can include the player's reply to a prompt. Reading, writing and deleting pass the
 * library's errors to Check, which throws; IsThere turns them into a plain no.
 */
#include "data/DesktopKeyChain.h"

#include <libsecret/secret.h>

namespace
{

// Both names are stored with the entries: under other names, earlier entries would no longer be
// found.
constexpr const char* ownerAttribute = "tolvo-owner";
constexpr const char* keyAttribute = "tolvo-key";

/// Some key chains find locked entries only if the schema's name isn't compared.
const SecretSchema schema = {"tolvo.KeyChain",
                             SECRET_SCHEMA_DONT_MATCH_NAME,
                             {{ownerAttribute, SECRET_SCHEMA_ATTRIBUTE_STRING}, {keyAttribute, SECRET_SCHEMA_ATTRIBUTE_STRING}},
                             0,
                             nullptr,
                             nullptr,
                             nullptr,
                             nullptr,
                             nullptr,
                             nullptr,
                             nullptr};

struct Release {
    void operator()(GError* error) const { g_error_free(error); }
    // Gives back the reference to each object as well as the list itself.
    void operator()(GList* objects) const { g_list_free_full(objects, &g_object_unref); }
    void operator()(SecretValue* value) const { secret_value_unref(value); }
};

// Takes ownership of the error, which is freed after the exception has copied its message. Null
// passes.
void Check(GError* error)
{
    if (const std::unique_ptr<GError, Release> owned(error); owned)
        throw std::runtime_error(fmt::format("The desktop's key chain: {}", owned->message));
}

} // namespace

bool DesktopKeyChain::IsThere()
{
    GError* error = nullptr;
    SecretService* service = secret_service_get_sync(SECRET_SERVICE_OPEN_SESSION, nullptr, &error);
    if (error)
        g_error_free(error);
    if (service)
        g_object_unref(service);
    // The reference is gone by now; only whether there was one counts.
    return service != nullptr;
}

std::optional<std::string> DesktopKeyChain::Read(const std::string& key) const
{
    // A simple look-up wouldn't tell an entry that stays locked from none.
    GError* error = nullptr;
    // Asks to unlock what is locked and fetches the secret along with the entry. Without
    // SECRET_SEARCH_ALL one match at most is returned.
    const auto flags = static_cast<SecretSearchFlags>(SECRET_SEARCH_UNLOCK | SECRET_SEARCH_LOAD_SECRETS);
    const std::unique_ptr<GList, Release> found(
        secret_password_search_sync(&schema, flags, nullptr, &error, ownerAttribute, owner.c_str(), keyAttribute, key.c_str(), nullptr));
    // Has to come before the test of the list, or a failed search would look like a missing entry.
    Check(error);
    if (!found)
        return std::nullopt;
    const std::unique_ptr<SecretValue, Release> value(
        secret_retrievable_retrieve_secret_sync(static_cast<SecretRetrievable*>(found->data), nullptr, &error));
    Check(error);
    // The entry exists but its secret can't be had. Returning nothing would tell the caller that
    // there is no entry.
    if (!value)
        throw std::runtime_error("The desktop's key chain stays locked.");
    gsize length = 0;
    const char* text = secret_value_get(value.get(), &length);
    // Copied, as the text belongs to the value, which is released on return.
    return std::string(text, length);
}

void DesktopKeyChain::Write(const std::string& key, const std::string& value) const
{
    GError* error = nullptr;
    // An entry with the same owner and key is replaced. The value goes as a C string, so it must
    // be text without zero bytes.
    const bool isStored = secret_password_store_sync(&schema, SECRET_COLLECTION_DEFAULT, label.c_str(), value.c_str(), nullptr, &error,
                                                     ownerAttribute, owner.c_str(), keyAttribute, key.c_str(), nullptr);
    Check(error);
    if (!isStored)
        throw std::runtime_error("The desktop's key chain has not stored an entry.");
}

void DesktopKeyChain::Delete(const std::string& key) const
{
    GError* error = nullptr;
    // The result is not looked at: deleting a key that has no entry is no error.
    secret_password_clear_sync(&schema, nullptr, &error, ownerAttribute, owner.c_str(), keyAttribute, key.c_str(), nullptr);
    Check(error);
}
