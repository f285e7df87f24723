using Engine;
using KalnBattle;
using KalnClient;
using KalnCore;

namespace Kaln.Tests;

/// <summary>Whole battles of the content as the window shows them, without the window.</summary>
[Collection("window")]
public class BattleViewTests
{
    const int MaxFrames = 60_000;

    [Fact]
    public void NothingOfABattleStaysWhenItIsLeft()
    {
        using var world = new World(new(540, 960));
        Art.ArtFamilies.Define();
        BattleScene.Open(new ContentBattleSource(1).Create(1), 1, null, autoPlay: false);
        for (var frame = 0; frame < 30; frame++) world.Step(1 / 30f);
        Assert.NotEmpty(SceneObject.FindAll<KalnGameHud>(inactive: true));
        CampaignGame.Leave();
        Assert.Empty(SceneObject.FindAll<Transform>(inactive: true).Select(left => left.SceneObject.Name));
    }

    [Theory]
    [InlineData(1, BattleSpeed.Normal)]
    [InlineData(2, BattleSpeed.Faster)]
    [InlineData(3, BattleSpeed.Fastest)]
    [InlineData(4, BattleSpeed.Fastest)]
    public void WhatIsSeenChangesNothing(int seed, BattleSpeed speed)
    {
        var source = new ContentBattleSource(1);
        var unseen = HeadlessBattle.Play(source, seed, verify: false);
        Assert.Null(unseen.Failure);

        using var world = new World(new(540, 960));
        Art.ArtFamilies.Define();
        List<string> faults = [];
        world.Logged += (kind, text, stack) =>
        {
            if (kind is LogKind.Error or LogKind.Exception or LogKind.Assert) faults.Add(text + "\n" + stack);
        };
        BattleEndReason? end = null;
        var view = BattleScene.Open(source.Create(seed), seed, Settings.GetGameSpeed(speed), autoPlay: false, onFinished: reason =>
        {
            end = reason;
            return true;
        });
        for (var frame = 0; end is null && frame < MaxFrames; frame++) world.Step(1 / 30f);

        Assert.Empty(faults);
        Assert.NotNull(end);
        Assert.Equal(unseen.Hash, HeadlessBattle.HashOf(view.Runner.GetRecordedReplay()!));
        var alive = view.Runner.Match.GetState().GetPool(EntityPool.AliveUnits);
        Assert.Equal(alive.Select(unit => unit.Id).Order(), view.GameViews.GetAllUnitViews().Where(unit => !unit.IsDead()).Select(unit => unit.Id).Order());
        foreach (var unit in alive)
        {
            var shown = view.GameViews.GetUnitView(unit.Id);
            Assert.Equal(unit.GetStat(StatType.Health, StatPart.Current), shown.Health);
            Assert.Equal(unit.GetTileIds(view.Runner.Match.GetState()), shown.Tiles.Select(tile => tile.Id));
            var effects = view.Runner.Match.GetState().GetAllWith<EffectComponent>()
                .Where(effect => effect.GetComponent<EffectComponent>() is var it && it.AppliedTargetIds.Contains(unit.Id) && !StaticBattleRules.Effect.IsInvisible(it.EffectType));
            Assert.Equal(effects.Select(effect => effect.Id).Order(), shown.Effects.Keys.Order());
        }
    }
}
