/*
 * Puts a ward on a free tile beside the owner before the damage lands, then at once fires the
 * ward's Lifewards ability for that same attack. Spawning must come first, since the ward is found
 * as the owner's last child.
 */
namespace KalnBattle;

/// <summary>Spawns a ward next to the owner just before it takes damage. There are at most two wards.</summary>
public sealed class TwyrraOstelleAbility : BaseTriggeredAbility
{
    public override AbilityPriority Priority => AbilityPriority.First;
    public override bool AllowInAtomicMode => true;

    /// <summary>
    /// Only the first damaging hit of a series counts, so an attack with many hits brings one ward,
    /// not one per hit.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.PreDamageTaken, ownerNeedsToBeAlive: false) & DSL.IsFirstDamagingHitInSeries() & DSL.OwnerIsTarget
        & DSL.IsEmptyOrSteppable(DSL.AdjacentTiles(DSL.Owner))
        & !DSL.AmountIsEqualOrGreater(
            DSL.UnitsWithId(DSL.Children(DSL.Owner), Config.GetStringConstant(Const.unitId), UnitSelectionType.Any), DSL.Two);

    /// <summary>
    /// The tile that the owner is about to move to is left out, so the ward cannot block it.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.Spawn(
            DSL.Owner, DSL.PickRandomly(DSL.CanAddUnit(DSL.AdjacentTiles(DSL.Owner) - DSL.PendingMovingTile(DSL.Owner)), 1),
            Config.GetStringConstant(Const.unitId),
            SummonOptions(abilityState) with
            {
                BehaviourBeforeTriggers = DSL.AddEffect(EffectType.TwyrraOstelle_JustSummonedEffect, AbilityStateReference, DSL.Target),
            })
        & DSL.TriggerAbility(
            DSL.Last(DSL.Children(DSL.Owner)), TriggeredAbilityType.Lifewards, DSL.Actor, DSL.Caster, DSL.Owner,
            selectionType: UnitSelectionType.OnlyAlive);
}
