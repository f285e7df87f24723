/*
 * Plays the groups that start a turn, add units or machines, or transform a unit. The base class
 * plays a group's messages, and the handlers here step in at its start, at a single step or at its
 * end. An override that makes the base call from a callback holds playback back until that
 * callback comes.
 */
using KalnBattle;

namespace KalnClient;

/// <summary>Adds a unit that turns towards an entity or away from it.</summary>
public sealed class AddUnitGroupHandler(
    IQueueableStepHandlerFactory stepHandlerFactory, IQueueableGroupHandlerFactory groupHandlerFactory, EntityId? lookAtId, EntityId? lookAwayFromId)
    : GenericGroupHandlerBase(stepHandlerFactory, groupHandlerFactory)
{
    protected override void ExecuteStepInternal(IMessage message)
    {
        // Only AddUnit needs the two ids; other steps of the group take the usual path.
        if (message.Step!.Type == StepType.AddUnit) Play(StepHandlerFactory.CreateAddUnitQueueableHandler(lookAtId, lookAwayFromId), message);
        else base.ExecuteStepInternal(message);
    }

    protected override void AbortInternal() { }
}

public sealed class AddMachineGroupHandler(IQueueableStepHandlerFactory stepHandlerFactory, IQueueableGroupHandlerFactory groupHandlerFactory)
    : GenericGroupHandlerBase(stepHandlerFactory, groupHandlerFactory)
{
    protected override void AbortInternal() { }
}

/// <summary>Adds the units of a turn after the HUD has announced them.</summary>
public sealed class SpawnUnitsOfTurnGroupHandler(
    IQueueableStepHandlerFactory stepHandlerFactory, IQueueableGroupHandlerFactory groupHandlerFactory, IKalnGameHud hud, IGameModeSource gameModeSource)
    : GenericGroupHandlerBase(stepHandlerFactory, groupHandlerFactory)
{
    private const float SecondsBeforeUnit = 0.01f;

    protected override void ExecuteInternal()
    {
        // Lets only the first callback start the group, since a second one would play its messages
        // twice.
        var isAnnounced = false;
        hud.StartSpawningUnitsOfTurn(Group.EntityId, Group, () =>
        {
            if (isAnnounced) return;
            isAnnounced = true;
            base.ExecuteInternal();
        });
    }

    protected override void ExecuteStepInternal(IMessage message)
    {
        if (message.Step!.Type == StepType.AddUnit) CallSoon(() => base.ExecuteStepInternal(message), SecondsBeforeUnit);
        else base.ExecuteStepInternal(message);
    }

    protected override void OnFinishedInternal()
    {
        // Without a delay the stream resumes at once; otherwise the group stays unfinished until
        // the time is over.
        if (gameModeSource.DelayAfterSpawningUnitsOfTurn is { } delay) CallSoon(ResumeExecution, delay);
        else ResumeExecution();
    }

    protected override void AbortInternal() { }

    /// <summary>Runs the action after the time, or at once if the HUD is switched off and can't wait.</summary>
    private void CallSoon(Action action, float seconds)
    {
        // Call is passed both as the timed callback and as the substitute, and the flag lets just
        // one of them run the action. Each CallSoon has its own flag, so the delays of several
        // units don't block each other.
        var isCalled = false;
        hud.CallCallbackInSeconds(Call, seconds, Call);

        void Call()
        {
            if (isCalled) return;
            isCalled = true;
            action();
        }
    }
}

/// <summary>Delays the computer's turn until the start of the turn has been shown.</summary>
public sealed class StartTurnHandler(
    IQueueableStepHandlerFactory stepHandlerFactory, IQueueableGroupHandlerFactory groupHandlerFactory, IKalnGameViews gameViews)
    : GenericGroupHandlerBase(stepHandlerFactory, groupHandlerFactory)
{
    protected override void ExecuteInternal()
    {
        // The pause has to come first: if the messages finished within the base call,
        // ContinueLogic would run before PauseLogic and the logic would stay paused.
        gameViews.PauseLogic();
        base.ExecuteInternal();
    }

    protected override void OnFinishedInternal()
    {
        gameViews.ContinueLogic();
        base.OnFinishedInternal();
    }

    protected override void AbortInternal() { }
}

/// <summary>Lets the board's visuals transform the unit. Messages that they don't play are played afterwards.</summary>
public sealed class RarityCapTransformationGroupHandler(
    IQueueableStepHandlerFactory stepHandlerFactory, IQueueableGroupHandlerFactory groupHandlerFactory, IKalnGameViews gameView, IKalnGameHud hud)
    : GenericGroupHandlerBase(stepHandlerFactory, groupHandlerFactory)
{
    protected override void ExecuteInternal()
    {
        // Taken before the visuals receive the group, so the HUD's rarity doesn't depend on what
        // they do with its messages. Without this step the HUD shows no rise.
        var change = Group.GetStepMessage(StepType.ChangeUnitConfig);
        gameView.ShowRarityCapTransformation(Group, PlayMessages);
        if (change != null) hud.ShowRarityUp((Rarity)change.Tags[TagKey.Rarity]);
    }

    protected override void AbortInternal() { }
}
