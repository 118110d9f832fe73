// ListedRows.h: rows that follow a list, such as that of friends.
//
//     ListedRows rows; // A field of the screen.
//     ...
//     rows.Show<XUIFriendRow>(friends, *uiStackPanelList, *prefabFriendRow, [](const Friend& each) { return each.id; },
//                             [](XUIFriendRow& row, const Friend& each) { row.Populate(each); });
#pragma once

#include <string>
#include <vector>

#include "ui/framework/lookup/Widget.h"

class UIPanel;

/// An item that is still in the list keeps its row, so that nothing happens to a finger on it. The rows stand in the order of the list,
/// behind whatever else the parent has.
class ListedRows
{
public:
    /// The prefab has a Row on its top object. The key is a text that tells an item from the others. Each item's row is filled, also if it
    /// was there already.
    template<class Row, class List, class Key, class Fill>
    void Show(const List& list, UIPanel& parent, const SceneObject& prefab, Key key, Fill fill)
    {
        std::vector<std::string> keys;
        for (const auto& item : list)
            keys.push_back(key(item));
        Follow(keys, parent, prefab);
        std::size_t i = 0;
        for (const auto& item : list)
            fill(GetRow<Row>(i++), item);
    }

    std::size_t GetCount() const { return rows.size(); }
    template<class Row>
    Row& GetRow(std::size_t index) const
    {
        return rows.at(index).object->template RequireComponent<Row>();
    }

private:
    struct ListedRow {
        std::string key;
        Ref<SceneObject> object;
    };

    void Follow(const std::vector<std::string>& keys, UIPanel& parent, const SceneObject& prefab);

    std::vector<ListedRow> rows;
};
