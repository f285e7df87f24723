/*
 * Resolves which ability or effect is meant while an event is handled. The selectors read one of
 * the three ability fields of AbilityEntities, return a fixed value, or ask a unit or machine that
 * another selector finds. Callers that need an active ability go through SelectActive, which
 * narrows the result of Select.
 */
namespace KalnBattle;

/// <summary>Base of selectors for an ability or effect that an event or a unit refers to.</summary>
public abstract class AAbilityTypeSelector : IAbilityTypeSelector
{
    public abstract AbilityOrEffect? Select(in AbilityEntities entities);

    /// <summary>
    /// Null both if nothing is selected and if the selection has no active ability, as with an
    /// effect.
    /// </summary>
    public ActiveAbilityType? SelectActive(in AbilityEntities entities) => Select(entities)?.ActiveAbility;
}

public sealed class CurrentAbilitySelector : AAbilityTypeSelector
{
    public override AbilityOrEffect? Select(in AbilityEntities entities) => entities.CurrentAbilityOrEffect;
}

public sealed class ParentAbilitySelector : AAbilityTypeSelector
{
    public override AbilityOrEffect? Select(in AbilityEntities entities) => entities.ParentAbilityOrEffect;
}

public sealed class TriggeringAbilitySelector : AAbilityTypeSelector
{
    public override AbilityOrEffect? Select(in AbilityEntities entities) => entities.TriggerAbilityOrEffect;
}

public sealed class DirectAbilitySelector(AbilityOrEffect abilityOrEffect) : AAbilityTypeSelector
{
    public override AbilityOrEffect? Select(in AbilityEntities entities) => abilityOrEffect;
}

public sealed class UnitNormalAttackAbilitySelector(ITargetsSelector unit) : AAbilityTypeSelector
{
    /// <summary>
    /// Without a unit the result is ActiveAbilityType.None and not null, so a caller that only
    /// tests Select for null carries on with None.
    /// </summary>
    public override AbilityOrEffect? Select(in AbilityEntities entities) =>
        unit.SelectUnit(entities, UnitSelectionType.Any)?.GetNormalAttackType() ?? ActiveAbilityType.None;
}

public sealed class MachinePrimaryAbilityTypeSelector(ITargetsSelector machine) : AAbilityTypeSelector
{
    /// <summary>
    /// Falls back to None in the same way if no machine is selected.
    /// </summary>
    public override AbilityOrEffect? Select(in AbilityEntities entities) =>
        machine.SelectMachine(entities, UnitSelectionType.Any)?.GetMachinePrimaryAbilityType() ?? ActiveAbilityType.None;
}

public sealed class MachineSecondaryAbilityTypeSelector(ITargetsSelector machine) : AAbilityTypeSelector
{
    public override AbilityOrEffect? Select(in AbilityEntities entities) =>
        machine.SelectMachine(entities, UnitSelectionType.Any)?.GetMachineSecondaryAbilityType() ?? ActiveAbilityType.None;
}
