/*
 * Tests that SubMenuManager shows one of several views at one place, and that a screen with a
 * disabled state hides its elements and reports changes. The small screens at the end count the
 * calls they get, so the tests can tell a view that was merely made from one that was shown. Views
 * are registered under an index first and loaded by that index afterwards.
 */
using Engine;

namespace KalnClient.Tests;

public sealed class SubMenuManagerTests : IDisposable
{
    private readonly World _world = new(new(540, 960));

    public void Dispose() => _world.Dispose();

    [Fact]
    public void OnlyTheChosenViewIsSeenAndNoneIsMadeUnasked()
    {
        var place = new SceneObject("Place").Transform;
        SubMenuManager views = new(place);
        TestMenu<FirstView> first = new(new SceneObject("First", typeof(RectTransform)).Add<FirstView>(), isTemplate: true);
        TestMenu<SecondView> second = new(new SceneObject("Second", typeof(RectTransform)).Add<SecondView>(), isTemplate: true);
        // The indices leave a gap and are added out of order, so a view has to be found by its
        // index and not by its turn.
        views.AddMenu(3, second);
        views.AddMenu(0, first);

        Assert.Same(first.Get(place), views.LoadMenu(0));
        Assert.Equal((1, false, false), (first.Get()!.Shown, views.IsHidden(), second.IsInstantiated()));
        // The result is null because the view at 3 is not a FirstView, yet it is loaded all the
        // same: the first one is hidden and the second one is current. Without callShow its
        // counter stays at 0.
        Assert.Null(views.LoadMenu<FirstView>(3, callShow: false));
        Assert.Equal((true, 0, place), (first.Get()!.IsHidden(), second.Get()!.Shown, views.CurrentScreen!.Transform.Parent));
        // Neither a free place nor one behind the last has a view.
        foreach (var index in (int[])[1, 4])
        {
            // Shows the first view again in each round, so that the empty index has something to
            // hide. Index 1 lies in the gap and 4 behind the last.
            views.LoadMenu(0);
            Assert.Null(views.LoadMenu(index));
            Assert.True(first.Get()!.IsHidden() && views.IsHidden());
        }
        views.LoadMenu(0);
        views.Hide();
        Assert.True(first.Get()!.IsHidden() && views.IsHidden());
    }

    [Fact]
    public void ADisabledScreenHidesItsElementsAndHearsOnlyOfChanges()
    {
        var screen = new SceneObject("Screen").Add<SeasonView>();
        // Four calls bring two changes: None at the start is already the state, SeasonEnding
        // counts once and its repetition not, and the way back to None is the second.
        foreach (var state in (ScreenDisabledState[])[ScreenDisabledState.None, ScreenDisabledState.SeasonEnding, ScreenDisabledState.SeasonEnding, ScreenDisabledState.None])
        {
            screen.SetScreenDisabledState(state);
            Assert.Equal((state == ScreenDisabledState.None, state != ScreenDisabledState.None), (screen.Element.ActiveSelf, screen.IsInDisabledState()));
        }
        Assert.Equal(2, screen.Updates);
    }

    private sealed class FirstView : Screen, IShowable
    {
        public int Shown { get; private set; }

        public void Show()
        {
            Shown++;
            SceneObject.SetActive(true);
        }
    }

    private sealed class SecondView : Screen, IShowable
    {
        public int Shown { get; private set; }
        public void Show() => Shown++;
    }

    private sealed class SeasonView : AScreenWithDisabledState
    {
        /// <summary>
        /// Property initializers run before the body of a constructor, so Element exists when it is
        /// put into the list.
        /// </summary>
        public SeasonView() => ElementsToHideWhenScreenIsDisabled = [Element];

        public SceneObject Element { get; } = new("Element");
        public int Updates { get; private set; }

        protected override void UpdateElementsForScreenDisabledStateInternal() => Updates++;
    }
}
