namespace KalnBattle;

/// <summary>Fires projectiles at one tile after the other, and leaves ice there. Tiles away from the caster come first.</summary>
public sealed class FrostSpikesAbility() : ADeprecatedActiveAbility(TargetingOptions.NormalAttackTileOptions, AbilityAttackType.Others)
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        int most = Config.GetVariableForLevel(Var.maxProjectiles, abilityState), leastPerTile = Config.GetNumberConstant(Const.minProjectilesPerTile);
        var projectiles = DSL.LimitedAmount(
            DSL.RandomAmount(Config.GetVariableForLevel(Var.minProjectiles, abilityState), most),
            DSL.RandomAmount(leastPerTile, Config.GetNumberConstant(Const.maxProjectilesPerTile)));
        // The division by one is needed: a product computes its factors twice, for minimum and maximum, and would use up projectiles twice. A quotient computes them once.
        var damage = DSL.Divide(DSL.Multiply(projectiles, DmgDamage(abilityState)), DSL.One);
        return DSL.ChainBehaviour(
            DSL.Target, hit => projectiles.Remaining() <= 0 ? DSL.Null() : NextTile(hit), DSL.Direct((leastPerTile == 0 ? 0 : most / leastPerTile) - 1),
            DSL.AbilityAreaDamage(DSL.Caster, DSL.ActiveTarget, damage, AbilityType, DamageType.Magical)
            & DSL.AddEffect(EffectType.Ice, AbilityStateReference, DSL.ActiveTarget),
            new() { CanRepeatTarget = true });
    }

    private TargetsSelector NextTile(TargetsSelector hit)
    {
        var around = DSL.AdjacentTiles(DSL.Last(hit));
        var unhit = around - hit - DSL.CasterTile;
        return DSL.First(
            DSL.PickRandomly(unhit - DSL.AdjacentTiles(DSL.CasterTile), 1) + DSL.PickRandomly(unhit, 1) + DSL.PickRandomly(around, 1), 1);
    }
}
