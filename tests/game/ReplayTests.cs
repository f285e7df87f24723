/*
 * Checks recorded battles at several stages: a damaged file is refused, a battle watched again
 * gives the same output stream as when it was played, the last played battles are kept, and a
 * recording can be picked from a list, validated and played. The tests with a scene open a world
 * through Open and drive it with Run, which steps frames until a condition holds. ReplayFiles,
 * SaveLoad and TimeManager are static state, so the tests that change them put it back in a
 * finally block.
 */
using Engine;
using KalnBattle;
using KalnClient;
using KalnCore;

namespace Kaln.Tests;

public class ReplayFileTests
{
    [Theory]
    [InlineData("not a recording")]
    [InlineData("{}")]
    [InlineData("""{"BattleConfiguration":{"Board":{}}}""")]
    [InlineData("""{"BattleConfiguration":{"Board":{},"Units":null}}""")]
    public void ADamagedRecordingIsRefusedBeforeAnythingOpens(string content)
    {
        var file = Path.GetTempFileName();
        File.WriteAllText(file, content);
        // Assert.Throws accepts this exact exception type only, so a parser error or a null
        // reference that gets through from the content fails the test. The message has to name the
        // file.
        Assert.Contains(Path.GetFileName(file), Assert.Throws<CommandException>(() => new ReplayCommand { File = file }.Run()).Message);
        File.Delete(file);
    }
}

[Trait("Category", "Slow")]
public class ReplayTests
{
    /// <summary>The computer plays for the person: what it does is part of the recording, as if the person had done it.</summary>
    [Fact]
    public void AWatchedBattleIsTheRecordedOne()
    {
        var isOver = false;
        Replay recorded;
        using (var world = Open())
        {
            var battle = new ContentBattleSource(1).Create(2, new(7), PlayerType.Human);
            var (id, player) = battle.Player.Players.First(it => it.Value.PlayerType == PlayerType.Human);
            var heroes = battle.PredefinedUnits.Find(it => it.Id == id)!.Units.ConvertAll(it => it.UnitId);
            // The battle needs a draft: the checks below look for a PickUnitMessage in the
            // recording and for a HUD that is drafting. Each hero is listed twice.
            player.Drafting = new() { UnitsToDraft = [.. heroes, .. heroes], DraftInTurns = [1] };
            // The assignment also yields true, which is what the callback returns.
            var view = BattleScene.Open(battle, 7, 2, autoPlay: true, _ => isOver = true);
            Run(world, () => isOver);
            recorded = view.Runner.GetRecordedReplay()!;
        }
        Assert.True(recorded.StartingTimestamp > 0 && recorded.Messages[^1].RelativeTimestampInMS > 0, "it does not tell when anything happened");
        Assert.Contains(recorded.Messages, it => it.InputMessage is PickUnitMessage);
        // This stream is the yardstick for each of the replays below.
        var told = recorded.GetWholeBattleOutputStream();
        // The board comes back from the content.
        var text = ReplaySerializer.SerializeReplay(recorded, optimize: true);
        string? watched;

        using (var world = Open())
        {
            Watch(ReplayStart.Watch);
            Run(world, () => Clock.Frame > 60);
            // The replay has to be in its draft by now, so the single step that follows is taken
            // from there.
            Assert.True(SceneObject.FindAll<KalnMainView>()[0].GameViews.Hud.Drafting);
            var hud = Globals.Get().menuSystems.BattleMenus.userReplayHud.Get()!;
            hud.HandleOnNextStepPressed();
            // One step must not set the replay running: well after it, nobody has left the battle
            // yet. Only the play button lets it go on to its end.
            Run(world, () => Clock.Frame > 200);
            Assert.Null(watched);
            hud.HandleOnPlayPausePressed();
            Run(world, () => watched != null);
            Assert.Equal(told, watched);
        }

        using (var world = Open())
        {
            // Started this way, the replay reaches its end without a press on any HUD, and still
            // has to give the same stream.
            Watch(ReplayStart.End);
            Run(world, () => watched != null);
            Assert.Equal(told, watched);
        }

        // After its end it begins anew.
        using (var world = Open())
        {
            Watch(ReplayStart.Trailer);
            var view = SceneObject.FindAll<KalnMainView>()[0];
            // The second round shows that the replay really starts over, and that it gives the
            // same stream again.
            for (var round = 0; round < 2; round++)
            {
                Run(world, () => view.GameViews != null && Clock.Frame > 60);
                var menus = Globals.Get().menuSystems;
                // The condition itself taps, once before each frame and once more in the closing
                // assert of Run, until the end menu is there and ready. A tap that comes when the
                // menu is already ready must do no harm.
                Run(world, () =>
                {
                    menus.BattleMenus.invisibleTapReplayHud.Get()!.HandleOnBackgroundTap();
                    return menus.BattleMenus.kalnBattleEnd.IsInstantiated() && menus.BattleMenus.kalnBattleEnd.Get()!.IsReady;
                });
                Assert.Equal(told, view.GetRecordedReplay()!.GetWholeBattleOutputStream());
                menus.BattleMenus.kalnBattleEnd.Get()!.HandleOnBackToMapTapped();
            }
            // Going back from the end menu restarted the trailer both times, so the LeaveBattle
            // handler was not called.
            Assert.Null(watched);
        }

        void Watch(ReplayStart start)
        {
            watched = null;
            var content = new ContentBattleSource(1).Content;
            // Each replay is read anew from the text, so no run sees objects that an earlier one
            // has changed.
            ReplayScene.Open(ReplaySerializer.DeserializeReplay(text).Replay!, start, content, new LocalPlayer(content, null).Progression);
            // Besides the reset above, this handler alone sets watched, so a value there means
            // that the battle was left.
            Globals.Get().LeaveBattle = view => watched = view.GetRecordedReplay()!.GetWholeBattleOutputStream();
        }
    }

    /// <summary>Battles that nobody has seen do not push out those of the player.</summary>
    [Fact]
    public void TheLastTenBattlesAreKept()
    {
        Replay? recorded = null;
        HeadlessBattle.Play(new MixedBattleSource(1, equal: true), 4, verify: false, randomPlayers: 1, keep: (replay, _) => recorded = replay);
        // The count below holds only if no earlier recordings are left.
        ReplayFiles.ListAllReplayFilePaths().ForEach(it => KalnCore.SaveLoad.Delete(it));
        Assert.False(ReplayFiles.HasLastReplays());
        try
        {
            for (var battle = 1; battle <= 14; battle++)
            {
                // Battle 13 is saved while keeping is off: the call still reports success, but the
                // battle must not show up. Of the 13 others the oldest three, 1 to 3, give way,
                // which leaves 4 to 12 and 14.
                ReplayFiles.KeepsPlayedBattles = battle != 13;
                KalnCore.TimeManager.SetTimeTravel(TimeSpan.FromMinutes(battle).Ticks, null);
                Assert.True(ReplayFiles.SaveLastReplay(recorded, $"battle {battle}").Success);
                // Files are told apart by when they were made.
                Thread.Sleep(10);
            }
            Assert.True(ReplayFiles.HasLastReplays());
            var kept = ReplayFiles.LoadLastReplays();
            // The number is read back from the first line of the content, so "battle 12" gives 12.
            // Sorting makes the check independent of the order in which the files are loaded.
            Assert.Equal([4, 5, 6, 7, 8, 9, 10, 11, 12, 14], kept.ConvertAll(it => int.Parse(it.Content.Split('\n')[0]["battle ".Length..])).Order());
            Assert.All(kept, it => Assert.Equal(recorded!.RngSeed, ReplaySerializer.DeserializeReplay(it.Recording).Replay!.RngSeed));
            // Somebody else has one of them open.
            using (new FileStream(KalnCore.SaveLoad.fullFilenameResolver.GetFullFilename(ReplayFiles.ListAllReplayFilePaths()[0]), FileMode.Open, FileAccess.ReadWrite, FileShare.None))
                Assert.Equal(9, ReplayFiles.LoadLastReplays().Count);
        }
        finally
        {
            // If a check fails while battle 13 is saved, the switch would otherwise stay off for
            // later tests.
            ReplayFiles.KeepsPlayedBattles = true;
            KalnCore.TimeManager.SetTimeTravel(0, null);
            ReplayFiles.ListAllReplayFilePaths().ForEach(it => KalnCore.SaveLoad.Delete(it));
        }
    }

    /// <summary>The end of the battle leads back to the list of all.</summary>
    [Fact]
    public void ADeveloperChoosesARecording()
    {
        Replay? recorded = null;
        HeadlessBattle.Play(new MixedBattleSource(1, equal: true), 4, verify: false, randomPlayers: 1, keep: (replay, _) => recorded = replay);
        // The unique name tells this recording from others in the list, and lets the finally block
        // delete just this one.
        var name = $"ReplayTests-{Guid.NewGuid()}.replay.txt";
        ReplayFiles.SaveReplay(recorded, name, "with a report");
        try
        {
            using var world = Open();
            var content = new ContentBattleSource(1).Content;
            BattleScene.Open(KalnScene.KalnReplays, content, new LocalPlayer(content, null).Progression);
            Run(world, () => Clock.Frame > 5);
            var panel = SceneObject.FindAll<ReplayContainer>()[0];
            Assert.Equal("Paste a replay data string in the textfield.", panel.Info);
            panel.OnShowReplayList();
            Assert.Contains(SceneObject.FindAll<ReplayListEntryContainer>(), entry => entry.ReplayFile.Name == name);
            // No service answers here, and nothing waits for it.
            SceneObject.FindAll<ReplayListsContainer>(inactive: true)[0].OnPlayReplay(new() { replayId = "elsewhere" });
            Run(world, () => Globals.Get().menuSystems.loadingPopup.Get()!.IsHidden());
            // The failed request must leave a message on the screen, which is put away before the
            // test goes on.
            Assert.False(Globals.Get().menuSystems.messagePopup.Get()!.IsHidden());
            Globals.Get().menuSystems.messagePopup.Hide();
            SceneObject.FindAll<ReplayListEntryContainer>().First(entry => entry.ReplayFile.Name == name).OnSelect();
            Assert.Contains($"RngSeed: {recorded!.RngSeed}", panel.Info);
            panel.OnValidate();
            // The world has to be stepped while validation is under way. The wait would also stop
            // at a text ending in "invalid.", so the next check decides which result it was.
            Beside.Wait(() => panel.Info.Contains("valid."), () => world.Step(1 / 15f));
            Assert.Equal("Replay is valid.", panel.Info);
            panel.OnPlayUserReplay();
            // The pattern asks for exactly one main view whose GameViews already exist.
            Run(world, () => SceneObject.FindAll<KalnMainView>() is [{ GameViews: not null }] && Clock.Frame > 60);
            Assert.Empty(SceneObject.FindAll<ReplayContainer>());
            // Surrendering ends the replay early, and the way out has to lead to the list again.
            Globals.Get().menuSystems.BattleMenus.kalnGameHud.Get()!.BattleSurrenderHandler!();
            Run(world, () => SceneObject.FindAll<ReplayContainer>().Length == 1);
        }
        finally
        {
            KalnCore.SaveLoad.Delete(ReplayFiles.PathForFileName(name));
        }
    }

    private static World Open()
    {
        var world = GameWorld.Open();
        return world;
    }

    /// <summary>Whoever is offered is taken, which changes nothing in what was recorded.</summary>
    private static void Run(World world, Func<bool> isDone)
    {
        // The condition is checked before the first step, so one that already holds costs no
        // frame. The limit of 20,000 frames at 1/15 second is about 22 minutes of game time and
        // keeps a stuck battle from hanging the test.
        for (var frame = 0; frame < 20_000 && !isDone(); frame++)
        {
            AutoBotUtils.TakeFirstOffer();
            world.Step(1 / 15f);
        }
        // The condition is evaluated afresh here, so it must still hold after it has ended the
        // loop.
        Assert.True(isDone());
    }
}
