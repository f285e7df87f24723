using KalnCore;

namespace KalnBattle;

/// <summary>Builds machines of war. Their first two abilities are the primary and the secondary one.</summary>
public sealed class MachineFactory(IReadOnlyList<UnitConfiguration> configurations, IKalnLogger logger) : IEntityFactory
{
    readonly UnitConfigurations _configurations = new(configurations, logger, nameof(MachineFactory), "machine");

    public IEntity? Build(EntityId instanceId, string entityId)
    {
        if (_configurations.Find(entityId) is not { } configuration) return null;
        var entity = Blueprints.Machine(instanceId);
        entity.GetComponent<EntityComponent>().Id = configuration.Id;
        UnitFactory.InitBaseComponent(entity, configuration);
        var machine = entity.GetComponent<MachineComponent>();
        machine.Faction = configuration.Faction ?? "";
        machine.Power = configuration.Power;

        var passiveState = UnitFactory.PassiveStateOf(configuration);
        var activeState = UnitFactory.ActiveStateOf(configuration);
        AddConfiguredAbilities(entity, configuration, activeState, passiveState);
        UnitFactory.AddDerivedAbilities(entity, configuration, activeState, passiveState);
        return entity;
    }

    /// <summary>The secondary ability has the level of the passive ones.</summary>
    static void AddConfiguredAbilities(IEntity entity, UnitConfiguration configuration, AbilityState activeState, AbilityState passiveState)
    {
        var active = entity.GetComponent<ActiveAbilityComponent>();
        var triggered = entity.GetComponent<TriggeredAbilityComponent>();
        foreach (var type in configuration.PassiveAbilities) triggered.Add(type, passiveState);
        var types = configuration.ActiveAbilities;
        for (var i = 0; i < types.Count; i++)
            UnitFactory.AddActiveAbility(types[i], i == 1 ? passiveState : activeState, passiveState, active, triggered);
        if (types.Count > 0) active.PrimaryMachineAbilityType = types[0];
        if (types.Count > 1) active.SecondaryMachineAbilityType = types[1];
    }
}
