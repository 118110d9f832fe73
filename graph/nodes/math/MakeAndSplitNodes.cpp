// Nodes that put values together from their parts, and those that take them apart.
#include "engine/SceneObject.h"
#include "engine/Transform.h"
#include "engine/input/Input.h"
#include "engine/physics/Contact.h"
#include "graph/runtime/Calculation.h"
#include "graph/runtime/Wrapper.h"

namespace Zub
{

namespace
{

// Puts vectors, quaternions and colours together from numbers, and takes these, touches, contact
// points and engine objects apart. For plain values, Calculation makes a node from a function: its
// parameters are the inputs, and its result, or each element of the tuple it returns, is an
// output. Engine objects go through SplitObject instead, where each output has a getter of its
// own. The functions above the table serve as such getters or splitters where a member alone
// doesn't give what the output needs.
constexpr ConnectorText coordinates[] = {{"X", "X", "x"}, {"Y", "Y", "y"}, {"Z", "Z", "z"}, {"W", "W", "w"}};

// The order of the tuple must be that of the connector texts in the table: finger, phase,
// position, delta position, delta time. Position and delta position have the same type, so the
// compiler wouldn't notice if they were swapped.
std::tuple<std::int32_t, TouchPhase, Vector3, Vector3, float> SplitTouch(const Touch& touch)
{
    // Only x and y are taken from the touch, though the outputs are of type Vector3.
    return {
        touch.fingerId, touch.phase, {touch.position.x, touch.position.y}, {touch.deltaPosition.x, touch.deltaPosition.y}, touch.deltaTime};
}

// Ordered like the texts NOR, OCO, POC, SEP and TCO. The two vectors share a type, and so do the
// two colliders, so a swap would compile and mix up the outputs without a word.
std::tuple<Vector3, Collider*, Vector3, float, Collider*> SplitContactPoint(const ContactPoint& contact)
{
    return {contact.normal, contact.otherCollider, contact.point, contact.separation, contact.thisCollider};
}

/// In degrees. What is almost a whole turn counts as almost none, so that rounding doesn't make 0 jump to 360.
Vector3 GetEuler(const Quaternion& rotation)
{
    // 359.995 becomes about -0.005, while 359.99 is below the limit and stays. Results can
    // therefore be slightly negative, and code that uses them must not count on a range that
    // starts at 0.
    const auto settle = [](float angle) { return angle > 359.99426f ? angle - 360 : angle; };
    const Vector3 angles = rotation.GetEuler();
    // Each axis is settled on its own, so (359.995, 90, 0) becomes about (-0.005, 90, 0).
    return {settle(angles.x), settle(angles.y), settle(angles.z)};
}
// Goes through GetEuler above, so that the Transform node settles its angles just as the
// Quaternion node does.
Vector3 GetLocalEuler(const Transform& transform)
{
    return GetEuler(transform.GetLocalRotation());
}
// The same for the world rotation; without the shared function, the LE and WE outputs could differ
// near a whole turn even for an object without a parent.
Vector3 GetWorldEuler(const Transform& transform)
{
    return GetEuler(transform.GetRotation());
}
// The cast narrows the size to the 32-bit integer that the graph nodes use for counts and indices.
std::int32_t GetChildCount(const Transform& transform)
{
    return static_cast<std::int32_t>(transform.GetChildren().size());
}
// Builds a new list of Refs, so one that was handed out earlier doesn't grow or shrink when the
// hierarchy changes later.
std::vector<Ref<Transform>> GetChildren(const Transform& transform)
{
    return {transform.GetChildren().begin(), transform.GetChildren().end()};
}

// TypeOf returns a pointer that is dereferenced here while the program starts, so each of these
// types must be known to reflection by then. Refs and arrays are listed as types of their own,
// apart from what they hold.
const GraphHelper::WireType types[] = {
    GraphHelper::WireType(*reflect::TypeOf<Ref<Collider>>()),
    GraphHelper::WireType(*reflect::TypeOf<Ref<Rigidbody>>()),
    GraphHelper::WireType(*reflect::TypeOf<Array<Touch>>()),
    GraphHelper::WireType(*reflect::TypeOf<Array<ContactPoint>>()),
};

// Texts are matched to parameters and tuple elements by position, so a new part needs its text at
// the same place. Vector2 and Vector3 pick the first two or three entries of coordinates, since
// there must be one text for each parameter. Make/Quaternion passes its four numbers on without
// normalising them here, so a caller who needs a rotation must supply a unit quaternion.
// Split/Quaternion adds settled Euler angles as a fifth output. The short names, such as "TRN",
// are what connections in graph data refer to, so they must stay as they are, like the node names.
const NodeType nodes[] = {
    Calculation("GraphNodeMakeVector2", "Make/Vector2", [](float x, float y) { return Vector2{x, y}; }, {coordinates[0], coordinates[1]},
                {{"OUT", "Vector2", "New Value"}}),
    Calculation("GraphNodeMakeVector3", "Make/Vector3", [](float x, float y, float z) { return Vector3{x, y, z}; },
                {coordinates[0], coordinates[1], coordinates[2]}, {{"OUT", "Vector3", "New Value"}}),
    Calculation("GraphNodeMakeVector4", "Make/Vector4", [](float x, float y, float z, float w) { return Vector4{x, y, z, w}; }, coordinates,
                {{"OUT", "Vector4", "New Value"}}),
    Calculation("GraphNodeMakeQuaternion", "Make/Quaternion", [](float x, float y, float z, float w) { return Quaternion{x, y, z, w}; },
                coordinates, {{"OUT", "Quaternion", "New Value"}}),
    Calculation("GraphNodeMakeColor", "Make/Color", [](float r, float g, float b, float a) { return Color{r, g, b, a}; },
                {{"R", "R", "r"}, {"G", "G", "g"}, {"B", "B", "b"}, {"A", "A", "a"}}, {{"OUT", "Color", "New Value"}}),

    Calculation("GraphNodeSplitVector2", "Split/Vector2", [](Vector2 v) { return std::tuple(v.x, v.y); },
                {{"IN", "Vector2", "Value to Split"}}, {{"X", "X", "Vector2.x"}, {"Y", "Y", "Vector2.y"}}),
    Calculation("GraphNodeSplitVector3", "Split/Vector3", [](Vector3 v) { return std::tuple(v.x, v.y, v.z); },
                {{"IN", "Vector3", "Value to Split"}}, {{"X", "X", "Vector3.x"}, {"Y", "Y", "Vector3.y"}, {"Z", "Z", "Vector3.z"}}),
    Calculation("GraphNodeSplitVector4", "Split/Vector4", [](Vector4 v) { return std::tuple(v.x, v.y, v.z, v.w); },
                {{"IN", "Vector4", "Value to Split"}},
                {{"X", "X", "Vector4.x"}, {"Y", "Y", "Vector4.y"}, {"Z", "Z", "Vector4.z"}, {"W", "W", "Vector4.w"}}),
    Calculation("GraphNodeSplitQuaternion", "Split/Quaternion", [](Quaternion q) { return std::tuple(q.x, q.y, q.z, q.w, GetEuler(q)); },
                {{"IN", "Quaternion", "Value to Split"}},
                {{"X", "X", "Quaternion.x"},
                 {"Y", "Y", "Quaternion.y"},
                 {"Z", "Z", "Quaternion.z"},
                 {"W", "W", "Quaternion.w"},
                 {"EU", "Euler Angles", "Euler Angles"}}),
    Calculation("GraphNodeSplitColor", "Split/Color", [](Color c) { return std::tuple(c.r, c.g, c.b, c.a); },
                {{"IN", "Color", "Value to Split"}},
                {{"R", "R", "Color.r"}, {"G", "G", "Color.g"}, {"B", "B", "Color.b"}, {"A", "A", "Color.a"}}),
    Calculation("GraphNodeSplitTouch", "Split/Touch", SplitTouch, {{"IN", "Touch", "Value to Split"}},
                {{"TFI", "Finger ID", "Finger ID"},
                 {"TPH", "Phase", "Phase"},
                 {"TPO", "Position", "Position"},
                 {"TDP", "Delta Position", "Delta Position"},
                 {"TDT", "Delta Time", "Delta Time"}}),
    Calculation("GraphNodeSplitContactPoint", "Split/ContactPoint", SplitContactPoint, {{"IN", "ContactPoint", "Value to Split"}},
                {{"NOR", "Normal", "Normal of the Contact Point"},
                 {"OCO", "Other Collider", "Other Collider"},
                 {"POC", "Point Of Contact", "Point Of Contact"},
                 {"SEP", "Separation", "The Distance Between The colliders at the Contact Point"},
                 {"TCO", "This Collider", "This Collider"}}),

    SplitObject<SceneObject>("GraphNodeSplitGameObject", "Split/GameObject",
                             {Of<&SceneObject::GetTransform>("TRN", "Transform", "Transform"),
                              Of<&SceneObject::IsActive>("ACH", "Active In Hierarchy", "Active In Hierarchy"),
                              Of<&SceneObject::IsActiveSelf>("ACS", "Active Self", "Local Active State")}),
    SplitObject<Transform>(
        "GraphNodeSplitTransform", "Split/Transform",
        {Of<&Transform::GetParent>("PAR", "Parent", "Parent Transform"), Of<GetChildCount>("CC", "Child Count", "Child Count"),
         Of<GetChildren>("CL", "Children", "Children"), Of<&Transform::GetLocalPosition>("LP", "Local Position", "Local Position"),
         Of<&Transform::GetLocalRotation>("LR", "Local Rotation", "Local Rotation"), Of<GetLocalEuler>("LE", "Local Euler", "Local Euler"),
         Of<&Transform::GetLocalScale>("LS", "Local Scale", "Local Scale"),
         Of<&Transform::GetPosition>("WP", "World Position", "World Position"),
         Of<&Transform::GetRotation>("WR", "World Rotation", "World Rotation"), Of<GetWorldEuler>("WE", "World Euler", "World Euler"),
         Of<&Transform::GetWorldScale>("WS", "World Scale", "World Scale")}),
    SplitObject<Collider>("GraphNodeSplitCollider", "Split/Collider",
                          {Of<&Collider::GetAttachedRigidbody>("ARB", "Rigidbody", "Attached Rigidbody"),
                           Of<&Collider::GetBounds>("BOU", "Bounds", "Bounding Volume Of Collider (World Space)"),
                           Of<&Collider::GetContactOffset>("COF", "Contact Offset", "Contact Offset"),
                           Of<&Collider::IsEnabled>("ENA", "Enabled", "Enabled Colliders Will Collide With Other Colliders"),
                           Of<&Collider::GetIsTrigger>("ITR", "Is Trigger", "Is This Collider a Trigger")}),
    SplitObject<Rigidbody>(
        "GraphNodeSplitRigidbody", "Split/Rigidbody",
        {Of<&Rigidbody::GetPosition>("POS", "Position", "Position"), Of<&Rigidbody::GetRotation>("ROT", "Rotation", "Rotation"),
         Of<&Rigidbody::GetVelocity>("VEL", "Velocity", "Velocity"),
         Of<&Rigidbody::GetAngularVelocity>("ANG", "Ang. Velocity", "Angular Velocity"),
         Of<&Rigidbody::GetDetectCollisions>("DTC", "Detect Collisions", "Detect Collisions"),
         Of<&Rigidbody::GetFreezeRotation>("FZR", "Freeze Rotation", "Freeze Rotation"),
         Of<&Rigidbody::GetIsKinematic>("KIN", "Is Kinematic", "Is Kinematic"), Of<&Rigidbody::GetMass>("MAS", "Mass", "Mass"),
         Of<&Rigidbody::GetUseGravity>("GRV", "Use Gravity", "Use Gravity")}),
};

} // namespace

} // namespace Zub
