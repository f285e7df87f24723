using KalnCore;

namespace KalnBattle.AI;

/// <summary>Considers the ability when the caster has or had summoned units, and the normal attack would not kill an enemy. The healthier the caster, the more likely is the use.</summary>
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
