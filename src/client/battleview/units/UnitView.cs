/*
 * Turns one hit reported by the battle into what the player sees on a unit that isn't a machine.
 * The tags of the step first trigger the critical and block effects, then give the new health,
 * armor, shield and member count, whose difference from the shown values is the loss. Losses are
 * added to queued totals for the flyouts, while the battle feel and the hit or death animation use
 * the losses of this hit alone. The order matters: losses are taken before the shown values are
 * updated, and whether the unit is downed is asked afterwards.
 */
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>The view of a unit that is no machine.</summary>
public class UnitView(
    KalnUnitViewPool unitViewPool, IUnitModel? unitModel, Camera gameCamera, GameViewSetup gameViewSetup, SoundPlayer soundPlayer, Effects effects,
    float outlineMultiplier, IStateMachineActions actions, IConfirmationCheckmark confirmationCheckmark, IWidgetPool widgetPool, IKalnGameViews views,
    IMatchView matchView, bool isBoss, EntityId parentId, bool isPvpEnemyUnit)
    : AUnitView(
        unitViewPool, unitModel, gameCamera, gameViewSetup, soundPlayer, effects, outlineMultiplier, actions, confirmationCheckmark, widgetPool, views,
        matchView, isBoss, parentId, isPvpEnemyUnit)
{
    protected override bool HasHealthBar => true;
    public override bool IsDowned() => Health == 0;

    protected override void GetHitInternal(StepMessage step, bool queueUpdate, bool isLastHitFromThisAttack, Vector3? attackerPosition)
    {
        var tags = step.Tags;
        // A missing tag reads as 0, so a flag holds only if the step carries it with exactly 1.
        bool Is(TagKey key) => tags.GetValueOrDefault(key) == 1;
        if (Is(TagKey.Attack_DidCrit))
        {
            _actions.FlyoutCriticalAttack(Transform.Position);
            _effects.CriticalAttack();
        }
        if (Is(TagKey.Attack_DidBlock))
        {
            _effects.BlockedAttack(Transform.Position, _unitType.OverrideBlockVisual);
            PlayBlockAnimation(attackerPosition, tags.TryGetValue(TagKey.Attacker_Id, out var attacker) ? _views.GetUnitView((EntityId)attacker) : null);
        }

        // A hit must not raise the shown values.
        var health = Math.Min(Health, Latest(step, TagKey.UnitStats_RemainingHealth, Health));
        var armor = Math.Min(Armor, Latest(step, TagKey.UnitStats_RemainingArmor, Armor));
        var shield = Math.Min(Shield, Latest(step, TagKey.UnitStats_RemainingShield, Shield));
        // Without the tag the count stays as it is; with 3 alive, a reported 5 also leaves 3.
        var members = Math.Min(AliveMembers, tags.GetValueOrDefault(TagKey.UnitStats_NumberOfMembers, AliveMembers));
        var (healthLost, armorLost, shieldLost) = (Health - health, Armor - armor, Shield - shield);
        // Added, not assigned, because hits with queueUpdate leave their losses here until a later
        // flush. The two flags below likewise stay set once one queued hit was blocked or evaded.
        _queuedHpDamage += healthLost;
        _queuedArmorDamage += armorLost;
        _queuedShieldDamage += shieldLost;
        _queuedWasBlocked |= Is(TagKey.Attack_DidBlock);
        _queuedWasEvaded |= Is(TagKey.Attack_DidEvade);
        UpdateRemainingHealth(health);
        UpdateRemainingArmor(armor);
        UpdateRemainingShield(shield);
        UpdateAliveMembers(members);
        if (!queueUpdate) DequeueFlyouts();

        // A captive would turn its weapons through the bars.
        if (attackerPosition is { } position && !_preventOnHitRotation && PooledView is not { IsCaptive: true } && !GetVisualNoRotationOnHit() && !Traits.Contains(UnitTrait.Steppable)
            && _unitModel?.GetLootRewards() is not { Count: > 0 }) LookAt(position);
        // Runs over a copy, so a callback may add or remove callbacks without breaking the loop.
        foreach (var callback in _onHit.ToArray()) callback(this, attackerPosition);
        // Held needs a loss of shield alone. A hit without any loss goes to Struck with strength
        // 0; 10 shield and 5 health lost of 100 initial health give 0.15. The minimum of 1
        // prevents a division by zero.
        if (shieldLost > 0 && healthLost + armorLost == 0) BattleFeel.Held(this, attackerPosition);
        else BattleFeel.Struck(this, (healthLost + armorLost + shieldLost) / (float)Math.Max(1, InitialHealth), attackerPosition, Is(TagKey.Attack_DidCrit) || IsDowned(), Is(TagKey.Attack_DidBlock));
        BattleFeel.ShowModifiers(_views, this, tags.TryGetValue(TagKey.Attacker_Id, out var striker) ? _views.GetUnitView((EntityId)striker) : null, step);
        PlayHitOrDeath(
            healthLost > 0 || armorLost > 0, shieldLost > 0, Is(TagKey.Attack_WasOverkill), Is(TagKey.Attack_WasMemberKilled), isLastHitFromThisAttack,
            tags.GetValueOrDefault(TagKey.UnitStats_NumberOfMembers_Change));
    }
}
