using KalnMeta;

namespace Kaln.Tests;

public sealed class LocalPlayerTests : IDisposable
{
    readonly string _folder = Directory.CreateTempSubdirectory("kaln-player").FullName;

    public void Dispose() => Directory.Delete(_folder, true);

    [Fact]
    public void WhatIsWonStaysWon()
    {
        var config = GameContent.Load(Folders.Content).Config;
        LocalPlayer Start() => new(config, _folder);

        var player = Start();
        Assert.Equal(1, player.NextBattle);
        player.EndBattle(1, won: true);
        player.EndBattle(2, won: false);
        Assert.Equal(2, Start().NextBattle);
        Start().EndBattle(2, won: true);

        // The power goes while the next battle is written.
        var file = Directory.GetFiles(_folder, "user_progression*.json").Single();
        Start();
        var text = File.ReadAllText(file);
        File.WriteAllText(file, text[..(text.Length / 2)]);
        Assert.Equal(3, Start().NextBattle);

        for (var i = 3; Start().NextBattle == i && i < 300; i++) Start().EndBattle(i, won: true);
        var last = Start().NextBattle;
        Assert.Equal(config.battles.campaigns.GetAllBattles().Count(), last);
        Start().EndBattle(last, won: true);
        Assert.Equal(last, Start().NextBattle);
    }
}
