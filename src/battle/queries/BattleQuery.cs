/*
 * Holds the services and settings that the battle queries draw on, and answers the simple lookups
 * in them. The constructor receives only the match state and the battle configuration; Initialize
 * supplies the other queries, the ability database and the remaining settings, and InitLogger the
 * logger. Initialize must therefore run before any question that needs more than the state and the
 * configuration. Effect values are kept in a table of their own, which is filled from the
 * configuration and can be changed entry by entry.
 */
using System.Diagnostics.CodeAnalysis;
using KalnCore;

namespace KalnBattle;

/// <summary>Answers all questions about a battle without changing it. Only data about the shape of the board is cached here.</summary>
public partial class BattleQuery : IBattleQuery
{
    /// <summary>
    /// Empty until Initialize has run, despite the non-nullable type; using it earlier throws a
    /// NullReferenceException.
    /// </summary>
    private IMovementQuery _movement = null!;
    private IAttackQuery _attack = null!;
    private IEffectsQuery _effects = null!;
    private IDamagePredictionQuery _damagePrediction = null!;
    private readonly IMatchState _state;
    private IKalnLogger _logger = null!;
    private IAbilitiesDatabase _abilitiesDatabase = null!;
    private IUtility _movementDamageSuggestionUtility = null!;
    private SpawnPointSetConfiguration? _spawnPointSetConfiguration;
    private List<BossPlatform> _bossPlatformsConfig = null!;
    /// <summary>
    /// Set by the constructor and replaced by Initialize, so the configuration passed last is the
    /// one that counts.
    /// </summary>
    private BattleConfiguration _battleConfiguration;
    private TurnConfiguration _turnConfig = null!;
    private VictoryConfiguration _victoryConfig = null!;
    private OrderedDictionary<DamageProfileType, DamageProfile> _damageProfiles = [];
    /// <summary>
    /// Keyed by type, so one value can be replaced without touching the battle configuration.
    /// </summary>
    private readonly OrderedDictionary<EffectConfigType, int> _effectConfig = [];

    public BattleQuery(IMatchState state, BattleConfiguration battleConfiguration) => (_state, _battleConfiguration) = (state, battleConfiguration);

    public void InitLogger(IKalnLogger logger) => _logger = logger;

    [SuppressMessage("Style", "IDE0060", Justification = "Whoever sets it up hands over both utilities; no question needs the plain one yet.")]
    public void Initialize(
        IMovementQuery movement, IAttackQuery attack, IEffectsQuery effects, IDamagePredictionQuery damagePrediction, IAbilitiesDatabase abilitiesDatabase,
        IUtility movementDamageSuggestionUtility, BattleConfiguration battleConfiguration,
        SpawnPointSetConfiguration? spawnPointSetConfiguration, List<BossPlatform> bossPlatforms, VictoryConfiguration victoryConfig,
        TurnConfiguration turnConfig, IUtility? movementSuggestionUtility = null)
    {
        _movement = movement;
        _attack = attack;
        _effects = effects;
        _damagePrediction = damagePrediction;
        _abilitiesDatabase = abilitiesDatabase;
        _movementDamageSuggestionUtility = movementDamageSuggestionUtility;
        _spawnPointSetConfiguration = spawnPointSetConfiguration;
        _bossPlatformsConfig = bossPlatforms;
        _battleConfiguration = battleConfiguration;
        _turnConfig = turnConfig;
        // Without a configuration the damage profiles and effect values are not loaded, and
        // GetEffectConfig then throws for every type that was not set by hand.
        if (battleConfiguration == null) return;
        _damageProfiles = battleConfiguration.Damage.DamageProfiles;
        _victoryConfig = victoryConfig;
        var effect = battleConfiguration.Effect;
        // A type missing from this list has no value until AddOrSetEffectConfig provides one.
        // Running Initialize again overwrites values that were set for these types in the
        // meantime.
        AddOrSetEffectConfig(EffectConfigType.pinnedMovementReduction, effect.PinnedMovementReduction);
        AddOrSetEffectConfig(EffectConfigType.pinnedDmgReductionPct, effect.PinnedDmgReductionPct);
        AddOrSetEffectConfig(EffectConfigType.StunnedMovement, effect.StunnedMovement);
        AddOrSetEffectConfig(EffectConfigType.StunnedDmgReductionPct, effect.StunnedDmgReductionPct);
        AddOrSetEffectConfig(EffectConfigType.lumivexDmgBonusPct, effect.LumivexDmgBonusPct);
        AddOrSetEffectConfig(EffectConfigType.IceCritDmgBonusPct, effect.IceCritDmgBonusPct);
        AddOrSetEffectConfig(EffectConfigType.ContaminatedArmorReductionPct, effect.ContaminatedArmorReductionPct);
        AddOrSetEffectConfig(EffectConfigType.MachineVengeanceExtraPct, effect.MachineVengeanceExtraPct);
    }

    public VictoryConfiguration GetVictoryConfig() => _victoryConfig;

    /// <summary>
    /// Searches the units in order and returns the first with exactly this id, or null for an
    /// unknown one. The cost grows with the number of configured units.
    /// </summary>
    public UnitConfiguration? GetUnitConfig(string unitId)
    {
        foreach (var unit in _battleConfiguration.Units)
        {
            if (unit.Id == unitId) return unit;
        }
        return null;
    }

    /// <summary>The highest maximum health among all configured units that are no bosses; the smallest integer when there are none.</summary>
    public int GetHighestMaxHealthFromNoneBossConfig()
    {
        int highest = int.MinValue;
        foreach (var unit in _battleConfiguration.Units)
        {
            if (!unit.Traits.Contains(UnitTrait.Boss)) highest = Math.Max(highest, unit.Health);
        }
        return highest;
    }

    /// <summary>
    /// Returns an empty reference for an unknown type, where GetDamageProfileOrDefault creates a
    /// profile with 0 and an empty list.
    /// </summary>
    public NullableRef<DamageProfile> GetDamageProfile(DamageProfileType damageProfileType) => _damageProfiles.GetValueOrDefault(damageProfileType);

    public DamageProfile GetDamageProfileOrDefault(DamageProfileType damageProfileType) =>
        _damageProfiles.TryGetValue(damageProfileType, out var profile) ? profile : new DamageProfile(damageProfileType, 0, []);

    public bool UseGroupForAddUnit() => _battleConfiguration.UseGroupForAddUnit;
    public bool NoAutomaticUnitTurns() => _battleConfiguration.NoAutomaticUnitTurns;
    public bool IsKalnAbilitiesEnabled() => _battleConfiguration.EnableKalnAbilities;
    public bool HasTimeoutsDisabled() => _battleConfiguration.DisableTimeouts;

    /// <summary>
    /// Throws instead of returning 0, because 0 could not be told apart from a configured value.
    /// </summary>
    public int GetEffectConfig(EffectConfigType type) =>
        _effectConfig.TryGetValue(type, out int value) ? value : throw new InvalidOperationException($"The effect value {type} is not configured");

    public void AddOrSetEffectConfig(EffectConfigType type, int value) => _effectConfig[type] = value;

    public AbilityConfiguration GetAbilityConfig(TriggeredAbilityType type) => _abilitiesDatabase.GetConfig(type);
    public AbilityConfiguration GetAbilityConfig(ActiveAbilityType type) => _abilitiesDatabase.GetConfig(type);
    public IActiveAbility GetActiveAbilityImpl(ActiveAbilityType ability) => _abilitiesDatabase.GetActive(ability);
    /// <summary>
    /// Targeting options come from the ability's implementation, not from its configuration.
    /// </summary>
    public TargetingOptions GetAbilityTargetingOptions(ActiveAbilityType ability) => GetActiveAbilityImpl(ability).TargetingOptions;

    /// <summary>
    /// A state carried by the reference itself takes precedence over the one stored with the owner.
    /// If the owner is not found, a new state is returned that belongs to no entity, so changes to
    /// it are not kept in the match.
    /// </summary>
    public AbilityState? GetAbilityState(AbilityStateReference reference)
    {
        if (reference.AbilityState is { } state) return state;
        return _state.Get(reference.Owner) is { } owner ? owner.GetAbilityState(reference.Ability) : new AbilityState(1);
    }

    /// <summary>
    /// A rarity without a progression configuration gets level 1.
    /// </summary>
    public int GetMaxAbilityLevelForRarity(Rarity rarity) =>
        _battleConfiguration.UnitProgression.GetProgressionConfig(rarity)?.MaxAbilityLevel.GetValue() ?? 1;

    /// <summary>
    /// One type can stand for several abilities, so callers have to combine the answers, as
    /// GetAttackRangeType does.
    /// </summary>
    private List<ITriggeredAbility> GetTriggeredAbilityImpl(TriggeredAbilityType type) => _abilitiesDatabase.GetTriggered(type);
    private IEffect GetEffectImpl(EffectType type) => _effects.GetEffect(type);
}
