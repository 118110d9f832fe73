// GraphDataStream.h: the values of a stored graph: those that its inputs have without a wire, and those with which its variables begin.
#pragma once

#include <span>

#include "engine/Object.h"

namespace Zub
{

/// Numbers, bools and the lengths of lists stand in the accessors themselves, objects in a table, and whatever is longer in the bytes.
class GraphDataStream
{
    REFLECTED(GraphDataStream)

public:
    /// Names a value. The elements of a list have accessors of their own behind that of the list.
    struct StreamAccessor {
        REFLECTED(StreamAccessor)

        StreamAccessor() = default;
        StreamAccessor(std::string key, const reflect::Type& type, std::int32_t value);

        KEY("t") std::string valueType; ///< see TypeNames
        KEY("k") std::string key;       ///< "12:CON" for an input of node 12, or the name of a variable
        KEY("v") std::int32_t value = 0;
    };

    /// The value of the first accessor, in a box as GraphHelper has it. Throws std::runtime_error if it can't be read.
    /// Stored values may overlap, so a small graph could fill the memory: bytesLeft tells how much may still be read.
    reflect::Value GetValue(std::span<const StreamAccessor> accessors, std::size_t& bytesLeft) const;
    /// The type is as stored data name it: std::string for a Text. What can't be stored is left out.
    void AddValue(std::vector<StreamAccessor>& accessors, const std::string& key, const reflect::Type& type, const reflect::Value& value);

private:
    reflect::Value ConvertToValueObject(const reflect::Type& type, std::int32_t value) const;
    std::string ReadText(std::int32_t place) const;
    const std::uint8_t* Find(std::int32_t place, std::size_t size) const;

    std::optional<std::int32_t> AddValueToDataStream(const reflect::Type& type, const reflect::Value& value);
    std::optional<std::int32_t> AddText(std::string_view text);
    std::int32_t AddBytes(std::span<const std::uint8_t> bytes);
    std::int32_t GetObjectReferenceIndex(Object* object);

    KEY("ds") std::vector<std::uint8_t> dataStream;
    KEY("ref") std::vector<Ref<Object>> objectReferences; ///< each once
};

} // namespace Zub
