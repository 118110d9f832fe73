// SettingsPreset.h: some fields of a record by name, kept as text under a name of their own.
#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Reflect.h"

/// As WeaponPresets keeps it in its file. Only texts, bools, whole numbers of 32 bits, floats and enumerations can be in it.
struct SettingsPreset {
    REFLECTED(SettingsPreset)

    struct Setting {
        REFLECTED(Setting)

        std::string key; ///< the field's name
        std::string value;
    };

    static constexpr int latestVersion = 2;

    int version = 0; ///< of the file's form
    std::string name;
    bool locked = false; ///< neither changed nor deleted
    std::optional<std::vector<Setting>> settings;

    /// Takes the values anew, in the order of the record's fields. Without a list of names, all that can be in it.
    template<class T>
    void ReadSettingsFromObject(const T& object, std::span<const std::string> names = {})
    {
        Read(*reflect::TypeOf<T>(), &object, names);
    }
    /// Names that the record doesn't have, or the list if there is one, are passed over. So are values that make no sense, with a warning.
    template<class T>
    void WriteSettingsToObject(T& object, std::span<const std::string> names = {}) const
    {
        Write(*reflect::TypeOf<T>(), &object, names);
    }

private:
    void Read(const reflect::Type& type, const void* object, std::span<const std::string> names);
    void Write(const reflect::Type& type, void* object, std::span<const std::string> names) const;
};
