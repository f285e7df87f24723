/*
 * Lays out a reference of the menus' building blocks on two sheets. Open sends the first to
 * Shared, which places samples of each part by hand beside the name of the method that makes it,
 * and the second to Things, which runs through ThingArt.Names in a grid. The parts themselves come
 * from the static imports, so a change to them shows here without a change to this page.
 */
using Art;
using Engine;
using Engine.Views;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The shared parts of the menus with their names, and pictures of all things.</summary>
internal sealed class PartsPage : GalleryPage
{
    public override string Name => "parts";
    public override int Order => 69;

    public override void Open(GallerySheet sheet)
    {
        sheet.Count = 2;
        sheet.Ground();
        if (sheet.Index == 0) Shared(sheet);
        else Things(sheet);
    }

    private static void Shared(GallerySheet sheet)
    {
        sheet.Caption = "What the menus are made of, with the names of the methods";
        // Samples are placed by hand within this width of 1032. The names fill the first 140
        // units, so samples begin at 150; the three buttons below end at 450, 726 and 1032.
        var body = At(Shape.New<RectTransform>("Parts", "", sheet.Body), Align.UpperCenter, 0, 0, 1032, 1600);
        Say("Act", 0);
        Act("BATTLE", "button.primary", body, Align.UpperLeft, 150, 0, 300, 124, "energy", "green", "6");
        Act("COLLECT", "button.green", body, Align.UpperLeft, 466, 0, 260, 96);
        Act("", "button", body, Align.UpperLeft, 742, 0, 290, 84, "coin", "gold", "12 000");
        Say("Pill, Ribbon", -150);
        Pill("clock", "2d 14h", body, Align.UpperLeft, 150, -160);
        Pill("", "EPIC", body, Align.UpperLeft, 330, -160, "", "pill.epic");
        Ribbon("ONE FREE", "enemy", body, Align.UpperLeft, 480, -146, 250);
        Ribbon("FAIR", "gold", body, Align.UpperLeft, 760, -146, 220);
        Say("Loot, Face", -256);
        // Steps of 132 leave 12 units between things of 120. The last one ends at 798, clear of
        // the face, which begins at 908.
        foreach (var (i, rarity) in new[] { "common", "uncommon", "rare", "epic", "legendary" }.Index()) Loot("book", rarity, $"{i + 1}", body, Align.UpperLeft, 150 + i * 132, -250, 120);
        var face = Face(new("part", Faction.Get("Sarmanites"), Plan.Fighter, Weapon.Hammer, Element.Holy, 26), body, Align.UpperRight, -8, -254, 116, "frame.own");
        Dot(face, "2");
        Tick(face, Align.LowerRight, 10, -8);
        Say("Progress", -410);
        // The filled share and the text are given separately and must be kept in step by hand: 7 /
        // 12 is about 0.58.
        Progress(body, Align.UpperLeft, 150, -414, 420, 0.58f, "7 / 12");
        Progress(body, Align.UpperRight, 0, -414, 420, 0.8f, "8 / 10", "bar.fill.green");
        Say("Poster", -520);
        UnitLook one = new("part 2", Faction.Get("Vethrune"), Plan.Heavy, Weapon.Axe, Element.Psychic, 9), other = new("part 3", Faction.Get("Mirellan"), Plan.Fighter, Weapon.Blade, Element.Steel, 6);
        Poster("OPEN", "2 attacks left", one, "epic", body, Align.UpperLeft, 150, -520, 430, 216, "9h 20m", "2");
        Poster("LOCKED", "From power level 20", other, "", body, Align.UpperRight, 0, -520, 430, 216);
        Say("Light", -810);
        foreach (var (i, kind) in new[] { "spot", "rays" }.Index()) Light("gold/80", body, Align.UpperLeft, 150 + i * 240, -780, 220, 220, kind);
        foreach (var (i, side) in new[] { "down", "left" }.Index()) Shade(side, "cyan", At(Shape.New<RectTransform>(side, "", body), Align.UpperLeft, 640 + i * 200, -810, 180, 150));

        // Writes the name at the left of a row. It wraps, because two names such as "Loot, Face"
        // may not fit the 140 units.
        void Say(string text, float y)
        {
            var name = Text(text, "caption", body, Align.UpperLeft, 0, y - 6, 140, 90);
            (name.Wrap, name.Alignment) = (true, Align.UpperLeft);
        }
    }

    private static void Things(GallerySheet sheet)
    {
        sheet.Caption = "Things that are won, bought and worn";
        var (names, size) = (ThingArt.Names, 188f);
        // Rarity follows the column, not the thing: it only makes all five frames appear in each
        // full row.
        string[] rarities = ["legendary", "epic", "rare", "uncommon", "common"];
        for (var i = 0; i < names.Count; i++)
        {
            // Five to a row, centred on the middle column. For i = 7 the column is 2, so x is 0,
            // and -7 / 5 drops to -1, so y is -280. The division must stay in whole numbers, or
            // the rows would slant.
            var (x, y) = ((i % 5 - 2) * 206f, -i / 5 * 280f);
            Loot(names[i], rarities[i % 5], "", sheet.Body, Align.UpperCenter, x, y, size, 196);
            Text(names[i], "caption.center", sheet.Body, Align.UpperCenter, x, y - 202, 200, 36, Align.MiddleCenter);
        }
    }
}
