
namespace KalnBattle.AI;

/// <summary>Uses the ability only after the first death, because the ability becomes stronger with each dead hero.</summary>
public sealed class GrudgemaulPlaybook() : Playbook<GrudgemaulAbility>(ActiveAbilityType.Grudgemaul)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        int dead = DSL.AllDeadUnits().Count();
        return ScoreTargets(caster, casterPosition, _ => dead, minUtility: 1);
    }
}
