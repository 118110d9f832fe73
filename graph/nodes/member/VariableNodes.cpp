// Nodes that stand for variables of the graph. Those of the same name and type share one.
#include "graph/runtime/Graph.h"
#include "graph/runtime/Variable.h"

namespace Zub
{

namespace
{

// Keeps no value of its own. The default of its value connector is redirected to the variable
// manager of the graph, where the name and T select the entry, so nodes that agree in both see
// each other's changes.
template<class T>
class VariableNode final : public GraphNodeVariableBase
{
public:
    VariableNode()
    {
        AlwaysProcess(); // Another node of the variable may have set it.
        // Setting the name is what registers the variable, so a node takes part in sharing only
        // from then on.
        variableName.WhenDefaultIsSet<&VariableNode::VariableChanged>();
        // Reading or writing the default now goes through the two functions below, which is why
        // the connector is flagged not to save a default itself.
        value.template RedirectDefault<&VariableNode::ValueSet, &VariableNode::ValueGet>();
    }
    // Brings the output up to date with the shared value at each processing.
    void Process() override { reference->SetValue(ValueGet()); }

private:
    // The old name is given up before the new one is taken. Both calls name T, because variables
    // are kept by type as well as by name.
    void VariableChanged(const Text& oldName, const Text& newName)
    {
        GraphVariableManager& variables = GetGraph().GetVariableManager();
        variables.DeRegister<T>(oldName);
        variables.Register<T>(newName);
    }
    // The name is read at each call, so after a renaming both functions work on the new variable.
    void ValueSet(const T& newValue) { GetGraph().GetVariableManager().template Set<T>(variableName, newValue); }
    T ValueGet() { return GetGraph().GetVariableManager().template Get<T>(variableName); }

    // The input and the output share the identifier "VAL"; they are told apart by their direction.
    Input<T> value{"VAL", "Value", "Value", T{}, ConnectorFlags::DoNotSaveDefaultValue};
    VariableOutput<T> reference{"VAL", "Value", "Value", Tell<&VariableNode::ValueSet>};
};

using reflect::Value;

// One entry for each type a variable can have. A single string is a Text, which can be absent,
// while the elements of a string array are plain std::string.
const NodeType nodes[] = {
    Node<VariableNode<bool>>("GraphNodeVariableBool", "Variable/Bool"),
    Node<VariableNode<std::int32_t>>("GraphNodeVariableInt", "Variable/Int"),
    Node<VariableNode<float>>("GraphNodeVariableFloat", "Variable/Float"),
    Node<VariableNode<Vector2>>("GraphNodeVariableVector2", "Variable/Vector2"),
    Node<VariableNode<Vector3>>("GraphNodeVariableVector3", "Variable/Vector3"),
    Node<VariableNode<Vector4>>("GraphNodeVariableVector4", "Variable/Vector4"),
    Node<VariableNode<Color>>("GraphNodeVariableColour", "Variable/Color"),
    Node<VariableNode<Text>>("GraphNodeVariableString", "Variable/String"),
    Node<VariableNode<Ref<Object>>>("GraphNodeVariableObject", "Variable/VantorEngine.Object"),
    Node<VariableNode<Value>>("GraphNodeVariableSystemObject", "Variable/System.Object"),
    Node<VariableNode<Array<bool>>>("GraphNodeVariableArrayBool", "Variable/Array/Bool"),
    Node<VariableNode<Array<std::int32_t>>>("GraphNodeVariableArrayInt", "Variable/Array/Int"),
    Node<VariableNode<Array<float>>>("GraphNodeVariableArrayFloat", "Variable/Array/Float"),
    Node<VariableNode<Array<Vector2>>>("GraphNodeVariableArrayVector2", "Variable/Array/Vector2"),
    Node<VariableNode<Array<Vector3>>>("GraphNodeVariableArrayVector3", "Variable/Array/Vector3"),
    Node<VariableNode<Array<Vector4>>>("GraphNodeVariableArrayVector4", "Variable/Array/Vector4"),
    Node<VariableNode<Array<std::string>>>("GraphNodeVariableArrayString", "Variable/Array/String"),
    Node<VariableNode<Array<Color>>>("GraphNodeVariableArrayColour", "Variable/Array/Color"),
    Node<VariableNode<Array<Ref<Object>>>>("GraphNodeVariableArrayObject", "Variable/Array/VantorEngine.Object"),
    Node<VariableNode<Array<Value>>>("GraphNodeVariableArraySystemObject", "Variable/Array/System.Object"),
};

} // namespace

} // namespace Zub
