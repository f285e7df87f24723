/*
 * Provides two bases that each forward one hook of BaseEffect to an abstract method: the attack
 * bonus for damage dealt, and the defence malus for damage taken.
 */
namespace KalnBattle;

/// <summary>Changes the damage that its owner deals.</summary>
public abstract class DamageModifierAbilityEffect : BaseEffect
{
    protected DamageModifierAbilityEffect(AbilityOrEffect sourceAbility, UnitEffectType? unitEffectType = null) : base(sourceAbility, unitEffectType) { }
    /// <summary>
    /// A trait can be the source here, while the defence base takes an ability or effect.
    /// </summary>
    protected DamageModifierAbilityEffect(UnitTrait sourceTrait) : base(sourceTrait) { }

    protected abstract EffectBonus? CreateDamageModifier(AbilityState abilityState, IEntity effect);

    protected override EffectBonus? CreateEffectDamageBonusForAttack(AbilityState abilityState, IEntity effect) => CreateDamageModifier(abilityState, effect);
}

/// <summary>Changes the damage that its owner takes.</summary>
public abstract class ADamageDefenseModifierAbilityEffect(AbilityOrEffect sourceAbility, UnitEffectType? unitEffectType = null)
    : BaseEffect(sourceAbility, unitEffectType)
{
    /// <summary>
    /// Reached through the defence hook alone, so implementing it leaves the damage of the owner's
    /// own attacks unchanged.
    /// </summary>
    protected abstract EffectBonus? CreateDamageDefenseModifier(AbilityState abilityState, IEntity effect);

    protected override EffectBonus? CreateEffectDamageMalusForDefense(AbilityState abilityState, IEntity effect) =>
        CreateDamageDefenseModifier(abilityState, effect);
}
