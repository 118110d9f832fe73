// SealedRequest.h: the messages that clients send.
#pragma once

#include <optional>
#include <string>
#include <string_view>

struct WebServerRequest;

/// The first part of the request's path, such as "Profile": the type of its message.
std::string GetMessageType(const WebServerRequest& request);

/// What stands behind a name such as "?v=" in its address, or nothing.
std::string_view GetParameter(const WebServerRequest& request, std::string_view name);

/// The JSON text of the message in a request, be it a part of the address or of the body. Nothing if no client has sealed it.
std::optional<std::string> OpenRequest(const WebServerRequest& request);
