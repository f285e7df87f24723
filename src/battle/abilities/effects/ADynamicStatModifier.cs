
namespace KalnBattle;

/// <summary>
/// Changes a stat by <see cref="Amount"/>, which is worked out when the effect is applied and when the unit behind it has changed. The owner,
/// the target and the effect are those at hand.
/// </summary>
public abstract class ADynamicStatModifierEffect(
    AbilityOrEffect? sourceAbility = null, UnitEffectType? unitEffectType = null, bool canBeImmuneTo = false, bool keepOnRevive = true, bool isMultiply = false)
    : AStatModifierEffect(sourceAbility, unitEffectType, canBeImmuneTo, keepOnRevive, isMultiply)
{
    protected virtual IAmountFormula? Amount => null;

    private IAmountFormula? BuiltAmount => field ??= Amount;

    /// <summary>For amounts that are more than a formula.</summary>
    public virtual int? GetDynamicStatModificationAmount(IEntity owner, IEntity target, IEntity effect) =>
        BuiltAmount?.Calculate(new AbilityEntities(caster: owner, owner: owner, target: target, effect: effect));

    protected override int GetStatModificationAmount(IEntity owner, IEntity target, IEntity effect) =>
        GetDynamicStatModificationAmount(owner, target, effect) ?? 0;

    protected override bool IsDynamic() => true;
    protected override bool SkipValidityChecks() => false;

    protected override void RefreshInternal(IEntity owner, IEntity target, IEntity effect)
    {
        RevertModification(owner, target, effect);
        ApplyModification(owner, target, effect);
    }
}
