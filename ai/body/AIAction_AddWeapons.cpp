// Actions that arm a figure.
#include "ai/brain/AIBrain.h"
#include "ai/character/BrainOverrides.h"
#include "cards/WeaponCatalogue.h"
#include "cards/loadouts/EquippedSkins.h"
#include "content/GameAssetManager.h"
#include "core/Helper.h"
#include "engine/Log.h"
#include "engine/World.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "missions/MatchServices.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionInstance.h"
#include "world/characters/CharController.h"
#include "world/weapons/WeaponControllerDualWield.h"
#include "world/weapons/WeaponStats.h"
#include "world/weapons/models/MetaWeaponRoot.h"
#include "world/weapons/models/WeaponFactory.h"

namespace
{

// An empty ID counts as bare hands too. Just these two spellings of the word match: "Unarmed"
// would be taken for a weapon.
bool IsUnarmed(std::string_view weaponID)
{
    return weaponID.empty() || weaponID == "UNARMED" || weaponID == "unarmed";
}

/// What all that arm a figure have in common. No text names it.
class AIAction_AddWeapons : public AIAction
{
    REFLECTED_OBJECT(AIAction_AddWeapons)

public:
    // The weapons belong to the figure and this action keeps no list of them, so the figure has to
    // destroy them. Nothing happens without one.
    void OnPoolObjectDestroy() override
    {
        if (CharController* figure = OwnerBrain().OwnerChar())
            figure->DestroyWeapons();
    }

protected:
    using WeaponIDKey = SMk_Spawn::WeaponIDKey;

    // Without a marker the list is empty, so callers needn't tell a missing marker from one
    // without weapons.
    std::vector<WeaponIDKey> GetWeaponsOfMarker() const
    {
        const std::shared_ptr<SMk_Spawn> spawn = OwnerBrain().MarkUpSpawner();
        return spawn ? spawn->GetWeaponIDKeys() : std::vector<WeaponIDKey>();
    }
    /// Of two that belong together, both. Nothing happens if its model isn't loaded, or if the figure has it from an earlier behaviour.
    void Add(const WeaponIDKey& weapon, std::string_view projectileID, Layers layer)
    {
        // The figure isn't checked here: whoever calls this must have made sure that there is one,
        // as both LateInit paths do.
        if (OwnerBrain().OwnerChar()->GetWeapon(weapon.weaponID))
            return;
        if (weapon.assetKey.empty()) { // A text may name what doesn't exist.
            Log::Error(fmt::format("{} can't have the weapon {}: there is none.", OwnerBrain().GetName(), weapon.weaponID));
            return;
        }
        const auto factory = GameAssetManager::Instance()->GetAssetFactory(weapon.assetKey, GameAssetManager::assetContextGameSessionAll);
        // If the factory or the model is missing, it ends before any stats are made or broadcast.
        const IGameAssetInstance* model = factory ? factory->Instantiate() : nullptr;
        if (!model)
            return;
        const std::shared_ptr<WeaponStats> stats = WeaponStats::FromProfileWeapon(weapon.weaponID, projectileID);
        // The message goes out before dualWieldID is read and before Hold passes the stats on as
        // const.
        if (OwnerBrain().replicaKey.Valid())
            MatchServices::conditionWeapon->Broadcast("conditionWeapon", *stats);
        const bool isPair = !stats->dualWieldID.empty();
        // This has to come before Hold, whose result is cast to a WeaponControllerDualWield below.
        // Just the first model is converted; the second is taken as a plain WeaponController.
        if (isPair)
            WeaponFactory::ConvertToDualWield(*model);
        auto* first = CastTo<WeaponControllerDualWield>(Hold(*model, stats, layer, false));
        // The other half is a further instance from the same factory and shares the stats of the
        // first. If it can't be made, the first stays in its hand without a partner.
        const IGameAssetInstance* other = isPair ? factory->Instantiate() : nullptr;
        WeaponController* second = other ? Hold(*other, stats, layer, true) : nullptr;
        if (first && second)
            first->SetAltWeapon(second, stats->dualWieldAltFire);
    }
    // Call this after the weapons are added: SetAnimController asks for the weapon in hand to find
    // the name of the animation set, so an earlier call would choose without it.
    void Finish()
    {
        OwnerBrain().OwnerChar()->SetWeaponSwitchEnabled(OwnerBrain().overrides->canWeaponSwitch);
        OwnerBrain().SetAnimController();
    }

private:
    /// Another player's weapon comes with its skin, and so does one that a menu shows. Enemies have none.
    std::string GetSkin(const WeaponController& weapon, const std::string& weaponID) const
    {
        // The equipped skin counts just for a weapon of owner type Player whose ID wasn't
        // overridden. In all other cases it is the skin ID of the overrides, whatever that holds.
        const BrainOverrides& overrides = *OwnerBrain().overrides;
        const bool isOwn = weapon.ownerType == WeaponOwner::Player && overrides.weaponID.empty();
        return isOwn ? GetEquippedWeaponSkinForWeapon(weaponID) : overrides.weaponSkinID;
    }
    // Gives the model to the figure and sets up the weapon on it. The result is null if the figure
    // takes no weapon from this model, and Add then leaves out the pairing.
    WeaponController* Hold(const IGameAssetInstance& model, const std::shared_ptr<const WeaponStats>& stats, Layers layer, bool leftHand)
    {
        WeaponController* weapon = OwnerBrain().OwnerChar()->AddWeapon(&model.GetRoot(), leftHand);
        if (weapon) {
            weapon->SetWeaponStats(stats);
            if (weapon->ownerType == WeaponOwner::Player)
                weapon->InstantiateOverlays();
            // The skin is loaded in a task of its own, so the weapon is already in hand and Hold
            // has gone on before it shows. The skin is looked up by baseID, not by the ID under
            // which the weapon was added.
            if (auto* root = model.GetRoot().GetComponentInChildren<MetaWeaponRoot>(true))
                World::StartTask(root->LoadAndShowWeaponSkinAsync(GetSkin(*weapon, stats->baseID)));
        }
        // This comes after InstantiateOverlays, and outside the check, so that a model without a
        // controller gets its layer as well.
        Helper::SetLayer(model.GetRoot(), layer, true);
        return weapon;
    }
};
DESCRIBE(AIAction_AddWeapons, AIAction){};

/// The one of its text, or else the first of its marker.
class AIAction_AddWeaponsEnemy final : public AIAction_AddWeapons
{
    REFLECTED_OBJECT(AIAction_AddWeaponsEnemy)

public:
    void LateInit() override
    {
        if (!OwnerBrain().OwnerChar())
            return;
        const std::vector<WeaponIDKey> weapons = GetWeaponsOfMarker();
        // An empty list gives an empty key, which counts as unarmed below unless the overrides
        // name a weapon.
        WeaponIDKey weapon = weapons.empty() ? WeaponIDKey() : weapons.front();
        const BrainOverrides& overrides = *OwnerBrain().overrides;
        if (!overrides.weaponID.empty()) {
            weapon.weaponID = overrides.weaponID;
            if (!overrides.weaponKey.empty())
                weapon.ownerID = overrides.weaponKey;
            // The asset key must be built anew, or the figure would get the marker's model under
            // the new ID. If the marker has weapon A of owner X and the overrides name just B, the
            // key is made from B and X.
            weapon.assetKey = WeaponFactory::EncodeAssetKey(weapon.weaponID, weapon.ownerID);
        }
        // Checked after the overrides, so that "UNARMED" there also disarms an enemy whose marker
        // has a weapon.
        if (IsUnarmed(weapon.weaponID))
            return;
        Add(weapon, "", Layers::Default);
        Finish();
    }
};
DESCRIBE(AIAction_AddWeaponsEnemy, AIAction_AddWeapons){};

/// All of its marker, up to one that stands for bare hands.
class AIAction_AddWeaponsPlayer : public AIAction_AddWeapons
{
    REFLECTED_OBJECT(AIAction_AddWeaponsPlayer)

public:
    void LateInit() override { CreatePlayerWeapons(Layers::Weapon); }

protected:
    void CreatePlayerWeapons(Layers layer)
    {
        CharController* figure = OwnerBrain().OwnerChar();
        if (!figure)
            return;
        const MissionInstance* mission = MissionManager::Current();
        const std::string& bulletSkin = OwnerBrain().overrides->bulletSkinID;
        // A bullet skin of the overrides goes before the equipped one. The equipped one depends on
        // the mission's type, which is empty while no mission runs.
        const std::string projectile = bulletSkin.empty() ? GetEquippedBulletSkinProjectileID(mission ? mission->MissionType() : "")
                                                          : GetBulletSkinProjectileIDFromFriendlyID(bulletSkin);
        for (const WeaponIDKey& weapon : GetWeaponsOfMarker()) {
            if (IsUnarmed(weapon.weaponID))
                return;
            Add(weapon, projectile, layer);
        }
        // The first weapon must be in hand before Finish, which picks the animations by the weapon
        // that is held.
        figure->SetCurrentWeapon(0);
        Finish();
    }
};
DESCRIBE(AIAction_AddWeaponsPlayer, AIAction_AddWeapons){};

/// The same for a figure that stands for another player.
class AIAction_AddWeaponsReplica final : public AIAction_AddWeaponsPlayer
{
    REFLECTED_OBJECT(AIAction_AddWeaponsReplica)

public:
    void LateInit() override
    {
        CreatePlayerWeapons(Layers::CharHitZone);
        // This replaces the controller that Finish chose by weapon: the raw call takes the name of
        // the set as it stands. If that name is empty or finds nothing, the earlier choice stays.
        OwnerBrain().SetAnimController_Raw(OwnerBrain().overrides->animSet);
    }
};
DESCRIBE(AIAction_AddWeaponsReplica, AIAction_AddWeaponsPlayer){};

const AIActionRegistration<AIAction_AddWeaponsEnemy> enemy("addweapon_enemy");
const AIActionRegistration<AIAction_AddWeaponsPlayer> player("addweapon_player");
const AIActionRegistration<AIAction_AddWeaponsReplica> replica("addweapon_replica");

} // namespace
