#include "player/PlayerFile.h"

#include "engine/Files.h"
#include "player/ProfileManager.h"

std::filesystem::path GetPlayerFile(std::string_view name)
{
    std::string id = ProfileManager::Instance()->GetUID().Text();
    std::ranges::replace(id, '/', '_'); // Servers may have it in ids, but it would lead to another folder.
    return Files::persistentFolder / fmt::format("{}_{}.json", name, id);
}
