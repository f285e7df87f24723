using Engine;
using KalnClient;
using KalnCore;

namespace Kaln.Tests;

/// <summary>Whole battles of the content as the window shows them, without the window.</summary>
[Collection("window")]
public class BattleViewTests
{
    [Fact]
    public void NothingOfABattleStaysWhenItIsLeft()
    {
        using var world = GameWorld.Open();
        BattleScene.Open(new ContentBattleSource(1).Create(1), 1, null, autoPlay: false);
        for (var frame = 0; frame < 30; frame++) world.Step(1 / 30f);
        Assert.NotEmpty(SceneObject.FindAll<KalnGameHud>(inactive: true));
        CampaignGame.Leave();
        Assert.Empty(SceneObject.FindAll<Transform>(inactive: true).Select(left => left.SceneObject.Name));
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
}
