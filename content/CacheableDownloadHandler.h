// CacheableDownloadHandler.h: downloads that stay on the device, so that the server sends them again only when they have changed.
//
//     WebRequest request(address);
//     CacheableDownloadHandler::SetCacheable(request);
//     request.Send(); // And once it is done:
//     std::optional<std::string> body = CacheableDownloadHandler::GetData(request);
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/Ref.h"

class Texture2D;
class WebRequest;

class CacheableDownloadHandler
{
public:
    /// Tells the server which version is here already.
    static void SetCacheable(WebRequest& request);
    /// The body that came, which is kept from now on if the disk has room, or the one that is here if it's still the same. Nothing after
    /// any other answer. Throws std::logic_error while the request is not done.
    static std::optional<std::string> GetData(const WebRequest& request);

    /// The body that is here, for whoever can't reach the server. Nothing if there is none, or only a damaged one.
    static std::optional<std::string> LoadFromCache(const std::string& address);
    /// The server's name for the version that is here; it may be empty. Nothing if there is none, or only a damaged one.
    static std::optional<std::string> GetETag(const std::string& address);
};

/// As CacheableDownloadHandler, for a picture: a PNG or a JPEG.
class CacheableDownloadHandlerTexture
{
public:
    /// Before the request is sent.
    explicit CacheableDownloadHandlerTexture(std::shared_ptr<WebRequest> download);

    /// Made by the first call, and for the caller to destroy. Throws std::logic_error while the request is not done, and
    /// std::runtime_error if it has brought no picture.
    Texture2D& GetTexture();
    /// From which the texture was made. Empty until then.
    const std::string& GetData() const { return data; }

private:
    std::shared_ptr<WebRequest> request;
    Ref<Texture2D> texture;
    std::string data;
};
