using KalnCore;

namespace KalnBattle;

/// <summary>The abilities of one battle, built when first asked for, and their configurations.</summary>
public interface IAbilitiesDatabase
{
    /// <summary>An ability that does nothing for a type without one.</summary>
    IActiveAbility GetActive(ActiveAbilityType abilityType);

    /// <summary>The parts of the ability, perhaps none. The registry's own list: do not change it.</summary>
    List<ITriggeredAbility> GetTriggered(TriggeredAbilityType abilityType);

    /// <inheritdoc cref="GetTriggered(TriggeredAbilityType)"/>
    List<ITriggeredAbility> GetTriggered(TriggeredAbilityConfigId configId);

    AbilityConfiguration GetConfig(ActiveAbilityType abilityType);
    AbilityConfiguration GetConfig(TriggeredAbilityType abilityType);
    void Init(
        AbilitiesConfiguration configurationAbilities, DSLFactory dsl, IOperationProcessor operationProcessor, IKalnLogger logger, IAttackQuery attackQuery,
        IMovementQuery movementQuery, IBattleQuery battleQuery, ITargetingQuery targetingQuery, IEffectsQuery effectsQuery);
}
