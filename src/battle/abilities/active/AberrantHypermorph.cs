namespace KalnBattle;

/// <summary>Spawns a unit next to the caster, and makes it attack at once. The abilities of the spawned unit get the level of this ability.</summary>
public sealed class AberrantHypermorphAbility() : AActiveAbility(
    new(false, TargetingRange.AdjacentOnly, RangedBool.False, TargetingRule.TargetIsTile | TargetingRule.TargetTileIsFree), AbilityAttackType.Others)
{
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var options = SummonOptions(abilityState, DSL.AbilityLevelAmount(DSL.Owner, AbilityType));
        options.Behaviour = DSL.PerformAIAttackFromCurrentPosition(DSL.Target);
        Execute(DSL.Spawn(DSL.Caster, DSL.Target, Config.GetStringConstant(Const.unitId), options), entities);
    }
}
