namespace KalnBattle;

/// <summary>Registers classes whose constructors need arguments. Implementations stand beside these classes and are found automatically.</summary>
public interface IRegistrationRows
{
    void AddTo(Registrations registrations);
}

/// <summary>
/// Maps each type of ability and effect to its class: the one named like the type, with "Ability" or "Effect" at the end, or the one in
/// <see cref="ClassNames"/>. A new class is found by its name alone:
/// <code>
/// public sealed class ParryAbility() : OwnerEffect(EffectType.Parry_ReduceHits);
/// </code>
/// Only classes that need an argument must be registered, see <see cref="IRegistrationRows"/>. The object is shared by all battles of the process.
/// </summary>
public sealed class Registrations
{
    private static readonly Lazy<Registrations> _all = new(FindAll);

    private readonly Dictionary<ActiveAbilityType, Func<IActiveAbility>> _active = [];
    private readonly Dictionary<TriggeredAbilityType, Func<List<ITriggeredAbility>>> _triggered = [];
    private readonly Dictionary<EffectType, Func<IEffect>> _effects = [];

    /// <exception cref="ArgumentException">A type has two rows.</exception>
    public static Registrations All => _all.Value;

    /// <summary>The names of classes that are expected but do not exist.</summary>
    public SortedSet<string> MissingClasses { get; } = new(StringComparer.Ordinal);

    public void Add(ActiveAbilityType type, Func<IActiveAbility> build) => _active.Add(type, build);

    /// <param name="type">The type of the ability that the parts form.</param>
    /// <param name="build">Builds new parts on every call, in the order in which they react.</param>
    public void Add(TriggeredAbilityType type, Func<List<ITriggeredAbility>> build) => _triggered.Add(type, build);

    public void Add(EffectType type, Func<IEffect> build) => _effects.Add(type, build);

    /// <summary>The ability; null when the type has no class.</summary>
    public IActiveAbility? Build(ActiveAbilityType type) => _active.GetValueOrDefault(type)?.Invoke();

    /// <inheritdoc cref="Build(ActiveAbilityType)"/>
    public List<ITriggeredAbility>? Build(TriggeredAbilityType type) => _triggered.GetValueOrDefault(type)?.Invoke();

    /// <inheritdoc cref="Build(ActiveAbilityType)"/>
    public IEffect? Build(EffectType type) => _effects.GetValueOrDefault(type)?.Invoke();

    private static Registrations FindAll()
    {
        var registrations = new Registrations();
        var classes = typeof(Registrations).Assembly.GetTypes().Where(type => type.IsClass && !type.IsAbstract && type.GetConstructor([]) != null).ToArray();
        foreach (var type in classes)
            if (type.IsAssignableTo(typeof(IRegistrationRows))) ((IRegistrationRows)Activator.CreateInstance(type)!).AddTo(registrations);
        registrations.AddByName<ActiveAbilityType, IActiveAbility>(
            classes, "Ability", ClassNames.Active, (type, parts) => registrations._active.TryAdd(type, () => parts()[0]));
        registrations.AddByName<TriggeredAbilityType, ITriggeredAbility>(
            classes, "Ability", ClassNames.Triggered, (type, parts) => registrations._triggered.TryAdd(type, parts));
        registrations.AddByName<EffectType, IEffect>(
            classes, "Effect", ClassNames.Effects, (type, parts) => registrations._effects.TryAdd(type, () => parts()[0]));
        return registrations;
    }

    private void AddByName<TKey, T>(Type[] classes, string suffix, Dictionary<TKey, string[]> otherNames, Action<TKey, Func<List<T>>> add)
        where TKey : struct, Enum
    {
        var byName = classes.Where(type => type.IsAssignableTo(typeof(T))).ToDictionary(type => type.Name);
        foreach (var key in Enum.GetValues<TKey>())
        {
            if (!otherNames.TryGetValue(key, out var names)) names = byName.ContainsKey(key + suffix) ? [key + suffix] : null;
            if (names == null) continue;
            MissingClasses.UnionWith(names.Where(name => !byName.ContainsKey(name)));
            var parts = names.Where(byName.ContainsKey).Select(name => byName[name]).ToArray();
            if (parts.Length > 0 || names.Length == 0) add(key, () => [.. parts.Select(part => (T)Activator.CreateInstance(part)!)]);
        }
    }
}
