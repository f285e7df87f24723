/*
 * Looks up pictures and colours in _configuration, the catalogue, and mostly answers null when
 * there is no catalogue or no entry, which callers use to fall back to drawn pictures or theme
 * colours. Lists with ids go through Own, while the catalogue's own lookup methods are called only
 * after a check that their list is filled. Single colours go through Seen, which drops invisible
 * ones. ItemStatSign, the BattleHud colours and Frame choose the substitute themselves.
 * WhereToFindSprite goes by the type of the place, and a campaign place gets a picture only if the
 * campaign list has entries.
 */
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

// Pictures that only the catalogue can have. Where it has none, the caller draws one.
public static partial class KalnVisuals
{
    /// <summary>
    /// Null covers four cases alike: no list, an empty one, no entry with this id, and an entry
    /// without a picture. With duplicate ids the first entry counts, even if its picture is
    /// missing. The length check also keeps a null array from Array.Find, which would throw.
    /// </summary>
    private static Sprite? Own(IdToSprite[]? sprites, string? id) => sprites is { Length: > 0 } ? Array.Find(sprites, it => it.Id == id)?.Sprite : null;

    public static Sprite? GetTileInfoSprite(string tileId) => Own(_configuration?.TileInfoSprites, tileId);
    public static Sprite? ConsumableSprite(string? consumableId) => Own(_configuration?.ConsumableSprites, consumableId);
    public static Sprite? SurvivalBoostIcon(string? boostId) => Own(_configuration?.SurvivalBoostsIcons, boostId);
    /// <summary>
    /// The ids in this list have to be spelled like the enum's names, since the type is turned into
    /// text for the comparison.
    /// </summary>
    public static Sprite? GuildImprovementSprite(GuildImprovementType improvementType) => Own(_configuration?.GuildImprovementSprites, $"{improvementType}");
    public static Sprite? PowerLevelUpSequenceScreenFeatureIcon(string? iconId) => Own(_configuration?.PowerLevelUpSequenceScreenFeatureIcons, iconId);
    public static Sprite? FactionCoinsSprite(string? factionId) => Own(_configuration?.FactionCoinsSprites, factionId);
    /// <summary>
    /// These entries are of another type than IdToSprite, so Own can't search them. The list itself
    /// must not be null once there is a catalogue.
    /// </summary>
    public static Sprite? GuildBossReplaySprite(string? iconId) => _configuration?.GuildBossReplaySprites.Find(it => it.id == iconId)?.sprite;
    /// <summary>
    /// Id and type must both match, so a campaign can have a different picture for each type. The
    /// empty array stands in for a missing catalogue, because Array.Find throws on null.
    /// </summary>
    public static Sprite? CampaignSprite(string? campaignId, CampaignType campaignType) =>
        Array.Find(_configuration?.CampaignSprites ?? [], it => it.CampaignType == campaignType && it.CampaignId == campaignId)?.Sprite;

    public static Sprite? MedalSprite(Medal medal) => Find(_configuration?.MedalSpriteMap, medal);
    public static Sprite? WaveRaritySprite(Rarity rarity) => Find(_configuration?.WaveRaritySpriteMap, rarity);

    /// <summary>The icon of a hero's statistic, as it stands beside its number.</summary>
    public static (Sprite? Sprite, Color Color) ItemStatSign(ItemStat stat)
    {
        var (sign, color, _) = StatChange.LookOf(stat);
        // White goes with the catalogue's picture, which has its own colours. The theme's icon
        // comes with the colour that LookOf names for the statistic.
        return Own(_configuration?.ItemStatSprites, stat.GetStringValue()) is { } own ? (own, Color.White) : (Engine.Views.Theme.Icon(sign), Engine.Views.Theme.Color(color));
    }

    // A list of the catalogue has pictures for all of a kind or is empty. What a filled list lacks gets the picture for unknown things.

    public static Sprite? AffinityCoinsSprite(UnitAffinity affinity) => _configuration is { _affinityCoinsSprites.Count: > 0 } own ? own.AffinityCoinSprite(affinity) : null;
    /// <summary>
    /// The pattern fails for a missing catalogue, a null list and an empty list alike.
    /// AffinityClassSprite then takes an icon of the theme instead.
    /// </summary>
    public static Sprite? ClassSprite(UnitClass unitClass) => _configuration is { _unitClassSpriteMap.Count: > 0 } own ? own.ClassSprite(unitClass) : null;

    /// <summary>The icon of a resource beside amounts and prices.</summary>
    public static Sprite? MediumResourceSprite(ResourceType resourceType) => _configuration is { _mediumResourceSpriteMap.Count: > 0 } own ? own.MediumResourceSprite(resourceType) : null;

    /// <summary>The icon of a resource as a reward.</summary>
    public static Sprite? LargeResourceSprite(ResourceType resourceType) => _configuration is { _largeResourceSpriteMap.Count: > 0 } own ? own.LargeResourceSprite(resourceType) : null;

    /// <summary>
    /// The check looks at the same list that the lookup is meant for: with no frames for machines
    /// of war the result is null for them, even if the usual frames are filled. Unlike the patterns
    /// below, it needs the chosen array not to be null.
    /// </summary>
    public static Sprite? UnitRarityFrameSprite(Rarity rarity, bool forMachinesOfWar) =>
        _configuration is { } own && (forMachinesOfWar ? own.MoWUnitRarityFrameSprites : own.UnitRarityFrameSprites).Length > 0 ? own.UnitRarityFrameSprite(rarity, forMachinesOfWar) : null;
    public static Sprite? UnitRarityAbilityFrameSprite(Rarity rarity) => _configuration is { UnitRarityAbilityFrameSprites.Length: > 0 } own ? own.UnitRarityAbilityFrameSprite(rarity) : null;
    public static Sprite? UnitRarityDetailScreenFrameSprite(Rarity rarity) => _configuration is { UnitRarityDetailScreenFrameSprites.Length: > 0 } own ? own.UnitRarityDetailScreenFrameSprite(rarity) : null;
    public static Sprite? UnitRaritySmallFrameSprite(Rarity rarity) => _configuration is { UnitRaritySmallFrameSprites.Length: > 0 } own ? own.UnitRaritySmallFrameSprite(rarity) : null;

    public static Color? GetUnitRarityFxColor(Rarity unitRarity) => _configuration is { UnitRarityFxColors.Length: > 0 } own ? own.UnitRarityFxColor(unitRarity) : null;
    /// <summary>
    /// The affinity's number must be below the count: three colours serve the numbers 0 to 2, and
    /// number 3 gives null. AffinityClassSprite then takes a colour of the theme.
    /// </summary>
    public static Color? AffinityColor(UnitAffinity affinity) => _configuration is { } own && own._affinityColorMap.Count > (int)affinity ? own.AffinityColor(affinity) : null;
    public static Color? StaminaColor() => Seen(_configuration?.StaminaColor);

    /// <summary>Numbers of a unit that nothing changes, and those that something raises or lowers.</summary>
    public static Color BattleHudDefaultStatColor => Seen(_configuration?.BattleHudDefaultStatColor) ?? Engine.Views.Theme.Color("text");
    /// <summary>
    /// Never null, unlike StaminaColor: a missing or fully transparent colour is replaced by the
    /// theme's.
    /// </summary>
    public static Color BattleHudModifiedStatColor => Seen(_configuration?.BattleHudModifiedStatColor) ?? Engine.Views.Theme.Color("green");
    public static Color BattleHudDecreasedStatColor => Seen(_configuration?.BattleHudDecreasedStatColor) ?? Engine.Views.Theme.Color("enemy");

    /// <summary>The fillings of the bar of a hero's shards: usual ones, and those of the two events that bring heroes.</summary>
    public static ShardProgressBarVisuals ShardProgressBarSprites() => _configuration?.ShardProgressBarSprites ?? new();

    public static Color? DisabledElementColor() => Seen(_configuration?.DisabledElementColor);
    /// <summary>
    /// With four colours in the list, a type with the number 4 gets the default colour, or null if
    /// that is missing or invisible. A colour from the list is returned without the check for
    /// visibility.
    /// </summary>
    public static Color? ResourceTypeColor(ResourceType resourceType) =>
        _configuration is { } own && own._resourceTypeColors.Count > (int)resourceType ? own.ResourceTypeColor(resourceType) : Seen(_configuration?.DefaultResourceTypeColor);

    /// <summary>
    /// An alpha of 0 counts as no colour, so that the caller's substitute is used instead of
    /// something invisible. Any alpha above 0 passes unchanged.
    /// </summary>
    private static Color? Seen(Color? color) => color is { A: > 0 } ? color : null;

    /// <summary>The picture of a place in the game where something can be found.</summary>
    public static Sprite? WhereToFindSprite(IWhereToFindData? place) => _configuration is not { } own ? null : place switch
    {
        WhereToFind_CampaignBattleLocation_Data it when own.WhereToFindCampaignSprites.Count > 0 => own.WhereToFindUtilChapterSprite(new CampaignAddress(it.Location.LocationIndex, it.Location.CampaignType, it.Location.CampaignId)),
        WhereToFind_GuildBossLocation_Data or WhereToFind_GuildBossCrateLocation_Data or WhereToFind_GuildBossSeasonCrateLocation_Data or WhereToFind_GuildBossGeneralRewardLocation_Data => own.WhereToFindUtilGuildBossSprite,
        WhereToFind_TreasureBeachLocation_Data or WhereToFind_TreasureBeachGeneralRewardLocation_Data => own.WhereToFindUtilTreasureBeachSprite,
        WhereToFind_PvpLocation_Data or WhereToFind_PvpGeneralRewardLocation_Data or WhereToFind_PvpProgressChestLocation_Data or WhereToFind_PvpSeasonChestLocation_Data => own.WhereToFindUtilPvpSprite,
        WhereToFind_SyncPvpLocation_Data or WhereToFind_SyncPvpProgressChestLocation_Data or WhereToFind_SyncPvpSeasonChestLocation_Data or WhereToFind_SyncPvpAllChestsLocation_Data => own.SyncPvpStaminaTokenSprite,
        WhereToFind_WavesLocation_Data or WhereToFind_WavesProgressChestReward_Data => own.WhereToFindUtilWavesSprite,
        WhereToFind_QuestLocation_Data => own.WhereToFindUtilQuestSprite,
        WhereToFind_GuildQuestsLocation_Data => own.WhereToFindUtilGuildQuestsSprite,
        WhereToFind_GuildScreen_Data => own.GuildSprite,
        WhereToFind_HeroDetailScreenOverview_Data => own.WhereToFindHeroCollectionSprite,
        WhereToFind_ResourceCraftingLocation_Data or WhereToFind_ItemBurning_Data => own.WhereToFindForgeSprite,
        WhereToFind_ElderShopLocation_Data => own.ElderShopSprite,
        WhereToFind_OfferLocation_Data => own.WhereToFindUtilShopSprite,
        WhereToFind_BattlePassRewardLocation_Data => own.BattlePassSprite,
        WhereToFind_LinearHeroEventLocation_Data => own.WhereToFindLinearHeroEventSprite,
        WhereToFind_LegendaryEventLocation_Data or WhereToFind_LegendaryEventOfSpecificUnitLocation_Data => own.LegendaryEventSprite,
        WhereToFind_MachineOfWarEvent_Location_Data => own.MachinesOfWarEventSprite,
        WhereToFind_SummoningPortalLocation => own.WhereToFindUtilSummoningPortalSprite,
        WhereToFind_SummoningPortalEventLocation => own.WhereToFindUtilSummoningPortalEventSprite,
        WhereToFind_SummoningPortalProgressLocation => own.SummoningPortalProgressSprite,
        _ => null,
    };

    /// <summary>Frames an image with the catalogue's frame, or with that of the style when there is none.</summary>
    public static void Frame(this Image image, string style, Sprite? own)
    {
        // The style has to come first: the catalogue's frame then replaces only the sprite and
        // can't be overwritten by the style. When own is null, the image stays as the style left
        // it.
        Engine.Views.Shape.Style(image, style);
        if (own != null) image.Sprite = own;
    }
}
