// Wires that have a number instead of a line: they begin at "From" nodes and come out at "To" nodes. Also notes for authors.
#include "engine/SceneObject.h"
#include "graph/runtime/Graph.h"
#include "graph/runtime/GraphEvents.h"
#include "ui/framework/element/UIElement.h"

namespace Zub
{

namespace
{

/// Of what travels along the wire.
template<class T>
struct Connectors {
    using In = Input<T>;
    using Out = Output<T>;
    // Used as the label of both connectors, so the two ends of a wire for one type are named
    // alike.
    static const char* GetName() { return GraphHelper::FriendlyName<T>(); }
};
// For paths and events T is only a tag that picks the connectors. They have input classes of their
// own, so Input<T> and Output<T> would not fit.
template<>
struct Connectors<FlowOutput> {
    using In = FlowInput;
    using Out = FlowOutput;
    static const char* GetName() { return "ExecutionFlow"; }
};
template<>
struct Connectors<EventOutput> {
    using In = EventInput;
    using Out = EventOutput;
    static const char* GetName() { return "EventFlow"; }
};

// What both ends share: the number, and putting themselves into the redirection manager of the
// graph under it. The ends never hold pointers to each other; they ask the manager each time they
// need the other side.
class Redirect : public GraphNode
{
protected:
    Redirect()
    {
        AlwaysProcess();
        // Only the callback is set up here. Register is still pure virtual while this constructor
        // runs, so it must not be called before the derived object exists.
        id.WhenDefaultIsSet<&Redirect::WhenIDIsSet>();
    }

    Input<std::int32_t> id{"ID", "ID", "ID"};

private:
    // Neither value is needed, as the overrides of Register take the node out and put it in again
    // as a whole.
    void WhenIDIsSet(const std::int32_t& /*old*/, const std::int32_t& /*now*/) { Register(GetGraph().GetRedirectionManager()); }
    virtual void Register(GraphNodeRedirectionManager& manager) = 0;
};

// Declared early because RedirectOut names it in a cast and as a friend, while its definition
// needs RedirectOut in turn.
template<class T>
class RedirectIn;

/// Where the wire begins.
template<class T>
class RedirectOut final : public Redirect
{
public:
    /// Paths and events follow wires, so what feeds this node gets wires of its own to what the other end feeds.
    void Connect() override
    {
        // All targets are gathered before the first connection is added. A source can itself be
        // the output of one of these ends, and its list would otherwise grow while it is being
        // walked.
        std::vector<GraphNodeInputConnectorBase*> targets;
        // Several "To" nodes may share the number, and those of another type are passed over. With
        // one source and two ends that feed 2 and 3 inputs, the source gets up to 5 connections.
        for (GraphNode* node : GetGraph().GetRedirectionManager().GetInputsLinkedToOutput(id))
            if (const auto* end = dynamic_cast<RedirectIn<T>*>(node))
                for (const auto& connection : end->output.GetConnections())
                    targets.push_back(&connection->targetInput);
        for (GraphNodeOutputConnectorBase* source : GetGraph().OutputsConnectedToInput(input, true)) {
            for (GraphNodeInputConnectorBase* target : targets) {
                // Each pair costs 1, and 1 more for every full 16 connections the source already
                // has: with 40 connections it is 1 + 40 / 16 = 3. Pairs that turn out to be
                // connected already are counted too.
                detail::Effort::spent += 1 + static_cast<int>(source->GetConnections().size() / 16);
                // Connections added before the limit was reached stay in place.
                if (!detail::Effort::IsAllowed())
                    return GetGraph().Complain(*this, "leads to too many nodes");
                // Two ends may feed the same input, and Connect may find wires from an earlier
                // call. Without this check such a target would be connected twice.
                if (!source->IsConnectedTo(*target))
                    source->AddConnection(*target, false);
            }
        }
    }

private:
    // The other end reads the input of this node directly.
    friend class RedirectIn<T>;

    void Register(GraphNodeRedirectionManager& manager) override
    {
        // Taken out before it is put in, so that the node does not stand in the manager twice when
        // its number is set again.
        manager.RemoveOutput(*this, false);
        manager.AddOutput(*this);
    }

    typename Connectors<T>::In input{"IN", Connectors<T>::GetName()};
    typename Connectors<T>::Out output{"OUT", Connectors<T>::GetName()};
};

/// Where the wire comes out.
template<class T>
class RedirectIn final : public Redirect
{
public:
    /// Whoever is wired to this node reads what feeds the other end.
    GraphNodeOutputConnectorBase* GetBoundTarget(GraphNodeOutputConnectorBase& /*output*/) override
    {
        // Resolves the numbered wire backwards: from this node to the "From" node with its number,
        // then to whatever feeds that one. Null means that there is no such node, that nothing
        // feeds it, or that the search went too far.
        const RedirectOut<T>* const beginning = FindBeginning();
        // If "From" 1 is fed by "To" 2 and "From" 2 by "To" 1, the two calls would ask each other
        // without end. The object lives until this call returns, so it covers the nested call
        // below.
        const detail::Effort effort; // Numbered wires may form a ring.
        if (!beginning || !detail::Effort::IsAllowed())
            return nullptr;
        const auto sources = GetGraph().OutputsConnectedToInput(beginning->input, true);
        // Only the first source counts, as an input reads one value. It is asked for its own bound
        // target, so a chain of several redirects ends at the output that really holds the value.
        return sources.empty() ? nullptr : sources[0]->GetNode().GetBoundTarget(*sources[0]);
    }
    /// When these inputs were wired, the other end may have had no wire yet.
    void Connect() override
    {
        // Inputs that are bound already keep their binding; only those left without one are tried
        // again.
        for (const auto& connection : output.GetConnections())
            if (!connection->targetInput.IsBound())
                connection->targetInput.Bind(output);
    }
    void Process() override
    {
        // For a T that cannot be assigned to the output, the body is not compiled at all. The
        // expression in the condition is only checked, never run.
        if constexpr (requires { output = T(); })
            if (const RedirectOut<T>* beginning = FindBeginning())
                output = beginning->input;
    }

private:
    friend class RedirectOut<T>;

    /// Null if that carries something else.
    RedirectOut<T>* FindBeginning() const
    {
        // A cast of null gives null, so an unknown number and a beginning of another type look the
        // same to callers. A "From" of floats and a "To" of integers with one number therefore do
        // not meet.
        return dynamic_cast<RedirectOut<T>*>(GetGraph().GetRedirectionManager().GetOutputLinkedToInput(id));
    }
    void Register(GraphNodeRedirectionManager& manager) override
    {
        // The same order as in RedirectOut, for the manager's list of inputs.
        manager.RemoveInput(*this, false);
        manager.AddInput(*this);
    }

    typename Connectors<T>::In input{"IN", Connectors<T>::GetName()};
    typename Connectors<T>::Out output{"OUT", Connectors<T>::GetName()};
};

/// Does nothing.
class Comment final : public GraphNode
{
    Input<Text> first{"C1", "Comment", ""};
    Input<Text> second{"C2", "Comment", ""};
    Input<Text> third{"C3", "Comment", ""};
    Input<Text> fourth{"C4", "Comment", ""};
};

// Each type needs both its "From" and its "To" here, since an end recognises only a partner made
// with the same T. A type listed once would give a wire with one end.
const NodeType nodes[] = {
    Node<RedirectOut<float>>("GraphNodeUtilityRedirectOutFloat", "Utility/Redirect/From/Float"),
    Node<RedirectIn<float>>("GraphNodeUtilityRedirectInFloat", "Utility/Redirect/To/Float"),
    Node<RedirectOut<std::int32_t>>("GraphNodeUtilityRedirectOutInt", "Utility/Redirect/From/Int"),
    Node<RedirectIn<std::int32_t>>("GraphNodeUtilityRedirectInInt", "Utility/Redirect/To/Int"),
    Node<RedirectOut<bool>>("GraphNodeUtilityRedirectOutBool", "Utility/Redirect/From/Bool"),
    Node<RedirectIn<bool>>("GraphNodeUtilityRedirectInBool", "Utility/Redirect/To/Bool"),
    Node<RedirectOut<Text>>("GraphNodeUtilityRedirectOutString", "Utility/Redirect/From/String"),
    Node<RedirectIn<Text>>("GraphNodeUtilityRedirectInString", "Utility/Redirect/To/String"),
    Node<RedirectOut<Vector2>>("GraphNodeUtilityRedirectOutVector2", "Utility/Redirect/From/Vector2"),
    Node<RedirectIn<Vector2>>("GraphNodeUtilityRedirectInVector2", "Utility/Redirect/To/Vector2"),
    Node<RedirectOut<Vector3>>("GraphNodeUtilityRedirectOutVector3", "Utility/Redirect/From/Vector3"),
    Node<RedirectIn<Vector3>>("GraphNodeUtilityRedirectInVector3", "Utility/Redirect/To/Vector3"),
    Node<RedirectOut<Vector4>>("GraphNodeUtilityRedirectOutVector4", "Utility/Redirect/From/Vector4"),
    Node<RedirectIn<Vector4>>("GraphNodeUtilityRedirectInVector4", "Utility/Redirect/To/Vector4"),
    Node<RedirectOut<Color>>("GraphNodeUtilityRedirectOutColour", "Utility/Redirect/From/Color"),
    Node<RedirectIn<Color>>("GraphNodeUtilityRedirectInColour", "Utility/Redirect/To/Color"),
    Node<RedirectOut<EventOutput>>("GraphNodeUtilityRedirectOutEvent", "Utility/Redirect/From/Event"),
    Node<RedirectIn<EventOutput>>("GraphNodeUtilityRedirectInEvent", "Utility/Redirect/To/Event"),
    Node<RedirectOut<FlowOutput>>("GraphNodeUtilityRedirectOutFlow", "Utility/Redirect/From/Execution Flow"),
    Node<RedirectIn<FlowOutput>>("GraphNodeUtilityRedirectInFlow", "Utility/Redirect/To/Execution Flow"),
    Node<RedirectOut<Ref<UIElement>>>("GraphNodeUtilityRedirectOutUIElement", "Utility/Redirect/From/UIElement"),
    Node<RedirectIn<Ref<UIElement>>>("GraphNodeUtilityRedirectInUIElement", "Utility/Redirect/To/UIElement"),
    Node<RedirectOut<Ref<Component>>>("GraphNodeUtilityRedirectOutComponent", "Utility/Redirect/From/Component"),
    Node<RedirectIn<Ref<Component>>>("GraphNodeUtilityRedirectInComponent", "Utility/Redirect/To/Component"),
    Node<RedirectOut<Ref<SceneObject>>>("GraphNodeUtilityRedirectOutGameObject", "Utility/Redirect/From/GameObject"),
    Node<RedirectIn<Ref<SceneObject>>>("GraphNodeUtilityRedirectInGameObject", "Utility/Redirect/To/GameObject"),
    Node<Comment>("GraphNodeUtilityComment", "Comment"),
};

} // namespace

} // namespace Zub
