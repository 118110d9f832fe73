#include "content/CacheableDownloadHandler.h"

#include <openssl/evp.h>

#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/web/WebRequest.h"

namespace
{

/// Where the body is and, with another ending, its tag.
std::filesystem::path GetCachePath(const std::string& address, std::string_view ending)
{
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned int size = 0;
    if (!EVP_Digest(address.data(), address.size(), digest, &size, EVP_sha1(), nullptr))
        throw std::runtime_error("SHA-1 is not available.");
    unsigned char encoded[2 * EVP_MAX_MD_SIZE];
    std::string name(encoded, encoded + EVP_EncodeBlock(encoded, digest, static_cast<int>(size)));
    std::ranges::replace(name, '/', '_');
    return Files::persistentFolder / "Cache" / name.append(ending);
}

std::filesystem::path GetDataPath(const std::string& address)
{
    return GetCachePath(address, "_D");
}

std::filesystem::path GetETagPath(const std::string& address)
{
    return GetCachePath(address, "_E");
}

void Store(const WebRequest& request)
{
    // The tag comes last: should the program end in between, it must not stand beside another version.
    std::filesystem::remove(GetETagPath(request.GetAddress()));
    Files::Replace(GetDataPath(request.GetAddress()), request.GetBody());
    Files::Replace(GetETagPath(request.GetAddress()), request.GetResponseHeader("ETag").value_or(""));
}

} // namespace

void CacheableDownloadHandler::SetCacheable(WebRequest& request)
{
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
        return Files::Read(GetDataPath(address));
    if (request.GetResponseCode() != 200)
        return {};
    try {
        Store(request);
    } catch (const std::filesystem::filesystem_error& error) {
        Log::Warning(error.what()); // What came is good even if the disk is full.
    }
    return request.GetBody();
}

std::optional<std::string> CacheableDownloadHandler::GetETag(const std::string& address)
{
    return std::filesystem::exists(GetDataPath(address)) ? Files::Read(GetETagPath(address)) : std::nullopt;
}
