/*
 * Routes the attack bonus hook of BaseEffect to one abstract method, so a concrete subclass has to
 * supply a modifier.
 */
namespace KalnBattle;

/// <summary>Base of effects that change the damage that their owner deals.</summary>
public abstract class DamageModifierAbilityEffect : BaseEffect
{
    protected DamageModifierAbilityEffect(AbilityOrEffect sourceAbility, UnitEffectType? unitEffectType = null) : base(sourceAbility, unitEffectType) { }
    protected DamageModifierAbilityEffect(UnitTrait sourceTrait) : base(sourceTrait) { }

    /// <summary>
    /// Runs through the attack hook below; the result may be null, so callers must allow for that.
    /// </summary>
    protected abstract EffectBonus? CreateDamageModifier(AbilityState abilityState, IEntity effect);

    protected override EffectBonus? CreateEffectDamageBonusForAttack(AbilityState abilityState, IEntity effect) => CreateDamageModifier(abilityState, effect);
}
