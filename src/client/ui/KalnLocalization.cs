using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>
/// The terms of all texts, one group a feature. Operations return a term, return its text in the player's language, or fill a label, which then follows
/// the language.
/// </summary>
public static partial class KalnLocalization
{
    internal const string NotLocalized = "Abilities/NotLocalized";
    private const int MostListEntries = 6;

    private static readonly TextComposition.GetTranslationFunction translation = GetTranslatedString;

    // Games side by side, one a thread, have a player each.
    [field: ThreadStatic] private static IUnitProgression? _unitProgression { get => field ?? Globals.Get()?.unitProgression; set; }
    [ThreadStatic] private static ILootProgression? _lootProgression;

    /// <summary>To be called again when the progressions are replaced.</summary>
    /// <param name="localizationManagers">Answer for parameters of all labels, the first one first.</param>
    public static void Init(IUnitProgression unitProgression, ILootProgression lootProgression, List<ITermParameters>? localizationManagers)
    {
        (_unitProgression, _lootProgression) = (unitProgression, lootProgression);
        if (!Terms.Providers.Exists(it => it is GlobalLocalizationParameterManager)) Terms.Providers.Add(new GlobalLocalizationParameterManager());
        foreach (var manager in localizationManagers ?? [])
            if (!Terms.Providers.Contains(manager)) Terms.Providers.Add(manager);
    }

    /// <summary>With the managers of everything that a player has.</summary>
    public static void Init(UserProgression progression, IGameConfigData gameConfigData)
    {
        // Those of another player would answer first.
        Terms.Providers.RemoveAll(it => it is ILocalizationParameterManager);
        Init(progression.UnitProgression, progression.LootProgression,
            [
                new CampaignEventLocalizationParameterManager(progression.CampaignEventProgression),
                new HeroReleaseEventLocalizationParameterManager(progression.HeroReleaseEventProgression),
                new LegendaryEventLocalizationParameterManager(progression.LegendaryEventProgression),
                new SeasonalEventEventLocalizationParameterManager(progression.SeasonalEventProgression),
                new BattleLocalizationParameterManager(gameConfigData),
                new UnitLocalizationParameterManager(progression.UnitProgression),
            ]);
    }

    // Translations

    /// <summary>Leaves the parameters that all labels share.</summary>
    public static string? Translate(string? term) => term is not null && Terms.TryGet(term, out var text) ? text : null;

    /// <summary>With the parameters that all labels share.</summary>
    public static string? GetTranslatedString(string? term) => term is not null && Terms.TryGet(term, out var text, globals: true) ? text : null;

    /// <summary>In the form that fits the numbers among the parameters. The term may hold parameters too.</summary>
    public static string? GetTranslatedString(string? term, IStringReplaceParameters? parameters)
    {
        if (string.IsNullOrEmpty(term)) return "";
        var key = TextComposition.ReplaceAllParameters(term, parameters)!;
        if (key.StartsWith("term:", StringComparison.Ordinal)) key = key["term:".Length..];
        return TextComposition.ReplaceAllParameters(GetTranslatedString(GetTermWithPluralSpecialization(key, parameters)), parameters);
    }

    public static string? Get(string Term) => Translate(Term);

    public static bool HasTranslation(string? term) => !string.IsNullOrEmpty(term) && Translate(term) is not null;

    /// <summary>A translation that begins with "_" is still to be written.</summary>
    public static bool HasValidTranslation(string? term) => !string.IsNullOrEmpty(term) && Translate(term) is { } text && !text.StartsWith('_');

    /// <summary>Texts have one form for one and another for all other amounts.</summary>
    public static PluralKind GetSupportedPluralType(int amount) => Terms.Plural(Terms.Language, amount) == PluralKind.One ? PluralKind.One : PluralKind.Other;

    /// <summary>The ending of terms that have such a pair.</summary>
    internal static string NameOf(PluralKind pluralType) => pluralType == PluralKind.Other ? "Plural" : $"{pluralType}";

    /// <summary>A term can have variants for single numbers: "X-AMOUNT1" is X for an AMOUNT of 1.</summary>
    public static string GetTermWithPluralSpecialization(string term, IStringReplaceParameters? parameters)
    {
        if (Get(term) is not { } text) return term;
        var endings = TextComposition.GetNumericParametersInString(text, parameters)
            .Select(name => parameters!.GetNumericParameterValue(name, out var value) ? $"-{name}{value}" : "").ToArray();
        string[] variants = endings switch
        {
            [var one] => [one],
            [var first, var second] => [first + second, second + first, first, second],
            _ => [],
        };
        return Array.Find(variants, ending => Get(term + ending) is not null) is { } found ? term + found : term;
    }

    // Finished texts

    /// <summary>Fills "{0}", "{1}" and so on. A text that this does not fit stays as it is.</summary>
    public static string? Replace(string? localizedText, params object[] replacements) => ReplaceWithErrorDefault(localizedText, localizedText, replacements);

    public static string? ReplaceWithErrorDefault(string? localizedText, string? onError, params object[] replacements)
    {
        try { return localizedText is null ? onError : string.Format(null, localizedText, replacements); }
        catch (FormatException) { return onError; }
    }

    public static string ReplaceParamInString(string text, string param, string? replacement) => text.Replace($"{{[{param}]}}", replacement, StringComparison.Ordinal);

    public static string GetCompositeText(string? text, IStringReplaceParameters? parameters = null) => TextComposition.GetCompositeText(text, parameters, translation);

    public static string ListWithAnd<T>(IReadOnlyList<T> entries, Func<T, string?> translateEntry) => List(nameof(ListWithAnd), entries, translateEntry);
    public static string ListWithAndOr<T>(IReadOnlyList<T> entries, Func<T, string?> translateEntry) => List(nameof(ListWithAndOr), entries, translateEntry);

    private static string List<T>(string name, IReadOnlyList<T> entries, Func<T, string?> translateEntry)
    {
        var count = entries.Count;
        if (count is < 1 or > MostListEntries)
        {
            QMLogger.LogWarning($"Too many list entries for {name}. Max supported is {MostListEntries}, got {count}");
            count = 1;
        }
        StringReplaceParameters parameters = new();
        for (var i = 0; i < entries.Count; i++) parameters.AddOrReplaceParameter($"ENTRY{i + 1}", translateEntry(entries[i]));
        return GetCompositeText(GetTranslatedString($"S/List_{name["List".Length..]}_{count}"), parameters);
    }

    // Labels

    public static void FixParametersNotBeingReplaced(Localize label) => label.AllowParameters = true;

    /// <summary>Numbers are left out.</summary>
    public static void ParametersToLocalize(StringReplaceParameters parameters, Localize label)
    {
        foreach (var (name, value) in parameters.stringParameters) label.SetParameter(name, value);
    }

    public static void TermToLocalize(string term, StringReplaceParameters parameters, Localize label)
    {
        ParametersToLocalize(parameters, label);
        label.Term = term;
    }

    public static void SetRawText(Localize label, string text) => label.SetRawText(text);
    public static void SetRawTextWithComposition(Localize label, string text, IStringReplaceParameters? parameters = null) => label.SetRawText(GetCompositeText(text, parameters));
}

/// <summary>What a player typed, to be shown among other texts as it was typed.</summary>
public static class PlayerText
{
    /// <summary>Labels leave out the returns. They keep the text from being read as mark-up, as a parameter or as a term.</summary>
    public static string Of(string? text) => "\r" + text?.Replace("<", "<\r", StringComparison.Ordinal).Replace("{", "{\r", StringComparison.Ordinal).Replace("[", "[\r", StringComparison.Ordinal);
}
