/*
 * Hits the target first, then makes it attack the caster while ReadyToShellUp is active, and
 * finally incapacitates it.
 */
namespace KalnBattle;

/// <summary>Provokes the target into striking the caster's shell. The target can't act for a while afterwards.</summary>
public sealed class ProvokingSnapAbility() : ADeprecatedActiveAbility(TargetingOptions.KalnNormalAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        // The effect is switched on just for the forced attack and off again afterwards.
        var provocation = DSL.ActivateEffect(DSL.Owner, EffectType.ReadyToShellUp)
            & DSL.UseNormalAttack(DSL.Target, DSL.Caster, AbilityType, options: new() { SkipEndTurnFlag = true })
            & DSL.DeactivateEffect(DSL.Owner, EffectType.ReadyToShellUp)
            & DSL.AddEffect(EffectType.Incapacitated, AbilityStateReference, DSL.Target, 2);
        // The provocation is dropped if either unit died or the target no longer stands on its
        // original tiles.
        return DSL.AttackWithAttackDamage(DSL.Caster, DSL.Target, MinMaxDamage(abilityState), AbilityType)
            & DSL.If(
                DSL.IsAlive(DSL.Caster) & DSL.IsAlive(DSL.Target) & DSL.AreEqual(DSL.Tiles(DSL.Target), (ITargetsSelector)DSL.TargetTiles), provocation);
    }
}
