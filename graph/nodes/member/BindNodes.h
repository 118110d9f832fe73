// BindNodes.h: nodes that pass a value on, or hold one for many readers.
#pragma once

#include "graph/runtime/GraphNode.h"

namespace Zub
{

/// What its readers get is always what it reads just then. A thread takes the value along instead of the node.
class GraphNodeGeneralBindBase : public GraphNode
{
protected:
    GraphNodeGeneralBindBase() { AlwaysProcess(); }
};

} // namespace Zub
