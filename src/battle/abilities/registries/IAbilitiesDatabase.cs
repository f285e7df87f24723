using KalnCore;

namespace KalnBattle;

/// <summary>The abilities of one battle, built when they are first needed, and their configurations.</summary>
public interface IAbilitiesDatabase
{
    /// <summary>The ability of this type; one that does nothing when there is none.</summary>
    IActiveAbility GetActive(ActiveAbilityType abilityType);

    /// <summary>The parts of the ability; may be empty. The list belongs to the registry and must not be changed.</summary>
    List<ITriggeredAbility> GetTriggered(TriggeredAbilityType abilityType);

    /// <inheritdoc cref="GetTriggered(TriggeredAbilityType)"/>
    List<ITriggeredAbility> GetTriggered(TriggeredAbilityConfigId configId);

    AbilityConfiguration GetConfig(ActiveAbilityType abilityType);
    AbilityConfiguration GetConfig(TriggeredAbilityType abilityType);
    void Init(
        AbilitiesConfiguration configurationAbilities, DSLFactory dsl, IOperationProcessor operationProcessor, IKalnLogger logger, IAttackQuery attackQuery,
        IMovementQuery movementQuery, IBattleQuery battleQuery, ITargetingQuery targetingQuery, IEffectsQuery effectsQuery);
}
