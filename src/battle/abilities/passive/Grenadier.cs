namespace KalnBattle;

/// <summary>With its normal attack, the owner throws grenades at random tiles around the target.</summary>
public sealed class GrenadierAbility : WithNormalAttackAbility
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var grenades = DSL.RandomAmount(Constant(Const.nrOfProjectilesMin), Constant(Const.nrOfProjectilesMax)).Calculate();
        var tiles = DSL.Cache(DSL.PickRandomly(DSL.AdjacentTiles(DSL.Target) - DSL.Tiles(DSL.Target), grenades));
        return DSL.AbilityAreaDamage(DSL.Owner, tiles, MinMaxDamage(abilityState), AbilityType, DamageType.Physical);
    }
}
