/*
 * Checks that cards have a picture and that its file exists. CheckIcons goes through one kind of
 * card at a time, with an optional function that says which of them may do without an icon, and
 * ExpectPicture does the reporting. Weapon skins have their picture in another field and under a
 * longer name, so they get a loop of their own.
 */
#include "cards/CardFiles.h"
#include "cards/kinds/BulletSkinCardDefinition.h"
#include "cards/kinds/CommodityCardDefinition.h"
#include "cards/kinds/MiscCardDefinition.h"
#include "cards/kinds/PerkCardDefinition.h"
#include "cards/kinds/SquadCardDefinition.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/kinds/WeaponSkinCardDefinition.h"
#include "standin/ContentCheck.h"

namespace
{

/// The path of a card's picture, without its ending.
void ExpectPicture(ContentMistakes& mistakes, const char* field, const std::string& path)
{
    if (path.empty())
        mistakes.Report(field, "it has no picture");
    else
        mistakes.ExpectAsset(field, path + ".json");
}

// Without mayLackIt, every card of the kind needs an icon. With it, an icon that is given is still
// looked up, and only a missing one can be excused.
template<class Definition>
void CheckIcons(ContentMistakes& mistakes, bool (*mayLackIt)(const Definition& definition) = nullptr)
{
    for (const Definition& definition : mistakes.content.catalogue.GetAll<Definition>()) {
        mistakes.file = GetFileOf(definition);
        mistakes.id = definition.friendlyID;
        if (!definition.cardIcon.empty() || !mayLackIt || !mayLackIt(definition))
            ExpectPicture(mistakes, "cardIcon", definition.cardIcon);
    }
}

// True for a card that names another one as its base.
template<class Definition>
bool HasThatOfItsBase(const Definition& definition)
{
    return definition.baseID != definition.friendlyID;
}

const ContentCheck pictures([](ContentMistakes& mistakes) {
    CheckIcons<PerkCardDefinition>(mistakes, &HasThatOfItsBase);
    CheckIcons<SquadCardDefinition>(mistakes, &HasThatOfItsBase);
    CheckIcons<WeaponCardDefinition>(mistakes);
    CheckIcons<BulletSkinCardDefinition>(mistakes);
    CheckIcons<CommodityCardDefinition>(mistakes);
    CheckIcons<MiscCardDefinition>(mistakes, [](const MiscCardDefinition&) { return true; }); // Most are never shown.
    for (const WeaponSkinCardDefinition& skin : mistakes.content.catalogue.GetAll<WeaponSkinCardDefinition>()) {
        mistakes.file = GetFileOf(skin);
        mistakes.id = skin.friendlyID;
        // The ending is added only to a name that is there. Otherwise an empty one would become
        // "_UI" and be reported as a missing file instead of a missing picture.
        ExpectPicture(mistakes, "skinImage", skin.skinImage.empty() ? "" : skin.skinImage + "_UI");
    }
});

} // namespace
