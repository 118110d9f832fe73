// SMk_Message.h: what happens at one marker when another one is sent a message.
#pragma once

#include "levelscript/markers/SMk_Base.h"

/// Binds the commands of a text to a pair of markers.
class SMk_Message final : public SMk_Base
{
    REFLECTED_OBJECT(SMk_Message)

public:
    enum class MessageType : std::int32_t { Notify = 0, Awake = 1, Sleep = 2, Reset = 3, Message = 4 };

    /// Finds the markers by their names, and connects them.
    void PrepFromLoad() override;
    /// Connects the two markers. Nothing if one is missing.
    void AddMessager();

    std::string fromMarkupName; ///< the marker that hears the message
    std::string toMarkupName;   ///< the marker to which the commands speak
    MessageType messageType = MessageType::Notify;
    int group = 0;             ///< see ScenarioData::groupNames; -1 for the first play only, -2 for later ones
    std::string messageParams; ///< "ON:STARTUP->3->TIMELINE:Open"

    TRANSIENT Ref<MarkUp> fromMarkup;
    TRANSIENT Ref<MarkUp> toMarkup;
    TRANSIENT bool autoAddedMessage = false; ///< it is in no file
};
