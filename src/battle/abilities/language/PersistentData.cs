/*
 * Lets abilities keep numbers and lists of numbers on an actor under text keys, and read them back
 * later as an amount or a condition. Each class first selects the actor, then calculates the key,
 * and asks AbilityMemory for the component that holds the data. A reader finds what a writer
 * stored only if both select the same actor, the same store and an equal key text. Abilities that
 * share a store also share its keys, so a key that two of them use means one common entry. Without
 * an actor or a store, writers do nothing and readers give 0 or false.
 */
using System.Globalization;

namespace KalnBattle;

// Data that units keep from one event to the next. A unit has one store for all its active abilities and one for all its triggered ones; the ability parameter only selects the store.

internal static class AbilityMemory
{
    /// <summary>
    /// The active ability is checked first, so it decides if both are set. With neither set the
    /// result is null, which callers treat as having no store.
    /// </summary>
    public static PersistentDataComponent? Of(IEntity actor, AbilityOrEffect ability) =>
        ability.ActiveAbility != null ? actor.GetComponent<ActiveAbilityComponent>()
        : ability.TriggeredAbility != null ? actor.GetComponent<TriggeredAbilityComponent>()
        : null;

    /// <summary>
    /// The invariant culture keeps the text of a number, such as the sign of -1, equal on every
    /// machine. A numeric key 12 becomes "12" and so meets the same entry as the string key "12".
    /// </summary>
    public static string KeyFrom(IAmountFormula key, in AbilityEntities entities) => key.Calculate(entities).ToString(CultureInfo.InvariantCulture);
}

/// <summary>Stores a number for an actor.</summary>
public sealed class SetPersistentDataBehavior : AbilityBehaviour
{
    private readonly AbilityOrEffect _abilityType;
    private readonly ITargetsSelector _unit;
    /// <summary>
    /// Each constructor fills one of the two key fields; Execute looks at the string key only when
    /// this one is null.
    /// </summary>
    private readonly IAmountFormula? _key;
    private readonly IStringFormula? _stringKey;
    private readonly IAmountFormula _value;

    public SetPersistentDataBehavior(AbilityOrEffect abilityType, ITargetsSelector unit, IAmountFormula key, IAmountFormula value) =>
        (_abilityType, _unit, _key, _value) = (abilityType, unit, key, value);

    public SetPersistentDataBehavior(AbilityOrEffect abilityType, ITargetsSelector unit, IStringFormula key, IAmountFormula value) =>
        (_abilityType, _unit, _stringKey, _value) = (abilityType, unit, key, value);

    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        if (_unit.SelectActor(entities) is not { } actor) return default;
        var key = _key != null ? AbilityMemory.KeyFrom(_key, entities) : _stringKey?.Calculate(entities)?.Value;
        if (key == null) return default;
        // Calculated before the write, so a value formula that reads the same key still gets the
        // old number.
        var value = _value.Calculate(entities);
        AbilityMemory.Of(actor, _abilityType)?.PersistData(key, value);
        return default;
    }
}

/// <summary>Adds to a stored number of an actor.</summary>
public sealed class AddPersistentDataBehavior(AbilityOrEffect abilityType, ITargetsSelector unit, IStringFormula key, IAmountFormula value) : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        if (unit.SelectActor(entities) is not { } actor) return default;
        var name = key.Calculate(entities)?.Value;
        int amount = value.Calculate(entities);
        // A missing entry counts as 0: adding 3 stores 3 the first time and 6 the second.
        if (name != null && AbilityMemory.Of(actor, abilityType) is { } memory) memory.PersistData(name, (memory.TryGetPersistData<int>(name) ?? 0) + amount);
        return default;
    }
}

/// <summary>A stored number of an actor; initially 0.</summary>
public sealed class GetPersistentDataFormula : ASimpleAmountFormula
{
    private readonly AbilityOrEffect _abilityType;
    private readonly ITargetsSelector _unit;
    private readonly IAmountFormula? _key;
    private readonly IStringFormula? _stringKey;

    public GetPersistentDataFormula(AbilityOrEffect abilityType, ITargetsSelector unit, IAmountFormula key) =>
        (_abilityType, _unit, _key) = (abilityType, unit, key);

    public GetPersistentDataFormula(AbilityOrEffect abilityType, ITargetsSelector unit, IStringFormula key) =>
        (_abilityType, _unit, _stringKey) = (abilityType, unit, key);

    /// <summary>
    /// A result of 0 can mean a stored 0 as well as a missing actor, key, store or entry; callers
    /// cannot tell these apart.
    /// </summary>
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default)
    {
        if (_unit.SelectActor(entities) is not { } actor) return 0;
        var key = _key != null ? AbilityMemory.KeyFrom(_key, entities) : _stringKey?.Calculate(entities)?.Value;
        return key != null ? AbilityMemory.Of(actor, _abilityType)?.TryGetPersistData<int>(key) ?? 0 : 0;
    }
}

/// <summary>Adds a number to a stored list of an actor, even if the list has it already.</summary>
public sealed class AddToPersistentDataListBehaviour(AbilityOrEffect abilityType, ITargetsSelector unit, IAmountFormula intKey, IAmountFormula value)
    : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        if (unit.SelectActor(entities) is not { } actor) return default;
        var key = AbilityMemory.KeyFrom(intKey, entities);
        int number = value.Calculate(entities);
        // Stores a new list with the number at the end instead of changing the one that was read:
        // [4, 7] and 4 give [4, 7, 4].
        if (AbilityMemory.Of(actor, abilityType) is { } memory) memory.PersistDataList(key, [.. memory.TryGetPersistDataList<int>(key) ?? [], number]);
        return default;
    }
}

/// <summary>
/// Holds if the list under the key contains the number. The type of the event is not examined, so
/// the condition can be used with any event.
/// </summary>
public sealed class IsInPersistentDataListTrigger(AbilityOrEffect abilityType, ITargetsSelector unit, IAmountFormula intKey, IAmountFormula value)
    : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType)
    {
        if (unit.SelectActor(entities) is not { } actor) return false;
        var key = AbilityMemory.KeyFrom(intKey, entities);
        int number = value.Calculate(entities);
        // The comparison with true turns the null of a missing store or list into false.
        return AbilityMemory.Of(actor, abilityType)?.TryGetPersistDataList<int>(key)?.Contains(number) == true;
    }
}
