namespace KalnBattle;

/// <summary>Something that reacts to events.</summary>
public interface ITriggerable
{
    /// <summary>Whether it reacts at once, even inside an atomic group.</summary>
    bool AllowInAtomicMode { get; }
}

/// <summary>An ability that runs on its own when an event meets its condition. One object serves all units of a battle.</summary>
public interface ITriggeredAbility : ITriggerable
{
    void Init(
        TriggeredAbilityType abilityType, DSLFactory dsl, IBattleQuery query, IMatchState state, AbilityConfiguration config,
        IOperationProcessor operationProcessor, IEffectsDatabase effectsDatabase);
    bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType);
    void ExecuteBy(AbilityState abilityState, AbilityEntities entities, EventTriggerType triggerType);

    /// <summary>Runs the ability during a simulation. Only a few types take part in simulations.</summary>
    void ExecuteBySimulation(AbilityState abilityState, AbilityEntities entities, EventTriggerType triggerType);

    /// <summary>The numbers for the ability's description; null when it has none.</summary>
    Dictionary<AbilityParam, int>? GetLocalizationData(AbilityState abilityState, AbilityEntities entities);

    AbilityPriority Priority { get; }

    /// <summary>Whether the ability runs even when its owner is dead.</summary>
    bool AllowForDeadOwner { get; }

    bool CountsForHasBeenTriggered { get; }
    AbilityConfiguration Config { get; }

    /// <summary>The first target, for display.</summary>
    ITargetsSelector GetInitialTarget();

    AttackRangeType GetAttackRangeType();

    /// <summary>The effect that the ability will add when its owner is deployed; null for none.</summary>
    EffectForDeploymentData? GetEffectForDeploymentData();
}

public sealed class EffectForDeploymentData
{
    public EffectType Effect;
    public StatType? StatType;
    public int Amount;
}
