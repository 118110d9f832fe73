// AdvertRegistration.h: what players get for adverts. Those that bring a fixed reward stand in server/Shop.json; a feature whose advert
// does something else has a static variable, in any file of the stand-in:
//
//     const AdvertRegistration another("EventEnergy", [](ServerMessage& message) { CardRules(message).Give("commodityEventEnergy:1"); });
#pragma once

#include <string>

struct ServerMessage;

class AdvertRegistration
{
public:
    /// Called once for each that he has watched to its end. Throws a ServerRefusal if he can't have it now.
    using Pay = void (*)(ServerMessage& message);

    AdvertRegistration(const char* zone, Pay pay);
    /// False if no feature knows the zone.
    static bool PayFor(const std::string& zone, ServerMessage& message);
};
