// PlayerNaming.h: how players get their names.
//
//     buttonEditText->Show(GetPlayerNameOptions());
//     ...
//     if (co_await GiveFirstName(buttonEditText->GetText()))
#pragma once

#include <string>

#include "engine/Task.h"
#include "ui/widgets/XUITextEntry.h"

/// For the line in which a player types his.
XUITextEntry::Options GetPlayerNameOptions();
/// As any name, but not the words that stand in the empty line.
bool IsFirstNameValid(const std::string& name);

/// The first one costs nothing. Whether he has it now; if not, he has been told why.
Task<bool> GiveFirstName(std::string name);
