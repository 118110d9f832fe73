// ServerRecords.h: what the stand-in server keeps that belongs to no single player, such as accounts. Each record is a file.
#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/Json.h"
#include "standin/FileChanges.h"

class ServerRecords
{
public:
    /// They lie in a folder of their own within the server's.
    explicit ServerRecords(std::filesystem::path folder) : folder(std::move(folder)) {}

    /// What one message reads and changes. Nothing of it is kept before somebody does so with what Write returns.
    class Changes
    {
    public:
        explicit Changes(const ServerRecords& records) : records(records) {}

        /// The record of that kind and id, as it would be kept; a new one if there is none. Throws JsonError if its file is damaged.
        template<class T>
        T& Get(const std::string& id)
        {
            const std::filesystem::path file = records.GetFile(*reflect::TypeOf<T>(), id);
            Entry& entry = entries[file];
            if (!entry.value)
                entry = {reflect::TypeOf<T>(), std::make_shared<T>(std::filesystem::exists(file) ? FromJsonFile<T>(file) : T())};
            return *static_cast<T*>(entry.value.get());
        }
        /// The record, only to be read. Nothing if there is none.
        template<class T>
        std::optional<T> Find(const std::string& id) const
        {
            const std::filesystem::path file = records.GetFile(*reflect::TypeOf<T>(), id);
            if (const auto entry = entries.find(file); entry != entries.end())
                return entry->second.value ? std::optional(*static_cast<const T*>(entry->second.value.get())) : std::nullopt;
            return std::filesystem::exists(file) ? std::optional(FromJsonFile<T>(file)) : std::nullopt;
        }
        /// Those that were kept before this message, in no order.
        template<class T>
        std::vector<T> GetAll() const
        {
            std::vector<T> all;
            for (const std::filesystem::path& file : records.GetFiles(*reflect::TypeOf<T>()))
                all.push_back(FromJsonFile<T>(file));
            return all;
        }
        template<class T>
        void Remove(const std::string& id)
        {
            entries[records.GetFile(*reflect::TypeOf<T>(), id)] = {};
        }
        /// Only those that have changed.
        FileChanges Write() const;

    private:
        struct Entry {
            const reflect::Type* type = nullptr;
            std::shared_ptr<void> value; ///< null for one that is removed
        };

        const ServerRecords& records;
        std::map<std::filesystem::path, Entry> entries;
    };

private:
    /// Ids come from clients, and may be anything.
    std::filesystem::path GetFile(const reflect::Type& kind, const std::string& id) const;
    std::vector<std::filesystem::path> GetFiles(const reflect::Type& kind) const;

    std::filesystem::path folder;
};
