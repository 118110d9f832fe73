// ConsentManager.h: tells the publisher's consent service what players have agreed to.
#pragma once

#include <string>

#include "engine/GlobalState.h"

/// Nobody waits for the service, and nothing is tried again. Without its address and keys in the settings nothing is sent.
class ConsentManager
{
public:
    /// Makes the player's record, which is found by his e-mail address, and notes in it what everybody agrees to.
    static void CreateDataSubject(const std::string& id, const std::string& firstname, const std::string& lastname);
    static void SetPrefCenterDefaults(const std::string& id);
    static void GetDataSubject(const std::string& id);

    /// The log tells each request's name and its status, never whom it is about.
    static inline Global<bool> loggingEnabled = true;
};
