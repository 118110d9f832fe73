/*
 * Keeps downloaded bodies on the disk, so that a server can answer 304 instead of sending them
 * again. Each address has two files: "_D" holds the body, and "_E" a seal of that body followed by
 * the server's ETag. SetCacheable sends the tag with the request, and GetData afterwards stores a
 * new body or fetches the old one. ReadCopy stands behind all reading and gives out only a pair
 * that matches.
 */
#include "content/CacheableDownloadHandler.h"

#include <openssl/evp.h>

#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/World.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Texture.h"
#include "engine/web/WebRequest.h"

namespace
{

std::string Digest(std::string_view data, const EVP_MD* method)
{
    // Room for the longest digest, cut afterwards to the real size: 20 bytes for SHA-1, 32 for
    // SHA-256.
    std::string digest(EVP_MAX_MD_SIZE, '\0');
    unsigned int size = 0;
    if (!EVP_Digest(data.data(), data.size(), reinterpret_cast<unsigned char*>(digest.data()), &size, method, nullptr))
        throw std::runtime_error("The hash is not available.");
    return digest.substr(0, size);
}

/// Where the body is and, with another ending, what belongs to it.
std::filesystem::path GetCachePath(const std::string& address, std::string_view ending)
{
    const std::string digest = Digest(address, EVP_sha1());
    // Base64 makes 4 characters of 3 bytes and adds a zero at the end. The 20 bytes of a SHA-1
    // need 29, so twice the longest digest is enough.
    unsigned char encoded[2 * EVP_MAX_MD_SIZE];
    std::string name(encoded, encoded + EVP_EncodeBlock(encoded, reinterpret_cast<const unsigned char*>(digest.data()),
                                                        static_cast<int>(digest.size())));
    // Base64 may contain a slash, which would split the file name into folders.
    std::ranges::replace(name, '/', '_');
    return Files::persistentFolder / "Cache" / name.append(ending);
}

struct Copy {
    std::string tag;
    std::string body;
};

/// Length and hash of the body, by which the two files find out whether they are whole and belong together.
std::string Seal(std::string_view body)
{
    // The length is fixed at 16 digits and 32 raw bytes, so the tag starts at byte 48. A body of
    // 255 bytes begins with "00000000000000ff".
    return fmt::format("{:016x}", body.size()) + Digest(body, EVP_sha256());
}

std::optional<Copy> ReadCopy(const std::string& address)
{
    const std::optional<std::string> sealAndTag = Files::Read(GetCachePath(address, "_E"));
    std::optional<std::string> body = sealAndTag ? Files::Read(GetCachePath(address, "_D")) : std::nullopt;
    if (!body)
        return {};
    const std::string seal = Seal(*body);
    // If Store breaks off between its two files, a new body lies beside an old seal. That counts
    // as no copy.
    if (!sealAndTag->starts_with(seal))
        return {};
    return Copy{sealAndTag->substr(seal.size()), *std::move(body)};
}

void Store(const WebRequest& request)
{
    Files::ReplaceInCache(GetCachePath(request.GetAddress(), "_D"), request.GetBody());
    Files::ReplaceInCache(GetCachePath(request.GetAddress(), "_E"),
                          Seal(request.GetBody()) + request.GetResponseHeader("ETag").value_or(""));
}

} // namespace

void CacheableDownloadHandler::SetCacheable(WebRequest& request)
{
    // GetETag has checked the body too, so no tag is sent for a damaged copy, for which a 304
    // would be of no use.
    if (const std::optional<std::string> tag = GetETag(request.GetAddress()))
        request.AddHeader("If-None-Match", *tag);
}

std::optional<std::string> CacheableDownloadHandler::GetData(const WebRequest& request)
{
    const std::string& address = request.GetAddress();
    if (!request.IsDone())
        throw std::logic_error("Downloading is not completed. " + address);
    if (request.IsNetworkError())
        return {};
    if (request.GetResponseCode() == 304)
        return LoadFromCache(address);
    if (request.GetResponseCode() != 200)
        return {};
    try {
        Store(request);
    } catch (const std::filesystem::filesystem_error& error) {
        Log::Warning(error.what()); // What came is good even if the disk is full.
    }
    return request.GetBody();
}

std::optional<std::string> CacheableDownloadHandler::LoadFromCache(const std::string& address)
{
    std::optional<Copy> copy = ReadCopy(address);
    return copy ? std::optional(std::move(copy->body)) : std::nullopt;
}

std::optional<std::string> CacheableDownloadHandler::GetETag(const std::string& address)
{
    std::optional<Copy> copy = ReadCopy(address);
    return copy ? std::optional(std::move(copy->tag)) : std::nullopt;
}

CacheableDownloadHandlerTexture::CacheableDownloadHandlerTexture(std::shared_ptr<WebRequest> download) : request(std::move(download))
{
    CacheableDownloadHandler::SetCacheable(*request);
}

Texture2D& CacheableDownloadHandlerTexture::GetTexture()
{
    // After a failure the texture is still unset, so the next call tries again.
    if (!texture) {
        std::optional<std::string> body = CacheableDownloadHandler::GetData(*request);
        if (!body)
            throw std::runtime_error("No picture has come from " + request->GetAddress());
        texture = &World::CreateAsset<Texture2D>(Image::Decode(*body));
        data = *std::move(body);
    }
    return *texture;
}
