#include "standin/SealedRequest.h"

#include <openssl/evp.h>

#include "server/MessageSeal.h"
#include "standin/LoopbackServer.h"

namespace
{

/// What stands between two texts, or nothing.
std::string_view Between(std::string_view text, std::string_view start, std::string_view end)
{
    const std::size_t found = text.find(start);
    if (found == std::string_view::npos)
        return {};
    text.remove_prefix(found + start.size());
    return text.substr(0, text.find(end));
}

/// Base64 with the letters and signs that an address may have.
std::string DecodeFromAddress(std::string_view encoded)
{
    std::string text(encoded.substr(0, encoded.find('%'))); // Only the padding is escaped.
    const std::size_t size = text.size() * 3 / 4;
    text.resize((text.size() + 3) / 4 * 4, '=');
    std::ranges::replace(text, '-', '+');
    std::ranges::replace(text, '_', '/');
    std::string bytes(text.size(), '\0');
    if (EVP_DecodeBlock(reinterpret_cast<unsigned char*>(bytes.data()), reinterpret_cast<const unsigned char*>(text.data()),
                        static_cast<int>(text.size())) < 0)
        return {};
    bytes.resize(size);
    return bytes;
}

/// The content of the form field "HB": the code, and then the text.
std::string_view ReadFormField(const WebServerRequest& request)
{
    const auto type = request.headers.find("content-type");
    if (type == request.headers.end())
        return {};
    const std::string boundary = fmt::format("\r\n--{}", Between(type->second, "boundary=", ";"));
    const std::size_t field = request.body.find("name=\"HB\"");
    return field == std::string::npos ? "" : Between(std::string_view(request.body).substr(field), "\r\n\r\n", boundary);
}

} // namespace

std::string GetMessageType(const WebServerRequest& request)
{
    const std::size_t start = request.line.find_first_not_of('/', request.line.find('/')); // The address of the settings has two.
    return start == std::string::npos ? "" : request.line.substr(start, request.line.find_first_of("/? ", start) - start);
}

std::optional<std::string> OpenRequest(const WebServerRequest& request)
{
    if (!request.line.starts_with("POST"))
        return SealedMessage::Open(DecodeFromAddress(Between(request.line, "?Q=", "&")),
                                   DecodeFromAddress(Between(request.line, "&H=", " ")));
    const std::string_view content = ReadFormField(request);
    const std::size_t codeSize = std::min(content.size(), SealedMessage::codeSize);
    return SealedMessage::Open(content.substr(codeSize), content.substr(0, codeSize));
}
