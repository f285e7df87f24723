/*
 * Plays battle messages through the client's queue on a Stage, whose HUD, input and log record
 * what reaches them, and checks that the queue comes to rest. Two tests let the computer fight
 * whole battles: Recorder notes every step and passes the message on, Play alternates turns with
 * stage time, and VerifyAllWasPlayed looks for steps left behind. The others enqueue hand-made
 * messages to provoke one situation each, often by a HUD that throws or holds back its callback. A
 * Recorder has to be listening before its battle is played, or the list of steps would have gaps.
 */
using KalnBattle;
using KalnBattle.Tests;
using KalnCore;

namespace KalnClient.Tests;

public class PlaybackTests
{
    [Fact]
    public void AWholeBattleIsPlayedToItsEnd()
    {
        using var stage = new Stage();
        Recorder recorder = new(stage.Queue);
        var battle = ComputerBattle.Create(1);
        // Handed over as a hook, so that the recorder is subscribed before the set-up sends its
        // messages.
        battle.BeforeSetUp = recorder.Listen;
        Play(battle, stage);

        Assert.True(battle.State.IsMatchFinished());
        Assert.Single(stage.Hud.Calls, call => call.Operation == "Finish");
        Assert.True(stage.Match.HasMatchStarted);
        // The client counts turns from the messages it plays, the simulation from its own state.
        // Both counts must agree for each player once everything has been played.
        foreach (var player in new[] { battle.Player(Battle.You).Id, battle.Player(Battle.Foe).Id })
            Assert.Equal(battle.State.GetMatchTurn().GetAmountOfTurnsStartedByPlayer(player), stage.Match.AmountOfTurnsStartedByPlayer(player));
        VerifyAllWasPlayed(stage, recorder);
    }

    [Fact, Trait("Category", "Slow")]
    public void NoMixOfAbilitiesStopsTheStream()
    {
        // Each seed gets a stage of its own, disposed at the end of the pass, so a stuck handler
        // or a logged error cannot leak into the next battle.
        for (int seed = 0; seed < 30; seed++)
        {
            using var stage = new Stage();
            Recorder recorder = new(stage.Queue);
            var battle = ComputerBattle.CreateWithAbilities(seed, recorder.Listen);
            Play(battle, stage);
            VerifyAllWasPlayed(stage, recorder);
        }
    }

    private static void Play(Battle battle, Stage stage)
    {
        // Entities are looked up in the live battle, which may already be ahead of what the stage
        // is showing.
        stage.Query.On("GetEntity", arguments => battle.State.Get((EntityId)arguments[0]!));
        // The limit of 60 turns ends the loop even if nobody wins. A turn gets just 0.3 of stage
        // time, so messages may pile up, and the longer run afterwards lets the queue catch up.
        for (int turn = 0; turn < 60 && !battle.State.IsMatchFinished(); turn++)
        {
            battle.PlayTurn();
            stage.Run(0.3f);
        }
        stage.Run(10);
    }

    private static void VerifyAllWasPlayed(Stage stage, Recorder recorder)
    {
        stage.Run(2);
        Assert.True(stage.Queue.IsIdle, $"Waits for {stage.Groups.GetCurrentlyRunningHandlersString()} {stage.Steps.GetCurrentlyRunningHandlersString()}");
        // Without this, a recorder that heard nothing would let the check for unexecuted steps
        // pass on an empty list.
        Assert.NotEmpty(recorder.Steps);
        Assert.DoesNotContain(recorder.Steps, step => !step.WasExecuted);
        Assert.Empty(stage.Groups.CurrentlyRunningHandlers);
        // A failing handler does not throw into the test, it only leaves an entry in the log, so
        // the log has to be searched.
        Assert.DoesNotContain(stage.Logged(LogLevel.Error), error => error.StartsWith("Playing the battle's stream failed") || error.Contains("timeout"));
        Assert.DoesNotContain(stage.Logged(LogLevel.Warning), warning => warning.Contains("already"));
    }

    /// <summary>Each of these would otherwise keep the battle standing still for good.</summary>
    [Fact]
    public void WhateverHappensToAMessageTheNextOneFollows()
    {
        using var stage = new Stage();
        // Makes every step that adds victory points fail inside its handler.
        stage.Hud.On("HandleVictoryPointChanged", _ => throw new InvalidOperationException("broken"));
        (TagKey, int)[] points = [(TagKey.Player_Id, 1), (TagKey.VictoryPointAmount, 2)];
        IMessage[] messages =
        [
            Stage.Step(StepType.AddVictoryPoints, points),                                              // fails alone
            Stage.Group(GroupType.None, "", Stage.Step(StepType.AddVictoryPoints, points), Stage.Step(StepType.AddReinforcementShield)), // and in a group
            Stage.Step(StepType.RotateUnit), Stage.Step(StepType.SpendAmmo),                            // say nothing
            Stage.Step(StepType.ExtraAttackDamage), Stage.Step(StepType.ExtraAttackDamage),             // belong to visuals
            Stage.Step(StepType.AddUnit, (TagKey.Unit_Owner_Id, 2)),                                    // has no view
            Stage.Group(GroupType.System_GameSetup, "", Stage.Step(StepType.AddTile)),                  // lacks its tags
            Stage.Group(GroupType.System_UnitDrafting, "", Stage.Step(StepType.UnitDraft)),
            Stage.Group(GroupType.Ability_Power, "NoSuchAbility", Stage.Step(StepType.AddReinforcementShield)),
            Stage.Group(GroupType.None, ""),                                                            // is empty
            Stage.Step(StepType.AddReinforcementShield),
        ];
        foreach (var message in messages) stage.Queue.Enqueue(message);
        stage.Run(1);

        Assert.True(stage.Queue.IsIdle);
        // The three calls come from the step behind the failed one in the group, the one in the
        // group of the unknown ability, and the last message. A lower number means that something
        // before them swallowed what followed.
        Assert.Equal(3, stage.Hud.Calls.Count(call => call.Operation == "HandleReinforcementShieldsChange"));
        // Two such steps were enqueued, yet exactly one entry may match: a missing handler is
        // reported once, not per step.
        Assert.Single(stage.Logged(LogLevel.Error), error => error == "No step handler implementation for \"ExtraAttackDamage\" exists.");
    }

    [Fact]
    public void ALongGroupThatNeedsNoTimeDoesNotDeepenTheStack()
    {
        using var stage = new Stage();
        // No stage time is run here, so Enqueue itself has to finish all 50,000 steps. If each
        // step started the next one by a nested call, the stack would overflow, which ends the
        // whole test process instead of failing one test.
        stage.Queue.Enqueue(Stage.Group(GroupType.None, "", [.. Enumerable.Range(0, 50_000).Select(_ => Stage.Step(StepType.Info))]));
        Assert.True(stage.Queue.IsIdle);
    }

    [Fact]
    public void ASurrenderEndsTheMatchWhileSomethingElseStillPlays()
    {
        using var stage = new Stage();
        Action? goOn = null;
        // Keeps the callback instead of calling it, so the group stays unfinished until the test
        // decides otherwise.
        stage.Hud.On("StartSpawningUnitsOfTurn", arguments =>
        {
            goOn = (Action)arguments[2]!;
            return null;
        });
        stage.Queue.Enqueue(Stage.Group(GroupType.SpawnUnitsOfTurn, "", Stage.Step(StepType.Info)));
        var surrender = Stage.Step(
            StepType.FinishMatch, (TagKey.Match_Winner, 1), (TagKey.Match_Winner_Reason, (int)BattleWinnerReason.EnemySurrendered));
        stage.Queue.Enqueue(surrender);
        // Finish must have arrived although the callback is still held back. The queue is not idle
        // yet, which proves that the surrender did not wait for the group before it.
        Assert.Single(stage.Hud.Calls, call => call.Operation == "Finish");
        Assert.False(stage.Queue.IsIdle);

        goOn!();
        goOn(); // a HUD that calls back twice changes nothing
        Assert.True(stage.Queue.IsIdle);
        // The second callback must not report the queue as idle again.
        Assert.Equal(1, stage.TimesIdle);
    }

    [Fact]
    public void InputLeavesTheTurnAsSoonAsTheSimulationDoes()
    {
        using var stage = new Stage();
        // Only player 7 is controlled by a human.
        stage.Views.On("IsPlayerHumanControlled", arguments => (EntityId)arguments[0]! == (EntityId)7);
        stage.Hud.On("StartSpawningUnitsOfTurn", _ => null); // keeps the queue busy
        stage.Queue.Enqueue(Stage.Group(GroupType.SpawnUnitsOfTurn, "", Stage.Step(StepType.Info)));
        // Player 8 comes first. The check at the top of the second pass therefore proves that the
        // end of a computer's turn left the input alone; only then does the turn of player 7 end.
        // Neither message can be played yet, as the queue is still held up, so the input has to
        // react on enqueueing.
        foreach (int previousPlayer in new[] { 8, 7 })
        {
            Assert.Empty(stage.Input.Calls);
            stage.Queue.Enqueue(Stage.Group(GroupType.StartTurn, "", Stage.Step(StepType.StartTurn, (TagKey.Match_PreviousPlayerId, previousPlayer))));
        }
        Assert.Equal("WaitForPlayerTurnToVisuallyEnd", Assert.Single(stage.Input.Calls).Operation);
    }

    [Fact]
    public void AStandstillIsReportedOnce()
    {
        using var stage = new Stage();
        stage.Hud.On("StartSpawningUnitsOfTurn", _ => null);
        stage.Queue.Enqueue(Stage.Group(GroupType.SpawnUnitsOfTurn, "", Stage.Step(StepType.Info)));
        // After 9 nothing may be reported, after 29 in all there must be exactly one error. The
        // limit thus lies between the two, and the further waiting does not repeat the entry.
        stage.Run(9);
        Assert.Empty(stage.Logged(LogLevel.Error));
        stage.Run(20);
        Assert.Equal("MessageQueue: BattleVisuals activity timeout detected [SpawnUnitsOfTurnGroupHandler]", Assert.Single(stage.Logged(LogLevel.Error)));
    }

    /// <summary>Whoever writes a new effect hears that nobody has said what is seen of what it does.</summary>
    [Fact]
    public void AnEffectWithoutALookIsReported()
    {
        using var stage = new Stage();
        // Fire has visuals and must stay silent, so the single warning can only be about
        // Test_Mock.
        foreach (var effect in (EffectType[])[EffectType.Fire, EffectType.Test_Mock]) stage.Queue.Enqueue(Stage.Group(GroupType.Ability_Power, $"{effect}", Stage.Step(StepType.Info)));
        stage.Run(1);
        Assert.StartsWith("No ability visuals mapped for effect type Test_Mock.", Assert.Single(stage.Logged(LogLevel.Warning)));
    }

    /// <summary>Whoever stands on the ground reads there how long it will burn. An effect may lie on several tiles.</summary>
    [Fact]
    public void EachTileOfAnEffectHearsHowLongItStillLasts()
    {
        using var stage = new Stage();
        List<TileView> tiles = [.. Enumerable.Range(0, 3).Select(_ => new TileView(
            new(default, 0, 0, 0, 0, 0), new(new("Model"), new("Collider"), null, []), new(), Boards.Theme.desert, new(), new Engine.SceneObject("Camera").Add<Engine.Camera>(), null!))];
        // The first two tiles share effect 1, the third carries effect 2, and all start with 3
        // turns.
        foreach (var (i, tile) in tiles.Index()) tile.AddEffect((EntityId)(i < 2 ? 1 : 2), EffectType.Fire, remainingTurns: 3);
        stage.Views.On("GetAllTiles", _ => tiles);
        stage.Queue.Enqueue(Stage.Group(GroupType.Effect_Refresh, nameof(EffectType.Fire), Stage.Step(StepType.UpdateEffectTurns, (TagKey.Effect_RemainingTurns, 2))));
        stage.Run(1);
        // The step brings 2 remaining turns to both tiles of effect 1. The third keeps its 3,
        // although its effect is of the same type.
        Assert.Equal([2, 2, 3], tiles.Select(tile => tile.GetEffectState(EffectType.Fire)!.RemainingTurns));
    }

    /// <summary>A unit that turns into another one loses what hung on its model. Its blows go on without it.</summary>
    [Fact]
    public void ExtraHitsOfAnEffectThatHasGoneAreReported()
    {
        using var stage = new Stage();
        stage.Queue.Enqueue(Stage.Group(GroupType.Effect_Refresh, nameof(EffectType.Fire), Stage.Step(StepType.UpdateEffectTurns)));
        stage.Run(1);
        // Assert.Single also proves that the first group created exactly one visual for Fire.
        // Destroying it leaves the next group with nothing to show its hits on.
        Engine.EngineObject.Destroy(Assert.Single(Engine.SceneObject.FindAll<DefaultTriggeredEffectVisuals>(), it => it.EffectType == EffectType.Fire).SceneObject);
        stage.Run(1);
        stage.Queue.Enqueue(Stage.Group(GroupType.EffectAdditionalHits, nameof(EffectType.Fire), Stage.Step(StepType.Info)));
        stage.Run(1);
        Assert.Equal("Additional Hits effect visuals not found: Fire", Assert.Single(stage.Logged(LogLevel.Warning)));
        // The missing visual costs a warning but must not hold up the queue.
        Assert.True(stage.Queue.IsIdle);
    }

    /// <summary>
    /// Sits between simulation and queue. Its list is read after playing, when WasExecuted tells
    /// which steps the client really handled.
    /// </summary>
    private sealed class Recorder(IMessageProcessor next) : IMessageProcessor
    {
        public readonly List<StepMessage> Steps = [];

        public void Listen(KalnRunner runner) => runner.Subscribe(new MessageGenerator(this));

        public void Enqueue(IMessage message)
        {
            if (message.Step is { } step) Steps.Add(step);
            // Groups can be nested, so their steps are collected at every depth; otherwise an
            // unplayed inner step would go unnoticed.
            if (message.Group is { } group) Steps.AddRange(group.GetStepMessagesRecursively((Func<StepMessage, bool>?)null));
            // Passed on last, since the queue may start playing within this very call.
            next.Enqueue(message);
        }
    }
}
