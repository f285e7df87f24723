/*
 * Puts each question and deed that _questions finds to the game and tells what came of it, while a
 * Listener between game and server notes the events sent. AskForAll sets _mood around each
 * question, and the Listener reads it to decide whether the server's results go through or are
 * replaced by empty or failed ones. DoAll and TakeRewards leave the mood good. What was sent and
 * heard gathers in _sent and _heard until FindChanges takes it out for the next line, so whoever
 * wants to look at these lists must do so before Tell.
 */
using System.Text;
using KalnClient;
using KalnCore;
using KalnCore.Tests;
using KalnMeta;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Kaln.Tests;

/// <summary>All that can be asked of a server, of one that says no, of one that has nothing to say, and of a good one.</summary>
public sealed partial class ProgressDiaryTests
{
    /// <summary>
    /// Holds for each top-level part of the server's file by itself, so that a busy part doesn't
    /// push out the others.
    /// </summary>
    private const int MostOfServer = 6;

    /// <summary>
    /// Good comes first and is therefore the value of _mood before anything sets it.
    /// </summary>
    private enum Mood { Good, SaysNothing, Refuses }

    /// <summary>
    /// Both fill up while a deed runs, and Take empties them.
    /// </summary>
    private readonly List<string> _sent = [], _heard = [];
    private Mood _mood;

    /// <summary>Hears the events that go to the server, and answers them in its place when that is in a bad mood.</summary>
    private sealed class Listener(IServerTransport to, ProgressDiaryTests test) : IServerTransport
    {
        public IMessageSocket OpenSocket(string url, IReadOnlyDictionary<string, string> headers) => to.OpenSocket(url, headers);

        public ITransportCall Send(TransportRequest request)
        {
            // Anything but game events with a body goes to the server as it is and is not noted.
            if (!request.Url.Contains("/gameevents/", StringComparison.Ordinal) || request.Body is not { } body) return to.Send(request);
            // The body has to be unpacked before it can be read as JSON when the header says gzip.
            var text = request.Headers.GetValueOrDefault("Content-Encoding") == "gzip" ? ZipUtil.GzipDecompress(body) : Encoding.UTF8.GetString(body);
            var batch = JObject.Parse(text);
            var events = (JArray)batch["events"]!;
            // Noted before the mood is looked at, so a refused event shows up in the diary as
            // well.
            foreach (var it in events) test._sent.Add($"{it["type"]} {it["data"]?.ToString(Formatting.None)}");
            if (test._mood == Mood.Good || events.Count == 0) return to.Send(request);
            // In a bad mood the server still gets the batch, but with no events in it. Its answer
            // keeps all other fields genuine, and the events change nothing there.
            batch["events"] = new JArray();
            // One result is made for each event under that event's own id, in the order in which
            // they were sent.
            return new Answered(to.Send(request with { Body = Encoding.UTF8.GetBytes(batch.ToString()) }), new(events.Select(it => test._mood == Mood.Refuses
                ? new JObject { ["id"] = it["id"], ["status"] = GameEventResult.Failed, ["error"] = new JObject { ["errorCode"] = "refused" } }
                : new JObject { ["id"] = it["id"], ["status"] = GameEventResult.Ok, ["data"] = new JObject() })));
        }

        private sealed class Answered(ITransportCall call, JArray results) : ITransportCall
        {
            public TransportAnswer? TakeAnswer()
            {
                // Null is handed on until the real call has an answer.
                if (call.TakeAnswer() is not { } answer) return null;
                var document = JObject.Parse(Encoding.UTF8.GetString(answer.Body));
                // The results are the one field that is replaced. The server saw no events and
                // could not have given any for them.
                document["results"] = results;
                return answer with { Body = Encoding.UTF8.GetBytes(document.ToString()) };
            }

            public void ForceTimeout() => call.ForceTimeout();
        }
    }

    private IEnumerable<string> TakeSent() => Take(_sent, "sent");
    private IEnumerable<string> TakeHeard() => Take(_heard, "tells");

    private List<string> Take(List<string> from, string verb)
    {
        // Repeats are dropped before cleaning, so two texts that become alike by cleaning both
        // stay. ToList has to run before the source is emptied on the next line, or nothing would
        // be left to read.
        var all = from.Distinct().Select(it => _questions.Clean(it)).Select(it => $"{verb} {PlayerQuestions.Cut(it, LongestEntry)}").ToList();
        from.Clear();
        return Take(all, MostSent);
    }

    /// <summary>What the server in the player's own game remembers.</summary>
    private IEnumerable<string> LookAtServer()
    {
        // The comparison reads the file on disk, so Keep has to come before it. As this is an
        // iterator, none of it runs until FindChanges goes through the result.
        Player.Services.Keep(always: false);
        var text = File.ReadAllText(Path.Combine(_folder, "localbackend.json"));
        if (_texts.GetValueOrDefault("server") == text) yield break;
        _texts["server"] = text;
        using JsonTextReader reader = new(new StringReader(text)) { DateParseHandling = DateParseHandling.None };
        // The parts left out here are dropped before the comparison. Dates stay plain strings
        // because the reader was told not to parse them.
        foreach (var part in JObject.Load(reader).Properties().Where(it => it.Name is not ("seen" or "seed" or "digest" or "version")))
            foreach (var change in Compare($"server {part.Name}", part.Value, MostOfServer)) yield return change;
    }

    /// <summary>
    /// Each question is asked up to three times, in the moods SaysNothing, Refuses and Good. Good
    /// comes last because only then do the events reach the server and can change what the next
    /// question finds.
    /// </summary>
    private void AskForAll(int round)
    {
        foreach (var name in (string[])["season", "campaignEvent", "machines", "legendary", "linearHero", "siege", "rivals"]) MadeUpPlayer.BeginLiveEvent(Player, name);
        foreach (var track in Player.Data.liveEvents.GetLiveEvents().SelectMany(it => it.GetAllComponents<TieredProgressRewardsEventModuleData>()).ToList()) P.TieredProgressRewardsProgression.CheatSetProgress(track.uuid, 200);
        // The cap is ignored so that the full 5000 arrive and questions that cost something can be
        // paid.
        foreach (var type in (ResourceType[])[ResourceType.gold, ResourceType.gems, ResourceType.unitResetToken, ResourceType.summoningToken]) P.resourceProgression.AddResourceLocally(type, 5000, ignoreResourceCap: true);
        foreach (var (name, ask) in _questions.FindDeeds(isAnswered: true))
        {
            LeadGuild();
            // The result is dropped on purpose. It takes in what LeadGuild has changed and empties
            // _sent, so that the next line tells of the question alone.
            FindChanges();
            foreach (var mood in (Mood[])[Mood.SaysNothing, Mood.Refuses, Mood.Good])
            {
                // Nobody can be let in twice.
                if (mood != Mood.SaysNothing && name.Contains("JoinGuildRequest", StringComparison.Ordinal))
                {
                    // LeadGuild returns early while more than one applicant is left, so the list
                    // is emptied to make it bring new ones.
                    _questions.Applicants = [];
                    LeadGuild();
                    FindChanges();
                }
                List<string> told = [];
                using (RecordedLog log = new())
                {
                    _mood = mood;
                    // The number depends on round, name and mood alone and is the same in each
                    // run. Round 5, a name of 20 letters and Refuses give 500 + 20 + 2000 = 2520.
                    _keeper.Do(() => ask(it => told.Add($"told {it}")), round * 100 + name.Length + (int)mood * 1000);
                    _mood = Mood.Good;
                    // Of each error in the log the first line is kept, without the stack trace
                    // that may follow.
                    told.AddRange(log.Lines.Where(it => it.StartsWith("E", StringComparison.Ordinal)).Select(it => it.Split('\n')[0]));
                }
                // A question that had nothing to ask about gets no line, and the other moods are
                // skipped.
                if (told.Exists(it => it.StartsWith("told nothing", StringComparison.Ordinal))) break;
                // Whoever knows the answer asks nobody.
                var isAnswered = _sent.Count == 0;
                // Tell empties _sent through FindChanges, which is why isAnswered is worked out
                // before this call. The mood is named just where it could have made a difference.
                Tell($"{round} asks {name}{(isAnswered || mood == Mood.Good ? "" : $", server {mood}")}", told.Select(it => PlayerQuestions.Cut(it, LongestEntry)));
                // Without any event sent, the mood had no part in the answer, and the other two
                // would repeat it.
                if (isAnswered) break;
            }
        }
    }

    /// <summary>All that needs no answer.</summary>
    private void DoAll(int round)
    {
        foreach (var (name, deed) in _questions.FindDeeds(isAnswered: false))
        {
            List<string> told = [];
            _keeper.Do(() => deed(it => told.Add($"told {it}")), round * 100 + name.Length);
            // Deeds that found nothing to do get no line of their own. What they may have changed
            // all the same appears in the next one.
            if (!told.Contains("told nothing")) Tell($"{round} does {name}", told.Select(it => PlayerQuestions.Cut(it, LongestEntry)));
        }
    }

    /// <summary>One of each kind that the content gives, and what the bonuses of events bring. Some can be had only once.</summary>
    private void TakeRewards(int round)
    {
        string[] bonuses = [HeroReleaseEventProgression.EC_BONUS_REWARD_ID, LegendaryEventProgression.EC_BONUS_REWARD_ID, SeasonalEventProgression.SEASONAL_EC_BONUS_REWARD_ID, CampaignEventProgression.EC_BONUS_REWARD_ID];
        // Takes the strings in every "rewards" array, at whatever depth it stands in the built
        // config. Ordinal order makes the same reward of each kind come first in each run.
        var names = JToken.Parse(File.ReadAllText(Path.Combine(ContentBuild.Prepare(Folders.Content), ContentBuild.GameConfig))).SelectTokens("$..rewards[*]").Where(it => it.Type == JTokenType.String).Select(it => $"{it}").Distinct()
            .Order(StringComparer.Ordinal);
        // The first reward for a type and category stands for the others. For Unknown, Xp and
        // LiveEventFeature the id counts as well, so two Xp rewards with different ids both stay.
        var rewards = names.Concat(bonuses).Select(it => P.LootCalculator.GetDropTableInfo(it)).Select(it => P.LootCalculator.GetRewardBySpecificName(it.RewardId, it.MinAmount))
            .DistinctBy(it => (it.Type, it.ResourceCategory, it.Type is RewardType.Unknown or RewardType.Xp or RewardType.LiveEventFeature ? it.Id : ""));
        // ToList looks up all rewards before the first is applied, so that what the player gains
        // cannot change the later lookups.
        foreach (var reward in rewards.ToList())
            for (var time = 1; time <= 2; time++)
            {
                // Asked before the reward is applied, since having it may change the answer. On
                // the second pass this shows which rewards can be had once.
                string[] told = P.LootProgression.WouldGiveNothing(reward) ? ["would give nothing"] : [];
                Do(round, () => P.LootProgression.ApplyReward(reward, applyBonuses: true, LootSource.Purchase), $"gets {reward.Type} {reward.Id}{(time > 1 ? " again" : "")}", told);
            }
    }

    /// <summary>The same guild each time, which others want to join.</summary>
    private void LeadGuild()
    {
        const string Home = "nightferry";
        // Does nothing when the player is already there. Otherwise the old guild is left and that
        // is settled before the new one is joined as leader.
        if (P.guildProgression.GetCurrentGuildState()?.Id != Home)
        {
            if (P.guildProgression.IsInGuild()) P.guildProgression.LeaveGuild(null);
            Player.Services.Settle();
            MadeUpPlayer.JoinGuild(Player, Home, GuildMemberRole.Leader);
        }
        // One applicant may be used up by a question, so new ones come as soon as fewer than two
        // are left.
        if (_questions.Applicants.Count > 1) return;
        Player.Services.localBackend!.BringApplicants(3);
        P.guildProgression.GetJoinGuildRequests(Home, (found, _, _) => _questions.Applicants = found ?? []);
        // Settle lets the answer arrive that fills Applicants. A missing list becomes an empty
        // one.
        Player.Services.Settle();
    }
}
