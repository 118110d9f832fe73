// ServerDataFileProvider.h: data files from the game server, or from the device's copies where those are still the same.
#pragma once

#include "data/DataFileProvider.h"
#include "engine/Map.h"

class RequestHandle;

/// Asks the server once for each group. If that fails, nothing is delivered.
class ServerDataFileProvider final : public IDataFileProvider
{
public:
    explicit ServerDataFileProvider(std::string_view id) : id(id) {}
    /// For DataFileManager.
    static std::unique_ptr<IDataFileProvider> Create(std::string_view id);

    void RequestDataFile(const std::string& filename, Receiver receiver) override;
    void RequestDataFile2(const std::string& filename, Receiver receiver) override;
    void RequestDataFile(const std::string& filename, const std::string& wadFileName, bool proxy, MemberReceiver receiver) override;
    void RequestCachedDataFile(const std::string& filename, const Receiver& receiver) override;
    /// What the server has sent is delivered first, in its order, then the rest in the order of the requests.
    std::shared_ptr<IDataFileRequest> Finalize() override;
    const std::string& ProviderID() const override { return id; }
    std::vector<std::string> GetFilenames() const override;

private:
    struct File {
        std::string member; ///< of the data pack; empty for other files
        bool proxy = false;
        MemberReceiver receiver;
    };
    using FileMap = Map<std::string, File>; ///< by the name that the server knows: for a pack's member that of the pack

    void Add(const std::string& name, const File& file);
    static Task<> Run(FileMap files, std::shared_ptr<RequestHandle> request);
    static Task<> Deliver(FileMap files, std::shared_ptr<RequestHandle> request);

    const std::string id;
    FileMap files;
    bool isFinal = false;
};
