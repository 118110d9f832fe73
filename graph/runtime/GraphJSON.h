// GraphJSON.h: graphs as text that people write.
//
//     {"nodes": [
//         {"id": 1, "t": "GraphNodeEventListener", "d": [{"iC": "EV", "v": "Open"}], "c": [{"oC": "EX", "tID": 2, "tC": "EX"}]},
//         {"id": 2, "t": "GraphNodeSetTransform", "d": [{"iC": "IN", "v": "0"}]}],
//      "variables": [{"n": "Speed", "v": 0.5}]}
//
// A node has a type, what its inputs read without a wire ("d"), and wires from its outputs to the inputs of others ("c"). Vectors, colours
// and lists are written "1, 0.5, 0", an ease event "Open, 0.5", an enumerator by name, an object as its number in the list of objects.
#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

class Object;

namespace Zub
{

class Graph;

namespace GraphJSON
{

/// A graph without a controller, not initialised yet. Null for an empty text. What doesn't fit is 0 or nothing, and names that don't exist
/// are skipped; a text that is no such JSON throws a JsonError. Who wants to know what was wrong gets a line for each mistake:
/// "node 3 (GraphNodeFlowYield): there is no input TIME"
std::shared_ptr<Graph> ConstructGraphFromJSON(std::string_view json, std::span<Object* const> objects = {},
                                              std::vector<std::string>* mistakes = nullptr);

} // namespace GraphJSON

} // namespace Zub
