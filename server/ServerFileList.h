// ServerFileList.h: which data files the game server has, and which of them have changed.
#pragma once

#include "engine/Map.h"
#include "server/DataFile.h"
#include "server/RequestHandle.h"

/// Providers work without the list, too, but then ask the server about each file.
class ServerFileList
{
public:
    /// Brings the list, once in each boot.
    static std::shared_ptr<RequestHandle> RequestRawDataFileHashes();
    /// Whether the list has the file, and the device's copy is the same.
    static bool TestDataFileHash(std::string_view name, const DataFileHashes& copy);

    /// Pairs of a name and the hash of the packed copy, or "". The reply has pairs of a name and the packed file in Base85, for those
    /// that are others on the server.
    static std::shared_ptr<RequestHandleOf<CardMessageResponseGeneric>> RequestDataFilesCheck(CardMessage::Texts files);

    /// Brings those of which the device has no copy, with one request, so that whoever needs them next has them at once: on a slow line
    /// it's the number of requests that takes long. Nobody needs to know whether it has worked, as what is missing is asked for again.
    static Task<> FetchMissing(std::vector<std::string> files);

    /// The copies of data packs that were looked at since the list came: reading a large one only for its hashes takes long.
    static inline Global<Map<std::string, DataFileHashes>> knownPacks;

private:
    static inline Global<Map<std::string, DataFileHashes>> serverHashes;
};
