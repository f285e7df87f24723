using Art;
using Engine;
using KalnMeta;

namespace KalnClient;

/// <summary>The landscape of a part of a campaign, with the places of its battles.</summary>
internal static class CampaignLand
{
    // The winding roads for parts with many battles.
    private static readonly (int Column, int Row)[]
        _long = [(-1, -1), (1, -1), (2, 1), (0, 1), (-2, 2), (-1, 3), (1, 3), (2, 5), (0, 5), (-2, 6), (-1, 7), (1, 7), (2, 9), (0, 9), (0, 12)],
        _short = [(-1, -1), (1, 0), (2, 2), (0, 3), (-2, 5), (0, 6), (2, 8), (0, 11)];

    /// <summary>A winding road for a part of a long campaign.</summary>
    public static IReadOnlyList<(int Column, int Row)> LongRoad => _long;

    public static readonly Color Ambient = new(0.46f, 0.54f, 0.80f);
    public static Mood Mood => Mood.Day with { Haze = new(0.13f, 0.19f, 0.29f) };

    public static (int Column, int Row)[] GetStops(ICampaignProgression campaign, int part)
    {
        var stops = campaign.LevelsPerPart > _short.Length ? _long : _short;
        // Every second part is mirrored, so that neighbouring parts look different.
        return part % 2 == 0 ? stops : [.. stops.Select(stop => (-stop.Column, stop.Row))];
    }

    /// <summary>The landscape's theme is that of the board for the part's first battle.</summary>
    public static string GetTheme(ICampaignProgression campaign, int part) =>
        ContentUniverse.GetTheme(campaign.GetCampaignBattle(part * campaign.LevelsPerPart)?.boardId ?? "").ToString();

    /// <summary>The colour of the sky. It is that of the distant land, which hides the land's edge.</summary>
    public static Color GetHaze(ICampaignProgression campaign, int part) => GetHaze(GetTheme(campaign, part));
    public static Color GetHaze(string theme) => Color.Rgb(theme switch { "temperate" => 0x697F91, "arctic" => 0x6D839E, "voyamere" => 0x687998, "mars" => 0x707991, _ => 0x778092 });

    /// <summary>The light around the next battle. It has the colour of the campaign's enemies.</summary>
    public static (Color Color, Material? Material) GetLight(ICampaignProgression campaign) => KalnVisuals.FindCampaignVisual(campaign.CampaignType, campaign.CampaignId, 0)?.ActiveLevelButtonMaterial is { } own
        ? (Color.White, own) : ((campaign.GetBossId(0) is { } boss ? UnitArt.Look(boss).Faction.Glow : Palette.Gold).WithAlpha(0.8f), null);

    /// <summary>Prepares the pictures and models of a part in the background.</summary>
    public static Task Prepare(ICampaignProgression campaign, int part, string heroId) => PlaceArt.Prepare(GetTheme(campaign, part), GetWhoStandsThere(campaign, part, heroId));

    private static List<UnitLook> GetWhoStandsThere(ICampaignProgression campaign, int part, string heroId) =>
        campaign.GetBossId(part) is { } boss ? [UnitArt.Look(heroId), UnitArt.Look(boss) with { IsBoss = true }] : [UnitArt.Look(heroId)];

    /// <param name="reached">The number of the part's battles up to which the road is open.</param>
    public static SceneObject Build(ICampaignProgression campaign, int part, int reached)
    {
        var (theme, stops, seed) = (GetTheme(campaign, part), GetStops(campaign, part), part + campaign.CampaignIndex * 7 + (int)campaign.CampaignType * 31 + 1);
        return PlaceArt.Country(theme, stops.SkipLast(1).Select((stop, i) => (stop, stops[i + 1], i < reached)), seed);
    }

    /// <summary>A part of the landscape seen from close by, with the player's hero and the boss.</summary>
    public static SceneObject BuildNear(ICampaignProgression campaign, int part, string heroId, bool isWide)
    {
        (int, int)[] stops = [(-2, 0), (0, 2), (1, 4), (-1, 6), (0, 9)];
        var land = PlaceArt.Country(GetTheme(campaign, part), stops.SkipLast(1).Select((stop, i) => (stop, stops[i + 1], i < 2)), 5);
        Stand(UnitArt.Model(UnitArt.Look(heroId)), land, PlaceArt.At(1, 2), 1.5f, 205);
        if (campaign.GetBossId(part) is { } boss) Stand(UnitArt.Model(UnitArt.Look(boss) with { IsBoss = true }), land, PlaceArt.At(3, 5), isWide ? 2 : 1.8f, 195);
        return land;
    }

    /// <summary>Puts a model on the landscape.</summary>
    public static void Stand(SceneObject it, SceneObject land, Vector3 place, float size, float turn)
    {
        var transform = it.Transform;
        transform.SetParent(land.Transform, false);
        (transform.LocalPosition, transform.LocalScale, transform.LocalAngles) = (place, new(size), new(0, turn, 0));
        // Somebody who looks left holds the weapon as those do who look left on the board.
        UnitArt.FightFor(it, isFriend: turn < 180);
    }
}
