/*
 * Plays the first action of a row until a unit has lost health, and checks that its tile bears the
 * expected ground effect three frames later. StepUntil drives the world both for the start of the
 * battle and for the blow.
 */
using Engine;
using KalnBattle;
using KalnClient;
using KalnMeta;

namespace Kaln.Tests;

/// <summary>Abilities of the content as they are shown.</summary>
public class AbilityLooksTests
{
    const int LongestWait = 300, Blink = 3;

    [Theory]
    [InlineData("DarkDragon", EffectType.Darkness)]
    [InlineData("FrostSpikes", EffectType.Ice)]
    [InlineData("WebChuck", EffectType.SpiderWeb)]
    public void WhatABlowLeavesOnTheGroundComesWithIt(string ability, EffectType ground)
    {
        using var world = GameWorld.Open();
        TestBattleContent content = new(GameContent.Load(Folders.Content));
        var row = AbilityRow.ReadAll(Path.Combine(Folders.Content, "testing", "abilities"), content.FindOwner).Find(it => it.Name == ability)!;
        var view = BattleScene.Open(row.CreateBattle(content), AbilityRow.Seed, speed: 1, autoPlay: false);
        StepUntil(() => view.Runner?.Match.GetState()?.IsMatchRunning() == true && view.GameViews.IsUpToDate);
        new TestBattle(view.Runner!).Run(row.Test.Actions[0]);
        StepUntil(() => Struck() != null);
        for (var frame = 0; frame < Blink; frame++) world.Step(1 / 30f);
        Assert.NotNull(Struck()!.MainTile.GetEffectState(ground));

        UnitView? Struck() => view.GameViews.GetAllUnitViews().FirstOrDefault(unit => unit.Health < unit.InitialHealth);

        // Asks before each step, so a condition already met costs no frame. The assertion fails
        // when frame reaches 301, after 301 steps or about 10 seconds of game time, instead of
        // looping for ever.
        void StepUntil(Func<bool> isThere)
        {
            for (var frame = 0; !isThere(); frame++)
            {
                Assert.InRange(frame, 0, LongestWait);
                world.Step(1 / 30f);
            }
        }
    }
}
