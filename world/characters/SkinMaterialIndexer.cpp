/*
 * Translates a skin's material number into a place on the renderer by comparing names. The first
 * query builds the table from the renderer's present materials and asks the proxy's stored names
 * where those don't match. Later queries just look the number up.
 */
#include "world/characters/SkinMaterialIndexer.h"

#include "engine/graphics/Material.h"
#include "engine/graphics/Renderer.h"
#include "world/characters/FigureObjects.h"

namespace
{

/// Or -1.
int FindPart(const std::vector<std::string>& names, std::string_view part)
{
    // The first name that contains the text wins, and case counts. An empty text matches the first
    // name.
    const auto found = std::ranges::find_if(names, [&](const std::string& name) { return name.find(part) != name.npos; });
    return found == names.end() ? -1 : static_cast<int>(found - names.begin());
}

template<class T>
T* GetFirst(const std::vector<T*>& found)
{
    return found.empty() ? nullptr : found.front();
}

} // namespace

int SkinMaterialIndexer::RemappedMaterialSlot(int slot)
{
    // The flag is set before the search, so a search without results isn't repeated.
    if (!std::exchange(knowsSlots, true))
        FindSlots();
    const auto found = remappedMaterialSlots.find(slot);
    return found == remappedMaterialSlots.end() ? slot : found->second;
}

void SkinMaterialIndexer::FindSlots()
{
    if (!myRenderer)
        myRenderer = GetFirst(FigureObjects::FindShown<Renderer>(GetSceneObject()));
    if (!myProxy)
        myProxy = GetFirst(FigureObjects::FindShown<SkinMaterialProxy>(GetSceneObject()));
    std::vector<std::string> shown;
    // A null material still adds an empty name, or the later places would shift.
    if (myRenderer)
        for (const Material* material : myRenderer->materials)
            shown.push_back(material ? material->GetName() : "");
    // With {"Body", "Head"} ordered and {"m_Head", "m_Body"} on the renderer, 0 becomes 1 and 1
    // becomes 0.
    for (std::size_t i = 0; i < orderedMaterialNames.size(); ++i) {
        int place = FindPart(shown, orderedMaterialNames[i]);
        if (place < 0 && myProxy)
            place = FindPart(myProxy->materialAssets, orderedMaterialNames[i]);
        if (place >= 0)
            remappedMaterialSlots[static_cast<int>(i)] = place;
    }
}

std::vector<std::string> SkinMaterialIndexer::VerifyProxy(const SkinMaterialProxy& proxy) const
{
    std::vector<std::string> missing;
    for (const std::string& name : orderedMaterialNames)
        if (FindPart(proxy.materialAssets, name) < 0)
            missing.push_back(name);
    return missing;
}

#include "world/characters/SkinMaterialIndexer.described.h"
