/*
 * Holds the settings in one global map, which Load replaces as a whole and Set changes entry by
 * entry, so what was Set before a Load is gone after it.
 */
#include "data/Settings.h"

#include "engine/GlobalState.h"
#include "engine/Json.h"

namespace
{

Global<std::map<std::string, std::string>> settings;

} // namespace

void Settings::Load(const std::filesystem::path& file)
{
    settings = FromJsonFile<std::map<std::string, std::string>>(file);
}

void Settings::Set(const std::string& name, std::string value)
{
    (*settings)[name] = std::move(value);
}

bool Settings::Has(std::string_view name)
{
    return settings->contains(std::string(name));
}

// The reference leads into the map, so don't keep it across a Load.
const std::string& Settings::Get(std::string_view name)
{
    const auto found = settings->find(std::string(name));
    if (found == settings->end())
        throw std::runtime_error(fmt::format("the setting {} is missing", name));
    return found->second;
}
