// MatchConditions.h: bends shots and weapons to the rules of the match that is open.
#pragma once

class AIBrain;
class PlayerController;
struct AttackerWeaponPreFireEvent;

/// From now on, whoever asks MatchServices hears them.
void ConditionMatches();
/// Before the player's figure fires: where only the head counts, nothing else kills.
void ConditionWeaponPreFireEvent(AttackerWeaponPreFireEvent& shot, const AIBrain& shooter);
/// His weapon no longer drifts.
void HoldStill(PlayerController& player);
