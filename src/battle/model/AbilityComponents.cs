using System.Collections;
using System.Diagnostics.CodeAnalysis;
using KalnCore;

namespace KalnBattle;

/// <summary>Facts that abilities remember from one event to the next, by key. A key always holds one kind of value.</summary>
public abstract class PersistentDataComponent : BaseComponent
{
    public Dictionary<string, object> PersistentData { get; set; } = [];

    public void PersistData(string key, bool data) => PersistData(key, data ? 1 : 0);
    public void PersistData<T>(string key, T value) where T : struct => PersistentData[key] = value;
    public void PersistDataList<T>(string key, List<T> list) => PersistentData[key] = list;

    /// <summary>Whether a number above 0 is stored, as it is for true.</summary>
    public bool TryGetPersistData(string key) => TryGetPersistData<int>(key) > 0;

    public T? TryGetPersistData<T>(string key) where T : struct =>
        PersistentData.TryGetValue(key, out var value) ? (T)value : null;

    /// <summary>The list itself, not a copy.</summary>
    public List<T>? TryGetPersistDataList<T>(string key) =>
        PersistentData.TryGetValue(key, out var list) ? (List<T>)list : null;

    public void ClearPersistentData(string key) => PersistentData.Remove(key);

    /// <summary>Gives the other component the same data, in lists of its own.</summary>
    public void CopyPersistentData(PersistentDataComponent copy)
    {
        copy.PersistentData = new(PersistentData);
        foreach (var (key, value) in PersistentData)
            if (value is IList list)
                copy.PersistentData[key] = Activator.CreateInstance(list.GetType(), list)!;
    }
}

/// <summary>Abilities in the order in which they were added, at most one for each type. Units have few, so a search reads their types in turn.</summary>
public abstract class AbilityKeyedCollection<TType, TAbility> : IReadOnlyList<TAbility>
    where TType : struct, Enum
    where TAbility : class
{
    private readonly List<TType> _types = [];
    private readonly List<TAbility> _abilities = [];

    public int Count => _abilities.Count;
    public TAbility this[int index] => _abilities[index];
    public TAbility this[TType type] => GetOrNull(type) ?? throw new KeyNotFoundException($"There is no ability {type}");

    public bool Contains(TType type) => _types.Contains(type);

    public TAbility? GetOrNull(TType type)
    {
        var index = _types.IndexOf(type);
        return index < 0 ? null : _abilities[index];
    }

    public bool TryGetValue(TType type, [NotNullWhen(true)] out TAbility? ability) => (ability = GetOrNull(type)) != null;

    public void Add(TAbility ability)
    {
        var type = TypeOf(ability);
        if (Contains(type)) throw new ArgumentException($"There is an ability {type} already", nameof(ability));
        _types.Add(type);
        _abilities.Add(ability);
    }

    public bool Remove(TType type)
    {
        var index = _types.IndexOf(type);
        if (index < 0) return false;
        _types.RemoveAt(index);
        _abilities.RemoveAt(index);
        return true;
    }

    public List<TAbility>.Enumerator GetEnumerator() => _abilities.GetEnumerator();
    IEnumerator<TAbility> IEnumerable<TAbility>.GetEnumerator() => GetEnumerator();
    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    protected abstract TType TypeOf(TAbility ability);
}

/// <summary>An ability that a player chooses to use, with all that changes about it during the battle.</summary>
public sealed class ActiveAbility(ActiveAbilityType activeAbilityType, AbilityState abilityState)
{
    private AbilityState _abilityState = abilityState;

    /// <summary>Uses since the latest reset.</summary>
    public int AmountOfTimesUsed;

    /// <summary>Uses in the whole battle.</summary>
    public int TotalUsageCount;

    /// <summary>The turn of the latest use; null after a reset, which <see cref="UnresetedLastTurnUsed"/> outlasts.</summary>
    public int? LastTurnUsed;

    public int? UnresetedLastTurnUsed;

    /// <summary>False once the ability is used up.</summary>
    public bool CanStillBeUsed = true;

    public int? RemainingCooldownTurns = 0;
    public bool IsDisabled;

    /// <summary>Null for abilities that need no ammunition.</summary>
    public int? AmmoCost;

    public bool HasEnoughAmmo = true;

    public ActiveAbilityType AbilityName { get; } = activeAbilityType;

    /// <summary>Takes precedence over the ability's own state while it is set.</summary>
    public AbilityState? OverrideAbilityState;

    public AbilityState AbilityState => OverrideAbilityState ?? _abilityState;
    public bool IsInCooldown => RemainingCooldownTurns > 0;
    public bool CanCurrentlyBeUsed => CanStillBeUsed && !IsDisabled && !IsInCooldown && (AmmoCost == null || HasEnoughAmmo);

    public void SetState(int level, int variableMultiplierPercentage) =>
        _abilityState = new(level, variableMultiplierPercentage);

    public void SetLevel(int level) => SetState(level, _abilityState.VariableMultiplierPercentage);

    public void SetVariableMultiplierPercentage(int variableMultiplierPercentage) =>
        _abilityState = new(_abilityState.Level, variableMultiplierPercentage);

    public ActiveAbility Copy() => (ActiveAbility)MemberwiseClone();

    public override string ToString() =>
        $"[ActiveAbility Name: {AbilityName} Level: {AbilityState.Level} " +
        $"VariableAffectingMultiplier: {AbilityState.VariableMultiplierPercentage} Can be used: {CanStillBeUsed}]";
}

public sealed class ActiveAbilityKeyedCollection : AbilityKeyedCollection<ActiveAbilityType, ActiveAbility>
{
    protected override ActiveAbilityType TypeOf(ActiveAbility ability) => ability.AbilityName;
}

/// <summary>An effect that keeps a unit from using its abilities, and whether it also blocks the unit's attack and a machine's first ability.</summary>
public readonly record struct ActiveAbilityBlocker(
    EntityId PlayerId, EntityId EffectId, bool IncludeNormalAttack, bool IncludeMachinePrimaryAbility);

public sealed class ActiveAbilityComponent : PersistentDataComponent
{
    public static readonly ComponentId ComponentId = ComponentIds[typeof(ActiveAbilityComponent)];

    /// <summary>The effects that block the unit's abilities.</summary>
    public OrderedDictionary<EntityId, ActiveAbilityBlocker> Blockers = [];

    public ActiveAbilityKeyedCollection Abilities = new();
    public ActiveAbilityType NormalAttackType;
    public ActiveAbilityType RepairType;
    public ActiveAbilityType PrimaryMachineAbilityType;
    public ActiveAbilityType SecondaryMachineAbilityType;

    public override ComponentId GetComponentId() => ComponentId;

    public ActiveAbility? GetOrNull(ActiveAbilityType abilityType) => Abilities.GetOrNull(abilityType);
    public ActiveAbility? GetNormalAttack() => GetOrNull(NormalAttackType);

    /// <summary>The first ability that is neither a regular attack nor a regular heal or repair.</summary>
    public ActiveAbility? GetActive()
    {
        foreach (var ability in Abilities)
            if (StaticBattleRules.ActiveAbility.IsActiveAbility(ability.AbilityName))
                return ability;
        return null;
    }

    public ActiveAbility? GetActive(ActiveAbilityType ability) => GetOrNull(ability);

    /// <summary>A new list of the abilities that are used up.</summary>
    public List<ActiveAbility> GetUsedAbilities() => GetAbilities(canStillBeUsed: false);

    /// <summary>A new list of the abilities that are not used up.</summary>
    public List<ActiveAbility> GetUnusedAbilities() => GetAbilities(canStillBeUsed: true);

    public bool HasUnusedAbility(ActiveAbilityType activeAbilityType) =>
        GetOrNull(activeAbilityType) is { CanStillBeUsed: true };

    /// <summary>Does nothing when the unit has the ability already. The latest regular attack becomes the normal one.</summary>
    public void Add(ActiveAbilityType abilityType, AbilityState abilityState)
    {
        if (Abilities.Contains(abilityType)) return;
        if (StaticBattleRules.ActiveAbility.IsRegularAttack(abilityType)) NormalAttackType = abilityType;
        if (StaticBattleRules.ActiveAbility.IsRegularRepair(abilityType)) RepairType = abilityType;
        Abilities.Add(new(abilityType, abilityState));
    }

    public bool ActiveAbilitiesAreBlocked() => Blockers.Count > 0;

    public bool NormalAttackIsBlocked()
    {
        foreach (var (_, blocker) in Blockers)
            if (blocker.IncludeNormalAttack)
                return true;
        return false;
    }

    public bool MachinePrimaryAbilityIsBlocked()
    {
        foreach (var (_, blocker) in Blockers)
            if (blocker.IncludeMachinePrimaryAbility)
                return true;
        return false;
    }

    private List<ActiveAbility> GetAbilities(bool canStillBeUsed)
    {
        List<ActiveAbility> abilities = [];
        foreach (var ability in Abilities)
            if (ability.CanStillBeUsed == canStillBeUsed) abilities.Add(ability);
        return abilities;
    }

    public override IComponent Copy()
    {
        var copy = (ActiveAbilityComponent)base.Copy();
        copy.Blockers = new(Blockers);
        copy.Abilities = new();
        foreach (var ability in Abilities) copy.Abilities.Add(ability.Copy());
        CopyPersistentData(copy);
        return copy;
    }

    public override string ToString() => $"[ActiveAbilities {string.Join(", ", Abilities)}]";
}

/// <summary>The amounts that are added to the variables and constants of all abilities of a unit.</summary>
public sealed class ActiveAbilityModificationsComponent : BaseComponent
{
    public static readonly ComponentId ComponentId = ComponentIds[typeof(ActiveAbilityModificationsComponent)];

    public OrderedDictionary<AbilityVarOrConst, ModificationConfig> Modifications = [];

    public override ComponentId GetComponentId() => ComponentId;

    /// <summary>Sets the modification back to 0, with an optional upper limit.</summary>
    public void Init(AbilityVarOrConst type, int? maxAmount) => Modifications[type] = new(0, maxAmount);

    public void Add(AbilityVarOrConst type, int amount)
    {
        Modifications.TryGetValue(type, out var modification);
        var sum = modification.Amount + amount;
        Modifications[type] = modification with { Amount = Math.Min(sum, modification.MaxAmount ?? int.MaxValue) };
    }

    public int Get(AbilityVarOrConst type) => Modifications.TryGetValue(type, out var modification) ? modification.Amount : 0;

    public override IComponent Copy() => new ActiveAbilityModificationsComponent { Modifications = new(Modifications) };

    public override string ToString() =>
        $"[ActiveAbilityModifications Modifications: {Modifications.ToStringIncludingContent()}]";

    public readonly record struct ModificationConfig(int Amount, int? MaxAmount);
}

/// <summary>An ability that reacts to battle events.</summary>
public sealed class TriggeredAbility(TriggeredAbilityConfigId configId, AbilityState abilityState)
{
    public TriggeredAbilityConfigId ConfigId { get; } = configId;
    public AbilityState AbilityState = abilityState;
    public bool HasBeenTriggered;
    public int TriggeredAmount;

    public TriggeredAbilityType Type => ConfigId.AbilityType;

    public TriggeredAbility Copy() => (TriggeredAbility)MemberwiseClone();
}

public sealed class TriggeredAbilityKeyedCollection : AbilityKeyedCollection<TriggeredAbilityType, TriggeredAbility>
{
    protected override TriggeredAbilityType TypeOf(TriggeredAbility ability) => ability.Type;
}

public sealed class TriggeredAbilityComponent : PersistentDataComponent
{
    public static readonly ComponentId ComponentId = ComponentIds[typeof(TriggeredAbilityComponent)];

    public TriggeredAbilityKeyedCollection Abilities = new();

    /// <summary>How the computer player is to play the unit.</summary>
    public List<UnitSpecificBehaviourType> Behaviours = [];

    public override ComponentId GetComponentId() => ComponentId;

    public bool HasAbility(TriggeredAbilityType abilityType) => Abilities.Contains(abilityType);
    public bool HasBeenTriggered(TriggeredAbilityType abilityType) => Abilities.GetOrNull(abilityType) is { HasBeenTriggered: true };

    public void MarkAsTriggered(TriggeredAbilityType abilityType)
    {
        if (!Abilities.TryGetValue(abilityType, out var ability)) return;
        ability.HasBeenTriggered = true;
        ability.TriggeredAmount++;
    }

    public AbilityState? GetAbilityState(TriggeredAbilityType abilityType) => Abilities.GetOrNull(abilityType)?.AbilityState;

    public void SetAbilityLevelForAll(int value)
    {
        if (Abilities.Count == 0) return;
        var level = new Level(value);
        foreach (var ability in Abilities) ability.AbilityState.Level = level;
    }

    public void SetAbilityVariableMultiplierPercentageForAll(int value)
    {
        foreach (var ability in Abilities) ability.AbilityState.VariableMultiplierPercentage = value;
    }

    /// <summary>Adds the ability, unless the unit has one of this type already, whatever its variant.</summary>
    public void Add(TriggeredAbilityConfigId abilityId, AbilityState abilityState)
    {
        if (!HasAbility(abilityId.AbilityType)) Abilities.Add(new(abilityId, abilityState));
    }

    public void Remove(TriggeredAbilityType abilityType) => Abilities.Remove(abilityType);

    public override IComponent Copy()
    {
        var copy = (TriggeredAbilityComponent)base.Copy();
        copy.Abilities = new();
        foreach (var ability in Abilities) copy.Abilities.Add(ability.Copy());
        copy.Behaviours = [.. Behaviours];
        CopyPersistentData(copy);
        return copy;
    }

    public override string ToString() => $"[TriggeredAbility Abilities:{string.Join(',', Abilities)}]";
}
