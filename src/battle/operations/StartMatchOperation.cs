/*
 * Moves a prepared match into its running stage. Execute first records the units and machines for
 * statistics, then publishes the start and evaluates abilities in a fixed order: those for
 * MatchInit, the setup of each unit's abilities, and those for MatchStart. Only then are effects
 * refreshed and the turn's start phase entered. InvalidateCachesOperation is separate and just
 * passes the call on to the runner.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>Starts a match that has been set up.</summary>
public sealed class StartMatchOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    public void Execute()
    {
        var match = State.GetMatchEntity();
        match.GetComponent<MatchComponent>().Stage = MatchStage.Running;
        RegisterUnits();
        foreach (var machine in State.GetAllWith<MachineComponent>())
        {
            // A machine whose owner has no player component counts as the opponent's.
            var isPlayers = machine.GetOriginalOwnerEntity(State).GetPlayerComponent()?.TeamId == TeamId.Team1_Default;
            Services.BattleDataReporter.AddData(isPlayers ? "PlayerMachine" : "OpponentMachine", machine.GetUnitIdWithoutLevel());
        }
        Processor.UpdatePlayerAverageUnitLevels();

        Events.Action(StepType.StartMatch, match.Id, []);
        Processor.EvaluateAbilities(match, null, null, EventTriggerType.MatchInit, null);
        // Goes over a copy, because abilities may add or remove units while they are initialised.
        foreach (var unit in State.GetAllWith<UnitComponent>().ToArray()) Processor.InitializeActorAbilities(unit);
        Processor.EvaluateAbilities(match, null, null, EventTriggerType.MatchStart, null);
        RefreshEffects(RefreshEffectTrigger.MatchStart);
        Processor.ContinueTurnPhase(TurnStage.Start, forceEndTurn: false, isManual: true);
    }

    /// <summary>Marks the units in play as drafted, and records both line-ups for crash reports and statistics.</summary>
    private void RegisterUnits()
    {
        List<string> playerUnits = [], opponentUnits = [];
        foreach (var unit in State.GetAllWith<UnitComponent>())
        {
            // Units without an original owner are left out of drafting and statistics.
            if (unit.GetOriginalOwnerEntity(State) is not { } owner) continue;
            var id = unit.GetUnitId();
            owner.GetComponent<DraftingComponent>().RegisterUnitDrafted(UnitConfigId.CreateFromString(id).PureId);
            // Units of other teams are registered as drafted but appear in neither line-up.
            switch (owner.GetComponent<PlayerComponent>().TeamId)
            {
                case TeamId.Team1_Default:
                    // The player's ids keep their level in this list, while the opponent's are
                    // stored without it.
                    playerUnits.Add(id);
                    Services.BattleDataReporter.AddData("PlayerUnit", unit.GetUnitIdWithoutLevel());
                    break;
                case TeamId.Team2_DefaultEnemy:
                    opponentUnits.Add(unit.GetUnitIdWithoutLevel());
                    Services.BattleDataReporter.AddData("OpponentUnit", unit.GetUnitIdWithoutLevel());
                    break;
            }
        }
        Logger.SetCustomKey(KalnLoggerCustomKey.Battle_Player_Units, string.Join(',', playerUnits));
        Logger.SetCustomKey(KalnLoggerCustomKey.Battle_Opponent_Units, string.Join(',', opponentUnits));
    }
}

public sealed class InvalidateCachesOperation(IKalnRunner runner)
{
    public void Execute() => runner.InvalidateCaches();
}
