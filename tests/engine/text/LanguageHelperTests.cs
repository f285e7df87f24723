/*
 * Checks that platform names for a language take one form, with "en" for "C" or none, and that the
 * country is read from it.
 */
namespace Engine.Tests;

public class LanguageHelperTests
{
    [Theory]
    [InlineData("de_AT.UTF-8@euro", "de_AT", "AT")]
    [InlineData("pt-BR", "pt_BR", "BR")]
    [InlineData("zh-Hans-CN", "zh_Hans_CN", "CN")]
    [InlineData("C.UTF-8", "en", "")]
    [InlineData(null, "en", "")]
    public void Locales(string? platform, string locale, string country)
    {
        Assert.Equal(locale, LanguageHelper.Normalize(platform));
        Assert.Equal(country, LanguageHelper.GetCountry(locale));
    }
}
