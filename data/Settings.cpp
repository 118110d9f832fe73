#include "data/Settings.h"

#include <simdjson.h>

#include "engine/GlobalState.h"

namespace
{

Global<std::map<std::string, std::string, std::less<>>> settings;

} // namespace

void Settings::Load(std::string_view json)
{
    std::map<std::string, std::string, std::less<>> loaded;
    simdjson::dom::parser parser;
    for (const auto& [name, value] : parser.parse(json).get_object())
        loaded.emplace(name, std::string_view(value));
    settings = std::move(loaded);
}

const std::string& Settings::Get(std::string_view name)
{
    const auto found = settings->find(name);
    if (found == settings->end())
        throw std::runtime_error(fmt::format("the setting {} is missing", name));
    return found->second;
}
