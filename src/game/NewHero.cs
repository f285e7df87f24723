/*
 * Builds a layer from code that shows one hero's portrait, name, title and description, with a
 * single button to leave it. Show returns at once; the layer stays until that button is clicked,
 * which destroys it and only then calls the caller's continuation.
 */
using Art;
using Engine;
using Engine.Views;
using KalnClient;
using static KalnClient.Pieces;

namespace Kaln;

/// <summary>Introduces a hero who joined the player.</summary>
static class NewHero
{
    const int Width = 920, Face = 520;

    /// <param name="then">When the player has seen enough.</param>
    public static void Show(string unitId, Action then)
    {
        var canvas = Layer("NewHero", 950);
        // Covers the whole layer and catches taps, so that those beside the panel don't reach what
        // lies behind.
        Shape.New<Image>("Scrim", "scrim", canvas).Stretch().RaycastTarget = true;
        var panel = Panel("panel", canvas, Align.MiddleCenter, 0, 0, Width, 1260);
        Line("UI/NewHero_Title", "heading.center", -34, 60).Color = Theme.Color("muted+20");
        var face = At(Shape.New<Image>("Portrait", "icon", panel), Align.UpperCenter, 0, -120, Face, Face);
        face.Sprite = UnitArt.Portrait(unitId, Face);
        Shape.New<Image>("Frame", "frame.highlight", face).Stretch(-6, -6, -6, -6);
        // The portrait ends 120 + 520 = 640 below the panel's top, so 664 leaves a gap of 24. A
        // larger Face has to push this line and those below it down.
        Line($"Units/{unitId}_Name", "display", -664, 118).Color = Theme.Color("gold");
        Line($"Units/{unitId}_Title", "heading.center", -782, 56);
        Line($"Units/{unitId}_Description", "body.center", -858, 110).Wrap = true;
        var next = At(Shape.New<Button>("Continue", "button.primary", panel), Align.LowerCenter, 0, 44, 480, 120);
        next.Text(Terms.TryGet("UI/BattleEndScreen_Continue", out var words) ? words.ToUpperInvariant() : "");
        next.Clicked.Add(() =>
        {
            EngineObject.Destroy(canvas);
            then();
        });
        SoundPlayer.Instance?.OnHeroLevelUp();

        TextLabel Line(string term, string style, float y, float height) =>
            Text(Terms.TryGet(term, out var text) ? text : "", style, panel, Align.UpperCenter, 0, y, Width - 80, height, Align.MiddleCenter);
    }
}
