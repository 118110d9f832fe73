/*
 * Throws cases from a weapon and moves them by its own small simulation of velocity, gravity and
 * spin. spawnShell fills the slots in turn, and EachFrame lets what is in them fly until its
 * lifetime is over. EachFrame also measures how fast the weapon moves, which the next case takes
 * along.
 */
#include "world/weapons/looks/EjectedRounds.h"

#include "engine/Time.h"
#include "engine/World.h"

/// A case must not use up random numbers, by which the next shot flies.
Vector3 EjectedRounds::Vary(Vector3 dispersion)
{
    static constexpr std::array factors{0.7f, 0.05f, 0.2f, 0.1f, 1.f,  0.5f, 0.4f,  0.45f, 0.75f, 0.65f,
                                        0.2f, 0.95f, 0.6f, 0.5f, 0.3f, 0.9f, 0.55f, 0.85f, 1.f};
    // Six are drawn for each case, first for its spin: with the default values the first one gets
    // 10 + 0.7 * 40 = 38, 100 + 0.05 * 200 = 110 and 0 + 0.2 * 10 = 2 degrees per second.
    const auto next = [&] { return factors[std::exchange(randIndex, (randIndex + 1) % factors.size())]; };
    const float x = next(), y = next(), z = next();
    return {x * dispersion.x, y * dispersion.y, z * dispersion.z};
}

void EjectedRounds::WhenEnabled()
{
    // Otherwise the first frame would take the whole way since it was last enabled for velocity.
    weaponPosition = GetTransform().GetPosition();
    weaponVelocity = {};
}

void EjectedRounds::spawnShell()
{
    if (!shellObject)
        return;
    cases.resize(static_cast<std::size_t>(std::max(numberOfShells, 1)));
    // After a full round the index stands one past the last slot, and wraps to the oldest case.
    shellIndex %= cases.size();
    Case& thrown = cases[shellIndex++];
    const Transform& port = GetTransform();
    thrown.age = 0;
    thrown.rotation = rotationVector + Vary(rotDispertion);
    // A case taken back in flight keeps its model; only an empty slot needs a new one.
    if (!thrown.shellModel)
        thrown.shellModel = &World::Instantiate(*shellObject);
    thrown.shellModel->GetTransform().SetPosition(port.GetPosition());
    thrown.shellModel->GetTransform().SetRotation(port.GetRotation());
    thrown.direction = port.GetRotation() * (directionVector + Vary(dirDispertion)) + weaponVelocity;
}

void EjectedRounds::EachFrame()
{
    // Taken even while time stands still, so that a move during a pause does not count as velocity
    // afterwards.
    const Vector3 before = std::exchange(weaponPosition, GetTransform().GetPosition());
    if (Time::delta <= 0) // The game stands still, and so do they.
        return;
    weaponVelocity = (weaponPosition - before) / Time::delta;
    for (Case& flying : cases) {
        if (!flying.shellModel)
            continue;
        flying.age += Time::delta;
        if (flying.age > lifetime) {
            World::Destroy(std::exchange(flying.shellModel, nullptr));
            continue;
        }
        Transform& moved = flying.shellModel->GetTransform();
        flying.direction += gravity * Time::delta;
        moved.SetPosition(moved.GetPosition() + flying.direction * Time::delta);
        // Multiplied from the right, so that it spins around its own axes.
        moved.SetRotation(moved.GetRotation() * Quaternion::Euler(flying.rotation * Time::delta));
    }
}

void EjectedRounds::WhenDisabled()
{
    for (Case& flying : cases) // Nobody moves them any more.
        World::Destroy(flying.shellModel);
    cases.clear();
}

#include "world/weapons/looks/EjectedRounds.described.h"
