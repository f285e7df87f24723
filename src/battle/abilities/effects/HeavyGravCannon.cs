/*
 * Raises the damage and the piercing of the owner's ranged attacks under one shared condition, so
 * both bonuses apply to the same attacks.
 */
namespace KalnBattle;

public sealed class HeavyGravCannonEffect() : BonusEffect(TriggeredAbilityType.HeavyGravCannon)
{
    protected override EffectBonus? AttackDamage => Plus(Variable(Var.extraDmg), ShootsAtMetal) with { AbilityOrEffect = null };
    protected override EffectBonus? Piercing => EffectBonus.ForPiercing(ShootsAtMetal, Variable(Var.extraPierceRatio));

    /// <summary>
    /// One of the three traits on the target is enough.
    /// </summary>
    private AbilityTrigger ShootsAtMetal =>
        DSL.OwnerIsActor & DSL.IsRangedAttack() & (TargetHas(UnitTrait.Mechanical) | TargetHas(UnitTrait.MkXPondrel) | TargetHas(UnitTrait.BulwarkArmour));
}
