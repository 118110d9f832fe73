/*
 * Hands out providers of data files, made by factories that others register first, and wraps JSON
 * arrays into an object with the single member "data". There is one factory of the first kind, and
 * one for each context of the second. Asking before a factory is registered throws
 * std::logic_error. The two wrapping functions differ in memory: one builds a new text, the other
 * writes into room that the text already has.
 */
#include "data/DataFileManager.h"

#include "engine/Time.h"

namespace
{

constexpr std::string_view jsonTop = "{\n\t\"data\":\n";
constexpr std::string_view jsonTail = "\n}";
constexpr std::string_view byteOrderMark = "\xEF\xBB\xBF"; ///< with which some editors begin a text
constexpr std::size_t margin = 32;                         ///< from either end of a raw file to what is written there

} // namespace

void DataFileManager::RegisterProviderFactory(DataFileProviderFactory factory)
{
    dataFileProviderFactory = std::move(factory);
}

void DataFileManager::RegisterProviderFactory(const std::string& context, DataFileProviderFactory2 factory)
{
    // A later factory for the same context replaces the earlier one.
    dataFileProviderFactory2Map[context] = std::move(factory);
}

std::unique_ptr<IDataFileProvider> DataFileManager::CreateDataFileProvider() const
{
    // Providers made in the same frame get the same id.
    return CreateDataFileProvider(std::to_string(Time::frameCount));
}

std::unique_ptr<IDataFileProvider> DataFileManager::CreateDataFileProvider(std::string_view id) const
{
    if (!dataFileProviderFactory)
        throw std::logic_error("Nobody provides data files yet.");
    return dataFileProviderFactory(id);
}

std::shared_ptr<IDataFileProvider2> DataFileManager::CreateDataFileProvider2() const
{
    // Takes the first context of the map. With none registered, the empty name leads to the
    // exception below.
    return CreateDataFileProvider2(dataFileProviderFactory2Map.empty() ? "" : dataFileProviderFactory2Map.begin()->first);
}

std::shared_ptr<IDataFileProvider2> DataFileManager::CreateDataFileProvider2(std::string_view context, std::string_view meta) const
{
    const DataFileProviderFactory2* factory = dataFileProviderFactory2Map.TryGet(context);
    if (!factory)
        throw std::logic_error(fmt::format("Nobody provides data files for \"{}\".", context));
    return (*factory)(context, meta);
}

std::string DataFileManager::TopTailJsonData(std::string_view json)
{
    // The mark may stand only at the very beginning of a text; behind jsonTop it would make the
    // JSON invalid.
    if (json.starts_with(byteOrderMark))
        json.remove_prefix(byteOrderMark.size());
    return fmt::format("{}{}{}", jsonTop, json, jsonTail);
}

void DataFileManager::TopTailRawJsonData(std::string& json)
{
    // At least 32 + 11 + 32 = 75 bytes, so that the top and the tail can't overlap.
    if (json.size() < margin + jsonTop.size() + margin)
        throw std::out_of_range("A data file has no room for the object around its array.");
    // Both replacements keep the size. In a text of 100 bytes they overwrite bytes 32 to 42 and 68
    // to 69, so the array has to lie between them; the bytes outside remain as they are.
    json.replace(margin, jsonTop.size(), jsonTop);
    json.replace(json.size() - margin, jsonTail.size(), jsonTail);
}

#include "data/DataFileManager.described.h"
