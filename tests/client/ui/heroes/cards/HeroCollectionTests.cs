/*
 * Checks the hero collection: which cards are shown and in what order, how sorting, filter and
 * search change that, and how a card leads to a hero's page. Most tests begin the page in a
 * prepared state, wait, act by taps and read the cards through Shown, which sorts them by their
 * place on the screen and so sees what a player sees. All scrolls through the list and joins what
 * Shown finds on the way. Others look at single cards and badges from the widget pool.
 */
using Engine;
using KalnMeta;

namespace KalnClient.Tests;

public sealed class HeroCollectionTests : IDisposable
{
    private readonly World _world = new(new(540, 960));

    public void Dispose() => _world.Dispose();

    private sealed class Listener : IGuiTrackingEventReceiver
    {
        /// <summary>
        /// Holds the element ids of generic interactions in the order in which they came; button
        /// interactions are not noted.
        /// </summary>
        public List<string?> Tapped { get; } = [];

        public void OnButtonInteraction(GuiId guiId, ButtonGuiElementId buttonGuiElementId, ActionTypeId actionTypeId) { }

        public void OnGenericGuiInteraction(GuiId guiId, string? elementId, ActionTypeId actionTypeId)
        {
            if (actionTypeId == ActionTypeId.GuiIsInteractedWith) Tapped.Add(elementId);
        }
    }

    [Fact]
    public void TheBarOfABadgeRisesOnceAllOfItIsSeen()
    {
        var menus = new HeroPartsPage().Begin("Parts");
        SceneObject parent = new("Badges", typeof(Canvas));
        var badge = menus.WidgetPool.GetInstance(GuiId.Unknown, menus.WidgetPool.GetTemplate<LaurelWidget>(130, 140), parent.Transform);
        var bar = badge.GetInChildren<RectProgressBar>(true)[0];
        // The bar goes from 4 to 12. It has to wait at 4, even for two seconds, until
        // OnFullyVisible says that somebody can see it rise.
        badge.Show(menus.Player.UnitProgression.GetUnlockedUnits()[0].Id, 12, LaurelWidget.BorderType.Shard, new(ShowAnimatedProgressBar: new(12, 20, 4, Animated: true)));
        _world.Wait(2);
        Assert.Equal((true, 4), (bar.ActiveAndEnabled, bar.CurrentProgress));
        badge.OnFullyVisible();
        _world.Wait(2);
        Assert.Equal(12, bar.CurrentProgress);
    }

    /// <summary>Row by row.</summary>
    private static IUnitModel[] Shown() => [.. SceneObject.FindAll<HeroWidget>().Where(card => card.UnitModel != null).Select(card => (card, At: card.RectTransform.OnScreen().Center))
        .OrderByDescending(it => MathF.Round(it.At.Y)).ThenBy(it => it.At.X).Select(it => it.card.UnitModel!)];

    /// <summary>Also those whom one has to scroll to.</summary>
    private IUnitModel[] All()
    {
        var scroll = SceneObject.FindAll<ScrollRect>().Single(it => it.ActiveAndEnabled);
        List<IUnitModel> all = [];
        // From the top, 1, down to 0 in steps of 0.05. Sums of such steps are not exact, so the
        // bound lies a little below 0, which keeps the last step from being lost, and Max holds
        // the position at 0.
        for (var at = 1f; at >= -0.04f; at -= 0.05f)
        {
            scroll.NormalizedPosition = new(0, MathF.Max(0, at));
            _world.Wait(0.1f);
            // Neighbouring positions show many of the same cards, so known ids are skipped. The
            // order from top to bottom is kept.
            all.AddRange(Shown().Where(unit => !all.Exists(it => it.Id == unit.Id)));
        }
        return [.. all];
    }

    [Fact]
    public void TheOrderIsTheSameAtTheNextStart()
    {
        // The test makes a world for each of four starts, so the one from the field has to go
        // first.
        _world.Dispose();
        var file = Path.Combine(Path.GetTempPath(), Path.GetRandomFileName());
        // Null is a start at which nothing is chosen, so it must repeat the order of the start
        // before. The list is filled at once, one start after the other, which is why the file can
        // be deleted right after it.
        List<string>[] orders = [.. new[] { "UI/SortMode_ByFaction", null, "UI/SortMode_ByPower", null }.Select(chosen =>
        {
            using World world = new(new(540, 960));
            // Set before the page begins, so that each start finds what the last one kept.
            Preferences.KeepIn(file);
            new KalnHomePage().Begin("Rich").viewCommandExecutor.ToHeroCollectionTab(true);
            world.Wait();
            if (chosen != null) world.Tap(chosen);
            world.Wait();
            return Shown().Select(it => it.Id).ToList();
        })];
        File.Delete(file);
        Assert.Equal(orders[0], orders[1]);
        Assert.Equal(orders[2], orders[3]);
        // If both ways of sorting gave the same order, the two checks above would prove nothing.
        Assert.NotEqual(orders[0], orders[2]);
    }

    [Fact]
    public void EverybodyIsThereInTheOrderThatThePlayerChose()
    {
        var menus = new HeroCollectionPage().Begin(HeroCollectionPage.Grown);
        _world.Wait();
        var all = menus.Player.UnitProgression.GetAllUnitsForCollectionScreen();
        var shown = All();
        Assert.Equal(all.Count, shown.Length);
        // The unlocked heroes at the beginning are as many as there are altogether, so none stands
        // behind a locked one.
        Assert.Equal(shown.Count(unit => !unit.IsLocked()), shown.TakeWhile(unit => !unit.IsLocked()).Count());
        var powers = shown.Where(unit => !unit.IsLocked()).Select(unit => unit.GetPower()).ToArray();
        Assert.Equal(powers.OrderDescending(), powers);

        _world.Tap("UI/SortMode_ByFaction");
        var factions = All().Select(unit => unit.GetProperties().FactionId).ToArray();
        Assert.Equal(all.Count, factions.Length);
        // Counts where a new faction begins. A A B gives 2 for two factions; A B A would give 3
        // for two, so a faction that is torn apart fails.
        Assert.Equal(factions.Distinct().Count(), factions.Where((faction, i) => i == 0 || factions[i - 1] != faction).Count());
        Assert.Equal(KalnHeroCollectionScreen.SortMode.ByFaction, menus.heroCollection.Get()!.GetExpectedSortMode());

        _world.Tap("UI/HeroCollection_Ready");
        Assert.All(Shown(), unit => Assert.True(unit.IsPendingUnlock() || menus.Player.ImprovementCalculator.GetForUnit(unit.Id).Level != ImprovementLevel.None));
        // The filter must leave somebody and leave somebody out, or the check before would say
        // little.
        Assert.InRange(Shown().Length, 1, all.Count - 1);

        _world.Tap("UI/Tabs_Home");
        // Cards of a page that was left must not be found, and they have to come back with it.
        Assert.Empty(Shown());
        _world.Tap("UI/Tabs_Heroes");
        Assert.NotEmpty(Shown());
    }

    [Fact]
    public void DevelopersFindAHeroByItsNameOrId()
    {
        var menus = new HeroCollectionPage().Begin(HeroCollectionPage.Grown);
        _world.Wait();
        Assert.DoesNotContain(SceneObject.FindAll<InputField>(), it => it.ActiveAndEnabled);
        // The last card in sight, so that finding him is not owed to his standing first.
        var sought = Shown()[^1];
        // The settings alone change nothing on the open page; Refresh brings the search field.
        menus.Settings = new() { AllowCheatMode = true, CheatMode = true };
        menus.heroCollection.Get()!.Refresh();
        var search = SceneObject.FindAll<InputField>().Single(it => it.ActiveAndEnabled);
        // Capitals show that the search does not depend on upper and lower case.
        search.Text = sought.Id.ToUpperInvariant();
        _world.Wait();
        Assert.Equal(sought.Id, Assert.Single(Shown()).Id);
        search.Text = "";
        _world.Wait();
        Assert.InRange(Shown().Length, 2, int.MaxValue);
    }

    [Fact]
    public void ItIsToldThatSomebodyOpensAHeroAndTurnsToTheNext()
    {
        var menus = new HeroCollectionPage().Begin(HeroCollectionPage.New);
        _world.Wait();
        List<string> told = [];
        // Put in after the page has opened, so what the opening itself tells is not recorded.
        menus.Tracking = TrackingTests.Recorder.Make("", told);
        _world.Tap(HeroWidget.GAMEOBJECT_NAME_FOR_TUTORIAL + Shown()[0].Id);
        menus.heroDetails.Get()!.OnNextHeroPressed();
        // One entry for the tap on the card and one for turning to the next hero, in this order
        // and without doubles.
        Assert.Equal(["GuiInteraction(2,1,0)", "GuiInteraction(7,1,0)"], told.FindAll(it => it.StartsWith("GuiInteraction", StringComparison.Ordinal) && it.EndsWith(",1,0)", StringComparison.Ordinal)));
    }

    /// <summary>Its list gives it a card when it comes into sight, which may be before the one before has come back.</summary>
    [Fact]
    public void AnEntryChangesTheCardThatShowsItNow()
    {
        var menus = new HeroCollectionPage().Begin(HeroCollectionPage.Grown);
        var template = menus.WidgetPool.GetTemplate<WrappedHeroWidget>(HeroWidgetView.Width, HeroWidgetView.Height);
        List<WrappedHeroWidgetData> tapped = [];
        WrappedHeroWidgetData entry = new() { unitModel = menus.Player.UnitProgression.GetUnlockedUnits()[0], Scale = 1.5f, onHeroTapped = (it, _, _) => tapped.Add(it) };
        // Two cards show the same entry at once, and the second is the one that counts now.
        var (first, second) = (Take(), Take());
        Assert.Equal(1.5f, first.HeroWidget.Transform.LocalScale.X);
        // The older card comes back late. This must not cut the entry off from the second, which
        // still has to react to selection and taps.
        first.ReturnToPool();
        entry.SetSelectionVisibility(true);
        Assert.True(second.HeroWidget.SelectionMarker.ActiveSelf);
        second.HeroWidget.HandleOnTapped();
        Assert.Equal([entry], tapped);
        second.ReturnToPool();
        // With its last card gone the entry must not keep a source for flyouts.
        Assert.Null(entry.FlyoutSource);
        entry.SetSelectionVisibility(false);
        entry.Scale = null;
        // The pool may hand out a card that was selected and enlarged before. Without selection
        // and with no scale given it has to show neither, so the scale is 1.
        var third = Take();
        Assert.Equal((false, 1), (third.HeroWidget.SelectionMarker.ActiveSelf, third.HeroWidget.Transform.LocalScale.X));

        WrappedHeroWidget Take()
        {
            var card = menus.WidgetPool.GetInstance(GuiId.HeroCollection, template, null);
            card.Show(entry);
            return card;
        }
    }

    /// <summary>Nobody could guess it.</summary>
    [Fact]
    public void AMarkOnACardTellsAPointerWhatItMeans()
    {
        var menus = new HeroCollectionPage().Begin(HeroCollectionPage.New);
        _world.Wait();
        var card = SceneObject.FindAll<HeroWidget>().First(it => it.UnitModel != null);
        card.SetBorrowedEffectVisibility(true);
        _world.Wait();
        // Asks what lies topmost under the middle of the mark and starts from there, so a mark
        // that the pointer cannot hit fails too.
        Explanation.Of(EventRouter.RaycastNow()(((RectTransform)card.BorrowedMarker.Transform).OnScreen().Center)[0])!.ShowAtRest();
        Assert.Contains("Borrowed", ((TooltipManager)menus.TooltipManager).GetCurrentTooltip()!.Lines, StringComparison.Ordinal);
    }

    [Fact]
    public void ATapOpensAHeroAndInAWideWindowARestingMouseShowsHimBefore()
    {
        // Set before the page begins, because only a wide window shows the chosen hero beside the
        // list.
        Display.Size = new(1280, 720);
        var menus = new HeroCollectionPage().Begin(HeroCollectionPage.New);
        _world.Wait();
        var (first, second, third) = (Shown()[0], Shown()[1], Shown()[2]);
        Assert.True(IsChosen(first));
        SceneObject.FindAll<HeroWidget>().Single(card => card.UnitModel?.Id == third.Id).Get<Explanation>()!.ShowAtRest();
        // Resting on a card moves the choice without opening the page.
        Assert.Equal((false, true), (IsChosen(first), IsChosen(third)));
        Listener taps = new();
        menus.GuiTrackingEventBroadcaster.Subscribe(taps);
        // The listener is subscribed before the tap, and the single id below shows that a tap is
        // told once.
        menus.TrackTaps();
        _world.Tap(HeroWidget.GAMEOBJECT_NAME_FOR_TUTORIAL + second.Id);
        Assert.Equal([second.Id], taps.Tapped);
        Assert.Equal(second.Id, menus.heroDetails.Get()!.GetCurrentUnit().Id);
        _world.Tap("UI/Tabs_Heroes");
        _world.Wait();
        // The hero who was opened is now the chosen one, not the one on whom the mouse rested.
        Assert.Equal((false, true), (IsChosen(third), IsChosen(second)));
        // Whoever stands there can be opened, also from a list without him.
        menus.Settings = new() { AllowCheatMode = true, CheatMode = true };
        menus.heroCollection.Get()!.Refresh();
        // A search that matches nobody empties the list, while the hero on the stage stays and can
        // still be opened.
        SceneObject.FindAll<InputField>().Single(it => it.ActiveAndEnabled).Text = "nobody";
        _world.Wait();
        Assert.Empty(Shown());
        _world.Tap("UI/HeroCollection_Open");
        Assert.Equal(second.Id, menus.heroDetails.Get()!.GetCurrentUnit().Id);
        _world.Tap("UI/Tabs_Heroes");
        _world.Wait();
        // Pulled upright the page shows its list only.
        Display.Size = new(540, 960);
        // The page is open while the window changes, so it needs time to arrange itself anew.
        _world.Wait();
        Assert.Empty(Taps.Buttons("UI/HeroCollection_Open"));
        Assert.NotEmpty(Shown());

        // Single demands exactly one card for the hero, so this works only for those whose card is
        // in sight.
        static bool IsChosen(IUnitModel unit) => SceneObject.FindAll<HeroWidget>().Single(card => card.UnitModel?.Id == unit.Id).SelectionMarker.ActiveSelf;
    }
}
