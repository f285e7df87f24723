/*
 * Checks how game configuration is read from JSON, what stands in for missing or unknown parts,
 * and what the validator and the lookup methods make of the result. Most tests pass a JSON
 * fragment to Load, which wraps it, requires success and returns the typed configuration; others
 * build the objects directly. Errors are read back from _log, which the loaders and the validator
 * of a test share. The toggle test differs in that it changes static state.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta.Tests;

public class GameConfigTests
{
    private readonly TestLog _log = new();

    /// <summary>
    /// The doubled braces are literal, so {"units":{}} becomes {"clientGameConfig":{"units":{}}}.
    /// If loading fails, the logged lines become the assertion message.
    /// </summary>
    private GameConfigDto Load(string content)
    {
        GameConfigData data = new(_log);
        Assert.True(data.Load($"{{\"clientGameConfig\":{content}}}"), string.Join("\n", _log.Lines));
        return data.gameConfigDto!;
    }

    [Fact]
    public void AFaultyDocumentLeavesTheFormerOne()
    {
        GameConfigData data = new(_log);
        // An unknown member such as newer is ignored, not treated as a fault.
        Assert.True(data.Load("""{"clientGameConfig":{"newer":1}}"""));
        GameConfigDto config = data.gameConfigDto!;
        Assert.Empty(config.timedReminders);
        Assert.Null(config.units);
        // Four kinds of fault: cut-off JSON, a missing clientGameConfig, an unknown campaign type
        // as key, and a number where tips needs another shape. Each adds one error line.
        foreach (string faulty in new[] { "{", "{}", """{"clientGameConfig":{"battles":{"campaigns":{"Other":[]}}}}""", """{"clientGameConfig":{"tips":1}}""" })
        {
            Assert.False(data.Load(faulty));
        }
        // The same instance, not merely an equal one, has to survive the failed loads.
        Assert.Same(config, data.gameConfigDto);
        Assert.Equal(4, _log.Lines.Count(line => line.StartsWith("Error Failed to deserialize game config: ")));

        GlobalConfigData global = new(_log);
        Assert.True(global.Load("""{"guildBoss":{"guildBossSeasonDataConfigsGDTO":{"S1":{"tiers":[{"tier":2}]}}}}""", "h"));
        Assert.False(global.Load("[]", "other"));
        // The hash stays "h", so a failed load replaces neither hash nor content. The season
        // written as S1 is found as s1.
        Assert.Equal(("h", 2), (global.globalConfigHash, global.globalConfigDto!.guildBoss.guildBossSeasonDataConfigsGDTO![new("s1")].tiers![0].tier.GetIntValue()));
    }

    [Fact]
    public void WhatADocumentLacksHasItsDefault()
    {
        GlobalValuesDTO values = Load("""{"globalValues":{"enabledFeatures":["NoSuchFeature"],"uiVisibilityRequirements":{}}}""").globalValues;
        Assert.Equal((10, 16, null), (values.maxAITimePerFrameInMs, values.campaignLevelReachedToUnlockCampaignBattleTokens, values.memoryToggles));
        // The empty object in the JSON still gets its own defaults, whereas the absent
        // memoryToggles above stays null.
        Assert.Equal((15, 10), (values.uiVisibilityRequirements!.deploymentClearButtonMinCampaignLevel, values.uiVisibilityRequirements.dangerZoneButtonMinCampaignLevel));
        // An unknown feature name stays in the list as Unknown; it is neither dropped nor a reason
        // to fail.
        Assert.Equal([Feature.Unknown], values.enabledFeatures!);
        Assert.Equal(new() { ["PowerLevel"] = 1 }, values.machinesOfWarEventUnlockRequirements);
        values = Load("""{"globalValues":{"machinesOfWarEventUnlockRequirements":{"Other":2}}}""").globalValues;
        // A dictionary in the document replaces the default one: were they merged, PowerLevel
        // would still be there and the comparison would fail.
        Assert.Equal(new() { ["Other"] = 2 }, values.machinesOfWarEventUnlockRequirements);
    }

    [Fact]
    public void NamesThatTheClientDoesNotKnowReadAsTheirFallback()
    {
        UnitsConfigDto units = Load("""
            {"units":{"lineup":{"u":{"traits":["Hero","NewTrait"],"nrOfMembers":3}},
              "heroConversion":{"Mythic":{"gold":1}},"damageProfiles":{"NewProfile":{"PiercingRatio":5,"Traits":["NewTrait"]}}}}
            """).units;
        LineupUnitConfigDto unit = units.lineup["u"];
        Assert.Equal([UnitTrait.Hero, UnitTrait.UNKNOWN], unit.traits);
        Assert.Equal((3, 100, UnitAffinity.None), (unit.nrOfMembers, unit.powerMultiplier, unit.GetAffinity()));
        // The key Mythic is read as Common, so an unknown key falls back here, unlike the unknown
        // campaign type that makes a load fail.
        Assert.Equal(1, units.heroConversion[UnitRarity.Common]["gold"]);
        // NewProfile is stored under None, and its unknown trait becomes Unknown.
        Assert.Equal((5, DamageTrait.Unknown), (units.damageProfiles[DamageProfileType.None].PiercingRatio, units.damageProfiles[DamageProfileType.None].Traits![0]));
        Assert.Empty(units.heroProgressionStepsPerUnit);
    }

    [Fact]
    public void TogglesKeepTheirValuesUntilAConfigurationHasThem()
    {
        try
        {
            // Both reads expect the values from before any load, so they depend on nothing in the
            // process having loaded memory toggles earlier.
            Assert.False(MemoryGameConfigToggles.preloadAllAbilityIcons);
            Assert.True(MemoryGameConfigToggles.disableGameObjectsNotCanvases);
            // The empty memoryToggles object is enough to turn preloadAllAbilityIcons from false
            // to true, through its default.
            GameConfigDto config = Load("""{"globalValues":{"memoryToggles":{},"disabledFeatureParts":["part"]}}""");
            MemoryGameConfigToggles.LoadValuesFromGameConfig(config);
            FeaturePartsToggles.LoadValuesFromGameConfig(config);
            // Neither a configuration without memoryToggles nor one without globalValues may undo
            // what was loaded before.
            MemoryGameConfigToggles.LoadValuesFromGameConfig(new() { globalValues = new() });
            FeaturePartsToggles.LoadValuesFromGameConfig(new());
            Assert.True(MemoryGameConfigToggles.preloadAllAbilityIcons);
            // Names of parts are compared with regard to case: "part" is disabled, "Part" is not.
            Assert.Equal((true, true), (FeaturePartsToggles.IsFeaturePartDisabled("part"), FeaturePartsToggles.IsFeaturePartEnabled("Part")));
        }
        finally
        {
            // The disabled parts are static and would reach other tests, so this runs even when an
            // assertion fails.
            FeaturePartsToggles.LoadValuesFromGameConfig(new() { globalValues = new() });
        }
    }

    /// <summary>
    /// Portal a has a zero cost; b has two preferred costs and no fallback; c is sound and yields
    /// nothing. Table m breaks three mercy rules, n lacks its mercy part, and the loop between r
    /// and s is reported once, not once per table.
    /// </summary>
    [Fact]
    public void TheCheckNamesEachFault()
    {
        GameConfigDto config = Load("""
            {"summoningPortal":{
               "a":{"preferredCost":{"gems":0},"fallbackCost":{"gems":1}},"b":{"preferredCost":{"gems":1,"gold":1}},
               "c":{"preferredCost":{"gems":1},"fallbackCost":{"gems":1},"liveEventRequired":true}},
             "loot":{"dropTables":{
               "m":{"type":"mercy","rewards":[{"mercyWeightAdjustment":0}],"mercy":{"counterName":"n"}},"n":{"type":"mercy","rewards":[]},
               "r":{"type":"randomRoll","rewards":[{"type":"dropTable","reward":"s"}]},"s":{"type":"dropAll","rewards":[{"type":"dropTable","reward":"r"}]}}}}
            """);
        new GameConfigIntegrityValidator(config, "v1", _log).Validate();
        const string Start = "Error Error when validating config [v1]: ", Portal = "[Summoning portal config] ";
        Assert.Equal(
            [
                Portal + "one of the costs are set to 0 for preferredCost for a",
                Portal + "has more than one cost for preferredCost for b",
                Portal + "cost empty for fallbackCost for b",
                "Found mercy droptable m mercy.threshold <1. It needs to be 1 or more.",
                "Found mercy droptable m without any mercy targets specified.",
                "Found mercy droptable m without any mercy weight adjustment specified.",
                "Found droptable n with type 'mercy' but had empty mercy config",
                "Found droptables that lead back to themselves: r -> s -> r",
            ],
            _log.Lines.Select(line => line[Start.Length..]));
        // An empty configuration makes the check itself fail; the exception is logged and does not
        // reach the caller.
        new GameConfigIntegrityValidator(new(), "v1", _log).Validate();
        Assert.StartsWith("Error EXCEPTION WHEN TRYING TO VALIDATE CONFIG: ", _log.Lines[^1]);
    }

    [Fact]
    public void ACampaignBattleKnowsItsSides()
    {
        CampaignConfigDto battle = new()
        {
            units = [["heroA", "", "heroB"], ["boss:5", "npc"]], playerTeams = [TeamId.Team1_Default, TeamId.Team2_DefaultEnemy], boss = "boss", questId = "q",
        };
        // Units and playerTeams pair up by index. The empty slot stays in a player's lineup, while
        // the boss entry is left out.
        Assert.Equal(
            [(TeamId.Team1_Default, "heroA,,heroB"), (TeamId.Team2_DefaultEnemy, "npc")],
            battle.GetPlayers().Select(player => (player.Team, string.Join(",", player.Units))));
        Assert.Equal(["npc"], battle.GetAllEnemies(TeamId.Team1_Default));
        // Here the empty slot is dropped, unlike in GetPlayers.
        Assert.Equal(["heroA", "heroB"], battle.GetAllAllies(TeamId.Team1_Default));
        // The name "boss" finds the entry "boss:5", which is returned whole with its team.
        Assert.Equal(("boss:5", TeamId.Team2_DefaultEnemy), battle.GetBoss());
        Assert.Equal(["q"], battle.GetQuestNameToStartOnFirstWin());

        CampaignsConfigDto campaigns = Load("""
            {"battles":{"campaigns":{"Elite":[{"id":"e","battles":[{"battleId":"1"}]}],"Standard":[{"id":"s","battles":[{"battleId":"2"}]}]}}}
            """).battles.campaigns;
        Assert.Equal(["1", "2"], campaigns.GetAllBattles().Select(one => one.battleId));
        // Campaign s exists, but under Standard; asking for it under Elite gives null, not an
        // exception.
        Assert.Null(campaigns.GetCampaign(CampaignType.Elite, "s"));
    }

    /// <summary>
    /// The type member picks the class. An unknown type still yields a node that keeps its index,
    /// so one new kind does not spoil the list.
    /// </summary>
    [Fact]
    public void MapNodesReadByTheirType()
    {
        var nodes = Json.DeserializeObject<List<MapNodeDto>>("""[{"type":"chest","chestId":"c","index":3},{"type":"new","index":4}]""", "")!;
        Assert.Equal((3, new ChestId("c")), (nodes[0].index, Assert.IsType<MowEventChestNodeDto>(nodes[0]).chestId));
        Assert.Equal(4, Assert.IsType<MapNodeUnknownDto>(nodes[1]).index);
    }

    /// <summary>
    /// The method takes no time, so the rows use numbers far in the past or future to hold on any
    /// day. Without a source the dates are ignored, and an empty end or an unreadable start gives
    /// Current. From 1 to 2 is Past; a start of 99999999999998 is Future.
    /// </summary>
    [Theory]
    [InlineData(null, "1", "2", AvatarRewardSourceStatus.Current)]
    [InlineData("s", "1", "", AvatarRewardSourceStatus.Current)]
    [InlineData("s", "soon", "", AvatarRewardSourceStatus.Current)]
    [InlineData("s", "1", "2", AvatarRewardSourceStatus.Past)]
    [InlineData("s", "1", "99999999999999", AvatarRewardSourceStatus.Current)]
    [InlineData("s", "99999999999998", "99999999999999", AvatarRewardSourceStatus.Future)]
    public void RewardsHaveATimeOfTheirOwn(string? source, string start, string end, AvatarRewardSourceStatus status) =>
        Assert.Equal(status, new AvatarConfigDto { source = source, sourceStartDate = start, sourceEndDate = end }.GetAvatarSourceStatus());
}
