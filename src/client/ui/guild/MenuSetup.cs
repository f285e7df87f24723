namespace KalnClient;

public sealed record RegionEntry(string name, List<CountryEntry> countries);

/// <param name="id">Its code, such as "DE". Empty for the whole world.</param>
public sealed record CountryEntry(string id)
{
    /// <summary>A term.</summary>
    public string name => $"Countries/{(id == "" ? "World" : id)}";
    public Engine.Sprite? sprite => Art.FlagArt.Get(id);

    public bool IsCountryCode(string? countryCode) => id.Equals(countryCode ?? "", StringComparison.OrdinalIgnoreCase);
}

/// <summary>The countries that guilds can be from, in the order in which they are shown.</summary>
public sealed class CountrySetup
{
    public List<RegionEntry> regions { get; init; } =
    [
        Region("Europe", "AT BE BG CH CZ DE DK EE ES FI FR GB GR HR HU IE IS IT LT LU LV NL NO PL PT RO RS RU SE SI SK TR UA"),
        Region("America", "AR BO BR CA CL CO CR CU EC MX PA PE PY US UY VE"),
        Region("Asia", "AE AM AZ BD CN GE ID IL IN JP KR KZ LB MY PH PK QA SA SG TH VN"),
        Region("Africa", "CI CM DZ EG ET GH KE MA ML NG SN TN ZA"),
        Region("Oceania", "AU FJ NZ WS"),
    ];

    /// <summary>For guilds of no country.</summary>
    public CountryEntry defaultCountry { get; init; } = new("");

    private static RegionEntry Region(string name, string countries) =>
        new(name, [.. countries.Split(' ').Select(id => new CountryEntry(id))]);
}

/// <summary>What the menus know without asking the game's content.</summary>
public sealed class MenuSetup
{
    public static MenuSetup Current { get; } = new();

    public CountrySetup countrySetup { get; init; } = new();

    private IEnumerable<CountryEntry> Countries => countrySetup.regions.SelectMany(region => region.countries);

    public CountryEntry? GetCountryNoDefault(string? countryCode) => Countries.FirstOrDefault(country => country.IsCountryCode(countryCode));
    public CountryEntry GetCountry(string? countryCode) => GetCountryNoDefault(countryCode) ?? countrySetup.defaultCountry;
}
