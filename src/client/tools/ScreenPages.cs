/*
 * Builds two sample screens for the gallery from figures written in the code: a collection of hero
 * cards and a home screen. Open gets a sheet and places parts at fixed offsets from a corner or
 * edge of their parent, where a negative y leads downward. The cards lie in the sheet's body and
 * come from Card, which picks glow, plate, stars, bar and badge from one tuple. The home screen
 * sets up a stage, a camera and a hero first, then lays its flat parts on a canvas of its own.
 */
using Art;
using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Shows the player's heroes on a well-composed screen of cards.</summary>
internal sealed class CardPage : GalleryPage
{
    public override string Name => "cards";
    public override int Order => 61;

    /// <summary>
    /// Listed from the highest level to the lowest, since Open places them in this order and does
    /// not sort. Rarity ends the name of the tile's style in Card, so it has to be a word with such
    /// a style. A Share of 1 or more marks a hero as ready to ascend.
    /// </summary>
    private static readonly (string Name, string Faction, Plan Plan, int Crest, string Rarity, int Level, int Stars, float Share)[] _heroes =
    [
        ("Neth", "Skorrani", Plan.Heavy, 0, "legendary", 30, 5, 1), ("Marrec", "Sarmanites", Plan.Caster, 12, "legendary", 28, 4, 0.55f), ("Almoric", "Sarmanites", Plan.Fighter, 26, "epic", 25, 4, 1),
        ("Veridax", "BelvoraOrdovar", Plan.Caster, 7, "epic", 24, 4, 0.59f),
        ("Vindrel", "Mirellan", Plan.Fighter, 6, "epic", 22, 3, 0.55f), ("Caldrek", "Nhorvane", Plan.Heavy, 3, "rare", 20, 3, 1), ("Corruskar", "Vethrune", Plan.Heavy, 9, "rare", 19, 3, 0.42f),
        ("Amarielle", "HierantFerranthis", Plan.Scout, 1, "rare", 18, 2, 0.78f),
        ("Ixaleth", "Vharrids", Plan.Fighter, 5, "uncommon", 15, 2, 0.55f), ("Zibb", "Grukks", Plan.Brute, 2, "uncommon", 14, 2, 1), ("Vessant", "Kelvardine", Plan.Fighter, 4, "uncommon", 12, 1, 0.6f),
        ("Pellion", "Aurvane", Plan.Fighter, 8, "common", 9, 1, 0.3f),
    ];

    public override void Open(GallerySheet sheet)
    {
        sheet.Ground();
        // The step of 262 is that of the cards below: 246 for the width and 16 for the gap.
        for (var i = 0; i < 4; i++)
            Resource(sheet.Body, Align.UpperLeft, i * 262, 0, 246, ((string[])["coin", "ticket", "energy", "gem"])[i], ((string[])["gold", "enemy+30", "green", "cyan"])[i],
                ((string[])["184 250", "12", "48/76", "1 320"])[i]);
        // Rows are 340 apart, 324 for a card and 16 for the gap. The remainder gives the column
        // and the integer division the row: i = 6 has column 2 and row 1, so x = 524 and y = -436.
        // The third row ends at -776 - 324 = -1100, so a thirteenth hero would run into the
        // heading at -1122.
        for (var i = 0; i < _heroes.Length; i++) Card(sheet.Body, _heroes[i], i % 4 * 262, -96 - i / 4 * 340);
        Text("NOT YET RECRUITED", "heading", sheet.Body, Align.UpperLeft, 4, -1122, 600, 50).Color = Theme.Color("muted");
        for (var i = 0; i < 4; i++)
        {
            // A level of 0 makes Card leave out the plate and the stars. The shares run from 0.3
            // to 0.9 and stay below 1, so no locked card says ASCEND or has a badge.
            var card = Card(sheet.Body,
                (((string[])["Sylra", "Screamer", "Drevanus", "Quellor"])[i], ((string[])["Sylvarin", "Azvarene", "Gorrumine", "Umbrathi"])[i], i == 1
                    ? Plan.Flyer : Plan.Heavy, i * 3, ((string[])["epic", "rare", "rare", "uncommon"])[i], 0, 0, 0.3f + i * 0.2f), i * 262, -1184);
            // Added after Card has returned, so that the shade and the locks come after the card's
            // own parts and cover them.
            Shape.New<Image>("Shade", "scrim", card).Stretch(4, 4, 4, 4).Color = Theme.Color("night/55");
            // The dark lock of 92 leaves a rim of 7 around the light one of 78, so it has to come
            // first.
            Sign("lock", "ink", card, Align.MiddleCenter, 0, 26, 92);
            Sign("lock", "text", card, Align.MiddleCenter, 0, 26, 78);
        }
    }

    /// <summary>
    /// Builds a card from its upper left corner and returns the tile, so that the caller can lay
    /// more on it.
    /// </summary>
    private static Image Card(EngineObject parent, (string Name, string Faction, Plan Plan, int Crest, string Rarity, int Level, int Stars, float Share) h, float x, float y)
    {
        // The glow reaches 9 beyond the tile on each side, hence 246 + 18 = 264 and 324 + 18 =
        // 342, and it is made before the tile to lie beneath it.
        if (h.Rarity == "legendary") Panel("glow", parent, Align.UpperLeft, x - 9, y + 9, 264, 342);
        var (card, ready) = (Panel($"tile.{h.Rarity}", parent, Align.UpperLeft, x, y, 246, 324), h.Share >= 1);
        var look = new UnitLook($"card {h.Name}", Faction.Get(h.Faction), h.Plan, Weapon.Blade, Element.Steel, h.Crest);
        var face = At(Shape.New<Image>("Face", "icon", card), Align.UpperCenter, 0, -5, 236, 222);
        (face.Sprite, face.KeepAspect) = (PortraitArt.Get(look, 256), false);
        if (h.Level > 0)
        {
            var level = Panel("plate", card, Align.UpperRight, -4, -2, 76, 68);
            Text($"{h.Level}", "number.center", level, Align.MiddleCenter, 0, 0, 70, 50, Align.MiddleCenter);
            Pieces.Stars(card, Align.UpperCenter, 0, -190, 180, h.Stars, 5);
        }
        Text(h.Name, "body.center", card, Align.LowerCenter, 0, 50, 236, 40, Align.MiddleCenter);
        Bar(card, Align.LowerCenter, 0, 14, 216, 34, h.Share, ready ? "bar.fill.green" : "bar.fill");
        // The cast cuts off the fraction: a share of 0.55 gives 71.5 and shows 71/130. The outline
        // keeps the note readable where it crosses the end of the fill.
        var note = Text(ready ? "ASCEND" : $"{(int)(h.Share * 130)}/130", "number.center", card, Align.LowerCenter, 0, 12, 216, 38, Align.MiddleCenter);
        (note.OutlineColor, note.OutlineWidth) = (Theme.Color("ink"), 3);
        if (ready) Badge(card, "1");
        return card;
    }
}

/// <summary>Shows the first screen: a hero on a stage, and ways to all other pages.</summary>
internal sealed class HomePage : GalleryPage
{
    public override string Name => "home";
    public override int Order => 62;

    public override void Open(GallerySheet sheet)
    {
        StageArt.Evening();
        StageArt.Hall();
        StageArt.Podium(Palette.Cyan);
        RenderSettings.Ambient = new(0.42f, 0.50f, 0.86f);
        var camera = new SceneObject("Camera") { Tag = "MainCamera" }.Add<Camera>();
        (camera.FieldOfView, camera.Near, camera.Far) = (33, 1, 100);
        camera.Transform.Position = new(0, 3.3f, -18.2f);
        // LookAt works from where the camera stands, so the position is set before it. The view
        // falls by 2.68 over a distance of 18.2, about 8 degrees.
        camera.Transform.LookAt(new(0, 0.62f, 0));
        // The camera stands at negative z, and the model is turned by a half circle and 16 degrees
        // more.
        UnitArt.LargeModel(new UnitLook("home", Faction.Get("Sarmanites"), Plan.Fighter, Weapon.Hammer, Element.Holy, 26)).Transform.LocalAngles = new(0, 196, 0);
        sheet.Bare = true;

        var canvas = Layer("Home");
        for (var i = 0; i < 4; i++)
            Resource(canvas, Align.UpperLeft, 24 + i * 262, -24, 246, ((string[])["coin", "ticket", "energy", "gem"])[i], ((string[])["gold", "enemy+30", "green", "cyan"])[i],
                ((string[])["184 250", "12", "48/76", "1 320"])[i]);
        var player = Panel("card", canvas, Align.UpperLeft, 24, -112, 470, 128);
        // Has the same values as the look of the large model, so that the portrait shows the hero
        // on the stage. Change both together.
        Pieces.Portrait(new UnitLook("home", Faction.Get("Sarmanites"), Plan.Fighter, Weapon.Hammer, Element.Holy, 26), player, Align.MiddleLeft, 14, 0, 100, "frame.highlight");
        Text("Aldery", "body", player, Align.UpperLeft, 134, -14, 220, 40);
        Sign("power", "gold", player, Align.UpperLeft, 132, -54, 34);
        Text("12 480", "number", player, Align.UpperLeft, 168, -50, 180, 44).Color = Theme.Color("gold");
        Bar(player, Align.LowerLeft, 134, 12, 208, 16, 0.64f, "bar.fill");
        var level = Panel("plate", player, Align.MiddleRight, -10, 0, 104, 92);
        Text("17", "title.center", level, Align.MiddleCenter, 0, -4, 90, 70, Align.MiddleCenter);
        var rank = Panel("card", canvas, Align.UpperRight, -24, -112, 300, 128);
        Sign("trophy", "gold", rank, Align.MiddleLeft, 20, 0, 76);
        Text("GOLD II", "heading", rank, Align.UpperLeft, 116, -20, 170, 50).Color = Theme.Color("gold");
        Text("Rank 214", "caption", rank, Align.LowerLeft, 116, 20, 170, 36);

        foreach (var (i, sign, text, count) in ((int, string, string, string)[])[(0, "quest", "Quests", "3"), (1, "medal", "Battle pass", "5"), (2, "crown", "Achievements", ""), (3, "chart", "Ranking", ""),
            (4, "mail", "Inbox", "2"), (5, "box", "Inventory", ""), (6, "news", "News", "1"), (7, "settings", "Settings", "")])
        {
            // The first four go down the left edge and the others down the right one, with
            // mirrored x. Entry 5 stands on the right in row 1, at y = -290 - 168 = -458.
            var left = i < 4;
            var button = At(Shape.New<Button>(text, "button", canvas), left ? Align.UpperLeft : Align.UpperRight, left ? 24 : -24, -290 - i % 4 * 168, 122, 108);
            Sign(sign, count == "" ? "cyan+45" : "gold", button, Align.MiddleCenter, 0, 3, 64);
            // The label hangs 40 below its button, within the 60 that the step of 168 leaves
            // between buttons of 108.
            var label = Text(text, "caption.center", button, Align.LowerCenter, 0, -40, 200, 34, Align.MiddleCenter);
            (label.Color, label.OutlineColor, label.OutlineWidth) = (Theme.Color("text"), Theme.Color("ink"), 3);
            if (count != "") Badge(button, count);
        }

        var name = Text("ALMORIC", "display", canvas, Align.LowerCenter, 0, 566, 900, 110, Align.MiddleCenter);
        name.OutlineWidth = 5;
        Pieces.Stars(canvas, Align.LowerCenter, 0, 528, 240, 7, 7);
        foreach (var (x, title, below, time, style, faction) in ((float, string, string, string, string, string)[])[(24, "LEGENDARY EVENT", "Overlord of Dust", "2d 14h", "legendary", "Skorrani"),
            (548, "GUILD BOSS", "The Plague Host", "9h 20m", "epic", "Vethrune")])
        {
            // The second offer begins at 548, as the first ends at 24 + 508 = 532 and a gap of 16
            // follows.
            var offer = Panel($"tile.{style}", canvas, Align.LowerLeft, x, 212, 508, 288);
            // Its top is at 5 + 316 = 321, so the hero rises 33 above the tile of 288.
            var hero = At(Shape.New<Image>("Hero", "icon", offer), Align.LowerRight, -2, 5, 316, 316);
            hero.Sprite = PortraitArt.Get(new UnitLook($"offer {faction}", Faction.Get(faction), Plan.Heavy, Weapon.Axe, Element.Steel, 0), 256, clear: true);
            var clock = Panel("well", offer, Align.UpperLeft, 16, -16, 160, 48);
            Sign("clock", "gold", clock, Align.MiddleLeft, 10, 0, 32);
            Text(time, "body", clock, Align.MiddleLeft, 50, 0, 110, 40);
            // Both texts may reach from 20 to 490, while the hero's picture begins at 508 - 2 -
            // 316 = 190, so they need an outline to stand out from it.
            foreach (var label in new[] { Text(title, "heading", offer, Align.LowerLeft, 20, 54, 470, 52), Text(below, "body", offer, Align.LowerLeft, 20, 16, 470, 40) })
                (label.OutlineColor, label.OutlineWidth) = (Theme.Color("ink"), 3);
        }

        var bar = Panel("bar.bottom", canvas, Align.LowerCenter, 0, 0, GallerySheet.Screen.X, 180);
        bar.Sprite = Sprite.White;
        for (var i = 0; i < 5; i++)
        {
            var (chosen, sign, text) = (i == 4, ((string[])["store", "people", "sword", "flag", "home"])[i], ((string[])["SHOP", "HEROES", "BATTLE", "GUILD", "HOME"])[i]);
            // Counting from the middle tab, the offsets run from -428 to 428. The chosen tab
            // stands 24 above the bar of 180, while the others end at 176 - 14 = 162, below its
            // edge.
            var tab = At(Shape.New<Button>(text, chosen ? "button.info" : "button.tab", bar), Align.LowerCenter, (i - 2) * 214, chosen ? 0 : -14, 206, chosen ? 204 : 176);
            Sign(sign, chosen ? "white" : "muted", tab, Align.UpperCenter, 0, -24, 72);
            Text(text, "heading.center", tab, Align.LowerCenter, 0, chosen ? 20 : 26, 200, 50, Align.MiddleCenter).Color = Theme.Color(chosen ? "white" : "muted");
            if (i is 0 or 1 or 3) Badge(tab, $"{i + 1}");
        }
    }
}
