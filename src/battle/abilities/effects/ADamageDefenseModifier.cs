namespace KalnBattle;

/// <summary>Base of effects that change the damage that their owner takes.</summary>
public abstract class ADamageDefenseModifierAbilityEffect(AbilityOrEffect sourceAbility, UnitEffectType? unitEffectType = null)
    : BaseEffect(sourceAbility, unitEffectType)
{
    protected abstract EffectBonus? CreateDamageDefenseModifier(AbilityState abilityState, IEntity effect);

    protected override EffectBonus? CreateEffectDamageMalusForDefense(AbilityState abilityState, IEntity effect) =>
        CreateDamageDefenseModifier(abilityState, effect);
}
