using KalnCore;

namespace KalnBattle.AI;

/// <summary>Uses the ability when at least three of the affected units have a target for their normal attack.</summary>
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
