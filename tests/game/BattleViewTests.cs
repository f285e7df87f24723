using Engine;
using KalnClient;
using KalnCore;

namespace Kaln.Tests;

/// <summary>Whole battles of the content as the window shows them, without the window.</summary>
public class BattleViewTests
{
    [Fact]
    public void NothingOfABattleStaysWhenItIsLeft()
    {
        using var world = GameWorld.Open();
        BattleScene.Open(new ContentBattleSource(1).Create(1), 1, null, autoPlay: false);
        for (var frame = 0; frame < 30; frame++) world.Step(1 / 30f);
        Assert.NotEmpty(SceneObject.FindAll<KalnGameHud>(inactive: true));
        BattleScene.Clear();
        Assert.Empty(SceneObject.FindAll<Transform>(inactive: true).Select(left => left.SceneObject.Name));
    }

    /// <summary>Without it nobody could set up the same battle once more to look into the fault.</summary>
    [Fact]
    public void AFaultInTheSetUpComesWithTheRecording()
    {
        using var world = GameWorld.Open();
        var battle = new ContentBattleSource(1).Create(1);
        // Two on one tile.
        for (var i = 0; i < 2; i++) battle.StartingActions.Add(new KalnBattle.AddUnitMessage(battle.Units[0].Id, battle.Player.Players.Keys.First(), 4, 4));
        BattleScene.Open(battle, 7, null, autoPlay: false);
        List<string> recordings = [];
        ((KalnLogger)Globals.Get().logger).AddLogUploadManager(Answers.Create<KalnMeta.ILogUploadManager>((_, arguments) =>
        {
            recordings.Add((string)arguments[1]);
            return null;
        }));
        world.Step(1 / 30f);
        var recorded = KalnBattle.ReplaySerializer.DeserializeReplay(Assert.Single(recordings)).Replay!;
        Assert.Equal((7, battle.Board.Id), (recorded.RngSeed, recorded.BattleConfiguration!.Board.Id));
    }

    /// <summary>A mode can end its battle at any time, here while units strike or come: what was still to be shown goes with them.</summary>
    [Theory]
    [InlineData(120)]
    [InlineData(316)]
    [InlineData(477)]
    public void NobodyActsWithoutUnits(int frames)
    {
        using var world = GameWorld.Open();
        var errors = GameWorld.ListErrors(world);
        var view = BattleScene.Open(new ContentBattleSource(1).Create(frames), frames, 1, autoPlay: true);
        // What the computer thinks has to be done in as many frames on every machine.
        Globals.Get().MaxAITimePerFrame = int.MaxValue;
        for (var frame = 0; frame < frames; frame++) world.Step(1 / 15f);
        view.GameViews.ClearGrid();
        for (var frame = 0; frame < 30; frame++) world.Step(1 / 15f);
        Assert.Empty(errors);
    }

    /// <summary>Seed 23 has somebody outlive an overkill, seed 53 one who strikes after a way of a moment.</summary>
    [Theory]
    [InlineData(23, BattleSpeed.Fastest)]
    [InlineData(53, BattleSpeed.Fastest)]
    [InlineData(1, BattleSpeed.Normal)]
    [InlineData(2, BattleSpeed.Faster)]
    [InlineData(3, BattleSpeed.Fastest)]
    [InlineData(4, BattleSpeed.Fastest)]
    public void WhatIsSeenChangesNothing(int seed, BattleSpeed speed)
    {
        var source = new ContentBattleSource(1);
        var unseen = HeadlessBattle.Play(source, seed, verify: false);
        Assert.Null(unseen.Failure);
        Assert.Empty(ShownBattle.Check(source, unseen, speed));
    }

    /// <summary>Who rides through shrubs, or is struck again before all answers to the first blow are seen, changes effects faster than they are shown.
    /// And whoever is called by somebody on a hill stands on his own tile.</summary>
    [Theory]
    [InlineData("crevaSorrel", 20, 32, BattleSpeed.Fastest)]
    [InlineData("echoCatalyst", 12, 4, BattleSpeed.Faster)]
    [InlineData("echoSpawnSkitterlings", 12, 2, BattleSpeed.Fastest)]
    [InlineData(null, 1, 1058, BattleSpeed.Fastest)]
    public void ThoseWhoChangeMuchAreSeenAsTheyAre(string? fighter, int level, int seed, BattleSpeed speed)
    {
        MixedBattleSource source = new(level, always: fighter);
        Assert.Empty(ShownBattle.Check(source, HeadlessBattle.Play(source, seed, verify: false), speed));
    }
}
