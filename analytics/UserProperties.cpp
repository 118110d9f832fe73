/*
 * Collects the player's properties and sends the service only what has changed. Sources register
 * through UserPropertySource; UpdateGlobalProps lets them write into user, and LogGlobalProps then
 * compares user with sent, field by field through reflection. A field that differs is turned into
 * JSON and copied into sent, from where the next comparison starts.
 */
#include "analytics/UserProperties.h"

#include "analytics/AnalyticsDataManager.h"
#include "engine/Log.h"
#include "engine/NumberText.h"

namespace
{

// Made on first use, since static sources register during start-up, when the order between files
// isn't fixed.
std::vector<UserPropertySource::Fill>& GetSources()
{
    static std::vector<UserPropertySource::Fill> sources;
    return sources;
}

bool AreEqual(const reflect::Type& type, const void* a, const void* b)
{
    if (type.lifetime.equal)
        return type.lifetime.equal(a, b);
    const auto areEqualAs = [&]<class T>(const T& first) { return first == *static_cast<const T*>(b); };
    if (&type == reflect::TypeOf<std::vector<std::string>>())
        return areEqualAs(*static_cast<const std::vector<std::string>*>(a));
    // What has no equal function and isn't a list of strings is read as a list of int64. A field
    // of another such type needs its own case here and in ToValue.
    return areEqualAs(*static_cast<const std::vector<std::int64_t>*>(a));
}

template<class T>
JsonValue ToList(const void* value)
{
    const auto& values = *static_cast<const std::vector<T>*>(value);
    return JsonValue::List(values.begin(), values.end());
}

/// These change with every event, and nobody needs their last digits.
constexpr std::array<std::string_view, 6> rounded{"time_delta",           "vol_level",    "bg_time",
                                                  "pvp_shield_remaining", "session_time", "in_app_time"};

JsonValue ToValue(const reflect::Type& type, std::string_view name, const void* value)
{
    // The name is the key that is sent. A vol_level of 0.3 widens from float to about 0.300000012,
    // and rounding makes it 0.3 again.
    const auto toReal = [&](double real) { return std::ranges::count(rounded, name) ? RoundHalfToEven(real, 2) : real; };
    switch (type.kind) {
    case reflect::Kind::Bool:
        return *static_cast<const bool*>(value);
    case reflect::Kind::Integer:
        return reflect::GetInteger(type, value);
    case reflect::Kind::Float:
        return toReal(*static_cast<const float*>(value));
    case reflect::Kind::Double:
        return toReal(*static_cast<const double*>(value));
    case reflect::Kind::String:
        return *static_cast<const std::string*>(value);
    default:
        return &type == reflect::TypeOf<std::vector<std::string>>() ? ToList<std::string>(value) : ToList<std::int64_t>(value);
    }
}

} // namespace

UserPropertySource::UserPropertySource(Fill fill)
{
    GetSources().push_back(fill);
}

void UserPropertySource::AskAll(UserProperties& user)
{
    for (const Fill fill : GetSources()) {
        try {
            // What a source wrote before it threw stays in user.
            fill(user);
        } catch (const std::exception&) {
            AnalyticsDataManager::LogException();
        }
    }
}

void SessionData::UpdateGlobalProps()
{
    if (AnalyticsDataManager::IsPaused() || isLoaded)
        return;
    UserPropertySource::AskAll(user);
    notifType = *AnalyticsDataManager::openedType;
    notifContext = *AnalyticsDataManager::openedContext;
}

void SessionData::LogGlobalProps()
{
    UpdateGlobalProps();
    EventTable changed;
    // Taken before emplace, after which sent is no longer empty. The first time, fields go out
    // even at their defaults, such as 0 gold.
    const bool sendsAll = !sent;
    UserProperties& last = sendsAll ? sent.emplace() : *sent;
    for (const reflect::Field* field : reflect::TypeOf<UserProperties>()->AllFields()) {
        const void* value = field->In(&user);
        // Full values are compared, so a session_time that goes from 5.001 to 5.002 is sent again,
        // as 5 both times.
        if (!sendsAll && AreEqual(*field->type, value, field->In(&last)))
            continue;
        const std::string_view name = field->key.empty() ? field->name : field->key;
        changed[name] = ToValue(*field->type, name, value);
        field->type->lifetime.assign(field->In(&last), value);
    }
    // The id goes first, so that the properties after it are put down to the right player.
    if (changed.contains("user_id"))
        ZubAmplitude::SetUserId(user.userId);
    if (!changed.empty())
        ZubAmplitude::SetUserProperties(std::move(changed));
}

#include "analytics/UserProperties.described.h"
