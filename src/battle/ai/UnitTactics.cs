using KalnCore;

namespace KalnBattle.AI;

/// <summary>Base of all tactics. It finds the positions of a unit, and takes the first action that one of several generators finds.</summary>
public abstract class ABaseAiUnitTactic(AiServices services) : IAiUnitTactic
{
    protected readonly AiServices Services = services;
    protected IMatchState State => Services.State;
    protected IBattleQuery Query => Services.Query;
    protected PlaybookDatabase PlaybookDatabase => Services.PlaybookDatabase;

    public abstract IEnumerator<List<IInputMessage>?> CalculateNextActionForUnit(IEntity unit);
    public abstract IEnumerator<List<IInputMessage>?> CalculateAbilityActionForUnit(
        IEntity unit, ActiveAbilityType abilityType, bool allowOnlyMove, int? overrideRange, UtilityDefinition? customUtility);
    public abstract IEnumerator<List<IInputMessage>?> CalculateAbilityActionForUnit(
        IEntity unit, ActiveAbilityType abilityType, List<IEntity> movementTiles);
    public abstract IEnumerator<List<IInputMessage>?> CalculateMovementForUnit(IEntity unit, int? overrideRange, UtilityDefinition? overrideTileUtility);

    protected static IEnumerator<List<IInputMessage>?> Answer(params IInputMessage[] messages)
    {
        yield return [.. messages];
    }

    /// <summary>Whether the ability is enabled. Abilities of the earlier roster are disabled in some battles.</summary>
    protected bool IsEnabled(ActiveAbilityType type) =>
        Query.IsKalnAbilitiesEnabled() || StaticBattleRules.ActiveAbility.IsRegularAbilityType(type) || !StaticBattleRules.ActiveAbility.IsKalnAbility(type);

    /// <summary>The unit's current position and those that it can move to, narrowed by the playbooks of its abilities.</summary>
    protected List<UnitPosition> GenerateActionTiles(IEntity unit, bool ignoreFlags, int? overrideRange)
    {
        var positions = Query.GetCurrentAndMovablePositionsFor(unit, ignoreFlags, overrideRange);
        foreach (var ability in unit.GetComponent<TriggeredAbilityComponent>().Abilities)
            PlaybookDatabase.LoadPlaybook(ability.Type)?.FilterMovementTiles(unit, ref positions);
        foreach (var ability in unit.GetComponent<ActiveAbilityComponent>().Abilities)
            if (PlaybookDatabase.LoadPlaybook(ability.AbilityName, fallbackToDefault: false) is { } playbook && playbook.ShouldEvaluate(unit))
                playbook.FilterMovementTiles(unit, ref positions);
        // A human player chooses the drafted unit while the computer leads the others. The tile for it must stay free, or the draft could never be finished.
        if (State.GetCurrentPlayer()?.TryGetComponent(out DraftingComponent? drafting) == true && drafting.IsPendingDraftingDecision
            && positions.FindAll(position => position.Tiles?.Exists(tile => tile.Id == drafting.PendingDraftingTileId) != true) is { Count: > 0 } others) positions = others;
        return positions;
    }

    /// <summary>Takes the action of the first generator that finds one, whatever the later ones would find.</summary>
    /// <param name="isForced">Whether the action is extra and does not count for the unit's turn.</param>
    protected IEnumerator<List<IInputMessage>?> Act(
        IEntity unit, IReadOnlyList<IActionGenerator> generators, List<UnitPosition> positions, UtilityDefinition? overrideUtility, bool isForced)
    {
        var start = unit.GetUnitPosition(State);
        UnitAction? action = null;
        foreach (var generator in generators)
        {
            using var steps = generator.GenerateActions(unit, start, positions, overrideUtility);
            while (steps.MoveNext())
            {
                action = steps.Current;
                yield return null;
            }
            if (action != null) break;
        }
        yield return GenerateInputMessagesFromUnitAction(action, unit, start, isForced);
    }

    protected virtual List<IInputMessage> GenerateInputMessagesFromUnitAction(UnitAction? action, IEntity unit, UnitPosition start, bool isForced) =>
        InputBuilder.GenerateInputMessagesFromUnitAction(action, unit, start, isForced);
}

/// <summary>Lets a unit use an ability. Abilities whose playbooks are not comparable are tried first, and then the best use of all others is taken. The unit moves when no ability has a use.</summary>
public class DefaultAiUnitTactic : ABaseAiUnitTactic
{
    private readonly MovementActionGenerator _movementActionGenerator;
    private readonly ApproachActionGenerator _approach;
    private readonly IActionGenerator[] _actionGenerators;

    public DefaultAiUnitTactic(AiServices services) : base(services)
    {
        _movementActionGenerator = new(services);
        _approach = new(services, _movementActionGenerator);
        _actionGenerators =
        [
            new ActiveAbilityActionGenerator(type => !PlaybookRegistrations.All.IsComparable(type) && MayUse(type), services),
            new ActiveAbilityActionGenerator(type => PlaybookRegistrations.All.IsComparable(type) && MayUse(type), services),
            _approach,
        ];
    }

    public override IEnumerator<List<IInputMessage>?> CalculateNextActionForUnit(IEntity unit) => unit.IsDead(State) ? Answer()
        : Act(unit, _actionGenerators, FindGround(unit, _approach.KeepBehind(unit, GenerateActionTiles(unit, ignoreFlags: false, null))), null, isForced: false);

    /// <summary>Heroes prefer positions on a capture point that the player does not own yet, whatever they can do from there. A capture point counts as much as a defeated hero.</summary>
    private List<UnitPosition> FindGround(IEntity unit, List<UnitPosition> positions)
    {
        if (!unit.HasTrait(UnitTrait.Hero) || unit.GetCurrentPlayer(State) is not { } player) return positions;
        var ground = positions.FindAll(position => position.MainTile is { } tile && tile.IsTerritoryTile() && tile.GetComponent<TileComponent>().TerritoryOwnedByPlayerId != player.Id
            && !Threats.IsWarnedOf(State, Query, tile, unit));
        return ground.Count > 0 ? ground : positions;
    }

    public override IEnumerator<List<IInputMessage>?> CalculateAbilityActionForUnit(
        IEntity unit, ActiveAbilityType abilityType, bool allowOnlyMove, int? overrideRange, UtilityDefinition? customUtility) =>
        unit.IsDead(State) ? Answer() : Act(
            unit, allowOnlyMove ? [Only(abilityType), _movementActionGenerator] : [Only(abilityType)],
            GenerateActionTiles(unit, ignoreFlags: true, overrideRange), customUtility, isForced: true);

    public override IEnumerator<List<IInputMessage>?> CalculateAbilityActionForUnit(IEntity unit, ActiveAbilityType abilityType, List<IEntity> movementTiles) =>
        unit.IsDead(State) ? Answer() : Act(unit, [Only(abilityType)], movementTiles.ToUnitPositionList(), null, isForced: true);

    public override IEnumerator<List<IInputMessage>?> CalculateMovementForUnit(IEntity unit, int? overrideRange, UtilityDefinition? overrideTileUtility) =>
        unit.IsDead(State) ? Answer() : Act(
            unit, [_movementActionGenerator], GenerateActionTiles(unit, ignoreFlags: true, overrideRange), overrideTileUtility, isForced: true);

    /// <summary>Whether the unit may use the ability in its own turn.</summary>
    protected virtual bool MayUse(ActiveAbilityType type) => IsEnabled(type);

    private ActiveAbilityActionGenerator Only(ActiveAbilityType abilityType) => new(type => type == abilityType, Services);
}

/// <summary>Lets a unit only attack and move.</summary>
public sealed class SkipActiveAbilityUnitTactic(AiServices services) : DefaultAiUnitTactic(services)
{
    protected override bool MayUse(ActiveAbilityType type) => StaticBattleRules.ActiveAbility.IsRegularAttack(type);
}

/// <summary>Lets a unit only move, even if it is forced to use an ability.</summary>
public sealed class OnlyMoveAiUnitTactic(AiServices services) : ABaseAiUnitTactic(services)
{
    private readonly IActionGenerator[] _actionGenerators = [new MovementActionGenerator(services)];

    public override IEnumerator<List<IInputMessage>?> CalculateNextActionForUnit(IEntity unit) =>
        unit.IsDead(State) ? Answer() : Act(unit, _actionGenerators, GenerateActionTiles(unit, ignoreFlags: false, null), null, isForced: false);

    public override IEnumerator<List<IInputMessage>?> CalculateAbilityActionForUnit(
        IEntity unit, ActiveAbilityType abilityType, bool allowOnlyMove, int? overrideRange, UtilityDefinition? customUtility) =>
        allowOnlyMove ? CalculateMovementForUnit(unit, overrideRange, customUtility) : Answer();

    public override IEnumerator<List<IInputMessage>?> CalculateAbilityActionForUnit(IEntity unit, ActiveAbilityType abilityType, List<IEntity> movementTiles) =>
        unit.IsDead(State) ? Answer() : Act(unit, _actionGenerators, movementTiles.ToUnitPositionList(), null, isForced: true);

    public override IEnumerator<List<IInputMessage>?> CalculateMovementForUnit(IEntity unit, int? overrideRange, UtilityDefinition? overrideTileUtility) =>
        unit.IsDead(State) ? Answer() : Act(
            unit, _actionGenerators, GenerateActionTiles(unit, ignoreFlags: true, overrideRange), overrideTileUtility, isForced: true);
}

/// <summary>Lets a unit do any possible action. It works only in the unit's own turn.</summary>
public sealed class RandomAIUnitTactic(AiServices services) : ABaseAiUnitTactic(services)
{
    private readonly IActionGenerator[] _actionGenerators = [new RandomAbilityActionGenerator(services)];

    public override IEnumerator<List<IInputMessage>?> CalculateNextActionForUnit(IEntity unit) =>
        unit.IsDead(State) ? Answer() : Act(unit, _actionGenerators, GenerateActionTiles(unit, ignoreFlags: false, null), null, isForced: false);

    public override IEnumerator<List<IInputMessage>?> CalculateAbilityActionForUnit(
        IEntity unit, ActiveAbilityType abilityType, bool allowOnlyMove, int? overrideRange, UtilityDefinition? customUtility) => Refuse();

    public override IEnumerator<List<IInputMessage>?> CalculateAbilityActionForUnit(IEntity unit, ActiveAbilityType abilityType, List<IEntity> movementTiles) =>
        Refuse();

    public override IEnumerator<List<IInputMessage>?> CalculateMovementForUnit(IEntity unit, int? overrideRange, UtilityDefinition? overrideTileUtility) =>
        Refuse();

    private IEnumerator<List<IInputMessage>?> Refuse()
    {
        Services.Logger.Log("RandomAIUnitTactic, should only be used for CalculateNextActionForUnit", LogTopic.BattleLogic, LogLevel.Error);
        yield return null;
    }
}

public sealed class SkipTurnAiUnitTactic(AiServices services) : ABaseAiUnitTactic(services)
{
    public override IEnumerator<List<IInputMessage>?> CalculateNextActionForUnit(IEntity unit) => Answer(new FinishUnitTurnMessage(unit.Id));

    public override IEnumerator<List<IInputMessage>?> CalculateAbilityActionForUnit(
        IEntity unit, ActiveAbilityType abilityType, bool allowOnlyMove, int? overrideRange, UtilityDefinition? customUtility) => Answer();

    public override IEnumerator<List<IInputMessage>?> CalculateAbilityActionForUnit(IEntity unit, ActiveAbilityType abilityType, List<IEntity> movementTiles) =>
        Answer();

    public override IEnumerator<List<IInputMessage>?> CalculateMovementForUnit(IEntity unit, int? overrideRange, UtilityDefinition? overrideTileUtility) =>
        Answer();
}

/// <summary>Lets a machine use its abilities. Machines have no position on the board, so they never move.</summary>
public sealed class DefaultMachineTactic(AiServices services) : ABaseAiUnitTactic(services)
{
    private readonly IActionGenerator[] _actionGenerators =
    [
        new ActiveAbilityActionGenerator(type => !PlaybookRegistrations.All.IsComparable(type), services),
        new ActiveAbilityActionGenerator(PlaybookRegistrations.All.IsComparable, services),
    ];

    public override IEnumerator<List<IInputMessage>?> CalculateNextActionForUnit(IEntity unit) =>
        unit == null ? Answer() : Act(unit, _actionGenerators, [], null, isForced: false);

    public override IEnumerator<List<IInputMessage>?> CalculateAbilityActionForUnit(
        IEntity unit, ActiveAbilityType abilityType, bool allowOnlyMove, int? overrideRange, UtilityDefinition? customUtility) =>
        unit.IsDead(State) ? Answer() : Act(unit, Only(abilityType), [], customUtility, isForced: true);

    public override IEnumerator<List<IInputMessage>?> CalculateAbilityActionForUnit(IEntity unit, ActiveAbilityType abilityType, List<IEntity> movementTiles) =>
        unit.IsDead(State) ? Answer() : Act(unit, Only(abilityType), movementTiles.ToUnitPositionList(), null, isForced: true);

    public override IEnumerator<List<IInputMessage>?> CalculateMovementForUnit(IEntity unit, int? overrideRange, UtilityDefinition? overrideTileUtility) =>
        Answer();

    protected override List<IInputMessage> GenerateInputMessagesFromUnitAction(UnitAction? action, IEntity unit, UnitPosition start, bool isForced) =>
        InputBuilder.GenerateInputMessagesFromMachineAction(action, unit, isForced);

    private ActiveAbilityActionGenerator[] Only(ActiveAbilityType abilityType) => [new(type => type == abilityType, Services)];
}
