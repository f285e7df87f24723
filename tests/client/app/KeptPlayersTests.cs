using Engine;
using KalnCore;
using KalnMeta;

namespace KalnClient.Tests;

public sealed class KeptPlayersTests : IDisposable
{
    static readonly GameContent content = GameContent.Load(Path.GetDirectoryName(ContentFolder.Of("game"))!);

    readonly string _folder = Directory.CreateTempSubdirectory("kaln-players").FullName;

    public void Dispose() => Directory.Delete(_folder, true);

    [Fact]
    public void TheNextStartGoesOnWithWhoeverWasChosenAndTheOtherOneIsKept()
    {
        KeptPlayers kept = new(_folder);
        LocalPlayer player = new(content, _folder);
        MadeUpPlayer.WinBattles(player, 2);
        kept.Keep(player, "../Early");
        MadeUpPlayer.WinBattles(player, 4);

        kept.Choose(player, "../Early");
        // What a game writes as it closes
        player.Keep();
        player = new(content, _folder);
        Assert.Equal(3, player.NextBattle);
        Assert.Equal(["Early", KeptPlayers.Former], kept.Names);

        kept.Choose(player, KeptPlayers.Former);
        Assert.Equal(5, new LocalPlayer(content, _folder).NextBattle);
        kept.Choose(player, KeptPlayers.Former);
        Assert.Equal(3, new LocalPlayer(content, _folder).NextBattle);
        // Nobody is taken twice.
        Assert.Equal(3, new LocalPlayer(content, _folder).NextBattle);
    }

    [Fact]
    public void TheStateOfAReportIsEnough()
    {
        KeptPlayers kept = new(_folder);
        LocalPlayer reporter = new(content, folder: null), player = new(content, _folder);
        MadeUpPlayer.WinBattles(reporter, 3);
        kept.Add("Reporter", reporter.GetState());
        kept.Choose(player, "Reporter");
        player = new(content, _folder);
        Assert.Equal((4, null), (player.NextBattle, player.Recovery));
        Assert.Equal(reporter.Progression.playerProgression.GetCurrentPowerScore(), player.Progression.playerProgression.GetCurrentPowerScore());
    }
}
