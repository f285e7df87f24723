
namespace KalnBattle;

/// <summary>Base of effects that know both the stat and the amount of their change, so that nothing is given when they are added.</summary>
public abstract class AMutantStatModifierEffect(
    AbilityOrEffect? sourceAbility = null, UnitEffectType? unitEffectType = null, bool canBeImmuneTo = false, bool keepOnRevive = true, bool isMultiply = false)
    : AStatModifierEffect(sourceAbility, unitEffectType, canBeImmuneTo, keepOnRevive, isMultiply)
{
    protected override bool IsDynamic() => true;
    protected override bool SkipValidityChecks() => true;
}
