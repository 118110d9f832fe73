// ServerReply.h: what the game server sends.
#pragma once

#include <string>
#include <string_view>

/// Packs and seals the JSON text of a reply, with the keys of the settings.
std::string SealReply(std::string_view json);
