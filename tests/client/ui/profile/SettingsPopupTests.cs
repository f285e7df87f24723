/*
 * Checks the settings pages from the tap to what is stored: graphics, speed, sound, language, the
 * linked account and transfer codes, and the text filters for codes and names. The account test
 * puts its own AccountServer behind the web sender and the browser, and moves the services on by
 * hand, so it decides when an answer arrives. Languages, outside services and the clipboard are
 * static and outlive a page, so the tests set them to known values before they rely on them. The
 * last two tests call their filters directly and open no page.
 */
using Engine;
using KalnCore;

namespace KalnClient.Tests;

public sealed class SettingsPopupTests : IDisposable
{
    private readonly World _world = new(new(540, 960));

    public void Dispose()
    {
        _world.Dispose();
        // The outside services are static. Without this the reminders that one test puts in would
        // still be there for the next.
        OutsideServices.Current = new();
    }

    [Fact]
    public void ATapChangesTheGameAtOnce()
    {
        var menus = new SettingsPage().Begin(SettingsPage.Settings);
        _world.Wait();
        // A desktop cannot remind of the game.
        Assert.Empty(Taps.Buttons("bell"));
        // The page is already open when the service appears, and it is not opened again: the bell
        // has to turn up by itself for the tap below.
        OutsideServices.Current = new(Reminders: Placeholder.Of<ILocalNotificationIntegrationAndroid>());
        _world.Tap("eye");
        Assert.Equal((GraphicsQuality.Good, 1), (menus.Settings.GraphicsQuality, RenderSettings.Quality));
        _world.Tap("fast");
        Assert.Equal(BattleSpeed.Faster, menus.Settings.GetGameSpeed());
        _world.Tap("bell");
        Assert.False(menus.Settings.ShowsNotices);
        var slider = SceneObject.FindAll<Slider>().First(it => it.ActiveAndEnabled);
        // A tap in the middle of the slider must bring the music to -40, give or take 0.1.
        EventRouter.TapAt(slider.RectTransform.OnScreen().Center);
        Assert.Equal(-40, menus.Settings.GetMusicVolume(), 0.1);
    }

    [Fact]
    public void SettingsShowWhatHoldsAndTheFirstChoiceFollowsTheLast()
    {
        var menus = new SettingsPage().Begin(SettingsPage.Settings);
        _world.Wait();
        // The slider must show the stored volume before anybody has touched it.
        Assert.Equal(menus.Settings.GetMusicVolume(), SceneObject.FindAll<Slider>().First(it => it.ActiveAndEnabled).Value);
        List<GraphicsQuality> seen = [];
        for (var i = 0; i < 3; i++)
        {
            _world.Tap("eye");
            seen.Add(menus.Settings.GraphicsQuality);
        }
        // Three taps go once round. The step from Plain to Best is the one where the choice starts
        // over.
        Assert.Equal([GraphicsQuality.Good, GraphicsQuality.Plain, GraphicsQuality.Best], seen);
    }

    [Fact]
    public void TheLanguageThatWasChosenIsThereAtTheNextStart()
    {
        var folder = Path.GetDirectoryName(ContentFolder.Of("game"))!;
        // English is given explicitly here, so that the change to German is a real one whatever
        // was chosen before.
        KalnLocalization.Languages.Init(folder, ContentTexts.English);
        // This language is on the list but has no texts to read, so choosing it must end in the
        // message below and leave the present language in place.
        KalnLocalization.Languages.GetSupportedLanguages().Add(new() { LanguageCode = "xx", LanguageNameInItsOwnLocalFormat = "Torn" });
        var menus = new SettingsPage().Begin(SettingsPage.Languages);
        List<(string, string)> changes = [];
        KalnLocalization.Languages.OnLanguageChanged += (before, now) => changes.Add((before, now));
        _world.Wait();
        _world.Tap("Torn");
        Assert.Equal("UI/Settings_Language_Unreadable", SceneObject.FindAll<PoolableFlyout>().Single(it => it.ActiveAndEnabled).Text.Term);
        _world.Tap("Deutsch");
        Assert.Equal(("de", "de"), (Terms.Language, KalnLocalization.Languages.GetCurrentSupportedLanguageCode()));
        // Nothing is lost with a language that cannot be read.
        KalnLocalization.Languages.ChangeLanguage("nowhere");
        Assert.Equal("de", Terms.Language);
        // One entry for three attempts: neither the unreadable language nor the unknown code may
        // announce a change.
        Assert.Equal([("en", "de")], changes);
        // This stands for the next start. No language is passed, so German can only come from what
        // was remembered.
        KalnLocalization.Languages.Init(folder);
        Assert.Equal("de", Terms.Language);
    }

    /// <summary>Whoever only copies it for somebody who helps comes no nearer to the developers' tools.</summary>
    [Fact]
    public void TheIdOfThePlayerIsCopiedAndTheVersionLeadsToTheTools()
    {
        var menus = new SettingsPage().Begin(SettingsPage.Account);
        // The version comes last, because it hides the settings menu on which both labels are
        // tapped.
        foreach (var (label, copied) in ((string, string)[])[("UserId", menus.Services!.GetUserId()), ("Version", "")])
        {
            // Emptied for each round, or the copied id would still be there when the version is
            // expected to copy nothing.
            Devices.Clipboard = "";
            _world.Wait(1);
            EventRouter.TapAt(SceneObject.FindAll<TextLabel>().Single(it => it.SceneObject.Name == label).RectTransform.OnScreen().Center);
            _world.Wait();
            var isVersion = label == "Version";
            // The id fills the clipboard and leaves the settings open. The version copies nothing,
            // opens the tools and hides the settings.
            Assert.Equal((copied, isVersion, isVersion), (Devices.Clipboard, SceneObject.FindAll<DebugSettingsCheatMenu>().Any(it => !it.IsHidden()), menus.settingsMenu.Get()!.IsHidden()));
        }
    }

    /// <summary>By taps: what was refused can be tried again, and another account is taken only by who wants it.</summary>
    [Fact]
    public void APlayerAccountIsConnectedAndLeftAgain()
    {
        const string Connect = "UI/Settings_PlayerAccount_Connect", Answer = "UI/UI_Message_Popup_Button_Okay";
        var menus = new SettingsPage().Begin(SettingsPage.Account);
        // While this path stays silent the login cannot finish, which makes the first round below
        // fail. It is set to null at the end of that round, so the second one succeeds.
        AccountServer server = new() { Silent = "/longpoll" };
        var services = menus.Services!;
        // Requests and the pages meant for the browser both end at the same server object, so it
        // can match a login with its page and count what was opened.
        services.webSender.Line = _ => server;
        services.cognitoAuthenticationService!.OpenUrl = server.Open;
        foreach (var (isThere, expected) in ((bool, string)[])[(false, "UI/MultiDevice_VellIdFailed_Content"), (true, "UI/MultiDevice_ConnectedToVellId_Content")])
        {
            Tap(Connect);
            Assert.Equal(expected, menus.genericMessagePopup.Get()!.GetInChildren<Localize>().First(it => it.Term.EndsWith("_Content", StringComparison.Ordinal)).Term);
            Tap(Answer);
            Assert.Equal(isThere, services.vellIdService!.IsConnected());
            server.Silent = null;
        }

        // The link lasts longer than the login. That is renewed if it can be, and else asked for in the browser.
        foreach (var newPages in (int[])[0, 1])
        {
            var pages = server.Opened.Count;
            menus.viewCommandExecutor.ConnectOrLogInWithVellIdThenOpenTheLoyaltyProgram(null!);
            // Nobody asks twice.
            Assert.False(menus.genericSpinner.Get()!.IsHidden());
            Wait();
            Assert.True(menus.genericSpinner.Get()!.IsHidden());
            Assert.Equal((pages + newPages, "VELLID_LOGIN"), (server.Opened.Count, (string?)server.Events[^1]["type"]));
            Tap(Answer);
            server.ForgetLogins();
        }
        Tap(Connect);
        // The world's own Tap is used here because the local one would also move the services on,
        // and the moment before the server's answer would be missed.
        _world.Tap(Answer);
        // Still connected, with the spinner showing: the link ends with the server's answer and
        // not with the tap.
        Assert.Equal((true, false), (services.vellIdService!.IsConnected(), menus.genericSpinner.Get()!.IsHidden()));
        Wait();
        Assert.Equal((false, true), (services.vellIdService.IsConnected(), menus.genericSpinner.Get()!.IsHidden()));

        server.Link = new { data = new { status = "link_available", newUserId = "user-2" } };
        SceneObject.FindAll<InputField>().Single(it => it.SceneObject.Name == "TransferCode").Text = "abc12def";
        // Both refusals end in a message, but 503 is told as trouble with the connection and 400
        // as a code that failed.
        foreach (var (refusal, expected) in ((int, string)[])[(503, "UI/RovarUzaRudido_ConnectingToServer_Error"), (400, "UI/MultiDevice_TransferCodeFailed_Content")])
        {
            server.Refusal = refusal;
            Tap("UI/Settings_TransferCode_Use");
            Assert.Contains(menus.genericMessagePopup.Get()!.GetInChildren<Localize>(), it => it.Term == expected);
            Tap(Answer);
        }
        server.Refusal = null;
        foreach (var isTaken in (bool[])[false, true])
        {
            Tap("UI/Settings_TransferCode_Use");
            // The code was typed in small letters and must reach the server in capitals.
            Assert.Equal("ABC12DEF", (string?)server.Events[^1]["data"]!["code"]);
            if (isTaken) _world.TapLastAnswer();
            else Tap(Answer);
            // Okay keeps user-1. The last answer of the same question moves the player to user-2.
            Assert.Equal(isTaken ? "user-2" : "user-1", services.GetUserId());
        }
        // Nothing but the end of the game is left.
        Assert.Single(Taps.Buttons(Answer));

        void Tap(string name)
        {
            _world.Wait();
            _world.Tap(name);
            Wait();
        }

        void Wait()
        {
            // The services move only when they are updated, and one request can lead to the next,
            // hence many updates before the page is given time to show the result.
            for (var i = 0; i < 100; i++) services.Update();
            _world.Wait();
        }
    }

    /// <summary>
    /// The shape is three letters, two digits, three letters. A character of the wrong kind is
    /// dropped ("1abx" gives "ABX-") and a ninth is cut off. The text before tells typing from
    /// deleting: going from "ABC-12-" to "ABC-12" removed just the dash, so the 2 goes with it and
    /// "ABC-1" is left. Otherwise the dash would come back at once and nobody could delete past it.
    /// </summary>
    [Theory]
    [InlineData("abc", "ab", "ABC-"), InlineData("ABC-12d", "ABC-12", "ABC-12-D"), InlineData("1abx", "", "ABX-"), InlineData("ABC-x", "ABC-", "ABC-"), InlineData("ABC", "ABC-", "AB")]
    [InlineData("ABC-12", "ABC-12-", "ABC-1"), InlineData("abc12def9", "", "ABC-12-DEF"), InlineData("", "A", "")]
    public void CodesOfOtherDevicesGetTheirDashesByThemselves(string typed, string before, string shown) => Assert.Equal(shown, WebCodeConnectWidget.GetCode(typed, before));

    /// <summary>
    /// Letters of other scripts stay. Spaces and line breaks go, as do the mark that turns the
    /// writing direction, the space without width and the emoji, which is a pair of surrogates.
    /// </summary>
    [Theory]
    [InlineData("Ann-Marie_2", "Ann-Marie_2"), InlineData("a b\nc", "abc"), InlineData("Zoë", "Zoë"), InlineData("Иван", "Иван"), InlineData("x\u202Ey\u200B\uD83D\uDE00", "xy")]
    public void ANameHoldsOnlyWhatEverybodyCanSee(string typed, string kept)
    {
        KalnLocalization.Validation.AllowedPlayerAndGuildNamesUnicodeRangeSelection.GetFilteredString(
            typed, UnicodeRangeSelection.Filter.StripNewLines | UnicodeRangeSelection.Filter.StripSpaces, out var result);
        Assert.Equal(kept, result);
    }
}
