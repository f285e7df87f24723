/*
 * Plays a user of the controls against a world of 200 by 200 and reads back what they hold, show
 * and tell. New places a control on the shared canvas, measured from its centre, so one without an
 * offset lies under the point (100, 100). Input comes by two ways: Devices.Simulate queues a
 * finger, key or text that the next _world.Step hands out, while EventRouter.TapAt takes effect
 * before it returns. Listeners fill lists along the way, and the asserts compare those lists,
 * order included. xUnit makes a new instance for each case, and Dispose ends its world.
 */
namespace Engine.Tests.Controls;

public sealed class ControlTests : IDisposable
{
    private readonly World _world = new(new(200, 200));
    /// <summary>
    /// Field initialisers run from top to bottom, so the world stands before the canvas is made in
    /// it.
    /// </summary>
    private readonly Canvas _canvas = new SceneObject("canvas", typeof(Canvas), typeof(Raycaster)).Get<Canvas>()!;

    public void Dispose() => _world.Dispose();

    /// <summary>
    /// The defaults give a square from 50 to 150 on both axes of the screen. With y 80 and height
    /// 20 a control reaches from 170 to 190, since y grows upwards; the points tapped in the tests
    /// are worked out this way. Without a parent it goes onto the canvas.
    /// </summary>
    private T New<T>(string name = "", Transform? parent = null, float width = 100, float height = 100, float x = 0, float y = 0) where T : Component
    {
        var o = new SceneObject(name, typeof(HitArea), typeof(T));
        o.Transform.SetParent(parent ?? _canvas.Transform, false);
        var r = o.Get<RectTransform>()!;
        (r.AnchoredPosition, r.SizeDelta) = (new(x, y), new(width, height));
        return o.Get<T>()!;
    }

    /// <summary>
    /// One step for each phase, so the controls see every phase in a frame of its own. It is the
    /// same finger 0 throughout, which joins the calls to one gesture.
    /// </summary>
    private void Touch(TouchPhase phase, float x, float y)
    {
        Devices.Simulate(new Finger(0, new(x, y), phase));
        _world.Step();
    }

    /// <summary>
    /// Both changes are queued at once, but a key is not let go in the frame in which it went down.
    /// The first step brings the press and the second the release, so the next Press begins with
    /// the key up.
    /// </summary>
    private void Press(Key key)
    {
        Devices.Simulate(key, true);
        Devices.Simulate(key, false);
        _world.Step();
        _world.Step();
    }

    /// <summary>
    /// Records each state in the order it comes and leaves out the base call.
    /// </summary>
    private class Shown : Button
    {
        public readonly List<ControlState> States = [];
        protected override void OnState(ControlState state, bool instant) => States.Add(state);
    }

    [Fact]
    public void AButtonShowsItsStatesAndWorksOnlyWhereGroupsLetIt()
    {
        var group = New<CanvasGroup>("group");
        var button = New<Shown>("button", group.Transform);
        int clicks = 0;
        List<Button> heard = [];
        button.Clicked.Add(() => clicks++);
        Button.AnyClicked.Add(heard.Add);
        Touch(TouchPhase.Began, 100, 100);
        Touch(TouchPhase.Ended, 100, 100);
        group.Interactable = false;
        // The group alone blocks this tap, as the button itself is still interactable; the next
        // tap finds it the other way round. Clicks therefore stay at the one from the touch.
        EventRouter.TapAt(new(100, 100));
        group.Interactable = true;
        button.Interactable = false;
        EventRouter.TapAt(new(100, 100));
        Assert.Equal(1, clicks);
        Assert.Equal([button], heard);
        // Normal comes first, the finger brings Highlighted and Pressed, and lifting it
        // Highlighted and Normal. Switching the group off and on adds Disabled and Normal, and
        // switching the button off adds the last Disabled. The two blocked taps add nothing.
        Assert.Equal([ControlState.Normal, ControlState.Highlighted, ControlState.Pressed, ControlState.Highlighted, ControlState.Normal, ControlState.Disabled, ControlState.Normal, ControlState.Disabled],
            button.States);
    }

    [Fact]
    public void OneToggleOfAGroupIsOn()
    {
        var group = new SceneObject("group").Add<ToggleGroup>();
        List<string> heard = [];
        // Three strips side by side: 95 to 105, 105 to 115 and 115 to 125. The taps at x 120 meet
        // the last one, named "2".
        var toggles = Enumerable.Range(0, 3).Select(i => New<Toggle>($"{i}", x: i * 10, width: 10)).ToArray();
        foreach (var t in toggles)
        {
            t.Group = group;
            t.Changed.Add(on => heard.Add($"{t.SceneObject.Name} {on}"));
        }
        _world.Step();
        // Nobody has chosen yet, but the group does not allow none, so its first toggle is on.
        // What that told is cleared before the taps.
        Assert.True(toggles[0].On);
        heard.Clear();
        EventRouter.TapAt(new(120, 100));
        // A second tap would turn the toggle off and leave the group with none, so it changes and
        // tells nothing.
        EventRouter.TapAt(new(120, 100));
        toggles[1].SetSilently(true);
        // The toggle that goes off tells before the one that comes on. SetSilently moved the
        // choice from "2" to "1" without a word from either.
        Assert.Equal(["0 False", "2 True"], heard);
        Assert.Equal([false, true, false], toggles.Select(t => t.On));
        group.AllowNone = true;
        toggles[1].On = false;
        Assert.DoesNotContain(toggles, t => t.On);
    }

    [Fact]
    public void ASliderTellsMovesButNotItsLimits()
    {
        var slider = New<Slider>();
        List<float> heard = [];
        slider.Changed.Add(heard.Add);
        (slider.Whole, slider.Min, slider.Max) = (true, 1, 11);
        // The value began at 0 and was lifted to the new minimum, which the list of heard values
        // must not contain.
        Assert.Equal(1, slider.Value);
        // The slider spans x 50 to 150 for the values 1 to 11. So 100 gives 6, 138 gives 1 + 0.88
        // * 10 = 9.8, rounded to 10, and 300 lies beyond the end and gives 11.
        Touch(TouchPhase.Began, 100, 100);
        Touch(TouchPhase.Moved, 138, 100);
        Touch(TouchPhase.Ended, 300, 100);
        // Pulls the value down from 11 to 4, again untold.
        slider.Max = 4;
        slider.SetSilently(2);
        Assert.Equal([6, 10, 11], heard);
        Assert.Equal(2, slider.Value);
    }

    [Fact]
    public void ADropdownOpensAListAndATapBesideClosesIt()
    {
        var choice = New<Dropdown>(height: 20, y: 80);
        choice.Options.AddRange(["one", "two", "three"]);
        List<int> heard = [];
        choice.Changed.Add(heard.Add);
        EventRouter.TapAt(new(100, 180));
        Assert.True(choice.IsOpen);
        // The dropdown counts as open right after the tap; a frame passes before its rows are read
        // and tapped.
        _world.Step();
        Assert.Equal(["one", "two", "three"], choice.GetInChildren<TextLabel>().Select(l => l.Text));
        // The list hangs from the lower edge at 170 in rows of 20, so 140 lies in the second row,
        // from 130 to 150.
        EventRouter.TapAt(new(100, 140));
        Assert.Equal((1, false), (choice.Index, choice.IsOpen));
        choice.Open();
        // This point is outside both the dropdown and its list: the tap closes the list and keeps
        // the choice.
        EventRouter.TapAt(new(10, 10));
        Assert.Equal((1, false), (choice.Index, choice.IsOpen));
        choice.SetSilently(2);
        // Told once, for the row that was tapped. Neither closing without a choice nor SetSilently
        // adds to it.
        Assert.Equal([1], heard);
    }

    /// <summary>Nobody could choose what lies below the window.</summary>
    [Fact]
    public void ADropdownAtTheLowerEdgeOpensUpwards()
    {
        var choice = New<Dropdown>(height: 20, y: -90);
        choice.Options.AddRange(["one", "two"]);
        choice.Open();
        _world.Step();
        // The dropdown fills y 0 to 20, so the rows stand above it. They still read from top to
        // bottom: "one" is at 40 to 60 and "two" at 20 to 40, next to the dropdown.
        EventRouter.TapAt(new(100, 30));
        Assert.Equal((1, false), (choice.Index, choice.IsOpen));
    }

    /// <summary>Nobody has to look for it in a long list, nor scroll back to it.</summary>
    [Fact]
    public void ALongListOpensAtWhatWasChosen()
    {
        var choice = New<Dropdown>(height: 20, y: 80);
        choice.Options.AddRange(Enumerable.Range(0, 20).Select(i => $"{i}"));
        choice.Index = 15;
        choice.Open();
        _world.Step();
        // Ten below the dropdown's edge is the topmost row in view. In an unscrolled list that
        // would be 0; 11 shows that the list has moved towards 15.
        EventRouter.TapAt(new(100, 160));
        Assert.Equal(11, choice.Index);
    }

    [Fact]
    public void WhatIsSwitchedOffStaysAsItIs()
    {
        var field = Field([]);
        field.Activate();
        Assert.True(field.Focused);
        // Switching a focused field off takes the focus from it at once, without a step.
        field.Interactable = false;
        Assert.False(field.Focused);
        // The three heights keep clear of each other and of the field, which fills y 80 to 120, so
        // each tap below has one control to meet. Were they on, the slider would go to 0.5, the
        // toggle on and the dropdown open.
        var (slider, toggle, choice) = (New<Slider>(height: 20, y: 80), New<Toggle>(height: 20, y: 50), New<Dropdown>(height: 20, y: -50));
        choice.Options.Add("one");
        foreach (var control in (Selectable[])[slider, toggle, choice])
            control.Interactable = false;
        foreach (float y in (float[])[180, 150, 50])
            EventRouter.TapAt(new(100, y));
        Assert.Equal((0f, false, false), (slider.Value, toggle.On, choice.IsOpen));
    }

    [Fact]
    public void ControlsShowHowTheyStand()
    {
        // All three share the centre of the canvas. The button is made last and so lies on top,
        // where the finger meets it.
        var (slider, toggle, button) = (New<Slider>(), New<Toggle>(), New<Button>());
        (slider.Handle, slider.Fill) = (New<Image>("handle", slider.Transform).RectTransform, New<Image>("fill", slider.Transform).RectTransform);
        slider.Value = 0.25f;
        // Both anchors of the handle go to the value, which moves it as a point; of the fill the
        // far anchor is checked, which stretches it.
        Assert.Equal((0.25f, 0.25f, 0.25f), (slider.Handle.AnchorMin.X, slider.Handle.AnchorMax.X, slider.Fill.AnchorMax.X));
        toggle.Mark = New<Image>("mark", toggle.Transform);
        Assert.False(toggle.Mark.Enabled);
        toggle.On = true;
        Assert.True(toggle.Mark.Enabled);
        // A finger feels nothing of a button: it gets darker when it is pressed, and stays dark when it is of no use.
        button.Target = New<Image>("face", button.Transform);
        // Red alone stands for the brightness. The list takes it at rest, pressed and switched
        // off, in this order.
        List<float> light = [button.Target.Tint.R];
        Touch(TouchPhase.Began, 100, 100);
        light.Add(button.Target.Tint.R);
        Touch(TouchPhase.Ended, 100, 100);
        button.Interactable = false;
        light.Add(button.Target.Tint.R);
        // Three distinct values in falling order mean that each state is strictly darker than the
        // one before.
        Assert.Equal(3, light.Distinct().Count());
        Assert.Equal(light.OrderDescending(), light);
        // Disabling the component, unlike making it not interactable, gives the face its resting
        // tint back.
        button.Enabled = false;
        Assert.Equal(light[0], button.Target.Tint.R);
    }

    /// <summary>
    /// Builds a field from 10 to 190 across and 80 to 120 up, and writes each of its events into
    /// the list with the text it carries. Cancelled is read while Ended is being told, so it has to
    /// be set by then.
    /// </summary>
    private InputField Field(List<string> heard)
    {
        var field = New<InputField>("field", width: 180, height: 40);
        field.Label = New<TextLabel>("label", field.Transform, 180, 40);
        // Leaves the taps to the field beneath, although the label covers all of it.
        field.Label.RaycastTarget = false;
        field.Changed.Add(t => heard.Add($"changed {t}"));
        field.Submitted.Add(t => heard.Add($"submitted {t}"));
        field.Ended.Add(t => heard.Add($"ended {t}{(field.Cancelled ? " cancelled" : "")}"));
        field.Focus.Add(t => heard.Add($"focus {t}"));
        return field;
    }

    [Fact]
    public void AnInputFieldTakesTextUntilItIsSubmittedCancelledOrLeft()
    {
        List<string> heard = [];
        var field = Field(heard);
        field.SetSilently("ab");
        // Typed while no field has the focus. The step uses it up, so it must not turn up once the
        // field is focused.
        Devices.Simulate("lost");
        _world.Step();
        // Behind the last letter, which puts the caret at the end: what is typed next follows
        // "ab".
        EventRouter.TapAt(new(180, 100));
        Devices.Simulate("c<b>");
        _world.Step();
        Press(Key.Enter);
        field.Activate();
        Press(Key.Backspace);
        // Escape brings back the text from when the field was activated. That is a change too, so
        // it is told before the end.
        Press(Key.Escape);
        field.Activate();
        EventRouter.TapAt(new(100, 10));
        Assert.Equal(["focus ab", "changed abc<b>", "submitted abc<b>", "ended abc<b>", "focus abc<b>", "changed abc<b", "changed abc<b>", "ended abc<b> cancelled",
            "focus abc<b>", "ended abc<b>"], heard);
        // Six glyphs for six characters: the label shows "<b>" as typed and does not take it for
        // markup.
        Assert.Equal((false, "abc<b>", 6), (field.Focused, field.Label.Text, field.Label.Glyphs.Count));
    }

    /// <summary>
    /// Caret counts characters in the order they are written, not from the left. In Hebrew the left
    /// edge is therefore the end of the text, 4, and the right edge its beginning, 0.
    /// </summary>
    [Theory]
    [InlineData("abcd", 0, 4)]
    [InlineData("שלום", 4, 0)]
    public void ATapSetsTheCaretWhereOneReads(string text, int left, int right)
    {
        var field = Field([]);
        field.SetSilently(text);
        EventRouter.TapAt(new(11, 100));
        Assert.Equal(left, field.Caret);
        EventRouter.TapAt(new(185, 100));
        Assert.Equal(right, field.Caret);
    }

    /// <summary>Whoever drags a list by a field does not want to write; a mouse has a wheel for that.</summary>
    [Theory, InlineData(0, false, false), InlineData(0, true, true), InlineData(Finger.LeftButton, false, true)]
    public void AFingerThatMovesSelectsOnlyWhereSomebodyWrites(int finger, bool isOpen, bool selects)
    {
        var field = Field([]);
        field.SetSilently("abcd");
        if (isOpen)
            field.Activate();
        // The way leads from before the first letter at 11 to behind the last at 185, which
        // selects 0 to 4 where selecting is allowed.
        foreach (var (phase, x) in new[] { (TouchPhase.Began, 11), (TouchPhase.Moved, 25), (TouchPhase.Moved, 185), (TouchPhase.Ended, 185) })
        {
            Devices.Simulate(new Finger(finger, new(x, 100), phase));
            _world.Step();
        }
        Assert.Equal(selects, field.Focused);
        if (selects)
            Assert.Equal((0, 4), (field.SelectionStart, field.Caret));
    }

    [Fact]
    public void AnInputFieldEditsWhatIsSelected()
    {
        var field = Field([]);
        (field.MultiLine, field.Limit, field.Text) = (true, 9, "one two\u0007three");
        // The limit is set before the text and cuts it to nine: seven for "one two", one for the
        // control character and one for "t".
        Assert.Equal("one two\u0007t", field.Text);
        field.Text = "one two";
        // Activating puts the caret at the end, so the selection is set afterwards.
        field.Activate();
        (field.Caret, field.SelectionStart) = (3, 0);
        Devices.Simulate("😀");
        _world.Step();
        Assert.Equal("😀 two", field.Text);
        // The emoji takes two chars. Left steps over both and Delete removes both, or half a
        // character would remain.
        Press(Key.Left);
        Press(Key.Delete);
        Assert.Equal((" two", 0), (field.Text, field.Caret));
        // Shift is held while Enter goes down, which gives a line break where Enter alone would
        // submit.
        Devices.Simulate(Key.LeftShift, true);
        Press(Key.Enter);
        Devices.Simulate(Key.LeftShift, false);
        // The break and " two" make five characters, so four of the nine digits fit under the
        // limit.
        Devices.Simulate("123456789");
        _world.Step();
        Assert.Equal("\n1234 two", field.Text);
        // From behind "1234" on the second line up to the first, which is empty and has the one
        // place 0.
        Press(Key.Up);
        Assert.Equal(0, field.Caret);
        field.ReadOnly = true;
        Press(Key.Delete);
        Assert.Equal("\n1234 two", field.Text);
    }

    /// <summary>
    /// The room is the limit less what stays. With three of six selected, three of "UVWXYZ" fit,
    /// whichever end holds the caret; with nothing selected a full field takes nothing.
    /// </summary>
    [Theory]
    [InlineData(0, 3, "XY", "XYdef")]
    [InlineData(3, 0, "UVWXYZ", "UVWdef")]
    [InlineData(0, 6, "UVWXYZ!", "UVWXYZ")]
    [InlineData(6, 6, "X", "abcdef")]
    public void AFullFieldTakesAsMuchAsItsSelectionMakesRoomFor(int from, int to, string typed, string expected)
    {
        var field = Field([]);
        (field.Limit, field.Text) = (6, "abcdef");
        field.Activate();
        (field.Caret, field.SelectionStart) = (to, from);
        Devices.Simulate(typed);
        _world.Step();
        Assert.Equal(expected, field.Text);
    }

    /// <summary>As in every other field of the system.</summary>
    [Theory]
    [InlineData("LeftControl+Backspace", "one ")]
    [InlineData("Home LeftControl+Delete", " two")]
    [InlineData("Home LeftControl+Right Backspace", "on two")]
    [InlineData("LeftControl+Left LeftShift+End Delete", "one ")]
    [InlineData("Up Delete", "ne two")]
    [InlineData("LeftControl+A Left Delete", "ne two")]
    [InlineData("LeftControl+A LeftControl+X", "")]
    [InlineData("LeftControl+A LeftControl+C End LeftControl+V", "one twoone two")]
    public void KeysEditATextAsPeopleAreUsedToIt(string keys, string expected)
    {
        var field = Field([]);
        field.Text = "one two";
        // The caret starts at the end, hence the last word goes with LeftControl+Backspace. After
        // LeftControl+A, Left drops the selection and goes to its start, so Delete takes just the
        // "o". LeftControl+Right stops behind "one", not before "two".
        field.Activate();
        Strike(keys);
        Assert.Equal(expected, field.Text);
    }

    /// <summary>
    /// A space parts one stroke from the next and a plus joins keys held together, by their names
    /// in Key. They are let go in reverse, so that LeftControl outlasts the letter it belongs to.
    /// Two steps bring the presses and then the releases.
    /// </summary>
    private void Strike(string keys)
    {
        foreach (string together in keys.Split(' '))
        {
            var all = together.Split('+').Select(Enum.Parse<Key>).ToList();
            foreach (var key in all)
                Devices.Simulate(key, true);
            foreach (var key in Enumerable.Reverse(all))
                Devices.Simulate(key, false);
            _world.Step();
            _world.Step();
        }
    }

    /// <summary>
    /// A secret shows one star for each character, and copying it leaves nothing of the word in the
    /// clipboard.
    /// </summary>
    [Theory]
    [InlineData(false, "word", "word")]
    [InlineData(true, "****", "")]
    public void ASecretIsNeitherShownNorCopied(bool isSecret, string shown, string copied)
    {
        var field = Field([]);
        (field.Secret, field.Text) = (isSecret, "word");
        field.Activate();
        Strike("LeftControl+A LeftControl+C");
        Assert.Equal((shown, copied), (field.Label.Text, Devices.Clipboard));
    }

    /// <summary>
    /// The pair \r\n counts as one break and \v as another. A field of one line turns each into a
    /// space, one of several lines into \n.
    /// </summary>
    [Theory]
    [InlineData(false, "a b c")]
    [InlineData(true, "a\nb\nc")]
    public void ATextFromElsewhereKeepsToTheLinesOfItsField(bool isMultiLine, string expected)
    {
        var field = Field([]);
        field.MultiLine = isMultiLine;
        field.Activate();
        Devices.Clipboard = "a\r\nb\vc";
        Strike("LeftControl+V");
        Assert.Equal(expected, field.Text);
    }

    /// <summary>Whoever has sent one message to others writes the next.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void AFieldStaysOpenOnlyWhereMoreIsWritten(bool staysOpen)
    {
        var field = Field([]);
        field.StaysOpen = staysOpen;
        field.Placeholder = New<TextLabel>("what to write", field.Transform);
        Assert.True(field.Placeholder.Enabled);
        field.Activate();
        Devices.Simulate("hello");
        _world.Step();
        Strike("Enter");
        // Enter leaves "hello" in the field, so the placeholder stays hidden in both cases.
        Assert.Equal((staysOpen, false), (field.Focused, field.Placeholder.Enabled));
        // What was sent does not come back.
        field.Text = "";
        // Escape has to lead back to the emptied text, also where the field has kept its focus
        // since "hello" was sent.
        field.Activate();
        Devices.Simulate("no");
        _world.Step();
        Strike("Escape");
        Assert.Equal("", field.Text);
    }

    /// <summary>
    /// Overrides the answer to being selected with nothing and does not call the base, so the field
    /// never takes the focus.
    /// </summary>
    private sealed class Unwilling : InputField
    {
        public override void OnSelect(PointerEvent e) { }
    }

    [Fact]
    public void AFieldMayRefuseToBeSelected()
    {
        var field = New<Unwilling>();
        EventRouter.TapAt(new(100, 100));
        field.Activate();
        Assert.False(field.Focused);
        // The router must let go of it as well, or a field that refuses would still count as
        // selected.
        Assert.Null(EventRouter.Selected);
    }
}
