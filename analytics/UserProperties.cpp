#include "analytics/UserProperties.h"

#include "engine/Log.h"

namespace
{

std::vector<UserPropertySource::Fill>& GetSources()
{
    static std::vector<UserPropertySource::Fill> sources;
    return sources;
}

} // namespace

UserPropertySource::UserPropertySource(Fill fill)
{
    GetSources().push_back(fill);
}

void UserPropertySource::AskAll(UserProperties& user)
{
    for (const Fill fill : GetSources()) {
        try {
            fill(user);
        } catch (const std::exception&) {
            Log::Exception("UserPropertySource");
        }
    }
}

#include "analytics/UserProperties.described.h"
