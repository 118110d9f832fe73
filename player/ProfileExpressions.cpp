// The criteria of data files, by which missions, offers and much else open to a player.
#include <ranges>

#include "cards/CardDefinitionManager.h"
#include "cards/HeroExperience.h"
#include "cards/kinds/HeroCardDefinition.h"
#include "cards/kinds/WeaponPartCardDefinition.h"
#include "engine/NumberText.h"
#include "player/CardAmount.h"
#include "player/ProfileManager.h"
#include "scripting/expressions/ExpressionContext.h"
#include "server/GlobalVersion.h"
#include "server/ServerClock.h"

namespace
{

/// Since the player's first login, when the parameters were last told the time.
Global<std::chrono::minutes> toldMinutes;

std::chrono::minutes SinceFirstLogin(const ProfileManager& player)
{
    return std::chrono::duration_cast<std::chrono::minutes>(ServerClock::GetServerTime() - player.FirstLogin());
}

// Each unit is cut to whole ones and counts from the start: 1500 minutes give 1 day, 25 hours and
// 1500 minutes.
void AddTimes(std::chrono::minutes sinceFirstLogin, ExpressionContext& context)
{
    using namespace std::chrono;
    // GetExpressionContext() compares this with the present minute. If it weren't kept here, the
    // times would be set again at each call.
    toldMinutes = sinceFirstLogin;
    context.SetParameterValue("daysSinceFirstLogin", duration_cast<days>(sinceFirstLogin).count());
    context.SetParameterValue("hoursSinceFirstLogin", duration_cast<hours>(sinceFirstLogin).count());
    context.SetParameterValue("minsSinceFirstLogin", sinceFirstLogin.count());
}

// "commodityCash:100" becomes "(commodityCash>=100)". The parentheses keep operators inside one
// criterion apart from the "&&" that joins it to the next.
std::string ToExpression(const std::string& criterion)
{
    const auto least = SplitAmount(criterion);
    return least ? fmt::format("({}>={})", least->first, least->second) : fmt::format("({})", criterion);
}

// The zeros for features are defaults, set before `addingParameters` is broadcast so that a
// feature can replace them. CartelRank starts at the value of NoClan.
void AddConstants(ExpressionContext& context)
{
    for (const auto& [name, value] : std::initializer_list<std::pair<const char*, std::int64_t>>{
             {"TRUE", 1},
             {"true", 1},
             {"FALSE", 0},
             {"false", 0},
             {"Leader", 1}, // The ranks in a cartel, which "CartelRank" is compared with.
             {"CoLeader", 2},
             {"Elder", 3},
             {"Member", 4},
             {"NoClan", 0},
             {"Android", 1},
             {"version", ProfileManager::GetNumericGlobalVersion()},
             {"build", ProfileManager::GetNumericClientVersion()},
             {"FBGifted", 0},
             {"CartelJoin", 0}, // These three come from features, if they have an answer.
             {"CartelRank", 0},
             {"pvpWeaponReq", 0},
         })
        context.SetParameterValue(name, value);
}

/// How far the player has come in the campaign.
void AddMissions(const Map<std::string, MetaMissionStat>& stats, ExpressionContext& context)
{
    // Summed up first and set after the loop, because several sets may lie in one region.
    Map<std::string, std::int64_t> regionTotals;
    std::int64_t sum = 0;
    for (const auto& [hash, stat] : stats) {
        // Null for a set whose region isn't known. Such a set gets its own parameters, but counts
        // neither for a region nor for the sum.
        const MetaCampaignData* region = ProfileManager::findRegion(hash);
        const std::string prefix = "mission" + hash + "_";
        // Here a stage tells its wins and not its objectives, and the set is kept out of all
        // totals.
        if (region && region->cashMissions == hash) { // Which can be won again and again.
            for (const auto& [stage, data] : stat.stageData)
                context.SetParameterValue(prefix + stage, data.wins);
            continue;
        }
        // Counts stages with any objective done, not the objectives: stages with 7, 0 and 3 give a
        // total of 2.
        std::int64_t count = 0;
        for (const auto& [stage, data] : stat.stageData) {
            context.SetParameterValue(prefix + stage, data.objectives);
            count += data.objectives != 0;
        }
        // Without a stage done there is no "Total" parameter, and an expression that asks for it
        // gets the answer for unknown names.
        if (count == 0)
            continue;
        context.SetParameterValue(prefix + "Total", count);
        if (region) {
            regionTotals[region->regionID] += count;
            sum += count;
        }
    }
    for (const auto& [region, total] : regionTotals)
        context.SetParameterValue(region + "_Total", total);
    context.SetParameterValue("RegionALL_Total", sum);
}

} // namespace

// Makes the context at first use, fills it anew when the version has moved on, and otherwise only
// brings the times up to date. Callers should ask for it each time and not keep it, or they miss
// these changes.
ExpressionContext& ProfileManager::GetExpressionContext()
{
    if (!expressionContext) {
        // What isn't a parameter is the friendly id of a card: how much there is of it, or with a backtick before it whether there is one.
        expressionContext = std::make_shared<ExpressionContext>(Bind([](const std::string& name) {
            const ProfileManager& player = *Instance();
            // "`weaponRifle" loses its backtick and gives 1 or 0, while "weaponRifle" gives the
            // value of the card.
            const std::int64_t value = name.starts_with('`') ? player.HasCard(name.substr(1)) : player.Commodity(name);
            player.expressionContext->SetParameterValue(name, value); // Until the next change.
            return value;
        }));
        // Makes the check below fail, so that a new context is filled whatever version it starts
        // with.
        RenewParameters();
    }
    if (!expressionContext->CheckVersion(Version())) {
        // Clearing also drops the card values that were remembered for unknown names. The version
        // is set before the parameters, and features come last, after the defaults that they may
        // replace.
        expressionContext->Clear();
        expressionContext->InvalidateVersion(Version());
        AddParameters(*expressionContext);
        addingParameters->Broadcast("ProfileManager::addingParameters", *expressionContext);
    } else if (const std::chrono::minutes now = SinceFirstLogin(*this); now != *toldMinutes) {
        AddTimes(now, *expressionContext);
    }
    return *expressionContext;
}

// Only marks the parameters as old; the next GetExpressionContext() reads them. Several calls in a
// row therefore cost one reading. Without a context there is nothing to mark, since a new one is
// filled anyway.
void ProfileManager::RenewParameters()
{
    if (expressionContext)
        expressionContext->InvalidateVersion(-1);
}

void ProfileManager::AddParameters(ExpressionContext& context) const
{
    AddTimes(SinceFirstLogin(*this), context);
    AddConstants(context);
    context.SetParameterValue("ProfSec", IsProfileSecured());
    context.SetParameterValue("GameLang", profile.language);
    for (const SharedCard& card : CommodityCards())
        context.SetParameterValue(card->fID, card->value);
    AddMissions(missionStats, context);
    // Owning the weapon is what counts, so its parameter is 1 whatever the value of the card.
    for (const SharedCard& card : WeaponCards())
        context.SetParameterValue(card->fID, 1);
    // The level of the definition is added: a value of 2 with level 3 gives 5. A part without a
    // definition is passed over here, and its name is answered by Commodity() if an expression
    // asks.
    for (const SharedCard& card : WeaponPartCards())
        if (const auto* part = CardDefinitionManager::CardDefinition<WeaponPartCardDefinition>(card->fID))
            context.SetParameterValue(card->fID, card->value + part->level);
    if (const HeroCardDefinition* hero = GetHeroCardDefinition())
        context.SetParameterValue("heroLevel", hero->level);
}

float ProfileManager::EvaluateExpression(std::string_view expression)
{
    return expression.empty() ? 0 : ExpressionEvaluator::Evaluate(expression, GetExpressionContext());
}

// Exactly 1 is needed. A bare "commodityCash" is false for a player who has 100, so amounts have
// to be compared.
bool ProfileManager::EvaluateExpressionBool(std::string_view expression)
{
    return EvaluateExpression(expression) == 1;
}

// Evaluates all criteria as one expression, such as "(commodityCash>=100)&&(heroLevel>=5)". An
// empty list is met, and needs its own test because an empty expression gives 0.
bool ProfileManager::EvaluateExpressionBool(const std::vector<std::string>& criterias)
{
    std::string expression;
    for (const std::string& criterion : criterias)
        expression.append(expression.empty() ? "" : "&&").append(ToExpression(criterion));
    return criterias.empty() || EvaluateExpressionBool(expression);
}

bool ProfileManager::EvaluateExpressionBool(const std::vector<std::string>& criterias, std::vector<std::string>& failed)
{
    if (criterias.empty())
        return true;
    failed.clear();
    // Each criterion is evaluated by itself, since the joined expression couldn't tell which one
    // failed. They keep their order and their original form.
    std::ranges::copy_if(criterias, std::back_inserter(failed),
                         [this](const std::string& criterion) { return !EvaluateExpressionBool(ToExpression(criterion)); });
    return failed.empty();
}

// Compares with the cards directly, without the expression context. With 70 held,
// "commodityCash:100" gives "commodityCash:30"; what is met adds nothing.
std::vector<std::string> ProfileManager::CheckCriteria(const std::vector<std::string>& criterias) const
{
    std::vector<std::string> missing;
    for (const std::string& criterion : criterias) {
        const auto least = SplitAmount(criterion);
        // Empty both when the criterion has no amount and when the amount is no number; either
        // ends the whole check with the exception.
        const std::optional<std::int32_t> required = least ? FromText<std::int32_t>(least->second) : std::nullopt;
        if (!required)
            throw std::invalid_argument(fmt::format("\"{}\" is no card with an amount", criterion));
        if (const std::int64_t held = Commodity(least->first); held < *required)
            missing.push_back(BuildIDAndValue(least->first, *required - held));
    }
    return missing;
}

// Stops at the first stage without an objective done, in the order of `stageData`: objectives of
// 7, 3, 0 and 1 give 2, although the fourth is done too. A set that he hasn't played gives 0.
std::int32_t ProfileManager::GetNextMissionNum(std::string_view setID) const
{
    const MetaMissionStat* stat = GetMissionStat(setID);
    if (!stat)
        return 0;
    const auto isDone = [](const auto& stage) { return stage.second.objectives != 0; };
    return static_cast<std::int32_t>(std::ranges::distance(stat->stageData | std::views::take_while(isDone)));
}
