// ZubJson.h: described values as JSON text and back, in the forms that the game's files, servers and stores use.
//
//     const auto offers = ZubJson::ToRecords<Offer>(text, "Offers.JSON");
//     const std::string request = ZubJson::ToJson(message, ZubJson::JsonLib::MapperJson);
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Json.h"

/// Whatever can't be read throws a JsonError, but for the records of data files.
class ZubJson
{
public:
    /// All know the same descriptions of classes.
    enum class JsonLib : std::int32_t {
        MapperJson = 0,  ///< for requests and replies: a class's own fields are written before those of its base
        RezeZovo = 1,    ///< for files that stay on the device: see RezeZovo.h
        CompactJson = 2, ///< reads whatever the text has there: only into a JsonValue or one of its contents
        VantorJson = 3   ///< for data files: the fields of the base come first
    };

    /// The form of a data file that is a list.
    template<class T>
    struct ListWrapper {
        std::vector<T> data;

        REFLECTED_TEMPLATE(ListWrapper, FIELD(data))
    };

    template<class T>
    static std::string ToJson(const T& value, JsonLib lib)
    {
        return ToJson(*reflect::TypeOf<T>(), &value, lib);
    }
    static std::string ToJson(const reflect::Type& type, const void* value, JsonLib lib);

    /// An empty text gives T(). Where that must differ from a value, read a std::optional.
    template<class T>
    static T ToObject(std::string_view json, JsonLib lib)
    {
        auto value = T();
        ToObject(json, *reflect::TypeOf<T>(), &value, lib);
        return value;
    }
    static void ToObject(std::string_view json, const reflect::Type& type, void* value, JsonLib lib);

    /// The field `data` of a Wrapper. An empty text, or null, is an error here.
    template<class T, class Wrapper>
    static T ToObject(std::string_view json, JsonLib lib)
    {
        auto wrapper = ToObject<std::optional<Wrapper>>(json, lib);
        if (!wrapper)
            throw JsonError("An object with data is expected.");
        return std::move(wrapper->data);
    }
    template<class T>
    static std::vector<T> ToListWrapped(std::string_view json)
    {
        return ToObject<std::vector<T>, ListWrapper<T>>(json, JsonLib::VantorJson);
    }

    /// The records of a data file: a bare list, as servers have it, or one in the field `data`. A newer server may know more than this
    /// game: keys that T doesn't have are skipped, and a record that can't be read, however deep it lies, is left out of its list. So is
    /// the whole list if it is damaged, since one bad file on the server must not keep all players out. Each is logged under the file's
    /// name. Where half a list is worse than none, look at what was left out. None for an empty text, which a missing file gives.
    template<class T>
    static std::vector<T> ToRecords(std::string_view json, std::string_view file, std::vector<std::string>* leftOut = nullptr)
    {
        ListWrapper<T> list;
        return ReadRecords(json, file, *reflect::TypeOf<ListWrapper<T>>(), &list, leftOut) ? std::move(list.data) : std::vector<T>();
    }
    /// Those without which nobody can play. Throws a JsonError if there are none, so that the boot ends in a question.
    template<class T>
    static std::vector<T> ToRequiredRecords(std::string_view json, std::string_view file)
    {
        std::vector<T> records = ToRecords<T>(json, file);
        if (records.empty())
            throw JsonError(std::string(file) + " has no records, and nobody can play without them.");
        return records;
    }

    /// In lines, with tabs, for people to read. Brackets and commas in strings are taken for others, so the result may be no JSON.
    static std::string Layout(std::string json);

private:
    /// False if the list is damaged: it may be half read then.
    static bool ReadRecords(std::string_view json, std::string_view file, const reflect::Type& type, void* list,
                            std::vector<std::string>* leftOut);
};
