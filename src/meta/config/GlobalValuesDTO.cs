using KalnBattle;
using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

// Members that start as null! are set by every valid document.

/// <summary>Values that belong to no other part of the configuration.</summary>
public class GlobalValuesDTO
{
    public int maxStamina;
    /// <summary>The seconds in which energy grows by one step. The same goes for the other regeneration times.</summary>
    public int staminaRegenerationTime;
    public int staminaRegenerationAmount;
    public int wavesMaxStamina;
    public int wavesStaminaRegenerationTime;
    public int wavesStaminaRegenerationAmount;
    public int campaignLevelStaminaRegenerationTime;
    public int campaignLevelStaminaRegenerationAmount;
    public int pvpMaxStamina;
    public int pvpStaminaRegenerationTime;
    public int pvpStaminaRegenerationAmount;
    public AdsConfigDto? ads;
    public CrossPromotionDto? crossPromotion;
    public List<string>? avatarFrames;
    public List<Feature>? enabledFeatures;
    public int adventuresWaitTime;
    /// <summary>The part of its cost that an item gives back when it is turned into dust, in percent.</summary>
    public int dustRefundPct;
    public int itemGoldRefundPct;
    public int powerArmorTypeMultiplier;
    public int goldRefundPct;
    public int minUnitsNeededForBattle;
    public int maxUnitsPossibleForBattle;
    public int powerBaseValue;
    public int nrOfIntroLevels;
    /// <summary>The progression index from which on a hero has the ability.</summary>
    public int activeAbilityUnlockProgressionRequirement;
    public int passiveAbilityUnlockProgressionRequirement;
    public int activeAbilityUnlockProgressionRequirementMow;
    public int passiveAbilityUnlockProgressionRequirementMow;
    public int trinketUnlockProgressionRequirement;
    /// <summary>The highest level that can be claimed before all content is downloaded.</summary>
    public int maxQuestLevelBeforeDownloadingDLC;
    public int maxPowerLevelBeforeDownloadingDLC;
    /// <summary>The factors for the enemies' power at "Easy", "Normal" and "Hard", in percent.</summary>
    public Dictionary<string, int> battleDifficultyFactors = null!;
    /// <summary>When the player may choose who fights: from a "CampaignLevel" or an "NrOfHeroes" on, whichever comes first.</summary>
    public Dictionary<string, int> unitDeploymentUnlockRequirements = null!;
    /// <summary>The "PowerLevel" that opens the feature. The same goes for the fields below.</summary>
    public Dictionary<string, int> pvpUnlockRequirements = null!;
    public Dictionary<string, int> heroReleaseEventUnlockRequirements = null!;
    public Dictionary<string, int> legendaryEventUnlockRequirements = null!;
    public Dictionary<string, int> linearHeroEventUnlockRequirements = null!;
    public Dictionary<string, int> seasonalEventUnlockRequirements = null!;
    public Dictionary<string, int> questsUnlockRequirements = null!;
    public Dictionary<string, int> guildsUnlockRequirements = null!;
    public Dictionary<string, int> wavesUnlockRequirements = null!;
    public Dictionary<string, int> inventoryUnlockRequirements = null!;
    public Dictionary<string, int> treasureBeachUnlockRequirements = null!;
    public Dictionary<string, int> achievementsUnlockRequirements = null!;
    public Dictionary<string, int> synchronousPvpUnlockRequirements = null!;
    public Dictionary<string, int>? machinesOfWarUnlockRequirements;
    [JsonProperty(ObjectCreationHandling = ObjectCreationHandling.Replace)]
    public Dictionary<string, int> machinesOfWarEventUnlockRequirements = new() { ["PowerLevel"] = 1 };
    /// <summary>Power levels for "Raid", "BattlePass" and "EndOfWebBuild".</summary>
    public Dictionary<string, Level>? powerLevelRequirement;
    public TutorialGlobalValuesDTO tutorial = null!;
    public FunnelGlobalValuesDTO? funnel;
    public int dmgSpread;
    public int trenchBonus;
    public int armorPct;
    public int classBonus;
    public int affinityBonus;
    public int elevationBonus;
    public int swampBonus;
    public int shrubBonus;
    public int polearmBonus;
    public int sturdyRangedBonus;
    public int dryBushBonus;
    public int dryBushFireSpreadProbability;
    public int lightCoverHitReduction;
    public int battleFatigueFleeChance = 10;
    public int battleFatigueFleeChanceOverkill = 30;
    public int toxicDamageContaminationChance = 50;
    public int scorvDamageExtraDmgPct = 50;
    public int campaignLevelReachedToUnlockCampaignBattleTokens = 16;
    public UnitEffectVariablesDto unitEffectVariables = null!;
    /// <summary>For each rarity a rank: heroes may fight from the rank below it on.</summary>
    [JsonConverter(typeof(EnumKeysJsonConverter<UnitRarity, int>), UnitRarity.Common)]
    public Dictionary<UnitRarity, int>? syncPvpMinRankForRarity;
    public Dictionary<string, int>? resourceCaps;
    public int lootMultiplierIncreasePct;
    public int terrifyingBonus;
    public int nightVisionBonus;
    public int mossvekBonus;
    public int actOfFaithExtraCritChance;
    public int actOfFaithExtraCritDmgPct;
    public int firstAidRecovery;
    public int fireDmgPct;
    public int vinesDmgPct;
    public int spiderWebBonus;
    public int bleedingDmgPct;
    public int knockbackPct;
    public int rangeAdjacecyBonus;
    public int overkillDmgPctOfHealth;
    public int damagedMachineDestroyChanceIncrease;
    public int lightningVictoryBonus;
    public int pvpRefreshCost;
    public int merchantRefreshCost;
    public int elementalHpPctToHeal;
    public int wavesMinUnitAmount;
    /// <summary>The units that this client can show; no other is ever released.</summary>
    public List<string> supportedUnits = null!;
    public int maxAITimePerFrameInMs = 10;
    /// <summary>After this many seconds in the background a new session begins.</summary>
    public long newGamingSessionThreshold = 300;
    public int waitTimeBeforeClaimRequestInSeconds;
    public Dictionary<string, int> initialResources = null!;
    public int maxAdViewsPerStaminaInterval;
    public int guildsMinNameLength;
    public int guildsMaxNameLength;
    public int guildsCreateGoldCost;
    public int guildsAllowedNameChange;
    public ResourceType guildsGiftRequestDonationRewardResourceType;
    public Dictionary<string, int>? guildsGiftRequestDonationReward;
    public Dictionary<string, int>? guildsGiftRequestAmount;
    /// <summary>The hours in which a request for gifts can be answered, and after which the next one is possible.</summary>
    public int guildGiftingRequestTimeoutInH = 7;
    public int guildBossUiFightingPlayersTimeoutInSeconds = 360;
    /// <summary>The pause before joining the next guild, in milliseconds.</summary>
    public long guildJoinCooldown;
    public InitialGameStateDto initialGameState = null!;
    public TraitVariablesDto traitVariables = null!;
    public UIVisibilityRequirementsDto? uiVisibilityRequirements;
    public AssetBundleDownloadFtueTrackingDto? assetBundleDownloadFtueTracking;
    public Dictionary<ItemRarity, Dictionary<ItemType, string>>? itemAscensionDropTables;
    /// <summary>The costs by resource, as everywhere.</summary>
    public Dictionary<ItemRarity, Dictionary<string, int>>? itemAscensionCosts;
    public RateUsDto rateUs = null!;
    public ShopDto? shop;
    public GuildBossGoldFormulaConfig? guildBossGoldFormulaVariables;
    public string? guildBossMetaTutorialId;
    public string? guildBossFirstBattleTutorialId;
    public int guildBossSeasonEndingSoonNotificationOffsetInSeconds;
    public string? supportUrl;
    /// <summary>1 means that crashes after the game was closed are ignored.</summary>
    public int ignoreCrashesAfterApplicationQuit;
    /// <summary>The featured hero of each summoning portal or event.</summary>
    public Dictionary<string, string>? featuredHeroes;
    public int syncPvpTurnSeconds;
    public int syncPvpTimeBankSeconds;
    public int syncPvpDelayInSecondsBeforeShowingBattleEndScreen;
    public List<string> unitsToHideInCollectionScreen = [];
    public List<string> ignoreFirebaseEvents = [];
    public int numExtraCustomFirebasePurchaseEvents = 2;
    public bool skipLogsFromKalnLogger;
    public int lowMemoryWarningLogUploadThresholdMb = 1500;
    /// <summary>The seconds after the start in which a memory warning sends logs.</summary>
    public int lowMemoryWarningLogUploadTimespanInSeconds = 120;
    public int androidApplicationQuitBehavior;
    public MemoryTogglesDto? memoryToggles;
    public List<int> screensAllowedToUnload = [];
    /// <summary>The switched-off parts of features; see <see cref="FeaturePartsToggles"/>.</summary>
    public List<string> disabledFeatureParts = [];
    public long earlyAccessStoreCloseDate;
    public bool ignoreOldOffersInFindPopup;
    public bool hideTimerFromFindItemInOfferWidgets;
    public string? legendaryEventMetaTutorialId;
    public int maxGuildChannelEvents = 200;
    public bool disableDropChanceUiInWhereToFind;
    /// <summary>How many events are sent to the server at once, by the number of the attempt.</summary>
    public List<int>? gameEventBatchSizes;
    /// <summary>The pause after a rejected request to a guild, in milliseconds.</summary>
    public long guildJoinRequestCooldownAfterRejection;
    public int maxPendingGuildJoinRequests;
    public bool useUrnOfBallsPerCampaign;
    public string? guildWarsDefaultDefenderAvatarId;
    public GuildWarsTutorialIdsDto? guildWarsTutorialIds;
    public MachinesOfWarEventTutorialIdsDto? moweTutorialIds;
    public TarvoFreezeDetectedBehavior tarvoFreezeDetectedBehavior;
    public CampaignMercyWeightAdjustmentDto? campaignMercyWeightAdjustment;
    public int firstLevelWithoutConnectButton = 5;
    public string? lheChanceOfDropType;
    public bool enableLoyaltyProgram;
    public int inGameScrollWheelSpeedWin = 10;
    public int inGameScrollWheelSpeedMac = 5;
    public bool enableLoyaltyProgramButtonDesktop;
    public bool enableLoyaltyProgramButtonMobile;
}

public class AdsConfigDto
{
    public int maxTokens;
    public string? placementDailyDeals;
}

public class CrossPromotionDto
{
    public List<int>? triggerAfterHours;
    public string? googlePlayStoreUrl;
    public string? appleAppStoreUrl;
    public string? samsungGalaxyStoreUrl;
    public string? assetBundleName;
}

public class RateUsDto
{
    public Level minLevel;
    public int minStars;
    public int rewardAmount;
    public string? rewardResourceType;
}

public class ShopDto
{
    public int doubleValueBanner;
}

public class GuildBossGoldFormulaConfig
{
    public float a;
    public float b;
    public float c;
}

public class CampaignMercyWeightAdjustmentDto
{
    public int success;
    public int fail;
    public int? threshold;
}

public class InitialGameStateDto
{
    public string? initialAvatarId;
    public string? initialAvatarFrameId;
    public string? initialProfileThemeId;
    public string? initialProfileOrnamentId;
    public List<string> initialHeroes = null!;
    public int initialHeroXp;
}

public class AssetBundleDownloadFtueTrackingDto
{
    public string? downloadStarted;
    public string? downloadFinished;
    public string? downloadScreenClosed;
}

public class UIVisibilityRequirementsDto
{
    public int deploymentClearButtonMinCampaignLevel = 15;
    public int dangerZoneButtonMinCampaignLevel = 10;
}

public class GuildWarsTutorialIdsDto
{
    public string? enlist;
    public string? setDefence;
    public string? finishEnlisting;
    public string? attackScreen;
    public string? startAttack;
    public string? swapMembers;
    public string? priorityZones;
}

public class MachinesOfWarEventTutorialIdsDto
{
    public string? firstOpen;
}

public class TutorialGlobalValuesDTO
{
    public string? AfterUnlockingDeploymentHUD;
    public string? AfterClosingEndOfTutorialPopup;
    public string? AfterOpeningBattlePassScreen;
    public string? AfterOpeningStarterBattlePassScreen;
    public string? AfterOpeningArena;
    public string? AfterOpeningWaves;
    public string? InventoryMovedTutorial;
    public string? CampaignEventIntroMeta;
    public string? CampaignEventIntroBeforeFirstBattle;
    public string? CampaignEventIntroWinFirstBattle;
}

public class FunnelGlobalValuesDTO
{
    public string? endOfTutorialPopup_Continue;
}

/// <summary>Numbers of unit effects in battles.</summary>
public class UnitEffectVariablesDto
{
    public int pinnedDmgReductionPct;
    public int pinnedMovementReduction;
    public int stunnedDmgReductionPct;
    public int stunnedMovement;
    public int lumivexDmgBonusPct;
    public int iceCritDmgBonusPct;
    public int contaminatedArmorReductionPct;
    public int machineVengeanceExtraPct;
}

/// <summary>Numbers of unit traits in battles.</summary>
public class TraitVariablesDto
{
    public int mendingMetalHp;
    public int heavyWeaponExtraDmg;
    public int explodesDmg;
    public int putridExplosionDmgPct;
    public string? putridExplosionFactionId;
    public int thessikExtraDmg;
    public int emplacementMeleeDmgModifier;
    public int emplacementRangedDmgModifier;
    public int deathToTheFalseSovereignExtraHitChance;
    public int daemonBlockChance;
    public int daemonBlockDamagePercentage;
    public int magicResistanceDmgReductionPct;
    public int shadowInTheVoidDmgModifier;
    public int shadowInTheVoidRange;
    public int contagionsOfOshpelArmorOneAura;
    public int contagionsOfOshpelArmorTwoOrMoreAuras;
    public int parryHitReduction;
    public int diminutiveHitReduction;
    public int pokkaExtraHits;
    public int beastRucklaDmgBonus;
    public int beastRucklaBlockChance;
    public int beastRucklaDmgAsMaxHpPct;
    public int camouflageHitReduction_1;
    public int camouflageHitReduction_2;
    public int camouflageHitReduction_3;
    public int closeCombatWeaknessRangeDmgPctReduction;
    public int closeCombatWeaknessMeleeDmgPctReduction;
    public int bulwarkArmourDmgReduction;
    public string? bulwarkArmourExcludedDmgProfiles;
    public int bossAdjutantDmgReductionPct;
    public int bossAdjutantDmgPct;
    public int rapidAssaultExtraDmgPct;
    public int crushingStrikeExtraDmgPct;
    public int blessingsOfVarnakExtraDmgPct;
    public int blessingsOfVarnakDmgPctReduction;
    public int blessingsOfVarnakMaxDefeatedUnits;
    public int getStuckInChance;
    public int getStuckInChance_2;
    public string? ambushUnitToSpawn;
    public int martialShurrinDmgReductionPct;
    public int martialShurrinExtraDmgPct;
}

/// <summary>What the screens and scenes do to save memory.</summary>
public class MemoryTogglesDto
{
    public bool preloadAllAbilityIcons = true;
    public bool destroyRewardWidgetSubWidgets;
    public bool disableGameObjectsNotCanvases2;
    public bool cleanGraphicRegistry = true;
    public bool cleanWidgetPool = true;
    public bool moveImprovementWidgetEventRegistration = true;
    public bool disposeWhereToFindResources = true;
    public bool disposeHeroProgressionInfoResources = true;
    public bool closeHeroProgressionInfoImmediately = true;
    public bool disposeUnloadedPools = true;
    public bool garbageCollectWhenLoadingScenes;
    public bool disposeRenderScreenToUiImageWhenHidingBattleEndScreens = true;
    public bool baseShopOfferWidgetDisposeOnDestroy = true;
    public bool destroyRenderTexturesAfterRelease = true;
    public bool doduvAdoPostWidgetDestroyTextures = true;
    public bool headlineViewDestroyTextures = true;
    public bool disposeDisposableInLoaderStrategies = true;
    public bool disposeMeshAlphaAnimationTween = true;
    public bool unloadMenusOnLowMemory = true;
    public bool enableMenuUnloading;
    public bool delayAdsInit = true;
    public bool unloadMenuPrefabs = true;
    public bool deleteBattleBoardMeshesAfterMerging = true;
    public bool destroyAllUnusedWidgetsFromPoolsWhenLoadingScenes;
}
