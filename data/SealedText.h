// SealedText.h: texts that only this device can read, for files that hold more than ZubKeyChain is made for.
#pragma once

#include <optional>
#include <string>
#include <string_view>

/// Encrypted under a key in ZubKeyChain, which is made if need be. Throws std::runtime_error while the key chain stays locked.
std::string SealText(std::string_view text, const std::string& keyEntry);
/// Nothing if it is damaged, or the key is gone.
std::optional<std::string> OpenSealedText(std::string_view sealed, const std::string& keyEntry);
