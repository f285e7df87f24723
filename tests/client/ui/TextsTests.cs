/*
 * Checks the game's localized texts in two ways. One test walks by reflection through the
 * operations nested in KalnLocalization, lets Possible propose arguments for each parameter and
 * has Try call the operation, until one call goes well. Faults are gathered, so that one run names
 * all the operations that failed. The other test compares where the links of English and German
 * texts lead. Terms is shared state: it has to be started with a language before an operation is
 * called, and Try makes it forget earlier misses before each call.
 */
using System.Reflection;
using System.Text.RegularExpressions;
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient.Tests;

public sealed partial class TextsTests
{
    /// <summary>What may stand in the name of a text: ids of the content, a few of each kind.</summary>
    private static readonly object[] _ids =
    [
        "sarmaAlmoric", "Sarmanites", "Dominion", "StandVigil", "campaign1", "gold", "Copper", "upgHpC001", "itemCritC", "Rare", "daily", "deep", "xpBookCommon", "gate", "hunt", "causeway", "Europe",
        "CodeEntered", "quest", "spring", "armour", "frameBlue", "summoningPortal1", "MurderOfCrows", "Poisoned", "upg", "passWin_name", "offerHeroShards", "offer_gemsSubscription_001", "game", "campaign",
        "Standard", "Black", "campaignEvent", "description", "aurvaTessick", "ScoreBlocks_description", "",
    ];

    /// <summary>What a parameter stands for, where there are several.</summary>
    private static readonly (string Name, object Id)[] _meanings =
        [("faction", "Sarmanites"), ("ability", "StandVigil"), ("campaign", "campaign1"), ("alliance", "Dominion"), ("league", "Copper"), ("keyAddition", ""), ("unit", "sarmaAlmoric"), ("hero", "sarmaAlmoric"), ("theme", "campaignEvent"), ("resource", "gold")];

    [Theory, InlineData("en"), InlineData("de")]
    public void EachOperationFindsItsText(string language)
    {
        using World world = new(new(540, 960));
        Terms.Start(ContentTexts.Read(System.IO.Path.GetDirectoryName(ContentFolder.Of("game"))!, language));
        KalnHomePage page = new();
        page.Begin(page.StateNames.First());
        var player = page.Player.Progression;
        // The first value of each type counts most, as it stands in for a parameter while another
        // one is varied. An int is 2 in most calls, while 0, 1 and 18 come up only when it is that
        // parameter's turn.
        Dictionary<Type, object[]> values = new()
        {
            [typeof(string)] = _ids, [typeof(int)] = [2, 0, 1, 18], [typeof(long)] = [2L], [typeof(double)] = [0.25], [typeof(float)] = [0.25f], [typeof(bool)] = [true, false], [typeof(Level)] = [new Level(5)],
            [typeof(TimeSpan)] = [TimeSpan.FromHours(30)], [typeof(UserProgression)] = [player], [typeof(IUnitModel)] = [player.UnitProgression.GetUnlockedUnits()[0]],
            [typeof(IUnitProgression)] = [player.UnitProgression], [typeof(StringReplaceParameters)] = [new StringReplaceParameters()],
        };
        List<string> without = [];
        foreach (var operation in typeof(KalnLocalization).GetNestedTypes().SelectMany(Operations))
        {
            var parameters = operation.GetParameters();
            var possible = parameters.Select(it => Possible(it, values)).ToArray();
            // What needs a battle's or a server's record is read on the pages.
            if (possible.Any(it => it.Length == 0)) continue;
            // Null means that a call went well and ends both loops, so the start has to be
            // something else. One good combination is enough for an operation; if none is good,
            // the fault of the last one is reported.
            string? fault = "";
            var parts = Math.Max(1, parameters.Length);
            // One parameter varies at a time, which keeps the calls to a sum instead of a product:
            // lists of 3 and 4 values make at most 7 calls, not 12. An operation without
            // parameters is still called once, with an empty list.
            for (var i = 0; i < parts && fault != null; i++)
                for (var j = 0; j < (parameters.Length == 0 ? 1 : possible[i].Length) && fault != null; j++) fault = Try(operation, [.. possible.Select((it, k) => it[k == i ? j : 0])]);
            if (fault != null) without.Add($"{operation.DeclaringType!.Name}.{operation.Name}: {fault}");
        }
        Assert.True(without.Count == 0, string.Join("\n", without));
    }

    /// <summary>Poison in the blood is another thing than poison on the ground.</summary>
    [Fact]
    public void NoWordLeadsToAnotherExplanationInAnotherLanguage()
    {
        var folder = System.IO.Path.GetDirectoryName(ContentFolder.Of("game"))!;
        TermTable english = ContentTexts.Read(folder, "en"), german = ContentTexts.Read(folder, "de");
        // A text is reported only if each language has a link that the other lacks. English a, b
        // against German a passes, a against b does not. A text that is missing in German counts
        // as one without links and passes too.
        Assert.Empty(
            from text in english.Texts
            let links = Links(text.Value)
            let others = Links(german.Texts.GetValueOrDefault(text.Key, ""))
            where links.Except(others).Any() && others.Except(links).Any()
            select text.Key);

        static List<string> Links(string text) => [.. Link().Matches(text).Select(link => link.Groups[1].Value)];
    }

    [GeneratedRegex("<link=([^>]+)>")]
    private static partial Regex Link();

    /// <summary>
    /// An empty result means that no argument can be made, and the test then leaves out the whole
    /// operation. The order of the checks matters: a parameter's name is looked at before the
    /// general list for strings.
    /// </summary>
    private static object?[] Possible(ParameterInfo parameter, Dictionary<Type, object[]> values)
    {
        var type = Nullable.GetUnderlyingType(parameter.ParameterType) ?? parameter.ParameterType;
        // Null only holds the place here; Try puts a real component there for each call.
        if (type == typeof(Localize)) return [null];
        // The first entry of the table whose name occurs in the parameter's name wins, in upper or
        // lower case. Its id goes to the front, so it is also what stands there while others vary.
        // Where nothing matches, Array.Find gives a tuple whose Name is null, hence the check.
        if (type == typeof(string) && Array.Find(_meanings, it => parameter.Name!.Contains(it.Name, StringComparison.OrdinalIgnoreCase)) is { Name: not null } meaning) return [meaning.Id, .. _ids];
        if (values.TryGetValue(type, out var known)) return known;
        if (type.IsEnum) return [.. Enum.GetValues(type).Cast<object>()];
        return new NullabilityInfoContext().Create(parameter).WriteState == NullabilityState.Nullable ? [null] : [];
    }

    /// <returns>What is wrong, if anything is.</returns>
    private static string? Try(MethodInfo operation, object?[] arguments)
    {
        var parameters = operation.GetParameters();
        // False as soon as null was handed over for anything but a Localize; gaps in the text are
        // then no fault.
        var isWhole = !parameters.Where((it, i) => arguments[i] == null && it.ParameterType != typeof(Localize)).Any();
        for (var i = 0; i < arguments.Length; i++)
            if (parameters[i].ParameterType == typeof(Localize)) arguments[i] = new SceneObject("Line", typeof(TextLabel), typeof(Localize)).Get<Localize>();
        Terms.Forget();
        object? result;
        try { result = operation.Invoke(null, arguments); }
        catch (TargetInvocationException e) { return e.InnerException!.Message; }
        // A returned string that looks like a key, with a slash and no space, has to be known to
        // Terms. Other strings count as finished words.
        if (result is string { Length: > 0 } term && char.IsLetter(term[0]) && term.Contains('/') && !term.Contains(' ') && !Terms.Has(term)) return term;
        // Operations that return void give null as well, so the return type is asked first.
        if (operation.ReturnType == typeof(string) && result == null) return "nothing";
        var labels = arguments.OfType<Localize>().ToList();
        // Whoever hands over nothing gets a text with gaps, and some gaps are filled while an event runs.
        var open = isWhole ? labels.Find(it => it.Label.Text.Replace("{[G_", "").Contains("{["))?.Label.Text : null;
        foreach (var label in labels) EngineObject.DestroyNow(label.SceneObject);
        return Terms.Missed.FirstOrDefault() ?? open;
    }

    /// <summary>
    /// Goes down into nested types of any depth. What is left out at one level concerns only that
    /// type's own methods; its nested types are still visited.
    /// </summary>
    private static IEnumerable<MethodInfo> Operations(Type type) => type.GetMethods(BindingFlags.Public | BindingFlags.Static | BindingFlags.DeclaredOnly)
        // What an ability does right now is mostly told by words that all abilities share.
        .Where(it => type != typeof(KalnLocalization.Languages) && !typeof(Delegate).IsAssignableFrom(type) && !it.IsSpecialName && !it.IsGenericMethod && !it.Name.StartsWith("RealtimeDataDescription"))
        .Concat(type.GetNestedTypes().SelectMany(Operations));
}
