using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace Kaln;

/// <summary>Lets whoever has lost a battle choose how to go on: nobody should be stuck, and nobody thrown out.</summary>
static class AfterDefeat
{
    const int Width = 820, ButtonHeight = 120, Step = 148;

    /// <param name="number">The lost battle.</param>
    /// <param name="train">An easier battle that makes the heroes stronger; none before there is one.</param>
    public static void Show(int number, Action retry, (int Number, Action Fight)? train, Action leave)
    {
        var canvas = Layer("AfterDefeat", 950);
        Shape.New<Image>("Scrim", "scrim", canvas).Stretch().RaycastTarget = true;
        var y = 272;
        var panel = Panel("panel", canvas, Align.MiddleCenter, 0, 0, Width, y + Step * (train is null ? 2 : 3) + 20);
        Text(Words("Title"), "title.center", panel, Align.UpperCenter, 0, -40, Width - 80, 80, Align.MiddleCenter);
        Text(Words(train is null ? "First" : "Advice"), "body.center", panel, Align.UpperCenter, 0, -132, Width - 120, 110, Align.MiddleCenter).Wrap = true;
        Choice("Retry", "button.primary", number, retry);
        if (train is { } easier) Choice("Train", "button.info", easier.Number, easier.Fight);
        Choice("Leave", "button", number, leave);

        void Choice(string name, string style, int battle, Action then)
        {
            var button = At(Shape.New<Button>(name, style, panel), Align.UpperCenter, 0, -y, Width - 160, ButtonHeight);
            button.Text(Words(name).Replace("{[BATTLE]}", battle.ToString(), StringComparison.Ordinal).ToUpperInvariant());
            button.Clicked.Add(() =>
            {
                EngineObject.Destroy(canvas);
                then();
            });
            y += Step;
        }

        static string Words(string name) => Terms.TryGet("UI/AfterDefeat_" + name, out var text) ? text : "";
    }
}
