// StagePlace.h: a part of the world for the 3D scene of one panel, as the models of all panels lie on the same layer.
#pragma once

#include <cstddef>

class SceneObject;
class Transform;

/// Nobody else has it as long as this lives.
class StagePlace
{
public:
    StagePlace();
    ~StagePlace();
    StagePlace(const StagePlace&) = delete;

    /// Keeps a scene there, as large as it was made. It lies below its panel, which the layout moves and may enlarge: so late in each
    /// frame.
    void Hold(Transform& stage) const;

private:
    std::size_t index;
};

/// Puts a weapon, or a pair, so that it turns about the middle of its body there. The second one may be null.
void PlaceWeapon(SceneObject& model, SceneObject* second, Transform& place);
