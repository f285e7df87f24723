namespace KalnBattle;

/// <summary>Something that reacts to events.</summary>
public interface ITriggerable
{
    /// <summary>Reacts at once, even inside an atomic group.</summary>
    bool AllowInAtomicMode { get; }
}

/// <summary>An ability that runs by itself when something happens. One object serves all units of a battle.</summary>
public interface ITriggeredAbility : ITriggerable
{
    void Init(
        TriggeredAbilityType abilityType, DSLFactory dsl, IBattleQuery query, IMatchState state, AbilityConfiguration config,
        IOperationProcessor operationProcessor, IEffectsDatabase effectsDatabase);
    bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType);
    void ExecuteBy(AbilityState abilityState, AbilityEntities entities, EventTriggerType triggerType);

    /// <summary>Only for the few types that take part in simulations.</summary>
    void ExecuteBySimulation(AbilityState abilityState, AbilityEntities entities, EventTriggerType triggerType);

    /// <summary>The numbers of its description; none when it has none.</summary>
    Dictionary<AbilityParam, int>? GetLocalizationData(AbilityState abilityState, AbilityEntities entities);

    AbilityPriority Priority { get; }

    /// <summary>Runs even when its owner is dead.</summary>
    bool AllowForDeadOwner { get; }

    bool CountsForHasBeenTriggered { get; }
    AbilityConfiguration Config { get; }

    /// <summary>The entity first aimed at, for display.</summary>
    ITargetsSelector GetInitialTarget();

    AttackRangeType GetAttackRangeType();

    /// <summary>The effect that it will grant when its owner is deployed, if any.</summary>
    EffectForDeploymentData? GetEffectForDeploymentData();
}

public sealed class EffectForDeploymentData
{
    public EffectType Effect;
    public StatType? StatType;
    public int Amount;
}
