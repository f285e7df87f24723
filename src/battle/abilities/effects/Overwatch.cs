/*
 * Makes a unit shoot automatically by filling in the hooks of RangedAutoAttackEffect: which target
 * qualifies, when the effect may be activated, how much damage counts and which attack is run.
 */
namespace KalnBattle;

/// <summary>Overwatch: the owner attacks an enemy that ends a move in range, unless that enemy infiltrates.</summary>
public sealed class Overwatch_AutoAttackEffect() : RangedAutoAttackEffect(TriggeredAbilityType.OverwatchAutoAttack)
{
    protected override AbilityTrigger AdditionalTriggers() => !DSL.HasEffect(DSL.Target, EffectType.Infiltrate);
    /// <summary>
    /// Infiltrate on the target rules out the shot, while Pinned on the owner rules out activation.
    /// </summary>
    protected override AbilityTrigger AdditionalActivateTrigger() => !DSL.HasEffect(DSL.Owner, EffectType.Pinned);
    public override TargetsSelector TargetExecuteFor() => DSL.Target;
    protected override IAmountFormula GetAutoAttackDamage(IEntity effect) => DSL.StatAmount(DSL.Owner, StatType.Attack);

    protected override AbilityBehaviour GetAttackBehaviour(IEntity effect) => DSL.UseNormalAttack(
        DSL.Owner, DSL.Target, EffectType.Overwatch_AutoAttack, EffectType.Overwatch_AutoAttack, new() { SkipEndTurnFlag = true });
}
