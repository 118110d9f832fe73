// What others see of a brain's figure.
#include "ai/body/BrainBody.h"
#include "ai/brain/AIBrain.h"
#include "content/game/GameAsset.h"
#include "world/characters/CharacterManager.h"
#include "world/characters/CharacterSkinDefinition.h"
#include "world/characters/CharacterSkinInstance.h"

namespace
{

/// What a skin says about itself behind that word, such as "cat=". Empty if it says nothing.
std::string FindFlag(const CharacterSkinInstance* skin, std::string_view word)
{
    // A missing skin, or a fid without a definition, leaves flags empty, so the caller gets the
    // same empty string as for a skin that lacks the word.
    const auto definition = skin ? CharacterManager::Instance()->SkinDefinition(skin->fid) : nullptr;
    const std::vector<std::string> flags = definition ? definition->UserFlagsFiltered(word, true) : std::vector<std::string>();
    if (flags.empty())
        return {};
    // The first match counts and later ones are ignored. "cat=brute" becomes "brute". The filter
    // has to return flags that contain the word, because erase throws if find returns npos.
    std::string flag = flags.front();
    return flag.erase(flag.find(word), word.size());
}

} // namespace

CharacterSkinInstance* AIBrain::GetSkin() const
{
    // The skin that StartUpBody stored comes first. Without it the children are searched on each
    // call, and the result isn't stored.
    return body->skin ? body->skin.Get() : GetSceneObject().GetComponentInChildren<CharacterSkinInstance>(true);
}

bool AIBrain::SetRender(bool show, bool forced)
{
    // With forced, the figure is told again even if the flag already matches, as ForgetBody needs
    // it. The result says whether the state was applied, and is true even without a figure.
    if (show == body->isRendering && !forced)
        return false;
    if (auto* figure = GetSceneObject().GetComponentInChildren<IGameAssetInstance>(true))
        figure->Show(show);
    body->isRendering = show;
    return true;
}

bool AIBrain::IsRendering() const
{
    return body->isRendering;
}

void AIBrain::Flash()
{
    if (CharacterSkinInstance* skin = GetSkin()) {
        skin->flashColor = Color::white;
        skin->ShowFlash(true);
    }
}

void AIBrain::SetSkinUpdateOffscreen(bool update)
{
    if (auto* figure = GetSceneObject().GetComponentInChildren<IGameAssetInstance>(true))
        figure->SetSkinUpdateOffscreen(update);
}

void AIBrain::SetSkinBounds(const Bounds& bounds)
{
    if (auto* figure = GetSceneObject().GetComponentInChildren<IGameAssetInstance>(true))
        figure->SetSkinBounds(bounds);
}

const std::vector<Ref<Material>>& AIBrain::GetSkinMaterials()
{
    // Static, so that the returned reference stays valid after the call.
    static const std::vector<Ref<Material>> none;
    auto* figure = GetSceneObject().GetComponentInChildren<IGameAssetInstance>(true);
    return figure ? figure->Materials() : none;
}

const std::string& AIBrain::EnemyTypeID() const
{
    // Looked up once in a life: the answer stays until ForgetBody resets body, even if the skin
    // changes meanwhile.
    if (!body->enemyTypeID) {
        std::string type = FindFlag(GetSkin(), "cat=");
        body->enemyTypeID = type.empty() ? "default" : std::move(type);
    }
    return *body->enemyTypeID;
}

const std::string& AIBrain::EnemyTypeAudioSuffix() const
{
    // An empty suffix is an answer, too. The optional tells it from "not asked yet", so a skin
    // without the flag isn't searched again.
    if (!body->enemyAudioSuffix)
        body->enemyAudioSuffix = FindFlag(GetSkin(), "audio=");
    return *body->enemyAudioSuffix;
}

bool AIBrain::IsFemale() const
{
    const CharacterSkinInstance* skin = GetSkin();
    const auto definition = skin ? CharacterManager::Instance()->SkinDefinition(skin->fid) : nullptr;
    return definition && definition->IsFemale();
}
