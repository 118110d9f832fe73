// MakeGround.h: ground for tests, drawn with letters.
#pragma once

#include <array>
#include <map>
#include <string_view>

#include "engine/navigation/NavigationGraph.h"

/// Squares of ten metres, each where there is a letter; "b" lies two metres higher and is an island.
inline NavigationData MakeGround(std::initializer_list<std::string_view> rows)
{
    NavigationData data;
    std::map<std::array<int, 3>, int> known;
    int z = 0;
    for (const std::string_view row : rows) {
        for (int x = 0; x < int(row.size()); ++x) {
            if (row[x] == ' ')
                continue;
            const int height = row[x] == 'b' ? 2 : 0;
            std::vector<int>& polygon = data.polygons.emplace_back();
            for (const auto& [right, up] : {std::pair(0, 0), {0, 1}, {1, 1}, {1, 0}}) {
                const auto [vertex, isNew] = known.try_emplace({x + right, height, z + up}, int(data.vertices.size()));
                if (isNew)
                    data.vertices.push_back({10.f * float(x + right), float(height), 10.f * float(z + up)});
                polygon.push_back(vertex->second);
            }
        }
        ++z;
    }
    return data;
}
