/*
 * Adds the teleport effect for one round when the ability is initialised.
 */
namespace KalnBattle;

/// <summary>Lets the owner teleport in during its first round.</summary>
public sealed class TeleportStrikeAbility : BaseTriggeredAbility
{
    /// <summary>
    /// An owner that has already started a turn or carries the Moved flag gets nothing.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.OnOwnerAbilityInit & DSL.AmountIsEqual(DSL.UnitTurnsStarted(DSL.Owner), DSL.Zero) & DSL.DoesNotHaveFlag(DSL.Owner, UnitFlag.Moved);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.TeleportStrike_TeleportingIn, AbilityStateReference, DSL.Owner, DSL.Owner, DSL.TurnsFromRounds(1));
}
