using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>One element on a panel of the developers' menu. A panel is a list of these, which <see cref="DebugElementsListWidget"/> shows.</summary>
/// <param name="Text">The text in English, for developers.</param>
public abstract record DebugElement(string Text)
{
    /// <summary>The beginning of the names of dangerous controls, so that tests that tap all controls can leave them out.</summary>
    public const string Danger = "Danger! ";

    /// <summary>An explanation, if the text does not tell enough.</summary>
    public string Note { get; init; } = "";

    /// <summary>Whether the game ends, hangs, loses its data or waits for a person after the control was used.</summary>
    public bool IsDangerous { get; init; }
}

/// <summary>A heading for the elements below it.</summary>
public sealed record DebugHeading(string Text) : DebugElement(Text);

/// <summary>A text that is updated all the time.</summary>
public sealed record DebugText(Func<string> Now) : DebugElement("");

/// <summary>A button. Neighbouring buttons stand in rows.</summary>
public sealed record DebugButton(string Text, Action OnTap) : DebugElement(Text)
{
    /// <summary>The question that is asked first, if the button destroys something for good.</summary>
    public string? Question { get; init; }

    /// <summary>Returns the reason why the button can't work at the moment, which is shown instead; null if it can.</summary>
    public Func<string?>? Obstacle { get; init; }

    /// <summary>Whether the button is shown as switched off, until the panel is filled again.</summary>
    public bool IsOff { get; init; }

    /// <summary>Whether a second tap is needed. For actions that should not happen by mistake, but do not need a question.</summary>
    public bool NeedsSecondTap { get; init; }

    /// <summary>Whether the state that the button leads to is the present one.</summary>
    public bool IsChosen { get; init; }

    /// <summary>Whether the button has a line for itself, as its text comes from elsewhere and can have any length.</summary>
    public bool IsWide { get; init; }
}

/// <summary>A switch.</summary>
public sealed record DebugToggle(string Text, Func<bool> IsOn, Action<bool> Set) : DebugElement(Text);

/// <summary>A whole number between two limits, which can be drawn or typed.</summary>
public sealed record DebugNumber(string Text, int Least, int Most, Func<int> Get, Action<int> Set) : DebugElement(Text);

/// <summary>A choice between several options.</summary>
public sealed record DebugChoice(string Text, IReadOnlyList<string> Options, Func<int> Get, Action<int> Set) : DebugElement(Text);

/// <summary>A field to type in.</summary>
public sealed record DebugInput(string Text, Func<string> Get, Action<string> Set) : DebugElement(Text)
{
    /// <summary>Whether the typed text is hidden.</summary>
    public bool IsSecret { get; init; }
}

/// <summary>Shows elements below each other, in as many columns as there is room for.</summary>
public sealed class DebugElementsListWidget : Behaviour
{
    private const float ButtonWidth = 290, ToggleWidth = 440, NumberWidth = 150, NumberHeight = 72;

    private MenuSystems _menus = null!;
    private Action _onChanged = null!;

    /// <param name="onChanged">Called after a change, as other elements may have to be shown then.</param>
    public static DebugElementsListWidget Create(EngineObject parent, MenuSystems? menus, Action onChanged)
    {
        var it = Stack(parent, 12).SceneObject.Add<DebugElementsListWidget>();
        (it._menus, it._onChanged) = (menus!, onChanged);
        return it;
    }

    public void Show(IEnumerable<DebugElement> elements)
    {
        foreach (var child in Transform.ToArray())
        {
            child.SceneObject.SetActive(false);
            Destroy(child.SceneObject);
        }
        (Type? kind, EngineObject place) = (null, this);
        foreach (var element in elements)
        {
            if (element.GetType() != kind) place = element is DebugButton { IsWide: false } ? Grid(this, ButtonWidth, 12) : element is DebugToggle ? Grid(this, ToggleWidth, 12) : this;
            kind = element.GetType();
            Make(element, place);
        }
        Layout.MarkDirty(RectTransform);
    }

    private void Make(DebugElement element, EngineObject place)
    {
        switch (element)
        {
            case DebugHeading: Text(element.Text, "heading", place); break;
            case DebugText text: Text("", "body", place).SceneObject.Add<LiveText>().Now = text.Now; break;
            case DebugButton button:
                ConfirmCheatButton? second = null;
                var made = Act(element.Text, button.IsOff ? "button.off" : button.IsDangerous ? "button.danger" : button.IsChosen ? "button.chosen" : "button", place, () =>
                {
                    if (second != null) second.HandleOnTap();
                    else Press(button);
                });
                // The text becomes smaller if it is long, so that all of it can be read.
                var words = made.GetInChildren<TextLabel>(inactive: true)[0];
                (words.Wrap, words.Ellipsis) = (!button.IsWide, button.IsWide);
                if (button.NeedsSecondTap) second = ConfirmCheatButton.On(made, words, () => Press(button));
                if (element.IsDangerous) made.SceneObject.Name = DebugElement.Danger + element.Text;
                break;
            case DebugToggle toggle:
                var row = Stack(place, 2, "row");
                var control = Switch(element.Text, row, toggle.IsOn(), isOn =>
                {
                    toggle.Set(isOn);
                    _onChanged();
                });
                if (element.IsDangerous) control.SceneObject.Name = DebugElement.Danger + element.Text;
                if (element.Note != "") Text(element.Note, "caption", row);
                return;
            case DebugNumber number:
                var line = Row(place);
                Text(element.Text, "body", line).Grow();
                var slider = Shape.New<Slider>(element.Text, "slider", line).Grow();
                (slider.Min, slider.Max, slider.Whole) = (number.Least, Math.Max(number.Least, number.Most), true);
                var value = Shape.New<InputField>($"{element.Text}, typed", "input", line).Size(NumberWidth, NumberHeight);
                Tell();
                slider.Changed.Add(to =>
                {
                    number.Set((int)to);
                    Tell();
                });
                value.Ended.Add(typed =>
                {
                    if (int.TryParse(typed, out var to) && to != number.Get()) number.Set(Math.Clamp(to, number.Least, Math.Max(number.Least, number.Most)));
                    Tell();
                });

                void Tell()
                {
                    slider.SetSilently(number.Get());
                    value.SetSilently($"{number.Get()}");
                }
                break;
            case DebugChoice choice:
                var dropdown = DebugDropdownWithText.Create(element.Text, place).Dropdown;
                dropdown.Options.AddRange(choice.Options);
                dropdown.SetSilently(choice.Get());
                dropdown.Changed.Add(to =>
                {
                    choice.Set(to);
                    _onChanged();
                });
                break;
            case DebugInput input:
                var field = Shape.New<InputField>(element.Text, "input", place);
                (field.Placeholder.Text, field.Secret, field.Text) = (input.Text, input.IsSecret, input.Get());
                field.Changed.Add(input.Set);
                break;
        }
        // Several buttons can stand above the note, so it names its own.
        if (element.Note != "") Text(element is DebugButton ? $"{element.Text}: {element.Note}" : element.Note, "caption", this);
    }

    private void Press(DebugButton button)
    {
        if (button.Obstacle?.Invoke() is { } obstacle) _menus.messagePopup.Get()!.Show(obstacle);
        else if (button.Question is { } question) _menus.messagePopup.Get()!.Show(question, cancel: true, okCallback: Do);
        else Do();

        void Do()
        {
            button.OnTap();
            _onChanged();
        }
    }
}

/// <summary>A button that asks for a second tap after the first one.</summary>
public sealed class ConfirmCheatButton : Behaviour
{
    private TextLabel _text = null!;
    private Action _onConfirmed = null!;
    private string? _buttonText;
    private Routine? _question;

    /// <summary>The seconds in real time, however fast the game runs.</summary>
    public float TimeToWaitForConfirmation { get; set; } = 1.5f;
    public string ConfirmationTextToShow { get; set; } = "u sure?";

    public static ConfirmCheatButton On(Button button, TextLabel text, Action onConfirmed)
    {
        var it = button.SceneObject.Add<ConfirmCheatButton>();
        (it._text, it._onConfirmed) = (text, onConfirmed);
        return it;
    }

    public void HandleOnTap()
    {
        if (_buttonText == null)
        {
            _question = Run(Ask());
            return;
        }
        Stop(_question);
        TakeBack();
        _onConfirmed();
    }

    private System.Collections.IEnumerator Ask()
    {
        (_buttonText, _text.Text) = (_text.Text, ConfirmationTextToShow);
        yield return new WaitSeconds(TimeToWaitForConfirmation, realTime: true);
        TakeBack();
    }

    private void TakeBack() => (_text.Text, _buttonText) = (_buttonText!, null);
}

/// <summary>A list of options below its name.</summary>
public sealed class DebugDropdownWithText : Behaviour
{
    public TextLabel Text { get; private set; } = null!;
    public Dropdown Dropdown { get; private set; } = null!;

    public static DebugDropdownWithText Create(string text, EngineObject parent)
    {
        var dropdown = Field<Dropdown>(text, parent);
        var it = dropdown.Transform.Parent!.SceneObject.Add<DebugDropdownWithText>();
        (it.Text, it.Dropdown) = (it.GetInChildren<TextLabel>(inactive: true)[0], dropdown);
        return it;
    }
}

/// <summary>A text that is updated when its value changes.</summary>
internal sealed class LiveText : Behaviour
{
    private const float SecondsBetweenLooks = 0.5f;

    private double _lookedAt;

    public Func<string> Now
    {
        private get;
        set
        {
            field = value;
            Look();
        }
    } = null!;

    protected override void OnFrame()
    {
        if (Clock.RealNow > _lookedAt + SecondsBetweenLooks) Look();
    }

    private void Look() => (Get<TextLabel>()!.Text, _lookedAt) = (Now(), Clock.RealNow);
}
