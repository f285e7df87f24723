using System.Collections;
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>Builds the board at once. The other steps of the set-up start at the end of a frame.</summary>
public sealed class System_GameSetup_GroupHandler(
    IQueueableStepHandlerFactory stepHandlerFactory, IQueueableGroupHandlerFactory groupHandlerFactory, IKalnGameViews views, MatchView matchView,
    IVisualBattleQuery query, Behaviour routineStarter) : GenericGroupHandlerBase(stepHandlerFactory, groupHandlerFactory)
{
    protected override void ExecuteStepInternal(IMessage message)
    {
        var step = message.Step!;
        var tags = step.Tags;
        switch (step.Type)
        {
            case StepType.AddPlayer:
                views.AddPlayer(step.EntityId, (PlayerId)tags[TagKey.Player_Id]);
                matchView.AddPlayer(step.EntityId, query.GetEntity(step.EntityId).GetPlayerComponent());
                break;
            case StepType.AddTile:
                views.AddTile(step.EntityId, tags[TagKey.Tile_Column], tags[TagKey.Tile_Row], tags.GetValueOrDefault(TagKey.Tile_IsTerritory) == 1);
                break;
            case StepType.AddMachinePlatform:
                views.AddMachinePlatform(step.EntityId, (MachineOfWarPosition)tags[TagKey.MachinePosition]);
                break;
            default:
                routineStarter.AtFrameEnd(() => base.ExecuteStepInternal(message));
                return;
        }
        WhenFinished(message)(message);
    }

    protected override void AbortInternal() { }
}

/// <summary>Ends the preparation. Each step starts at the end of a frame.</summary>
public sealed class System_StartMatch_GroupHandler(
    IQueueableStepHandlerFactory stepHandlerFactory, IQueueableGroupHandlerFactory groupHandlerFactory, MatchView matchView, IKalnGameHud hud,
    IGameModeSource gameModeSource, Behaviour routineStarter, IStateMachineActions stateMachineActions)
    : GenericGroupHandlerBase(stepHandlerFactory, groupHandlerFactory)
{
    protected override void ExecuteStepInternal(IMessage message)
    {
        var finished = WhenFinished(message);
        routineStarter.AtFrameEnd(() =>
        {
            if (message.Step!.Type != StepType.StartMatch)
            {
                base.ExecuteStepInternal(message);
                return;
            }
            try
            {
                matchView.MarkMatchAsStarted();
                gameModeSource.HandleStartGame();
                hud.UnitDeployment_HideHud(true);
                stateMachineActions.TemporarilyHideZoneOfTerror();
            }
            finally
            {
                if (hud.IsBoardSettling && routineStarter is { SceneObject.ActiveInHierarchy: true }) routineStarter.Run(WaitForBoard(() => finished(message)));
                else finished(message);
            }
        });
    }

    /// <summary>Waits until the camera has stopped, because the first taps of a turn would miss otherwise. A finger on the screen can delay this.</summary>
    private IEnumerator WaitForBoard(Action then)
    {
        const float Longest = 1.2f;
        for (var seconds = 0f; hud.IsBoardSettling && seconds < Longest; seconds += Clock.RealDelta) yield return null;
        then();
    }

    protected override void AbortInternal() { }
}

internal static class FrameEndExtensions
{
    /// <summary>Runs the action at the end of the frame, or at once if the object is switched off and could not wait for that.</summary>
    public static void AtFrameEnd(this Behaviour routineStarter, Action action)
    {
        if (routineStarter is { SceneObject.ActiveInHierarchy: true }) routineStarter.Run(WaitForFrameEnd(action));
        else action();
    }

    private static IEnumerator WaitForFrameEnd(Action action)
    {
        yield return new WaitFrameEnd();
        action();
    }
}

/// <summary>Plays the messages in order as a sequence, whose handlers are all created at its beginning.</summary>
public sealed class System_ProcessDeaths_GroupHandler(
    IQueueableStepHandlerFactory stepHandlerFactory, IQueueableGroupHandlerFactory groupHandlerFactory)
    : AGroupHandlerBase(stepHandlerFactory, groupHandlerFactory)
{
    private SequentialAction _sequentialAction = new();

    protected override void ExecuteInternal()
    {
        _sequentialAction = new();
        foreach (var message in Group.Messages)
        {
            IQueueableMessageHandler handler = message.Step is { } step
                ? StepHandlerFactory.CreateQueueableHandler(step.Type)
                : GroupHandlerFactory.CreateQueueableHandler(message.Group!.Type);
            _sequentialAction.Enqueue(handler.AsQueueableMessage(message));
        }
        _sequentialAction.Start(Finish);
    }

    public override void Abort() => _sequentialAction.Abort();
}

/// <summary>Offers units to a player on this device. For other players the board only shows that they are choosing.</summary>
public sealed class System_UnitDrafting_GroupHandler(
    IQueueableStepHandlerFactory stepHandlerFactory, IQueueableGroupHandlerFactory groupHandlerFactory, IUnitSelectionFsmStateChanger unitSelectionFsm,
    IVisualBattleQuery query, IStateMachineActions stateMachineActions, MatchView matchView)
    : GenericGroupHandlerBase(stepHandlerFactory, groupHandlerFactory)
{
    protected override void ExecuteInternal()
    {
        var indices = Group.TakeOfferedUnits();
        EntityId selectedSpawnPoint = 0, originalSpawnPoint = 0;
        var draftMode = DraftMode.None;
        foreach (var step in Group.GetStepMessages(StepType.SpawnPointDraft))
        {
            selectedSpawnPoint = (EntityId)step.Tags[TagKey.SpawnPointDraft_TileId];
            originalSpawnPoint = (EntityId)step.Tags[TagKey.SpawnPointDraft_OriginalTileId];
            draftMode = (DraftMode)step.Tags[TagKey.UnitDraft_Mode];
            step.SetExecuted();
        }
        var player = query.GetEntity(Group.EntityId).GetPlayerComponent()!;
        if (player.ChoosesOnDevice(stateMachineActions))
        {
            unitSelectionFsm.UnitDrafting(
                Group.EntityId, draftMode, player.TeamId.GetTeamWithPlayerIndex(TeamPlayerIndex.Player1), player.Type, indices, selectedSpawnPoint,
                originalSpawnPoint);
        }
        else
        {
            matchView.SetCurrentDraftingPlayer(Group.EntityId);
        }
        base.ExecuteInternal();
    }

    protected override void AbortInternal() { }
}

/// <summary>Replaces the offered units by new ones.</summary>
public sealed class System_RerollDraftOption_GroupHandler(
    IQueueableStepHandlerFactory stepHandlerFactory, IQueueableGroupHandlerFactory groupHandlerFactory, IVisualBattleQuery query,
    IUnitSelectionFsmStateChanger unitSelectionFsm, IStateMachineActions stateMachineActions)
    : GenericGroupHandlerBase(stepHandlerFactory, groupHandlerFactory)
{
    protected override void ExecuteInternal()
    {
        var indices = Group.TakeOfferedUnits();
        var player = query.GetEntity(Group.EntityId).GetPlayerComponent()!;
        if (player.ChoosesOnDevice(stateMachineActions)) unitSelectionFsm.UpdateDraftingState(Group.EntityId, player.Type, indices);
        base.ExecuteInternal();
    }

    protected override void AbortInternal() { }
}

internal static class DraftingExtensions
{
    /// <summary>Marks the steps with the offers as executed, and returns the units.</summary>
    public static List<int> TakeOfferedUnits(this GroupMessage group) => group.GetStepMessages(StepType.UnitDraft).ConvertAll(step =>
    {
        step.SetExecuted();
        return step.Tags[TagKey.UnitDraft_UnitIndex];
    });

    public static bool ChoosesOnDevice(this PlayerComponent player, IStateMachineActions actions) =>
        player.Type is PlayerType.Human or PlayerType.Network || actions.IsControllingEnemies();
}

/// <summary>Adds the drafted unit to the board and returns the input to the player whose turn it is.</summary>
public sealed class System_PickUnitHandler(
    IQueueableStepHandlerFactory stepHandlerFactory, IQueueableGroupHandlerFactory groupHandlerFactory, IKalnGameViews gameView, IKalnGameHud hud,
    IUnitSelectionFsmStateChanger stateChanger, IStateMachineActions actions) : GenericGroupHandlerBase(stepHandlerFactory, groupHandlerFactory)
{
    protected override void ExecuteInternal()
    {
        if (Group.GetStepMessage(StepType.PickUnit) is { } step)
        {
            if (gameView.GetTileView((EntityId)step.Tags[TagKey.SpawnPointDraft_TileId]) is { } tile) actions.HideSpawnPoints([tile.LogicalPosition]);
            step.SetExecuted();
        }
        hud.UnitDrafting_HideHud();
        gameView.ShowPickUnit(Group, PlayMessages);
    }

    protected override void OnFinishedInternal()
    {
        // The input is returned only if a person leads the heroes and the battle is no replay.
        var isHuman = gameView.IsPlayerHumanControlled(Group.EntityId);
        if (isHuman && !gameView.IsInspectOnly) stateChanger.NothingSelectedOrWaitForPlayerTurnToVisuallyEnd();
        else stateChanger.StartTurn(isHuman, gameView.UseSyncPvpEnemyTurnInputState);
        base.OnFinishedInternal();
    }

    protected override void AbortInternal() { }
}
