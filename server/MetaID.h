// MetaID.h: the identifiers by which the server knows profiles, cards, cartels, messages and chat rooms.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/GlobalState.h"
#include "engine/Reflect.h"

/// Two are equal if their texts are. A server that has none to tell sends "0" or nothing.
class MetaID
{
    REFLECTED(MetaID)

public:
    MetaID() = default;
    explicit MetaID(std::string id) : id(std::move(id)) {}
    /// For those few that the server writes as numbers: their eight bytes as a text.
    static MetaID FromNumber(std::int64_t number);
    /// The number 0, which isn't valid. In lists it keeps the place of a card that isn't there, such as a loadout's empty slot.
    static const MetaID& Empty();

    const std::string& Text() const { return id; }
    bool Valid() const { return !id.empty() && id != "0" && *this != Empty(); }
    bool operator==(const MetaID&) const = default;

    /// For a card that the server never saw: "-2", "-3" and so on.
    static MetaID DebugFreeID();
    static void ResetDebugFreeID() { lastFreeID = -1; }
    /// Keeps DebugFreeID from handing out that one, or any above it, again.
    static void SetMinimum(const MetaID& used);

    void FromJson(const JsonValue& json);
    void ToJson(JsonValue& json) const;

private:
    TRANSIENT std::string id;

    static inline Global<std::int32_t> lastFreeID = -1;
};

template<>
struct std::hash<MetaID> {
    std::size_t operator()(const MetaID& id) const noexcept { return std::hash<std::string>()(id.Text()); }
};
