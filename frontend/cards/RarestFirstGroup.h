// RarestFirstGroup.h: a group of a list whose rarest cards come first, whether or not the player has them.
#pragma once

#include "ui/widgets/cards/UICardGroup.h"

/// For cards as the player has them, or would have them: none of it is known by a friendly id alone.
class RarestFirstGroup final : public UICardGroup
{
public:
    using UICardGroup::UICardGroup;

protected:
    std::vector<ItemSortData> GetSortValues(const Items& items) const override;
};
