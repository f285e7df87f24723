/*
 * Builds the effects of a battle on demand and keeps one object per type, which all later requests
 * share. The constructor takes most services and the registrations, and Init adds the effects
 * query. GetEffect looks in the cache, builds through the registrations, initialises the effect
 * and stores it. The configuration is chosen after building, because the effect itself tells which
 * ability or trait it comes from.
 */
using KalnCore;

namespace KalnBattle;

/// <inheritdoc/>
public sealed class EffectsDatabase : IEffectsDatabase
{
    private readonly AbilitiesConfiguration _config;
    private readonly DSLFactory _dsl;
    private readonly IBattleQuery _query;
    private readonly IMatchState _state;
    private readonly IOperationProcessor _operationProcessor;
    private readonly IStreamDispatcher _events;
    private readonly IKalnLogger _logger;
    private readonly Registrations _registrations;
    private readonly Dictionary<EffectType, IEffect> _loadedEffects = [];
    /// <summary>
    /// Handed to each effect when it is built, so an effect requested before Init would stay in the
    /// cache with a null query.
    /// </summary>
    private IEffectsQuery _effectsQuery = null!;

    public EffectsDatabase(
        AbilitiesConfiguration config, DSLFactory dsl, IBattleQuery query, IMatchState state, IOperationProcessor operationProcessor, IStreamDispatcher events,
        IKalnLogger logger)
    {
        _config = config;
        _dsl = dsl;
        _query = query;
        _state = state;
        _operationProcessor = operationProcessor;
        _events = events;
        _logger = logger;
        try
        {
            _registrations = Registrations.All;
        }
        catch (Exception e)
        {
            logger.Log("Error initializing EffectsDatabase. Check that no effect has been mapped twice.", LogTopic.BattleLogic, LogLevel.Error, e.Message);
            throw;
        }
    }

    /// <summary>Must be called before the first effect is requested. The query needs the registry itself, so it can't be passed to the constructor.</summary>
    public void Init(IEffectsQuery effectsQuery) => _effectsQuery = effectsQuery;

    public IEffect GetEffect(EffectType effectType)
    {
        if (_loadedEffects.TryGetValue(effectType, out var effect)) return effect;
        effect = _registrations.Build(effectType);
        if (effect == null)
        {
            _logger.Log(
                "Can not load Effect. Did you forget to add it to the EffectsDatabase?", LogTopic.BattleLogic, LogLevel.Error,
                StackDict.New("effectType", effectType.ToString()));
            // Cached under the requested type, so the error is logged once and callers do not
            // receive null.
            effect = new NoneEffect();
        }
        // GetEffectConfig reads the effect's source before Init has run, so an effect must know
        // its source from construction on. The configuration can still be null here; the ! only
        // quiets the compiler.
        effect.Init(effectType, _dsl, _query, _state, GetEffectConfig(effect)!, _operationProcessor, _events, _effectsQuery, _logger);
        _loadedEffects.Add(effectType, effect);
        return effect;
    }

    /// <summary>The configuration of the ability or trait to which the effect belongs; null when it belongs to none.</summary>
    private AbilityConfiguration? GetEffectConfig(IEffect effect)
    {
        // The trait counts only if there is no source ability.
        if (effect.SourceAbility is not { } source) return effect.SourceTrait is { } trait ? _config.GetTrait(trait) : null;
        // An active ability takes precedence over a triggered one; a source with neither gives
        // null.
        if (source.ActiveAbility is { } active) return _config.GetActive(active);
        if (source.TriggeredAbility is not { } triggered) return null;
        // The type is used as it is, without the lookup of borrowed configurations that
        // AbilitiesDatabase.GetConfig does.
        return StaticBattleRules.TriggeredAbility.IsEnvironmentAbility(triggered) ? _config.GetEnvironmentAbility(triggered) : _config.GetPassive(triggered);
    }
}
