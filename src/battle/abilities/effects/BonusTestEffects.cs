/*
 * Provides minimal effects for single damage, cap and hit bonuses. The damage effects override the
 * Create methods of BonusEffect and read the configuration on each call, while the two hit effects
 * have fixed amounts and use the properties, whose results are built once and kept. The damage
 * bonuses apply when the effect's target is attacked, the hit bonuses when it attacks.
 */
namespace KalnBattle;

// Effects that have just one kind of bonus each, as much as the battle's configuration says at the time.

public sealed class Test_AdditionModifierEffect() : BonusEffect(ActiveAbilityType.None)
{
    /// <summary>
    /// Overrides the method and not AttackDamage, because BonusEffect keeps what that property
    /// returns: the number read here would then stay the same after the configuration changes.
    /// </summary>
    protected override EffectBonus? CreateEffectDamageBonusForAttack(AbilityState abilityState, IEntity effect) =>
        EffectBonus.ForAddition(OwnerIsAttacked, DSL.Direct(Query.GetEffectConfig(EffectConfigType.TestAdditionModifier)), null, null);
}

public sealed class Test_MultiplyModifierEffect(EffectConfigType configType) : BonusEffect(ActiveAbilityType.None)
{
    /// <summary>
    /// Added on the attacker's side while the owner is attacked, so a positive percentage raises
    /// the damage that the owner takes.
    /// </summary>
    protected override EffectBonus? CreateEffectDamageBonusForAttack(AbilityState abilityState, IEntity effect) =>
        EffectBonus.ForPercentIncrease(OwnerIsAttacked, DSL.Direct(Query.GetEffectConfig(configType)), null, null);
}

public sealed class Test_CappedModifierEffect(EffectConfigType cappedModifier, EffectConfigType cappedMaxModifier) : BonusEffect(ActiveAbilityType.None)
{
    protected override CappedEffectBonus? CreateEffectCappedDamageBonusForAttack(AbilityState abilityState, IEntity effect) =>
        CappedEffectBonus.Create(
            OwnerIsAttacked, DSL.Direct(Query.GetEffectConfig(cappedModifier)), DSL.Direct(Query.GetEffectConfig(cappedMaxModifier)));
}

public sealed class Test_AdditionDefenderModifierEffect() : BonusEffect(ActiveAbilityType.None)
{
    protected override EffectBonus? CreateEffectDamageMalusForDefense(AbilityState abilityState, IEntity effect) =>
        EffectBonus.ForAddition(OwnerIsAttacked, DSL.Direct(Query.GetEffectConfig(EffectConfigType.TestAdditionDefenderModifier)), null, null);
}

public sealed class Test_MultiplyDefenderModifierEffect(EffectConfigType configType) : BonusEffect(ActiveAbilityType.None)
{
    /// <summary>
    /// Uses the decrease form, unlike its attack-side counterpart: a configured 20 takes 20 percent
    /// off.
    /// </summary>
    protected override EffectBonus? CreateEffectDamageMalusForDefense(AbilityState abilityState, IEntity effect) =>
        EffectBonus.ForPercentDecrease(OwnerIsAttacked, DSL.Direct(Query.GetEffectConfig(configType)), null, null);
}

public sealed class Test_CappedDefenderModifierEffect(EffectConfigType cappedModifier, EffectConfigType cappedMaxModifier)
    : BonusEffect(ActiveAbilityType.None)
{
    protected override CappedEffectBonus? CreateEffectCappedDamageMalusForDefense(AbilityState abilityState, IEntity effect) =>
        CappedEffectBonus.Create(
            OwnerIsAttacked, DSL.Direct(Query.GetEffectConfig(cappedModifier)), DSL.Direct(Query.GetEffectConfig(cappedMaxModifier)));
}

public sealed class Test_AdditionalHitEffect(DamageProfileType damageProfileType) : BonusEffect(TriggeredAbilityType.None)
{
    public const int HIT_DAMAGE = 10;

    /// <summary>
    /// One separate hit with its own damage of 10 and the given profile.
    /// </summary>
    protected override EffectAdditionalHits? AddedHits => EffectAdditionalHits.Create(OwnerAttacks, DSL.Direct(HIT_DAMAGE), damageProfileType, DSL.One);
}

public sealed class Test_ExtraHitEffect() : BonusEffect(ActiveAbilityType.None)
{
    /// <summary>
    /// Raises the attack's own hit count, so 3 hits become 4.
    /// </summary>
    protected override EffectBonus? AttackHits => EffectBonus.ForAddition(OwnerAttacks, DSL.One, DSL.Effect, null);
}
