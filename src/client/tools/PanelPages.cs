using Art;
using Engine;
using Engine.Views;
using KalnBattle;

namespace KalnClient;

/// <summary>Bars of both sides over every kind of land, from unhurt to nearly dead: who stands where has to be seen at a glance.</summary>
sealed class BarsPage : GalleryPage
{
    static readonly string[] lands = ["desert", "temperate", "arctic", "voyamere", "mars"];
    static readonly int[] healths = [100, 50, 20, 2];

    public override string Name => "bars";
    public override int Order => 61;

    public override void Open(GallerySheet sheet)
    {
        sheet.Bare = true;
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
            }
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
