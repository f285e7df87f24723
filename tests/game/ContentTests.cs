/*
 * Tests the written content: what the checker finds in it and how the game loads it. Tests that
 * change files work on a copy from CopyContent in a temporary folder and delete it at the end. For
 * the checker, Check loads such a copy and returns its findings as text, and a long table of small
 * faults must yield one finding apiece. For the game, GameContent.Load must follow changes in the
 * sources, restore damaged built files and name the place of a value it cannot take.
 */
using Art;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace Kaln.Tests;

public sealed class ContentTests
{
    /// <summary>
    /// Loading can already add findings, such as a property given twice in a file; the two checks
    /// that follow add theirs to the same list. The result is evaluated lazily, again on each
    /// enumeration, which is harmless as the list is complete by then.
    /// </summary>
    private static IEnumerable<string> Check(string folder)
    {
        var content = WrittenContent.Load(folder);
        ContentCheck.Run(content);
        ContentCommand.CheckLooks(content);
        return content.Files.Findings.Select(finding => finding.ToString());
    }

    [Fact]
    public void RulesFromBeforeThereWereLooksChangeNoPicture()
    {
        // Loads the present rules and takes away effects, traits and looks, so they resemble rules
        // that have none of these.
        var older = GameContent.Load(Folders.Content).Config.units;
        (older.effects, older.traits) = (null, null);
        foreach (var ability in older.abilities.Values) ability.look = null;
        // Looks keeps what it is told in static state, so the two questions below are answered for
        // the stripped rules.
        Looks.Know(older);
        Assert.Equal(("dart", Oddity.SpiderLegs), (Looks.Of("HellfireShells").Thing, Looks.OfUnit("vharrBossVanthrask").Oddity));
    }

    /// <summary>
    /// Puts one fault at a time into a correct copy and expects the checker to tell that one and
    /// where it is. An unchanged copy must therefore be free of findings, or every row would fail.
    /// </summary>
    [Fact, Trait("Category", "Slow"), Trait("Seconds", "40")]
    public void EachFaultIsToldWithItsPlace()
    {
        var folder = Directory.CreateTempSubdirectory("kaln-content-").FullName;
        try
        {
            // A row names a file, a piece of its text, the wrong text put in its place and the
            // start of the finding. For example, [4, 10, 18, becomes [4, 10, 9, and the finding
            // points to xpLevels[2], since 9 is less than the 10 before it. A price of 605 gems is
            // refused because ten summons would cost 60.5 each. The piece must match the file to
            // the letter, blanks and line breaks included.
            CopyContent(folder);
            (string File, string Right, string Wrong, string Finding)[] faults =
            [
                ("game/units/heroes/Sarmanites.json", "[\"MightOfHeroes\"]", "[\"MightOfHeros\"]", "units.lineup.sarmaAlmoric.activeAbilities[0]: there is no ability 'MightOfHeros'"),
                ("game/units/heroes/Sarmanites.json", "\"Movement\"", "\"movement\"", "units.lineup.sarmaAlmoric.movement: LineupUnitConfigDto has no 'movement'; it is written 'Movement'"),
                ("game/units/heroes/Sarmanites.json", "2 Power", "2 Powr", "units.lineup.sarmaAlmoric.weapons[0].DamageProfile: there is no DamageProfileType 'Powr'"),
                ("game/units/npcs.json", "\"Mechanical\"", "\"Mechanicle\"", "units.npc.skorrNpc1TutWarrior.traits[0]: there is no UnitTrait 'Mechanicle'"),
                ("game/units/npcs.json", "\"units\"", "\"units\": { \"lineup\": { \"sarmaAlmoric\": { \"Class\": \"WAR\" } } }, \"units\"", "Property with the name 'units' already exists"),
                ("game/units/npcs.json", "\"npc\"", "\"lineup\": { \"sarmaAlmoric\": { \"Class\": \"WAR\" } }, \"npc\"", "units.lineup.sarmaAlmoric.Class: is in game/units/heroes/Sarmanites.json too"),
                ("game/abilities/active.json", "\"minDmg\": 95", "\"minDmg\": 950", "units.abilities.HellfireShells.variables.minDmg: the least damage is more than the most"),
                ("game/abilities/active.json", "\"minDmg\": 95", "\"minDmg\": \"=many\"", "units.abilities.HellfireShells.variables.minDmg: 'many' is no number"),
                ("game/abilities/active.json", "\"attackRangeType\": \"Ranged\", ", "", "units.abilities.HellfireShells: it strikes a target and needs an 'attackRangeType'"),
                ("game/abilities/active.json", "\"sign\": \"shell\"", "\"sign\": \"shel\"", "units.abilities.HellfireShells.look.sign: there is no 'shel'"),
                ("game/abilities/active.json", "\"icon\": \"rocket\"", "\"sound\": \"fire\"", "units.abilities.HellfireShells: it has no look"),
                ("game/abilities/effects.json", "\"of\": \"HawkEye\"", "\"of\": \"HawkEy\"", "units.effects.HawkEye_ExtraRange.of: there is no ability 'HawkEy'"),
                ("game/units/heroes/Sarmanites.json", "\"Fists\"", "\"Fist\"", "units.lineup.sarmaMarrec.look.weapon: there is no Weapon 'Fist'"),
                ("game/abilities/passive.json", "\"sign\": \"horror\" }, \"constants\": { \"unitToSpawn\": \"vessikSmnDecoy\"", "\"sign\": \"horror\" }, \"constants\": { \"unitToSpawn\": \"vessikSmnNeophyte\"",
                    "units.abilities.CosmicHorror.constants.unitToSpawn: 'vessikSmnNeophyte' would arrive without health"),
                ("game/events/events.json", "EnvFactionSummons:Vethrune", "EnvFactionSummons:Vethrun", "liveEvents.kalnLiveEventConfigs[5].factionWarData.factions[2].abilityId: there is no ability 'EnvFactionSummons:Vethrun'"),
                ("game/events/events.json", "\"MaxHits\", \"ObjectiveTarget\": \"2\"", "\"MaxHits\", \"ObjectiveTarget\": \"1\"", "liveEvents.kalnLiveEventConfigs[2].tiers[0].battles[2].Objectives[1]: nobody can reach it"),
                ("game/loot.json", "\"counterName\": \"portal\", \"threshold\": 5", "\"counterName\": \"portal\", \"threshold\": 0",
                    "loot.dropTables.portal: Found mercy droptable portal mercy.threshold <1. It needs to be 1 or more."),
                ("game/globals.json", "vharrNpc1Vrikkel", "vharrSmnSkitterling", "globalValues.traitVariables.ambushUnitToSpawn: 'vharrSmnSkitterling' has no health of its own"),
                ("game/units/rules.json", "[4, 10, 18,", "[4, 10, 9,", "units.xpLevels[2]: it is less than the one before"),
                ("game/units/rules.json", "\"maxRank\": 2,", "\"maxRank\": 0,", "units.heroProgressionSteps[0].maxRank: 'maxRank' must not be 0"),
                ("game/loot.json", "\"reward\": \"upg1\"", "\"reward\": \"upg\"", "loot.dropTables.upg: it leads back to 'upg'"),
                ("game/battles/campaign1.json", "skorrNpc1TutWarrior:1", "skorrNpc1TutWarrior:99", "battles.campaigns.Standard[0].battles[0].units[0][0]: it has 50 levels"),
                ("game/battles/campaign1.json", "skorrNpc1TutWarrior:1\", \"skorrNpc1TutWarrior:1\", \"skorrNpc2TutFlensedOne:1", "skorrNpc1TutWarrior:30\", \"skorrNpc1TutWarrior:30\", \"skorrNpc2TutFlensedOne:30",
                    "battles.campaigns.Standard[0].battles[0].units: the enemies have "),
                ("game/battles/campaign1.json", "\"gold:110\"", "\"gold 110\"", "battles.campaigns.Standard[0].battles[0].loot.Base[0]: 'gold 110' is no reward such as 'gold:100' or 'upg:2%1/4'"),
                ("game/battles/campaign1.json", "\"C1_01\"", "\"C1_99\"", "battles.campaigns.Standard[0].battles[0].boardId: there is no board 'C1_99'"),
                ("game/battles/campaign1.json", "hero_belvoraPellion", "hero_belvoraPelion", "battles.campaigns.Standard[0].battles[1].loot.star1: 'hero_belvoraPelion' names no hero"),
                ("game/battles/waves.json", "vharrNpc4Warrior:8", "vharrNpc4Warior:8", "battles.waves.tracks[0].tiers[0].battles[0].waves[0].enemies.[1]: there is no unit 'vharrNpc4Warior:8'"),
                ("game/battles/waves.json", "\"round\": 3", "\"round\": 1", "battles.waves.tracks[0].tiers[0].battles[0].waves[1]: it must come in a later round than the one before"),
                ("game/battles/treasureBeach.json", "gems:10", "gem:10", "battles.treasureBeach.tracks[0].tiers[0].battles[0].oneTimeRewards[0]: there is no reward 'gem'"),
                ("game/achievements.json", "\"goal\": 3, \"reward\": \"gems:100\"", "\"goal\": 5, \"reward\": \"gems:100\"", "achievements[15].milestones[2]: nobody can reach more than 3"),
                ("game/portals.json", "portalBatch:10", "portalBath:10", "summoningPortal.summoningPortal10.dropTable: there is no reward 'portalBath'"),
                ("game/portals.json", "\"gems\": 600", "\"gems\": 605", "summoningPortal.summoningPortal10.fallbackCost.gems: 605 cannot be shared between 10 summons"),
                ("game/shop.json", "\"chestId\": \"chestHero\"", "\"chestId\": \"chestHeros\"", "shop.products.buyHero.chestId: there is no chest 'chestHeros'"),
                ("game/shop.json", "[\"gold:1000\"]", "[\"gold:1000\", \"gems:1\"]", "shop.products.gold1: a product has one reward, or is a chest"),
                ("game/shop.json", "[\"raid5\", \"books\"", "[\"raid5\", \"book\"", "shop.segments[2].productSets[0].products[1]: there is no product 'book'"),
                ("server/events/machines.json", "vharrNpc1Vrikkel:7", "vharrNpc1Vrikel:7", "liveEvents.machines.modules[0].$maps.belvoraOrdnanceBattery[0].battles[0].enemies[0]: there is no unit 'vharrNpc1Vrikel:7'"),
                ("server/events/season.json", "\"chestRankFirst\"", "\"chestRankFist\"", "liveEvents.season.leaderboard."),
                ("server/events/season.json", "\"type\": \"Survival\",\n          \"uuid\": \"@survival\",\n          \"survivalConfig\"",
                    "\"type\": \"ShopEvent\",\n          \"uuid\": \"@survival\",\n          \"$survivalConfig\"", "liveEvents.season.modules: a season needs its survival battle"),
                ("server/events/hill.json", "\"Boosts\"", "\"KingOfTheHill\"", "liveEvents.hill.modules[0].ruleset: there are no battles by the rules"),
                ("game/events/events.json", "\"Epic\": \"swarmsEpic\"", "\"Epic\": \"swarmEpic\"", "liveEvents.kalnLiveEventConfigs["),
                ("server/events/seasonSummer.json", "\"firstDay\": 169", "\"firstDay\": 71", "liveEvents.seasonSummer: on day "),
                ("server/merchants.json", "\"merchant1\"", "\"merchant2\"", "merchants.merchant2: there is no merchant 'merchant2'"),
                ("game/globals.json", "\"guildWarMembers\"", "\"guildWarMember\"", "globalValues.guildWarsTutorialIds.swapMembers: there is no tutorial 'guildWarMember'"),
                ("game/shop.json", "\"guild_wars_shop_main\"", "\"guild_wars_shop\"", "shop.shopSectionConfigs: there are no shelves at 'guild_wars_shop_main', where a shop looks for them"),
                ("boards/C1_01.txt", "..s....", "..q....", "2/6: there is no tile for 'q'"),
                ("boards/spawns.json", "\"Team2Player1\": \"Top 1/7", "\"Team3Player2\": \"Top 1/7", ""),
                ("text/en.json", "\"Units/sarmaAlmoric_Name\"", "\"sarmaAlmoric_Name\"", "there is no text for 'Units/sarmaAlmoric_Name'"),
                ("text/en.json", "\"Units/sarmaAlmoric_Quote\": \"", "\"Units/sarmaAlmoric_Quote\": \"" + new string('w', 700), "['Units/sarmaAlmoric_Quote']: it is too long for a screen"),
            ];
            // The rows share one folder, so a row relies on the one before having put its file
            // back.
            foreach (var (file, right, wrong, finding) in faults)
            {
                var path = Path.Combine(folder, file);
                var text = File.ReadAllText(path);
                // Takes the first match in the file and leaves later ones alone. A piece of text
                // that occurs several times must therefore be long enough for the first match to
                // be the intended one.
                var at = text.IndexOf(right, StringComparison.Ordinal);
                // When the content is edited, a row may no longer fit. This says which one,
                // instead of letting an unchanged file pass on to the checker.
                Assert.True(at >= 0, $"{file} has no {right}");
                File.WriteAllText(path, text[..at] + wrong + text[(at + right.Length)..]);
                var found = Check(folder);
                // Exactly one finding is allowed. A fault that draws others after it would bury
                // the real cause, and the message lists them all to show which came along.
                Assert.True(found.Count() == 1, $"{file}: {wrong} gives {string.Join('|', found)}");
                // The finding is compared from its start, so a row may leave out the end of a
                // message, such as a number likely to change. The empty one belongs to
                // boards/spawns.json: renaming the spawn points there is noticed at the board that
                // then lacks them, so another file is named.
                Assert.StartsWith(finding.Length == 0 ? "boards/GB_Hestovar_01.txt: set 0: Team2_DefaultEnemy has no spawn points" : $"{file}: {finding}", found.First());
                // Puts back the text as it was read. If an assertion fails before this, the loop
                // ends anyway and the folder is deleted.
                File.WriteAllText(path, text);
            }
        }
        finally { Directory.Delete(folder, recursive: true); }
    }

    /// <summary>
    /// One copy goes through a chain of changes, and later steps build on earlier ones: the gold of
    /// 7000 written near the start is expected again further down.
    /// </summary>
    [Fact]
    public void TheGameReadsWhatHasBeenWrittenLast()
    {
        // The content lies one level below the root, because what is built from it goes to
        // out/content beside it. Both are deleted together.
        var root = Directory.CreateTempSubdirectory("kaln-content-").FullName;
        try
        {
            var folder = Path.Combine(root, "content");
            CopyContent(folder);
            // This first load also builds the files, so the next one has an older result at hand
            // that it must not use.
            Assert.Equal(500, GameContent.Load(folder).Config.globalValues.initialResources["gold"]);
            var path = Path.Combine(folder, "game", "globals.json");
            // Replace leaves the text alone if it finds nothing. That would show in the next line,
            // where the gold would still be 500.
            File.WriteAllText(path, File.ReadAllText(path).Replace("\"gold\":500", "\"gold\":7000", StringComparison.Ordinal));
            Assert.Equal(7000, GameContent.Load(folder).Config.globalValues.initialResources["gold"]);
            path = Path.Combine(folder, "boards", "spawns.json");
            // Only the camera's value is written. The override flag checked below must follow from
            // its presence.
            File.WriteAllText(path, File.ReadAllText(path).Replace("\"survival_01\": {", "\"survival_01\": { \"DeploymentCameraZ\": 3,", StringComparison.Ordinal));
            Assert.True(GameContent.Load(folder).Boards.Find(board => board.Id == "survival_01")!.SpawnPointSets[0] is { OverrideDeploymentCameraZ: true, DeploymentCameraZ: 3 });

            // What is built from it mends itself.
            var boards = GameContent.Load(folder).Boards.Count;
            var built = Path.Combine(root, "out", "content");
            // Cuts the built file to half its length. The inner using closes it before the content
            // is loaded again, and the number of boards must be the same as before.
            using (var cut = File.OpenWrite(Path.Combine(built, "Boards.json"))) cut.SetLength(cut.Length / 2);
            Assert.Equal(boards, GameContent.Load(folder).Boards.Count);
            File.Delete(Path.Combine(built, "Configs", "GameConfig.json"));
            // 7000 and not 500 shows that the missing file was built from the changed sources.
            Assert.Equal(7000, GameContent.Load(folder).Config.globalValues.initialResources["gold"]);

            // Another game that is just writing them is in nobody's way.
            var config = Path.Combine(built, "Configs", "GameConfig.json");
            // Without the built file the next load has to write it anew, and so comes upon the
            // temporary file that is held open below.
            File.Delete(config);
            // The handle shares with nobody, so the temporary name is taken for as long as the
            // content is loading. Loading must neither throw nor leave the built file missing.
            using (new FileStream(config + AtomicFile.TemporaryEnding, FileMode.Create, FileAccess.Write, FileShare.None)) GameContent.Load(folder);
            Assert.True(File.Exists(config));

            // Whoever writes a value that the game cannot take is told where.
            foreach (var (file, right, wrong, place) in new[]
            {
                ("game/globals.json", "\"gold\":7000", "\"gold\":[1]", "globalValues."), ("game/battles/mirror1.json", "\"shards_kelvaOrvane:3%1/2\"", "[]", "battles.campaigns"),
                ("global/guild-boss.json", "\"set\": 0", "\"set\": 999999999999999", "guildBoss.guildBossSeasonDataConfigsGDTO"),
            })
            {
                // The values are a list where a number belongs, a list where a text belongs, and a
                // number far beyond 32 bits. The first row looks for 7000 because the file was
                // changed to that above.
                path = Path.Combine(folder, file);
                var text = File.ReadAllText(path);
                File.WriteAllText(path, text.Replace(right, wrong, StringComparison.Ordinal));
                // The message must begin with the source file and the place in it, not with the
                // built file, which the writer of the content does not edit.
                Assert.StartsWith($"the game's content is damaged: {file}: {place}", Assert.Throws<InvalidDataException>(() => GameContent.Load(folder)).Message, StringComparison.Ordinal);
                // Takes the fault out again, so that the next row is not refused because of this
                // one.
                File.WriteAllText(path, text);
            }
        }
        finally { Directory.Delete(root, recursive: true); }
    }

    /// <summary>
    /// Copies the content folders with their structure, so the tests can spoil files without
    /// touching the real ones. The target must be fresh: File.Copy without a flag to overwrite
    /// throws if a file is already there.
    /// </summary>
    private static void CopyContent(string folder)
    {
        foreach (var path in ContentFiles.Folders.SelectMany(part => Directory.GetFiles(Path.Combine(Folders.Content, part), "*", SearchOption.AllDirectories)))
        {
            // The path relative to the content's root is kept, as findings name files by it, for
            // example game/loot.json.
            var copy = Path.Combine(folder, Path.GetRelativePath(Folders.Content, path));
            // Does nothing if the folder exists, so it can be called for each file.
            Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
            File.Copy(path, copy);
        }
    }
}
