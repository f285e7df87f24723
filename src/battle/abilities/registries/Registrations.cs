namespace KalnBattle;

/// <summary>
/// Rows that say what carries an ability or an effect. Only what breaks the rule of <see cref="Registrations"/> needs
/// one. Implement it beside the classes that the rows name; it is found by itself.
/// </summary>
public interface IRegistrationRows
{
    void AddTo(Registrations registrations);
}

/// <summary>
/// Which class carries an ability or an effect. As a rule it is the one named after the type with "Ability" or "Effect" at
/// the end, made without arguments; rows say it of the others. The same for all battles of the process.
/// </summary>
public sealed class Registrations
{
    static readonly Lazy<Registrations> _all = new(FindAll);

    readonly Dictionary<ActiveAbilityType, Func<IActiveAbility>> _active = [];
    readonly Dictionary<TriggeredAbilityType, Func<List<ITriggeredAbility>>> _triggered = [];
    readonly Dictionary<EffectType, Func<IEffect>> _effects = [];

    /// <exception cref="ArgumentException">A type has two rows.</exception>
    public static Registrations All => _all.Value;

    public void Add(ActiveAbilityType type, Func<IActiveAbility> build) => _active.Add(type, build);

    /// <param name="type">What the parts carry together.</param>
    /// <param name="build">Gives new parts on every call, in the order in which they count.</param>
    public void Add(TriggeredAbilityType type, Func<List<ITriggeredAbility>> build) => _triggered.Add(type, build);

    public void Add(EffectType type, Func<IEffect> build) => _effects.Add(type, build);

    /// <summary>For a class that is only named otherwise.</summary>
    public void Add<T>(EffectType type) where T : IEffect, new() => _effects.Add(type, () => new T());

    /// <inheritdoc cref="Add{T}(EffectType)"/>
    public void Add<T>(TriggeredAbilityType type) where T : ITriggeredAbility, new() => _triggered.Add(type, () => [new T()]);

    /// <summary>None for a type that nothing carries.</summary>
    public IActiveAbility? Build(ActiveAbilityType type) => _active.GetValueOrDefault(type)?.Invoke();

    /// <inheritdoc cref="Build(ActiveAbilityType)"/>
    public List<ITriggeredAbility>? Build(TriggeredAbilityType type) => _triggered.GetValueOrDefault(type)?.Invoke();

    /// <inheritdoc cref="Build(ActiveAbilityType)"/>
    public IEffect? Build(EffectType type) => _effects.GetValueOrDefault(type)?.Invoke();

    static Registrations FindAll()
    {
        var registrations = new Registrations();
        var classes = typeof(Registrations).Assembly.GetTypes().Where(type => type.IsClass && !type.IsAbstract && type.GetConstructor([]) != null).ToArray();
        foreach (var type in classes)
            if (type.IsAssignableTo(typeof(IRegistrationRows))) ((IRegistrationRows)Activator.CreateInstance(type)!).AddTo(registrations);
        foreach (var (type, build) in FindByName<ActiveAbilityType, IActiveAbility>(classes, "Ability")) registrations._active.TryAdd(type, build);
        foreach (var (type, build) in FindByName<TriggeredAbilityType, ITriggeredAbility>(classes, "Ability"))
            registrations._triggered.TryAdd(type, () => [build()]);
        foreach (var (type, build) in FindByName<EffectType, IEffect>(classes, "Effect")) registrations._effects.TryAdd(type, build);
        return registrations;
    }

    static IEnumerable<(TKey Type, Func<T> Build)> FindByName<TKey, T>(Type[] classes, string suffix) where TKey : struct, Enum
    {
        var byName = classes.Where(type => type.IsAssignableTo(typeof(T))).ToDictionary(type => type.Name);
        foreach (var key in Enum.GetValues<TKey>())
            if (byName.TryGetValue(key + suffix, out var type)) yield return (key, () => (T)Activator.CreateInstance(type)!);
    }
}
