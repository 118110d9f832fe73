/*
 * Expects each of the four cards that a loadout names to be a MiscEquipCardDefinition, and files
 * what is wrong under the loadout's own ID.
 */
#include "cards/kinds/MiscCardDefinition.h"
#include "cards/loadouts/MissionLoadouts.h"
#include "standin/ContentCheck.h"

namespace
{

const RecordCheck<MissionLoadoutData> check("Loadouts.JSON", [](ContentMistakes& mistakes, const MissionLoadoutData& loadout) {
    mistakes.id = loadout.loadoutID;
    for (const std::string& card : {loadout.equipWepName, loadout.equipCrewName, loadout.equipPerkName, loadout.equipBSkinName})
        mistakes.ExpectCard<MiscEquipCardDefinition>("equip", "card", card);
});

} // namespace
