/*
 * Keeps one sorted list of the columns that a cartel's member list can offer, and defines those
 * that don't depend on a feature. A column enters the list in its constructor and leaves it in its
 * destructor, so a static variable is enough to register one. Its value serves for sorting and,
 * unless the column has its own text, for display.
 */
#include "frontend/cartels/MemberColumn.h"

#include "frontend/cartels/CartelHelpers.h"
#include "player/ProfileManager.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"

MemberColumn::MemberColumn(const char* title, IsShown isShown, GetValue getValue, const Setup& setup)
    : title(title), isShown(isShown), getValue(getValue), setup(setup)
{
    const auto getOrder = [](const MemberColumn* column) { return std::pair(column->setup.place, column->GetName()); };
    auto& list = GetList();
    // Sorted by place, then by name: place 1 stands before place 4, and two columns without a
    // place, both INT_MAX, are ordered by name. With upper_bound, an equal one goes behind those
    // already there.
    list.insert(std::ranges::upper_bound(list, getOrder(this), {}, getOrder), this);
}

MemberColumn::~MemberColumn()
{
    std::erase(GetList(), this);
}

std::vector<const MemberColumn*>& MemberColumn::GetList()
{
    // Made on first use, as columns in other source files may register before this file's
    // variables are set up. As the first column's constructor makes it, it also outlives the
    // static columns, whose destructors still need it.
    static std::vector<const MemberColumn*> list;
    return list;
}

const std::vector<const MemberColumn*>& MemberColumn::GetAll()
{
    return GetList();
}

std::string MemberColumn::GetTitle() const
{
    return setup.getTitle ? setup.getTitle() : TextManager::Msg(title);
}

std::string MemberColumn::GetText(const MetaCartelMember& member, std::int64_t value) const
{
    return setup.getText ? setup.getText(member) : FormatNumber(value);
}

// ---- Those that there always are

namespace
{

template<std::int64_t MetaCartelMember::* points>
std::int64_t GetPoints(const CartelData& /*cartel*/, const MetaCartelMember& member)
{
    return member.*points;
}

bool IsAlways()
{
    return true;
}

/// Staff see it of all cartels, others of their own, if they have a say there.
bool CanSeeActivity(const CartelData& cartel)
{
    if (ProfileManager::Instance()->GetProfile().IsStaff())
        return true;
    // His record counts only in his own, valid cartel; for another one this is null, and the
    // answer is no.
    const MetaCartelMember* player =
        cartel.cartel.internalID == CartelHelpers::GetPlayerCartelID() && CartelHelpers::GetIsPlayerCartelValid() ? cartel.GetPlayer()
                                                                                                                  : nullptr;
    // Elder itself passes, as do the ranks with smaller values.
    return player && player->rank <= MetaCartelRank::Elder;
}

const MemberColumn cartelPoints("TX_CARTEL_Legend_ClanPoints", &IsAlways, &GetPoints<&MetaCartelMember::cartelPoints>,
                                {.name = "ClanPoints", .sprite = "Icon_Points_Clan", .place = 0});
const MemberColumn weaponPoints("TX_CARTEL_Legend_WeaponPoints", &IsAlways, &GetPoints<&MetaCartelMember::weaponPoints>,
                                {.name = "WeaponPoints", .sprite = "Icon_Points_Weapon", .place = 1});
const MemberColumn gearPoints("TX_CARTEL_Legend_GearPoints", &IsAlways, &GetPoints<&MetaCartelMember::gearPoints>,
                              {.name = "GearPoints", .sprite = "Icon_Points_Gear", .place = 2});
const MemberColumn perkPoints("TX_CARTEL_Legend_PerkPoints", &IsAlways, &GetPoints<&MetaCartelMember::perkPoints>,
                              {.name = "PerkPoints", .sprite = "Icon_Points_Perk", .place = 3});
const MemberColumn arenaHeroPoints("TX_CARTEL_Legend_ArenaHeroPoints", &IsAlways, &GetPoints<&MetaCartelMember::arenaHeroPoints>,
                                   {.name = "ArenaHeroPoints", .sprite = "Icon_Points_ArenaHero", .place = 4});
const MemberColumn lastActive("TX_CARTEL_Legend_LastActive", &IsAlways,
                              [](const CartelData& /*cartel*/, const MetaCartelMember& member) {
                                  // A member without a recorded time gets the smallest number, and
                                  // so comes last where the highest comes first.
                                  return member.lastActive == ServerTime() ? INT64_MIN : UnixTimeSeconds(member.lastActive.Time());
                              },
                              {.name = "LastActive", .getText = &CartelHelpers::FormatOnlineText, .isFor = &CanSeeActivity, .place = 5});

} // namespace
