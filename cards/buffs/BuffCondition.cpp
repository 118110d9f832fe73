/*
 * Turns the text of a condition into a flat list of terms once, so that each later question only
 * walks that list. Groups aren't stored as such: the last term of each carries a mark, and Check
 * closes the group there. Text that can't be read becomes a term that never holds, so a misspelt
 * condition keeps its buff from working instead of letting it work at all times. The values
 * compared are fetched anew at every check.
 */
#include "cards/buffs/BuffCondition.h"

#include "cards/CardServices.h"
#include "cards/buffs/BuffManager.h"
#include "cards/loadouts/MissionBuffs.h"
#include "core/Rand.h"
#include "core/StringHelper.h"
#include "engine/NumberText.h"

BuffCondition::BuffCondition(std::string_view text)
{
    // Without terms, Check returns the true that it starts with.
    if (text.empty())
        return;
    // "A||B&&C" gives the terms A, B and C, of which B and C end a group.
    for (const std::string_view group : StringHelper::Split(text, "&&")) {
        for (const std::string_view term : StringHelper::Split(group, "||"))
            terms.push_back(Read(term));
        terms.back().endsGroup = true;
    }
}

BuffCondition::Term BuffCondition::Read(std::string_view text)
{
    using enum Subject;

    if (StringHelper::EqualsIgnoreCase(text, "TRUE"))
        return {.subject = Always};
    // Names may have the other words in them.
    for (const auto& [word, subject] : std::initializer_list<std::pair<std::string_view, Subject>>{{"WeaponType=$", WeaponType},
                                                                                                   {"GameMode=$", Mode},
                                                                                                   {"GameMode!=$", NotMode},
                                                                                                   {"Player=$", Player},
                                                                                                   {"Partner=$", Partner},
                                                                                                   {"InSquad=$", InSquad}})
        if (const std::size_t place = text.find(word); place != text.npos)
            return {.subject = subject, .name = std::string(text.substr(place + word.size()))};

    struct Number {
        std::string_view word;
        Subject subject;
        std::string_view less;
        std::string_view greater;
    };
    // "HP<%50" splits into the word "HP", the sign "<%" and the number 50. Names were looked for
    // first, so a name with "HP" in it doesn't end up here.
    for (const Number& each : std::initializer_list<Number>{{"HP", Health, "<%", ">%"},
                                                            {"TimeLeft", TimeLeft, "<#", ">#"},
                                                            {"MissionTime", MissionTime, "<#", ">#"},
                                                            {"Rand", Chance, "<%", ">%"}}) {
        const std::size_t place = text.find(each.word);
        if (place == text.npos)
            continue;
        const std::string_view rest = text.substr(place + each.word.size());
        const std::string_view sign = rest.substr(0, 2);
        // The length is checked first because substr throws if it starts beyond the end, as it
        // would for "HP<".
        const std::optional<float> number = rest.size() < 2 ? std::nullopt : FromText<float>(rest.substr(2));
        if (!number || (sign != each.less && sign != each.greater && sign != "=="))
            return {};
        const Comparison comparison = sign == "==" ? Comparison::Equal : sign == each.less ? Comparison::Less : Comparison::Greater;
        return {.subject = each.subject, .comparison = comparison, .number = *number};
    }
    return {};
}

bool BuffCondition::Check(std::string_view weaponType, RandomType randomType) const
{
    bool all = true;
    bool any = false;
    for (const Term& term : terms) {
        // Unlike ||, this calls Check even if the group already holds, which keeps the number of
        // draws the same.
        any |= Check(term, weaponType, randomType);
        if (term.endsGroup) {
            // With health at 40, "HP<%50||Rand<%25&&GameMode=$story" passes its first group
            // whatever is drawn, but outside story missions the second makes the whole false.
            all &= any;
            any = false;
        }
    }
    return all;
}

bool BuffCondition::Check(const Term& term, std::string_view weaponType, RandomType randomType)
{
    // Less and greater are strict: a health of exactly 50 meets neither "HP<%50" nor "HP>%50". A
    // missing value meets no comparison.
    const auto compare = [&](std::optional<float> value) {
        return value && (term.comparison == Comparison::Less      ? *value < term.number
                         : term.comparison == Comparison::Greater ? *value > term.number
                                                                  : *value == term.number);
    };
    // An empty optional counts as less than 0, so this rejects both a missing and a negative time.
    // Without it, -1 would meet "TimeLeft<#30".
    const auto compareTime = [&](std::optional<float> time) { return time >= 0 && compare(time); };

    switch (term.subject) {
    case Subject::Never:
        return false;
    case Subject::Always:
        return true;
    case Subject::Health:
        return compare(CardServices::playerHealth());
    case Subject::TimeLeft:
        return compareTime(CardServices::missionTimeLeft());
    case Subject::MissionTime:
        return compareTime(CardServices::missionTime());
    case Subject::Chance:
        // When forced, the sign and number of the term don't matter and nothing is drawn.
        return randomType == RandomType::random ? compare(Rand::RandomFloat(100)) : randomType == RandomType::forceTrue;
    case Subject::WeaponType:
        return !weaponType.empty() && weaponType == term.name;
    case Subject::Mode:
        return BuffManager::Instance()->IsInMode(term.name);
    case Subject::NotMode:
        return !BuffManager::Instance()->IsInMode(term.name);
    case Subject::Player:
        // The number picks the figure: 0 for the player's own, 1 for the partner, -1 for either.
        return IsInSquad(term.name, 0);
    case Subject::Partner:
        return IsInSquad(term.name, 1);
    case Subject::InSquad:
        return IsInSquad(term.name, -1);
    }
    return false;
}
