/*
 * Fills the info bar of a battle with texts of a language at three window sizes, and reports
 * whatever is cut, leaves the panel or lies on something else. Open starts the language and hands
 * back the bar of a new hud. The theories fill that bar through Look, which lays it out and lets
 * Find measure it. Faults gather in one set that is asserted empty at the end, so that a failing
 * run lists them together and not only the first. Two further tests need no layout and read
 * TileInfoBarData directly.
 */
#nullable disable
using Engine;
using KalnBattle;
using KalnBattle.Tests;
using KalnCore;
using KalnMeta;

namespace KalnClient.Tests;

/// <summary>All that the panel of a battle can say has room there, in every language.</summary>
public sealed class PanelTests : IDisposable
{
    /// <summary>
    /// GetDirectoryName cuts the last part of the path, so this is the folder around "game", with
    /// "languages" beside it.
    /// </summary>
    private static readonly string _folder = System.IO.Path.GetDirectoryName(ContentFolder.Of("game"));
    private static readonly Vector2[] _windows = [new(540, 960), new(1280, 720), new(900, 700)];
    private static readonly AbilitiesConfiguration _numbers = new() { EnvironmentAbilities = { [new(TriggeredAbilityType.EnvEndBombardment)] = new(AbilityConstantType.healthPct, 35) } };

    private readonly World _world = new(_windows[0]);
    /// <summary>
    /// A fault names what was shown but not the window, so the same words found at two sizes are
    /// kept once.
    /// </summary>
    private readonly HashSet<string> _faults = [];

    /// <summary>
    /// The folder names serve as cases, so a language that gets a folder is tested without a change
    /// here. English is put in by itself.
    /// </summary>
    public static TheoryData<string> Languages => [ContentTexts.English, .. System.IO.Directory.GetDirectories(System.IO.Path.Combine(_folder, "languages")).Select(System.IO.Path.GetFileName)];

    public void Dispose() => _world.Dispose();

    [Theory, MemberData(nameof(Languages))]
    public void EveryGroundHasRoomForAllThatLiesThere(string language)
    {
        var bar = Open(language, out var texts).TileInfoBar;
        // The cut of six takes off "Tiles/", so "Tiles/Grass" becomes "Grass".
        var named = texts.Texts.Keys.Where(key => key.StartsWith("Tiles/", StringComparison.Ordinal) && !key.EndsWith("Description", StringComparison.Ordinal)).Select(key => key[6..]).ToList();
        // A name that parses as an EffectType is something lying on a tile and goes to the effects
        // below. LightCover and Trench parse too, but are tested as grounds.
        var grounds = named.Where(name => !Enum.TryParse<EffectType>(name, out _) || name is "LightCover" or "Trench").ToList();
        var effects = named.Except(grounds).Select(Enum.Parse<EffectType>).ToList();
        EffectType[] others = [EffectType.LandMine_BlockTileMovement, EffectType.MacroPlasmaIncinerator_Tile, EffectType.Polearm_ZoneOfControl, EffectType.GunnersKillOnSight_MarkedTile, EffectType.Phantasm,
            EffectType.WeakerRearArmourTile, EffectType.EnvValkyrieStrike];
        // Each effect is tried alone, then come growing heaps: nothing, one, two, four, and at
        // last Vines with all seven others, which makes eight at once.
        var together = effects.Select(effect => (EffectType[])[effect]).Concat([[], [others[0]], [EffectType.SpiderWeb, .. others[..1]], [EffectType.Fire, .. others[..3]], [EffectType.Vines, .. others]]).ToList();
        foreach (var window in _windows)
        {
            Display.Size = window;
            foreach (var ground in grounds)
                foreach (var lying in together)
                    Look(bar, $"{ground} with {string.Join(", ", lying)}", () => bar.Show(TileInfoBarData.Create(ground, true, lying, 25, _numbers, _ => Sprite.White)));
        }
        Assert.True(_faults.Count == 0, string.Join('\n', _faults));
    }

    /// <summary>Each thing has its icon, also the one that the title names. What the ground does of itself has none.</summary>
    [Theory]
    [InlineData("Grass", false), InlineData("Hill", true, "Elevation"), InlineData("Trench", false, "", EffectType.Trench)]
    [InlineData("Grass", true, "Fire, Fire, Elevation", EffectType.Fire, EffectType.Fire)]
    public void WhatLiesOnTheGroundHasAnIcon(string ground, bool isRaised, string icons = "", params EffectType[] lying)
    {
        Open(ContentTexts.English, out var texts);
        // The table is the one that Open gave to Terms, so the title expected here does not hang
        // on the wording of the language.
        texts.Texts["UI/DamageInfoHud_Detailed_ElevationBonus_Tooltip_Title"] = "Elevation";
        // Doubled effects keep an icon each, and the elevation comes last: two fires on raised
        // grass give "Fire, Fire, Elevation". A trench on a trench gives nothing, as the title of
        // the ground does not count it again.
        Assert.Equal(icons, string.Join(", ", TileInfoBarData.Create(ground, isRaised, lying, 25, _numbers, _ => Sprite.White).TileTraits.Select(it => it.Title)));
    }

    [Theory, InlineData(EffectType.SpiderWeb, "10"), InlineData(EffectType.Vines, "10%")]
    public void TextsOfTheGroundCanShowTheNumbersOfTheBattle(EffectType lying, string expected)
    {
        Open(ContentTexts.English, out var texts);
        // With nothing but the placeholder as its text, the description is the bare number: a
        // DefenseBonus of -10 is told without its sign as "10", an hpPct of 10 as "10%".
        texts.Texts[$"Tiles/{lying}_Description"] = "{0}";
        AbilitiesConfiguration numbers = new();
        numbers.Add(TriggeredAbilityType.SpiderWebDefenseBonus, new(AbilityConstantType.DefenseBonus, -10));
        numbers.Add(TriggeredAbilityType.VinesTileDamage, new(AbilityConstantType.hpPct, 10));
        Assert.Equal(expected, TileInfoBarData.Create("Grass", false, [lying], 25, numbers, _ => Sprite.White).LocalizedDescription);
    }

    [Theory, MemberData(nameof(Languages))]
    public void EveryUnitHasRoomForAllThatIsUponIt(string language)
    {
        var bar = Open(language, out var texts).UnitInfoBar;
        // The twenty names with the most characters stand for the rest, since each is laid out
        // with every faction in every window.
        var names = texts.Texts.Keys.Where(key => key.StartsWith("Units/", StringComparison.Ordinal) && key.EndsWith("_ShortName", StringComparison.Ordinal)).OrderByDescending(key => texts.Texts[key].Length).Take(20);
        // "UnitDetails/Faction_" has twenty characters, and what follows them is the id that the
        // unit gets.
        var factions = texts.Texts.Keys.Where(key => key.StartsWith("UnitDetails/Faction_", StringComparison.Ordinal) && !key.Contains("Description", StringComparison.Ordinal)).Select(key => key[20..]).ToList();
        // Long numbers and twenty icons fill the bar as far as it may come. The same unit serves
        // all rounds, and only its name and faction change.
        SettableVisualUnitData unit = new()
        {
            InitialHealth = 98765, Health = 12345, HasFixedArmor = true, FixedArmor = 1234, Damage = 12345, Movement = 12, Range = 12, CanBlock = true, BlockChance = 100, CanDealCriticalDamage = true,
            CriticalChance = 100,
            Abilities = [], Effects = [], EffectIcons = [.. Enumerable.Range(0, 20).Select(_ => new UnitEffectGroup { IconEffectType = EffectType.Bleeding, EffectIds = [] })],
        };
        foreach (var window in _windows)
        {
            Display.Size = window;
            foreach (var name in names)
                foreach (var faction in factions)
                {
                    (unit.ShortNameLocalizationKey, unit.FactionId) = (name, faction);
                    Look(bar, $"{name} of {faction}", () => bar.Show(unit));
                    Look(bar, $"{name} of {faction} as leader", () => bar.ShowMarks(unit, ("UI/BattleHUD_Rank_Leader", "flag", "enemy")));
                }
        }
        Assert.True(_faults.Count == 0, string.Join('\n', _faults));
    }

    private KalnInfoBarHud Open(string language, out TermTable texts)
    {
        // The language starts before the hud is made and shown, so that texts set on the way are
        // already in it.
        Terms.Start(texts = ContentTexts.Read(_folder, language));
        var hud = new Menu<KalnGameHud>(it => it.Init(null, Fake<IFlyoutManager>.New().Object, new(), Fake<IFeatureUnlocker>.New().Object)).Get();
        hud.Show();
        return hud._infoBar;
    }

    private void Look(Component bar, string what, Action show)
    {
        // Find passes over labels and images that are not active, so a hidden bar would seem to
        // have no faults. The layout is then rebuilt at once, because no frame goes by before the
        // measuring.
        bar.SceneObject.SetActive(true);
        show();
        Layout.RebuildNow(bar.RectTransform);
        foreach (var fault in Find(bar)) _faults.Add($"{what}: {fault}");
    }

    /// <summary>Texts that leave their place or are cut, and texts and signs that lie on each other.</summary>
    private static IEnumerable<string> Find(Component bar)
    {
        var panel = bar.RectTransform.OnScreen();
        List<(Component Part, Rect Rect)> parts = [];
        foreach (var label in bar.GetInChildren<TextLabel>().Where(label => label.ActiveAndEnabled && label.Text != ""))
        {
            var (drawn, room) = (label.DrawnSize, label.RectTransform.Rect.Size);
            // One unit more than the room is let pass, for rounding.
            if (drawn.X > room.X + 1 || drawn.Y > room.Y + 1) yield return $"\"{label.Text}\" takes {drawn.X:0}x{drawn.Y:0} of {room.X:0}x{room.Y:0}";
            // What counts for overlaps is where the glyphs are, not the frame of the label, whose
            // empty part may lie below a neighbour.
            parts.Add((label, label.GlyphsOnScreen()));
        }
        // A section of a health bar counts as one part. Its own images lie on each other by design
        // and are left out below.
        foreach (var sample in bar.GetInChildren<HealthBarWithPredictionSection>()) parts.Add((sample, sample.RectTransform.OnScreen()));
        foreach (var image in bar.GetInChildren<Image>().Where(image => image.ActiveAndEnabled && image.SceneObject.Name is not ("Frame" or "Portrait") && image.GetInParents<HealthBarWithPredictionSection>() == null))
            parts.Add((image, image.RectTransform.OnScreen()));
        for (var i = 0; i < parts.Count; i++)
        {
            var (one, a) = parts[i];
            // Only the right edge has a unit to spare.
            if (a.X < panel.X || a.Y < panel.Y || a.Max.X > panel.Max.X + 1 || a.Max.Y > panel.Max.Y) yield return $"{one.SceneObject.Name} leaves the panel";
            // Each pair is compared once, and a part may lie on its direct parent. Parts must
            // share more than one unit both ways: if one ends at 50 and the next begins at 49,
            // that is no fault, but a beginning at 48 is, if their heights meet too.
            foreach (var (other, b) in parts.Skip(i + 1))
                if (other.Transform.Parent != one.Transform && one.Transform.Parent != other.Transform && MathF.Min(a.Max.X, b.Max.X) - MathF.Max(a.X, b.X) > 1 && MathF.Min(a.Max.Y, b.Max.Y) - MathF.Max(a.Y, b.Y) > 1)
                    yield return $"{one.SceneObject.Name} lies on {other.SceneObject.Name}";
        }
    }
}
