// PushMessages.h: messages that the server sends to devices, also while the game doesn't run.
#pragma once

#include <map>
#include <memory>
#include <string>

#include "engine/GlobalState.h"

/// The system's service for them. Nobody implements it here, so there are none.
class IPushMessages
{
public:
    virtual ~IPushMessages() = default;

    /// From now on they come. The system may ask the player for his permission first. Later calls do nothing.
    virtual void Start() = 0;
    /// By which the server finds this device. Empty until the service has given one.
    virtual std::string GetToken() const = 0;

    /// The device gets what is sent to a topic. Before Start these three are kept until then.
    virtual void Subscribe(const std::string& topic) = 0;
    virtual void Unsubscribe(const std::string& topic) = 0;
    virtual void SetUserProperty(const std::string& name, bool value) = 0;

    /// The service calls this with the data that came with a message.
    static void Receive(const std::map<std::string, std::string>& data);

    /// Null if the system has none, or as long as the server's settings switch them off.
    static IPushMessages* Find();
    static inline Global<std::shared_ptr<IPushMessages>> service;
};
