/*
 * Holds the shared colours, materials, sprites and prefabs as plain fields of one asset, with
 * methods that look some of them up. Lists without keys are read by the number of an enumeration
 * value, so their order is part of the data. Rows with an Id or a Key carry their own key and are
 * matched by it, as in FactionColor and WhereToFindChapterSprite. Lookups also differ in what a
 * gap does: colours and materials of an affinity, colours of a resource and the settings of a
 * theme are read unchecked, while the others fall back to UnknownSprite, null or a fixed colour.
 */
using Engine;
using KalnBattle;
using KalnClient.Boards;
using KalnMeta;

namespace KalnClient;

/// <summary>The shared look of the game: colours and pictures by kind, and the templates of the board.</summary>
/// <remarks>Lists and arrays for an enumeration are indexed by its values. Missing pictures are generated: <see cref="KalnVisuals"/> looks here first for those that can be replaced. The frames and colours of the interface come from the theme (content/art/theme.json).</remarks>
public sealed class KalnVisualConfiguration : Asset
{
    /// <summary>The path of the asset.</summary>
    public const string PATH = "Assets/Configuration/KalnVisualConfiguration.asset";

    /// <summary>
    /// FactionColor searches these rows from the front, so their order is free, but of two rows
    /// with the same Id it finds the first.
    /// </summary>
    public List<IdToMultiColor> _factionColorMap = [];
    /// <summary>
    /// AffinityColor reads this by the number of the affinity without a check. It needs an entry
    /// for each value in use, in the order of the values; a list that is too short throws.
    /// </summary>
    public List<Color> _affinityColorMap = [];
    /// <summary>
    /// Both lists follow the same order as the colours above and are read without a check too, so a
    /// new affinity needs an entry in all three.
    /// </summary>
    public List<Material> _affinityMaterialMap = [], _affinityBackgroundMaterialMap = [];
    /// <summary>
    /// The position is the number of a Theme, from desert at 0 to mars at 4, so five entries cover
    /// them all. Inserting one in the middle would shift the look of the themes behind it.
    /// </summary>
    public List<ThemeSpecificVisualConfiguration> _themeSpecificVisualConfigurations = [];
    public SceneObject? DefaultAvatarEffect;
    public IdToAvatarEffect[] AvatarEffects = [];
    public AvatarColorPreset DefaultAvatarColorPreset = new();
    public IdToAvatarColorPreset[] AvatarColorPresets = [];
    public List<Material> MaterialsReceivingShadows = [], MaterialsCastingShadows = [];
    /// <summary>
    /// Read by the number of the resource type without a check, unlike the sprites of the same
    /// resources, where a gap gives UnknownSprite.
    /// </summary>
    public List<Color> _resourceTypeColors = [];
    /// <summary>
    /// The numbers are red, green, blue and alpha: white for the default value, green for a
    /// modified and red for a decreased one. The last two colours have no value until the asset
    /// sets them.
    /// </summary>
    public Color BattleHudDefaultStatColor = new(1, 1, 1, 1), BattleHudModifiedStatColor = new(0, 1, 0, 1),
        BattleHudDecreasedStatColor = new(1, 0, 0, 1), StaminaColor, MachinesOfWarSelectionHighlightColor;
    public Material? MaterialProjection;
    public float SecondsToLockTileWhenSwiping = 0.5f, SecondsToUnlockTileWhenSwiping = 0.5f;
    public ConfirmationCheckmarkView? ConfirmationCheckmarkPrefab;
    public SceneObject? HexTileColliderPrefab, HexDebugInfo, BattleFootprintPrefab, BattleWingFootprintPrefab, EditorSelectionOverlay,
        BlockedAttackParticle, HexMeshPrefab;
    public MachinePlatformViewDefinition? MachinePlatformPrefab;
    public SceneObject? NeutralTerritoryEffectPrefab, PlayerTerritoryEffectPrefab, EnemyTerritoryEffectPrefab, FlashVignettePrefab;
    public SoundEvent? SomeoneCapturedTerritorySoundEvent;
    /// <summary>
    /// These are read by number through GetSpriteOrUnknown, so a short list shows UnknownSprite
    /// instead of throwing. The order still matters: a missing entry in the middle moves the later
    /// sprites to the wrong values.
    /// </summary>
    public List<Sprite> _mediumResourceSpriteMap = [], _largeResourceSpriteMap = [], _damageTypeSpriteMap = [], _unitClassSpriteMap = [],
        _armorTypeSpriteMap = [];
    public MachineOfWarEventEnhancementTypeToSprite[] MowEnhancementIcons = [];
    public IdToSprite[] SurvivalBoostsIcons = [];
    /// <summary>
    /// Each row names its trait in Key, so the rows may stand in any order and leave values out.
    /// </summary>
    public UnitTraitToSprite[] UnitTraitSpriteMap = [];
    public Sprite? DefaultUnitEffectSprite;
    public EffectTypeToSprite[] UnitEffectSpriteMap = [];
    public RarityToSprite[] RarityUpSpriteMap = [], WaveRaritySpriteMap = [];
    public MedalToSprite[] MedalSpriteMap = [];
    public ViewEffectTypeToSprite[] UnitViewEffectSpriteMap = [];
    public GameModeToSprite[] SpecialObjectiveGameModeSpriteMap = [];
    public ShopIconToSprite[] ShopIconSpriteMap = [];
    public IdToSprite[] LargeStaminaSprites = [];
    public ShardProgressBarVisuals ShardProgressBarSprites = new();
    public IdToSprite[] TileInfoSprites = [], ConsumableSprites = [], ItemAscensionResourceSprites = [], ItemStatSprites = [], ItemSlotSprites = [],
        ItemTypeSprites = [], AbilityTokenGrandAllianceIcons = [], HeroAscensionOrbGrandAllianceIcons = [], MachinesOfWarGrandAllianceIcons = [],
        FactionIcons = [], SimpleFactionIcons = [], FactionCoinsSprites = [], FactionTraitSprites = [], GuildImprovementSprites = [];
    public AffinityClassToSprite[] AffinityClassIcons = [];
    /// <summary>
    /// The frame arrays are read by the number of the rarity. The one for machines of war runs
    /// parallel to UnitRarityFrameSprites, and UnitRarityFrameSprite picks between the two.
    /// </summary>
    public Sprite[] RankSprites = [], UnitRarityFrameSprites = [], MoWUnitRarityFrameSprites = [], UnitRarityAbilityFrameSprites = [],
        UnitRarityDetailScreenFrameSprites = [], UnitRaritySmallFrameSprites = [];
    public IdToSceneObject[] ProductVisuals = [];
    public List<Sprite> _affinitySprites = [], _affinityCoinsSprites = [];
    public IdToSprite[] PowerLevelUpSequenceScreenFeatureIcons = [];
    public List<NamedSpriteReference> GuildBossReplaySprites = [], MiscSprites = [];
    public IdToCampaignVisuals[] CampaignVisuals = [];
    public AssetReference<SceneObject>? FallbackStageAsset;
    public MultiColor FallbackCampaignBottomColors = new();
    public CampaignToSprite[] CampaignSprites = [];
    /// <summary>
    /// WhereToFindChapterSprite matches both the type and the id of the campaign, so rows may share
    /// one of the two as long as the pair differs.
    /// </summary>
    public List<CampaignToSprite> WhereToFindCampaignSprites = [];
    public Sprite? WhereToFindUtilShopSprite, WhereToFindUtilSummoningPortalSprite, WhereToFindUtilSummoningPortalEventSprite,
        WhereToFindLinearHeroEventSprite, WhereToFindUtilWavesSprite, WhereToFindUtilTreasureBeachSprite, WhereToFindUtilGuildBossSprite,
        WhereToFindUtilPvpSprite, WhereToFindUtilQuestSprite, WhereToFindHeroDetailScreenSprite, WhereToFindForgeSprite,
        WhereToFindHeroCollectionSprite, WhereToFindUtilGuildQuestsSprite, DefeatTipGenericSprite, WavesBattleTokenSprite,
        SeasonalEventBattleTokenSprite, GuildSprite, ElderShopSprite, GuildWarsShopSprite, GuildBossBattleTokenSprite,
        TreasureBeachStaminaTokenSprite, PvpStaminaTokenSprite, LegendaryEventTokenSprite, SyncPvpStaminaTokenSprite, LinearHeroEventTokenSprite,
        MachinesOfWarEventTokenSprite, MachinesOfWarEventSprite, SummoningPortalProgressSprite;
    public AssetReference<Sprite>? SummoningPortalProgressIconAsset;
    /// <summary>
    /// UnknownSprite in this group is what the sprite lookups return for a gap. While it is unset
    /// itself, they return null, which is why their results are nullable.
    /// </summary>
    public Sprite? BattlePassSprite, LegendaryEventSprite, ElevationBonusSprite, ClassBonusSprite, ShrubBonusSprite, AbilityBonusSprite,
        OverkillSprite, EmptyChestSprite, UnknownSprite, UnknownAbilitySprite, LheBattleObjectiveNoDamageTakenByAnyHeroSprite,
        LheBattleObjectiveHitsSprite, LheBattleObjectiveRangedSprite, LheBattleObjectiveSummonsSprite, LheBattleObjectiveAcingSprite,
        LheBattleObjectiveHealRepairSprite;
    public AssetReference<Sprite>? UnknownSpriteAssetBundleReference, UnknownUpgradeSpriteAssetBundleReference,
        UnknownItemSpriteAssetBundleReference;
    public Sprite? GenericRoundPortraitSprite, GenericBuffSprite, GenericDebuffSprite, TransparentPixel;
    public FlyoutVisuals FlyoutVisuals = new();
    public Sprite? UpgradesIcon, XpSprite, UnitFledSprite, GenericCharacterSprite, GenericMachineOfWarCharacterSprite, BattlePassExtraPremiumSprite;
    public SceneObject? LiveEventGameModeExtraRewardHeaderWidget, LiveEventHeroReleaseEventHeaderWidget, HeroReleaseEventEmblemPrefab;
    public IdToSceneObject[] PlayerAvatarFrames = [];
    public AssetReference<SceneObject>? SpritePrefab, CompositeSpritePrefab;
    public Material? TutorialUnitIntercomMaterial, UnitTeleportMaterial, UIGreyScaleMaterial;
    /// <summary>
    /// Read by the number of the rarity; a missing entry gives null, as there is no texture to
    /// stand for an unknown one.
    /// </summary>
    public Texture[] UnitRarityLutTextures = [];
    /// <summary>
    /// Read by the number of the rarity; a missing entry gives opaque white.
    /// </summary>
    public Color[] UnitRarityFxColors = [];
    public Material[] UnitBackgroundRarityGradient = [];
    public Material? DisabledElementMaterial;
    public Color DisabledElementColor;
    public Material? RadialFillupMaterial, DisabledTokenMaterial, HighlightMaterial, UiFxSheenMaterial;
    public Color DefaultResourceTypeColor;
    public Curve? IntercomDistortionEffectAnimationCurve;
    public Material[] CampaignEventRarityBackgroundMaterials = [];
    public Texture[] CampaignEventRarityLUTS = [];
    public Texture? CustomCursor;
    /// <summary>
    /// The three affinity lookups and ResourceTypeColor index directly. A value beyond the end of
    /// its list throws ArgumentOutOfRangeException, so extend the lists together with the
    /// enumerations.
    /// </summary>
    public Color AffinityColor(UnitAffinity affinity) => _affinityColorMap[(int)affinity];
    public Material AffinityMaterial(UnitAffinity affinity) => _affinityMaterialMap[(int)affinity];
    public Material AffinityBackgroundMaterial(UnitAffinity affinity) => _affinityBackgroundMaterialMap[(int)affinity];
    public Color ResourceTypeColor(ResourceType resourceType) => _resourceTypeColors[(int)resourceType];

    /// <summary>The colours of a faction. An unknown one is magenta, so that the error is noticed.</summary>
    public MultiColor FactionColor(string? faction)
    {
        // Ids are compared exactly, including upper and lower case. A null faction is allowed and,
        // like an unknown one, ends at the colour below unless a row has a null Id.
        foreach (var entry in _factionColorMap)
        {
            // This hands out the object of the row itself, not a copy. A caller that changes it
            // changes the colours of the faction for everybody who reads them later.
            if (entry.Id == faction) return entry.Colors;
        }
        Color missing = new(1, 0, 1, 1);
        // Each miss makes a new object, so nothing is shared between callers here, unlike with a
        // row that is found.
        return new() { Primary = missing, Secondary = missing, Tertiary = missing, GradientTint = missing };
    }

    /// <summary>
    /// The three theme lookups read different fields of the same row: Theme.arctic, for example,
    /// takes index 2 in each. They throw if the list has no such row.
    /// </summary>
    public Color ThemeSpecificBattleBackgroundColor(Theme theme) => _themeSpecificVisualConfigurations[(int)theme].BattleBackgroundColor;
    public SceneObject? ThemeSpecificBattleGridOverlay(Theme theme) => _themeSpecificVisualConfigurations[(int)theme].GridOverlay;
    public float ThemeSpecificUnitHeightOffset(Theme theme) => _themeSpecificVisualConfigurations[(int)theme].UnitHeightOffset;

    /// <summary>
    /// From here on the sprite lookups pass their list and the number of the value to
    /// GetSpriteOrUnknown, so a value added to an enumeration before its picture exists does not
    /// throw.
    /// </summary>
    public Sprite? AffinitySprite(UnitAffinity affinity) => GetSpriteOrUnknown(_affinitySprites, (int)affinity);
    public Sprite? AffinityCoinSprite(UnitAffinity affinity) => GetSpriteOrUnknown(_affinityCoinsSprites, (int)affinity);
    public Sprite? ClassSprite(UnitClass unitClass) => GetSpriteOrUnknown(_unitClassSpriteMap, (int)unitClass);
    public Sprite? MediumResourceSprite(ResourceType resourceType) => GetSpriteOrUnknown(_mediumResourceSpriteMap, (int)resourceType);
    public Sprite? LargeResourceSprite(ResourceType resourceType) => GetSpriteOrUnknown(_largeResourceSpriteMap, (int)resourceType);
    public Sprite? DamageTypeSprite(DamageType damageType) => GetSpriteOrUnknown(_damageTypeSpriteMap, (int)damageType);
    /// <summary>
    /// Armour is numbered by DamageType as well, so this list has the same order as
    /// _damageTypeSpriteMap, though its pictures are separate.
    /// </summary>
    public Sprite? ArmorTypeSprite(DamageType armorType) => GetSpriteOrUnknown(_armorTypeSpriteMap, (int)armorType);
    public Sprite? UnitRarityAbilityFrameSprite(Rarity rarity) => GetSpriteOrUnknown(UnitRarityAbilityFrameSprites, (int)rarity);
    public Sprite? UnitRarityDetailScreenFrameSprite(Rarity rarity) => GetSpriteOrUnknown(UnitRarityDetailScreenFrameSprites, (int)rarity);
    public Sprite? UnitRaritySmallFrameSprite(Rarity rarity) => GetSpriteOrUnknown(UnitRaritySmallFrameSprites, (int)rarity);
    /// <summary>
    /// The flag chooses the array before the index is checked. A gap in the frames for machines of
    /// war therefore gives UnknownSprite and not the frame of an ordinary unit.
    /// </summary>
    public Sprite? UnitRarityFrameSprite(Rarity rarity, bool forMachinesOfWar) =>
        GetSpriteOrUnknown(forMachinesOfWar ? MoWUnitRarityFrameSprites : UnitRarityFrameSprites, (int)rarity);

    public Material? UnitRarityBackgroundGradientMaterial(Rarity rarity) => GetMaterialOrNull(UnitBackgroundRarityGradient, (int)rarity);
    public Material? CampaignEventRarityBackgroundMaterial(Rarity rarity) => GetMaterialOrNull(CampaignEventRarityBackgroundMaterials, (int)rarity);
    public Texture? UnitRarityLutTexture(Rarity rarity) => GetTextureOrNull(UnitRarityLutTextures, (int)rarity);
    public Texture? CampaignEventRarityLUT(Rarity rarity) => GetTextureOrNull(CampaignEventRarityLUTS, (int)rarity);
    public Color UnitRarityFxColor(Rarity rarity) => GetColorOrDefault(UnitRarityFxColors, (int)rarity);

    /// <summary>
    /// Takes the address apart and leaves the search to WhereToFindChapterSprite, so both ways of
    /// asking give the same picture.
    /// </summary>
    public Sprite? WhereToFindUtilChapterSprite(CampaignAddress campaignAddress) =>
        WhereToFindChapterSprite(campaignAddress.CampaignType, campaignAddress.CampaignId);

    /// <summary>
    /// Find returns the first matching row, or null if there is none. UnknownSprite covers both
    /// that case and a row whose Sprite is unset; such a row also hides a later one with the same
    /// type and id.
    /// </summary>
    public Sprite? WhereToFindChapterSprite(CampaignType campaignType, string? campaignId) =>
        WhereToFindCampaignSprites.Find(entry => entry.CampaignType == campaignType && entry.CampaignId == campaignId)?.Sprite ?? UnknownSprite;

    /// <summary>
    /// With three sprites, the indices 0 to 2 are read from the list; -1, 3, a null list or an
    /// empty slot give UnknownSprite. That field belongs to the asset, so this is an instance
    /// method, while the helpers below can be static.
    /// </summary>
    public Sprite? GetSpriteOrUnknown(IReadOnlyList<Sprite>? sprites, int index) => Entry(sprites, index) ?? UnknownSprite;
    public static Material? GetMaterialOrNull(IReadOnlyList<Material>? materials, int index) => Entry(materials, index);
    public static Texture? GetTextureOrNull(IReadOnlyList<Texture>? textures, int index) => Entry(textures, index);
    /// <summary>
    /// Does its own range check instead of using Entry, which reports a gap as null: here the
    /// result is a plain colour, white for a gap.
    /// </summary>
    public static Color GetColorOrDefault(IReadOnlyList<Color>? colors, int index) =>
        colors != null && index >= 0 && index < colors.Count ? colors[index] : new(1, 1, 1, 1);

    /// <summary>
    /// The one range check behind the sprite, material and texture lookups. The list is tested for
    /// null before its Count is read, and the class constraint makes null available as the answer
    /// for a gap.
    /// </summary>
    private static T? Entry<T>(IReadOnlyList<T>? entries, int index) where T : class =>
        entries != null && index >= 0 && index < entries.Count ? entries[index] : null;
}

/// <summary>The icon and the colours of texts that rise from a unit.</summary>
public sealed class FlyoutVisuals
{
    public Sprite? OutOfRange;
}

/// <summary>An element that shows one of several looks by its number.</summary>
public interface IIndexedWidget
{
    int Index { get; }
    void SetIndex(int index);
}

/// <summary>
/// The numbers are written out, so that adding or moving a member does not change the value of
/// another. Rows of ShopIconSpriteMap refer to these values in their Key.
/// </summary>
public enum ShopIcon
{
    Chests = 0,
    Gems = 1,
    Gold = 2,
    SpecialOffer = 3,
    Merchant = 4,
    SummoningPortal = 5,
    Stamina = 6,
    HeroReleaseEvent = 7,
    HreSpecialOffer = 8,
    LheSpecialOffer = 9,
    DailyOffers = 10,
    DailyGemOffers = 11,
    LegendaryHeroEvent = 12,
}

public sealed class IdToSceneObject
{
    public string Id = "";
    public SceneObject? SceneObject;
}

public sealed class IdToSprite
{
    public string Id = "";
    public Sprite? Sprite;

    public override string ToString() => $"IdToSprite(Id: {Id}, Id: {Sprite?.Name})";
}

public sealed class NamedSpriteReference
{
    public string id = "";
    public Sprite? sprite;

    /// <summary>Another name for the sprite.</summary>
    public Sprite? asset => sprite;
}

/// <summary>
/// A row with a key in two parts: the type of the campaign and its id are compared together.
/// </summary>
public sealed class CampaignToSprite
{
    public CampaignType CampaignType;
    public string CampaignId = "";
    public Sprite? Sprite;

    public override string ToString() => $"CampaignType: {CampaignType}, CampaignId: {CampaignId}, Sprite: {Sprite}";
}

public sealed class IdToCampaignVisuals
{
    public string? Id;
    public AssetReference<SceneObject>? StageAsset;
    public MultiColor Colors = new();
    public Material? ActiveLevelButtonMaterial, ActiveLevelButtonRingMaterial;

    public override string ToString() => $"IdToString(Id: {Id}, Asset: {StageAsset?.guid}, BottomColor: {Colors})";
}

/// <summary>
/// One row of the faction colours. FactionColor returns its Colors object directly, so the row and
/// its readers share it.
/// </summary>
public sealed class IdToMultiColor
{
    public string Id = "";
    public MultiColor Colors = new();

    public override string ToString() => $"IdToMultiColor(Id: {Id}, Colors: {Colors})";
}

public sealed class IdToAvatarColorPreset
{
    public string Id = "";
    public AvatarColorPreset AvatarColorPreset = new();
}

public sealed class AvatarColorPreset
{
    public Color PremiumGlow;
}

/// <summary>
/// A class and not a struct: assigning it passes on a reference, so two holders see each other's
/// changes.
/// </summary>
public sealed class MultiColor
{
    public Color Primary, Secondary, Tertiary, GradientTint;
    /// <summary>
    /// This and the alpha below stay false and 0 unless they are set, also in the magenta result of
    /// FactionColor. ToString leaves both out.
    /// </summary>
    public bool HasDedicatedHeroCollectionScreenAlpha;
    public float HeroCollectionScreenAlpha;

    public override string ToString() => $"MultiColor(Primary: {Primary}, Secondary: {Secondary}, Tertiary: {Tertiary}, GradientTint: {GradientTint})";
}

public sealed class IdToAvatarEffect
{
    public string Id = "";
    public SceneObject? AvatarEffect;
}

/// <summary>
/// The picture depends on two enumerations at once, so the row stores both values instead of
/// relying on one number as its position.
/// </summary>
public sealed class AffinityClassToSprite
{
    public UnitAffinity Affinity;
    public UnitClass UnitClass;
    public Sprite? Sprite;
}

/// <summary>
/// A row that names its enumeration value, for tables that may have gaps or any order. Key starts
/// as the value with number 0, so a ShopIcon row whose Key was not set counts as Chests.
/// </summary>
public abstract class EnumToSprite<T> where T : struct, Enum
{
    public T Key;
    public Sprite? Value;
}

/// <summary>
/// These subclasses add no members. They give each closed form of EnumToSprite a plain name, which
/// the array fields above use as their element type.
/// </summary>
public sealed class UnitTraitToSprite : EnumToSprite<UnitTrait>;
public sealed class MachineOfWarEventEnhancementTypeToSprite : EnumToSprite<MachineOfWarEventEnhancementType>;
public sealed class EffectTypeToSprite : EnumToSprite<EffectType>;
public sealed class RarityToSprite : EnumToSprite<Rarity>;
public sealed class MedalToSprite : EnumToSprite<Medal>;
public sealed class ViewEffectTypeToSprite : EnumToSprite<ViewEffectType>;
public sealed class GameModeToSprite : EnumToSprite<GameMode>;
public sealed class QuestTypeToSprite : EnumToSprite<QuestType>;
public sealed class ShopIconToSprite : EnumToSprite<ShopIcon>;

/// <summary>
/// Neither type is constrained, so the question marks allow null for reference types, but do not
/// turn a value type into a Nullable: with an int as T1, Key is a plain int that starts at 0.
/// </summary>
public class Type1ToType2<T1, T2>
{
    public T1? Key;
    public T2? Value;
}

public sealed class ShardProgressBarVisuals
{
    public Sprite? Default, HRE, LEG;
}

/// <summary>
/// The settings of one theme. It does not say which theme it belongs to: its position in
/// _themeSpecificVisualConfigurations is the only link.
/// </summary>
public sealed class ThemeSpecificVisualConfiguration
{
    public Color BattleBackgroundColor;
    /// <summary>
    /// ThemeSpecificBattleGridOverlay passes this on as it is, so null reaches the caller when a
    /// theme has no overlay.
    /// </summary>
    public SceneObject? GridOverlay;

    /// <summary>The height of units above a tile's collider.</summary>
    public float UnitHeightOffset;
}
