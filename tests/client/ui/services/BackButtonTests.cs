/*
 * Exercises the stack of elements that take the back key, using small fakes instead of screens.
 * Add registers a fake whose press is noted in _pressed and which, if it closes, unregisters
 * itself from within that press, so the manager's stack changes while it is working through it.
 * The order of names in _pressed then shows whom the manager pressed and where it stopped.
 */
namespace KalnClient.Tests;

public class BackButtonTests
{
    private readonly BackButtonManager _manager = new(null);
    private readonly List<string> _pressed = [];

    [Fact]
    public void OnlyTheTopIsPressedAndWhatStaysOnTopStaysThere()
    {
        Add("battle");
        var dialog = Add("dialog", closes: true, alwaysOnTop: true);
        Add("popup", closes: true);
        // The popup was registered later, yet the dialog keeps its place above it.
        Assert.True(_manager.IsTopMostElement(dialog));
        Assert.True(_manager.TryToCloseAllPopupsByPressingBackButtonForAll());
        _manager.HandleOnBackButtonDown();
        // The attempt closes dialog and popup and stops before the battle, which wouldn't close.
        // The single key press afterwards reaches the battle.
        Assert.Equal(["dialog", "popup", "battle"], _pressed);
    }

    [Fact]
    public void TheWayToAnElementIsFreeOrNothingOnItCloses()
    {
        var (changes, battle) = (new Changes(), Add("battle"));
        _manager.AddListener(changes);
        Add("popup", closes: true);
        var stubborn = Add("stubborn");
        Add("message", closes: true);
        Assert.False(_manager.TryToReachEntityByPressingBackButtonForAll(battle));
        // The stubborn element blocks the way, and this is found out before anything is pressed:
        // even the message above it stays.
        Assert.Empty(_pressed);
        Assert.True(_manager.TryToReachEntityByPressingBackButtonForAll(stubborn));
        _manager.Unregister(stubborn);
        Assert.True(_manager.TryToReachEntityByPressingBackButtonForAll(battle));
        // Battle was registered before the listener came. Three registrations and three removals
        // follow, which makes 6.
        Assert.Equal(("message popup", 6), (string.Join(" ", _pressed), changes.Count));
        _manager.RemoveListener(changes);
        _manager.Unregister(battle);
        Assert.Equal((false, 6), (_manager.CanReachEntityIfBackButtonWerePressedForAll(battle), changes.Count));
    }

    private sealed class Changes : IBackButtonStackListener
    {
        public int Count { get; private set; }
        public void OnBackButtonStackChanged() => Count++;
    }

    [Fact]
    public void AnElementThatIgnoresTheKeyEndsTheAttempt()
    {
        Add("battle");
        Add("stubborn", claimsToClose: true);
        Assert.False(_manager.TryToCloseAllPopupsByPressingBackButtonForAll());
        // The element promises to close but stays registered. It is pressed once and the attempt
        // gives up, where trying on would never end.
        Assert.Equal(["stubborn"], _pressed);
    }

    private Element Add(string name, bool closes = false, bool claimsToClose = false, bool alwaysOnTop = false)
    {
        Element element = new(closes || claimsToClose, alwaysOnTop);
        // Set after construction, as the action needs the element itself to unregister it.
        element.Pressed = () =>
        {
            _pressed.Add(name);
            if (closes) _manager.Unregister(element);
        };
        _manager.Register(element);
        return element;
    }

    private sealed class Element(bool closes, bool alwaysOnTop) : IBackButtonControlled
    {
        public Action Pressed = null!;
        public bool IsPopup => closes;
        public bool ShouldBeAlwaysOnTop => alwaysOnTop;
        public bool WouldUnregisterFromManagerIfBackButtonWerePressed() => closes;
        public void HandleOnBackButtonPressed() => Pressed();
    }
}
