using KalnCore;

namespace KalnBattle.AI;

/// <summary>Chooses the longest line of enemies. It needs three of them, or two when fewer than three enemies are left.</summary>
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
