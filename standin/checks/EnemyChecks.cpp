/*
 * Checks enemies and what depends on them: their looks and skins, the decks they appear in,
 * factions and the matrix of deaths. Looks may contain tokens that other enemies define, so the
 * tokens of all are collected before any look is resolved. Decks then refer to enemies by
 * friendlyID, and the rows of the matrix to the deaths in its heading.
 */
#include "cards/ItemCard.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "standin/ContentCheck.h"
#include "world/characters/CharacterSkinDefinition.h"
#include "world/characters/EnemyDefinition.h"
#include "world/characters/EnemyManager.h"
#include "world/characters/death/DeathMatrixManager.h"

namespace
{

constexpr const char* definitionFile = "EnemyDefsNew.JSON";

/// The program asks for them itself.
constexpr std::string_view neededFigures[] = {
    "playerFull", "playerArmsFull", "playerUI",      "playerEditor",           "partnerFull", "uiProxy0", "uiProxy1",
    "uiProxy2",   "uiProxy3",       "playerFullPVP", "playerArmsFullPVPLocal", "playerBot"};
// Asks for playerReplica0 to playerReplica15 below.
constexpr int playersInMatches = 16;

void ExpectEnemy(ContentMistakes& mistakes, const char* field, std::string_view enemy)
{
    mistakes.Expect(mistakes.Read<EnemyDefinition>(definitionFile), field, "enemy", enemy, &EnemyDefinition::friendlyID);
}

/// Several have "+" between them.
void ExpectSkins(ContentMistakes& mistakes, const char* field, std::string_view skins)
{
    const auto& all = mistakes.Read<CharacterSkinDefinition>("CharacterSkins.JSON");
    // For "a+b", plus is 1 and "a" is checked, then two characters are removed. For "b" no plus is
    // found, so the whole rest is checked and the loop ends. An empty text still goes through
    // once.
    for (std::size_t plus = 0; plus != skins.npos; skins.remove_prefix(plus == skins.npos ? 0 : plus + 1)) {
        plus = skins.find('+');
        const std::string_view skin = skins.substr(0, plus);
        mistakes.Expect(all, field, "skin", skin, &CharacterSkinDefinition::friendlyID);
    }
}

// Takes a look whose tokens are already resolved. "PF:" is followed by an asset; "SK" or "SE"
// needs a colon somewhere, with skins after it.
void ExpectLook(ContentMistakes& mistakes, const std::string& look)
{
    constexpr const char* field = "baseAssetInfo";
    const std::size_t colon = look.find(':');
    if (look.starts_with("PF:"))
        mistakes.ExpectAsset(field, look.substr(colon + 1));
    else if (colon != look.npos && (look.starts_with("SK") || look.starts_with("SE")))
        ExpectSkins(mistakes, field, std::string_view(look).substr(colon + 1));
    else
        mistakes.Report(field, fmt::format("nobody makes {}", look));
}

const ContentCheck definitions([](ContentMistakes& mistakes) {
    const auto& all = mistakes.Read<EnemyDefinition>(definitionFile);
    if (all.empty())
        return; // A folder with cards alone.
    mistakes.file = definitionFile;
    mistakes.id = "all";
    for (const std::string_view figure : neededFigures)
        ExpectEnemy(mistakes, "friendlyID", figure);
    for (int i = 0; i < playersInMatches; ++i)
        ExpectEnemy(mistakes, "friendlyID", fmt::format("playerReplica{}", i));

    // Filled in a pass of its own, since a look may use a token from a record further down. Of
    // equal tokens the first one stays and the later one is reported.
    Map<std::string, std::string> tokens;
    for (const EnemyDefinition& enemy : all) {
        mistakes.id = enemy.friendlyID;
        for (const auto& [token, value] : enemy.AssetTokens())
            if (!tokens.try_emplace(token, value).second)
                mistakes.Report("baseAssetInfo", fmt::format("there is another token {}", token));
    }
    for (const EnemyDefinition& enemy : all) {
        mistakes.id = enemy.friendlyID;
        // An enemy that defines tokens doesn't have its own looks checked, but its decorators are
        // checked all the same.
        if (enemy.AssetTokens().empty())
            for (const std::string& look : enemy.baseAssetInfo)
                ExpectLook(mistakes, ResolveAssetTokens(look, tokens));
        // Without a colon, npos + 1 is 0 and the whole entry is taken.
        for (const std::string& entry : enemy.variantDecorators)
            ExpectSkins(mistakes, "variantDecorators", ResolveAssetTokens(entry.substr(entry.find(':') + 1), tokens));
    }
});

const RecordCheck<EnemyDeckSet> decks("EnemyDecks.JSON", [](ContentMistakes& mistakes, const EnemyDeckSet& set) {
    mistakes.id = set.deckSetID;
    for (const std::string& line : set.decks) {
        // Such a line refers to a deck instead of an enemy, so there is no enemy or weapon in it
        // to look up.
        if (line.starts_with("deck:"))
            continue;
        const std::string enemy = ItemCard::ExtractString(line, "enemy:");
        if (enemy.empty())
            mistakes.Report("decks", fmt::format("{} is neither a deck nor an enemy", line));
        ExpectEnemy(mistakes, "decks", enemy);
        // What follows "|EQP:" is looked up among the enemies too, while each "|WEP:" must be a
        // weapon card.
        ExpectEnemy(mistakes, "decks", ItemCard::ExtractString(line, "|EQP:"));
        for (const std::string& weapon : ItemCard::ExtractStrings(line, "|WEP:"))
            mistakes.ExpectCard<WeaponCardDefinition>("decks", "weapon", weapon);
    }
});

const RecordCheck<FactionData> factions("Faction.JSON", [](ContentMistakes& mistakes, const FactionData& faction) {
    mistakes.id = faction.factionID;
    mistakes.ExpectAsset("bgrdAnimPrefab", faction.bgrdAnimPrefab);
});

// The first row is the heading, from which the names of the deaths come; the other rows may use
// only those.
const ContentCheck deaths([](ContentMistakes& mistakes) {
    const auto& rows = mistakes.Read<DeathMatrixEntry>("DeathMatrix.JSON");
    if (rows.empty())
        return;
    mistakes.file = "DeathMatrix.JSON";
    mistakes.id = "heading";
    Map<std::string, std::int32_t> deaths;
    try {
        deaths = rows.front().ReadDeathTypes();
    } catch (const std::invalid_argument& error) {
        // Without a readable heading there is nothing to compare the rows with, so the check ends
        // here.
        return mistakes.Report("deathIndex", error.what());
    }
    const auto expect = [&](std::string_view death) { mistakes.Expect(std::views::keys(deaths), "deathIndex", "death", death); };
    // These two must be in the heading even if no row uses them.
    expect("normal");
    expect("splash");
    // Leaves out the heading. There is at least that one row, as the empty case has returned
    // above, so subspan(1) stays within range.
    for (const DeathMatrixEntry& row : std::span(rows).subspan(1)) {
        mistakes.id = row.enemyType;
        mistakes.ExpectValueOf<DeathMatrixManager::HitModifierTypes>("hitModifierSuffix", "modifier", row.hitModifierSuffix);
        std::ranges::for_each(row.Cells(), expect);
    }
});

} // namespace
