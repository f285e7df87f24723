namespace KalnClient;

public sealed record RegionEntry(string name, List<CountryEntry> countries);

/// <param name="id">The code of the country, such as "DE". Empty for the whole world.</param>
/// <param name="languageCode">The country is proposed for languages that begin with this code. Empty when another country is proposed.</param>
public sealed record CountryEntry(string id, string languageCode = "")
{
    /// <summary>The term for the country's name.</summary>
    public string name => $"Countries/{(id == "" ? "World" : id)}";
    public Engine.Sprite? sprite => Art.FlagArt.Get(id);

    public string GetCountryCode() => id;
    public bool IsCountryCode(string? countryCode) => id.Equals(countryCode ?? "", StringComparison.OrdinalIgnoreCase);
    public bool IsLanguageCode(string? languageCodeToFind) => languageCode != "" && languageCodeToFind?.StartsWith(languageCode, StringComparison.OrdinalIgnoreCase) == true;
}

/// <summary>The countries that a guild can choose, in their order.</summary>
public sealed class CountrySetup
{
    public List<RegionEntry> regions { get; init; } =
    [
        Region("Europe", "AT BE BG CH CZ:cs DE:de DK:da EE:et ES:es FI:fi FR:fr GB:en GR:el HR:hr HU:hu IE:ga IS:is IT:it LT:lt LU:lb LV:lv NL:nl NO:no PL:pl PT:pt RO:ro RS:sr RU:ru SE:sv SI:sl SK:sk TR:tr UA:uk"),
        Region("America", "AR BO BR CA CL CO CR CU EC MX PA PE PY US UY VE"),
        Region("Asia", "AE:ar AM:hy AZ:az BD:bn CN:zh GE:ka ID:id IL:he IN:hi JP:ja KR:ko KZ:kk LB MY:ms PH:tl PK:ur QA SA SG TH:th VN:vi"),
        Region("Africa", "CI CM DZ EG ET:am GH KE:sw MA ML NG SN TN ZA:af"),
        Region("Oceania", "AU FJ:fj NZ:mi WS:sm"),
    ];

    /// <summary>The entry for guilds without a country.</summary>
    public CountryEntry defaultCountry { get; init; } = new("");

    private static RegionEntry Region(string name, string countries) =>
        new(name, [.. countries.Split(' ').Select(it => it.Split(':')).Select(it => new CountryEntry(it[0], it.ElementAtOrDefault(1) ?? ""))]);
}

/// <param name="WidgetPrefab">Gets the widget to copy from the pool.</param>
public sealed record PrewarmWidget(Func<IWidgetPool, PoolableWidget> WidgetPrefab, int Amount);

/// <summary>Settings of the menus that don't depend on the game's content.</summary>
public sealed class MenuSetup
{
    public static MenuSetup Current { get; } = new();

    public CountrySetup countrySetup { get; init; } = new();

    /// <summary>Widgets to make at the start, so that the first page with many of them opens as quickly as later ones.</summary>
    public List<PrewarmWidget> prewarmWidgets { get; init; } = [new(static pool => pool.GetTemplate<HeroWidget>(HeroWidgetView.Width, HeroWidgetView.Height), 12)];

    private IEnumerable<CountryEntry> Countries => countrySetup.regions.SelectMany(region => region.countries);

    public CountryEntry? GetCountryNoDefault(string? countryCode) => Countries.FirstOrDefault(country => country.IsCountryCode(countryCode));
    public CountryEntry GetCountry(string? countryCode) => GetCountryNoDefault(countryCode) ?? countrySetup.defaultCountry;

    /// <summary>The code in the spelling of the list; null for an unknown country.</summary>
    public string? GetValidCountryCode(string? countryCode) => GetCountryNoDefault(countryCode)?.id;
    public bool IsValidCountry(string? countryCode) => GetCountryNoDefault(countryCode) != null;
    public CountryEntry GetCountryByLanguage(string? languageCode) => Countries.FirstOrDefault(country => country.IsLanguageCode(languageCode)) ?? countrySetup.defaultCountry;
}
