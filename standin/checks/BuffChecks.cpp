/*
 * Checks buffs and the buffs of weapon levels, whose parallel lists must be equally long because
 * their entries belong together by position.
 */
#include "cards/buffs/BuffDefinition.h"
#include "standin/ContentCheck.h"

namespace
{

const RecordCheck<BuffDefinition> buffs("BuffDefinitions.JSON", [](ContentMistakes& mistakes, const BuffDefinition& buff) {
    mistakes.id = buff.friendlyID;
    mistakes.ExpectText(buff.desc);
    if (buff.effects.size() != buff.modifyStats.size())
        mistakes.Report("effects", "there must be one for each stat");
});

const RecordCheck<WeaponLevelBuff> levelBuffs("WeaponLevelBuffs.JSON", [](ContentMistakes& mistakes, const WeaponLevelBuff& buff) {
    mistakes.id = buff.weaponBuffID;
    mistakes.ExpectText("TX_WeaponDuplicate_StarBar_Prompt_" + buff.weaponBuffID);
    mistakes.ExpectBuffs("buffType", {buff.buffType});
    // Three levels with two values are reported. Two empty lists have the same size and pass.
    if (buff.weaponLevels.size() != buff.buffValues.size())
        mistakes.Report("buffValues", "there must be one for each level");
});

} // namespace
