// LeagueCard.h: in which league a player is.
#pragma once

struct ServerMessage;
struct ServerPlayer;

struct LeagueCard {
    /// Follows the trophies that he has won or lost since then. With the first message of a month he gets what his league has brought him
    /// in the last one, and begins it with fewer trophies if he has many.
    static void Keep(const ServerMessage& message, const ServerPlayer& before, ServerPlayer& player);
};
