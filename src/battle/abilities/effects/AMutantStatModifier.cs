
namespace KalnBattle;

/// <summary>Changes a stat without the help of whoever adds it: stat and amount are all its own.</summary>
public abstract class AMutantStatModifierEffect(
    AbilityOrEffect? sourceAbility = null, UnitEffectType? unitEffectType = null, bool canBeImmuneTo = false, bool keepOnRevive = true, bool isMultiply = false)
    : AStatModifierEffect(sourceAbility, unitEffectType, canBeImmuneTo, keepOnRevive, isMultiply)
{
    protected override bool IsDynamic() => true;
    protected override bool SkipValidityChecks() => true;
}
