using KalnCore;
using KalnMeta;
using Newtonsoft.Json.Linq;

namespace KalnClient;

/// <summary>Starts live events according to the content's calendar. The player's progress in them is in his own data, so running events are only extended and never sent again.</summary>
public sealed class LocalLiveEvents : ILocalFeature
{
    private const string QuestsKey = "eventQuests", FinishedKey = "finishedEvents", LastSeenKey = "lastPlayed", BegunKey = "begunEvents", OnlyBegunKey = "onlyBegunEvents", ToldKey = "toldEvents";
    private const string WelcomeBack = "welcomeBack";

    /// <summary>The days of absence after which a player gets a welcome.</summary>
    private const int DaysAway = 14;

    public IReadOnlyList<string> Events => ["GET_LIVE_EVENTS", "START_LIVE_EVENT", "FINISH_BATTLE_PASS", "SELECT_CAMPAIGN_EVENT"];

    public object? Answer(string type, JObject data, LocalContext context)
    {
        switch (type)
        {
            case "GET_LIVE_EVENTS": return LocalGuildWar.GetEvent(context) is { } war ? new GetLiveEventsResponseDto { liveEvents = new() { liveEvents = [war] } } : GetNews(context);
            // The currency of a legendary event isn't changed.
            case "START_LIVE_EVENT": return new StartLiveEventResponseDto();
            case "FINISH_BATTLE_PASS":
                var passes = context.Save.liveEvents.GetLiveEvents().Where(liveEvent => liveEvent.HasComponent<BattlePassEventModuleData>() && liveEvent.visibleUntil <= context.Now);
                context.Set(FinishedKey, GetList(context, FinishedKey).Union(passes.Select(pass => pass.liveEventId.GetStringValue())).ToList());
                // The next event is available now.
                context.Push(ChannelType.user, nameof(UserEventType.LiveEventsUpdated));
                return null;
            default: return SelectCampaign(data, context);
        }
    }

    public void Start(LocalContext context)
    {
        // Quests that got lost on the way can be sent again.
        var held = GetHeldQuests(context);
        context.Set(QuestsKey, GetQuests(context).Where(quest => quest.Value || held.Contains(quest.Key)).ToDictionary());
        var last = context.Get<DateTime?>(LastSeenKey);
        if (context.Now - last > TimeSpan.FromDays(DaysAway)) Begin(context, WelcomeBack, context.Now.Date);
        // A player with events has played before, even without stored data here. His events that aren't in the calendar continue.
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
        // The game loads the events at its start anyway.
        if (!context.Get<bool>(ToldKey)) return;
        var (given, visible) = (GetQuests(context), GetVisible(context).ToList());
        var quests = visible.SelectMany(run => run.GetQuests(context.Config, context.Now)).ToList();
        // The game is woken when the next quests begin, even if the player is idle.
        if (quests.Select(quest => quest.validUntil?.ToDateTime()).Where(until => until > context.Now).Min() is { } next) context.Wake(next.AddSeconds(1));
        var hasNews = visible.Exists(run => context.Save.liveEvents.GetLiveEvent(run.Id) == null) || quests.Exists(quest => !given.ContainsKey(quest.id.GetStringValue()!));
        if (hasNews) context.Push(ChannelType.user, nameof(UserEventType.LiveEventsUpdated));
    }

    /// <summary>Marks the quest as claimed, so that it isn't sent again.</summary>
    public static void MarkQuestAsClaimed(LocalContext context, string questId)
    {
        var quests = GetQuests(context);
        if (quests.GetValueOrDefault(questId, true)) return;
        quests[questId] = true;
        context.Set(QuestsKey, quests);
    }

    internal static IEnumerable<LiveEventRun> GetVisible(LocalContext context)
    {
        // Only a single offer can end before its event does. Other missing events were ended by a wrong clock, and continue.
        var gone = GetList(context, FinishedKey).Concat(context.Save.liveEvents.GetCompletedOfferLiveEventIds()
            .Where(id => LiveEventRun.Read(id, context.Content.Server)?.Family is not { } family || family.modules.Count + family.questGroups.Count == 1).Select(id => id.GetStringValue())).ToHashSet();
        var begun = (context.Get<Dictionary<string, DateTime>>(BegunKey) ?? []).Where(it => context.Content.Server.liveEvents.ContainsKey(it.Key))
            .Select(it => new LiveEventRun(it.Key, context.Content.Server.liveEvents[it.Key], it.Value)).Where(run => run.IsVisible(context.Now)).ToList();
        begun.RemoveAll(run => gone.Contains(run.Id.GetStringValue()));
        // Developers can switch the calendar off.
        var calendar = HasLeftCalendar(context) ? [] : LiveEventRun.GetVisible(context.Content.Server, context.Now)
            .Where(run => !context.Save.debug.suppressLiveEventEvaluation || context.Save.liveEvents.GetLiveEvent(run.Id) != null);
        return calendar.Where(run => !gone.Contains(run.Id.GetStringValue()) && !begun.Exists(other => other.Name == run.Name || other.Family.insteadOf == run.Name)).Concat(begun);
    }

    /// <summary>Switches the calendar off. Only events that are started by hand appear from now on.</summary>
    internal static void LeaveCalendar(LocalContext context)
    {
        context.Set(OnlyBegunKey, true);
        context.Set(BegunKey, new Dictionary<string, DateTime>());
    }

    internal static bool HasLeftCalendar(LocalContext context) => context.Get<bool>(OnlyBegunKey);

    /// <summary>Starts an event of the content on any day, whatever the calendar says.</summary>
    internal static void Begin(LocalContext context, string name, DateTime start)
    {
        context.Set(BegunKey, new Dictionary<string, DateTime>(context.Get<Dictionary<string, DateTime>>(BegunKey) ?? []) { [name] = start });
        // The event may have been ended on the same day.
        if (context.Content.Server.liveEvents.TryGetValue(name, out var family)) context.Set(FinishedKey, GetList(context, FinishedKey).Except([new LiveEventRun(name, family, start).Id.GetStringValue()]).ToList());
    }

    /// <summary>Whether the event was started by a wrong clock and will come again at its time. If the player has already opened it, it stays, because he may have earned something.</summary>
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
        // The data of events that have ended is removed.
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

    /// <summary>The quests that were sent, with whether they were claimed.</summary>
    private static Dictionary<string, bool> GetQuests(LocalContext context) => context.Get<Dictionary<string, bool>>(QuestsKey) ?? [];
    private static List<string> GetList(LocalContext context, string key) => context.Get<List<string>>(key) ?? [];

    private static HashSet<string> GetHeldQuests(LocalContext context) =>
        [.. context.Save.liveEvents.GetLiveEvents().SelectMany(liveEvent => liveEvent.GetAllComponents<QuestsEventModuleData>()).SelectMany(module => module.GetQuests()).Select(quest => quest.id.GetStringValue()!)];
}
