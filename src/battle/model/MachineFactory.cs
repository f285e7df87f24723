/*
 * Turns the configuration of a machine of war into an entity. Build finds the configuration by its
 * id, takes a new entity from the machine blueprint and fills it with the static helpers of
 * UnitFactory, so a change to those helpers changes machines too. An id without a configuration
 * gives null.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>Builds machines of war. Their first two abilities are the primary and the secondary one.</summary>
public sealed class MachineFactory(IReadOnlyList<UnitConfiguration> configurations, IKalnLogger logger) : IEntityFactory
{
    private readonly UnitConfigurations _configurations = new(configurations, logger, nameof(MachineFactory), "machine");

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
        UnitFactory.AddConfiguredAbilities(entity, configuration, activeState, passiveState);
        var abilities = entity.GetComponent<ActiveAbilityComponent>();
        // A list with one ability sets just the primary, and an empty or null list matches neither
        // pattern, so the blueprint's values stay.
        if (configuration.ActiveAbilities is [var primary, ..]) abilities.PrimaryMachineAbilityType = primary;
        if (configuration.ActiveAbilities is [_, var secondary, ..]) abilities.SecondaryMachineAbilityType = secondary;
        UnitFactory.AddDerivedAbilities(entity, configuration, activeState, passiveState);
        return entity;
    }
}
