/*
 * Builds the prefabs and board descriptions of a battle view out of generated meshes, materials
 * and clips. Look turns a battle's board configuration into a KalnBoardType that merely names its
 * painted ground and its air, and Surround then adapts that result to one battle. Names with
 * "board:" in front, from there or from Fill, come back to Make through the family that
 * ArtFamilies registers, and Make picks the builder. Many builders share the mark material, and
 * the tile marks also share lazily made meshes, so changing such a shared object in place shows
 * wherever it is used.
 */
using Engine;
using KalnBattle;
using KalnClient;
using KalnClient.Boards;

namespace Art;

/// <summary>Generated templates for everything that lies on a board, and looks for the boards that have none of their own.</summary>
public static class BoardSetup
{
    /// <summary>The number of ways in which things can stand around a board.</summary>
    internal const int Arrangements = 1000;

    /// <summary>Returns the arrangement around a battle's board. Battles that are numbered one after the other have neighbouring numbers, so that their places differ.</summary>
    internal static int ArrangementOf(string battleId)
    {
        // What is left after cutting the digits off the end is the series: "C1_12" gives "C1_" and
        // the number 12.
        var name = battleId.AsSpan().TrimEnd("0123456789");
        // The series picks a start in steps of 20 and the number is added to it: a start of 140
        // gives 152 for battle 12 and 153 for battle 13. The last remainder wraps sums such as 980
        // + 99 back into the range. An ID without digits at its end, or with more than an int can
        // hold, is hashed as a whole.
        return int.TryParse(battleId.AsSpan(name.Length), out var number) ? (Palette.Hash(name.ToString()) % 50 * 20 + number % 100) % Arrangements : Palette.Hash(battleId) % Arrangements;
    }

    /// <summary>Puts a board where a battle takes place: battles on the same board have other things around them, and some on it. A stream runs on into the sea.</summary>
    internal static void Surround(KalnBoardType look, string battleId)
    {
        // Has to be read before the next line overwrites it, because the name of the painted
        // ground still contains the old number.
        var former = look.VignetteVariant;
        look.VignetteVariant = ArrangementOf(battleId);
        foreach (var painted in look.ObjectsToInstantiate ?? [])
            if (painted.AssetName.StartsWith($"board:{Paint}", StringComparison.Ordinal)) painted.AssetName = painted.AssetName.Replace($"@{former}/", $"@{look.VignetteVariant}/", StringComparison.Ordinal);
        // The tiles are changed in place and depend on the new arrangement, so this must follow
        // the assignment above. Water and bridges depend on whether the surroundings are walled,
        // rocks on the arrangement itself.
        foreach (var tile in look.VisualTiles.SelectMany(column => column.Tile))
            if (tile.Configuration.TileId is "Water" or "Bridge") tile.Variation = TileArt.Surrounded(tile.Variation, SurroundingsArt.IsWalled(look.VignetteVariant));
            else if (tile.Configuration.TileId == "Rock") tile.Variation = TileArt.Furnished(tile.Variation, look.VignetteVariant);
    }

    /// <summary>
    /// Make and Prepare cut these prefixes off and Look writes them, so both sides have to use the
    /// same constants.
    /// </summary>
    private const string Selection = "TileSelection", Air = "Air/", Paint = "Paint/";

    /// <summary>The boards with rain, or with whatever a storm brings in their land.</summary>
    private static readonly string[] _stormy = ["C5_05", "C1_08_Arctic", "C1_10_Desert", "C1_11_Mars"];
    /// <summary>
    /// Made when the tile marks are first built and then kept, as the overlays refer to these very
    /// meshes.
    /// </summary>
    private static readonly Lazy<Mesh[]> _range = new(() => MarkArt.RangeParts("Move")), _rangeOnSnow = new(() => MarkArt.RangeParts("Move", isOnSnow: true)), _reach = new(() => MarkArt.BorderParts("Danger")), _reachBelowUnits = new(() => MarkArt.BorderParts("Danger", isFilled: false));
    private static readonly Lazy<Mesh> _reachAroundHero = new(() => MarkArt.Rim("Danger"));

    /// <summary>Generates the templates that the configuration still lacks. Those from a catalogue are kept.</summary>
    public static void Fill(KalnVisualConfiguration visuals, GameViewSetup setup)
    {
        // Each assignment fills a field only if it is null, so calling this again changes nothing
        // that is already set. A template that can't be found leaves its field null.
        visuals.MaterialProjection ??= Materials.Ground;
        visuals.HexTileColliderPrefab ??= Get<SceneObject>("HexCollider");
        visuals.BattleFootprintPrefab ??= Get<SceneObject>("Steps");
        visuals.BattleWingFootprintPrefab ??= Get<SceneObject>("Wings");
        visuals.NeutralTerritoryEffectPrefab ??= Get<SceneObject>("Territory/Selected");
        visuals.PlayerTerritoryEffectPrefab ??= Get<SceneObject>("Territory/Own");
        visuals.EnemyTerritoryEffectPrefab ??= Get<SceneObject>("Territory/Enemy");
        // The field holds a component, not the object, so the template is looked up first and its
        // component taken from it.
        visuals.MachinePlatformPrefab ??= Get<SceneObject>("MachinePlatform")?.Get<MachinePlatformViewDefinition>();
        visuals.ConfirmationCheckmarkPrefab ??= Get<SceneObject>("Checkmark")?.Get<ConfirmationCheckmarkView>();
        setup.kalnTileSelectionVisualization ??= Get<SceneObject>("TileSelection")?.Get<TileSelectionVisualization>();
        setup.kalnUnitSelectionVisualization ??= Get<SceneObject>("UnitSelection")?.Get<UnitSelectionVisualization>();
        setup.UnitSpotlightPrefab ??= Get<SceneObject>("Spotlight")?.Get<UnitSpotlight>();
        visuals.BlockedAttackParticle ??= Effect("ward/Steel/0.75/0.5");
        setup.hitEffect ??= Effect("burst/Steel/0.7/0.4");
        setup.healingEffect ??= Effect("bless/Nature");
        setup.repairEffect ??= Effect("bless/Energy");
        setup.defaultOverkillEffect ??= Effect("crash/Blood/1.15");
        setup.defaultOverkillSound ??= new() { wwiseEvent = "critSFX" };
        // An empty list is filled as a whole, while one with any entry is left as it is. Factions
        // with blood inside get no entry, because the default effect above is already the one for
        // blood.
        if (setup.customOverkillEffects.Count == 0)
            setup.customOverkillEffects =
                [.. from faction in Faction.All where faction.Inside != Element.Blood select new FactionOverkill { FactionId = faction.Id, OverkillEffect = Effect($"crash/{faction.Inside}/1.15") }];
        visuals.FlashVignettePrefab ??= Get<SceneObject>("FlashVignette");
        visuals.HexDebugInfo ??= Get<SceneObject>("DebugInfo");
        visuals.SomeoneCapturedTerritorySoundEvent ??= new() { wwiseEvent = "victoryPointGainedStar" };
        // The second effect is for units that come back because time is turned back.
        if (setup.reviveEffects.Length == 0 && Effect("warp/Holy") is { } revival) setup.reviveEffects = [revival, Effect("warp/Psychic") ?? revival];
        while (visuals._themeSpecificVisualConfigurations.Count <= (int)Theme.mars) visuals._themeSpecificVisualConfigurations.Add(new());

        // The empty first argument and the prefix lead to the "board:" family, whose maker is
        // Make, so the names used above have to be among its cases.
        static T? Get<T>(string name) where T : EngineObject => Recipes.Get<T>("", "board:" + name);
        static SceneObject? Effect(string name) => Recipes.Get<SceneObject>("", "effect:" + name);
    }

    /// <summary>The mark of a place where a unit, or a machine, can be deployed.</summary>
    public static SpawnPointViewDefinition? SpawnPoint(bool ofMachine) =>
        Recipes.Get<SceneObject>("", ofMachine ? "board:MachineSpawnPoint" : "board:SpawnPoint")?.Get<SpawnPointViewDefinition>();

    /// <summary>The templates by name.</summary>
    internal static SceneObject? Make(string name) => name switch
    {
        "HexCollider" => Collider(),
        "Steps" => Steps(),
        "Wings" => Wings(),
        "Lock" => Lock(),
        "Checkmark" => Checkmark(),
        "MachinePlatform" => MachinePlatform(),
        Selection => TileMarks(),
        "UnitSelection" => UnitMarks(),
        "SpawnPoint" => SpawnMark(1),
        "MachineSpawnPoint" => SpawnMark(1.4f),
        "FlashVignette" => RurevaVoDazazer_FlashVignette.Make(),
        "DebugInfo" => HexDebugInfo.Make(),
        "Ice" => Ice(),
        "Spotlight" => Spotlight(),
        _ when name.StartsWith(Air, StringComparison.Ordinal) => AirArt.Make(name[Air.Length..]),
        _ when name.StartsWith(Paint, StringComparison.Ordinal) => BoardGroundArt.Make(name[Paint.Length..]),
        _ when name.StartsWith("Hint/", StringComparison.Ordinal) => TileHint.Make(name["Hint/".Length..]),
        _ => name.StartsWith("Territory/", StringComparison.Ordinal) ? MarkArt.Claim(name["Territory/".Length..]) : null,
    };

    /// <summary>
    /// Does work ahead for the two costly kinds of names and nothing for the others. The part
    /// behind the prefix is the same that Make passes on.
    /// </summary>
    internal static void Prepare(string name)
    {
        if (name.StartsWith(Paint, StringComparison.Ordinal)) BoardGroundArt.Prepare(name[Paint.Length..]);
        // For "Air/Desert/Storm" this prepares "desert": storm and siege play no part, and the
        // theme is wanted in small letters.
        if (name.StartsWith(Air, StringComparison.Ordinal)) SceneryArt.Prepare(name[Air.Length..].Split('/')[0].ToLowerInvariant());
    }

    /// <summary>The looks of all types of tiles.</summary>
    public static IEnumerable<KalnVisualTileConfiguration> Tiles(IEnumerable<TileConfiguration> tiles)
    {
        // The looks are made while the caller enumerates, so going through the result twice gives
        // new objects each time.
        foreach (var tile in tiles)
            yield return new()
            {
                Name = tile.Id ?? "", Configuration = tile,
                AddOns = tile.Id == "BrokenIce" ? [new() { Type = TileAddOnType.BrokenIce, Prefab = Recipes.Get<SceneObject>("", "board:Ice") }] : [],
            };
    }

    /// <summary>
    /// The look of a board, made from the battle's configuration, with one more column of land before and behind it. The battle shifts its even columns by half a row and the view its odd ones, so the first column of the battle is the second one here.
    /// </summary>
    public static KalnBoardType Look(BattleConfigBoardConfiguration board, Theme theme)
    {
        // The seed comes from the ID alone, so a board looks the same each time it is made. Boards
        // without an ID share the seed of the empty string.
        var seed = Palette.Hash(board.Id ?? "");
        var dice = new Random(seed);
        // One string for each column, with one character for each row: a level tile at elevation 2
        // writes "2", and one at 12 is clamped to "9". Rocks, low walls on the ground and tiles
        // that aren't level have characters of their own.
        string[] plan = [.. board.Tiles.Select(column => string.Concat(column.Tile.Select(Level)))];
        // Holds the places with the second kind of ground, counted in columns of the view, which
        // is why the lookups below add 1 to the battle's column.
        var second = BoardGroundArt.Second(seed, plan);
        // The strip of land at either edge. Its tiles are marked as deleted and aren't playable,
        // but they still fill the full height, so that the grid stays rectangular.
        BoardTilesVisualConfiguration Land() => new() { Tile = [.. Enumerable.Range(0, board.Height).Select(_ => new BoardTileVisualConfiguration { IsDeleted = true, Configuration = new() { TileId = "Grass" } })] };
        // A number from 0 to 7 is drawn for every tile, even where VariationOf ignores it. Drawing
        // only when needed would shift the sequence, so that changing one tile would alter the
        // variations of those after it.
        BoardTilesVisualConfiguration Column(int column) => new()
        {
            Tile = [.. Enumerable.Range(0, board.Height).Select(row => new BoardTileVisualConfiguration
            {
                IsPlayable = true, LogicalColumn = column, LogicalRow = row, Style = second.Contains((column + 1, row)) ? TileArt.SecondGround : TileArt.FirstGround, Variation = VariationOf(column, row, dice.Next(8)), Configuration = board.Tiles[column].Tile[row],
            })],
        };
        // Tiles that join up, such as parts of one shape, look at the types of their neighbours;
        // arranged ones depend on their place and ground; the rest take the drawn number.
        // Neighbour counts in columns of the view, so 1 is added on the way in and taken off again
        // before IdAt.
        int VariationOf(int column, int row, int drawn) => IdAt(column, row) is not { } id ? drawn
            : TileArt.Forms(id) ? TileArt.Joined(id, edge => MarkArt.Neighbour(column + 1, row, edge) is var next ? IdAt(next.Column - 1, next.Row) : null)
            : TileArt.IsArranged(id) ? TileArt.Arranged(column + 1, row, second.Contains((column + 1, row)) ? TileArt.SecondGround : TileArt.FirstGround) : drawn;
        // What is level and dry is painted, at its height.
        char Level(BoardTileConfiguration tile) => tile.TileId == "Rock" ? BoardGroundArt.Rocks : tile is { TileId: "LightCover", Elevation: 0 } ? BoardGroundArt.Wall : TileArt.IsLevel(tile.TileId ?? "") ? (char)('0' + Math.Clamp(tile.Elevation, 0, 9)) : BoardGroundArt.Bare;
        // Places outside the battle's board count as having no type, so that tiles at the edge can
        // ask for all their neighbours.
        string? IdAt(int column, int row) => column >= 0 && row >= 0 && column < board.Width && row < board.Height ? board.Tiles[column].Tile[row].TileId : null;
        // For a battle board 7 columns wide the view has 9: columns 0 and 8 are land and 1 to 7
        // are playable. The arrangement appears both as VignetteVariant and in the name of the
        // painted ground, and the two have to match, or Surround won't find the number it must
        // replace.
        return new()
        {
            Name = board.Id ?? "", Theme = theme, Width = board.Width + 2, Height = board.Height, VignetteVariant = seed % Arrangements,
            PlayableMinCol = 1, PlayableMaxCol = board.Width, PlayableMinRow = 0, PlayableMaxRow = board.Height - 1,
            VisualTiles = [Land(), .. Enumerable.Range(0, board.Width).Select(Column), Land()],
            ObjectsToInstantiate =
            [
                new() { AssetName = $"board:{Paint}{theme}/{seed}@{seed % Arrangements}/{string.Join('/', plan)}" },
                new()
                {
                    // Boards of guild bosses show a siege in the background.
                    AssetName = $"board:{Air}{theme}{(board.Id is { } id && _stormy.Contains(id) ? "/Storm" : "")}{(board.BossPlatforms is { Count: > 0 } ? "/Siege" : "")}",
                    Parameters = [new() { Key = KalnBoardObjectKey.Width, Value = $"{board.Width + 2}" }, new() { Key = KalnBoardObjectKey.Height, Value = $"{board.Height}" }],
                },
            ],
        };
    }

    /// <summary>The sheet of ice that covers a pool until it breaks.</summary>
    private static SceneObject Ice()
    {
        // The root has the tag and the effect, while the mesh sits on a child that the effect
        // refers to.
        var ice = new SceneObject("Ice") { Tag = KalnBoardView.PreservedTag }.Add<IceTileEffect>();
        ice.Ice = new("Sheet", typeof(MeshFilter), typeof(MeshRenderer));
        ice.Ice.Transform.SetParent(ice.Transform, false);
        ice.Ice.Get<MeshFilter>()!.SharedMesh = TileArt.IceSheet();
        ice.Ice.Get<MeshRenderer>()!.SharedMaterial = Materials.Ground;
        return ice.SceneObject;
    }

    private static SceneObject Spotlight()
    {
        var light = EffectArt.Get("column", Element.Holy, seconds: 1.4f);
        // The column is made like any other effect, so its EffectEnd is removed at once, before
        // the template is handed out, and UnitSpotlight takes over.
        EngineObject.DestroyNow(light.Get<EffectEnd>());
        light.Add<UnitSpotlight>();
        return light;
    }

    private static SceneObject Collider()
    {
        // As wide as a tile, but flat. The machine platform calls this too and gets a collider of
        // its own.
        var hex = new SceneObject("HexCollider", typeof(HexCollider));
        (hex.Get<HexCollider>()!.Radius, hex.Get<HexCollider>()!.Height) = (TileArt.Radius, 0.2f);
        return hex;
    }

    /// <summary>The platform of stone and steel for a machine of war, in front of or behind the board.</summary>
    private static SceneObject MachinePlatform()
    {
        var platform = new SceneObject("MachinePlatform").Add<MachinePlatformViewDefinition>();
        Solid body = new();
        Paint stone = new(Color.Rgb(0x7A6C62), 0.05f), steel = new(Color.Rgb(0x4A4C5C), 0.25f), dark = new(Color.Rgb(0x2C2F3E), 0.1f), brass = new(Color.Rgb(0xB48A3C), 0.4f);
        // Each profile gives a height and two radii: the stone rises from -0.9 to 0 while it
        // narrows from 2.5 to 2. The dark lid after it begins at that same radius of 2 and closes
        // almost to the middle.
        body.Loft(stone, 8, new(-0.9f, 2.5f, 2.5f), new(-0.1f, 2.4f, 2.4f), new(0, 2.28f, 2.28f), new(0, 2, 2));
        body.Loft(dark, 8, new(-0.02f, 2, 2), new(0.02f, 1.98f, 1.98f), new(0.02f, 0.02f, 0.02f));
        // Plates around a socket show that the platform waits for a machine.
        for (var i = 0; i < 8; i++)
            using (body.At(default, yaw: i * 45 + 22.5f))
            {
                // The turns are 22.5, 67.5 and so on up to 337.5 degrees. Both blocks are placed
                // for one direction only, and the surrounding scope turns them.
                body.Block(steel, new(0, 0.02f, 1.42f), 1.0f, 0.07f, 0.72f, 0.04f);
                body.Block(brass, new(0, 0.08f, 1.62f), 0.16f, 0.05f, 0.16f, 0.03f);
            }
        // The profile goes up on the outside, inwards along the top and down again on the inside,
        // which leaves a six-sided ring with an open middle. The gold disc below lies within it,
        // as its radius of 0.4 is less than the 0.68 of the ring's inner edge.
        body.Loft(brass, 6, new(0.02f, 0.92f, 0.92f), new(0.12f, 0.88f, 0.88f), new(0.12f, 0.72f, 0.72f), new(0.04f, 0.68f, 0.68f));
        body.Loft(new(Palette.Gold.Dark(0.35f), 0, 0.5f), 6, new(0.03f, 0.4f, 0.4f), new(0.07f, 0.34f, 0.34f), new(0.07f, 0.02f, 0.02f));
        // The visible body is a child of its own, next to the collider, and the definition sits on
        // the root.
        var shape = new SceneObject("Body", typeof(MeshFilter), typeof(MeshRenderer));
        shape.Transform.SetParent(platform.Transform, false);
        shape.Get<MeshFilter>()!.SharedMesh = body.Bake("MachinePlatform", 1.6f);
        shape.Get<MeshRenderer>()!.SharedMaterial = Materials.Scenery;
        platform.Collider = Collider();
        platform.Collider.Transform.SetParent(platform.Transform, false);
        return platform.SceneObject;
    }

    /// <summary>Footprints that lead towards the next tile.</summary>
    private static SceneObject Steps()
    {
        var shape = new LightShape();
        // White on ink is seen on any ground.
        foreach (var (x, z) in new[] { (-0.26f, -0.7f), (0.26f, 0f), (-0.26f, 0.7f) })
        {
            // An oval outline of 16 points around the footprint, widened by the given amount. All
            // outlines start at the same angle and have the same number of points, so that a band
            // can connect them point by point.
            Vector3[] Round(float more) => [.. Enumerable.Range(0, 16).Select(i => new Vector3(x + MathF.Cos(i * MathF.Tau / 16) * (0.15f + more), 0, z + MathF.Sin(i * MathF.Tau / 16) * (0.26f + more)))];
            // From outside to inside, half the width goes from 0.31 to 0.19 to 0.15: the ink fades
            // in, turns to white, and the fill below closes the rest.
            shape.Band(Round(0.16f), Round(0.04f), Palette.Ink.WithAlpha(0), Palette.Ink.WithAlpha(0.8f));
            shape.Band(Round(0.04f), Round(0), Palette.Ink.WithAlpha(0.8f), Color.White);
            shape.Fill(Round(0), new(x, 0, z), Color.White, Color.White);
        }
        return Flat("Steps", shape.Build("Steps"));
    }

    /// <summary>Flying birds that lead towards the next tile. They replace footprints for flying units.</summary>
    private static SceneObject Wings()
    {
        var shape = new LightShape();
        foreach (var z in new[] { -0.5f, 0.6f })
            foreach (var side in new[] { -1, 1 })
            {
                // Each wing points outwards and is swept back.
                Vector3 root = new(0, 0, z + 0.1f), bend = new(0.4f * side, 0, z + 0.3f), tip = new(0.85f * side, 0, z - 0.25f), below = new(0.35f * side, 0, z - 0.05f);
                // The four corners are filled around their average, which is lighter than the
                // edge. The factor for the side mirrors the wing across the middle line.
                shape.Fill([root, bend, tip, below], (root + bend + tip + below) / 4, Palette.Cyan.Light(0.5f), Palette.Cyan);
            }
        return Flat("Wings", shape.Build("Wings"));
    }

    /// <summary>A frame that closes around a tile. Played backwards, it opens.</summary>
    private static SceneObject Lock()
    {
        const float Seconds = 0.35f;
        var frame = MarkArt.Tile("Confirm");
        var player = frame.Add<ClipPlayer>();
        // The scale falls evenly from 1.6 at the start to 1 at the end, with 1.3 halfway, so the
        // frame shrinks onto the tile and ends at its exact size.
        player.Clip = new Clip("Lock", Seconds) { Wrap = WrapMode.Once, Pose = (mark, time) => mark.LocalScale = new(1.6f - 0.6f * time / Seconds) };
        player.PlayOnEnable = true;
        // Twice the length of the clip, so that the closed frame remains for another 0.35 seconds
        // before it goes.
        frame.Add<DestroyAfterTime>().Seconds = 2 * Seconds;
        return frame;
    }

    private static SceneObject TileMarks()
    {
        var marks = new SceneObject(Selection).Add<TileSelectionVisualization>();
        // An overlay that is switched off until it is needed. The callers give each a height of
        // its own, from 0.04 to 0.07, because flat shapes in the same plane would flicker through
        // each other.
        SceneObject Overlay(string meaning, float height)
        {
            var overlay = MarkArt.Tile(meaning);
            overlay.Transform.SetParent(marks.Transform, false);
            overlay.Transform.LocalPosition = new(0, height, 0);
            overlay.SetActive(false);
            return overlay;
        }
        // Both areas start with the first part of the border and get other parts later. In the
        // list of parts the filled ones come first and those without filling follow, so the second
        // group begins at the length of the first.
        SceneObject Reach(string name)
        {
            var area = Flat(name, _reach.Value[0]);
            area.Transform.SetParent(marks.Transform, false);
            area.Transform.LocalPosition = new(0, 0.1f, 0);
            area.SetActive(false);
            return area;
        }
        // Begins with the first part of the range. The component also gets the two sets of parts,
        // for usual ground and for snow.
        var general = Flat("General", _range.Value[0]);
        general.Transform.SetParent(marks.Transform, false);
        general.SetActive(false);
        (marks.GeneralOverlay, marks.GeneralOverlayParts, marks.GeneralOverlayPartsOnSnow) = (general.Get<MeshRenderer>()!, _range.Value, _rangeOnSnow.Value);
        (marks.ZoneOfTerrorAttackableOverlay, marks.ZoneOfTerrorAbilityOverlay, marks.ZoneOfTerrorParts) = (Reach("Danger"), Reach("AbilityDanger"), [.. _reach.Value, .. _reachBelowUnits.Value]);
        marks.ZoneOfTerrorRim = _reachAroundHero.Value;
        // The 2 is just the shape to begin with. The component keeps the mesh filter, through
        // which another number can be shown.
        var strikers = Flat("Strikers", MarkArt.Number(2));
        strikers.Transform.SetParent(marks.Transform, false);
        // The number is drawn over the light of the unit on the tile.
        strikers.Get<MeshRenderer>()!.SortingOrder = 5;
        strikers.SetActive(false);
        marks.Strikers = strikers.Get<MeshFilter>();
        marks.AbilityAreaOfEffectOverlay = Overlay("Ability", 0.06f);
        marks.MovementFinalTileOverlay = Overlay("Confirm", 0.07f);
        marks.ObscuredOverlay = Overlay("Obscured", 0.04f);
        // Lies above the overlays for ability, move and obscured tiles, but below the areas of
        // danger at 0.1.
        marks.Animation = Pulsing(MarkArt.Tile("Inspect"), marks.Transform, 0.08f);
        // The clips for the ground pulse once and rest. Red is kept for tiles in danger.
        (marks.ResetClip, marks.ShowAsAbilityActivatableClip) = (MarkArt.Pulse("Reset"), MarkArt.Pulse("Ability", 1));
        (marks.ShowAsPossibleAbilityClip, marks.ShowAsInspectedClip) = (MarkArt.Pulse("AbilityGround", 1), MarkArt.Pulse("InspectGround", 1));
        return marks.SceneObject;
    }

    /// <summary>The ring in the colour of a unit's side, which is always shown, and a second one over it that tells what the player can do with the unit.</summary>
    private static SceneObject UnitMarks()
    {
        var marks = new SceneObject("UnitSelection").Add<UnitSelectionVisualization>();
        // The order matters: the rings on the ground, in the air and on planks are all made from
        // this list, so one index means the same side in each of them.
        Color[] sides = [Palette.Own, Palette.Enemy, Palette.Gold, Palette.Enemy.Mix(Palette.Gold, 0.5f)];
        (marks.PlayerRings, marks.FloatingRings) = ([.. sides.Select(static side => MarkArt.Ring(side))], [.. sides.Select(static side => MarkArt.Ring(side, isInAir: true))]);
        marks.BridgeRings = [.. sides.Select(static side => MarkArt.Ring(side, isOnPlanks: true))];
        // Starts as the ring of the first side, the player's own.
        var ring = Flat("Ring", marks.PlayerRings[0]);
        ring.Transform.SetParent(marks.Transform, false);
        // An additional shape for enemies, hidden at first. Its renderer comes second in the list
        // of renderers below, after the ring.
        marks.EnemyShape = SideArt.Thorns();
        marks.EnemyShape.Transform.SetParent(marks.Transform, false);
        marks.EnemyShape.SetActive(false);
        marks.Renderers = [ring.Get<MeshRenderer>()!, marks.EnemyShape.Get<MeshRenderer>()!];
        marks.Animation = Pulsing(MarkArt.Halo(), marks.Transform, UnitSelectionVisualization.OnGround);
        // Hung below the halo, so that it moves along with it and is reached by the same player.
        MarkArt.Chosen().Transform.SetParent(marks.Animation.Transform, false);
        // Pulsing has already hidden the halo, but the mark added since then still has its
        // renderers on. Without this second call it would show before any clip has played.
        Rest(marks.Animation);
        // Three states share one clip that resets the marks. The clips for bosses at the end are
        // likewise references to those of ordinary units, so they have to be assigned after them.
        marks.ResetClip = marks.ShowBaseHexClip = marks.ShowAsAiTurnClip = MarkArt.Pulse("Reset");
        (marks.HighlightAsSelectableClip, marks.ShowAsUsableClip, marks.ShowAsSelectedClip) = (MarkArt.Pulse("Select"), MarkArt.Pulse("Usable"), MarkArt.Pulse("SelectedUnit"));
        (marks.ShowAsEnemyInspectedClip, marks.ShowAsOwnUnitInspectedClip, marks.ShowAsCanSelfCastClip) = (MarkArt.Pulse("InspectEnemy"), MarkArt.Pulse("Inspect"), MarkArt.Pulse("Cast"));
        (marks.ShowAsAttackableClip, marks.ShowAsPossibleAttackClip) = (MarkArt.Pulse("AttackTarget"), MarkArt.Pulse("Target"));
        (marks.ShowAsAbilityActivableClip, marks.ShowAsPossibleAbilityClip) = (MarkArt.Pulse("AbilityTarget"), MarkArt.Pulse("Ability"));
        marks.ShowAsHelpedClip = MarkArt.Pulse("Help");
        (marks.ShowAsBossAttackableClip, marks.ShowAsBossPossibleAttackClip, marks.ShowAsBossInspectedClip) = (marks.ShowAsAttackableClip, marks.ShowAsPossibleAttackClip, marks.ShowAsEnemyInspectedClip);
        (marks.ShowAsBossPossibleAbilityClip, marks.ShowAsBossFriendlyInspectedClip, marks.ShowAsBossDirectAbilityAttackClip) =
            (marks.ShowAsPossibleAbilityClip, marks.ShowAsOwnUnitInspectedClip, marks.ShowAsAbilityActivableClip);
        return marks.SceneObject;
    }

    /// <summary>A tile filled with the colour of the side, which no kind of ground has.</summary>
    private static SceneObject SpawnMark(float size)
    {
        // The size scales the whole mark with its parts: 1 for a unit and 1.4 for a machine.
        var mark = new SceneObject("SpawnPoint").Add<SpawnPointViewDefinition>();
        // The three parts are drawn in white, so that the material alone decides their colour.
        mark.PlayerFXMesh = Part("Ring", shape => MarkArt.Edge(shape, 0.05f, Color.White));
        mark.InnerGlow = Part("Glow", shape => MarkArt.Glow(shape, MarkArt.SideRadius, 0.045f, Color.White, 0.6f, 0.3f));
        mark.InnerFill = Part("Fill", shape => MarkArt.Glow(shape, MarkArt.SideRadius, 0.045f, Color.White, 0.5f, 0.4f));
        mark.InnerGlowMaterial = Tinted(Color.White);
        // Also the first entry of the list below, so both refer to the same object and a change to
        // one is a change to the other.
        mark.DefaultSinglePlayer = Look(default, Palette.Own);
        // The second player of a team has the team's colour mixed half with another, cyan or gold,
        // so that partners can be told apart.
        mark.Players =
        [
            mark.DefaultSinglePlayer, Look(TeamWithPlayerIndex.Team2Player1, Palette.Enemy), Look(TeamWithPlayerIndex.Team1Player2, Palette.Own.Mix(Palette.Cyan, 0.5f)),
            Look(TeamWithPlayerIndex.Team2Player2, Palette.Enemy.Mix(Palette.Gold, 0.5f)),
        ];
        mark.Transform.LocalScale = new(size);
        return mark.SceneObject;

        // Each player gets a material of its own, so recolouring one leaves the others alone.
        // Inside this method the name hides the Look that makes boards.
        static SpawnPointPlayerViewConfig Look(TeamWithPlayerIndex player, Color color) => new() { TeamWithPlayerIndex = player, Material = Tinted(color), InnerGlowColor = color.Dark(0.15f) };

        // Gives the drawing function an empty shape to fill, and turns the result into a child of
        // the mark.
        MeshRenderer Part(string name, Action<LightShape> draw)
        {
            LightShape shape = new();
            draw(shape);
            var part = Flat(name, shape.Build(name));
            part.Transform.SetParent(mark.Transform, false);
            return part.Get<MeshRenderer>()!;
        }
    }

    /// <summary>The tick lies over the bars and forecasts of all units, so that nothing hides it.</summary>
    private static SceneObject Checkmark()
    {
        var view = new SceneObject("ConfirmationCheckmark").Add<ConfirmationCheckmarkView>();
        view.Animation = Pulsing(MarkArt.Tile("Inspect"), view.Transform, 0.1f);
        // An empty place on the board without anything to draw, used for attacks on units and on
        // bosses alike. The visible tick is on the canvas below.
        var mark = new SceneObject("Mark").Transform;
        mark.SetParent(view.Transform, false);
        // A canvas of its own gives the tick a sorting order, one above that of the units'
        // displays.
        var layer = new SceneObject("Tick", typeof(Canvas), typeof(CanvasScaler));
        layer.Transform.SetParent(view.Transform, false);
        (layer.Get<Canvas>()!.SortingOrder, layer.Get<CanvasScaler>()!.Expand) = (KalnUnitHudsContainer.Order + 1, true);
        var disc = Pieces.Panel("badge.gold", layer, Align.MiddleCenter, 0, 0, ConfirmationCheckmarkView.TickSize, ConfirmationCheckmarkView.TickSize);
        // Placed inside the disc at 70 percent of its size, so that a rim of gold stays visible
        // around it.
        Pieces.Sign("check", "ink", disc, Align.MiddleCenter, 0, 0, ConfirmationCheckmarkView.TickSize * 0.7f);
        view.Tick = disc.RectTransform;
        view.ConfirmAttackCheckMark = view.BossConfirmAttackCheckMark = mark;
        (view.Reset, view.ShowAsConfirmMoveClip) = (MarkArt.Pulse("Reset"), MarkArt.Pulse("Confirm"));
        // Bosses share the clip of ordinary units, for attacks here and for abilities below.
        view.ShowAsConfirmAttackClip = view.ShowAsBossConfirmAttackClip = MarkArt.Pulse("AttackTarget");
        view.ShowAsConfirmAbilityClip = view.ShowAsBossConfirmAbilityClip = MarkArt.Pulse("AbilityConfirm");
        return view.SceneObject;
    }

    /// <summary>A white mark. Clips colour it and switch it on.</summary>
    private static ClipPlayer Pulsing(SceneObject mark, Transform parent, float height)
    {
        var player = mark.Add<ClipPlayer>();
        // The parent comes first, because the height set next is measured from it.
        player.Transform.SetParent(parent, false);
        player.Transform.LocalPosition = new(0, height, 0);
        Rest(player);
        return player;
    }

    private static void Rest(ClipPlayer player)
    {
        // Switches off the renderers and not their objects, so that the player remains active and
        // can run clips. It reaches just the renderers that are there at the time of the call, so
        // anything attached later needs another call.
        foreach (var renderer in player.GetInChildren<MeshRenderer>()) renderer.Enabled = false;
    }

    private static SceneObject Flat(string name, Mesh shape)
    {
        var flat = new SceneObject(name, typeof(MeshFilter), typeof(MeshRenderer));
        flat.Get<MeshFilter>()!.SharedMesh = shape;
        // The material is shared by all flat marks. Whoever needs another colour has to use
        // colours in the mesh or a copy from Tinted, not change this one.
        flat.Get<MeshRenderer>()!.SharedMaterial = Materials.Mark;
        return flat;
    }

    internal static Material Tinted(Color color)
    {
        // Setting the colour on the shared material would recolour all marks, so a copy is made.
        // Each call makes a new one, so callers should keep the result instead of asking again for
        // every use.
        var material = EngineObject.Clone(Materials.Mark);
        material.Set(Shader.Id("_Color"), color);
        return material;
    }
}
