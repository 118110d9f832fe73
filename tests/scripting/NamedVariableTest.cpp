/*
 * Checks variables that are known by name: who hears of their changes, which of several with the
 * same name is found, and how modifiers alter the value that is read. Listener records the
 * notifications it gets and also offers two modifier functions. The variables enter themselves
 * under their names when made and leave when destroyed, so the lifetimes inside a test decide what
 * NamedVariableManager finds.
 */
#include "scripting/variables/NamedVariable.h"

namespace
{

struct Change {
    std::string name;
    int newValue, oldValue;
    bool operator==(const Change&) const = default;
};

struct Listener : Object {
    void Hear(const std::string& name, int newValue, int oldValue) { changes.push_back({name, newValue, oldValue}); }
    int Double(const std::string&, int value) { return value * 2; }
    int AddFive(const std::string&, int value) { return value + 5; }
    std::vector<Change> changes;
};

} // namespace

TEST(NamedVariableTest, ListenersHearOfChanges)
{
    Listener listener;
    NamedVariable<int> health("health", 3);
    health.RegisterChangedNotification(Bind<&Listener::Hear>(&listener));
    // The same method of the same object counts as one listener, even through a second Bind, so
    // only one change is recorded. Setting 3 again is no change.
    health.RegisterChangedNotification(Bind<&Listener::Hear>(&listener));
    health.SetValue(3);
    health.SetValue(4);
    EXPECT_EQ(listener.changes, (std::vector<Change>{{"health", 4, 3}}));

    int field = 2;
    NamedVariableRef<int> twice("twice", Bind([&](int value) { field = value; }), Bind([&] { return 2 * field; }));
    twice.RegisterChangedNotification(Bind<&Listener::Hear>(&listener));
    twice.SetValue(10);
    EXPECT_EQ(field, 10);
    // Both values come from the getter: 2 * 2 = 4 before and 2 * 10 = 20 after, not the 10 that
    // was set.
    EXPECT_EQ(listener.changes.back(), (Change{"twice", 20, 4}));

    NamedVariableRef<float> nothing("nothing", nullptr, nullptr);
    nothing.SetValue(5);
    EXPECT_EQ(nothing.GetValue(), 0);
}

TEST(NamedVariableTest, AListenerMayEndTheVariable)
{
    // With 30 letters the name is too long for the inner buffer of common std::string
    // implementations, so one still read from the destroyed variable would lie in freed memory.
    const std::string name = "how much is left of the shield";
    auto variable = std::make_unique<NamedVariable<int>>(name, 1);
    Listener listener;
    variable->RegisterChangedNotification(Bind([&](const std::string&, int, int) { variable.reset(); }));
    variable->RegisterChangedNotification(Bind<&Listener::Hear>(&listener));
    variable->SetValue(2);
    EXPECT_EQ(listener.changes, (std::vector<Change>{{name, 2, 1}}));
    EXPECT_EQ(NamedVariableManager::Get<NamedVariable<int>>(name), nullptr);
}

TEST(NamedVariableTest, TheFirstOfATypeHasTheName)
{
    auto first = std::make_unique<NamedVariable<int>>("speed", 1);
    const NamedVariable<float> other("speed", 2);
    {
        // A later variable of the same type neither takes the name nor, when it goes, removes the
        // entry of the first.
        const NamedVariable<int> second("speed", 3);
        EXPECT_EQ(NamedVariableManager::Get<NamedVariable<int>>("speed"), first.get());
    }
    EXPECT_EQ(NamedVariableManager::Get<NamedVariableType<int>>("speed"), first.get());
    EXPECT_EQ(NamedVariableManager::Get<NamedVariable<float>>("speed"), &other);
    // The name belongs to an int variable, but one of another class, so the lookup throws instead
    // of returning null.
    EXPECT_THROW(NamedVariableManager::Get<ProcessedNamedVariableInt>("speed"), std::bad_cast);
    first.reset();
    EXPECT_EQ(NamedVariableManager::Get<NamedVariable<int>>("speed"), nullptr);
}

TEST(NamedVariableTest, ModifiersAddTheirDifferences)
{
    Listener owner;
    const NamedVariableModifier<int> doubling = Bind<&Listener::Double>(&owner), addingFive = Bind<&Listener::AddFive>(&owner);
    ProcessedNamedVariableInt damage("damage", 10);
    ProcessedNamedVariableRefInt armour("armour", nullptr, Bind([] { return 3; }));
    EXPECT_EQ(damage.GetProcessedValue(), 10);
    for (const auto& modifier : {doubling, addingFive, doubling})
        damage.RegisterModifier(modifier);
    armour.RegisterModifier(doubling);
    // Doubling adds 20 - 10 = 10 and the other adds 5, which makes 25. The repeated doubling isn't
    // counted, or it would be 35.
    EXPECT_EQ(damage.GetProcessedValue(), 25);
    EXPECT_EQ(damage.GetValue(), 10);
    EXPECT_EQ(armour.GetProcessedValue(), 6);

    // Takes the modifier from both variables at once.
    NamedVariableManager::RemoveModifier(doubling);
    EXPECT_EQ(damage.GetProcessedValue(), 15);
    EXPECT_EQ(armour.GetProcessedValue(), 3);
}
