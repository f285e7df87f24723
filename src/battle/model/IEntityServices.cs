using KalnCore;

namespace KalnBattle;

/// <summary>The services of one battle, made once by its runner.</summary>
public interface IEntityServices
{
    IStreamDispatcher Events { get; }
    IEntitiesFactory Factory { get; }
    IAiControl AIControl { get; }
    IKalnLogger Logger { get; }
    IBattleDataReporter BattleDataReporter { get; }
    IPseudoRNG Random { get; }
    IAbilitiesDatabase Abilities { get; }
    IEffectsDatabase EffectsDatabase { get; }
    IDamagePrediction DamagePrediction { get; }
    IPathfinders Pathfinders { get; }
    IMovementQuery Movement { get; }
    IAttackQuery Attack { get; }
    IBattleQuery Battle { get; }
    IEffectsQuery Effects { get; }
    IDamagePredictionQuery DamagePredictionQuery { get; }
    ISystemActionDispatcher SystemActions { get; }
    ICacheInvalidator CacheInvalidator { get; }
    IAbilityAndEffectCache AbilityAndEffectCache { get; }
}

/// <summary>Builds entities by the factory registered for their type.</summary>
public interface IEntitiesFactory
{
    /// <returns>Null when the factory knows no such configuration.</returns>
    IEntity? Build(EntityId instanceId, EntityType entityType, string entityId);

    void Register(EntityType entityType, IEntityFactory factory);
}

public interface IEntityFactory
{
    IEntity? Build(EntityId instanceId, string entityId);
}
