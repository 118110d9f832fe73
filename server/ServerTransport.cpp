/*
 * Seals a message and packs it into a web request. Short ones travel in the query of the address,
 * with text and code in Base64; longer ones go as one binary form field, which needs no such
 * encoding.
 */
#include "server/ServerTransport.h"

#include "data/Base64.h"
#include "engine/web/WebRequest.h"
#include "server/GameServer.h"
#include "server/MessageSeal.h"

namespace
{

/// Whoever sends more needs a body for it.
constexpr std::size_t longestInAddress = 255;

/// Base64 with the letters and signs that an address may have.
std::string EncodeForAddress(std::string_view bytes)
{
    // The single byte 0xFF is "/w==" in Base64 and leaves here as "_w%3D%3D".
    std::string text = ToBase64(bytes);
    std::ranges::replace(text, '+', '-');
    std::ranges::replace(text, '/', '_');
    const std::size_t padding = std::min(text.find('='), text.size());
    const std::size_t count = text.size() - padding;
    text.resize(padding);
    for (std::size_t i = 0; i < count; ++i)
        text += "%3D";
    return text;
}

} // namespace

std::unique_ptr<WebRequest> ServerTransport::MakeRequest(std::string_view type, std::string_view message)
{
    const SealedMessage sealed = SealedMessage::Seal(message);
    const std::string address = fmt::format("{}{}/", GameServer::ServerUrl(), type);
    // This counts the bytes before encoding: 255 of them become 340 characters.
    if (sealed.text.size() <= longestInAddress)
        return std::make_unique<WebRequest>(
            fmt::format("{}?Q={}&H={}", address, EncodeForAddress(sealed.text), EncodeForAddress(sealed.code)));
    auto request = std::make_unique<WebRequest>(address);
    // Nothing separates the code from the text, so a reader has to know how long the code is.
    const FormField field{.name = "HB", .content = sealed.code + sealed.text, .fileName = "HB", .contentType = "application/octet-stream"};
    request->SetForm({&field, 1});
    return request;
}
