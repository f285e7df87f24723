/*
 * Waits for an enemy's move: the effect is activated at the start of a turn that is not the
 * owner's, checks where units end up, then triggers the attack.
 */
namespace KalnBattle;

/// <summary>Fires once, when an enemy ends a move on one of the marked tiles. Then all marks are removed.</summary>
public sealed class MacroPlasmaIncinerator_AutoAttackEffect() : BaseEffect(ActiveAbilityType.MacroPlasmaIncinerator)
{
    public override int Priority => 100;
    public override AbilityAttackType AbilityAttackType => AbilityAttackType.DirectTargetAttack;

    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        triggerType == EventTriggerType.TurnStart_EffectActivation ? React(!DSL.IsOwnersTurn(), DSL.ActivateEffect(effect)) : null;

    /// <summary>
    /// The tiles are checked after the move, so a unit that only crosses a marked tile sets nothing
    /// off.
    /// </summary>
    protected override AbilityTrigger ReactsWhen =>
        DSL.On(EventTriggerType.UnitAfterMove) & !DSL.AreFriends(DSL.Owner, DSL.Target)
        & DSL.AmountIsGreaterThanZero(DSL.EntitiesWithEffects(DSL.Tiles(DSL.Target), [EffectType.MacroPlasmaIncinerator_Tile]));

    /// <summary>
    /// The effect is removed before the attack is triggered, which keeps it to one shot. Only marks
    /// that come from the owner are cleared.
    /// </summary>
    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        GetRemoveEffectBehaviour(effect) & DSL.TriggerAbility(DSL.Owner, TriggeredAbilityType.MacroPlasmaIncinerator_Attack)
        & DSL.RemoveEffect(DSL.EffectsFromUnitSource(DSL.Owner, EffectType.MacroPlasmaIncinerator_Tile));
}

/// <summary>
/// Has no behaviour: it is the mark that the attack effect looks for and later removes.
/// </summary>
public sealed class MacroPlasmaIncinerator_TileEffect() : NoneEffect(ActiveAbilityType.MacroPlasmaIncinerator);
