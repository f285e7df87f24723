namespace KalnBattle;

/// <summary>The owner and adjacent friends of the Skorrani faction take less damage from thessiks.</summary>
public sealed class SorvaniteBeacons_dmgReductionsEffect() : BonusEffect(TriggeredAbilityType.SorvaniteBeacons)
{
    protected override TargetsSelector Targets => DSL.Owner + DSL.UnitsFromFaction(AdjacentFriends, UnitFaction.Skorrani);

    protected override EffectBonus? AttackDamage => EffectBonus.ForPercentDecrease(
        OwnerIsAttacked & DSL.HasTrait(DSL.Caster, UnitTrait.Thessik), Constant(Const.dmgPctReduction), null, null);
}
