using KalnCore;

namespace KalnBattle;

/// <summary>
/// Base of effects that change one stat of their targets for as long as they last. Several such effects on one stat add up, and each takes back only its own part. Adding the same effect again adds to its amount.
/// </summary>
/// <param name="canBeImmuneTo">Whether units with the trait Immune are not affected.</param>
/// <param name="isMultiply">Whether the amount is a percentage.</param>
public abstract class AStatModifierEffect(
    AbilityOrEffect? sourceAbility, UnitEffectType? unitEffectType, bool canBeImmuneTo, bool keepOnRevive, bool isMultiply)
    : BaseEffect(sourceAbility, unitEffectType)
{
    protected override bool CanBeImmuneTo => canBeImmuneTo;
    public override bool KeepOnRevive => keepOnRevive;

    protected virtual StatType GetStatModificationStat(IEntity owner, IEntity target, IEntity effect) => effect.GetComponent<StatModifierComponent>().StatType;
    protected abstract int GetStatModificationAmount(IEntity owner, IEntity target, IEntity effect);
    protected virtual bool GetIsStatModificationHidden(IEntity owner, IEntity target, IEntity effect) => effect.GetComponent<StatModifierComponent>().IsHidden;

    /// <summary>Whether the effect computes its amount itself.</summary>
    protected abstract bool IsDynamic();

    protected abstract bool SkipValidityChecks();

    protected virtual (StatType Stat, int Amount, bool IsHidden) GetStatModification(IEntity owner, IEntity target, IEntity effect) =>
        (GetStatModificationStat(owner, target, effect), GetStatModificationAmount(owner, target, effect), GetIsStatModificationHidden(owner, target, effect));

    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect)
    {
        if (!SkipValidityChecks()) CheckIsValidEffect(effect);
        if (effect.TryGetComponent<StatModifierComponent>(out var component)) component.ApplyCounter++;
        ApplyModification(owner, target, effect);
    }

    protected override void UpdateInternal(IEntity owner, IEntity target, IEntity effect) => ApplyInternal(owner, target, effect);
    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) => RevertModification(owner, target, effect);

    protected void ApplyModification(IEntity owner, IEntity target, IEntity effect)
    {
        var (stat, amount, isHidden) = GetStatModification(owner, target, effect);
        if (effect.TryGetComponent<StatModifierComponent>(out var component)) component.Amount = amount;
        ChangeStat(target, effect, new(stat, isMultiply ? StatPart.MultiplierModification : StatPart.Modification), amount, isHidden);
    }

    protected void RevertModification(IEntity owner, IEntity target, IEntity effect)
    {
        var (stat, _, isHidden) = GetStatModification(owner, target, effect);
        ChangeStat(target, effect, new(stat, StatPart.ResetModification), 0, isHidden);
    }

    private void CheckIsValidEffect(IEntity effect)
    {
        if (!effect.TryGetComponent<StatModifierComponent>(out var component)) Log("Effect inherits from AStatModifierEffect but doesn't have a StatModifierComponent");
        else if (IsDynamic() && !component.IsDynamic) Log("Effect class is Dynamic but StatModifierComponent is not");
        else if (!IsDynamic() && component.IsDynamic) Log("Effect class is Static but StatModifierComponent is not");

        void Log(string message) => Logger.Log($"AStatModifierEffect: {message}", LogTopic.BattleLogic, LogLevel.Error);
    }
}
