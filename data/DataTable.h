// DataTable.h: the records of a data file, read anew at each boot, and found by their ids. A static variable, in any module:
//
//     const DataTable<ConsumableDefinition> consumables(ProfileManager::idBoot4, "Consumables.JSON", &ConsumableDefinition::commodityID);
//     ...
//     if (const ConsumableDefinition* medicine = consumables.Find("commodityMedicine")) ...
//
// A file that needs work after it was read has a function with BootFiles instead.
#pragma once

#include "data/BootFiles.h"
#include "data/DataFileProvider.h"
#include "data/ZubJson.h"
#include "engine/GlobalState.h"
#include "engine/Map.h"

/// Records stay where they are until the file is loaded again, or the world is reset. A record that can't be read is logged and left out,
/// and so is a damaged file.
template<class Record, class Id = std::string>
class DataTable
{
public:
    using Key = std::conditional_t<std::is_same_v<Id, std::string>, std::string_view, Id>;

    /// The group is one of ProfileManager::AllServerFileGroups.
    DataTable(std::string_view group, const char* file, Id Record::* id, std::source_location place = std::source_location::current())
        : id(id), registration(group, [this, file](IDataFileProvider& provider) { Request(provider, file); }, place)
    {
    }
    DataTable(const DataTable&) = delete;

    /// In the order of the file.
    const std::vector<Record>& GetAll() const { return (*content)->records; }
    /// The first with that id, or null.
    const Record* Find(Key key) const
    {
        const Record* const* record = (*content)->byId.TryGet(key);
        return record ? *record : nullptr;
    }

    /// In place of what the file has, as tests need it.
    void Set(std::vector<Record> records) const
    {
        auto made = std::make_shared<Content>();
        made->records = std::move(records);
        for (const Record& record : made->records)
            made->byId.try_emplace(record.*id, &record);
        content = std::move(made);
    }

private:
    struct Content {
        std::vector<Record> records;
        Map<Id, const Record*> byId;
    };

    void Request(IDataFileProvider& provider, const char* file) const
    {
        // The table is static, so nobody needs to keep its memory.
        provider.RequestDataFile2(
            file, Bind([&table = *this, file](const std::string& json) { table.Set(ZubJson::ToRecords<Record>(json, file)); }));
    }

    Id Record::* const id;
    mutable Global<std::shared_ptr<const Content>> content = std::make_shared<const Content>();
    const BootFiles registration;
};
