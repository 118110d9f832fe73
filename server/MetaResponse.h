// MetaResponse.h: replies of the game server.
#pragma once

#include <string_view>

#include "engine/Json.h"

/// A reply, opened: its code is verified, then it is deciphered, unpacked and read.
struct MetaResponse {
    /// Throws std::runtime_error or JsonError for anything that the game server didn't send.
    explicit MetaResponse(std::string_view body);

    JsonValue::List data; ///< one element for each thing that the server has to say, in its order
};
