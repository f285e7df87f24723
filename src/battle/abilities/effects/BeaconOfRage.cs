/*
 * Scales extra damage with the effect's level, in full for the owner's attacks and at half rate
 * for adjacent chaos friends, whose bonus is limited to melee.
 */
namespace KalnBattle;

public sealed class BeaconOfRage_ExtraDamageEffect() : BonusEffect(TriggeredAbilityType.BeaconOfRage)
{
    protected override EffectBonus? AttackDamage => Plus(DSL.Multiply(Variable(Var.extraDmg), DSL.EffectLevel(DSL.Effect)), OwnerAttacks, by: DSL.Owner);
}

/// <summary>Gives adjacent friends of chaos half of the owner's extra damage, in melee.</summary>
public sealed class BeaconOfRage_FriendlyExtraDamageEffect() : BonusEffect(TriggeredAbilityType.BeaconOfRage)
{
    protected override TargetsSelector Targets => DSL.UnitsWithTrait(AdjacentFriends, UnitTrait.Chaos);
    protected override EffectBonus? AttackDamage => Plus(FriendlyDamageBonus(Variable(Var.extraDmg), DSL.Effect), OwnerAttacksInMelee, by: DSL.Owner);

    /// <summary>
    /// Reads extraDmg through the given ability state, then shares the private formula with the
    /// effect itself, so both give the same amount.
    /// </summary>
    public IAmountFormula FriendlyDamageBonus(AbilityState abilityState, IEntity effect) =>
        FriendlyDamageBonus(DSL.ConfigVar(Var.extraDmg, abilityState, Config), DSL.Entity(effect));

    /// <summary>
    /// With extraDmg 6 at level 2, this gives 50% of 12, which is 6.
    /// </summary>
    private IAmountFormula FriendlyDamageBonus(IAmountFormula extraDmg, ITargetsSelector effect) =>
        DSL.PercentageOf(DSL.Multiply(extraDmg, DSL.EffectLevel(effect)), 50);
}
