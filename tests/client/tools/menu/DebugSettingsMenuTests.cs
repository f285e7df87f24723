/*
 * Covers the way into the debug settings menu and how it behaves once open: codes, back key,
 * search, layering and the tools that change cheat mode or hide the interface. Access hangs on two
 * static values, the developers setting and the table of sealed codes, which a test sets before it
 * taps or applies a code and Dispose puts back. Taps and keys take effect as the simulated world
 * runs, and IsOpen then tells which screens are on show.
 */
using Engine;
using KalnCore;
using KalnMeta;

namespace KalnClient.Tests;

public sealed class DebugSettingsMenuTests : IDisposable
{
    private readonly World _world = new(new(540, 960));
    /// <summary>
    /// Fields are set from top to bottom, so the world is there before the page is begun in it.
    /// </summary>
    private readonly MenuSystems _menus = new SettingsPage().Begin(SettingsPage.Settings);

    /// <summary>
    /// Access, codes and time offset are static, so they go back to open access, no codes and real
    /// time for the next test.
    /// </summary>
    public void Dispose()
    {
        (ActiveBuildSettings.Developers, DebugPasswordManager.Codes) = (DeveloperAccess.Everybody, []);
        TimeManager.SetTimeTravel(0, null);
        _world.Dispose();
    }

    [Fact]
    public void PlayersFindNoWayIn()
    {
        (ActiveBuildSettings.Developers, DebugPasswordManager.Codes) = (DeveloperAccess.Nobody, new() { ["menu"] = DebugPasswordManager.Seal("open") });
        // Neither a stored unlock nor the right code helps when nobody has access.
        Preferences.Set("DEBUG_SETTINGS_UNLOCKED", "1");
        TapVersion();
        Assert.False(DebugPasswordManager.TryApplyPassword(_menus, "open"));
        Assert.Equal((false, false), (IsOpen<DebugSettingsCheatMenu>(), IsOpen<DebugSettingsMenuLock>()));
        Assert.False(new LocalPlayer(GameContent.Load(System.IO.Path.GetDirectoryName(ContentFolder.Of("game"))!), null).Settings.AllowCheatMode);
    }

    /// <summary>Which would take the key otherwise.</summary>
    [Fact]
    public void TheBackKeyClosesTheMenuBeforeALessonBelowIt()
    {
        // The lesson claims the back key and answers nothing else, so the menu closes only if it
        // is asked first.
        BackButtonManager keys = new(Answers.Create<ITutorialManager>((question, _) => question == nameof(ITutorialManager.TakeBackButton) ? true : null));
        var menu = _menus.debugSettingsMenu.Get()!;
        menu.Show();
        _world.Wait(1);
        keys.Register(menu);
        Devices.Simulate(Key.Escape, true);
        _world.FrameEnded += keys.Update;
        _world.Wait(1);
        Assert.False(IsOpen<DebugSettingsCheatMenu>());
    }

    [Fact]
    public void TheMenuLiesOverWhatIsWaitedFor()
    {
        _menus.viewCommandExecutor.ShowLoadingPopupWithTimeout("UI/NotAvailable", 60, () => { });
        _world.Wait(1);
        var menu = _menus.debugSettingsMenu.Get()!;
        menu.Show();
        _world.Wait(1);
        Assert.Same(menu, _menus.PopupOnTop);
    }

    [Fact]
    public void TheKeyLeavesAnOpenMenuAsItIs()
    {
        _menus.debugSettingsMenu.Get()!.Show<FastForwardContainer>();
        _world.Wait(1);
        FindLevel().Value = 3;
        // Opening the menu while it is open must not build it anew, or the slider would lose its
        // 3.
        _menus.viewCommandExecutor.ToDebugMenu();
        _world.Wait(1);
        Assert.Equal(3, FindLevel().Value);

        static Slider FindLevel() => SceneObject.FindAll<Slider>().Single(it => it.SceneObject.Name == "Level");
    }

    [Fact]
    public void TestersTypeTheirCodeOnce()
    {
        List<string> log = [];
        // All that is logged is kept, to show at the end that no typed code got into it.
        _world.Logged += (_, text, _) => log.Add(text);
        (ActiveBuildSettings.Developers, DebugPasswordManager.Codes) = (DeveloperAccess.ByCode, new() { ["menu"] = DebugPasswordManager.Seal("Open it"), ["cheats"] = "damaged" });
        // Whoever taps by chance is asked for nothing.
        for (var i = 0; i < 9; i++) TapVersion();
        // Nine taps do nothing; the tenth, in the first round below, opens the lock. After a
        // refused code one tap is enough.
        Assert.False(IsOpen<DebugSettingsMenuLock>());
        // Case counts, so the first code is refused like the empty one; only the third opens the
        // menu.
        foreach (var code in (string[])["open it", "", "Open it"])
        {
            TapVersion();
            Assert.True(IsOpen<DebugSettingsMenuLock>());
            SceneObject.FindAll<InputField>().Single(it => it.SceneObject.Name == "Access code").Text = code;
            if (code == "") _world.Tap("OK");
            else
            {
                // The field is open, so that nobody has to tap it first.
                _world.Wait(1);
                Devices.Simulate(Key.Enter, true);
                _world.Wait();
                Devices.Simulate(Key.Enter, false);
            }
            Assert.Equal(code == "Open it", IsOpen<DebugSettingsCheatMenu>());
        }
        // The unlock outlasts the closed menu: one tap now opens it without asking for the code.
        _menus.debugSettingsMenu.Hide();
        _menus.viewCommandExecutor.ShowSettings();
        _world.Wait();
        TapVersion();
        Assert.Equal((true, false), (IsOpen<DebugSettingsCheatMenu>(), IsOpen<DebugSettingsMenuLock>()));
        Assert.DoesNotContain(log, it => it.Contains("open it", StringComparison.OrdinalIgnoreCase));
    }

    [Fact]
    public void WhoeverOnlyTestsWhatPlayersHaveSeesHowItStands()
    {
        (ActiveBuildSettings.Developers, DebugPasswordManager.Codes) = (DeveloperAccess.ByCode, new() { ["info"] = DebugPasswordManager.Seal("look") });
        // The info code is accepted and opens only the info menu; the debug settings as a whole
        // stay disabled.
        Assert.True(DebugPasswordManager.TryApplyPassword(_menus, "look"));
        Assert.Equal((true, false, false), (IsOpen<DebugSettingsInfoMenu>(), IsOpen<DebugSettingsCheatMenu>(), BuildSettings.IsDebugSettingsEnabled()));
    }

    [Fact]
    public void TheCodeForCheatsTakesBackAllThatItBrings()
    {
        _menus.Settings = new() { AllowCheatMode = true };
        (ActiveBuildSettings.Developers, DebugPasswordManager.Codes) = (DeveloperAccess.ByCode, new() { ["cheats"] = DebugPasswordManager.Seal("more") });
        // The same code works as a switch: the first time brings cheat mode, time travel and its
        // controls, the second time takes away all three.
        foreach (var isOn in (bool[])[true, false])
        {
            Assert.True(DebugPasswordManager.TryApplyPassword(_menus, "more"));
            Assert.Equal((isOn, isOn, isOn), (_menus.Settings.IsCheatModeEnabled(), _menus.Settings.ShouldShowTimeTravelControls(), SceneObject.FindAll<DebugTimeTravelControls>().Length > 0));
        }
    }

    /// <summary>A stray tap would let two changes of the player run at once, but nobody has to wait for a server for ever.</summary>
    [Fact]
    public void OnlyTheBackKeyLeavesWhatWaits()
    {
        var spinner = _menus.genericSpinner.Get()!;
        // Even with canBeLeft a tap near the corner of the window leaves the spinner open; the
        // back key's handler closes it.
        spinner.Show(null, null, canBeLeft: true);
        _world.Wait(1);
        EventRouter.TapAt(new(20, 20));
        _world.Wait(1);
        Assert.True(IsOpen<GenericSpinnerPopup>());
        spinner.HandleOnBackButtonPressed();
        _world.Wait(1);
        Assert.False(IsOpen<GenericSpinnerPopup>());
    }

    [Fact]
    public void CheatsEndAlsoWhereTheyCameWithOtherTools()
    {
        _menus.Settings = new() { AllowCheatMode = true };
        _menus.Settings.AddFeatureToggle(FeatureToggle.MemoryDebugControls);
        var cheats = DebugPanel.CreateAll(_menus).OfType<GameOptionMenu>().Single().Elements.OfType<DebugToggle>().First(it => it.Text == "Cheat mode");
        // SetCheatMode was not called, yet the toggle reads as on once the memory controls are
        // added. Switching it off therefore has to remove that feature toggle too.
        Assert.True(cheats.IsOn());
        cheats.Set(false);
        Assert.Equal((false, false), (_menus.Settings.IsCheatModeEnabled(), _menus.Settings.IsFeatureToggleEnabled(FeatureToggle.MemoryDebugControls)));
    }

    [Fact]
    public void TheMenuStaysWhereItIsWhenSomethingChanges()
    {
        var menu = _menus.debugSettingsMenu.Get()!;
        menu.Show();
        _world.Wait();
        var search = SceneObject.FindAll<InputField>().Single(it => it.SceneObject.Name == "Search").RectTransform;
        var place = search.OnScreen().Center;
        menu.ShowAnew();
        // Only one short frame passes: a longer wait could hide a jump or an opening movement that
        // had already come to rest.
        _world.Step(1 / 30f);
        Assert.Equal(place, search.OnScreen().Center);
    }

    /// <summary>Covered pages keep what hides them, and those that open meanwhile are not seen either.</summary>
    [Fact]
    public void TheInterfaceGoesAndComesBackAsAWhole()
    {
        var seen = See();
        _menus.debugSettingsMenu.Get()!.Show();
        MarketingDebugOptionsMenu.OnToggleRenderUICamera();
        _world.Wait();
        // While the menu is open something is still seen; once it hides, nothing is, not even the
        // home page opened meanwhile.
        Assert.NotEmpty(See());
        _menus.debugSettingsMenu.Hide();
        Assert.Empty(See());
        _menus.viewCommandExecutor.ToHome(true);
        _world.Wait();
        Assert.Empty(See());
        MarketingDebugOptionsMenu.OnToggleRenderUICamera();
        Assert.NotEmpty(See());
        Assert.NotEmpty(seen);

        // What a raycast hits at the middle of the window stands for what is seen.
        static List<Graphic> See() => EventRouter.RaycastAll(Display.Size / 2);
    }

    [Fact]
    public void ASearchFindsToolsOfAllPanels()
    {
        TapVersion();
        // Parts of words are enough: "time fre" brings up Freeze.
        SceneObject.FindAll<InputField>().Single(it => it.ActiveAndEnabled && it.SceneObject.Name == "Search").Text = "time fre";
        _world.Wait();
        _world.Tap("Freeze");
        Assert.NotNull(_menus.Player.DebugProgression.GetFrozenInTimeAt());
        // What was found shows at once how things are now.
        _world.Tap("Unfreeze");
        Assert.Null(_menus.Player.DebugProgression.GetFrozenInTimeAt());
    }

    /// <summary>
    /// A hidden screen may still exist, so finding one is not enough.
    /// </summary>
    private static bool IsOpen<T>() where T : Screen => SceneObject.FindAll<T>().Any(it => !it.IsHidden());

    private void TapVersion()
    {
        // The tap goes to the label's place on the screen and not to the label itself; without a
        // label that contains the version First throws.
        var version = SceneObject.FindAll<TextLabel>().First(it => it.Text.Contains(new ActiveBuildSettings().VersionWithVersionCode, StringComparison.Ordinal));
        EventRouter.TapAt(version.RectTransform.OnScreen().Center);
        _world.Wait();
    }
}
