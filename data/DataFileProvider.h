// DataFileProvider.h: how features get the game's data files, wherever those come from.
//
//     auto provider = DataFileManager::Instance()->CreateDataFileProvider("Shop");
//     provider->RequestDataFile("Purchase.JSON", Bind(this, [](Shop& self, std::string text) { ... }));
//     if (co_await provider->FinalizeAsync())
//         co_return; // It failed.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/ZubYieldInstruction.h"

/// A group of files on its way, to wait for.
class IDataFileRequest : public ZubYieldInstruction
{
public:
    using ZubYieldInstruction::ZubYieldInstruction;

    /// To be called once it is complete. True if a file could not be had or its receiver threw; the others were still delivered.
    virtual bool AckResponse() = 0;
};

/// Delivers one group of files: request each of them once, then call Finalize. Contents are bytes or UTF-8, and empty for a file that
/// isn't there. Requests that break these rules throw std::logic_error.
class IDataFileProvider
{
public:
    using Receiver = Callback<void(std::string content)>;
    using MemberReceiver = Callback<void(std::string content, bool cached)>;
    using Conditioner = Callback<std::string(std::string text)>;

    virtual ~IDataFileProvider() = default;

    virtual void RequestDataFile(const std::string& filename, Receiver receiver) = 0;
    /// The file holds a JSON array, which arrives as the member "data" of an object.
    virtual void RequestDataFile2(const std::string& filename, Receiver receiver) = 0;
    /// A member of a data pack, with word of whether the pack was on the device already. A group can have one member of each pack.
    void RequestDataFile(const std::string& filename, const std::string& wadFileName, MemberReceiver receiver)
    {
        RequestDataFile(filename, wadFileName, false, std::move(receiver));
    }
    /// A proxy only brings the pack onto the device: the content that arrives is empty.
    virtual void RequestDataFile(const std::string& filename, const std::string& wadFileName, bool proxy, MemberReceiver receiver) = 0;
    /// Delivers the copy on the device before it returns, and belongs to no group.
    virtual void RequestCachedDataFile(const std::string& filename, const Receiver& receiver) = 0;

    /// Begins to load the group. All files are delivered before the request completes, also if the provider is gone by then.
    virtual std::shared_ptr<IDataFileRequest> Finalize() = 0;
    /// Loads the group for those who only wait. True if it failed.
    Task<bool> FinalizeAsync() { return Await(Finalize()); }

    virtual const std::string& ProviderID() const = 0;
    /// What the group has so far, but for data packs, so that files of several groups can be fetched together.
    virtual std::vector<std::string> GetFilenames() const { return {}; }
    /// Offers to change the text of a file before its delivery. Only providers of raw content take the offer.
    virtual void RegisterFileConditioner(const std::string& /*filename*/, const Conditioner& /*conditioner*/) {}

private:
    static Task<bool> Await(std::shared_ptr<IDataFileRequest> request)
    {
        co_await request;
        co_return request->AckResponse();
    }
};

/// Delivers files one by one, as bytes or UTF-8. A file that can't be had is nothing.
class IDataFileProvider2 : public std::enable_shared_from_this<IDataFileProvider2>
{
public:
    virtual ~IDataFileProvider2() = default;

    virtual Task<std::optional<std::string>> RequestDataFileAsync(std::string filename) = 0;
    /// A JSON array arrives as the member "data" of an object.
    virtual Task<std::optional<std::string>> RequestDataFileAsync2(std::string filename) = 0;
    /// A member of a data pack.
    virtual Task<std::optional<std::string>> RequestWADDataFileAsync(std::string filename, std::string wadFileName) = 0;
    /// Learns which copies on the device are still valid, for all those files at once. True if it failed.
    virtual Task<bool> RequestHashes(std::vector<std::string> filenames) = 0;
    virtual void RegisterFileConditioner(const std::string& filename, const IDataFileProvider::Conditioner& conditioner) = 0;
};
