// MetaUTF8String.h: what players write, such as names, mottos and chat.
#pragma once

#include <string>
#include <string_view>

#include "engine/Reflect.h"

/// The server's messages are ASCII, so that such a text travels in another form: Base85 of its bytes.
struct MetaUTF8String {
    REFLECTED(MetaUTF8String)

    TRANSIENT std::string text;

    /// As the server is to get it.
    static std::string Encode(std::string_view text);
    std::string SendString() const { return Encode(text); }
    /// Throws std::invalid_argument for anything that Encode can't have written.
    static MetaUTF8String Decode(std::string_view sent);

    bool operator==(const MetaUTF8String&) const = default;

    void FromJson(const JsonValue& json);
    void ToJson(JsonValue& json) const;
};
