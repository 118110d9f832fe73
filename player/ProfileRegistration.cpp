/*
 * Two tables that constructors fill: handlers by message kind, which Handle looks up for a line,
 * and resets, which ResetAll calls in the order of their registration.
 */
#include "player/ProfileRegistration.h"

namespace
{

std::multimap<MetaMessageResponseID, ResponseRegistration::Handler>& GetHandlers()
{
    // Built at the first call, since a static variable in another module may register before this
    // module's own statics are set up.
    static std::multimap<MetaMessageResponseID, ResponseRegistration::Handler> handlers;
    return handlers;
}

std::vector<ProfileResetRegistration::Reset>& GetResets()
{
    static std::vector<ProfileResetRegistration::Reset> resets;
    return resets;
}

} // namespace

ResponseRegistration::ResponseRegistration(MetaMessageResponseID kind, Handler handler)
{
    GetHandlers().emplace(kind, handler);
}

void ResponseRegistration::Handle(MetaMessageResponseID kind, const JsonValue& line)
{
    // A kind that nobody registered gives an empty range; handlers of the same kind run in the
    // order they were added.
    const auto [first, last] = GetHandlers().equal_range(kind);
    for (auto handler = first; handler != last; ++handler)
        handler->second(line);
}

ProfileResetRegistration::ProfileResetRegistration(Reset reset)
{
    GetResets().push_back(reset);
}

void ProfileResetRegistration::ResetAll()
{
    for (const Reset reset : GetResets())
        reset();
}
