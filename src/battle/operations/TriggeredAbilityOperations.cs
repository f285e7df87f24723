/*
 * Adds triggered abilities to entities, removes them, and starts the abilities of an actor that
 * enters the battle. A change goes into the ability component first and then into the cache or the
 * trigger registration, so that later evaluations work with the current abilities. An ability
 * added to an existing entity is started at once, while an environment ability gets an entity of
 * its own that is registered for triggers.
 */
using KalnCore;

namespace KalnBattle;

public sealed class AddTriggeredAbilityOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    public void Execute(IEntity target, TriggeredAbilityType triggeredAbilityType, AbilityState abilityState)
    {
        var abilities = target.GetComponent<TriggeredAbilityComponent>();
        // An ability that is already there keeps its state: the given abilityState is dropped and
        // the ability does not start again.
        if (abilities.HasAbility(triggeredAbilityType)) return;
        abilities.Add(triggeredAbilityType, abilityState);
        Events.Action(StepType.ChangeAbility, target.Id, abilities.GetFullStateUpdateTags(triggeredAbilityType));
        // The cache has to know the new ability before the next line evaluates its start.
        AbilityAndEffectCache.RefreshEntity(target);
        Processor.EvaluateAbilities(target, target, target, EventTriggerType.SpecificAbilityInit, triggeredAbilityType);
    }
}

public sealed class RemoveTriggeredAbilityOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    public void Execute(IEntity target, TriggeredAbilityType triggeredAbilityType)
    {
        var abilities = target.GetComponent<TriggeredAbilityComponent>();
        if (!abilities.HasAbility(triggeredAbilityType)) return;
        abilities.Remove(triggeredAbilityType);
        // The component and the cache must both drop the ability, or the cache would still hold
        // one that the entity no longer has.
        AbilityAndEffectCache.RemoveTriggered(target, triggeredAbilityType);
        Events.Action(StepType.ChangeStats, target.Id, new() { { TagKey.UnitStats_RemoveTriggeredAbility, (int)triggeredAbilityType } });
    }
}

/// <summary>Adds an ability that belongs to a player or the environment instead of a unit.</summary>
public sealed class AddEnvironmentAbilityOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    public void Execute(EnvironmentAbilityConfiguration config)
    {
        var id = (EntityId)State.GetMatch().NextId();
        var enhancements = config as EnhancementsEnvironmentAbilityConfiguration;
        // Only an enhancement configuration leads to SetTargets, which needs the
        // EnhancementComponent of the second blueprint.
        var entity = enhancements == null ? Blueprints.EnvironmentAbility(id) : Blueprints.EnhancementEnvironmentAbility(id);

        var player = config.PlayerId is { } playerId ? State.GetPlayer(playerId) : State.GetPlayerOfType(PlayerType.Environment);
        // Without a PlayerId the environment player owns the ability. If no player is found, the
        // owner is NO_ENTITY.
        entity.GetComponent<OwnerComponent>().PlayerEntityId = player?.Id ?? EntityId.NO_ENTITY;
        entity.GetComponent<TriggeredAbilityComponent>().Add(config.ConfigId, new(config.Level));
        if (enhancements != null) SetTargets(entity.GetComponent<EnhancementComponent>(), enhancements);

        // Owner, ability and targets are filled in before the entity becomes visible in the state
        // and can be triggered.
        State.Add(entity);
        Processor.RegisterEntityForTriggers(entity);
    }

    private void SetTargets(EnhancementComponent component, EnhancementsEnvironmentAbilityConfiguration config)
    {
        foreach (var target in config.Targets)
        {
            // The first entry for a target wins: stacks of 2 and then 3 for one target leave 2,
            // and the second is logged.
            if (!component.Targets.TryAdd(target.Target, target.Stack))
                LogError("AddEnvironmentAbilityOperation: Trying to add same target twice", StackDict.New("Ability", config.Type, "Target", target.Target));
        }
        component.StackAmount = config.Stack;
    }
}

/// <summary>Starts the abilities of a unit or machine that comes into the battle, and gives it the effects that its kind always has.</summary>
public sealed class InitializeActorAbilitiesOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    public void Execute(IEntity actor)
    {
        // The general start event comes first, followed by a specific one for each ability.
        Processor.EvaluateAbilities(actor, actor, actor, EventTriggerType.AbilityInit, null);

        // The loop uses a copy because abilities may add others while they start. These start by themselves.
        foreach (var ability in actor.GetComponent<ActiveAbilityComponent>().Abilities.ToArray())
        {
            var type = ability.AbilityName;
            Processor.EvaluateAbilities(actor, actor, actor, EventTriggerType.SpecificAbilityInit, type);
            if (StaticBattleRules.ActiveAbility.GetEffectToBeAddedToOwnerForAbility(type) is { } effect) AddEffect(actor, effect, new(actor.Id, type));
        }
        // An actor without a base unit component has no traits here, so the loop is empty.
        foreach (var trait in actor.GetBaseUnitComponent()?.Traits.ToArray() ?? [])
        {
            foreach (var effect in StaticBattleRules.Trait.GetEffectToBeAddedToOwnerForTrait(trait) ?? [])
                AddEffect(actor, effect == EffectType.Clone && actor.GetParentUnit(State) != null ? EffectType.Clone_Child : effect, default);
        }
        foreach (var ability in actor.GetComponent<TriggeredAbilityComponent>().Abilities.ToArray())
            Processor.EvaluateAbilities(actor, actor, actor, EventTriggerType.SpecificAbilityInit, ability.Type);
    }

    /// <summary>
    /// The actor is passed as both entities of the effect, since it gives the effect to itself.
    /// </summary>
    private void AddEffect(IEntity actor, EffectType effectType, AbilityStateReference abilityState) =>
        Processor.AddEffect(actor, actor, AddEffectBehaviour.GetEffectBuilder(abilityState, EntityId.NO_ENTITY), effectType);
}
