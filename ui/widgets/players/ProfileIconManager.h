// ProfileIconManager.h: small pictures of players, taken of the figures that they play.
//
//     ProfileIconManager::Instance()->AddRequest(codex);
//     ... in each frame, until it is there:
//     if (Texture* icon = ProfileIconManager::Instance()->GetProfileIcon(codex))
#pragma once

#include <vector>

#include "core/IGameFlow.h"
#include "core/Singletons.h"
#include "engine/Map.h"
#include "player/CardStore.h"

class Camera;
class CardCatalogue;
class Texture;
class Texture2D;
struct MetaCard;
struct SquadCardDefinition;

/// Where figures are taken. Stands in a template of the menus, on an object that is only active meanwhile.
class ProfileIconRig final : public MonoSingleton<ProfileIconRig>
{
    REFLECTED_OBJECT(ProfileIconRig)

public:
    Ref<SceneObject> characterContent; ///< the figure stands below it
    Ref<Camera> camera;

    /// Has the size of an icon.
    Texture2D& TakePicture(SceneObject& figure) const;
};

/// An icon goes by its codex, which travels with the player's scores: bits 0 to 7 are the slot of his own figure in the squad, bits 8 to 15
/// that of his partner.
class ProfileIconManager final : public MonoSingletonAuto<ProfileIconManager>, public IGameFlow
{
    REFLECTED_OBJECT(ProfileIconManager)

public:
    static constexpr int captureSize = 256; ///< the width and height of an icon in pixels
    static constexpr std::size_t maxCacheSize = 50;

    static std::int64_t BuildCodex(int player, int partner);
    /// Of this player's own squad. The card, which names the two figures that he has chosen, may be null.
    static std::int64_t BuildCodex(const MetaCard* equipmentCard);
    /// Of any player, by his squad.
    static std::int64_t BuildCodex(const MetaCard* equipmentCard, const SharedCards& squadCards, const CardCatalogue& catalogue);

    /// The skins of the player's figure, or of his partner. Empty if nobody has that slot.
    static std::vector<std::string> BuildSkinPartListArray(std::int64_t codex, bool forPlayer);
    /// The same with "+" between them.
    static std::string BuildSkinPartList(std::int64_t codex, bool forPlayer);
    // Null if there is none
    static const SquadCardDefinition* GetSquadDef_Player(std::int64_t codex, const CardCatalogue& catalogue);
    static const SquadCardDefinition* GetSquadDef_Partner(std::int64_t codex, const CardCatalogue& catalogue);
    /// Somebody else stands in for a slot that nobody has.
    static const SquadCardDefinition* GetSquadDef(const CardCatalogue& catalogue, int squadSlotIndex);

    /// Icons are made one after the other, where there is a ProfileIconRig. One that can't be made is tried once until Reset.
    void AddRequest(std::int64_t codex);
    /// Null while there is none. Those that nobody has asked for the longest end first.
    Texture* GetProfileIcon(std::int64_t codex);
    /// Forgets all icons and requests.
    void Reset();

    void OnBootComplete(int /*bootCount*/) override { Reset(); }
    void EachFrame() override;

private:
    struct CacheItem {
        Ref<Texture2D> texture;
        int lastUse = 0; ///< a later one has a higher number
    };

    Task<> Capture(std::int64_t codex);
    void AddToCache(std::int64_t codex, Texture2D& texture);

    TRANSIENT std::vector<std::int64_t> requestList; ///< the oldest first
    TRANSIENT Map<std::int64_t, CacheItem> cache;
    TRANSIENT Set<std::int64_t> failed; ///< of which no picture can be made, so that nobody tries it in each frame
    int uses = 0;
    int resets = 0; ///< by which a capture knows that nobody waits for it any more
    bool inCapture = false;
};
