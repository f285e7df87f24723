/*
 * Checks the comparisons between server and client state by the lines they log and by whether they
 * report a difference. The first cases cover the shared helpers for values, lists, dictionaries
 * and pairs; the later ones cover the validators for items, resources, quests, raids, live events,
 * trackers and modifiers. The helpers write to a logger set through InitLogger, so it has to be in
 * place before a comparison runs. Most cases go through AssertFinds, which ties the returned flag
 * to the logged lines.
 */
using KalnCore;
using static KalnMeta.DiscrepancyValidatorUtils;

namespace KalnMeta.Tests;

public sealed class DiscrepancyTests : IDisposable
{
    private readonly TestLog _log = new();

    /// <summary>
    /// InitLogger is static, so the logger is shared beyond this instance. xunit runs the cases of
    /// one class one after another, and Dispose takes the logger away again after each.
    /// </summary>
    public DiscrepancyTests() => InitLogger(_log);
    public void Dispose() => InitLogger(null);

    /// <summary>
    /// The comparison has already run when this is entered, as it is the argument. It must return
    /// true exactly when it logged something. Clearing the lines lets one case make several checks.
    /// </summary>
    private void AssertFinds(bool found, params string[] lines)
    {
        Assert.Equal(lines.Select(line => $"Warning {line}"), _log.Lines);
        Assert.Equal(lines.Length > 0, found);
        _log.Lines.Clear();
    }

    [Fact]
    public void EachDifferenceIsALine()
    {
        AssertFinds(Validate<string?>(null, null, "h"));
        // The client's value comes first in the call, but the server's first in the line. The name
        // "{0}" must appear unchanged and not be taken for a format placeholder.
        AssertFinds(Validate(3, 4, "{0}"), "{0} out of sync, server \"4\" client \"3\"");
        AssertFinds(Validate(null, "x", "h"), "h out of sync, server \"x\" client \"\"");
        // A missing list and an empty one count as the same.
        AssertFinds(ValidateList<int>(null, [], "h"));
        AssertFinds(ValidateList([1, 2], [1, 3], "h"), "h out of sync, client [1, 2] server [1, 3]");
        // Without a comparer, a null entry facing a value is not reported; with one, as further
        // below, it is.
        AssertFinds(ValidateList<string?>([null], ["x"], "h"));
        // Lists of different length are reported by their counts alone. The comparer throws to
        // prove that it is not called then.
        AssertFinds(ValidateList<int, int>([1, 2], [1, 2, 3], "h", (_, _, _) => throw new InvalidOperationException()), "h out of sync, client count:2 server count: 3");
        // A null on one side gives two lines: the mismatch itself, then the entry with its index.
        AssertFinds(
            ValidateList<string?, string>([null], ["x"], "h", (_, _, _) => false), "Not/Null mismatch for: h[0]. Client object null: True",
            "h out of sync for '[0]', client: , server x");
        // Each key gets its own line, whether its value differs or the client lacks it.
        AssertFinds(
            ValidateDictionary("h", new() { ["a"] = 1 }, new() { ["a"] = 2, ["b"] = 5 }), "h out of sync for 'a', client: 1, server 2",
            "h out of sync for 'b', client: missing, server: 5");
        // A dictionary that is null as a whole gives a single line instead of one for each key.
        AssertFinds(ValidateDictionary("h", null, new() { ["a"] = 1 }), "h out of sync, client null server [[a, 1]]");
    }

    [Fact]
    public void EntriesMeetTheirPartnerOnce()
    {
        List<string> calls = [];
        bool Add(string call) { calls.Add(call); return false; }
        // "a1" and "a3" share the key "a" and form a pair. "a2" finds that partner taken and
        // counts as server only, but the second local "a4" is not reported at all. Entries without
        // a key, "-", are skipped on both sides. Everything from the server is handled before what
        // is left over locally.
        Assert.False(CheckPairs<string, string, string>(
            ["a1", "a2", "-", "b"], ["a3", "a4", "c", "-"], Id, Id, server => Add(server), local => Add(local), (server, local) => Add(server + local)));
        Assert.Equal(["a1a3", "a2", "b", "c"], calls);

        // The first character is the key, so "a1" and "a4" are the same entry to the comparison.
        static string? Id(string item) => item == "-" ? null : item[..1];
    }

    [Fact]
    public void ItemsAndResourcesAreCompared()
    {
        ItemUID item = new(17);
        ItemConfigId ring = new("ring");
        Dictionary<ItemUID, ItemStateDto> server = new() { [item] = new() { itemId = new("other"), level = 4 } };
        // An item that only the server has is not reported.
        AssertFinds(ItemDiscrepancyValidator.CheckForItemDiscrepancy(server, []));
        // Items are matched by uid. The different config ids give no line of their own; only the
        // level does, and that line names the server's config id.
        AssertFinds(
            ItemDiscrepancyValidator.CheckForItemDiscrepancy(server, new() { [item] = new() { itemUID = item, itemConfigId = ring, level = new(3) } }),
            "Server and client has different level of item with itemId: 17 configId: other srv: 4 cln: 3");
        // The server's entry has the same item and level but an amount of 0, and the client's 2
        // are then reported as missing from the server.
        AssertFinds(
            ItemDiscrepancyValidator.CheckForInventoryDiscrepancy([new() { itemId = ring, level = 1 }], [new() { itemConfigId = ring, level = new(1), amount = 2 }]),
            "Client had item in inventory which is missing from server with itemConfigId: ring level: 1 amount: 2");
        // Categories and ids match regardless of case, so "hero" meets "Hero".
        // "legendaryEventShards" is left out of the check, and so is Global, a category the server
        // did not send. The other way round, a category only the server has is reported even when
        // empty.
        AssertFinds(
            ItemDiscrepancyValidator.CheckForResourceDiscrepancy(
                new() { groupedCurrencies = new() { ["shards"] = new() { ["hero"] = 5 }, ["new"] = [] } },
                new()
                {
                    [ResourceCategory.Shards] = new() { ["Hero"] = 4, ["lost"] = 1, ["legendaryEventShards"] = 1 },
                    [ResourceCategory.Global] = new() { ["gold"] = 1 },
                }),
            "Resource: hero out of sync, server \"5\" client \"4\"", "resource (category: Shards) with id lost and amount 1 not found on server: ",
            "resources with category not found on client: new");
    }

    [Fact]
    public void OnlyQuestsInProgressAreMissed()
    {
        // The server's quests come first. "b" is unknown to the client but has no progress, so
        // only "c" with its 2 is missed; "d", which only the client has at 0, gives no line
        // either.
        AssertFinds(
            QuestProgressDiscrepancyValidator.CheckForQuestDiscrepancy([Quest("a", 1), Quest("b", 0), Quest("c", 2)], [Quest("a", 3), Quest("d", 0)]),
            "Server and client quest progress is different. Quest id: a, Quest name: , Task type: Unknown, Client progress: 3, Server progress: 1",
            "Server has a quest in progress not found on client: c");

        static QuestData Quest(string id, int amount) => new() { id = new(id), tasks = [new() { amount = amount }] };
    }

    [Fact]
    public void RaidsAreComparedByUpgradesAndShards()
    {
        // Only upgrades and shards are compared, so the item, the gold and the default entry give
        // no lines. The differences are logged as errors to the log passed in, which is why
        // AssertFinds is not used.
        CampaignRaidRewardDiscrepancyValidator.CheckForDiscrepancies(
            [Reward.ForUpgrade("u", 1), Reward.ForItem(new("i"), 1)],
            [new() { Reward = Reward.ForResource(ResourceCategory.Shards, "hero", 1) }, new() { Reward = Reward.ForResource(ResourceType.gold, 1) }, default], _log);
        Assert.Equal(["Error Reward: u from server was not present in client!", "Error Reward: hero from client was not present from server!"], _log.Lines);
    }

    [Fact]
    public void ModulesOfLiveEventsAreComparedByTheirKind()
    {
        // Module "7" is declared a tracker but holds seasonal data, a mismatch on the client's
        // side. Offer "4" has no partner on the server and gives no line.
        LiveEventProgressionData local = new()
        {
            liveEventId = new("e"),
            components =
            [
                new BattlePassEventModuleData { uuid = new("1"), type = LiveEventModuleType.BattlePassEventModule, points = 3 },
                new HomeScreenEventModuleData { uuid = new("2"), type = LiveEventModuleType.HomeScreenEvent, points = 3 },
                new SeasonalEventModuleData { uuid = new("3"), type = LiveEventModuleType.SeasonalEvent },
                new OfferEventModuleData { uuid = new("4"), type = LiveEventModuleType.OfferProduct },
                new SeasonalEventModuleData { uuid = new("7"), type = LiveEventModuleType.Tracker },
                new CampaignEventModuleData
                {
                    uuid = new("5"), type = LiveEventModuleType.CampaignEvent,
                    selectedCampaign = new() { selectedCampaignState = new() { standardBattles = [new() { campaignNodeIndex = 1, stars = 1 }, new() { stars = 2 }] } },
                },
            ],
        };
        // Events are matched by id, and one without a partner is passed over.
        AssertFinds(LiveEventDiscrepancyValidator.CheckForLiveEventDiscrepancy([new() { liveEventId = new("other") }], [local]));
        AssertFinds(
            LiveEventDiscrepancyValidator.CheckForLiveEventDiscrepancy(
                [
                    new()
                    {
                        // Module "3" is a tracker here but a seasonal event locally, which gives
                        // the server's mismatch line. The battles of campaign "5" come in another
                        // order and still agree, as they are matched by node index, where a
                        // missing index is 0. Of the two modules the client lacks, the offer "9"
                        // is ignored and "mowEvent" is reported.
                        liveEventId = new("e"),
                        modules =
                        [
                            Module("battlepassEventModule", "1", "\"points\": 4"), Module("homeScreenEvent", "2", "\"points\": 4"), Module("tracker", "3", ""), Module("offerProduct", "9", ""),
                            Module("campaignEvent", "5", "\"selectedCampaign\": { \"selectedCampaignState\": { \"standardBattles\": [{ \"stars\": 2 }, { \"campaignNodeIndex\": 1, \"stars\": 1 }] } }"),
                            Module("tracker", "7", ""), Module("mowEvent", "6", ""),
                        ],
                    },
                ],
                [local]),
            "Server (4) and client (3) Battle Pass module points don't match", "home screen event with module id: 2.points out of sync, server \"4\" client \"3\"",
            "Server live event component doesn't seem to match its declared type", "Client live event component doesn't seem to match its declared type",
            "Server had a live event module which is missing from the client: liveEventId:e, module: mowEvent");

        // Without members the text ends in a comma before the closing brace, and the uuid must
        // still be readable from it, since modules are matched by it.
        static LiveEventModuleDto Module(string type, string uuid, string members) => new() { type = type, module = new($"{{ \"uuid\": \"{uuid}\", {members} }}") };
    }

    [Fact]
    public void MachineEventsAreComparedDownToTheirBattles()
    {
        MachinesOfWarEventModuleData server = Module(stars: 3), client = Module(stars: 2);
        // A separately built module with the same content gives no line, so contents are compared
        // and not references.
        AssertFinds(MowEventDiscrepancyValidator.CheckForMowEventDiscrepancy(server, Module(stars: 3)));
        (client.selectedTier, client.lastUsedLineup, client.ecBonus) = (1, ["B", "A"], new());
        // A difference deep down is reported first by its field and then once more by the entry
        // that holds it. The order of a lineup counts. The entries print as their type names, so
        // the line before them is the one that tells what differs.
        AssertFinds(
            MowEventDiscrepancyValidator.CheckForMowEventDiscrepancy(server, client),
            "mowComponent.selectedTier out of sync, server \"\" client \"1\"", "mowComponent.lastUsedLineup out of sync, client [B, A] server [A, B]",
            "clientCurrentRun.levels.enemies out of sync, client [BOSS Rat 9 -> 2] server [BOSS Rat 9 -> 3]",
            $"currentRun.levels out of sync for '[0]', client: {typeof(BattleLevelProgressDto)}, server {typeof(BattleLevelProgressDto)}",
            "mowComponent.EventProgress.tier.levelsV2.stars for: M tier: 4 out of sync, server \"3\" client \"2\"",
            $"mowComponent.EventProgress.tier.levelsV2 out of sync for '7', client: {typeof(CampaignLevelPlayerStateDto)}, server {typeof(CampaignLevelPlayerStateDto)}",
            "Not/Null mismatch for: mowComponentEcBonus. Client object null: False");

        // The one number sets both the boss's remaining health and the stars of level 7, so
        // changing it from 3 to 2 shows in two separate branches.
        static MachinesOfWarEventModuleData Module(int stars) => new()
        {
            lastUsedLineup = ["A", "B"],
            currentRun = new() { levels = [new() { enemies = [new() { unitId = "Rat", isBoss = true, startHP = 9, remainingHP = stars }] }] },
            eventProgress = [new() { unitId = "M", tiers = [new() { tier = 4, levelsV2 = new() { [7] = new() { stars = stars } } }] }],
        };
    }

    [Fact]
    public void TrackersAndModifiersAreComparedByTheirPlace()
    {
        // Trackers are matched by their index. The client's module has no uuid here, so the lines
        // take theirs from the server's.
        TrackerEventModuleData server = new() { uuid = new("u"), trackers = [new TrackerConfig_Unknown { points = 3 }] };
        AssertFinds(
            TrackerModuleDiscrepancyValidator.CheckForModuleDiscrepancy(server, new() { trackers = [new TrackerConfig_Unknown { points = 2 }] }),
            "tracker in module id: u.points out of sync, server \"3\" client \"2\"",
            $"tracker in module id: u out of sync for '[0]', client: {new TrackerConfig_Unknown { points = 2 }}, server {server.trackers[0]}");

        // Only the server's modifier has restrictions, so the null on the client's side is
        // reported next to the differing ability id.
        ModifierConfig_BattleEnvironmentAbility ofServer = new() { abilityId = "a", gameModeRestrictions = new() }, ofClient = new() { abilityId = "b" };
        AssertFinds(
            ModifierModuleDiscrepancyValidator.CheckForModuleDiscrepancy(new() { uuid = new("u"), modifiers = [ofServer] }, new() { modifiers = [ofClient] }),
            "modifier in module id: u.abilityId out of sync, server \"a\" client \"b\"",
            "Not/Null mismatch for: modifier in module id: u.gameModeRestrictions. Client object null: True",
            $"modifier in module id: u out of sync for '[0]', client: {ofClient}, server {ofServer}");
    }
}
