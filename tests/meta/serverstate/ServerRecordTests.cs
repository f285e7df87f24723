/*
 * Reads server JSON into the state records and checks what comes out: names that differ from the
 * properties, kinds chosen by a type field, and the defaults for what is absent or unknown. Some
 * cases also write the records and read them again, so that both directions of the converters are
 * covered. The last ones check values the records compute themselves, such as dates, sums and
 * equality.
 */
using KalnCore;

namespace KalnMeta.Tests;

public class ServerRecordTests
{
    /// <summary>
    /// Holds the odd spots on purpose: numbers given as text, a unit with both "active" and
    /// "primaryAbility", and two inbox types that differ only in the case of one letter.
    /// </summary>
    private const string State = """
        {"timestamp":"1000","hero":{
          "player":{"powerLevel":3,"profile":{"avatar":{"AvatarId":"a","FrameId":"f"}},"reminderTimestamps":{"r":[5]},"claimedAchievements":{"x":2}},
          "units":{"units":{"u1":{"rank":2,"active":3,"passive":0,"primaryAbility":9,"items":{"Slot1":7}}},"lineup":{"pvp":["u1"]}},
          "items":{"items":{"7":{"itemId":"sword","level":2}},"inventory":[]},
          "progress":{"campaigns":{"Elite":{}},"guildState":{"guildBoss":{"guildRewards":{"s":{"tierIndex":"4"}}}}},
          "consumables":{"consumableAmount":{"xpBooks":{"b":1}}},
          "inbox":{"items":[{"type":"legEndConversion","id":"1","points":4},{"type":"LegEndConversion","id":"2"},{"type":"draftRewards","id":"3"}]},
          "liveEvents":{"liveEvents":[{"liveEventId":"e","modules":[{"type":"Survival","module":{"uuid":"u","other":[1,2]}}]}]}}}
        """;

    [Fact]
    public void AStateSurvivesWritingAndReading()
    {
        PlayerStateDto state = Json.DeserializeObject<PlayerStateDto>(State, "")!;
        string written = Json.SerializeObject(state);
        // The values below are checked on the state read back from the written text, so a field
        // lost in writing fails here too.
        HeroPlayerStateDto hero = Json.DeserializeObject<PlayerStateDto>(written, "")!.hero!;
        // Compares with the first written text and not with State, whose spacing and unused keys
        // need not survive.
        Assert.Equal(written, Json.SerializeObject(Json.DeserializeObject<PlayerStateDto>(written, "")!));

        Assert.Equal(new AvatarData("a", "f"), hero.player!.profile!.avatar);
        Assert.Equal((3, 2), (hero.player.powerLevel.GetValue(), hero.player.claimedAchievements![new("x")]));
        UnitPlayerStateDto unit = hero.units!.units!["u1"];
        // The ability levels come from "active" and "passive"; the 9 under "primaryAbility" is not
        // used.
        Assert.Equal((3, 0, new ItemUID(7)), (unit.primaryAbility, unit.secondaryAbility, unit.items![ItemSlot.Slot1]));
        Assert.Equal(["u1"], hero.units.GetPvpLineup());
        // A missing public lineup reads as an empty list, but a missing machine lineup as null, so
        // callers have to treat the two differently.
        Assert.Empty(hero.units.GetPublicProfileLineup());
        Assert.Null(hero.units.GetPvpMachineOfWarLineup());
        Assert.Equal(4, hero.progress!.guildState!.guildBoss!.guildRewards![new("s")].tierIndex.GetIntValue());
        // The module stays raw JSON, so members that no record knows, like "other", are not lost.
        Assert.Equal("""{"uuid":"u","other":[1,2]}""", hero.liveEvents!.liveEvents![0].modules![0].module!.ToString());

        Assert.Equal(4, Assert.IsType<LegendaryEventEndConversionInboxItem>(hero.inbox!.items![0]).points);
        // The type is matched with its exact case, so "LegEndConversion" is as unknown as
        // "draftRewards". Unknown items stay in the list and keep their ids.
        Assert.All(hero.inbox.items[1..], item => Assert.IsType<UnknownInboxItem>(item));
        Assert.Equal(["1", "2", "3"], hero.inbox.items.Select(item => item.id.GetStringValue()));
    }

    /// <summary>
    /// The source in the JSON must equal the expected one, and a source that is not known reads as
    /// Unknown. ResetUnit and SummoningPortal also need a context of their own type, while Purchase
    /// needs none. The type field is inserted right after the opening brace.
    /// </summary>
    [Theory]
    [InlineData("""{"source":"ResetUnit","context":{"type":"resetUnit","unitId":"u"}}""", DelayedRewardsSource.ResetUnit, true)]
    [InlineData("""{"source":"ResetUnit","context":{"type":"other","unitId":"u"}}""", DelayedRewardsSource.ResetUnit, false)]
    [InlineData("""{"source":"SummoningPortal","rewards":[]}""", DelayedRewardsSource.SummoningPortal, false)]
    [InlineData("""{"source":"SummoningPortal","rewards":[],"context":{"type":"summoningPortal","portalId":"p"}}""", DelayedRewardsSource.SummoningPortal, true)]
    [InlineData("""{"source":"Purchase","rewards":[]}""", DelayedRewardsSource.Purchase, true)]
    [InlineData("""{"source":"Purchase","rewards":[]}""", DelayedRewardsSource.BattlePass, false)]
    [InlineData("""{"source":"New","rewards":[]}""", DelayedRewardsSource.Unknown, true)]
    public void ADeliveryMustBeCompleteForItsSource(string json, DelayedRewardsSource expected, bool valid) =>
        Assert.Equal(valid, Json.DeserializeObject<DelayedRewardsInboxItem>(json.Insert(1, "\"type\":\"delayedRewards\","), "")!.HasValidRewards(expected));

    [Fact]
    public void WhatIsNotThereStaysAway()
    {
        // A null under "data" must not wipe out the text that "content" has supplied.
        EventDto told = Json.DeserializeObject<EventDto>("""{"content":"old","data":null}""", "")!;
        Assert.Equal("old", told.content);
        Assert.Null(Json.DeserializeObject<EventDto>(Json.SerializeObject(new EventDto()), "")!.content);
        Assert.Null(Json.DeserializeObject<LiveEventModuleDto>(Json.SerializeObject(new LiveEventModuleDto()), "")!.module);
        Assert.Null(Json.DeserializeObject<EventBatchResponseStateDto>("""{"assetManifestUpgrade":null}""", "")!.assetManifestUpgrade);
        // A result name that is not known reads as Error instead of making the response
        // unreadable.
        Assert.Equal(RedeemPromoCodeResult.Error, Json.DeserializeObject<RedeemPromoCodeResponseDto>("""{"result":"OfALaterVersion"}""", "")!.result);
    }

    [Fact]
    public void PlayersSeeASeasonEndWithItsResult()
    {
        // The result is expected 60000 after the end of the season, and players are shown that
        // later time. It is computed, so it must not be written to the JSON.
        var season = new GuildWarSeasonDto { season = 3, seasonEndDate = 1000, seasonResultExpectedOn = 61000 };
        Assert.Equal(61000, season.playerFacingSeasonEndDate);
        Assert.DoesNotContain("playerFacingSeasonEndDate", Json.SerializeObject(season));
        Assert.StartsWith("GuildWarSeasonDto(season: 3, start: ", season.ToString());
        Assert.EndsWith("), type: None", new GuildWarScheduleEntryDto { type = GuildWarsStatus.None }.ToString());
        // With neither a level nor wave progress in the JSON, the level starts at 1 and the
        // progress is an empty collection, not null.
        var waves = Json.DeserializeObject<WaveProgressionPlayerStateDto>("""{"tracks":[{"currentTierIndex":2}]}""", "")!;
        Assert.Equal((1, 0), (waves.level.GetValue(), waves.tracks[0].battleWavesProgress.Count));
    }

    [Fact]
    public void RewardsOfTheServerAreRead()
    {
        // The type field picks the kind of reward and with it the other fields that are read.
        string raid = """{"rewards":[{"type":"Resource","resourceCategory":"Shards","id":"u","amount":3},{"type":"QuestXp","amount":5}]}""";
        List<Reward> rewards = Json.DeserializeObject<RaidCampaignLocationResponseDto>(raid, "")!.rewards!;
        Assert.True(rewards[0].IsSameOrEquivalentTo(Reward.ForResource(ResourceCategory.Shards, "u", 3)));
        Assert.True(rewards[1].IsSameOrEquivalentTo(Reward.ForQuestXp(5)));
    }

    [Fact]
    public void HealthAddsUp()
    {
        // Both figures are summed: 10 + 20 = 30 and 4 + 0 = 4, as an entry without remaining
        // health counts as 0.
        Assert.Equal(
            new() { startHP = 30, remainingHP = 4 },
            BattleEndHealthTools.Accumulate([new() { startHP = 10, remainingHP = 4 }, new() { startHP = 20 }]));
        // The two differ in their number and in borrowed, yet are equal, because only the unit id
        // counts.
        Assert.Equal(new HeroDetailDto("u", 5) { borrowed = true }, new HeroDetailDto("u", 9));
    }
}
