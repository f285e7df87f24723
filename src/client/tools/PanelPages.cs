/*
 * Builds gallery pages that show the battle's interface with example values: the bars over units,
 * the panels about the ground and the panels about abilities. Each Open reads sheet.Index to
 * choose the variant, sets Count and Caption, then fills the sheet from fixed lists. The bars page
 * places models on tiles before a camera and ties a bar to each, while the panel pages put panels
 * on sheet.Body and call Build, then Show. Several lists are read in pairs by one counter, so a
 * change to one usually needs a change to its partner.
 */
using Art;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>Shows the bars of both sides over every kind of land, from unhurt to nearly dead. The units have to be told apart at a glance.</summary>
internal sealed class BarsPage : GalleryPage
{
    /// <summary>
    /// Each land takes two rows, one for each side, so five lands make the ten rows that Open
    /// centres with its 4.5. Another land needs that number changed too.
    /// </summary>
    private static readonly string[] _lands = ["desert", "temperate", "arctic", "voyamere", "mars"];
    /// <summary>
    /// One column for each value. The same column number reads _blows, which needs at least as many
    /// entries.
    /// </summary>
    private static readonly int[] _healths = [100, 50, 20, 2];

    public override string Name => "bars";
    public override int Order => 61;

    /// <summary>Previews of an attack: health, armour and shield before it, the least and the most that it takes of each, its kind, and the chance to block each hit.</summary>
    private static readonly (int Health, int Armor, int Shield, (int, int) FromHealth, (int, int) FromArmor, (int, int) FromShield, DamageType Kind, int Block)[] _blows =
    [
        (58, 0, 0, (60, 80), default, default, DamageType.Physical, 25), (60, 40, 0, (10, 20), (10, 15), default, DamageType.Physical, 0),
        (60, 0, 50, (0, 8), default, (35, 50), DamageType.Magical, 0), (5, 0, 0, (8, 10), default, default, DamageType.Magical, 0),
    ];

    public override void Open(GallerySheet sheet)
    {
        (sheet.Bare, sheet.Count, sheet.Caption) = (true, 2, sheet.Index == 0 ? "Unhurt to nearly dead" : "What a blow would take");
        (RenderSettings.Mood, RenderSettings.Ambient) = (Mood.Day, new(0.40f, 0.47f, 0.68f));
        var camera = new SceneObject("Camera") { Tag = "MainCamera" }.Add<Camera>();
        (camera.Orthographic, camera.Size, camera.Near, camera.Far) = (true, 24, 10, 220);
        // Turning a point 97 units back by 56 degrees about X puts the camera roughly 80 up and 54
        // back. The view is orthographic, so this distance does not change the size of things; it
        // only has to keep them between Near and Far.
        camera.Transform.Position = Vector3.Transform(new(0, 0, -97), Quaternion.CreateFromAxisAngle(Vector3.UnitX, 56 * MathF.PI / 180));
        camera.Transform.LookAt(default);
        WidgetPool widgets = new();
        var bars = new Menu<KalnUnitHudsContainer>(container => container.Init(widgets)).Get()!;
        for (var row = 0; row < _lands.Length * 2; row++)
            for (var column = 0; column < _healths.Length; column++)
            {
                // Even rows are the own side and odd rows the enemy: row 5 gives 5 / 2 = 2, the
                // enemies in the arctic.
                var (isOwn, land) = (row % 2 == 0, _lands[row / 2]);
                // Odd rows are shifted by 3, half a column, so that units do not stand straight
                // behind each other. Even rows run from -10.5 to 7.5 and odd ones from -7.5 to
                // 10.5, which keeps the field centred on the point the camera looks at.
                Vector3 at = new((column - 1.75f) * 6 + row % 2 * 3, 0, (4.5f - row) * TileArt.Row * 1.45f);
                TileArt.Get(land, "Plain", 0, column).Transform.LocalPosition = at;
                var model = UnitArt.Model(new($"bars {column}", Faction.Get(isOwn ? "Sarmanites" : "Skorrani"), column % 2 == 0 ? Plan.Fighter : Plan.Heavy, Weapon.Spear, Element.Steel, column, 1, 1));
                (model.Transform.LocalPosition, model.Transform.LocalAngles) = (at, new(0, 180, 0));
                MarkArt.SideRing(isOwn).Transform.LocalPosition = at;
                SideArt.Surround(model.GetInChildren<Renderer>(), isOwn);
                var hud = bars.GetNewUnitHud(0);
                hud.Init(camera, model.Transform);
                hud.InitNumMembers(column == 1 ? 3 : 1);
                hud.InitHealth(100, isOwn);
                hud.InitFixedArmor(10 + column * 10, 50);
                hud.UpdateMaxHealth(100);
                hud.ChangeRemainingHealth(_healths[column]);
                hud.HidePrediction();
                // Has to come last, since it replaces the health set above and its preview would
                // be lost to HidePrediction.
                if (sheet.Index == 1) Predict(hud, _blows[column]);
            }
    }

    /// <summary>
    /// Sets the bar to the state before the blow, then gives it the ranges both as scenarios with
    /// chances and as plain damage. The first blow takes 60 to 80 from 58 health, so even its least
    /// is deadly.
    /// </summary>
    private static void Predict(KalnUnitHud hud, (int Health, int Armor, int Shield, (int, int) FromHealth, (int, int) FromArmor, (int, int) FromShield, DamageType Kind, int Block) blow)
    {
        hud.ChangeRemainingHealth(blow.Health);
        if (blow.Shield > 0)
        {
            hud.InitShield(blow.Shield);
            hud.ChangeRemainingShield(blow.Shield);
        }
        MinMaxDamage health = new(blow.FromHealth.Item1, blow.FromHealth.Item2), armor = new(blow.FromArmor.Item1, blow.FromArmor.Item2), shield = new(blow.FromShield.Item1, blow.FromShield.Item2);
        // The chances add up to 100: a block of 25 leaves 75 for the damage. Without a block the
        // list of blocked cases is empty. TotalDamage counts the health part alone.
        hud.ShowPrediction(new()
        {
            CurrentHealth = blow.Health, CurrentArmor = blow.Armor, CurrentShield = blow.Shield, DamageType = blow.Kind, DefaultScenario = new(100 - blow.Block, new(health, armor, shield)), BlockScenarios = blow.Block > 0 ? [new(blow.Block, default)] : [],
            AccurateHealthDamage = health, AccurateArmorDamage = armor, AccurateShieldDamage = shield, TotalDamage = health,
        });
    }
}

/// <summary>Shows the battle's panel about the ground: each kind with a tile effect on it, then one with more and more of them.</summary>
internal sealed class GroundPanelPage : GalleryPage
{
    private const float Scale = 0.78f;

    private static readonly string[] _grounds = ["Grass", "Hill", "Shrub", "DryBush", "Swamp", "Trench", "FirstAid", "Rock", "Bridge", "BrokenIce", "LightCover", "Teleport"];
    /// <summary>
    /// Read with the index of _grounds, so it must be at least as long.
    /// </summary>
    private static readonly EffectType[] _upon =
    [
        EffectType.Fire, EffectType.SpiderWeb, EffectType.Vines, EffectType.TunnelingHorror_PendingSummon, EffectType.LandMine_BlockTileMovement, EffectType.MacroPlasmaIncinerator_Tile, EffectType.Polearm_ZoneOfControl,
        EffectType.GunnersKillOnSight_MarkedTile, EffectType.Phantasm, EffectType.WeakerRearArmourTile, EffectType.EnvValkyrieStrike, EffectType.Ice,
    ];

    public override string Name => "groundpanel";
    public override int Order => 61;

    public override void Open(GallerySheet sheet)
    {
        sheet.Ground();
        (sheet.Count, sheet.Caption) = (3, ((string[])["burning", "open ground with one thing", "a swamp with more and more"])[sheet.Index]);
        for (var i = 0; i < _grounds.Length; i++)
        {
            // The third sheet takes the first i effects: its first panel is a bare swamp and its
            // last has eleven. The final effect is therefore seen on the second sheet only.
            var (ground, effects) = sheet.Index switch { 0 => (_grounds[i], [EffectType.Fire]), 1 => ("Grass", [_upon[i]]), _ => ("Swamp", _upon[..i]) };
            // Two panels to a row. Integer division drops the remainder toward zero, so i = 5
            // gives the right column and -5 / 2 = -2, which is 488 down.
            var panel = Pieces.Panel("panel", sheet.Body, Align.UpperLeft, i % 2 * 516, -i / 2 * 244, KalnInfoBarHud.Width, KalnInfoBarHud.Height);
            panel.Transform.LocalScale = new(Scale);
            var bar = Shape.New<RectTransform>("Bar", "", panel).Stretch().SceneObject.Add<KalnTileInfoBarHud>();
            bar.Build();
            bar.Show(TileInfoBarData.Create(ground, true, effects, 25, new(), kind => GroundArt.Get("desert", kind)));
        }
    }
}

/// <summary>Shows the battle's panel about abilities: active and passive ones, with long and short texts, and one that is used up.</summary>
internal sealed class AbilityPanelPage : GalleryPage
{
    private const float Scale = 0.78f;

    /// <summary>
    /// Open counts by this list and reads _passive with the same index, so the two must stay
    /// equally long.
    /// </summary>
    private static readonly ActiveAbilityType[] _active =
        [ActiveAbilityType.ForHonor, ActiveAbilityType.HammerOfWrath, ActiveAbilityType.Taunt, ActiveAbilityType.RocketBarrage, ActiveAbilityType.ChainLightning, ActiveAbilityType.Heal];
    private static readonly TriggeredAbilityType[] _passive =
        [TriggeredAbilityType.RaiseSkeletons, TriggeredAbilityType.CouchedLance, TriggeredAbilityType.BattleFocus, TriggeredAbilityType.SaviorProtocols, TriggeredAbilityType.InspiringPresence,
            TriggeredAbilityType.BlisteringAssault];

    public override string Name => "abilitypanel";
    public override int Order => 61;

    public override void Open(GallerySheet sheet)
    {
        sheet.Ground();
        (sheet.Count, sheet.Caption) = (3, ((string[])["active", "passive", "explained outside battles"])[sheet.Index]);
        if (sheet.Index == 2)
        {
            // These buttons need neither the content nor an owner, so the sheet is done before
            // either is made.
            ShowButtons(sheet.Body);
            return;
        }
        var numbers = GameContent.Load(Path.GetDirectoryName(ContentFolder.Of("game"))!).Config.units.abilities;
        var owner = Answers.Create<IVisualUnitData>();
        for (var i = 0; i < _active.Length; i++)
        {
            var panel = Pieces.Panel("panel", sheet.Body, Align.UpperCenter, 0, -i * 244, KalnInfoBarHud.Width, KalnInfoBarHud.Height);
            panel.Transform.LocalScale = new(Scale);
            var bar = Shape.New<RectTransform>("Bar", "", panel).Stretch().SceneObject.Add<KalnAbilityInfoBarHud>();
            bar.Build();
            UnitAbility ability = sheet.Index == 0
                ? new(_active[i], TargetingOptions.KalnNormalAttackOptions, new(5), NumbersOf($"{_active[i]}"), 0, null) : new(_passive[i], new(5), NumbersOf($"{_passive[i]}"), null);
            // Passes false for the last ability only, so Heal is the one shown as used up. The
            // passive sheet skips this, as its abilities are made from triggered types.
            if (sheet.Index == 0) ability.ActiveAbility!.UpdateUsage(i < _active.Length - 1);
            bar.Show(ability, owner, null!);
        }

        static void ShowButtons(EngineObject body)
        {
            var row = Pieces.At(Pieces.Row(body, 40), Align.UpperCenter, 0, -40, 900, 140);
            Add(it => it.ActiveAbilityType = _active[0]);
            Add(it => it.TriggeredAbilityType = _passive[0]);
            Add(it => (it.DamageProfileType, it.PiercingRatio) = (DamageProfileType.Physical, 40));

            void Add(Action<FixedAbilitySelectionHudImage> choose)
            {
                var place = Shape.New<RectTransform>("Fixed", "", row).Size(130, 130).SceneObject;
                // Stays inactive until the image and the choice are set, so that the component
                // does not wake with nothing to explain.
                place.SetActive(false);
                var it = place.Add<FixedAbilitySelectionHudImage>();
                it.AbilitySelectionHudImage = AbilitySelectionHudImage.Create(place);
                choose(it);
                place.SetActive(true);
            }
        }

        // The name of the enum value is the key into the content. An ability without an entry gets
        // an empty configuration, so its panel is still drawn.
        AbilityConfiguration NumbersOf(string id) => numbers.TryGetValue(id, out var known) ? known.ToAbilityConfiguration(new AbilityState(5)) : new AbilityConfiguration();
    }
}
