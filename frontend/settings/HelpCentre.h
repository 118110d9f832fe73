// HelpCentre.h: the web page on which players ask our support for help.
#pragma once

#include <string>

/// It tells who the player is and what he has, so that he needn't. Empty if the server names none.
std::string GetHelpCentreAddress();
