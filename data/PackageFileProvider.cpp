/*
 * Serves a group of requests for data files from the program's own package. The request methods
 * only note a name and what to do with the content; Finalize closes the group and starts a task
 * that reads and delivers the files one by one. RequestCachedDataFile stands apart from the group
 * and delivers before it returns.
 */
#include "data/PackageFileProvider.h"

#include "data/DataFileManager.h"
#include "engine/Files.h"

class PackageFileRequest final : public IDataFileRequest
{
public:
    using IDataFileRequest::IDataFileRequest;
    bool AckResponse() override { return hasFailed; }

    bool hasFailed = false;
};

namespace
{

std::string Read(const std::string& filename)
{
    // Normalizing moves every way out to the front: "a/../../b" becomes "../b", which the next
    // line turns down.
    const std::filesystem::path path = std::filesystem::path(filename).lexically_normal();
    const bool leadsOutside = path.is_absolute() || path.string().starts_with("..");
    std::optional<std::string> content = leadsOutside ? std::nullopt : Files::Read(Files::packageFolder / "data" / path);
    if (!content)
        Log::Warning(fmt::format("[SDATA] The package has no data file {}.", filename));
    return std::move(content).value_or("");
}

} // namespace

void PackageFileProvider::RequestDataFile(const std::string& filename, Receiver receiver)
{
    Add(filename, {filename, std::move(receiver)});
}

void PackageFileProvider::RequestDataFile2(const std::string& filename, Receiver receiver)
{
    Add(filename, {filename, Bind([receiver = std::move(receiver)](const std::string& content) {
                       receiver(content.empty() ? "" : DataFileManager::TopTailJsonData(content));
                   })});
}

void PackageFileProvider::RequestDataFile(const std::string& filename, const std::string& wadFileName, bool proxy, MemberReceiver receiver)
{
    // The key is the pack, so a group can ask for one member of each pack.
    Add(wadFileName, {filename, Bind([receiver = std::move(receiver), proxy](std::string content) {
                          receiver(proxy ? "" : std::move(content), true);
                      })});
}

void PackageFileProvider::RequestCachedDataFile(const std::string& filename, const Receiver& receiver)
{
    receiver(Read(filename));
}

void PackageFileProvider::Add(const std::string& key, const File& file)
{
    if (isFinal)
        throw std::logic_error("Group already finalized");
    if (!files.try_emplace(key, file).second)
        throw std::logic_error(fmt::format("{} was requested twice in the group {}.", key, id));
}

std::shared_ptr<IDataFileRequest> PackageFileProvider::Finalize()
{
    isFinal = true;
    auto request = std::make_shared<PackageFileRequest>("DataFileRequest " + id);
    // Set before the task starts, so that the caller gets a request that is already waiting.
    request->SetWaiting();
    // The task takes the files and a share of the request with it and doesn't need the provider
    // any more.
    World::StartTask(Deliver(std::exchange(files, {}), request));
    return request;
}

Task<> PackageFileProvider::Deliver(Map<std::string, File> files, std::shared_ptr<PackageFileRequest> request)
{
    co_await NextFrame{};
    for (const auto& [key, file] : files) {
        try {
            file.deliver(Read(file.name));
        } catch (...) {
            Log::Exception(fmt::format("{}: {}", request->ToString(), file.name));
            request->hasFailed = true; // The other files may still be in order.
        }
    }
    // Reached after failures as well, or whoever waits for the request would wait forever.
    request->ClearWaiting();
}
