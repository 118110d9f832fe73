// Mistakes in the lessons for new players, and in their texts.
#include "cards/kinds/WeaponCardDefinition.h"
#include "core/MenuModes.h"
#include "frontend/tutorial/TutorialData.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/RegionMissions.h"
#include "player/MetaMissions.h"
#include "standin/ContentCheck.h"
#include "ui/shell/lessons/TutorialTarget.h"

namespace
{

// What follows it in a key is the friendlyID of a step, an underscore, and the rest.
constexpr std::string_view popupKey = "TX_TUTORIAL_POPUP_";

// Collects the names of all regions and missions once, so that each step's keys need only a
// lookup.
struct Campaign {
    explicit Campaign(ContentMistakes& mistakes)
    {
        for (const MetaCampaignData& region : mistakes.Read<MetaCampaignData>("Campaign.JSON")) {
            regions.insert(region.regionID);
            // May be null. The region is already noted by then, so it still counts as known, only
            // without missions.
            const auto all = mistakes.ReadMissions(region);
            for (const auto& mission : all ? all->missions : std::vector<RegionMissions::Mission>())
                missions.insert(fmt::format("{}:{}", mission->UID, mission->missionID));
        }
    }

    Set<std::string> regions;
    Set<std::string> missions; ///< "mdeRifle:1"
};

// Each name must be a value of MenuModes, apart from the one exception below.
void CheckModes(ContentMistakes& mistakes, const char* field, const std::vector<std::string>& modes)
{
    for (const std::string& mode : modes)
        if (mode != "none") // So that the step never begins by itself.
            mistakes.ExpectValueOf<MenuModes>(field, "screen", mode);
}

// Entries are written "key=value". Only the keys named below are checked, and any other passes
// unseen.
void CheckKeys(ContentMistakes& mistakes, const char* field, const std::vector<std::string>& keys, const Campaign& campaign)
{
    for (const std::string_view each : keys) {
        // "mission=mdeRifle:1" splits at 7 into "mission" and "mdeRifle:1". Without "=", find
        // gives npos, and the limit makes the whole entry the key.
        const std::size_t middle = std::min(each.find('='), each.size());
        const std::string_view key = each.substr(0, middle);
        // The limit is needed when there is no "=": middle + 1 would then lie past the end, and
        // substr would throw.
        const std::string value(each.substr(std::min(middle + 1, each.size())));
        if (key == "mission")
            mistakes.Expect(campaign.missions, field, "mission", value);
        else if (key == "region")
            mistakes.Expect(campaign.regions, field, "region", value);
        else if (key == "buyWeapon" || key == "showWeapon")
            mistakes.ExpectCard<WeaponCardDefinition>(field, "weapon", value);
    }
}

const ContentCheck lessons([](ContentMistakes& mistakes) {
    const Campaign campaign(mistakes);
    const std::vector<TutorialData>& steps = mistakes.Read<TutorialData>("TutorialData.JSON");
    mistakes.file = "TutorialData.JSON";
    // Counts by index because NoteLine wants the position of the step.
    for (std::size_t i = 0; i < steps.size(); ++i) {
        const TutorialData& step = steps[i];
        mistakes.id = step.friendlyID;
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
    // Only the English texts are gone through, and of those only the ones for lessons.
    for (const auto& [key, text] : mistakes.GetTexts()) {
        if (!key.starts_with("TX_TUTORIAL_"))
            continue;
        mistakes.id = key;
        if (key.starts_with(popupKey)) {
            const std::string_view rest = std::string_view(key).substr(popupKey.size());
            // The underscore keeps "playRifle" from passing for "playRifle2_missionDetails3". Each
            // friendlyID is tried from the front, rather than cutting the key at its first
            // underscore, so that an ID may have underscores itself.
            const bool isKnown =
                std::ranges::any_of(steps, [&](const TutorialData& step) { return rest.starts_with(step.friendlyID + "_"); });
            // The cut at the first underscore is only for the report, which would name
            // "playRifle2" in the example above.
            mistakes.Expect(isKnown, "its key", "lesson", rest.substr(0, rest.find('_')));
        }
        // Any lesson text may point at something on the screen, so this isn't limited to popups.
        // Only the first tag of a text is looked at.
        constexpr std::string_view tag = "<Element:";
        if (const std::size_t begin = text.find(tag); begin != text.npos) {
            const std::string_view target = std::string_view(text).substr(begin + tag.size());
            // The name ends at a colon or at the closing bracket, whichever comes first: "Shop:2>"
            // and "Shop>" both give "Shop".
            const std::string_view id = target.substr(0, target.find_first_of(":>"));
            mistakes.Expect(TutorialTarget::IsKnown(id), "Element", "target", id);
        }
    }
});

} // namespace
