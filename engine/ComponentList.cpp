/*
 * Stores up to four components in arrays within the list and more in vectors: the fifth Add copies
 * all to the vectors, and the Remove that leaves four copies them back. Pointers and class numbers
 * always move together, in the order of adding.
 */
#include "engine/ComponentList.h"

#include <algorithm>

#include "engine/Component.h"

void ComponentList::Add(Component& component)
{
    const std::uint16_t number = component.GetType().GetNumber();
    if (count < few.size()) {
        few[count] = &component;
        numbersOfFew[count] = number;
    } else {
        if (count == few.size()) {
            // Replaces the contents, since the vectors may still hold entries from before a Clear
            // or from an earlier return to four.
            many.assign(few.begin(), few.end());
            numbersOfMany.assign(numbersOfFew.begin(), numbersOfFew.end());
        }
        many.push_back(&component);
        numbersOfMany.push_back(number);
    }
    ++count;
}

bool ComponentList::Remove(const Component& component)
{
    const auto place = std::ranges::find(Get(), &component) - Get().begin();
    if (place == count)
        return false;
    if (IsShort()) {
        std::copy(few.begin() + place + 1, few.begin() + count, few.begin() + place);
        std::copy(numbersOfFew.begin() + place + 1, numbersOfFew.begin() + count, numbersOfFew.begin() + place);
    } else {
        many.erase(many.begin() + place);
        numbersOfMany.erase(numbersOfMany.begin() + place);
        if (many.size() == few.size()) {
            std::ranges::copy(many, few.begin());
            std::ranges::copy(numbersOfMany, numbersOfFew.begin());
        }
    }
    --count;
    return true;
}
