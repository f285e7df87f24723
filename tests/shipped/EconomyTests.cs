/*
 * Checks on which days heroes come by letter, and that loot and early battles do not bring them
 * instead. Recruits reads the expected days and heroes from the letters in the content, and the
 * tests compare them with reward tables, with a LocalPlayer whose clock is moved and with an
 * EconomyPlayer who lives day by day; one more test checks that a seed decides such a life. The
 * content is loaded once for all tests, and Dispose clears the time travel after each.
 */
using KalnBattle;
using KalnClient;
using KalnCore;
using KalnMeta;

namespace Kaln.Shipped.Tests;

/// <summary>Heroes who come by letter bridge the days on which no battle is in reach.</summary>
public sealed class EconomyTests : IDisposable
{
    private const string Hero = "hero_";

    private static readonly GameContent _content = GameContent.Load(Folders.Content);

    /// <summary>The player's first day is day 1.</summary>
    private static List<(int Day, string Hero)> Recruits =>
    [
        .. from letter in _content.Server.letters from reward in letter.rewards ?? [] let name = reward.GetStringValue()
           where name.StartsWith(Hero, StringComparison.Ordinal) orderby letter.days select (letter.days + 1, name[Hero.Length..]),
    ];

    public void Dispose() => TimeManager.SetTimeTravel(0, null);

    [Fact]
    public void NeitherThePortalNorEarlyVictoriesBringThoseWhoWrite()
    {
        var config = _content.Config;
        var called = ((string[])["heroFull", "heroShards"]).SelectMany(table => config.loot.dropTables[table].rewards).Select(entry => entry.reward).ToList();
        // SkipLast leaves out the last campaign, whose battles may give these heroes. A reward
        // such as "shards_x:5" is filed under "shards_x" with "5" as its second part; a lookup
        // answers an unknown key with an empty sequence, so heroes who are never won need no
        // special case below.
        var won = config.battles.campaigns.InOrder.SkipLast(1).SelectMany(it => it.Campaign.battles)
            .SelectMany(battle => (string?[])[battle.loot?.star1, battle.loot?.star2, battle.loot?.star3]).OfType<string>().Select(reward => reward.Split(':')).ToLookup(parts => parts[0]);
        Assert.Distinct(Recruits.Select(it => it.Hero));
        Assert.All(Recruits.Select(it => it.Hero), hero =>
        {
            Assert.DoesNotContain(called, reward => reward.EndsWith($"_{hero}", StringComparison.Ordinal));
            Assert.Empty(won[Hero + hero]);
            // The sum over all those battles must stay below the Common conversion count: if that
            // were 40, 39 shards would pass and 40 would fail.
            Assert.InRange(won[$"shards_{hero}"].Sum(parts => int.Parse(parts[1])), 0, config.units.heroConversion[UnitRarity.Common]["shards"] - 1);
        });
    }

    [Fact]
    public void TheSameSeedLivesTheSameDays()
    {
        string Live(int seed)
        {
            EconomyPlayer player = new(_content, OddsTable.Always(_content), new("", [(19, 40)]), seed, skill: 1);
            player.Play(3);
            return Newtonsoft.Json.JsonConvert.SerializeObject((player.Days, player.Ledger));
        }
        // The other seed runs in between, so the last run also shows that it left nothing behind
        // in the shared content that changes a life.
        var first = Live(1);
        Assert.NotEqual(first, Live(2));
        Assert.Equal(first, Live(1));
    }

    [Fact]
    public void WhoComesLateFindsThemAllAndGetsShardsOfThoseWhoAreThere()
    {
        LocalPlayer player = new(_content, folder: null);
        var (inbox, units, resources) = (player.Progression.InboxProgression, player.Progression.UnitProgression, player.Progression.resourceProgression);
        // Recruits are sorted by day, so this is the hero of the earliest letter. Having him
        // beforehand is what makes exactly one letter use the text for known heroes.
        var known = Recruits[0].Hero;
        player.Progression.LootProgression.ProcessRewardLocally(Reward.ForHero(known), LootSource.Chest);
        units.AscentOrEvolveOrUnlockUnit(known);
        Wait(days: 100);
        MadeUpPlayer.WinBattles(player, 60);
        Wait(days: 200);
        Wait(days: 600);
        var shards = resources.GetAllAmountsOfCategory(ResourceCategory.Shards).GetValueOrDefault(known);

        // The list is made before anything is claimed, so that claiming does not change what the
        // loop runs over.
        var letters = inbox.GetUserInboxItems().Where(item => item is IRewardedInboxItem present && present.GetConvertedRewards().Exists(reward => reward.IsHeroReward())).ToList();
        Assert.Equal(Recruits.Count, letters.Count);
        Assert.Single(letters.OfType<ATextInboxItem>(), letter => letter.bodyKey == "Letters/recruitKnown_body");
        foreach (var letter in letters) inbox.ClaimInboxItem(letter.id);
        Assert.All(Recruits, it => Assert.True(units.HasUnitUnlocked(it.Hero) || units.IsPendingUnlock(it.Hero)));
        Assert.True(resources.GetAllAmountsOfCategory(ResourceCategory.Shards)[known] > shards);

        void Wait(int days)
        {
            // Days count from the real present, not from the last wait: 100, 200 and 600 end at
            // day 600, not 900.
            player.Data.debug.SetTimeTravel(0, DateTime.UtcNow.AddDays(days));
            player.Update();
            player.Services.Settle();
            inbox.FetchNewState();
            player.Services.Settle();
        }
    }

    [Fact]
    public void AMadeUpPlayerGetsEachOfThemOnTheDayOfTheLetter()
    {
        EconomyPlayer player = new(_content, OddsTable.Always(_content), new("", [(19, 15)], IsNew: true), seed: 1, skill: 1);
        // Recruits count days from 1 and PlayDay from 0: a letter with days 6 has Day 7 and is due
        // once PlayDay(6) is done. Comparing whole lists catches heroes who come too early as well
        // as too late.
        for (var day = 1; day <= Recruits[1].Day; day++)
        {
            player.PlayDay(day - 1);
            Assert.Equal(Recruits.Where(it => it.Day <= day), Recruits.Where(it => player.Units.HasUnitUnlocked(it.Hero)));
        }
    }
}
