using System.Globalization;
using KalnCore;
using KalnMeta;
using Newtonsoft.Json.Linq;

namespace KalnClient;

/// <summary>A single run of a live event. All its data follows from its name and its first day, so nothing has to be stored.</summary>
/// <param name="Name">The name of the event's family.</param>
internal sealed record LiveEventRun(string Name, LiveEventFamilyDto Family, DateTime Start) : LiveEventDates(Name, Family, Start)
{
    private const char OwnMark = '@';
    private const string DayFormat = "yyyyMMdd";
    private const int YearsWithoutEnd = 100;

    private string IdText => $"{Name}_{Start.ToString(DayFormat, CultureInfo.InvariantCulture)}";
    public LiveEventId Id => new(IdText);

    /// <summary>The title on the event's page and in all messages.</summary>
    public string? TitleTerm => (string?)Family.modules[0]["config"]?["TitleLocaKey"]
        ?? (GetModule(LiveEventModuleType.HomeScreenEvent) is { } home ? KalnLocalization.HomeScreenEvents.GetNameTerm((string)home["theme"]!)
            : GetModule(LiveEventModuleType.WelcomeBack) != null ? "LiveEvents/welcomeBack_title" : null);

    /// <summary>Null if the content doesn't have the event any more.</summary>
    public static LiveEventRun? Read(LiveEventId id, ServerContentDto content) =>
        id.GetStringValue() is { } text && text.LastIndexOf('_') is > 0 and var end && content.liveEvents.TryGetValue(text[..end], out var family)
        && DateTime.TryParseExact(text[(end + 1)..], DayFormat, CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal | DateTimeStyles.AdjustToUniversal, out var start) ? new(text[..end], family, start) : null;

    /// <inheritdoc cref="LiveEventDates.GetSeen"/>
    public static IEnumerable<LiveEventRun> GetVisible(ServerContentDto content, DateTime now) => GetSeen(content, now).Select(it => new LiveEventRun(it.Name, it.Family, it.Start));

    /// <param name="quests">The quests that start with the event.</param>
    public LiveEventPlayerStateDto ToState(List<QuestData> quests, DateTime now)
    {
        LiveEventPlayerStateDto state = new()
        {
            liveEventId = Id, liveEventConfigId = Family.liveEventConfigId ?? Name, startsOn = ToText(Start), endsOn = ToText(End), visibleUntil = ToText(VisibleUntil ?? Start.AddYears(YearsWithoutEnd)),
            modules = Family.modules.ConvertAll(module => ToModule((string)module["type"]!, WithoutHelpers(Fill(module)))),
        };
        if (Family.questGroups.Count == 0) return state;
        JObject body = new()
        {
            ["uuid"] = $"{IdText}/quests", ["type"] = nameof(LiveEventModuleType.QuestState), ["quests"] = new JObject { ["quests"] = ServerJson.ToToken(quests) },
            ["nextQuests"] = new JObject(Family.questGroups.Keys.Where(unit => GetPeriod(unit, now).Until < End)
                .Select(unit => new JProperty(unit.ToString(), GetPeriod(unit, now).Until!.Value.ToMillisSince1970Long()))),
        };
        state.modules.Add(ToModule(nameof(LiveEventModuleType.QuestState), body));
        return state;
    }

    /// <summary>Returns the quests at this time. After the end there are none, and only rewards can be claimed.</summary>
    public List<QuestData> GetQuests(GameConfigDto config, DateTime now)
    {
        List<QuestData> quests = [];
        if (now < Start || now >= End) return quests;
        foreach (var (unit, groups) in Family.questGroups)
        {
            var (from, until) = GetPeriod(unit, now);
            foreach (var (quest, isLocked) in groups.Select(group => config.quests.groups?.GetValueOrDefault(group)).OfType<QuestGroupDto>()
                .SelectMany(group => group.quests.Select(quest => (QuestData.Create(quest), group.questType == QuestType.Premium))))
            {
                // An offer of the event unlocks all of them together.
                quest.SetLocked(isLocked);
                quest.id = new($"{IdText}/{quest.name}/{from:yyyyMMdd}");
                quest.validUntil = until?.ToMillisecondTimestamp<Server>();
                (quest.liveEventId, quest.nonReplaceable) = (Id, true);
                quests.Add(quest);
            }
        }
        return quests;
    }

    public JObject? GetModule(LiveEventModuleType type) => Family.modules.Find(module => (string?)module["type"] == type.ToString()) is { } module ? Fill(module) : null;

    /// <summary>The period of the event in which the quests of this time are active.</summary>
    private (DateTime From, DateTime? Until) GetPeriod(QuestTimeUnit unit, DateTime now)
    {
        var days = unit switch { QuestTimeUnit.daily => 1, QuestTimeUnit.weekly => 7, _ => 0 };
        if (days == 0) return (Start, End);
        var from = Start.AddDays(Math.Max(0, Math.Floor((now - Start).TotalDays / days)) * days);
        return (from, from.AddDays(days) < End ? from.AddDays(days) : End);
    }

    /// <summary>Fills in the values that depend on the run.</summary>
    private JObject Fill(JObject module)
    {
        var filled = (JObject)module.DeepClone();
        foreach (var value in filled.Descendants().OfType<JValue>().Where(value => value.Type == JTokenType.String).ToList())
        {
            var text = (string)value!;
            if (text.StartsWith(OwnMark)) value.Value = $"{IdText}/{text[1..]}";
            else if (GetMoment(text) is { } moment) value.Value = ToText(moment);
        }
        // A time after the end of the event would be useless.
        if ((string?)module["type"] == nameof(LiveEventModuleType.StaminaEventModule)) filled[nameof(StaminaEventModuleData.staminaRegenUntil)] ??= ToText(End);
        return filled;
    }

    /// <param name="text">The text, such as "$start", or "$end-2" for two days before the end.</param>
    private DateTime? GetMoment(string text)
    {
        var (from, name) = text.StartsWith("$start", StringComparison.Ordinal) ? ((DateTime?)Start, "$start") : text.StartsWith("$end", StringComparison.Ordinal) ? (End, "$end") : (null, "");
        if (text.Length == name.Length) return from;
        return int.TryParse(text[name.Length..], NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var days) ? from?.AddDays(days) : null;
    }

    private static JObject WithoutHelpers(JObject module)
    {
        foreach (var helper in module.Descendants().OfType<JProperty>().Where(property => property.Name[0] == ContentFiles.HelperMark).ToList()) helper.Remove();
        return module;
    }

    private static LiveEventModuleDto ToModule(string type, JObject body) => new() { type = type, module = new(body.ToString(Newtonsoft.Json.Formatting.None)) };
    private static string? ToText(DateTime? time) => time?.ToMillisSince1970Long().ToString(System.Globalization.CultureInfo.InvariantCulture);
}
