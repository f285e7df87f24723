namespace KalnBattle;

/// <summary>Ranged attacks on the owner have fewer hits, especially from far away or when the owner stands in dry bushes.</summary>
public sealed class Camouflage_HitReductionEffect() : BonusEffect(TriggeredAbilityType.Brem_Camouflage)
{
    protected override EffectBonus? AttackHits
    {
        get
        {
            var inBushes = DSL.AmountIsGreaterThanZero(DSL.TilesWithTriggeredAbility(DSL.Tiles(DSL.Target), TriggeredAbilityType.DryBushFireSpread));
            var fromFarAway = DSL.AmountIsGreater(DSL.AverageDistance(DSL.Caster, DSL.Target), DSL.Two);
            return FewerHits(
                DSL.ConditionalAmount(
                    inBushes, Constant(Const.hitsReduction_3),
                    DSL.ConditionalAmount(fromFarAway, Constant(Const.hitsReduction_2), Constant(Const.hitsReduction))),
                when: OwnerIsAttacked & DSL.IsRangedAttack(), by: DSL.Owner);
        }
    }
}
