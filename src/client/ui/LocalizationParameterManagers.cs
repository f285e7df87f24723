/*
 * Answers the named parameters in localized texts, mostly with names of terms, from the current
 * event, the units or the battle's rules. An event manager keeps a static table of patterns; a
 * lookup finds the pattern, puts in the id of the campaign, faction or theme, and returns the
 * resulting term. The same tables also serve static methods, which either replace the names inside
 * an already translated text or hand the parameters for given ids to a label. Replacing inside a
 * text relies on the progression that a constructor stored for the current thread; without one the
 * text stays as it was.
 */
using System.Globalization;
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Gives the values of parameters that any text can use. Most values are terms, which the label then translates.</summary>
public interface ILocalizationParameterManager : ITermParameters
{
    /// <summary>
    /// Null means that the name is unknown here or that the data to fill it is missing at the
    /// moment.
    /// </summary>
    string? GetParameterValue(string parameter);
    /// <summary>
    /// Forwards the lookup, so a class that implements only GetParameterValue also serves callers
    /// that hold an ITermParameters.
    /// </summary>
    string? ITermParameters.Get(string name) => GetParameterValue(name);
}

/// <summary>Lets a text use any term as a parameter: the parameter has the term's name.</summary>
public sealed class GlobalLocalizationParameterManager : ITermParameters
{
    public string? Get(string name) => Terms.Has(name) ? name : null;
}

/// <summary>Patterns of terms in which the current event, faction or season is filled in.</summary>
internal sealed class TermPatterns
{
    /// <summary>
    /// Ordered, because Replace works through the names in the order in which they were added.
    /// </summary>
    private readonly OrderedDictionary<string, string> _patterns = [];

    /// <summary>
    /// Overwriting a name keeps its place in the order; a new name goes to the end.
    /// </summary>
    public string this[string name] { set => _patterns[name] = value; }

    /// <summary>Adds the parameters for a name in the singular and the plural, each with and without an icon.</summary>
    public TermPatterns AddNames(string parameter, string parameters, string term)
    {
        // Each pass adds two names. For "G_CE_EVENT_CURRENCIES" the second pass adds
        // "G_CE_EVENT_CURRENCIES_WITH_ICON" with the pattern
        // "Resources/TieredRewardPoints_[TIERED_REWARD_THEME]_Plural_WithIcon".
        foreach (var ending in (ReadOnlySpan<string>)["", "_WITH_ICON"])
        {
            var icon = ending == "" ? "" : "_WithIcon";
            (this[parameter + ending], this[parameters + ending]) = ($"{term}_One{icon}", $"{term}_Plural{icon}");
        }
        return this;
    }

    /// <summary>
    /// Without a term this only reserves the name. Set and Replace go through the names in the
    /// table, so a hero's name has to be there before the term of a unit is known and written over
    /// it.
    /// </summary>
    public TermPatterns Add(string name, string term = "")
    {
        this[name] = term;
        return this;
    }

    /// <summary>
    /// The fill function runs only for a known name, so an unknown one costs no query of the
    /// progression. Null can come from either: no such name, or a pattern that could not be filled.
    /// </summary>
    public string? Get(string parameter, Func<string, string?> fill) => _patterns.TryGetValue(parameter, out var pattern) ? fill(pattern) : null;

    /// <summary>
    /// Passes on every name of the table, also those for which fill returns null.
    /// </summary>
    public void Set(StringReplaceParameters parameters, Func<string, string?> fill)
    {
        foreach (var (name, pattern) in _patterns) parameters.AddOrReplaceParameter(name, fill(pattern));
    }

    /// <summary>
    /// Works on text that is already translated, so each term is translated here before it is put
    /// in. A name whose answer is null or empty stays in the text.
    /// </summary>
    public string? Replace(string? translation, Func<string, string?> answer)
    {
        if (translation is null) return null;
        // The text is searched again for each name, including what earlier names brought in. A
        // translation that itself contains a later name of the table is therefore filled in the
        // same pass.
        foreach (var name in _patterns.Keys)
            if (translation.Contains(name, StringComparison.Ordinal) && answer(name) is { Length: > 0 } term)
                translation = KalnLocalization.ReplaceParamInString(translation, name, KalnLocalization.Translate(term));
        return translation;
    }
}

public sealed class CampaignEventLocalizationParameterManager : ILocalizationParameterManager
{
    private static readonly TermPatterns _parameters = new TermPatterns().Add("G_CE_NAME", "CampaignEvents/Ce_Campaign_Title_[CAMPAIGN_EVENT_ID]")
        .AddNames("G_CE_EVENT_CURRENCY", "G_CE_EVENT_CURRENCIES", "Resources/TieredRewardPoints_[TIERED_REWARD_THEME]");

    /// <summary>
    /// Static, because the static methods need it without an instance, and separate for each
    /// thread. Other threads see null until they create a manager of their own.
    /// </summary>
    [ThreadStatic] private static ICampaignEventProgression? _campaignEventProgression;

    /// <summary>
    /// The manager created last on a thread decides the progression for all managers of this class
    /// on that thread.
    /// </summary>
    public CampaignEventLocalizationParameterManager(ICampaignEventProgression campaignEventProgression) => _campaignEventProgression = campaignEventProgression;

    public string? GetParameterValue(string parameter) => Answer(parameter);

    /// <summary>
    /// Changes the text only while the event has a visible component. GetParameterValue has no such
    /// check and answers whenever the ids are known.
    /// </summary>
    public static string? ReplaceParametersManually(string? translation) =>
        _campaignEventProgression?.GetVisibleLiveEventComponent(out _) == true ? _parameters.Replace(translation, Answer) : translation;

    /// <summary>
    /// Uses only the ids it is given and never the stored progression, so it also works for an
    /// event that is not the current one.
    /// </summary>
    public static void SetParametersManually(StringReplaceParameters parameters, string? eventCampaignId, string? tieredRewardTheme) =>
        _parameters.Set(parameters, pattern => Fill(pattern, eventCampaignId, tieredRewardTheme));

    public static void SetParametersManually(Localize text, string? eventCampaignId, string? tieredRewardTheme)
    {
        StringReplaceParameters parameters = new();
        SetParametersManually(parameters, eventCampaignId, tieredRewardTheme);
        KalnLocalization.ParametersToLocalize(parameters, text);
    }

    /// <summary>
    /// The ids are read anew at each lookup, so an answer follows a change of event without a new
    /// manager.
    /// </summary>
    private static string? Answer(string parameter) =>
        _parameters.Get(parameter, pattern => Fill(pattern, _campaignEventProgression?.GetEventCampaignId(), _campaignEventProgression?.TieredRewardTheme()));

    /// <summary>
    /// One id is enough: string.Replace with a null value removes the placeholder, and a title
    /// needs only the campaign. With neither id there is no term to name.
    /// </summary>
    private static string? Fill(string pattern, string? campaign, string? theme) => campaign is null && theme is null
        ? null
        : pattern.Replace("[CAMPAIGN_EVENT_ID]", campaign, StringComparison.Ordinal).Replace("[TIERED_REWARD_THEME]", theme, StringComparison.Ordinal);
}

/// <summary>The names of events that bring a hero. A running hero release comes before a legendary event.</summary>
internal sealed class HeroEventTerms(string shards, string name)
{
    private const string Hero = "G_HRE_HERO_NAME";

    private readonly TermPatterns _parameters = new TermPatterns()
        .AddNames("G_HRE_SCORE_POINT", "G_HRE_SCORE_POINTS", $"HRE/{ResourceType.scorePoints}_[FACTION_ID]")
        .AddNames("G_HRE_CURRENCY", "G_HRE_CURRENCIES", $"HRE/{ResourceType.hreCurrency}_[FACTION_ID]")
        .AddNames("G_HRE_SHARD", "G_HRE_SHARDS", shards)
        .Add("G_HRE_NAME", name).Add("G_HRE_CHEST_NAME", "HRE/chest_name_[FACTION_ID]").Add(Hero);

    /// <summary>
    /// Changes this object and returns it, so that a static field can be set up in one expression.
    /// </summary>
    public HeroEventTerms With(string parameter, string term)
    {
        _parameters.Add(parameter, term);
        return this;
    }

    /// <summary>
    /// The faction is needed for each answer, even for the hero's name: Fill gives null without it,
    /// whatever the pattern.
    /// </summary>
    public string? Answer(string parameter, IUnitModel? hero, string? factionId)
    {
        // The term must be stored before the lookup below, which then finds it like any other
        // pattern.
        if (hero != null) _parameters[Hero] = KalnLocalization.Units.UnitNameTerm(hero.Id);
        return _parameters.Get(parameter, pattern => Fill(pattern, factionId));
    }

    /// <summary>
    /// Takes no unit, unlike Answer, and so does not update the pattern of the hero's name.
    /// </summary>
    public void Set(StringReplaceParameters parameters, string? factionId) => _parameters.Set(parameters, pattern => Fill(pattern, factionId));

    public void Set(Localize text, string? factionId)
    {
        StringReplaceParameters parameters = new();
        Set(parameters, factionId);
        KalnLocalization.ParametersToLocalize(parameters, text);
    }

    public string? Replace(string? translation, Func<string, string?> answer) => _parameters.Replace(translation, answer);

    private static string? Fill(string pattern, string? factionId) => factionId is null ? null : pattern.Replace("[FACTION_ID]", factionId, StringComparison.Ordinal);
}

public sealed class HeroReleaseEventLocalizationParameterManager : ILocalizationParameterManager
{
    private static readonly HeroEventTerms _parameters = new($"HRE/{ResourceType.hreShards}_[FACTION_ID]", "HRE/name_[FACTION_ID]");
    [ThreadStatic] private static IHeroReleaseEventProgression? _heroReleaseEventProgression;

    public HeroReleaseEventLocalizationParameterManager(IHeroReleaseEventProgression heroReleaseEventProgression) => _heroReleaseEventProgression = heroReleaseEventProgression;

    public string? GetParameterValue(string parameter) => Answer(parameter);

    public static string? ReplaceParametersManually(string? translation) =>
        _heroReleaseEventProgression?.GetVisibleLiveEventComponent(out _) == true ? _parameters.Replace(translation, Answer) : translation;

    public static void SetParametersManually(StringReplaceParameters parameters, string? factionId) => _parameters.Set(parameters, factionId);
    public static void SetParametersManually(Localize text, string? factionId) => _parameters.Set(text, factionId);

    private static string? Answer(string parameter) => _parameters.Answer(parameter, _heroReleaseEventProgression?.GetUnlockableUnit(), _heroReleaseEventProgression?.GetFactionId());
}

public sealed class LegendaryEventLocalizationParameterManager : ILocalizationParameterManager
{
    private const string Name = "HRE/name_LEG_[FACTION_ID]";

    /// <summary>
    /// G_LEG_NAME and G_HRE_NAME share one pattern, so texts written for either kind of event find
    /// the name: both give "HRE/name_LEG_X" for a faction "X".
    /// </summary>
    private static readonly HeroEventTerms _parameters = new HeroEventTerms($"HRE/{ResourceType.hreShards}_LEG_[FACTION_ID]", Name).With("G_LEG_NAME", Name);
    [ThreadStatic] private static ILegendaryEventProgression? _legendaryEventProgression;

    public LegendaryEventLocalizationParameterManager(ILegendaryEventProgression legendaryEventProgression) => _legendaryEventProgression = legendaryEventProgression;

    public string? GetParameterValue(string parameter) => Answer(parameter);

    public static string? ReplaceParametersManually(string? translation) =>
        _legendaryEventProgression?.GetVisibleLiveEventComponent(out _) == true ? _parameters.Replace(translation, Answer) : translation;

    public static void SetParametersManually(StringReplaceParameters parameters, string? factionId) => _parameters.Set(parameters, factionId);
    public static void SetParametersManually(Localize text, string? factionId) => _parameters.Set(text, factionId);

    private static string? Answer(string parameter) => _parameters.Answer(parameter, _legendaryEventProgression?.GetUnlockableUnit(), _legendaryEventProgression?.GetFactionId());
}

public sealed class SeasonalEventEventLocalizationParameterManager : ILocalizationParameterManager
{
    /// <summary>
    /// With the theme "winter", G_SE_EVENT_POINTS_WITH_ICON becomes
    /// "SeasonalEvents/eventPoints_winter_Plural_WithIcon". The two hero names at the end are
    /// reserved here and get their terms in Answer.
    /// </summary>
    private static readonly TermPatterns _parameters = new TermPatterns()
        .Add("G_SE_NAME", "SeasonalEvents/name_[THEME]").Add("G_SE_CHEST_NAME", "SeasonalEvents/chest_name_[THEME]")
        .Add("G_SE_CHEST_NAME_PLURAL", "SeasonalEvents/chest_name_plural_[THEME]")
        .AddNames("G_SE_EVENT_POINT", "G_SE_EVENT_POINTS", "SeasonalEvents/eventPoints_[THEME]")
        .AddNames("G_SE_EVENT_CURRENCY", "G_SE_EVENT_CURRENCIES", "SeasonalEvents/eventCurrency_[THEME]")
        .Add("G_SE_HERO_NAME").Add("G_SE_SURVIVAL_HERO_NAME");

    [ThreadStatic] private static ISeasonalEventProgression? _seasonalEventProgression;

    public SeasonalEventEventLocalizationParameterManager(ISeasonalEventProgression seasonalEventProgression) => _seasonalEventProgression = seasonalEventProgression;

    public string? GetParameterValue(string parameter) => Answer(parameter);

    public static string? ReplaceParametersManually(string? translation) =>
        _seasonalEventProgression?.GetVisibleLiveEventComponent(out _) == true ? _parameters.Replace(translation, Answer) : translation;

    /// <summary>
    /// The theme comes from the caller; with a null or empty one, Fill gives null for each
    /// parameter.
    /// </summary>
    public static void SetParametersManually(Localize text, string? theme)
    {
        StringReplaceParameters parameters = new();
        _parameters.Set(parameters, pattern => Fill(pattern, theme));
        KalnLocalization.ParametersToLocalize(parameters, text);
    }

    private static string? Answer(string parameter)
    {
        // Held in a local, so the checks, the lookup and the lambda all use the same progression.
        if (_seasonalEventProgression is not { } progression) return null;
        // Both units are written to the table before the lookup, whichever parameter was asked
        // for. An empty id is skipped, since it names no unit.
        if (progression.GetSurvivalFeaturedUnitId() is { Length: > 0 } survivor) _parameters["G_SE_SURVIVAL_HERO_NAME"] = KalnLocalization.Units.UnitShortNameTerm(survivor);
        if (progression.GetPromotedUnitId() is { Length: > 0 } hero) _parameters["G_SE_HERO_NAME"] = KalnLocalization.Units.UnitShortNameTerm(hero);
        return _parameters.Get(parameter, pattern => Fill(pattern, progression.GetEventTheme()));
    }

    // An empty theme would make a term that does not exist.
    private static string? Fill(string pattern, string? theme) => string.IsNullOrEmpty(theme) ? null : pattern.Replace("[THEME]", theme, StringComparison.Ordinal);
}

public sealed class UnitLocalizationParameterManager : ILocalizationParameterManager
{
    private const string Heroes = "G_AMOUNT_COLLECTIBLE_HEROES", Faction = "G_LATEST_FACTION";

    [ThreadStatic] private static IUnitProgression? _unitProgression;

    public UnitLocalizationParameterManager(IUnitProgression unitProgression) => _unitProgression = unitProgression;

    public string? GetParameterValue(string parameter) => Answer(parameter);

    /// <summary>
    /// Has no table and no check for a visible event. A null text fails the test in the loop and is
    /// returned as null.
    /// </summary>
    public static string? ReplaceParametersManually(string? translation)
    {
        // Only the faction's value is a term and gets translated; the number of heroes is finished
        // text and goes in as it is.
        foreach (var name in (ReadOnlySpan<string>)[Heroes, Faction])
            if (translation?.Contains(name, StringComparison.Ordinal) == true && Answer(name) is { Length: > 0 } value)
                translation = KalnLocalization.ReplaceParamInString(translation, name, name == Faction ? KalnLocalization.Translate(value) : value);
        return translation;
    }

    /// <summary>
    /// The heroes are counted at each call, in the number format of the current culture. The result
    /// is null for other names and before a manager exists on this thread.
    /// </summary>
    private static string? Answer(string parameter) => _unitProgression is null ? null : parameter switch
    {
        Heroes => _unitProgression.GetReleasableUnits().Count.ToString(CultureInfo.CurrentCulture),
        Faction => KalnLocalization.Units.FactionNameWithIconTerm(_unitProgression.GetLatestFaction()),
        _ => null,
    };
}

/// <summary>Gives texts the numbers of the battle's rules.</summary>
public sealed class BattleLocalizationParameterManager(IGameConfigData gameConfigData) : ILocalizationParameterManager
{
    /// <summary>
    /// Kept in the instance, unlike the progressions above: this class has no static methods that
    /// would need it.
    /// </summary>
    private readonly IGameConfigData _gameConfigData = gameConfigData;

    public string? GetParameterValue(string parameter)
    {
        // Read at each call, so the manager may be created before the configuration is loaded;
        // until then each name gives null.
        if (_gameConfigData.gameConfigDto?.globalValues is not { } values) return null;
        // The names must match exactly, including their case, which differs from one to the next.
        // A new parameter needs its own line here.
        int? value = parameter switch
        {
            "SwampDamageIncrease" => values.swampBonus,
            "ShrubDamagePrevention" => values.shrubBonus,
            "DryBushDamagePrevention" => values.dryBushBonus,
            "LightCoverHitReduction" => values.lightCoverHitReduction,
            "TrenchDamageReduction" => values.trenchBonus,
            "pinnedDmgReductionPct" => values.unitEffectVariables.pinnedDmgReductionPct,
            "pinnedMovementReduction" => values.unitEffectVariables.pinnedMovementReduction,
            "stunnedDmgReductionPct" => values.unitEffectVariables.stunnedDmgReductionPct,
            "stunnedMovement" => values.unitEffectVariables.stunnedMovement,
            "lumivexDmgBonusPct" => values.unitEffectVariables.lumivexDmgBonusPct,
            "IceCritDmgBonusPct" => values.unitEffectVariables.iceCritDmgBonusPct,
            nameof(EffectConfigType.MachineVengeanceExtraPct) => values.unitEffectVariables.machineVengeanceExtraPct,
            _ => null,
        };
        // The sign is dropped, so the text itself has to say whether it is a gain or a loss: -25
        // and 25 both give "25". Zero gives "0", while a missing value gives null.
        return value is { } number ? Math.Abs(number).ToString(CultureInfo.CurrentCulture) : null;
    }
}
