// ProjectKeys.h: the secrets that this project's settings name. They are never to be logged, stored or shown.
#pragma once

#include "data/Cipher.h"

/// Each throws std::runtime_error if its settings are missing or of a wrong length.
namespace ProjectKeys
{

/// For cached data files and the secret texts of scripts.
CipherKey DataFiles();
/// For requests to the game server and its replies.
CipherKey ServerMessages();
/// For the codes by which both sides recognise each other's messages.
std::string ServerAuthentication();

} // namespace ProjectKeys
