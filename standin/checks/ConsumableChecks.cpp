/*
 * Checks that the two cards and the two texts to which a consumable refers exist.
 */
#include "cards/Consumables.h"
#include "standin/ContentCheck.h"

namespace
{

const RecordCheck<ConsumableDefinition> check("Consumables.JSON", [](ContentMistakes& mistakes, const ConsumableDefinition& consumable) {
    mistakes.id = consumable.friendlyID;
    mistakes.ExpectCard("commodityID", "card", consumable.commodityID);
    mistakes.ExpectCard("miscCardID", "card", consumable.miscCardID);
    mistakes.ExpectText(consumable.txtID);
    mistakes.ExpectText(consumable.txtDescription);
});

} // namespace
