using KalnCore;

namespace KalnBattle.AI;

/// <summary>Along the longest line of enemies.</summary>
public sealed class DarkDragonPlaybook() : Playbook<DarkDragonAbility>(ActiveAbilityType.DarkDragon)
{
    private static readonly Fix64 _minAmountOfUnitsInALine = 3, _minAmountOfUnitsInALineIfOnly2Enemies = 2;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition, context => Ability.FindLongestChainOfEnemies(caster, context.Target).Count,
        DSL.Enemies(DSL.Entity(caster), DSL.AllAliveUnits()).SelectUniqueUnits().Count < 3
            ? _minAmountOfUnitsInALineIfOnly2Enemies
            : _minAmountOfUnitsInALine);
}
