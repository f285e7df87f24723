using KalnCore;

namespace KalnBattle.AI;

/// <summary>Worth it when three have somebody to attack.</summary>
public sealed class MyWillBeDonePlaybook() : Playbook<MyWillBeDoneAbility>(ActiveAbilityType.MyWillBeDone)
{
    private const int MinAttackers = 3;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition,
        context => Ability.GetAffectedSkorrani().SelectUniqueUnits(context)
            .Count(unit => Query.HasValidTargets(unit, unit.GetUnitPosition(State), unit.GetNormalAttackType())) >= MinAttackers ? 2 : (Fix64?)null,
        minUtility: 1);
}
