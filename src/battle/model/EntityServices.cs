/*
 * Gathers the services that battle code works with into one object, and builds entities by type.
 * EntityServices only passes on the references it is given, while EntitiesFactory keeps a table
 * from entity type to factory: Register fills it, and Build looks up the type and hands the
 * instance id and the configuration id to the factory found.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>
/// Each parameter serves only to initialise the property of the same name, and no property has a
/// setter, so the set of services is fixed once constructed. Nulls are not checked here.
/// </summary>
public sealed class EntityServices(
    IEntitiesFactory factory, IAbilitiesDatabase abilities, IEffectsDatabase effectsDatabase, IDamagePrediction damagePrediction,
    IPseudoRNG random, IAiControl aiControl, IPathfinders pathfinders, IStreamDispatcher events, IMovementQuery movement,
    IAttackQuery attack, IBattleQuery battle, IEffectsQuery effects, IDamagePredictionQuery damagePredictionQuery, IKalnLogger logger,
    ISystemActionDispatcher systemActions, ICacheInvalidator cacheInvalidator, IAbilityAndEffectCache abilityAndEffectCache,
    ITargetingQuery targeting, IBattleDataReporter battleDataReporter) : IEntityServices
{
    public IStreamDispatcher Events { get; } = events;
    public IEntitiesFactory Factory { get; } = factory;
    public IAiControl AIControl { get; } = aiControl;
    public IKalnLogger Logger { get; } = logger;
    public IBattleDataReporter BattleDataReporter { get; } = battleDataReporter;
    public IPseudoRNG Random { get; } = random;
    public IAbilitiesDatabase Abilities { get; } = abilities;
    public IEffectsDatabase EffectsDatabase { get; } = effectsDatabase;
    public IDamagePrediction DamagePrediction { get; } = damagePrediction;
    public IPathfinders Pathfinders { get; } = pathfinders;
    public IMovementQuery Movement { get; } = movement;
    public IAttackQuery Attack { get; } = attack;
    public IBattleQuery Battle { get; } = battle;
    public IEffectsQuery Effects { get; } = effects;
    public ITargetingQuery Targeting { get; } = targeting;
    public IDamagePredictionQuery DamagePredictionQuery { get; } = damagePredictionQuery;
    public ISystemActionDispatcher SystemActions { get; } = systemActions;
    public ICacheInvalidator CacheInvalidator { get; } = cacheInvalidator;
    public IAbilityAndEffectCache AbilityAndEffectCache { get; } = abilityAndEffectCache;
}

/// <summary>Builds entities with one factory for each type. The factory must be registered before the first entity of its type is built.</summary>
public sealed class EntitiesFactory : IEntitiesFactory
{
    private readonly Dictionary<EntityType, IEntityFactory> _factories = [];

    /// <summary>
    /// A type without a registered factory throws KeyNotFoundException; a null result comes from
    /// the type's own factory.
    /// </summary>
    public IEntity? Build(EntityId instanceId, EntityType entityType, string entityId) => _factories[entityType].Build(instanceId, entityId);

    /// <summary>
    /// Add throws ArgumentException when the type already has a factory, so a second registration
    /// can't silently replace the first.
    /// </summary>
    public void Register(EntityType entityType, IEntityFactory factory) => _factories.Add(entityType, factory);
}
