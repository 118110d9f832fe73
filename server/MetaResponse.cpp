#include "server/MetaResponse.h"

#include "data/LZ4Ash.h"
#include "server/MessageSeal.h"

/// The longest replies have a few megabytes.
constexpr std::size_t longestText = 256 << 20;

MetaResponse::MetaResponse(std::string_view body)
{
    if (body.empty())
        throw std::runtime_error("No data in response");
    const std::size_t size = body.size() - std::min(body.size(), SealedMessage::codeSize);
    const std::optional<std::string> packed = SealedMessage::Open(body.substr(0, size), body.substr(size));
    if (!packed)
        throw std::runtime_error("Bad response");
    std::string text;
    if (!LZ4Ash::Unpack(*packed, text, longestText))
        throw std::runtime_error("The response can't be unpacked");
    // It is ASCII, in which players' texts are encoded. Another byte is a fault that need not cost the rest.
    std::ranges::replace_if(text, [](char c) { return static_cast<signed char>(c) < 0; }, '?');

    JsonValue lines = JsonValue::Parse(text, "the response");
    if (auto* list = lines.TryGet<JsonValue::List>())
        data = std::move(*list);
    else if (auto* members = lines.TryGet<JsonValue::Members>())
        for (auto& [name, line] : *members)
            data.push_back(std::move(line));
    else
        throw std::runtime_error("The response is no list");
}
