/*
 * Collects the loads that static variables register before main() and runs those of one group on
 * request, sorted by where they were registered.
 */
#include "data/BootFiles.h"

namespace
{

struct Registration {
    std::string_view group;
    BootFiles::Load load;
    std::source_location place;
};

std::vector<Registration>& GetRegistrations()
{
    static std::vector<Registration> registrations; // Made by the first of them, before main() begins.
    return registrations;
}

} // namespace

// The group is kept as a view, so its text must outlive the registration.
BootFiles::BootFiles(std::string_view group, Load load, std::source_location place)
{
    GetRegistrations().push_back({group, std::move(load), place});
}

void BootFiles::Request(std::string_view group, IDataFileProvider& provider)
{
    // Points into the list of registrations, so no load may register another: the list could move.
    std::vector<const Registration*> found;
    for (const Registration& registration : GetRegistrations())
        if (registration.group == group)
            found.push_back(&registration);
    // Static variables of different sources are made in no fixed order. The string_view compares
    // the file names as text, not as addresses.
    std::ranges::stable_sort(found, {}, [](const Registration* registration) {
        return std::pair(std::string_view(registration->place.file_name()), registration->place.line());
    });
    for (const Registration* registration : found)
        registration->load(provider);
}
