/*
 * Turns the battle's bookkeeping into plain integers that abilities can use as amounts. A formula
 * keeps the selectors it was built with and resolves them against the given entities on each
 * Calculate call, so results follow the current state and nothing is cached here. Figures of a
 * single unit go through AUnitAmountFormula, which selects the unit and handles its absence,
 * leaving only Read to the subclass. The other formulas derive from ASimpleAmountFormula directly,
 * because they sum over several units, accept machines, or read turn data of the match. The last
 * class is a selector that filters units by the damage they took.
 */
namespace KalnBattle;

// Amounts about what units have done and suffered in the battle so far, and about turns.

/// <summary>Base of amounts that are read from one unit. They are 0 without a unit.</summary>
public abstract class AUnitAmountFormula(ITargetsSelector unit, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable)
    : ASimpleAmountFormula
{
    /// <summary>
    /// Sealed so that a subclass cannot skip the check for a missing unit. The selection type
    /// decides which units can be read: with the default one a dead unit is not selected and the
    /// amount is 0, so subclasses that must also read dead units pass UnitSelectionType.Any.
    /// </summary>
    public sealed override int Calculate(in AbilityEntities entities = default, in OperationResult result = default) =>
        unit.SelectUnit(entities, selectionType) is { } selected ? Read(selected) : 0;

    /// <summary>
    /// Called only with a unit that was found and that matches the selection type, so
    /// implementations need no null check.
    /// </summary>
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

/// <summary>The turn in which the unit was defeated; 0 while it is not.</summary>
public sealed class TurnDefeatedFormula(IMatchState state, ITargetsSelector unit) : AUnitAmountFormula(unit, UnitSelectionType.Any)
{
    /// <summary>
    /// The defeat test comes first, so a stored turn number is reported only while the unit counts
    /// as defeated. The class selects with UnitSelectionType.Any, since the default type would
    /// leave out the very units this is about.
    /// </summary>
    protected override int Read(IEntity unit) => unit.IsDefeated(state) ? unit.GetComponent<UnitComponent>().DefeatedTurnNumber : 0;
}

public sealed class UnitTurnsStartedFormula(ITargetsSelector unitsSelector) : AUnitAmountFormula(unitsSelector, UnitSelectionType.Any)
{
    /// <summary>
    /// Reads the current part of a stat, unlike RoundsStartedFormula, which reads StartedTurns from
    /// the unit component. The two need not agree when the stat is modified.
    /// </summary>
    protected override int Read(IEntity unit) => unit.GetStat(StatType.TurnsStarted, StatPart.Current);
}

/// <summary>The number of turns that the unit's first owner has started.</summary>
public sealed class UnitsPlayerTurnsStartedFormula(IMatchState state, ITargetsSelector unitsSelector) : AUnitAmountFormula(unitsSelector, UnitSelectionType.Any)
{
    /// <summary>
    /// The count belongs to the player and not to the unit, so it can include turns that were
    /// started before the unit entered the battle.
    /// </summary>
    protected override int Read(IEntity unit) => state.GetMatchTurn().GetAmountOfTurnsStartedByPlayer(unit.GetOriginalOwnerEntityId());
}

/// <summary>The number of hits after the unit was already dead.</summary>
public sealed class NumLeftOverHitsFormula(ITargetsSelector unit, AbilityOrEffect sourceAbility) : AUnitAmountFormula(unit, UnitSelectionType.Any)
{
    /// <summary>
    /// Walks the recorded left-over damage and counts entries that pass both tests. With three
    /// entries, two of them on an already dead unit and one of those two from another ability, the
    /// result is 1.
    /// </summary>
    protected override int Read(IEntity unit)
    {
        int hits = 0;
        foreach (var leftOver in unit.GetComponent<UnitComponent>().LeftOverDamage)
            if (leftOver.WasAlreadyDead && IsFromSource(leftOver.Source))
                hits++;
        return hits;
    }

    /// <summary>
    /// An additional hit source takes precedence: when it is set, only that effect is compared and
    /// the ability behind the hit is ignored. Hits of an extra effect are therefore not credited to
    /// the ability as well.
    /// </summary>
    private bool IsFromSource(in DamageSource source) =>
        source.AdditionalHitSource is { } effect ? effect == sourceAbility : source.IsFromAbility(sourceAbility);
}

/// <summary>The number of critical hits that the unit or machine has made this turn.</summary>
public sealed class CriticalHitsThisTurnFormula(ITargetsSelector unit) : ASimpleAmountFormula
{
    /// <summary>
    /// Uses SelectActor instead of SelectUnit so that a machine is accepted too. A missing actor or
    /// a missing base component ends the chain with null, which becomes 0.
    /// </summary>
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default) =>
        unit.SelectActor(entities)?.GetBaseUnitComponent()?.NumCritHitsMadeThisTurn ?? 0;
}

public sealed class AmountOfAttacksMadeThisTurnFormula(ITargetsSelector attacker) : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default)
    {
        int sum = 0;
        // Selecting unique actors keeps one that was selected twice from being summed twice. Two
        // actors with 2 and 1 attacks give 3; an actor without a base component adds 0.
        foreach (var actor in attacker.SelectUniqueActors(entities)) sum += actor.GetBaseUnitComponent()?.TotalAttacksMadeThisTurn ?? 0;
        return sum;
    }
}

public sealed class RoundsStartedFormula(ITargetsSelector unitsSelector) : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default)
    {
        int sum = 0;
        // Adds up the turns of the different units, so units with 3 and 2 started turns give 5,
        // not the larger number. The default selection type applies, so dead units add nothing.
        foreach (var unit in unitsSelector.SelectUniqueUnits(entities)) sum += unit.GetComponent<UnitComponent>().StartedTurns;
        return sum;
    }
}

/// <summary>The number of repairs by the units. A unit that is selected twice counts twice.</summary>
public sealed class TotalRepairActionsAmountFormula(ITargetsSelector unitSelector) : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default)
    {
        int sum = 0;
        // Here the repeats are kept on purpose by SelectAllUnits: a unit with 2 repairs that is
        // selected twice adds 4.
        foreach (var unit in unitSelector.SelectAllUnits(entities)) sum += unit.GetComponent<UnitComponent>().TotalMechanicRepairActions;
        return sum;
    }
}

public sealed class UnitsDefeatedFormula(ITargetsSelector units) : ASimpleAmountFormula
{
    /// <summary>
    /// Melee and ranged defeats are stored in separate counters, so both are added: 2 in melee and
    /// 1 at range give 3 for that unit. Each unit is counted once, even if the selector repeats it.
    /// </summary>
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
        // The flag picks one of the two counters. For the same selection, the amounts for true and
        // false add up to the result of UnitsDefeatedFormula.
        foreach (var unit in units.SelectUniqueUnits(entities))
            sum += melee ? unit.GetComponent<UnitComponent>().UnitsDefeatedInMelee : unit.GetComponent<UnitComponent>().UnitsDefeatedInRange;
        return sum;
    }
}

/// <summary>The number of attacks on the unit this turn; when attackers are given, how many of them attacked it.</summary>
/// <param name="onlyCrit">Whether only critical attacks count. It has no effect when attackers are given.</param>
public sealed class TimesReceivedAttackedThisTurnFormula(ITargetsSelector unit, ITargetsSelector? attacker, bool onlyCrit) : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default)
    {
        if (unit.SelectUnit(entities) is not { } attacked) return 0;
        // Without an attacker selector the figure comes from the attacked unit's own record. With
        // one, it is built from the records of the attackers, so the two branches count different
        // things: attacks here, attackers below.
        if (attacker == null)
        {
            var component = attacked.GetComponent<UnitComponent>();
            return onlyCrit ? component.CritAttacksReceivedThisTurn() : component.AttacksReceivedThisTurn();
        }
        int attackers = 0;
        // An attacker adds 1 however often it struck, so one that attacked the unit three times
        // still counts once. The comparison with true is needed because the chain gives null for
        // an actor without a base component.
        foreach (var actor in attacker.SelectUniqueActors(entities))
            if (actor.GetBaseUnitComponent()?.GetUnitsAttackedThisTurn().Contains(attacked.Id) == true)
                attackers++;
        return attackers;
    }
}

/// <summary>All damage that the unit has dealt; when a target is given, the health that the unit has taken from it.</summary>
public sealed class TotalDamageDealtFormula(ITargetsSelector unit, ITargetsSelector? target) : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default)
    {
        if (unit.SelectUnit(entities)?.GetComponent<UnitComponent>() is not { } dealer) return 0;
        if (target == null) return dealer.TotalDamageDealt;
        // Damage is recorded per target under its entity id. A target that cannot be selected, or
        // one with no record under this dealer, gives 0.
        if (target.SelectUnit(entities) is not { } damaged || !dealer.ActionsOverUnitsByEntityId.TryGetValue(damaged.Id, out var actions)) return 0;
        int sum = 0;
        // The record is split by damage profile, so the parts are added: 4 with one profile and 3
        // with another give 7.
        foreach (var (_, damage) in actions.healthDamageDealtByProfileType) sum += damage;
        return sum;
    }
}

public sealed class TotalActiveAbilityUsedFormula(ITargetsSelector unit, IAbilityTypeSelector type) : ASimpleAmountFormula
{
    /// <summary>
    /// The actor, the active ability and the component must all be found before the count is read,
    /// and each test runs only if the previous one succeeded. An ability without an entry in the
    /// component gives 0.
    /// </summary>
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default) =>
        unit.SelectActor(entities) is { } user && type.Select(entities)?.ActiveAbility is { } ability &&
        user.TryGetComponent(out ActiveAbilityComponent? abilities) ? abilities.GetOrNull(ability)?.TotalUsageCount ?? 0 : 0;
}

public sealed class CurrentPlayerTurnsStartedFormula(IMatchState state) : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default) =>
        state.GetMatchTurn().GetAmountOfTurnsStartedByCurrentPlayer();
}

/// <summary>The player's place in the order of turns, from 0; the greatest number there is for an entity without turns.</summary>
public sealed class PlayerTurnOrderFormula(IMatchState state, IBattleQuery query, ITargetsSelector entity) : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default)
    {
        if (entity.SelectFirst(entities) is not { } selected) return int.MaxValue;
        int place = query.GetPlayerTurnOrder().IndexOf(selected.GetOriginalPlayerId(state));
        // IndexOf gives -1 for a player outside the order, which would compare as earlier than the
        // first player. The greatest integer makes such a player compare as last. Adding to this
        // result can overflow, so compare it before doing arithmetic.
        return place >= 0 ? place : int.MaxValue;
    }
}

/// <summary>The number of turns in some rounds: one for each active player.</summary>
public sealed class TurnsFromRoundsFormula(IBattleQuery query, IAmountFormula rounds) : ASimpleAmountFormula
{
    /// <summary>
    /// Wraps a fixed number as an amount, so both constructors share the same calculation.
    /// </summary>
    public TurnsFromRoundsFormula(IBattleQuery query, int rounds) : this(query, new DirectAmount(rounds)) { }

    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default) =>
        query.ConvertRoundsToTurns(rounds.Calculate(entities));
}

/// <summary>The number of turns until the next one of the unit's first owner, including the current one. For the current player it is a whole round.</summary>
public sealed class TurnsUntilUnitOwnerTurnFormula(IMatchState state, ITargetsSelector unit, IBattleQuery battleQuery) : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default) =>
        unit.SelectUnit(entities) is { } selected ? Count(state, battleQuery, selected.GetOriginalPlayerId(state)) : 0;

    /// <summary>
    /// Walks the order once, starting with the current player, and stops at the owner. With the
    /// order A, B, C and B playing, owner A gives 2 (B and C), while owner B gives 3 (B, C and A).
    /// An owner who is not in the order also gets a whole round.
    /// </summary>
    internal static int Count(IMatchState state, IBattleQuery battleQuery, PlayerId owner)
    {
        if (state.GetCurrentPlayer() is not { } current) return 0;
        var order = battleQuery.GetPlayerTurnOrder();
        // A current player outside the order gives -1, which is raised to 0 so that the walk
        // starts with the first player.
        int start = Math.Max(0, order.IndexOf(current.GetOriginalPlayerId(state)));
        int turns = 0;
        for (int i = 0; i < order.Count; i++)
        {
            // The remainder wraps the walk around the end: with 3 players and a start of 2, step 1
            // reads place 0.
            var playerId = order[(start + i) % order.Count];
            // The first step is exempt, or the walk would end at once with 0 when the owner is the
            // current player. The break comes before the counting, so the owner's coming turn is
            // not included.
            if (i > 0 && playerId == owner) break;
            // Environment players and players who must skip their turn keep their place in the
            // order but add no turn.
            if (state.GetPlayer(playerId) is { } player && player.GetComponent<PlayerComponent>().Type != PlayerType.Environment &&
                !battleQuery.ShouldPlayerSkipTurn(player)) turns++;
        }
        return turns;
    }
}

/// <summary>The number of turns that human and computer players have finished.</summary>
public sealed class TotalTurnsFinishedFormula(IMatchState state) : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default)
    {
        int turns = 0;
        // The filter is applied to each player's own total: with 3 and 2 finished turns for two
        // human players and 4 for the environment, the result is 5.
        foreach (var (playerId, amount) in state.GetMatchTurn().AmountOfTurnsFinishedByPlayer)
            if (state.Get(playerId).GetPlayerComponent()?.Type != PlayerType.Environment)
                turns += amount;
        return turns;
    }
}

/// <summary>The units that took damage with this profile this turn.</summary>
public sealed class UnitsThatTakenDamageThisTurnSelector(
    ITargetsSelector unitsSelector, DamageProfileType damageProfileType, IMatchState state, UnitSelectionType unitSelectionType)
    : UnitFilterSelector(state, unitsSelector, unitSelectionType, true)
{
    /// <summary>
    /// Supplies only the test for one unit; selecting the candidates is left to the base class.
    /// </summary>
    protected override bool Keeps(IEntity unit) => unit.HasTakenDamageOfDamageProfileThisTurn(damageProfileType);
}
