// XUICartelMembers.h: the list of a cartel's members. The player sorts it by its headings, and chooses what its last column tells: see
// MemberColumn.
#pragma once

#include "engine/Reflect.h"
#include "frontend/cartels/CartelData.h"
#include "ui/framework/lookup/Widget.h"
#include "ui/widgets/panels/ListedRows.h"

class MemberColumn;
class UIScrollViewer;
class UIStackPanel;
class XUIButtonHelper;

/// A row appears in each frame, so that a large cartel doesn't hold the game up.
class XUICartelMembers final : public Widget
{
    REFLECTED_OBJECT(XUICartelMembers)

public:
    KNOWN_AS("XUICartelView+SortCriteria")
    enum class SortCriteria : std::int32_t { Name = 0, XP = 1, Trophies = 2, Custom = 3, None = 4 };

    /// Members that were there before keep their rows. Plays take the place of trophies, if an event has any. Another
    /// cartel is first sorted by the column of that name, as when it's about an event; without one, as the player has last chosen.
    void Populate(CartelPtr cartel, bool showLimitedPlays, std::string_view firstColumn = {});
    void Clear();
    bool IsComplete() const { return rows.GetCount() == members.size(); }

    void SetSortCriteria(SortCriteria criteria);
    /// The next one that he may see of this cartel.
    void ShowNextColumn();

    Ref<XUIButtonHelper> buttonLegendName;
    Ref<XUIButtonHelper> buttonLegendTrophies;
    Ref<XUIButtonHelper> buttonLegendCustom;
    Ref<XUIButtonHelper> buttonMenu;
    Ref<UIScrollViewer> uiScrollViewer;
    Ref<UIStackPanel> uiStackPanel;

    void EachFrame() override;

protected:
    void WhenBound() override;

private:
    struct Member {
        const MetaCartelMember* data; ///< the cartel holds it
        std::int64_t value = 0;       ///< of the column
        std::optional<std::int64_t> plays = {};
    };

    void ReadChoices(std::string_view firstColumn);
    /// The chosen one, or the next that the player may see.
    const MemberColumn& FindColumn(std::size_t begin) const;
    void ShowLegend() const;
    void Sort();
    void Rearrange();
    void ShowRows(std::size_t count);

    CartelPtr cartel;            ///< null while it's empty
    std::vector<Member> members; ///< in the order in which they show
    ListedRows rows;             ///< for the first of them
    std::size_t filledCount = 0; ///< so many rows show what is known; those behind them what was known before
    SortCriteria sortCriteria = SortCriteria::Custom;
    const MemberColumn* column = nullptr;
    const MemberColumn* plays = nullptr; ///< null for trophies
};
