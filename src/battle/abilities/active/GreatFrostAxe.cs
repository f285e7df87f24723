/*
 * Lays ice on the target's tiles and on those next to them, and strikes only if the target is
 * alive.
 */
namespace KalnBattle;

/// <summary>Freezes the ground around the target.</summary>
public sealed class GreatFrostAxeAbility() : AActiveAbility(TargetingOptions.BremMeleeAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// The ability may go on after the target has died, because the ice needs just the target's
    /// tiles.
    /// </summary>
    protected override TargetingOptions? GetTargetingOptionsForContinue() =>
        new TargetingOptions(TargetingOptions.BremMeleeAttackOptions, TargetingRule.AllowDeadTarget);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        DSL.AddEffect(EffectType.Ice, AbilityStateReference, DSL.Owner, DSL.AdjacentTiles(DSL.TargetTiles) + DSL.TargetTiles)
        & DSL.If(DSL.IsAlive(DSL.Target), Strike(DSL.Target, MinMaxDamage(abilityState))),
        entities);
}
