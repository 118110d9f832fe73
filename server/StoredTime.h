// StoredTime.h: moments on the server's clock, as preferences have them.
#pragma once

#include <string>
#include <string_view>

#include "server/ServerTime.h"

std::string WriteStoredTime(ServerTime time);
/// The earliest moment for anything that WriteStoredTime hasn't written.
ServerTime ReadStoredTime(std::string_view text);
