using Art;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>Bars of both sides over every kind of land, from unhurt to nearly dead: who stands where has to be seen at a glance.</summary>
sealed class BarsPage : GalleryPage
{
    static readonly string[] lands = ["desert", "temperate", "arctic", "voyamere", "mars"];
    static readonly int[] healths = [100, 50, 20, 2];

    public override string Name => "bars";
    public override int Order => 61;

    /// <summary>What a blow would do from there: health, armour and shield before it, what it takes of each at least and at most, its kind, and how likely each hit is blocked.</summary>
    static readonly (int Health, int Armor, int Shield, (int, int) FromHealth, (int, int) FromArmor, (int, int) FromShield, DamageType Kind, int Block)[] blows =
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
        camera.Transform.Position = Vector3.Transform(new(0, 0, -97), Quaternion.CreateFromAxisAngle(Vector3.UnitX, 56 * MathF.PI / 180));
        camera.Transform.LookAt(default);
        WidgetPool widgets = new();
        var bars = new Menu<KalnUnitHudsContainer>(container => container.Init(widgets)).Get()!;
        for (var row = 0; row < lands.Length * 2; row++)
            for (var column = 0; column < healths.Length; column++)
            {
                var (isOwn, land) = (row % 2 == 0, lands[row / 2]);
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
                hud.ChangeRemainingHealth(healths[column]);
                hud.HidePrediction();
                if (sheet.Index == 1) Predict(hud, blows[column]);
            }
    }

    static void Predict(KalnUnitHud hud, (int Health, int Armor, int Shield, (int, int) FromHealth, (int, int) FromArmor, (int, int) FromShield, DamageType Kind, int Block) blow)
    {
        hud.ChangeRemainingHealth(blow.Health);
        if (blow.Shield > 0)
        {
            hud.InitShield(blow.Shield);
            hud.ChangeRemainingShield(blow.Shield);
        }
        MinMaxDamage health = new(blow.FromHealth.Item1, blow.FromHealth.Item2), armor = new(blow.FromArmor.Item1, blow.FromArmor.Item2), shield = new(blow.FromShield.Item1, blow.FromShield.Item2);
        hud.ShowPrediction(new()
        {
            CurrentHealth = blow.Health, CurrentArmor = blow.Armor, CurrentShield = blow.Shield, DamageType = blow.Kind, DefaultScenario = new(100 - blow.Block, new(health, armor, shield)), BlockScenarios = blow.Block > 0 ? [new(blow.Block, default)] : [],
            AccurateHealthDamage = health, AccurateArmorDamage = armor, AccurateShieldDamage = shield, TotalDamage = health,
        });
    }
}

/// <summary>What the panel of a battle says of the ground: each kind with something upon it, then one with more and more.</summary>
sealed class GroundPanelPage : GalleryPage
{
    const float Scale = 0.78f;

    static readonly string[] grounds = ["Grass", "Hill", "Shrub", "DryBush", "Swamp", "Trench", "FirstAid", "Rock", "Bridge", "BrokenIce", "LightCover", "Teleport"];
    static readonly EffectType[] upon =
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
        for (var i = 0; i < grounds.Length; i++)
        {
            var (ground, effects) = sheet.Index switch { 0 => (grounds[i], [EffectType.Fire]), 1 => ("Grass", [upon[i]]), _ => ("Swamp", upon[..i]) };
            var panel = Pieces.Panel("panel", sheet.Body, Align.UpperLeft, i % 2 * 516, -i / 2 * 244, KalnInfoBarHud.Width, KalnInfoBarHud.Height);
            panel.Transform.LocalScale = new(Scale);
            var bar = Shape.New<RectTransform>("Bar", "", panel).Stretch().SceneObject.Add<KalnTileInfoBarHud>();
            bar.Build();
            bar.Show(TileInfoBarData.Create(ground, true, effects, 25, new(), kind => GroundArt.Get("desert", kind)));
        }
    }
}

/// <summary>What the panel of a battle says of abilities: active and passive ones, with long texts and short ones, and one that is used up.</summary>
sealed class AbilityPanelPage : GalleryPage
{
    const float Scale = 0.78f;

    static readonly ActiveAbilityType[] active =
        [ActiveAbilityType.ForHonor, ActiveAbilityType.HammerOfWrath, ActiveAbilityType.Taunt, ActiveAbilityType.RocketBarrage, ActiveAbilityType.ChainLightning, ActiveAbilityType.Heal];
    static readonly TriggeredAbilityType[] passive =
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
            ShowButtons(sheet.Body);
            return;
        }
        var numbers = GameContent.Load(Path.GetDirectoryName(ContentFolder.Of("game"))!).Config.units.abilities;
        var owner = Answers.Create<IVisualUnitData>();
        for (var i = 0; i < active.Length; i++)
        {
            var panel = Pieces.Panel("panel", sheet.Body, Align.UpperCenter, 0, -i * 244, KalnInfoBarHud.Width, KalnInfoBarHud.Height);
            panel.Transform.LocalScale = new(Scale);
            var bar = Shape.New<RectTransform>("Bar", "", panel).Stretch().SceneObject.Add<KalnAbilityInfoBarHud>();
            bar.Build();
            UnitAbility ability = sheet.Index == 0
                ? new(active[i], TargetingOptions.KalnNormalAttackOptions, new(5), NumbersOf($"{active[i]}"), 0, null) : new(passive[i], new(5), NumbersOf($"{passive[i]}"), null);
            if (sheet.Index == 0) ability.ActiveAbility!.UpdateUsage(i < active.Length - 1);
            bar.Show(ability, owner, null!);
        }

        static void ShowButtons(EngineObject body)
        {
            var row = Pieces.At(Pieces.Row(body, 40), Align.UpperCenter, 0, -40, 900, 140);
            Add(it => it.ActiveAbilityType = active[0]);
            Add(it => it.TriggeredAbilityType = passive[0]);
            Add(it => (it.DamageProfileType, it.PiercingRatio) = (DamageProfileType.Physical, 40));

            void Add(Action<FixedAbilitySelectionHudImage> choose)
            {
                var place = Shape.New<RectTransform>("Fixed", "", row).Size(130, 130).SceneObject;
                place.SetActive(false);
                var it = place.Add<FixedAbilitySelectionHudImage>();
                it.AbilitySelectionHudImage = AbilitySelectionHudImage.Create(place);
                choose(it);
                place.SetActive(true);
            }
        }

        AbilityConfiguration NumbersOf(string id) => numbers.TryGetValue(id, out var known) ? known.ToAbilityConfiguration(new AbilityState(5)) : new AbilityConfiguration();
    }
}
