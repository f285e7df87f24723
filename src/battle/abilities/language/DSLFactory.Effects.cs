/*
 * Builds the behaviours with which abilities add, strengthen, weaken and remove effects; the
 * methods only construct and combine behaviour objects. The AddEffect overloads pack their
 * arguments into AddEffectBehaviourOptions and end in the one overload that creates
 * AddEffectBehaviour, which AddBondEffect reaches too. Level and turn changes work on a selection
 * of effects, so the overloads that take an owner go through EffectFromOwner first. Stat modifiers
 * are static, with an amount from the caller, or dynamic, with a null amount; both use
 * AddStatModifierEffectBehaviour and differ in a flag. Composite methods join simpler behaviours
 * with Foreach, If and &.
 */
using System.Runtime.CompilerServices;

namespace KalnBattle;

// Methods for behaviours that add, change and remove effects. Without a number of turns the default of the effect's type is used.
public partial class DSLFactory
{
    /// <summary>
    /// Passes null as the source, so each target becomes the source of its own effect. The number
    /// goes through Direct: 2 becomes a formula for 2, while an omitted number stays null in the
    /// options.
    /// </summary>
    public AbilityBehaviour AddEffect(EffectType effectType, IAbilityStateSelector? abilityState, ITargetsSelector targets, int? turns = null) =>
        AddEffect(effectType, abilityState, null, targets, new AddEffectBehaviourOptions { Turns = Direct(turns) });

    /// <summary>
    /// For a duration that is worked out by a formula. The null source has the same meaning as in
    /// the overload for numbers, and the formula reaches the options by way of the overload with
    /// five parameters.
    /// </summary>
    public AbilityBehaviour AddEffect(EffectType effectType, IAbilityStateSelector? abilityState, ITargetsSelector targets, IAmountFormula turns) =>
        AddEffect(effectType, abilityState, null, targets, turns);

    /// <param name="source">The source of the effects; null makes each target the source of its own.</param>
    public AbilityBehaviour AddEffect(
        EffectType effectType, IAbilityStateSelector? abilityState, ITargetsSelector? source, ITargetsSelector targets, IAmountFormula? turns) =>
        AddEffect(effectType, abilityState, source, targets, new AddEffectBehaviourOptions { Turns = turns });

    /// <inheritdoc cref="AddEffect(EffectType, IAbilityStateSelector, ITargetsSelector, ITargetsSelector, IAmountFormula)"/>
    [OverloadResolutionPriority(1)] // for "new() { ... }" and "null"
    public AbilityBehaviour AddEffect(
        EffectType effectType, IAbilityStateSelector? abilityState, ITargetsSelector? source, ITargetsSelector targets,
        AddEffectBehaviourOptions? options = null) =>
        new AddEffectBehaviour(Logger, effectType, abilityState, source, targets, options);

    /// <summary>
    /// Only packs the formula into options. The bonded entity is added by the overload that takes
    /// options, so both ways of calling set it in the same place.
    /// </summary>
    public AbilityBehaviour AddBondEffect(
        EffectType effectType, IAbilityStateSelector? abilityState, ITargetsSelector? source, ITargetsSelector targets, ITargetsSelector bondedEntity,
        IAmountFormula? turns) =>
        AddBondEffect(effectType, abilityState, source, targets, bondedEntity, new AddEffectBehaviourOptions { Turns = turns });

    /// <summary>
    /// The priority decides calls whose last argument is null or "new() { ... }", since that could
    /// be a formula or options. Missing options start from the default value. The "with" expression
    /// works on a copy, so the caller's options keep their own BondedEntity, but a value set there
    /// is replaced by the bondedEntity argument in the effect that is added.
    /// </summary>
    [OverloadResolutionPriority(1)]
    public AbilityBehaviour AddBondEffect(
        EffectType effectType, IAbilityStateSelector? abilityState, ITargetsSelector? source, ITargetsSelector targets, ITargetsSelector bondedEntity,
        AddEffectBehaviourOptions? options = null) =>
        AddEffect(effectType, abilityState, source, targets, (options ?? default) with { BondedEntity = bondedEntity });

    /// <summary>
    /// Both filters go to the behaviour as given, null included.
    /// AddOrUpdateStaticStatModifierEffect relies on this method with only an effect type, to clear
    /// the old modifier before it adds the new one.
    /// </summary>
    public AbilityBehaviour RemoveEffect(ITargetsSelector selector, EffectType? effectType = null, ReplaceableEffectType? replaceableEffectType = null) =>
        new RemoveEffectsBehaviour(selector, effectType, replaceableEffectType);

    public AbilityBehaviour RefreshEffects() => new RefreshEffectsBehaviour();
    /// <summary>
    /// Takes the effect itself and wraps it in a selector, so the effect is chosen when the
    /// behaviour is built and no type is passed. The overload with a selector and a type leaves the
    /// choice to the behaviour.
    /// </summary>
    public AbilityBehaviour ActivateEffect(IEntity effect) => new ActivateEffectBehaviour(Entity(effect), null);
    public AbilityBehaviour ActivateEffect(ITargetsSelector selector, EffectType effectType) => new ActivateEffectBehaviour(selector, effectType);
    /// <summary>
    /// Mirrors ActivateEffect: an effect given directly comes with a null type, a selector comes
    /// with the type to look for.
    /// </summary>
    public AbilityBehaviour DeactivateEffect(IEntity effect) => new DeactivateEffectBehaviour(Entity(effect), null);
    public AbilityBehaviour DeactivateEffect(ITargetsSelector selector, EffectType effectType) => new DeactivateEffectBehaviour(selector, effectType);
    /// <summary>
    /// The number is passed on without Direct, because this behaviour takes a nullable int and not
    /// a formula.
    /// </summary>
    public AbilityBehaviour AddBlockEnteringUnitsEffect(int? turns = null) => new AddBlockEnteringUnitsEffectBehaviour(turns);

    /// <summary>Lengthens an effect, or shortens it for a negative amount.</summary>
    public AbilityBehaviour ChangeEffectTurns(ITargetsSelector owner, EffectType effectType, IAmountFormula amount) =>
        new ChangeEffectTurnsBehaviour(EffectFromOwner(owner, effectType), amount);

    // Levels of effects. The default change is 1.

    /// <summary>Raises the level of the effect on targets that have it, and adds it at that level to the others.</summary>
    public AbilityBehaviour AddEffectOrIncreaseLevel(
        EffectType effectType, IAbilityStateSelector? abilityState, ITargetsSelector? source, ITargetsSelector targets, IAmountFormula level) =>
        Foreach(targets, target => If(
            HasEffect(target, effectType),
            IncreaseEffectLevel(target, effectType, level),
            AddEffect(effectType, abilityState, source, target, new AddEffectBehaviourOptions { StartLevel = level })));

    /// <summary>
    /// Looks up the effects by owner and leaves the rest to the overload below, which also fills in
    /// the default amount. EffectFromOwner yields the first effect of the type for each owner, so a
    /// second one of the same type on that owner keeps its level.
    /// </summary>
    public AbilityBehaviour IncreaseEffectLevel(ITargetsSelector owner, EffectType effectType, IAmountFormula? amount = null, IAmountFormula? max = null) =>
        IncreaseEffectLevel(EffectFromOwner(owner, effectType), amount, max);

    /// <summary>
    /// The selection must hold effects, not the units that own them. A null amount becomes One, but
    /// a null max is passed on as null.
    /// </summary>
    public AbilityBehaviour IncreaseEffectLevel(ITargetsSelector effect, IAmountFormula? amount = null, IAmountFormula? max = null) =>
        new IncreaseEffectLevelBehaviour(effect, amount ?? One, max);

    /// <summary>
    /// Takes effects only; a caller who has the owner wraps it as EffectFromOwner(owner,
    /// effectType) first. There is no lower limit to pass, unlike the max of IncreaseEffectLevel.
    /// </summary>
    public AbilityBehaviour DecreaseEffectLevel(ITargetsSelector effect, IAmountFormula? amount = null) =>
        new DecreaseEffectLevelBehaviour(effect, amount ?? One);

    /// <summary>Sets the level of the effect; 1 when no amount is given.</summary>
    public AbilityBehaviour SetEffectLevel(ITargetsSelector owner, EffectType effectType, IAmountFormula? amount = null) =>
        SetEffectLevel(EffectFromOwner(owner, effectType), amount ?? One);

    /// <summary>
    /// The amount is required here; the default of 1 belongs to the overload that takes an owner.
    /// </summary>
    public AbilityBehaviour SetEffectLevel(ITargetsSelector effect, IAmountFormula amount) => new SetEffectLevelBehaviour(effect, amount);

    // Effects that change a stat

    public AbilityBehaviour AddStaticStatModifierEffect(
        ITargetsSelector targets, EffectType effectType, StatType statType, IAmountFormula amount, IAmountFormula? turns, bool isHidden = false) =>
        new AddStatModifierEffectBehaviour(Logger, false, null, targets, effectType, statType, amount, turns, isHidden);

    /// <summary>
    /// Calls that leave out the turns end up here, because the overload with a formula for turns
    /// requires them. Direct keeps a missing number null.
    /// </summary>
    public AbilityBehaviour AddStaticStatModifierEffect(
        ITargetsSelector targets, EffectType effectType, StatType statType, IAmountFormula amount, int? turns = null, bool isHidden = false) =>
        AddStaticStatModifierEffect(targets, effectType, statType, amount, Direct(turns), isHidden);

    /// <summary>
    /// Converts in two steps: with amount 5 and turns 2, the 5 becomes a formula here and the 2
    /// becomes one in the overload above.
    /// </summary>
    public AbilityBehaviour AddStaticStatModifierEffect(
        ITargetsSelector targets, EffectType effectType, StatType statType, int amount, int? turns = null, bool isHidden = false) =>
        AddStaticStatModifierEffect(targets, effectType, statType, Direct(amount), turns, isHidden);

    /// <summary>
    /// Creates the behaviour directly because it names Owner as the source as well as the target,
    /// whereas the overloads with targets pass a null source.
    /// </summary>
    public AbilityBehaviour AddStaticStatModifierEffectToOwner(
        EffectType effectType, StatType statType, IAmountFormula amount, int? turns = null, bool isHidden = false) =>
        new AddStatModifierEffectBehaviour(Logger, false, Owner, Owner, effectType, statType, amount, Direct(turns), isHidden);

    /// <summary>Adds the effect, in place of one with another amount. Does nothing if it has this amount already.</summary>
    public AbilityBehaviour AddOrUpdateStaticStatModifierEffect(
        ITargetsSelector targets, EffectType effectType, StatType statType, IAmountFormula amount, IAmountFormula? turns = null, bool isHidden = false) =>
        If(
            !AmountIsEqual(amount, CurrentStatModifierAmount(targets, effectType, statType)),
            RemoveEffect(targets, effectType) & AddStaticStatModifierEffect(targets, effectType, statType, amount, turns, isHidden));

    /// <summary>Adds an effect that computes its amount itself.</summary>
    public AbilityBehaviour AddDynamicStatModifierEffect(
        ITargetsSelector targets, EffectType effectType, StatType statType, IAmountFormula? turns = null, bool isHidden = false) =>
        AddDynamicStatModifierEffect(targets, null, effectType, statType, turns, isHidden);

    /// <inheritdoc cref="AddDynamicStatModifierEffect(ITargetsSelector, EffectType, StatType, IAmountFormula, bool)"/>
    public AbilityBehaviour AddDynamicStatModifierEffect(
        ITargetsSelector targets, ITargetsSelector? source, EffectType effectType, StatType statType, IAmountFormula? turns = null, bool isHidden = false) =>
        new AddStatModifierEffectBehaviour(Logger, true, source, targets, effectType, statType, null, turns, isHidden);

    /// <inheritdoc cref="AddDynamicStatModifierEffect(ITargetsSelector, EffectType, StatType, IAmountFormula, bool)"/>
    public AbilityBehaviour AddDynamicStatModifierEffectToOwner(
        EffectType effectType, StatType statType, IAmountFormula? turns = null, bool isHidden = false) =>
        AddDynamicStatModifierEffect(Owner, Owner, effectType, statType, turns, isHidden);

    /// <summary>
    /// The turns stay a nullable int here and are not turned into a formula, unlike those of the
    /// stat modifiers.
    /// </summary>
    public AbilityBehaviour AddStatOverrideEffect(
        ITargetsSelector targets, EffectType effectType, StatType statType, IAmountFormula amount, int? turns = null, bool isHidden = false) =>
        new AddStatOverrideEffectBehaviour(targets, effectType, statType, amount, turns, isHidden);

    /// <summary>
    /// Offers no isHidden parameter, so the effect is added with the default, false.
    /// </summary>
    public AbilityBehaviour AddStatOverrideEffectToOwner(EffectType effectType, StatType statType, IAmountFormula amount, int? turns = null) =>
        AddStatOverrideEffect(Owner, effectType, statType, amount, turns);

    /// <summary>
    /// Puts both stats into one behaviour with a single effect type and a single number of turns,
    /// so chance and damage are added as a pair and not as two separately timed effects.
    /// </summary>
    public AbilityBehaviour AddExtraBlockEffectToOwner(EffectType effectType, IAmountFormula blockChance, IAmountFormula blockDamage, int? turns = null) =>
        new AddMultiValueStatEntryEffectBehaviour(
            Owner, effectType, [new(StatType.BlockChance, blockChance), new(StatType.BlockDamage, blockDamage)], turns);

    // Changes of ability variables and constants

    public AbilityBehaviour AddAbilityStatModifierEffect(
        TargetsSelector? source, TargetsSelector targets, EffectType effectType, AbilityConstantType statType, IAmountFormula amount, int? turns = null) =>
        new AddAbilityStatModifierEffectBehaviour(source, targets, effectType, statType, amount, turns);

    /// <summary>
    /// Takes neither an effect type nor a number of turns, in contrast to
    /// AddAbilityStatModifierEffect.
    /// </summary>
    public AbilityBehaviour AddAbilityModification(ITargetsSelector unit, AbilityVarOrConst varOrConst, IAmountFormula amount) =>
        new AddAbilityModificationBehaviour(unit, varOrConst, amount);

    /// <summary>
    /// Keeps "no number" apart from zero: null stays null, so that the default applies, while 0
    /// becomes a formula like any other number. The pattern variable is a plain int, so the inner
    /// call binds to the Direct overload for int and does not call this method again.
    /// </summary>
    private IAmountFormula? Direct(int? amount) => amount is { } value ? Direct(value) : null;
}
