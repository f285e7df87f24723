using KalnCore;

namespace KalnBattle;

/// <summary>
/// Changes one stat of those whom it affects, for as long as it does. Several such effects on one stat add up, and each takes back only its
/// own part. Adding the same effect again adds its amount to what is there.
/// </summary>
/// <param name="canBeImmuneTo">Units with the trait refuse it.</param>
/// <param name="isMultiply">The amount is a percentage.</param>
public abstract class AStatModifierEffect(
    AbilityOrEffect? sourceAbility, UnitEffectType? unitEffectType, bool canBeImmuneTo, bool keepOnRevive, bool isMultiply)
    : BaseEffect(sourceAbility, unitEffectType)
{
    protected override bool CanBeImmuneTo => canBeImmuneTo;
    public override bool KeepOnRevive => keepOnRevive;

    protected virtual StatType GetStatModificationStat(IEntity owner, IEntity target, IEntity effect) => effect.GetComponent<StatModifierComponent>().StatType;
    protected abstract int GetStatModificationAmount(IEntity owner, IEntity target, IEntity effect);
    protected virtual bool GetIsStatModificationHidden(IEntity owner, IEntity target, IEntity effect) => effect.GetComponent<StatModifierComponent>().IsHidden;

    /// <summary>Works its amount out itself.</summary>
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

/// <summary>Changes a stat by the amount that whoever adds the effect gives. What it depends on, and whom it affects, is for the types to say.</summary>
public class StaticStatModifierEffect(
    AbilityOrEffect? sourceAbility = null, UnitEffectType? unitEffectType = null, bool canBeImmuneTo = false, bool keepOnRevive = true, bool isMultiply = false)
    : AStatModifierEffect(sourceAbility, unitEffectType, canBeImmuneTo, keepOnRevive, isMultiply)
{
    protected override int GetStatModificationAmount(IEntity owner, IEntity target, IEntity effect) => effect.GetComponent<StatModifierComponent>().Amount;
    protected override bool IsDynamic() => false;
    protected override bool SkipValidityChecks() => false;
}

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

/// <summary>Changes a stat without the help of whoever adds it: stat and amount are all its own.</summary>
public abstract class AMutantStatModifierEffect(
    AbilityOrEffect? sourceAbility = null, UnitEffectType? unitEffectType = null, bool canBeImmuneTo = false, bool keepOnRevive = true, bool isMultiply = false)
    : AStatModifierEffect(sourceAbility, unitEffectType, canBeImmuneTo, keepOnRevive, isMultiply)
{
    protected override bool IsDynamic() => true;
    protected override bool SkipValidityChecks() => true;
}

/// <summary>Changes a stat by a variable of an ability of the unit behind it.</summary>
public class DynamicStatModifierEffect(AbilityType abilityType, AbilityVariableType variableType, AbilityOrEffect? sourceAbility = null)
    : ADynamicStatModifierEffect(sourceAbility)
{
    public override int? GetDynamicStatModificationAmount(IEntity owner, IEntity target, IEntity effect)
    {
        if (!abilityType.IsActive() && !abilityType.IsTriggered()) return null;
        var config = abilityType.ActiveAbility is { } active ? Query.GetAbilityConfig(active) : Query.GetAbilityConfig(abilityType.TriggeredAbility!.Value);
        return GetSourceUnit(effect)?.GetAbilityState(abilityType) is { } abilityState ? config.GetVariableForLevel(variableType, abilityState) : 0;
    }
}

/// <summary>Replaces a stat by the amount that whoever adds the effect gives.</summary>
/// <param name="isModifiable">Other effects can still change it.</param>
public class StatOverrideEffect(bool isModifiable, AbilityOrEffect? sourceAbility = null) : BaseEffect(sourceAbility)
{
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect)
    {
        var component = effect.GetComponent<StatOverrideComponent>();
        ChangeStat(
            target, effect, new(component.StatType, StatPart.Override), component.Amount, component.IsHidden, isModifiable,
            UnitSelectionType.OnlyAliveAndTargetable);
    }

    protected override void UpdateInternal(IEntity owner, IEntity target, IEntity effect) => ApplyInternal(owner, target, effect);

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect)
    {
        var component = effect.GetComponent<StatOverrideComponent>();
        ChangeStat(target, effect, new(component.StatType, StatPart.RemoveOverride), 0, component.IsHidden);
    }
}

/// <summary>Is one of several contributions to stats, such as another chance to block.</summary>
public class MultiValueStatEntryEffect(bool canBeImmuneTo = false) : BaseEffect
{
    protected override bool CanBeImmuneTo => canBeImmuneTo;

    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) =>
        OperationProcessor.AddMultiValueStatEntry(target, GetEntries(effect), false);

    protected override void UpdateInternal(IEntity owner, IEntity target, IEntity effect) => ApplyInternal(owner, target, effect);

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) =>
        OperationProcessor.RemoveMultiValueStatEntry(target, GetEntries(effect), false);

    private static List<MultiValueStatChangeEntry> GetEntries(IEntity effect) =>
        effect.GetComponent<MultiValueStatEntryComponent>().Stats.ConvertAll(stat => new MultiValueStatChangeEntry(stat.StatType, stat.Value, effect.Id));
}

/// <summary>Raises a value of the owner's abilities, each time it is added.</summary>
public sealed class AbilityModificationEffect(AbilityType sourceAbility) : BaseEffect(sourceAbility)
{
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect)
    {
        RevertInternal(owner, target, effect);
        UpdateInternal(owner, target, effect);
    }

    protected override void UpdateInternal(IEntity owner, IEntity target, IEntity effect) =>
        OperationProcessor.AddUnitActiveAbilityModification(target, GetModificationType(effect), GetModificationAmount(effect));

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) =>
        OperationProcessor.InitUnitActiveAbilityModification(target, GetModificationType(effect), null);

    private static AbilityVarOrConst GetModificationType(IEntity effect) => effect.GetComponent<AbilityStatModifierComponent>().VarOrConst;
    private static int GetModificationAmount(IEntity effect) => effect.GetComponent<AbilityStatModifierComponent>().Amount;
}

/// <summary>What a power-up gives: the description tells the sum of all that were picked up.</summary>
public sealed class PowerUp_Effect(TriggeredAbilityType source, AbilityConstantType locaConstant, bool isMultiply = false)
    : StaticStatModifierEffect(source, isMultiply: isMultiply)
{
    protected override Dictionary<AbilityParam, int> GetLocalizationDataInternal(AbilityState abilityState, AbilityEntities entities) => new()
    {
        [new(locaConstant)] = Config.GetNumberConstant(locaConstant) * entities.Effect.GetComponent<StatModifierComponent>().ApplyCounter,
    };
}

/// <summary>Armour in proportion to the owner's greatest health, renewed whenever its health changes.</summary>
public sealed class PowerUp_ArmorEffect() : ADynamicStatModifierEffect(TriggeredAbilityType.PowerUp_Armor)
{
    public override int? GetDynamicStatModificationAmount(IEntity owner, IEntity target, IEntity effect) =>
        DSL.PercentageOf(DSL.Direct(target.GetStat(StatType.Health, StatPart.Maximum)), Constant(AbilityConstantType.healthPct)).Calculate();

    protected override void UpdateInternal(IEntity owner, IEntity target, IEntity effect)
    {
        RevertInternal(owner, target, effect);
        ApplyInternal(owner, target, effect);
    }

    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        triggerType == EventTriggerType.HealthChanged
            ? React(
                DSL.OwnerIsAlive(),
                GetRemoveEffectBehaviour(effect) & DSL.AddDynamicStatModifierEffect(DSL.Owner, EffectType.PowerUp_Armor, StatType.FixedArmor))
            : null;

    protected override Dictionary<AbilityParam, int> GetLocalizationDataInternal(AbilityState abilityState, AbilityEntities entities) =>
        new() { [new(AbilityConstantType.healthPct)] = Config.GetNumberConstant(AbilityConstantType.healthPct) };
}
