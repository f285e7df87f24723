/*
 * Applies server states to a seeded local state through GameStateSynchronizerLogic and checks what
 * is replaced, kept, cleared or refused. The constructor builds the logic over one
 * UserProgressionData with a small config, then seeds that same data, so the cases see the effect
 * of Apply directly in _data. Warnings about differences are collected in a list by the callback
 * that Apply passes along.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta.Tests;

public class GameStateSynchronizerTests
{
    /// <summary>
    /// Supplies the config to the logic; the only campaign it knows is "known", with a single
    /// battle of 3 attempts.
    /// </summary>
    private sealed record Config(GameConfigDto? gameConfigDto) : IGameConfigData;

    private readonly UserProgressionData _data = new();
    private readonly GameStateSynchronizerLogic _logic;
    private readonly List<string> _warnings = [];

    public GameStateSynchronizerTests()
    {
        _logic = new(new TestLog(), _data, new Config(new()
        {
            battles = new() { campaigns = new() { [CampaignType.Standard] = [new() { id = "known", battles = [new() { maxAttempts = 3 }] }] } },
            loot = new() { tieredProgressRewards = new() { [SummoningProgressData.ConfigId] = [new()] } },
        }));
        // The reset has to come before the seeding, because it would clear the values set below.
        _data.Reset();
        _data.resources.SetResource(ResourceType.gems, 7);
        _data.units.AddUnit("mine").AddXp(3);
        _data.guilds.guildId = "guild";
        _data.transferCode = "code";
        _data.loyalty.tier = 2;
        _data.energy.SetEnergyAtServerTime(5, 5, DateTime.UnixEpoch);
    }

    private void Apply(HeroPlayerStateDto hero, bool check = false, bool skip = false) => _logic.ApplyHeroDataFromServer(hero, _warnings.Add, check, skip);

    [Fact]
    public void WhatTheServerLeavesOutStays()
    {
        // Resources, units and stamina are absent here and keep their seeded values, so a missing
        // section does not count as an empty one.
        Apply(new() { claimedStartState = true, lastUserChannelEventId = 8 });
        Assert.Equal((true, 8L, true), (_data.claimedStartState, _data.lastUserChannelEventId, _data.didGetPlayerStateOnce));
        Assert.Equal((7, 3, 5), (_data.resources.GetResourceAmount(ResourceType.gems), _data.units.GetUnit("mine").xp, _data.energy.energyWhenUpdated));
        // For these three, absence does carry meaning: no guild info means the player is in no
        // guild any more, which also shows as WasKicked, and the transfer code and loyalty tier
        // are cleared.
        Assert.Equal((null, null, 0), (_data.guilds.guildId, _data.transferCode, _data.loyalty.tier));
        Assert.True(_data.guilds.WasKicked);
    }

    [Fact]
    public void SectionsOfTheServerReplaceThoseHere()
    {
        // This campaign is neither in the config nor in the server's state. Its entry survives the
        // update, but its progress goes back to location 0.
        _data.campaigns.GetOrAdd(CampaignType.Standard, new() { id = "gone", battles = [new()] }).AddLevelAndMarkAsUnreached(false);
        // "both" exists on either side, so it shows which fields come from the server and which
        // stay local; "old" exists only here and must disappear.
        _data.quests.AddQuest(new() { id = new("both"), wasSeenByQuestScreen = true });
        _data.quests.AddQuest(new() { id = new("old") });
        Apply(new()
        {
            suspension = new() { active = true },
            units = new() { units = new() { ["new"] = new() { xpLevel = 4, secondaryAbility = 2, upgrades = [1] } }, lineup = new() { ["pvp"] = ["new"] } },
            resources = new() { groupedCurrencies = new() { ["global"] = new() { ["gold"] = 5 }, ["later version"] = new() { ["x"] = 1 } } },
            items = new() { items = new() { [new(4)] = new() { itemId = new("i"), level = 3 } }, inventory = [new() { itemId = new("i"), level = 1, amount = 6 }] },
            stamina = new() { currentAmount = 30, lastUpdatedThreshold = "5000" },
            guildInfo = new() { joinRequests = [new() { guildId = "asked" }] },
            loot = new() { summoningProgress = new() { rewards = new() { progressRewardsConfigId = SummoningProgressData.ConfigId }, progress = new() { currentTierSummoningCount = 7 } } },
            progress = new()
            {
                campaigns = new()
                {
                    [CampaignType.Standard] = new()
                    {
                        ["known"] = new() { battles = [new() { stars = 2, timesWon = 1, tokens = new() { currentAmount = 1, lastUpdateAt = "9" } }, new()] },
                        ["unknown"] = new() { battles = [new()] },
                    },
                },
                quests = new() { level = 3, quests = [new() { id = new("both"), xp = 9 }, new() { id = new("both") }, new() { id = new("new") }] },
            },
        });
        Assert.True(new SuspensionProgression(_data.suspension).IsSuspended());
        Assert.Equal(["new"], _data.units.units.Keys);
        Assert.Equal(["new"], _data.units.GetLineup("pvp"));
        Assert.Equal([1], _data.units.GetUnit("new").upgrades);
        Assert.Equal("asked", _data.guilds.joinRequests.Single().guildId);
        Assert.Equal(7, _data.loot.summoningProgress!.progress!.GetCurrentProgress(null));
        // The server sent no primary ability, and the resulting 0 becomes a locked level, while 4
        // and 2 are taken as they are.
        Assert.Equal((new Level(4), Level.CreateLocked(), new Level(2)), (_data.units.GetUnit("new").xpLevel, _data.units.GetUnit("new").primaryAbility, _data.units.GetUnit("new").secondaryAbility));
        // The seeded 7 gems are gone because the resource section replaces the whole store. The
        // unknown category "later version" is passed over without failing the update.
        Assert.Equal((5, 0), (_data.resources.GetResourceAmount(ResourceType.gold), _data.resources.GetResourceAmount(ResourceType.gems)));
        Assert.Equal((3, 6), ((int)_data.items.items[new(4)].level, _data.items.inventory.Single().amount));
        // The threshold is text holding milliseconds since the Unix epoch, so "5000" is five
        // seconds after it.
        Assert.Equal((30, DateTime.UnixEpoch.AddSeconds(5)), (_data.energy.energyWhenUpdated, _data.energy.countdownStartedAt));
        Dictionary<string, CampaignProgressionData> campaigns = _data.campaigns.data[CampaignType.Standard];
        // "unknown" is dropped since the config has no such campaign. The keys are sorted because
        // a dictionary promises no order.
        Assert.Equal(["gone", "known"], campaigns.Keys.Order());
        Assert.Equal((0, 2), (campaigns["gone"].GetNextLocationIndex(), campaigns["known"].GetNextLocationIndex()));
        // Stars and the token amount come from the server, but the maximum of 3 comes from
        // maxAttempts in the config.
        Assert.Equal((2, 1, 3), (campaigns["known"].GetLevel(0).stars, campaigns["known"].GetLevel(0).tokens!.amount, campaigns["known"].GetLevel(0).tokens!.MaxAmount));
        // Of the two server entries for "both" the first wins, which gives 9 xp and not 0. The
        // seen flag survives from the local quest, as the server does not send it.
        Assert.Equal([("both", 9, true), ("new", 0, false)], _data.quests.quests!.Select(quest => (quest.id.GetStringValue(), quest.xp, quest.wasSeenByQuestScreen)));
    }

    [Fact]
    public void AnUnsoundStateChangesNothing()
    {
        // The whole state is compared as text, so a change in any serialized field would show.
        string before = SavedDataJson.Serialize(_data);
        // The flag and the empty resources are valid and would change the state if applied. The
        // case therefore holds only if the threshold is parsed before anything is written.
        Assert.Throws<FormatException>(() => Apply(new()
        {
            claimedStartState = true, resources = new(), stamina = new() { currentAmount = 1, lastUpdatedThreshold = "yesterday" },
        }));
        Assert.Equal(before, SavedDataJson.Serialize(_data));
    }

    [Fact]
    public void AttemptsWithoutAReadableTimeDoNotKeepRewardsFromThePlayer()
    {
        // Gives the battle tokens a local value of 3, which has to remain when the server's
        // attempts cannot be read.
        _data.guildBoss.InitBattleTokensIfNecessary(3, 2);
        EnergyPlayerStateDto attempts = new() { currentAmount = 1, lastUpdatedThreshold = "yesterday" };
        Apply(new()
        {
            progress = new()
            {
                pvpState = new() { stamina = attempts },
                guildState = new() { guildBoss = new() { attempts = attempts, bombAttempts = new() { currentAmount = 1, lastUpdatedThreshold = "1000" }, guildRewards = new() { [new("set")] = new() } } },
            },
        });
        // Unlike unreadable stamina, an unreadable time here does not throw: the battle tokens
        // stay at 3, while the bomb tokens and the guild rewards of the same state are still
        // applied.
        Assert.Equal((3, 1, true), (_data.guildBoss.battleTokens!.energyWhenUpdated, _data.guildBoss.bombTokens!.energyWhenUpdated, _data.guildBoss.HasBossResults()));
    }

    [Theory]
    [InlineData(true, false, 1)]
    [InlineData(true, true, 0)]
    [InlineData(false, false, 0)]
    public void DifferencesAreToldWhenAskedFor(bool check, bool skip, int warnings)
    {
        // The server's 6 gems differ from the local 7. That gives one warning only if checking is
        // on and not skipped, but the 6 is applied in all three cases. "Global" is also accepted
        // with a capital letter.
        Apply(new() { resources = new() { groupedCurrencies = new() { ["Global"] = new() { ["gems"] = 6 } } } }, check, skip);
        Assert.Equal(warnings, _warnings.Count);
        Assert.Equal(6, _data.resources.GetResourceAmount(ResourceType.gems));
    }
}
