/*
 * Checks that rigs and skins lead to assets, rigs and skins that exist, and that the cards which
 * dress a figure name known skins. All skins are read before the first is checked, since they
 * refer to each other. mistakes.file and mistakes.id tell where a mistake lies, so they are set
 * before the checks they belong to.
 */
#include "cards/kinds/SquadCardDefinition.h"
#include "cards/loadouts/FigureLook.h"
#include "standin/ContentCheck.h"
#include "world/characters/CharacterSkinDefinition.h"

namespace
{

constexpr const char* skinFile = "CharacterSkins.JSON";

const RecordCheck<CharacterArchetypeDefinition> rigs("CharacterArchetypes.JSON", [](ContentMistakes& mistakes, const auto& rig) {
    mistakes.id = rig.friendlyID;
    mistakes.ExpectAsset("avatarPrefab", rig.avatarPrefab);
});

const ContentCheck skins([](ContentMistakes& mistakes) {
    std::vector<CharacterSkinDefinition> all = mistakes.Read<CharacterSkinDefinition>(skinFile);
    Map<std::string, std::string> tokens;
    // A pass of its own, as a path may use a token that a later skin defines. If two skins define
    // the same token, the later one wins.
    for (CharacterSkinDefinition& skin : all) {
        skin.OnDefinitionRegistered();
        for (const auto& [name, value] : skin.AssetTokens())
            tokens[name] = value;
    }
    const auto expectSkin = [&](const char* field, const std::string& id) {
        mistakes.Expect(all, field, "skin", id, &CharacterSkinDefinition::friendlyID);
    };
    const auto& archetypes = mistakes.Read<CharacterArchetypeDefinition>("CharacterArchetypes.JSON");
    mistakes.file = skinFile;
    for (const CharacterSkinDefinition& skin : all) {
        mistakes.id = skin.friendlyID;
        mistakes.Expect(archetypes, "archetypeID", "rig", skin.archetypeID, &CharacterArchetypeDefinition::friendlyID);
        for (const auto& [part, path] : skin.BodyPartAssetMap())
            mistakes.ExpectAsset("bodyPartAssetMapNew", ResolveAssetTokens(path, tokens));
        for (const auto& [from, to] : skin.SourcePartRemaps()) {
            expectSkin("sourcePartRemaps", from);
            expectSkin("sourcePartRemaps", to);
        }
    }
    // Without any skins to compare with, the parts named by the cards below would seem unknown.
    if (all.empty())
        return; // A folder with cards alone.
    mistakes.file = "SquadCards.JSON";
    for (const SquadCardDefinition& member : mistakes.content.catalogue.GetAll<SquadCardDefinition>()) {
        mistakes.id = member.friendlyID;
        // Of "a:b" only "b" is the skin's id. Without a colon, find gives npos, and npos + 1 is 0,
        // so the whole text is taken.
        for (const std::string& part : member.skinParts)
            expectSkin("skinParts", part.substr(part.find(':') + 1));
    }
    mistakes.file = "MiscCards.JSON"; // Whoever gets a crown or a medal wears it.
    for (const CardDefinition* card : mistakes.content.catalogue.GetAll()) {
        mistakes.id = card->friendlyID;
        if (const std::string part = GetCrownSkinFromID(card->friendlyID).skinPart; !part.empty())
            expectSkin("friendlyID", part);
    }
});

} // namespace
