/*
 * Damages units from the battlefield itself. The two opening barrages run at match start and share
 * one formula that leaves their targets alive. The end bombardment works over rounds: its
 * abilities count finished turns against a common start, one marking rows and another hurting
 * whoever stands on tiles under fire. The Valkyrie strike is a pair that communicates through an
 * effect on a tile: one ability places it, the other finds it, strikes and removes it. Changing
 * the turns or the effect in one half means changing the other.
 */
namespace KalnBattle;

// Fire from beyond the board.

/// <summary>Shells fall on the first team before the battle. They kill nobody.</summary>
public sealed class EnvArtillerySupportAbility : BattlefieldModifier
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.MatchInit);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var units = DSL.Cache(UnitsOf(TeamId.Team1_Default), matchAbilityEntities: false);
        // Duplicates are allowed, so one unit may be hit several times and there may be more
        // projectiles than units.
        return WithoutReactions(
            units, Bombard(DSL.PickRandomly(units, Number(Var.nrOfProjectiles, abilityState), allowDuplicates: true), Variable(Var.hpPct, abilityState)));
    }

    /// <summary>
    /// The percentage is of the health each target has at present, rounded down: 25 percent of 10
    /// gives 2.
    /// </summary>
    private AbilityBehaviour Bombard(TargetsSelector targets, IAmountFormula percentage) =>
        DSL.DirectDamage(DSL.Owner, targets, GetHarmlessDamage(DSL, percentage), AbilityType);

    /// <summary>A part of the health that the target has left, but never all of it.</summary>
    internal static IAmountFormula GetHarmlessDamage(DSLFactory dsl, IAmountFormula percentage) => dsl.NonLethalDamage(
        dsl.ActiveTarget, dsl.PercentageOf(dsl.StatAmount(dsl.ActiveTarget, StatType.Health), percentage, RoundingRule.Floor));
}

/// <summary>The same for flying units, several times over.</summary>
public sealed class EnvFlakFireAbility : BattlefieldModifier
{
    public override AbilityPriority Priority => AbilityPriority.Early;

    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.MatchInit);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var units = DSL.Cache(UnitsOf(TeamId.Team1_Default), matchAbilityEntities: false);
        // This is a formula around the active target, not a number, so one value serves all flying
        // units whatever their health.
        var damage = EnvArtillerySupportAbility.GetHarmlessDamage(DSL, Variable(Var.hpPct, abilityState));
        return WithoutReactions(
            units,
            DSL.Repeat(
                DSL.DirectDamage(DSL.Owner, DSL.UnitsWithTrait(units, UnitTrait.Flying), damage, AbilityType), Variable(Var.nrOfAttacks, abilityState)));
    }
}

/// <summary>
/// From some round on, fire closes in from both ends of the board, by a row each round, and gets worse. First a tile is marked, a round later
/// it is under fire for good.
/// </summary>
public abstract class EnvEndBombardmentPart : BattlefieldModifier
{
    protected IAmountFormula TurnsFinished => DSL.TotalTurnsFinished();
    protected IAmountFormula TurnsInRound => DSL.TurnsFromRounds(1);
    protected int FirstRound => Config.GetNumberConstant(Const.nrOfRounds);
    protected IAmountFormula TurnsBefore => DSL.TurnsFromRounds(FirstRound);
    protected AbilityTrigger IsStartOfRound => DSL.Modulo(TurnsFinished, TurnsInRound, DSL.Zero);
}

public sealed class EnvEndBombardment_MarkerAbility : EnvEndBombardmentPart
{
    /// <summary>
    /// With 10 turns before the start and two in a round, 10 finished turns give row 0 and 12 give
    /// row 1. The maximum keeps the row from going negative earlier.
    /// </summary>
    private IAmountFormula Row => DSL.Divide(DSL.Max(DSL.Subtract(TurnsFinished, TurnsBefore), DSL.Zero), TurnsInRound, RoundingRule.Floor);

    /// <summary>
    /// Integer division lets the rows from both ends meet and then stop: a height of 9 allows rows
    /// 0 to 4, a height of 8 rows 0 to 3.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.TurnStart_DelayedAttacks) & IsStartOfRound & DSL.AmountIsEqualOrGreater(TurnsFinished, TurnsBefore) &
        DSL.AmountIsGreater(DSL.Direct((Query.GetBoardHeight() + 1) / 2), Row);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        // On a height of 9, row 4 is its own opposite (8 - 4), so the tiles must be made unique.
        var opposite = DSL.Subtract(DSL.Direct(Query.GetBoardHeight() - 1), Row);
        var tiles = DSL.Walkable(DSL.Unique(DSL.TilesAtRow(DSL.AllTiles(), Row) + DSL.TilesAtRow(DSL.AllTiles(), opposite)));
        return DSL.AddEffect(EffectType.EnvEndBombardment_Incoming, AbilityStateReference, DSL.Owner, tiles, TurnsInRound);
    }
}

public sealed class EnvEndBombardment_DamageAbility : EnvEndBombardmentPart
{
    /// <summary>
    /// If the marks start at 10 finished turns with two in a round, damage starts at 12, one round
    /// later, and then comes in each turn, not once a round.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.TurnStart_DelayedAttacks) &
        ((IsStartOfRound & DSL.AmountIsGreater(TurnsFinished, TurnsBefore)) |
            DSL.AmountIsEqualOrGreater(TurnsFinished, DSL.TurnsFromRounds(FirstRound + 1)));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var tiles = DSL.EntitiesWithEffects(DSL.AllTiles(), [EffectType.EnvEndBombardment]);
        var units = DSL.Cache(DSL.Units(tiles, unique: true, UnitSelectionType.OnlyAlive), matchAbilityEntities: false);
        var emptyTiles = DSL.Cache(tiles - DSL.Tiles(units), matchAbilityEntities: false);
        // Grows by one each round: with FirstRound 5 and two turns in a round, 12 and 13 finished
        // turns give 7 - 6 = 1, and 14 gives 8 - 6 = 2.
        var factor = DSL.Max(
            DSL.One,
            DSL.Subtract(DSL.Divide(DSL.Sum(TurnsFinished, DSL.Two), TurnsInRound, RoundingRule.Floor), DSL.Direct(FirstRound + 1)));
        // The percentage is rounded down before it is multiplied: 10 percent of 15 is 1, so a
        // factor of 2 gives 2, not 3.
        var damage = DSL.Multiply(
            factor,
            DSL.PercentageOf(
                DSL.StatAmount(DSL.ActiveTarget, StatType.Health, StatPart.Maximum, selectionType: UnitSelectionType.OnlyAlive),
                Constant(Const.healthPct), RoundingRule.Floor));
        // The empty tiles are fixed first, since a tile whose unit dies in the damage would
        // otherwise count as empty. DisableTriggers lies on the units while they are hit and must
        // come off last.
        return DSL.SetCache(emptyTiles)
            + DSL.AddEffect(EffectType.DisableTriggers, AbilityStateReference, DSL.Owner, units)
            + DSL.DirectDamage(DSL.Owner, units, damage, AbilityType, new() { ForceOverkill = true, HitsMultipleMembers = true })
            + DSL.Foreach(emptyTiles, tile => DSL.Inform(TagKey.Damage_Empty_Target_Tile_Id, tile))
            + DSL.RemoveEffect(units, EffectType.DisableTriggers);
    }
}

/// <summary>Lets the aircraft be heard.</summary>
public sealed class EnvEndBombardment_WarningAbility : EnvEndBombardmentPart
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.TurnStart_EnvironmentEffects) & IsStartOfRound & DSL.AmountIsEqual(TurnsFinished, TurnsBefore);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.Inform(TagKey.Ability_Begins_Flyin, 0);
}

/// <summary>Marks the place of a unit of the first team, at the end of three of its turns.</summary>
public sealed class EnvValkyrieStrikeAbility : BattlefieldModifier
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.TurnEnd) & DSL.IsTurnOf(FirstPlayer) & IsTurn(DSL, 1, 3, 5);

    /// <summary>
    /// The mark goes on the tile, so a unit that moves on leaves it behind.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.AddEffect(
        EffectType.EnvValkyrieStrike, AbilityStateReference, DSL.CurrentPlayer(),
        DSL.PickRandomly(DSL.MainTileOfUnits(UnitsOf(TeamId.Team1_Default)), 1));

    /// <summary>The current player has started so many turns.</summary>
    internal static AbilityTrigger IsTurn(DSLFactory dsl, params int[] turns)
    {
        // No is the neutral start for the or-chain, so an empty list never triggers.
        var trigger = dsl.No;
        foreach (var turn in turns) trigger |= dsl.AmountIsEqual(dsl.CurrentPlayerTurnsStarted(), dsl.Direct(turn));
        return trigger;
    }
}

/// <summary>Strikes the marked place, and all around it, a turn of the enemy later.</summary>
public sealed class EnvValkyrieStrike_AttackAbility : BattlefieldModifier
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.TurnStart_DelayedAttacks) & DSL.IsTurnOf(EnemyPlayer) & EnvValkyrieStrikeAbility.IsTurn(DSL, 2, 4, 6);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var marked = DSL.Cache(DSL.EntitiesWithEffects(DSL.AllTiles(), [EffectType.EnvValkyrieStrike]), matchAbilityEntities: false);
        return DSL.AttackWithAbilityDamage(
                DSL.Owner, marked + DSL.AdjacentTiles(marked), MinMaxDamage(abilityState), GetDamageProfileOrDefault(DamageProfileType.Blast),
                Number(Var.nrOfHits, abilityState), AbilityType)
            & DSL.RemoveEffect(marked, EffectType.EnvValkyrieStrike);
    }
}
