namespace KalnBattle;

// Numbers about what has happened in the battle, and about turns. The operations of the battle keep count.

/// <summary>The base of amounts that one unit knows. 0 without it.</summary>
public abstract class AUnitAmountFormula(ITargetsSelector unit, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable)
    : ASimpleAmountFormula
{
    public sealed override int Calculate(in AbilityEntities entities = default, in OperationResult result = default) =>
        unit.SelectUnit(entities, selectionType) is { } selected ? Read(selected) : 0;

    protected abstract int Read(IEntity unit);
}

public sealed class TotalAttacksMadeFormula(ITargetsSelector unit) : AUnitAmountFormula(unit)
{
    protected override int Read(IEntity unit) => unit.GetComponent<UnitComponent>().TotalAttacksMade;
}

public sealed class LastAttackMadeDamageFormula(ITargetsSelector unit) : AUnitAmountFormula(unit)
{
    protected override int Read(IEntity unit) => unit.GetComponent<UnitComponent>().LastAttackDamageMade;
}

public sealed class LastHitDamageTakenLastTurnFormula(ITargetsSelector unit) : AUnitAmountFormula(unit)
{
    protected override int Read(IEntity unit) => unit.GetComponent<UnitComponent>().LastHitDamageTakenLastTurn;
}

public sealed class TilesMovedThisTurnFormula(ITargetsSelector unit) : AUnitAmountFormula(unit)
{
    protected override int Read(IEntity unit) => unit.GetComponent<UnitComponent>().TilesMovedThisTurn;
}

public sealed class TilesMovedLastTurnFormula(ITargetsSelector unit) : AUnitAmountFormula(unit)
{
    protected override int Read(IEntity unit) => unit.GetComponent<UnitComponent>().TilesMovedLastTurn;
}

public sealed class TimesRepairedFormula(ITargetsSelector target) : AUnitAmountFormula(target)
{
    protected override int Read(IEntity unit) => unit.GetComponent<UnitComponent>().TimesRepaired;
}

public sealed class TotalTimesAttackedFormula(ITargetsSelector unit) : AUnitAmountFormula(unit)
{
    protected override int Read(IEntity unit) => unit.GetComponent<UnitComponent>().TotalNumAttacksReceived;
}

public sealed class TotalTurnsWithAttacksMadeFormula(ITargetsSelector unit) : AUnitAmountFormula(unit)
{
    protected override int Read(IEntity unit) => unit.GetComponent<UnitComponent>().TotalTurnsWithAttacksMade;
}

/// <summary>0 while the unit is not defeated.</summary>
public sealed class TurnDefeatedFormula(IMatchState state, ITargetsSelector unit) : AUnitAmountFormula(unit, UnitSelectionType.Any)
{
    protected override int Read(IEntity unit) => unit.IsDefeated(state) ? unit.GetComponent<UnitComponent>().DefeatedTurnNumber : 0;
}

public sealed class UnitTurnsStartedFormula(ITargetsSelector unitsSelector) : AUnitAmountFormula(unitsSelector, UnitSelectionType.Any)
{
    protected override int Read(IEntity unit) => unit.GetStat(StatType.TurnsStarted, StatPart.Current);
}

/// <summary>The turns that the unit's own player has started.</summary>
public sealed class UnitsPlayerTurnsStartedFormula(IMatchState state, ITargetsSelector unitsSelector) : AUnitAmountFormula(unitsSelector, UnitSelectionType.Any)
{
    protected override int Read(IEntity unit) => state.GetMatchTurn().GetAmountOfTurnsStartedByPlayer(unit.GetOriginalOwnerEntityId());
}

/// <summary>Hits that found the unit dead already.</summary>
public sealed class NumLeftOverHitsFormula(ITargetsSelector unit, AbilityOrEffect sourceAbility) : AUnitAmountFormula(unit, UnitSelectionType.Any)
{
    protected override int Read(IEntity unit)
    {
        int hits = 0;
        foreach (var leftOver in unit.GetComponent<UnitComponent>().LeftOverDamage)
            if (leftOver.WasAlreadyDead && IsFromSource(leftOver.Source))
                hits++;
        return hits;
    }

    private bool IsFromSource(in DamageSource source) =>
        source.AdditionalHitSource is { } effect ? effect == sourceAbility : source.IsFromAbility(sourceAbility);
}

/// <summary>Units and machines make critical hits.</summary>
public sealed class CriticalHitsThisTurnFormula(ITargetsSelector unit) : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default) =>
        unit.SelectActor(entities)?.GetBaseUnitComponent()?.NumCritHitsMadeThisTurn ?? 0;
}

public sealed class AmountOfAttacksMadeThisTurnFormula(ITargetsSelector attacker) : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default)
    {
        int sum = 0;
        foreach (var actor in attacker.SelectUniqueActors(entities)) sum += actor.GetBaseUnitComponent()?.TotalAttacksMadeThisTurn ?? 0;
        return sum;
    }
}

public sealed class RoundsStartedFormula(ITargetsSelector unitsSelector) : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default)
    {
        int sum = 0;
        foreach (var unit in unitsSelector.SelectUniqueUnits(entities)) sum += unit.GetComponent<UnitComponent>().StartedTurns;
        return sum;
    }
}

/// <summary>A unit that is selected twice counts twice.</summary>
public sealed class TotalRepairActionsAmountFormula(ITargetsSelector unitSelector) : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default)
    {
        int sum = 0;
        foreach (var unit in unitSelector.SelectAllUnits(entities)) sum += unit.GetComponent<UnitComponent>().TotalMechanicRepairActions;
        return sum;
    }
}

public sealed class UnitsDefeatedFormula(ITargetsSelector units) : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default)
    {
        int sum = 0;
        foreach (var unit in units.SelectUniqueUnits(entities))
            sum += unit.GetComponent<UnitComponent>().UnitsDefeatedInMelee + unit.GetComponent<UnitComponent>().UnitsDefeatedInRange;
        return sum;
    }
}

public sealed class UnitsDefeatedInFormula(ITargetsSelector units, bool melee) : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default)
    {
        int sum = 0;
        foreach (var unit in units.SelectUniqueUnits(entities))
            sum += melee ? unit.GetComponent<UnitComponent>().UnitsDefeatedInMelee : unit.GetComponent<UnitComponent>().UnitsDefeatedInRange;
        return sum;
    }
}

/// <summary>The attacks on the unit this turn, or the number of attackers when some are given.</summary>
/// <param name="onlyCrit">Means nothing when attackers are given.</param>
public sealed class TimesReceivedAttackedThisTurnFormula(ITargetsSelector unit, ITargetsSelector? attacker, bool onlyCrit) : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default)
    {
        if (unit.SelectUnit(entities) is not { } attacked) return 0;
        if (attacker == null)
        {
            var component = attacked.GetComponent<UnitComponent>();
            return onlyCrit ? component.CritAttacksReceivedThisTurn() : component.AttacksReceivedThisTurn();
        }
        int attackers = 0;
        foreach (var actor in attacker.SelectUniqueActors(entities))
            if (actor.GetBaseUnitComponent()?.GetUnitsAttackedThisTurn().Contains(attacked.Id) == true)
                attackers++;
        return attackers;
    }
}

/// <summary>All damage that the unit has dealt, or what it has taken from the target's health.</summary>
public sealed class TotalDamageDealtFormula(ITargetsSelector unit, ITargetsSelector? target) : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default)
    {
        if (unit.SelectUnit(entities)?.GetComponent<UnitComponent>() is not { } dealer) return 0;
        if (target == null) return dealer.TotalDamageDealt;
        if (target.SelectUnit(entities) is not { } damaged || !dealer.ActionsOverUnitsByEntityId.TryGetValue(damaged.Id, out var actions)) return 0;
        int sum = 0;
        foreach (var (_, damage) in actions.healthDamageDealtByProfileType) sum += damage;
        return sum;
    }
}

public sealed class TotalActiveAbilityUsedFormula(ITargetsSelector unit, IAbilityTypeSelector type) : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default) =>
        unit.SelectActor(entities) is { } user && type.Select(entities)?.ActiveAbility is { } ability &&
        user.TryGetComponent(out ActiveAbilityComponent? abilities) ? abilities.GetOrNull(ability)?.TotalUsageCount ?? 0 : 0;
}

public sealed class CurrentPlayerTurnsStartedFormula(IMatchState state) : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default) =>
        state.GetMatchTurn().GetAmountOfTurnsStartedByCurrentPlayer();
}

/// <summary>From 0; the greatest number there is for whom no turn belongs to.</summary>
public sealed class PlayerTurnOrderFormula(IMatchState state, IBattleQuery query, ITargetsSelector entity) : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default)
    {
        if (entity.SelectFirst(entities) is not { } selected) return int.MaxValue;
        int place = query.GetPlayerTurnOrder().IndexOf(selected.GetOriginalPlayerId(state));
        return place >= 0 ? place : int.MaxValue;
    }
}

/// <summary>The turns in a number of rounds: one for each player who plays.</summary>
public sealed class TurnsFromRoundsFormula(IBattleQuery query, IAmountFormula rounds) : ASimpleAmountFormula
{
    public TurnsFromRoundsFormula(IBattleQuery query, int rounds) : this(query, new DirectAmount(rounds)) { }

    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default) =>
        query.ConvertRoundsToTurns(rounds.Calculate(entities));
}

/// <summary>The turns, the current one included, before the unit's own player has one. For the current player a whole round.</summary>
public sealed class TurnsUntilUnitOwnerTurnFormula(IMatchState state, ITargetsSelector unit, IBattleQuery battleQuery) : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default) =>
        unit.SelectUnit(entities) is { } selected ? Count(state, battleQuery, selected.GetOriginalPlayerId(state)) : 0;

    internal static int Count(IMatchState state, IBattleQuery battleQuery, PlayerId owner)
    {
        if (state.GetCurrentPlayer() is not { } current) return 0;
        var order = battleQuery.GetPlayerTurnOrder();
        int start = Math.Max(0, order.IndexOf(current.GetOriginalPlayerId(state)));
        int turns = 0;
        for (int i = 0; i < order.Count; i++)
        {
            var playerId = order[(start + i) % order.Count];
            if (i > 0 && playerId == owner) break;
            if (state.GetPlayer(playerId) is { } player && player.GetComponent<PlayerComponent>().Type != PlayerType.Environment &&
                !battleQuery.ShouldPlayerSkipTurn(player)) turns++;
        }
        return turns;
    }
}

/// <summary>The turns that people and computers have finished.</summary>
public sealed class TotalTurnsFinishedFormula(IMatchState state) : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default)
    {
        int turns = 0;
        foreach (var (playerId, amount) in state.GetMatchTurn().AmountOfTurnsFinishedByPlayer)
            if (state.Get(playerId).GetPlayerComponent()?.Type != PlayerType.Environment)
                turns += amount;
        return turns;
    }
}

/// <summary>The units that took damage of the kind this turn.</summary>
public sealed class UnitsThatTakenDamageThisTurnSelector(
    ITargetsSelector unitsSelector, DamageProfileType damageProfileType, IMatchState state, UnitSelectionType unitSelectionType)
    : UnitFilterSelector(state, unitsSelector, unitSelectionType, true)
{
    protected override bool Keeps(IEntity unit) => unit.HasTakenDamageOfDamageProfileThisTurn(damageProfileType);
}
