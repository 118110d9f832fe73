// DesktopKeyChain.h: the secrets that the player's desktop keeps, encrypted with his password. ZubKeyChain uses it.
#pragma once

#include <optional>
#include <string>

/// All throw std::runtime_error if the desktop refuses, such as when the player doesn't unlock his secrets. It may ask him for that.
class DesktopKeyChain
{
public:
    /// Entries of other owners stay apart. The desktop lists them under the label.
    DesktopKeyChain(std::string label, std::string owner) : label(std::move(label)), owner(std::move(owner)) {}

    /// Some desktops have none.
    static bool IsThere();

    std::optional<std::string> Read(const std::string& key) const;
    void Write(const std::string& key, const std::string& value) const;
    void Delete(const std::string& key) const;

private:
    std::string label;
    std::string owner;
};
