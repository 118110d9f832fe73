// ObjectsLeft.h: what each round of a game leaves in the world.
//
//     ObjectsLeft left;
//     for (int round = 0; round < 3; ++round) {
//         ...
//         EXPECT_EQ(left.Count(), 0) << left.Tell();
//     }
#pragma once

#include <cstddef>
#include <map>
#include <string>

class ObjectsLeft
{
public:
    /// How many objects more there are than at the last call. 0 the first time.
    std::ptrdiff_t Count();
    /// Which ones the last Count found more or fewer of: "+2 UIElement Badge, -1 Light Sun".
    const std::string& Tell() const { return differences; }

private:
    std::map<std::string, int> known; ///< by class and name
    std::string differences;
};
