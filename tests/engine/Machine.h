// Machine.h: components whose fields refer to one another in every way that a copy has to follow.
#pragma once

#include "engine/Callback.h"
#include "engine/SceneObject.h"

class Part;

class PartOwner
{
public:
    virtual std::string GetOwnerName() const = 0;

protected:
    ~PartOwner() = default;
};

struct Joint {
    REFLECTED(Joint)

    Ref<Part> part;
    float strength = 1;
    std::vector<Joint> below = {};
    std::shared_ptr<Joint> counterpart = {};
    TRANSIENT int bends = -1;
};

class Machine : public Component, public PartOwner
{
    REFLECTED_OBJECT(Machine)

public:
    std::string GetOwnerName() const override { return GetName(); }
    CALLABLE Transform& Follow(SceneObject* target)
    {
        self = target;
        return self->GetTransform();
    }

    float speed = 1;
    std::string motto;
    Ref<SceneObject> self;
    Ref<Machine> neighbour;
    std::vector<Ref<Part>> parts;
    Joint joint;
    std::shared_ptr<Joint> spare;
    std::shared_ptr<const Joint> pattern;
    TRANSIENT int runs = 0;
    Event<void()> onRun;
};

class Part : public Component
{
    REFLECTED_OBJECT(Part)

public:
    Ref<PartOwner> owner;
    int size = 0;
    std::string name; ///< its own, beside that of its scene object
};
