namespace KalnBattle;

/// <summary>Changes the damage that its owner deals.</summary>
public abstract class DamageModifierAbilityEffect : BaseEffect
{
    protected DamageModifierAbilityEffect(AbilityOrEffect sourceAbility, UnitEffectType? unitEffectType = null) : base(sourceAbility, unitEffectType) { }
    protected DamageModifierAbilityEffect(UnitTrait sourceTrait) : base(sourceTrait) { }

    protected abstract EffectBonus? CreateDamageModifier(AbilityState abilityState, IEntity effect);

    protected override EffectBonus? CreateEffectDamageBonusForAttack(AbilityState abilityState, IEntity effect) => CreateDamageModifier(abilityState, effect);
}
