/*
 * Fills one canvas layer with the interface of a battle, from fixed texts and from the looks and
 * models of the units it is given. Build goes through the areas of the screen and leaves each to a
 * method that makes its panels and keeps no reference to them. The bars beneath the units go on
 * moving afterwards, as a Follow on each reads the place of its model again in every late frame.
 * Player and Roster serve both sides by turning the sign of their horizontal offsets.
 */
using Art;
using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Shows the interface of a battle, made of the theme's styles and generated pictures like the real screens.</summary>
internal static class BattleHud
{
    /// <summary>
    /// Each side needs at least one unit, or First throws. The first two units have to be the
    /// player's own, as units[1] fills the large panel while Roster highlights the second portrait
    /// of the own side. Names and numbers are fixed, so another order changes the portraits but not
    /// the texts.
    /// </summary>
    public static void Build(IReadOnlyList<(SceneObject Model, UnitLook Look, bool Own)> units, Camera camera)
    {
        var canvas = Layer("Hud");
        foreach (var (model, look, own) in units) Bars(canvas, model, camera, own, Palette.Hash(look.UnitId));
        Player(canvas, units.First(u => u.Own).Look, "Aldery", "12 480", true);
        Player(canvas, units.First(u => !u.Own).Look, "Rotfen Host", "13 150", false);
        Turn(canvas);
        // Takes at most seven a side, so the eighth of BattlePage's eight units has bars but no
        // portrait.
        foreach (var side in (bool[])[true, false]) Roster(canvas, [.. units.Where(u => u.Own == side).Take(7).Select(u => u.Look)], side);
        Abilities(canvas);
        Chosen(canvas, units[1].Look);
    }

    private static void Player(SceneObject canvas, UnitLook leader, string name, string power, bool own)
    {
        var (corner, near) = own ? (Align.UpperLeft, Align.MiddleLeft) : (Align.UpperRight, Align.MiddleRight);
        var sign = own ? 1 : -1;
        var panel = Panel(own ? "card.own" : "card.enemy", canvas, corner, 24 * sign, -24, 396, 108);
        Portrait(leader, panel, near, 12 * sign, 0, 80, own ? "frame.own" : "frame.enemy");
        Text(name, "body", panel, near, 112 * sign, 20, 260, 40, own ? Align.MiddleLeft : Align.MiddleRight);
        Text(power, "number", panel, near, (own ? 146 : 112) * sign, -20, 200, 40, own ? Align.MiddleLeft : Align.MiddleRight).Color = Theme.Color("gold");
        Sign("power", "gold", panel, near, (own ? 112 : 232) * sign, -20, 34);
    }

    private static void Turn(SceneObject canvas)
    {
        var shape = Panel("plate.gold", canvas, Align.UpperCenter, 0, -12, 176, 152);
        Text("TURN", "caption.center", shape, Align.MiddleCenter, 0, 36, 160, 30, Align.MiddleCenter);
        Text("4 <size=55%>/ 12</size>", "title.center", shape, Align.MiddleCenter, 0, -14, 160, 70, Align.MiddleCenter);
    }

    private static void Roster(SceneObject canvas, UnitLook[] looks, bool own)
    {
        for (var i = 0; i < looks.Length; i++)
        {
            var x = (26 + i * 70) * (own ? 1 : -1);
            Portrait(looks[i], canvas, own ? Align.UpperLeft : Align.UpperRight, x, -154, 58, own ? i == 1 ? "frame.highlight" : "frame.own" : "frame.enemy");
            // The index spreads the shares without a random source: i = 0 gives 0.35 + 0.11 =
            // 0.46, i = 1 gives 0.83, and i = 2 gives 85 % 60 = 25, so 0.60.
            Bar(canvas, own ? Align.UpperLeft : Align.UpperRight, x, -220, 58, 10, 0.35f + (i * 37 + 11) % 60 / 100f, own ? "bar.fill" : "bar.fill.enemy");
        }
    }

    private static void Bars(SceneObject canvas, SceneObject model, Camera camera, bool own, int hash)
    {
        // Follow writes positions counted from the lower left corner of the screen, so the anchor
        // has to be there. The pivot in the middle of the top edge lets the bars hang centred
        // below that point.
        var bars = Shape.New<RectTransform>("Bars", "", canvas).Place(Align.LowerLeft, 0, 0);
        bars.Pivot = new(0.5f, 1);
        bars.SizeDelta = new(112, 28);
        // Remainders are taken in whole numbers before 100f makes them a share. A hash of 100
        // leaves 1 when divided by three, so it gets a gold bar of 0.3 + 0.30 = 0.60, and a lower
        // bar of 0.4 + 0.14 = 0.54. A hash divisible by three gets no gold bar.
        if (hash % 3 > 0) Bar(bars, Align.UpperCenter, 0, 0, 112, 11, 0.3f + hash % 70 / 100f, "bar.fill.gold");
        Bar(bars, Align.UpperCenter, 0, -12, 112, 15, 0.4f + hash / 7 % 60 / 100f, own ? "bar.fill" : "bar.fill.enemy");
        var follow = bars.SceneObject.Add<Follow>();
        (follow.Model, follow.Camera) = (model.Transform, camera);
    }

    /// <summary>Keeps its object below a unit's feet.</summary>
    [FrameOrder(100)]
    private sealed class Follow : Behaviour
    {
        internal Transform Model = null!;
        internal Camera Camera = null!;

        protected override void OnLateFrame()
        {
            var at = Camera.WorldToScreen(Model.Position + new Vector3(0, 0, -1.6f));
            // The ratio of the widths turns screen pixels into canvas units on both axes: on a
            // display twice as wide as GallerySheet.Screen, pixel 800 becomes 400.
            RectTransform.AnchoredPosition = new Vector2(at.X, at.Y) / (Display.Size.X / GallerySheet.Screen.X);
        }
    }

    private static void Abilities(SceneObject canvas)
    {
        var x = 40f;
        foreach (var (name, chosen, note) in new[] { ("Sword", false, ""), ("Psychic Maelstrom", true, ""), ("Shield Ward", false, "2"), ("Healing Flask", false, "") })
        {
            var size = chosen ? 148 : 108;
            if (chosen) Panel("ring", canvas, Align.LowerLeft, x - 8, 412 - size / 2f - 8, size + 16, size + 16);
            // Half the size is taken from 412 to keep large and small icons centred on one line,
            // at 338 for 148 and 358 for 108. As x grows by each icon's own size and 18, it runs
            // 40, 166, 332, 458.
            var icon = At(Shape.New<Image>(name, "icon", canvas), Align.LowerLeft, x, 412 - size / 2f, size, size);
            icon.Sprite = IconArt.Get("active", name);
            if (note != "")
            {
                icon.Color = new(0.42f, 0.45f, 0.55f);
                Text(note, "title.center", icon, Align.MiddleCenter, 0, 0, size, size, Align.MiddleCenter);
            }
            x += size + 18;
        }
        var panel = Panel("card.ability", canvas, Align.LowerRight, -24, 358, 478, 112);
        Text("PSYCHIC MAELSTROM", "heading", panel, Align.UpperLeft, 22, -12, 436, 50);
        Text("2 hits of 66, ignores all armour", "body", panel, Align.LowerLeft, 22, 12, 440, 36).Color = Theme.Color("violet+45");
    }

    private static void Chosen(SceneObject canvas, UnitLook look)
    {
        var panel = Panel("panel", canvas, Align.LowerCenter, 0, 24, 1032, 296);
        Portrait(look, panel, Align.UpperLeft, 24, -22, 168, "frame.legendary");
        Stars(panel, Align.UpperLeft, 24, -170, 168, 5, 5);
        Text("LV 26", "number.center", panel, Align.LowerLeft, 24, 22, 168, 44, Align.MiddleCenter);
        Text("VERIDAX", "title", panel, Align.UpperLeft, 214, -16, 420, 66);
        Text("Belvora Ordovar", "caption", panel, Align.UpperLeft, 252, -84, 380, 36);
        Sign("shield", "green", panel, Align.UpperLeft, 212, -86, 32);
        (string Sign, string Color, string Text)[] stats = [("heart", "green", "273"), ("armor", "gold", "12"), ("sword", "text", "66"), ("run", "cyan", "3"), ("aim", "enemy", "2"), ("star", "gold", "15%")];
        for (var i = 0; i < stats.Length; i++)
        {
            // Three chips fill a row: i = 4 is in column 1 of row 1, so x = 212 + 138 = 350 and y
            // = 92 - 68 = 24.
            var chip = Panel("well", panel, Align.LowerLeft, 212 + i % 3 * 138, 92 - i / 3 * 68, 130, 60);
            Sign(stats[i].Sign, stats[i].Color, chip, Align.MiddleLeft, 14, 0, 34);
            Text(stats[i].Text, "number", chip, Align.MiddleLeft, 60, 0, 68, 44);
        }
        foreach (var (i, sign) in ((int, string)[])[(0, "eye"), (1, "fast"), (2, "pause")])
        {
            var button = At(Shape.New<Button>(sign, "button", panel), Align.UpperRight, -24 - (2 - i) * 122, -22, 110, 92);
            Sign(sign, i == 0 ? "enemy+20" : "text", button, Align.MiddleCenter, 0, 3, 48);
        }
        At(Shape.New<Button>("End", "button.primary", panel).Text("END TURN"), Align.LowerRight, -24, 24, 354, 124).GetInChildren<TextLabel>()[0].MaxSize = 56;
    }
}
