
namespace KalnBattle;

/// <summary>Base of effects that determine the stat and the amount of the change themselves. Neither has to be given when such an effect is added.</summary>
public abstract class AMutantStatModifierEffect(
    AbilityOrEffect? sourceAbility = null, UnitEffectType? unitEffectType = null, bool canBeImmuneTo = false, bool keepOnRevive = true, bool isMultiply = false)
    : AStatModifierEffect(sourceAbility, unitEffectType, canBeImmuneTo, keepOnRevive, isMultiply)
{
    protected override bool IsDynamic() => true;
    protected override bool SkipValidityChecks() => true;
}
