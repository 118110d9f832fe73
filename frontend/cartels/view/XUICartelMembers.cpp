/*
 * Lists a cartel's members, sorted, with a last column that can be switched. Populate builds the
 * members, sorts them and fills the rows that are already there; EachFrame then adds one row at a
 * time until each member has one. Only then do the headings and the column button react, and
 * Rearrange brings order and column up to date in one go. The members point into the cartel, so
 * both must be replaced together. Sort order and column are kept in Preferences and read again for
 * another cartel.
 */
#include "frontend/cartels/view/XUICartelMembers.h"

#include "core/EnumHelper.h"
#include "engine/platform/Preferences.h"
#include "flow/menus/MenuController.h"
#include "frontend/cartels/MemberColumn.h"
#include "frontend/cartels/view/XUICartelPanel_Member.h"
#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/render/UIImage.h"
#include "ui/text/GameCulture.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

// Of the device, not of a player.
constexpr const char* sortPreference = "UI_Cartel_SortCriteria";
constexpr const char* columnPreference = "UI_Cartel_CustomColumnType";

/// Those that he can choose.
std::vector<const MemberColumn*> GetColumns()
{
    std::vector<const MemberColumn*> columns = MemberColumn::GetAll();
    // Columns with replacesTrophies aren't offered here, because Populate puts them in the place
    // of trophies.
    std::erase_if(columns, [](const MemberColumn* each) { return each->setup.replacesTrophies; });
    return columns;
}

/// Behind the last one if the player can't choose it.
std::size_t GetIndex(const MemberColumn* column)
{
    const std::vector<const MemberColumn*> columns = GetColumns();
    return static_cast<std::size_t>(std::ranges::find(columns, column) - columns.begin());
}

void Mark(XUIButtonHelper& heading, bool isSorted)
{
    heading.SetTextColour(isSorted ? UIPalette::cW : UIPalette::cGyL);
    if (UIImage* sign = heading.GetImage())
        sign->SetVisibility(isSorted ? UIElement::VisibilityType::Visible : UIElement::VisibilityType::Collapsed);
}

} // namespace

void XUICartelMembers::WhenBound()
{
    // No heading stands for XP or None; those orders come only from the stored preference or from
    // a caller of SetSortCriteria.
    const auto sortBy = [this](XUIButtonHelper& heading, SortCriteria criteria) {
        heading.WhenClicked(Bind(this, [criteria](XUICartelMembers& self) { self.SetSortCriteria(criteria); }));
    };
    sortBy(*buttonLegendName, SortCriteria::Name);
    sortBy(*buttonLegendTrophies, SortCriteria::Trophies);
    sortBy(*buttonLegendCustom, SortCriteria::Custom);
    buttonMenu->WhenClicked(Bind<&XUICartelMembers::ShowNextColumn>(this));
}

void XUICartelMembers::Populate(CartelPtr newCartel, bool showLimitedPlays, std::string_view firstColumn)
{
    // Has to be worked out before the exchange below, as it compares with the cartel shown so far.
    const bool isAnother = !cartel || cartel->cartel.internalID != newCartel->cartel.internalID;
    if (isAnother)
        Clear();
    // Until the list is rebuilt below, its entries still point into the old cartel, which this
    // keeps alive to the end of the function.
    const CartelPtr previous = std::exchange(cartel, std::move(newCartel)); // Rows show its members.
    if (isAnother)
        ReadChoices(firstColumn);
    else
        column = &FindColumn(GetIndex(column));
    // Settled before Sort and ShowLegend, which both depend on it. If several columns qualify, the
    // last one wins.
    plays = nullptr;
    for (const MemberColumn* each : MemberColumn::GetAll())
        if (showLimitedPlays && each->setup.replacesTrophies && each->IsShownFor(*cartel))
            plays = each;
    members.clear();
    for (const MetaCartelMember& member : cartel->members)
        members.push_back({.data = &member, .plays = plays ? std::optional(plays->getValue(*cartel, member)) : std::nullopt});
    Sort();
    ShowLegend();
    // Marks each row as out of date, so that ShowRows fills it again.
    filledCount = 0;
    // Rows that exist are refilled at once, and only additional ones wait for later frames. With
    // 30 rows and 32 members, 30 are filled now and the other two in the next two frames.
    ShowRows(std::max<std::size_t>(rows.GetCount(), 1));
}

void XUICartelMembers::Clear()
{
    members.clear();
    ShowRows(0);
    // Only after the rows are gone. ShowLegend then hides the headings because of the null.
    cartel = nullptr;
    ShowLegend();
    uiScrollViewer->SetScrollPosition({});
}

void XUICartelMembers::EachFrame()
{
    if (!IsComplete())
        ShowRows(rows.GetCount() + 1);
}

void XUICartelMembers::ShowRows(std::size_t count)
{
    const UIPrefabContainer* prefabs = MenuController::uiPrefabs();
    if (!prefabs)
        return;
    std::size_t position = 0;
    rows.Show<XUICartelPanel_Member>(
        std::span(members).first(std::min(count, members.size())), *uiStackPanel, *prefabs->prefabCartelPlayerItem,
        [](const Member& member) { return member.data->internalID.Text(); },
        [&](XUICartelPanel_Member& row, const Member& member) {
            // Counts the rows in list order and passes over those that are up to date. With a
            // filledCount of 5 and six rows, only the sixth is filled.
            if (++position <= filledCount)
                return;
            // Comes before the column, whose text is made from the member that the row keeps.
            row.Populate(cartel, *member.data, member.plays);
            row.PopulateColumn(static_cast<std::int32_t>(position), *column, member.value);
        });
    filledCount = rows.GetCount();
}

// ---- Order

void XUICartelMembers::Sort()
{
    // Needed even without sorting, since the rows show this value.
    for (Member& member : members)
        member.value = column->getValue(*cartel, *member.data);
    if (sortCriteria == SortCriteria::None)
        return;
    const auto getNumber = [&](const Member& member) -> std::int64_t {
        switch (sortCriteria) {
        case SortCriteria::XP:
            return member.data->level;
        case SortCriteria::Trophies:
            return member.plays.value_or(member.data->trophies);
        case SortCriteria::Custom:
            return member.value;
        // Sorting by name ends here: all numbers are equal, so the names decide.
        default:
            return 0;
        }
    };
    // The higher number comes first, and names settle a tie. Trophies of 500, 700 and 500 give
    // 700, then the two with 500 by name. Equal names keep their previous order.
    std::ranges::stable_sort(members, [&](const Member& a, const Member& b) {
        const std::int64_t first = getNumber(a), second = getNumber(b);
        return first != second ? first > second : CompareStringsForGameCulture(a.data->name.text, b.data->name.text) < 0;
    });
}

void XUICartelMembers::SetSortCriteria(SortCriteria criteria)
{
    // Rearrange would create all the missing rows in a single frame, so a click before the list is
    // complete does nothing.
    if (!cartel || !IsComplete())
        return;
    sortCriteria = criteria;
    Preferences::SetText(sortPreference, std::string(EnumHelper::EnumName(criteria)));
    Rearrange();
}

void XUICartelMembers::ShowNextColumn()
{
    if (!cartel || !IsComplete())
        return;
    // Behind the last column it starts again at the first. If no other may be shown, the search
    // comes back to the same one.
    column = &FindColumn(GetIndex(column) + 1);
    Preferences::SetText(columnPreference, std::string(column->GetName()));
    Rearrange();
}

void XUICartelMembers::Rearrange()
{
    Sort();
    ShowLegend();
    // Moves the rows into the new order without filling them, as filledCount already covers them
    // all. The loop below then renews what depends on place and column.
    ShowRows(members.size());
    for (std::size_t i = 0; i < members.size(); ++i)
        rows.GetRow<XUICartelPanel_Member>(i).PopulateColumn(static_cast<std::int32_t>(i) + 1, *column, members[i].value);
}

// ---- Its headings

void XUICartelMembers::ReadChoices(std::string_view firstColumn)
{
    const std::vector<const MemberColumn*> columns = GetColumns();
    const auto find = [&](std::string_view name) {
        return static_cast<std::size_t>(std::ranges::find(columns, name, [](const MemberColumn* each) { return each->GetName(); }) -
                                        columns.begin());
    };
    // Any column name given by the caller sorts by the column, without touching the stored
    // preference.
    sortCriteria = firstColumn.empty()
                       ? EnumHelper::EnumValue<SortCriteria>(Preferences::GetText(sortPreference)).value_or(SortCriteria::Custom)
                       : SortCriteria::Custom;
    // An unknown name gives the size of the list. A known firstColumn goes before the stored one,
    // and if neither is known the first column is the start.
    std::size_t index = find(Preferences::GetText(columnPreference));
    if (const std::size_t wanted = find(firstColumn); wanted < columns.size())
        index = wanted;
    column = &FindColumn(index < columns.size() ? index : 0);
}

const MemberColumn& XUICartelMembers::FindColumn(std::size_t begin) const
{
    const std::vector<const MemberColumn*> columns = GetColumns();
    // Goes once round from begin, which may lie past the end. With four columns and a begin of 3
    // it tries 3, 0, 1, 2. If none may be shown it still returns the first. The cartel must be set
    // by now.
    for (std::size_t i = 0; i < columns.size(); ++i)
        if (const MemberColumn* each = columns[(begin + i) % columns.size()]; each->IsShownFor(*cartel))
            return *each;
    return *columns.front();
}

void XUICartelMembers::ShowLegend() const
{
    const auto visibility = cartel ? UIElement::VisibilityType::Visible : UIElement::VisibilityType::Hidden;
    for (const Ref<XUIButtonHelper>& heading : {buttonLegendName, buttonLegendTrophies, buttonLegendCustom, buttonMenu})
        heading->SetVisibility(visibility);
    // Nothing below may run without a cartel, as the column is null until the first Populate.
    if (!cartel)
        return;
    buttonLegendName->SetText(TextManager::Msg("TX_CARTEL_Legend_Name"));
    buttonLegendTrophies->SetText(TextManager::Msg(plays ? "TX_CARTEL_Legend_Plays" : "TX_CARTEL_Legend_Trophies"));
    buttonLegendCustom->SetText(column->GetTitle());
    Mark(*buttonLegendName, sortCriteria == SortCriteria::Name);
    Mark(*buttonLegendTrophies, sortCriteria == SortCriteria::Trophies);
    Mark(*buttonLegendCustom, sortCriteria == SortCriteria::Custom);
}

#include "frontend/cartels/view/XUICartelMembers.described.h"
