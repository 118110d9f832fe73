/*
 * Builds a picture's address from a root, taken from the setting or else from the first CDN entry,
 * and a path whose slashes are tidied first.
 */
#include "content/PictureAddress.h"

#include "core/StringHelper.h"
#include "data/Settings.h"
#include "server/GameServer.h"
#include "tuning/MetaConsts.h"

namespace
{

std::string GetRoot()
{
    if (Settings::Has("contentAddress") && !Settings::Get("contentAddress").empty())
        return fmt::format("{}{}/Res", Settings::Get("contentAddress"), GameServer::ServerShortName());
    const std::vector<std::string>& packs = MetaConstsManager::metaConsts->cdnRootURLArray;
    std::string root = packs.empty() ? "" : packs.front();
    std::erase(root, '@'); // Marks where packs put their names.
    // With nothing but slashes, npos + 1 is 0 and the root becomes empty.
    return root.erase(root.find_last_not_of('/') + 1);
}

} // namespace

std::string GetPictureAddress(std::string path)
{
    const std::string root = GetRoot();
    if (root.empty())
        return "";
    path.insert(0, "/");
    // Repeated, as one pass may leave new pairs. The root is joined later, so its own "//"
    // survives.
    while (path.find("//") != path.npos)
        StringHelper::ReplaceAll(path, "//", "/");
    std::string address = root + path;
    StringHelper::ReplaceAll(address, "/Res/News/", "/News/"); // They lie beside the other pictures.
    return address;
}
