using KalnMeta;

namespace Kaln.Tests;

public sealed class LocalPlayerTests : IDisposable
{
    readonly string _folder = Directory.CreateTempSubdirectory("kaln-player").FullName;

    public void Dispose() => Directory.Delete(_folder, true);

    static readonly GameContent _content = GameContent.Load(Folders.Content);

    LocalPlayer Start() => new(_content, _folder);

    /// <summary>All that works on a player's state fits the content and each other.</summary>
    [Fact]
    public void ANewPlayerGrows()
    {
        var player = Start();
        var progression = player.Progression;
        var heroes = progression.UnitProgression.GetUnlockedUnitIds();
        Assert.Equal(_content.Config.globalValues.initialGameState.initialHeroes.Order(), heroes.Order());
        var power = progression.playerProgression.GetCurrentPowerScore();
        Assert.True(power > 0);
        Assert.Equal(ChangePlayerNameResult.OK, progression.playerProgression.ChangeName(" Sarma "));

        progression.UnitProgression.GrantXpLocally(heroes[0], 100_000);
        Assert.True((int)progression.UnitProgression.GetXpForUnit(heroes[0]).CurrentLevel > 1);
        progression.UpdateConfig(_content.Config);
        progression.UpdateGlobalConfig(_content.Global);
        player.Update();
        Assert.Equal("Sarma", Start().Progression.playerProgression.GetName());

        progression.ResetUser();
        Assert.Equal(power, progression.playerProgression.GetCurrentPowerScore());
        Assert.Equal(_content.Config.player.powerLevelsConfig[0].maxStamina, progression.playerProgression.GetMaxStamina());
    }

    [Fact]
    public void WhatIsWonStaysWon()
    {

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
        Assert.Equal(_content.Config.battles.campaigns.GetAllBattles().Count(), last);
        Start().EndBattle(last, won: true);
        Assert.Equal(last, Start().NextBattle);
    }
}
