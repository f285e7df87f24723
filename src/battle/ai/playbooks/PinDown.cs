
/*
 * Gives each eligible target the same utility of 1, so the choice of targets rests on the filter.
 */
namespace KalnBattle.AI;

/// <summary>Pins down any target that can still move.</summary>
public sealed class PinDownPlaybook() : Playbook<PinDownAbility>(ActiveAbilityType.PinDown)
{
    /// <summary>
    /// The block effect counts even while inactive, so a target that already carries it is not
    /// chosen again.
    /// </summary>
    protected override bool ShouldEvaluateTarget(IEntity target) =>
        base.ShouldEvaluateTarget(target) && !target.HasTrait(UnitTrait.Impervious) && target.GetStat(StatType.Movement, StatPart.Current) != 0
        && !target.HasEffect(State, EffectType.PinDown_BlockMovement, onlyActive: false);

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, static _ => 1);
}
