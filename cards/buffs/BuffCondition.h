// BuffCondition.h: when a buff changes something.
//
// Terms are joined by "||", groups of them by "&&", which binds less: "HP<%50||Rand<%25&&GameMode=$story"
//
//     TRUE                        HP<%50   HP>%50   HP==50         the player's health in per cent
//     Rand<%25                    TimeLeft<#30   MissionTime>#60   in seconds
//     GameMode=$story             GameMode!=$pvp                   see BuffManager::IsInMode
//     WeaponType=$rifle           that with which the hit was made
//     InSquad=$squadCalm          Player=$squadCalm is only the player's own figure, Partner=$squadCalm only the other one
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

/// How a question to the buffs decides conditions that are left to chance.
enum class RandomType : std::int32_t { random = 0, forceTrue = 1, forceFalse = 2 };

class BuffCondition
{
public:
    /// An empty one always holds, and so does the default.
    BuffCondition() = default;
    explicit BuffCondition(std::string_view text);

    /// Draws a random number for each term with chance, whether it still matters or not: so each question takes the same draws.
    bool Check(std::string_view weaponType, RandomType randomType) const;

private:
    enum class Subject : std::uint8_t {
        Never,
        Always,
        Health,
        TimeLeft,
        MissionTime,
        Chance,
        WeaponType,
        Mode,
        NotMode,
        InSquad,
        Partner,
        Player
    };
    enum class Comparison : std::uint8_t { Less, Greater, Equal };

    struct Term {
        Subject subject = Subject::Never;
        Comparison comparison = Comparison::Less;
        bool endsGroup = false;
        float number = 0;
        std::string name;
    };

    static Term Read(std::string_view text);
    static bool Check(const Term& term, std::string_view weaponType, RandomType randomType);

    std::vector<Term> terms;
};
