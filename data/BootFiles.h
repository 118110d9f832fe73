// BootFiles.h: how a feature gets its data files at each boot. Both are static variables beside its code:
//
//     const BootFiles files(ProfileManager::idBoot4, &GachaManager::LoadData);
//     const DataTable<ConsumableDefinition> consumables(ProfileManager::idBoot4, "Consumables.JSON", &ConsumableDefinition::commodityID);
//
// The second is for a file that is nothing but records: see data/DataTable.h.
#pragma once

#include <functional>
#include <source_location>
#include <string_view>

class IDataFileProvider;

class BootFiles
{
public:
    /// Requests the files, each time that a boot loads the group.
    using Load = std::function<void(IDataFileProvider& provider)>;

    BootFiles(std::string_view group, Load load, std::source_location place = std::source_location::current());
    /// Lets a service request its files.
    template<class Service>
    BootFiles(std::string_view group, void (Service::*load)(IDataFileProvider&),
              std::source_location place = std::source_location::current())
        : BootFiles(group, [load](IDataFileProvider& provider) { (Service::Instance()->*load)(provider); }, place)
    {
    }

    /// Those of all features, by the names of the sources that register them, so that each build has the same order.
    static void Request(std::string_view group, IDataFileProvider& provider);
};
