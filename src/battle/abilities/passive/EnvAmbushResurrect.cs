/*
 * At the start of a player's turn, brings back that player's fallen ambushers in place of decoys.
 * The trigger and the behaviour rest on the same two selectors, one for usable decoys and one for
 * units that may return, and nothing happens unless both find something.
 */
namespace KalnBattle;

/// <summary>Resurrects units with the trait Ambush that were defeated a turn ago. They return on the tiles of decoys, heroes first.</summary>
public sealed class EnvAmbushResurrectAbility : BattlefieldModifier
{
    private AbilityTrigger BelongedToCurrentPlayer => DSL.AreEqual(DSL.OriginalOwner(DSL.ActiveTarget), DSL.CurrentPlayer());

    /// <summary>
    /// A decoy counts only if it was not just summoned and if its main tile can take a unit.
    /// </summary>
    private TargetsSelector ValidDecoys => DSL.Filter(
        DSL.AllAliveUnits(),
        BelongedToCurrentPlayer & DSL.HasTrait(DSL.ActiveTarget, UnitTrait.Decoy) &
            !DSL.HasEffect(DSL.ActiveTarget, EffectType.DecoysAndMisdirection_JustSummonedEffect) &
            DSL.IsCanAddUnit(DSL.MainTileOfUnits(DSL.ActiveTarget)));

    /// <summary>
    /// Turns are counted per player: a unit defeated when its player had started 3 turns qualifies
    /// when that player has started 4, and not later. The Resurrected flag rules out a second
    /// return.
    /// </summary>
    private TargetsSelector EligibleUnits => DSL.Filter(
        DSL.AllDeadUnits(),
        BelongedToCurrentPlayer & DSL.HasTrait(DSL.ActiveTarget, UnitTrait.Ambush) & DSL.IsDefeated(DSL.ActiveTarget) &
            DSL.DoesNotHaveFlag(DSL.ActiveTarget, UnitFlag.Resurrected) &
            DSL.AmountIsEqual(DSL.Subtract(DSL.CurrentPlayerTurnsStarted(), DSL.TurnDefeated(DSL.ActiveTarget)), DSL.One));

    private AbilityTrigger CanAnyReturn => DSL.AmountIsGreaterThanZero(ValidDecoys) & DSL.AmountIsGreaterThanZero(EligibleUnits);

    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.TurnStart_Actions) & CanAnyReturn;

    /// <summary>
    /// The condition is checked again for each unit, because an earlier return may have left no
    /// usable decoy.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Foreach(
        DSL.SortByFormula(EligibleUnits, DSL.TriggerBoolNumber(DSL.IsHero(DSL.ActiveTarget))),
        unit => DSL.If(
            CanAnyReturn,
            DSL.Group(
                DSL.Resurrect(
                    unit, DSL.MainTileOfUnits(DSL.PickRandomly(ValidDecoys, 1)),
                    DSL.StatAmount(unit, StatType.Health, StatPart.Maximum, selectionType: UnitSelectionType.Any), HealType.Any, TriggeredAbilityType.Ambush,
                    new() { SkipEndTurn = true }),
                unit, GroupType.Ability_CustomGroup)));
}
