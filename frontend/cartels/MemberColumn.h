// MemberColumn.h: what the list of a cartel's members tells of each beside name and trophies. The player chooses one column at a time.
// Each feature registers its own, a static variable beside its code:
//
//     const MemberColumn points("TX_CARTEL_Legend_ClanPoints", [] { return true; },
//                               [](const CartelData&, const MetaCartelMember& member) { return member.cartelPoints; });
#pragma once

#include <climits>
#include <cstdint>
#include <string>
#include <vector>

#include "engine/Math.h"

struct CartelData;
struct MetaCartelMember;

class MemberColumn
{
public:
    using IsShown = bool (*)();
    /// By it the list is sorted, too: the highest comes first. It's asked once for each member whenever they are shown or sorted.
    using GetValue = std::int64_t (*)(const CartelData& cartel, const MetaCartelMember& member);

    /// What few columns need.
    struct Setup {
        const char* name = nullptr;          ///< under which the device remembers that the player has chosen it; the title, without this
        std::string (*getTitle)() = nullptr; ///< in place of the key, such as that of an event
        std::string (*getText)(const MetaCartelMember&) = nullptr; ///< in place of the number
        const char* sprite = "";                                   ///< of an icon beside it; empty for none
        std::string (*getSprite)() = nullptr;                      ///< in place of that
        Color colour = Color::white;                               ///< of the icon
        bool (*isFor)(const CartelData&) = nullptr;                ///< whether the player may see it of that cartel
        bool replacesTrophies = false;                             ///< it's no column to choose, but that of plays: see XUICartelView
        int place = INT_MAX;                                       ///< among the others; those without one come last, by their names
    };

    /// The title is the key of a text.
    MemberColumn(const char* title, IsShown isShown, GetValue getValue) : MemberColumn(title, isShown, getValue, Setup()) {}
    MemberColumn(const char* title, IsShown isShown, GetValue getValue, const Setup& setup);
    ~MemberColumn();
    MemberColumn(const MemberColumn&) = delete;

    /// In the order in which they take turns.
    static const std::vector<const MemberColumn*>& GetAll();

    bool IsShownFor(const CartelData& cartel) const { return isShown() && (!setup.isFor || setup.isFor(cartel)); }
    std::string_view GetName() const { return setup.name ? setup.name : title; }
    std::string GetTitle() const;
    std::string GetText(const MetaCartelMember& member, std::int64_t value) const;
    /// Empty for none.
    std::string GetSprite() const { return setup.getSprite ? setup.getSprite() : setup.sprite; }

    const char* const title;
    const IsShown isShown;
    const GetValue getValue;
    const Setup setup;

private:
    static std::vector<const MemberColumn*>& GetList();
};
