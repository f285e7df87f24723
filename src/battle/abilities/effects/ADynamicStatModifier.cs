
namespace KalnBattle;

/// <summary>Base of effects that change a stat by <see cref="Amount"/>. The amount is computed when the effect is applied, and again when the unit that added it has changed.</summary>
public abstract class ADynamicStatModifierEffect(
    AbilityOrEffect? sourceAbility = null, UnitEffectType? unitEffectType = null, bool canBeImmuneTo = false, bool keepOnRevive = true, bool isMultiply = false)
    : AStatModifierEffect(sourceAbility, unitEffectType, canBeImmuneTo, keepOnRevive, isMultiply)
{
    protected virtual IAmountFormula? Amount => null;

    private IAmountFormula? BuiltAmount => field ??= Amount;

    /// <summary>The amount of the change; overridden where a formula is not enough.</summary>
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
