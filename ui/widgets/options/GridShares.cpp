/*
 * Turns a ratio into star widths for two columns of a grid, so that the first fills like a bar: 3
 * of 4 gives 0.75 and 0.25.
 */
#include "ui/widgets/options/GridShares.h"

#include "ui/framework/panels/UIGrid.h"

void SetShare(UIGrid* grid, float share, int restColumn)
{
    if (!grid)
        return;
    const auto rest = std::size_t(restColumn);
    const UIGridLength first{UIGridUnitType::Star, share}, last{UIGridUnitType::Star, 1 - share};
    const std::vector<UIGridColumn>& present = grid->GetColumnDefinitions();
    // Ends before the columns are copied and set again. A grid with too few columns goes on and
    // gets them.
    if (present.size() > rest && present[0].width == first && present[rest].width == last)
        return;
    std::vector<UIGridColumn> columns = present;
    columns.resize(std::max(columns.size(), rest + 1));
    columns[0].width = first;
    columns[rest].width = last;
    grid->SetColumnDefinitions(columns);
}

void ShowProgress(UIGrid* grid, float value, float total)
{
    SetShare(grid, GetShare(value, total));
}

float GetShare(float value, float total)
{
    return total > 0 ? std::clamp(value / total, 0.f, 1.f) : 0;
}
