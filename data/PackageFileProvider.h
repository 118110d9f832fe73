// PackageFileProvider.h: data files that are installed with the program.
#pragma once

#include "data/DataFileProvider.h"
#include "engine/Map.h"

/// Each file is found by its name in the folder data/ of the package, also the members of data packs.
class PackageFileProvider final : public IDataFileProvider
{
public:
    explicit PackageFileProvider(std::string_view id) : id(id) {}
    static std::unique_ptr<IDataFileProvider> Create(std::string_view id) { return std::make_unique<PackageFileProvider>(id); }

    void RequestDataFile(const std::string& filename, Receiver receiver) override;
    void RequestDataFile2(const std::string& filename, Receiver receiver) override;
    void RequestDataFile(const std::string& filename, const std::string& wadFileName, bool proxy, MemberReceiver receiver) override;
    void RequestCachedDataFile(const std::string& filename, const Receiver& receiver) override;
    /// The files are delivered in the next frame.
    std::shared_ptr<IDataFileRequest> Finalize() override;
    const std::string& ProviderID() const override { return id; }

private:
    struct File {
        std::string name;
        Callback<void(std::string content)> deliver;
    };

    void Add(const std::string& key, const File& file);
    static Task<> Deliver(Map<std::string, File> files, std::shared_ptr<class PackageFileRequest> request);

    const std::string id;
    Map<std::string, File> files; ///< a pack's member goes by the name of the pack
    bool isFinal = false;
};
