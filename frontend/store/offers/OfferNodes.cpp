// What graphs do with offers.
#include "frontend/store/offers/ModalDialog_DynamicOffer.h"
#include "graph/runtime/GraphHelper.h"
#include "graph/runtime/GraphNode.h"

namespace Zub
{

namespace
{

/// Stands in graphs where an offer is bought. The offer's own button does it, so it only leads on.
class PurchaseDynamicOffer final : public FlowNode
{
    Next Execute(float /*timeStep*/) override { return then; }

    Input<Ref<ModalDialog_DynamicOffer>> dialog{"MD", "Dialog", "Modal dialog"};
    FlowOutput then{"EX"};
};

const GraphHelper::WireType wire(*reflect::TypeOf<Ref<ModalDialog_DynamicOffer>>());

const NodeType node = Node<PurchaseDynamicOffer>("GraphNodePurchaseDynamicOffer", "UI/Purchase <Dynamic Offer>");

} // namespace

} // namespace Zub
