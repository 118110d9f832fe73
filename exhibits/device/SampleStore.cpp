/*
 * Installs a store that keeps its files in a folder of the persistent data and downloads them from
 * the game server. Fetch gets the same file whatever it is asked for, and its argument only says
 * where that is written.
 */
#include "exhibits/device/SampleStore.h"

#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/web/WebRequest.h"
#include "platform/ExpansionStore.h"
#include "server/GameServer.h"

namespace
{

class FolderStore final : public ExpansionStore
{
public:
    std::filesystem::path GetFolder() const override { return Files::persistentFolder / "store"; }
    std::string GetPackageName() const override { return "tolvo"; }
    Task<Outcome> Fetch(std::filesystem::path file) override
    {
        GameServer::SelectServer();
        const auto request = std::make_shared<WebRequest>(GameServer::ServerUrl() + "content/store/main.obb");
        request->Send();
        co_await request;
        // An HTTP error counts as much as a lost connection. Nothing is written then, so a file
        // from an earlier fetch stays.
        if (request->IsNetworkError() || request->IsHttpError()) {
            Log::Info(fmt::format("The store: {}", request->GetError()));
            co_return Outcome::Failed;
        }
        // The folder is missing before the first fetch. If it's there, this does nothing.
        std::filesystem::create_directories(file.parent_path());
        Files::Replace(file, request->GetBody());
        co_return Outcome::Done;
    }
};

} // namespace

void SampleStore::WhenCreated()
{
    ExpansionStore::service = std::make_shared<FolderStore>();
}

#include "exhibits/device/SampleStore.described.h"
