namespace KalnBattle;

public sealed class BeaconOfRage_ExtraDamageEffect() : BonusEffect(TriggeredAbilityType.BeaconOfRage)
{
    protected override EffectBonus? AttackDamage => Plus(DSL.Multiply(Variable(Var.extraDmg), DSL.EffectLevel(DSL.Effect)), OwnerAttacks, by: DSL.Owner);
}

/// <summary>Half of what the unit itself has.</summary>
public sealed class BeaconOfRage_FriendlyExtraDamageEffect() : BonusEffect(TriggeredAbilityType.BeaconOfRage)
{
    protected override TargetsSelector Targets => DSL.UnitsWithTrait(AdjacentFriends, UnitTrait.Chaos);
    protected override EffectBonus? AttackDamage => Plus(FriendlyDamageBonus(), OwnerAttacksInMelee, by: DSL.Owner);

    private IAmountFormula FriendlyDamageBonus() => DSL.PercentageOf(DSL.Multiply(Variable(Var.extraDmg), DSL.EffectLevel(DSL.Effect)), 50);
}
