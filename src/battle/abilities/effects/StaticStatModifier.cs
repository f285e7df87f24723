
namespace KalnBattle;

/// <summary>Changes a stat by the amount that whoever adds the effect gives. What it depends on, and whom it affects, is for the types to say.</summary>
public class StaticStatModifierEffect(
    AbilityOrEffect? sourceAbility = null, UnitEffectType? unitEffectType = null, bool canBeImmuneTo = false, bool keepOnRevive = true, bool isMultiply = false)
    : AStatModifierEffect(sourceAbility, unitEffectType, canBeImmuneTo, keepOnRevive, isMultiply)
{
    protected override int GetStatModificationAmount(IEntity owner, IEntity target, IEntity effect) => effect.GetComponent<StatModifierComponent>().Amount;
    protected override bool IsDynamic() => false;
    protected override bool SkipValidityChecks() => false;
}
