// ServerTransport.h: the web requests in which messages reach the game server.
#pragma once

#include <memory>
#include <string_view>

class WebRequest;

namespace ServerTransport
{

/// The message is sealed into it. Its address must not be logged: a short message is part of that.
std::unique_ptr<WebRequest> MakeRequest(std::string_view type, std::string_view message);

} // namespace ServerTransport
