/*
 * Makes identifiers from numbers and texts, and counts downwards for local ones.
 */
#include "server/MetaID.h"

#include "data/Base85.h"
#include "engine/Json.h"
#include "engine/NumberText.h"

MetaID MetaID::FromNumber(std::int64_t number)
{
    std::string bytes;
    // Lowest byte first: 258 becomes the bytes 2, 1 and six zeros.
    for (int shift = 0; shift < 64; shift += 8)
        bytes += static_cast<char>(number >> shift);
    return MetaID(Base85V2::Encode(bytes));
}

const MetaID& MetaID::Empty()
{
    static const MetaID empty = FromNumber(0);
    return empty;
}

MetaID MetaID::DebugFreeID()
{
    return MetaID(std::to_string(--*lastFreeID));
}

// After "-7" the next free id is "-8". A text that is no number counts as 0, which leaves the
// negative counter alone.
void MetaID::SetMinimum(const MetaID& used)
{
    *lastFreeID = std::min(*lastFreeID, FromText<std::int32_t>(used.Text()).value_or(0));
}

void MetaID::FromJson(const JsonValue& json)
{
    const auto* number = json.TryGet<std::int64_t>();
    *this = number ? FromNumber(*number) : MetaID(json.As<std::string>());
}

void MetaID::ToJson(JsonValue& json) const
{
    json = id;
}

#include "server/MetaID.described.h"
