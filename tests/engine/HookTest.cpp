/*
 * Checks what a hook calls: its default, its filler or a substitute. Fillers are registered once
 * as constants and take effect only while areHooksFilled is set, which World::Reset undoes. A
 * substitute goes before the filler until it is cleared or the world is reset. Fillers for Baker
 * also need a living instance, without which the default answers.
 */
#include "engine/Hook.h"

#include <gtest/gtest.h>

#include "engine/World.h"

namespace
{

class Baker
{
public:
    static Baker* NullableInstance() { return *living; }
    int Bake(int loaves) const { return loaves * skill; }

    static inline Global<Baker*> living = nullptr;
    int skill = 3;
};

Hook<int(int loaves)> bake{[](int) { return 0; }};
Hook<int()> getSkill{[] { return 0; }};
Hook<std::string(std::string name)> greet{[](std::string) { return std::string("nobody"); }};

// A filler may be a member function or a function that is handed the instance.
const HookFiller<Baker> baker[]{{bake, &Baker::Bake}, {getSkill, [](const Baker& self) { return self.skill; }}};
const HookFiller greeting(greet, [](std::string name) { return "Hello " + name; });

TEST(HookTest, ItsFillerOutlivesAResetAndASubstituteDoesNot)
{
    World::Reset();
    EXPECT_EQ(greet("Ada"), "nobody") << "No services have started.";
    areHooksFilled = true;
    EXPECT_EQ(greet("Ada"), "Hello Ada");
    greet = Bind([](const std::string& name) { return name; });
    EXPECT_EQ(greet("Ada"), "Ada");
    // This clears the substitute only, so the filler answers again and not the default.
    greet = nullptr;
    EXPECT_EQ(greet("Ada"), "Hello Ada");

    greet = Bind([](const std::string& name) { return name; });
    World::Reset();
    EXPECT_EQ(greet("Ada"), "nobody");
    areHooksFilled = true;
    EXPECT_EQ(greet("Ada"), "Hello Ada");
}

TEST(HookTest, AServiceAnswersWhileItLives)
{
    World::Reset();
    areHooksFilled = true;
    // The hooks are filled, but no Baker lives, so both defaults of 0 answer.
    EXPECT_EQ(bake(2) + getSkill(), 0);
    Baker living;
    Baker::living = &living;
    EXPECT_EQ(bake(2), 6);
    EXPECT_EQ(getSkill(), 3);
    // Baker::living is static and would otherwise still point to the local Baker after the test.
    Baker::living = nullptr;
    EXPECT_EQ(bake(2) + getSkill(), 0);
}

} // namespace
