
namespace KalnBattle;

/// <summary>Changes a stat by the amount that was given when the effect was added. Subclasses decide about conditions and targets.</summary>
public class StaticStatModifierEffect(
    AbilityOrEffect? sourceAbility = null, UnitEffectType? unitEffectType = null, bool canBeImmuneTo = false, bool keepOnRevive = true, bool isMultiply = false)
    : AStatModifierEffect(sourceAbility, unitEffectType, canBeImmuneTo, keepOnRevive, isMultiply)
{
    protected override int GetStatModificationAmount(IEntity owner, IEntity target, IEntity effect) => effect.GetComponent<StatModifierComponent>().Amount;
    protected override bool IsDynamic() => false;
    protected override bool SkipValidityChecks() => false;
}
