/*
 * Collects requests for data files in a group and serves them together after Finalize. Deliver
 * reads the copies on the device, asks the server about those whose hashes don't match its file
 * list, unpacks and stores what it sends, and then hands each content to its receiver. A Delivery
 * carries one file through these steps, including its error, so that one bad file doesn't stop the
 * others. Members of data packs are requested under the name of their pack, and knownPacks
 * remembers the hashes of packs whose members are stored.
 */
#include "server/ServerDataFileProvider.h"

#include "data/Base85.h"
#include "data/DataFileManager.h"
#include "engine/InBackground.h"
#include "engine/Log.h"
#include "server/DataFileCache.h"
#include "server/DataPack.h"
#include "server/ServerDataManager.h"
#include "server/ServerFileList.h"

namespace
{

/// A file on its way to its receiver. All of its work is done in the background.
struct Delivery {
    // For a member this is the name of its pack, which is what the server is asked for.
    std::string name;
    std::string member; ///< of the data pack; empty for other files
    // The receiver gets an empty text in place of the member's content, and a pack without that
    // member is no error.
    bool proxy = false;
    std::optional<std::string> sent = {};  ///< by the server: the packed file, at first in Base85
    // For a known pack it begins with the hashes alone; the content is read only if ObtainMember
    // needs it.
    DataFile file = {};                    ///< the copy at first
    std::optional<std::string> error = {}; ///< why it can't be delivered
    bool isKept = true;                    ///< the copies on the device are those of the server
};
using Deliveries = std::vector<Delivery>;

/// Nothing if there is none that can be read.
std::optional<DataFile> LoadCopy(const DataFileCache& cache, const std::string& name)
{
    try {
        const std::optional<std::string> packed = cache.LoadDataFile(name);
        return packed ? UnpackDataFile(*packed) : std::nullopt;
    } catch (const std::filesystem::filesystem_error&) {
        // An unreadable copy counts as a missing one, so its hashes stay empty.
        return std::nullopt;
    }
}

/// Copies that can't be written are missed only at the next start, so they are no reason to fail.
void Save(Delivery& delivery, const std::function<void()>& save)
{
    try {
        save();
    } catch (const std::filesystem::filesystem_error&) {
        Log::Exception("[SDATA] " + delivery.name);
        // Keeps the pack out of knownPacks, whose entries stand for members that are on the
        // device.
        delivery.isKept = false;
    }
}

/// Returns the member that was asked for.
std::string UnpackMembers(Delivery& delivery, const DataFileCache& cache)
{
    // Paths in the pack are relative to the folder of the requested member: "a/b/c.json" gives
    // "a/b/". Without a slash rfind returns npos, which plus 1 is 0, so the folder is empty.
    const std::string folder = delivery.member.substr(0, delivery.member.rfind('/') + 1);
    std::vector<DataPackMember> members = ReadDataPack(delivery.file.content);
    for (DataPackMember& member : members) {
        member.path.insert(0, folder);
        // The search below compares whole paths, and would miss a member whose path is written
        // with backslashes.
        std::ranges::replace(member.path, '\\', '/');
    }
    Save(delivery, [&] {
        for (const DataPackMember& member : members)
            cache.SaveDataFile(member.path, PackDataFile(member.content));
        if (delivery.sent) {
            cache.Flush(); // The copy of the pack says that its members are there: it must not outlive them.
            cache.SaveDataFile(delivery.name, *delivery.sent);
        }
    });
    // Searches the unpacked members and not the copies, so the member is found even if saving has
    // failed.
    const auto found = std::ranges::find(members, delivery.member, &DataPackMember::path);
    if (found != members.end())
        return std::move(found->content);
    if (!delivery.proxy)
        throw std::runtime_error(fmt::format("The data pack has no {}.", delivery.member));
    return "";
}

std::string ObtainMember(Delivery& delivery, const DataFileCache& cache)
{
    // A stored member spares unpacking the pack, but not when a new pack was sent: the stored one
    // would then come from the old pack.
    if (!delivery.sent) {
        if (std::optional<DataFile> copy = LoadCopy(cache, delivery.member))
            return std::move(copy->content);
        if (delivery.file.content.empty()) // A known pack wasn't read yet.
            delivery.file = LoadCopy(cache, delivery.name).value_or(DataFile());
    }
    return UnpackMembers(delivery, cache);
}

void Obtain(Delivery& delivery, const DataFileCache& cache)
{
    if (delivery.sent) {
        std::optional<std::string> packed = Base85V2::Decode(*delivery.sent);
        std::optional<DataFile> file = packed ? UnpackDataFile(*packed) : std::nullopt;
        if (!file)
            throw std::runtime_error("The server has sent a damaged file.");
        delivery.file = *std::move(file);
        // From here on it holds the decoded bytes, the form in which copies are stored and
        // LoadCopy reads them.
        delivery.sent = std::move(packed);
        // The copy of a pack is left to UnpackMembers, which writes it after the members.
        if (delivery.member.empty())
            Save(delivery, [&] { cache.SaveDataFile(delivery.name, *delivery.sent); });
    }
    if (!delivery.member.empty()) {
        std::string content = ObtainMember(delivery, cache);
        delivery.file.content = delivery.proxy ? "" : std::move(content);
    }
}

Deliveries ObtainAll(Deliveries deliveries, const DataFileCache& cache)
{
    for (Delivery& delivery : deliveries) {
        try {
            Obtain(delivery, cache);
        } catch (const std::exception& problem) {
            Log::Exception("[SDATA] " + delivery.name); // The other files may still be in order.
            delivery.error = problem.what();
        }
    }
    return deliveries;
}

Deliveries LoadCopies(Deliveries deliveries, const DataFileCache& cache)
{
    // Known packs already have their hashes and are skipped, which saves reading a whole pack just
    // to compare it.
    for (Delivery& delivery : deliveries)
        if (delivery.file.hashes.raw.empty())
            delivery.file = LoadCopy(cache, delivery.name).value_or(DataFile());
    return deliveries;
}

/// Those that the server has sent come first.
void AddReply(Deliveries& deliveries, const CardMessage::Texts& reply)
{
    // Names and contents alternate, so an odd count means that a content is missing.
    if (reply.size() % 2 != 0)
        throw std::runtime_error("The server's list of data files is cut off.");
    auto place = deliveries.begin();
    for (std::size_t i = 0; i < reply.size(); i += 2) {
        // The search begins behind the files already placed, so a name that is sent twice is
        // logged and skipped the second time.
        const auto found = std::find_if(place, deliveries.end(), [&](const Delivery& delivery) { return delivery.name == reply[i]; });
        if (found == deliveries.end()) {
            Log::Error(fmt::format("[SDATA] response file : {} not found in request group", reply[i]));
            continue;
        }
        found->sent = reply[i + 1];
        // Moves the file to the front part and shifts those between by one. With A, B, C and a
        // reply of C, B the order becomes C, A, B and then C, B, A.
        std::rotate(place, found, found + 1);
        ++place;
    }
}

} // namespace

std::unique_ptr<IDataFileProvider> ServerDataFileProvider::Create(std::string_view id)
{
    return std::make_unique<ServerDataFileProvider>(fmt::format("DataFileRequestGroup {}", id));
}

void ServerDataFileProvider::RequestDataFile(const std::string& filename, Receiver receiver)
{
    Add(filename, {.receiver = Bind([receiver = std::move(receiver)](std::string content, bool) { receiver(std::move(content)); })});
}

void ServerDataFileProvider::RequestDataFile2(const std::string& filename, Receiver receiver)
{
    Add(filename, {.receiver = Bind([receiver = std::move(receiver)](std::string content, bool) {
                       // An empty text reaches the receiver as it is, without being trimmed.
                       if (!content.empty())
                           content = DataFileManager::TopTailJsonData(content);
                       receiver(std::move(content));
                   })});
}

void ServerDataFileProvider::RequestDataFile(const std::string& filename, const std::string& wadFileName, bool proxy,
                                             MemberReceiver receiver)
{
    // The pack's name is the key, so a group can ask for just one member of each pack; a second
    // one makes Add throw.
    Add(wadFileName, {filename, proxy, std::move(receiver)});
}

void ServerDataFileProvider::RequestCachedDataFile(const std::string& filename, const Receiver& receiver)
{
    // Calls the receiver before returning, without asking the server or waiting for Finalize. It
    // gets an empty text if there is no readable copy.
    receiver(LoadCopy(DataFileCache(), filename).value_or(DataFile()).content);
}

std::vector<std::string> ServerDataFileProvider::GetFilenames() const
{
    std::vector<std::string> names;
    // Members of packs are left out. After Finalize the list is empty, as the files have gone to
    // the task.
    for (const auto& [name, file] : files)
        if (file.member.empty())
            names.push_back(name);
    return names;
}

void ServerDataFileProvider::Add(const std::string& name, const File& file)
{
    if (isFinal)
        throw std::logic_error("Group already finalized");
    if (!files.try_emplace(name, file).second)
        throw std::logic_error(fmt::format("{} was requested twice in the group {}.", name, id));
}

std::shared_ptr<IDataFileRequest> ServerDataFileProvider::Finalize()
{
    isFinal = true;
    auto request = std::make_shared<RequestHandle>("DataFileRequest " + id);
    World::StartTask(Run(std::exchange(files, {}), request));
    return request;
}

/// Whatever goes wrong, the request ends.
Task<> ServerDataFileProvider::Run(FileMap files, std::shared_ptr<RequestHandle> request)
{
    try {
        co_await Deliver(std::move(files), request);
    } catch (const std::exception& exception) {
        // Has to come first, because ResponseHandler copies the error from ServerDataManager into
        // the request.
        ServerDataManager::Instance()->SetServerError(ServerErrorType::MalformedData, exception.what());
        request->ResponseHandler(true);
    }
}

Task<> ServerDataFileProvider::Deliver(FileMap files, std::shared_ptr<RequestHandle> request)
{
    const DataFileCache cache;
    Deliveries deliveries;
    for (const auto& [name, file] : files) {
        const DataFileHashes* known = file.member.empty() ? nullptr : ServerFileList::knownPacks->TryGet(name);
        deliveries.push_back({name, file.member, file.proxy, {}, {.hashes = known ? *known : DataFileHashes()}});
    }
    deliveries = co_await InBackground([deliveries, cache] { return LoadCopies(deliveries, cache); });

    CardMessage::Texts asked;
    for (const Delivery& delivery : deliveries)
        if (!ServerFileList::TestDataFileHash(delivery.name, delivery.file.hashes))
            asked.insert(asked.end(), {delivery.name, delivery.file.hashes.packed});
    if (!asked.empty()) {
        const auto check = ServerFileList::RequestDataFilesCheck(std::move(asked));
        co_await check;
        if (check->AckResponse())
            co_return request->FailWith(*check);
        AddReply(deliveries, check->returnParam.s);
    }

    deliveries =
        co_await InBackground([deliveries = std::move(deliveries), cache]() mutable { return ObtainAll(std::move(deliveries), cache); });
    for (Delivery& delivery : deliveries) {
        if (!delivery.member.empty()) {
            // The next group can then take the member from its own copy, without reading the pack.
            if (delivery.isKept && !delivery.error)
                (*ServerFileList::knownPacks)[delivery.name] = delivery.file.hashes;
            else
                ServerFileList::knownPacks->erase(delivery.name); // So that its copy is looked at anew.
        }
        if (delivery.error)
            continue;
        try {
            // The second argument is true if the content comes from the device. An exception from
            // a receiver counts as an error of its file, and the rest are still delivered.
            files.at(delivery.name).receiver(std::move(delivery.file.content), !delivery.sent);
        } catch (const std::exception& problem) {
            Log::Exception("[SDATA] " + delivery.name);
            delivery.error = problem.what();
        }
    }
    // Only the first error is reported, in the order of delivery, which puts the files sent by the
    // server first. Receivers of the other files have been called by then.
    const auto failed = std::ranges::find_if(deliveries, [](const Delivery& delivery) { return delivery.error.has_value(); });
    if (failed != deliveries.end())
        request->Fail(ServerErrorType::MalformedData, *failed->error);
    else
        request->Complete();
}
