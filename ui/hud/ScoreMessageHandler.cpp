#include "ui/hud/ScoreMessageHandler.h"

void ScoreMessageHandler::AddMessage(Vector3 /*position*/, Message /*message*/) {} // NOLINT(performance-unnecessary-value-param)
