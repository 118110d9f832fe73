// SampleSingletons.h: a few singletons for tests.
#pragma once

#include "core/Singletons.h"

class Listener
{
public:
    virtual ~Listener() = default;
};

class Clock : public MonoSingletonAuto<Clock>, public Listener
{
    REFLECTED_OBJECT(Clock)

public:
    // The instance must be reachable from its own creation hook already.
    void WhenCreated() override { foundItself = Instance() == this; }
    void OnCreate() override
    {
        if (*isStuck)
            throw std::runtime_error("stuck");
        // Reached only when not stuck, so a lookup by name has to work before creation is
        // complete.
        registeredBefore = SingletonGlobals::FindSingleton("Clock") == this;
    }
    void WhenDisabled() override { log->push_back("clock"); }
    void WhenQuitting() override { log->push_back("clock hears"); }

    static inline Global<bool> isStuck = false;
    TRANSIENT bool foundItself = false;
    TRANSIENT bool registeredBefore = false;
    static inline Global<std::vector<std::string>> log;
};

class Bell : public MonoSingletonAuto<Bell>, public Listener
{
    REFLECTED_OBJECT(Bell)

public:
    // Puts Bell ahead of Clock for this one key, even if it was registered later.
    int SortWeight(std::string_view key) const override { return key == "ring" ? 100 : 0; }
    void WhenDisabled() override { Clock::log->push_back("bell"); }
};

class Door : public MonoSingleton<Door>
{
    REFLECTED_OBJECT(Door)

public:
    // Asks for another singleton during destruction, so a teardown can bring a new Bell into
    // being.
    ~Door() override { Bell::Instance(); }
};
