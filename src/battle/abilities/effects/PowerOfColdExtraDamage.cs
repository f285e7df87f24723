namespace KalnBattle;

/// <summary>Gives extra damage for each icy tile under and around the owner.</summary>
public sealed class PowerOfColdExtraDamageEffect() : BonusEffect(TriggeredAbilityType.PowerOfCold)
{
    protected override EffectBonus? AttackDamage =>
        Plus(DSL.Multiply(Variable(Var.extraDmg), DSL.Count(IceTiles)), OwnerAttacks, by: IceTiles);

    private TargetsSelector IceTiles => DSL.EntitiesWithEffects(DSL.AdjacentTiles(DSL.CasterTile) + DSL.CasterTile, [EffectType.Ice]);
}
