/*
 * Builds a battle's abilities on demand, gives them their services and configuration, and keeps
 * them for later requests. Init has to run first, because the lookups depend on the services and
 * registrations it sets. GetActive and GetTriggered take the same path: look in the cache, build
 * through the registrations, log a missing class, initialise, then store. The GetConfig overloads
 * decide whose configuration an ability uses and serve outside callers as well as this path.
 */
using KalnCore;

namespace KalnBattle;

/// <inheritdoc/>
public sealed class AbilitiesDatabase(IMatchState state) : IAbilitiesDatabase
{
    /// <summary>
    /// Types without a class are stored too, as a NoneAbility, so their error is logged on the
    /// first request and not on each one.
    /// </summary>
    private readonly Dictionary<ActiveAbilityType, IActiveAbility> _loadedActiveAbilities = [];
    /// <summary>
    /// Keyed by the configuration id and not just the type, as parts are initialised with the
    /// configuration of that id.
    /// </summary>
    private readonly Dictionary<TriggeredAbilityConfigId, List<ITriggeredAbility>> _loadedTriggeredAbilities = [];

    // These services need the registry themselves, so they are set later, by Init.
    private Registrations _registrations = null!;
    private AbilitiesConfiguration _configuration = null!;
    private DSLFactory _dsl = null!;
    private IOperationProcessor _operationProcessor = null!;
    private IKalnLogger _logger = null!;
    private IAttackQuery _attackQuery = null!;
    private IMovementQuery _movementQuery = null!;
    private IBattleQuery _battleQuery = null!;
    private ITargetingQuery _targetingQuery = null!;
    private IEffectsQuery _effectsQuery = null!;

    /// <summary>
    /// Abilities that are already cached keep the services they were initialised with; calling this
    /// again does not update them.
    /// </summary>
    public void Init(
        AbilitiesConfiguration configurationAbilities, DSLFactory dsl, IOperationProcessor operationProcessor, IKalnLogger logger, IAttackQuery attackQuery,
        IMovementQuery movementQuery, IBattleQuery battleQuery, ITargetingQuery targetingQuery, IEffectsQuery effectsQuery)
    {
        _configuration = configurationAbilities;
        _dsl = dsl;
        _operationProcessor = operationProcessor;
        _logger = logger;
        _attackQuery = attackQuery;
        _movementQuery = movementQuery;
        _battleQuery = battleQuery;
        _targetingQuery = targetingQuery;
        _effectsQuery = effectsQuery;
        try
        {
            // The first access in the process scans the assembly and throws if a type is
            // registered twice. The Lazy behind it keeps that exception, so later accesses fail in
            // the same way.
            _registrations = Registrations.All;
        }
        catch (Exception e)
        {
            logger.Log("Error initializing AbilitiesDatabase. Check that no ability has been mapped twice.", LogTopic.BattleLogic, LogLevel.Error, e.Message);
            // Rethrown so that no battle goes on with the registrations unset.
            throw;
        }
    }

    public IActiveAbility GetActive(ActiveAbilityType abilityType)
    {
        if (_loadedActiveAbilities.TryGetValue(abilityType, out var ability)) return ability;
        ability = _registrations.Build(abilityType);
        if (ability == null)
        {
            LogMissing("Can not load ActiveAbility. Did you forget to add it to the AbilitiesDatabase?", "activeAbility", abilityType.ToString());
            // The replacement is initialised and cached like a real ability, so callers need no
            // null check.
            ability = new NoneAbility();
        }
        ability.Init(
            abilityType, state, _battleQuery, _attackQuery, GetConfig(abilityType), _dsl, _movementQuery, _targetingQuery, _effectsQuery, _operationProcessor,
            _logger);
        // Stored only after Init, so an ability whose Init throws is not cached and the next
        // request builds it anew.
        _loadedActiveAbilities.Add(abilityType, ability);
        return ability;
    }

    public List<ITriggeredAbility> GetTriggered(TriggeredAbilityType abilityType) => GetTriggered(new TriggeredAbilityConfigId(abilityType));

    public List<ITriggeredAbility> GetTriggered(TriggeredAbilityConfigId configId)
    {
        if (_loadedTriggeredAbilities.TryGetValue(configId, out var parts)) return parts;
        parts = _registrations.Build(configId.AbilityType);
        // An ability can consist of its own classes, of an effect given to its owner, or of both.
        var ownerEffect = StaticBattleRules.TriggeredAbility.GetEffectToBeAddedToOwnerForAbility(configId.AbilityType);
        // Null means that the type has no class. An empty list is a type registered on purpose
        // without parts, so it is not logged.
        if (parts == null && ownerEffect == null)
        {
            var name = configId.AbilityType.ToString();
            LogMissing($"Can not load TriggeredAbility for {name}. Did you forget to add it to the AbilitiesDatabase?", "triggeredAbility", name);
        }
        parts ??= [];
        // Added last, so it comes after the ability's own parts. The list was newly built for this
        // call, so adding to it does not alter the registrations.
        if (ownerEffect is { } effect) parts.Add(new GenericAddEffectToOwnerAbility(effect));
        var config = GetConfig(configId);
        // The parts of an ability share one configuration object.
        foreach (var part in parts) part.Init(configId.AbilityType, _dsl, _battleQuery, state, config, _operationProcessor, _effectsQuery);
        _loadedTriggeredAbilities.Add(configId, parts);
        return parts;
    }

    /// <summary>The ability's configuration. Some abilities use that of another one.</summary>
    public AbilityConfiguration GetConfig(ActiveAbilityType abilityType)
    {
        // A borrowed passive configuration comes first, then a borrowed active one, then the
        // type's own. If the first lookup gives None and the second gives X, the result is the
        // configuration of X.
        var passive = StaticBattleRules.ActiveAbility.GetPassiveAbilityUsedForConfig(abilityType);
        if (passive != TriggeredAbilityType.None) return _configuration.GetPassive(passive);
        var active = StaticBattleRules.ActiveAbility.GetActiveAbilityUsedForConfig(abilityType);
        return _configuration.GetActive(active != ActiveAbilityType.None ? active : abilityType);
    }

    public AbilityConfiguration GetConfig(TriggeredAbilityType abilityType) => GetConfig(new TriggeredAbilityConfigId(abilityType));

    /// <inheritdoc cref="GetConfig(ActiveAbilityType)"/>
    public AbilityConfiguration GetConfig(TriggeredAbilityConfigId configId)
    {
        var type = configId.AbilityType;
        // Here the active ability is asked first and the passive one second, the reverse of the
        // overload for active types.
        var active = StaticBattleRules.TriggeredAbility.GetActiveAbilityUsedForConfig(type);
        if (active != ActiveAbilityType.None) return _configuration.GetActive(active);
        var passive = StaticBattleRules.TriggeredAbility.GetTriggeredAbilityUsedForConfig(type);
        if (passive != TriggeredAbilityType.None) return _configuration.GetPassive(passive);
        // Environment abilities are looked up by the whole id, others by their type alone.
        return StaticBattleRules.TriggeredAbility.IsEnvironmentAbility(type) ? _configuration.GetEnvironmentAbility(configId) : _configuration.GetPassive(type);
    }

    private void LogMissing(string message, string key, string name) =>
        _logger.Log(message, LogTopic.BattleLogic, LogLevel.Error, StackDict.New(key, name));
}
