/*
 * Three abilities run one bombardment without calling each other. They are tied together by the
 * number of finished turns, from which the base class derives the schedule, and by effects on
 * tiles. The warning sounds in the first turn of the bombardment, the marker puts the Incoming
 * effect on a new pair of rows in that turn and at the start of later rounds, and the damage part
 * strikes tiles that have EnvEndBombardment.
 */
namespace KalnBattle;

public sealed class EnvEndBombardment_MarkerAbility : EnvEndBombardmentPart
{
    /// <summary>
    /// With two turns in a round and a start after 10 turns, 10 finished turns give row 0, 12 give
    /// row 1 and 14 give row 2.
    /// </summary>
    private IAmountFormula Row => DSL.Divide(DSL.Max(DSL.Subtract(TurnsFinished, TurnsBefore), DSL.Zero), TurnsInRound, RoundingRule.Floor);

    /// <summary>
    /// Marking stops once the rows have met. A board of height 7 has (7 + 1) / 2 = 4 steps, rows 0
    /// to 3.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.TurnStart_DelayedAttacks) & IsStartOfRound & DSL.AmountIsEqualOrGreater(TurnsFinished, TurnsBefore) &
        DSL.AmountIsGreater(DSL.Direct((Query.GetBoardHeight() + 1) / 2), Row);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        // On a board of height 7, row 1 is paired with row 5. Row 3 is its own opposite, hence the
        // removal of duplicates.
        var opposite = DSL.Subtract(DSL.Direct(Query.GetBoardHeight() - 1), Row);
        var tiles = DSL.Walkable(DSL.Unique(DSL.TilesAtRow(DSL.AllTiles(), Row) + DSL.TilesAtRow(DSL.AllTiles(), opposite)));
        return DSL.AddEffect(EffectType.EnvEndBombardment_Incoming, AbilityStateReference, DSL.Owner, tiles, TurnsInRound);
    }
}

public sealed class EnvEndBombardment_DamageAbility : EnvEndBombardmentPart
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.TurnStart_DelayedAttacks) &
        ((IsStartOfRound & DSL.AmountIsGreater(TurnsFinished, TurnsBefore)) |
            DSL.AmountIsEqualOrGreater(TurnsFinished, DSL.TurnsFromRounds(FirstRound + 1)));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var tiles = DSL.EntitiesWithEffects(DSL.AllTiles(), [EffectType.EnvEndBombardment]);
        var units = DSL.Cache(DSL.Units(tiles, unique: true, UnitSelectionType.OnlyAlive), matchAbilityEntities: false);
        var emptyTiles = DSL.Cache(tiles - DSL.Tiles(units), matchAbilityEntities: false);
        // Grows by one each round. With two turns in a round and FirstRound 5, 12 finished turns
        // give 14 / 2 - 6 = 1, and 14 give 16 / 2 - 6 = 2.
        var factor = DSL.Max(
            DSL.One,
            DSL.Subtract(DSL.Divide(DSL.Sum(TurnsFinished, DSL.Two), TurnsInRound, RoundingRule.Floor), DSL.Direct(FirstRound + 1)));
        var damage = DSL.Multiply(
            factor,
            DSL.PercentageOf(
                DSL.StatAmount(DSL.ActiveTarget, StatType.Health, StatPart.Maximum, selectionType: UnitSelectionType.OnlyAlive),
                Constant(Const.healthPct), RoundingRule.Floor));
        // The empty tiles are fixed before the damage, or else the tiles of units killed by it
        // would count as empty too. DisableTriggers has to enclose the damage and be removed last.
        return DSL.SetCache(emptyTiles)
            + DSL.AddEffect(EffectType.DisableTriggers, AbilityStateReference, DSL.Owner, units)
            + DSL.DirectDamage(DSL.Owner, units, damage, AbilityType, new() { ForceOverkill = true, HitsMultipleMembers = true })
            + DSL.Foreach(emptyTiles, tile => DSL.Inform(TagKey.Damage_Empty_Target_Tile_Id, tile))
            + DSL.RemoveEffect(units, EffectType.DisableTriggers);
    }
}

/// <summary>Announces the bombardment with the sound of an aircraft.</summary>
public sealed class EnvEndBombardment_WarningAbility : EnvEndBombardmentPart
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.TurnStart_EnvironmentEffects) & IsStartOfRound & DSL.AmountIsEqual(TurnsFinished, TurnsBefore);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.Inform(TagKey.Ability_Begins_Flyin, 0);
}
