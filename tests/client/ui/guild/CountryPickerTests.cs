/*
 * Tests how MenuSetup finds countries by code or language, and that the country picker reports a
 * choice when it is confirmed and not when a flag is tapped.
 */
using Engine;
using Xunit;

namespace KalnClient.Tests;

public sealed class CountryPickerTests : IDisposable
{
    private readonly World _world = new(new(540, 960));

    public void Dispose() => _world.Dispose();

    [Fact]
    public void CountriesAreFoundByTheirCode()
    {
        var setup = MenuSetup.Current;
        // Case does not matter. An unknown or missing code gives a country with an empty id, not
        // null.
        Assert.Equal(("DE", "", ""), (setup.GetCountry("de").id, setup.GetCountry("xx").id, setup.GetCountry(null).id));
        // Here an unknown code does give null, unlike GetCountry.
        Assert.Equal(("DE", null, true, false), (setup.GetValidCountryCode("de"), setup.GetValidCountryCode("xx"), setup.IsValidCountry("DE"), setup.IsValidCountry("")));
        // The language decides, not the region behind it: "pt-BR" leads to PT.
        Assert.Equal(("PT", "JP", ""), (setup.GetCountryByLanguage("pt-BR").id, setup.GetCountryByLanguage("JA").id, setup.GetCountryByLanguage("xx").id));
        foreach (var country in setup.countrySetup.regions.SelectMany(region => region.countries).Append(setup.countrySetup.defaultCountry))
            Assert.True(country.sprite != null, country.id);
    }

    [Fact]
    public void TheLastFlagCountsThatWasTapped()
    {
        var menus = new CountriesPage().Begin(CountriesPage.Own);
        List<string> picked = [];
        menus.viewCommandExecutor.ShowCountryPickerScreen("de", picked.Add);
        _world.Wait();
        // Three taps in a row; the confirmation then reports the third flag alone.
        foreach (var flag in menus.countryPicker.Get()!.GetInChildren<SelectableFlagElement>().Take(3)) flag.OnClicked();
        Assert.Empty(picked);
        _world.Tap("UI/Button_OK");
        Assert.Equal(["BE"], picked);
    }
}
