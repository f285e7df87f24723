/*
 * Tests which menus MenuUnloadingManager lets go and when, and how the handles of menus make, move
 * and drop what they hold. The tests of the manager alone register stubs through Open, and each
 * stub writes its name to the shared list _gone when it is unloaded, so that list tells both who
 * went and in which order. The others work on real menus and need an Engine world to be alive
 * before the first menu is made.
 */
using KalnCore;
using KalnMeta;

namespace KalnClient.Tests;

public sealed class MenuUnloadingTests : IDisposable
{
    /// <summary>
    /// The manager unloads by itself only while this switch is on, so it is set before the tests
    /// touch the manager.
    /// </summary>
    private readonly MemorySwitches _switches = new(unloadsMenus: true);
    private readonly List<string> _gone = [];
    private readonly MenuUnloadingManager _manager = new(new NullLogger());

    public void Dispose() => _switches.Dispose();

    [Fact]
    public void WhoeverWasOpenedLongestAgoGoesFirst()
    {
        // The order of these calls is the order of age. After first is marked again below, it runs
        // second, shown, kept, first.
        var (first, second, shown, kept) = (Open("first"), Open("second"), Open("shown"), Open("kept"));
        (shown.Answer, kept.Answer) = (CanBeUnloaded.No_IncorrectState, CanBeUnloaded.No_DisallowedByConfigToggle);
        _manager.MarkAsRecentlyAccessed(first);
        // What a menu opens while it goes has its turn afterwards.
        second.Going = () => _manager.MarkAsRecentlyAccessed(second);
        // Whoever has gone with a scene does not count.
        Open("of the last scene").IsThere = false;
        // Five menus are registered, but one is no longer there. The four left are within the
        // limit of 4, so nothing goes.
        _manager.UnloadLeastAccessed(4, forceUnload: false);
        Assert.Empty(_gone);
        // One has to go to get from four to three, and second is now the oldest.
        _manager.UnloadLeastAccessed(3, forceUnload: false);
        Assert.Equal(["second"], _gone);
        second.Going = null;
        // With no room at all, shown and kept still refuse. First goes before second, because
        // second was registered anew while it was being unloaded and so became the youngest.
        _manager.UnloadLeastAccessed(0, forceUnload: false);
        Assert.Equal(["second", "first", "second"], _gone);
        // Turns the switch off in the middle of the test. xUnit disposes the class once more at
        // the end, so the switches have to bear two calls.
        _switches.Dispose();
        _manager.UnloadLeastAccessed(0, forceUnload: false);
        // Force overrules the refusal by configuration, so kept goes, but not the one for a wrong
        // state, so shown stays. First and second are not named again, as the manager has
        // forgotten those it unloaded.
        _manager.UnloadEverythingThatCanBeUnloaded(forceUnload: true);
        Assert.Equal(["second", "first", "second", "kept"], _gone);
    }

    [Fact]
    public void EachGoesAtItsMoment()
    {
        // This one keeps the default preference, and neither of the two moments below takes it.
        Open("stays");
        Open("closed").Preference = UnloadingTimePreference.UnloadWhenClosed;
        Open("scene").Preference = UnloadingTimePreference.UnloadDuringLoadingScreen;
        _manager.UnloadClosed();
        Assert.Equal(["closed"], _gone);
        // The list grows by scene alone, so what went when it was closed is not unloaded a second
        // time.
        _manager.OnSceneChange();
        Assert.Equal(["closed", "scene"], _gone);
    }

    [Fact]
    public void AMenuMovesToWhoeverHasRoomForIt()
    {
        using Engine.World world = new(new(540, 960));
        var (first, second) = (new Engine.SceneObject("First").Transform, new Engine.SceneObject("Second").Transform);
        Menu<KalnUnitHudsContainer> menu = new();
        KalnUnitHudsContainer? made = null;
        // The callback has to have run by the time GetAsync returns, since the next line already
        // looks at its result.
        menu.GetAsync(it => made = it);
        Assert.NotNull(made);
        foreach (var host in (Engine.Transform[])[first, second])
        {
            // Asking with another host moves the one instance there instead of making a second
            // one.
            Assert.Same(made, menu.Get(host));
            Assert.Equal(host, made.Transform.Parent);
        }
    }

    [Fact]
    public void AMenuOfSomebodyElseIsLookedForEachTime()
    {
        using Engine.World world = new(new(540, 960));
        var menus = new KalnHomePage().Begin("New");
        IMenu<PanelPopup> theirs = menus.languagePopup;
        // The lambda reads the local variable at each call, so assigning theirs later changes what
        // the handle finds.
        MenuFromAction<PanelPopup> handle = new(() => theirs);
        // Asking whether the menu is there must not make it.
        Assert.False(handle.IsInstantiated());
        Assert.IsType<LanguagePopup>(handle.Get());
        theirs = menus.messagePopup;
        Assert.IsType<MessagePopup>(handle.Get());
    }

    /// <summary>Whatever is closed may go, and comes anew when it is wanted.</summary>
    [Fact]
    public void UnloadedMenusOpenAgain()
    {
        using Engine.World world = new(new(540, 960));
        var menus = new NoticesPage().Begin(NoticesPage.Message);
        // It is about to open.
        menus.languagePopup.Get();
        menus.MenuUnloadingManager.UnloadEverythingThatCanBeUnloaded(forceUnload: true);
        // Even a forced unloading spares a menu that was fetched but not shown yet. Otherwise
        // whoever had just called Get would show a menu that is gone.
        Assert.True(menus.languagePopup.IsInstantiated());
        // The first round opens menus for the first time, the second one opens them after the
        // unloading at the end of the first.
        for (var round = 0; round < 2; round++)
        {
            // The array is built anew in each round, so Get fetches the language popup of that
            // round. A delegate kept from the first round would be bound to the unloaded instance.
            foreach (var open in (Action[])[menus.languagePopup.Get()!.AnimateShow, menus.viewCommandExecutor.ShowSettings, () => menus.viewCommandExecutor.ShowDropChancesPopup(new ChestId("chestDaily"), null),
                () => menus.viewCommandExecutor.ShowSimpleMessagePopup("UI/NotAvailable")])
            {
                open();
                Assert.NotNull(menus.PopupOnTop);
                Assert.NotEqual(GuiId.Unknown, menus.PopupOnTop.GuiId);
                // A popup has to be closed before the next one opens, or PopupOnTop could not tell
                // them apart, and an open one could not be unloaded at the end of the round.
                menus.PopupOnTop.AnimateHide();
                world.Wait();
            }
            // Going to the shop makes its menu, and going home leaves it closed, so that it may be
            // unloaded below.
            menus.viewCommandExecutor.ToStoreTab(true);
            world.Wait();
            menus.viewCommandExecutor.ToHome(true);
            world.Wait();
            Assert.True(menus.languagePopup.IsInstantiated() && menus.shop.IsInstantiated());
            menus.MenuUnloadingManager.UnloadEverythingThatCanBeUnloaded(forceUnload: true);
            // What may be wanted at any moment stays.
            Assert.Equal((false, false, true), (menus.languagePopup.IsInstantiated(), menus.shop.IsInstantiated(), menus.settingsMenu.IsInstantiated()));
            world.Wait();
        }
    }

    /// <summary>
    /// Marking a menu as accessed is also what makes it known to the manager, so tests call this in
    /// the order of age they want.
    /// </summary>
    private Menu Open(string name)
    {
        Menu menu = new(name, _gone);
        _manager.MarkAsRecentlyAccessed(menu);
        return menu;
    }

    /// <summary>
    /// Stands in for a menu and records its unloading. The fields are open so that a test can
    /// change an answer after the manager already knows the menu.
    /// </summary>
    private sealed class Menu(string name, List<string> gone) : IMenu
    {
        /// <summary>
        /// The namespace is written out because the method CanBeUnloaded of this class hides the
        /// enum of the same name in expressions.
        /// </summary>
        public CanBeUnloaded Answer = KalnClient.CanBeUnloaded.Yes;
        public UnloadingTimePreference Preference;
        public bool IsThere = true;
        public Action? Going;

        public void Unload()
        {
            // The name is noted before Going runs, so whatever Going sets off comes later in the
            // list. IsThere stays as it was, so a stub counts again as soon as it is marked again.
            gone.Add(name);
            Going?.Invoke();
        }

        public void Hide() { }
        public HasImplementedUnloadBehavior HasImplementedUnloadBehavior() => KalnClient.HasImplementedUnloadBehavior.Yes;
        public CanBeUnloaded CanBeUnloaded() => Answer;
        public string LogHint() => name;
        public ScreenStatus GetScreenStatus() => ScreenStatus.Disabled;
        public bool IsInstantiated() => IsThere;
        public UnloadingTimePreference GetUnloadBehavior() => Preference;
    }
}
