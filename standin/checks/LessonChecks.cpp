// Mistakes in the lessons for new players, and in their texts.
#include "cards/kinds/WeaponCardDefinition.h"
#include "core/EnumHelper.h"
#include "core/MenuModes.h"
#include "frontend/tutorial/TutorialData.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/RegionMissions.h"
#include "player/CardAmount.h"
#include "player/MetaMissions.h"
#include "scripting/expressions/ExpressionContext.h"
#include "standin/ContentCheck.h"
#include "ui/shell/lessons/TutorialTarget.h"

namespace
{

constexpr std::string_view popupKey = "TX_TUTORIAL_POPUP_";

/// What criteria know beside cards and missions.
constexpr std::array<std::string_view, 14> constants{"TRUE",       "true",
                                                     "FALSE",      "false",
                                                     "heroLevel",  "version",
                                                     "build",      "daysSinceFirstLogin",
                                                     "CartelRank", "CartelJoin",
                                                     "ProfSec",    "hoursSinceFirstLogin",
                                                     "GameLang",   "minsSinceFirstLogin"};

struct Campaign {
    explicit Campaign(ContentMistakes& mistakes)
    {
        parameters.insert("RegionALL_Total");
        for (const MetaCampaignData& region : mistakes.Read<MetaCampaignData>("Campaign.JSON")) {
            regions.insert(region.regionID);
            parameters.insert(region.regionID + "_Total");
            const auto all = mistakes.ReadMissions(region);
            for (const auto& mission : all ? all->missions : std::vector<RegionMissions::Mission>()) {
                missions.insert(fmt::format("{}:{}", mission->UID, mission->missionID));
                parameters.insert(fmt::format("mission{}_{}", mission->UID, mission->missionID));
                parameters.insert(fmt::format("mission{}_Total", mission->UID));
            }
        }
    }

    Set<std::string> regions;
    Set<std::string> missions;   ///< "mdeRifle:1"
    Set<std::string> parameters; ///< of criteria
};

void CheckCriteria(ContentMistakes& mistakes, const char* field, const std::vector<std::string>& criteria, const Campaign& campaign)
{
    for (const std::string& criterion : criteria) {
        const auto amount = SplitAmount(criterion);
        ExpressionContext context;
        for (std::string_view name : ExpressionEvaluator::ExtractParameters(amount ? amount->first : criterion, context)) {
            if (name.starts_with('`')) // Whether there is one.
                name.remove_prefix(1);
            const bool isKnown = campaign.parameters.contains(std::string(name)) || std::ranges::count(constants, name) > 0;
            mistakes.Expect(isKnown || mistakes.content.catalogue.Find(name), field, "card or mission", name);
        }
    }
}

void CheckModes(ContentMistakes& mistakes, const char* field, const std::vector<std::string>& modes)
{
    for (const std::string& mode : modes)
        if (mode != "none") // So that the step never begins by itself.
            mistakes.Expect(EnumHelper::EnumValue<MenuModes>(mode).has_value(), field, "screen", mode);
}

void CheckKeys(ContentMistakes& mistakes, const char* field, const std::vector<std::string>& keys, const Campaign& campaign)
{
    for (const std::string_view each : keys) {
        const std::size_t middle = std::min(each.find('='), each.size());
        const std::string_view key = each.substr(0, middle);
        const std::string value(each.substr(std::min(middle + 1, each.size())));
        if (key == "mission")
            mistakes.Expect(campaign.missions.contains(value), field, "mission", value);
        else if (key == "region")
            mistakes.Expect(campaign.regions.contains(value), field, "region", value);
        else if (key == "buyWeapon" || key == "showWeapon")
            mistakes.Expect(mistakes.content.catalogue.Find<WeaponCardDefinition>(value), field, "weapon", value);
    }
}

const ContentCheck lessons([](ContentMistakes& mistakes) {
    const Campaign campaign(mistakes);
    const std::vector<TutorialData>& steps = mistakes.Read<TutorialData>("TutorialData.JSON");
    mistakes.file = "TutorialData.JSON";
    for (std::size_t i = 0; i < steps.size(); ++i) {
        const TutorialData& step = steps[i];
        mistakes.id = step.friendlyID;
        CheckCriteria(mistakes, "criteria4", step.criteria4, campaign);
        CheckCriteria(mistakes, "criteria5", step.criteria5, campaign);
        CheckCriteria(mistakes, "skipCriteria4", step.skipCriteria4, campaign);
        CheckCriteria(mistakes, "skipCriteria5", step.skipCriteria5, campaign);
        CheckModes(mistakes, "activateModes", step.activateModes);
        CheckModes(mistakes, "cancelModes", step.cancelModes);
        CheckKeys(mistakes, "data2", step.data2, campaign);
        CheckKeys(mistakes, "data3", step.data3, campaign);
        mistakes.NoteLine(i);
    }
});

/// "TX_TUTORIAL_POPUP_playRifle2_missionDetails3"
const ContentCheck texts([](ContentMistakes& mistakes) {
    const std::vector<TutorialData>& steps = mistakes.Read<TutorialData>("TutorialData.JSON");
    mistakes.file = "LocalisedText_en.JSON";
    for (const auto& [key, text] : mistakes.GetTexts()) {
        if (!key.starts_with("TX_TUTORIAL_"))
            continue;
        mistakes.id = key;
        if (key.starts_with(popupKey)) {
            const std::string_view rest = std::string_view(key).substr(popupKey.size());
            const bool isKnown =
                std::ranges::any_of(steps, [&](const TutorialData& step) { return rest.starts_with(step.friendlyID + "_"); });
            mistakes.Expect(isKnown, "its key", "lesson", rest.substr(0, rest.find('_')));
        }
        constexpr std::string_view tag = "<Element:";
        if (const std::size_t begin = text.find(tag); begin != text.npos) {
            const std::string_view target = std::string_view(text).substr(begin + tag.size());
            const std::string_view id = target.substr(0, target.find_first_of(":>"));
            mistakes.Expect(TutorialTarget::IsKnown(id), "Element", "target", id);
        }
    }
});

} // namespace
