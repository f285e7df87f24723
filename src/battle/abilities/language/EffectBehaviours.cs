/*
 * Adds, changes and removes effects by selecting entities, calculating numbers and calling the
 * operation processor. Behaviours based on AddEffectBehaviourBase first collect pairs of source
 * and owner, then give the processor an EffectBuilder, a callback that creates the effect from a
 * blueprint and fills its components. What a builder captures is therefore what the new effect
 * holds. The behaviours for existing effects select them and request one operation for each. Every
 * Execute here returns a default result, so later behaviours can't read an outcome from it.
 */
using KalnCore;

namespace KalnBattle;

// Behaviours that add, change and remove effects.

/// <summary>How an effect is added. Without a number of turns the default of its type is used.</summary>
public struct AddEffectBehaviourOptions
{
    /// <summary>The entity at the other end, for a bond.</summary>
    public ITargetsSelector? BondedEntity;

    /// <summary>
    /// Calculated once per execution, so all targets get the same number of turns.
    /// </summary>
    public IAmountFormula? Turns;

    /// <summary>The initial level; 1 when null.</summary>
    public IAmountFormula? StartLevel;

    /// <summary>The effect of which the new ones are parts. They end together with it.</summary>
    public ITargetsSelector? PartOf;
}

/// <summary>Base of behaviours that add effects. Without a source each target is the source of its own effect.</summary>
public abstract class AddEffectBehaviourBase(ITargetsSelector? source, ITargetsSelector targets, EffectType effectType) : AbilityBehaviour
{
    /// <summary>
    /// Gives derived classes the type for their own calls and log entries, without storing the
    /// constructor parameter a second time.
    /// </summary>
    protected EffectType EffectType => effectType;

    /// <summary>The targets with their sources. They are selected before the first effect is added, because an added effect may change what is selected.</summary>
    protected List<(IEntity Source, IEntity Owner)> SelectOwners(in AbilityEntities entities)
    {
        // A list of its own, so the pairs stay fixed while effects are being added.
        var owners = new List<(IEntity, IEntity)>();
        var selected = targets.Select(entities);
        // One source is shared by all targets. If a selector is given but finds nothing, the
        // fallback is the same as without one: for targets A and B the pairs become (A, A) and (B,
        // B). Null targets are dropped.
        var common = source?.SelectFirst(entities);
        foreach (var owner in selected)
            if (owner != null) owners.Add((common ?? owner, owner));
        return owners;
    }

    /// <summary>
    /// Uses one builder and one set of options for all owners, so it only suits effects whose
    /// values don't differ by target. AddStatOverrideEffectBehaviour makes its own calls for that
    /// reason.
    /// </summary>
    protected void AddEffects(
        List<(IEntity Source, IEntity Owner)> owners, IOperationProcessor processor, EffectBuilder builder, in AddEffectOptions options)
    {
        foreach (var (from, owner) in owners) processor.AddEffect(from, owner, builder, effectType, options);
    }
}

/// <summary>
/// Adds effects that carry no numbers of their own, only the state of the ability and, if wanted, a
/// bond to another entity.
/// </summary>
public sealed class AddEffectBehaviour(
    IKalnLogger logger, EffectType effectType, IAbilityStateSelector? abilityState, ITargetsSelector? source, ITargetsSelector targets,
    AddEffectBehaviourOptions? options = null) : AddEffectBehaviourBase(source, targets, effectType)
{
    /// <summary>
    /// Missing options become the default value: no bond, no parent, no turns given, and level 1
    /// through the fallback in Execute.
    /// </summary>
    private readonly AddEffectBehaviourOptions _options = options ?? default;

    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        // Has to come before the loop, which already changes the effects in play.
        var owners = SelectOwners(entities);
        // Turns and level are calculated here once for all owners. Turns stay null without a
        // formula, and the parent is null when no effect is selected.
        var options = new AddEffectOptions { Turns = _options.Turns?.Calculate(entities), StartLevel = _options.StartLevel?.Calculate(entities) ?? 1, ParentEffect = _options.PartOf?.SelectFirst(entities) };
        foreach (var (from, owner) in owners) processor.AddEffect(from, owner, GetEffectBuilder(entities), EffectType, options);
        return default;
    }

    /// <summary>Builds effects with the state of the ability, bonded to the entity if there is one.</summary>
    public static EffectBuilder GetEffectBuilder(AbilityStateReference abilityState, EntityId bondedEntityId) =>
        bondedEntityId == EntityId.NO_ENTITY ? DefaultEffectBuilder(abilityState) : DefaultBondEffectBuilder(abilityState, bondedEntityId);

    /// <summary>
    /// The state is captured when the builder is made, not when the effect is created. The effect
    /// type handed to the callback isn't needed for this and is ignored.
    /// </summary>
    public static EffectBuilder DefaultEffectBuilder(AbilityStateReference abilityState) => (id, _) =>
    {
        var effect = Blueprints.Effect(id);
        effect.GetComponent<EffectComponent>().AbilityState = abilityState;
        return effect;
    };

    /// <summary>
    /// Needs a blueprint of its own, because the bond is stored in a BondComponent. Only the id of
    /// the other entity is kept, not the entity.
    /// </summary>
    public static EffectBuilder DefaultBondEffectBuilder(AbilityStateReference abilityState, EntityId bondedEntityId) => (id, _) =>
    {
        var effect = Blueprints.BondEffect(id);
        effect.GetComponent<EffectComponent>().AbilityState = abilityState;
        effect.GetComponent<BondComponent>().BondedEntityId = bondedEntityId;
        return effect;
    };

    private EffectBuilder GetEffectBuilder(in AbilityEntities entities)
    {
        // NO_ENTITY is the sign for an effect without a bond, and the static overload chooses the
        // blueprint by it.
        var bondedEntityId = EntityId.NO_ENTITY;
        if (_options.BondedEntity is { } bondedEntity)
        {
            bondedEntityId = bondedEntity.SelectActor(entities, UnitSelectionType.Any)?.Id ?? EntityId.NO_ENTITY;
            // A bond was asked for but its other end is missing. This is only logged: the id stays
            // NO_ENTITY, so an ordinary effect without a BondComponent is added.
            if (bondedEntityId == EntityId.NO_ENTITY)
                logger.Log(
                    "AddEffectBehaviour: Trying to add bond effect but did not find bonded entity", LogTopic.BattleLogic, LogLevel.Error,
                    StackDict.New("EffectType", EffectType));
        }
        // Without a selector for the state, the effect gets a default reference.
        return GetEffectBuilder(abilityState?.Select(entities) ?? default, bondedEntityId);
    }
}

/// <summary>Adds an effect that changes a variable or constant of the unit's abilities.</summary>
public sealed class AddAbilityStatModifierEffectBehaviour(
    TargetsSelector? source, TargetsSelector targets, EffectType effectType, AbilityVarOrConst statType, IAmountFormula amount, int? turns)
    : AddEffectBehaviourBase(source, targets, effectType)
{
    /// <summary>
    /// The amount is calculated once, after the owners are chosen and before the first effect is
    /// added, so all owners get the same amount and none is influenced by an effect added here.
    /// </summary>
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        var owners = SelectOwners(entities);
        var value = amount.Calculate(entities, PreviousResult);
        AddEffects(owners, processor, AbilityStatModifierBuilder, new() { Turns = turns });
        return default;

        // Runs when the operation creates an effect, and writes the amount calculated above.
        // Calculating inside it could give a different number for each owner.
        IEntity AbilityStatModifierBuilder(EntityId id, EffectType _)
        {
            var effect = Blueprints.AbilityStatModifierEffect(id);
            var component = effect.GetComponent<AbilityStatModifierComponent>();
            (component.VarOrConst, component.Amount) = (statType, value);
            return effect;
        }
    }
}

/// <summary>Adds an effect that keeps units from entering the owner, which is a tile.</summary>
public sealed class AddBlockEnteringUnitsEffectBehaviour(int? turns = null) : AbilityBehaviour
{
    /// <summary>
    /// Captures nothing, so a single static instance serves all behaviours of this class.
    /// </summary>
    private static readonly EffectBuilder _builder = static (id, _) => Blueprints.Effect(id);

    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        // The owner in the entities is both source and owner of the effect. There is no selector,
        // so the ability has to belong to the tile that is to be blocked.
        processor.AddEffect(entities.Owner, entities.Owner, _builder, EffectType.BlockEnteringUnits, new() { Turns = turns });
        return default;
    }
}

/// <summary>
/// Keeps the formula instead of a number, because the amount is only worked out inside the builder.
/// </summary>
public readonly record struct MultiValueStatEntryEffectData(StatType StatType, IAmountFormula Amount);

/// <summary>Adds an effect that gives values to multi-value stats. The amounts are only calculated when the effect is really new.</summary>
public sealed class AddMultiValueStatEntryEffectBehaviour(
    ITargetsSelector targets, EffectType effectType, List<MultiValueStatEntryEffectData> stats, int? turns)
    : AddEffectBehaviourBase(null, targets, effectType)
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        // The builder needs the entities, but a local function can't capture an in parameter, so
        // it captures this copy.
        var context = entities;
        AddEffects(SelectOwners(entities), processor, MultiValueStatEntryBuilder, new() { Turns = turns });
        return default;

        // Runs only when the operation asks for a new effect, which is what delays the
        // calculation. All formulas see the same entities, whichever owner the effect is for, so
        // an amount can't depend on the owner through the active target.
        IEntity MultiValueStatEntryBuilder(EntityId id, EffectType _)
        {
            var effect = Blueprints.MultiValueStatEntryEffect(id);
            var component = effect.GetComponent<MultiValueStatEntryComponent>();
            foreach (var stat in stats) component.Stats.Add(new(stat.StatType, stat.Amount.Calculate(context, PreviousResult)));
            return effect;
        }
    }
}

/// <summary>Adds an effect that changes a stat, by a given amount or by one that the effect computes itself.</summary>
public sealed class AddStatModifierEffectBehaviour(
    IKalnLogger logger, bool isDynamic, ITargetsSelector? source, ITargetsSelector targets, EffectType effectType, StatType statType, IAmountFormula? amount,
    IAmountFormula? turns, bool isHidden) : AddEffectBehaviourBase(source, targets, effectType)
{
    /// <summary>
    /// Calculates amount and duration once for all owners, then reports doubtful parameters and
    /// adds the effects in any case.
    /// </summary>
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        var owners = SelectOwners(entities);
        // Without a formula the value is 0. That is expected for a dynamic modifier, and logged as
        // an error for a static one.
        var value = amount?.Calculate(entities, PreviousResult) ?? 0;
        var duration = turns?.Calculate(entities, PreviousResult);
        CheckParametersAndLogErrors();
        // The value goes out twice, in the effect through the builder and in the options for the
        // operation. The two must stay equal.
        AddEffects(owners, processor, StatModifierBuilder(isDynamic, statType, value, isHidden), new() { Turns = duration, StatModifierValue = value });
        return default;
    }

    /// <summary>
    /// Depends on its arguments alone, so other code can build the same kind of effect without a
    /// behaviour.
    /// </summary>
    public static EffectBuilder StatModifierBuilder(bool isDynamic, StatType statType, int amount, bool isHidden) => (id, _) =>
    {
        var effect = Blueprints.StatModifierEffect(id);
        var component = effect.GetComponent<StatModifierComponent>();
        (component.StatType, component.Amount, component.IsDynamic, component.IsHidden) = (statType, amount, isDynamic, isHidden);
        return effect;
    };

    /// <summary>
    /// The valid combinations are dynamic without an amount and static with one. The two conditions
    /// exclude each other, so at most one message is logged, and execution goes on after it.
    /// </summary>
    private void CheckParametersAndLogErrors()
    {
        if (isDynamic && amount != null) Log("Adding dynamic stat modifier but specified an amount. The amount will not be used.");
        if (!isDynamic && amount == null) Log("Adding static stat modifier but did not specify an amount. The amount will be 0");

        void Log(string message) =>
            logger.Log($"AddStatModifierEffectBehaviour: {message}", LogTopic.BattleLogic, LogLevel.Error, StackDict.New("EffectType", EffectType));
    }
}

/// <summary>Adds an effect that overrides a stat. The amount is calculated for each target, as the active target.</summary>
public sealed class AddStatOverrideEffectBehaviour(
    ITargetsSelector targets, EffectType effectType, StatType statType, IAmountFormula amount, int? turns, bool isHidden = false)
    : AddEffectBehaviourBase(null, targets, effectType)
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        foreach (var (_, owner) in SelectOwners(entities))
        {
            // Calculated inside the loop with the owner as active target. If the formula reads a
            // value of the target that is 5 for one unit and 8 for the next, their overrides
            // differ accordingly.
            var value = amount.Calculate(new AbilityEntities(entities, owner), PreviousResult);
            processor.AddEffect(owner, owner, StatOverrideBuilder, EffectType, new() { Turns = turns });

            // Declared inside the loop so that each builder captures the value of its own owner.
            // Moved outside, it could no longer tell the owners apart.
            IEntity StatOverrideBuilder(EntityId id, EffectType _)
            {
                var effect = Blueprints.StatOverrideEffect(id);
                var component = effect.GetComponent<StatOverrideComponent>();
                (component.StatType, component.Amount, component.IsHidden) = (statType, value, isHidden);
                return effect;
            }
        }
        return default;
    }
}

/// <summary>Activates the effects of the targets, or only those of a type.</summary>
public sealed class ActivateEffectBehaviour(ITargetsSelector targetsSelector, EffectType? effectType) : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        // An effect of another type is passed over without notice, and an empty selection does
        // nothing.
        foreach (var effect in targetsSelector.SelectEffects(entities))
            if (effect.IsEffect(effectType)) processor.ActivateEffect(effect);
        return default;
    }
}

/// <summary>Deactivates the effects of the targets, or only those of a type.</summary>
public sealed class DeactivateEffectBehaviour(ITargetsSelector targetsSelector, EffectType? effectType) : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        // Only requests deactivation. To take effects away, use RemoveEffectsBehaviour.
        foreach (var effect in targetsSelector.SelectEffects(entities))
            if (effect.IsEffect(effectType)) processor.DeactivateEffect(effect);
        return default;
    }
}

/// <summary>Removes the effects of the targets, or only those of a type or group.</summary>
public sealed class RemoveEffectsBehaviour(ITargetsSelector targetsSelector, EffectType? effectType, ReplaceableEffectType? replaceableEffectType)
    : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        foreach (var effect in targetsSelector.SelectEffects(entities))
        {
            // Read once, because both filters below compare it.
            var type = effect.GetComponent<EffectComponent>().EffectType;
            // The group isn't stored in the effect but looked up from its type. Both filters must
            // match when both are given: an effect of the right group but of another type stays.
            if (replaceableEffectType != null && StaticBattleRules.Effect.GetReplaceableEffectType(type) != replaceableEffectType) continue;
            if (effectType == null || type == effectType) processor.RemoveEffect(effect);
        }
        return default;
    }
}

/// <summary>
/// Passes one calculated number of turns to the operation for each selected entity. The selector
/// has to yield the effects themselves, since Select is used here and not SelectEffects.
/// </summary>
public sealed class ChangeEffectTurnsBehaviour(ITargetsSelector effect, IAmountFormula amount) : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        // Calculated before the loop, so a change to the first effect can't alter the number used
        // for the next.
        var turns = amount.Calculate(entities);
        foreach (var entity in effect.Select(entities)) processor.ChangeEffectTurns(entity, turns);
        return default;
    }
}

/// <summary>
/// Raises the level of the selected effects by the same number, with an optional upper limit that
/// the operation receives along with it.
/// </summary>
public sealed class IncreaseEffectLevelBehaviour(ITargetsSelector effects, IAmountFormula amount, IAmountFormula? maximum) : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        var levels = amount.Calculate(entities);
        // Stays null without a formula, which tells the operation that no limit was given. It is
        // not replaced by 0, which would be a limit.
        var highest = maximum?.Calculate(entities);
        foreach (var entity in effects.Select(entities)) processor.IncreaseEffectLevel(entity, levels, highest);
        return default;
    }
}

/// <summary>
/// The counterpart of IncreaseEffectLevelBehaviour, without a limit parameter.
/// </summary>
public sealed class DecreaseEffectLevelBehaviour(ITargetsSelector effects, IAmountFormula amount) : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        // The amount says by how much to lower, so a formula that gives 2 asks for two levels
        // less. It is passed on without a change of sign or a check against the current level.
        var levels = amount.Calculate(entities);
        foreach (var entity in effects.Select(entities)) processor.DecreaseEffectLevel(entity, levels);
        return default;
    }
}

/// <summary>
/// Sets a level outright, whereas the increase and decrease behaviours work relative to the current
/// one.
/// </summary>
public sealed class SetEffectLevelBehaviour(ITargetsSelector effect, IAmountFormula amount) : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        // Calculated once, so all selected effects end up with the same requested level. Its range
        // isn't checked here.
        var level = amount.Calculate(entities);
        foreach (var entity in effect.Select(entities)) processor.SetEffectLevel(entity, level);
        return default;
    }
}

/// <summary>Refreshes every effect in play.</summary>
public sealed class RefreshEffectsBehaviour : AbilityBehaviour
{
    /// <summary>
    /// Selects nothing and ignores the entities. The trigger Custom marks the refresh as requested
    /// by an ability.
    /// </summary>
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        processor.RefreshEffects(new RefreshEffectOptions(RefreshEffectType.Automatically, RefreshEffectTrigger.Custom));
        return default;
    }
}

/// <summary>Raises or lowers a variable or constant of all abilities of a unit.</summary>
public sealed class AddAbilityModificationBehaviour(ITargetsSelector unit, AbilityVarOrConst varType, IAmountFormula amount) : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        // The amount is only calculated when a unit is found. Its sign decides the direction: 2
        // raises the value and -2 lowers it.
        if (unit.SelectUnit(entities) is { } selected) processor.AddUnitActiveAbilityModification(selected, varType, amount.Calculate(entities));
        return default;
    }
}
