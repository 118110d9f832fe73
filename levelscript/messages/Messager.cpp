#include "levelscript/messages/Messager.h"

void Messager::MessageSend(std::string_view /*message*/, SceneObject* /*source*/) {}

#include "levelscript/messages/Messager.described.h"
