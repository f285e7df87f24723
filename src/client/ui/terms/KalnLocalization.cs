using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>The terms of all texts, grouped by feature. Methods return a term or its translated text, or fill a label, which then follows the language.</summary>
public static partial class KalnLocalization
{
    internal const string NotLocalized = "Abilities/NotLocalized";
    private const int MostListEntries = 6;

    private static readonly TextComposition.GetTranslationFunction _translation = GetTranslatedString;

    // Each thread has its own fields: games that are shown side by side run on one thread each and have different players.
    [field: ThreadStatic] private static IUnitProgression? _unitProgression { get => field ?? Globals.Get()?.unitProgression; set; }
    [ThreadStatic] private static ILootProgression? _lootProgression;
    [ThreadStatic] private static IFeatureUnlocker? _featureUnlocker;
    [ThreadStatic] private static ITieredRewardLiveEventModulesHandler? _tieredRewardLiveEventModulesHandler;
    [ThreadStatic] private static IPlayerProgression? _playerProgression;

    /// <summary>Sets the progressions. Has to be called again when they are replaced.</summary>
    /// <param name="localizationManagers">Objects that provide parameters for all labels. The first one that knows a parameter is used.</param>
    public static void Init(
        IUnitProgression unitProgression, IPlayerProgression playerProgression, ILootProgression lootProgression, IFeatureUnlocker featureUnlocker,
        ITieredRewardLiveEventModulesHandler tieredRewardLiveEventModulesHandler, List<ITermParameters>? localizationManagers)
    {
        (_unitProgression, _playerProgression, _lootProgression) = (unitProgression, playerProgression, lootProgression);
        (_featureUnlocker, _tieredRewardLiveEventModulesHandler) = (featureUnlocker, tieredRewardLiveEventModulesHandler);
        if (!Terms.Providers.Exists(it => it is GlobalLocalizationParameterManager)) Terms.Providers.Add(new GlobalLocalizationParameterManager());
        foreach (var manager in localizationManagers ?? [])
            if (!Terms.Providers.Contains(manager)) Terms.Providers.Add(manager);
    }

    /// <summary>Sets the progressions of a player, with everything that provides parameters for them.</summary>
    public static void Init(UserProgression progression, IGameConfigData gameConfigData)
    {
        // The providers of the previous player are removed, as they would be asked first.
        Terms.Providers.RemoveAll(it => it is ILocalizationParameterManager);
        Init(progression.UnitProgression, progression.playerProgression, progression.LootProgression, progression.FeatureUnlocker, progression.TieredRewardLiveEventModulesHandler,
            [
                new CampaignEventLocalizationParameterManager(progression.CampaignEventProgression),
                new HeroReleaseEventLocalizationParameterManager(progression.HeroReleaseEventProgression),
                new LegendaryEventLocalizationParameterManager(progression.LegendaryEventProgression),
                new SeasonalEventEventLocalizationParameterManager(progression.SeasonalEventProgression),
                new BattleLocalizationParameterManager(gameConfigData),
                new UnitLocalizationParameterManager(progression.UnitProgression),
            ]);
    }

    // Translated texts

    /// <summary>The translated text, without filling in the parameters that all texts share.</summary>
    public static string? Translate(string? term) => term is not null && Terms.TryGet(term, out var text) ? text : null;

    /// <summary>The translated text with the parameters that all texts share.</summary>
    public static string? GetTranslatedString(string? term) => term is not null && Terms.TryGet(term, out var text, globals: true) ? text : null;

    /// <summary>The translated text with its parameters, in the plural form that fits their numbers. The term itself can contain parameters, too.</summary>
    public static string? GetTranslatedString(string? term, IStringReplaceParameters? parameters)
    {
        if (string.IsNullOrEmpty(term)) return "";
        var key = TextComposition.ReplaceAllParameters(term, parameters)!;
        if (key.StartsWith("term:", StringComparison.Ordinal)) key = key["term:".Length..];
        return TextComposition.ReplaceAllParameters(GetTranslatedString(GetTermWithPluralSpecialization(key, parameters)), parameters);
    }

    public static string? Get(string Term) => Get(Term, FixForRTL: false, maxLineLengthForRTL: 0);

    /// <summary>The parameters for languages that are written from right to left have no effect, as the game has none.</summary>
    [SuppressMessage("Style", "IDE0060", Justification = "No language here runs from right to left.")]
    public static string? Get(string Term, bool FixForRTL, int maxLineLengthForRTL) => Translate(Term);

    public static bool HasTranslation(string? term) => !string.IsNullOrEmpty(term) && Translate(term) is not null;

    /// <summary>Whether a term has a translation. One that begins with "_" is only a placeholder.</summary>
    public static bool HasValidTranslation(string? term) => !string.IsNullOrEmpty(term) && Translate(term) is { } text && !text.StartsWith('_');

    /// <summary>The plural form for an amount. Texts only distinguish one and other amounts.</summary>
    public static PluralKind GetSupportedPluralType(int amount) => Terms.Plural(Terms.Language, amount) == PluralKind.One ? PluralKind.One : PluralKind.Other;

    /// <summary>The ending of terms with a singular and a plural form.</summary>
    internal static string NameOf(PluralKind pluralType) => pluralType == PluralKind.Other ? "Plural" : $"{pluralType}";

    /// <summary>The term for a certain amount, if there is one: "X-AMOUNT1" replaces X when AMOUNT is 1.</summary>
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

    // Parameters in translated texts

    /// <summary>Fills in "{0}", "{1}" and so on. If the parameters don't fit, the text is unchanged.</summary>
    public static string? Replace(string? localizedText, params object[] replacements) => ReplaceWithErrorDefault(localizedText, localizedText, replacements);

    public static string? ReplaceWithErrorDefault(string? localizedText, string? onError, params object[] replacements)
    {
        try { return localizedText is null ? onError : string.Format(Numbers.Format, localizedText, replacements); }
        catch (FormatException) { return onError; }
    }

    public static string ReplaceParamInString(string text, string param, string? replacement) => text.Replace($"{{[{param}]}}", replacement, StringComparison.Ordinal);

    public static string GetCompositeText(string? text, IStringReplaceParameters? parameters = null) => TextComposition.GetCompositeText(text, parameters, _translation);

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

    /// <summary>Copies the parameters to a label, except for numbers.</summary>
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

    /// <summary>Fills a label. With it, popups can be given texts with parameters.</summary>
    public delegate void LocalizeCallback(Localize label);

    /// <summary>Sets the values of an ability at its level. The caller sets the term afterwards.</summary>
    /// <param name="variableValueOverride">A text that replaces the value of each variable; null to use the values.</param>
    public static void SetAbilityParameters(
        Localize label, string abilityId, StatefulAbilityConfiguration? abilityConfig, string? ownerUnitId = null, string? variableValueOverride = null)
    {
        if (abilityConfig is null) return;
        if (ownerUnitId != null) label.SetParameter("UnitName", Units.UnitNameTerm(ownerUnitId));
        var variables = abilityConfig.GetAllVariablesForLevel();
        foreach (var (variable, values) in variables)
        {
            if (values is null) KalnLogger.LogErrorDependingOnPlatform($"Ability {abilityId}: Variable {variable} has no entry for level {abilityConfig.AbilityState.Level}");
            else if (values.Count == 1) SetAbilityParameter(label, variable, values[0], variableValueOverride);
            else
                for (var i = 0; i < values.Count; i++) label.SetParameter($"{variable}[{i}]", variableValueOverride ?? $"{values[i]}");
        }
        DictionaryPool<AbilityVariableType, List<int>?>.Release(variables);
        foreach (var (constant, value) in abilityConfig.Constants ?? []) SetAbilityParameter(label, constant, value);
        foreach (var loot in abilityConfig.PossibleLoot ?? [])
            if (loot.Reward?.IsGoldReward() == true)
                label.SetParameter(nameof(AbilityVariableType.goldMin), $"{loot.MinAmount}").SetParameter(nameof(AbilityVariableType.goldMax), $"{loot.MaxAmount}");
    }

    public static void SetAbilityParameter(Localize label, AbilityVariableType variableType, int value, string? overrideValue = null) =>
        SetAll(label, $"{variableType}", overrideValue ?? $"{value}");
    public static void SetAbilityParameter(Localize label, AbilityConstantType constantType, string value) => SetAll(label, $"{constantType}", value);

    /// <summary>The names under which texts may use a parameter: also with "damage" for "dmg" and "Percent" for "Pct".</summary>
    public static HashSet<string> GetPossibleKeysForAbilityParameter(string originalKey) =>
        [originalKey, originalKey.Replace("dmg", "damage", StringComparison.Ordinal), originalKey.Replace("Pct", "Percent", StringComparison.Ordinal)];

    /// <summary>Sets values that were measured during a battle. They replace those of the ability's level.</summary>
    public static void SetAbilityRealtimeDataParameters(Localize label, Dictionary<AbilityParam, int>? abilityRealtimeData)
    {
        foreach (var (key, value) in abilityRealtimeData ?? [])
            if ((key.VariableType?.ToString() ?? key.ConstantType?.ToString() ?? key.LocaParamType?.ToString()) is { } name) label.SetParameter(name, $"{value}");
    }

    private static void SetAll(Localize label, string name, string value)
    {
        foreach (var key in GetPossibleKeysForAbilityParameter(name)) label.SetParameter(key, value);
    }

    /// <summary>Writes a remaining time as minutes and seconds, or in words from an hour on.</summary>
    public static string Time_DaysOrHoursOrMinutesOrSecondsFormat(TimeSpan timeSpan) =>
        timeSpan.TotalHours >= 1 ? TimeStringUtil.GetPrimaryTimeLeft(timeSpan) : $"{timeSpan.Minutes}:{timeSpan.Seconds:00}";

    /// <summary>The target of an objective as a parameter for its texts; null for objectives without one.</summary>
    /// <exception cref="ArgumentException">It names no trait, damage type or number.</exception>
    private static (string Name, object? Value)? GetTarget(BattleObjective objective) => objective.ObjectiveType switch
    {
        BattleObjectiveType.Trait or BattleObjectiveType.NotTrait => ("TRAIT_NAME", Traits.TraitNameTerm(Enum.Parse<UnitTrait>(objective.ObjectiveTarget ?? ""))),
        BattleObjectiveType.Faction or BattleObjectiveType.NotFaction => ("FACTION_NAME", Units.StylizedFactionNameTerm(objective.ObjectiveTarget ?? "")),
        BattleObjectiveType.DamageType or BattleObjectiveType.NotDamageType => ("DAMAGE_TYPE", Units.WeaponDamageProfileRawNameTerm(Enum.Parse<DamageProfileType>(objective.ObjectiveTarget ?? ""))),
        BattleObjectiveType.MinHits or BattleObjectiveType.MaxHits =>
            ("HITS", int.TryParse(objective.ObjectiveTarget, NumberStyles.Integer, CultureInfo.InvariantCulture, out var hits) ? hits : throw new ArgumentException($"'{objective.ObjectiveTarget}' is no number of hits")),
        _ => null,
    };

    /// <summary>Shows the text of an objective. If the term does not exist the label is unchanged.</summary>
    private static void ShowObjective(Localize label, string term, BattleObjective objective, string asterisk = "")
    {
        label.SetParameter("AMOUNT", $"{objective.Score}");
        label.SetParameter("ASTERISK", asterisk);
        if (GetTarget(objective) is { } target) label.SetParameter(target.Name, Convert.ToString(target.Value, CultureInfo.InvariantCulture));
        if (Terms.Has(term)) label.Show(term);
    }

    /// <summary>The part of terms that tells whether a source of rewards is past, present or future.</summary>
    private static string SourceName(AvatarRewardSourceStatus status) => status switch
    {
        AvatarRewardSourceStatus.Past => "previous", AvatarRewardSourceStatus.Future => "upcoming", _ => "active",
    };

    /// <summary>Writes a text in the colour of the player's own guild.</summary>
    public static void GetStyleText_Guild(Localize label, string text) => label.Show("S/StyledText_Guild", ("TEXT", text));

    public static void GetStyleText_Enemy(Localize label, string text) => label.Show("S/StyledText_Enemy", ("TEXT", text));
}

/// <summary>Prepares text that a player has typed, so that it can be used within other texts.</summary>
public static class PlayerText
{
    /// <summary>Adds characters that labels ignore, which keep the text from being read as a mark, a parameter or a term.</summary>
    public static string Of(string? text) => "\r" + text?.Replace("<", "<\r", StringComparison.Ordinal).Replace("{", "{\r", StringComparison.Ordinal).Replace("[", "[\r", StringComparison.Ordinal);
}
