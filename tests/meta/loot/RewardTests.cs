/*
 * Checks how names from the config turn into Reward objects and back, and how the small types
 * around them compare, parse and serialize. xUnit builds the class anew for each case, so the log
 * and the calculator are not shared between cases. The constructor fills a LootCalculator with a
 * few names, and the TestLog handed to it collects its warnings. The tests of names go through
 * _names; the others call Reward, CostsParser, LootExtensions and the id types directly.
 */
using Newtonsoft.Json;

namespace KalnMeta.Tests;

public class RewardTests
{
    private readonly TestLog _log = new();
    private readonly LootCalculator _names;

    /// <summary>
    /// Two names are entered twice, so that the order of lookup shows: "both" is an upgrade and a
    /// drop table, "sword" an item and an XP book. The cases below expect the upgrade and the item
    /// to win.
    /// </summary>
    public RewardTests() => _names = new(new()
    {
        upgrades = new() { ["bolt"] = new(), ["both"] = new() },
        items = new() { [new("sword")] = new() },
        consumables = new() { xpBooks = [new() { id = "book" }, new() { id = "sword" }] },
        loot = new() { dropTables = new() { ["table"] = new(), ["both"] = new() }, chests = new() { ["chest"] = [] } },
    }, _log);

    /// <summary>
    /// The amount asked for is 3. Heroes, avatars, subscriptions and the premium pass come back as
    /// 1, the rest keep 3. The way back may lose something: "xp_a_b" keeps only "a" and returns as
    /// "xp_a", "stamina_campaign" returns as "campaign".
    /// </summary>
    [Theory]
    [InlineData("bolt", RewardType.Upgrade, "bolt", 3, "bolt")]
    [InlineData("both", RewardType.Upgrade, "both", 3, "both")]
    [InlineData("sword", RewardType.Item, "sword", 3, "sword")]
    [InlineData("book", RewardType.XpBook, "book", 3, "book")]
    [InlineData("table", RewardType.DropTable, "table", 3, "table")]
    [InlineData("gold", RewardType.Resource, "gold", 3, "gold")]
    [InlineData("shards_u1", RewardType.Resource, "u1", 3, "shards_u1")]
    [InlineData("hero_u1", RewardType.Hero, "u1", 1, "hero_u1")]
    [InlineData("xp_battlepass", RewardType.Xp, "battlepass", 3, "xp_battlepass")]
    [InlineData("xp_a_b", RewardType.Xp, "a", 3, "xp_a")]
    [InlineData("wavesXp", RewardType.Xp, "waves", 3, "wavesXp")]
    [InlineData("avatar_a_b", RewardType.Avatar, "a_b", 1, "avatar_a_b")]
    [InlineData("subscription_m1", RewardType.Subscription, "subscription_m1", 1, "subscription_m1")]
    [InlineData("battlePassPremium", RewardType.BattlePassPremium, "battlePassPremium", 1, "battlePassPremium")]
    [InlineData("stamina", RewardType.Stamina, "stamina", 3, "stamina")]
    [InlineData("stamina_campaign", RewardType.Stamina, "campaign", 3, "campaign")]
    [InlineData("tieredRewardPoints_a_b", RewardType.TieredRewardPoints, "a_b", 3, "tieredRewardPoints_a_b")]
    public void NamesStandForRewards(string name, RewardType type, string id, int amount, string nameAgain)
    {
        Reward reward = _names.GetRewardBySpecificName(name, 3);
        Assert.Equal((type, id, amount), (reward.Type, reward.Id, reward.Amount));
        Assert.Equal(nameAgain, _names.GetConfigStringFromReward(reward));
        Assert.Empty(_log.Lines);
    }

    [Theory]
    [InlineData("gems", "IsGemReward")]
    [InlineData("dust", "IsDustReward")]
    [InlineData("summoningToken", "IsSummonTokenReward")]
    [InlineData("machinesOfWarToken_Chaos", "IsMachinesOfWarToken")]
    [InlineData("xp_battlepass", "IsBattlePassXp")]
    [InlineData("xp_seasonal", "IsSeasonalEventXp")]
    [InlineData("book", "IsXpBook")]
    [InlineData("tieredRewardPoints_a_b", "IsTieredReward")]
    public void EachRewardAnswersToOneKindOnly(string name, string kind)
    {
        Reward it = _names.GetRewardBySpecificName(name, 3);
        (string, bool)[] kinds =
        [
            ("IsGemReward", it.IsGemReward()), ("IsDustReward", it.IsDustReward()), ("IsSummonTokenReward", it.IsSummonTokenReward()), ("IsMachinesOfWarToken", it.IsMachinesOfWarToken()),
            ("IsBattlePassXp", it.IsBattlePassXp()), ("IsSeasonalEventXp", it.IsSeasonalEventXp()), ("IsXpBook", it.IsXpBook()), ("IsTieredReward", it.IsTieredReward("a_b")),
        ];
        // Comparing the whole filtered list fails when the expected kind answers false and also
        // when a second kind answers true.
        Assert.Equal([kind], kinds.Where(it => it.Item2).Select(it => it.Item1));
    }

    /// <summary>
    /// Names are case-sensitive, so "Gold" is not "gold", and a known name with an ending,
    /// "gold_x", is not cut down to "gold".
    /// </summary>
    [Theory]
    [InlineData("gold_x")]
    [InlineData("")]
    [InlineData("Gold")]
    public void AnUnknownNameIsAnUnknownReward(string name)
    {
        Reward reward = _names.GetRewardBySpecificName(name, 2);
        // The name survives as the id and the amount is kept, so a caller can still tell what was
        // asked for.
        Assert.Equal((RewardType.Unknown, name, 2), (reward.Type, reward.Id, reward.Amount));
        Assert.Equal(["Warning [LootCalculator] Couldn't infer reward type from " + name], _log.Lines);
        Assert.Equal("", _names.GetConfigStringFromReward(reward));
    }

    /// <summary>
    /// A dto may still carry WavesXp or QuestXp as its type. The first has to answer to IsWavesXp
    /// although its id is "x"; the second gets the id "quest" although the dto sets none.
    /// </summary>
    [Fact]
    public void OlderKindsOfExperienceLiveOn()
    {
        Assert.True(Reward.ForRewardDto(new() { type = RewardType.WavesXp, id = "x", amount = 2 }).IsWavesXp());
        Assert.Equal("quest", Reward.ForRewardDto(new() { type = RewardType.QuestXp }).Id);
    }

    [Fact]
    public void RewardsAreEquivalentWhenAllTheyHoldIsEqual()
    {
        LiveEventId liveEvent = new("e");
        Reward reward = Reward.ForXp("seasonal", 5, liveEvent);
        // Equals does not look at the content, so a copy is unequal to its source. Content is
        // compared by IsSameOrEquivalentTo.
        Assert.NotEqual(reward, reward.CreateCopy());
        Assert.True(reward.IsSameOrEquivalentTo(reward.CreateCopy()));
        Assert.False(reward.IsSameOrEquivalentTo(Reward.ForXp("seasonal", 5)));
        Assert.False(reward.IsSameOrEquivalentTo(Reward.ForXp("seasonal", 6, liveEvent)));
        // Amounts 5 and 6 give the same hash although the two rewards are not equivalent, so this
        // hash can group rewards but not prove them equal.
        Assert.Equal(reward.GetHashCodeOfContentIgnoringAmount(), Reward.ForXp("seasonal", 6, liveEvent).GetHashCodeOfContentIgnoringAmount());
    }

    [Fact]
    public void OnlyGlobalResourcesHaveAType()
    {
        Assert.True(Reward.ForResource(ResourceType.gems, 1).TryGetResourceType(out ResourceType type));
        Assert.Equal(ResourceType.gems, type);
        // The id "gems" is not enough, the category has to be Global. On failure the out argument
        // is overwritten with gold, so it means nothing unless the result was true.
        Assert.False(Reward.ForResource(ResourceCategory.Shards, "gems", 1).TryGetResourceType(out type));
        Assert.Equal(ResourceType.gold, type);
        // Enum parsing in .NET accepts digits, so a numeric id needs a refusal of its own.
        Assert.False(Reward.ForResource(ResourceCategory.Global, "5", 1).TryGetResourceType(out _));
    }

    /// <summary>
    /// A null category stands for a key that yields no cost: one part too many, or a prefix in the
    /// wrong case. Such a key is dropped without an exception.
    /// </summary>
    [Theory]
    [InlineData("gems", ResourceCategory.Global, "gems")]
    [InlineData("shards_u1", ResourceCategory.Shards, "u1")]
    [InlineData("shards_u1_x", null, null)]
    [InlineData("Shards_u1", null, null)]
    public void CostsNameAResource(string key, ResourceCategory? category, string? id)
    {
        List<ResourceAmount> costs = CostsParser.ParseCostsDictionary(new() { [key] = 5 });
        if (category == null) Assert.Empty(costs);
        else Assert.Equal([new(category.Value, id, 5)], costs);
    }

    /// <summary>
    /// The id ends at "%", ":" or "_" and starts after the first underscore where there is a
    /// prefix: "pre_unitC_x" gives "unitC".
    /// </summary>
    [Theory]
    [InlineData("chance_unitA%5", "unitA")]
    [InlineData("unitB:3", "unitB")]
    [InlineData("pre_unitC_x", "unitC")]
    public void TablesOfAChanceNameTheHero(string table, string unit) => Assert.Equal(unit, LootExtensions.ChanceOfDropTableNameToUnitId(table));

    [Fact]
    public void ItemNumbersReadFromNumbersAndDigits()
    {
        Assert.Equal(new ItemUID(12), JsonConvert.DeserializeObject<ItemUID>("\"12\""));
        Assert.Equal(default, JsonConvert.DeserializeObject<ItemUID>("null"));
        Assert.Null(JsonConvert.DeserializeObject<ItemUID?>("null"));
        // Assert.Throws wants the exact type, so the FormatException must come out of Json.NET
        // without a JsonException around it.
        Assert.Equal("Unable to parse x to ItemUID", Assert.Throws<FormatException>(() => JsonConvert.DeserializeObject<ItemUID>("\"x\"")).Message);
        // Json.NET does not send dictionary keys through a JsonConverter, so an id as a key takes
        // another path than an id as a value.
        Dictionary<ItemUID, ItemStat> map = new() { [new(3)] = new("hp") };
        Assert.Equal("{\"3\":\"hp\"}", JsonConvert.SerializeObject(map));
        Assert.Equal(map, JsonConvert.DeserializeObject<Dictionary<ItemUID, ItemStat>>("{\"3\":\"hp\"}"));
    }

    [Fact]
    public void OwnedItemsCompareByWhatTheyName()
    {
        // Held as the base type, so that the comparisons below also go across kinds: a stack is
        // neither null nor an item instance.
        AItemId stack = new ItemInventoryId(new("sword"), new(2));
        Assert.Equal(stack, new ItemInventoryId(new("sword"), new(2)));
        Assert.NotEqual(stack, new ItemInventoryId(new("sword"), new(3)));
        Assert.True(7.ToItemInstanceId() == new ItemInstanceId(new(7)) && stack != null && stack != 7.ToItemInstanceId());
        Assert.Equal("ConfigId: [ItemConfigId:null], Level: 1", new ItemInventoryId(default, new(1)).ToString());
    }
}
