/*
 * Keeps the cartels of the latest overview response and hands them out by reference or pointer.
 * Each response replaces the whole list and a profile reset empties it, so what was handed out
 * holds only until then.
 */
#include "frontend/cartels/CartelOverviews.h"

#include "engine/GlobalState.h"
#include "player/ProfileRegistration.h"

namespace
{

Global<std::vector<MetaCartel>> overviews;

const ResponseRegistration overviewLine(MetaMessageResponseID::ResponseCartelOverview,
                                        [](const JsonValue& line) { overviews = line["Cartels"].As<std::vector<MetaCartel>>(); });
const ProfileResetRegistration forget([] { overviews->clear(); });

} // namespace

const std::vector<MetaCartel>& GetCartelOverviews()
{
    return *overviews;
}

const MetaCartel* FindCartelOverview(const MetaID& cartel)
{
    const auto found = std::ranges::find(*overviews, cartel, &MetaCartel::internalID);
    return found == overviews->end() ? nullptr : &*found;
}
