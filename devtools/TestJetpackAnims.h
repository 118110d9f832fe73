// TestJetpackAnims.h: the pointer steers a figure that flies with a jetpack, as if it held a stick.
#pragma once

#include <vector>

#include "engine/Component.h"
#include "engine/Math.h"

class Animator;

/// Beside the figure's animator, whose controller has the parameters "moveLR" and "moveFB", and corrects its lowest layer. Dragging over an
/// eighth of the screen moves the stick all the way.
class TestJetpackAnims final : public Component
{
    REFLECTED_OBJECT(TestJetpackAnims)

public:
    Ref<Animator> anim;     ///< null for none
    float lerpRate = 0.25f; ///< the share of the stick's way that the figure follows in each physics step
    bool slerp = false;     ///< it follows on a curve around the middle

    bool adjustPitchAndBank = true;
    Ref<Transform> rootTransform; ///< which pitches and banks
    /// In degrees. The first has the yaw, the pitch with the stick back, and the roll with the stick to the left. The other has those for
    /// the stick ahead and to the right.
    Vector3 orientation1;
    Vector3 orientation2;

    bool testLookAt = true;         ///< the chest turns to the object; otherwise it follows the pitch
    bool useVantorIKLookAt = false; ///< by the animator's own correction
    Ref<Transform> lookAtObject;
    std::vector<Ref<Transform>> correctPitchBones; ///< are kept level while the chest follows the pitch

    void WhenStarted() override;
    void EachPhysicsStep() override;
    void WhenPosed(int layer) override;

private:
    void ReadPointer();
    void LookAtObject() const;

    Vector2 vScale;   ///< from pixels to the stick
    Vector2 vDownPos; ///< where the drag began, in pixels
    bool isDragging = false;
    Vector3 vOffset;  ///< the stick, each way from -1 to 1
    Vector3 vCOffset; ///< how far the figure follows it
};
