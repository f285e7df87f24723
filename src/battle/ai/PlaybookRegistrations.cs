namespace KalnBattle.AI;

/// <summary>
/// Rows that say which playbook serves an ability. Only what breaks the rule of <see cref="PlaybookRegistrations"/> needs one. Implement it
/// beside the playbooks that the rows name; it is found by itself.
/// </summary>
public interface IPlaybookRows
{
    void AddTo(PlaybookRegistrations registrations);
}

/// <summary>
/// Which playbook serves an ability. As a rule it is the one named after the type with "Playbook" at the end, made without arguments; rows
/// say it of the others. The same for all battles of the process.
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

    /// <summary>None for a type that no playbook serves.</summary>
    public IPlaybook? Build(ActiveAbilityType type) => _active.GetValueOrDefault(type)?.Invoke();

    /// <inheritdoc cref="Build(ActiveAbilityType)"/>
    public ITriggeredAbilityPlaybook? Build(TriggeredAbilityType type) => _triggered.GetValueOrDefault(type)?.Invoke();

    /// <inheritdoc cref="Build(ActiveAbilityType)"/>
    public IUnitSpecificBehaviourPlaybook? Build(UnitSpecificBehaviourType type) => _behaviours.GetValueOrDefault(type)?.Invoke();

    /// <summary>As <see cref="IPlaybook.IsComparable"/> says, without a battle.</summary>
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
