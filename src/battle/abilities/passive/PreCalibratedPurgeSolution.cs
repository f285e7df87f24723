/*
 * Ties an attack on the whole enemy side to the level of MachineVengeance, which is read here but
 * neither raised nor spent.
 */
namespace KalnBattle;

/// <summary>Damages all enemies at the start of the owner's turn, if it has enough vengeance.</summary>
public sealed class PreCalibratedPurgeSolutionAbility : BaseTriggeredAbility
{
    /// <summary>
    /// The level must reach the constant: if that is 3, level 3 is enough.
    /// PriorityReclamation_EndTurnAbility can raise it.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.TurnStart_Actions) & DSL.IsOwnersTurn() & DSL.HasEffect(DSL.Owner, EffectType.MachineVengeance)
        & DSL.AmountIsEqualOrGreater(DSL.EffectLevel(DSL.EffectFromOwner(DSL.Owner, EffectType.MachineVengeance)), Constant(Const.effectLevel));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.AttackWithAttackDamage(
        DSL.Owner, DSL.Enemies(DSL.Owner, DSL.AllAliveUnits()), MinMaxDamage(abilityState), GetDamageProfileOrDefault(DamageProfileType.Toxic), GetHits(),
        AbilityType);
}
