using Engine;

namespace KalnClient.Tests;

public sealed class SettingsPopupTests : IDisposable
{
    readonly World _world = new(new(540, 960));

    public void Dispose() => _world.Dispose();

    [Fact]
    public void A_tap_changes_the_game_at_once()
    {
        var menus = new SettingsPage().Begin(SettingsPage.Settings);
        _world.Wait();
        _world.Tap("eye");
        Assert.Equal((GraphicsQuality.Good, 1), (menus.Settings.GraphicsQuality, RenderSettings.Quality));
        _world.Tap("fast");
        Assert.Equal(BattleSpeed.Faster, menus.Settings.GetGameSpeed());
        _world.Tap("bell");
        Assert.False(menus.Settings.ShowsNotices);
        Assert.False(menus.viewCommandExecutor.ShowOfferInterstitialPopupIfNecessary(true));
        var slider = SceneObject.FindAll<Slider>().First(it => it.ActiveAndEnabled);
        EventRouter.TapAt(slider.RectTransform.OnScreen().Min with { Y = slider.RectTransform.OnScreen().Center.Y });
        Assert.Equal(-80, menus.Settings.GetMusicVolume());
    }

    [Fact]
    public void The_language_that_was_chosen_is_there_at_the_next_start()
    {
        var folder = Path.GetDirectoryName(ContentFolder.Of("game"))!;
        KalnLocalization.Languages.Init(folder, ContentTexts.English);
        var menus = new SettingsPage().Begin(SettingsPage.Languages);
        List<(string, string)> changes = [];
        KalnLocalization.Languages.OnLanguageChanged += (before, now) => changes.Add((before, now));
        _world.Wait();
        _world.Tap("Deutsch");
        Assert.Equal(("de", "de"), (Terms.Language, KalnLocalization.Languages.GetCurrentSupportedLanguageCode()));
        // Nothing is lost with a language that cannot be read.
        KalnLocalization.Languages.ChangeLanguage("nowhere");
        Assert.Equal("de", Terms.Language);
        Assert.Equal([("en", "de")], changes);
        KalnLocalization.Languages.Init(folder);
        Assert.Equal("de", Terms.Language);
    }

    [Theory]
    [InlineData("Ann-Marie_2", "Ann-Marie_2"), InlineData("a b\nc", "abc"), InlineData("Zoë", "Zoë"), InlineData("Иван", "Иван"), InlineData("x\u202Ey\u200B\uD83D\uDE00", "xy")]
    public void A_name_holds_only_what_everybody_can_see(string typed, string kept)
    {
        KalnLocalization.Validation.AllowedPlayerAndGuildNamesUnicodeRangeSelection.GetFilteredString(
            typed, UnicodeRangeSelection.Filter.StripNewLines | UnicodeRangeSelection.Filter.StripSpaces, out var result);
        Assert.Equal(kept, result);
    }
}
