// SettingsManager.h: the player's options. Each player on a device has his own.
//
//     if (SettingsManager::Instance()->GetShowBlood())
//         Splash();
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "core/Singletons.h"
#include "engine/Map.h"

/// Before a player is logged in, options read as their defaults, and changes are lost. Many of the defaults are the server's, which can
/// also switch some options off for everybody. Reading is cheap enough for each frame. Data and scripts read "ShowBlood", and change none.
class SettingsManager final : public MonoSingletonAuto<SettingsManager>
{
    REFLECTED_OBJECT(SettingsManager)

public:
    CALLABLE bool GetEnableMusic() { return Read("option_playMusic", true); }
    void SetEnableMusic(bool value) { Write("option_playMusic", value); }
    CALLABLE bool GetEnableSFX() { return Read("option_playSFX", true); }
    void SetEnableSFX(bool value) { Write("option_playSFX", value); }

    /// False wherever the server forbids it.
    CALLABLE bool GetShowBlood();
    void SetShowBlood(bool value);
    static bool GetIsBloodDisabled();
    /// Whether the player wants it otherwise than the server proposes.
    bool HasBloodBeenChanged();

    // ---- Aiming and touches

    /// Whether a firm touch fires.
    CALLABLE bool GetEnablePressureTouchShoot();
    void SetEnablePressureTouchShoot(bool value) { Write("option_usePressureTouchShoot", value); }
    CALLABLE bool GetEnablePinchToZoom();
    void SetEnablePinchToZoom(bool value) { Write("option_allowPinchToZoom", value); }
    CALLABLE bool GetEnableHapticFeedback();
    void SetEnableHapticFeedback(bool value) { Write("option_allowHapticFeedback", value); }
    /// These two from 0 to 1.
    CALLABLE float GetTouchSensitivity();
    void SetTouchSensitivity(float value) { Write("option_touchSensitivity", value); }
    CALLABLE float GetTouchPressureFireSensitivity();
    void SetTouchPressureFireSensitivity(float value) { Write("option_touchPressureFireSensitivity", value); }
    CALLABLE bool GetInvertYAxis() { return Read("option_invertYAxis", false); }
    void SetInvertYAxis(bool value) { Write("option_invertYAxis", value); }

    // ---- The interface

    /// Whether left and right are exchanged in missions. The network icon then stands at the other side, too.
    CALLABLE bool GetFlipControls();
    void SetFlipControls(bool value);
    static bool GetIsFlipControlsDisabled();
    CALLABLE bool GetFlipZoomControl();
    void SetFlipZoomControl(bool value);
    static bool GetIsFlipZoomControlDisabled();
    CALLABLE bool GetControlTips();
    void SetControlTips(bool value) { Write("option_controlTips", value); }
    CALLABLE std::int32_t GetControlSpacing() { return Read("option_controlSpacing", 0); }
    void SetControlSpacing(std::int32_t value) { Write("option_controlSpacing", value); }
    CALLABLE bool GetDarkTheme();
    /// Also broadcasts the event "UI_SETTINGS_ChangeThemeType".
    void SetDarkTheme(bool value);

    /// Which the player's profile keeps. It changes once the server has agreed.
    CALLABLE static bool GetAllowPersonalisedNotifications();
    static void SetAllowPersonalisedNotifications(bool value);

    // ---- The shop

    CALLABLE bool GetAllowPersonalisedOffers() { return Read("option_allowPersonalisedOffers", true); }
    void SetAllowPersonalisedOffers(bool value) { Write("option_allowPersonalisedOffers", value); }

    /// Who spends that much of a commodity at once, or more, is asked whether he means it. 0 or less for never.
    std::int32_t GetSpendLimit(std::string_view commodityType);
    /// -1 brings the server's limit back.
    void SetSpendLimit(std::string_view commodityType, std::int32_t limit);

private:
    /// What was read or written once stays as it is for this player, also if the server's defaults change.
    bool Read(std::string_view key, bool fallback);
    std::int32_t Read(std::string_view key, std::int32_t fallback);
    float Read(std::string_view key, float fallback);
    template<class T>
    T ReadAny(std::string_view key, T fallback, T (*restore)(std::string_view key, T fallback));
    void Write(std::string_view key, bool value);
    void Write(std::string_view key, std::int32_t value);
    void Write(std::string_view key, float value);
    template<class T>
    void WriteAny(std::string_view key, T value, void (*store)(std::string_view key, T value));
    /// False if nobody is logged in.
    bool FindPlayer();

    std::string player;               ///< whose options these are: the last one who was logged in
    Map<std::string, double> options; ///< as far as they are known, by their keys
};
