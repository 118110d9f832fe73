/*
 * Reads and writes the player's options through a cache in memory, with PlayerPrefsHelper as the
 * store behind it. Getters go through Read to ReadAny and setters through Write to WriteAny; both
 * begin with FindPlayer, which empties the cache when another player has logged in. Many defaults
 * come from the server's constants, which can also force blood and flipped controls off, whatever
 * was stored. The consent to personalised notifications bypasses all this and goes to
 * NotificationConsent.
 */
#include "platform/SettingsManager.h"

#include "core/EventManager.h"
#include "core/StringHelper.h"
#include "data/PlayerPrefsHelper.h"
#include "engine/NumberText.h"
#include "platform/NotificationConsent.h"
#include "player/ErrorManager.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/text/LanguageManager.h"

namespace
{

const MetaConsts& Consts()
{
    return *MetaConstsManager::metaConsts;
}

std::string GetLimitKey(std::string_view commodityType)
{
    // Spaces are dropped from the key, so "Gold Bar" and "GoldBar" would share one limit.
    std::string key = fmt::format("option_commodityspendlimit_{}", commodityType);
    std::erase(key, ' ');
    return key;
}

} // namespace

// ---- Where they are kept

bool SettingsManager::FindPlayer()
{
    const std::string& current = *PlayerPrefsHelper::profileID;
    // A logout alone leaves the cache as it is. Only a different player empties it, so nobody gets
    // the options of another.
    if (!current.empty() && current != player) {
        player = current;
        options.clear();
    }
    return !current.empty();
}

// Bools, 32-bit integers and floats all fit into a double exactly, so one map serves the three
// types and the cast gives back the same value.
template<class T>
T SettingsManager::ReadAny(std::string_view key, T fallback, T (*restore)(std::string_view key, T fallback))
{
    const bool isLoggedIn = FindPlayer();
    if (const double* known = options.TryGet(key))
        return static_cast<T>(*known);
    // A default that is read without a player isn't kept. If the same player logged in again, the
    // cache would not be emptied, and the default would hide what he has stored.
    if (!isLoggedIn)
        return fallback;
    const T value = restore(key, fallback);
    options[key] = value;
    return value;
}

template<class T>
void SettingsManager::WriteAny(std::string_view key, T value, void (*store)(std::string_view key, T value))
{
    if (!FindPlayer())
        return;
    // A value equal to the known one ends here, without a call to the store.
    if (const double* known = options.TryGet(key); known && static_cast<T>(*known) == value)
        return;
    options[key] = value;
    store(key, value);
}

// The type of the fallback picks the overload: true reads a bool and 0 an integer. A double would
// be ambiguous and not compile.
bool SettingsManager::Read(std::string_view key, bool fallback)
{
    return ReadAny(key, fallback, &PlayerPrefsHelper::ReadBool);
}

std::int32_t SettingsManager::Read(std::string_view key, std::int32_t fallback)
{
    return ReadAny(key, fallback, &PlayerPrefsHelper::ReadInt);
}

float SettingsManager::Read(std::string_view key, float fallback)
{
    return ReadAny(key, fallback, &PlayerPrefsHelper::ReadFloat);
}

void SettingsManager::Write(std::string_view key, bool value)
{
    WriteAny(key, value, &PlayerPrefsHelper::WriteBool);
}

void SettingsManager::Write(std::string_view key, std::int32_t value)
{
    WriteAny(key, value, &PlayerPrefsHelper::WriteInt);
}

void SettingsManager::Write(std::string_view key, float value)
{
    WriteAny(key, value, &PlayerPrefsHelper::WriteFloat);
}

// ---- Options whose defaults are the server's

bool SettingsManager::GetEnablePressureTouchShoot()
{
    return Read("option_usePressureTouchShoot", Consts().pauseMenuSettings_enablePressureTouchShoot);
}

bool SettingsManager::GetEnablePinchToZoom()
{
    return Read("option_allowPinchToZoom", Consts().pauseMenuSettings_enablePinchToZoom);
}

bool SettingsManager::GetEnableHapticFeedback()
{
    return Read("option_allowHapticFeedback", Consts().pauseMenuSettings_enableHapticFeedback);
}

float SettingsManager::GetTouchSensitivity()
{
    return Read("option_touchSensitivity", Consts().pauseMenuSettings_touchSensitivity);
}

float SettingsManager::GetTouchPressureFireSensitivity()
{
    return Read("option_touchPressureFireSensitivity", Consts().pauseMenuSettings_touchPressureFireSensitivity);
}

bool SettingsManager::GetControlTips()
{
    // Until the constants are loaded the tips are on, and nothing is read, so no provisional
    // default gets into the cache.
    return !*MetaConstsManager::isLoaded || Read("option_controlTips", Consts().pauseMenuSettings_controlTips);
}

bool SettingsManager::GetDarkTheme()
{
    return Read("option_darkTheme", Consts().pauseMenuSettings_defaultToDarkScheme);
}

void SettingsManager::SetDarkTheme(bool value)
{
    Write("option_darkTheme", value);
    // Comes after the write, so that a listener who calls GetDarkTheme gets the new value.
    EventManager::BroadcastEvent("UI_SETTINGS_ChangeThemeType");
}

// ---- Options that the server can switch off

bool SettingsManager::GetIsBloodDisabled()
{
    if (!*MetaConstsManager::isLoaded)
        return false;
    const std::string& country = LanguageManager::Instance()->SystemCountryCode();
    // One switch holds for everybody, the list for single countries, where "de" matches "DE". An
    // unknown country matches none.
    return Consts().pauseMenuSettings_forceDisableBlood ||
           (!country.empty() && std::ranges::any_of(Consts().pauseMenuSettings_forceDisableBlood_perCountry, [&](const std::string& code) {
               return StringHelper::EqualsIgnoreCase(code, country);
           }));
}

bool SettingsManager::GetShowBlood()
{
    // The order matters: Read keeps its fallback, so it must not run before the server's default
    // is there.
    return *MetaConstsManager::isLoaded && !GetIsBloodDisabled() && Read("option_showBlood", Consts().pauseMenuSettings_enableBlood);
}

void SettingsManager::SetShowBlood(bool value)
{
    if (*MetaConstsManager::isLoaded && !GetIsBloodDisabled())
        Write("option_showBlood", value);
}

bool SettingsManager::HasBloodBeenChanged()
{
    return *MetaConstsManager::isLoaded && GetShowBlood() != Consts().pauseMenuSettings_enableBlood;
}

bool SettingsManager::GetIsFlipControlsDisabled()
{
    return *MetaConstsManager::isLoaded && Consts().pauseMenuSettings_forceDisableFlipControls;
}

bool SettingsManager::GetFlipControls()
{
    if (!*MetaConstsManager::isLoaded || GetIsFlipControlsDisabled())
        return false;
    const bool isFlipped = Read("option_flipControls", false);
    // Reading also brings the icon to the stored side, so it is right without any change of the
    // option in this session.
    ErrorManager::Instance()->errIconFlipped = isFlipped;
    return isFlipped;
}

void SettingsManager::SetFlipControls(bool value)
{
    if (!*MetaConstsManager::isLoaded || GetIsFlipControlsDisabled())
        return;
    Write("option_flipControls", value);
    ErrorManager::Instance()->errIconFlipped = value;
}

bool SettingsManager::GetIsFlipZoomControlDisabled()
{
    return *MetaConstsManager::isLoaded && Consts().pauseMenuSettings_forceDisableFlipZoomControl;
}

bool SettingsManager::GetFlipZoomControl()
{
    return *MetaConstsManager::isLoaded && !GetIsFlipZoomControlDisabled() && Read("option_flipZoomControl", false);
}

void SettingsManager::SetFlipZoomControl(bool value)
{
    if (*MetaConstsManager::isLoaded && !GetIsFlipZoomControlDisabled())
        Write("option_flipZoomControl", value);
}

// ---- Spending

bool SettingsManager::GetAllowPersonalisedNotifications()
{
    // What is kept is the refusal, so the value is turned round here and in the setter.
    return !NotificationConsent::HasGDPROptedOut();
}

void SettingsManager::SetAllowPersonalisedNotifications(bool value)
{
    // The flag is a parameter and not a capture, because the coroutine outlives this temporary
    // lambda: parameters are copied into its frame, captures are not. The wait scope lasts until
    // the save is over.
    World::StartTask([](bool isOptedOut) -> Task<> {
        const UIHelper::ServerWaitScope wait;
        co_await NotificationConsent::SaveGDPROptedOutFlag(isOptedOut);
    }(!value));
}

std::int32_t SettingsManager::GetSpendLimit(std::string_view commodityType)
{
    if (commodityType.empty())
        return -1;
    // -1 means that the player has no limit of his own. A stored 0 is an answer, and keeps the
    // server's limit from applying.
    if (const std::int32_t limit = Read(GetLimitKey(commodityType), -1); limit != -1)
        return limit;
    for (const std::string_view entry : Consts().confirmationCommoditySpend) {
        // Entries look like "Gold:500": the colon at 4 gives the name "Gold" and the number "500".
        // Without a colon the whole entry is the name, and the clamped positions keep substr from
        // throwing. The first entry with the name decides.
        const std::size_t colon = std::min(entry.find(':'), entry.size());
        if (entry.substr(0, colon) == commodityType)
            return FromText<std::int32_t>(entry.substr(std::min(colon + 1, entry.size()))).value_or(-1);
    }
    return -1;
}

void SettingsManager::SetSpendLimit(std::string_view commodityType, std::int32_t limit)
{
    if (!commodityType.empty())
        Write(GetLimitKey(commodityType), limit);
}

#include "platform/SettingsManager.described.h"
