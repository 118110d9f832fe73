#include "server/MetaUTF8String.h"

#include "data/Base85.h"
#include "engine/Json.h"
#include "engine/Utf8.h"

std::string MetaUTF8String::Encode(std::string_view text)
{
    return Base85::Encode(text);
}

MetaUTF8String MetaUTF8String::Decode(std::string_view sent)
{
    // Other players' devices may have sent anything. Bytes that are no UTF-8 would spoil the files in which the text ends up.
    return {.text = ToUtf8(ToUtf16(Base85::Decode(sent)))};
}

void MetaUTF8String::FromJson(const JsonValue& json)
{
    const auto sent = json.As<std::string>();
    try {
        *this = Decode(sent);
    } catch (const std::invalid_argument&) {
        text.clear(); // What one player's device has sent must not spoil a reply for all others.
    }
}

void MetaUTF8String::ToJson(JsonValue& json) const
{
    json = SendString();
}

#include "server/MetaUTF8String.described.h"
