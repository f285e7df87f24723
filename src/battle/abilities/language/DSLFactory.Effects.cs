#nullable disable annotations // most parts of a step may be left out
using KalnCore;

namespace KalnBattle;

// Words for steps that add, change and remove effects. Turns that are left out are those usual for the effect.
public partial class DSLFactory
{
    IKalnLogger Logger => _entityServices.Logger;

    internal void LogError(string message) => Logger.Log(message, LogTopic.BattleLogic, LogLevel.Error);

    public AbilityBehaviour AddEffect(EffectType effectType, IAbilityStateSelector abilityState, ITargetsSelector targets, int? turns = null) =>
        AddEffect(effectType, abilityState, null, targets, new AddEffectBehaviourOptions { Turns = Direct(turns) });

    public AbilityBehaviour AddEffect(EffectType effectType, IAbilityStateSelector abilityState, ITargetsSelector targets, IAmountFormula turns) =>
        AddEffect(effectType, abilityState, null, targets, turns);

    /// <param name="source">Everybody is the source of their own when there is none.</param>
    public AbilityBehaviour AddEffect(
        EffectType effectType, IAbilityStateSelector abilityState, ITargetsSelector source, ITargetsSelector targets, IAmountFormula turns) =>
        AddEffect(effectType, abilityState, source, targets, new AddEffectBehaviourOptions { Turns = turns });

    /// <inheritdoc cref="AddEffect(EffectType, IAbilityStateSelector, ITargetsSelector, ITargetsSelector, IAmountFormula)"/>
    public AbilityBehaviour AddEffect(
        EffectType effectType, IAbilityStateSelector abilityState, ITargetsSelector source, ITargetsSelector targets,
        AddEffectBehaviourOptions? options = null) =>
        new AddEffectBehaviour(Logger, effectType, abilityState, source, targets, options);

    public AbilityBehaviour AddBondEffect(
        EffectType effectType, IAbilityStateSelector abilityState, ITargetsSelector source, ITargetsSelector targets, ITargetsSelector bondedEntity,
        IAmountFormula turns) =>
        AddBondEffect(effectType, abilityState, source, targets, bondedEntity, new AddEffectBehaviourOptions { Turns = turns });

    public AbilityBehaviour AddBondEffect(
        EffectType effectType, IAbilityStateSelector abilityState, ITargetsSelector source, ITargetsSelector targets, ITargetsSelector bondedEntity,
        AddEffectBehaviourOptions? options = null) =>
        AddEffect(effectType, abilityState, source, targets, (options ?? default) with { BondedEntity = bondedEntity });

    public AbilityBehaviour RemoveEffect(ITargetsSelector selector, EffectType? effectType = null, ReplaceableEffectType? replaceableEffectType = null) =>
        new RemoveEffectsBehaviour(selector, effectType, replaceableEffectType);

    public AbilityBehaviour RefreshEffects() => new RefreshEffectsBehaviour();
    public AbilityBehaviour ActivateEffect(IEntity effect) => new ActivateEffectBehaviour(effect);
    public AbilityBehaviour ActivateEffect(ITargetsSelector selector, EffectType effectType) => new ActivateEffectBehaviour(selector, effectType);
    public AbilityBehaviour DeactivateEffect(IEntity effect) => new DeactivateEffectBehaviour(effect);
    public AbilityBehaviour DeactivateEffect(ITargetsSelector selector, EffectType effectType) => new DeactivateEffectBehaviour(selector, effectType);
    public AbilityBehaviour AddBlockEnteringUnitsEffect(int? turns = null) => new AddBlockEnteringUnitsEffectBehaviour(turns);

    // Levels; by 1 when no amount is given

    public AbilityBehaviour IncreaseEffectLevel(ITargetsSelector effect, IAmountFormula amount = null, IAmountFormula max = null) =>
        new IncreaseEffectLevelBehaviour(effect, amount ?? One, max);

    public AbilityBehaviour DecreaseEffectLevel(ITargetsSelector effect, IAmountFormula amount = null) =>
        new DecreaseEffectLevelBehaviour(effect, amount ?? One);

    public AbilityBehaviour SetEffectLevel(ITargetsSelector effect, IAmountFormula amount) => new SetEffectLevelBehaviour(effect, amount);

    // Effects that change a stat

    public AbilityBehaviour AddStaticStatModifierEffect(
        ITargetsSelector targets, EffectType effectType, StatType statType, IAmountFormula amount, IAmountFormula turns, bool isHidden = false) =>
        new AddStatModifierEffectBehaviour(Logger, false, null, targets, effectType, statType, amount, turns, isHidden);

    public AbilityBehaviour AddStaticStatModifierEffect(
        ITargetsSelector targets, EffectType effectType, StatType statType, IAmountFormula amount, int? turns = null, bool isHidden = false) =>
        AddStaticStatModifierEffect(targets, effectType, statType, amount, Direct(turns), isHidden);

    public AbilityBehaviour AddStaticStatModifierEffect(
        ITargetsSelector targets, EffectType effectType, StatType statType, int amount, int? turns = null, bool isHidden = false) =>
        AddStaticStatModifierEffect(targets, effectType, statType, Direct(amount), turns, isHidden);

    public AbilityBehaviour AddStaticStatModifierEffectToOwner(
        EffectType effectType, StatType statType, IAmountFormula amount, int? turns = null, bool isHidden = false) =>
        new AddStatModifierEffectBehaviour(Logger, false, Owner, Owner, effectType, statType, amount, Direct(turns), isHidden);

    /// <summary>The effect works its amount out itself.</summary>
    public AbilityBehaviour AddDynamicStatModifierEffect(
        ITargetsSelector targets, EffectType effectType, StatType statType, IAmountFormula turns = null, bool isHidden = false) =>
        AddDynamicStatModifierEffect(targets, null, effectType, statType, turns, isHidden);

    /// <inheritdoc cref="AddDynamicStatModifierEffect(ITargetsSelector, EffectType, StatType, IAmountFormula, bool)"/>
    public AbilityBehaviour AddDynamicStatModifierEffect(
        ITargetsSelector targets, ITargetsSelector source, EffectType effectType, StatType statType, IAmountFormula turns = null, bool isHidden = false) =>
        new AddStatModifierEffectBehaviour(Logger, true, source, targets, effectType, statType, null, turns, isHidden);

    /// <inheritdoc cref="AddDynamicStatModifierEffect(ITargetsSelector, EffectType, StatType, IAmountFormula, bool)"/>
    public AbilityBehaviour AddDynamicStatModifierEffectToOwner(
        EffectType effectType, StatType statType, IAmountFormula turns = null, bool isHidden = false) =>
        AddDynamicStatModifierEffect(Owner, Owner, effectType, statType, turns, isHidden);

    public AbilityBehaviour AddStatOverrideEffect(
        ITargetsSelector targets, EffectType effectType, StatType statType, IAmountFormula amount, int? turns = null, bool isHidden = false) =>
        new AddStatOverrideEffectBehaviour(targets, effectType, statType, amount, turns, isHidden);

    public AbilityBehaviour AddStatOverrideEffectToOwner(EffectType effectType, StatType statType, IAmountFormula amount, int? turns = null) =>
        AddStatOverrideEffect(Owner, effectType, statType, amount, turns);

    public AbilityBehaviour AddExtraBlockEffectToOwner(EffectType effectType, IAmountFormula blockChance, IAmountFormula blockDamage, int? turns = null) =>
        new AddMultiValueStatEntryEffectBehaviour(
            Owner, effectType, [new(StatType.BlockChance, blockChance), new(StatType.BlockDamage, blockDamage)], turns);

    // Changes to the numbers of abilities

    public AbilityBehaviour AddAbilityStatModifierEffect(
        TargetsSelector source, TargetsSelector targets, EffectType effectType, AbilityConstantType statType, IAmountFormula amount, int? turns = null) =>
        new AddAbilityStatModifierEffectBehaviour(source, targets, effectType, statType, amount, turns);

    public AbilityBehaviour AddAbilityModification(ITargetsSelector unit, AbilityVarOrConst varOrConst, IAmountFormula amount) =>
        new AddAbilityModificationBehaviour(unit, varOrConst, amount);

    IAmountFormula Direct(int? amount) => amount is { } value ? Direct(value) : null;
}
