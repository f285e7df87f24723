/*
 * Walks a player through the days of a calendar of live events and counts what each event pays. A
 * test opens the game on a chosen day with Start, gains progress with WinFirstBattles, then calls
 * Play to take part in an event and Collect to claim what that earned. Start must come first,
 * because _player is null until then and nearly all else goes through it. Rewards from all these
 * paths end up in _paid under the event's name. The saved game in _folder carries progress from
 * one Start to the next, and Dispose removes it together with the shifted clock.
 */
using KalnBattle;
using KalnClient;
using KalnCore;
using KalnMeta;

namespace Kaln.Tests;

/// <summary>Somebody who has won the first battles and plays whatever event runs.</summary>
public abstract class LiveEventPlayer : IDisposable
{
    /// <summary>
    /// Play ends this same battle again for several events, so WinFirstBattles has to reach it.
    /// Battles are numbered from 1 but stored from 0: battle 20 is battles[19], hence Battles - 1
    /// below.
    /// </summary>
    private const int Battles = 20;
    /// <summary>The first day of the calendar.</summary>
    protected static readonly DateTime _start = new(2026, 12, 28, 12, 0, 0, DateTimeKind.Utc);

    /// <summary>
    /// Outlives the LocalPlayer objects: Start replaces the player, and the new one goes on from
    /// what was saved here. Each instance makes a folder of its own, so tests do not share
    /// progress.
    /// </summary>
    protected readonly string _folder = Directory.CreateTempSubdirectory("kaln-calendar").FullName;
    protected readonly GameContent _content = GameContent.Load(Folders.Content);
    /// <summary>
    /// Holds the number of rewards, not their amounts: a result with three rewards adds 3, whatever
    /// they are worth.
    /// </summary>
    protected readonly Dictionary<string, int> _paid = [];
    protected readonly IBattleStatisticQuery _statistics;
    protected LocalPlayer _player = null!;

    /// <summary>Everybody on the other side is dead, among them all whom anybody hunts: machines and fliers, too.</summary>
    protected LiveEventPlayer()
    {
        // Read from the event modules themselves, so a newly hunted unit is covered without a
        // change here. Modules without trackers add nothing, since SelectTokens then finds no
        // match.
        var hunted = _content.Server.liveEvents.Values.SelectMany(it => it.modules).SelectMany(it => it.SelectTokens("trackers[*].unitId")).Select(it => $"{it}:5");
        // Thirty of each entry in one battle. Duplicates are not removed: a unit that two trackers
        // name is in the list sixty times.
        List<string> enemies = [.. hunted.Prepend("skorrNpc1Warrior:5").Prepend("azvarNpc2Screamer:5").SelectMany(it => Enumerable.Repeat(it, 30))];
        // Answers by the name of the method that is called: a fresh copy of the dead, a score of
        // 2500, and null for any other question. Handing out copies keeps a caller from changing
        // the list that later battles use. An event that needs another statistic needs another arm
        // here.
        _statistics = Answers.Create<IBattleStatisticQuery>((question, _) => question switch
        {
            nameof(IBattleStatisticQuery.GetIdsOfDefeatedUnits) => enemies.ToList(), nameof(IBattleStatisticQuery.GetHumanPlayerScore) => 2500, _ => null,
        });
    }

    /// <summary>
    /// Looked up through _player on every access, so it follows Start to the new player. A
    /// progression kept in a variable across Start would still belong to the old one.
    /// </summary>
    protected UserProgression P => _player.Progression;

    public void Dispose()
    {
        // Time travel is static, so without this reset the shifted day would reach whichever test
        // runs next in the same process.
        TimeManager.SetTimeTravel(0, null);
        Directory.Delete(_folder, true);
    }

    protected void WinFirstBattles()
    {
        for (int i = 1; i <= Battles; i++)
        {
            // The unlocked heroes are asked for again in each round, so one gained by an earlier
            // battle can join. Take accepts fewer than five.
            _player.EndBattle(i, 3, true, P.UnitProgression.GetUnlockedUnitIds().Take(5).ToDictionary(hero => hero, _ => 100), _statistics);
            MadeUpPlayer.GoOn(_player);
        }
    }

    /// <summary>
    /// Opens the saved game on the day that lies the given number of days after _start. The player
    /// is built twice: the first one exists to write the time shift into the saved data, the second
    /// begins with the shift in place.
    /// </summary>
    protected void Start(int day)
    {
        // What the built-in server has answered is kept at the end of each frame.
        _player?.Update();
        _player = new(_content, _folder);
        // The distance is measured from the clock without time travel. Measured from the shifted
        // clock, the shift of an earlier Start would be left out of the new one and the day would
        // be wrong.
        _player.Data.debug.SetTimeTravel((long)(_start.AddDays(day) - TimeManager.CurrentClientTimeUtcNoTimeTravel()).TotalSeconds, null);
        _player.Keep();
        // The player above was built before the shift was set, so anything it settled while
        // loading belongs to the old day.
        _player = new(_content, _folder);
        P.staminaProgression.Add(100);
        // Gems and tickets are set, not added, so each day begins with the same stock however much
        // the day before has used.
        P.resourceProgression.SetResourceLocally(ResourceType.gems, 1000);
        P.resourceProgression.SetResourceLocally(ResourceType.raidTicket, 10);
    }

    /// <summary>
    /// Null counts as no reward but still makes an entry, so a key with 0 means that the event was
    /// tried and gave nothing.
    /// </summary>
    protected void Paid(string name, IEnumerable<object?>? rewards) => _paid[name] = _paid.GetValueOrDefault(name) + (rewards?.Count() ?? 0);

    protected BattleEnd End(TempBattleData battle) => new(battle, _statistics, [], [], []);

    /// <summary>What comes in the place of another event is played as that one.</summary>
    protected string KindOf(string name) => _content.Server.liveEvents[name] is { insteadOf: { } usual, firstDay: not null } ? usual : name;

    /// <summary>
    /// Rewards are counted under name, while kind chooses what is played; the two differ for an
    /// event that takes another's place. A kind without a case plays nothing here, and what it pays
    /// has to come from its rules or from Collect.
    /// </summary>
    protected void Play(string name, string kind, LiveEventProgressionData liveEvent)
    {
        var heroes = P.UnitProgression.GetStrongestPlayerUnits(5);
        TempBattleData battle = new();
        battle.GenerateNewBattleId();
        // A rule gives nothing, but it holds.
        if (liveEvent.GetComponent<ModifierEventModuleData>()?.modifiers is { } rules)
            Paid(name, rules.OfType<ModifierConfig_BattleEnvironmentAbility>().Where(rule => GetRules().Exists(ability => ability.ConfigId.ToString() == rule.abilityId)));
        switch (kind)
        {
            // The points are written straight into the module instead of being earned, so that
            // Collect finds tiers to claim.
            case "battlePassStarter": liveEvent.GetComponent<BattlePassEventModuleData>()!.points = 250; break;
            case "battlePass" or "heroRelease" or "greatHunt":
                _player.EndBattle(Battles, 3, true, [], _statistics);
                break;
            case "siege":
                // It is not played every day, but then at length.
                for (int i = 0; i < 6; i++) P.campaignProgressions.GetFunnelCampaign().RaidLocation(5);
                break;
            case "doubleGold":
                int before = P.resourceProgression.GetResourceAmount(ResourceType.gold);
                var loot = _player.EndBattle(Battles, 3, false, [], _statistics);
                int gained = P.resourceProgression.GetResourceAmount(ResourceType.gold) - before;
                // The battle is repeated, and it counts only if it brought more gold than its
                // configured base. With "gold:100", [5..] cuts off the prefix and leaves 100: a
                // gain of 200 is counted, a gain of exactly 100 is not.
                if (gained > int.Parse(_content.Config.battles.campaigns[CampaignType.Standard][0].battles[Battles - 1].loot!.Base!.Find(it => it.StartsWith("gold:"))![5..])) Paid(name, loot.Rewards.Cast<object?>());
                break;
            case "linearHero":
                var road = P.LinearHeroEventProgression;
                road.StartCurrentLiveEventIfNecessary();
                var place = road.GetLatestUnlockedEncounterId();
                // A null result means that the place could not be started. The event then adds no
                // loot and no milestones here.
                if (road.StartLocation(place, 0, heroes, null) is not { } walked) break;
                Paid(name, road.CompleteLocation(End(walked), place, new InGameLootBattleState(), 3, true, 200).Rewards.Cast<object?>());
                for (int i = 0; i < road.GetMilestones().Count; i++) Paid(name, road.ClaimMilestone(i).Cast<object?>());
                break;
            case "legendary":
                var legend = P.LegendaryEventProgression;
                legend.StartCurrentLiveEventIfNecessary();
                // The cast and % come before the addition, so the lanes take turns by day: day 0
                // gives lane 1, day 2 lane 3, day 3 lane 1 again.
                int lane = 1 + (int)liveEvent.GetTimePassed(P.TimeSource).TotalDays % 3;
                var encounter = legend.GetEncountersForLane(lane).FindLast(it => legend.HasUnlockedEncounter(lane, it.BattleNr))!;
                // The callback replaces the battle made above, and the next call needs the loaded
                // one, so the answer must have come before LoadBattle returns.
                legend.LoadBattle(lane, 0, encounter.BattleNr, result => battle = ((StartBattleSuccessResult)result).Data);
                legend.StartLegendaryEventBattle(battle, heroes, lane, 0, encounter.BattleNr);
                legend.CompleteLocation(End(battle), encounter, BattleOutcome.Win, 9, encounter.GetBattleConfig().Objectives!, lane, 0, encounter.BattleNr, null);
                break;
            case "campaignEvent":
                var campaign = P.CampaignEventProgression;
                // A campaign chosen on an earlier day is kept and played on. Settle comes before
                // the battles are read, so that the choice has been answered.
                if (!campaign.HasSelectedCampaign()) campaign.SelectCampaignEvent(campaign.GetSelectableCampaigns()[0], null);
                _player.Services.Settle();
                var open = campaign.GetBattles(CampaignEventDifficultyMode.Standard, null).Values.Last(it => it.State.IsUnlocked).Config.Location;
                battle.SetHeroes(heroes, P.UnitProgression);
                // Stays null until the callback runs. Assert.True fails on null too, so an answer
                // that never comes is caught like a refusal.
                bool? started = null;
                campaign.StartBattle(open, battle, it => started = it);
                _player.Services.Settle();
                Assert.True(started);
                Paid(name, campaign.CompleteBattle(End(battle), open, 3, true, false, 0, liveEvent.liveEventId, 3, 100).LootResult.Rewards.Cast<object?>());
                break;
            case "season":
                P.SeasonalEventProgression.StartCurrentLiveEventIfNecessary();
                var survival = P.LiveEventsSurvivalModuleProgression;
                battle.SetHeroes(heroes, P.UnitProgression);
                // The variable started is declared in the campaignEvent section; a switch block is
                // one scope, so it can be assigned here although that section did not run.
                survival.StartBattle(liveEvent.liveEventId, battle, it => started = it);
                _player.Services.Settle();
                Paid(name, survival.CompleteBattle(End(battle), BattleOutcome.Win, false, liveEvent.liveEventId, survival.GetCurrentBattleSet(liveEvent.liveEventId)!, [0, 1, 2, 3, 4], null, null, null,
                    null).Rewards.Cast<object?>());
                break;
            case "duels" or "rivals" or "swarms":
                var duels = P.SyncPvpProgression;
                duels.StartCurrentLiveEventIfNecessary();
                battle = duels.LoadSyncPvpBattle();
                duels.StartSyncPvpBattle(battle, P.UnitProgression.GetUnlockedUnits()[..5], null, $"{battle.BattleId}", SyncPvpMatchType.Ranked, liveEvent.liveEventId, null);
                // Start and end must name the match by the same text, here the battle's id.
                // Nothing is added to _paid: the proof is a higher score and four stamina left.
                var rated = duels.CompleteSyncPvpBattle(End(battle), $"{battle.BattleId}", liveEvent.liveEventId, SyncPvpMatchType.Ranked);
                _player.Services.Settle();
                Assert.True(rated.Result.Data!.currentScore > rated.Result.Data.previousScore);
                Assert.Equal(4, duels.GetStaminaProgression()!.GetCurrentAmount());
                break;
            case "machines":
                var machines = P.MachinesOfWarEventProgression;
                if (machines.GetChosenUnit() == null) machines.SelectUnit(machines.GetSelectableUnits()[0].unitId!, result => Assert.Equal(MowEventActionResult.Success, result));
                _player.Services.Settle();
                machines.StartRun(0, result => Assert.Equal(MowEventActionResult.Success, result));
                // The loop below takes available nodes until there are none. Walk asserts that its
                // node is completed, so no round leaves the same node open for the next.
                _player.Services.Settle();
                while (machines.GetAllMapNodes(0).Find(it => machines.GetNodeState(it.NodeIndex) == MachineOfWarMapNodeState.Available) is { } node) Walk(machines, node, liveEvent);
                Assert.Equal(RunStatus.BattlesCompleted, machines.IsRunOver());
                machines.EndRun();
                // The chest at its end lets all that follows bring more.
                Assert.Equal(1, machines.GetResourceBonusAmount(null, machines.GetChosenUnit(), LootSource.MachinesOfWar));
                break;
            case "specialPortal":
                P.resourceProgression.AddResourceLocally(ResourceType.specialSummoningToken, 1);
                // Any other kind of result becomes null through the cast and counts as no reward.
                P.productsProgression.SummonFromPortalIfAffordable("eventPortal1", liveEvent.liveEventId, false, result => Paid(name, (result as LocalSummoningPortalResult)?.Rewards.ResultAfterHeroUnlockConversion));
                break;
        }
    }

    /// <summary>Those of a campaign's battle on that day.</summary>
    private List<EnvironmentAbilityConfiguration> GetRules()
    {
        // The active modifiers write into this empty collection, so it shows what is in force now
        // and not what the configuration promises. Play counts a rule only if it is found here.
        EnvironmentAbilities abilities = new();
        P.ModifierProgression.GetActiveModifiers<Modifier_BattleEnvironmentAbility>(new Filter_GameMode(GameMode.Campaign)).Apply(abilities);
        return abilities.Abilities;
    }

    /// <summary>
    /// Finishes one node in the way its type asks for. Rewards are counted under the fixed key
    /// "machines", whatever name Play was given.
    /// </summary>
    private void Walk(IMachinesOfWarEventProgression machines, MachineOfWarMapNode node, LiveEventProgressionData liveEvent)
    {
        // Units without health are left out. The enhancements use heroes[0], so at least one must
        // still be alive.
        var heroes = machines.GetAvailableUnits(0, null).FindAll(unit => unit.RemainingHealth > 0);
        switch (node.MapNodeType)
        {
            case MapNodeType.chest:
                Paid("machines", machines.ClaimTieredChestV2(node.NodeIndex)!.Rewards.Cast<object?>());
                break;
            // The guarded case has to stand before the general one for the same type, which would
            // otherwise take the healing nodes as well.
            case MapNodeType.incursionEnhancement when machines.GetEnhancementConfig(0, node.NodeIndex)!.Type == MachineOfWarEventEnhancementType.Heal:
                Assert.NotEmpty(machines.ApplyHealEnhancement([heroes[0].UnitModel.Id], 0, node.NodeIndex));
                break;
            case MapNodeType.incursionEnhancement:
                machines.ApplyGenericEnhancement([heroes[0].UnitModel.Id], 0, node.NodeIndex);
                break;
            default:
                TempBattleData battle = new();
                battle.GenerateNewBattleId();
                battle.SetHeroes([.. heroes.Take(5).Select(unit => unit.UnitModel)]);
                machines.StartBattle(node.NodeIndex, battle);
                Paid("machines", machines.CompleteBattle(End(battle), BattleOutcome.Win, false, liveEvent.liveEventId, node.NodeIndex, 0, 3, true).Rewards.Cast<object?>());
                break;
        }
        Assert.Equal(MachineOfWarMapNodeState.Completed, machines.GetNodeState(node.NodeIndex));
    }

    /// <summary>
    /// Claims what is ready after Play. Rewards from a leaderboard get a key of their own, "{name}
    /// table". The early return for events without a leaderboard has to stay behind the other
    /// claims, or those would be skipped.
    /// </summary>
    protected void Collect(string name, LiveEventProgressionData liveEvent)
    {
        foreach (var quest in P.questProgression.GetLiveEventQuestModels(liveEvent.liveEventId).Where(quest => quest.IsClaimable())) Paid(name, P.questProgression.ClaimQuest(quest.Id)?.Rewards.Cast<object?>());
        foreach (var track in liveEvent.GetAllComponents<TieredProgressRewardsEventModuleData>())
        {
            // The lanes of a pass may be locked.
            if (liveEvent.GetComponent<BattlePassEventModuleData>()?.progressRewardsDetails?.Exists(lane => lane.moduleUUID == track.uuid && lane.locked) == true) continue;
            foreach (int index in P.TieredProgressRewardsProgression.GetClaimableRewards(track.uuid))
                P.TieredProgressRewardsProgression.Claim(track.uuid, index, result => Paid(name, Assert.IsType<OfflineTieredProgressRewardResult>(result).Rewards.Cast<object?>()));
        }
        // Asks for the kind and not the name, so an event that comes in place of a hero release is
        // collected too. Each claim has to use up a reward, or the loop would not end.
        if (KindOf(name) == "heroRelease")
            while (P.HeroReleaseEventProgression.CanClaimScorePointReward()) Paid(name, P.HeroReleaseEventProgression.ClaimScorePointReward().Rewards.Cast<object?>());
        // The prefix keeps both battlePass and battlePassStarter from being bought.
        if (liveEvent.GetComponent<OfferEventModuleData>()?.offer is { } offer && !name.StartsWith("battlePass")) Paid(name, P.productsProgression.PurchaseOfferProduct(offer.offerProductId, false));
        if (_content.Server.liveEvents[name].leaderboard == null) return;
        string table = liveEvent.GetLeaderboardId()!;
        foreach (var reward in P.leaderboardProgression.GetUnclaimedRewards(table)) Paid($"{name} table", P.leaderboardProgression.ClaimLeaderboardReward(table, reward.rewardScheduleId!).Rewards.Cast<object?>());
    }
}
