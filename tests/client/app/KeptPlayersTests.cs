using Engine;
using KalnCore;
using KalnMeta;

namespace KalnClient.Tests;

public sealed class KeptPlayersTests : IDisposable
{
    private static readonly GameContent _content = GameContent.Load(Path.GetDirectoryName(ContentFolder.Of("game"))!);

    private readonly string _folder = Directory.CreateTempSubdirectory("kaln-players").FullName;

    public void Dispose() => Directory.Delete(_folder, true);

    [Fact]
    public void TheNextStartGoesOnWithWhoeverWasChosenAndTheOtherOneIsKept()
    {
        KeptPlayers kept = new(_folder);
        LocalPlayer player = new(_content, _folder);
        MadeUpPlayer.WinBattles(player, 2);
        kept.Keep(player, "../Early");
        MadeUpPlayer.WinBattles(player, 4);

        kept.Choose(player, "../Early");
        // What a game writes as it closes
        player.Keep();
        player = new(_content, _folder);
        Assert.Equal(3, player.NextBattle);
        Assert.Equal(["Early", KeptPlayers.Former], kept.Names);

        kept.Choose(player, KeptPlayers.Former);
        Assert.Equal(5, new LocalPlayer(_content, _folder).NextBattle);
        kept.Choose(player, KeptPlayers.Former);
        Assert.Equal(3, new LocalPlayer(_content, _folder).NextBattle);
        // Nobody is taken twice.
        player = new(_content, _folder);
        Assert.Equal(3, player.NextBattle);

        // Nobody takes the place of another one.
        MadeUpPlayer.WinBattles(player, 4);
        kept.Keep(player, "Early");
        kept.Choose(player, "Early");
        Assert.Equal(["Early", "Early 2", KeptPlayers.Former, KeptPlayers.Former + " 2"], kept.Names);
        kept.Choose(player, KeptPlayers.Former);
        Assert.Equal(3, new LocalPlayer(_content, _folder).NextBattle);
    }

    [Fact]
    public void NobodyTakesThePlaceOfAPlayerWhoCannotBeKept()
    {
        KeptPlayers kept = new(_folder);
        LocalPlayer player = new(_content, _folder);
        kept.Keep(player, "Early");
        MadeUpPlayer.WinBattles(player, 3);
        var blocked = Path.Combine(_folder, "players", KeptPlayers.Former);
        File.WriteAllText(blocked, "");
        Assert.ThrowsAny<IOException>(() => kept.Choose(player, "Early"));
        Assert.Equal(4, new LocalPlayer(_content, _folder).NextBattle);
    }

    [Fact]
    public void TheStateOfAReportIsEnough()
    {
        KeptPlayers kept = new(_folder);
        LocalPlayer reporter = new(_content, folder: null), player = new(_content, _folder);
        MadeUpPlayer.WinBattles(reporter, 3);
        kept.Add("Reporter", reporter.GetState());
        kept.Choose(player, "Reporter");
        player = new(_content, _folder);
        Assert.Equal((4, null), (player.NextBattle, player.Recovery));
        Assert.Equal(reporter.Progression.playerProgression.GetCurrentPowerScore(), player.Progression.playerProgression.GetCurrentPowerScore());
    }
}
