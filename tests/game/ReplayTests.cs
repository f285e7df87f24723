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
        Assert.Contains(Path.GetFileName(file), Assert.Throws<CommandException>(() => new ReplayCommand { File = file }.Run()).Message);
        File.Delete(file);
    }
}

[Trait("Category", "Slow"), Collection("window")]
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
            var view = BattleScene.Open(new ContentBattleSource(1).Create(2, new(7), PlayerType.Human), 7, 2, autoPlay: true, _ => isOver = true);
            Run(world, () => isOver);
            recorded = view.Runner.GetRecordedReplay()!;
        }
        var told = recorded.GetWholeBattleOutputStream();
        var text = ReplaySerializer.SerializeReplay(recorded, optimize: false);
        string? watched;

        using (var world = Open())
        {
            Watch(ReplayStart.Watch);
            Run(world, () => Clock.Frame > 60);
            var hud = Globals.Get().menuSystems.userReplayHud.Get()!;
            hud.HandleOnNextStepPressed();
            Run(world, () => Clock.Frame > 200);
            Assert.Null(watched);
            hud.HandleOnPlayPausePressed();
            Run(world, () => watched != null);
            Assert.Equal(told, watched);
        }

        using (var world = Open())
        {
            Watch(ReplayStart.End);
            Run(world, () => watched != null);
            Assert.Equal(told, watched);
        }

        // After its end it begins anew.
        using (var world = Open())
        {
            var view = Watch(ReplayStart.Trailer);
            for (var round = 0; round < 2; round++)
            {
                Run(world, () => view.GameViews != null && Clock.Frame > 60);
                var menus = Globals.Get().menuSystems;
                Run(world, () =>
                {
                    menus.invisibleTapReplayHud.Get()!.HandleOnBackgroundTap();
                    return menus.kalnBattleEnd.IsInstantiated() && menus.kalnBattleEnd.Get()!.IsReady;
                });
                Assert.Equal(told, view.GetRecordedReplay().GetWholeBattleOutputStream());
                menus.kalnBattleEnd.Get()!.HandleOnBackToMapTapped();
            }
            Assert.Null(watched);
        }

        KalnMainView Watch(ReplayStart start)
        {
            watched = null;
            var content = new ContentBattleSource(1).Content;
            var view = ReplayScene.Open(ReplaySerializer.DeserializeReplay(text).Replay!, start, content, new LocalPlayer(content, null).Progression);
            Globals.Get().LeaveBattle = _ => watched = view.Runner.GetRecordedReplay()!.GetWholeBattleOutputStream();
            return view;
        }
    }

    static World Open()
    {
        World world = new(new(540, 960));
        Art.ArtFamilies.Define();
        return world;
    }

    static void Run(World world, Func<bool> isDone)
    {
        for (var frame = 0; frame < 20_000 && !isDone(); frame++) world.Step(1 / 15f);
        Assert.True(isDone());
    }
}
