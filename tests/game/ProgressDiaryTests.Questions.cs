using System.Collections;
using System.Globalization;
using System.Reflection;
using System.Text;
using KalnBattle;
using KalnClient;
using KalnCore;
using KalnMeta;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Kaln.Tests;

/// <summary>Now and then the player looks at each hero, item, event and quest, and somebody else reads what the game tells its server.</summary>
public sealed partial class ProgressDiaryTests
{
    private const int MostExamples = 3, MostOfList = 4, LongestAnswer = 90, MostSent = 12;

    /// <summary>They belong to developers, are told in other lines, or change what they are asked about.</summary>
    private static readonly HashSet<string> _unasked = ["GetOrCreateLeaderboard", "GetResourceAmount", "IsFeatureToggleEnabled"];

    private readonly List<string> _sent = [];

    /// <summary>Hears the events that go to the server.</summary>
    private sealed class Listener(IServerTransport to, List<string> heard) : IServerTransport
    {
        public IMessageSocket OpenSocket(string url, IReadOnlyDictionary<string, string> headers) => to.OpenSocket(url, headers);

        public ITransportCall Send(TransportRequest request)
        {
            if (request.Url.Contains("/gameevents/", StringComparison.Ordinal) && request.Body is { } body)
            {
                var text = request.Headers.GetValueOrDefault("Content-Encoding") == "gzip" ? ZipUtil.GzipDecompress(body) : Encoding.UTF8.GetString(body);
                foreach (var it in JObject.Parse(text)["events"]!) heard.Add($"{it["type"]} {it["data"]?.ToString(Formatting.None)}");
            }
            return to.Send(request);
        }
    }

    private List<string> TakeSent()
    {
        var sent = _sent.Distinct().Select(it => Clean(it)).Select(it => $"sent {(it.Length > LongestEntry ? it[..LongestEntry] + "…" : it)}").ToList();
        _sent.Clear();
        return sent.Count <= MostSent ? sent : [.. sent.Take(MostSent), $"sent {sent.Count - MostSent} more"];
    }

    /// <summary>Whatever the progressions answer about those whom the player has or has heard of.</summary>
    private void AskAboutAll(int round)
    {
        Examples examples = new(P, Player.Data);
        foreach (var (feature, progression, questions) in FindQuestions().Select(it => (it.Feature, it.Progression, it.Questions.Where(question => question.GetParameters().Length > 0))).Concat(FindOthers()))
        {
            List<string> entries = [];
            foreach (var question in questions.Where(it => !_unasked.Contains(it.Name)))
            {
                var about = Array.ConvertAll(question.GetParameters(), examples.Find);
                if (Array.Exists(about, it => it.Count == 0)) continue;
                // Each example is asked about, but not each together with each.
                for (var i = 0; i < about.Select(it => it.Count).DefaultIfEmpty(1).Max(); i++)
                {
                    var arguments = Array.ConvertAll(about, it => it[i % it.Count]);
                    var name = $"{question.Name}({string.Join(", ", arguments.Select(it => Name(it)))})";
                    string answer;
                    try
                    {
                        answer = Name(question.Invoke(progression, arguments));
                    }
                    catch (TargetInvocationException e)
                    {
                        answer = e.InnerException!.GetType().Name;
                    }
                    if (answer.Length > LongestAnswer) answer = answer[..LongestAnswer] + "…";
                    var before = _answers.GetValueOrDefault($"{feature}.{name}");
                    // Most have nothing to do with most questions.
                    if (answer == before || before == null && IsNothing(answer)) continue;
                    _answers[$"{feature}.{name}"] = answer;
                    entries.Add($"{name}: {Describe(before, answer)}");
                }
            }
            if (entries.Count > 0) Check($"{round} answers: {feature}", entries);
        }
    }

    /// <summary>They answer for themselves.</summary>
    private IEnumerable<(string, object, IEnumerable<MethodInfo>)> FindOthers()
    {
        var campaign = P.campaignProgressions.GetFunnelCampaign();
        yield return ("campaign", campaign, ListQuestions(typeof(ICampaignProgression)));
        var models = P.UnitProgression.GetUnlockedUnits().OrderBy(it => it.Id, StringComparer.Ordinal).Take(MostExamples).Select(it => ($"hero {it.Id}", (object)it, typeof(IUnitModel)))
            .Concat(P.itemProgression.GetAllInventoryItems().Take(MostExamples).Select(it => ($"item {it.ConfigId.GetStringValue()}", (object)it, typeof(IItemModel))))
            .Concat(P.AchievementProgression.GetAllAchievements().Take(MostExamples).Select(it => ($"achievement {it.Id.GetStringValue()}", (object)it, typeof(IAchievementModel))));
        foreach (var (name, model, kind) in models)
            yield return (name, model, kind.GetInterfaces().Prepend(kind).SelectMany(it => it.GetMethods()).Where(it => !it.IsGenericMethod && it.ReturnType != typeof(void) && it.GetParameters().Length == 0).OrderBy(it => it.Name, StringComparer.Ordinal));
    }

    private string Name(object? it, int depth = 0)
    {
        switch (it)
        {
            case null: return "none";
            case string text: return Clean(text);
            case IStringConvertible id: return Clean(id.GetStringValue() ?? "");
            case DateTime time: return Tell(time);
            case TimeSpan time: return $"{time.TotalHours:0.0} h";
            case IFormattable number: return number.ToString(null, CultureInfo.InvariantCulture);
            case bool: return $"{it}";
            case IEnumerable many:
                var all = many.Cast<object?>().ToList();
                return depth > 1 ? $"{all.Count}" : $"{all.Count}{(all.Count > 0 ? " " : "")}{string.Join(",", all.Take(MostOfList).Select(part => Name(part, depth + 1)))}";
        }
        var type = it.GetType();
        if (type.IsGenericType && type.Name.StartsWith("KeyValuePair", StringComparison.Ordinal)) return $"{Name(type.GetProperty("Key")!.GetValue(it), depth + 1)}={Name(type.GetProperty("Value")!.GetValue(it), depth + 1)}";
        if (type.GetProperty("Id") is { } own && own.PropertyType is var kind && (kind == typeof(string) || kind.IsAssignableTo(typeof(IStringConvertible)))) return Name(own.GetValue(it), depth + 1);
        if (type.GetMethod("ToString", [])!.DeclaringType is { } teller && teller != typeof(object) && teller != typeof(ValueType) && $"{it}" is var told && !told.Contains("Kaln", StringComparison.Ordinal)) return Clean(told);
        if (depth > 1) return type.Name;
        var parts = type.GetFields(BindingFlags.Instance | BindingFlags.Public).Select(field => (field.Name, Value: Name(field.GetValue(it), depth + 1))).Where(part => !IsNothing(part.Value)).Select(part => $"{part.Name} {part.Value}").ToList();
        return parts.Count > 0 ? string.Join(", ", parts) : type.Name;
    }

    private static bool IsNothing(string answer) => answer is "none" or "False" or "0" or "";

    /// <summary>Of each kind a few whom the player knows.</summary>
    private sealed class Examples
    {
        private readonly Dictionary<Type, List<object?>> _byType = new() { [typeof(bool)] = [false, true], [typeof(int)] = [0, 1, 2], [typeof(Level)] = [new Level(2), new Level(9)] };
        private readonly Dictionary<string, List<object?>> _byName;

        public Examples(UserProgression player, UserProgressionData data)
        {
            var heroes = player.UnitProgression.GetUnlockedUnitIds().Order(StringComparer.Ordinal).ToList();
            var events = JToken.Parse(SavedDataJson.Serialize(data.liveEvents));
            var upgrades = player.UpgradeProgression.GetUpgrades().Select(it => it.Id).Order(StringComparer.Ordinal).ToList();
            _byName = new()
            {
                ["unitId"] = [heroes[0], heroes[^1], player.UnitProgression.GetIdsOfAllLockedAndUnlockedUnits(true, true).Except(heroes).Order(StringComparer.Ordinal).First(), .. Of("unlockableHero.heroId")],
                ["specifiedCampaignId"] = [null, .. Of("eventCampaignId")],
                ["upgradeId"] = [upgrades[0], upgrades[^1]], ["upgrade"] = [upgrades[0]], ["xpBookId"] = [.. player.consumablesProgression.GetAllXpBooks().Take(MostExamples).Select(it => it.Id)],
                ["merchantId"] = [.. player.productsProgression.GetPurchasableProducts().GetProducts().OfType<MerchantShopProduct>().Select(it => it.merchantId).Distinct().Take(MostExamples)],
                ["portalId"] = [.. player.productsProgression.GetAllNonEventSummoningPortalIds().Take(MostExamples)],
                ["factionId"] = [.. heroes.Select(it => player.UnitProgression.GetUnit(it).GetProperties().FactionId).Distinct().Take(MostExamples)],
                ["resource"] = ["gold", "dust"], ["resourceTypeId"] = ["gold", "dust"], ["feature"] = ["Pvp", "Guilds"],
                ["avatarId"] = [heroes[0]], ["position"] = [1, 20, 300],
            };
            _byName["summoningPortalId"] = _byName["portalId"];
            _byType[typeof(LiveEventId)] = [.. data.liveEvents.GetLiveEvents().Select(it => (object)it.liveEventId)];
            Collect(data, 0);
            foreach (var item in player.itemProgression.GetAllInventoryItems().Take(MostExamples)) Add(typeof(IItemModel), item);
            foreach (var product in player.productsProgression.GetPurchasableProducts().GetProducts().OfType<OfferProduct>().Take(MostExamples)) Add(typeof(OfferProduct), product);

            IEnumerable<string> Of(string name) => events.SelectTokens($"$..{name}").Select(it => $"{it}").Distinct().Take(MostExamples);
        }

        public List<object?> Find(ParameterInfo parameter)
        {
            var type = Nullable.GetUnderlyingType(parameter.ParameterType) ?? parameter.ParameterType;
            if (_byName.TryGetValue(parameter.Name!, out var named) && named.TrueForAll(it => it == null || it.GetType() == type)) return named;
            if (parameter.IsOut) return [null];
            if (_byType.TryGetValue(type, out var all)) return all;
            if (type.IsEnum) return [.. Enum.GetValues(type).Cast<object>().Skip(1).Take(MostExamples)];
            return new NullabilityInfoContext().Create(parameter).WriteState == NullabilityState.Nullable ? [null] : [];
        }

        private void Add(Type type, object it)
        {
            if (!_byType.TryGetValue(type, out var all)) _byType[type] = all = [];
            if (all.Count < MostExamples && !all.Contains(it)) all.Add(it);
        }

        private void Collect(object? it, int depth)
        {
            if (it is null or string or Delegate || depth > 8 || it.GetType().IsPrimitive || it.GetType().IsEnum) return;
            if (it is IStringConvertible id)
            {
                if (!string.IsNullOrEmpty(id.GetStringValue())) Add(it.GetType(), it);
            }
            else if (it is IDictionary pairs)
            {
                foreach (DictionaryEntry pair in pairs)
                {
                    Collect(pair.Key, depth + 1);
                    Collect(pair.Value, depth + 1);
                }
            }
            else if (it is IEnumerable many)
            {
                foreach (var part in many) Collect(part, depth + 1);
            }
            else if (it.GetType().Namespace?.StartsWith("Kaln", StringComparison.Ordinal) == true)
            {
                foreach (var field in it.GetType().GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic)) Collect(field.GetValue(it), depth + 1);
            }
        }
    }
}
