using KalnCore;

namespace KalnBattle;

/// <summary>Base of the operations. Each has one object for the whole battle. Other operations are reached through <see cref="Processor"/>.</summary>
public abstract class AOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
{
    protected IEntityServices Services => services;
    protected IMatchState State => state;
    protected IOperationProcessor Processor => processor;

    protected IAbilitiesDatabase AbilitiesDatabase => services.Abilities;
    protected IEffectsDatabase EffectsDatabase => services.EffectsDatabase;
    protected IDamagePrediction DamagePrediction => services.DamagePrediction;
    protected IPseudoRNG Random => services.Random;
    protected IPathfinders Pathfinders => services.Pathfinders;
    protected IStreamDispatcher Events => services.Events;
    protected IMovementQuery MovementQuery => services.Movement;
    protected IAttackQuery AttackQuery => services.Attack;
    protected IBattleQuery BattleQuery => services.Battle;
    protected IEffectsQuery EffectsQuery => services.Effects;
    protected IAbilityAndEffectCache AbilityAndEffectCache => services.AbilityAndEffectCache;
    protected IKalnLogger Logger => services.Logger;

    /// <summary>Lets every effect in play react to the trigger.</summary>
    protected void RefreshEffects(RefreshEffectTrigger trigger) => processor.RefreshEffects(new RefreshEffectOptions(RefreshEffectType.Automatically, trigger));

    /// <summary>The entity as a text for log data; null when there is no entity.</summary>
    protected string? Describe(IEntity? entity) => (entity as Entity)?.ToDetailedString(state);

    protected void LogError(string message) => Logger.Log(message, LogTopic.BattleLogic, LogLevel.Error);

    protected void LogError<T1, T2, T3, T4, T5>(string message, StackDict<T1, T2, T3, T4, T5> data) =>
        Logger.Log(message, LogTopic.BattleLogic, LogLevel.Error, data);
}
