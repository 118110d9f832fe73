// Warehouse.h: a singleton for scripts to look into.
#pragma once

#include "core/Singletons.h"
#include "engine/Math.h"

struct Crate {
    REFLECTED(Crate)

    std::string label;
    CALLABLE std::string Describe(const std::string& prefix, bool loud) const { return prefix + label + (loud ? "!" : ""); }
};

class Warehouse : public MonoSingletonAuto<Warehouse>
{
    REFLECTED_OBJECT(Warehouse)

public:
    // Open has the value 7 but stands in position 1, so value and position can't be mixed up
    // unnoticed.
    enum class State { Closed, Open = 7 };

    // 200 needs an unsigned byte; read as a signed one it would be -56.
    CALLABLE std::uint8_t GetLevel() const { return 200; }
    // The float factor comes first, so nothing is cut off: Scale(1, 50) gives 0.5.
    CALLABLE float Scale(float factor, std::uint8_t percent) const { return factor * percent / 100; }
    CALLABLE std::shared_ptr<Crate> MakeCrate() const { return std::make_shared<Crate>(Crate{"made"}); }
    CALLABLE Warehouse* GetNeighbour() const { return neighbour; }
    // The result points into the caller's text and is valid only as long as that is.
    CALLABLE std::string_view Shorten(std::string_view text) const { return text.substr(0, 2); }
    // Returns a pointer into the crate held by first, which must not be null when "first" is asked
    // for; other names give null.
    KNOWN_AS("Find")
    CALLABLE const std::string* FindLabel(const std::string& name) const { return name == "first" ? &first->label : nullptr; }
    CALLABLE void Burn() { throw std::runtime_error("fire"); }

    std::shared_ptr<Crate> first = std::make_shared<Crate>(Crate{"first"});
    std::shared_ptr<Crate> none;
    TRANSIENT Ref<Warehouse> neighbour;
    std::optional<int> rent;
    std::vector<int> prices{30, 50};
    Map<std::string, Crate> shelves{{"top", {"hâts"}}};
    Vector3 place;
    State state = State::Open;

private:
    bool isGuarded = true;
};
