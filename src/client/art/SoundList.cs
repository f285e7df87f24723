using System.Text.Json;
using System.Text.Json.Nodes;

namespace Art;

/// <summary>
/// Lists all sound events and the banks that they are in. Events are named after their use in the game, and their sound follows from the name. The files of the banks and their index are written from this list by <c>./play sounds</c>.
/// </summary>
public static class SoundList
{
    /// <summary>The version of the index; a change makes players fetch all sounds again.</summary>
    public const int Version = 140;

    private const string Effects = "SoundVolume", Music = "MusicVolume";

    private static readonly (string Bank, string Events)[] _banks =
    [
        ("Init", ""),
        ("splash_screen", "splashJingle"),
        ("general", """
            buttonGeneralClick buttonGeneralDown buttonSmallClick buttonSmallDown buttonTooltipClick buttonTooltipDown tutorialPopupSFX notificationSoundEvent popupOpen popupClose popupSlide popupNarrative
            guildBossBombExplode goldReward gemReward laurelReward purchaseGold purchaseDiamonds purchaseLaurel purchaseItem purchaseUpgrade purchaseSummoningPortal dailyDealRefresh dailyDealClaim
            itemEquipped abilityUpgrade upgradeApplied unitItemEquip unitItemUpgrade unitItemAscend unitItemAscendFlash unitItemDusting
            victoryStar campaignVictoryStar1 campaignVictoryStar2 campaignVictoryStar3 meterFilledUp meterFillLoop meterFinished battleEndReward xpBookApply xpBookApplyLevelup questXpCollect questClaim gameModeScreenSwords
            """),
        ("chests", "chestOpen chestDrop chestTap chestClose upgradeOrItemRarityCommon upgradeOrItemRarityUncommon upgradeOrItemRarityRare upgradeOrItemRarityEpic upgradeOrItemRarityLegendary"),
        ("season_end", "seasonEndImpact seasonEndImpactAdvance seasonEndImpactDrop seasonEndImpactChest"),
        ("jingles", """
            loseJingle winJingle1Star winJingle2Stars winJingle3Stars heroUnlockJingle heroPromoteJingle heroAscendJingle heroRankUpJingle heroLevelUpJingle seasonEndJingle seasonEndShortJingle powerLevelUpJingle raidJingle
            raidShortJingle quillmarkJingle campaignUnlockedStinger guildWarsTargetZoneSet guildWarsTargetZoneSetError battleEndBombardmentAlert summonMusicEndScreenJingle
            """),
        ("battle", """
            critSFX blockSFX unitSelected unitDeselected unitDeploy unitRemove unitHit unitKilled guildBossTurnCounter
            stepDesert stepTemperate stepArctic stepVoyamere stepMars stepWater stepWood
            syncPvpStartSword syncPvpTurnAlert syncPvpTimeBankAlert syncPvpOutOfTimeDenied syncPvpClockTap syncPvpEmoteMessage victoryPointGainedStar victoryPointLostHit
            """),
        ("onslaught", "onslaughtNewWave onslaughtClearedWave onslaughtDraftMenuOpen onslaughtSpawnEnemyInCastle"),
        ("treasure_beach", "treasureBeachNewWave treasureBeachLootFlying treasureBeachLootBagAnimation"),
        ("summoning", """
            summonWaterspoutSequence summonWaterspoutSeuqnece10Addon summonSparkCommon summonSparkUncommon summonSparkRare summonSparkEpic summonSparkLegendary summonBlockCommon summonBlockUncommon summonBlockRare summonBlockEpic
            summonBlockLegendary summonRarityEffectLow summonRarityEffectHigh summonBlockResourceOpen summonBlockItemOpen summonBlockUnitOpen summonBlockFirstDescend summonPlateTurn summonEndScreenItem summonEndScreenLaurelFlip summonPopupDroneLoop
            """),
        ("music", "musicMap musicWin musicLose musicBoss musicTreasureBeach musicSummon musicSummonEnd musicDesert musicTemperate musicArctic musicVoyamere musicMars"),
        ("ambience", "ambienceHome ambienceGuildWars ambienceHero ambienceChapter0 ambienceChapter1 ambienceChapter2 ambienceDesert ambienceTemperate ambienceArctic ambienceVoyamere ambienceMars ambienceWater"),
    ];

    /// <summary>The banks with their events. The bank "abilities" has one event for each family, for effects that have no sound of their own.</summary>
    public static IReadOnlyList<(string Bank, string[] Events)> Banks { get; } =
        [.. _banks.Select(b => (b.Bank, b.Events.Split([' ', '\n', '\r'], StringSplitOptions.RemoveEmptyEntries))), ("abilities", [.. SoundArt.Families.Select(f => $"ability_{f}")])];

    /// <summary>The groups of states, which change all sounds at certain places and moments.</summary>
    public static IReadOnlyList<(string Group, string[] States)> States => [("Mix", [.. _mixes.Select(it => it.State)]), ("Reverb", [.. _places.Select(it => it.Place)])];

    /// <summary>The names of the volumes, which are in decibels.</summary>
    public static IReadOnlyList<string> Parameters { get; } = [Effects, Music];

    /// <summary>Returns the number that stands for a name in the banks.</summary>
    private static uint Id(string name) => (uint)Palette.Hash(name.ToLowerInvariant());

    /// <summary>Returns the event that ends a piece of music. It fades out more slowly than at a change of place.</summary>
    public static string Stop(string music) => music + "Stop";

    public static void Write(string folder)
    {
        Directory.CreateDirectory(folder);
        foreach (var (bank, events) in Banks)
            File.WriteAllText(Path.Combine(folder, $"{bank}.bnk"),
                "{ \"events\": " + Lines("{", "}", events.SelectMany(Events)) + (bank == "Init" ? $",\n\"states\": {{ \"Mix\": {Lists(_mixes, Music)},\n\"Reverb\": {Lists(_places, "Echo")} }}" : "") + " }\n");
        var index = Banks.Select(b => $"{{ \"Id\": {Id(b.Bank)}, \"Type\": \"User\", \"Language\": \"SFX\", \"Hash\": \"\", \"ShortName\": {Text(b.Bank)}, \"Path\": {Text($"{b.Bank}.bnk")}, \"Events\": "
            + Lines("[", "]", b.Events.SelectMany(e => IsMusic(e) ? new[] { e, Stop(e) } : [e])
                .Select(e => $"{{ \"Id\": {Id(e)}, \"Name\": {Text(e)}, \"DurationType\": {Text(Banks.Any(it => it.Events.Contains(e)) && SoundArt.IsLoop(e) ? "Infinite" : "OneShot")} }}")) + " }");
        File.WriteAllText(Path.Combine(folder, "SoundbanksInfo.json"), $"{{ \"SoundBanksInfo\": {{ \"Platform\": \"Desktop\", \"SoundbankVersion\": {Version}, \"SoundBanks\": {Lines("[", "]", index)} }} }}\n");

        // One entry in each line reads better than one value in each line.
        static string Lines(string open, string close, IEnumerable<string> entries) => entries.Any() ? $"{open}\n{string.Join(",\n", entries)}\n{close}" : open + close;
        static string Text(string text) => JsonSerializer.Serialize(text);
        static string Lists((string State, int Gain)[] states, string parameter) => Lines("{", "}", states.Select(s => $"{Text(s.State)}: {{ {Text(parameter)}: {s.Gain} }}"));

        static IEnumerable<string> Events(string name)
        {
            yield return $"{Text(name)}: {Event(name).ToJsonString()}";
            if (IsMusic(name)) yield return $"{Text(Stop(name))}: {new JsonObject { ["stop"] = name, ["fade"] = MusicFade }.ToJsonString()}";
        }
    }

    private const int MusicFade = 800;

    private static bool IsMusic(string name) => name.StartsWith("music", StringComparison.Ordinal);

    /// <summary>The change of the music's and the ambience's volume in each state, in decibels.</summary>
    private static readonly (string State, int Gain)[] _mixes = [("Normal", 0), ("Popup", -3), ("Speech", -6), ("Ceremony", -8)];

    /// <summary>How loud the echo of each place is, in decibels: snow swallows sounds, rocks throw them back.</summary>
    private static readonly (string Place, int Echo)[] _places = [("None", -80), ("Desert", -20), ("Temperate", -22), ("Arctic", -28), ("Voyamere", -10), ("Mars", -14), ("Hall", -16)];

    private static JsonObject Event(string name)
    {
        var entry = new JsonObject { ["recipe"] = name, ["volume"] = IsMusic(name) || name.StartsWith("ambience", StringComparison.Ordinal) ? Music : Effects };
        // This sound is quieter, as it plays together with that of the weapon.
        if (name == "unitHit") entry["gain"] = -6;
        // Drones are quieter than words and other sounds.
        if (name.Contains("Drone", StringComparison.Ordinal)) entry["gain"] = -6;
        if (SoundArt.IsLoop(name)) entry["loop"] = true;
        return entry;
    }
}
