/*
 * Builds the three power-ups and keeps the rules that they share about their use, their cost and
 * their start and end. OnUse asks IsRefused first and then sets used, while Consume asks for a
 * card to be taken, gives the button its time and calls the button's OnStart. Supercharge and slow
 * motion call Consume within OnUse, but the scanner leaves that to AIAction_AttackerGadget. The
 * flag started lets an effect begin once and end once. OnStop and Reset clear both flags, and
 * until then another use is refused.
 */
#include "world/player/PowerUp.h"

#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainManager.h"
#include "cards/StatDisplay.h"
#include "cards/buffs/BuffManager.h"
#include "engine/Log.h"
#include "engine/sound/Sound.h"
#include "flow/LessonServices.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionInstance.h"
#include "player/CardRequests.h"
#include "player/ProfileManager.h"
#include "timeline/GameTimeManager.h"
#include "tuning/MetaConsts.h"
#include "ui/hud/EnemyTagManager.h"
#include "ui/hud/GameHUDManager.h"
#include "world/player/PlayerController.h"
#include "world/player/controls/ControlAssignment.h"
#include "world/weapons/WeaponController.h"

namespace
{

// PowerUp keeps only a reference to its Facts, and the callback in Consume a view of the
// commodity, so these must outlive both. As constants of the namespace they do.
constexpr PowerUp::Facts scanner{.type = PowerUpType::Scanner,
                                 .commodity = "commodityScanner",
                                 .displayName = "TX_POWERUP_Scanner",
                                 .timeBarIcon = "HUD_CPU_Scanner",
                                 .control = Controls::PowerupSC,
                                 .lesson = "scanner",
                                 .hudEvent = "OnScanner"};
constexpr PowerUp::Facts supercharge{.type = PowerUpType::Supercharge,
                                     .commodity = "commoditySupercharge",
                                     .displayName = "TX_POWERUP_Supercharge",
                                     .timeBarIcon = "HUD_CPU_Supercharge",
                                     .control = Controls::PowerupSU,
                                     .lesson = "supercharge",
                                     .hudEvent = "OnSupercharge"};
constexpr PowerUp::Facts slowMotion{.type = PowerUpType::SlowMo,
                                    .commodity = "commoditySlowMo",
                                    .displayName = "TX_POWERUP_SlowMo",
                                    .timeBarIcon = "HUD_CPU_SlowMo",
                                    .control = Controls::PowerupSM,
                                    .lesson = "slowMo",
                                    .hudEvent = "OnSlowMo"};

// The HUD gets the same hudEvent that IsRefused asks about, so the use that a pausing lesson waits
// for is let through and then reported.
void Announce(const PowerUp::Facts& facts)
{
    Sound::Play("Hud/Select");
    GameHUDManager::Instance()->ProcessEvent(facts.hudEvent);
}

// GetGadgetPowerupType compares with the same ids. If they differed, the gadget in his hand would
// no longer lead to its power-up.
constexpr std::string_view scannerGadget = "weaponGadgetScanner", slowMotionGadget = "weaponGadgetSlowMo";

bool HasGadget(std::string_view gadget)
{
    const PlayerController* player = PlayerController::GetActivePlayer();
    return player && player->GetWeapon(gadget);
}

/// The player first takes a gadget in his hand, which begins it: see AIAction_AttackerGadget.
class ScannerPowerUp final : public PowerUp
{
public:
    ScannerPowerUp() : PowerUp(scanner) {}

    float GetDuration() const override { return MetaConstsManager::metaConsts->powerUpScannerDuration; }
    bool HasMeans() const override { return HasGadget(scannerGadget); }

    // No card is taken here. The button stays in use without a timer until the gadget has played
    // its timeline and ActivatePowerup calls Consume. If the HUD refuses the touch, used stays
    // false and he can try again.
    bool OnUse(PowerUpButton& /*button*/) override
    {
        if (IsRefused() || !GameHUDManager::Instance()->OnTouchDetectWeapon(scannerGadget))
            return false;
        Announce(scanner);
        return used = true;
    }

    // This is repeated in each frame, so a figure that turns up while the scanner runs is found
    // too. The two tests keep it from being unmasked or tagged again each time.
    bool OnRunning() override
    {
        for (const Ref<AIBrain>& brain : std::vector(AIBrainManager::Instance()->BrainList())) { // A figure may go meanwhile.
            if (!brain)
                continue;
            if (brain->isDisguised)
                brain->RemoveDisguise();
            if (!EnemyTagManager::Instance()->IsTagged(*brain))
                EnemyTagManager::Instance()->TagEnemy(*brain);
        }
        return true;
    }

    // The button is hidden but not aborted, unlike that of slow motion.
    bool OnBreach(PowerUpButton& button) override
    {
        Hide(button);
        return true;
    }
    bool OnBreachEnd(PowerUpButton& button) override
    {
        ShowAgain(button);
        return true;
    }
};

/// His gun fires without end, faster and harder. See PlayerController for one that he takes up meanwhile.
class SuperchargePowerUp final : public PowerUp
{
public:
    SuperchargePowerUp() : PowerUp(supercharge) {}

    float GetDuration() const override { return MetaConstsManager::metaConsts->powerUpSuperchargeDuration; }
    bool HasMeans() const override
    {
        const WeaponController* weapon = GetWeapon();
        return weapon && weapon->IsGun();
    }

    bool OnUse(PowerUpButton& button) override
    {
        PlayerController* player = PlayerController::GetActivePlayer();
        const WeaponController* weapon = GetWeapon();
        // The last test refuses him while he changes weapons, when the requested one isn't yet the
        // one in his hand. A weapon implies a player, so player isn't null by then.
        if (IsRefused() || !weapon || !weapon->IsGun() || player->GetWeaponByIndex(player->requestedWeapon) != weapon)
            return false;
        Consume(button, true);
        Announce(supercharge);
        return used = true;
    }

    bool OnStart() override
    {
        // A second start gets null here and leaves, so neither weapon is supercharged twice.
        WeaponController* weapon = PowerUp::OnStart() ? GetWeapon() : nullptr;
        if (!weapon)
            return false;
        weapon->StartWeaponSupercharge();
        if (WeaponController* other = weapon->GetAltWeapon())
            other->StartWeaponSupercharge();
        PlayerController::GetActivePlayer()->UpdateHUDClipInfo();
        Sound::Play("Wpn/Supercharge_On");
        return true;
    }

    bool OnStop() override
    {
        // The weapons are reset before started is asked, so this happens even if the effect had
        // never begun. Only the sounds depend on that flag.
        if (WeaponController* weapon = GetWeapon()) {
            weapon->StopWeaponSupercharge();
            if (WeaponController* other = weapon->GetAltWeapon())
                other->StopWeaponSupercharge();
            PlayerController::GetActivePlayer()->UpdateHUDClipInfo();
        }
        if (!PowerUp::OnStop())
            return false;
        Sound::Stop("Wpn/Supercharge_On");
        Sound::Play("Wpn/Supercharge_Off");
        return true;
    }

private:
    static WeaponController* GetWeapon()
    {
        const PlayerController* player = PlayerController::GetActivePlayer();
        return player ? player->GetWeapon() : nullptr;
    }
};

/// It begins as he reaches for its gadget.
class SlowMoPowerUp final : public PowerUp
{
public:
    SlowMoPowerUp() : PowerUp(slowMotion) {}

    float GetDuration() const override
    {
        // Buffs can change this duration, whereas the other two power-ups take theirs straight
        // from the constants.
        return BuffManager::Instance()->ModifyStat(MetaConstsManager::metaConsts->powerUpSlowMoDuration, BuffManager::SlowMoDurationHash);
    }
    bool HasMeans() const override { return HasGadget(slowMotionGadget); }

    bool OnUse(PowerUpButton& button) override
    {
        PlayerController* player = PlayerController::GetActivePlayer();
        // The touch comes last because it acts on the HUD: a use that is refused for another
        // reason never gets that far.
        if (IsRefused() || (player && player->IsInBreachMode()) || !GameHUDManager::Instance()->OnTouchDetectWeapon(slowMotionGadget))
            return false;
        Announce(slowMotion);
        // The time runs from here, before the gadget is in his hand. ActivatePowerup later sees
        // the timer and takes no second card.
        Consume(button, true);
        return used = true;
    }

    bool OnStart() override
    {
        if (!PowerUp::OnStart())
            return false;
        SetSlow(true);
        Sound::Play("Hud/Slowmo_Loop");
        GameHUDManager::Instance()->AddBuffPanelIfEquipped("buffSlowMoTime", DisplayType::Percent_1DP_Trim);
        return true;
    }

    bool OnStop() override
    {
        if (!PowerUp::OnStop())
            return false;
        SetSlow(false);
        Sound::Stop("Hud/Slowmo_Loop");
        Sound::Play("Hud/Slowmo_Release");
        return true;
    }

    bool OnBreach(PowerUpButton& button) override
    {
        // Slow motion may not go on in a breach, so its use ends here, and OnUse refuses a new one
        // until the breach is over.
        button.Abort();
        Hide(button);
        return true;
    }
    bool OnBreachEnd(PowerUpButton& button) override
    {
        ShowAgain(button);
        return true;
    }

private:
    /// The world sounds as slow as it is.
    static void SetSlow(bool slow)
    {
        constexpr std::string_view music = "Group/Music";
        constexpr std::string_view effects = "Group/Sfx_Ingame";
        constexpr float fade = 0.1f; // in seconds
        // The values for false must undo each of those for true: scale, pitch and volume go back
        // to 1, and the filters open from the band between 2500 and 8000 to that between 0 and
        // 22000.
        GameTimeManager::Instance()->SetTimeScale(GameTimeManager::slowMoPowerTimeContextID,
                                                  slow ? MetaConstsManager::metaConsts->powerUpSlowMoScale : 1);
        Sound::SetPitch(music, slow ? 0.5f : 1);
        Sound::SetLowPass(music, slow ? 8000 : 22000, fade);
        Sound::SetHighPass(music, slow ? 2500 : 0, fade);
        Sound::SetVolume(effects, slow ? 0.5f : 1);
        Sound::SetPitch(effects, slow ? 0.25f : 1);
    }
};

} // namespace

std::unique_ptr<PowerUp> PowerUp::Create(PowerUpType type)
{
    switch (type) {
    case PowerUpType::Scanner:
        return std::make_unique<ScannerPowerUp>();
    case PowerUpType::Supercharge:
        return std::make_unique<SuperchargePowerUp>();
    case PowerUpType::SlowMo:
        return std::make_unique<SlowMoPowerUp>();
    // None and ArmourPiercing end up here, so the caller must expect null.
    default:
        return nullptr;
    }
}

bool PowerUp::OnStart()
{
    // The exchange returns the old value: the first call finds false and gives true, and a second
    // one gives false until OnStop or Reset.
    return !std::exchange(started, true);
}

bool PowerUp::OnStop()
{
    // Cleared even if the effect had never begun, so that an aborted use doesn't block the next
    // one.
    used = false;
    return std::exchange(started, false);
}

bool PowerUp::IsRefused() const
{
    // A use in progress is refused in any case. While a lesson pauses the game, only the power-up
    // whose hudEvent it waits for is let through.
    return used || ((*LessonServices::isLessonPausing)() && !GameHUDManager::Instance()->IsWaitingOnEvent(facts.hudEvent));
}

void PowerUp::Hide(PowerUpButton& button)
{
    // Each Hide needs its ShowAgain before the next one. A second Hide in a row would remember
    // true, and the button would stay hidden.
    wasHidden = std::exchange(button.hidden, true);
}

void PowerUp::Consume(PowerUpButton& button, bool startNow) const
{
    // The card is null for a present, and also if the player has none. Then no request is sent,
    // but the effect begins all the same.
    const SharedCard card = button.forceQuantity ? nullptr : ProfileManager::Instance()->FindCard(facts.commodity);
    if (card) // The effect doesn't wait for the answer.
        RequestConsume(card->iID, 1, Bind(&button, [commodity = facts.commodity](PowerUpButton& self, RequestHandle& request) {
                           // A refusal by the server doesn't end the effect that already runs. It
                           // only leaves the button's count as it was and the use unrecorded by
                           // the mission.
                           if (request.Acknowledge() != Outcome::Done) {
                               Log::Warning(fmt::format("The server has taken no {} for its use.", commodity));
                               return;
                           }
                           self.Refresh();
                           if (MissionInstance* mission = MissionManager::Current())
                               mission->RecordPowerupUse(commodity);
                       }));
    // The timer is what tells AIAction_AttackerGadget that the power-up has begun rather than
    // waits for its gadget.
    button.SetTimer(startNow);
    button.IncUsed();
    button.OnStart();
}
