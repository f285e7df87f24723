namespace KalnBattle;

/// <summary>Changes the damage that its owner takes.</summary>
public abstract class ADamageDefenseModifierAbilityEffect(AbilityOrEffect sourceAbility, UnitEffectType? unitEffectType = null)
    : BaseEffect(sourceAbility, unitEffectType)
{
    protected abstract EffectBonus? CreateDamageDefenseModifier(AbilityState abilityState, IEntity effect);

    protected override EffectBonus? CreateEffectDamageMalusForDefense(AbilityState abilityState, IEntity effect) =>
        CreateDamageDefenseModifier(abilityState, effect);
}
