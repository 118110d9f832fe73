/*
 * Loads sets of colours from JSON files and gives them to the elements that a root knows by
 * binding names. Load looks into the shared map first and otherwise awaits Read, then stores the
 * result under the name in lower case, even if it's null. Get only looks into that map, so a
 * scheme has to be loaded before Get can find it. LoadViaPromise runs Load as a task of its own,
 * and Apply recolours the bound elements of one root.
 */
#include "ui/render/UIColourScheme.h"

#include "core/StringHelper.h"
#include "data/DataFileManager.h"
#include "data/RezeZovo.h"
#include "engine/Json.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"

namespace
{

void Recolour(UIElement& element, std::span<const Color> colours)
{
    if (colours.empty())
        return;
    if (auto* border = CastTo<UIBorder>(&element)) {
        border->SetVertexColour(colours[0]);
    } else if (auto* image = CastTo<UIImage>(&element)) {
        image->SetVertexColour(colours[0]);
    } else if (auto* text = CastTo<UITextBlock>(&element)) {
        text->SetFontColour(colours[0]);
        // Colours that the entry doesn't have leave the text's own ones as they are.
        if (colours.size() > 1)
            text->SetFontSecondaryColour(colours[1]);
        if (colours.size() > 2)
            text->SetFontTertiaryColour(colours[2]);
    }
}

bool IsNone(std::string_view name)
{
    return name.empty() || StringHelper::EqualsIgnoreCase(name, "None");
}

} // namespace

void UIColourScheme::Apply(const UIRoot& root) const
{
    // Goes in the order of the file, so if two entries reach the same element, the later one wins.
    for (const Entry& entry : entries)
        for (UIElement* element : root.GetBinding(entry.binding))
            Recolour(*element, entry.colours);
}

UIColourSchemeManager::Scheme UIColourSchemeManager::Get(std::string_view scheme)
{
    const auto found = colourSchemes->find(StringHelper::ToLower(scheme));
    return found != colourSchemes->end() ? found->second : nullptr;
}

Task<UIColourSchemeManager::Scheme> UIColourSchemeManager::Load(std::string scheme)
{
    if (IsNone(scheme))
        co_return nullptr;
    const std::string key = StringHelper::ToLower(scheme);
    // A name that failed before has an entry that holds null, so it's found here and not requested
    // again.
    if (const Scheme* loaded = colourSchemes->TryGet(key))
        co_return *loaded;
    // Gets the name as the caller spelled it: "Night" is kept as "night" but read from
    // "Night.json".
    Scheme read = co_await Read(std::move(scheme));
    colourSchemes->try_emplace(key, read); // Another one that was loading at the same time may have come first.
    co_return read;
}

Task<UIColourSchemeManager::Scheme> UIColourSchemeManager::Read(std::string name)
{
    if (name.find_first_of("/\\") != name.npos) {
        Log::Warning(fmt::format("\"{}\" can't be the name of a colour scheme.", name)); // It could lead to any file.
        co_return nullptr;
    }
    const auto provider = DataFileManager::Instance()->CreateDataFileProvider(name + ".json");
    const auto text = std::make_shared<std::string>(); // It may arrive when this task was stopped.
    provider->RequestDataFile("Common/UI/ColourSchemes/" + name + ".json",
                              Bind([text](std::string content) { *text = std::move(content); }));
    const bool hasFailed = co_await provider->FinalizeAsync();
    // An empty file counts as a missing one.
    if (hasFailed || text->empty())
        co_return nullptr;
    try {
        co_return std::make_shared<const UIColourScheme>(RezeZovo::Deserialize<UIColourScheme>(*text));
    } catch (const JsonError& error) {
        Log::Error(fmt::format("The colour scheme \"{}\" can't be read: {}", name, error.what()));
        co_return nullptr;
    }
}

Zub::Promise<UIColourSchemeManager::Scheme> UIColourSchemeManager::LoadViaPromise(const std::string& scheme)
{
    const Zub::Promise<Scheme> promise;
    // The name and the promise are parameters by value, so the coroutine holds them itself.
    // Captures would belong to the lambda, which is gone when this function returns.
    const auto resolve = [](std::string name, Zub::Promise<Scheme> waiting) -> Task<> { waiting.Resolve(co_await Load(std::move(name))); };
    World::StartTask(resolve(scheme, promise));
    return promise;
}

#include "ui/render/UIColourScheme.described.h"
