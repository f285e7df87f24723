using KalnCore;

namespace KalnBattle.AI;

/// <summary>Decides which unit of a side acts next, and what it does. The enumerators have to be stepped to their end; the last value holds the messages, and is empty when no unit can act.</summary>
public interface IAiGroupOperator
{
    /// <summary>Drops the memory of the latest action, because the next one does not follow on it.</summary>
    void Forget() { }

    IEnumerator<List<IInputMessage>?> CalculateNextActionForPlayer(IEntity player);
    IEnumerator<List<IInputMessage>?> CalculateNextActionForUnitGroup(IList<IEntity> units);
}

/// <summary>Base of operators that pick one unit and let its tactic decide.</summary>
public abstract class AnAiGroupOperator(AiServices services) : IAiGroupOperator
{
    /// <summary>The number of actions of a unit in one turn after which it is taken out with an error. No regular turn comes near it.</summary>
    private const int MaxCalculationsPerTurn = 1000;

    protected readonly AiServices Services = services;
    private Situation _latest;

    public void Forget() => _latest = default;

    public virtual IEnumerator<List<IInputMessage>?> CalculateNextActionForPlayer(IEntity player)
    {
        var component = player.GetComponent<PlayerComponent>();
        var units = Services.State.Get(component.CurrentlyOwnedUnitIds);
        if (Services.State.Get(component.MachineId) is { } machine) units.Add(machine);
        return CalculateNextActionForUnitGroup(units);
    }

    public IEnumerator<List<IInputMessage>?> CalculateNextActionForUnitGroup(IList<IEntity> units)
    {
        IEntity? unit = null;
        if (!Services.State.IsMatchFinished())
        {
            using var picking = PickNextUnit(GetValidUnits(units));
            while (picking.MoveNext())
            {
                unit = picking.Current;
                yield return null;
            }
        }
        if (unit == null || unit.IsDead(Services.State))
        {
            yield return [];
            yield break;
        }
        unit.GetBaseUnitComponent()!.NumAICalculationsThisTurn++;
        var situation = new Situation(unit, Services.State);
        if (situation == _latest)
        {
            // The unit's latest action has changed nothing, so the same search would find the same action again.
            yield return [new FinishUnitTurnMessage(unit.Id)];
            yield break;
        }
        List<IInputMessage>? messages = null;
        using var deciding = GetTactic(unit).CalculateNextActionForUnit(unit);
        while (deciding.MoveNext())
        {
            messages = deciding.Current;
            yield return null;
        }
        _latest = messages is [FinishUnitTurnMessage] ? default : situation;
        yield return messages;
    }

    /// <summary>Picks the unit that acts next. The enumerator has to be stepped to its end; its last value is the unit, or null.</summary>
    protected abstract IEnumerator<IEntity?> PickNextUnit(List<IEntity> candidates);

    protected abstract IAiUnitTactic GetTactic(IEntity unit);

    private List<IEntity> GetValidUnits(IList<IEntity> units)
    {
        List<IEntity> valid = [];
        foreach (var unit in units)
        {
            if (!unit.HasActionLeft() || unit.IsDead(Services.State)) continue;
            if (unit.GetBaseUnitComponent()!.NumAICalculationsThisTurn <= MaxCalculationsPerTurn) valid.Add(unit);
            else Services.Logger.Log($"Could not find a valid AI move for unit: {unit.Id}", LogTopic.BattleLogic, LogLevel.Error);
        }
        return valid;
    }

    /// <summary>The values of a unit of which each of its actions changes at least one: turn, tiles, flags and uses of abilities.</summary>
    private readonly record struct Situation(EntityId UnitId, int StartedTurns, EntityId TileId, int LastTileId, uint Flags, int AbilityUses)
    {
        public Situation(IEntity unit, IMatchState state) : this(
            unit.Id, unit.GetBaseUnitComponent()!.StartedTurns, unit.GetMainTile(state)?.Id ?? EntityId.NO_ENTITY,
            unit.GetTiles(state) is [.., var last] ? (int)last.Id : 0, MaskOf(unit.GetComponent<UnitFlagsComponent>().Flags), UsesOf(unit)) { }

        private static uint MaskOf(IReadOnlyList<UnitFlag> flags)
        {
            uint mask = 0;
            foreach (var flag in flags) mask |= 1u << (int)flag;
            return mask;
        }

        private static int UsesOf(IEntity unit)
        {
            int uses = 0;
            foreach (var ability in unit.GetComponent<ActiveAbilityComponent>().Abilities) uses += ability.TotalUsageCount;
            return uses;
        }
    }
}

/// <summary>Picks the units of computer players by their utilities.</summary>
public sealed class DefaultGroupOperator(AiServices services, IAiQuery aiQuery, CombinedAiLogger combinedAiLogger) : AnAiGroupOperator(services)
{
    private static readonly UtilityDefinition _defaultUnitPickerDefinition = new([
        new(UtilityType.PreferSummons, 1),
        new(UtilityType.PreferNonBoss, 1),
        new(UtilityType.PreferFreshlySpawned, 1),
        new(UtilityType.UnitOrder) { RejectAllNoneBestCases = true },
        new(UtilityType.LastAbilities),
        new(UtilityType.PreferAbilities),
        new(UtilityType.MinPossibleNormalAttackTarget),
        new(UtilityType.UnitWithShortestPathToEnemy),
        new(UtilityType.Remaining),
    ]);

    private readonly UtilityDecider _utilityDecider = new(services.UtilitiesDatabase);

    public override IEnumerator<List<IInputMessage>?> CalculateNextActionForPlayer(IEntity player)
    {
        combinedAiLogger.StartCalculationForPlayer();
        return base.CalculateNextActionForPlayer(player);
    }

    protected override IEnumerator<IEntity?> PickNextUnit(List<IEntity> candidates) => _utilityDecider.Decide(candidates, _defaultUnitPickerDefinition);
    protected override IAiUnitTactic GetTactic(IEntity unit) => aiQuery.GetUnitTacticForUnit(unit);
}

/// <summary>Picks a random unit for a random action.</summary>
public sealed class RandomGroupOperation(AiServices services) : AnAiGroupOperator(services)
{
    private readonly RandomAIUnitTactic _randomTactic = new(services);

    /// <summary>A random number is drawn even if there is only one candidate.</summary>
    protected override IEnumerator<IEntity?> PickNextUnit(List<IEntity> candidates)
    {
        yield return candidates.Count > 0 ? candidates[Services.Random.Next(candidates.Count)] : null;
    }

    protected override IAiUnitTactic GetTactic(IEntity unit) => _randomTactic;
}

/// <summary>Ends each turn of the environment at once.</summary>
public sealed class EnvironmentGroupOperator : IAiGroupOperator
{
    public IEnumerator<List<IInputMessage>?> CalculateNextActionForPlayer(IEntity player) => EndTurn();
    public IEnumerator<List<IInputMessage>?> CalculateNextActionForUnitGroup(IList<IEntity> units) => EndTurn();

    private static IEnumerator<List<IInputMessage>?> EndTurn()
    {
        yield return [new EndTurnMessage()];
    }
}
