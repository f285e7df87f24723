namespace KalnBattle;

/// <summary>Spawns units next to the target, one after the other, as long as caster and target live and stay near each other.</summary>
public sealed class IncursionAbility() : AActiveAbility(
    new(false, TargetingRange.FromConfig, RangedBool.IfRangedCaster, TargetingRule.TargetHasFreeAdjacentTile | TargetingRule.TargetIsEnemy),
    AbilityAttackType.SummonAndAttackTarget)
{
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var target = DSL.Get(DSL.Target.SelectUnit(entities));
        var goesOn = DSL.IsAlive(DSL.Caster) & DSL.IsAlive(target) & DSL.IsInRange(DSL.Caster, target, Constant(Const.range));
        var tiles = DSL.If(goesOn, DSL.CanAddUnit(DSL.AdjacentTiles(target)), DSL.None());
        var options = SummonOptions(abilityState) with { Behaviour = DSL.UseNormalAttackIfAble(DSL.ActiveTarget, target, AbilityType) };
        Execute(
            DSL.ChainBehaviour(
                DSL.Get([]), _ => tiles, Variable(Var.maxSummons, abilityState),
                DSL.Spawn(DSL.Caster, DSL.ActiveTarget, Config.GetStringConstant(Const.unitId), options)),
            entities);
    }
}
