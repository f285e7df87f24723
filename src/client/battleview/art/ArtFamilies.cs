/*
 * Ties name prefixes to the code that makes the matching asset, so that a name such as
 * "tile:Desert/Shrub" ends up in TileArt. Define has to run before such names are asked for; its
 * lambdas take a name apart with Split, Board or Variant and pass the pieces on. Some families
 * also register how to forget or prepare an asset, and these must read the name just as the maker
 * does. Tile and Land add view components to the models they get.
 */
using Engine;

namespace Art;

/// <summary>Registers the generated art, so that it can be loaded by name like other assets.</summary>
public static class ArtFamilies
{
    /// <summary>
    /// One tinted copy of the mark material, shared by the tiles that Tile completes.
    /// </summary>
    private static readonly Material _targets = BoardSetup.Tinted(Palette.Enemy);

    /// <summary>"sound:tap", "icon:active/HolyBolt", "portrait:UnitId", "unit:UnitId", "tile:Desert/Shrub", "vignette:desert/7x9/0", "effect:burst/Fire", or with size and seconds "effect:burst/Fire/2/0.5".</summary>
    public static void Define()
    {
        Recipes.Family("sound:", SoundArt.Get);
        Recipes.Family("icon:", name => Split(name) is var (kind, of) ? IconArt.Get(kind, of) : null);
        Recipes.Family("portrait:", name => UnitArt.Portrait(name, 256));
        Recipes.Family("unit:", name => UnitArt.Model(UnitArt.Look(name)), UnitArt.Forget);
        Recipes.Family("tile:", name => Split(name) is var (theme, id) ? Tile(theme, id) : null, name =>
        {
            var (theme, id) = Split(name);
            var (plain, style, variation) = Variant(id);
            TileArt.Forget(theme, plain, style, variation);
        }, name =>
        {
            var (theme, id) = Split(name);
            var (plain, style, variation) = Variant(id);
            TileArt.Prepare(theme, plain, style, variation);
        });
        Recipes.Family("board:", BoardSetup.Make, prepare: BoardSetup.Prepare);
        Recipes.Family("vignette:", name => Board(name) is var (theme, board, variant) ? Land(theme, board, variant) : null, prepare: name =>
        {
            if (Board(name) is var (theme, board, variant)) TileArt.PrepareSurroundings(theme, board, variant);
        });
        // Needs exactly three pieces before the "#" and otherwise gives null. An unknown element
        // or an unreadable size throws, unlike in "effect:" below.
        Recipes.Family("lasting:", name => name.Split('#')[0].Split('/') is [var kind, var element, var size]
            ? EffectArt.MakeLasting(kind, Enum.Parse<Element>(element), float.Parse(size, System.Globalization.CultureInfo.InvariantCulture)) : null);
        Recipes.Family("effect:", name =>
        {
            // The text behind the "#" only makes templates different and says nothing about the effect.
            var parts = name.Split('#')[0].Split('/');
            // A missing or unreadable piece falls back: "burst/Fire" gets size 1 and 0.6 seconds,
            // "burst/Fire/2/0.5" gets 2 and 0.5.
            float Number(int i, float or) => parts.Length > i && float.TryParse(parts[i], System.Globalization.CultureInfo.InvariantCulture, out var n) ? n : or;
            return EffectArt.Get(parts[0], parts.Length > 1 && Enum.TryParse<Element>(parts[1], true, out var element) ? element : Element.Steel, Number(2, 1), Number(3, 0.6f));
        });
    }

    /// <summary>The ID is a kind of tile such as "Shrub", or has a style and a variation like "Hex_S1_Shrub_02".</summary>
    private static SceneObject Tile(string theme, string id)
    {
        var (plain, style, variation) = Variant(id);
        var tile = TileArt.Get(theme, plain, style, variation);
        // Variant hands a plain kind such as "Shrub" back unchanged, and it stays a bare model. A
        // full ID goes on to get the marks and tags of a board tile.
        if (plain == id) return tile;
        var marks = tile.Add<KalnClient.TileViewDefinition>();
        marks.AvailableMove = marks.PlayerUnitSelected = Materials.Mark;
        marks.Target = marks.EnemyUnitSelected = _targets;
        marks.TileLockedIndicatorPrefab = Recipes.Get<SceneObject>("", "board:Lock");
        foreach (var part in tile.Transform)
            part.SceneObject.Tag = part.SceneObject.Name switch
            {
                "Ground" => KalnClient.KalnBoardView.GroundTag, "Water" => KalnClient.KalnBoardView.WaterTag, _ => KalnClient.KalnBoardView.StaticTag,
            };
        return tile;
    }

    private static (string Id, int Style, int Variation) Variant(string id)
    {
        if (!id.StartsWith("Hex_S", StringComparison.Ordinal)) return (id, 0, 0);
        // In "Hex_S1_Shrub_02" these are 6 and 12, which gives "Shrub", style 1 and variation 1,
        // since names count variations from 1 and the code from 0.
        var (first, last) = (id.IndexOf('_', 5), id.LastIndexOf('_'));
        return (id[(first + 1)..last], int.Parse(id[5..first]), int.Parse(id[(last + 1)..]) - 1);
    }

    /// <summary>
    /// Both separators split at once: "desert/7x9/0" gives four pieces and a width of 7 * 3 + 1 =
    /// 22. A theme with a small "x" in it would give more pieces and so null.
    /// </summary>
    private static (string Theme, Vector2 Size, int Variant)? Board(string name) =>
        name.Split('/', 'x') is [var theme, var width, var height, var variant] ? (theme, new(int.Parse(width) * 3 + 1, int.Parse(height) * TileArt.Row + 1), int.Parse(variant)) : null;

    private static SceneObject Land(string theme, Vector2 board, int variant)
    {
        var land = TileArt.Surroundings(theme, board, variant);
        foreach (var position in new[] { KalnBattle.MachineOfWarPosition.Bottom, KalnBattle.MachineOfWarPosition.Top })
            land.Transform.Find($"MachineOfWar_{position}")!.SceneObject.Add<KalnClient.MachineOfWarPositioning>().position = position;
        return land;
    }

    /// <summary>
    /// The first slash decides, so later ones stay in the second piece. Without a slash the first
    /// piece is empty.
    /// </summary>
    private static (string, string) Split(string name) => name.IndexOf('/') is >= 0 and var at ? (name[..at], name[(at + 1)..]) : ("", name);
}
