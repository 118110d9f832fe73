#include "ui/hud/HUDRanking.h"

#include "engine/Time.h"
#include "missions/play/arena/MissionScorecard.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/framework/root/UIManager.h"

void HUDRanking::Fill(const SceneObject& row, std::span<const MissionScorecardEntry> players)
{
    Clear();
    for (const MissionScorecardEntry& player : players) {
        auto& widget = Widget::Make<XUIRankedRow>(row, panel.GetTransform());
        auto& element = widget.GetSceneObject().RequireComponent<UIElement>();
        panel.AddChild(&element);
        element.SetZIndex(player.rank * 10); // For when they pass each other.
        widget.Populate(player);
        widget.Show(player);
        rows.push_back({.widget = &widget, .element = &element, .charID = player.charID});
    }
}

void HUDRanking::Clear()
{
    rows.clear();
    panel.DestroyChildElements();
}

void HUDRanking::Update(std::span<const MissionScorecardEntry> players)
{
    constexpr float rate = 0.1f; ///< the part of its way that a row covers in a 60th of a second
    const float step = 1 - std::pow(1 - rate, Time::delta * 60);
    for (const MissionScorecardEntry& player : players) {
        const auto row = std::ranges::find(rows, player.charID, &Row::charID);
        if (row == rows.end() || std::size_t(player.rank) >= rows.size())
            continue;
        row->widget->Show(player);
        // Where the rows would stand if they kept their order: that changes with the window.
        const Rect goal = rows[std::size_t(player.rank)].element->GetFinalRect(), own = row->element->GetFinalRect();
        const Vector2 target = Vector2{goal.x - own.x, goal.y - own.y} / UIManager::GetDefinitionScalar();
        const Vector2 way = target - row->element->GetOffset();
        constexpr float closeEnough = 0.001f; ///< in layout units
        row->element->SetOffset(Length(way) > closeEnough ? row->element->GetOffset() + way * step : target);
    }
}

#include "ui/hud/HUDRanking.described.h"
