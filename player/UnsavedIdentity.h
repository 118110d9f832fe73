// UnsavedIdentity.h: what the server has given a new player, until the device has room for it.
#pragma once

struct PlayerIdentity;
enum class Outcome;

namespace UnsavedIdentity
{

/// Saves it. While that fails, such as on a full disk, it stays in memory, where PlayerIdentity::LoadUID finds it.
void Keep(const PlayerIdentity& identity);
/// Tries again. Done also if there is nothing to save.
Outcome Save();

} // namespace UnsavedIdentity
