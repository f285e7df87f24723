using Engine;
using KalnClient;
using KalnCore;

namespace Kaln.Tests;

/// <summary>Somebody taps, drags, resizes and goes back at any moment, in any order.</summary>
[Trait("Category", "Slow")]
public class RandomTouchTests
{
    private const int Wild = 1200, Most = 20_000;

    public static TheoryData<int> Seeds => [.. Enumerable.Range(1, 50)];

    [Theory, MemberData(nameof(Seeds))]
    public void NoTouchBlocksABattle(int seed)
    {
        using World world = new(new(540, 960));
        Art.ArtFamilies.Define();
        List<string> faults = [];
        world.Logged += (kind, text, stack) =>
        {
            if (kind is LogKind.Error or LogKind.Exception or LogKind.Assert) faults.Add($"frame {Clock.Frame}: {text}\n{stack}");
        };
        ContentBattleSource battles = new(1);
        var (battle, deployment) = battles.CreateToPlay(seed % battles.Count + 1);
        BattleEndReason? end = null;
        var view = BattleScene.Open(battle, seed, null, autoPlay: false, reason => { end = reason; return true; }, deployment);

        Random dice = new(seed);
        var (held, at) = (false, System.Numerics.Vector2.Zero);
        for (var frame = 0; frame < Wild && end is null; frame++)
        {
            Touch();
            world.Step(1 / 30f);
        }
        if (held) Devices.Simulate(new Finger(0, at, TouchPhase.Ended));
        world.Step(1 / 30f);

        // From here on the computer goes on with whatever is left.
        for (var frame = 0; frame < Most && end is null && faults.Count == 0; frame++)
        {
            if (frame % 60 == 0)
            {
                foreach (var menu in SceneObject.FindAll<BattlePauseMenu>()) menu.OnContinue();
                foreach (var hud in SceneObject.FindAll<UnitDeploymentHud>())
                    // Whoever leaves heroes behind is asked again.
                    for (var tap = 0; tap < 2 && !hud.IsHidden(); tap++) hud.GetInChildren<Button>().First(button => button.SceneObject.Name == "StartBattle").Clicked.Send();
                view.GameViews.SetAutoPlayEnabled(true);
            }
            // Without heroes on the board no battle starts.
            if (SceneObject.FindAll<UnitDeploymentHud>().FirstOrDefault(hud => !hud.IsHidden()) is { } waiting)
            {
                // A hero in the hand takes the place that is touched next. A second tap on the card of whoever stands there takes him back, and some cards may have been swiped out of sight.
                if (frame % 100 == 0 && waiting.GetInChildren<Button>().FirstOrDefault(button =>
                    button.SceneObject.Name.StartsWith("ButtonPortrait", StringComparison.Ordinal) && EventRouter.RaycastAll(button.RectTransform.OnScreen().Center).Count > 0) is { } card)
                    EventRouter.TapAt(card.RectTransform.OnScreen().Center);
                Touch();
            }
            world.Step(1 / 10f);
        }
        Assert.True(faults.Count == 0, string.Join("\n", faults.Take(3)));
        Assert.NotNull(end);

        void Touch()
        {
            if (held)
            {
                if (dice.Next(3) == 0) at += new System.Numerics.Vector2(dice.Next(-60, 60), dice.Next(-60, 60));
                held = dice.Next(3) > 0;
                Devices.Simulate(new Finger(0, at, held ? TouchPhase.Moved : TouchPhase.Ended));
                return;
            }
            switch (dice.Next(200))
            {
                case < 60:
                    at = new(dice.Next((int)Display.Size.X), dice.Next((int)Display.Size.Y));
                    held = true;
                    Devices.Simulate(new Finger(0, at, TouchPhase.Began));
                    break;
                case 60:
                    Devices.Simulate(Key.Escape, true);
                    Devices.Simulate(Key.Escape, false);
                    break;
                case 61:
                    Display.Size = dice.Next(2) == 0 ? new(540, 960) : new(dice.Next(300, 1600), dice.Next(300, 1200));
                    break;
            }
        }
    }
}
