
namespace KalnBattle.AI;

/// <summary>Grows with the dead, so it waits for the first.</summary>
public sealed class GrudgemaulPlaybook() : Playbook<GrudgemaulAbility>(ActiveAbilityType.Grudgemaul)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        int dead = DSL.AllDeadUnits().Count();
        return ScoreTargets(caster, casterPosition, _ => dead, minUtility: 1);
    }
}
