/*
 * Gives the owner more hits in normal attacks and weaker healing, both read from constants of one
 * ability.
 */
namespace KalnBattle;

public sealed class CrackwispField_ExtraHitEffect() : BonusEffect(TriggeredAbilityType.CrackwispField)
{
    protected override EffectBonus? AttackHits => Plus(Constant(Const.extraHit), when: OwnerAttacks & IsNormalAttack, by: DSL.Owner);
}

/// <summary>The owner gets less health from healing and repairs.</summary>
public sealed class CrackwispField_RepairReductionEffect() : BonusEffect(TriggeredAbilityType.CrackwispField)
{
    /// <summary>
    /// The condition tests the target, so healing that the owner gives to others is not reduced.
    /// </summary>
    protected override EffectBonus? Healing => PercentLess(Constant(Const.healthPct), DSL.OwnerIsTarget, by: DSL.Owner);
}
