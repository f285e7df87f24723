/*
 * Calls a player's progressions by reflection and turns what they answer into short text that can
 * be compared between runs. The progressions come from the properties of IPlayerFeatures; methods
 * named like questions are invoked by Ask and AskAboutAll, while FindDeeds hands out the others,
 * and requests, as actions to run later. Arguments come from the nested Examples, which gathers
 * values from the player's own data, and for deeds first from Choose; a method is passed over if
 * one of its parameters finds no value. Answers go through Name, Clean and Cut. ListenTo must be
 * called before the deeds whose events it is to tell.
 */
using System.Collections;
using System.Globalization;
using System.Linq.Expressions;
using System.Reflection;
using System.Text.RegularExpressions;
using KalnBattle;
using KalnClient;
using KalnCore;
using KalnMeta;
using Newtonsoft.Json.Linq;

namespace Kaln.Tests;

/// <summary>All that screens can ask about a player, each question with its answer.</summary>
/// <remarks>Times are told by how far they are away.</remarks>
internal sealed partial class PlayerQuestions(Func<LocalPlayer> player, Func<DateTime> now)
{
    /// <summary>
    /// MostExamples limits the values gathered for most parameters, MostOfList the parts that are
    /// written out of a collection, and LongestAnswer the letters kept before Cut adds its digest.
    /// </summary>
    private const int MostExamples = 3, MostOfList = 4, LongestAnswer = 90;

    /// <summary>All else may begin something.</summary>
    private static readonly string[] _questions = ["Get", "get_", "Is", "Has", "Can", "Are", "Should", "Does"];

    /// <summary>They belong to developers, are told in other lines, or change what they are asked about.</summary>
    private static readonly HashSet<string> _unasked = ["GetOrCreateLeaderboard", "GetResourceAmount", "IsFeatureToggleEnabled"];

    /// <summary>
    /// Reflecting over an interface gives the same methods for each player, so the lists are shared
    /// by all instances.
    /// </summary>
    private static readonly Dictionary<Type, List<MethodInfo>> _byType = [];

    /// <summary>They ask the player's guild to take them.</summary>
    public List<JoinGuildRequestUser> Applicants { get; set; } = [];

    /// <summary>
    /// The delegate is called at each use, so a replaced player is seen at once, except by
    /// progressions and examples that were fetched before.
    /// </summary>
    private LocalPlayer Player => player();
    private UserProgression P => Player.Progression;

    /// <summary>
    /// Sorting by ordinal name keeps the order of the answers stable. The type handed on is that of
    /// the property, not of the object, so that methods which only the implementation has are not
    /// called.
    /// </summary>
    private IEnumerable<(string Feature, object Progression, Type Type)> FindFeatures()
    {
        foreach (var feature in typeof(IPlayerFeatures).GetProperties().Where(it => it.Name != nameof(IPlayerFeatures.DebugProgression)).OrderBy(it => it.Name, StringComparer.Ordinal))
            if (feature.GetValue(P) is { } progression) yield return (feature.Name, progression, feature.PropertyType);
    }

    private IEnumerable<(string Feature, object Progression, IEnumerable<MethodInfo> Questions)> FindQuestions() => FindFeatures().Select(it => (it.Feature, it.Progression, (IEnumerable<MethodInfo>)ListQuestions(it.Type)));

    private static List<MethodInfo> ListQuestions(Type about)
    {
        if (_byType.TryGetValue(about, out var known)) return known;
        // GetMethods on an interface leaves out what it inherits, hence the walk over
        // GetInterfaces. "Cancel" has to be excluded by name because it begins with "Can", and
        // methods that return a Task are left to FindDeeds as requests.
        return _byType[about] = [.. about.GetInterfaces().Prepend(about).SelectMany(it => it.GetMethods()).OrderBy(it => it.Name, StringComparer.Ordinal)
            .Where(it => !it.IsGenericMethod && _questions.Any(start => it.Name.StartsWith(start, StringComparison.Ordinal)) && it.Name is not "GetHashCode" && !it.Name.StartsWith("Cancel", StringComparison.Ordinal) && !it.ReturnType.IsAssignableTo(typeof(Task)))];
    }

    /// <summary>Whatever the progressions answer without being told more.</summary>
    public IEnumerable<KeyValuePair<string, string>> Ask()
    {
        foreach (var (feature, progression, questions) in FindQuestions())
        {
            foreach (var question in questions.Where(static it => it.GetParameters().Length == 0))
            {
                // The answer is kept in a local because C# allows no yield return inside a try
                // block that has a catch.
                string? answer;
                try
                {
                    answer = question.Invoke(progression, null) switch
                    {
                        null => "none", string text => text, ImprovementState it => $"{it.Level} {it.amount}", DateTime time => Tell(time), TimeSpan time => $"{time.TotalHours:0.0} h", var it when TellsItself(it.GetType()) => Clean($"{it}"),
                        var it => Cut(Name(it), LongestAnswer),
                    };
                }
                catch (TargetInvocationException e)
                {
                    // Invoke wraps what the method throws, so the inner exception is the real one.
                    // Its type name counts as the answer, and the remaining questions are still
                    // asked.
                    answer = e.InnerException!.GetType().Name;
                }
                // Some only name their types.
                if (answer?.Contains("Kaln", StringComparison.Ordinal) == false) yield return new($"{feature}.{question.Name.Replace("get_", "", StringComparison.Ordinal)}", answer);
            }
        }

        // A type can tell itself if some class below object and ValueType overrides ToString. A
        // List does not, so it goes to Name, which counts and lists its parts.
        static bool TellsItself(Type type) => type.IsPrimitive || type.IsEnum || type.GetMethod("ToString", [])!.DeclaringType is var own && own != typeof(object) && own != typeof(ValueType);
    }

    /// <summary>Whatever the progressions answer about those whom the player has or has heard of.</summary>
    public IEnumerable<(string Feature, string Question, string Answer)> AskAboutAll()
    {
        Examples examples = new(P, Player.Data);
        foreach (var (feature, progression, questions) in FindQuestions().Select(it => (it.Feature, it.Progression, it.Questions.Where(question => question.GetParameters().Length > 0))).Concat(FindOthers()))
        {
            foreach (var question in questions.Where(it => !_unasked.Contains(it.Name)))
            {
                // One list of candidates for each parameter. A single empty list means that the
                // question cannot be asked, and it is skipped.
                var about = Array.ConvertAll(question.GetParameters(), examples.Find);
                if (Array.Exists(about, it => it.Count == 0)) continue;
                // Each example is asked about, but not each together with each.
                for (var i = 0; i < about.Select(it => it.Count).DefaultIfEmpty(1).Max(); i++)
                {
                    // Shorter lists start again: three heroes and two levels give three calls,
                    // (0,0), (1,1) and (2,0), not six. Without parameters, DefaultIfEmpty(1) still
                    // gives one call. Invoke writes out values back into this array, so it is made
                    // anew for each call, and the name is put together before the call.
                    var arguments = Array.ConvertAll(about, it => it[i % it.Count]);
                    // Some answer by their arguments, too.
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
                    yield return (feature, name, Cut(answer, LongestAnswer));
                }
            }
        }
    }

    /// <summary>What belongs to a request, where no question needs it.</summary>
    private object? Choose(ParameterInfo parameter)
    {
        const string OtherGuild = "lanternmarch";
        var guild = P.guildProgression.GetCurrentGuildState();
        var heroes = P.UnitProgression.GetStrongestPlayerUnits(5);
        TempBattleData battle = new();
        battle.GenerateNewBattleId();
        battle.SetHeroes(heroes, P.UnitProgression);
        if (parameter.ParameterType == typeof(TempBattleData)) return battle;
        if (parameter.ParameterType == typeof(BattleEnd)) return new BattleEnd(battle, Placeholder.Of<IBattleStatisticQuery>(), [], [], []);
        if (parameter.ParameterType == typeof(List<IUnitModel>)) return heroes.ConvertAll(P.UnitProgression.GetUnit);
        if (parameter.ParameterType == typeof(TrackPurchaseLocationConcern)) return new TrackPurchaseLocationConcern(null);
        if (parameter.ParameterType == typeof(GuildStateUpdate)) return new GuildStateUpdate { Name = "Last Light", Description = "We stay.", EmblemId = guild?.EmblemId ?? "1", CountryCode = "DE", MinLevelCriteria = 3 };
        // Null, here as in the other cases, means that nothing fits, and Do then turns to
        // Examples.
        if (parameter.ParameterType == typeof(AItemId)) return P.itemProgression.GetAllInventoryItems().Find(it => it.CanAscend() == ItemAscensionStatus.OK)?.ItemId;
        if (parameter.ParameterType == typeof(PvpEncounterId)) return P.pvpProgression.GetLatestOpponents()?.FirstOrDefault()?.encounterId;
        if (parameter.ParameterType == typeof(LiveEventId)) return Player.Data.liveEvents.GetLiveEvents().Find(it => it.HasComponent<SurvivalEventModuleData>())?.liveEventId;
        if (parameter.ParameterType == typeof(QuillmarkProductId)) return new QuillmarkProductId(P.productsProgression.GetPurchasableProducts().GetProducts().OfType<RegularShopProduct>().FirstOrDefault()?.TryGetProductId());
        // Methods may take both the uuid of a track and the index of a reward. Choose runs once
        // for each parameter, but both searches end at the same first track with something to
        // claim, so the two values fit together.
        var track = Player.Data.liveEvents.GetLiveEvents().SelectMany(it => it.GetAllComponents<TieredProgressRewardsEventModuleData>()).FirstOrDefault(it => P.TieredProgressRewardsProgression.GetClaimableRewards(it.uuid).Count > 0);
        if (parameter.ParameterType == typeof(LiveEventComponentUuid)) return track?.uuid;
        // These cases go by the parameter's name, since its type alone would say too little.
        // Accepting a request takes the first applicant and rejecting takes the second, so that
        // the two deeds do not need the same person; with one applicant, rejecting gets null.
        // Guild ids mean another guild, except for the two methods that need the player's own.
        return parameter.Name switch
        {
            "index" when track != null => P.TieredProgressRewardsProgression.GetClaimableRewards(track.uuid)[0],
            "matchId" => "match",
            "lineupUnitIds" or "unitIds" => heroes,
            "userIds" => new List<string> { guild?.Members[^1].UserId! },
            "campaignId" => Player.Data.liveEvents.GetLiveEvents().Select(it => it.GetComponent<CampaignEventModuleData>()?.campaigns?[0].eventCampaignId).FirstOrDefault(it => it != null),
            "userId" when parameter.Member.Name.Contains("Request", StringComparison.Ordinal) => Applicants is [var first, .. var others] ? (parameter.Member.Name.StartsWith("Reject", StringComparison.Ordinal) ? others.FirstOrDefault() : first)?.user.userId : null,
            "userId" or "memberId" or "memberUserId" => guild?.Members[^1].UserId,
            "guildId" when parameter.Member.Name is "KickMemberFromGuild" or "GetJoinGuildRequests" => guild?.Id,
            "guildId" => OtherGuild,
            "warZoneId" => (P.GuildWarPreparationPhaseProgression.GetTeamData(FrontLineAffiliation.Friendly) ?? P.GuildWarPhaseProgression.GetTeamData(FrontLineAffiliation.Enemy))?.defendingFrontline.GetAllWarZones().FirstOrDefault()?.zoneId,
            "giftId" => "upgHpC001", "requestId" => guild?.GiftingRequests.Find(wish => !wish.Fulfilled())?.Id,
            "code" or "replay" or "replayId" => "NOTHING",
            _ => null,
        };
    }

    /// <summary>Whatever the player can ask for or do with the progressions.</summary>
    /// <param name="isAnswered">Somebody else answers later.</param>
    public IEnumerable<(string Name, Action<Action<string>> Do)> FindDeeds(bool isAnswered)
    {
        foreach (var (feature, progression, type) in FindFeatures())
            foreach (var deed in type.GetInterfaces().Prepend(type).SelectMany(it => it.GetMethods()).OrderBy(it => it.Name, StringComparer.Ordinal).Where(it => !it.IsGenericMethod && !it.IsSpecialName && !ForOthers().IsMatch(it.Name)))
            {
                // A request returns a Task or takes a callback. Requests are handed out even if
                // their names begin like questions, because ListQuestions drops those with a Task;
                // other methods with such names are left to the questions. Nothing is invoked
                // until the caller runs the action.
                var isRequest = deed.ReturnType.IsAssignableTo(typeof(Task)) || Array.Exists(deed.GetParameters(), it => it.ParameterType.IsAssignableTo(typeof(Delegate)));
                if (isRequest == isAnswered && (isRequest || !_questions.Any(start => deed.Name.StartsWith(start, StringComparison.Ordinal)))) yield return ($"{feature}.{deed.Name}", tell => Do(progression, deed, tell));
            }
    }

    private void Do(object progression, MethodInfo deed, Action<string> tell)
    {
        // What is there may have changed since.
        Examples examples = new(P, Player.Data);
        // A callback parameter gets a listener that tells its arguments, any other gets the choice
        // of Choose, and failing that the candidates of Examples. Only the first candidate is used
        // below, so the order within those lists decides what a deed is done with.
        var arguments = Array.ConvertAll(deed.GetParameters(), it => it.ParameterType.IsAssignableTo(typeof(Delegate)) ? [Listen(it.ParameterType, tell)] : Choose(it) is { } chosen ? [chosen] : examples.Find(it));
        if (Array.Exists(arguments, it => it.Count == 0))
        {
            tell("nothing");
            return;
        }
        try
        {
            var result = deed.Invoke(progression, [.. arguments.Select(it => it[0])]);
            // This must come before the task is looked at, so that work which ends while the
            // services settle still counts as completed.
            Player.Services.Settle();
            // Result is read only after success: on a running task it would block, and on a failed
            // one it would throw. Both are told as "nothing yet". A deed that returns null or void
            // tells nothing here, though its callbacks may.
            if (result is Task task) tell(task.GetType().GetProperty("Result") is { } own && task.IsCompletedSuccessfully ? Name(own.GetValue(task)) : "nothing yet");
            else if (result != null) tell(Name(result));
        }
        catch (TargetInvocationException e)
        {
            tell(e.InnerException!.GetType().Name);
        }
    }

    /// <summary>Whatever the progressions tell the pages that wait for it.</summary>
    public void ListenTo(Action<string> tell)
    {
        foreach (var (feature, progression, type) in FindFeatures())
            foreach (var part in type.GetInterfaces().Prepend(type))
            {
                // Each call adds further handlers, so a second call on the same progressions would
                // tell their events twice. Trim removes the space that is left when an event has
                // no arguments.
                foreach (var it in part.GetEvents()) it.AddEventHandler(progression, Listen(it.EventHandlerType!, text => tell($"{feature}.{it.Name} {text}".Trim())));
                foreach (var it in part.GetMethods().Where(it => it.Name.EndsWith("Listener", StringComparison.Ordinal) && !Leaving().IsMatch(it.Name)))
                {
                    // DispatchProxy makes a class that derives from Fake and implements the
                    // listener interface, which is why the cast in the next step works. Calls on
                    // any method of that interface arrive at Called.
                    var listener = DispatchProxy.Create(it.GetParameters()[0].ParameterType, typeof(Fake));
                    ((Fake)listener).Called = (told, with) => tell($"{feature}.{told} {string.Join(", ", with.Select(it => Name(it)))}".Trim());
                    // Further parameters get null, which reflection turns into the default value
                    // for value types.
                    it.Invoke(progression, [listener, .. it.GetParameters().Skip(1).Select(_ => (object?)null)]);
                }
            }
    }

    /// <returns>Tells its arguments.</returns>
    private Delegate Listen(Type type, Action<string> tell)
    {
        // The handler must have exactly the type that is asked for, so it is compiled from an
        // expression. Its arguments are boxed into one array for hear: an Action<int, string>
        // called with 3 and gold tells "3, gold". A delegate with a result returns the default of
        // its type, such as false for bool.
        var call = type.GetMethod("Invoke")!;
        var given = Array.ConvertAll(call.GetParameters(), it => Expression.Parameter(it.ParameterType));
        Action<object?[]> hear = all => tell(string.Join(", ", all.Select(it => Name(it))));
        Expression body = Expression.Invoke(Expression.Constant(hear), Expression.NewArrayInit(typeof(object), given.Select(it => Expression.Convert(it, typeof(object)))));
        return Expression.Lambda(type, call.ReturnType == typeof(void) ? body : Expression.Block(body, Expression.Default(call.ReturnType)), given).Compile();
    }

    /// <summary>They answer for themselves.</summary>
    private IEnumerable<(string, object, IEnumerable<MethodInfo>)> FindOthers()
    {
        var campaign = P.campaignProgressions.GetFunnelCampaign();
        yield return ("campaign", campaign, ListQuestions(typeof(ICampaignProgression)));
        var models = P.UnitProgression.GetUnlockedUnits().OrderBy(it => it.Id, StringComparer.Ordinal).Take(MostExamples).Select(it => ($"hero {it.Id}", (object)it, typeof(IUnitModel)))
            .Concat(P.itemProgression.GetAllInventoryItems().Take(MostExamples).Select(it => ($"item {it.ConfigId.GetStringValue()}", (object)it, typeof(IItemModel))))
            .Concat(P.AchievementProgression.GetAllAchievements().Take(MostExamples).Select(it => ($"achievement {it.Id.GetStringValue()}", (object)it, typeof(IAchievementModel))));
        // Unlike ListQuestions this does not look at how names begin, so property getters and any
        // other method without parameters that returns something are asked.
        foreach (var (name, model, kind) in models)
            yield return (name, model, kind.GetInterfaces().Prepend(kind).SelectMany(it => it.GetMethods()).Where(it => !it.IsGenericMethod && it.ReturnType != typeof(void) && it.GetParameters().Length == 0).OrderBy(it => it.Name, StringComparer.Ordinal));
    }

    private string Name(object? it, int depth = 0)
    {
        // The order matters: a string is also an IEnumerable, and DateTime and TimeSpan are also
        // IFormattable, so they have to come first. Enums arrive at IFormattable and give their
        // names, while bool does not implement it and needs its own case.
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
                // The count comes before the first four parts, so 5 to 9 gives "5 5,6,7,8".
                // Collections nested two levels deep give their count only, which keeps answers
                // short and ends the recursion.
                return depth > 1 ? $"{all.Count}" : $"{all.Count}{(all.Count > 0 ? " " : "")}{string.Join(",", all.Take(MostOfList).Select(part => Name(part, depth + 1)))}";
        }
        var type = it.GetType();
        if (type.Name.StartsWith("FetchResult", StringComparison.Ordinal)) return Name(type.GetProperty("Error")!.GetValue(it) ?? type.GetProperty("Data")!.GetValue(it), depth);
        if (type.IsGenericType && type.Name.StartsWith("KeyValuePair", StringComparison.Ordinal)) return $"{Name(type.GetProperty("Key")!.GetValue(it), depth + 1)}={Name(type.GetProperty("Value")!.GetValue(it), depth + 1)}";
        // An id names an object better than its contents and stays short, so it is preferred to
        // ToString and to the fields.
        if (type.GetProperty("Id") is { } own && own.PropertyType is var kind && (kind == typeof(string) || kind.IsAssignableTo(typeof(IStringConvertible)))) return Name(own.GetValue(it), depth + 1);
        if (type.GetMethod("ToString", [])!.DeclaringType is { } teller && teller != typeof(object) && teller != typeof(ValueType) && $"{it}" is var told && !told.Contains("Kaln", StringComparison.Ordinal)) return Clean(told);
        if (depth > 1) return type.Name;
        // Fields that hold nothing are left out: gold 5 and locked False give "gold 5".
        var parts = type.GetFields(BindingFlags.Instance | BindingFlags.Public).Select(field => (field.Name, Value: Name(field.GetValue(it), depth + 1))).Where(part => !IsNothing(part.Value)).Select(part => $"{part.Name} {part.Value}").ToList();
        return parts.Count > 0 ? string.Join(", ", parts) : type.Name;
    }

    /// <summary>Of what is cut off a few letters are left, which tell that it has changed.</summary>
    public static string Cut(string text, int longest) => text.Length > longest ? $"{text[..longest]}… {Digest(text)}" : text;
    /// <summary>
    /// Four characters hint at a change but do not identify a text, as different texts may share
    /// them. With them, a text of 91 letters cut at 90 comes to 96.
    /// </summary>
    public static string Digest(string text) => Md5.CreateMd5(text)[..4];

    /// <summary>
    /// It compares the written answer, so an empty collection, which Name writes as "0", counts as
    /// nothing too.
    /// </summary>
    public static bool IsNothing(string answer) => answer is "none" or "False" or "0" or "";

    /// <summary>Of each kind a few whom the player knows.</summary>
    private sealed class Examples
    {
        /// <summary>
        /// Keyed by the exact parameter type. The values given here come first, and int already has
        /// its three, so Add would put in no more.
        /// </summary>
        private readonly Dictionary<Type, List<object?>> _byType = new() { [typeof(bool)] = [false, true], [typeof(int)] = [0, 1, 2], [typeof(Level)] = [new Level(2), new Level(9)],
            [typeof(CampaignEventBattleLocation)] = [new CampaignEventBattleLocation(CampaignEventDifficultyMode.Standard, 1), new CampaignEventBattleLocation(CampaignEventDifficultyMode.Extremis, 2)],
            [typeof(TierIndex)] = [new TierIndex(0)], [typeof(SetIndex)] = [new SetIndex(0)], [typeof(EncounterIndex)] = [new EncounterIndex(0), new EncounterIndex(1)],
        };
        private readonly Dictionary<string, List<object?>> _byName;

        /// <summary>Hardly any deed changes them, and to read them takes longer than the deed.</summary>
        private static (string Text, JToken Events) _last = ("", new JObject());

        private static JToken Read(string text)
        {
            if (_last.Text != text) _last = (text, JToken.Parse(text));
            return _last.Events;
        }

        public Examples(UserProgression player, UserProgressionData data)
        {
            // The player needs at least one unlocked hero, one hero still locked and one upgrade;
            // otherwise the indexers or First below throw.
            var heroes = player.UnitProgression.GetUnlockedUnitIds().Order(StringComparer.Ordinal).ToList();
            var events = Read(SavedDataJson.Serialize(data.liveEvents));
            var upgrades = player.UpgradeProgression.GetUpgrades().Select(it => it.Id).Order(StringComparer.Ordinal).ToList();
            // Names say more than types, as most of these ids are plain strings. Heroes are the
            // first and last unlocked, one still locked, and those that events offer, so that
            // questions meet each state. The first entry is also the one that deeds use.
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
            // All events are wanted here, not just three, so the list is set before Collect, whose
            // Add leaves a list of three or more as it is.
            _byType[typeof(LiveEventId)] = [.. data.liveEvents.GetLiveEvents().Select(it => (object)it.liveEventId)];
            Collect(data, 0);
            foreach (var item in player.itemProgression.GetAllInventoryItems().Take(MostExamples)) Add(typeof(IItemModel), item);
            foreach (var product in player.productsProgression.GetPurchasableProducts().GetProducts().OfType<OfferProduct>().Take(MostExamples)) Add(typeof(OfferProduct), product);

            // Searches the events' JSON at any depth for properties of that name.
            IEnumerable<string> Of(string name) => events.SelectTokens($"$..{name}").Select(it => $"{it}").Distinct().Take(MostExamples);
        }

        public List<object?> Find(ParameterInfo parameter)
        {
            var type = Nullable.GetUnderlyingType(parameter.ParameterType) ?? parameter.ParameterType;
            // A list is used only if its values have the parameter's type, with null fitting any.
            // An empty list passes this test as well, so without merchants a question about a
            // merchantId is skipped.
            if (_byName.TryGetValue(parameter.Name!, out var named) && named.TrueForAll(it => it == null || it.GetType() == type)) return named;
            if (parameter.IsOut) return [null];
            if (_byType.TryGetValue(type, out var all)) return all;
            // The first value is left out, so an enum with a single value gives no example.
            if (type.IsEnum) return [.. Enum.GetValues(type).Cast<object>().Skip(1).Take(MostExamples)];
            // A parameter that accepts null gets it; for any other the empty list tells the caller
            // to skip the method.
            return new NullabilityInfoContext().Create(parameter).WriteState == NullabilityState.Nullable ? [null] : [];
        }

        private void Add(Type type, object it)
        {
            if (!_byType.TryGetValue(type, out var all)) _byType[type] = all = [];
            if (all.Count < MostExamples && !all.Contains(it)) all.Add(it);
        }

        private void Collect(object? it, int depth)
        {
            // The limit on depth also ends the walk where objects refer to each other in a circle.
            if (it is null or string or Delegate || depth > 8 || it.GetType().IsPrimitive || it.GetType().IsEnum) return;
            if (it is IStringConvertible id)
            {
                if (!string.IsNullOrEmpty(id.GetStringValue())) Add(it.GetType(), it);
            }
            else if (it is IDictionary pairs)
            {
                // Dictionaries need their own case before IEnumerable: their parts would be
                // KeyValuePair, which is outside the Kaln namespaces, so neither keys nor values
                // would be reached.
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
                // Private fields are included because automatic properties keep their values
                // there.
                foreach (var field in it.GetType().GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic)) Collect(field.GetValue(it), depth + 1);
            }
        }
    }

    /// <summary>
    /// Ids and times differ from run to run, so ids become "ID" and times their distance from now.
    /// The times found here are in UTC, so the now delegate has to give UTC as well.
    /// </summary>
    public string Clean(string text) => Times().Replace(Ids().Replace(text.Replace("\"", "", StringComparison.Ordinal), "ID"), 
        it => Tell(it.Groups["ms"] is { Success: true, Value: var ms } ? long.Parse(ms, CultureInfo.InvariantCulture).ToDateTimeUtcFromUnixMs() : DateTime.Parse(it.Value, CultureInfo.InvariantCulture, DateTimeStyles.AdjustToUniversal)));
    /// <summary>
    /// Ninety minutes ahead gives "+1.5 h", and two minutes either way rounds to zero and gives "0
    /// h". Beyond 100,000 hours, about eleven years, a time such as DateTime.MaxValue stands for
    /// "never".
    /// </summary>
    private string Tell(DateTime time) => (time - now()).TotalHours is var hours && Math.Abs(hours) > 100_000 ? "never" : $"{hours:+0.0;-0.0;0} h";

    /// <summary>Developers, and those who take care of the progressions.</summary>
    [GeneratedRegex("^(Cheat|Debug|Init|Update|PostUpdate|Reset$|ResetUser|Fake|Hack|SetStartState|InvokeOn|Handle|On[A-Z]|Add.*Listener|Remove.*Listener|Register|Deregister|Unregister|Set.*Listener|Dispose|Equals|ToString)", RegexOptions.IgnoreCase)] private static partial Regex ForOthers();
    /// <summary>
    /// ListenTo must not call these, since its listener has never been added.
    /// </summary>
    [GeneratedRegex("^(Remove|Deregister|Unregister)")] private static partial Regex Leaving();
    /// <summary>
    /// Matches GUIDs in lower case, 8 digits and 28 further characters with the dashes, or runs of
    /// at least 19 decimal digits.
    /// </summary>
    [GeneratedRegex(@"[0-9a-f]{8}-[0-9a-f-]{27}|\d{19,}")] public static partial Regex Ids();
    /// <summary>
    /// The ms group tells Clean which form was found: Unix milliseconds, if exactly 13 digits stand
    /// alone, or else an ISO time that ends in Z.
    /// </summary>
    [GeneratedRegex(@"\b(?<ms>\d{13})\b|\d{4}-\d\d-\d\dT[\d:.]+Z")] private static partial Regex Times();
}
