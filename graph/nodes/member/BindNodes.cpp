/*
 * Hands the value at an input on to an output unchanged, with one node type for each kind of
 * value. The template Bind does the copying, while its base class calls AlwaysProcess() on
 * construction, so each instance has that setting without asking for it. The table at the end
 * makes the template into nodes.
 */
#include "graph/nodes/member/BindNodes.h"

#include "engine/SceneObject.h"
#include "engine/physics/Rigidbody.h"
#include "ui/framework/element/UIElement.h"

namespace Zub
{

namespace
{

template<class T>
class Bind final : public GraphNodeGeneralBindBase
{
    void Process() override { output = input.Get(); }

    // Both connectors are labelled after T, so a new type in the table needs a FriendlyName.
    Input<T> input{"IN", GraphHelper::FriendlyName<T>()};
    Output<T> output{"OUT", GraphHelper::FriendlyName<T>()};
};

const NodeType nodes[] = {
    Node<Bind<bool>>("GraphNodeGeneralBindBool", "Bind/Bool"),
    Node<Bind<std::int32_t>>("GraphNodeGeneralBindInt", "Bind/Int"),
    Node<Bind<float>>("GraphNodeGeneralBindFloat", "Bind/Float"),
    Node<Bind<Text>>("GraphNodeGeneralBindString", "Bind/String"),
    Node<Bind<Vector2>>("GraphNodeGeneralBindVector2", "Bind/Vector2"),
    Node<Bind<Vector3>>("GraphNodeGeneralBindVector3", "Bind/Vector3"),
    Node<Bind<Vector4>>("GraphNodeGeneralBindVector4", "Bind/Vector4"),
    Node<Bind<Color>>("GraphNodeGeneralBindColour", "Bind/Colour"),
    Node<Bind<Quaternion>>("GraphNodeGeneralBindQuaternion", "Bind/Quaternion"),
    Node<Bind<Ref<Transform>>>("GraphNodeGeneralBindTransform", "Bind/Transform"),
    Node<Bind<Ref<SceneObject>>>("GraphNodeGeneralBindGameObject", "Bind/GameObject"),
    Node<Bind<Ref<Component>>>("GraphNodeGeneralBindComponent", "Bind/Component"),
    Node<Bind<Ref<Rigidbody>>>("GraphNodeGeneralBindRigidbody", "Bind/Rigidbody"),
    Node<Bind<Ref<UIElement>>>("GraphNodeGeneralBindUIElement", "Bind/UIElement"),
};

} // namespace

} // namespace Zub
