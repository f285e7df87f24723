/*
 * Plays the game through a Bookkeeper in rounds and compares the outcome of each deed with the
 * lines in ProgressDiary.txt. Do runs a deed, Tell collects what FindChanges finds in the saved
 * state, the server's file, the events, the reminders and the answers, and Check lets the Diary
 * judge the entries. The dictionaries remember the last state seen, so each line depends on all
 * deeds before it, and moving one deed changes later lines. Faults are gathered and fail the test
 * at the end, together.
 */
using System.Collections;
using System.Globalization;
using System.Reflection;
using System.Text.RegularExpressions;
using KalnBattle;
using KalnClient;
using KalnClient.Tests;
using KalnCore;
using KalnMeta;
using Newtonsoft.Json.Linq;

namespace Kaln.Tests;

/// <summary>
/// Somebody plays for two weeks, does everything there is to do again and again, and looks at all tables. Each line tells what a deed has changed: what the player has, and what the
/// game says when a screen asks.
/// </summary>
/// <remarks>Numbers are told by how much they have changed, and times by how far they are away, so that a line holds when others before it bring something else.</remarks>
[Trait("Seconds", "40")]
public sealed partial class ProgressDiaryTests
{
    /// <summary>
    /// Most entries for a part of the saved state, for answers and for a table, and then the length
    /// to which a single entry is cut. Take sums up whatever lies beyond.
    /// </summary>
    private const int MostOfState = 16, MostAnswers = 24, MostOfTable = 24, LongestEntry = 140;

    /// <summary>After so many days everything is done again, while other events run.</summary>
    private static readonly (int Days, string[] Events)[] _rounds = [(2, ["linearHero", "season"]), (2, ["campaignEvent", "greatHunt"]), (6, ["legendary"]), (24, [])];
    private static readonly IBattleStatisticQuery _statistics = Placeholder.Of<IBattleStatisticQuery>();
    private static readonly Diary _diary = new("game", "ProgressDiary.txt");
    /// <summary>
    /// Split takes the first of these that is filled, so their order decides by which name
    /// something in a list is known.
    /// </summary>
    private static readonly string[] _names = ["displayName", "playerName", "unitId", "itemConfigId", "name", "id", "liveEventId", "productId", "offerId", "type", "seq"];

    /// <summary>Nobody would miss them, or other lines say the same.</summary>
    private static readonly HashSet<string> _left = ["avatar", "description", "Description", "icon", "EmblemId", "visualPosition", "lineup", "publicProfileLineup", "lastActivityOn", "local", "seq", "visualId"];

    /// <summary>Parts of the saved state that say nothing to who reads the lines.</summary>
    private static readonly (string Long, string Short)[] _words =
        [("resources._resources.Global.", ""), ("resources._resources.", ""), ("liveEvents.liveEvents.", "event "), (".components.", " "), ("achievements.AchievementCounters.", "count "), ("guilds.guildState.", "guild."), ("units.units.", "hero ")];

    /// <summary>
    /// The last text of each saved part, and of the server's file under "server". An equal text
    /// spares the comparison of the trees.
    /// </summary>
    private readonly Dictionary<string, string> _texts = [];
    /// <summary>
    /// The last tree seen for each path or table, already without the unimportant properties.
    /// </summary>
    private readonly Dictionary<string, JToken> _known = [];
    /// <summary>
    /// The answers hold the latest one to each question, while the rests hold the entries that Take
    /// has left out, under their digest.
    /// </summary>
    private readonly Dictionary<string, string> _answers = [], _rests = [];
    private readonly List<string> _faults = [];
    private readonly string _folder = Directory.CreateTempSubdirectory("kaln-diary").FullName;
    private readonly Reminders _reminders = new();
    private readonly PlayerQuestions _questions;
    /// <summary>
    /// Set at the start of the test. Nothing may use Player or P before that.
    /// </summary>
    private AccountBookTests.Bookkeeper _keeper = null!;

    /// <summary>
    /// The questions get functions rather than values because there is no keeper yet when they are
    /// made.
    /// </summary>
    public ProgressDiaryTests() => _questions = new(() => Player, () => _keeper.Now);

    private LocalPlayer Player => _keeper.Player;
    private UserProgression P => Player.Progression;

    [Fact]
    public void EachDeedChangesWhatItsLineSays()
    {
        // Has to be there before the keeper opens the folder, so that the server begins with the
        // same seed in each run.
        File.WriteAllText(Path.Combine(_folder, "localbackend.json"), """{"version": 1, "seed": "diary"}""");
        using Diary.StillClock clock = new();
        try
        {
            // Tests before this one may have left other texts, without which guilds are silent, and another server's time.
            ContentTexts.Start(Folders.Content);
            TimeManager.SetServerTime(clock.GetUtcNow().UtcDateTime, clock.GetUtcNow().UtcDateTime);
            Seeds.Repeat(1);
            _keeper = new(_content, _folder, 1, movesAllClocks: true, isCalm: true);
            // Put in before the first battles, so that events sent from here on are noted.
            Player.Services.webSender.Line = line => new Listener(line, this);
            _questions.ListenTo(_heard.Add);
            MadeUpPlayer.WinBattles(Player, 20);
            _keeper.Do(static () => { }, 1);
            LocalNotificationTriggers reminders = new(_reminders, P, P.TimeSource, static () => true);
            reminders.OnStart();
            // Nothing is known before this line, so it tells the whole state at the start, and
            // later lines tell the differences from it.
            Tell("0 start");
            foreach (var (i, (days, events)) in _rounds.Index())
            {
                var round = i + 1;
                foreach (var name in events) MadeUpPlayer.BeginLiveEvent(Player, name);
                // The method names of the deeds become the names of the lines, so renaming a deed
                // changes the diary.
                foreach (var deed in _keeper.Deeds.Concat([FightInArena, GoToWar, ReplaceQuest, AskForGift, RunWithMachine, RaidInEvent, FightForLegend])) Do(round, deed);
                LookAtTables(round);
                AskAboutAll(round);
                LookForPlaces(round);
                OpenAgain(round);
                Do(round, () => Pass(days), "PassDays");
                // As whenever the player comes back.
                reminders.OnStart();
                Tell($"{round} Return");
            }
            // The four rounds are followed by number 5 for all that is asked, taken and ended, and
            // by number 6 for DoAll.
            AskForAll(_rounds.Length + 1);
            TakeRewards(_rounds.Length + 1);
            foreach (var name in (string[])["heroRelease", "seasonSpring", "legendaryCorvane", "linearHeroOrdrek"]) MadeUpPlayer.BeginLiveEvent(Player, name, daysAgo: -0.5);
            reminders.OnStart();
            Tell($"{_rounds.Length + 1} Announced");
            EndAll(_rounds.Length + 1);
            DoAll(_rounds.Length + 2);
        }
        finally
        {
            // The time is static and would otherwise stay shifted for the tests that come after.
            // Both steps run even when a deed throws.
            TimeManager.SetTimeTravel(0, null);
            Directory.Delete(_folder, true);
        }
        Assert.True(_faults.Count == 0, string.Join('\n', _faults));
    }

    /// <summary>What the player's phone would tell while the game is closed, and when.</summary>
    private sealed class Reminders : ILocalNotificationScheduler
    {
        /// <summary>
        /// Sorted, so that the reminders come in the same order however they were set.
        /// </summary>
        public SortedDictionary<string, DateTime> Waiting { get; } = new(StringComparer.Ordinal);
        /// <summary>
        /// A later reminder with the same id replaces the earlier one.
        /// </summary>
        public void RescheduleNotification(string notificationId, string alertBody, DateTime fireDate, TimeSpan niceTimeOffset) => Waiting[notificationId] = fireDate + niceTimeOffset;
        public void CancelScheduledNotification(string notificationId) => Waiting.Remove(notificationId);
    }

    private void Do(int round, Action deed, string? name = null, IEnumerable<string>? told = null)
    {
        name ??= deed.Method.Name;
        // The number follows from round and name alone: GoToWar in round 2 gives 200 + 7 = 207. A
        // lambda needs a name of its own, because the compiler's name for it would end up in the
        // line.
        _keeper.Do(deed, round * 100 + name.Length);
        Tell($"{round} {name}", told);
    }

    /// <summary>Whatever ran is over, the guild has let in whom its leader wanted, and letters tell of it.</summary>
    private void EndAll(int round)
    {
        // The player has to be in a guild by now, which LeadGuild has seen to in AskForAll.
        var guild = P.guildProgression.GetCurrentGuildState()!;
        // Name, description and emblem are handed over as they are. What changes is the lowest
        // level and that joining needs a request.
        P.guildProgression.EditGuild(new() { Name = guild.Name, Description = guild.Description, EmblemId = guild.EmblemId, MinLevelCriteria = 1, GuildJoinType = GuildJoinType.REQUEST_TO_JOIN }, null);
        Do(round, () => Pass(9), "PassDays");
        // The keeper's deeds are picked by method name, so one that is renamed there would drop
        // out here without an error.
        foreach (var deed in _keeper.Deeds.Where(it => it.Method.Name is "ReadLetter" or "HuntBoss" or "ShareInGuild").Concat([FightInArena, GoToWar])) Do(round, deed);
        LookAtTables(round);
    }

    private void Pass(int days)
    {
        // The line tells what has happened since, and then the game asks about it.
        foreach (var time in (TimeSpan[])[TimeSpan.FromDays(days), TimeSpan.FromMinutes(1)]) _keeper.Pass(time);
    }

    // Deeds

    private T? Wait<T>(Task<FetchResult<T>> answer)
    {
        // Settle lets the services finish what is under way. An answer that is still open after
        // that gives default instead of blocking the test.
        Player.Services.Settle();
        return answer.IsCompleted ? answer.Result.Data : default;
    }

    /// <summary>
    /// Two battles are won and one is lost, then the rewards that have come due are claimed. The
    /// deed ends early when there are no opponents or a battle cannot be loaded.
    /// </summary>
    private void FightInArena()
    {
        var arena = P.pvpProgression;
        Wait(arena.RefreshPvpDataAsync());
        foreach (var isWon in (bool[])[true, true, false])
        {
            // Read anew for each battle, because the one before may have changed the list.
            if (arena.GetLatestOpponents() is not { Count: > 0 } opponents) return;
            var opponent = opponents[isWon ? 0 : 1];
            IStartBattleResult? started = null;
            arena.LoadPvpBattle(opponent.encounterId, opponent.opponent.rating, opponent.opponent.position, result => started = result);
            // There is no Settle in between, so the result has to be there when LoadPvpBattle
            // returns. Anything but a success ends the deed.
            if (started is not StartBattleSuccessResult { Data: var battle }) return;
            arena.StartPvpBattle(battle, P.UnitProgression.GetStrongestPlayerUnits(5), null);
            BattleEnd end = new(battle, _statistics, [], [], []);
            if (isWon) arena.AddUnclaimedVictory();
            if (isWon) Wait(arena.CompletePvpBattle(end, opponent.encounterId, 0, 100).Answer);
            else Wait(arena.FailPvpBattle(end, opponent.encounterId, 0, false));
        }
        while (arena.HasUnclaimedTierUpReward()) arena.ClaimTierUpReward();
        if (arena.GetPendingSeasonEnd() is { } season) arena.ClaimPendingSeasonEnd(season);
    }

    private void GoToWar()
    {
        var (preparation, war) = (P.GuildWarPreparationPhaseProgression, P.GuildWarPhaseProgression);
        // While the war is being prepared there is nothing to fight. The player claims a zone if
        // they have none yet, and the deed is over either way.
        if (preparation.IsPreparationPhaseActive())
        {
            // Takes the first zone of the own front line that nobody occupies.
            if (preparation.GetMyWarZone() == null && preparation.GetTeamData(FrontLineAffiliation.Friendly)?.defendingFrontline.GetAllWarZones().FirstOrDefault(it => !it.zonePart2!.IsOccupied()) is { } free)
                preparation.ClaimWarZone(free.zoneId!, 1, _ => { });
            return;
        }
        if (!war.IsGuildWarActive() || war.GetUsableAndExhaustedUnits(false).Usable is not { Count: > 0 } usable) return;
        // Zones are tried in their order until one can be attacked, so a call fights at most one
        // battle.
        foreach (var zone in war.GetTeamData(FrontLineAffiliation.Enemy)!.defendingFrontline.GetAllWarZones())
        {
            if (war.CanStartGuildWarsBattle(zone.zoneId, 0, 0) is not YesCanStartGuildWarsBattle) continue;
            IStartBattleResult? started = null;
            war.LoadBattle(zone.zoneId!, 0, 0, war.GetGuildWarId()!, [], (result, _) => started = result);
            // The battle arrives through the callback, which may need the services to settle
            // first.
            Player.Services.Settle();
            if (started is not StartBattleSuccessResult { Data: var battle }) return;
            war.StartBattle(zone.zoneId!, 0, 0, war.GetGuildWarId()!, [usable[0].Id], battle, null);
            // Each defender is listed among the dead with the health left from earlier attacks as
            // its start.
            List<BattleEndHealthDto> dead = zone.GetWarZoneSlot(0, 0)!.defendingUnits!.ConvertAll(unit => new BattleEndHealthDto { unitId = unit.unitInfo.id, startHP = unit.remainingHp });
            war.CompleteBattle(zone.zoneId!, 0, 0, war.GetGuildWarId()!, new(battle, _statistics, [], dead, []), Rarity.Common);
            return;
        }
    }

    /// <summary>Through battles and gifts, each with somebody who is hurt, up to the chest.</summary>
    private void RunWithMachine()
    {
        // The limit ends the loop even if a node stays available after it was visited.
        const int Tier = 1, MostSteps = 10;
        var machines = P.MachinesOfWarEventProgression;
        if (Player.Data.liveEvents.GetLiveEvents().Find(it => it.HasComponent<MachinesOfWarEventModuleData>())?.liveEventId is not { } run || machines.GetSelectableUnits() is not { Count: > 0 } selectable) return;
        // The unit is chosen once for the event, and a later round goes on with the same one.
        if (machines.GetChosenUnit() == null) machines.SelectUnit(selectable[0].unitId!, null);
        Player.Services.Settle();
        machines.StartRun(Tier, null);
        Player.Services.Settle();
        // StartRun may have been turned down, and without a run there are no nodes to visit.
        if (!machines.IsRunStarted(Tier)) return;
        // The nodes are asked for again at each step, because finishing one can open others. The
        // first available one is taken.
        for (var step = 0; step < MostSteps && machines.GetAllMapNodes(Tier).Find(it => machines.GetNodeState(it.NodeIndex) == MachineOfWarMapNodeState.Available) is { NodeIndex: var node } next; step++)
        {
            var heroes = machines.GetAvailableUnits(Tier, null).Take(5).Select(it => it.UnitModel.Id).ToList();
            if (next.MapNodeType == MapNodeType.incursionBattle)
            {
                TempBattleData battle = new();
                battle.GenerateNewBattleId();
                battle.SetHeroes(heroes, P.UnitProgression);
                machines.StartBattle(node, battle);
                // The first hero comes out with 100 of 300 health, which gives a later Heal
                // somebody to heal. The value 1 + step % 3 runs through 1, 2, 3 and then 1 again.
                machines.CompleteBattle(new(battle, _statistics, [new() { unitId = heroes[0], startHP = 300, remainingHP = 100 }], [], []), BattleOutcome.Win, false, run, node, Tier, 1 + step % 3, false);
            }
            else if (next.MapNodeType == MapNodeType.chest) machines.ClaimTieredChestV2(node);
            else switch (machines.GetEnhancementConfig(Tier, node)?.Type)
            {
                case MachineOfWarEventEnhancementType.Heal: machines.ApplyHealEnhancement(heroes[..1], Tier, node); break;
                case MachineOfWarEventEnhancementType.Resurrect: machines.ApplyResurrectEnhancement([], Tier, node); break;
                // A node without an enhancement config gives null for the type and comes here too.
                default: machines.ApplyGenericEnhancement(heroes[..1], Tier, node); break;
            }
        }
        // A run that stopped at MostSteps is still active and stays open for the next round.
        if (machines.IsRunOver() != RunStatus.RunActive) machines.EndRun();
    }

    /// <summary>First a few enemies fall, then all of them.</summary>
    private void FightForLegend()
    {
        var legend = P.LegendaryEventProgression;
        // Without an encounter on lane 1 there is no event to fight in, and nothing is started.
        if (legend.GetEncountersForLane(1) is not [var first, ..]) return;
        legend.StartCurrentLiveEventIfNecessary();
        // Both numbers are fixed before the first battle, so its three kills don't change the
        // second.
        foreach (var kills in (int[])[3, legend.GetMaxPossibleEncounterPoints(1, 1)])
        {
            IStartBattleResult? started = null;
            legend.LoadBattle(1, 1, 1, result => started = result);
            Player.Services.Settle();
            if (started is not StartBattleSuccessResult { Data: var battle }) return;
            legend.StartLegendaryEventBattle(battle, legend.GetUnitIdsOfHeroesAllowedOnLane(1), 1, 1, 1);
            legend.CompleteLocation(new(battle, _statistics, [], [], []), first, BattleOutcome.Win, kills, [], 1, 1, 1, null);
        }
    }

    private void RaidInEvent()
    {
        var campaign = P.CampaignEventProgression;
        if (!campaign.IsLiveEventActive() || !campaign.HasSelectedCampaign()) return;
        // Raids the first Standard battle for which raiding is unlocked, and does nothing if there
        // is none.
        if (campaign.GetBattles(CampaignEventDifficultyMode.Standard, null).Values.FirstOrDefault(it => campaign.IsRaidingUnlocked(it.Config.Location, null)) is { } won) campaign.RaidLocation(won.Config.Location, false, false);
    }

    private void ReplaceQuest()
    {
        if (P.questProgression.GetRegularQuestModels().Find(quest => quest.CanReplace() == QuestReplaceability.Possible) is { } quest) P.questProgression.ReplaceQuest(quest.Id);
    }

    private void AskForGift()
    {
        // Requests, chat and gifts all need a guild.
        if (!P.guildProgression.IsInGuild()) return;
        P.guildProgression.CreateGiftRequest(RewardType.Upgrade, "upgHpC001", _ => { });
        P.guildProgression.SendGuildChatMessage("Hello!", null);
        Player.Services.Settle();
        // Gives to the first open wish for an upgrade that the player owns. Settle before this
        // lets the wishes and the player's own request arrive.
        if (P.guildProgression.GetCurrentGuildState()?.GiftingRequests.Find(wish => !wish.Fulfilled() && P.UpgradeProgression.GetAmount(wish.Reward.id!) > 0) is { } wish) P.guildProgression.DonateToGiftRequest(wish.Id, null);
    }

    /// <summary>
    /// Asks for all tables a screen could show and tells how they differ from the last look. Those
    /// of the guild come last, since a player without one stops there.
    /// </summary>
    private void LookAtTables(int round)
    {
        var (arena, boss, wars) = (P.pvpProgression, P.guildBossProgression, P.GuildWarProgression);
        Show("arena opponents", arena.GetLatestOpponents());
        Show("arena table", Wait(arena.RequestLeaderboardAsync(true)));
        Show("hall of fame", Wait(arena.RequestTrophyLeaderboardAsync())?.localPlayers);
        if (arena.GetLatestOpponents()?.FirstOrDefault()?.opponent.userId is { } id) Show("profile", Wait(arena.GetPlayerProfileAsync(id)));
        foreach (var (who, userId) in ((string, string?)[])[("somebody famous", Wait(arena.RequestTrophyLeaderboardAsync())?.topPlayers.Find(it => !it.isPlayer)?.userId),
            ("a leader", Wait(arena.RequestLeaderboardAsync(false))?.topPlayersTopGroup.FirstOrDefault()?.userId), ("a member", P.guildProgression.GetCurrentGuildState()?.Members[0].UserId), ("the player", Player.Services.GetUserId())])
            if (userId != null) Show($"profile of {who}", Wait(arena.GetPlayerProfileAsync(userId)));
        List<DisplayableGuild>? guilds = null;
        P.guildProgression.ListGuilds(null, showFull: true, random: false, null, found => guilds = found);
        Player.Services.Settle();
        // The list arrives through the callback, so it can be shown only after Settle. If none
        // came, Show leaves it out.
        Show("guild list", guilds);
        // The property is called id because that is one of _names, so each event is known by it
        // and not by its place in the list.
        Show("live events", Player.Data.liveEvents.GetLiveEvents().Select(it => new { id = $"{it.liveEventId.GetStringValue()}", start = it.activeTimeSlot.start, end = it.GetEndTime() }));
        if (!P.guildProgression.IsInGuild()) return;
        Show("boss table", Wait(boss.RequestSeasonLeaderboardAsync(true))?.leaderboard);
        object? log = null, former = null, ranks = null;
        wars.FetchActivityLogs(false, found => log = found);
        wars.FetchActivityLogs(true, found => former = found);
        if (wars.GetCurrentSeason() is { } season) wars.FetchSeasonLeaderboard(season, found => ranks = found.Data);
        // One Settle serves all three requests above. A table whose callback was not called stays
        // null and is left out.
        Player.Services.Settle();
        Show("war log", log);
        Show("war log before", former);
        Show("war table", ranks);

        void Show(string name, object? table)
        {
            // The round is part of the line's name but not of the path given to Compare, so a
            // table is compared with that of the round before. Loops between objects are ignored
            // because the serializer would throw on them.
            if (table != null) Check($"{round} table: {name}", Compare(name, JToken.FromObject(table, Newtonsoft.Json.JsonSerializer.Create(new() { ReferenceLoopHandling = Newtonsoft.Json.ReferenceLoopHandling.Ignore })), MostOfTable));
        }
    }

    // What has changed

    private void Check(string name, IEnumerable<string> entries)
    {
        // No fault means that the diary agrees.
        if (_diary.FindFault(name, entries) is not { } fault) return;
        _faults.Add(fault);
        // A fault shows a digest where Take has cut, so the hidden entries that belong to it are
        // added. The search relies on the words "more" and digest just as Take writes them.
        _faults.AddRange(_rests.Where(it => fault.Contains($"more {it.Key}", StringComparison.Ordinal)).Select(it => $"    {it.Key}: {it.Value}"));
    }

    /// <summary>
    /// What the deed itself told comes first. FindChanges remembers what it returns, so a second
    /// call right after finds nothing new.
    /// </summary>
    private void Tell(string name, IEnumerable<string>? told = null) => Check(name, [.. told ?? [], .. FindChanges()]);

    /// <summary>Each is found once.</summary>
    private List<string> FindChanges()
    {
        // The sources are always read in the same order, because the order of the entries is part
        // of the line.
        List<string> entries = [];
        // Whoever closes the game now goes on from there.
        var written = File.ReadAllText(Directory.GetFiles(_folder, "user_progression*.json")[0]);
        // Each public field of the saved data is a part that is compared by itself.
        foreach (var part in typeof(UserProgressionData).GetFields().Where(it => it.Name is not ("debug" or "userFunnel")))
        {
            var text = SavedDataJson.Serialize(part.GetValue(Player.Data)!);
            if (_texts.GetValueOrDefault(part.Name) == text) continue;
            _texts[part.Name] = text;
            // The part must stand in the saved file letter for letter as it is serialized here. If
            // not, the game has changed it in memory without writing it. An empty part is exempt.
            if (text != "{}" && !written.Contains(text, StringComparison.Ordinal)) entries.Add($"not written: {part.Name}");
            entries.AddRange(Compare(part.Name, JToken.Parse(text), MostOfState));
        }
        entries.AddRange(LookAtServer());
        entries.AddRange(TakeSent());
        entries.AddRange(TakeHeard());
        entries.AddRange(Compare("reminder", JToken.FromObject(_reminders.Waiting), MostOfTable));
        // ToList fixes the differences before _answers is updated below. Otherwise the comparison
        // would run against the new answers.
        var answers = _questions.Ask().Where(it => it.Value != _answers.GetValueOrDefault(it.Key)).ToList();
        // The first time nothing has been answered yet, and all answers are told without a limit.
        entries.AddRange(Take(answers.ConvertAll(it => $"{it.Key}: {Describe(_answers.GetValueOrDefault(it.Key), it.Value)}"), _answers.Count == 0 ? int.MaxValue : MostAnswers));
        foreach (var (question, answer) in answers) _answers[question] = answer;
        return entries;
    }

    private List<string> Compare(string path, JToken now, int most)
    {
        // This removes properties from the tree it was given, so callers have to hand over one of
        // their own. ToList is needed because the tree must not change while it is searched.
        foreach (var unimportant in now.SelectTokens("$..*").Select(it => it.Parent).OfType<JProperty>().Where(it => it.Value.Type == JTokenType.Null || _left.Contains(it.Name)).ToList()) unimportant.Remove();
        List<string> changes = [];
        Compare(path, _known.GetValueOrDefault(path), now, changes);
        // Remembered even if nothing is told, so that the next comparison starts from here.
        _known[path] = now;
        // The words are replaced in their order, so the longer resource path has to come before
        // the shorter one. "resources._resources.Global.gold +50" becomes "gold +50".
        changes = changes.ConvertAll(it => _words.Aggregate(it, (text, word) => text.Replace(word.Long, word.Short, StringComparison.Ordinal)));
        return Take(changes, most);
    }

    /// <summary>The first ones. A few letters tell whether the others are as they were.</summary>
    private List<string> Take(List<string> entries, int most)
    {
        if (entries.Count <= most) return entries;
        var rest = string.Join(Diary.Separator, entries.Skip(most));
        var digest = PlayerQuestions.Digest(rest);
        _rests[digest] = rest;
        // Of 20 entries with a limit of 16, the first 16 stay and the last becomes "and 4 more"
        // with the digest. A change among the hidden ones changes the digest and so the line.
        return [.. entries.Take(most), $"and {entries.Count - most} more {digest}"];
    }

    private void Compare(string path, JToken? before, JToken? now, List<string> changes)
    {
        if (JToken.DeepEquals(before, now)) return;
        // Goes into the parts when both sides are objects or lists. Something new is opened up
        // while its path has fewer than two dots: "units.units" is split, but a new hero below it,
        // with two dots, is told whole in one entry.
        if (before is JObject or JArray && now is JObject or JArray || before == null && path.Count(it => it == '.') < 2 && now is JObject or JArray)
        {
            var (old, all) = (Split(before), Split(now));
            // The names of both sides are gone through, so that what is gone is found as well as
            // what is new.
            foreach (var name in old.Keys.Union(all.Keys).Order(StringComparer.Ordinal)) Compare($"{path}.{name}", old.GetValueOrDefault(name), all.GetValueOrDefault(name), changes);
        }
        else if (now == null) changes.Add($"no {path}");
        else
        {
            // A former object or list counts as no former value, and then the new one is told in
            // full.
            var text = Describe(before is JValue ? _questions.Clean(before.ToString(Newtonsoft.Json.Formatting.None)) : null, _questions.Clean(now.ToString(Newtonsoft.Json.Formatting.None)));
            // A value of which nothing but ID is left after cleaning tells the reader nothing and
            // is dropped.
            if (text != "ID") changes.Add($"{path} {PlayerQuestions.Cut(text, LongestEntry)}");
        }
    }

    /// <summary>Whoever stands in a list is known by a name, wherever it stands.</summary>
    private static Dictionary<string, JToken> Split(JToken? token)
    {
        Dictionary<string, JToken> parts = [];
        // A missing token gives no parts, so everything on the other side appears as new or gone.
        foreach (var (i, part) in (token ?? new JObject()).Children().Index())
        {
            // A property goes by its own name, an object by the first filled one of _names, and a
            // plain value by its text. Where none of these gives a name, the position does.
            var name = part is JProperty { Name: var own } ? own : part is JObject named ? _names.Select(it => named[it]?.ToString()).FirstOrDefault(it => !string.IsNullOrEmpty(it)) : part is JValue value ? value.ToString(CultureInfo.InvariantCulture) : null;
            name = PlayerQuestions.Ids().Replace(name ?? $"{i}", "ID");
            // A name of 13 digits is read as Unix time in milliseconds and becomes month and day.
            if (name.Length == 13 && long.TryParse(name, CultureInfo.InvariantCulture, out var time)) name = $"{time.ToDateTimeUtcFromUnixMs():MMM d}";
            // The second with the same name gets '2 and the third '3. The earlier number is cut
            // off at the apostrophe first, so a'2 turns into a'3 and not into a'2'3.
            for (var number = 2; !parts.TryAdd(name, part is JProperty { Value: var inner } ? inner : part); number++) name = $"{name.Split('\'')[0]}'{number}";
        }
        return parts;
    }

    /// <summary>
    /// Two whole numbers give their difference: 100 and then 150 is "+50", the other way round
    /// "-50". In all other cases, also without a former value, the new text stands as it is.
    /// </summary>
    private static string Describe(string? before, string now) =>
        long.TryParse(before, CultureInfo.InvariantCulture, out var old) && long.TryParse(now, CultureInfo.InvariantCulture, out var number) ? $"{number - old:+0;-0}" : now;
}
