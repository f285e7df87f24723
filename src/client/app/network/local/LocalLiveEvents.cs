using KalnCore;
using KalnMeta;
using Newtonsoft.Json.Linq;

namespace KalnClient;

/// <summary>
/// Brings live events by the calendar of the content. What the player does in them lies in the player's own progress: events that are there are only added to, never sent anew.
/// </summary>
public sealed class LocalLiveEvents : ILocalFeature
{
    private const string QuestsKey = "eventQuests", FinishedKey = "finishedEvents", LastSeenKey = "lastPlayed", BegunKey = "begunEvents", OnlyBegunKey = "onlyBegunEvents", ToldKey = "toldEvents";
    private const string WelcomeBack = "welcomeBack";

    /// <summary>Who was away that long is welcomed back.</summary>
    private const int DaysAway = 14;

    public IReadOnlyList<string> Events => ["GET_LIVE_EVENTS", "START_LIVE_EVENT", "FINISH_BATTLE_PASS", "SELECT_CAMPAIGN_EVENT"];

    public object? Answer(string type, JObject data, LocalContext context)
    {
        switch (type)
        {
            case "GET_LIVE_EVENTS": return LocalGuildWar.GetEvent(context) is { } war ? new GetLiveEventsResponseDto { liveEvents = new() { liveEvents = [war] } } : GetNews(context);
            // The currency of a legendary event stays what it was.
            case "START_LIVE_EVENT": return new StartLiveEventResponseDto();
            case "FINISH_BATTLE_PASS":
                var passes = context.Save.liveEvents.GetLiveEvents().Where(liveEvent => liveEvent.HasComponent<BattlePassEventModuleData>() && liveEvent.visibleUntil <= context.Now);
                context.Set(FinishedKey, GetList(context, FinishedKey).Union(passes.Select(pass => pass.liveEventId.GetStringValue())).ToList());
                // The next one is there now.
                context.Push(ChannelType.user, nameof(UserEventType.LiveEventsUpdated));
                return null;
            default: return SelectCampaign(data, context);
        }
    }

    public void Start(LocalContext context)
    {
        // What got lost on the way may come again.
        var held = GetHeldQuests(context);
        context.Set(QuestsKey, GetQuests(context).Where(quest => quest.Value || held.Contains(quest.Key)).ToDictionary());
        var last = context.Get<DateTime?>(LastSeenKey);
        if (context.Now - last > TimeSpan.FromDays(DaysAway)) Begin(context, WelcomeBack, context.Now.Date);
        // Whoever has events already has played before, even if nothing else is known: those that no calendar tells of go on.
        if (last == null)
            foreach (var known in context.Save.liveEvents.GetLiveEvents())
                if (LiveEventRun.Read(known.liveEventId, context.Content.Server) is { Family.firstDay: null } run) Begin(context, run.Name, run.Start);
        if (last == null && context.Save.liveEvents.GetLiveEvents().Count == 0)
            foreach (var (name, _) in context.Content.Server.liveEvents.Where(it => it.Value.forNewPlayers)) Begin(context, name, context.Now.Date);
        context.Set(LastSeenKey, context.Now.Date);
        context.Set(ToldKey, false);
    }

    public void CatchUp(LocalContext context)
    {
        if (context.Get<DateTime?>(LastSeenKey) != context.Now.Date) context.Set(LastSeenKey, context.Now.Date);
        // Whoever starts to play asks anyway.
        if (!context.Get<bool>(ToldKey)) return;
        var (given, visible) = (GetQuests(context), GetVisible(context).ToList());
        var quests = visible.SelectMany(run => run.GetQuests(context.Config, context.Now)).ToList();
        // The next ones come in time, also to somebody who only waits for them.
        if (quests.Select(quest => quest.validUntil?.ToDateTime()).Where(until => until > context.Now).Min() is { } next) context.Wake(next.AddSeconds(1));
        var hasNews = visible.Exists(run => context.Save.liveEvents.GetLiveEvent(run.Id) == null) || quests.Exists(quest => !given.ContainsKey(quest.id.GetStringValue()!));
        if (hasNews) context.Push(ChannelType.user, nameof(UserEventType.LiveEventsUpdated));
    }

    /// <summary>It must not come again.</summary>
    public static void MarkQuestAsClaimed(LocalContext context, string questId)
    {
        var quests = GetQuests(context);
        if (quests.GetValueOrDefault(questId, true)) return;
        quests[questId] = true;
        context.Set(QuestsKey, quests);
    }

    internal static IEnumerable<LiveEventRun> GetVisible(LocalContext context)
    {
        // Only a lone offer can be over before its event is. Any other event that is gone ended by a clock that was ahead, and goes on.
        var gone = GetList(context, FinishedKey).Concat(context.Save.liveEvents.GetCompletedOfferLiveEventIds()
            .Where(id => LiveEventRun.Read(id, context.Content.Server)?.Family is not { } family || family.modules.Count + family.questGroups.Count == 1).Select(id => id.GetStringValue())).ToHashSet();
        var begun = (context.Get<Dictionary<string, DateTime>>(BegunKey) ?? []).Where(it => context.Content.Server.liveEvents.ContainsKey(it.Key))
            .Select(it => new LiveEventRun(it.Key, context.Content.Server.liveEvents[it.Key], it.Value)).Where(run => run.IsVisible(context.Now)).ToList();
        begun.RemoveAll(run => gone.Contains(run.Id.GetStringValue()));
        // Developers can keep new ones away.
        var calendar = HasLeftCalendar(context) ? [] : LiveEventRun.GetVisible(context.Content.Server, context.Now)
            .Where(run => !context.Save.debug.suppressLiveEventEvaluation || context.Save.liveEvents.GetLiveEvent(run.Id) != null);
        return calendar.Where(run => !gone.Contains(run.Id.GetStringValue()) && !begun.Exists(other => other.Name == run.Name || other.Family.insteadOf == run.Name)).Concat(begun);
    }

    /// <summary>From now on only what was begun by hand is there.</summary>
    internal static void LeaveCalendar(LocalContext context)
    {
        context.Set(OnlyBegunKey, true);
        context.Set(BegunKey, new Dictionary<string, DateTime>());
    }

    internal static bool HasLeftCalendar(LocalContext context) => context.Get<bool>(OnlyBegunKey);

    /// <summary>Lets an event of the content run from a day on, whatever the calendar says.</summary>
    internal static void Begin(LocalContext context, string name, DateTime start)
    {
        context.Set(BegunKey, new Dictionary<string, DateTime>(context.Get<Dictionary<string, DateTime>>(BegunKey) ?? []) { [name] = start });
        // It may have been ended on the same day.
        if (context.Content.Server.liveEvents.TryGetValue(name, out var family)) context.Set(FinishedKey, GetList(context, FinishedKey).Except([new LiveEventRun(name, family, start).Id.GetStringValue()]).ToList());
    }

    /// <summary>It came by a clock that was ahead, and comes again in its time. Who has seen it may have earned something there, which stays.</summary>
    internal static bool CameTooEarly(LocalContext context, LiveEventProgressionData liveEvent) =>
        !liveEvent.started && context.IsClockBelievable && LiveEventRun.Read(liveEvent.liveEventId, context.Content.Server)?.IsToCome(context.Now) == true;

    internal static void End(LocalContext context, LiveEventId id) => context.Set(FinishedKey, GetList(context, FinishedKey).Union([id.GetStringValue()]).ToList());

    private static GetLiveEventsResponseDto GetNews(LocalContext context)
    {
        var given = GetQuests(context);
        List<LiveEventPlayerStateDto> events = [];
        foreach (var run in GetVisible(context))
        {
            var quests = run.GetQuests(context.Config, context.Now).FindAll(quest => !given.ContainsKey(quest.id.GetStringValue()!));
            foreach (var quest in quests) given[quest.id.GetStringValue()!] = false;
            events.Add(run.ToState(quests, context.Now));
        }
        // Of events that are over nobody asks again.
        var running = events.Select(it => $"{it.liveEventId.GetStringValue()}/").ToList();
        context.Set(QuestsKey, given.Where(quest => running.Exists(quest.Key.StartsWith)).ToDictionary());
        context.Set(ToldKey, true);
        return new() { liveEvents = new() { liveEvents = events } };
    }

    private static SelectCampaignEventResponseDto SelectCampaign(JObject data, LocalContext context)
    {
        var run = GetVisible(context).FirstOrDefault(run => run.Id.GetStringValue()! == (string?)data["liveEventId"]) ?? throw new LocalRefusal("no_such_event");
        var campaign = run.GetModule(LiveEventModuleType.CampaignEvent)?["campaigns"]?.FirstOrDefault(it => (string?)it["eventCampaignId"] == (string?)data["campaignId"])
            ?? throw new LocalRefusal("no_such_campaign");
        var selected = campaign.ToObject<SelectedCampaignEventDataDto>(ServerJson.Serializer)!;
        selected.selectedCampaignState = new() { standardBattles = [], extremisBattles = [] };
        return new() { selectedCampaign = selected, rewards = new((campaign["$rewards"] ?? new JObject()).ToString(Newtonsoft.Json.Formatting.None)) };
    }

    /// <summary>Handed out, and whether they were claimed.</summary>
    private static Dictionary<string, bool> GetQuests(LocalContext context) => context.Get<Dictionary<string, bool>>(QuestsKey) ?? [];
    private static List<string> GetList(LocalContext context, string key) => context.Get<List<string>>(key) ?? [];

    private static HashSet<string> GetHeldQuests(LocalContext context) =>
        [.. context.Save.liveEvents.GetLiveEvents().SelectMany(liveEvent => liveEvent.GetAllComponents<QuestsEventModuleData>()).SelectMany(module => module.GetQuests()).Select(quest => quest.id.GetStringValue()!)];
}
