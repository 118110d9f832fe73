// Nodes that compare two values, and those that combine what comes of it.
#include "graph/runtime/Calculation.h"
#include "graph/runtime/Graph.h"

namespace Zub
{

namespace
{

// Offers comparisons and boolean operators as graph nodes. The plain comparisons are functions
// without state, which Calculation turns into nodes with the connector texts in sides and result.
// Node classes do what such a function can't: Presence looks into a boxed object, Relations keeps
// one ordering per step and answers six outputs from it, and Logic hands its inputs over unread,
// so that the combining function decides which of them are read. The table at the end lists them
// all.
constexpr ConnectorText sides[] = {{"INA", "LHS", "Left Hand Side Value"}, {"INB", "RHS", "Right Hand Side Value"}};
constexpr ConnectorText result[] = {{"OUTA", "Result", "Comparision Result"}};

// Compare is a functor such as std::equal_to<>, so one template serves floats and integers. Floats
// follow the usual rules: NaN == NaN is false and NaN != NaN is true, unlike in Relations below.
template<class Compare, class T>
bool Is(T a, T b)
{
    return Compare()(a, b);
}

// Negates AreEqual instead of comparing on its own, so the two string nodes can't contradict each
// other, whatever AreEqual makes of a null text.
bool AreDifferent(const Text& a, const Text& b)
{
    return !AreEqual(a, b);
}

/// A destroyed object counts as none.
template<bool isWanted>
class Presence final : public GraphNode
{
    void Process() override
    {
        const reflect::Value value = object.Get();
        // An empty value has no type, so this is tested before the type is dereferenced. The data
        // is then boxed again, and the object counts as there only if the new box still has a
        // type.
        const bool isThere = value.GetType() && GraphHelper::Box(*value.GetType(), value.Data()).GetType();
        // With isWanted false this answers "is null": nothing there gives false == false, hence
        // true.
        isSo = isThere == isWanted;
    }

    Input<reflect::Value> object{"INA", "Object", "Left Hand Side Value"};
    Input<reflect::Value> unused{"INB", "RHS", "Right Hand Side Value"};
    Output<bool> isSo{"OUTA", "Result", "Comparision Result"};
};

/// All relations at once, also for those who wait for one to come true: the sides are compared anew in each step. What isn't a number
/// equals itself here, and comes before all numbers.
template<class T>
class Relations final : public GraphNode
{
public:
    void Initialise() override
    {
        GraphNode::Initialise();
        // Otherwise an ordering from before the restart would be reused if the step count happened
        // to be the same.
        comparedInStep.reset();
    }

private:
    // The first output asked in a step compares, the others reuse that ordering. With 3 and 5 it
    // is less, so LT, LTE and NEQ are true and the other three false.
    template<auto isWanted>
    bool Is()
    {
        const std::uint32_t step = GetGraph().GetStepCount();
        // An empty optional differs from every step, so the first question compares. The step is
        // stored before the inputs are read: a question that comes back meanwhile gets the
        // previous ordering instead of recursing without end.
        if (std::exchange(comparedInStep, step) != step) // Also while it reads: its wires may lead back to it.
            order = Compare(left, right);
        return isWanted(order);
    }
    static std::weak_ordering Compare(T a, T b)
    {
        // Only NaN differs from itself, so for integers both are true and the branch below is not
        // taken.
        const bool isANumber = a == a;
        const bool isBNumber = b == b;
        // false orders before true, so NaN against 1 gives less, 1 against NaN greater, and NaN
        // against NaN equal.
        if (!isANumber || !isBNumber)
            return isANumber <=> isBNumber;
        return a < b ? std::weak_ordering::less : a > b ? std::weak_ordering::greater : std::weak_ordering::equivalent;
    }

    Input<T> left{sides[0]};
    Input<T> right{sides[1]};
    LiveOutput<bool> isEqual{"EQ", "LHS == RHS", "", Ask<&Relations::Is<std::is_eq>>};
    LiveOutput<bool> isDifferent{"NEQ", "LHS != RHS", "", Ask<&Relations::Is<std::is_neq>>};
    LiveOutput<bool> isGreater{"GT", "LHS > RHS", "", Ask<&Relations::Is<std::is_gt>>};
    LiveOutput<bool> isNotLess{"GTE", "LHS >= RHS", "", Ask<&Relations::Is<std::is_gteq>>};
    LiveOutput<bool> isLess{"LT", "LHS < RHS", "", Ask<&Relations::Is<std::is_lt>>};
    LiveOutput<bool> isNotGreater{"LTE", "LHS <= RHS", "", Ask<&Relations::Is<std::is_lteq>>};
    // Belongs to the step in comparedInStep. A question that comes back during the very first
    // comparison sees this initial value.
    std::weak_ordering order = std::weak_ordering::equivalent;
    std::optional<std::uint32_t> comparedInStep;
};

/// Reads an input only if it matters, since others may have to work for it.
template<bool (*combine)(const Input<bool>& a, const Input<bool>& b)>
class Logic final : public GraphNode
{
    // Passes the connectors, not their values: a read happens only where combine asks for one.
    void Process() override { combined = combine(a, b); }

    Input<bool> a{"INA", "A", "A"};
    Input<bool> b{"INB", "B", "B"};
    Output<bool> combined{"R", "Result", "Result"};
};

// If a is false, b is not read.
bool And(const Input<bool>& a, const Input<bool>& b)
{
    return a && b;
}
// If a is true, b is not read.
bool Or(const Input<bool>& a, const Input<bool>& b)
{
    return a || b;
}
// The result depends on both sides, so both are read. Get() makes this a comparison of the values.
bool Xor(const Input<bool>& a, const Input<bool>& b)
{
    return a.Get() != b.Get();
}
// Takes b only to fit the signature that Logic expects, and never reads it.
bool Not(const Input<bool>& a, const Input<bool>& /*b*/)
{
    return !a;
}

// Graph data refers to a node by its first string, so changing one would cut off the graphs that
// use it.
const NodeType nodes[] = {
    Calculation("GraphNodeComparisonEQFloat", "Comparison/Equal <float>", Is<std::equal_to<>, float>, sides, result),
    Calculation("GraphNodeComparisonEQInt", "Comparison/Equal <int>", Is<std::equal_to<>, std::int32_t>, sides, result),
    Calculation("GraphNodeComparisonEQString", "Comparison/Equal <string>", AreEqual, sides, result),
    Calculation("GraphNodeComparisonNEQFloat", "Comparison/NotEqual <float>", Is<std::not_equal_to<>, float>, sides, result),
    Calculation("GraphNodeComparisonNEQInt", "Comparison/NotEqual <int>", Is<std::not_equal_to<>, std::int32_t>, sides, result),
    Calculation("GraphNodeComparisonNEQString", "Comparison/NotEqual <string>", AreDifferent, sides, result),
    Calculation("GraphNodeComparisonGTFloat", "Comparison/GreaterThan <float>", Is<std::greater<>, float>, sides, result),
    Calculation("GraphNodeComparisonGTInt", "Comparison/GreaterThan <int>", Is<std::greater<>, std::int32_t>, sides, result),
    Calculation("GraphNodeComparisonGTEFloat", "Comparison/GreaterThanOrEqual <float>", Is<std::greater_equal<>, float>, sides, result),
    Calculation("GraphNodeComparisonGTEInt", "Comparison/GreaterThanOrEqual <int>", Is<std::greater_equal<>, std::int32_t>, sides, result),
    Calculation("GraphNodeComparisonLTFloat", "Comparison/LessThan <float>", Is<std::less<>, float>, sides, result),
    Calculation("GraphNodeComparisonLTInt", "Comparison/LessThan <int>", Is<std::less<>, std::int32_t>, sides, result),
    Calculation("GraphNodeComparisonLTEFloat", "Comparison/LessThanOrEqual <float>", Is<std::less_equal<>, float>, sides, result),
    Calculation("GraphNodeComparisonLTEInt", "Comparison/LessThanOrEqual <int>", Is<std::less_equal<>, std::int32_t>, sides, result),
    Node<Presence<false>>("GraphNodeComparisonIsNull", "Comparison/IsNull <object>"),
    Node<Presence<true>>("GraphNodeComparisonNotNull", "Comparison/NotNull <object>"),
    Node<Relations<std::int32_t>>("GraphNodeComparisonMultiInt", "Comparison/Multi <int>"),
    Node<Relations<float>>("GraphNodeComparisonMultiFloat", "Comparison/Multi <float>"),

    Node<Logic<And>>("GraphNodeLogicAnd", "Logic/AND"),
    Node<Logic<Or>>("GraphNodeLogicOr", "Logic/OR"),
    Node<Logic<Xor>>("GraphNodeLogicXor", "Logic/XOR"),
    Node<Logic<Not>>("GraphNodeLogicNot", "Logic/NOT"),
};

} // namespace

} // namespace Zub
