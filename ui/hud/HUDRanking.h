// HUDRanking.h: the players of an arena match in a column, each in a row of his own. Whose rank changes glides to the place of the new one.
#pragma once

#include <span>
#include <vector>

#include "ui/framework/lookup/Widget.h"

class UIElement;
class UIStackPanel;
struct MissionScorecardEntry;

class XUIRankedRow : public Widget
{
    REFLECTED_OBJECT(XUIRankedRow)

public:
    /// Who he is. Show comes next.
    virtual void Populate(const MissionScorecardEntry& /*player*/) {}
    /// Once in each frame.
    virtual void Show(const MissionScorecardEntry& /*player*/) {}
};

class HUDRanking
{
public:
    /// The panel, which holds nothing else, outlives it.
    explicit HUDRanking(UIStackPanel& panel) : panel(panel) {}

    /// With copies of the template for a row. The best player comes first.
    void Fill(const SceneObject& row, std::span<const MissionScorecardEntry> players);
    void Clear();
    /// Once in each frame. Who has no row is left out.
    void Update(std::span<const MissionScorecardEntry> players);

private:
    struct Row {
        Ref<XUIRankedRow> widget;
        Ref<UIElement> element;
        int charID; ///< of its player
    };

    UIStackPanel& panel;
    std::vector<Row> rows; ///< in the order in which they stand in the panel
};
