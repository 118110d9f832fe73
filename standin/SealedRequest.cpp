#include "standin/SealedRequest.h"

#include "data/Base64.h"
#include "server/MessageSeal.h"
#include "standin/LoopbackServer.h"

namespace
{

/// What stands behind the start, up to any of those letters that end it.
std::string_view Behind(std::string_view text, std::string_view start, const char* ends)
{
    const std::size_t found = text.find(start);
    if (found == std::string_view::npos)
        return {};
    text.remove_prefix(found + start.size());
    return text.substr(0, text.find_first_of(ends));
}

/// Base64 with the letters and signs that an address may have.
std::string DecodeFromAddress(std::string_view encoded)
{
    std::string text(encoded.substr(0, encoded.find('%'))); // Only the padding is escaped.
    text.resize((text.size() + 3) / 4 * 4, '=');
    std::ranges::replace(text, '-', '+');
    std::ranges::replace(text, '_', '/');
    return FromBase64(text).value_or("");
}

/// The content of the form field "HB".
std::string_view ReadFormField(const WebServerRequest& request)
{
    const auto type = request.headers.find("content-type");
    const std::size_t field = request.body.find("name=\"HB\"");
    if (type == request.headers.end() || field == std::string::npos)
        return {};
    const std::size_t start = std::min(request.body.find("\r\n\r\n", field), request.body.size() - 4) + 4;
    const std::size_t end = request.body.find(fmt::format("\r\n--{}", Behind(type->second, "boundary=", "; ")), start);
    return std::string_view(request.body).substr(start, end - start);
}

} // namespace

std::string GetMessageType(const WebServerRequest& request)
{
    const std::size_t start = request.line.find_first_not_of('/', request.line.find('/')); // The address of the settings has two.
    return start == std::string::npos ? "" : request.line.substr(start, request.line.find_first_of("/? ", start) - start);
}

std::string_view GetParameter(const WebServerRequest& request, std::string_view name)
{
    return Behind(request.line, name, "& ");
}

std::optional<std::string> OpenRequest(const WebServerRequest& request)
{
    if (!request.line.starts_with("POST"))
        return SealedMessage::Open(DecodeFromAddress(GetParameter(request, "?Q=")), DecodeFromAddress(GetParameter(request, "&H=")));
    const std::string_view content = ReadFormField(request);
    const std::size_t codeSize = std::min(content.size(), SealedMessage::codeSize);
    return SealedMessage::Open(content.substr(codeSize), content.substr(0, codeSize));
}
