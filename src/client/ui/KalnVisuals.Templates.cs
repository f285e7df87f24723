/*
 * Reads the shared templates, materials and textures from the static `_configuration` that `Init`
 * stores. Until `Init` has run that field is null, and the `?.` lookups then give null or a
 * substitute instead of throwing, so callers must handle a null result wherever the return type
 * allows one. Campaign looks take a longer path: `FindCampaignVisual` searches by key,
 * `GetCampaignVisual` adds a logged substitute when nothing is found, and the getters for stage
 * asset and colours build on that.
 */
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

// Templates, materials and textures, as the catalogue has them. What it lacks is made in code by whoever shows it.
public static partial class KalnVisuals
{
    /// <returns>None for an id that the catalogue lacks. Whoever made the content reads of it.</returns>
    public static SceneObject? ProductVisualPrefab(string productVisualsId)
    {
        // The pattern fails alike for a missing configuration, an unknown id and an entry whose
        // `SceneObject` is null, so each of them ends in the warning below. If ids repeat, the
        // first entry counts, even when its `SceneObject` is null.
        if (_configuration?.ProductVisuals.FirstOrDefault(it => it.Id == productVisualsId)?.SceneObject is { } known) return known;
        Log.Write(LogKind.Warning, $"The Id product visual id: \"{productVisualsId}\" doesn't exist.");
        return null;
    }

    /// <summary>Above rewards that an event adds.</summary>
    public static SceneObject? GetRewardHeaderWidgetIfPossible(IAdditionalLootSourceData? additionalLootSourceData) => additionalLootSourceData switch
    {
        GameModeExtraRewardEventModuleData => _configuration?.LiveEventGameModeExtraRewardHeaderWidget,
        HeroReleaseEventAdditionalLootSourceData => _configuration?.LiveEventHeroReleaseEventHeaderWidget,
        _ => null,
    };

    public static SceneObject? HexMeshPrefab => _configuration?.HexMeshPrefab;
    public static SceneObject? WhereToFindUtilHeroReleaseEventPrefab => _configuration?.HeroReleaseEventEmblemPrefab;
    public static AssetReference<SceneObject>? GetSpritePrefabReference() => _configuration?.SpritePrefab;
    public static AssetReference<SceneObject>? GetCompositeSpritePrefabReference() => _configuration?.CompositeSpritePrefab;

    /// <summary>What a campaign looks like: one of its parts may have a look of its own.</summary>
    public static IdToCampaignVisuals GetCampaignVisual(CampaignType campaignType, string campaignId, int part) => FindCampaignVisual(campaignType, campaignId, part)
        ?? AssertAndReturn($"{campaignType}_{campaignId}_{part}", new IdToCampaignVisuals { StageAsset = _configuration?.FallbackStageAsset, Colors = _configuration?.FallbackCampaignBottomColors ?? new() });

    /// <summary>The same for whoever has a look for those that the catalogue lacks.</summary>
    public static IdToCampaignVisuals? FindCampaignVisual(CampaignType campaignType, string campaignId, int part)
    {
        // The part's own key goes first, because the shorter one would hide it. For campaign "c1"
        // and part 2 the search tries "{campaignType}_c1_2", then "{campaignType}_c1".
        var key = $"{campaignType}_{campaignId}";
        return Find($"{key}_{part}") ?? Find(key);

        // Ids must match exactly, including case. The empty array stands in for a missing
        // configuration, since `Array.Find` throws on null.
        static IdToCampaignVisuals? Find(string id) => Array.Find(_configuration?.CampaignVisuals ?? [], it => it.Id == id);
    }

    /// <summary>
    /// A campaign without an entry gives the fallback asset and logs a warning on each call. An
    /// entry that exists but has no `StageAsset` gives null, not the fallback.
    /// </summary>
    public static AssetReference<SceneObject>? GetCampaignStageAsset(CampaignType campaignType, string campaignId, int part) => GetCampaignVisual(campaignType, campaignId, part).StageAsset;
    public static MultiColor GetCampaignColors(CampaignType campaignType, string campaignId, int part) => GetCampaignVisual(campaignType, campaignId, part).Colors;
    /// <summary>
    /// Reads the fallback directly, so nothing is searched or logged.
    /// </summary>
    public static AssetReference<SceneObject>? GetFallbackCampaignStageAsset() => _configuration?.FallbackStageAsset;

    public static Material? AffinityMaterial(UnitAffinity affinity) => _configuration?.AffinityMaterial(affinity);
    public static Material? UnitRarityBackgroundGradientMaterial(Rarity rarity) => _configuration?.UnitRarityBackgroundGradientMaterial(rarity);
    public static Material? GetCampaignEventRarityBackgroundMaterial(Rarity unitRarity) => _configuration?.CampaignEventRarityBackgroundMaterial(unitRarity);
    public static Material? GetUnitTeleportMaterial() => _configuration?.UnitTeleportMaterial;
    /// <summary>
    /// Unlike the material getters around it, this one replaces a null with a shared material from
    /// `Art`, so callers need no null check.
    /// </summary>
    public static Material GetUIGreyScaleMaterial() => _configuration?.UIGreyScaleMaterial ?? Art.Materials.Grey;
    public static Material? DisabledElementMaterial => _configuration?.DisabledElementMaterial;
    public static Material? DisabledTokenMaterial => _configuration?.DisabledTokenMaterial;
    public static Material? HighlightMaterial => _configuration?.HighlightMaterial;
    public static Material? UiFxSheenMaterial => _configuration?.UiFxSheenMaterial;
    public static Material? RadialFillUpMaterial => _configuration?.RadialFillupMaterial;

    public static Texture? GetUnitRarityLutTexture(Rarity unitRarity) => _configuration?.UnitRarityLutTexture(unitRarity);
    public static Texture? GetCampaignEventRarityLUT(Rarity unitRarity) => _configuration?.CampaignEventRarityLUT(unitRarity);
}
