// MatchSeats.h: what players see of each other in a lobby, as the server tells it.
#pragma once

#include "pvp/lobby/MetaPvP.h"

class CardCatalogue;
struct ServerMessage;
struct ServerPlayer;

MetaPvPProfile DescribeSeat(const ServerMessage& message, const ServerPlayer& player, const CardCatalogue& catalogue);
