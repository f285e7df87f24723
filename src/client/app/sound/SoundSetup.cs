/*
 * Maps the game's events and places to the names of the sounds to be played. Field initializers
 * set the entries whose sound name differs from the field's name, then the constructor fills the
 * other sound events by reflection and builds the hero page lists from the given factions.
 * SoundPlayer takes over a whole setup in InitSoundSetup and copies the button sounds into a
 * dictionary there, so later changes to that list have no effect until it is called again. The
 * ambiences, echoes and steps are looked up in the setup each time they are needed.
 */
using System.Reflection;

namespace KalnClient;

#pragma warning disable CS0649 // filled by their names

/// <summary>
/// The values serve as keys in SoundPlayer. A type without an entry yields null there, and PlaySfx
/// ignores null, so such a button stays silent.
/// </summary>
public enum ButtonSoundGlobalConfigType { General = 0, Small = 1, Tooltip = 2 }

/// <param name="ClickSoundEvent">Played when the button is released.</param>
/// <param name="DownSoundEvent">Played when the button is pressed. Most buttons have only one of the two sounds.</param>
public sealed record ButtonSoundConfig(SoundEvent? ClickSoundEvent, SoundEvent? DownSoundEvent = null);

public sealed record ButtonSoundSetup(ButtonSoundGlobalConfigType SoundType, ButtonSoundConfig SoundEvents);
/// <summary>
/// The id is a place, a faction or a hero, depending on the list that holds the pair. It is
/// compared exactly, including case.
/// </summary>
public sealed record StringSoundEventPair(string id, SoundEvent soundEvent);
public sealed record StringWwiseStatePair(string id, string state);

/// <summary>The background sounds on the pages of a faction's heroes, with special ones for some heroes.</summary>
public sealed record UnitCardAmbienceConfig(StringSoundEventPair defaultAmbience, params List<StringSoundEventPair> characterVariations);

/// <summary>
/// The id of the default is the faction's, those of the variations are heroes'. With a default
/// ("f1", "Hall") and a variation ("u1", "Cave"), hero u1 of f1 gets "Cave" and every other hero of
/// f1 gets "Hall".
/// </summary>
public sealed record UnitCardReverbConfig(StringWwiseStatePair defaultReverb, params List<StringWwiseStatePair> characterVariations);

/// <summary>The sounds of all named events in the game. By default a field uses the event with its own name.</summary>
public sealed class SoundSetup
{
    /// <summary>In milliseconds.</summary>
    public int defaultFadeOutTime = 100;

    public SoundEvent tutorialPopupSFX = null!, notificationSoundEvent = null!;
    /// <summary>
    /// Each type may occur only once, because InitSoundSetup turns the list into a dictionary,
    /// which throws on a duplicate key.
    /// </summary>
    public List<ButtonSoundSetup> buttonSounds =
    [
        new(ButtonSoundGlobalConfigType.General, new(Event("buttonGeneralClick"), Event("buttonGeneralDown"))), new(ButtonSoundGlobalConfigType.Small, new(Event("buttonSmallClick"))),
        new(ButtonSoundGlobalConfigType.Tooltip, new(Event("buttonTooltipClick"))),
    ];

    // Battles
    public SoundEvent critSFX = null!, blockSFX = null!, unitSelected = null!, unitDeselected = null!, unitDeploy = null!, unitRemove = null!, unitHit = null!, unitKilled = null!;
    public SoundEvent treasureBeachNewWave = null!, treasureBeachLootFlying = null!, treasureBeachLootBagAnimation = null!;
    public SoundEvent guildBossBombExplode = null!, guildBossTurnCounter = null!, battleEndBombardmentAlert = null!;

    // Unused, because other sounds already announce these events. The fields remain for existing setups.
    public SoundEvent onslaughtNewWave = null!, onslaughtClearedWave = null!, onslaughtDraftMenuOpen = null!, onslaughtSpawnEnemyInCastle = null!, gameModeScreenSwords = null!;

    // Music
    public StoppableSound mapMusic22 = StoppableSound.Music("musicMap"), winScreenMusic2 = StoppableSound.Music("musicWin"), loseScreenMusic2 = StoppableSound.Music("musicLose");
    /// <summary>
    /// The constructor's loop skips this type, so each music field needs its own initializer or it
    /// stays null. In return, these fields can be renamed without changing the sound they ask for.
    /// </summary>
    public StoppableSound guildboss1Music2 = StoppableSound.Music("musicBoss"), treasureBeachMusic = StoppableSound.Music("musicTreasureBeach");
    public StoppableSound summonMusicLoop2 = StoppableSound.Music("musicSummon"), summonMusicEndScreenLoop2 = StoppableSound.Music("musicSummonEnd");

    // Jingles
    public SoundEvent loseJingle = null!, winJingle1Star = null!, winJingle2Stars = null!, winJingle3Stars = null!, raidJingle = null!, raidShortJingle = null!, quillmarkJingle = null!;
    public SoundEvent heroUnlockJingle = null!, heroPromoteJingle = null!, heroAscendJingle = null!, heroRankUpJingle = null!, heroLevelUpJingle = null!, powerLevelUpJingle = null!;
    public SoundEvent seasonEndJingle = null!, seasonEndShortJingle = null!, seasonEndImpact = null!, seasonEndImpactAdvance = null!, seasonEndImpactDrop = null!, seasonEndImpactChest = null!;
    public SoundEvent campaignUnlockedStinger = null!, guildWarsTargetZoneSet = null!, guildWarsTargetZoneSetError = null!;

    // Chests, rewards, purchases
    public SoundEvent chestOpen = null!, chestDrop = null!, chestTap = null!, chestClose = null!, goldReward = null!, gemReward = null!, laurelReward = null!, battleEndReward = null!;
    public SoundEvent purchaseGold = null!, purchaseDiamonds = null!, purchaseLaurel = null!, purchaseItem = null!, purchaseUpgrade = null!, purchaseSummoningPortal = null!;
    public SoundEvent dailyDealRefresh = null!, dailyDealClaim = null!, questXpCollect = null!, questClaim = null!;

    /// <summary>The sounds by rarity.</summary>
    public SoundEvent[] upgradeOrItemRarity = [.. Enum.GetNames<KalnBattle.Rarity>().Select(rarity => Event($"upgradeOrItemRarity{rarity}"))];

    // Heroes and items
    public SoundEvent itemEquipped = null!, abilityUpgrade = null!, upgradeApplied = null!, xpBookApply = null!, xpBookApplyLevelup = null!;
    public SoundEvent unitItemEquip = null!, unitItemUpgrade = null!, unitItemAscend = null!, unitItemAscendFlash = null!, unitItemDusting = null!;

    // Popups, stars, meters
    public SoundEvent popupOpen = null!, popupClose = null!, popupSlide = null!, popupNarrative = null!;
    public SoundEvent victoryStar = null!, campaignVictoryStar1 = null!, campaignVictoryStar2 = null!, campaignVictoryStar3 = null!, meterFilledUp = null!, meterFillLoop = null!, meterFinished = null!;

    // The summoning portal
    public SoundEvent summonWaterspoutSequence = null!, summonWaterspoutSeuqnece10Addon = null!, summonBlockFirstDescend = null!, summonPlateTurn = null!, summonPopupDroneLoop = null!;
    /// <summary>
    /// Each rarity has its own field here, so a new rarity needs new fields, whereas
    /// upgradeOrItemRarity grows with the enum.
    /// </summary>
    public SoundEvent summonSparkCommon = null!, summonSparkUncommon = null!, summonSparkRare = null!, summonSparkEpic = null!, summonSparkLegendary = null!;
    public SoundEvent summonBlockCommon = null!, summonBlockUncommon = null!, summonBlockRare = null!, summonBlockEpic = null!, summonBlockLegendary = null!;
    public SoundEvent summonRarityEffectLow = null!, summonRarityEffectHigh = null!, summonBlockResourceOpen = null!, summonBlockItemOpen = null!, summonBlockUnitOpen = null!;
    public SoundEvent summonMusicEndScreenJingle = null!, summonEndScreenItem = null!, summonEndScreenLaurelFlip = null!;

    // Places
    public SoundEvent chapter0CampaignScreenAmbience = Event("ambienceChapter0"), chapter1CampaignScreenAmbience = Event("ambienceChapter1"), chapter2CampaignScreenAmbience = Event("ambienceChapter2");
    /// <summary>
    /// For an id that isn't listed, UpdateHomeScreenAmbience only logs a warning, and the previous
    /// ambience goes on.
    /// </summary>
    public List<StringSoundEventPair> homeScreenAmbiences = [new(SoundPlayer.HOME_SCREEN_AMBIENCE_ID, Event("ambienceHome")), new("guildwars_main_screen", Event("ambienceGuildWars"))];
    public List<UnitCardAmbienceConfig> unitCardAmbiences;
    public List<UnitCardReverbConfig> unitCardReverbs;
    /// <summary>
    /// This is one shared instance, so a change made to it through one setup shows in all setups
    /// that use the default.
    /// </summary>
    public SoundThemeSetup soundThemeSetup = SoundThemeSetup.Default;

    /// <param name="factions">The factions, whose heroes all have the same background sound.</param>
    public SoundSetup(IEnumerable<string> factions)
    {
        // Initializers have already run, so only fields that are still null get an event: critSFX
        // asks for "critSFX", while chapter0CampaignScreenAmbience keeps "ambienceChapter0".
        // Renaming a field that relies on this therefore changes the requested sound without a
        // compiler error. Properties, non-public fields and other types, such as the lists, aren't
        // filled.
        foreach (var field in typeof(SoundSetup).GetFields(BindingFlags.Instance | BindingFlags.Public))
            if (field.FieldType == typeof(SoundEvent)) field.SetValue(this, field.GetValue(this) ?? Event(field.Name));
        var hall = Event("ambienceHero");
        // The variations are left out and thus empty, so the lookup falls back to the default for
        // each hero. Without factions the list is empty too, as in the setup that GetOrCreate
        // starts with, and hero pages log a warning until another setup is set.
        unitCardAmbiences = [.. factions.Select(faction => new UnitCardAmbienceConfig(new(faction, hall)))];
        unitCardReverbs = [.. factions.Select(faction => new UnitCardReverbConfig(new(faction, "Hall")))];
    }

    /// <summary>
    /// It is static because field initializers can't call instance methods. Each call creates a new
    /// object, even for the same name.
    /// </summary>
    private static SoundEvent Event(string name) => new() { Name = name, wwiseEvent = name };
}
