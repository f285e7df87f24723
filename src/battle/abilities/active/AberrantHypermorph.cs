namespace KalnBattle;

/// <summary>Spawns a unit next to the caster. It has abilities of the caster's level, and attacks at once.</summary>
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
