/*
 * Turns the configuration of a unit into a battle entity. Build looks up the configuration, takes
 * a new entity from Blueprints.Unit, copies identity and stats into its components, and then adds
 * abilities in a fixed order: the configured ones, the normal attack, those derived from other
 * abilities and from traits, and last the derived behaviours. Two AbilityState values made from
 * the configuration carry the active and the passive level through these steps. The public static
 * methods use no factory state, so they also work on an entity that was made elsewhere.
 * UnitConfigurations does the lookup and logs duplicate and missing ids.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>Builds units, with all their stats and abilities, from the configuration of the battle.</summary>
public sealed class UnitFactory(IReadOnlyList<UnitConfiguration> configurations, IKalnLogger logger, ActiveAbilityType normalAbilityType)
    : IEntityFactory
{
    /// <summary>
    /// The configuration has no say in this: InitStats gives each unit the same starting defense.
    /// </summary>
    private const int InitialDefense = 100;

    private readonly UnitConfigurations _configurations = new(configurations, logger, nameof(UnitFactory), "unit");

    /// <summary>The normal attack of units that have no other.</summary>
    private readonly ActiveAbilityType _normalAbilityType = normalAbilityType;

    /// <summary>
    /// Returns null when neither the id nor a variant of it is configured. Find has logged the
    /// error by then, so callers only have to handle the null.
    /// </summary>
    public IEntity? Build(EntityId instanceId, string entityId)
    {
        if (_configurations.Find(entityId) is not { } configuration) return null;
        var entity = Blueprints.Unit(instanceId);
        // The id comes from the configuration because Find may have fallen back to a variant: a
        // request for "x" that finds "x:3" gives an entity with the id "x:3".
        entity.GetComponent<EntityComponent>().Id = configuration.Id;
        InitBaseComponent(entity, configuration);

        var unit = entity.GetComponent<UnitComponent>();
        unit.Faction = configuration.Faction ?? "";
        unit.Class = configuration.Class;
        unit.Affinity = configuration.Affinity;
        unit.DamageType = configuration.DamageType;
        unit.Power = configuration.Power;
        unit.Traits.AddRange(configuration.Traits);

        InitStats(entity, configuration);

        var passiveState = PassiveStateOf(configuration);
        var activeState = ActiveStateOf(configuration);
        // This has to run before the normal attack is chosen, because that step reads
        // NormalAttackType from the active abilities and adds the default attack only while it is
        // None.
        AddConfiguredAbilities(entity, configuration, activeState, passiveState);
        AddNormalAttackAbility(entity, configuration, activeState, passiveState);
        AddDerivedAbilities(entity, configuration, activeState, passiveState);
        AddDerivedBehaviours(entity, configuration);
        if (configuration.PassiveAbilities.Contains(TriggeredAbilityType.ArmouredMight)) unit.CurrentRotation = Edge.South;
        return entity;
    }

    /// <summary>
    /// The entity must have a base unit component, as the result is used without a null check.
    /// </summary>
    public static void InitBaseComponent(IEntity entity, UnitConfiguration configuration)
    {
        var unit = entity.GetBaseUnitComponent()!;
        unit.Id = configuration.Id;
        unit.QuestUnitId = configuration.QuestUnitId ?? "";
        unit.VisualId = configuration.VisualId ?? "";
        // Levels below 1 are raised: 0 and -2 both become 1, while 7 stays 7.
        unit.Level = Math.Max(configuration.Level, 1);
    }

    /// <summary>
    /// The active and the passive state differ only in their level; both take the same multiplier.
    /// </summary>
    public static AbilityState ActiveStateOf(UnitConfiguration configuration) =>
        new(configuration.ActiveAbilityLevel, configuration.AbilityVariablesMultiplierPercentage);

    public static AbilityState PassiveStateOf(UnitConfiguration configuration) =>
        new(configuration.PassiveAbilityLevel, configuration.AbilityVariablesMultiplierPercentage);

    /// <summary>Adds an active ability, and the passive one that helps it.</summary>
    public static void AddActiveAbility(
        ActiveAbilityType type, AbilityState activeState, AbilityState passiveState,
        ActiveAbilityComponent activeAbilities, TriggeredAbilityComponent triggeredAbilities)
    {
        activeAbilities.Add(type, activeState);
        // The helper is a triggered ability, so it gets the passive level even though an active
        // ability brings it in.
        if (StaticBattleRules.ActiveAbility.GetPassiveHelperAbility(type) is { } helper) triggeredAbilities.Add(helper, passiveState);
    }

    /// <summary>Adds the abilities that come with the unit's other abilities and with its traits.</summary>
    public static void AddDerivedAbilities(IEntity entity, UnitConfiguration configuration, AbilityState activeState, AbilityState passiveState)
    {
        // The conditions below read the lists of the configuration and not these components, so an
        // ability added here does not bring in further ones.
        var active = entity.GetComponent<ActiveAbilityComponent>();
        var triggered = entity.GetComponent<TriggeredAbilityComponent>();
        var passives = configuration.PassiveAbilities;
        if (passives.Contains(TriggeredAbilityType.LivingLightning)) triggered.Add(TriggeredAbilityType.LivingLightning_MoveEffect, passiveState);
        // An active ability that stems from a passive one takes its level from the passive state.
        if (passives.Contains(TriggeredAbilityType.ParthianArrow)) active.Add(ActiveAbilityType.ParthianArrowAttack, passiveState);
        if (passives.Contains(TriggeredAbilityType.HatefulAssault))
        {
            triggered.Add(TriggeredAbilityType.HatefulAssault_ExtraAttack, passiveState);
            triggered.Add(TriggeredAbilityType.HatefulAssault_ExtraDamage, passiveState);
        }
        if (passives.Contains(TriggeredAbilityType.TheWrathfulDead)) triggered.Add(TriggeredAbilityType.TheWrathfulDead_Overkill, passiveState);
        if (configuration.ActiveAbilities.Contains(ActiveAbilityType.PrecisionShot))
        {
            active.Add(ActiveAbilityType.PrecisionShot_Aim, activeState);
            active.Add(ActiveAbilityType.PrecisionShot_Attack, activeState);
        }
        if (configuration.ActiveAbilities.Contains(ActiveAbilityType.Burrowers)) active.Add(ActiveAbilityType.Burrowers_Appear, activeState);
        if (configuration.ActiveAbilities.Contains(ActiveAbilityType.TunnelingHorror)) active.Add(ActiveAbilityType.TunnelingHorror_Appear, activeState);
        if (passives.Contains(TriggeredAbilityType.ArmouredMight)) active.Add(ActiveAbilityType.ArmouredMight_Move, passiveState);

        foreach (var type in configuration.ActiveAbilities)
        {
            if (!StaticBattleRules.ActiveAbility.HasDerivedTriggeredAbilities(type)) continue;
            // The check above makes the null-forgiving operator valid. The derived abilities are
            // triggered ones and so use the passive level, although their source is active.
            foreach (var derived in StaticBattleRules.ActiveAbility.GetDerivedTriggeredAbilities(type)!) triggered.Add(derived, passiveState);
        }

        foreach (var trait in configuration.Traits)
        {
            if (StaticBattleRules.Trait.GetTriggeredAbility(trait) is { } triggeredByTrait) triggered.Add(triggeredByTrait, passiveState);
            // Active abilities from traits stay at level 1 whatever the unit's ability levels are;
            // only the multiplier is taken over. A trait can give both a triggered and an active
            // ability, as the two checks are independent.
            if (StaticBattleRules.Trait.GetActiveAbility(trait) is { } activeByTrait)
                active.Add(activeByTrait, new(1, configuration.AbilityVariablesMultiplierPercentage));
        }
    }

    /// <summary>
    /// Blueprints.Unit has to supply each component fetched here, since none is checked for null.
    /// </summary>
    private static void InitStats(IEntity entity, UnitConfiguration configuration)
    {
        entity.GetComponent<AttackComponent>().Initialize(configuration.Damage);
        entity.GetComponent<DefenseComponent>().Initialize(InitialDefense);
        entity.GetComponent<MovementComponent>().Initialize(configuration.Movement);
        entity.GetComponent<WeaponsComponent>().Initialize(configuration.Weapons ?? []);
        entity.GetComponent<RangeComponent>().Initialize(configuration.Range);
        InitHealth(entity.GetComponent<HealthComponent>(), configuration);
        var armor = entity.GetComponent<ArmorComponent>();
        armor.Initialize(configuration.Armor);
        armor.Type = configuration.ArmorType;
        entity.GetComponent<CritChanceComponent>().Initialize(configuration.CritChance);
        entity.GetComponent<CritDamageComponent>().Initialize(configuration.CritDamage);
        entity.GetComponent<FixedArmorComponent>().Initialize(configuration.FixedArmor);
        entity.GetComponent<NumberOfMembersComponent>().Initialize(configuration.NumberOfMembers);
        entity.GetComponent<BlockChanceComponent>().Initialize(configuration.BlockChance);
        entity.GetComponent<BlockDamageComponent>().Initialize(configuration.BlockDamage);
    }

    /// <summary>Steppable units have no health. The remaining health of other units may exceed the maximum.</summary>
    private static void InitHealth(HealthComponent health, UnitConfiguration configuration)
    {
        // Configured health and remaining health are both ignored for these units.
        if (configuration.Traits.Contains(UnitTrait.Steppable))
        {
            health.Initialize(0);
            return;
        }
        health.Initialize(configuration.Health);
        // Null means undamaged, while 0 is taken as a real value. With a Health of 100, a
        // RemainingHealth of 40 gives 40, null gives 100 and 130 is passed on without being capped
        // here.
        health.RemainingValue = configuration.RemainingHealth ?? configuration.Health;
    }

    public static void AddConfiguredAbilities(IEntity entity, UnitConfiguration configuration, AbilityState activeState, AbilityState passiveState)
    {
        var active = entity.GetComponent<ActiveAbilityComponent>();
        var triggered = entity.GetComponent<TriggeredAbilityComponent>();
        foreach (var type in configuration.PassiveAbilities) triggered.Add(type, passiveState);
        // A secondary active ability runs at the passive level. With active level 5 and passive
        // level 3 it is added at 3, and a primary one at 5; a helper gets 3 in both cases.
        foreach (var type in configuration.ActiveAbilities) AddActiveAbility(type, configuration.IsSecondary(type) ? passiveState : activeState, passiveState, active, triggered);
    }

    /// <summary>
    /// Adds at most one attack; the first rule that applies wins. A custom attack of a passive
    /// ability comes before one of an active ability, then follows the boss attack, and last the
    /// default attack of the factory.
    /// </summary>
    private void AddNormalAttackAbility(IEntity entity, UnitConfiguration configuration, AbilityState activeState, AbilityState passiveState)
    {
        // These traits leave the unit without an attack from this method, even if one of its
        // abilities has a custom one.
        if (configuration.Traits.Contains(UnitTrait.Erratic) || configuration.Traits.Contains(UnitTrait.Harmless)) return;
        var active = entity.GetComponent<ActiveAbilityComponent>();
        foreach (var type in configuration.PassiveAbilities)
        {
            // The order of the configured list decides: if two passive abilities have a custom
            // attack, only that of the first is added.
            if (StaticBattleRules.TriggeredAbility.GetCustomNormalAttack(type) is not { } attack) continue;
            active.Add(attack, passiveState);
            return;
        }
        foreach (var type in configuration.ActiveAbilities)
        {
            if (StaticBattleRules.ActiveAbility.GetCustomNormalAttack(type) is not { } attack) continue;
            active.Add(attack, activeState);
            return;
        }
        // The boss attack is added without a look at NormalAttackType. Only the default depends on
        // it, so that it does not displace an attack that a configured ability brought along.
        if (configuration.Traits.Contains(UnitTrait.Boss))
            active.Add(ActiveAbilityType.Brem_NormalBossAttack, activeState);
        else if (active.NormalAttackType == ActiveAbilityType.None)
            active.Add(_normalAbilityType, new(1, configuration.AbilityVariablesMultiplierPercentage));
    }

    private static void AddDerivedBehaviours(IEntity entity, UnitConfiguration configuration)
    {
        // Derived behaviours are kept with the triggered abilities, and only passive abilities
        // contribute them.
        var behaviours = entity.GetComponent<TriggeredAbilityComponent>().Behaviours;
        foreach (var type in configuration.PassiveAbilities)
            if (StaticBattleRules.TriggeredAbility.HasDerivedUnitBehaviours(type))
                behaviours.AddRange(StaticBattleRules.TriggeredAbility.GetDerivedUnitBehaviours(type)!);
    }
}

/// <summary>The unit configurations of a battle by id.</summary>
internal sealed class UnitConfigurations
{
    /// <summary>
    /// Insertion order is kept so that the first variant in Find is the one that comes first in the
    /// battle's configuration.
    /// </summary>
    private readonly OrderedDictionary<string, UnitConfiguration> _configurations = [];
    private readonly IKalnLogger _logger;
    private readonly string _user;
    private readonly string _kind;

    /// <param name="user">The class named in log messages.</param>
    /// <param name="kind">The kind of entity that the class builds, for log messages.</param>
    public UnitConfigurations(IReadOnlyList<UnitConfiguration> configurations, IKalnLogger logger, string user, string kind)
    {
        (_logger, _user, _kind) = (logger, user, kind);
        // Of several configurations with the same id the first stays; later ones are dropped with
        // a warning.
        foreach (var configuration in configurations)
            if (!_configurations.TryAdd(configuration.Id, configuration))
                logger.Log(
                    $"{user}: unit config does already exist in dictionary", LogTopic.BattleLogic, LogLevel.Warning,
                    StackDict.New("unitId", configuration.Id));
    }

    /// <summary>The configuration with the id, or else the first variant of that unit.</summary>
    public UnitConfiguration? Find(string id)
    {
        if (_configurations.TryGetValue(id, out var found)) return found;
        // Only the part before the first colon is compared, and with the whole requested id. With
        // "x:2" and "x:5" stored in that order, "x" finds "x:2", but "x:7" finds nothing.
        foreach (var (variantId, configuration) in _configurations)
            if (variantId.Split(':')[0] == id)
                return configuration;
        // The message lists all stored entries, so that a misspelled id can be compared with the
        // known ones.
        _logger.Log(
            $"{_user}: cannot find config for {_kind}", LogTopic.BattleLogic, LogLevel.Error,
            StackDict.New("unitId", id, "entries", _configurations.ToStringIncludingContent()));
        return null;
    }
}
