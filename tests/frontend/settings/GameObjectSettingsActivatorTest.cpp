/*
 * Checks that objects come and go with the setting they are tied to. Each row of the table gets an
 * object with its own activator, and all of them watch the settings at the same time. The settings
 * are then switched between two states, and every object is compared with its row. The world and
 * the stored preferences are shared with other tests, so they are cleared first, and the
 * preferences again at the end.
 */
#include "frontend/settings/GameObjectSettingsActivator.h"

#include <gtest/gtest.h>

#include "data/PlayerPrefsHelper.h"
#include "engine/World.h"
#include "engine/platform/Preferences.h"
#include "platform/SettingsManager.h"
#include "tuning/MetaConsts.h"

TEST(GameObjectSettingsActivatorTest, ObjectsFollowTheirOptions)
{
    using enum GameObjectSettingsActivator::EvalOperator;
    World::Reset();
    Preferences::DeleteAll();
    PlayerPrefsHelper::profileID = "player";
    MetaConstsManager::isLoaded = true;
    struct Case {
        const char* option;
        GameObjectSettingsActivator::EvalOperator comparison;
        const char* value;
        bool isThereBefore, isThereAfter;
    };
    // "Before" means blood shown, spacing 0 and sensitivity 0.3; "after" means no blood, 2 and
    // 0.7. Spacing greater than 0 is thus false, then true. Case and spaces around a value don't
    // count. Where there is nothing sensible to compare, as with "two", an unknown option or "less
    // than" for a switch, the object stays.
    const std::vector<Case> cases{{"ShowBlood", Equals, " true ", true, false},     {"ShowBlood", Equals, "False", false, true},
                                  {"ShowBlood", LessThan, "True", true, true},      {"ControlSpacing", GreaterThan, "0", false, true},
                                  {"ControlSpacing", LessThan, "2", true, false},   {"ControlSpacing", Equals, "2", false, true},
                                  {"ControlSpacing", Equals, "two", true, true},    {"TouchSensitivity", GreaterThan, "0.5", false, true},
                                  {"TouchSensitivity", Equals, "0.3", true, false}, {"Unknown", Equals, "True", true, true}};
    SettingsManager& settings = *SettingsManager::Instance();
    const auto choose = [&](bool before) {
        settings.SetShowBlood(before);
        settings.SetControlSpacing(before ? 0 : 2);
        settings.SetTouchSensitivity(before ? 0.3f : 0.7f);
        World::Frame(0.01f);
        World::Frame(0.01f);
    };
    std::vector<Ref<SceneObject>> objects;
    for (const Case& each : cases) {
        auto& activator = SceneObject::Create(each.option).AddComponent<GameObjectSettingsActivator>();
        activator.settingsID = each.option;
        activator.settingsOperator = each.comparison;
        activator.settingsValue = each.value;
        objects.emplace_back(&activator.GetSceneObject());
    }
    // The way back matters: an activator sits on the object that it switches off, so it must still
    // notice changes while that object is inactive.
    for (const bool before : {true, false, true}) {
        choose(before);
        for (std::size_t i = 0; i < cases.size(); ++i)
            EXPECT_EQ(objects[i]->IsActiveSelf(), before ? cases[i].isThereBefore : cases[i].isThereAfter)
                << cases[i].option << " " << cases[i].value;
    }
    // A setting that changes after one of its objects has been destroyed must do no harm. There is
    // nothing to compare, the test only has to get through.
    World::Destroy(objects.front());
    choose(false);
    Preferences::DeleteAll();
}
