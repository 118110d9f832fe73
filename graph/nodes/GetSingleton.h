// GetSingleton.h: a type of nodes for each class of which there is one object.
//
//     Node<GetSingleton<FriendManager>>("GraphNodeGetFriendManager", "Get/FriendManager")
#pragma once

#include "graph/runtime/GraphNode.h"

namespace Zub
{

/// T derives from MonoSingletonAuto. Whoever reads the object makes it, if there is none yet.
template<class T>
class GetSingleton final : public GraphNode
{
    void Process() override { instance = T::Instance(); }

    Output<Ref<T>> instance{"S", "Instance", "Instance"};
};

} // namespace Zub
