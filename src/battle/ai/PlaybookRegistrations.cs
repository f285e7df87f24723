namespace KalnBattle.AI;

/// <summary>Registers playbooks that are not named after their ability, or that need arguments. Implement it next to these playbooks; the class is found by reflection.</summary>
public interface IPlaybookRows
{
    void AddTo(PlaybookRegistrations registrations);
}

/// <summary>
/// Tells which playbook serves an ability. Usually it is the class that is named after the ability type, with "Playbook" at the end, created without arguments;
/// <see cref="IPlaybookRows"/> register the others. All battles share these registrations.
/// </summary>
public sealed class PlaybookRegistrations
{
    private static readonly Lazy<PlaybookRegistrations> _all = new(FindAll);

    private readonly Dictionary<ActiveAbilityType, Func<IPlaybook>> _active = [];
    private readonly Dictionary<TriggeredAbilityType, Func<ITriggeredAbilityPlaybook>> _triggered = [];
    private readonly Dictionary<UnitSpecificBehaviourType, Func<IUnitSpecificBehaviourPlaybook>> _behaviours = [];
    private readonly Lazy<HashSet<ActiveAbilityType>> _comparable;

    private PlaybookRegistrations() => _comparable = new(() => [.. _active.Where(row => row.Value().IsComparable).Select(row => row.Key)]);

    /// <exception cref="ArgumentException">A type has two rows.</exception>
    public static PlaybookRegistrations All => _all.Value;

    public void Add(ActiveAbilityType type, Func<IPlaybook> build) => _active.Add(type, build);
    public void Add(TriggeredAbilityType type, Func<ITriggeredAbilityPlaybook> build) => _triggered.Add(type, build);
    public void Add(UnitSpecificBehaviourType type, Func<IUnitSpecificBehaviourPlaybook> build) => _behaviours.Add(type, build);

    /// <summary>Creates the playbook of an ability; null when it has none.</summary>
    public IPlaybook? Build(ActiveAbilityType type) => _active.GetValueOrDefault(type)?.Invoke();

    /// <inheritdoc cref="Build(ActiveAbilityType)"/>
    public ITriggeredAbilityPlaybook? Build(TriggeredAbilityType type) => _triggered.GetValueOrDefault(type)?.Invoke();

    /// <inheritdoc cref="Build(ActiveAbilityType)"/>
    public IUnitSpecificBehaviourPlaybook? Build(UnitSpecificBehaviourType type) => _behaviours.GetValueOrDefault(type)?.Invoke();

    /// <summary>The value of <see cref="IPlaybook.IsComparable"/>, available without a battle.</summary>
    public bool IsComparable(ActiveAbilityType type) => _comparable.Value.Contains(type);

    private static PlaybookRegistrations FindAll()
    {
        var registrations = new PlaybookRegistrations();
        var classes = typeof(PlaybookRegistrations).Assembly.GetTypes()
            .Where(type => type is { IsClass: true, IsAbstract: false, IsGenericType: false } && type.GetConstructor([]) != null).ToArray();
        foreach (var type in classes)
            if (type.IsAssignableTo(typeof(IPlaybookRows))) ((IPlaybookRows)Activator.CreateInstance(type)!).AddTo(registrations);
        foreach (var (type, build) in FindByName<ActiveAbilityType, IPlaybook>(classes, "Playbook")) registrations._active.TryAdd(type, build);
        foreach (var (type, build) in FindByName<TriggeredAbilityType, ITriggeredAbilityPlaybook>(classes, "Playbook"))
            registrations._triggered.TryAdd(type, build);
        foreach (var (type, build) in FindByName<UnitSpecificBehaviourType, IUnitSpecificBehaviourPlaybook>(classes, "SpecificBehaviourPlaybook"))
            registrations._behaviours.TryAdd(type, build);
        return registrations;
    }

    private static IEnumerable<(TKey Type, Func<T> Build)> FindByName<TKey, T>(Type[] classes, string suffix) where TKey : struct, Enum
    {
        var byName = classes.Where(type => type.IsAssignableTo(typeof(T))).ToDictionary(type => type.Name);
        foreach (var key in Enum.GetValues<TKey>())
            if (byName.TryGetValue(key + suffix, out var type)) yield return (key, () => (T)Activator.CreateInstance(type)!);
    }
}
