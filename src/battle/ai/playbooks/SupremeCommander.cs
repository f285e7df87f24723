using KalnCore;

namespace KalnBattle.AI;

/// <summary>For who has or had others under command, the likelier the healthier. Not when somebody could be killed instead.</summary>
public sealed class SupremeCommanderPlaybook() : Playbook<SupremeCommanderAbility>(ActiveAbilityType.SupremeCommander)
{
    public override bool ShouldEvaluate(IEntity unit) =>
        !EnemyWillBeKilledWithNormalAttack(unit)
        && (DSL.AllAliveUnits() + DSL.AllDeadUnits()).SelectUniqueUnits(default, UnitSelectionType.Any).Exists(other => IsFriendlyBrannoch(other, unit))
        && Random.NextBool(Fix64.Half + unit.GetComponent<HealthComponent>().RemainingPercentage() / 2);

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, static _ => (Fix64)3 / 2, minUtility: 1);

    private bool IsFriendlyBrannoch(IEntity other, IEntity unit) =>
        other.TryGetComponent(out ChildComponent? child) && child.ParentId == unit.Id && other.IsFriend(unit, State);
}
