/*
 * Shows the player's heroes and machine on a stage, with light and banners that follow the chosen
 * decorations. ProfileLooks turns the config of a theme or the id of a banner into colours and
 * signs, and ProfileHall builds objects from them. Create has to come first, as it opens the stage
 * and sets the fields. After it, Show and ShowDecoration can be called in either order, because
 * each replaces only the objects it made. The banners hang on the given place and not on the
 * stage, so the component switches them on and off itself.
 */
using Art;
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The looks of profile decorations. A hall has the colours of a faction, a campaign or a season; a banner has an icon.</summary>
internal static class ProfileLooks
{
    /// <summary>
    /// Used when a theme has no season, no faction and no campaign listed in _halls.
    /// </summary>
    private static readonly (Color High, Color Low, Color Shine) _plain = (Color.Rgb(0x14204E), Color.Rgb(0x355AA8), Color.Rgb(0x6FC8FF));

    /// <summary>
    /// Each key is both the id of an ornament and the name of the sign drawn on its banner. An
    /// ornament that is neither listed here nor the default fails Has and can't be selected.
    /// </summary>
    private static readonly Dictionary<string, string> _bannerColors = new()
    {
        ["sun"] = "gold", ["moon"] = "violet", ["mountain"] = "goldLow", ["tree"] = "green", ["fire"] = "enemy",
    };

    /// <summary>The colours of halls for campaigns, by the campaign's id.</summary>
    private static readonly Dictionary<string, (Color High, Color Low, Color Shine)> _halls = new()
    {
        ["campaign1"] = (Color.Rgb(0x2C1612), Color.Rgb(0x8E4426), Color.Rgb(0xFFB060)),
        ["campaign2"] = (Color.Rgb(0x10302C), Color.Rgb(0x2E7C6A), Color.Rgb(0x8CF0D0)),
        ["mirror1"] = (Color.Rgb(0x1C3012), Color.Rgb(0x5E8A2C), Color.Rgb(0xD8F070)),
        ["elite1"] = (Color.Rgb(0x2E1014), Color.Rgb(0xA02C34), Color.Rgb(0xFFD060)),
        ["elite2"] = (Color.Rgb(0x201440), Color.Rgb(0x5E40A8), Color.Rgb(0xE0B0FF)),
        ["eliteMirror1"] = (Color.Rgb(0x102434), Color.Rgb(0x3C7088), Color.Rgb(0xFFE890)),
    };

    /// <returns>Null for the default hall.</returns>
    public static Sprite? Sign(PlayerProfileAssetConfigDto? theme) =>
        SeasonLook.Of(theme?.id) is { } season ? Theme.Icon(season.Sign) : theme?.extraData is not { } from ? null : from.factionId != null ? KalnVisuals.FactionSprite(from.factionId) : from.campaignId != null ? Theme.Icon("flag") : null;

    /// <summary>
    /// A season comes before a faction, and a faction before a campaign. Seasons and factions mix
    /// their main colour with ink in the same two shares, 0.62 and 0.18.
    /// </summary>
    public static (Color High, Color Low, Color Shine) Hall(PlayerProfileAssetConfigDto? theme)
    {
        // Some seasons have the same light, so that the colour of their air is mixed in.
        if (SeasonLook.Of(theme?.id) is { } season) return (season.Cloth.Mix(Palette.Ink, 0.62f), season.Cloth.Mix(Palette.Ink, 0.18f), season.Light.Mix(season.Air, 0.2f));
        // "campaign1" gives its own three colours, while an unlisted or missing campaign gives
        // _plain, as does a null theme.
        if (theme?.extraData?.factionId is not { } factionId) return _halls.GetValueOrDefault(theme?.extraData?.campaignId ?? "", _plain);
        var faction = Faction.Get(factionId);
        return (faction.Main.Mix(Palette.Ink, 0.62f), faction.Main.Mix(Palette.Ink, 0.18f), faction.Glow.Light(0.1f));
    }

    /// <summary>Whether the decoration has a look. Newer content may contain unknown ones.</summary>
    public static bool Has(PlayerProfileAssetConfigDto asset) => asset.type == PlayerProfileAssetType.Ornament ? asset.id == PlayerProfile.DEFAULT_ORNAMENT || Banner(asset.id) != null
        : asset.id == PlayerProfile.DEFAULT_THEME || SeasonLook.Of(asset.id) != null || asset.extraData is { } from && (from.factionId != null || _halls.ContainsKey(from.campaignId ?? ""));

    /// <summary>Null when the id is not that of a banner.</summary>
    public static (string Sign, string Color)? Banner(string? ornamentId) => ornamentId != null && _bannerColors.TryGetValue(ornamentId, out var color) ? (ornamentId, color) : null;
}

/// <summary>The player's heroes as a group in front of their machine of war, in the chosen hall.</summary>
public sealed class ProfileHall : Behaviour
{
    private static readonly Color _ambient = new(0.46f, 0.50f, 0.82f);

    /// <summary>The places of the heroes, from the middle outwards.</summary>
    private static readonly (float X, float Z, float Turn, float Size)[] _places =
        [(0, -1.3f, 194, 0.86f), (-1.6f, 0.5f, 180, 0.80f), (1.6f, 0.5f, 204, 0.80f), (-3.1f, 2.2f, 172, 0.84f), (3.1f, 2.2f, 212, 0.84f)];

    /// <summary>
    /// _heroes also holds the machine, since Put adds everything it makes. Both lists own their
    /// objects, which are destroyed before new ones are built.
    /// </summary>
    private readonly List<SceneObject> _heroes = [], _banners = [];
    private PageStage _stage = null!;
    private SceneObject? _light;
    private RectTransform _place = null!;
    private IPlayerProgression _player = null!;
    /// <summary>
    /// Starts as an empty group, so a first Show without heroes and machine returns at once.
    /// </summary>
    private (string[] Heroes, string? Machine) _shown = ([], null);
    /// <summary>
    /// Null until the first light is built, so the first theme never counts as unchanged.
    /// </summary>
    private string? _theme;

    public static ProfileHall Create(RectTransform place, IPlayerProgression player)
    {
        var stage = PageStage.Open(place, Mood.Stage, _ambient);
        var it = stage.SceneObject.Add<ProfileHall>();
        (it._stage, it._place, it._player) = (stage, place, player);
        // False keeps the local position of each part, so it is placed relative to the stage.
        foreach (var part in (ReadOnlySpan<SceneObject>)[StageArt.Hall(), StageArt.Podium(Palette.Gold)]) part.Transform.SetParent(it.Transform, false);
        stage.Look(new(0, 3.4f, -18.2f), new(0, 2.25f, 0), 21.5f, 1.05f);
        return it;
    }

    public void Show(string[] heroes, string? machine)
    {
        // The order counts: the same heroes in another order are built again, as they stand in
        // other places. The array itself is kept and not copied, so a caller has to pass a new one
        // for a new group instead of changing the old.
        if (heroes.SequenceEqual(_shown.Heroes) && machine == _shown.Machine) return;
        _shown = (heroes, machine);
        foreach (var place in _heroes) Destroy(place);
        _heroes.Clear();
        // There are five places. Seven ids show the first five, and two ids fill the middle and
        // the place at -1.6.
        for (var i = 0; i < Math.Min(heroes.Length, _places.Length); i++) Put(heroes[i], _places[i], 0);
        // Stands at depth 4.4, beyond the last heroes at 2.2, and is raised by 0.9 and enlarged to
        // 1.5.
        if (machine != null) Put(machine, (0, 4.4f, 190, 1.5f), 0.9f);
    }

    /// <param name="theme">The theme of the hall.</param>
    /// <param name="ornament">The banners at its sides.</param>
    public void ShowDecoration(string? theme, string? ornament)
    {
        ShowLight(theme ?? PlayerProfile.DEFAULT_THEME);
        foreach (var banner in _banners) Destroy(banner);
        _banners.Clear();
        // The old banners are already gone here, so a null, default or unlisted ornament leaves
        // the sides empty.
        if (ProfileLooks.Banner(ornament) is not { } look) return;
        foreach (var corner in (ReadOnlySpan<Align>)[Align.UpperLeft, Align.UpperRight])
        {
            // The offset changes its sign with the corner, 14 from the left and -14 from the
            // right, so that the two mirror each other.
            var banner = At(Shape.New<Image>("Banner", "line", _place), corner, corner == Align.UpperLeft ? 14 : -14, 10, 132, 300);
            // Keeps the banner's image from catching taps meant for the controls around it.
            banner.RaycastTarget = false;
            Shade("up", $"{look.Color}/90", banner, 5, 5, 5, 5);
            Light($"{look.Color}/50", banner, Align.MiddleCenter, 0, 20, 260, 260);
            Sign(look.Sign, "white", banner, Align.MiddleCenter, 0, 20, 92);
            // Makes the banner the first child of the place, ahead of what was there before.
            banner.Transform.SiblingIndex = 0;
            _banners.Add(banner.SceneObject);
        }
        // Decorations may change while the component is disabled. Without this the new banners
        // would be visible until it is next switched.
        SwitchBanners(ActiveAndEnabled);
    }

    public void Fit() => _stage.Fit();

    protected override void OnEnabled() => SwitchBanners(true);
    protected override void OnDisabled() => SwitchBanners(false);

    private void SwitchBanners(bool isOn)
    {
        foreach (var banner in _banners) banner.SetActive(isOn);
    }

    /// <summary>
    /// Rebuilds the light only for another theme id, so a change of ornament alone leaves it in
    /// place.
    /// </summary>
    private void ShowLight(string theme)
    {
        if (theme == _theme) return;
        _theme = theme;
        if (_light != null) Destroy(_light);
        // Hall accepts a null config, so an id without one gets the plain colours.
        var (high, low, shine) = ProfileLooks.Hall(_player.GetPlayerProfileAssetConfig(PlayerProfileAssetType.Theme, theme));
        _light = PlaceArt.Sanctum(high, low, shine, 3.9f, 4.6f);
        _light.Transform.SetParent(Transform, false);
    }

    /// <summary>
    /// Turn is an angle about the vertical axis, and Size scales all three axes alike. Adding the
    /// object to _heroes lets the next Show destroy it.
    /// </summary>
    private void Put(string id, (float X, float Z, float Turn, float Size) place, float height)
    {
        var hero = new SceneObject("Hero");
        hero.Transform.SetParent(Transform, false);
        (hero.Transform.LocalPosition, hero.Transform.LocalAngles, hero.Transform.LocalScale) = (new(place.X, height, place.Z), new(0, place.Turn, 0), new(place.Size));
        PageStage.Load(id, hero.Add<GameObjectFromAssetBundle>());
        _heroes.Add(hero);
    }
}
