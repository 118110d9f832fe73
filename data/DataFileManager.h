// DataFileManager.h: where features find a provider of data files.
#pragma once

#include "core/Singletons.h"
#include "data/DataFileProvider.h"
#include "engine/Map.h"

/// Makes the provider for a group of files. The group's id is for messages.
using DataFileProviderFactory = Callback<std::unique_ptr<IDataFileProvider>(std::string_view id)>;
using DataFileProviderFactory2 = Callback<std::shared_ptr<IDataFileProvider2>(std::string_view context, std::string_view meta)>;

class DataFileManager : public MonoSingletonAuto<DataFileManager>
{
    REFLECTED_OBJECT(DataFileManager)

public:
    /// Takes the place of an earlier one.
    void RegisterProviderFactory(DataFileProviderFactory factory);
    /// Says who makes providers in each context. The first context is the one that nobody needs to name.
    void RegisterProviderFactory(const std::string& context, DataFileProviderFactory2 factory);

    /// Throws std::logic_error if no factory is registered. Without an id the frame's number is taken.
    std::unique_ptr<IDataFileProvider> CreateDataFileProvider() const;
    std::unique_ptr<IDataFileProvider> CreateDataFileProvider(std::string_view id) const;
    std::shared_ptr<IDataFileProvider2> CreateDataFileProvider2() const;
    std::shared_ptr<IDataFileProvider2> CreateDataFileProvider2(std::string_view context, std::string_view meta = {}) const;

    /// Makes a JSON array the member "data" of an object.
    static std::string TopTailJsonData(std::string_view json);
    /// Makes a JSON array the member "data" in place. It needs 43 bytes of white space before it and 32 after it. Throws std::out_of_range
    /// if the text has no room for both.
    static void TopTailRawJsonData(std::string& json);

private:
    DataFileProviderFactory dataFileProviderFactory;
    Map<std::string, DataFileProviderFactory2> dataFileProviderFactory2Map;
};
