/*
 * Plays fingers and mouse buttons into a world and checks which handlers hear what, and in which
 * order. Touch puts one finger state into Devices and runs one frame; the components derived from
 * Part write their name and the event into one list, which Heard hands out and empties, so that an
 * assertion sees what came since the last one. TapAt and Send go to EventRouter directly, without
 * a frame run by the test. Several tests are about timing: the frames between a change of the
 * scene and the next touch decide who is tapped.
 */
namespace Engine.Tests.Events;

public sealed class PointerTests : IDisposable
{
    private readonly World _world = new(new(200, 200));
    private readonly List<string> _heard = [];
    private readonly Canvas _canvas;

    public PointerTests()
    {
        Part.Heard = _heard;
        _canvas = new SceneObject("canvas", typeof(Canvas), typeof(Raycaster)).Get<Canvas>()!;
    }

    public void Dispose() => _world.Dispose();

    private abstract class Part : Behaviour
    {
        /// <summary>
        /// Components are made from their type and get no list handed in, so they find it here. The
        /// constructor of the tests fills the slot before any part exists; it belongs to the
        /// thread, so another thread needs its own list.
        /// </summary>
        [ThreadStatic] public static List<string>? Heard;
        protected void Hear(string what) => Heard!.Add($"{SceneObject.Name} {what}");
    }

    private class Scroller : Part, IPotentialDrag, IBeginDrag, IDrag, IEndDrag
    {
        public void OnPotentialDrag(PointerEvent e) => Hear("potential");
        public virtual void OnBeginDrag(PointerEvent e) => Hear("begin");
        public void OnDrag(PointerEvent e) => Hear($"drag {e.Delta.X}");
        public void OnEndDrag(PointerEvent e) => Hear("end");
    }

    private class Tapped : Part, IPointerDown, IPointerUp, IPointerClick
    {
        public Action? Clicked;
        public void OnPointerDown(PointerEvent e) => Hear("down");
        public void OnPointerUp(PointerEvent e) => Hear("up");
        public void OnPointerClick(PointerEvent e)
        {
            Hear("click");
            Clicked?.Invoke();
        }
    }

    /// <summary>
    /// Takes drags and clicks on one object, where a Tapped inside a Scroller splits them between
    /// child and parent.
    /// </summary>
    private sealed class Forwarder : Scroller, IPointerClick
    {
        public void OnPointerClick(PointerEvent e) => Hear("click");
    }

    /// <summary>
    /// The HitArea makes the object reachable for a pointer. From the middle of a canvas, the
    /// default size covers 50 to 150.
    /// </summary>
    private T New<T>(Transform parent, string name, float x = 0, float size = 100) where T : Component
    {
        var o = new SceneObject(name, typeof(HitArea), typeof(T));
        o.Transform.SetParent(parent, false);
        var r = o.Get<RectTransform>()!;
        (r.AnchoredPosition, r.SizeDelta) = (new(x, 0), new(size));
        return o.Get<T>()!;
    }

    /// <summary>
    /// One call is one frame. A tap therefore lasts two frames, and a jump in x between two calls
    /// arrives as a single movement.
    /// </summary>
    private void Touch(TouchPhase phase, float x)
    {
        Devices.Simulate(new Finger(0, new(x, 100), phase));
        _world.Step();
    }

    private string Heard()
    {
        string all = string.Join(", ", _heard);
        _heard.Clear();
        return all;
    }

    [Fact]
    public void ATapIsAClickAndADragOfTheListIsNot()
    {
        var page = New<Scroller>(_canvas.Transform, "page", size: 200);
        var list = New<Scroller>(page.Transform, "list");
        New<Tapped>(list.Transform, "button");

        Touch(TouchPhase.Began, 100);
        Touch(TouchPhase.Moved, 105);
        Touch(TouchPhase.Ended, 105);
        // Five pixels are not yet a drag. The list hears of a possible one when the finger comes
        // down, as the nearest above the button that takes drags; the page hears nothing.
        Assert.Equal("button down, list potential, button up, button click", Heard());

        Touch(TouchPhase.Began, 100);
        Touch(TouchPhase.Moved, 111);
        Touch(TouchPhase.Stationary, 111);
        Touch(TouchPhase.Moved, 105);
        Touch(TouchPhase.Ended, 105);
        // At 11 pixels the list takes over: the button hears up before the drag begins and gets no
        // click, though the finger ends 5 pixels from its start. The first delta is the whole way,
        // 111 - 100; the frame at rest sends nothing; then 105 - 111 gives -6.
        Assert.Equal("button down, list potential, button up, list begin, list drag 11, list drag -6, list end", Heard());

        // The inner list is switched off: the page takes its place.
        list.Enabled = false;
        Touch(TouchPhase.Began, 100);
        Touch(TouchPhase.Cancelled, 100);
        // A cancelled touch still releases the button with up, but does not click it.
        Assert.Equal("button down, page potential, button up", Heard());
    }

    [Fact]
    public void AFaultOfOneKeepsNobodyElseFromATap()
    {
        var first = New<Tapped>(_canvas.Transform, "button");
        first.Clicked = () => throw new InvalidOperationException("broken");
        first.SceneObject.Add<Forwarder>();
        EventRouter.TapAt(new(100, 100));
        // Tapped writes its line before it throws, so a second entry means that the Forwarder on
        // the same object was reached as well. The end alone is compared, as other events come
        // before the clicks.
        Assert.EndsWith("button click, button click", Heard());
    }

    /// <summary>It moves the board, also where something lies over it.</summary>
    [Fact]
    public void TheMiddleButtonPressesNothing()
    {
        New<Tapped>(_canvas.Transform, "button");
        // The left button goes through the same two frames, which shows that a press at this place
        // would have been heard.
        foreach (var (button, heard) in new[] { (Finger.MiddleButton, ""), (Finger.LeftButton, "button down, button up, button click") })
        {
            foreach (var phase in (TouchPhase[])[TouchPhase.Began, TouchPhase.Ended])
            {
                Devices.Simulate(new Finger(button, new(100, 100), phase));
                _world.Step();
            }
            Assert.Equal(heard, Heard());
        }
    }

    [Fact]
    public void AButtonThatPassesDragsOnIsClickedBeforeTheDragEnds()
    {
        New<Forwarder>(_canvas.Transform, "button");
        Touch(TouchPhase.Began, 100);
        Touch(TouchPhase.Moved, 120);
        Touch(TouchPhase.Ended, 120);
        // The pressed and the dragged object are one here, so the drag does not take the press
        // away. At 120 the finger is still over the button, which ends at 150.
        Assert.Equal("button potential, button begin, button drag 20, button click, button end", Heard());

        Touch(TouchPhase.Began, 100);
        Touch(TouchPhase.Ended, 180);
        // The jump to 180 arrives together with the lift, so begin, a drag of 80 and end come from
        // one frame. The finger is then outside the button and no click follows.
        Assert.Equal("button potential, button begin, button drag 80, button end", Heard());
    }

    [Theory, InlineData(0, true), InlineData(4, true), InlineData(40, false)]
    public void WhatSlidesAwayOrIsCoveredUnderAFingerIsStillTapped(float moved, bool isTapped)
    {
        // Both ways take the button from under the finger between down and up: one moves it 300
        // upwards, off a screen of 200, the other lays a larger one over it. A lift within 4
        // pixels still counts for what was pressed, one after 40 does not, and the cover hears
        // nothing in either case.
        foreach (bool slides in (bool[])[true, false])
        {
            var button = New<Tapped>(_canvas.Transform, "button");
            Touch(TouchPhase.Began, 100);
            var cover = slides ? null : New<Tapped>(_canvas.Transform, "cover", size: 200);
            if (slides)
                button.Get<RectTransform>()!.AnchoredPosition = new(0, 300);
            Touch(TouchPhase.Ended, 100 + moved);
            Assert.Equal("button down, button up" + (isTapped ? ", button click" : ""), Heard());
            EngineObject.DestroyNow(button.SceneObject);
            if (cover is not null)
                EngineObject.DestroyNow(cover.SceneObject);
            // The next one is no second of two quick taps.
            for (int i = 0; i < 60; i++)
                _world.Step();
        }
    }

    /// <summary>A finger that comes down in the frame after something has come was on its way before.</summary>
    [Theory, InlineData(false, 1, "page"), InlineData(false, 2, "popup"), InlineData(true, 1, ""), InlineData(true, 60, "popup")]
    public void NobodyTapsWhatHeHasNotSeen(bool isOpenedByTap, int frames, string tapped)
    {
        _world.Paint = static () => { };
        var page = New<Tapped>(_canvas.Transform, "page");
        var above = new SceneObject("above", typeof(Canvas), typeof(Raycaster)).Get<Canvas>()!;
        above.SortingOrder = 1;
        New<Tapped>(above.Transform, "popup");
        above.SceneObject.SetActive(false);
        // Four frames let the page settle, so that the popup is the one new thing in the scene.
        for (int i = 0; i < 4; i++)
            _world.Step();
        if (isOpenedByTap)
        {
            page.Clicked = () => above.SceneObject.SetActive(true);
            Touch(TouchPhase.Began, 100);
            Touch(TouchPhase.Ended, 100);
            page.Clicked = null;
        }
        else
            above.SceneObject.SetActive(true);
        // Touch runs a frame of its own, so the loop runs one less. With 1 the finger comes down
        // in the very next frame: the page gets the tap if the test opened the popup, and nobody
        // gets it if a tap did. With 2 the popup opened by the test takes it.
        for (int i = 1; i < frames; i++)
            _world.Step();
        _heard.Clear();
        Touch(TouchPhase.Began, 100);
        Touch(TouchPhase.Ended, 100);
        Assert.Equal(tapped == "" ? "" : $"{tapped} down, {tapped} up, {tapped} click", Heard());
    }

    /// <summary>Whoever taps twice has not aimed at what the first tap has brought there. The same button may be tapped as fast as one can.</summary>
    /// <param name="seconds">A frame that shows something for the first time may take long, and the second tap is heard two frames later.</param>
    [Theory, InlineData(false, 100, 5, ""), InlineData(true, 100, 5, "first"), InlineData(false, 130, 5, "other"), InlineData(false, 100, 60, "other"), InlineData(false, 100, 1, "", 1)]
    public void TheSecondOfTwoQuickTapsMeansNothingElse(bool stays, float secondAt, int frames, string tapped, float seconds = 1 / 60f)
    {
        var first = New<Tapped>(_canvas.Transform, "first");
        var other = New<Tapped>(_canvas.Transform, "other");
        other.SceneObject.SetActive(false);
        // Both buttons lie on the same spot. The first click either swaps them or leaves things as
        // they are, so the second tap meets a stranger or the same button.
        first.Clicked = () =>
        {
            first.SceneObject.SetActive(stays);
            other.SceneObject.SetActive(!stays);
        };
        Touch(TouchPhase.Began, 100);
        Touch(TouchPhase.Ended, 100);
        // After 5 short frames the newcomer gets no click at 100, but does at 130, which is 30
        // pixels away; after 60 frames it gets one at 100 too. A single frame of a whole second
        // does not free it, so elapsed time alone does not decide.
        for (int i = 0; i < frames; i++)
            _world.Step(seconds);
        _heard.Clear();
        Touch(TouchPhase.Began, secondAt);
        Touch(TouchPhase.Ended, secondAt);
        // Clicks alone are compared, which leaves open whether the second press is heard as down
        // and up.
        Assert.Equal(tapped == "" ? [] : [$"{tapped} click"], _heard.Where(it => it.EndsWith("click", StringComparison.Ordinal)));
    }

    /// <summary>The way back lies where the last page had its own, and whoever turns the wheel chooses what comes under the pointer.</summary>
    [Theory, InlineData(false, false, 5, ""), InlineData(true, false, 5, "next"), InlineData(true, false, 1, "next"), InlineData(false, true, 5, "next")]
    public void TheSecondOfTwoQuickTapsMeansWhatWasWantedThere(bool isSameRole, bool isScrolled, int frames, string tapped)
    {
        _world.Paint = static () => { };
        var page = new SceneObject("page", typeof(Canvas), typeof(Raycaster));
        var (first, next) = (New<Button>(_canvas.Transform, "first"), New<Button>(page.Transform, "next"));
        (first.Role, next.Role) = ("back", isSameRole ? "back" : null);
        first.Clicked.Add(() =>
        {
            first.SceneObject.SetActive(false);
            page.SetActive(true);
        });
        // Button is no Part and writes nothing into the list itself, so Heard returns just this
        // word, once for each click.
        next.Clicked.Add(() => _heard.Add("next"));
        page.SetActive(false);
        for (int i = 0; i < 4; i++)
            _world.Step();
        Touch(TouchPhase.Began, 100);
        Touch(TouchPhase.Ended, 100);
        // The wheel turns between the two taps, and then the second one reaches next although the
        // roles differ.
        if (isScrolled)
            Devices.Turn(new(0, 1));
        // With 1 the loop is empty and the second finger comes down right after the frame that
        // opened the page. The shared role lets even this tap through, while the popup in
        // NobodyTapsWhatHeHasNotSeen takes none that soon after a tap.
        for (int i = 1; i < frames; i++)
            _world.Step();
        Touch(TouchPhase.Began, 100);
        Touch(TouchPhase.Ended, 100);
        Assert.Equal(tapped, Heard());
    }

    [Fact]
    public void APageWhosePictureIsStillHeldBackTakesNoTap()
    {
        (Pace.IsSpread, _world.Paint) = (true, static () =>
        {
            // Something of the page is still to be drawn.
            Pace.Owe();
            Pace.KeepsPicture();
        });
        try
        {
            // The bar covers 70 to 130. A tap at 20 can thus meet the page alone, and one at 100
            // meets both, with the bar in front because the page is sorted below it.
            var bar = New<Tapped>(_canvas.Transform, "bar", size: 60);
            for (int i = 0; i < 4; i++)
                _world.Step();
            Pace.Hold();
            var page = new SceneObject("page", typeof(Canvas), typeof(Raycaster)).Get<Canvas>()!;
            page.SortingOrder = -1;
            New<Tapped>(page.Transform, "unseen", size: 200);
            for (int i = 0; i < 5; i++)
                _world.Step();
            // Had the hold ended within the five frames, the silence at 20 would not be due to it.
            Assert.True(Pace.IsHolding);
            Touch(TouchPhase.Began, 20);
            Touch(TouchPhase.Ended, 20);
            Assert.Equal("", Heard());
            Touch(TouchPhase.Began, 100);
            Touch(TouchPhase.Ended, 100);
            Assert.Equal("bar down, bar up, bar click", Heard());
            // From here on nothing is owed, and within three frames the page takes a tap where it
            // took none before.
            _world.Paint = static () => Pace.KeepsPicture();
            for (int i = 0; i < 3; i++)
                _world.Step();
            Touch(TouchPhase.Began, 20);
            Touch(TouchPhase.Ended, 20);
            Assert.Equal("unseen down, unseen up, unseen click", Heard());
        }
        finally
        {
            // The setting is static and outlives the world, so it is put back even when an
            // assertion fails; otherwise later tests would run with it.
            Pace.IsSpread = false;
        }
    }

    /// <summary>Closes what it shows when a finger is lifted, except in the frame that opened it.</summary>
    private sealed class Tooltip : Behaviour
    {
        public bool Open;
        private bool _opened;

        public void Show() => Open = _opened = true;

        /// <summary>
        /// The click is sent earlier in the same frame, so the lift that called Show is still among
        /// the fingers here. _opened skips that one check and is cleared after it; cleared before,
        /// the tooltip would close at once.
        /// </summary>
        protected override void OnLateFrame()
        {
            if (!_opened && Devices.Fingers.Any(f => f.Phase == TouchPhase.Ended))
                Open = false;
            _opened = false;
        }
    }

    [Fact]
    public void ATapThatOpensATooltipDoesNotCloseIt()
    {
        var tooltip = new SceneObject("tooltip").Add<Tooltip>();
        New<Tapped>(_canvas.Transform, "button").Clicked = tooltip.Show;
        Touch(TouchPhase.Began, 100);
        Touch(TouchPhase.Ended, 100);
        // By now _opened is cleared, so a lift that was still reported in the following frame
        // would close the tooltip.
        _world.Step();
        Assert.True(tooltip.Open);
        Touch(TouchPhase.Began, 10);
        Assert.True(tooltip.Open);
        // At 10 the finger is outside the button, so nothing calls Show and the lift closes the
        // tooltip.
        Touch(TouchPhase.Ended, 10);
        Assert.False(tooltip.Open);
    }

    private sealed class Field : Part, ISelect, IDeselect, IPointerClick, IPointerEnter, IPointerExit
    {
        public void OnPointerClick(PointerEvent e) => EventRouter.Selected = SceneObject;
        public void OnSelect(PointerEvent e) => Hear("selected");
        public void OnDeselect(PointerEvent e) => Hear("deselected");
        public void OnPointerEnter(PointerEvent e) => Hear("enter");
        public void OnPointerExit(PointerEvent e) => Hear("exit");
    }

    [Fact]
    public void SelectionAndHoverFollowThePointer()
    {
        var (a, b) = (New<Field>(_canvas.Transform, "a", -50), New<Field>(_canvas.Transform, "b", 50));
        EventRouter.TapAt(new(50, 100));
        // Here a covers 0 to 100 and b 100 to 200. TapAt also takes the pointer away again, hence
        // the exit, while the selection stays. On the next tap the old one hears of its loss
        // before the new one is told.
        Assert.Equal("a enter, a selected, a exit", Heard());
        EventRouter.TapAt(new(150, 100));
        Assert.Equal("b enter, a deselected, b selected, b exit", Heard());
        Assert.Same(b.SceneObject, EventRouter.Selected);
        EngineObject.Destroy(b.SceneObject);
        _world.Step();
        _world.Step();
        // The selection must not go on holding an object that is gone.
        Assert.Null(EventRouter.Selected);
        _heard.Clear();

        Assert.True(EventRouter.Send<ISelect>(a.SceneObject, h => h.OnSelect(new())));
        // Send returns whether somebody took the event. Field does not implement IDrag, so the
        // callback is not run and the answer is false.
        Assert.False(EventRouter.Send<IDrag>(a.SceneObject, h => h.OnDrag(new())));
        Assert.Equal("a selected", Heard());
    }
}
