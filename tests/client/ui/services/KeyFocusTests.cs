using Engine;
using Engine.Views;
using KalnMeta;

namespace KalnClient.Tests;

/// <summary>Where the keys lead on the game's own pages.</summary>
public sealed class KeyFocusTests
{
    /// <summary>The tabs beside a page come after what else stands in that direction.</summary>
    [Theory, InlineData(typeof(GuildWarsPage), "Front", "Zone_e02", Key.Down, "OpenZone"), InlineData(typeof(ItemsPage), "Inventory", "UI/Inventory_Upgrades", Key.Left, "Item")]
    [InlineData(typeof(KalnHomePage), "Rich", "UI/Home_Quests", Key.Left, "UI/Tabs_Shop"), InlineData(typeof(KalnHomePage), "Rich", "Poster", Key.Right, "NextBattle")]
    public void ArrowsStayOnThePage(Type type, string state, string from, Key arrow, string expected)
    {
        using World world = new(new(1600, 900));
        ((MenuPage)Activator.CreateInstance(type)!).Begin(state);
        world.Wait(1.5f);
        var all = KeyFocus.FindAll();
        Assert.Equal(expected, KeyFocus.FindBeside(
            all, all.Find(it => it.SceneObject.Name == from || it.Transform.Parent?.SceneObject.Name == from)!, arrow switch { Key.Down => -Vector2.UnitY, Key.Left => -Vector2.UnitX, _ => Vector2.UnitX })?.SceneObject.Name);
    }

    /// <summary>Enter opens the same page again.</summary>
    [Fact]
    public void TheWayBackLeadsToTheSameButton()
    {
        using var world = Open(1600, 900);
        var menus = new KalnHomePage().Begin("Rich");
        world.Wait(1.5f);
        Press(Key.Tab, Key.Up, Key.Up, Key.Up, Key.Enter);
        var opened = menus.navigation.GetCurrentScreen();
        ((BackButtonManager)menus.BackButtonManager).HandleOnBackButtonDown();
        world.Wait(1.5f);
        Assert.NotEqual(opened, menus.navigation.GetCurrentScreen());
        // An event is announced meanwhile.
        menus.BackButtonManager.TryToCloseAllPopupsByPressingBackButtonForAll();
        world.Wait(1);
        Press(Key.Enter);
        Assert.Equal((ScreenType.DoduvAdo, ScreenType.DoduvAdo), (opened, menus.navigation.GetCurrentScreen()));

        void Press(params Key[] keys) => KeyFocusTests.Press(world, keys);
    }

    /// <summary>The guild covers the profile completely, from which it was opened.</summary>
    [Fact]
    public void AClosedPopupLeadsToTheSameButton()
    {
        using var world = Open(1600, 900);
        var menus = new GuildsPage().Begin(GuildsPage.Chat);
        menus.viewCommandExecutor.ShowCurrentPlayerProfilePopup();
        world.Wait(1.5f);
        Press(world, Key.Tab, Key.Up, Key.Up, Key.Enter);
        Assert.Equal(menus.guildDetails.Get(), PageDiary.FindTop());
        ((BackButtonManager)menus.BackButtonManager).HandleOnBackButtonDown();
        world.Wait(1.5f);
        Assert.Equal(menus.playerProfile.Get(), PageDiary.FindTop());
        Press(world, Key.Enter);
        Assert.Equal(menus.guildDetails.Get(), PageDiary.FindTop());
    }

    /// <summary>A chest goes on by a tap anywhere, also for whoever has read about one of the things in it.</summary>
    [Fact]
    public void EnterGoesOnAfterAnExplanation()
    {
        using var world = Open(1600, 900);
        new ChestScreenPage().Begin("Item");
        world.Wait(3);
        var chest = PageDiary.FindTop();
        for (var i = 0; i < 9 && SceneObject.FindAll<Button>().Any(static it => it is { ActiveAndEnabled: true, SceneObject.Name: "UI/ChestScreen_ShowAll" }); i++) Press(world, Key.Enter);
        Press(world, Key.Tab, Key.Enter);
        Assert.Equal(chest, PageDiary.FindTop());
        Press(world, Key.Enter, Key.Enter);
        Assert.NotEqual(chest, PageDiary.FindTop());
    }

    /// <summary>Also in the middle of a list that grows and scrolls.</summary>
    [Fact]
    public void AnOpenedLetterKeepsTheFrame()
    {
        using var world = Open(1280, 800);
        new InboxesPage().Begin(InboxesPage.Full);
        world.Wait(1.5f);
        Press(world, Key.Tab, Key.Up, Key.Left, Key.Up, Key.Up, Key.Up, Key.Up, Key.Up);
        List<string> chosen = [], opened = [];
        for (var i = 0; i < 4; i++)
        {
            Press(world, Key.Down);
            chosen.Add(ReadFramed());
            Press(world, Key.Enter);
            opened.Add(ReadFramed());
            // The first ones are closed again, as their gifts would come next.
            if (i < 2) Press(world, Key.Enter);
        }
        Assert.Equal(chosen, opened);
    }

    /// <summary>Whoever applies several upgrades goes on from the last one.</summary>
    [Fact]
    public void AnAppliedUpgradeKeepsTheFrame()
    {
        using var world = Open(1280, 800);
        var menus = new HeroDetailsPage().Begin(HeroDetailsPage.New);
        var hero = FindHero();
        menus.Player.resourceProgression.AddResourceLocally(ResourceType.gold, 10_000);
        foreach (var it in hero.GetUpgrades()) menus.Player.UpgradeProgression.AddUpgradeLocally(it.UpgradeId!, 1);
        var upgrade = hero.GetUpgrades().Last(it => hero.CanUpgradeBeApplied(it.Index) == OperationRequirements.Ready);
        menus.Refresh();
        world.Wait(1.5f);
        Press(world, [Key.Tab, .. Enumerable.Repeat(Key.Right, upgrade.Index)]);
        var framed = FindFramed();
        Press(world, Key.Enter, Key.Enter, Key.Tab, Key.Enter);
        Assert.Equal((1, true, framed), (upgrade.Index, FindHero().GetUpgrades()[upgrade.Index].Applied, FindFramed()));

        IUnitModel FindHero() => menus.Player.UnitProgression.GetUnlockedUnits().First(it => it.Id == (string)menus.heroDetails.Get()!.Subject!);
    }

    /// <summary>The next one comes on another day, and the arrows lead past it.</summary>
    [Fact]
    public void ABombFallsOnlyAfterAQuestion()
    {
        using var world = Open(1280, 800);
        var bombs = new GuildBossPage().Begin(GuildBossPage.Boss).Player.guildBossProgression.BombTokens;
        world.Wait(1.5f);
        Press(world, Key.Tab, Key.Right, Key.Enter);
        Assert.True(bombs.CanSpendDefaultAmount());
        Press(world, Key.Enter);
        Assert.False(bombs.CanSpendDefaultAmount());
    }

    /// <summary>Dozens of locked ones may stand between them.</summary>
    [Fact]
    public void AChosenPictureLeadsToTheButtonThatAppliesIt()
    {
        using var world = Open(1280, 800);
        var player = new ProfilePage().Begin(ProfilePage.Avatars).Player.playerProgression;
        world.Wait(1.5f);
        var before = player.GetSelectedAvatar();
        Press(world, Key.Tab, Key.Up, Key.Enter, Key.Enter);
        Assert.NotEqual(before, player.GetSelectedAvatar());
    }

    /// <summary>By the arrows, and below a window that opens by itself.</summary>
    [Theory, InlineData(true), InlineData(false)]
    public void WordsDoNotStayOverWhatComesNext(bool walksOn)
    {
        using var world = Open(1280, 800);
        var menus = new ShopScreenPage().Begin(ShopScreenPage.New);
        world.Wait(1.5f);
        SceneObject.FindAll<Explanation>().First(static it => it.ActiveAndEnabled).ShowAtRest();
        Assert.True(menus.TooltipManager.IsAnyTooltipOpen());
        if (walksOn) Press(world, Key.Tab);
        else menus.viewCommandExecutor.ShowNotEnoughResourcesPopup(ResourceType.gold);
        Assert.False(menus.TooltipManager.IsAnyTooltipOpen());
    }

    /// <summary>Opens a window that listens to keys.</summary>
    private static World Open(int width, int height)
    {
        World world = new(new(width, height));
        world.FrameEnded += new GoldButton().Update;
        return world;
    }

    private static Selectable FindFramed() => EventRouter.RaycastAll(SceneObject.FindAll<Image>().Single(static it => it is { ActiveAndEnabled: true, SceneObject.Name: "Focus" }).RectTransform.OnScreen().Center)[0].GetInParents<Selectable>()!;

    private static string ReadFramed() => FindFramed().GetInChildren<TextLabel>().First(static it => it.Text.Length > 1).Text;

    /// <summary>An article has nothing to press, and the signs above it lead to the shop. Below the last quest that is done are others, which lead to a battle.</summary>
    [Theory, InlineData(typeof(NewsPages), NewsPages.FromHome, 4), InlineData(typeof(QuestsPage), QuestsPage.Done, 16)]
    public void EnterAloneStaysOnThePage(Type type, string state, int presses)
    {
        using var world = Open(1600, 900);
        var menus = ((MenuPage)Activator.CreateInstance(type)!).Begin(state);
        world.Wait(1.5f);
        var (page, popup) = (menus.navigation.GetCurrentScreen(), PageDiary.FindTop());
        for (var i = 0; i < presses; i++) Press(world, Key.Enter);
        Assert.Equal((page, popup), (menus.navigation.GetCurrentScreen(), PageDiary.FindTop()));
    }

    /// <summary>It means a direction, and the next key presses what it has found there.</summary>
    [Fact]
    public void TheFirstArrowLeadsToNoBattle()
    {
        using var world = Open(1280, 800);
        new BattleStartPage().Begin("A battle to win");
        world.Wait(1.5f);
        Press(world, Key.Up);
        Assert.False(FindFramed() is Button button && GoldButton.NeedsChoice(button));
    }

    /// <summary>The gold button would lead away to the next battle.</summary>
    [Theory, InlineData(typeof(LiveEventsPage), "Reward waits"), InlineData(typeof(HeroEventsPage), "Legend"), InlineData(typeof(MilestoneEventsPage), "New hero, much has happened"), InlineData(typeof(TracksPage), "The waves' chest is full")]
    public void EnterFirstTakesWhatWaits(Type type, string state)
    {
        using var world = Open(1280, 800);
        ((MenuPage)Activator.CreateInstance(type)!).Begin(state);
        world.Wait(1.5f);
        var taken = 0;
        foreach (var gift in KeyFocus.FindAll().OfType<Button>().Where(GoldButton.Gives)) gift.Clicked.Add(() => taken++);
        // Of several gifts the first one is framed before it is taken.
        Press(world, Key.Enter, Key.Enter);
        Assert.True(taken > 0);
    }

    private static void Press(World world, params Key[] keys)
    {
        foreach (var key in keys)
            foreach (var isDown in (bool[])[true, false])
            {
                Devices.Simulate(key, isDown);
                world.Wait(0.2f);
            }
        world.Wait(1);
    }
}
